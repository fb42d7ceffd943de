/** Best times and the ghost of the best lap. */
import { PartList } from '../../core/base/parts';
import { isRecord, store } from '../../core/base/storage';
import { readStored } from '../../core/base/stored';
import { AWAY } from '../../core/base/storedkeys';
import { __t, formatTime } from '../../core/base/text';
import { CIRCUITS } from '../../track/model/circuits';
import type { CircuitDef } from '../../track/model/types';
import { countsForPlayer } from '../model/state';
import type { RaceState } from '../model/types';
import { NIVEAUS } from '../setup/settings';

const RECORDS_KEY = 'mervald-gt-records';
export const GHOST_KEY = 'mervald-gt-geest-';
/** Which way of driving the stored times belong to. */
const DRIVING_MODEL_KEY = 'mervald-gt-rijmodel';
const DRIVING_MODEL = '2';
/** A ghost needs more values than this, four per sample. */
const SHORTEST_GHOST = 40;

/** The best race for a circuit, lap count and level. Times in seconds. */
export interface RaceRecord {
  tijd: number;
  /** fastest lap of that race */
  ronde: number;
  pos: number;
  /** car type */
  auto: string;
  /** year-month-day */
  datum: string;
}
/** The fastest lap ever on a circuit. */
export interface LapRecord {
  ronde: number;
  auto: string;
  datum: string;
}

export interface RecordBook {
  /** by circuit, laps and level */
  races: Record<string, RaceRecord>;
  /** by circuit */
  rondes: Record<string, LapRecord>;
}

/** A driven lap: time (s), distance into the lap (m), lateral (m) and heading (rad), 30 a second. */
export interface GhostLap {
  lengte: number;
  data: number[];
  /** times at one third, two thirds and the whole lap */
  splits: [number, number, number] | null;
}

/** The name under which a circuit's times are kept. */
export const bookName = ({ id, boek }: Pick<CircuitDef, 'id' | 'boek'>): string => boek ?? id;

export const recordSleutel = (circuit: string, laps: number, level: string): string =>
  `${circuit}|${laps}|${level}`;
const LAP_PREFIX = 'ronde|';

const isNumber = (v: unknown): v is number => typeof v === 'number' && Number.isFinite(v);
const asText = (v: unknown): string => (typeof v === 'string' ? v : '');

/** The stored records; what isn't a record is left out. */
export function leesRecords(): RecordBook {
  const book: RecordBook = { races: {}, rondes: {} };
  for (const [key, r] of Object.entries(readStored(RECORDS_KEY) ?? {})) {
    if (!isRecord(r) || !isNumber(r.ronde)) continue;
    const lap = { ronde: r.ronde, auto: asText(r.auto), datum: asText(r.datum) };
    if (key.startsWith(LAP_PREFIX)) book.rondes[key.slice(LAP_PREFIX.length)] = lap;
    else if (isNumber(r.tijd))
      book.races[key] = { ...lap, tijd: r.tijd, pos: isNumber(r.pos) ? r.pos : 0 };
  }
  return book;
}

function bewaarRecords({ races, rondes }: RecordBook): void {
  const laps = Object.entries(rondes).map(([circuit, r]) => [LAP_PREFIX + circuit, r]);
  const known = { ...races, ...Object.fromEntries(laps) };
  store.write(RECORDS_KEY, JSON.stringify({ ...readStored(RECORDS_KEY), ...known }));
}

/** What a finished race did to the records. */
export interface RecordResult {
  /** fastest race and fastest lap so far */
  totaal: boolean;
  ronde: boolean;
  /** the race record before this one */
  oud: RaceRecord | undefined;
}

/** Hears the fastest lap (s) of each race that counts; the lists that players share take it from here. */
export const AFTER_RECORD = new PartList<RaceState, number>();

/** Enters a finished race in the book. */
export function registreerRecord(
  race: RaceState,
  tijd: number,
  ronde: number,
  pos: number,
): RecordResult {
  const book = leesRecords();
  const { boek } = race.circuitDef;
  const id = bookName(race.circuitDef);
  const key = recordSleutel(id, race.path.laps, race.niveau);
  const oud = book.races[key];
  const lap = {
    ronde,
    auto: race.cars[0].type,
    datum: new Date().toISOString().slice(0, 10),
  };
  const counts = countsForPlayer(race);
  const result = {
    totaal: counts && (!oud || tijd < oud.tijd),
    ronde: counts && (!book.rondes[id] || ronde < book.rondes[id].ronde),
    oud,
  };
  if (!counts) return result;
  if (result.totaal) book.races[key] = { ...lap, tijd, pos };
  if (result.ronde) book.rondes[id] = lap;
  if (result.totaal || result.ronde) bewaarRecords(book);
  // What keeps a book of its own stays out of the lists that players share.
  if (!boek) AFTER_RECORD.run(race, ronde);
  return result;
}

