import { clamp } from '../../core/math';
import { sampleAt } from '../../track/path';
import type { PathSample } from '../../track/types';
import type { CarState } from '../model/types';
import { panel } from './look';
import { MARGE } from './places';
import { type Beeld, eens, perRace } from './view';

/** Just under the buttons at the top right. */
const BOVEN = 74;
/** Free room around the track. */
const RAND = 13;
const MAAT = { klein: 64, normaal: 104, groot: 190 };

/** Where the map lies: a square that ends above the touch buttons. */
const plek = eens(({ w, h, touch, zones }) => {
  let s = clamp(0.26 * Math.min(w, h), MAAT.normaal, MAAT.groot);
  if (touch) {
    const onder = Math.min(zones.rem.y, zones.boost.y, zones.gas?.y ?? h);
    s = clamp(Math.min(s, onder - BOVEN - 12), MAAT.klein, MAAT.groot);
  }
  s = Math.round(s);
  return { s, x: Math.round(w - s - MARGE * w) };
});

/** The race's track, ready to stroke. */
interface Kaart {
  baan: Path2D;
  start: Path2D;
  schaal: number;
  /** place on the display of the world's point (0, 0) */
  ox: number;
  oy: number;
}

const omtrek = perRace((b): Kaart => {
  const { samples } = b.race.path;
  const { s, x } = plek(b);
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
  const schaal = (s - 2 * RAND) / Math.max(1, maxX - minX, maxZ - minZ);
  const ox = x + s / 2 - ((minX + maxX) / 2) * schaal;
  const oy = BOVEN + s / 2 - ((minZ + maxZ) / 2) * schaal;

  const baan = new Path2D();
  for (let i = 0; i < samples.length; i += 2)
    baan.lineTo(ox + samples[i].x * schaal, oy + samples[i].z * schaal);
  baan.closePath();

  const start = new Path2D();
  const [p] = samples;
  const px = ox + p.x * schaal;
  const py = oy + p.z * schaal;
  start.moveTo(px - 7 * p.right[0], py - 7 * p.right[2]);
  start.lineTo(px + 7 * p.right[0], py + 7 * p.right[2]);
  return { baan, start, schaal, ox, oy };
});

const hier: PathSample = { x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, -1] };

function stip(b: Beeld, k: Kaart, car: CarState, r: number, kleur: string, rand: string): void {
  const { ctx } = b;
  sampleAt(b.race.path, car.distance, hier);
  ctx.beginPath();
  ctx.arc(k.ox + hier.x * k.schaal, k.oy + hier.z * k.schaal, r, 0, 2 * Math.PI);
  ctx.fillStyle = kleur;
  ctx.fill();
  ctx.strokeStyle = rand;
  ctx.stroke();
}

/** The whole track from above with every car. */
export function drawMinikaart(b: Beeld): void {
  const { ctx, race } = b;
  const kaart = omtrek(b);
  const { s, x } = plek(b);
  panel(ctx, x, BOVEN, s, s, 'rgba(22, 8, 9, 0.62)');

  ctx.save();
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  const dik = s < 130 ? 0.75 : 1;
  ctx.lineWidth = 8 * dik;
  ctx.strokeStyle = 'rgba(0, 0, 0, 0.55)';
  ctx.stroke(kaart.baan);
  ctx.lineWidth = 3.6 * dik;
  ctx.strokeStyle = '#f3e4dc';
  ctx.stroke(kaart.baan);
  ctx.lineCap = 'butt';
  ctx.lineWidth = 2.4;
  ctx.strokeStyle = '#fff';
  ctx.stroke(kaart.start);

  ctx.lineWidth = 1.4;
  for (let i = 1; i < race.cars.length; i++) {
    const car = race.cars[i];
    stip(b, kaart, car, 4.2 * dik, car.color || '#b19e9a', 'rgba(0, 0, 0, 0.7)');
  }
  ctx.lineWidth = 2.4 * dik;
  stip(b, kaart, race.cars[0], 6 * dik, '#ff6600', '#fff');
  ctx.restore();
}
