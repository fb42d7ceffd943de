import type { RaceState } from '../model/types';
import { toonTouch } from '../setup/settings';
import { tekenMunten } from './coins';
import { drawSpeedFx, tekenBotsflits, tekenSnelheidslijnen } from './effects';
import { HINT_DUUR, tekenToetsHint } from './keyhint';
import { tekenLabel } from './labels';
import { tekenMelding } from './message';
import { drawMinikaart } from './minimap';
import { tekenPauzeHint } from './pausehint';
import { displaySchaal } from './places';
import { tekenPositie } from './position';
import { drawDraaiTelefoon } from './rotate';
import { drawBoostDesktop, drawSpeedMini } from './speed';
import { tekenIntro } from './startcard';
import { drawStartLights } from './startlights';
import { drawCamButton, drawPauzeKnop } from './topbuttons';
import { drawTouchButtons, STUURHINT_DUUR, tekenStuurHint } from './touchbuttons';
import { tekenTouchUitleg } from './touchhelp';
import { type Beeld, kijk } from './view';

/** One layer of the race display. */
export interface DisplayPart {
  naam: string;
  when?: (b: Beeld) => boolean;
  teken: (b: Beeld) => void;
}

const bezig = ({ race }: Beeld): boolean => !race.raceDone;
/** Past the start card and not yet done. */
const rijdt = ({ race, intro }: Beeld): boolean => !intro && !race.raceDone;

/** Everything over the 3D picture, from the back to the front. */
export const DISPLAY_PARTS: DisplayPart[] = [
  { naam: 'speed effects', when: bezig, teken: drawSpeedFx },
  { naam: 'hit flash', when: ({ race }) => race.botsFlits > 0, teken: tekenBotsflits },
  {
    naam: 'speed lines',
    when: (b) => bezig(b) && b.race.camMode !== 'cockpit',
    teken: tekenSnelheidslijnen,
  },
  { naam: 'position', when: (b) => !b.intro, teken: tekenPositie },
  { naam: 'coins', when: rijdt, teken: tekenMunten },
  { naam: 'message', teken: tekenMelding },
  { naam: 'drift and slipstream', when: rijdt, teken: tekenLabel },
  { naam: 'start card', when: (b) => b.intro, teken: tekenIntro },
  {
    naam: 'start lights',
    when: (b) => rijdt(b) && b.race.countdown > 0,
    teken: drawStartLights,
  },
  { naam: 'speed', when: (b) => !b.intro, teken: drawSpeedMini },
  { naam: 'touch controls', when: (b) => b.touch, teken: drawTouchButtons },
  { naam: 'touch captions', when: (b) => b.touch && b.intro, teken: tekenTouchUitleg },
  { naam: 'boost meter', when: (b) => !b.touch && !b.intro, teken: drawBoostDesktop },
  { naam: 'camera button', when: rijdt, teken: drawCamButton },
  { naam: 'map', when: rijdt, teken: drawMinikaart },
  { naam: 'pause button', when: rijdt, teken: drawPauzeKnop },
  {
    naam: 'key hint',
    when: (b) => !b.touch && rijdt(b) && b.race.raceTime < HINT_DUUR,
    teken: tekenToetsHint,
  },
  {
    naam: 'steering hint',
    when: (b) => b.makkelijk && rijdt(b) && b.race.raceTime < STUURHINT_DUUR,
    teken: tekenStuurHint,
  },
  {
    naam: 'turn your phone',
    when: ({ touch, w, h }) => touch && h > 1.05 * w,
    teken: drawDraaiTelefoon,
  },
  {
    naam: 'pause hint',
    when: (b) => rijdt(b) && !b.race.pauze,
    teken: tekenPauzeHint,
  },
];

/** Draws the race display for one frame on a surface of w by h page pixels. */
export function tekenDisplay(
  race: RaceState,
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  _dt: number,
): void {
  const schaal = displaySchaal(w, h, toonTouch());
  ctx.clearRect(0, 0, w, h);
  ctx.save();
  ctx.scale(schaal, schaal);
  try {
    const b = kijk(race, ctx, w / schaal, h / schaal);
    for (const deel of DISPLAY_PARTS) if (!deel.when || deel.when(b)) deel.teken(b);
  } finally {
    ctx.restore();
  }
}
