/** The map of the circuit with the cars on it. */
import { clamp } from '../../core/base/math';
import { sampleAt } from '../../track/model/path';
import type { PathSample } from '../../track/model/types';
import type { CarState } from '../model/types';
import { panel } from './look';
import { MARGIN } from './places';
import { type Cell, holds, paintCell, sheetPicture } from './sheet';
import { Stamp } from './stamp';
import { type DisplayFrame, once, perRace } from './view';

/** Just under the buttons at the top right. */
export const BELOW_BUTTONS = 74;
/** Free room around the track. */
const TRACK_MARGIN = 13;
const SIZE = { small: 64, normal: 104, large: 190 };

/** Where the map lies: a square of so much at each side, that ends above the touch buttons. */
export const mapPlace = once(({ w, h, touch, zones }) => {
  let s = clamp(0.26 * Math.min(w, h), SIZE.normal, SIZE.large);
  if (touch) {
    const below = Math.min(zones.rem.y, zones.boost.y, zones.gas?.y ?? h);
    s = clamp(Math.min(s, below - BELOW_BUTTONS - 12), SIZE.small, SIZE.large);
  }
  s = Math.round(s);
  return { s, x: Math.round(w - s - MARGIN * w) };
});

/** The race's track, ready to stroke. */
interface MapDrawing {
  track: Path2D;
  start: Path2D;
  /** the end of a road that doesn't lead back to its start */
  finish: Path2D | null;
  scale: number;
  /** place on the display of the world's point (0, 0) */
  ox: number;
  oy: number;
}

const trackOutline = perRace((b): MapDrawing => {
  const { samples } = b.race.path;
  const { s, x } = mapPlace(b);
  let minX = Number.POSITIVE_INFINITY;
  let minZ = minX;
  let maxX = -minX;
  let maxZ = -minX;
  for (const p of samples) {
    minX = Math.min(minX, p.x);
    maxX = Math.max(maxX, p.x);
    minZ = Math.min(minZ, p.z);
    maxZ = Math.max(maxZ, p.z);
  }
  const scale = (s - 2 * TRACK_MARGIN) / Math.max(1, maxX - minX, maxZ - minZ);
  const ox = x + s / 2 - ((minX + maxX) / 2) * scale;
  const oy = BELOW_BUTTONS + s / 2 - ((minZ + maxZ) / 2) * scale;

  const track = new Path2D();
  for (let i = 0; i < samples.length; i += 2)
    track.lineTo(ox + samples[i].x * scale, oy + samples[i].z * scale);
  if (!b.race.path.open) track.closePath();

  const across = ({ x, z, right }: PathSample): Path2D => {
    const line = new Path2D();
    const px = ox + x * scale;
    const py = oy + z * scale;
    line.moveTo(px - 7 * right[0], py - 7 * right[2]);
    line.lineTo(px + 7 * right[0], py + 7 * right[2]);
    return line;
  };
  const start = across(samples[0]);
  const finish = b.race.path.open ? across(samples[samples.length - 1]) : null;
  return { track, start, finish, scale, ox, oy };
});

const here: PathSample = { x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, -1] };

const thicknessOf = (s: number): number => (s < 130 ? 0.75 : 1);

/** The track from above, without the cars. */
function drawTrack(b: DisplayFrame): void {
  const { ctx } = b;
  const card = trackOutline(b);
  const { s, x } = mapPlace(b);
  panel(ctx, x, BELOW_BUTTONS, s, s, 'rgba(22, 8, 9, 0.62)');

  ctx.save();
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  const thickness = thicknessOf(s);
  ctx.lineWidth = 8 * thickness;
  ctx.strokeStyle = 'rgba(0, 0, 0, 0.55)';
  ctx.stroke(card.track);
  ctx.lineWidth = 3.6 * thickness;
  ctx.strokeStyle = '#f3e4dc';
  ctx.stroke(card.track);
  ctx.lineCap = 'butt';
  ctx.lineWidth = 2.4;
  ctx.strokeStyle = '#fff';
  ctx.stroke(card.start);
  if (card.finish) {
    ctx.lineWidth = 3.6;
    ctx.strokeStyle = '#ef4444';
    ctx.stroke(card.finish);
  }
  ctx.restore();
}

const track = new Stamp();

/** Room for the player's dot with its edge. */
const DOT = 16;

function paintDot(ctx: CanvasRenderingContext2D, x: number, y: number, car: CarState, s: number) {
  const thickness = thicknessOf(s);
  ctx.beginPath();
  ctx.arc(x, y, (car.isPlayer ? 6 : 4.2) * thickness, 0, 2 * Math.PI);
  ctx.fillStyle = car.isPlayer ? '#ff6600' : car.color || '#b19e9a';
  ctx.fill();
  ctx.lineWidth = car.isPlayer ? 2.4 * thickness : 1.4;
  ctx.strokeStyle = car.isPlayer ? '#fff' : 'rgba(0, 0, 0, 0.7)';
  ctx.stroke();
}

/** The dots of all cars side by side, and what they were painted for. */
const dots = { cell: null as Cell | null, raceNr: 0, versie: 0, dot: 0 };

function dotsOf(b: DisplayFrame): Cell | null {
  const { raceNr, versie, dot, full, race } = b;
  const same = dots.raceNr === raceNr && dots.versie === versie && dots.dot === dot;
  if (same && holds(dots.cell)) return dots.cell;
  const size = Math.ceil(DOT * dot);
  const cell = paintCell(b, dots.cell, 0, 0, race.cars.length * size, size, () => {
    race.cars.forEach((car, nr) => {
      const x = full.x + ((nr + 0.5) * size) / dot;
      paintDot(b.ctx, x, full.y + size / 2 / dot, car, mapPlace(b).s);
    });
  });
  Object.assign(dots, { cell, raceNr, versie, dot });
  return cell;
}

/** The whole track with every car. */
export function drawMinikaart(b: DisplayFrame): void {
  const { ctx, race, dot } = b;
  const card = trackOutline(b);
  const { s, x } = mapPlace(b);
  track.show(b, { x, y: BELOW_BUTTONS, w: s, h: s }, 0, drawTrack);

  const cell = dotsOf(b);
  const picture = sheetPicture();
  const size = Math.ceil(DOT * dot);
  const wide = size / dot;
  // The player last, above all others.
  for (let k = 1; k <= race.cars.length; k++) {
    const nr = k % race.cars.length;
    const car = race.cars[nr];
    sampleAt(race.path, car.distance, here);
    const cx = card.ox + here.x * card.scale;
    const cy = card.oy + here.z * card.scale;
    if (!cell || !picture) paintDot(ctx, cx, cy, car, s);
    else {
      const from = cell.x + nr * size;
      ctx.drawImage(picture, from, cell.y, size, size, cx - wide / 2, cy - wide / 2, wide, wide);
    }
  }
}
