/** What to do next with the car, the tokens and the gems: the next goal, and what is worth buying. */
import { speldeel } from '../core/base/gameparts';
import type { LevelId } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { CAR_TYPES } from '../data/cartypes';
import { NIVEAUS } from '../data/levels';
import { TN_AANBEVOLEN, TN_BASIS_PK, TN_DELEN, TN_PK_OTHERS } from '../data/tuning';
import { circuitById } from '../track/model/circuits';
import { B, C, RANGEN, vrijeRit } from './career';
import { gkDirectPrijs } from './carprices';
import { magType, ownCar } from './garagecar';
import { GK_EDEL_PK, GK_EDEL_PRIJS, gkEdel, gkPkBasis } from './gems';
import { ownLevel, winsToGoUp } from './level';
import { nextStage, tnSlot } from './stages';
import { slotenAan, sterrenTotaal } from './stars';
import { tnAutoNaam, tnGetal, tnNaam, tnT } from './texts';
import { pk, stagesEffect, tnEffect, tnPP } from './tuning';
import {
  CARR_GP_STER,
  CARR_ORDE,
  circuitSlot,
  hoogsteOpenNiveau,
  NIV_EIS,
  NIV_ORDE,
  niveauSlot,
  requiredPower,
  STUNT_ORDE,
} from './unlock';
import { credits } from './wallet';

/** How the player's car does on a level. */
export interface PPCheck {
  niv: LevelId;
  naam: string;
  pp: number;
  doel: number;
  /** below what the level asks for */
  laag: boolean;
}

/** Null where nothing is asked of a car: official races, and without upgrades. */
export function gkPPInfo(niv: LevelId): PPCheck | null {
  const doel = ownValue(TN_AANBEVOLEN, niv);
  if (!doel || !B().upgrades || !vrijeRit()) return null;
  const pp = tnPP(ownCar());
  return { niv, naam: NIVEAUS[niv].naam, pp, doel, laag: pp < doel };
}

/** One thing that can be bought for the player's car. */
export interface BuyOption {
  soort: 'deel' | 'edel';
  /** the tuning part */
  id?: string;
  icoon: string;
  naam: string;
  stap: string;
  prijs: number;
  /** rating and horsepower that it adds */
  winst: number;
  pkw: number;
  /** the player can pay it now */
  kan: boolean;
}

export const engineName = (): string =>
  gkT('Duivelsmotor', 'Grimmox engine', 'Teufelsmotor', 'Motor del diablo');

/** A circuit that only waits for a stronger car. */
export interface HpGoal {
  id: string;
  naam: string;
  eis: number;
  pk: number;
}

/**
 * The next circuit of the career, when horsepower is all that it lacks. One that was won already and
 * closed for a weaker car is next when nothing else is left.
 */
export function gkPkDoel(): HpGoal | null {
  if (!slotenAan() || !B().upgrades) return null;
  const closed = CARR_ORDE.filter((id) => circuitSlot(id) !== null);
  const id =
    closed.find((id) => ownValue(C().podium, id) !== true) ??
    (closed.length > 0 && !volgendDoel() ? closed[0] : undefined);
  if (!id) return null;
  const power = Math.round(pk(ownCar()));
  const eis = requiredPower(id);
  const before = CARR_ORDE[CARR_ORDE.indexOf(id) - 1];
  if (ownValue(C().podium, before) !== true || eis <= power) return null;
  if ((ownValue(CARR_GP_STER, id) ?? 0) > sterrenTotaal()) return null;
  return { id, naam: __t(circuitById(id).naam), eis, pk: power };
}

/** The next circuit of the career, when it waits for stars. */
export function starGoal(): { naam: string; nodig: number; heb: number } | null {
  const id = CARR_ORDE.find((c) => circuitSlot(c) !== null);
  const before = id && CARR_ORDE[CARR_ORDE.indexOf(id) - 1];
  const nodig = (id && ownValue(CARR_GP_STER, id)) || 0;
  const heb = sterrenTotaal();
  if (!id || !before || heb >= nodig || ownValue(C().podium, before) !== true) return null;
  return { naam: __t(circuitById(id).naam), nodig, heb };
}

/** Affordable first, tokens before gems, then what brings most for its price, then the cheaper. */
const order =
  (gain: (o: BuyOption) => number) =>
  (a: BuyOption, b: BuyOption): number =>
    Number(b.kan) - Number(a.kan) ||
    Number(a.soort === 'edel') - Number(b.soort === 'edel') ||
    gain(b) / b.prijs - gain(a) / a.prijs ||
    a.prijs - b.prijs;

