/** The lap of somebody else that the player races against, for the rest of the visit. */
import { borrowSettings } from '../../core/base/settings';
import type { RaceState } from '../model/types';

/** A lap that came by link, by message or from the list of times. */
export interface FriendChallenge {
  circuit: string;
  /** who drove it */
  naam: string;
  /** lap to beat (s) */
  lengte: number;
  /** car type; empty for one that this game doesn't have */
  type: string;
  /** time into the lap (s), distance (m), lateral (m) and heading, 10 a second */
  data: number[];
  /** the driver's account, when they were signed in */
  van: string | null;
}

let accepted: FriendChallenge | null = null;

/** The challenge that the player has taken up, or null. */
export const VRIEND = (): FriendChallenge | null => accepted;

export function takeUp(challenge: FriendChallenge): void {
  accepted = challenge;
}

/** The same, when this race is on its circuit. */
export const friendIn = ({ circuitDef }: RaceState): FriendChallenge | null =>
  accepted?.circuit === circuitDef.id ? accepted : null;

let giveBack: (() => void) | null = null;

/** The player's own way of racing, and his weather, hold again. */
export function leaveFriendRace(): void {
  giveBack?.();
  giveBack = null;
}

/** A friend's lap is raced in dry weather and for free, whatever the player had chosen. */
export function enterFriendRace(): void {
  leaveFriendRace();
  giveBack = borrowSettings({ modus: 'oefen', weer: 'droog' });
}

/** Races are for a friend's lap, or the result of one shows. */
export const racesFriend = (): boolean => giveBack !== null;
