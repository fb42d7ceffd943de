/** White lines along the road and reflector posts. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { type Engine, voegBrokkenToe } from '../../core/picture/engine';
import { cilinder, leegMesh, type MeshInstance, push4 } from '../../core/shapes/mesh';
import { ROAD_EDGE, ROAD_HALF } from '../model/circuits';
import { longPieces, ON_ROAD, pointsAt } from '../model/longpieces';
import { bruggen, crossLines, roadStrip, type StripEnd } from '../model/roadtables';
import type { Theme, TrackPath } from '../model/types';
import { clearOfTrack } from './guardrail';

/** The painted line (m from the centre line). */
const LINE = [ROAD_HALF - 0.72, ROAD_HALF - 0.2] as const;
const WHITE: Vec3 = [0.95, 0.95, 0.93];
/** How much the lines glow in the headlights, by theme. */
const GLOW: Readonly<Record<string, number>> = { nacht: 0.5, avond: 0.35 };

/** Samples between two reflector posts, and where they stand (m from the centre line). */
const POST_EVERY = 6;
const POST = ROAD_EDGE + 5;
const POST_BRIDGE = ROAD_EDGE + 4.5;

/** From here on a post is thinner than a pixel (m). */
const POST_SIGHT = 190;

/** Where the reflector posts stand: on the verge, or on the deck of a bridge. */
export function postPlaces(path: TrackPath): MeshInstance[] {
  const s = path.samples;
  const n = s.length;
  const below = bruggen(path);
  const posts: MeshInstance[] = [];
  for (let j = 10; j < n - 12; j += POST_EVERY) {
    // a deck reaches one sample beyond the road below
    const deck = below[j - 1] !== null || below[j] !== null || below[j + 1] !== null;
    for (const side of [-1, 1]) {
      const o = side * (deck ? POST_BRIDGE : POST);
      if (!clearOfTrack(path, j, o, ROAD_EDGE + 1.5, 8)) continue;
      const { x, y, z, right, heading } = s[j];
      posts.push({ x: x + right[0] * o, y, z: z + right[2] * o, rot: Math.PI / 2 - heading });
    }
  }
  return posts;
}

/** White lines along both edges of the road, and posts with a reflector behind the guardrail. */
export function bouwRandlijnen(
  e: Engine,
  group: THREE.Object3D,
  path: TrackPath,
  theme: Theme,
): void {
  const s = path.samples;
  const n = s.length;
  const glow = GLOW[theme.naam] ?? 0;

  const lines = crossLines(s, true);
  const m = leegMesh();
  const points = lines.map((line) =>
    pointsAt(
      line,
      [-LINE[1], LINE[1]].map((o) => [o, 0]),
    ),
  );
  for (const [i, j] of longPieces(points, [2, n - 1], ON_ROAD)) {
    // Both run the same way across: their triangles lie as those of the asphalt, also where it is twisted.
    for (const [from, to] of [
      [-LINE[0], -LINE[1]],
      [LINE[1], LINE[0]],
    ]) {
      const d: StripEnd = [from, 0.02, to, 0.02, WHITE, WHITE];
      roadStrip(m, lines[i], lines[j], d, d);
    }
  }
  const paint = new THREE.MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.55,
    metalness: 0,
    side: THREE.DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
    emissive: glow ? '#a9c4ff' : '#000',
    emissiveIntensity: glow,
  });
  voegBrokkenToe(e, group, m, paint, false, true);

  const posts = postPlaces(path);
  const post = leegMesh();
  cilinder(post, 0, -0.1, 0, 0.07, 1.05, 6, [0.93, 0.93, 0.9], [0.15, 0.15, 0.15]);
  const eye = leegMesh();
  const orange: Vec3 = glow ? [1, 0.62, 0.2] : [0.95, 0.5, 0.12];
  push4(
    eye,
    [0.06, 0.62, -0.075],
    [-0.06, 0.62, -0.075],
    [-0.06, 0.84, -0.075],
    [0.06, 0.84, -0.075],
    [0, 0, -1],
    orange,
  );
  const eyes = e.instanced(eye, posts, e.zelfLicht);
  // Their shadow falls within that of the posts.
  eyes.castShadow = false;
  const shafts = e.instanced(post, posts, e.material);
  shafts.userData.brok = true;
  shafts.userData.zicht = POST_SIGHT;
  group.add(eyes, shafts);
}
