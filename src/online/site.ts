/**
 * The car website around the game: whoever is signed in there has its tokens, its official attempts
 * and its circuits. Everywhere else none of this is asked.
 */
import type { Purchase } from '../career/purchase';
import { cosBezit, credits } from '../career/wallet';
import { keuze } from '../core/base/settings';
import { isRecord } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { gkT } from '../core/base/text';
import type { RaceResult } from '../race/rules/finish';
import { account, raceNiveau, raceRondes, telLimiet } from '../race/setup/settings';
import { CIRCUITS } from '../track/model/circuits';
import type { CircuitDef } from '../track/model/types';
import { client, clientIsReal } from './client';
import { gkNetFetch } from './config';

const GT_API = '/.netlify/functions/';
/** Nobody waits longer for the site (ms). */
const WAIT = 8000;
/** A session's answer counts for so long (ms). */
const FRESH = 5000;

/** What the site allows and knows. */
export const site = {
  /** circuits that are open for races; null: all */
  circuits: null as ReadonlySet<string> | null,
  /** the one on which this month's prize is driven */
  prize: null as string | null,
  /** the player's name there */
  naam: '',
  /** says why a race didn't start, until the next try */
  refused: '',
  /** a race was just refused, and the menu hasn't told yet */
  turnedAway: false,
};

/** The site's answer to the last result. */
export const gtUitslag = { tekst: '', changed: (): void => {} };

/** The game runs on the site, and the player is signed in there. */
export const gtActief = (): boolean => clientIsReal && account.ingelogd;

async function token(): Promise<string | null> {
  const { data } = await client.auth.getSession();
  const { session } = data;
  return isRecord(session) && typeof session.access_token === 'string'
    ? session.access_token
    : null;
}

/** Calls one of the site's functions; a refusal is an answer with the field "fout". */
async function gtApi(name: string, body?: object): Promise<Record<string, unknown>> {
  const own = await token();
  if (!own) throw new Error('niet ingelogd');
  const reply = await gkNetFetch(
    GT_API + name,
    {
      method: body ? 'POST' : 'GET',
      cache: 'no-store',
      headers: {
        Authorization: `Bearer ${own}`,
        ...(body && { 'Content-Type': 'application/json' }),
      },
      body: body && JSON.stringify(body),
    },
    WAIT,
  );
  let answer: unknown = null;
  try {
    answer = JSON.parse(reply.text);
  } catch {
    // none to use
  }
  if (isRecord(answer) && (reply.ok || answer.fout)) return answer;
  if (!reply.ok) throw new Error(`server ${reply.status}`);
  return {};
}

let cache: { t: number; d: Record<string, unknown> } | null = null;

async function gtSessie(fresh = false): Promise<Record<string, unknown>> {
  if (!fresh && cache && Date.now() - cache.t < FRESH) return cache.d;
  const d = await gtApi('gt-sessie');
  cache = { t: Date.now(), d };
  return d;
}

const texts = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((v) => typeof v === 'string') : [];
const count = (value: unknown, otherwise: number): number =>
  typeof value === 'number' ? storedCount(value) : otherwise;

/** Reads the site's rules, and hands the wallet over to it. Without the site nothing happens. */
export async function initUser(): Promise<void> {
  if (!clientIsReal) return;
  account.ingelogd = (await token().catch(() => null)) !== null;
  if (!account.ingelogd) return;
  credits.demo = false;
  credits.saldo = 0;
  cosBezit.clear();
  const session = await gtSessie(true).catch(() => null);
  if (!session || session.ingelogd === false) return;
  const known = CIRCUITS.map((c) => c.id);
  const open = texts(session.circuits).filter((id) => known.includes(id));
  site.circuits = open.length ? new Set(open) : null;
  site.prize = known.find((id) => id === session.prijs_circuit) ?? null;
  site.naam = typeof session.speler_naam === 'string' ? session.speler_naam : '';
  account.attemptsPerMonth = count(session.max_pogingen, 3);
  account.attemptsUsed = count(session.pogingen_deze_maand, 0);
  credits.saldo = count(session.tokens, 0);
  for (const key of texts(session.bezit)) cosBezit.add(key);
}

/** The circuits on the site's own list; null without one. */
export const siteCircuits = (): CircuitDef[] | null =>
  site.circuits && CIRCUITS.filter(({ id }) => site.circuits?.has(id));

/** Kinds of circuits that are always open for practice, whatever stands on the site's list. */
const PRACTICE: readonly string[] = ['stunt', 'stadion', 'wereld', 'stad'];

/** Whether the site opens a circuit for the next race. */
export function siteOpens(id: string): boolean {
  if (!gtActief()) return true;
  if (telLimiet() && site.prize) return id === site.prize;
  const kind = CIRCUITS.find((c) => c.id === id)?.soort ?? '';
  const practice = keuze.modus !== 'officieel' && PRACTICE.includes(kind);
  return practice || !site.circuits || site.circuits.has(id);
}

/** The site's number of the running race. */
let raceId: unknown = null;

