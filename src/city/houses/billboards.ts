/** The billboards of New York, one picture for all of them. */
import type * as THREE from 'three';
import { canvasTex } from '../../core/shapes/canvas';
import { fill, gradient } from '../base/painting';

interface Board {
  /**
   * The two colours go to `gradient` together, for a ground that runs over the full 512 px height
   * of the board.
   */
  ground: readonly [string, string];
  /** its lines from top to bottom, the first the largest */
  lines: readonly string[];
  colour: string;
  /**
   * Draws in the board's own 256 by 512 px space with the origin at its top left. It comes after
   * the ground and before the text, so lines and frame cover whatever it paints beneath them.
   */
  picture: (ctx: CanvasRenderingContext2D) => void;
}

const disc = (ctx: CanvasRenderingContext2D, x: number, y: number, r: number, colour: string) => {
  ctx.fillStyle = colour;
  ctx.beginPath();
  // An end angle of 7 is more than a full turn (about 6.28), so the circle closes.
  ctx.arc(x, y, r, 0, 7);
  ctx.fill();
};

/** Rays of a spotlight from below. */
function rays(ctx: CanvasRenderingContext2D, colour: string): void {
  ctx.fillStyle = colour;
  // The rays fan out from a point 8 px under the board. The middle one spans x 106 to 150 at the
  // top; the outermost end beyond the sides, where the clip cuts them off.
  for (let k = -3; k <= 3; k++) {
    ctx.beginPath();
    ctx.moveTo(128, 520);
    ctx.lineTo(128 + 95 * k - 22, 0);
    ctx.lineTo(128 + 95 * k + 22, 0);
    ctx.fill();
  }
}

function skyscrapers(ctx: CanvasRenderingContext2D, colour: string): void {
  // Each tower stands on the lower edge, 30 px wide in a 32 px step. One of 70 px starts at y 442
  // and gets window rows at 452, 468 and 484.
  [70, 130, 95, 210, 150, 240, 120, 175].forEach((h, k) => {
    fill(ctx, colour, 32 * k, 512 - h, 30, h);
    for (let y = 512 - h + 10; y < 500; y += 16)
      for (const x of [6, 18]) fill(ctx, '#ffd66b', 32 * k + x, y, 5, 8);
  });
}

