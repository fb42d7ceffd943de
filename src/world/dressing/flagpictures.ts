/** Flags, painted by code: one picture for each code, for the whole visit. */
import type * as THREE from 'three';
import { canvasTex, type Painter } from '../../core/shapes/canvas';
import { fitText } from '../../core/shapes/lettering';

type Ctx = CanvasRenderingContext2D;

/**
 * The painters mix these with plain pixel numbers, such as the diamond's corners and the 32-pixel
 * chequers, so another size means going through those as well.
 */
const W = 256;
const H = 160;

const bar = (c: Ctx, colour: string, x: number, y: number, w: number, h: number): void => {
  c.fillStyle = colour;
  c.fillRect(x, y, w, h);
};

function disc(c: Ctx, colour: string, x: number, y: number, r: number): void {
  c.fillStyle = colour;
  c.beginPath();
  c.arc(x, y, r, 0, 2 * Math.PI);
  c.fill();
}

/** Equal bands from the top down; each a pixel wider, so that no seam shows. */
const bands =
  (...colours: string[]): Painter =>
  (c) =>
    colours.forEach((colour, k) => {
      // The next band paints over the extra pixel, and the last one's falls off the canvas: three
      // colours start at 0, 53.3 and 106.7.
      bar(c, colour, 0, (k * H) / colours.length, W, H / colours.length + 1);
    });

/** The same from the left. */
const columns =
  (...colours: string[]): Painter =>
  (c) =>
    colours.forEach((colour, k) => {
      bar(c, colour, (k * W) / colours.length, 0, W / colours.length + 1, H);
    });

/**
 * `half` is half an arm's width and `x` the middle of the upright, by default left of the centre;
 * the level arm stays at mid-height.
 */
const cross = (c: Ctx, colour: string, half: number, x = 86): void => {
  bar(c, colour, x - half, 0, 2 * half, H);
  bar(c, colour, 0, H / 2 - half, W, 2 * half);
};

function write(c: Ctx, text: string, colour: string, size: number, y: number, style = ''): void {
  fitText(c, text, size, 0.92 * W, style);
  c.fillStyle = colour;
  c.fillText(text, W / 2, y);
}

function chequer(c: Ctx): void {
  // Eight by five squares of 32 pixels fill 256 by 160 exactly.
  for (let a = 0; a < 8; a++)
    for (let b = 0; b < 5; b++) bar(c, (a + b) % 2 ? '#111111' : '#f4f4f4', 32 * a, 32 * b, 32, 32);
}

/**
 * A painter whose lettering must read right from behind also needs its code in `LETTERED` in
 * flags.ts; otherwise the far side shows it mirrored.
 */
