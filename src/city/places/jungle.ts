/** A piece of jungle where a street ends before a mountain, and the birds that circle over it. */
import * as THREE from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import type { MeshInstance } from '../../core/shapes/mesh';
import { box, Sculpture } from '../../world/base/sculpture';
import type { Build } from '../../world/base/types';
import { zetPalm } from '../../world/nature/palms';
import { struik } from '../../world/nature/trees';
import type { CityWorld, Plot } from '../base/site';

const level = (): 0 | 1 => (kwaliteit() === 'laag' ? 0 : 1);

/** Tints of the bushes. */
const GREENS: readonly Vec3[] = [
  [1, 1, 1],
  [1.3, 1.4, 0.7],
  [0.8, 1.05, 0.75],
  [1.1, 1.2, 0.9],
];
/** Two beds, on both sides of the street that leads on: from the crossing to their middles, and half their sizes (m). */
const BED = { ahead: 56, aside: 48, half: [36, 31], room: 42 } as const;
/** Bushes in both, on "laag" and above; two of every so many are palms. How large each is, at least and more. */
const PLANTS = { count: [150, 320], palm: 16, bush: [1.5, 2.2], tall: [0.7, 0.6] } as const;

const BIRDS = { count: [12, 26], ahead: 90, high: [28, 75], circle: [35, 130], size: 2.2 } as const;
const FEATHERS = ['#ff2020', '#22c55e', '#2563eb'] as const;

/** A parrot in the colours of its number, its head at +x; every fourth bird is a toucan. */
function bird(nr: number): THREE.BufferGeometry {
  const toucan = nr % 4 === 3;
  const body = toucan ? '#15151a' : FEATHERS[nr % 4];
  const s = new Sculpture();
  const ball = (): THREE.BufferGeometry => new THREE.SphereGeometry(0.35, 6, 4);
  s.add(ball(), body, [0, 0, 0], { size: [2.4, 1, 1] });
  s.add(ball(), toucan ? '#ffffff' : body, [0.75, 0.12, 0], { size: 0.8 });
  s.add(new THREE.ConeGeometry(0.2, toucan ? 1.1 : 0.5, 4), toucan ? '#ff8c00' : '#ffdf00', [toucan ? 1.5 : 1.2, 0.05, 0], { turn: [0, 0, -Math.PI / 2] }); // biome-ignore format: one part
  s.add(new THREE.BoxGeometry(1.2, 0.05, 0.3), body, [-1.2, 0, 0]);
  for (const side of [-1, 1])
    s.add(new THREE.BoxGeometry(0.7, 0.05, 1.7), toucan ? body : '#ffdf00', [0, 0.1, 1.1 * side]);
  return s.shape();
}

const FLIGHT = /* glsl */ `#include <begin_vertex>
{
  float a = flight.w * time + flight.z;
  transformed.y += abs(transformed.z) * 0.7 * sin(9.0 * time + 3.0 * flight.z);
  // Its head looks the way it flies.
  vec2 ahead = vec2(-sin(a), cos(a));
  transformed = vec3(
    flight.x * cos(a) + ahead.x * transformed.x - ahead.y * transformed.z,
    flight.y + 8.0 * sin(0.7 * time + flight.z) + transformed.y,
    flight.x * sin(a) + ahead.y * transformed.x + ahead.x * transformed.z);
}`;

/** They fly in the shader: each corner knows the circle, height, place and speed of its bird. */
function placeBirds({ groep }: CityWorld, r: () => number, at: Vec3): void {
  const between = ([low, more]: readonly [number, number]): number => low + more * r();
  const flock = Array.from({ length: BIRDS.count[level()] }, (_, nr) => {
    const g = bird(nr).scale(BIRDS.size, BIRDS.size, BIRDS.size);
    const flight = [between(BIRDS.circle), between(BIRDS.high), 6.28 * r(), 0.1 + 0.08 * r()];
    const { count } = g.attributes.position;
    const all = Float32Array.from({ length: 4 * count }, (_, k) => flight[k % 4]);
    return g.setAttribute('flight', new THREE.BufferAttribute(all, 4));
  });
  const time = { value: 0 };
  const look = new THREE.MeshBasicMaterial({ vertexColors: true });
  look.onBeforeCompile = (shader) => {
    shader.uniforms.time = time;
    shader.vertexShader = shader.vertexShader
      .replace(
        '#include <common>',
        '#include <common>\nuniform float time;\nattribute vec4 flight;',
      )
      .replace('#include <begin_vertex>', FLIGHT);
  };
  look.customProgramCacheKey = () => 'birds of the jungle';
  const birds = new THREE.Mesh(mergeGeometries(flock), look);
  birds.position.set(...at);
  birds.frustumCulled = false;
  groep.add(birds);
  decorAnim.push(function birdsFly(t) {
    time.value = t % 600;
  });
}

/** By turns in both beds. */
const isPalm = (k: number): boolean => k % PLANTS.palm < 2;

/** The crossing at which a straight ends, and the way on. */
export interface Crossing {
  x: number;
  z: number;
  dx: number;
  dz: number;
}

const beds = ({ x, z, dx, dz }: Crossing): { x: number; z: number }[] =>
  [-1, 1].map((side) => ({
    x: x + dx * BED.ahead - dz * side * BED.aside,
    z: z + dz * BED.ahead + dx * side * BED.aside,
  }));

/** No house stands there: one sees the mountain over it. */
export const jungleGround = (at: Crossing): Plot[] =>
  beds(at).map((spot) => ({ ...spot, r: BED.room }));

export function jungle(w: CityWorld, at: Crossing): Build {
  const { site, groep, engine, zet } = w;
  // On its own: the city's stream goes on as it did.
  const r = rng(2209);
  const both = beds(at);
  const [aside, ahead] = BED.half;
  const plants = Array.from({ length: PLANTS.count[level()] }, (_, k): MeshInstance => {
    const [u, v] = [(2 * r() - 1) * aside, (2 * r() - 1) * ahead];
    const x = both[k % 2].x + at.dx * v - at.dz * u;
    const z = both[k % 2].z + at.dz * v + at.dx * u;
    const [least, more] = isPalm(k) ? PLANTS.tall : PLANTS.bush;
    const [scale, rot] = [least + more * r(), 6.28 * r()];
    return { x, y: site.ground(x, z), z, scale, rot, tint: GREENS[Math.floor(4 * r())] };
  });
  return () => {
    const soil = new Sculpture();
    for (const { x, z } of both)
      soil.add(box(2 * aside + 3, 0.6, 2 * ahead + 3), '#2c4a1c', [x, site.ground(x, z), z], {
        turn: [0, Math.atan2(at.dx, at.dz), 0],
      });
    soil.place(engine, groep, { x: 0, y: 0, z: 0 });
    zet(
      struik(),
      plants.filter((_, k) => !isPalm(k)),
    );
    zetPalm(
      zet,
      plants.filter((_, k) => isPalm(k)),
    );
    const [bx, bz] = [at.x + at.dx * BIRDS.ahead, at.z + at.dz * BIRDS.ahead];
    placeBirds(w, r, [bx, site.ground(bx, bz), bz]);
  };
}
