/** Three missions a day, the same for everybody, and a reward for each day in a row. */
import { rng } from '../core/base/noise';
import { __t } from '../core/base/text';
import { CIRCUITS } from '../track/model/circuits';
import { geefBonus } from './bonus';
import {
  B,
  bewaarCarriere,
  C,
  type LoginStreak,
  MISSIONS_A_DAY,
  type MissionDay,
  vandaag,
} from './career';
import { statWaarde } from './stats';

interface MissionKind {
  /** the counter it goes by */
  id: string;
  icoon: string;
  tekst: string;
  /** the targets that it may ask for */
  n: readonly number[];
  /** tokens for each unit of the target */
  tok: number;
  /** what has to be there for it */
  needs?: 'stunts' | 'road items';
}

const MISSIE_POOL: readonly MissionKind[] = [
  { id: 'races', icoon: '🏁', tekst: 'Rijd {n} races', n: [2, 3, 4], tok: 20 },
  { id: 'wins', icoon: '🥇', tekst: 'Win {n} race(s)', n: [1, 2], tok: 60 },
  { id: 'podiums', icoon: '🏆', tekst: 'Haal {n}x het podium', n: [2, 3], tok: 35 },
  { id: 'drifts', icoon: '💨', tekst: 'Maak {n} drifts', n: [10, 15, 20], tok: 4 },
  {
    id: 'munten',
    icoon: '🪙',
    tekst: 'Pak {n} munten van de baan',
    n: [30, 50, 80],
    tok: 1.5,
    needs: 'road items',
  },
  { id: 'inhalen', icoon: '⏩', tekst: 'Haal {n} keer iemand in', n: [5, 8, 12], tok: 8 },
  { id: 'loops', icoon: '🌀', tekst: 'Rijd {n} loopings', n: [2, 4, 6], tok: 20, needs: 'stunts' },
  {
    id: 'sprongen',
    icoon: '🚀',
    tekst: 'Maak {n} sprongen',
    n: [4, 6, 10],
    tok: 10,
    needs: 'stunts',
  },
  {
    id: 'stuntRaces',
    icoon: '🎢',
    tekst: 'Rijd {n} keer een stuntbaan',
    n: [1, 2],
    tok: 50,
    needs: 'stunts',
  },
  {
    id: 'schoon',
    icoon: '✨',
    tekst: 'Rijd {n} stuntrondes zonder vallen',
    n: [2, 3],
    tok: 30,
    needs: 'stunts',
  },
];

export const CHEST = 150;
const LEAST_REWARD = 30;
/** Tokens for each day in a row; after the seventh it begins anew. */
export const REEKS_BELONING = [30, 50, 75, 100, 125, 150, 300];

/** A generator that a text always gives alike. */
export function zaadRng(text: string): () => number {
  let h = 2166136261;
  for (let i = 0; i < text.length; i++) h = Math.imul(h ^ text.charCodeAt(i), 16777619);
  return rng(h >>> 0);
}

function offered({ needs }: MissionKind): boolean {
  if (needs === 'stunts') return CIRCUITS.some(({ soort }) => soort === 'stunt');
  return needs !== 'road items' || (B().baanItems && B().raceTokens);
}

/** The tasks of a day. What the game can't offer is passed over. */
export function drawMissions(day: string): MissionDay['lijst'] {
  const random = zaadRng(`missie${day}`);
  const rest = [...MISSIE_POOL];
  const picks: MissionDay['lijst'] = [];
  while (picks.length < MISSIONS_A_DAY && rest.length > 0) {
    const [kind] = rest.splice(Math.floor(random() * rest.length), 1);
    if (offered(kind)) picks.push({ id: kind.id, n: kind.n[Math.floor(random() * kind.n.length)] });
  }
  return picks;
}

/** Today's missions, drawn at the first question of the day. */
export function missiesVanVandaag(): MissionDay {
  const c = C();
  const dag = vandaag();
  if (c.missie?.dag === dag) return c.missie;
  const lijst = drawMissions(dag);
  const basis = Object.fromEntries(lijst.map(({ id }) => [id, statWaarde(id)]));
  c.missie = { dag, lijst, basis, geclaimd: [], kist: false };
  bewaarCarriere();
  return c.missie;
}

export interface MissionInfo {
  id: string;
  icoon: string;
  tekst: string;
  nu: number;
  doel: number;
  tokens: number;
  klaar: boolean;
  geclaimd: boolean;
}

/** Today's tasks with how far the player is. */
export function missionList(): MissionInfo[] {
  const day = missiesVanVandaag();
  return day.lijst.flatMap(({ id, n }) => {
    const kind = MISSIE_POOL.find((m) => m.id === id);
    if (!kind) return [];
    const nu = Math.min(n, Math.max(0, statWaarde(id) - (day.basis[id] ?? 0)));
    const tokens = Math.max(LEAST_REWARD, Math.round((kind.tok * n) / 5) * 5);
    const tekst = __t(kind.tekst)
      .replace('{n}', String(n))
      .replace('(s)', n === 1 ? '' : 's');
    const geclaimd = day.geclaimd.includes(id);
    return [{ id, icoon: kind.icoon, tekst, nu, doel: n, tokens, klaar: nu >= n, geclaimd }];
  });
}

export const readyMissions = (): number =>
  missionList().filter(({ klaar, geclaimd }) => klaar && !geclaimd).length;

export function claimMission(id: string): void {
  const mission = missionList().find((m) => m.id === id);
  if (!mission?.klaar || mission.geclaimd) return;
  missiesVanVandaag().geclaimd.push(id);
  geefBonus(mission.tokens);
}

/** The chest waits while all three are collected and it isn't. */
export function chestReady(): boolean {
  const { geclaimd, kist } = missiesVanVandaag();
  return !kist && geclaimd.length >= MISSIONS_A_DAY;
}

export function claimChest(): void {
  if (!chestReady()) return;
  missiesVanVandaag().kist = true;
  geefBonus(CHEST);
}

const noStreak = (): LoginStreak => ({ laatst: '', dag: 0, geclaimd: '', max: 0 });

/** The day in a row that today is; asking counts as being here. */
export function reeksStaat(): { dag: number; kan: boolean; beloning: number } {
  const c = C();
  const streak = (c.reeks ??= noStreak());
  const today = vandaag();
  if (streak.laatst !== today) {
    streak.dag = streak.laatst === vandaag(-1) ? (streak.dag % 7) + 1 : 1;
    streak.laatst = today;
    streak.max = Math.max(streak.max, streak.dag);
    bewaarCarriere();
  }
  const dag = Math.max(1, streak.dag);
  return { dag, kan: streak.geclaimd !== today, beloning: REEKS_BELONING[dag - 1] };
}

export function claimReeks(): void {
  const { kan, beloning } = reeksStaat();
  const streak = C().reeks;
  if (!kan || !streak) return;
  streak.geclaimd = vandaag();
  geefBonus(beloning);
}
