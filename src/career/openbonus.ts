/** What opens for the first time pays once: tokens to make the car ready for it. */
import type { LevelId } from '../core/base/settings';
import { ownValue, readJson, store } from '../core/base/storage';
import { __t } from '../core/base/text';
import { NIVEAUS } from '../data/levels';
import { circuitById } from '../track/model/circuits';
import { B, bewaarCarriere, C } from './career';
import { slotenAan } from './stars';
import { CARR_ORDE, circuitSlot, NIV_ORDE, niveauSlot } from './unlock';
import { bewaarDemo, credits } from './wallet';

/**
 * Compares the circuits and levels that are open now with the ones already paid for, and puts
 * tokens in the wallet for the difference. The stored list of open keys serves as the starting
 * point for the career's own record, `openBetaald`, which decides from then on. So `rememberOpen`
 * has to run before anything new opens, or that counts as old and pays nothing.
 */
const KEY = 'gk-open-gezien';

const GK_OPEN_BONUS: Readonly<Record<string, number>> = {
  'c:berg': 500,
  'c:nurburgring': 600,
  'c:nacht': 700,
  'c:ijsland': 600,
  'c:gp-zandvoort': 400,
  'n:medium': 300,
  'n:hard': 1000,
  'n:prof': 500,
};

const gkOpenNu = (): string[] => [
  ...CARR_ORDE.filter((id) => !circuitSlot(id)).map((id) => `c:${id}`),
  ...NIV_ORDE.filter((id) => !niveauSlot(id)).map((id) => `n:${id}`),
];

const seen = (): string[] | null => {
  const list = readJson(KEY);
  return Array.isArray(list) ? list.filter((key) => typeof key === 'string') : null;
};

const applies = (): boolean => credits.demo && B().upgrades && slotenAan();

/** At start: what is open already was never earned here. */
export function rememberOpen(): void {
  if (applies() && !seen()) store.write(KEY, JSON.stringify(gkOpenNu()));
}

export interface UnlockBonus {
  regels: { naam: string; n: number }[];
  totaal: number;
}

const nameOf = (key: string): string => {
  const id = key.slice(2);
  return key.startsWith('c:') ? __t(circuitById(id).naam) : NIVEAUS[id as LevelId].naam;
};

/** Pays for what opened since the last check; null when nothing did. */
export function gkOpenBonus(): UnlockBonus | null {
  if (!applies()) return null;
  const open = gkOpenNu();
  // Read before the write below replaces it: with `c:berg` stored and `n:medium` newly open, only
  // the latter is fresh and pays 300.
  const before = seen();
  store.write(KEY, JSON.stringify(open));
  const c = C();
  if (!c.openBetaald) {
    // Without a stored list, all that is open now counts as paid.
    c.openBetaald = Object.fromEntries((before ?? open).map((key) => [key, true]));
    bewaarCarriere();
  }
  const paid = c.openBetaald;
  const fresh = open.filter((key) => !ownValue(paid, key));
  if (fresh.length === 0) return null;
  // Marks stay when something closes again, so reopening it doesn't pay twice.
  for (const key of fresh) paid[key] = true;
  bewaarCarriere();
  // A key without an amount still gets its line, with 0 tokens.
  const regels = fresh.map((key) => ({ naam: nameOf(key), n: ownValue(GK_OPEN_BONUS, key) ?? 0 }));
  const totaal = regels.reduce((sum, { n }) => sum + n, 0);
  if (totaal) {
    credits.saldo += totaal;
    bewaarDemo();
  }
  return { regels, totaal };
}
