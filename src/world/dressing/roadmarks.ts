/** What shows that a road is used and looked after: brake marks, cat's eyes and drain grates. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { instances } from '../../core/shapes/geometry';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_HALF } from '../../track/model/circuits';
import type { PathSample } from '../../track/model/types';
import { isDusk } from '../base/light';
import { placeCopies } from '../base/scatter';
import { screenColour } from '../base/shapes';
import type { World } from '../base/types';

/** Where a bend begins to be sharp, cars brake (rad per sample). */
const SHARP = 0.06;
/** Width of a tyre's mark, half the distance between the two of a car, and their drift a sample (m). */
const MARK = 0.32;
const APART = 0.8;
const DRIFT = 0.04;
/** Nobody sees these from farther away (m). */
const EYE_SIGHT = 180;
const GRATE_SIGHT = 110;

/** A point on the road, so far across it and a little above it. */
const onRoad = (s: PathSample, across: number, up: number): Vec3 => [
  s.x + s.right[0] * across,
  s.y + up,
  s.z + s.right[2] * across,
];

/** Corners and triangles of the marks before all sharp bends; the same at every visit. */
function brakeMarks(samples: readonly PathSample[], r: () => number) {
  const n = samples.length;
  const at = (i: number) => samples[((i % n) + n) % n];
  const p: number[] = [];
  const index: number[] = [];
  for (let i = 0; i < n; i += 3) {
    if (Math.abs(at(i).turn) < SHARP || Math.abs(at(i - 3).turn) >= SHARP) continue;
    for (let pair = 0; pair < 3; pair++) {
      const centre = 5 * (r() - 0.5);
      const long = 6 + Math.floor(8 * r());
      const start = i - long - Math.floor(6 * r());
      for (const side of [-APART, APART]) {
        for (let q = 0; q <= long; q++) {
          const first = p.length / 3;
          const across = centre + side - DRIFT * q;
          // It begins and ends in a point.
          const half = q === 0 || q === long ? 0.02 : MARK / 2;
          p.push(...onRoad(at(start + q), across - half, 0.03));
          p.push(...onRoad(at(start + q), across + half, 0.03));
          if (q < long) index.push(first, first + 2, first + 1, first + 1, first + 2, first + 3);
        }
      }
    }
  }
  return { p, index };
}

function placeBrakeMarks({ groep, path, def }: World): void {
  const { p, index } = brakeMarks(path.samples, rng(def.id.length * 53 + 11));
  if (index.length === 0) return;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setIndex(index);
  const marks = new THREE.Mesh(
    geo,
    new THREE.MeshBasicMaterial({
      color: 0x000000,
      transparent: true,
      opacity: 0.32,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      polygonOffset: true,
      polygonOffsetFactor: -3,
    }),
  );
  geo.computeBoundingSphere();
  marks.userData.brok = true;
  groep.add(marks);
}

/** Seven slots in a frame that lies on the road; its long side along x. */
function grate(): MeshData {
  const m = leegMesh();
  const iron = screenColour('#6d7076');
  doos(m, -0.5, -0.05, -0.32, 0.5, 0.012, 0.32, iron);
  for (let k = -3; k <= 3; k++) {
    const x = 0.12 * k;
    doos(m, x - 0.03, 0, -0.24, x + 0.02, 0.016, 0.24, screenColour('#1b1d22'));
  }
  return m;
}

export function placeRoadMarks(w: World): void {
  if (kwaliteit() === 'laag') return;
  const { engine, groep, path, theme } = w;
  placeBrakeMarks(w);

  const { samples } = path;
  const eyes: MeshInstance[] = [];
  const grates: MeshInstance[] = [];
  const lay = (list: MeshInstance[], i: number, across: number, up: number, turn: number) => {
    const [x, y, z] = onRoad(samples[i], across, up);
    list.push({ x, y, z, rot: turn - samples[i].heading });
  };
  for (let i = 0; i < samples.length; i += 3)
    for (const side of [-1, 1]) lay(eyes, i, side * (ROAD_HALF - 0.35), 0.02, Math.PI / 2);
  for (let i = 5; i < samples.length; i += 16)
    lay(grates, i, (i % 32 < 16 ? 1 : -1) * (ROAD_HALF - 1.15), 0.008, 0);

  const eye = leegMesh();
  // The material shines by itself: by day no more than a lit lamp glass does.
  const amber = mulc(screenColour('#ffb020'), isDusk(theme) ? 2.2 : 0.9);
  doos(eye, -0.08, 0, -0.05, 0.08, 0.045, 0.05, amber);
  const material = engine.zelfLicht.clone();
  // The painted lines below them are drawn nearer than they lie.
  Object.assign(material, { polygonOffset: true, polygonOffsetFactor: -3, polygonOffsetUnits: -3 });
  const o = instances(engine.geometry(eye), material, eyes);
  o.castShadow = false;
  o.computeBoundingSphere();
  o.userData.brok = true;
  o.userData.zicht = EYE_SIGHT;
  groep.add(o);
  placeCopies(engine, groep, grate(), grates, false, GRATE_SIGHT);
}
