import { clamp } from '../core/math';
import { PartList } from '../core/parts';
import type { NiveauId } from '../core/settings';
import { eigen } from '../core/storage';
import { __t } from '../core/text';
import { NIVEAUS } from '../data/levels';
import { teltMee } from '../race/model/state';
import type { RaceState } from '../race/model/types';
import { B, bewaarCarriere, C, type Carriere, RANGEN, rangVan, vandaag, vrijeRit } from './career';
import { tnT } from './texts';
import { openLijst } from './unlock';
import { bewaarDemo, credits } from './wallet';

/** Tokens for places 1 to 6, and for any place behind them. */
const PLEK_TOKEN = [100, 65, 45, 25, 15, 10];
const PLEK_ACHTERIN = 5;
/** Factor on tokens and experience. */
const NIV_TOKEN: Readonly<Record<NiveauId, number>> = {
  easy: 1,
  medium: 1.5,
  hard: 2,
  prof: 3,
  extreme: 4,
};
/** Tokens that a first podium on a circuit and level adds up to, by place. */
const EP = [400, 200, 100];
const KIST = 50;
const KIST_SCHOON = 30;
const SCHOON = 20;
const RECORD = 25;
const DAGBONUS = 100;
const REEKS = 150;
const REEKS_LENGTE = 3;

/** What coins were earned with during a race, in the order of the list. */
const MUNT_REGELS: Readonly<Record<string, () => string>> = {
  drift: () => __t('Drifts'),
  inhalen: () => __t('Inhalen'),
  ronde: () => __t('Snelle rondes'),
  start: () => __t('Perfecte start'),
  munten: () => __t('Munten van de baan'),
  pads: () => __t('Boostpads'),
  box: () => __t('Mysteryboxen'),
  flitser: () => __t('Flitsers'),
  driftzone: () => __t('Driftzone'),
};

/** One line of what a race earned. */
export interface RewardLine {
  tekst: string;
  sub?: string;
  /** tokens */
  n: number;
  /** comes out of the treasure chest */
  kist?: true;
}

/** What a race brought the player. */
export interface Beloning {
  regels: RewardLine[];
  /** tokens of all lines */
  totaal: number;
  /** stars of this race, and how many of them are new */
  sterren: number;
  sterNieuw: number;
  /** experience of this race, and all of it now */
  xp: number;
  xpNa: number;
  /** rank before and after, and the tokens that the new one paid */
  rang0: number;
  rang1: number;
  rangBonus: number;
  /** what opened, with the keys of `openLijst` */
  nieuwOpen: string[];
  /** the wallet is the device's own */
  demo: boolean;
  /** tokens in the wallet now */
  saldo: number;
}

/** A finished race as the rules below look at it. */
export interface Rit {
  race: RaceState;
  /** from 1 */
  pos: number;
  /** fastest race so far */
  record: boolean;
  /** counts for the career */
  vrij: boolean;
  /** longer races pay more: 1 for three laps, at most 3 */
  rondeF: number;
  /** the admin's factor on tokens */
  multi: number;
}

/**
 * What other features add to a reward, in order, before it is paid: lines, or keys of what opened.
 * The career already holds the race by then.
 */
export const BELONING_DELEN = new PartList<Beloning, Rit>();

const plekWaarde = ({ pos, rondeF }: Rit, factor: number): number =>
  (PLEK_TOKEN[pos - 1] ?? PLEK_ACHTERIN) * factor * rondeF;

/** A better place than ever on this circuit and level. In steps it adds up to the same. */
export function tnPodiumBonus(
  c: Carriere,
  circuit: string,
  niveau: NiveauId,
  pos: number,
  multi: number,
): RewardLine | null {
  c.eerstePod ??= {};
  const sleutel = `${circuit}|${niveau}`;
  const oud = eigen(c.eerstePod, sleutel) ?? 9;
  if (pos > EP.length || pos >= oud) return null;
  c.eerstePod[sleutel] = pos;
  return {
    tekst: tnT('Podiumbonus'),
    sub: tnT('eerste keer zo hoog op dit niveau'),
    n: Math.round((EP[pos - 1] - (EP[oud - 1] ?? 0)) * NIV_TOKEN[niveau] * multi),
  };
}

/** Every third win in a row pays. */
export function tnReeks(c: Carriere, pos: number, multi: number): RewardLine | null {
  c.winReeks = pos === 1 ? (c.winReeks ?? 0) + 1 : 0;
  if (!c.winReeks || c.winReeks % REEKS_LENGTE) return null;
  return {
    tekst: tnT('Winreeks'),
    sub: tnT('3 keer op rij gewonnen'),
    n: Math.round(REEKS * multi),
  };
}

