/**
 * Times at the gates, beside the player's best ones there. What is new goes to GATE_TIMES: to the
 * gate, which flashes, and to the display.
 */
import { PartList } from '../../core/base/parts';
import { ownValue, store } from '../../core/base/storage';
import { readStored } from '../../core/base/stored';
import { formatTime } from '../../core/base/text';
import { type SectorGate, sectorGates } from '../../track/road/sectorgates';
import { countsForPlayer } from '../model/state';
import type { RaceState } from '../model/types';

const PREFIX = 'gk222-split-';
const FIRST = '#facc15';
const FASTER = '#22c55e';
const SLOWER = '#ef4444';
/** A car that is put elsewhere passes nothing on its way (m in a step). */
const JUMP = 60;

/** Seconds as "32.10", from a minute on as "1:05.03". */
export const gk222Fmt = (t: number): string => formatTime(t).replace(/^0:0?/, '');

export interface Split {
  tijd: string;
  /** to the best so far, as "-0.41"; empty for the first time */
  verschil: string;
  kleur: string;
}

export interface GateTime extends Split {
  /** which gate: its sector, or the number of a stunt track's checkpoint */
  gate: { sector: 1 | 2 } | { checkpoint: number };
}

/** The player passed a gate. */
export const GATE_TIMES = new PartList<GateTime, RaceState>();

/** The best times at the gates of one track, by the gate's name. */
type Bests = Record<string, unknown>;

interface Memory {
  gates: readonly SectorGate[];
  /** where the car was after the last step (m) */
  distance: number;
  key: string;
  bests: Bests;
}

const memories = new WeakMap<RaceState, Memory>();

function memoryOf(race: RaceState, key: string): Memory {
  let m = memories.get(race);
  if (!m) {
    const { path, circuitDef, cars } = race;
    m = {
      gates: sectorGates(path, circuitDef),
      distance: cars[0].distance,
      key,
      bests: readStored(`${PREFIX}${key}`) ?? {},
    };
    memories.set(race, m);
  }
  return m;
}

/** A time beside the best one so far, if there is one. */
export function splitText(t: number, best: number | null): Split {
  const tijd = gk222Fmt(t);
  if (best === null) return { tijd, verschil: '', kleur: FIRST };
  const d = t - best;
  const verschil = (d <= 0 ? '-' : '+') + Math.abs(d).toFixed(2);
  return { tijd, verschil, kleur: d <= 0 ? FASTER : SLOWER };
}

/** Compares a time with the best one at that gate, which it replaces when it's better. */
function compare(race: RaceState, { key, bests }: Memory, gate: string, t: number): Split {
  const stored = ownValue(bests, gate);
  const best = typeof stored === 'number' && stored > 0 ? stored : null;
  if (countsForPlayer(race) && (best === null || t < best)) {
    bests[gate] = t;
    store.write(`${PREFIX}${key}`, JSON.stringify(bests));
  }
  return splitText(t, best);
}

/** One step of the player's car past the sector gates, after it has moved. */
export function sectorStap(race: RaceState): void {
  const [car] = race.cars;
  const m = memories.get(race) ?? memoryOf(race, `${race.circuitDef.id}|${race.niveau}`);
  const moved = car.distance - m.distance;
  m.distance = car.distance;
  if (moved <= 0 || moved >= JUMP || car.finished) return;
  const lap = race.path.totalLength;
  const to = car.distance - Math.floor(car.distance / lap) * lap;
  for (const { sector, line } of m.gates) {
    if (line <= to - moved || line > to) continue;
    const split = compare(race, m, `s${sector}`, race.raceTime - car.lapStart);
    GATE_TIMES.run({ ...split, gate: { sector } }, race);
  }
}

/** The player's truck has reached a checkpoint, numbered from 1. */
export function passCheckpoint(race: RaceState, checkpoint: number): Split {
  const m = memoryOf(race, race.circuitDef.id);
  const split = compare(race, m, String(checkpoint), race.raceTime);
  GATE_TIMES.run({ ...split, gate: { checkpoint } }, race);
  return split;
}
