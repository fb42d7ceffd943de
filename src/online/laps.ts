/** Everybody's fastest laps: sends the player's, and reads the list and the ghosts on it. */
import { pk } from '../career/tuning';
import { keuze } from '../core/base/settings';
import { isRecord, store } from '../core/base/storage';
import { readStored } from '../core/base/stored';
import type { RaceState } from '../race/model/types';
import type { FriendChallenge } from '../race/rules/friend';
import { laadGeest } from '../race/rules/records';
import { NIVEAUS } from '../race/setup/settings';
import { gkApparaat, gkRest, gkSpelerNaam, HttpError } from './backend';
import { gkOnlineAan, type OnlineBlock } from './config';
import { leesVriendCode, maakVriendCode } from './friendcode';

/** By circuit, the lap that was last sent from here (s). */
const SENT = 'gk-online-best';
/** By circuit, the fastest lap that the list hasn't taken yet. */
const WAITS = 'gk-online-wacht';
/** Shorter laps aren't driven (s). */
const SHORTEST = 5;
const RACE_TIMES = { least: 20, most: 1800 };
const MOST_LAPS = 50;
const LONGEST_CODE = 190_000;
/** A ghost belongs to a lap when their times are this close (s). */
const SAME_LAP = 0.01;

/** A lap on its way to the list. */
export interface OnlineLap {
  circuit: string;
  niveau: string;
  /** fastest lap and whole race (s) */
  ronde: number;
  tijd: number;
  rondes: number;
  modus: string;
  /** car type, and its horsepower */
  auto: string;
  pk: number;
}

/** One player on a circuit's list. */
export interface TopListRow {
  plek: number;
  naam: string;
  ronde_ms: number;
  /** the player who asks */
  ik: boolean;
  heeft_geest: boolean;
  id: number;
  /** how many players the list has */
  totaal: number;
}

function waitingOn(circuit: string): OnlineLap | null {
  const laps = readStored(WAITS) ?? {};
  const lap = Object.hasOwn(laps, circuit) ? laps[circuit] : null;
  if (!isRecord(lap) || typeof lap.ronde !== 'number') return null;
  const { ronde, niveau, tijd, rondes, modus, auto, pk } = lap;
  return {
    circuit,
    ronde,
    niveau: String(niveau),
    tijd: Number(tijd),
    rondes: Number(rondes),
    modus: String(modus),
    auto: String(auto),
    pk: Number(pk),
  };
}

/** Whether a lap beats the last one that was sent. */
function isNews({ circuit, ronde }: OnlineLap): boolean {
  const sent = readStored(SENT) ?? {};
  const before = Object.hasOwn(sent, circuit) ? sent[circuit] : null;
  return typeof before !== 'number' || before > ronde + 0.0005;
}

/** Keeps a lap until the list has it; answers the fastest one that waits there. */
function waitsWith(lap: OnlineLap): OnlineLap {
  const other = waitingOn(lap.circuit);
  if (other && other.ronde <= lap.ronde) return other;
  store.write(WAITS, JSON.stringify({ ...readStored(WAITS), [lap.circuit]: lap }));
  return lap;
}

/** Nothing that slow waits any more. */
function waitsNoMore({ circuit, ronde }: OnlineLap): void {
  const { [circuit]: lap, ...others } = readStored(WAITS) ?? {};
  if (isRecord(lap) && Number(lap.ronde) >= ronde) store.write(WAITS, JSON.stringify(others));
}

let pending: OnlineLap | null = null;

/** Keeps the lap of a finished race for its result. */
export function keepLap(race: RaceState, ronde: number): void {
  if (!(ronde > SHORTEST && Number.isFinite(ronde))) return;
  const [car] = race.cars;
  const lap = {
    circuit: race.circuitDef.id,
    niveau: race.niveau,
    ronde,
    tijd: car.finishTime,
    rondes: race.path.laps,
    modus: keuze.modus,
    auto: car.type,
    pk: pk(car.type),
  };
  pending = lap;
  // The page may be closed before its result shows.
  void listOn().then((online) => online && isNews(lap) && waitsWith(lap));
}

export function takeLap(): OnlineLap | null {
  const lap = pending;
  pending = null;
  return lap;
}

/** The server's settings while there is a list of laps, else null. */
async function listOn(): Promise<OnlineBlock | null> {
  const online = await gkOnlineAan();
  return online && online.scorelijst !== false ? online : null;
}

const within = (value: number, least: number, most: number): number | null =>
  value >= least && value <= most ? Math.round(value) : null;

