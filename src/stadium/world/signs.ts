/** What stands on the road and beside it: ramps, arrows before bends, warnings, the start line. */
import * as THREE from 'three';
import { type Along, type Frame, Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { ROAD_HALF, STEP } from '../../track/model/circuits';
import { DECK_HALF, STUNT_AANLOOP, STUNT_LIP, STUNT_RAND } from '../shapes/elements';
import { clothOf, PLAIN_CLOTH, roadMaterials, WHITE_SPOT } from './paint';
import { isOpen, nearLoop, roadPlace, type Stadium } from './survey';

const DARK = tone('#475569');

/** Carries what stands beside the deck: an arm from its edge, out under the thing's foot (m). */
export function bracket(skin: Skin, q: Frame, lat: number, reach = 0.7): void {
  const side = Math.sign(lat);
  const out = Math.abs(lat) + reach;
  const middle = (DECK_HALF - 0.3 + out) / 2;
  skin.box(q, [side * middle, -0.2, 0], [out - middle, 0.18, 0.45], DARK, WHITE_SPOT);
  // A strut below it, back to the side of the deck.
  skin.box(
    q,
    [side * (DECK_HALF + (out - DECK_HALF) / 2), -0.7, 0],
    [(out - DECK_HALF) / 2, 0.35, 0.12],
    DARK,
    WHITE_SPOT,
  );
}

/** An arrow of three chevrons to one side, on a board of its own. */
const BOARD = { wide: 2.6, high: 1.3, up: 1.75 };

function arrowBoard(skin: Skin, q: Along, side: 1 | -1, night: boolean): void {
  const lat = side * (STUNT_RAND + 1.7);
  const white = tone('#ffffff', night ? 0.7 : 0.15);
  const red = tone('#e11d48', night ? 0.9 : 0.2);
  // It faces who comes, and points into the bend: away from where it stands.
  skin.box(q, [lat, BOARD.up, 0], [BOARD.wide / 2, BOARD.high / 2, 0.05], white, WHITE_SPOT);
  for (const x of [-0.9, 0.9])
    skin.box(q, [lat + x, 0.5, 0.06], [0.07, 0.7, 0.05], DARK, WHITE_SPOT);
  for (let c = -1; c <= 1; c++)
    for (const half of [1, -1]) {
      const tip = lat - side * (0.32 + 0.75 * c);
      const back = tip + side * 0.42;
      const width = side * 0.24;
      const corners = [
        [tip, 0],
        [back, 0.48 * half],
        [back + width, 0.48 * half],
        [tip + width, 0],
      ].map(([x, y]) =>
        skin.corner(
          [
            q.p[0] + x * q.r[0] - 0.06 * q.t[0],
            q.p[1] + BOARD.up + y,
            q.p[2] + x * q.r[2] - 0.06 * q.t[2],
          ],
          [-q.t[0], 0, -q.t[2]],
          WHITE_SPOT,
          0,
          red,
        ),
      );
      const [a, b, d, e] =
        side * half > 0 ? corners : [corners[0], corners[3], corners[2], corners[1]];
      skin.triangle(a, b, d);
      skin.triangle(a, d, e);
    }
  bracket(skin, q, lat, 1);
}

/** Bends sharper than this have arrows (rad per sample), one every so many samples. */
const BEND = 0.035;
const EVERY = 3;

function layArrows(skin: Skin, w: Stadium): void {
  const { samples } = w.path;
  for (let i = 0; i < samples.length; i += EVERY) {
    const { turn } = samples[i];
    const d = i * STEP;
    if (Math.abs(turn) < BEND || isOpen(w, d, 10) || nearLoop(w, d, 10, 35)) continue;
    // Outside the bend: a road that turns right has it on the driver's left.
    arrowBoard(skin, roadPlace(w.path, d), turn > 0 ? 1 : -1, w.dusk);
  }
}

/** A ramp rises over its run-up, solid down to the road, with a bar of light at its lip. */
function layRamp(skin: Skin, { path, colour }: Stadium, a: number, b: number): void {
  const half = ROAD_HALF + 0.75;
  const light: Tone = { colour, glow: 1.6 };
  const places: Along[] = [];
  for (let k = 0; k <= STUNT_AANLOOP; k += 2) places.push(roadPlace(path, a - STUNT_AANLOOP + k));
  const high = (q: Along): number => 0.03 + (STUNT_LIP * (q.s - a + STUNT_AANLOOP)) / STUNT_AANLOOP;
  const plain = tone('#ffffff', 0.12);
  skin.strip(places, (q) => [-half, high(q), half, high(q)], clothOf('ramp'), plain);
  for (const side of [1, -1])
    skin.strip(
      places,
      (q) => (side > 0 ? [half, high(q), half, 0] : [-half, 0, -half, high(q)]),
      PLAIN_CLOTH,
      { colour, glow: 0.15 },
    );
  const lip = places[places.length - 1];
  skin.plate(
    lip,
    [half, STUNT_LIP + 0.03, half, -0.3, -half, -0.3, -half, STUNT_LIP + 0.03],
    1,
    WHITE_SPOT,
    DARK,
  );
  skin.box(lip, [0, STUNT_LIP + 0.02, 0], [half + 0.2, 0.1, 0.2], light, WHITE_SPOT);
  skin.box(roadPlace(path, b), [0, 0.05, 0.1], [half + 0.2, 0.08, 0.2], light, WHITE_SPOT);
}

function layStart(skin: Skin, q: Along): void {
  const columns = 12;
  const cell = (2 * ROAD_HALF) / columns;
  for (let row = 0; row < 3; row++)
    for (let k = 0; k < columns; k++)
      skin.box(
        q,
        [(k + 0.5) * cell - ROAD_HALF, 0.01, (row + 0.5) * cell],
        [cell / 2, 0.012, cell / 2],
        tone((k + row) % 2 ? '#f4f4f2' : '#0b0b0e'),
        WHITE_SPOT,
        0,
        4,
      );
}

export function placeStadiumSigns(w: Stadium): void {
  const skin = new Skin();
  layStart(skin, roadPlace(w.path, 0));
  layArrows(skin, w);
  for (const { a, b } of w.shapes.gaten) layRamp(skin, w, a, b);
  const o = new THREE.Mesh(skin.geometry(), roadMaterials(w.low).paint);
  o.castShadow = o.receiveShadow = true;
  w.groep.add(o);
}
