/** Who answers which moment of the game, in order. */
import type { Part } from '../core/parts';
import { SETTING_CHANGED } from '../core/settings';
import { RACE_ON } from '../race/boot';
import { PAUSE } from '../race/controls/pause';
import { TOO_HEAVY } from '../race/loop';
import { SIGNALS } from '../race/model/signals';
import { COINS } from '../race/rules/coins';
import { geluid, pauzeerGeluid } from '../sound/sound';
import { bouwPreview, wakker } from '../ui/carpreview';
import { volschermBij, volschermBijRace } from '../ui/fullscreen';
import { gkZwaarMelding } from '../ui/heavy';
import { OP_MENU_WISSEL, redrawPanel } from '../ui/menu';
import { drawPauseSettings, toonPauze } from '../ui/pause';
import { tekenCarriereKaart } from '../ui/reward';
import { SCHERM_WISSEL, type SchermId, schermZichtbaar } from '../ui/screens';

/** Another screen shows, or the race in place of all. */
const SCREEN_CHANGES: readonly Part<SchermId | null>[] = [
  {
    name: 'car preview',
    when: (to) => to === 'scr-start',
    run: () => {
      bouwPreview();
      wakker();
    },
  },
  { name: 'full screen', run: volschermBij },
  { name: 'career card', when: (to) => to === 'scr-start', run: tekenCarriereKaart },
];

/** Another panel of the menu opens. */
const PANEL_CHANGES: readonly Part<string, string>[] = [
  { name: 'career card', when: (to) => to === 'hoofd', run: tekenCarriereKaart },
];

/** A setting was changed and saved. */
const SETTING_CHANGES: readonly Part<void>[] = [
  { name: 'volumes', run: geluid.zetVolumes },
  { name: 'car preview', when: () => schermZichtbaar('scr-start'), run: bouwPreview },
  { name: 'menu panel', when: () => schermZichtbaar('scr-start'), run: redrawPanel },
  { name: 'pause', when: () => schermZichtbaar('scr-pauze'), run: drawPauseSettings },
];

export function setUpHearers(): void {
  window.addEventListener('gt-taal', tekenCarriereKaart);
  SETTING_CHANGED.set(SETTING_CHANGES);
  SCHERM_WISSEL.set(SCREEN_CHANGES);
  OP_MENU_WISSEL.set(PANEL_CHANGES);
  RACE_ON.set([
    { name: 'full screen', run: volschermBijRace },
    { name: 'engines', run: ({ cars, theme }) => geluid.startRace(cars[0].type, theme.naam) },
  ]);
  PAUSE.set([
    { name: 'pause screen', run: toonPauze },
    { name: 'quiet', run: (_, open) => pauzeerGeluid(open) },
  ]);
  SIGNALS.set([{ name: 'jingle', run: (sein) => geluid.ui(sein) }]);
  COINS.set([
    { name: 'jingling', run: (n) => geluid.ui('munten', Math.min(8, 1 + Math.round(n / 3))) },
  ]);
  TOO_HEAVY.set([{ name: 'notice', run: gkZwaarMelding }]);
}
