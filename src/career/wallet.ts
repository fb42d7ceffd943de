/**
 * The player's tokens and everything bought with them; a website may keep them in its own wallet.
 */
import { chain } from '../core/base/chain';
import { SharedRecord } from '../core/base/shared';
import { store } from '../core/base/storage';
import { storedCount } from '../core/base/stored';

const KEY = 'tijdrit-demo';
/** Tokens of a player who has a career but no wallet. */
const TOKENS_WITHOUT_WALLET = 400;
const FIRST_TOKENS = 100;

/** The player's tokens. Who changes `saldo` calls `bewaarDemo` at once. */
export const credits = {
  saldo: 0,
  /** true: the wallet of this device; false: a website keeps it */
  demo: true,
};

/** Owned looks ("<category>:<item>") and cars ("auto:<type>"), in the order in which they came. */
export const cosBezit = new Set<string>();

interface Wallet {
  saldo: number;
  bezit: string[];
}

const wallet = new SharedRecord<Wallet>({
  key: KEY,
  rules: { saldo: 'sum' },
  restore: (r) => ({
    ...r,
    saldo: r ? Math.floor(storedCount(r.saldo)) : TOKENS_WITHOUT_WALLET,
    bezit: Array.isArray(r?.bezit) ? r.bezit.filter((key) => typeof key === 'string') : [],
  }),
  joined: ({ saldo, bezit }) => {
    if (!credits.demo) return;
    credits.saldo = saldo;
    cosBezit.clear();
    for (const key of bezit) cosBezit.add(key);
  },
});

let loaded = false;
let isNew = false;

/** Reads the device's wallet, once. */
export function laadDemo(): void {
  if (loaded) return;
  loaded = true;
  isNew = store.read(KEY) === null;
  credits.saldo = wallet.value.saldo;
  for (const key of wallet.value.bezit) cosBezit.add(key);
}

/** A career begins: whoever had no wallet yet starts with the first tokens. */
export function giveFirstTokens(): void {
  laadDemo();
  if (!isNew || !credits.demo) return;
  credits.saldo = FIRST_TOKENS;
  bewaarDemo();
}

/** Saves the device's wallet; a website's is not ours to write. */
export const bewaarDemo = chain((): void => {
  if (!credits.demo) return;
  isNew = false;
  wallet.value.saldo = credits.saldo;
  wallet.value.bezit = [...cosBezit];
  wallet.save();
});

/**
 * The wallet as a server keeps it, in every window: two that hear of the same balance don't add it up.
 */
export function setWallet(saldo: number, bezit: string[]): void {
  if (credits.demo) wallet.replace({ saldo, bezit });
}

/** A new player's wallet, also in every other window. A website's is not ours to empty. */
export function eraseWallet(): void {
  if (credits.demo) wallet.replace({ saldo: FIRST_TOKENS, bezit: [] });
}

/** What a website pays for places 1 to 3. What the game itself pays stands in career/reward.ts. */
const PLACE_TOKENS = [30, 20, 10];

/** Base tokens of a race, before laps and level count. A free race pays half. */
export function creditsVoorRace(place: number, officieel: boolean, bestLap: boolean): number {
  const extra = (PLACE_TOKENS[place - 1] ?? 0) + (bestLap ? 5 : 0);
  return officieel ? 25 + extra : Math.round((10 + extra) / 2);
}
