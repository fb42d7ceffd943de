/** What shines on a gate: its board of lamps and the chevrons on its posts. */
import * as THREE from 'three';
import { boardSize } from '../../core/base/quality';
import { canvasTex, paintHeadDown } from '../../core/shapes/canvas';
import { type LampBoard, paintLamps } from '../models/tv/lamps';
import { BoardPicture } from '../models/tv/picture';
import { orderPicture, worksBeside } from '../models/tv/studio';

export interface GateBoard {
  tex: BoardPicture;
  /** shows one or two lines; news comes in a colour of its own, its second line the larger */
  teken: (line1: string, line2?: string, news?: string) => void;
}

/** A board of lamps, so many pixels wide and high, drawn when somebody has something to tell. */
export function gk222Led(
  wide: number,
  high: number,
  colour: string,
  size = boardSize(),
): GateBoard {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(size * wide);
  canvas.height = Math.round(size * high);
  const tex = new BoardPicture(canvas);
  const c = canvas.getContext('2d');
  if (c) paintHeadDown(c, tex, size);
  const paint = (board: LampBoard): void => {
    if (c) paintLamps(c, board);
    tex.show(canvas);
  };
  return {
    tex,
    teken(line1, line2 = '', news = '') {
      const board = { wide, high, colour, line1, line2, news };
      if (!worksBeside()) paint(board);
      else
        void orderPicture({ size, board }).then((picture) => {
          if (picture) tex.show(picture);
          else paint(board);
        });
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
