import { chain } from '../core/chain';
import { winkel } from '../core/storage';
import { leesBewaard, telling } from '../core/stored';

const SLEUTEL = 'tijdrit-demo';
/** Tokens of a player who has a career but no wallet. */
const SALDO_ZONDER_PORTEMONNEE = 400;
const SALDO_NIEUW = 100;

/** The player's tokens. Who changes `saldo` calls `bewaarDemo` at once. */
export const credits = {
  saldo: 0,
  /** true: the wallet of this device; false: a website keeps it */
  demo: true,
};

/** Owned looks ("<category>:<item>") and cars ("auto:<type>"), in the order in which they came. */
export const cosBezit = new Set<string>();

let geladen = false;
let nieuw = false;

/** Reads the device's wallet, once. */
export function laadDemo(): void {
  if (geladen) return;
  geladen = true;
  nieuw = winkel.lees(SLEUTEL) === null;
  const r = leesBewaard(SLEUTEL);
  credits.saldo = r ? Math.floor(telling(r.saldo)) : SALDO_ZONDER_PORTEMONNEE;
  if (!Array.isArray(r?.bezit)) return;
  for (const sleutel of r.bezit) if (typeof sleutel === 'string') cosBezit.add(sleutel);
}

/** A career begins: whoever had no wallet yet starts with the first tokens. */
export function eersteTokens(): void {
  laadDemo();
  if (!nieuw || !credits.demo) return;
  credits.saldo = SALDO_NIEUW;
  bewaarDemo();
}

/** Saves the device's wallet; a website's is not ours to write. */
export const bewaarDemo = chain((): void => {
  if (!credits.demo) return;
  nieuw = false;
  winkel.schrijf(SLEUTEL, JSON.stringify({ saldo: credits.saldo, bezit: [...cosBezit] }));
});

/** Tokens for places 1 to 3. */
const PLAATS_TOKENS = [30, 20, 10];

/** Base tokens of a race, before laps and level count. A free race pays half. */
export function creditsVoorRace(plaats: number, officieel: boolean, besteRonde: boolean): number {
  const extra = (PLAATS_TOKENS[plaats - 1] ?? 0) + (besteRonde ? 5 : 0);
  return officieel ? 25 + extra : Math.round((10 + extra) / 2);
}
