/**
 * What an account earned on this device and the server hasn't paid yet. It has no record of its own: it
 * is by how much the balance here is above the mark that was set when the server's was taken over.
 */
import { store } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { parsed } from './save';

export const MARK = 'gk173';
const TOKENS = 'tijdrit-demo';
const GEMS = 'gk-edel';
/** More than this is never waiting beside the server's balance. */
const GK173_MAX_WACHT = { tokens: 16_000, gems: 40 };

export interface Amounts {
  tokens: number;
  gems: number;
}

export const NOTHING: Amounts = { tokens: 0, gems: 0 };

/** The balance from which on this device counts what it earned. */
export interface WalletMark {
  uid: string;
  t: number;
  g: number;
  /** the server's mark of its last change; none: it hasn't confirmed this balance yet */
  bij?: unknown;
  /** what lies here takes the place of the server's */
  over?: true;
}

/** Stored texts by key, in use or kept elsewhere. */
export type Texts = Readonly<Record<string, string | null>>;

const balanceIn = (texts: Texts): Amounts => ({
  tokens: Math.floor(storedCount(parsed(texts[TOKENS]).saldo)),
  gems: Math.floor(storedCount(parsed(texts[GEMS]).n)),
});

export function markIn(texts: Texts): WalletMark | null {
  const { uid, t, g, bij, over } = parsed(texts[MARK]);
  if (typeof uid !== 'string') return null;
  return { uid, t: Number(t) || 0, g: Number(g) || 0, bij, over: over ? true : undefined };
}

/** Amounts as they may wait. */
function waiting({ tokens, gems }: Amounts): Amounts {
  const within = (n: number, most: number): number => Math.min(Math.max(Math.round(n), 0), most);
  return {
    tokens: within(tokens, GK173_MAX_WACHT.tokens),
    gems: within(gems, GK173_MAX_WACHT.gems),
  };
}

export function earnedIn(texts: Texts): Amounts {
  const mark = markIn(texts);
  const { tokens, gems } = balanceIn(texts);
  return waiting(mark ? { tokens: tokens - mark.t, gems: gems - mark.g } : NOTHING);
}

/** Earlier versions kept apart what an account had earned here when it went. */
export const REST = 'gk173-rest-';

/** What an account still has to get that left this device; its progress there, if any, tells. */
export function leftToPay(uid: string, texts: Texts | null): Amounts {
  if (texts && markIn(texts)) return earnedIn(texts);
  const { tokens, gems } = parsed(store.read(`${REST}${uid}`));
  return waiting({ tokens: storedCount(tokens), gems: storedCount(gems) });
}

/** The mark for progress that becomes an account's, which has earned so much beside it. */
export function markFor(uid: string, texts: Texts, earned: Amounts, over?: true): string {
  const { tokens, gems } = balanceIn(texts);
  const mark: WalletMark = { uid, t: tokens - earned.tokens, g: gems - earned.gems, over };
  return JSON.stringify(mark);
}

/** The same texts without what was earned: a save would bring it to other devices, which don't owe it. */
export function withoutEarned(keys: Record<string, string>, marked: Texts): Record<string, string> {
  const { tokens, gems } = earnedIn({ ...keys, [MARK]: marked[MARK] });
  if (!tokens && !gems) return keys;
  const balance = balanceIn(keys);
  return {
    ...keys,
    [TOKENS]: JSON.stringify({ ...parsed(keys[TOKENS]), saldo: balance.tokens - tokens }),
    [GEMS]: JSON.stringify({ ...parsed(keys[GEMS]), n: balance.gems - gems }),
  };
}
