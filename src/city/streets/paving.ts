/** Paving for the ground between houses: clinkers, waves of black and white, tiles and slabs. */
import * as THREE from 'three';
import { canvasTex } from '../../core/shapes/canvas';
import { fill } from '../base/painting';

type Ctx = CanvasRenderingContext2D;
type Rgb = readonly [number, number, number];

const SIZE = 256;

/** What one repeat of each paving covers (m). */
export const PAVING_REPEAT: Readonly<Record<string, number>> = { rio: 4, ams: 2, tokio: 2.4 };
/**
 * Also the repeat for styles that have no entry in PAVING_REPEAT.
 */
export const SLABS_REPEAT = 3;

const SLABS: Readonly<Record<string, Rgb>> = { dubai: [196, 182, 156], la: [184, 176, 166] };
const GREY: Rgb = [158, 156, 152];

/**
 * Repeatable random numbers from 0 up to but not including 1. The state stays between 1 and
 * 2147483646, so the product fits exactly in a double; a seed of 0 would stay 0 forever. Seed 7
 * gives state 117649 first, and so about 0.00005.
 */
function parkMiller(seed: number): () => number {
  let s = seed;
  return () => {
    s = (s * 16807) % 2147483647;
    return (s - 1) / 2147483646;
  };
}

const rgb = (c: Rgb, f: number): string => `rgb(${c.map((v) => Math.round(v * f)).join()})`;

function paintClinkers(ctx: Ctx, rnd: () => number): void {
  fill(ctx, '#8a8076', 0, 0, SIZE, SIZE);
  for (let row = 0; row < 20; row++) {
    // Ten bricks of 25.6 and twenty rows of 12.8 fill the 256 pixels exactly, so the bond runs on
    // across repeats. Odd rows shift by half a brick, and column -1 fills the gap this leaves at
    // the left.
    for (let column = -1; column <= 10; column++) {
      const x = (column + (row % 2) / 2) * 25.6 + 1;
      const y = row * 12.8 + 1;
      const f = 0.82 + rnd() * 0.3;
      const g = rnd() < 0.12 ? 0.75 : 1;
      const green = 70 * f * g + rnd() * 8;
      const blue = 54 * f * g + rnd() * 8;
      fill(ctx, rgb([128 * f * g, green, blue], 1), x, y, 23.6, 10.8);
      fill(ctx, 'rgba(255,255,255,0.06)', x, y, 23.6, 2);
      fill(ctx, 'rgba(0,0,0,0.12)', x, y + 7.8, 23.6, 2);
    }
  }
}

/** The waves of a promenade. */
function paintWaves(ctx: Ctx, rnd: () => number): void {
  fill(ctx, '#c9c4ba', 0, 0, SIZE, SIZE);
  ctx.fillStyle = '#26262a';
  // One full period over the width, so that the left and right edges meet.
  const wave = (x: number): number => 18 * Math.sin((2 * Math.PI * x) / SIZE);
  // Bands lie 64 apart, a quarter of the picture. The one at 256 reaches up to 238 and supplies at
  // the bottom what the band at 0 loses above the top edge.
  for (let y = -64; y < 320; y += 64) {
    ctx.beginPath();
    for (let x = 0; x <= SIZE; x += 4) ctx.lineTo(x, y + wave(x));
    for (let x = SIZE; x >= 0; x -= 4) ctx.lineTo(x, y + 26 + wave(x));
    ctx.fill();
  }
  for (let k = 0; k < 2500; k++) {
    ctx.fillStyle = `rgba(0,0,0,${rnd() * 0.12})`;
    ctx.fillRect(rnd() * SIZE, rnd() * SIZE, 2, 2);
  }
}

/** Grey tiles with a ribbed yellow strip that guides the blind. */
function paintGuideTiles(ctx: Ctx, rnd: () => number): void {
  fill(ctx, '#77787c', 0, 0, SIZE, SIZE);
  for (let tx = 0; tx < 4; tx++)
    for (let ty = 0; ty < 4; ty++)
      fill(ctx, rgb([150, 151, 156], 0.9 + rnd() * 0.18), 64 * tx + 2, 64 * ty + 2, 60, 60);
  fill(ctx, '#c9a63a', 112, 0, 32, SIZE);
  // The ribs keep their rhythm across repeats because 8 divides 256.
  for (let y = 0; y < SIZE; y += 8) fill(ctx, 'rgba(0,0,0,0.18)', 112, y, 32, 2);
}

function paintSlabs(ctx: Ctx, rnd: () => number, tone: Rgb): void {
  // This darker ground stays visible as joints, 4 pixels wide between slabs and 2 along each edge,
  // which join up when repeated.
  fill(ctx, rgb(tone, 0.62), 0, 0, SIZE, SIZE);
  for (let px = 0; px < 2; px++)
    for (let py = 0; py < 2; py++)
      fill(ctx, rgb(tone, 0.9 + rnd() * 0.14), 128 * px + 2, 128 * py + 2, 124, 124);
  for (let k = 0; k < 1800; k++) {
    const shade = rnd() < 0.5 ? 0 : 255;
    ctx.fillStyle = `rgba(${shade},${shade},${shade},${rnd() * 0.08})`;
    ctx.fillRect(rnd() * SIZE, rnd() * SIZE, 1 + rnd() * 3, 1 + rnd() * 3);
  }
  ctx.fillStyle = 'rgba(0,0,0,0.07)';
  for (let k = 0; k < 3; k++) {
    ctx.beginPath();
    // An angle of 7 is more than a full turn, so the circle closes.
    ctx.arc(rnd() * SIZE, rnd() * SIZE, 8 + rnd() * 20, 0, 7);
    ctx.fill();
  }
}

/** By the name of their style; every caller has a texture of its own over the same drawing. */
const pictures = new Map<string, THREE.CanvasTexture>();

/**
 * Only the first call for a key paints, so a key must stand for one drawing. Wrapping and repeat
 * are set on the clone, which leaves the stored picture and other callers' textures as they were.
 */
function repeating(key: string, paint: (ctx: Ctx) => void, rx = 1, ry = 1): THREE.Texture {
  let picture = pictures.get(key);
  if (!picture) {
    picture = canvasTex(SIZE, SIZE, paint);
    pictures.set(key, picture);
  }
  const tex = picture.clone();
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.anisotropy = 8;
  tex.repeat.set(rx, ry);
  return tex;
}

/** Brick clinkers, 2 x 2 m. */
export const gkKlinker = (rx: number, ry: number): THREE.Texture =>
  repeating('klinker', (ctx) => paintClinkers(ctx, parkMiller(7)), rx, ry);

/** The pavement of a style: waves, tiles with a guide strip, or slabs of its own tone. */
export function gkPlaveisel(soort: string): THREE.Texture {
  return repeating(soort, (ctx) => {
    const rnd = parkMiller(11);
    if (soort === 'rio') paintWaves(ctx, rnd);
    else if (soort === 'tokio') paintGuideTiles(ctx, rnd);
    else paintSlabs(ctx, rnd, SLABS[soort] ?? GREY);
  });
}
