/** What shines on a gate: its board of lamps and the chevrons on its posts. */
import * as THREE from 'three';
import { boardSize } from '../../core/base/quality';
import { canvasTex, paintHeadDown } from '../../core/shapes/canvas';
import { fitText } from '../../core/shapes/lettering';

type Ctx = CanvasRenderingContext2D;

/** Lamps of a board stand so far apart (px), and its frame is so wide. */
const LAMPS = 8;
const FRAME = 6;
const GROUND = '#05070c';

type Lines = readonly (readonly [size: number, middle: number])[];
const ONE_LINE: Lines = [[0.78, 0.54]];
const LINES: Lines = [
  [0.46, 0.3],
  [0.4, 0.74],
];
const NEWS: Lines = [
  [0.32, 0.2],
  [0.66, 0.65],
];

export interface GateBoard {
  tex: THREE.CanvasTexture;
  /** shows one or two lines; news comes in a colour of its own, its second line the larger */
  teken: (line1: string, line2?: string, colour2?: string) => void;
}

function write(c: Ctx, text: string, [x, y]: readonly number[], glow: string, blur: number): void {
  c.shadowColor = glow;
  c.shadowBlur = blur;
  c.fillText(text, x, y);
  c.shadowBlur = 0;
}

let lamp: HTMLCanvasElement | undefined;

/** One lamp that is out: a board has thousands. */
function unlitLamp(): HTMLCanvasElement {
  lamp ??= canvasTex(LAMPS, LAMPS, (c) => {
    c.fillStyle = 'rgba(255,255,255,0.05)';
    c.fillRect(LAMPS / 2, LAMPS / 2, 3, 3);
  }).image as HTMLCanvasElement;
  return lamp;
}

/** A board of lamps, so many pixels wide and high, drawn by whoever has something to tell. */
export function gk222Led(w: number, h: number, colour: string, size = boardSize()): GateBoard {
  const draw = (c: Ctx, line1: string, line2 = '', news = ''): void => {
    const first = news || colour;
    const second = news || '#ffffff';
    // Height and middle of each line, as shares of the board.
    const [a, b] = line2 ? (news ? NEWS : LINES) : ONE_LINE;
    c.fillStyle = GROUND;
    c.fillRect(0, 0, w, h);
    c.fillStyle = c.createPattern(unlitLamp(), 'repeat') ?? GROUND;
    c.fillRect(0, 0, w, h);
    c.fillStyle = first;
    fitText(c, line1, a[0] * h, 0.94 * w);
    // A wide glow would blur figures that are read in passing.
    write(c, line1, [w / 2, a[1] * h], first, (news ? 0.04 : 0.12) * h);
    if (line2 && b) {
      c.fillStyle = second;
      fitText(c, line2, b[0] * h, 0.94 * w);
      write(c, line2, [w / 2, b[1] * h], second, (news ? 0.04 : 0.06) * h);
    }
    c.strokeStyle = colour;
    c.lineWidth = FRAME;
    c.strokeRect(FRAME / 2, FRAME / 2, w - FRAME, h - FRAME);
  };
  const tex = canvasTex(Math.round(size * w), Math.round(size * h), () => {});
  const c = (tex.image as HTMLCanvasElement).getContext('2d');
  if (c) paintHeadDown(c, tex, size);
  return {
    tex,
    teken(line1, line2, first) {
      if (c) draw(c, line1, line2, first);
      tex.needsUpdate = true;
    },
  };
}

/** Gates in the same colours share a picture: a stunt track has a dozen of them, one after another. */
function shared<C extends string[]>(
  paint: (...colours: C) => THREE.CanvasTexture,
): (...colours: C) => THREE.CanvasTexture {
  let last: { name: string; tex: THREE.CanvasTexture } | undefined;
  return (...colours) => {
    const name = colours.join();
    if (last?.name !== name) last = { name, tex: paint(...colours) };
    return last.tex;
  };
}

/** Arrows that point up, in a picture that repeats both ways. */
export const gk222Chevron = shared((colour: string) => {
  const tex = canvasTex(64, 256, (c, w, h) => {
    c.fillStyle = '#0b0d12';
    c.fillRect(0, 0, w, h);
    c.fillStyle = colour;
    for (let y = 0; y < h; y += 64) {
      c.beginPath();
      c.moveTo(8, y + 44);
      for (const [x, down] of [
        [32, 16],
        [56, 44],
        [56, 58],
        [32, 30],
        [8, 58],
      ])
        c.lineTo(x, y + down);
      c.fill();
    }
  });
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  return tex;
});

/** The cloth of an inflated arch: a colour with stripes. */
export const archCloth = shared((colour: string, stripes: string) => {
  const tex = canvasTex(256, 32, (c, w, h) => {
    c.fillStyle = colour;
    c.fillRect(0, 0, w, h);
    c.fillStyle = stripes;
    for (const x of [0, 128]) c.fillRect(x, 0, 40, h);
  });
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.repeat.set(6, 1);
  return tex;
});