const BOARDS: readonly Board[] = [
  {
    ground: ['#7a0a2a', '#e0213f'],
    lines: ['BIG', 'CITY', 'MUSICAL'],
    colour: '#fff4c2',
    picture: (ctx) => rays(ctx, 'rgba(255,220,120,.28)'),
  },
  {
    ground: ['#ffcc1a', '#ff9d0a'],
    lines: ['TAXI', '24 HOURS'],
    colour: '#1a1206',
    picture: (ctx) => {
      for (let k = 0; k < 16; k++)
        for (const row of [0, 1])
          if ((k + row) % 2) fill(ctx, '#1a1206', 16 * k, 300 + 16 * row, 16, 16);
      fill(ctx, '#1a1206', 40, 400, 176, 46);
      fill(ctx, '#1a1206', 78, 366, 96, 40);
      fill(ctx, '#fff2c0', 88, 374, 34, 26);
      fill(ctx, '#fff2c0', 130, 374, 34, 26);
      for (const x of [78, 178]) disc(ctx, x, 446, 20, '#3a3a3a');
    },
  },
  {
    ground: ['#0b1d4a', '#2a5bd0'],
    lines: ['NIGHT', 'RADIO', '101.8 FM'],
    colour: '#ffffff',
    picture: (ctx) => skyscrapers(ctx, '#071230'),
  },
  {
    ground: ['#f6efe0', '#f1c9a0'],
    lines: ['HOT', 'DOGS'],
    colour: '#c3201c',
    picture: (ctx) => {
      disc(ctx, 128, 390, 92, '#c3201c');
      // Both bars have their middle at y 390, and discs of half their height round off the ends.
      // The smaller one must come second to lie on top.
      for (const [y, h, colour] of [
        [352, 76, '#e0a050'],
        [372, 36, '#8f2c16'],
      ] as const) {
        fill(ctx, colour, 52, y, 152, h);
        for (const x of [52, 204]) disc(ctx, x, y + h / 2, h / 2, colour);
      }
      for (let k = 0; k < 8; k++) disc(ctx, 60 + 19 * k, 390 + (k % 2 ? 8 : -8), 7, '#ffd21f');
    },
  },
  {
    ground: ['#10061f', '#4b158a'],
    lines: ['JAZZ', 'TONIGHT'],
    colour: '#ffd66b',
    picture: (ctx) => {
      ctx.strokeStyle = '#ffd66b';
      ctx.lineWidth = 22;
      ctx.lineCap = 'round';
      ctx.beginPath();
      ctx.moveTo(90, 270);
      ctx.lineTo(112, 380);
      ctx.quadraticCurveTo(128, 460, 180, 420);
      ctx.lineTo(196, 360);
      ctx.stroke();
      disc(ctx, 198, 350, 34, '#ffd66b');
      // These dots have the lower colour of the ground, so they look like holes.
      for (let k = 0; k < 4; k++) disc(ctx, 108 + 6 * k, 296 + 28 * k, 9, '#4b158a');
    },
  },
  {
    ground: ['#04342c', '#0f9d76'],
    lines: ['POP', 'CORN', 'CINEMA'],
    colour: '#ffffff',
    picture: (ctx) => {
      // The sine scatters the discs the same way each time, with middles between y 350 and 386.
      for (let k = 0; k < 14; k++)
        disc(ctx, 62 + 10 * k, 368 - 18 * Math.sin(1.9 * k), 20, k % 2 ? '#fff6d8' : '#ffe38a');
      // Painted after the discs, so the stripes hide whatever hangs below y 380.
      for (let k = 0; k < 6; k++)
        fill(ctx, k % 2 ? '#ffffff' : '#e0213f', 62 + 22 * k, 380, 22, 132);
    },
  },
  {
    ground: ['#ff5fa2', '#ff9a3d'],
    lines: ['ICE', 'CREAM'],
    colour: '#ffffff',
    picture: (ctx) => {
      ctx.fillStyle = '#c98442';
      ctx.beginPath();
      ctx.moveTo(70, 370);
      ctx.lineTo(186, 370);
      ctx.lineTo(128, 505);
      ctx.fill();
      disc(ctx, 96, 352, 42, '#fff4e0');
      disc(ctx, 160, 352, 42, '#7a3f22');
      disc(ctx, 128, 306, 42, '#ff8fb8');
    },
  },
  {
    ground: ['#0a0a0c', '#2c2f38'],
    lines: ['CITY', 'GRAND PRIX'],
    colour: '#ff7a1a',
    picture: (ctx) => {
      for (let k = 0; k < 8; k++)
        for (let row = 0; row < 6; row++)
          if ((k + row) % 2 === 0) fill(ctx, '#ffffff', 32 * k, 320 + 32 * row, 32, 32);
    },
  },
];

/**
 * Shared by all callers: a change to this texture shows wherever it is used.
 */
let boards: THREE.Texture | undefined;

/** Eight billboards: four in a row, two rows. */
export function newYorkBoards(): THREE.Texture {
  boards ??= canvasTex(1024, 1024, (ctx) => {
    BOARDS.forEach(({ ground, lines, colour, picture }, i) => {
      ctx.save();
      // Board 5, for example, starts at x 256, y 512. A ninth would fall below the canvas.
      ctx.translate(256 * (i % 4), 512 * Math.floor(i / 4));
      ctx.beginPath();
      ctx.rect(0, 0, 256, 512);
      ctx.clip();
      ctx.fillStyle = gradient(ctx, [0, 0, 0, 512], ...ground);
      ctx.fillRect(0, 0, 256, 512);
      picture(ctx);
      ctx.fillStyle = colour;
      ctx.textAlign = 'center';
      ctx.textBaseline = 'middle';
      lines.forEach((text, k) => {
        // Three lines get 92, 92 and 44 px; two get 92 and 58.
        const size = lines.length > 2 && k === 2 ? 44 : k === 0 || lines.length > 2 ? 92 : 58;
        ctx.font = `900 ${size}px 'Plus Jakarta Sans', Arial, sans-serif`;
        ctx.fillText(text, 128, 74 + 84 * k, 216);
      });
      // Bulbs around the edge.
      ctx.lineWidth = 12;
      ctx.strokeStyle = '#15110d';
      // Half of the 12 px stroke falls on each side of this line, so the frame exactly reaches the
      // board's edge.
      ctx.strokeRect(6, 6, 244, 500);
      for (let k = 0; k < 16; k++)
        for (const x of [7, 249]) disc(ctx, x, 16 + 32 * k, 4, '#ffe9b0');
      for (let k = 1; k < 8; k++) for (const y of [7, 505]) disc(ctx, 32 * k, y, 4, '#ffe9b0');
      // Drops the shift and the clip; otherwise they would add up and the next board would be cut
      // away.
      ctx.restore();
    });
  });
  return boards;
}