/** The ghost of the fastest lap on a circuit, or null. */
export function laadGeest(circuit: string): GhostLap | null {
  const r = readStored(`${GHOST_KEY}${circuit}`);
  if (!r || !isNumber(r.lengte) || !Array.isArray(r.data) || !r.data.every(isNumber)) return null;
  if (r.data.length <= SHORTEST_GHOST || r.data.length % 4 !== 0 || r.lengte <= 0) return null;
  const s = Array.isArray(r.splits) && r.splits.every(isNumber) ? r.splits : [];
  return {
    lengte: r.lengte,
    data: r.data,
    splits: s.length === 3 ? [s[0], s[1], s[2]] : null,
  };
}

/**
 * The storage is full: the ghosts go first, the longest one before the others, and before all of them those of
 * players who aren't here.
 */
export function dropGhost(): boolean {
  const ghosts = store.keys().filter((key) => key.startsWith(GHOST_KEY));
  const away = ghosts.filter((key) => key.includes(AWAY));
  const longest = (away.length ? away : ghosts).sort((a, b) => store.room(b) - store.room(a))[0];
  // One that only this visit remembers frees nothing.
  if (longest === undefined || store.room(longest) === 0) return false;
  store.erase(longest);
  return true;
}

/** Keeps a lap as the circuit's ghost, unless the stored one is as fast. */
export function bewaarGeest(race: RaceState, { lengte, data, splits }: GhostLap): void {
  const { id } = race.circuitDef;
  const old = laadGeest(id);
  if (!countsForPlayer(race) || (old && old.lengte <= lengte)) return;
  const round = data.map((v, i) =>
    i % 4 ? Math.round(v * 100) / 100 : Math.round(v * 1000) / 1000,
  );
  store.write(`${GHOST_KEY}${id}`, JSON.stringify({ lengte, data: round, splits }));
}

/**
 * Removes times that were driven with an earlier way of driving; once, at start-up. The book is kept
 * aside. What a later version of the game stored stays as it is.
 */
export function eraseOldRecords(): void {
  const driven = store.read(DRIVING_MODEL_KEY);
  if (driven !== null && !(Number(driven) < Number(DRIVING_MODEL))) return;
  const book = store.read(RECORDS_KEY);
  if (book !== null) store.write(`${RECORDS_KEY}-reserve`, book);
  for (const s of store.keys()) if (s === RECORDS_KEY || s.startsWith(GHOST_KEY)) store.erase(s);
  store.write(DRIVING_MODEL_KEY, DRIVING_MODEL);
}

/** The player's times as markup, in the order of the menus. Names come from the game's own tables. */
export function tekenRecordsHTML(): string {
  const { races, rondes } = leesRecords();
  const blocks: string[] = [];
  for (const def of CIRCUITS) {
    const { naam } = def;
    const id = bookName(def);
    const lines: string[] = [];
    const fastest = rondes[id];
    if (fastest) lines.push(`${__t('snelste ronde')} <em>${formatTime(fastest.ronde)}</em>`);
    const own = Object.entries(races)
      .map(([key, r]) => ({ ...r, throttleShare: key.split('|') }))
      .filter(
        ({ throttleShare: [circuit, , level] }) => circuit === id && Object.hasOwn(NIVEAUS, level),
      )
      .map((r) => ({
        ...r,
        laps: Number(r.throttleShare[1]),
        niveau: r.throttleShare[2] as keyof typeof NIVEAUS,
      }))
      .sort((a, b) => a.laps - b.laps || a.tijd - b.tijd);
    for (const r of own) {
      const place = r.pos ? ` · P${r.pos}` : '';
      // A track without laps has no levels either.
      const way = r.laps > 1 ? `${r.laps} ${__t('rondes')} · ${NIVEAUS[r.niveau].naam} · ` : '';
      lines.push(`${way}<em>${formatTime(r.tijd)}</em>${place}`);
    }
    if (lines.length > 0)
      blocks.push(`<div class="rec-c"><b>${__t(naam)}</b><br>${lines.join('<br>')}</div>`);
  }
  if (blocks.length > 0) return blocks.join('');
  const empty = __t(
    'Nog geen tijden. Rijd een race en je beste tijden komen hier te staan. Je rijdt daarna ook tegen je eigen geest.',
  );
  return `<p class="m-klein">${empty}</p>`;
}
