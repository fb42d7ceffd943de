/** Coins for stunts: more for each one that follows soon after another. */

import type { CoinReason } from '../../career/rewardline';
import type { RaceState } from '../../race/model/types';
import { geefRaceMunten } from '../../race/rules/coins';
import { praise, STADIUM_MOMENTS } from './model';
import { runOf } from './run';

const LONGEST = 5;
/** The next stunt counts with it for so long (s). */
const KEEPS = 15;

/** Pays for a stunt, tells of it and lets fireworks go off in its colour. */
export function stuntBeloon(
  race: RaceState,
  basis: number,
  waarom: CoinReason,
  tekst: string,
  kleur: string,
  { extra = 0, bang = kleur }: { extra?: number; bang?: string | null } = {},
): void {
  const run = runOf(race);
  const c = run.combo;
  geefRaceMunten(race, basis, waarom);
  if (c > 1) geefRaceMunten(race, c - 1, 'combo');
  if (extra) geefRaceMunten(race, extra, 'landing');
  const coins = `+${basis + c - 1 + extra} 🪙`;
  praise(race, tekst, c > 1 ? `${coins} · COMBO x${c}` : coins, kleur);
  if (bang) STADIUM_MOMENTS.run({ kind: 'bang', colour: bang }, race);
  run.combo = Math.min(LONGEST, c + 1);
  run.comboT = race.raceTime + KEEPS;
}

/** Who waits too long begins anew. */
export function endCombo(race: RaceState): void {
  const run = runOf(race);
  if (run.combo > 1 && race.raceTime > run.comboT) run.combo = 1;
}
