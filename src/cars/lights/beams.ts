/**
 * Headlights that light the road without a light: a new light in the scene would make every
 * material compile again. What shines is added to the picture.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { canvasTex, radialFill } from '../../core/shapes/canvas';
import type { RaceModel } from '../base/types';
import { lampSpot } from './lamps';

/** Pool of light on the road: width, length, distance of its middle ahead, height (m). */
const POOL = { breed: 7, length: 13, voor: 9.5, hoog: 0.05, sterkte: 0.42 };
/** Cone from each lamp: radius at its far end and length (m). */
const CONE = { r: 2.6, length: 16, sterkte: 0.032 };
/** Where the lamps of a body without lamps would be (m). */
const LAMP: Vec3 = [0.6, 0.62, 2.2];
/** Upward tilt of the cones (rad). */
const UPWARD = 0.05;
const DUSK = 0.4;
const NIGHT = 0.75;
/** A sky with this many stars is a night. */
const NIGHT_STARS = 0.6;

/**
 * Light on the road ahead of a car, as a plane `middle` metres before it. Its far end is at z = 1, and it
 * is bent by the square of z, as much as it is scaled in height: so it can follow a road that rises.
 */
export function planeAhead(wide: number, long: number, middle: number): THREE.BufferGeometry {
  const reach = middle + long / 2;
  const plane = new THREE.PlaneGeometry(wide, long / reach, 1, 8)
    .rotateX(-Math.PI / 2)
    .rotateY(Math.PI)
    .translate(0, 0, middle / reach);
  const p = plane.getAttribute('position');
  for (let k = 0; k < p.count; k++) p.setY(k, p.getZ(k) ** 2);
  return plane;
}

/** The pool of light in a car's group, and how far ahead it reaches (m). */
export const POOL_NAME = 'pool of light';
export const POOL_REACH = POOL.voor + POOL.length / 2;

interface LampCar {
  group?: THREE.Object3D;
  model?: RaceModel;
}

export interface LampRace {
  cars: readonly LampCar[];
  theme: { naam: string; sterren: number };
}

let poolTex: THREE.Texture | undefined;
function poolTexture(): THREE.Texture {
  poolTex ??= canvasTex(128, 128, (ctx) =>
    radialFill(ctx, 128, 2, [
      [0, 'rgba(255,248,225,0.9)'],
      [0.5, 'rgba(255,240,200,0.35)'],
      [1, 'rgba(255,240,200,0)'],
    ]),
  );
  return poolTex;
}

/** An open cone from its tip at the lamp forward; v runs from 1 at the tip to 0. */
const coneGeometry = (): THREE.BufferGeometry =>
  new THREE.ConeGeometry(CONE.r, CONE.length, 24, 1, true)
    .translate(0, -CONE.length / 2, 0)
    .rotateX(-Math.PI / 2);

/** Light in the air: strong at the lamp, gone at the far end, and soft along its outline. */
const coneMaterial = (strength: number): THREE.ShaderMaterial =>
  new THREE.ShaderMaterial({
    uniforms: { kleur: { value: new THREE.Color('#fff4d8').multiplyScalar(strength) } },
    vertexShader: /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
varying float vVer;
varying vec3 vNormaal;
varying vec3 vOog;
void main() {
  vec4 mvPosition = modelViewMatrix * vec4(position, 1.0);
  vVer = uv.y;
  vNormaal = normalMatrix * normal;
  vOog = -mvPosition.xyz;
  gl_Position = projectionMatrix * mvPosition;
  #include <logdepthbuf_vertex>
}`,
    fragmentShader: /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 kleur;
varying float vVer;
varying vec3 vNormaal;
varying vec3 vOog;
void main() {
  #include <logdepthbuf_fragment>
  float rand = abs(dot(normalize(vNormaal), normalize(vOog)));
  // A beam that comes from behind must not show as a wedge in front of the eye.
  float ver = smoothstep(5.0, 16.0, length(vOog));
  gl_FragColor = vec4(kleur * rand * rand * vVer * vVer * 1.1 * ver, 1.0);
  #include <colorspace_fragment>
}`,
    blending: THREE.AdditiveBlending,
    transparent: true,
    depthWrite: false,
    side: THREE.DoubleSide,
  });

/** Gives the cars of a race in the dark their beams; on "middel" only the player's. */
export function koplampBundels({ cars, theme }: LampRace): void {
  const dusk = theme.naam === 'avond';
  const dark = dusk || theme.naam === 'nacht' || theme.sterren >= NIGHT_STARS;
  const level = kwaliteit();
  if (!dark || level === 'laag') return;
  const k = dusk ? DUSK : NIGHT;
  const poolMat = new THREE.MeshBasicMaterial({
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    map: poolTexture(),
    opacity: POOL.sterkte * k,
    polygonOffset: true,
    polygonOffsetFactor: -6,
  });
  const coneMat = coneMaterial(CONE.sterkte * k);
  const poolGeo = planeAhead(POOL.breed, POOL.length, POOL.voor);
  const coneGeo = coneGeometry();
  for (const car of level === 'middel' ? cars.slice(0, 1) : cars) {
    const { group } = car;
    if (!group) continue;
    const puddle = new THREE.Mesh(poolGeo, poolMat);
    puddle.name = POOL_NAME;
    puddle.position.y = POOL.hoog;
    // Flat, until it is laid on a road.
    puddle.scale.set(1, 1e-4, POOL_REACH);
    group.add(puddle);
    for (const side of [-1, 1]) {
      const cone = new THREE.Mesh(coneGeo, coneMat);
      cone.userData.beam = side;
      cone.rotation.x = -UPWARD;
      group.add(cone);
    }
    aimBeams(car);
  }
}

/** Puts a car's beams to the lamps of the body that it has now. */
export function aimBeams({ group, model }: LampCar): void {
  const beams = group?.children.filter((o) => o.userData.beam);
  if (!beams?.length) return;
  const [x, y, z] = (model && lampSpot(model.body, 1)) ?? LAMP;
  for (const beam of beams) beam.position.set(beam.userData.beam * x, y, z);
}
