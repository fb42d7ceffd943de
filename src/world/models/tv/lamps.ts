/** A board of lamps with a line of text or two, as it hangs in gates and under big screens. */
import { fitText } from '../../../core/shapes/lettering';
import type { Ctx } from './brush';

/** Lamps stand so far apart and are so large (px); the frame around them is so wide. */
const APART = 8;
const LAMP = 3;
const FRAME = 6;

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

/** A board, so many pixels wide and high, and what it tells. */
export interface LampBoard {
  wide: number;
  high: number;
  colour: string;
  line1: string;
  line2: string;
  /** news comes in a colour of its own, its second line the larger */
  news: string;
}

function write(c: Ctx, text: string, [x, y]: readonly number[], glow: string, blur: number): void {
  c.shadowColor = glow;
  c.shadowBlur = blur;
  c.fillText(text, x, y);
  c.shadowBlur = 0;
}

/** All lamps that are out, a row at a stroke. */
function unlit(c: Ctx, wide: number, high: number): void {
  c.strokeStyle = 'rgba(255,255,255,0.05)';
  c.lineWidth = LAMP;
  c.setLineDash([LAMP, APART - LAMP]);
  c.beginPath();
  for (let y = (APART + LAMP) / 2; y < high + LAMP; y += APART) {
    c.moveTo(APART / 2, y);
    c.lineTo(wide, y);
  }
  c.stroke();
  c.setLineDash([]);
}

export function paintLamps(c: Ctx, { wide, high, colour, line1, line2, news }: LampBoard): void {
  const first = news || colour;
  const second = news || '#ffffff';
  // Height and middle of each line, as shares of the board.
  const [a, b] = line2 ? (news ? NEWS : LINES) : ONE_LINE;
  c.fillStyle = '#05070c';
  c.fillRect(0, 0, wide, high);
  unlit(c, wide, high);
  c.fillStyle = first;
  fitText(c, line1, a[0] * high, 0.94 * wide);
  // A wide glow would blur figures that are read in passing.
  write(c, line1, [wide / 2, a[1] * high], first, (news ? 0.04 : 0.12) * high);
  if (line2 && b) {
    c.fillStyle = second;
    fitText(c, line2, b[0] * high, 0.94 * wide);
    write(c, line2, [wide / 2, b[1] * high], second, (news ? 0.04 : 0.06) * high);
  }
  c.strokeStyle = colour;
  c.lineWidth = FRAME;
  c.strokeRect(FRAME / 2, FRAME / 2, wide - FRAME, high - FRAME);
}