const FLAGS: Readonly<Record<string, Painter>> = {
  br(c) {
    bar(c, '#009c3b', 0, 0, W, H);
    c.fillStyle = '#ffdf00';
    c.beginPath();
    for (const [x, y] of [
      [128, 14],
      [238, 80],
      [128, 146],
      [18, 80],
    ])
      c.lineTo(x, y);
    c.fill();
    disc(c, '#002776', 128, 80, 40);
    // The clip keeps the white arc inside the disc; without the restore it would also cut whatever
    // is painted later.
    c.save();
    c.beginPath();
    c.arc(128, 80, 40, 0, 2 * Math.PI);
    c.clip();
    c.strokeStyle = '#ffffff';
    c.lineWidth = 7;
    c.beginPath();
    c.arc(138, 150, 92, 1.22 * Math.PI, 1.72 * Math.PI);
    c.stroke();
    c.restore();
    // Scattered without chance, so the picture is the same every time: the radius steps through 8
    // to 33 and the height is squeezed to 0.6, which keeps the dots within the disc.
    for (let k = 0; k < 18; k++) {
      const r = 8 + ((7 * k) % 26);
      const a = 2.4 * k;
      bar(c, '#ffffff', 127 + r * Math.cos(a), 91 + 0.6 * r * Math.sin(a), 3, 3);
    }
  },
  us(c, w, h) {
    bands(...Array.from({ length: 13 }, (_, k) => (k % 2 ? '#ffffff' : '#b22234')))(c, w, h);
    // Seven of the thirteen stripes end at 86.2, so the blue field stops where the seventh does.
    bar(c, '#3c3b6e', 0, 0, 104, 86);
    // Rows of six and five by turns, the short ones 8 pixels further in: 5 × 6 + 4 × 5 = 50 stars.
    for (let row = 0; row < 9; row++)
      for (let k = 0; k < 6 - (row % 2); k++)
        bar(c, '#ffffff', (row % 2 ? 14 : 6) + 17 * k, 5 + 9 * row, 4, 4);
  },
  jp(c) {
    bar(c, '#ffffff', 0, 0, W, H);
    disc(c, '#bc002d', W / 2, H / 2, 46);
  },
  nl: bands('#ae1c28', '#ffffff', '#21468b'),
  oranje(c, w, h) {
    bands('#ff7a00', '#ffffff', '#ff7a00')(c, w, h);
    write(c, 'HUP!', '#ff7a00', 52, 81);
  },
  ae(c, w, h) {
    bands('#00732f', '#ffffff', '#000000')(c, w, h);
    bar(c, '#ff0000', 0, 0, 66, H);
  },
  be: columns('#111111', '#fae042', '#ed2939'),
  de: bands('#111111', '#dd0000', '#ffce00'),
  it: columns('#009246', '#ffffff', '#ce2b37'),
  mc: bands('#ce1126', '#ffffff'),
  is(c) {
    bar(c, '#02529c', 0, 0, W, H);
    cross(c, '#ffffff', 22);
    // Painted over the wider white cross, it leaves 10 pixels of white on either side.
    cross(c, '#dc1e35', 12);
  },
  gb(c) {
    bar(c, '#012169', 0, 0, W, H);
    // Order matters: white diagonals, red ones on top, then the upright cross over both.
    for (const [colour, width] of [
      ['#ffffff', 30],
      ['#c8102e', 10],
    ] as const) {
      c.strokeStyle = colour;
      c.lineWidth = width;
      c.beginPath();
      c.moveTo(0, 0);
      c.lineTo(W, H);
      c.moveTo(W, 0);
      c.lineTo(0, H);
      c.stroke();
    }
    cross(c, '#ffffff', 25, W / 2);
    cross(c, '#c8102e', 15, W / 2);
  },
  fr: columns('#002395', '#ffffff', '#ed2939'),
  mx(c, w, h) {
    columns('#006847', '#ffffff', '#ce1126')(c, w, h);
    disc(c, '#8b5a2b', W / 2, H / 2, 20);
    bar(c, '#3f7d3a', 106, 94, 44, 6);
  },
  finish: chequer,
  grimmox(c) {
    const fire = c.createLinearGradient(0, 0, W, 0);
    fire.addColorStop(0, '#7a0408');
    fire.addColorStop(1, '#ff5a00');
    c.fillStyle = fire;
    c.fillRect(0, 0, W, H);
    write(c, '868', '#ffd27a', 64, 80, 'italic');
  },
};

/** The flag of the races, for every other code. */
const raceFlag: Painter = (c) => {
  chequer(c);
  // Spans 58 to 102, so its middle is that of the flag.
  bar(c, '#d4140c', 0, 58, W, 44);
  write(c, 'GRIMMOX 868', '#ffd27a', 34, 81, 'italic');
};

const pictures = new Map<string, THREE.Texture>();

export function gk217VlagTex(code: string): THREE.Texture {
  let picture = pictures.get(code);
  if (!picture) {
    // `hasOwn` keeps a code like "constructor" from finding something inherited; it gets the race
    // flag.
    picture = canvasTex(W, H, Object.hasOwn(FLAGS, code) ? FLAGS[code] : raceFlag);
    pictures.set(code, picture);
  }
  // Everyone who asks for a code shares this one texture, so changing or disposing of it touches
  // all its users.
  return picture;
}
