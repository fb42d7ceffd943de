/**
 * What happens in the devil mode and on the way to it, told to whoever shows it or lets it be heard.
 * The rules themselves draw nothing and make no sound.
 */
import { PartList } from '../../core/base/parts';
import type { CarState, DevilStone, RaceState, TrackPlace } from '../../race/model/types';

export type DevilEvent =
  /** a red stone was taken; `left` more lie on the lap */
  | { what: 'stone'; left: number; stone: DevilStone }
  /** the wheel with the devil on it starts to turn */
  | { what: 'wheel' }
  /** the devil passes the window of that wheel */
  | { what: 'pass' }
  | { what: 'miss' }
  | { what: 'start' }
  | { what: 'laugh' }
  /** an opponent flies off */
  | { what: 'wrecked'; car: CarState }
  /** the devil's box was taken, which gives an item of its own */
  | { what: 'box'; box: TrackPlace }
  /** lightning struck, or rolls in the clouds */
  | { what: 'thunder'; heavy: boolean }
  /** the mode is over, at whatever way out; everything it changed is put back */
  | { what: 'stop' };

export const DEVIL_EVENTS = new PartList<RaceState, DevilEvent>();
