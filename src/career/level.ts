/**
 * The level that the game proposes. It follows how the player does: a win leads one level up as soon as
 * that is open, a race below the podium one down. A level that he chose himself stays until he has won
 * there twice in a row.
 */
import {
  bewaarKeuze,
  borrowSettings,
  changeSettings,
  type LevelId,
  ownSettings,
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

/** Who set it. Older settings don't tell: there the player did, wherever he left the first level. */
function setBy(): 'game' | 'player' | 'player, won once' {
  const { niveau = FIRST, niveauBy } = ownSettings();
  return niveauBy ?? (niveau === FIRST ? 'game' : 'player');
}

/** The player chooses a level himself. */
export const chooseLevel = (niveau: LevelId): void =>
  changeSettings({ niveau, niveauBy: 'player' });

function leadTo(niveau: LevelId): void {
  takeSetting('niveau', niveau);
  takeSetting('niveauBy', 'game');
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
  if (ownLevel() !== level) leadTo(level);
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

/** The player ended a race on this place; without having finished it, behind all others. */
export function followLevel(race: RaceState, pos: number): void {
  if (!leads(race)) return;
  const { niveau } = race;
  const won = pos === 1;
  const by = setBy();
  const here = ownLevel() === niveau;
  // Whoever tries again does so on the level that he has just driven.
  lendLevel(niveau);
  if (by === 'game' || (here && won && by === 'player, won once')) {
    leadTo((won ? harderLevel(niveau) : easierLevel(race, pos)) ?? niveau);
  } else if (here) {
    takeSetting('niveauBy', won ? 'player, won once' : 'player');
    bewaarKeuze();
  }
}