function dagbonus(c: Carriere, multi: number): RewardLine | null {
  const dag = vandaag();
  if (!B().dagbonus || c.dag === dag) return null;
  c.dag = dag;
  return {
    tekst: __t('Dagbonus'),
    sub: __t('eerste race van vandaag'),
    n: Math.round(DAGBONUS * multi),
  };
}

function regelsVan(c: Carriere, rit: Rit): RewardLine[] {
  const { race, pos, vrij, rondeF, multi } = rit;
  const { niveau, _sp } = race;
  const factor = vrij ? NIV_TOKEN[niveau] : 1;
  const schoon = _sp.botsingen === 0;
  const laps = rondeF > 1 ? ` · ${race.path.laps}${__t(' rondes')}` : '';
  const munten = Object.entries(MUNT_REGELS).map(([reden, tekst]) => {
    const n = eigen(_sp.muntLijst, reden) ?? 0;
    return n > 0 && { tekst: tekst(), n };
  });
  const regels: (RewardLine | null | false)[] = [
    vrij &&
      pos === 1 && {
        tekst: __t('Schatkist'),
        sub: __t('voor je overwinning'),
        n: Math.round((KIST * factor + (schoon ? KIST_SCHOON : 0)) * rondeF * multi),
        kist: true,
      },
    {
      tekst: `${__t('Plek ')}${pos}`,
      sub: vrij ? NIVEAUS[niveau].naam + laps : undefined,
      n: Math.round(plekWaarde(rit, factor) * multi),
    },
    ...munten,
    vrij && tnPodiumBonus(c, race.circuitDef.id, niveau, pos, multi),
    vrij && tnReeks(c, pos, multi),
    schoon &&
      B().raceTokens && {
        tekst: __t('Schone race'),
        sub: __t('nergens geraakt'),
        n: Math.round(SCHOON * multi),
      },
    rit.record && { tekst: __t('Nieuw record'), n: Math.round(RECORD * multi) },
    dagbonus(c, multi),
  ];
  return regels.filter((r): r is RewardLine => !!r);
}

/** Stars, wins and podiums: what opens circuits and levels. Gives the stars that are new. */
function telPrestatie(c: Carriere, { race, pos }: Rit, sterren: number): number {
  const { id } = race.circuitDef;
  if (pos === 1) c.wins[race.niveau] = (eigen(c.wins, race.niveau) ?? 0) + 1;
  if (!sterren) return 0;
  c.podium[id] = true;
  const sleutel = `${id}|${race.niveau}`;
  const oud = eigen(c.sterren, sleutel) ?? 0;
  c.sterren[sleutel] = Math.max(oud, sterren);
  return c.sterren[sleutel] - oud;
}

/**
 * Enters a race that the player finished in the career and pays for it. Once per race, after its
 * record was registered. A race that the computer drove brings nothing.
 */
export function carriereNaRace(race: RaceState, pos: number, record: boolean): Beloning | null {
  if (!teltMee(race)) return null;
  const c = C();
  const rit: Rit = {
    race,
    pos,
    record,
    vrij: vrijeRit(),
    rondeF: clamp(race.path.laps / 3, 1, 3),
    multi: B().multi,
  };
  const wasOpen = new Set(openLijst());
  const { demo } = credits;
  const regels = demo ? regelsVan(c, rit) : [];

  const sterren = Math.max(0, 4 - pos);
  const sterNieuw = rit.vrij ? telPrestatie(c, rit, sterren) : 0;
  const xp = Math.round(plekWaarde(rit, NIV_TOKEN[race.niveau])) + race._sp.munten;
  const rang0 = rangVan(c.xp);
  c.xp += xp;
  c.rang = rangVan(c.xp);
  const rangBonus = RANGEN.slice(rang0 + 1, c.rang + 1).reduce((som, r) => som + r.tokens, 0);

  const beloning: Beloning = {
    regels,
    totaal: 0,
    sterren,
    sterNieuw,
    xp,
    xpNa: c.xp,
    rang0,
    rang1: c.rang,
    rangBonus: demo ? rangBonus : 0,
    nieuwOpen: rit.vrij ? openLijst().filter((sleutel) => !wasOpen.has(sleutel)) : [],
    demo,
    saldo: 0,
  };
  BELONING_DELEN.run(beloning, rit);

  beloning.totaal = regels.reduce((som, { n }) => som + n, 0);
  credits.saldo += beloning.totaal + beloning.rangBonus;
  beloning.saldo = credits.saldo;
  bewaarDemo();
  bewaarCarriere();
  return beloning;
}
