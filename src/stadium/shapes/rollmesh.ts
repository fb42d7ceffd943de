/** What one sees of the road of a corkscrew or a wall ride. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { geometry } from '../../core/shapes/geometry';
import { leegMesh } from '../../core/shapes/mesh';
import { ROAD_HALF } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { EDGE_LINE, STUNT_RAND } from './elements';
import { type RollElement, rolFrame } from './roll';
import { type Across, layAsphalt, layStrip, paintedMat, shining, tint } from './strips';

const WHITE: Vec3 = [0.9, 0.9, 0.88];
const RED: Vec3 = [0.66, 0.03, 0.03];
/** How far its sides reach below and above the road (m). */
const SIDE = { low: -1.4, high: 0.6 };

/** The turned road in the colour of its track. `plain` has a dark underside. */
export function bouwRolBaan(
  groep: THREE.Object3D,
  path: TrackPath,
  r: RollElement,
  kleur: THREE.ColorRepresentation,
  plain = false,
): void {
  const colour = tint(kleur);
  const edge = shining(colour);
  // The colour is dimmed and then lifted, so that even a black track keeps some grey below: a
  // channel of 0 becomes 0.12 and one of 1 becomes 0.67.
  const below: Vec3 = plain
    ? tint('#1e293b')
    : [colour[0] * 0.55 + 0.12, colour[1] * 0.55 + 0.12, colour[2] * 0.55 + 0.12];
  const places: Across[] = [];
  // One place for each metre, with the last held at the end of the roll. A length of 70 gives 71
  // places, 0 to 70; one of 70.5 gives 72, and the last piece is half a metre.
  for (let s = 0; s < r.len + 1; s++) {
    // Without an `out`, `rolFrame` makes new arrays at each call, so they can be kept here. A
    // shared frame would make all places equal to the last.
    const { p0, dw, n } = rolFrame(path, r, Math.min(s, r.len));
    places.push({ p: p0, side: dw, n });
  }
  const m = leegMesh();
  for (let i = 0; i + 1 < places.length; i++) {
    const [a, b] = [places[i], places[i + 1]];
    const flat = (w0: number, w1: number, h: number, up: number, c: Vec3): void =>
      layStrip(
        m,
        a,
        b,
        [
          [w0, h],
          [w1, h],
        ],
        [0, up],
        c,
      );
    // A white bar of one metre at every tenth piece, from edge line to edge line. It lies at
    // 0.045, above the asphalt's 0.02, so the two don't flicker through each other.
    if (i % 10 === 0) flat(-EDGE_LINE.from, EDGE_LINE.from, 0.045, 1, WHITE);
    flat(-STUNT_RAND, STUNT_RAND, SIDE.low, -1, below);
    for (const side of [-1, 1]) {
      // Pieces 0 and 1 are white, 2 and 3 red, 4 and 5 white again.
      const kerb = Math.floor(i / 2) % 2 ? RED : WHITE;
      flat(side * ROAD_HALF, side * STUNT_RAND, 0.05, 1, kerb);
      flat(side * EDGE_LINE.from, side * EDGE_LINE.to, 0.02, 1, WHITE);
      layStrip(
        m,
        a,
        b,
        [
          [side * STUNT_RAND, SIDE.low],
          [side * STUNT_RAND, SIDE.high],
        ],
        [side, 0],
        edge,
      );
    }
  }
  const deck = new THREE.Mesh(geometry(m), paintedMat());
  deck.castShadow = deck.receiveShadow = true;
  const { from, to } = EDGE_LINE;
  // Read in pairs: left and right of the lines, and the lane between them. The gaps from `from` to
  // `to` stay free for the white lines, which lie at the same height of 0.02.
  const asphalt = [-ROAD_HALF, -to, -from, from, to, ROAD_HALF];
  // The step of 1 is the metre between two places; change it along with the loop above, or the
  // picture of the asphalt stretches.
  groep.add(
    deck,
    layAsphalt(places, 1, () => asphalt),
  );
}