/** Asks the site whether a race may start; practice goes on without it. */
export async function siteAllows(circuit: string): Promise<boolean> {
  const allowed = await askSite(circuit);
  site.turnedAway = !allowed;
  return allowed;
}

async function askSite(circuit: string): Promise<boolean> {
  raceId = null;
  site.refused = '';
  gtUitslag.tekst = '';
  if (!gtActief()) return true;
  const official = telLimiet();
  if (official && account.attemptsUsed >= account.attemptsPerMonth) return false;
  try {
    const answer = await gtApi('gt-start', {
      niveau: raceNiveau(),
      circuit,
      rondes: raceRondes(),
      type: official ? 'official' : 'oefen',
    });
    if (answer.fout === 'limiet') {
      account.attemptsUsed = account.attemptsPerMonth;
      return false;
    }
    if (answer.fout === 'regels_niet_geaccepteerd') {
      location.assign('/race.html#speel');
      return false;
    }
    if (answer.fout === 'verkeerd_circuit') {
      const name = CIRCUITS.find((c) => c.id === site.prize)?.naam;
      site.refused = gkT(
        `Voor de prijs van deze maand rijd je op ${name ?? 'een ander circuit'}. Op de andere circuits kun je oefenen.`,
        `This month’s prize is driven on ${name ?? 'another track'}. You can practise on the others.`,
        `Um den Preis dieses Monats fährst du auf ${name ?? 'einer anderen Strecke'}. Auf den anderen kannst du üben.`,
        `El premio de este mes se corre en ${name ?? 'otro circuito'}. En los demás puedes practicar.`,
      );
      return false;
    }
    raceId = answer.race_id ?? null;
    if (official && raceId !== null) account.attemptsUsed++;
    return true;
  } catch {
    if (!official) return true;
    site.refused = gkT(
      'Geen verbinding met de server: een officiële race kan nu niet starten. Oefenen kan wel.',
      'No connection to the server: an official race can’t start now. You can practise.',
      'Keine Verbindung zum Server: Ein offizielles Rennen kann jetzt nicht starten. Üben geht.',
      'Sin conexión con el servidor: ahora no puede empezar una carrera oficial. Puedes practicar.',
    );
    return false;
  }
}

/** Reports a finished race; the site pays its tokens. */
export async function siteResult({ race, tijd, positie, fastestLap }: RaceResult): Promise<void> {
  if (!gtActief() || raceId === null) return;
  const id = raceId;
  raceId = null;
  const exact = (seconds: number): number => Math.round(seconds * 1000) / 1000;
  const laps = race.cars[0].lapTimes;
  let tekst: string;
  try {
    const answer = await gtApi('gt-uitslag', {
      race_id: id,
      tijd: exact(tijd),
      positie,
      snelste_ronde: fastestLap === null ? null : exact(fastestLap),
      rondes: race.path.laps,
      rondetijden: laps.map(exact),
      laatste_ronde_snelst: laps.length > 1 && laps.at(-1) === fastestLap,
    });
    cache = null;
    if (typeof answer.nieuw_saldo === 'number') credits.saldo = storedCount(answer.nieuw_saldo);
    const saldo = typeof answer.nieuw_saldo === 'number' ? credits.saldo.toLocaleString() : '?';
    const more = count(answer.tokens_erbij, 0);
    tekst = answer.fout
      ? gkT(
          'Tokens niet bijgeschreven: ',
          'Tokens not added: ',
          'Tokens nicht gutgeschrieben: ',
          'Tokens no añadidos: ',
        ) + String(answer.fout)
      : gkT(
          `+${more} tokens bijgeschreven · saldo ${saldo}`,
          `+${more} tokens added · balance ${saldo}`,
          `+${more} Tokens gutgeschrieben · Guthaben ${saldo}`,
          `+${more} tokens añadidos · saldo ${saldo}`,
        );
  } catch {
    tekst = gkT(
      'Tokens konden niet worden bevestigd (geen verbinding). Probeer het later opnieuw.',
      'Tokens couldn’t be confirmed (no connection). Try again later.',
      'Tokens konnten nicht bestätigt werden (keine Verbindung). Versuche es später noch einmal.',
      'No se pudieron confirmar los tokens (sin conexión). Inténtalo más tarde.',
    );
  }
  gtUitslag.tekst = tekst;
  gtUitslag.changed();
}

/** Buys with the site's tokens; `inner` is the wallet of the device. */
export async function paySite(
  purchase: Purchase,
  inner: (purchase: Purchase) => Promise<boolean>,
): Promise<boolean> {
  const { sleutel, currency, give } = purchase;
  if (credits.demo || currency === 'gems') return inner(purchase);
  const answer = await gtApi('gt-koop', { item_id: sleutel }).catch(() => null);
  const owned = answer?.fout === 'al_bezit';
  const saldo = answer?.nieuw_saldo;
  if (!answer || (!owned && (answer.fout || typeof saldo !== 'number'))) return false;
  if (typeof saldo === 'number') credits.saldo = storedCount(saldo);
  cache = null;
  give();
  return true;
}
