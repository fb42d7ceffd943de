/**
 * What the items do, told to whoever shows it, and what the player hears and reads of it. The rules
 * themselves draw nothing.
 */
import type { CoinReason } from '../career/rewardline';
import { PartList } from '../core/base/parts';
import { showMessage } from '../race/model/feedback';
import { giveSignal } from '../race/model/signals';
import type {
  CarState,
  DroppedItem,
  ItemBox,
  ItemId,
  RaceState,
  Rocket,
  TrackItem,
} from '../race/model/types';
import { itDz } from './along';

export type ItemEvent =
  /** a box was driven through */
  | { what: 'box'; box: ItemBox }
  /** a car used what it held */
  | { what: 'used'; car: CarState; soort: ItemId; drop?: DroppedItem; rocket?: Rocket }
  /** a hit took effect */
  | { what: 'hit'; car: CarState; soort: ItemId; by: CarState | null }
  /** a hit only cost a shield, or did nothing to a car with star or mega */
  | { what: 'parried' | 'bounced'; car: CarState; soort: ItemId }
  /** a rocket ended without hitting anybody */
  | { what: 'burst'; rocket: Rocket }
  | { what: 'taken'; item: TrackItem }
  /** the devil's box goes on going off around the car that used it: its second beat, and its third */
  | { what: 'beat'; car: CarState; nr: number };

/** Everybody who shows it. */
export const ITEM_EVENTS = new PartList<RaceState, ItemEvent>();

/** Coins that the player picks up on the road, with what earned them. */
export const ROAD_COINS = new PartList<RaceState, { n: number; reason: CoinReason }>();

/** Other cars are heard up to here (m). */
const HEARD = 60;
const MESSAGE_TIME = 1.6;

/** Plays a sound of the items; that of another car only when it is near the player. */
export function itGeluid(race: RaceState, kind: string, car?: CarState): void {
  if (car && !car.isPlayer && Math.abs(itDz(race, race.cars[0].distance, car.distance)) > HEARD)
    return;
  giveSignal(`it-${kind}`);
}

export const itMelding = (race: RaceState, tekst: string, sub: string, kleur: string): void =>
  showMessage(race, { tekst, sub, t: MESSAGE_TIME, kleur });

/** What comes of an item that the player has used. */
export const tellUse = (race: RaceState, tekst: string, sub: string, kleur: string): void =>
  showMessage(race, { tekst, sub, t: MESSAGE_TIME, kleur, at: 'slot' });

/** Flashes the whole picture in a css colour. */
export function itSchermFlits(race: RaceState, kleur: string, strength = 1): void {
  const flash = race.items?.flits;
  if (!flash) return;
  flash.kleur = kleur;
  flash.w = Math.max(flash.w, strength);
}

/** Widens the view for a moment (degrees). */
export function itKick(race: RaceState, degrees: number): void {
  race.fovKick = Math.max(race.fovKick ?? 0, degrees);
}