/** Everything that can be bought now for the player's car, the best first. */
export function gkKoopLijst(): BuyOption[] {
  if (!B().upgrades) return [];
  const type = ownCar();
  const pp = tnPP(type);
  const power = pk(type);
  const list: BuyOption[] = [];
  for (const part of TN_DELEN) {
    const step = nextStage(type, part);
    if (!step || tnSlot(step, type) !== null) continue;
    const effect = tnEffect(type, part.id, 1);
    list.push({
      soort: 'deel',
      id: part.id,
      icoon: part.icoon,
      naam: tnT(part.naam),
      stap: tnNaam(step.n),
      prijs: step.p,
      winst: Math.max(0, tnPP(type, effect) - pp),
      pkw: Math.round(pk(type, effect) - power),
      kan: credits.saldo >= step.p,
    });
  }
  const gems = gkEdel();
  const prijs = GK_EDEL_PRIJS[ownValue(gems.pk, type) ?? 0];
  if (prijs)
    list.push({
      soort: 'edel',
      icoon: '💎',
      naam: engineName(),
      stap: `+${GK_EDEL_PK} ${__t('pk')}`,
      prijs,
      winst: 0,
      pkw: GK_EDEL_PK,
      kan: gems.n >= prijs,
    });
  list.sort(order((o) => o.winst));
  const goal = gkPkDoel();
  if (!goal) return list;
  // A circuit waits for horsepower: what brings it comes first, and before that what brings it all.
  const enough = ({ kan, pkw }: BuyOption): number => Number(kan && goal.pk + pkw >= goal.eis);
  const best = order((o) => o.pkw);
  const strong = list.filter((o) => o.pkw > 0).sort((a, b) => enough(b) - enough(a) || best(a, b));
  return [...strong, ...list.filter((o) => o.pkw <= 0)];
}

/** What is missing for the cheapest thing that costs tokens. */
export function nextPurchase(
  list: readonly BuyOption[],
): { option: BuyOption; mist: number } | null {
  let best: BuyOption | undefined;
  for (const o of list) if (o.soort === 'deel' && (!best || o.prijs < best.prijs)) best = o;
  return best ? { option: best, mist: Math.max(0, best.prijs - credits.saldo) } : null;
}

/** Horsepower of a car with everything on it that there is for it. */
export function mostPower(type: string): number {
  const all = TN_DELEN.map(({ id, stappen }) => {
    const own = stappen.filter(({ hel }) => !hel || type === 'devavi');
    return [id, own.length] as const;
  });
  const stock = ownValue(TN_BASIS_PK, type) ?? TN_PK_OTHERS;
  return stock + GK_EDEL_PRIJS.length * GK_EDEL_PK + stagesEffect(Object.fromEntries(all)).pk;
}

/** Horsepower that a car can get to with what the career has opened and the gems already in it. */
function openPower(type: string): number {
  const stages = TN_DELEN.map(({ id, stappen }) => {
    const shut = stappen.findIndex((step) => tnSlot(step, type) !== null);
    return [id, shut < 0 ? stappen.length : shut] as const;
  });
  return gkPkBasis(type) + stagesEffect(Object.fromEntries(stages)).pk;
}

/** What a car still costs the player. */
const priceLeft = (type: string): number => (magType(type) ? 0 : gkDirectPrijs(type));

/**
 * The cheapest car that can get there, has so much horsepower already, and that the player can have at
 * once; or undefined.
 */
const strongerCar = (power: number, least = 0): string | undefined =>
  Object.keys(CAR_TYPES)
    .filter((type) => openPower(type) >= power && pk(type) >= least)
    .filter((type) => priceLeft(type) <= credits.saldo)
    .sort((a, b) => priceLeft(a) - priceLeft(b))[0];

/** The same in place of one that gets there later: a weaker one would close what it has opened. */
const carForNow = (power: number): string | undefined => strongerCar(power, pk(ownCar()));

/** The best of the player's cars that have this horsepower already. */
const strongOwnCar = (power: number): string | undefined =>
  Object.keys(CAR_TYPES)
    .filter((type) => magType(type) && pk(type) >= power)
    .sort((a, b) => tnPP(b) - tnPP(a))[0];

/** What the player does best now. */
export type Advice =
  | { what: 'buy'; option: BuyOption }
  /**
   * another one has the horsepower or can get to it; `most` is what this one gets to, absent where the
   * other is his and has it, and `forNow` where it gets further later
   */
  | { what: 'other car'; type: string; most?: number; forNow?: true }
  /**
   * nothing can be paid yet; `next` is what comes first, `locked` what the career still holds back,
   * `most` what this car gets to where that is never enough
   */
  | { what: 'earn'; next: ReturnType<typeof nextPurchase>; locked?: string; most?: number }
  /** the car is strong enough */
  | { what: 'race'; level: LevelId };

