/**
 * How smoothly the game runs: a small counter in a corner, a line in the pause screen, and how late
 * the page's timers fire.
 */

import { kwaliteit, type QualityLevel, renderScale } from '../../core/base/quality';
import { gkT } from '../../core/base/text';
import { engine } from '../../core/picture/engine';
import { inRace } from '../../race/model/phase';
import { state } from '../../race/model/state';
import type { RaceState } from '../../race/model/types';
import { el, make, mustFind } from '../base/dom';

/** A frame longer than this is a hitch, and one longer than that was no frame at all (ms). */
const HITCH = 50;
const NO_FRAME = 1000;

const mean = (list: readonly number[]): number =>
  list.reduce((sum, ms) => sum + ms, 0) / Math.max(1, list.length);

/** Frames that the counter looks back on, and how often it is written anew. */
const LOOK_BACK = 120;
const WRITE_EVERY = 15;
const HITCHES_SHOWN = 4;

/** What a hitch may come from, as counted at the last frame. */
interface Counts {
  programs: number;
  textures: number;
  scale: number;
}

const countNow = (): Counts => ({
  programs: engine?.renderer.info.programs?.length ?? 0,
  textures: engine?.renderer.info.memory.textures ?? 0,
  scale: renderScale.dynSchaal,
});

function causeOf(before: Counts, now: Counts): string {
  if (now.programs > before.programs) return 'nieuwe shader';
  if (now.textures > before.textures) return 'nieuwe textuur';
  if (now.scale !== before.scale) return 'resolutie wissel';
  return 'onbekend';
}

let meter: HTMLElement | null = null;

/** Shows or removes the counter. */
export function gkFpsMeter(on: boolean): void {
  if (on === (meter !== null)) return;
  if (!on) {
    meter?.remove();
    meter = null;
    return;
  }
  const box = make('pre', { id: 'gk-fpsmeter' });
  meter = box;
  document.body.append(box);
  const times: number[] = [];
  const hitches: string[] = [];
  let hitchCount = 0;
  let frames = 0;
  let last = performance.now();
  let before = countNow();
  const frame = (ts: number): void => {
    if (meter !== box) return;
    requestAnimationFrame(frame);
    const ms = ts - last;
    last = ts;
    times.push(ms);
    if (times.length > LOOK_BACK) times.shift();
    const now = countNow();
    if (ms > HITCH && state) {
      hitchCount++;
      hitches.push(`${Math.round(ms)} ms ${causeOf(before, now)}`);
      if (hitches.length > HITCHES_SHOWN) hitches.shift();
    }
    before = now;
    if (++frames % WRITE_EVERY) return;
    const lines = [
      `${Math.round(1000 / mean(times))} fps · traagst ${Math.round(Math.max(...times))} ms`,
    ];
    if (hitchCount) lines.push(`haperingen: ${hitchCount}`, ...hitches);
    if (state?.cars[0]) lines.push(`${Math.round(state.cars[0].speed * 3.6)} km/u`);
    box.textContent = lines.join('\n');
  };
  requestAnimationFrame(frame);
}

export const toggleFpsMeter = (): void => gkFpsMeter(meter === null);

/** Frame times of running races (ms), the oldest written over first. */
const kept = new Float32Array(3600);
let count = 0;
let previous = 0;

/** Remembers how long a frame of a running race took; a pause is no long frame. */
export function timeFrame(race: RaceState): void {
  if (!inRace(race) || race.pauze) {
    previous = 0;
    return;
  }
  const now = performance.now();
  if (previous && now - previous < NO_FRAME) kept[count++ % kept.length] = now - previous;
  previous = now;
}

export interface FrameRates {
  fps: number;
  /** of the slowest frame in a hundred */
  laag: number;
  haperingen: number;
}

/** The frame rates of some frames (ms each); null for too few. */
export function rates(times: Float32Array): FrameRates | null {
  if (times.length < 30) return null;
  const sorted = times.slice().sort();
  return {
    fps: Math.round(1000 / mean([...sorted])),
    laag: Math.round(1000 / sorted[Math.floor(sorted.length * 0.99)]),
    haperingen: sorted.filter((ms) => ms > HITCH).length,
  };
}

const __gkFps = (): FrameRates | null => rates(kept.subarray(0, Math.min(count, kept.length)));

const levelWord = (level: QualityLevel): string =>
  ({
    laag: gkT('Laag', 'Low', 'Niedrig', 'Baja'),
    middel: gkT('Middel', 'Medium', 'Mittel', 'Media'),
    hoog: gkT('Hoog', 'High', 'Hoch', 'Alta'),
    ultra: 'Ultra',
  })[level];

/** Writes in the pause screen how the race ran. */
export function tellRates(): void {
  let line = el('gk-fps');
  if (!line) {
    line = make('p', { id: 'gk-fps', klasse: 'm-klein' });
    mustFind('pauze-knoppen').after(line);
  }
  const r = __gkFps();
  const lowest = gkT('laagste', 'lowest', 'niedrigste', 'mínimo');
  const hitches = gkT('haperingen', 'stutters', 'Ruckler', 'tirones');
  const graphics = gkT('graphics', 'graphics', 'Grafik', 'gráficos');
  line.textContent = r
    ? `${r.fps} fps · ${lowest} ${r.laag} fps · ${r.haperingen} ${hitches} · ${graphics} ${levelWord(kwaliteit())}`
    : '';
}

declare global {
  interface Window {
    /** for whoever looks at a device from outside: frame rates, and the timers' delay (ms) */
    __gkFps?: () => FrameRates | null;
    __gkLag?: number;
  }
}

const TICK = 50;

/** Lets the page tell how busy it is. */
export function startMeasuring(): void {
  window.__gkFps = __gkFps;
  let last = performance.now();
  let told = last;
  let worst = 0;
  setInterval(() => {
    const now = performance.now();
    worst = Math.max(worst, now - last - TICK);
    last = now;
    if (now - told < 1000) return;
    window.__gkLag = Math.round(worst);
    worst = 0;
    told = now;
  }, TICK);
}
