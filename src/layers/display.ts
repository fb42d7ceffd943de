import type { Part } from '../core/parts';
import { drawButtons } from '../race/display/buttons';
import { tekenMunten } from '../race/display/coins';
import { DISPLAY } from '../race/display/display';
import { drawSpeedFx, tekenBotsflits, tekenSnelheidslijnen } from '../race/display/effects';
import { HINT_DUUR, tekenToetsHint } from '../race/display/keyhint';
import { tekenLabel } from '../race/display/labels';
import { tekenMelding } from '../race/display/message';
import { drawMinikaart } from '../race/display/minimap';
import { tekenPauzeHint } from '../race/display/pausehint';
import { tekenPositie } from '../race/display/position';
import { drawDraaiTelefoon } from '../race/display/rotate';
import { drawBoostDesktop, drawSpeedMini } from '../race/display/speed';
import { tekenIntro } from '../race/display/startcard';
import { drawStartLights } from '../race/display/startlights';
import { STUURHINT_DUUR, tekenStuurHint } from '../race/display/touchbuttons';
import { tekenTouchUitleg } from '../race/display/touchhelp';
import type { Beeld } from '../race/display/view';

const notDone = ({ race }: Beeld): boolean => !race.raceDone;
const racing = (b: Beeld): boolean => b.racing;

/** Everything over the 3D picture, from the back to the front. */
export const DISPLAY_PARTS: readonly Part<Beeld>[] = [
  { name: 'speed effects', when: notDone, run: drawSpeedFx },
  { name: 'hit flash', when: ({ race }) => race.botsFlits > 0, run: tekenBotsflits },
  {
    name: 'speed lines',
    when: (b) => notDone(b) && b.race.camMode !== 'cockpit',
    run: tekenSnelheidslijnen,
  },
  { name: 'position', when: (b) => !b.intro, run: tekenPositie },
  { name: 'coins', when: racing, run: tekenMunten },
  { name: 'message', run: tekenMelding },
  { name: 'drift and slipstream', when: racing, run: tekenLabel },
  { name: 'start card', when: (b) => b.intro, run: tekenIntro },
  { name: 'start lights', when: (b) => racing(b) && b.race.countdown > 0, run: drawStartLights },
  { name: 'speed', when: (b) => !b.intro, run: drawSpeedMini },
  { name: 'boost meter', when: (b) => !b.touch && !b.intro, run: drawBoostDesktop },
  { name: 'map', when: racing, run: drawMinikaart },
  // Each of layers/buttons.ts; the pause button's ring reaches over the map.
  { name: 'buttons', run: drawButtons },
  { name: 'touch captions', when: (b) => b.touch && b.intro, run: tekenTouchUitleg },
  {
    name: 'key hint',
    when: (b) => !b.touch && racing(b) && b.race.raceTime < HINT_DUUR,
    run: tekenToetsHint,
  },
  {
    name: 'steering hint',
    when: (b) => b.makkelijk && racing(b) && b.race.raceTime < STUURHINT_DUUR,
    run: tekenStuurHint,
  },
  {
    name: 'turn your phone',
    when: ({ touch, w, h }) => touch && h > 1.05 * w,
    run: drawDraaiTelefoon,
  },
  { name: 'pause hint', when: (b) => racing(b) && !b.race.pauze, run: tekenPauzeHint },
];

export const setUpDisplay = (): void => DISPLAY.set(DISPLAY_PARTS);
