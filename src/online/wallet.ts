/**
 * The account's wallet on the server. What is bought is asked for there first; what is earned stays
 * beside the server's balance until a finished race is redeemed with its number.
 */
import { bewaarCarriere, C } from '../career/career';
import { gkEdel, setGems } from '../career/gems';
import type { Purchase } from '../career/purchase';
import { cosBezit, credits, setWallet } from '../career/wallet';
import { isRecord, readJson, store } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { gkT } from '../core/base/text';
import type { RaceState } from '../race/model/types';
import { onlyOnline } from './accounts';
import { HttpError } from './backend';
import { compareQuietly, gkCloudSync, isOwn, racing, unheard } from './cloud';
import {
  type Amounts,
  leftToPay,
  MARK,
  markFor,
  markIn,
  NOTHING,
  REST,
  type WalletMark,
} from './earned';
import { gkAccIn, gkAccUid, gkRestAcc, oneAtATime } from './session';
import { gkCloudMeta, inUse } from './shelf';

/** A redeemed race whose answer hasn't come, by account. */
const ASKED = 'gk173-race-';

interface ServerWallet {
  tokens: number;
  gems: number;
  bezit: string[];
  /** the server's mark of its last change */
  bijgewerkt: unknown;
}

const mark = (): WalletMark | null => markIn({ [MARK]: store.read(MARK) });

/** Whether the signed-in account's wallet is in force; a website's own goes before it. */
export const gk173Aan = (): boolean => credits.demo && isOwn() && mark()?.bij !== undefined;

const rpc = (name: string, args: object = {}): Promise<unknown> =>
  gkRestAcc(`rpc/${name}`, { method: 'POST', body: JSON.stringify(args) });

function readWallet(value: unknown): ServerWallet | null {
  if (!isRecord(value) || !Array.isArray(value.bezit)) return null;
  if (typeof value.tokens !== 'number' || typeof value.gems !== 'number') return null;
  return {
    tokens: Math.floor(storedCount(value.tokens)),
    gems: Math.floor(storedCount(value.gems)),
    bezit: value.bezit.filter((key) => typeof key === 'string'),
    bijgewerkt: value.bijgewerkt,
  };
}

const TUNING = /^tune:([^:]+):([^-]+)-(\d+)$/;
const ENGINE = /^edel:([^-]+)-(\d+)$/;

/** Everything that this device owns, as the server names it. */
function gk173Bezit(): string[] {
  const { tuning = {}, autoVrij = {} } = C();
  const steps = (name: string, n: number): string[] =>
    Array.from({ length: n }, (_, i) => `${name}-${i + 1}`);
  return [
    ...cosBezit,
    ...Object.entries(tuning).flatMap(([car, parts]) =>
      Object.entries(parts).flatMap(([part, n]) => steps(`tune:${car}:${part}`, n)),
    ),
    ...Object.entries(gkEdel().pk).flatMap(([car, n]) => steps(`edel:${car}`, n)),
    ...Object.keys(autoVrij).map((car) => `vrij:${car}`),
  ].filter((key) => /^\w+:[\w:.-]+$/.test(key) && key.length <= 80);
}

/** Takes over the server's wallet; `waits` is what was earned beside it. */
function gk173Pas(wallet: ServerWallet, waits: Amounts): void {
  if (!isOwn()) return;
  const looks: string[] = [];
  const tuning: Record<string, Record<string, number>> = {};
  const engines: Record<string, number> = {};
  const open: Record<string, true> = {};
  for (const key of wallet.bezit) {
    const part = TUNING.exec(key);
    const engine = ENGINE.exec(key);
    if (part) {
      const [, car, name, step] = part;
      tuning[car] ??= {};
      tuning[car][name] = Math.max(tuning[car][name] ?? 0, Number(step));
    } else if (engine) {
      engines[engine[1]] = Math.max(engines[engine[1]] ?? 0, Number(engine[2]));
    } else if (key.startsWith('vrij:')) open[key.slice(5)] = true;
    else looks.push(key);
  }
  // What the server says is no change that the cloud save would have to hear of.
  unheard(() => {
    const uid = gkAccUid();
    const { tokens: t, gems: g, bijgewerkt: bij = 0 } = wallet;
    store.write(MARK, JSON.stringify({ uid, t, g, bij }));
    store.erase(`${REST}${uid}`);
    setWallet(t + waits.tokens, looks);
    setGems(g + waits.gems, engines);
    const career = C();
    career.tuning = tuning;
    career.autoVrij = open;
    career.tuneMig = 1;
    bewaarCarriere();
  });
}

/** Who touches the page after so long may have played elsewhere meanwhile (ms). */
const AWAY = 60_000;

