/** Every day one task for everybody: win this race, in this car, on this level. */
import { chain } from '../core/base/chain';
import { borrowSettings, type LevelId } from '../core/base/settings';
import { SharedRecord } from '../core/base/shared';
import { storedCount, storedMarks } from '../core/base/stored';
import { CAR_TYPES } from '../data/cartypes';
import { CIRCUITS } from '../track/model/circuits';
import type { CircuitDef } from '../track/model/types';
import { vandaag } from './career';
import { zaadRng } from './missions';

const CARS = ['gt', 'rally', 'formule'];
const LEVELS: readonly LevelId[] = ['medium', 'medium', 'hard', 'hard', 'prof'];
const LAPS = [3, 3, 5];
/** Wins that are remembered. */
const KEPT = 60;

export interface DailyChallenge {
  dag: string;
  circuit: string;
  naam: string;
  auto: string;
  niveau: LevelId;
  rondes: number;
}

export interface ChallengeRecord {
  /** days on which it was won */
  gedaan: Record<string, true>;
  /** days in a row */
  reeks: number;
  laatste?: string;
}

const record = new SharedRecord<ChallengeRecord>({
  key: 'mervald-gt-uitdaging',
  rules: { reeks: 'max' },
  restore: (r = {}) => ({
    ...r,
    gedaan: storedMarks(r.gedaan),
    reeks: Math.floor(storedCount(r.reeks)),
    laatste: typeof r.laatste === 'string' ? r.laatste : undefined,
  }),
});

export const udStaat = (): ChallengeRecord => record.value;

export const eraseChallenges = (): void => record.replace({ gedaan: {}, reeks: 0 });

/** The circuits that the task is drawn from, stunt tracks left aside; a website, say, has a list of its own. */
export const challengeCircuits = chain((): readonly CircuitDef[] => CIRCUITS);

/** The task of a day. */
export function udVan(dag: string): DailyChallenge {
  const random = zaadRng(dag);
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)];
  const roads = challengeCircuits().filter(({ soort }) => soort !== 'stunt' && soort !== 'stadion');
  const circuit = pick(roads.length > 0 ? roads : CIRCUITS);
  const auto = pick(CARS.filter((type) => Object.hasOwn(CAR_TYPES, type)));
  const niveau = pick(LEVELS);
  const rondes = pick(LAPS);
  return {
    dag,
    circuit: circuit.id,
    naam: circuit.naam,
    auto,
    niveau,
    // A grand prix is long enough.
    rondes: circuit.soort === 'gp' ? 3 : rondes,
  };
}

/** The day before another. */
function dayBefore(dag: string): string {
  const d = new Date(`${dag}T12:00:00`);
  d.setDate(d.getDate() - 1);
  const two = (n: number): string => String(n).padStart(2, '0');
  return `${d.getFullYear()}-${two(d.getMonth() + 1)}-${two(d.getDate())}`;
}

/** Days in a row up to now; a missed day ends them. */
export const udReeks = ({ laatste, reeks }: ChallengeRecord = udStaat()): number =>
  laatste === vandaag() || laatste === vandaag(-1) ? reeks : 0;

export const wonToday = (): boolean => udStaat().gedaan[vandaag()] === true;

let UITDAGING: { u: DailyChallenge; giveBack: () => void } | null = null;

/** The challenge that is being raced. */
export const runningChallenge = (): DailyChallenge | null => UITDAGING?.u ?? null;

/** Takes on today's task: until it is over the settings are the task's. */
export function enterChallenge(): DailyChallenge {
  udHerstel();
  const u = udVan(vandaag());
  const { auto: type, niveau, rondes } = u;
  UITDAGING = {
    u,
    giveBack: borrowSettings({ type, niveau, rondes, modus: 'oefen', weer: 'droog' }),
  };
  return u;
}

/** Gives the player's own settings back. */
export function udHerstel(): void {
  UITDAGING?.giveBack();
  UITDAGING = null;
}

/** What `ask` answers once the challenge is over, such as which circuits are open then. */
export function afterChallenge<T>(ask: () => T): T {
  const running = UITDAGING;
  UITDAGING = null;
  try {
    return ask();
  } finally {
    UITDAGING = running;
  }
}

export interface ChallengeResult {
  gehaald: boolean;
  reeks: number;
  /** it had been won before */
  al?: true;
}

/** What a race brought for the task; null when it was no race for it. */
export function udUitslag(circuit: string, finished: boolean, pos: number): ChallengeResult | null {
  const u = runningChallenge();
  if (!u || u.circuit !== circuit) return null;
  if (!finished || pos !== 1) return { gehaald: false, reeks: 0 };
  const r = udStaat();
  if (r.gedaan[u.dag]) return { gehaald: true, reeks: r.reeks, al: true };
  // Whoever began before midnight wins the day that has just gone.
  r.reeks = r.laatste === dayBefore(u.dag) ? r.reeks + 1 : 1;
  r.laatste = u.dag;
  r.gedaan[u.dag] = true;
  for (const day of Object.keys(r.gedaan).sort().slice(0, -KEPT)) delete r.gedaan[day];
  record.save();
  return { gehaald: true, reeks: r.reeks };
}
