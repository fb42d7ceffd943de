/** The shops on the ground floor of city houses, and the neon signs above them: painted pictures. */
import type * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import type { CityStyle } from './cities';
import { type FacadeTextures, fill, gradient, paintFront, stad2Rng } from './facades';

/** Drawn at so many times the size in which the measures below are told. */
const FINE = 2;
/**
 * Four shops of 128 by 180 units make a strip of 512 by 180, the same proportion as the 12.8 by
 * 4.5 it is given; change one and the picture stretches.
 */
const SHOP = 128;
const HIGH = 180;

const AWNINGS = ['#7f1d1d', '#14532d', '#1e3a8a', '#78350f', '#3f3f46', '#9a3412'];
const AWNINGS_TOKYO = ['#e11d48', '#0ea5e9', '#f59e0b', '#22c55e', '#a855f7'];

/**
 * Picked by the shop's place in the strip, not by chance, so there must be one for each of the
 * four shops.
 */
const SIGN_LIGHTS = ['#ff6a4d', '#ffd27a', '#7fd0ff', '#ff8ad0'];
const GOODS = ['#b9483a', '#d9a441', '#e8dfcc', '#3f6f8a', '#6a8f4f', '#5b4636'];

/** What the shops of each city sell. */
const SIGNS: Readonly<Record<CityStyle, readonly string[]>> = {
  ny: ['PIZZA', 'DELI', 'DINER', 'BAGELS'],
  la: ['TACOS', 'SURF', 'MOTEL', 'BURGERS'],
  tokio: ['らーめん', 'すし', 'カラオケ', 'ゲーム'],
  ams: ['KAAS', 'FIETSEN', 'CAFÉ', 'BLOEMEN'],
  dubai: ['GOLD', 'SOUK', 'SILK', 'SPICES'],
  rio: ['SUCOS', 'AÇAÍ', 'PRAIA', 'SAMBA'],
  monaco: ['CAFÉ', 'HÔTEL', 'BIJOUX', 'GLACES'],
};