/** The ghost of a lap that was just sent. Without it the lap stands on the list all the same. */
async function sendGhost(id: unknown, { circuit, niveau, ronde }: OnlineLap): Promise<void> {
  const ghost = laadGeest(circuit);
  if (!ghost || Math.abs(ghost.lengte - ronde) >= SAME_LAP) return;
  // Strangers race it: their rides are no friends' rides.
  const data = await maakVriendCode(circuit, gkSpelerNaam(), false);
  if (!data || data.length >= LONGEST_CODE) return;
  const tijd_ms = Math.round(ronde * 1000);
  const row = { tijd_id: id, apparaat_id: gkApparaat(), circuit, niveau, tijd_ms, data };
  await gkRest('gk_geesten', { method: 'POST', body: JSON.stringify(row) });
}

/**
 * Sends a lap that beats the last one sent, or a faster one that no call has brought there yet; null while
 * there is no list.
 */
export async function gkOnlineInsturen(
  driven: OnlineLap,
): Promise<{ nieuw: boolean; id?: unknown } | null> {
  const online = await listOn();
  if (!online) return null;
  const lap = waitsWith(driven);
  if (!isNews(lap)) {
    waitsNoMore(lap);
    return { nieuw: false };
  }
  const { circuit, niveau, ronde, tijd, rondes, modus, auto } = lap;
  const reply = await gkRest('gk_tijden', {
    method: 'POST',
    headers: { Prefer: 'return=representation' },
    body: JSON.stringify({
      apparaat_id: gkApparaat(),
      naam: gkSpelerNaam(),
      circuit,
      niveau: Object.hasOwn(NIVEAUS, niveau) ? niveau : 'medium',
      ronde_ms: Math.round(ronde * 1000),
      tijd_ms: within(tijd, RACE_TIMES.least, RACE_TIMES.most) && Math.round(tijd * 1000),
      rondes: within(rondes, 1, MOST_LAPS),
      modus: modus === 'officieel' ? 'officieel' : 'oefen',
      auto: auto.slice(0, 30) || null,
      pk: Math.round(lap.pk) || null,
      versie: 'v142',
    }),
  }).catch((error) => {
    // No list ever takes a lap that can't be driven.
    if (error instanceof HttpError && error.status === 400) waitsNoMore(lap);
    throw error;
  });
  waitsNoMore(lap);
  store.write(SENT, JSON.stringify({ ...readStored(SENT), [circuit]: ronde }));
  const row: unknown = Array.isArray(reply) ? reply[0] : null;
  const id = isRecord(row) ? row.id : undefined;
  if (id !== undefined && online.geesten !== false) await sendGhost(id, lap).catch(() => {});
  return { nieuw: true, id };
}

/** Sends the laps whose calls failed, until one fails again. */
export async function sendWaiting(): Promise<void> {
  try {
    for (const circuit in readStored(WAITS)) {
      const lap = waitingOn(circuit);
      if (lap) await gkOnlineInsturen(lap);
    }
  } catch {
    // they go on waiting
  }
}

function rowOf(value: unknown): TopListRow | null {
  if (!isRecord(value)) return null;
  const { plek, naam, ronde_ms, ik, heeft_geest, id, totaal } = value;
  const numbers = [plek, ronde_ms, id, totaal].map(Number);
  if (typeof naam !== 'string' || !numbers.every(Number.isFinite)) return null;
  return {
    plek: numbers[0],
    naam,
    ronde_ms: numbers[1],
    ik: ik === true,
    heeft_geest: heeft_geest === true,
    id: numbers[2],
    totaal: numbers[3],
  };
}

/** The best on a circuit, and the player wherever he stands; null while there is no list. */
export async function gkOnlineTop(circuit: string, count = 10): Promise<TopListRow[] | null> {
  if (!(await listOn())) return null;
  const reply = await gkRest('rpc/gk_top_ronde', {
    method: 'POST',
    body: JSON.stringify({ p_circuit: circuit, p_apparaat: gkApparaat(), p_aantal: count }),
  });
  return (Array.isArray(reply) ? reply : []).map(rowOf).filter((row) => row !== null);
}

/** The ghost of a lap on a circuit's list. One of another circuit or another time is none. */
export async function gkOnlineGeest(circuit: string, row: TopListRow): Promise<FriendChallenge> {
  const path = `gk_geesten?select=data&tijd_id=eq.${encodeURIComponent(row.id)}&limit=1`;
  const reply = await gkRest(path);
  const found: unknown = Array.isArray(reply) ? reply[0] : null;
  if (!isRecord(found) || typeof found.data !== 'string') throw new Error('geen geest');
  const ghost = await leesVriendCode(found.data);
  const apart = Math.abs(ghost.lengte - row.ronde_ms / 1000);
  if (ghost.circuit !== circuit || apart > SAME_LAP) throw new Error('geen geest');
  return { ...ghost, naam: row.naam, van: null };
}
