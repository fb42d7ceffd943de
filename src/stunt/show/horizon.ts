/**
 * What each land has on its horizon: red table mountains in the desert, lit towers by night, a ferris
 * wheel beside one track and a sea of clouds under another.
 */
import * as THREE from 'three';
import { CityLayer } from '../../city/base/mesh';
import { stad2Gevel } from '../../city/houses/facades';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import type { Build } from '../../world/base/types';
import { asModels } from '../../world/models/people';
import { punt } from '../point';
import type { StuntWorld } from '../world/land/survey';
import { places } from './places';
import { type Flat, groundUnder, toPoint } from './spots';

/** Rock in bands of so many metres, from below (linear light). */
const BAND = 9;
const BANDS: readonly Vec3[] = [
  [0.62, 0.27, 0.16],
  [0.74, 0.38, 0.2],
  [0.82, 0.5, 0.3],
  [0.68, 0.33, 0.18],
  [0.88, 0.62, 0.42],
];
const TOP: Vec3 = [0.78, 0.5, 0.3];
const MESAS = 46;
const RINGS = 8;
const AROUND = 11;

/** A pillar of rock with a wide foot and a flat top, into lists of places, colours and corners. */
function mesa(
  p: number[],
  c: number[],
  index: number[],
  [x, y, z]: Readonly<Vec3>,
  radius: number,
  high: number,
  seed: number,
  r: () => number,
): void {
  const first = p.length / 3;
  for (let j = 0; j < RINGS; j++) {
    const f = j / (RINGS - 1);
    const taper = f < 0.12 ? 1.25 - 2 * f : 1 - 0.12 * f;
    for (let i = 0; i < AROUND; i++) {
      const a = (i / AROUND) * 2 * Math.PI;
      const wobble = 1 + 0.18 * Math.sin(3 * a + seed) + 0.1 * Math.sin(7 * a + j + seed);
      const far = radius * taper * wobble;
      const up = f * high + (j === RINGS - 1 ? 1.5 * (r() - 0.5) : 0);
      p.push(x + far * Math.cos(a), y + up, z + far * Math.sin(a));
      const band = BANDS[Math.floor(up / BAND + seed) % BANDS.length] ?? TOP;
      const shade = 0.85 + 0.15 * r();
      c.push(band[0] * shade, band[1] * shade, band[2] * shade);
      if (j === 0) continue;
      const [d, e] = [first + j * AROUND + i, first + j * AROUND + ((i + 1) % AROUND)];
      index.push(d, e, d - AROUND, e, e - AROUND, d - AROUND);
    }
  }
  const top = p.length / 3;
  p.push(x, y + high + 0.5, z);
  c.push(...TOP);
  for (let i = 0; i < AROUND; i++)
    index.push(top, top - AROUND + ((i + 1) % AROUND), top - AROUND + i);
}

export function planMesas(w: StuntWorld): Build | undefined {
  if (w.thema !== 'zand') return undefined;
  const { r, room, engine, groep } = w;
  const search = places(w);
  const p: number[] = [];
  const c: number[] = [];
  const index: number[] = [];
  for (let k = 0; k < MESAS; k++) {
    const spot = search(130, 750, 40, 80);
    if (!spot) continue;
    const radius = 14 + r() * 32;
    const high = 35 + r() * 90;
    const [low] = groundUnder(w, spot, radius, radius);
    mesa(p, c, index, [spot.x, low - 3, spot.z], radius, high, r() * 100, r);
    room.claim(spot, 1.3 * radius);
  }
  if (index.length === 0) return undefined;
  return () => {
    const smooth = new THREE.BufferGeometry();
    smooth.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
    smooth.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
    smooth.setIndex(index);
    const shape = smooth.toNonIndexed();
    shape.computeVertexNormals();
    shape.computeBoundingSphere();
    const o = new THREE.Mesh(shape, engine.material);
    o.receiveShadow = true;
    o.userData.gk213Laat = true;
    groep.add(o);
  };
}

const TOWERS = 90;
/** Side of the ground cells in which towers are drawn (m). */
const BLOCK = 1400;
/** The most that the haze takes of a tower. */
const HAZE = 0.5;
const ROOF: Vec3 = [0.2, 0.22, 0.26];

export function planStuntSkyline(w: StuntWorld): Build | undefined {
  if (w.thema !== 'nacht') return undefined;
  const { r, room, groep } = w;
  const search = places(w);
  const layer = new CityLayer(kwaliteit() === 'laag' ? 1e5 : BLOCK);
  const front = stad2Gevel('glas');
  for (let k = 0; k < TOWERS; k++) {
    const spot = search(140, 650, 25, 60);
    if (!spot) continue;
    const [wide, deep] = [(14 + r() * 22) / 2, (14 + r() * 22) / 2];
    const high = 50 + r() * r() * 220;
    const { x, z } = spot;
    const [low] = groundUnder(w, spot, wide, deep);
    const box = [x - wide, z - deep, x + wide, z + deep] as const;
    const m = layer.at(x, z);
    const shift = r() * 40;
    const top = low + high;
    m.muren(...box, low - 1, top, [...front.tegel], low - 1, shift, [0.9 + r() * 0.2, 0.95, 1.05]);
    m.doos(...box, top, top + 1, ROOF);
    room.claim(spot, Math.max(wide, deep) + 2);
  }
  return () => {
    const material = (): THREE.Material => {
      const m = new THREE.MeshLambertMaterial({
        map: front.kleur,
        vertexColors: true,
        emissive: '#ffffff',
        emissiveMap: front.licht,
        emissiveIntensity: 1.25,
      });
      // Lit windows shine through the haze.
      m.onBeforeCompile = (shader) => {
        shader.fragmentShader = shader.fragmentShader.replace(
          '#include <fog_fragment>',
          `gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor,
  ${HAZE.toFixed(2)} * smoothstep(fogNear, fogFar, vFogDepth));`,
        );
      };
      m.customProgramCacheKey = () => 'stunt skyline';
      return m;
    };
    for (const o of layer.place(groep, material)) o.userData.gk213Laat = true;
  };
}