/** More horsepower that the career still holds back, and what opens it. */
function lockedPower(type: string): string | undefined {
  for (const part of TN_DELEN) {
    const step = nextStage(type, part);
    if (!step?.pk || (step.hel && type !== 'devavi')) continue;
    const slot = tnSlot(step, type);
    if (slot === null) continue;
    const xp = step.hel ? 0 : RANGEN[step.kl].xp - C().xp;
    const n = tnGetal(xp);
    const toGo = gkT(`nog ${n} XP`, `${n} XP to go`, `noch ${n} XP`, `faltan ${n} XP`);
    const name = `${part.icoon} ${tnT(part.naam)}\u00a0· ${tnNaam(step.n)}`;
    return `${name}: ${slot}${xp > 0 ? ` (${toGo})` : ''}`;
  }
  return undefined;
}

export function nextStep(): Advice {
  const next = nextGoal();
  const goal = next?.power;
  const level = goalLevel(next);
  if (!goal && !goalCheck(next)?.laag) return { what: 'race', level };
  const own = goal && strongOwnCar(goal.eis);
  if (own) return { what: 'other car', type: own };
  const most = mostPower(ownCar());
  if (goal && most < goal.eis) {
    const type = strongerCar(goal.eis);
    return type ? { what: 'other car', type, most } : { what: 'earn', next: null, most };
  }
  const list = gkKoopLijst().filter(({ pkw }) => !goal || pkw > 0);
  const option = list.find(({ kan }) => kan);
  if (option) return { what: 'buy', option };
  const purchase = nextPurchase(list);
  if (purchase || !goal) return { what: 'earn', next: purchase };
  const type = carForNow(goal.eis);
  if (type) return { what: 'other car', type, most: openPower(ownCar()), forNow: true };
  return { what: 'earn', next: null, locked: lockedPower(ownCar()) };
}

export function gkKoopTekst({ soort, icoon, naam, stap, winst, pkw }: BuyOption): string {
  const name = `${icoon} ${naam}${soort === 'deel' ? ` · ${stap}` : ''}`;
  if (pkw > 0 && gkPkDoel()) return `${name} · +${pkw} ${__t('pk')}`;
  if (winst > 0) return `${name} · +${winst} PP`;
  return soort === 'edel' ? `${name} · ${stap}` : name;
}

export const gkPrijsTekst = ({ soort, prijs }: BuyOption): string =>
  soort === 'edel' ? `${prijs} 💎` : `${tnGetal(prijs)} 🪙`;

/** The same of a car: its name, and its price or what it has. */
export const carText = (type: string): string => `🚗 ${tnAutoNaam(type)}`;
export function carPriceText(type: string): string {
  const price = priceLeft(type);
  return price ? `${tnGetal(price)} 🪙` : `${pk(type)} ${__t('pk')}`;
}

export interface NextGoal {
  /** where to race for it */
  circuit: string;
  tekst: string;
  /** absent: whatever level the player likes */
  niveau?: LevelId;
  /** the next circuit waits for horsepower alone */
  power?: HpGoal;
}

const nameOf = (id: string): string => __t(circuitById(id).naam);

const starsOn = (circuit: string, level: LevelId): number =>
  ownValue(C().sterren, `${circuit}|${level}`) ?? 0;

/**
 * The open circuit on which most stars are left on a level. Of several the first, and another with every
 * win on the level below since this one opened: who comes back from there needn't lose on the same again.
 */
function mostStarsLeft(level: LevelId): string {
  const open = CARR_ORDE.filter((id) => !circuitSlot(id));
  const least = Math.min(...open.map((id) => starsOn(id, level)));
  const best = open.filter((id) => starsOn(id, level) === least);
  const below = NIV_ORDE[NIV_ORDE.indexOf(level) - 1];
  const back = (ownValue(C().wins, below ?? '') ?? 0) - NIV_EIS[level];
  return best[Math.max(0, back) % best.length];
}

