import * as THREE from 'three';
import { type Engine, voegBrokkenToe } from '../core/engine';
import type { Vec3 } from '../core/math';
import { cilinder, leegMesh, type MeshInstance, push4 } from '../core/mesh';
import { ROAD_HALF } from './circuits';
import { vrijVanBaan } from './guardrail';
import { bruggen, dwarslijnen, RAND, type Snede, strook } from './roadtables';
import type { Theme, TrackPath } from './types';

/** The painted line (m from the centre line). */
const LIJN = [ROAD_HALF - 0.72, ROAD_HALF - 0.2] as const;
const WIT: Vec3 = [0.95, 0.95, 0.93];
/** How much the lines glow in the headlights, by theme. */
const GLOED: Readonly<Record<string, number>> = { nacht: 0.75, avond: 0.35 };

/** Samples between two reflector posts, and where they stand (m from the centre line). */
const OM_DE = 6;
const PAAL = RAND + 5;
const PAAL_BRUG = RAND + 4.5;

/** From here on a post is thinner than a pixel (m). */
const PAAL_ZICHT = 400;

/** Where the reflector posts stand: on the verge, or on the deck of a bridge. */
export function paalPlekken(path: TrackPath): MeshInstance[] {
  const s = path.samples;
  const n = s.length;
  const onder = bruggen(path);
  const palen: MeshInstance[] = [];
  for (let j = 10; j < n - 12; j += OM_DE) {
    // a deck reaches one sample beyond the road below
    const dek = onder[j - 1] !== null || onder[j] !== null || onder[j + 1] !== null;
    for (const kant of [-1, 1]) {
      const o = kant * (dek ? PAAL_BRUG : PAAL);
      if (!vrijVanBaan(path, j, o, RAND + 1.5, 8)) continue;
      const { x, y, z, right, heading } = s[j];
      palen.push({ x: x + right[0] * o, y, z: z + right[2] * o, rot: Math.PI / 2 - heading });
    }
  }
  return palen;
}

/** White lines along both edges of the road, and posts with a reflector behind the guardrail. */
export function bouwRandlijnen(
  e: Engine,
  groep: THREE.Object3D,
  path: TrackPath,
  theme: Theme,
): void {
  const s = path.samples;
  const n = s.length;
  const gloed = GLOED[theme.naam] ?? 0;

  const lijnen = dwarslijnen(s, true);
  const m = leegMesh();
  for (let i = 2; i < n - 1; i++) {
    for (const kant of [-1, 1]) {
      const d: Snede = [kant * LIJN[0], 0.02, kant * LIJN[1], 0.02, WIT, WIT];
      strook(m, lijnen[i], lijnen[i + 1], d, d);
    }
  }
  const verf = new THREE.MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.55,
    metalness: 0,
    side: THREE.DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
    emissive: gloed ? '#a9c4ff' : '#000',
    emissiveIntensity: gloed,
  });
  voegBrokkenToe(e, groep, m, verf, false, true);

  const palen = paalPlekken(path);
  const paal = leegMesh();
  for (const { x, y, z } of palen)
    cilinder(paal, x, y - 0.1, z, 0.07, 1.05, 6, [0.93, 0.93, 0.9], [0.15, 0.15, 0.15]);
  const oog = leegMesh();
  const oranje: Vec3 = gloed ? [1, 0.62, 0.2] : [0.95, 0.5, 0.12];
  push4(
    oog,
    [0.06, 0.62, -0.075],
    [-0.06, 0.62, -0.075],
    [-0.06, 0.84, -0.075],
    [0.06, 0.84, -0.075],
    [0, 0, -1],
    oranje,
  );
  const ogen = e.instanced(oog, palen, e.zelfLicht);
  // Their shadow falls within that of the posts.
  ogen.castShadow = false;
  groep.add(ogen);
  voegBrokkenToe(e, groep, paal, e.material, true, PAAL_ZICHT);
}
