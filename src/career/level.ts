/**
 * The level that the game proposes. It follows how the player does: a win leads one level up as soon as
 * that is open, a race below the podium one down. Who came down goes up again after two wins in a row, and
 * a level that he chose himself stays until then, whatever else he does there.
 */
import {
  bewaarKeuze,
  borrowSettings,
  changeSettings,
  type LevelId,
  ownSettings,
  type Settings,
  takeSetting,
} from '../core/base/settings';
import { countsForPlayer } from '../race/model/state';
import type { RaceState } from '../race/model/types';
import { vrijeRit } from './career';
import { runningChallenge } from './challenge';
import { runningCup } from './cups';
import { hoogsteOpenNiveau, NIV_ORDE, niveauSlot } from './unlock';

/** Where everybody begins. */
const FIRST: LevelId = 'medium';
const PODIUM = 3;

/** A level, or the highest that is open while it is closed. */
export const openLevel = (level: LevelId): LevelId =>
  niveauSlot(level) ? hoogsteOpenNiveau() : level;

/** The player's own level, whatever the race before him borrows. */
export const ownLevel = (): LevelId => openLevel(ownSettings().niveau ?? FIRST);

type SetBy = NonNullable<Settings['niveauBy']>;

/** Who set it. Older settings don't tell: there the player did, wherever he left the first level. */
function setBy(): SetBy {
  const { niveau = FIRST, niveauBy } = ownSettings();
  return niveauBy ?? (niveau === FIRST ? 'game' : 'player');
}

/** The player chooses a level himself. */
export const chooseLevel = (niveau: LevelId): void =>
  changeSettings({ niveau, niveauBy: 'player' });

function leadTo(niveau: LevelId, by: SetBy = 'game'): void {
  takeSetting('niveau', niveau);
  takeSetting('niveauBy', by);
  bewaarKeuze();
}
export const leadToFirst = (): void => leadTo(FIRST);

let giveBack: (() => void) | null = null;
/** A friend's lap is raced, where the time counts and not the place. */
let forTime = false;

/** Races are on this level, whatever the player's own is; null gives him his own again. */
export function lendLevel(niveau: LevelId | null): void {
  forTime = false;
  giveBack?.();
  giveBack = niveau && borrowSettings({ niveau });
}

/** Races are on the player's own level and don't change it, until a level is lent or given back. */
export function keepLevel(): void {
  lendLevel(null);
  forTime = true;
}

/** The player takes up a level that the game offers, which is no choice of his own. */
export function acceptLevel(level: LevelId): void {
  lendLevel(null);
  const up = NIV_ORDE.indexOf(level) - NIV_ORDE.indexOf(ownLevel());
  if (up) leadTo(level, up > 0 ? 'game' : 'fall');
}

/** Races in the player's own car and on a level of his own lead him on. */
export const leads = (race: RaceState): boolean =>
  race.kind.has.choices &&
  countsForPlayer(race) &&
  !forTime &&
  vrijeRit() &&
  !runningChallenge() &&
  !runningCup();

/** The level to try next on the same circuit, for whoever stayed below the podium. */
export const easierLevel = (race: RaceState, pos: number): LevelId | undefined =>
  pos > PODIUM && leads(race) ? NIV_ORDE[NIV_ORDE.indexOf(race.niveau) - 1] : undefined;

function harderLevel(level: LevelId): LevelId | undefined {
  const next = NIV_ORDE[NIV_ORDE.indexOf(level) + 1];
  return next && !niveauSlot(next) ? next : undefined;
}

/** Wins in a row that lead one level up from the player's own. */
export const winsToGoUp = (): number => (['fall', 'player'].includes(setBy()) ? 2 : 1);

/** The player ended a race on this place; without having finished it, behind all others. */
export function followLevel(race: RaceState, pos: number): void {
  if (!leads(race)) return;
  const { niveau } = race;
  const won = pos === 1;
  const by = setBy();
  const here = ownLevel() === niveau;
  // Whoever tries again does so on the level that he has just driven.
  lendLevel(niveau);
  if (won && (by === 'game' || (here && winsToGoUp() === 1))) {
    leadTo(harderLevel(niveau) ?? niveau);
  } else if (by === 'player' || by === 'player, won once') {
    if (here) leadTo(niveau, won ? 'player, won once' : 'player');
  } else if (pos > PODIUM) {
    leadTo(easierLevel(race, pos) ?? niveau, 'fall');
  } else {
    leadTo(niveau, by === 'game' ? by : won ? 'fall, won once' : 'fall');
  }
}