/** The next step of the career: a podium, a level, a medal, or all stars. */
function volgendDoel(): NextGoal | null {
  if (!slotenAan()) return null;
  const c = C();
  const open = CARR_ORDE.slice(0, CARR_ORDE.findIndex((id) => circuitSlot(id) !== null) >>> 0);
  const podium = open.find((id) => !ownValue(c.podium, id));
  if (podium) return { circuit: podium, tekst: __t('Podium op ') + nameOf(podium) };
  const level = NIV_ORDE.find((id) => niveauSlot(id) !== null);
  if (level) {
    const niveau = NIV_ORDE[NIV_ORDE.indexOf(level) - 1];
    return {
      circuit: mostStarsLeft(niveau),
      tekst: `${niveauSlot(level)} ${__t('voor ')}${NIVEAUS[level].naam}`,
      niveau,
    };
  }
  const stunts = speldeel('stunt') ? STUNT_ORDE() : [];
  const stunt = stunts
    .slice(0, stunts.findIndex((id) => circuitSlot(id) !== null) >>> 0)
    .find((id) => !ownValue(c.medaille ?? {}, id));
  if (stunt) return { circuit: stunt, tekst: __t('Brons op ') + nameOf(stunt) };
  const highest = hoogsteOpenNiveau();
  const stars = mostStarsLeft(highest);
  return starsOn(stars, highest) < 3
    ? { circuit: stars, tekst: __t('3 sterren op ') + nameOf(stars), niveau: highest }
    : null;
}

/** The level to race a goal on: its own, else the player's. Official races are all on the same. */
export const goalLevel = (goal: NextGoal | null): LevelId =>
  goal?.niveau ?? (vrijeRit() ? ownLevel() : 'medium');

/** The level to win on where that alone still brings horsepower. */
function levelForPower({ eis }: HpGoal): LevelId | undefined {
  const others = gkKoopLijst().some(({ soort, kan, pkw }) => pkw > 0 && (kan || soort === 'deel'));
  if (others || mostPower(ownCar()) < eis || carForNow(eis)) return undefined;
  // Who likes it easier saves for another car in the meantime.
  const near = NIV_ORDE.indexOf(ownLevel()) >= NIV_ORDE.indexOf('hard');
  return near && niveauSlot('prof') === null && !C().wins.prof ? 'prof' : undefined;
}

/** Horsepower is earned where most stars are left. */
function powerGoal(power: HpGoal): NextGoal {
  const niveau = levelForPower(power);
  return {
    circuit: mostStarsLeft(niveau ?? ownLevel()),
    // The figures stay on one line.
    tekst: `${power.naam}: ${power.pk}\u00a0/\u00a0${power.eis}\u00a0${__t('pk')}`,
    niveau,
    power,
  };
}

/** Who isn't on the level of his goal yet gets there by winning anywhere. */
function stepUp(goal: NextGoal): NextGoal {
  const niveau = ownLevel();
  const below = goal.niveau && NIV_ORDE.indexOf(niveau) < NIV_ORDE.indexOf(goal.niveau);
  if (!below) return goal;
  const { naam } = NIVEAUS[niveau];
  const tekst =
    winsToGoUp() > 1
      ? gkT(
          `Win 2x op rij op ${naam}`,
          `Win 2x in a row on ${naam}`,
          `2 Siege in Folge auf ${naam}`,
          `Gana 2 seguidas en ${naam}`,
        )
      : gkT(`Win op ${naam}`, `Win on ${naam}`, `Gewinne auf ${naam}`, `Gana en ${naam}`);
  return {
    ...goal,
    circuit: mostStarsLeft(niveau),
    niveau,
    tekst: goal.power ? goal.tekst : tekst,
  };
}

/**
 * What comes next, for everybody who tells of it: horsepower, when a circuit waits for nothing else,
 * and else the next step of the career.
 */
export function nextGoal(): NextGoal | null {
  const power = gkPkDoel();
  const goal = power ? powerGoal(power) : volgendDoel();
  return goal && stepUp(goal);
}

/** The name of the level that a circuit is raced on; stunt tracks have none. */
export const levelName = (circuit: string, level: LevelId): string =>
  ['stunt', 'stadion'].includes(circuitById(circuit).soort ?? '') ? '' : NIVEAUS[level].naam;

/** How the player's car does in the race for a goal; null on stunt tracks, which lend the truck. */
export function goalCheck(goal: NextGoal | null): PPCheck | null {
  const level = goalLevel(goal);
  return goal && !levelName(goal.circuit, level) ? null : gkPPInfo(level);
}

/** What is said of a race, with its level after it where the words don't name it. */
export function withLevel(words: string, circuit: string, level: LevelId): string {
  const name = levelName(circuit, level);
  // No line begins or ends with the dot.
  return words.includes(name) ? words : `${words}\u00a0·\u00a0${name}`;
}
