/** The map of the circuit with the cars on it. */
import { clamp } from '../../core/base/math';
import { sampleAt } from '../../track/model/path';
import type { PathSample } from '../../track/model/types';
import type { CarState } from '../model/types';
import { panel } from './look';
import { MARGIN } from './places';
import { Stamp } from './stamp';
import { type DisplayFrame, once, perRace } from './view';

/** Just under the buttons at the top right. */
const BELOW_BUTTONS = 74;
/** Free room around the track. */
const TRACK_MARGIN = 13;
const SIZE = { small: 64, normal: 104, large: 190 };

/** Where the map lies: a square that ends above the touch buttons. */
const place = once(({ w, h, touch, zones }) => {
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
  const { s, x } = place(b);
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

function dot(
  b: DisplayFrame,
  k: MapDrawing,
  car: CarState,
  r: number,
  colour: string,
  edge: string,
): void {
  const { ctx } = b;
  sampleAt(b.race.path, car.distance, here);
  ctx.beginPath();
  ctx.arc(k.ox + here.x * k.scale, k.oy + here.z * k.scale, r, 0, 2 * Math.PI);
  ctx.fillStyle = colour;
  ctx.fill();
  ctx.strokeStyle = edge;
  ctx.stroke();
}

const thicknessOf = (s: number): number => (s < 130 ? 0.75 : 1);

/** The track from above, without the cars. */
function drawTrack(b: DisplayFrame): void {
  const { ctx } = b;
  const card = trackOutline(b);
  const { s, x } = place(b);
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

/** The whole track with every car. */
export function drawMinikaart(b: DisplayFrame): void {
  const { ctx, race } = b;
  const card = trackOutline(b);
  const { s, x } = place(b);
  track.show(b, { x, y: BELOW_BUTTONS, w: s, h: s }, 0, drawTrack);

  ctx.save();
  const thickness = thicknessOf(s);
  ctx.lineWidth = 1.4;
  for (let i = 1; i < race.cars.length; i++) {
    const car = race.cars[i];
    dot(b, card, car, 4.2 * thickness, car.color || '#b19e9a', 'rgba(0, 0, 0, 0.7)');
  }
  ctx.lineWidth = 2.4 * thickness;
  dot(b, card, race.cars[0], 6 * thickness, '#ff6600', '#fff');
  ctx.restore();
}
