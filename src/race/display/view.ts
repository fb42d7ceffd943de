/**
 * What one frame of the race display is drawn from, and texts that are made only when they
 * change.
 */
import { clamp } from '../../core/base/math';
import { currentLanguage } from '../../core/base/text';
import { type Surface, surfaceOf } from '../controls/surface';
import { gkKantelAan } from '../controls/tilt';
import { inRace, onStartCard } from '../model/phase';
import type { RaceState } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';

/** What one frame of the race display is drawn from. */
export interface DisplayFrame extends Surface {
  race: RaceState;
  ctx: CanvasRenderingContext2D;
  /** the whole picture, notch and corners included */
  full: { x: number; y: number; w: number; h: number };
  /** canvas pixels per unit */
  dot: number;
  /** the player's speed as a share of the top speed, 0..1 */
  tempo: number;
  /** seconds, for movements that go on while the race is paused */
  klok: number;
  /** another number whenever size, controls or language changed */
  versie: number;
  /** another number in each race */
  raceNr: number;
}

let frame: DisplayFrame | null = null;
let frameKey = '';

/** The frame to draw now; the same record every time. */
export function displayFrame(
  race: RaceState,
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
): DisplayFrame {
  const touch = toonTouch();
  const easy = isMakkelijk();
  const tilt = gkKantelAan();
  const language = currentLanguage();
  const raceNr = (frame?.raceNr ?? 0) + (frame?.race === race ? 0 : 1);
  if (
    !frame ||
    frame.ctx !== ctx ||
    frame.w !== w ||
    frame.h !== h ||
    frame.touch !== touch ||
    frame.easySteering !== easy ||
    frame.tilt !== tilt ||
    frameKey !== language
  ) {
    frameKey = language;
    frame = {
      ...surfaceOf(race, w, h),
      race,
      ctx,
      full: { x: 0, y: 0, w, h },
      dot: 1,
      tempo: 0,
      klok: 0,
      versie: (frame?.versie ?? 0) + 1,
      raceNr,
    };
  }
  frame.raceNr = raceNr;
  frame.race = race;
  frame.intro = onStartCard(race);
  frame.racing = inRace(race);
  frame.back = race.kind.back !== undefined;
  frame.tempo = clamp(race.cars[0].speed / Math.max(1, race.phys.maxSpeed), 0, 1);
  frame.klok = performance.now() / 1000;
  return frame;
}

/** Something worked out once per size, controls and language: texts, gradients, measured widths. */
export function once<T>(make: (b: DisplayFrame) => T): (b: DisplayFrame) => T {
  let cached: { versie: number; t: T } | undefined;
  return (b) => {
    if (cached?.versie !== b.versie) cached = { versie: b.versie, t: make(b) };
    return cached.t;
  };
}

/** The same for what also belongs to one race. */
export function perRace<T>(make: (b: DisplayFrame) => T): (b: DisplayFrame) => T {
  let cached: { versie: number; race: RaceState; t: T } | undefined;
  return (b) => {
    if (cached?.versie !== b.versie || cached.race !== b.race)
      cached = { versie: b.versie, race: b.race, t: make(b) };
    return cached.t;
  };
}

/** A text that is put together again only when one of its two numbers changes. */
export function countText(
  make: (a: number, b: number) => string,
): (b: DisplayFrame, one: number, two?: number) => string {
  let version = 0;
  let a = 0;
  let c = 0;
  let text = '';
  return (b, one, two = 0) => {
    if (version !== b.versie || a !== one || c !== two) {
      version = b.versie;
      a = one;
      c = two;
      text = make(one, two);
    }
    return text;
  };
}