/** A strip of four shop fronts with awnings and signs; they always glow a little. */
export const stad2Winkel = (stijl: CityStyle): FacadeTextures =>
  paintFront(
    `winkel-${stijl}`,
    [4 * SHOP * FINE, HIGH * FINE],
    [12.8, 4.5],
    stijl.length * 131 + 7,
    ({ k, l, rnd }) => {
      // With both contexts scaled, the measures below stay in units of 512 by 180 while the canvas
      // has 1024 by 360 pixels.
      for (const ctx of [k, l]) ctx.scale(FINE, FINE);
      fill(k, stijl === 'ams' ? '#3b2a22' : '#2e2b29', 0, 0, 4 * SHOP, HIGH);
      const awnings = stijl === 'tokio' ? AWNINGS_TOKYO : AWNINGS;
      for (let shop = 0; shop < 4; shop++) {
        const x = SHOP * shop;
        // All draws on both canvases take turns at the same rnd(), so a call added or moved here
        // changes what is painted after it.
        const awning = awnings[Math.floor(rnd() * awnings.length)];
        fill(k, '#1b1f24', x + 8, 52, 112, 118);
        k.fillStyle = gradient(k, [0, 52, 0, 170], '#8fa5b5', '#4a5a66');
        // About three in ten shops get a pane of 40 instead of 104; the rest of the opening stays
        // dark behind the goods.
        k.fillRect(x + 12, 56, rnd() < 0.3 ? 40 : 104, 112);
        // Goods in the window, and the street that it mirrors.
        for (let s = 0; s < 6; s++) {
          const h = 12 + rnd() * 34;
          fill(k, GOODS[Math.floor(rnd() * GOODS.length)], x + 16 + 17 * s, 168 - h, 13, h);
        }
        k.fillStyle = 'rgba(220,235,245,.2)';
        // Without a new path the earlier shops' reflections would be filled again, and grow whiter
        // with each shop.
        k.beginPath();
        k.moveTo(x + 30, 56);
        k.lineTo(x + 70, 56);
        k.lineTo(x + 40, 168);
        k.lineTo(x + 12, 168);
        k.lineTo(x + 12, 120);
        k.fill();
        fill(k, '#888', x + 64, 56, 3, 112);
        // Eight stripes of 15 span 120 units, which leaves 4 free on either side of the shop; the
        // odd ones take the awning's colour.
        for (let s = 0; s < 8; s++) fill(k, s % 2 ? awning : '#f3efe6', x + 4 + 15 * s, 26, 15, 26);
        fill(k, 'rgba(0,0,0,.35)', x + 4, 48, 120, 4);

        l.globalAlpha = 0.6 + rnd() * 0.4;
        l.fillStyle = gradient(l, [0, 56, 0, 168], '#fff1c9', '#ffb45c');
        l.fillRect(x + 12, 56, 104, 112);
        // Back to full strength, or the dark shapes and the bar would fade along with this shop's
        // light.
        l.globalAlpha = 1;
        // What stands in the window, dark against the light.
        for (let s = 0; s < 6; s++) {
          const h = 14 + rnd() * 34;
          fill(l, 'rgba(40,18,4,.62)', x + 16 + 17 * s, 168 - h, 5 + rnd() * 9, h);
        }
        fill(l, '#1b1f24', x + 62, 56, 4, 112);
        l.globalAlpha = 0.35;
        // Just the odd stripes, at the places where k has the coloured ones.
        for (let s = 1; s < 8; s += 2) fill(l, awning, x + 4 + 15 * s, 26, 15, 26);
        l.globalAlpha = 1;

        fill(k, '#d6d0c4', x + 8, 3, 112, 21);
        fill(l, '#20140a', x + 8, 3, 112, 21);
        for (const [ctx, colour] of [
          [k, awning],
          [l, SIGN_LIGHTS[shop]],
        ] as const) {
          ctx.fillStyle = colour;
          ctx.font = "900 19px 'Plus Jakarta Sans', Arial, sans-serif";
          ctx.textAlign = 'center';
          ctx.textBaseline = 'middle';
          // The last argument squeezes a longer word into 104 units, so it keeps within the board
          // of 112.
          ctx.fillText(SIGNS[stijl][shop], x + 64, 14.5, 104);
        }
      }
    },
  );

/** The frames of the eight neon signs. */
export const NEON = [
  '#ff2d95',
  '#22d3ee',
  '#facc15',
  '#a3e635',
  '#fb7185',
  '#c084fc',
  '#38bdf8',
  '#f97316',
];

/**
 * Painted at the first call and then shared by all callers, so a change to it shows wherever it is
 * used.
 */
let neon: THREE.Texture | undefined;

/** Eight upright neon signs side by side. */
export function stad2Neon(): THREE.Texture {
  neon ??= canvasTex(512, 512, (ctx) => {
    const rnd = stad2Rng(4242);
    fill(ctx, '#000', 0, 0, 512, 512);
    NEON.forEach((colour, i) => {
      const x = 64 * i;
      fill(ctx, '#0b0b10', x + 4, 4, 56, 504);
      ctx.shadowBlur = 12;
      ctx.shadowColor = ctx.strokeStyle = colour;
      ctx.lineWidth = 4;
      ctx.strokeRect(x + 8, 8, 48, 496);
      for (let t = 0; t < 7; t++) {
        const y = 24 + 68 * t;
        // Seven rows take seven different colours of the eight: the first sign starts at index 3
        // and comes to its own colour, index 0, in row 5.
        ctx.fillStyle = ctx.shadowColor = NEON[(i + t + 3) % NEON.length];
        for (let s = 0; s < 5; s++) {
          const [gx, gy] = [x + 16 + rnd() * 24, y + rnd() * 44];
          if (rnd() < 0.5) ctx.fillRect(gx, gy, 6 + rnd() * 18, 5);
          else ctx.fillRect(gx, gy, 5, 8 + rnd() * 22);
        }
      }
      // Otherwise the next sign's dark panel would be drawn with the glow of this one's last row.
      ctx.shadowBlur = 0;
    });
  });
  return neon;
}
