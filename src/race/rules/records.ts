import { isRecord, winkel } from '../../core/storage';
import { leesBewaard } from '../../core/stored';
import { __t, formatTime } from '../../core/text';
import { CIRCUITS } from '../../track/circuits';
import { teltMee } from '../model/state';
import type { RaceState } from '../model/types';
import { NIVEAUS } from '../setup/settings';

const BOEK = 'mervald-gt-records';
const GEEST = 'mervald-gt-geest-';
/** Which way of driving the stored times belong to. */
const RIJMODEL = 'mervald-gt-rijmodel';
const RIJMODEL_NU = '2';
/** A ghost needs more values than this, four per sample. */
const KORTSTE_GEEST = 40;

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

export const recordSleutel = (circuit: string, rondes: number, niveau: string): string =>
  `${circuit}|${rondes}|${niveau}`;
const RONDE = 'ronde|';

const getal = (v: unknown): v is number => typeof v === 'number' && Number.isFinite(v);
const tekst = (v: unknown): string => (typeof v === 'string' ? v : '');

/** The stored records; what isn't a record is left out. */
export function leesRecords(): RecordBook {
  const boek: RecordBook = { races: {}, rondes: {} };
  for (const [sleutel, r] of Object.entries(leesBewaard(BOEK) ?? {})) {
    if (!isRecord(r) || !getal(r.ronde)) continue;
    const lap = { ronde: r.ronde, auto: tekst(r.auto), datum: tekst(r.datum) };
    if (sleutel.startsWith(RONDE)) boek.rondes[sleutel.slice(RONDE.length)] = lap;
    else if (getal(r.tijd))
      boek.races[sleutel] = { ...lap, tijd: r.tijd, pos: getal(r.pos) ? r.pos : 0 };
  }
  return boek;
}

function bewaarRecords({ races, rondes }: RecordBook): void {
  const laps = Object.entries(rondes).map(([circuit, r]) => [RONDE + circuit, r]);
  winkel.schrijf(BOEK, JSON.stringify({ ...races, ...Object.fromEntries(laps) }));
}

/** What a finished race did to the records. */
export interface RecordUitslag {
  /** fastest race and fastest lap so far */
  totaal: boolean;
  ronde: boolean;
  /** the race record before this one */
  oud: RaceRecord | undefined;
}

/** Called after a finished race; online lists take it from here. */
export const NA_RECORD: ((race: RaceState, ronde: number) => void)[] = [];

/** Enters a finished race in the book. */
export function registreerRecord(
  race: RaceState,
  tijd: number,
  ronde: number,
  pos: number,
): RecordUitslag {
  const boek = leesRecords();
  const { id } = race.circuitDef;
  const sleutel = recordSleutel(id, race.path.laps, race.niveau);
  const oud = boek.races[sleutel];
  const lap = {
    ronde,
    auto: race.cars[0].type,
    datum: new Date().toISOString().slice(0, 10),
  };
  const uitslag = {
    totaal: !oud || tijd < oud.tijd,
    ronde: !boek.rondes[id] || ronde < boek.rondes[id].ronde,
    oud,
  };
  if (!teltMee(race)) return uitslag;
  if (uitslag.totaal) boek.races[sleutel] = { ...lap, tijd, pos };
  if (uitslag.ronde) boek.rondes[id] = lap;
  if (uitslag.totaal || uitslag.ronde) bewaarRecords(boek);
  for (const neem of NA_RECORD) neem(race, ronde);
  return uitslag;
}

/** The ghost of the fastest lap on a circuit, or null. */
export function laadGeest(circuit: string): GhostLap | null {
  const r = leesBewaard(GEEST + circuit);
  if (!r || !getal(r.lengte) || !Array.isArray(r.data) || !r.data.every(getal)) return null;
  if (r.data.length <= KORTSTE_GEEST) return null;
  const s = Array.isArray(r.splits) && r.splits.every(getal) ? r.splits : [];
  return {
    lengte: r.lengte,
    data: r.data,
    splits: s.length === 3 ? [s[0], s[1], s[2]] : null,
  };
}

/** Keeps a lap as the circuit's ghost, unless the stored one is as fast. */
export function bewaarGeest(race: RaceState, { lengte, data, splits }: GhostLap): void {
  const { id } = race.circuitDef;
  const oud = laadGeest(id);
  if (!teltMee(race) || (oud && oud.lengte <= lengte)) return;
  const rond = data.map((v, i) =>
    i % 4 ? Math.round(v * 100) / 100 : Math.round(v * 1000) / 1000,
  );
  winkel.schrijf(GEEST + id, JSON.stringify({ lengte, data: rond, splits }));
}

/** Removes times that were driven with another way of driving; once, at start-up. */
export function wisOudeRecords(): void {
  if (winkel.lees(RIJMODEL) === RIJMODEL_NU) return;
  for (const s of winkel.sleutels()) if (s === BOEK || s.startsWith(GEEST)) winkel.wis(s);
  winkel.schrijf(RIJMODEL, RIJMODEL_NU);
}

/** The player's times as markup, in the order of the menus. Names come from the game's own tables. */
export function tekenRecordsHTML(): string {
  const { races, rondes } = leesRecords();
  const blokken: string[] = [];
  for (const { id, naam } of CIRCUITS) {
    const regels: string[] = [];
    const snelst = rondes[id];
    if (snelst) regels.push(`${__t('snelste ronde')} <em>${formatTime(snelst.ronde)}</em>`);
    const eigen = Object.entries(races)
      .map(([sleutel, r]) => ({ ...r, deel: sleutel.split('|') }))
      .filter(({ deel: [circuit, , niveau] }) => circuit === id && Object.hasOwn(NIVEAUS, niveau))
      .map((r) => ({ ...r, laps: Number(r.deel[1]), niveau: r.deel[2] as keyof typeof NIVEAUS }))
      .sort((a, b) => a.laps - b.laps || a.tijd - b.tijd);
    for (const r of eigen) {
      const plaats = r.pos ? ` · P${r.pos}` : '';
      regels.push(
        `${r.laps} ${__t('rondes')} · ${NIVEAUS[r.niveau].naam} · <em>${formatTime(r.tijd)}</em>${plaats}`,
      );
    }
    if (regels.length > 0)
      blokken.push(`<div class="rec-c"><b>${__t(naam)}</b><br>${regels.join('<br>')}</div>`);
  }
  if (blokken.length > 0) return blokken.join('');
  const leeg = __t(
    'Nog geen tijden. Rijd een race en je beste tijden komen hier te staan. Je rijdt daarna ook tegen je eigen geest.',
  );
  return `<p class="m-klein">${leeg}</p>`;
}