/** What the wallet needs of the screens above it. */
export interface WalletScreens {
  tell(text: string): void;
  /** the balance changed */
  redraw(): void;
}
let screens: WalletScreens = { tell: () => {}, redraw: () => {} };
export function startWallet(above: WalletScreens): void {
  screens = above;
  let touched = Date.now();
  const look = (): void => {
    touched = Date.now();
    if (!document.hidden && isOwn()) lookAgain().catch(() => {});
  };
  document.addEventListener('visibilitychange', look);
  // A page that stays in sight hears nothing of its player's absence.
  const touch = (): void => {
    if (Date.now() - touched > AWAY && !racing()) look();
    touched = Date.now();
  };
  for (const kind of ['pointermove', 'pointerdown', 'keydown'])
    window.addEventListener(kind, touch);
}

/** The player is back at a page that stayed open, and may have played elsewhere. */
async function lookAgain(): Promise<void> {
  const agreed = await compareQuietly();
  await gk173Sync();
  if (!agreed) await gkCloudSync();
}

/** One piece of work on the wallet at a time, in all windows. */
const locked = async <T>(work: () => Promise<T>): Promise<T> => {
  try {
    return await oneAtATime(MARK, work);
  } finally {
    screens.redraw();
  }
};

/** What the account earned on this device and the server hasn't paid yet. */
const pending = (): Amounts => leftToPay(gkAccUid()!, inUse());

/** Asks for a race's money until an answer comes: the same number gets the same answer. */
async function settle(): Promise<void> {
  const uid = gkAccUid();
  const asked = readJson(`${ASKED}${uid}`);
  if (!isRecord(asked)) return;
  const tokens = storedCount(asked.tokens);
  const gems = storedCount(asked.gems);
  const reply = await rpc('gk_race_klaar', {
    p_race: asked.race,
    p_tokens: tokens,
    p_gems: gems,
    p_info: { pos: asked.pos ?? null },
  }).catch((error) => {
    // Refused for good: asking again would stop everything behind it.
    if (error instanceof HttpError && error.status === 400) return null;
    throw error;
  });
  // Who has left meanwhile asks again on their return.
  if (uid !== gkAccUid() || !isOwn()) return;
  store.erase(`${ASKED}${uid}`);
  const wallet = isRecord(reply) && readWallet(reply.pm);
  if (!isRecord(reply) || !wallet) return;
  const waits = pending();
  if (reply.ok !== true) {
    gk173Pas(wallet, waits);
    return;
  }
  gk173Pas(wallet, {
    tokens: Math.max(0, waits.tokens - tokens),
    gems: Math.max(0, waits.gems - gems),
  });
  if (storedCount(reply.tokens) < tokens || storedCount(reply.gems) < gems) {
    const limit = gkT(
      'Daglimiet bereikt: morgen verdien je weer volop.',
      'Daily limit reached: tomorrow you earn in full again.',
      'Tageslimit erreicht: morgen verdienst du wieder voll.',
      'Límite diario alcanzado: mañana vuelves a ganar todo.',
    );
    screens.tell(`⏳ ${limit}`);
  }
}

/** Reads the account's wallet, or makes it from what this device has. Comes after the cloud save. */
export const gk173Sync = (): Promise<void> =>
  locked(async () => {
    const uid = gkAccUid();
    if (!uid || !isOwn() || !credits.demo) return;
    // From here on it is known what was earned, also when no answer comes.
    if (!mark()) store.write(MARK, markFor(uid, inUse(), leftToPay(uid, null)));
    await settle();
    const there = readWallet(await rpc('gk_pm'));
    if (uid !== gkAccUid() || !isOwn()) return;
    const { t = 0, g = 0, over } = mark() ?? {};
    const begins = !there || over;
    // The same each time that an answer gets lost: what was earned since comes on top.
    const args = { p_tokens: Math.max(0, t), p_gems: Math.max(0, g), p_bezit: gk173Bezit() };
    const wallet = begins ? readWallet(await rpc('gk_pm_overzetten', args)) : there;
    if (wallet && uid === gkAccUid()) gk173Pas(wallet, pending());
  });

/** Something else than a purchase or a race changed the wallet on the server. */
export function walletChanged(reply: unknown): void {
  const wallet = readWallet(reply);
  if (wallet && gk173Aan()) void locked(async () => gk173Pas(wallet, pending()));
}

/** An administrator starts over: the server takes this device's new wallet in place of the old. */
export function walletStartsOver(): void {
  const uid = gkAccUid();
  if (uid && isOwn()) store.write(MARK, markFor(uid, inUse(), NOTHING, true));
  store.erase(`${ASKED}${uid}`);
}

/** An administrator changed what he owns here: the server's wallet becomes this device's. */
export async function walletFollows(): Promise<void> {
  if (!gk173Aan()) return;
  walletStartsOver();
  await gk173Sync().catch(() => {});
}

