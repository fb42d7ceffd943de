/** The game's title over a row of flames, and the show of a monster truck that jumps. */
import { type Ctx, disc, fade, fillBox, frame, H, W, writeOnBoard } from './brush';

/** How long the truck's jump takes, and then the title (s). */
export const SLOT = 4.5;

/**
 * Flames stand 20 apart and drift right by 40 a second, wrapping after each 20, so the row stays
 * filled. `rgb` is bare "r,g,b" text, because it is pasted into `rgba()`.
 */
function vlammen(c: Ctx, t: number, rgb: string, strength: number): void {
  for (let i = 0; i < 26; i++) {
    const x = 20 * i + ((40 * t) % 20);
    const high = 30 + 26 * Math.abs(Math.sin(5 * t + 1.7 * i));
    c.beginPath();
    c.moveTo(x - 14, H);
    // The curve peaks at half its control point's height: with `high` 56 the tip is 39.2 above the
    // bottom, so the fade is still partly visible there.
    c.quadraticCurveTo(x, H - 1.4 * high, x + 14, H);
    c.fillStyle = fade(c, H, H - high, `rgba(${rgb},${strength})`, `rgba(${rgb},0)`);
    c.fill();
  }
}

/** The truck around its own origin. */
function truck(c: Ctx, t: number): void {
  fillBox(c, '#ff6a00', -55, -42, 110, 28);
  fillBox(c, '#ffd23a', -30, -64, 52, 24);
  fillBox(c, '#7dd3fc', -22, -58, 18, 14);
  fillBox(c, '#7dd3fc', 0, -58, 16, 14);
  fillBox(c, '#111', -50, -16, 100, 8);
  for (const x of [-36, 36]) {
    disc(c, '#0d0d0f', x, 4, 25);
    c.strokeStyle = '#3a3a3f';
    c.lineWidth = 5;
    for (let k = 0; k < 8; k++) {
      // Eight spokes, 45 degrees apart, turn clockwise at 9 rad/s, which suits a truck that moves
      // right.
      const [u, v] = [Math.cos(k * (Math.PI / 4) + 9 * t), Math.sin(k * (Math.PI / 4) + 9 * t)];
      c.beginPath();
      c.moveTo(x + 18 * u, 4 + 18 * v);
      c.lineTo(x + 25 * u, 4 + 25 * v);
      c.stroke();
    }
    disc(c, '#facc15', x, 4, 9);
  }
}

const monsterShow = (c: Ctx, t: number): void => {
  const f = t / SLOT;
  const flash = Math.floor(8 * t) % 2 === 1;
  const sky = c.createLinearGradient(0, 0, W, H);
  sky.addColorStop(0, flash ? '#2a0033' : '#001a33');
  sky.addColorStop(1, flash ? '#330a00' : '#22002a');
  fillBox(c, sky);
  for (let i = 0; i < 9; i++) {
    c.beginPath();
    c.moveTo(256, 296);
    c.lineTo(64 * i - 40, -10);
    c.lineTo(64 * i + 10, -10);
    // Every third beam is brighter, and the bright ones step one place left ten times a second.
    c.fillStyle = `rgba(255,255,255,${(i + Math.floor(10 * t)) % 3 === 0 ? 0.13 : 0.05})`;
    c.fill();
  }
  vlammen(c, t, '255,120,20', 0.95);
  c.save();
  // The top, y 55, comes at f = 0.43 and the landing at 0.87. Without the `min` the sine would
  // turn negative and sink the truck below y 150.
  c.translate(-120 + 752 * f, 150 - 95 * Math.sin(Math.PI * Math.min(1, 1.15 * f)));
  c.rotate(-0.25 + 0.5 * f + 0.12 * Math.sin(6 * f));
  truck(c, t);
  c.restore();
  const title = flash ? '#facc15' : '#ff3b6b';
  writeOnBoard(c, 'MONSTER DIVEZ', 256, 44, {
    fill: title,
    size: 48,
    italic: true,
    edge: ['#000', 8],
  });
  // The white starts at 0.7 and is gone at f = 1; at 0.91 it is 0.35.
  if (f > 0.82) {
    fillBox(c, `rgba(255,255,255,${0.7 * (1 - (f - 0.82) / 0.18)})`);
    writeOnBoard(c, 'BOOM!', 256, 140, { fill: '#ff2a1a', size: 64 });
  }
  frame(c, flash ? '#facc15' : '#ff2a6d');
};

const title = (c: Ctx, t: number): void => {
  fillBox(c, fade(c, 0, H, '#1a0204', '#3a0508'));
  vlammen(c, t, '255,90,16', 0.9);
  frame(c, '#ff2a1a');
  writeOnBoard(c, 'GRIMMOX', 256, 74, { fill: '#fff', size: 80 });
  writeOnBoard(c, 'KORVEL', 256, 150, { fill: fade(c, 110, 200, '#ffd23a', '#ff5a10'), size: 76 });
  c.globalAlpha = 0.6 + 0.4 * Math.sin(6 * t);
  writeOnBoard(c, '8 6 8', 256, 214, { fill: '#ff2020', size: 40 });
  // The context keeps its alpha, so without this later drawing would pulse too.
  c.globalAlpha = 1;
};

/** The still for a moment of both shows together: first the jump, then the title. */
export const gk214SchermTeken = (c: Ctx, t: number): void => {
  (t < SLOT ? monsterShow : title)(c, t);
  // Each slot opens with a white flash of 0.36 s: at t = 4.68, f is 0.04 and the alpha 0.25.
  const f = (t % SLOT) / SLOT;
  if (f < 0.08) fillBox(c, `rgba(255,255,255,${0.5 * (1 - f / 0.08)})`);
};
