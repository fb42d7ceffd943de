import { clamp } from '../../core/math';
import { huidigeTaal } from '../../core/text';
import { type Surface, surfaceOf } from '../controls/surface';
import { inRace, onStartCard } from '../model/phase';
import type { RaceState } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';

/** What one frame of the race display is drawn from. */
export interface Beeld extends Surface {
  race: RaceState;
  ctx: CanvasRenderingContext2D;
  /** the player's speed as a share of the top speed, 0..1 */
  tempo: number;
  /** seconds, for movements that go on while the race is paused */
  klok: number;
  /** another number whenever size, controls or language changed */
  versie: number;
}

let beeld: Beeld | null = null;
let sleutel = '';

/** The frame to draw now; the same record every time. */
export function kijk(race: RaceState, ctx: CanvasRenderingContext2D, w: number, h: number): Beeld {
  const touch = toonTouch();
  const makkelijk = isMakkelijk();
  const taal = huidigeTaal();
  if (
    !beeld ||
    beeld.ctx !== ctx ||
    beeld.w !== w ||
    beeld.h !== h ||
    beeld.touch !== touch ||
    beeld.makkelijk !== makkelijk ||
    sleutel !== taal
  ) {
    sleutel = taal;
    beeld = {
      ...surfaceOf(race, w, h),
      race,
      ctx,
      tempo: 0,
      klok: 0,
      versie: (beeld?.versie ?? 0) + 1,
    };
  }
  beeld.race = race;
  beeld.intro = onStartCard(race);
  beeld.racing = inRace(race);
  beeld.tempo = clamp(race.cars[0].speed / Math.max(1, race.phys.maxSpeed), 0, 1);
  beeld.klok = performance.now() / 1000;
  return beeld;
}

/** Something worked out once per size, controls and language: texts, gradients, measured widths. */
export function eens<T>(maak: (b: Beeld) => T): (b: Beeld) => T {
  let vast: { versie: number; t: T } | undefined;
  return (b) => {
    if (vast?.versie !== b.versie) vast = { versie: b.versie, t: maak(b) };
    return vast.t;
  };
}

/** The same for what also belongs to one race. */
export function perRace<T>(maak: (b: Beeld) => T): (b: Beeld) => T {
  let vast: { versie: number; race: RaceState; t: T } | undefined;
  return (b) => {
    if (vast?.versie !== b.versie || vast.race !== b.race)
      vast = { versie: b.versie, race: b.race, t: maak(b) };
    return vast.t;
  };
}

/** A text that is put together again only when one of its two numbers changes. */
export function telTekst(
  maak: (a: number, b: number) => string,
): (b: Beeld, een: number, twee?: number) => string {
  let versie = 0;
  let a = 0;
  let c = 0;
  let tekst = '';
  return (b, een, twee = 0) => {
    if (versie !== b.versie || a !== een || c !== twee) {
      versie = b.versie;
      a = een;
      c = twee;
      tekst = maak(een, twee);
    }
    return tekst;
  };
}
