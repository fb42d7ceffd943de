/** The speedometer. */
import { clamp } from '../../core/base/math';
import { __t } from '../../core/base/text';
import type { Zone } from '../controls/touchzones';
import { drawBoostKnop } from './boostbutton';
import { Figures } from './figures';
import { bold, COLOUR, italic, leaningSlab, panel, write } from './look';
import { MARGIN } from './places';
import { Stamp } from './stamp';
import { type DisplayFrame, once } from './view';

/** Shown speed per m/s. */
const KMU = 6.1;
const SIZE = { w: 132, h: 52 };
/** The speed bar is made of leaning pieces. */
const BAR_PIECES = 12;

/** So wide is the switch between stick and tilt, which lies at the bottom between the thumbs. */
const SWITCH = 180;

const layout = once(({ w, h, touch, zones }) => {
  // Beside the left thumb where there is room for it, or else it would lie over the car.
  const thumb = zones.stick
    ? zones.stick.bx + zones.stick.R
    : (zones.rechts?.x ?? 0) + (zones.rechts?.w ?? 0);
  const middle = Math.min((w - SIZE.w) / 2, zones.boost.x - 6 - SIZE.w);
  const beside = w > h && thumb + 12 + SIZE.w < w / 2 - 20 ? thumb + 12 : middle;
  const x = touch ? beside : w - MARGIN * w - SIZE.w;
  const y = touch ? h - 66 : 0.76 * h - SIZE.h;
  // Beside the speed, or above it where that would cover the player's car.
  const boost: Zone =
    w < 560
      ? { x: x + SIZE.w - 56, y: y - 84, w: 56, h: 56 }
      : { x: x - 78, y: y - 2, w: 56, h: 56 };
  // The switch lies beside it, or in its place where there is no room for both.
  const from = x + SIZE.w + 6 + SWITCH / 2;
  const to = zones.boost.x - 6 - SWITCH / 2;
  const both = from <= to;
  return {
    place: { x: Math.round(x), y: Math.round(y), ...SIZE },
    both,
    switchAt: both ? clamp(w / 2, from, to) : (thumb + zones.boost.x) / 2,
    boost,
    unit: __t('km/u'),
    boostKey: { x: boost.x - 12, y: boost.y + 60, w: 80, h: 16 },
  };
});

const barColour = (part: number): string =>
  part > 0.85 ? '#ff3d2e' : part > 0.5 ? '#ff6600' : '#ff9a2e';

/** Pieces of the bar that are lit. */
const litPieces = ({ tempo }: DisplayFrame): number => Math.ceil(tempo * BAR_PIECES - 0.5);

/** So many pieces of the bar. */
function drawPieces({ ctx }: DisplayFrame, { x, y, w }: Zone, count: number, lit: boolean): void {
  const step = (w - 28) / BAR_PIECES;
  for (let i = 0; i < count; i++) {
    leaningSlab(ctx, x + 14 + i * step, y + 40, step - 2.2, 5, 1);
    ctx.fillStyle = lit ? barColour((i + 1) / BAR_PIECES) : 'rgba(255, 255, 255, 0.14)';
    ctx.fill();
  }
}

/** The panel with its bar, dark. */
function drawGauge(b: DisplayFrame, z: Zone): void {
  panel(b.ctx, z.x, z.y, z.w, z.h);
  write(b.ctx, layout(b).unit, z.x + 89, z.y + 33, bold(12), COLOUR.as);
  drawPieces(b, z, BAR_PIECES, false);
}

const gauge = new Stamp();

/** The lit part of the bar for each speed: it changes too often to be painted anew. */
const bars = Array.from({ length: BAR_PIECES + 1 }, () => new Stamp());
const bar: Zone = { x: 0, y: 0, w: 0, h: 9 };

function drawBar(b: DisplayFrame, _: Zone, lit: number): void {
  drawPieces(b, layout(b).place, lit, true);
}

const figures = new Figures(29, COLOUR.wit, italic);

/** How fast the player drives, in figures and as a share of the top speed. */
export function drawSpeedMini(b: DisplayFrame): void {
  const { place } = layout(b);
  gauge.show(b, place, 0, drawGauge);
  const lit = Math.min(BAR_PIECES, litPieces(b));
  if (lit > 0) {
    bar.x = place.x + 8;
    bar.y = place.y + 38;
    bar.w = place.w - 16;
    bars[lit].show(b, bar, lit, drawBar);
  }
  const shown = Math.round(b.race.cars[0].speed * KMU);
  figures.number(b, shown, place.x + 83, place.y + 33);
}

/** Where the middle of the switch between stick and tilt lies, and whether the speed shows beside it. */
export const switchPlace = (b: DisplayFrame): { both: boolean; switchAt: number } => layout(b);

export const speedPlace = (b: DisplayFrame): Zone => layout(b).place;

/** Where the boost shows: its meter, or the button under a finger. */
export const boostPlace = (b: DisplayFrame): Zone | null =>
  b.touch ? b.zones.boost : layout(b).boost;

const boostKey = new Stamp();

function drawBoostKey({ ctx }: DisplayFrame, { x, y, w, h }: Zone): void {
  write(ctx, __t('Spatie'), x + w / 2, y + h - 4, bold(12), 'rgba(255, 255, 255, 0.75)', 'center');
}

/** The boost meter beside it, with the key that fires it. */
export function drawBoostDesktop(b: DisplayFrame): void {
  const { boost, boostKey: place } = layout(b);
  drawBoostKnop(b, boost);
  boostKey.show(b, place, 0, drawBoostKey);
}
