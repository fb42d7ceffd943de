/** What is drawn over the race's picture, from back to front. */

import type { Part } from '../core/base/parts';
import { isUpright } from '../core/picture/fit';
import { filmRuns, tekenFilmOverlay } from '../films/flyover';
import { drawAside } from '../race/display/aside';
import { drawButtons } from '../race/display/buttons';
import { drawCoins } from '../race/display/coins';
import { drawDevilBanner, drawDevilPill, drawMood } from '../race/display/devil';
import { DISPLAY } from '../race/display/display';
import {
  drawHitFlash,
  drawItemFlash,
  drawSmokeVeil,
  drawSpeedFx,
  drawStripes,
} from '../race/display/effects';
import { tekenFlowChip } from '../race/display/flowchip';
import { drawGemCount } from '../race/display/gems';
import { drawKeyHint, keyHintShows } from '../race/display/keyhint';
import { drawLabel } from '../race/display/labels';
import { drawMessage } from '../race/display/message';
import { drawMinikaart } from '../race/display/minimap';
import { drawPauseHint } from '../race/display/pausehint';
import { drawPosition } from '../race/display/position';
import { drawDraaiTelefoon } from '../race/display/rotate';
import { drawBoostDesktop, drawSpeedMini, switchPlace } from '../race/display/speed';
import { tekenIntro } from '../race/display/startcard';
import { drawStartLights } from '../race/display/startlights';
import { drawSteerHint, steerHintShows } from '../race/display/touchbuttons';
import { tekenTouchUitleg } from '../race/display/touchhelp';
import type { DisplayFrame } from '../race/display/view';
import { drawSteeringSwitch, steeringSwitchShows } from '../ui/settings/steeringswitch';

/**
 * Looks at the race as a whole. Parts that must stop when the player is through look at
 * cars[0].finished instead.
 */
const notDone = ({ race }: DisplayFrame): boolean => !race.raceDone;
/**
 * Serves both as a whole condition and as the first half of longer ones, so a change here moves
 * coins, map, devil banner and many other parts together.
 */
const racing = (b: DisplayFrame): boolean => b.racing;

/** The dashboard shows it to whom has no thumbs before it, and on a small phone a switch has its place. */
const speedShows = (b: DisplayFrame): boolean =>
  !b.intro &&
  (b.touch ? switchPlace(b).both || !steeringSwitchShows(b) : b.race.camMode !== 'cockpit');

/** The devil wheel has words of its own, and in his minute one sees the cars fly, not what they are worth. */
const freeForWords = ({ race: { cars, duivel, melding } }: DisplayFrame): boolean =>
  !cars[0].it?.duivelRad && !(duivel && melding?.kind === 'moment');

/** Everything over the 3D picture, from the back to the front. */
const DISPLAY_PARTS: readonly Part<DisplayFrame>[] = [
  { name: 'speed effects', when: (b) => notDone(b) && !b.race.duivel, run: drawSpeedFx },
  { name: 'devil mood', when: ({ race }) => !!race.duivel, run: drawMood },
  { name: 'hit flash', when: ({ race }) => race.botsFlits > 0, run: drawHitFlash },
  { name: 'speed stripes', when: notDone, run: drawStripes },
  {
    name: 'smoke veil',
    // A race without items gives undefined, which ?? turns into 0, and 0 > 0 keeps the veil away.
    // With items it shows for as long as rookT is above zero.
    when: (b) => notDone(b) && (b.race.items?.rookT ?? 0) > 0,
    run: drawSmokeVeil,
  },
  {
    name: 'item flash',
    // Only items may be missing here: once it exists, flits is read without a check and has to be
    // there too.
    when: (b) => notDone(b) && (b.race.items?.flits.w ?? 0) > 0,
    run: drawItemFlash,
  },
  // Place and times count for nothing in a test drive.
  { name: 'position', when: (b) => !b.intro && !b.race._proef154, run: drawPosition },
  { name: 'coins', when: racing, run: drawCoins },
  {
    name: 'gems',
    // Every condition must hold: no test drive, a race that has _edel, the countdown at zero or
    // below, and a little time on the clock. At a raceTime of exactly 0.3 the count is still
    // hidden, at 0.31 it shows.
    when: (b) =>
      racing(b) &&
      !b.race._proef154 &&
      !!b.race._edel &&
      b.race.countdown <= 0 &&
      b.race.raceTime > 0.3,
    run: drawGemCount,
  },
  {
    name: 'stones, chances and clock',
    // Either _rood or duivel is enough, so the pill stays in view when one gives way to the other.
    // The !! makes a plain boolean of whichever object is found.
    when: (b) => racing(b) && b.race.countdown <= 0 && !!(b.race._rood || b.race.duivel),
    run: drawDevilPill,
  },
  { name: 'chance at the devil', when: racing, run: drawDevilBanner },
  { name: 'message', when: freeForWords, run: drawMessage },
  { name: 'drift and slipstream', when: (b) => racing(b) && !b.race.duivel, run: drawLabel },
  { name: 'sector time', when: (b) => racing(b) && b.race.kind.has.rail, run: tekenFlowChip },
  { name: 'start card', when: (b) => b.intro, run: tekenIntro },
  { name: 'start lights', when: (b) => racing(b) && b.race.countdown > 0, run: drawStartLights },
  { name: 'speed', when: speedShows, run: drawSpeedMini },
  { name: 'boost meter', when: (b) => !b.touch && !b.intro, run: drawBoostDesktop },
  { name: 'map', when: racing, run: drawMinikaart },
  // Each of layers/buttons.ts; the pause button's ring reaches over the map.
  { name: 'buttons', run: drawButtons },
  {
    name: 'small words',
    // Goes away as soon as the player's own car has finished, even if other cars are still
    // driving.
    when: (b) => racing(b) && !b.race.cars[0].finished,
    run: drawAside,
  },
  { name: 'touch captions', when: (b) => b.touch && b.intro, run: tekenTouchUitleg },
  {
    name: 'key hint',
    // racing comes first, so keyHintShows isn't asked at all outside a race.
    when: (b) => racing(b) && keyHintShows(b),
    run: drawKeyHint,
  },
  {
    name: 'steering hint',
    when: steerHintShows,
    run: drawSteerHint,
  },
  {
    name: 'pause hint',
    // Not in a test drive, and not while the race is already paused, when the hint would have
    // nothing left to tell.
    when: (b) => racing(b) && !b.race._proef154 && !b.race.pauze,
    run: drawPauseHint,
  },
  {
    name: 'turn your phone',
    // Doesn't ask for racing, so it can show during the intro as well. It stands near the end of
    // the list and so lies over nearly everything else. isUpright is asked last, only on touch and
    // before the player has finished.
    when: ({ touch, race }) => touch && !race.cars[0].finished && isUpright(),
    run: drawDraaiTelefoon,
  },
  { name: 'stick or tilt', run: drawSteeringSwitch },
];

/** A film has the whole picture. */
export const setUpDisplay = (): void =>
  DISPLAY.set([
    { name: 'film', when: ({ race }) => filmRuns(race), run: tekenFilmOverlay },
    ...DISPLAY_PARTS.map((part) => ({
      ...part,
      // Joins each part's own condition to the film's, so that either the film part draws or these
      // do, never both in one frame. It must come after the spread, or the part's own when would
      // overwrite it. A part without a when, such as the buttons, gets true from the ??, while a
      // condition that answers false stays false.
      when: (b: DisplayFrame) => !filmRuns(b.race) && (part.when?.(b) ?? true),
    })),
  ]);