/** The race numbers that are on their way, each of the account that began the race. */
const numbers = new WeakMap<RaceState, { uid: string | undefined; number: Promise<unknown> }>();

/** A race begins: its number proves later how long it took. */
export function walletRaceBegins(race: RaceState): void {
  if (!gk173Aan()) return;
  const number = rpc('gk_race_start', {
    p_circuit: race.circuitDef.id,
    p_niveau: race.niveau,
  }).catch(() => null);
  numbers.set(race, { uid: gkAccUid(), number });
}

/** The race is over and its rewards are booked: redeems them. */
export async function gk173Verzilver(race: RaceState, pos: number | null): Promise<void> {
  const { uid, number } = numbers.get(race) ?? {};
  numbers.delete(race);
  const id = await number;
  if (!gk173Aan() || (id && uid !== gkAccUid())) return;
  await locked(async () => {
    await settle();
    const waits = pending();
    if (!id || (!waits.tokens && !waits.gems) || !gk173Aan()) return;
    store.write(`${ASKED}${gkAccUid()}`, JSON.stringify({ race: id, pos, ...waits }));
    await settle();
  });
}

/** Why the server sold nothing. */
function refusal(why: 'short' | 'soon' | 'other'): string {
  if (why === 'short')
    return gkT(
      'Niet genoeg op je account.',
      'Not enough on your account.',
      'Nicht genug auf deinem Konto.',
      'No tienes suficiente en tu cuenta.',
    );
  if (why === 'soon')
    return gkT(
      'Wat je na je laatste race verdiende, telt mee na de volgende race.',
      'What you earned after your last race counts once the next one is over.',
      'Was du nach deinem letzten Rennen verdient hast, zählt nach dem nächsten Rennen.',
      'Lo que ganaste tras tu última carrera contará después de la próxima.',
    );
  return gkT(
    'Kopen lukte niet. Probeer het zo nog eens.',
    'Purchase failed. Please try again.',
    'Kauf fehlgeschlagen. Bitte erneut versuchen.',
    'La compra falló. Inténtalo de nuevo.',
  );
}

const buying = new Set<string>();

/** Buys with the account's wallet; `inner` is the wallet of the device. */
export async function payOnline(
  purchase: Purchase,
  inner: (purchase: Purchase) => Promise<boolean>,
): Promise<boolean> {
  // Also of an account that was just put out: what lies here is still theirs.
  const isGuest = !gkAccIn() && !gkCloudMeta().eigenaar;
  if (isGuest || !credits.demo) return inner(purchase);
  const { sleutel, also = [], prijs, currency, give } = purchase;
  if (buying.has(sleutel)) return false;
  buying.add(sleutel);
  try {
    // A wallet that couldn't be read is no reason to sell from the device's own.
    if (!gk173Aan() && (await compareQuietly())) await gk173Sync();
    if (!gk173Aan()) throw new Error('no wallet');
    return await locked(async () => {
      const ask = (): Promise<unknown> =>
        rpc('gk_koop', {
          p_sleutel: sleutel,
          p_prijs: Math.max(0, Math.round(prijs)),
          p_munt: currency,
          p_ook: also,
        });
      // Only the answer may have got lost: what is bought already costs nothing more.
      const reply = await ask().catch((error) => {
        if (error instanceof HttpError) throw error;
        return ask();
      });
      if (!isOwn()) return false;
      const bought = isRecord(reply) && reply.ok === true;
      const waits = pending();
      if (bought) give();
      const wallet = isRecord(reply) && readWallet(reply.pm);
      if (wallet) gk173Pas(wallet, waits);
      if (bought) return true;
      // Missions and trophies are paid with the next race, though the player sees their tokens already.
      const soon = !!wallet && waits[currency] > 0 && wallet[currency] + waits[currency] >= prijs;
      const short = isRecord(reply) && reply.reden === 'saldo';
      screens.tell(refusal(short ? (soon ? 'soon' : 'short') : 'other'));
      return false;
    });
  } catch {
    screens.tell(onlyOnline());
    return false;
  } finally {
    buying.delete(sleutel);
  }
}

/** An administrator's gift to themselves; false when the server refuses. */
export const gk173Beheer = (p_tokens: number, p_gems: number): Promise<boolean> =>
  locked(async () => {
    const waits = pending();
    const reply = await rpc('gk_beheer_geef', { p_tokens, p_gems }).catch(() => null);
    const wallet = isRecord(reply) && readWallet(reply.pm);
    if (wallet) gk173Pas(wallet, waits);
    else {
      screens.tell(
        gkT('Alleen voor beheerders', 'Admins only', 'Nur für Admins', 'Solo para administradores'),
      );
    }
    return !!wallet;
  });
