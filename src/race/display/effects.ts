/** Speed lines, the dark rim and the flash of a hit. */
import { clamp } from '../../core/math';
import { type DisplayFrame, once } from './view';

const vignet = once(({ ctx, w, h }) => {
  const g = ctx.createRadialGradient(
    w / 2,
    h / 2,
    0.32 * Math.min(w, h),
    w / 2,
    h / 2,
    0.72 * Math.max(w, h),
  );
  g.addColorStop(0, 'rgba(0, 0, 0, 0)');
  g.addColorStop(1, '#000');
  return g;
});

const fraction = (x: number): number => x - Math.floor(x);

/** The edges darken with speed; above half the top speed thin streaks run along the sides. */
export function drawSpeedFx(b: DisplayFrame): void {
  const { ctx, w, h, full, tempo, klok } = b;
  ctx.save();
  ctx.globalAlpha = 0.22 + 0.22 * tempo;
  ctx.fillStyle = vignet(b);
  ctx.fillRect(full.x, full.y, full.w, full.h);
  const a = (tempo - 0.5) * 2;
  if (a > 0) {
    const M = Math.max(w, h);
    ctx.beginPath();
    for (let i = 0; i < 10; i++) {
      const angle = (2 * Math.PI * i) / 10 + 0.3;
      const r0 = M * (0.5 + 0.5 * fraction(1.4 * klok + 0.37 * i));
      const r1 = r0 + M * (0.1 + 0.09 * a);
      const dx = 0.55 * Math.cos(angle);
      const dy = 0.3 * Math.sin(angle);
      ctx.moveTo(w / 2 + dx * r0, 0.46 * h + dy * r0);
      ctx.lineTo(w / 2 + dx * r1, 0.46 * h + dy * r1);
    }
    ctx.globalAlpha = 0.22 * a;
    ctx.strokeStyle = '#fff';
    ctx.lineWidth = Math.max(1, 0.0014 * w);
    ctx.stroke();
  }
  ctx.restore();
}

/** A hard hit lights up the whole display. */
export function drawHitFlash({ ctx, full, race }: DisplayFrame): void {
  ctx.save();
  ctx.globalAlpha = clamp(race.botsFlits * 0.6, 0, 1);
  ctx.fillStyle = 'rgb(255, 90, 40)';
  ctx.fillRect(full.x, full.y, full.w, full.h);
  ctx.restore();
}

/** Lines that fly outwards near the top speed and during a boost. */
export function drawSpeedLines({ ctx, w, h, race, tempo, klok }: DisplayFrame): void {
  const boost = race.boost.actief > 0;
  const s = clamp((tempo - 0.62) / 0.38, 0, 1) * 0.5 + (boost ? 0.45 : 0);
  if (s <= 0.02) return;
  const M = Math.max(w, h);
  ctx.save();
  ctx.beginPath();
  for (let i = 0; i < 26; i++) {
    const angle = i * 2.399 + Math.floor(9 * klok + 0.37 * i) * 1.7;
    const r0 = M * (0.62 + fraction(2.2 * klok + 0.137 * i) * 0.5) * 0.55;
    const r1 = r0 + M * (0.06 + 0.1 * s);
    const dx = Math.cos(angle);
    const dy = 0.62 * Math.sin(angle);
    // The road stays free.
    if (Math.abs(dy) * r0 < 0.18 * h && Math.abs(dx) * r0 < 0.3 * w) continue;
    ctx.moveTo(w / 2 + dx * r0, 0.48 * h + dy * r0);
    ctx.lineTo(w / 2 + dx * r1, 0.48 * h + dy * r1);
  }
  ctx.globalAlpha = (boost ? 0.32 : 0.22) * s;
  ctx.strokeStyle = boost ? 'rgb(125, 211, 252)' : '#fff';
  ctx.lineWidth = 1.5 + 2 * s;
  ctx.lineCap = 'round';
  ctx.stroke();
  ctx.restore();
}
