import * as THREE from 'three';
import { baanHoogte } from '../../track/along';
import { GRASS_LAT } from '../model/cartypes';
import type { CarState, RaceState } from '../model/types';
import { naafPlek } from './place';

/** Quads in the ring; the oldest mark gives way. */
const SPOOR_MAX = 900;
/** Shortest piece of a mark, its half width and its height above the road (m). */
const STUK = 0.35;
const HALF_BREED = 0.13;
const BOVEN_WEG = 0.03;

interface Sporen {
  geo: THREE.BufferGeometry;
  pos: Float32Array;
  alfa: Float32Array;
  /** quads laid so far */
  n: number;
  /** last point of each rear wheel; `aan` is false where no mark runs */
  laatst: { aan: boolean; x: number; y: number; z: number }[];
}

/** The marks of each race; they go with it. */
const perRace = new WeakMap<RaceState, Sporen>();

function materiaal(): THREE.ShaderMaterial {
  return new THREE.ShaderMaterial({
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -3,
    polygonOffsetUnits: -3,
    vertexShader: `
      attribute float alfa;
      varying float vAlfa;
      void main() {
        vAlfa = alfa;
        gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
      }`,
    fragmentShader: `
      varying float vAlfa;
      void main() {
        gl_FragColor = vec4(0.03, 0.03, 0.035, vAlfa);
      }`,
  });
}

function sporenInit(race: RaceState, groep: THREE.Object3D): Sporen {
  const pos = new Float32Array(SPOOR_MAX * 12);
  const alfa = new Float32Array(SPOOR_MAX * 4);
  const index = new Uint16Array(SPOOR_MAX * 6);
  for (let q = 0; q < SPOOR_MAX; q++)
    index.set([4 * q, 4 * q + 1, 4 * q + 2, 4 * q, 4 * q + 2, 4 * q + 3], q * 6);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(pos, 3));
  geo.setAttribute('alfa', new THREE.BufferAttribute(alfa, 1));
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  const mesh = new THREE.Mesh(geo, materiaal());
  mesh.frustumCulled = false;
  mesh.renderOrder = 1;
  groep.add(mesh);
  const laatst = [0, 1].map(() => ({ aan: false, x: 0, y: 0, z: 0 }));
  const sporen = { geo, pos, alfa, n: 0, laatst };
  perRace.set(race, sporen);
  return sporen;
}

/** How dark the marks are now, 0 where the tyres don't slip. */
export function spoorSterkte(race: RaceState, car: CarState): number {
  if (car.speed <= 8 || Math.abs(car.lateral) >= GRASS_LAT) return 0;
  const rem = race.input?.rem ?? 0;
  let sterkte = 0;
  if (race.drift) sterkte = 0.5;
  else if (race.slide > 0.2) sterkte = Math.min(0.55, 0.6 * race.slide);
  else if (rem > 0 && car.speed > 18) sterkte = 0.28 * rem;
  return race.boost.actief > 0 && car.speed < 30 ? Math.max(sterkte, 0.35) : sterkte;
}

/** Lays the rear wheels' marks on the asphalt; once per drawn frame, after the car was placed. */
export function sporenUpdate(race: RaceState, car: CarState, groep: THREE.Object3D): void {
  const s = perRace.get(race) ?? sporenInit(race, groep);
  const sterkte = spoorSterkte(race, car);
  let achter = 0;
  let gelegd = false;
  for (const wiel of car.wheels ?? []) {
    if (wiel.front || achter > 1) continue;
    const vorig = s.laatst[achter++];
    if (sterkte === 0) {
      vorig.aan = false;
      continue;
    }
    const naaf = naafPlek(wiel.pivot);
    const y = baanHoogte(race.path, car.distance) + BOVEN_WEG;
    if (vorig.aan) {
      const dx = naaf.x - vorig.x;
      const dz = naaf.z - vorig.z;
      const l = Math.hypot(dx, dz);
      if (l <= STUK) continue;
      const zx = (-dz / l) * HALF_BREED;
      const zz = (dx / l) * HALF_BREED;
      const q = s.n++ % SPOOR_MAX;
      const o = q * 12;
      const p = s.pos;
      p[o] = vorig.x - zx;
      p[o + 1] = vorig.y;
      p[o + 2] = vorig.z - zz;
      p[o + 3] = vorig.x + zx;
      p[o + 4] = vorig.y;
      p[o + 5] = vorig.z + zz;
      p[o + 6] = naaf.x + zx;
      p[o + 7] = y;
      p[o + 8] = naaf.z + zz;
      p[o + 9] = naaf.x - zx;
      p[o + 10] = y;
      p[o + 11] = naaf.z - zz;
      s.alfa.fill(sterkte, q * 4, q * 4 + 4);
      gelegd = true;
    }
    vorig.aan = true;
    vorig.x = naaf.x;
    vorig.y = y;
    vorig.z = naaf.z;
  }
  if (gelegd) {
    s.geo.attributes.position.needsUpdate = true;
    s.geo.attributes.alfa.needsUpdate = true;
  }
}
