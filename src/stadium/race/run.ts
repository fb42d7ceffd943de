/** Sets out what a race in the stadium has on its road. Nothing is drawn here. */

import type { RaceState } from '../../race/model/types';
import { kromming } from '../../track/model/along';
import { STEP } from '../../track/model/circuits';
import type { CircuitDef, TrackPath } from '../../track/model/types';
import { between, stuntGaten, stuntLoops, type TrackShapes } from '../shapes/elements';
import { stuntRollen } from '../shapes/roll';
import type { StuntObstacle, StuntRing, StuntRunState } from './model';

/** Checkpoints come every so many metres, and keep clear of what begins or ends near them (m). */
const CHECKPOINT = { every: 240, last: 120, step: 12, tries: 30, end: 60 };
const CLEAR = { gap: [130, 25], loop: [90, 35], roll: [40, 40] } as const;
/** Rings over the road: the first, every so many metres, and how far from all else (m). */
const NEON = { first: 120, every: 260, last: 60, gap: 60, loop: 80 };
const NEON_RING = { h: 2.6, r: 3.6 };
const GOLD_RING = { h: 6.5, r: 4.6 };
/** A sharper bend has no ring (rad per sample). */
const BEND = 0.02;
/** Phase of what moves, per metre of its place (rad). */
const PHASE = 0.37;

/** What shapes the road of a track. */
export const shapesOf = (def: CircuitDef, path: TrackPath): TrackShapes => ({
  gaten: stuntGaten(def),
  loops: stuntLoops(def),
  rollen: stuntRollen(def, path),
});

const isClear = (path: TrackPath, { gaten, loops, rollen }: TrackShapes, d: number): boolean =>
  !gaten.some(({ a, b }) => between(path, d, a - CLEAR.gap[0], b + CLEAR.gap[1])) &&
  !loops.some((l) => between(path, d, l.d - CLEAR.loop[0], l.d + CLEAR.loop[1])) &&
  !rollen.some((r) => between(path, d, r.d - CLEAR.roll[0], r.d + r.len + CLEAR.roll[1]));

/** Where the gates of a lap stand (m). */
export function checkpoints(path: TrackPath, shapes: TrackShapes): number[] {
  const found: number[] = [];
  const lap = path.totalLength;
  for (let goal = CHECKPOINT.every; goal < lap - CHECKPOINT.last; goal += CHECKPOINT.every) {
    let d = goal;
    for (let k = 0; k < CHECKPOINT.tries && !isClear(path, shapes, d); k++) d += CHECKPOINT.step;
    // Two that are pushed onto one spot would set each other off.
    if (isClear(path, shapes, d) && d <= lap - CHECKPOINT.end && d !== found.at(-1)) found.push(d);
  }
  return found;
}

function rings(path: TrackPath, { gaten, loops, rollen }: TrackShapes): StuntRing[] {
  const list: StuntRing[] = gaten.map(({ a, b }) => ({
    d: (a + b) / 2,
    ...GOLD_RING,
    goud: true,
    ronde: -1,
  }));
  for (let d = NEON.first; d < path.totalLength - NEON.last; d += NEON.every) {
    const taken =
      gaten.some(({ a, b }) => between(path, d, a - NEON.gap, b + NEON.gap)) ||
      loops.some((l) => between(path, d, l.d - NEON.loop, l.d + NEON.loop)) ||
      rollen.some((r) => between(path, d, r.d - 8, r.d + r.len + 8)) ||
      Math.abs(kromming(path, d) * STEP) > BEND;
    if (!taken) list.push({ d, ...NEON_RING, goud: false, ronde: -1 });
  }
  return list;
}

function newRun(def: CircuitDef, path: TrackPath): StuntRunState {
  const shapes = shapesOf(def, path);
  const run: StuntRunState = {
    ...shapes,
    eff: { ijs: false, slowmo: 0, geenstuur: 0, motoruit: 0 },
    cps: checkpoints(path, shapes),
    cpLaatst: 0,
    cpD: 1,
    vakken: [],
    ijs: [],
    obst: [],
    munten: [],
    ringen: rings(path, shapes),
    combo: 1,
    comboT: 0,
    valRonde: false,
    rondes: 0,
  };
  const obstacle = (soort: StuntObstacle['soort'], d: number, lat = 0): void =>
    void run.obst.push({ soort, d, lat, hoek: 0, fase: d * PHASE, koel: 0, weg: null });
  for (const e of def.stunt ?? []) {
    switch (e.soort) {
      case 'munt':
        run.munten.push({ d: e.d, lat: e.lat, h: e.h ?? 1, ronde: -1 });
        break;
      case 'ijs':
        run.ijs.push({ d: e.d, len: e.eind - e.d + (e.eind > e.d ? 0 : path.totalLength) });
        break;
      case 'blok':
      case 'kegel':
        obstacle(e.soort, e.d, e.lat);
        break;
      case 'hamer':
      case 'schuifmuur':
      case 'draaibalk':
        obstacle(e.soort, e.d);
        break;
      case 'schans':
      case 'looping':
      case 'kurk':
      case 'wand':
        break;
      default:
        run.vakken.push({ soort: e.soort, d: e.d, ronde: -1 });
    }
  }
  return run;
}

/** The run of a race; made when it's first asked for. */
export const runOf = (race: RaceState): StuntRunState =>
  (race.stunt ??= newRun(race.circuitDef, race.path));
