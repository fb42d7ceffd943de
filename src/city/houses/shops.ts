/** The shops on the ground floor of city houses, and the neon signs above them: painted pictures. */
import type * as THREE from 'three';
import { canvasTex } from '../../core/shapes/canvas';
import { stad2Rng } from '../base/chance';
import type { CityStyle } from '../base/cities';
import { fill, gradient } from '../base/painting';
import { type FacadeTextures, paintFront } from './facades';

/** Drawn at so many times the size in which the measures below are told. */
const FINE = 2;
const SHOP = 128;
const HIGH = 180;

const AWNINGS = ['#7f1d1d', '#14532d', '#1e3a8a', '#78350f', '#3f3f46', '#9a3412'];
const AWNINGS_TOKYO = ['#e11d48', '#0ea5e9', '#f59e0b', '#22c55e', '#a855f7'];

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

/** Light of the four rooms, from the ceiling to the floor. */
const ROOM_LIGHTS = [
  ['#ffe9b8', '#e08a3a'],
  ['#fff6e0', '#b98f5c'],
  ['#ffc9a0', '#a8442c'],
  ['#eef6ff', '#7fa0b8'],
] as const;

type Inside = (l: CanvasRenderingContext2D, x: number, rnd: () => number) => void;

const SHADE = 'rgba(30,14,6,.72)';

/** Somebody who stands or sits there, dark against the light. */
function guest(l: CanvasRenderingContext2D, x: number, y: number): void {
  l.fillStyle = SHADE;
  l.beginPath();
  l.arc(x, y, 5, 0, 7);
  l.fill();
  l.fillRect(x - 7, y + 6, 14, 170 - y);
}

/** What one sees through the windows at night: a counter, shelves, tables and racks of clothes. */
const INSIDE: readonly Inside[] = [
  (l, x, rnd) => {
    for (let k = 0; k < 3; k++) fill(l, '#fff8e0', x + 5 + 20 * k, 78, 16, 12);
    for (let k = 0; k < 2; k++) guest(l, x + 14 + 30 * k + 8 * rnd(), 106);
    fill(l, 'rgba(60,24,8,.85)', x, 132, 64, 36);
    guest(l, x + 90, 100);
  },
  (l, x, rnd) => {
    for (let row = 0; row < 4; row++) {
      for (let k = 0; k < 8; k++) {
        const h = 6 + 9 * rnd();
        fill(l, GOODS[Math.floor(rnd() * GOODS.length)], x + 2 + 7.6 * k, 95 + 22 * row - h, 6, h);
      }
      fill(l, SHADE, x, 95 + 22 * row, 64, 3);
    }
  },
  (l, x) => {
    for (const k of [14, 46, 88]) {
      fill(l, SHADE, x + k, 56, 1.5, 26);
      l.fillStyle = '#fffbe8';
      l.beginPath();
      l.arc(x + k, 86, 6, Math.PI, 0);
      l.fill();
    }
    for (const k of [8, 32, 54]) guest(l, x + k, 118);
    fill(l, 'rgba(70,20,10,.9)', x, 140, 64, 5);
  },
  (l, x, rnd) => {
    fill(l, SHADE, x + 3, 92, 58, 2);
    for (let k = 0; k < 7; k++)
      fill(l, GOODS[Math.floor(rnd() * GOODS.length)], x + 5 + 8 * k, 94, 6.5, 26 + 8 * rnd());
    guest(l, x + 92, 104);
  },
];

/** A strip of four shop fronts with awnings and signs; they always glow a little. */
export const stad2Winkel = (stijl: CityStyle): FacadeTextures =>
  paintFront(
    `winkel-${stijl}`,
    [4 * SHOP * FINE, HIGH * FINE],
    [12.8, 4.5],
    stijl.length * 131 + 7,
    ({ k, l, rnd }) => {
      for (const ctx of [k, l]) ctx.scale(FINE, FINE);
      fill(k, stijl === 'ams' ? '#3b2a22' : '#2e2b29', 0, 0, 4 * SHOP, HIGH);
      const awnings = stijl === 'tokio' ? AWNINGS_TOKYO : AWNINGS;
      for (let shop = 0; shop < 4; shop++) {
        const x = SHOP * shop;
        const awning = awnings[Math.floor(rnd() * awnings.length)];
        fill(k, '#1b1f24', x + 8, 52, 112, 118);
        k.fillStyle = gradient(k, [0, 52, 0, 170], '#8fa5b5', '#4a5a66');
        k.fillRect(x + 12, 56, rnd() < 0.3 ? 40 : 104, 112);
        // Goods in the window, and the street that it mirrors.
        for (let s = 0; s < 6; s++) {
          const h = 12 + rnd() * 34;
          fill(k, GOODS[Math.floor(rnd() * GOODS.length)], x + 16 + 17 * s, 168 - h, 13, h);
        }
        k.fillStyle = 'rgba(220,235,245,.2)';
        k.beginPath();
        k.moveTo(x + 30, 56);
        k.lineTo(x + 70, 56);
        k.lineTo(x + 40, 168);
        k.lineTo(x + 12, 168);
        k.lineTo(x + 12, 120);
        k.fill();
        fill(k, '#888', x + 64, 56, 3, 112);
        for (let s = 0; s < 8; s++) fill(k, s % 2 ? awning : '#f3efe6', x + 4 + 15 * s, 26, 15, 26);
        fill(k, 'rgba(0,0,0,.35)', x + 4, 48, 120, 4);

        l.globalAlpha = 0.7 + rnd() * 0.3;
        l.fillStyle = gradient(l, [0, 56, 0, 168], ...ROOM_LIGHTS[shop]);
        l.fillRect(x + 12, 56, 104, 112);
        l.globalAlpha = 1;
        INSIDE[shop](l, x + 12, rnd);
        // The door and the frames of the window.
        fill(l, '#1b1f24', x + 76, 56, 4, 112);
        fill(l, '#1b1f24', x + 12, 72, 104, 2);
        fill(l, 'rgba(10,8,6,.35)', x + 12, 150, 64, 18);
        l.globalAlpha = 0.35;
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
        ctx.fillStyle = ctx.shadowColor = NEON[(i + t + 3) % NEON.length];
        for (let s = 0; s < 5; s++) {
          const [gx, gy] = [x + 16 + rnd() * 24, y + rnd() * 44];
          if (rnd() < 0.5) ctx.fillRect(gx, gy, 6 + rnd() * 18, 5);
          else ctx.fillRect(gx, gy, 5, 8 + rnd() * 22);
        }
      }
      ctx.shadowBlur = 0;
    });
  });
  return neon;
}
