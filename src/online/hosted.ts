/**
 * The list of laps that a page around the game keeps for everybody with whom it shares the game. Each
 * player has a document there with their best lap for every circuit and level.
 */

import { keuze } from '../core/base/settings';
import { isRecord, ownValue } from '../core/base/storage';
import type { RaceState } from '../race/model/types';

/** What the page around the game offers, as `window.gameHost`. */
export interface GameHost {
  /** a service by its name; nothing when the page hasn't got it */
  service<K extends keyof HostServices>(name: K): Promise<HostServices[K] | null | undefined>;
}

interface HostServices {
  db: HostStore;
  user: HostUsers;
  downloads: HostDownloads;
}

interface HostDownloads {
  /** asks the player and keeps the file; a refusal has the code "declined" */
  save(file: Blob, name: string): Promise<void>;
}

interface HostStore {
  read(path: string): Promise<{ exists: boolean; data?: unknown }>;
  /** lays a part over a document; the keys that it doesn't name stay */
  update(path: string, part: object): Promise<void>;
  write(path: string, whole: object): Promise<void>;
  readAll(collection: string): Promise<{ id: string; data: unknown }[]>;
}

interface HostUsers {
  /** the player's id, empty for nobody */
  current(): Promise<string>;
  profiles(ids: string[]): Promise<Record<string, { name?: string }>>;
}

interface Connection {
  db: HostStore;
  user: HostUsers;
  id: string;
}

/** The page has its own work to do first (ms). */
const CONNECT_AFTER = 3000;
/** Places that the card shows. */
export const SHOWN = 8;

let connection: Promise<Connection | null> | null = null;

async function connect(): Promise<Connection | null> {
  try {
    const host = window.gameHost;
    const db = await host?.service('db');
    const user = await host?.service('user');
    const id = await user?.current();
    return db && user && id ? { db, user, id } : null;
  } catch {
    return null;
  }
}

/** The services of the page around the game, or null where there are none. */
export const gkOnline = (): Promise<Connection | null> => (connection ??= connect());

export const startHosted = (): void => void setTimeout(gkOnline, CONNECT_AFTER);

/** Under which name a race's laps are kept. */
const gkOnSleutel = ({ circuitDef, niveau }: RaceState): string => `${circuitDef.id}|${niveau}`;

interface HostedLap {
  /** fastest lap (s) */
  r: number;
  auto: string;
}

/** The lap that a document holds under a key. */
function lapIn(data: unknown, key: string): HostedLap | null {
  const laps = isRecord(data) && isRecord(data.b) ? data.b : {};
  const lap = ownValue(laps, key);
  if (!isRecord(lap) || typeof lap.r !== 'number' || !(lap.r > 0)) return null;
  return { r: lap.r, auto: String(lap.auto ?? '') };
}

const rounded = (seconds: number): number => Math.round(seconds * 1000) / 1000;

/** Stores a lap when it is the player's best there. */
async function gkOnInzenden(race: RaceState, ronde: number): Promise<void> {
  const there = await gkOnline();
  if (!there) return;
  const { db, id } = there;
  const path = `scores/${id}`;
  const key = gkOnSleutel(race);
  const [car] = race.cars;
  const { exists, data } = await db.read(path);
  const before = lapIn(data, key);
  if (before && before.r <= rounded(ronde)) return;
  const lap = {
    r: rounded(ronde),
    t: rounded(car.finishTime),
    n: race.path.laps,
    auto: car.type,
    d: new Date().toISOString().slice(0, 10),
  };
  await (exists ? db.update(path, { b: { [key]: lap } }) : db.write(path, { b: { [key]: lap } }));
}

let sending: Promise<void> = Promise.resolve();

/** A race is over; its list waits until the lap is there, or has failed to get there. */
export function sendToHost(race: RaceState, ronde: number): void {
  if (keuze.modus === 'officieel') return;
  sending = gkOnInzenden(race, ronde).catch(() => {});
}

export interface HostedList {
  /** fastest first */
  rijen: (HostedLap & { id: string })[];
  /** of the first ones and of the player */
  namen: Record<string, { name?: string }>;
  ik: string;
}

/** Everybody's best lap for a race's circuit and level, or null outside such a page. */
export async function gkOnLijst(race: RaceState): Promise<HostedList | null> {
  const there = await gkOnline();
  if (!there) return null;
  await sending;
  const { db, user, id: ik } = there;
  const key = gkOnSleutel(race);
  const rijen = (await db.readAll('scores'))
    .flatMap(({ id, data }) => {
      const lap = lapIn(data, key);
      return lap ? [{ ...lap, id }] : [];
    })
    .sort((a, b) => a.r - b.r);
  const named = new Set([...rijen.slice(0, SHOWN).map(({ id }) => id), ik]);
  return { rijen, namen: await user.profiles([...named]), ik };
}
