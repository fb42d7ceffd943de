/**
 * What the career still holds back. Each question answers null when the thing is open, or a short
 * reason that the menus show beside a lock.
 */
import { chain } from '../core/base/chain';
import type { LevelId } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { CAR_TYPES } from '../data/cartypes';
import type { WithCities } from '../data/cities';
import { NIVEAUS } from '../data/levels';
import { CIRCUITS, circuitById } from '../track/model/circuits';
import type { TrackKind } from '../track/model/types';
import { C, vrijeRit } from './career';
import { ownCar } from './garagecar';
import { autoSlot, slotenAan, starsMissing } from './stars';
import { pk } from './tuning';

/** Road and grand-prix circuits: each opens with a podium on the one before it. */
export const CARR_ORDE: readonly string[] = [
  'kust',
  'duin',
  'berg',
  'nurburgring',
  'nacht',
  'ijsland',
  'gp-zandvoort',
  'gp-nurburgring',
  'gp-monza',
  'gp-silverstone',
  'gp-spa',
  'gp-suzuka',
  'gp-monaco',
];

/** Stars that a grand prix asks for as well. */
export const CARR_GP_STER: Readonly<Record<string, number>> = {
  'gp-zandvoort': 12,
  'gp-nurburgring': 16,
  'gp-monza': 20,
  'gp-silverstone': 24,
  'gp-spa': 28,
  'gp-suzuka': 32,
  'gp-monaco': 36,
};

/** Horsepower that the car which will race must have. */
const GK_PK_EIS: WithCities<number> = {
  berg: 250,
  nurburgring: 290,
  nacht: 340,
  ijsland: 400,
  'gp-zandvoort': 500,
  'gp-nurburgring': 550,
  'gp-monza': 600,
  'gp-silverstone': 650,
  // What a GT gets to before its last parts open.
  'gp-spa': 695,
  'gp-suzuka': 750,
  // What a GT has with everything on it.
  'gp-monaco': 795,
  'stad-ny': 350,
  'stad-tokio': 450,
  'stad-amsterdam': 500,
  'stad-la': 550,
  'stad-dubai': 600,
  'stad-rio': 650,
};

/** Circuits that ask for a podium on a road circuit, unless one was reached there already. */
const GK_VOOR_EIS: Readonly<Record<string, string>> = {
  'w-mexico': 'duin',
  'w-boer': 'berg',
  'w-kust': 'nurburgring',
  'stad-ny': 'nacht',
};

export const NIV_ORDE: readonly LevelId[] = ['easy', 'medium', 'hard', 'prof', 'extreme'];
/** Races to win on the level before. */
export const NIV_EIS: Readonly<Record<LevelId, number>> = {
  easy: 0,
  medium: 0,
  hard: 2,
  prof: 3,
  extreme: 3,
};

const ofKind = (kind: TrackKind): string[] =>
  CIRCUITS.filter((c) => c.soort === kind).map((c) => c.id);

/** The stunt tracks, each opened by a medal on the one before it. */
export const STUNT_ORDE = (): string[] => ofKind('stunt');

/** The circuit that comes before this one on the ladder that it stands on. */
function previousOnLadder(id: string, ladder: readonly string[]): string | undefined {
  return ladder[ladder.indexOf(id) - 1];
}

/** The circuit that wants a podium before this one opens. */
export const podiumBefore = (id: string): string | undefined =>
  ownValue(GK_VOOR_EIS, id) ??
  previousOnLadder(id, CARR_ORDE) ??
  previousOnLadder(id, [CARR_ORDE[0], ...ofKind('stad')]);

const hasPodium = (id: string): boolean => ownValue(C().podium, id) === true;

const podiumMissing = (id: string | undefined): string | null =>
  id === undefined || hasPodium(id) ? null : __t('Podium op ') + __t(circuitById(id).naam);

/** Horsepower that a circuit asks for now; 0 is none. */
export const requiredPower = chain((id: string): number => ownValue(GK_PK_EIS, id) ?? 0);

function powerMissing(id: string): string | null {
  const needed = requiredPower(id);
  if (pk(ownCar()) >= needed) return null;
  return `${needed} ${gkT('pk nodig', 'hp needed', 'PS nötig', 'CV necesarios')}`;
}

/** Why a circuit is closed: first what must be won, then stars, then the car. */
export const circuitSlot = chain((id: string): string | null => {
  if (C().vrij?.circuits || !slotenAan()) return null;
  const firstTime = ownValue(GK_VOOR_EIS, id);
  if (firstTime && !hasPodium(id) && !hasPodium(firstTime)) return podiumMissing(firstTime);

  const stunt = previousOnLadder(id, STUNT_ORDE());
  if (stunt) {
    return ownValue(C().medaille ?? {}, stunt)
      ? null
      : __t('Brons op ') + __t(circuitById(stunt).naam);
  }
  return (
    podiumMissing(
      previousOnLadder(id, CARR_ORDE) ?? previousOnLadder(id, [CARR_ORDE[0], ...ofKind('stad')]),
    ) ??
    starsMissing(ownValue(CARR_GP_STER, id) ?? 0) ??
    powerMissing(id)
  );
});

/** Kinds of circuits that have no official races. */
const FREE_ONLY: readonly (TrackKind | undefined)[] = ['stunt', 'stadion', 'stad'];

/** Whether a circuit may be raced now. Prize races and websites have rules of their own. */
export const circuitBeschikbaar = chain((id: string): boolean => {
  const def = CIRCUITS.find((c) => c.id === id);
  if (!def || (FREE_ONLY.includes(def.soort) && !vrijeRit())) return false;
  return circuitSlot(id) === null;
});

export const niveauSlot = chain((id: string): string | null => {
  const order: readonly string[] = NIV_ORDE;
  const i = order.indexOf(id);
  if (i < 1 || C().vrij?.levels || !slotenAan()) return null;
  const previous = NIV_ORDE[i - 1];
  const missing = NIV_EIS[NIV_ORDE[i]] - (ownValue(C().wins, previous) ?? 0);
  return missing > 0 ? `${__t('Win ')}${missing}x ${NIVEAUS[previous].naam}` : null;
});

export const hoogsteOpenNiveau = (): LevelId =>
  NIV_ORDE.findLast((id) => niveauSlot(id) === null) ?? 'easy';

/** Everything that is open now: "c:" circuits, "n:" levels and "a:" cars. */
export const openLijst = (): string[] => [
  ...[...CARR_ORDE, ...STUNT_ORDE()].filter((id) => !circuitSlot(id)).map((id) => `c:${id}`),
  ...NIV_ORDE.filter((id) => !niveauSlot(id)).map((id) => `n:${id}`),
  ...Object.keys(CAR_TYPES)
    .filter((type) => !autoSlot(type))
    .map((type) => `a:${type}`),
];
