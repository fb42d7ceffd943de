/** Sector times of every lap, and the player's best lap on a circuit as a ghost to race. */
import { vrijeRit } from '../../career/career';
import { speldeel } from '../../core/base/gameparts';
import { clamp } from '../../core/base/math';
import { __t, formatTime } from '../../core/base/text';
import { sectorGates } from '../../track/road/sectorgates';
import { showMessage } from '../model/feedback';
import { countsForPlayer } from '../model/state';
import type { RaceState } from '../model/types';
import { type FriendChallenge, friendIn } from './friend';
import { bewaarGeest, type GhostLap, laadGeest } from './records';
import { type GateTime, type Split, splitText } from './splits';

/** Every so many steps the car's place is noted: 30 times a second. */
const EVERY = 4;
/** Values that a lap must have to be worth keeping, four for each place. */
const SHORTEST = 40;
const CHIP_TIME = 2.2;
/** When it is told whom one races, after the news of the start, and for how long (s). */
const VERSUS = { from: 1.6, t: 3.2 };

type Splits = [number, number, number];

export interface PracticeFlow {
  sector: number;
  /** times of this lap's sectors, from its beginning (s) */
  splits: number[];
  besteSplits: Splits | null;
  /** time and distance in the lap, offset, heading */
  opname: number[];
  geest: GhostLap | null;
  /** somebody else's lap, which is shown in place of the own one */
  vriend: FriendChallenge | null;
  tel: number;
  laps: number;
  chip: { tekst: string; kleur: string; t: number } | null;
}

const flows = new WeakMap<RaceState, PracticeFlow>();

/** What this race knows of its laps; made at the first question. */
export function flowState(race: RaceState): PracticeFlow {
  let flow = flows.get(race);
  if (!flow) {
    const geest = vrijeRit() ? laadGeest(race.circuitDef.id) : null;
    flow = {
      sector: 0,
      splits: [],
      besteSplits: geest?.splits ?? null,
      opname: [],
      geest,
      vriend: vrijeRit() ? friendIn(race) : null,
      tel: 0,
      laps: 0,
      chip: null,
    };
    flows.set(race, flow);
  }
  return flow;
}

/** Tells a sector's time, beside the best one when there is one. */
function toonSplit(flow: PracticeFlow, k: number, time: number): void {
  const best = flow.besteSplits?.[k];
  const name = `S${k + 1}  `;
  if (best === undefined) {
    flow.chip = { tekst: name + formatTime(time), kleur: '#e5e7eb', t: CHIP_TIME };
    return;
  }
  const d = time - best;
  flow.chip = {
    tekst: `${name}${d <= 0 ? '−' : '+'}${Math.abs(d).toFixed(2)}`,
    kleur: d <= 0 ? '#34d399' : '#f87171',
    t: CHIP_TIME,
  };
}

/** Where a gate stands, its own time is told. */
const hasGate = ({ path, circuitDef }: RaceState, sector: number): boolean =>
  sectorGates(path, circuitDef).some((gate) => gate.sector === sector);

function showSplit(flow: PracticeFlow, sector: number, { tijd, verschil, kleur }: Split): void {
  flow.chip = { tekst: `S${sector}  ${tijd}${verschil && `  ${verschil}`}`, kleur, t: CHIP_TIME };
}

/** What a gate tells the player shows here too. */
export function showGateTime(time: GateTime, race: RaceState): void {
  if ('sector' in time.gate) showSplit(flowState(race), time.gate.sector, time);
}

function lapDone(race: RaceState, flow: PracticeFlow): void {
  const { lapTimes, lastLap } = race.cars[0];
  flow.splits.push(lastLap);
  // The last sector ends at the finish line: it looks like the gates of this lap, if there are any.
  if (hasGate(race, 1) || hasGate(race, 2))
    showSplit(flow, 3, splitText(lastLap, flow.besteSplits?.[2] ?? null));
  else toonSplit(flow, 2, lastLap);
  if (lastLap <= Math.min(...lapTimes) + 1e-6 && flow.splits.length === 3) {
    const [a, b, c] = flow.splits;
    const splits: Splits = [a, b, c];
    flow.besteSplits = splits;
    const worth = vrijeRit() && countsForPlayer(race) && flow.opname.length > SHORTEST;
    if (worth && (!flow.geest || lastLap < flow.geest.lengte)) {
      flow.geest = { lengte: lastLap, data: flow.opname, splits };
      bewaarGeest(race, flow.geest);
    }
  }
  Object.assign(flow, { splits: [], sector: 0, opname: [], tel: 0 });
}

/** Says whose lap there is to beat. */
function tellFriend(race: RaceState, { naam, lengte }: FriendChallenge): void {
  showMessage(race, {
    tekst: `VS ${naam.toUpperCase()}`,
    sub: `${__t('Te verslaan: ')}${formatTime(lengte)}`,
    t: VERSUS.t,
  });
}

/** One step of the player's car, after it has moved. */
export function flowStap(race: RaceState, dt: number): void {
  const [car] = race.cars;
  const flow = flowState(race);
  if (flow.chip && (flow.chip.t -= dt) <= 0) flow.chip = null;
  const { raceTime } = race;
  if (flow.vriend && raceTime >= VERSUS.from && raceTime - dt < VERSUS.from)
    tellFriend(race, flow.vriend);
  if (car.lapTimes.length > flow.laps) {
    flow.laps = car.lapTimes.length;
    lapDone(race, flow);
  }
  if (car.finished || car.distance < 0) return;
  const L = race.path.totalLength;
  const d = car.distance - (car.ronde - 1) * L;
  const time = race.raceTime - car.lapStart;
  const sector = Math.min(2, Math.floor(d / (L / 3)));
  if (sector > flow.sector) {
    flow.sector = sector;
    flow.splits.push(time);
    if (!hasGate(race, sector)) toonSplit(flow, flow.splits.length - 1, time);
  }
  if (flow.tel++ % EVERY === 0 && vrijeRit()) flow.opname.push(time, d, car.lateral, car.heading);
}

export interface GhostPlace {
  distance: number;
  lateral: number;
  heading: number;
  /** 0..1; it fades near the player */
  shows: number;
}

const place: GhostPlace = { distance: 0, lateral: 0, heading: 0, shows: 0 };

/** Where the ghost is now, or null while there is none to see. */
export function ghostPlace(race: RaceState): GhostPlace | null {
  const [car] = race.cars;
  const flow = flowState(race);
  const ghost = flow.vriend ?? flow.geest;
  if (!ghost || car.finished || race.raceDone || !vrijeRit() || !speldeel('geesten')) return null;
  const t = race.raceTime - car.lapStart;
  const { data, lengte } = ghost;
  if (t > lengte || race.countdown > 0) return null;
  let low = 0;
  let high = data.length / 4 - 1;
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    if (data[4 * middle] <= t) low = middle;
    else high = middle - 1;
  }
  const a = 4 * low;
  const b = Math.min(a + 4, data.length - 4);
  const u = data[b] > data[a] ? clamp((t - data[a]) / (data[b] - data[a]), 0, 1) : 0;
  const turn = Math.atan2(Math.sin(data[b + 3] - data[a + 3]), Math.cos(data[b + 3] - data[a + 3]));
  place.distance =
    data[a + 1] + u * (data[b + 1] - data[a + 1]) + (car.ronde - 1) * race.path.totalLength;
  place.lateral = data[a + 2] + u * (data[b + 2] - data[a + 2]);
  place.heading = data[a + 3] + u * turn;
  place.shows = clamp((Math.abs(place.distance - car.distance) - 2) / 10, 0, 1);
  return place;
}
