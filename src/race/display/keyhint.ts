/** The line that tells which keys one drives with. */
import type { Zone } from '../controls/touchzones';
import { keyRows } from './buttons';
import { keyWidth, toets } from './keycap';
import { COLOUR, centredBaseline, panel, semiBold, textWidth, write } from './look';
import { rowButton } from './places';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import { type DisplayFrame, perRace } from './view';

/** The hint stays this long after the start (s). */
const HINT_TIME = 12;
const CAP = 17;
const TEXT_PX = 12;
const BETWEEN = 13;
const LINE_HEIGHT = 25;

interface HintPiece {
  keys: { label: string; width: number }[];
  word: string;
  width: number;
}

const layout = perRace(({ ctx, w, h }) => {
  const pieces: HintPiece[] = keyRows().map((r) => {
    const keys = r.caps[0].map((label) => ({ label, width: keyWidth(ctx, label, CAP) }));
    const word = r.name();
    const caps = keys.reduce((sum, t) => sum + t.width + 3, 0);
    return { keys, word, width: caps + 2 + textWidth(ctx, word, semiBold(TEXT_PX)) };
  });
  const sum = (list: HintPiece[]) => list.reduce((s, t) => s + t.width + BETWEEN, -BETWEEN);
  // At the top between the panel and the buttons, or else at the free bottom edge.
  const free = 2 * Math.min(w / 2 - PLACE_BOX.x - PLACE_BOX.w, rowButton(w, 1).x - w / 2) - 24;
  const above = sum(pieces) + 24 <= free;
  const rows: HintPiece[][] = [[]];
  for (const piece of pieces) {
    const row = rows[rows.length - 1];
    if (row.length > 0 && sum([...row, piece]) + 24 > w - 16) rows.push([piece]);
    else row.push(piece);
  }
  const hoog = rows.length * LINE_HEIGHT + 4;
  return {
    rijen: rows.map((rij) => ({ rij, width: sum(rij) })),
    width: Math.max(...rows.map(sum)) + 24,
    hoog,
    y: above ? 10 : h - hoog - 8,
  };
});

/** In a test drive the car drives itself. */
export const keyHintShows = ({ touch, race }: DisplayFrame): boolean =>
  !touch && !race._proef154 && race.raceTime < HINT_TIME;

/** How far down the hint reaches at the top of the display; 0 when it lies at the bottom, or is gone. */
export function keyHintEnd(b: DisplayFrame): number {
  if (!keyHintShows(b)) return 0;
  const { y, hoog } = layout(b);
  return y < b.h / 2 ? y + hoog : 0;
}

const place: Zone = { x: 0, y: 0, w: 0, h: 0 };
const stamp = new Stamp();

/** The keys one drives with, in one line, while the race is young. */
export function drawKeyHint(b: DisplayFrame): void {
  const { width, hoog, y } = layout(b);
  place.x = (b.w - width) / 2;
  place.y = y;
  place.w = width;
  place.h = hoog;
  stamp.show(b, place, 0, drawKeys);
}

function drawKeys(b: DisplayFrame, { x: left, y, w: width, h }: Zone): void {
  const { ctx, w } = b;
  const { rijen } = layout(b);
  panel(ctx, left, y, width, h, 'rgba(39, 15, 15, 0.62)', COLOUR.rand, 8);
  let middle = y + 2 + LINE_HEIGHT / 2;
  for (const { rij, width: long } of rijen) {
    let x = (w - long) / 2;
    for (const piece of rij) {
      const begin = x;
      for (const t of piece.keys) {
        toets(ctx, x, middle - CAP / 2, t.label, t.width, CAP);
        x += t.width + 3;
      }
      write(
        ctx,
        piece.word,
        x + 2,
        centredBaseline(middle, TEXT_PX),
        semiBold(TEXT_PX),
        COLOUR.wit,
      );
      x = begin + piece.width + BETWEEN;
    }
    middle += LINE_HEIGHT;
  }
}