/**
 * The ferris wheel looks at this place of its track (m), from so far (m). Best is a direction in which one
 * sees it from the grid (rad from the road's).
 */
const WHEEL = { track: 'stunt-4', at: 40, away: 140, clear: 80, high: 58, room: 30 };
const IN_VIEW = [0.62, 0.7, 0.8].flatMap((a) => [a, -a]);

export function planWheel(w: StuntWorld): undefined {
  if (w.def.id !== WHEEL.track) return;
  const { r, room, track, invite } = w;
  const { road } = places(w);
  const q = punt(track, WHEEL.at);
  const spot = (a: number): Flat => [
    q.p[0] + WHEEL.away * Math.cos(a),
    q.p[2] + WHEEL.away * Math.sin(a),
  ];
  const fits = ([x, z]: Flat): boolean =>
    road(x, z, 120).least > WHEEL.clear && room.isFree({ x, z }, WHEEL.room);
  let found: Flat | undefined;
  for (let k = 0; k < 60 && !found; k++) {
    const any = spot(r() * 6.283);
    if (fits(any)) found = any;
  }
  const ahead = Math.atan2(q.t[2], q.t[0]);
  found = IN_VIEW.map((a) => spot(ahead + a)).find(fits) ?? found;
  if (!found) return;
  const [x, z] = found;
  const rot = toPoint(found, q);
  const [low] = groundUnder(w, { x, z, rot }, 12, 6);
  const models = asModels(['w_reuzenrad'], [{ x, y: low - 0.4, z, rot }], WHEEL.high);
  if (invite({ models })) room.claim({ x, z }, WHEEL.room);
}

/**
 * A sea of clouds: how many from the generator of the land and how many more, how far they lie beyond the
 * track and stay under the road (m), and the least share of its height to which a cloud sinks for that.
 */
const CLOUDS = { track: 'stunt-7', count: 140, more: 240, beyond: 400, under: 3, least: 0.25 };
/** Height of a cloud as a share of its width; so much of half of it is thick enough to be seen. */
const FLAT = 0.38;
const THICK = 0.65;

/** Each cloud looks at the camera and drifts to and fro. */
const DRIFT = /* glsl */ `
vec4 mvPosition = modelViewMatrix
  * vec4(position + vec3(30.0 * sin(0.02 * uTime + spread.z), 0.0, 0.0), 1.0);
mvPosition.xy += spread.xy;
gl_Position = projectionMatrix * mvPosition;
`;

export function planClouds(w: StuntWorld): Build | undefined {
  if (w.def.id !== CLOUDS.track) return undefined;
  const { box, groep, floor } = w;
  const { road } = places(w);
  const [cx, cz] = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2];
  const half = Math.max(box.maxX - box.minX, box.maxZ - box.minZ) / 2;
  const own = rng(Math.floor(w.track.lengte) + 213);
  const count = CLOUDS.count + (kwaliteit() === 'laag' ? CLOUDS.more / 4 : CLOUDS.more);
  const p: number[] = [];
  const spread: number[] = [];
  const uv: number[] = [];
  const c: number[] = [];
  const index: number[] = [];
  for (let k = 0; k < count; k++) {
    const r = k < CLOUDS.count ? w.r : own;
    const a = r() * 6.283;
    const far = Math.sqrt(r()) * (half + CLOUDS.beyond);
    const size = 120 + r() * 180;
    const [x, z] = [cx + far * Math.cos(a), cz + far * Math.sin(a)];
    const up = 14 + r() * 22;
    const opacity = 0.7 + r() * 0.3;
    const phase = r() * 6;
    const ground = floor(x, z);
    const top = road(x, z, size / 2 + 30).height - CLOUDS.under;
    const full = (FLAT * size) / 2;
    const share = Math.min(1, (top - ground) / (2 * THICK * full));
    if (share < CLOUDS.least) continue;
    const high = share * full;
    const wide = size * (0.5 + 0.5 * share);
    const y = Math.min(Math.max(up, ground + THICK * high), top - THICK * high);
    const first = p.length / 3;
    for (const [u, v] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      p.push(x, y, z);
      spread.push((u - 0.5) * wide, (v - 0.5) * 2 * high, phase);
      uv.push(u, v);
      c.push(1, 1, 1, opacity);
    }
    index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }
  return () => {
    const shape = new THREE.BufferGeometry();
    shape.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
    shape.setAttribute('spread', new THREE.Float32BufferAttribute(spread, 3));
    shape.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
    shape.setAttribute('color', new THREE.Float32BufferAttribute(c, 4));
    shape.setIndex(index);
    const time = { value: 0 };
    const vapour = new THREE.MeshBasicMaterial({
      map: zachteGloed(),
      vertexColors: true,
      transparent: true,
      depthWrite: false,
    });
    vapour.onBeforeCompile = (shader) => {
      shader.uniforms.uTime = time;
      shader.vertexShader = shader.vertexShader
        .replace(
          '#include <common>',
          '#include <common>\nuniform float uTime;\nattribute vec3 spread;',
        )
        .replace('#include <project_vertex>', DRIFT);
    };
    vapour.customProgramCacheKey = () => 'sea of clouds';
    const o = new THREE.Mesh(shape, vapour);
    o.frustumCulled = false;
    o.userData.gk213Laat = true;
    groep.add(o);
    decorAnim.push(function cloudsDrift(t) {
      time.value = t;
    });
  };
}
