/**
 * The picture from which the woods are drawn: two views of each kind of tree, side by side. Made once
 * from the plant pictures. From afar the crowns stay as dense as they are.
 */
import * as THREE from 'three';
import { fetchPicture, Shelf } from '../../core/base/files';
import { kwaliteit } from '../../core/base/quality';
import { gfx2Aan } from '../../core/picture/photolayer';

/** Each kind: its picture, which of the three views, what lies over its colours, height per width. */
const KINDS = [
  { file: 'den', views: [0, 1], tint: 'transparent', shape: 11.11 / 6.59 },
  { file: 'den2', views: [0, 2], tint: 'transparent', shape: 12.12 / 6.4 },
  { file: 'loof', views: [0, 1], tint: 'transparent', shape: 10.1 / 10.93 },
  { file: 'loof', views: [2, 0], tint: 'rgba(48,0,0,0.14)', shape: 10.1 / 10.2 },
] as const;

/** Widths of the trees for their height, by kind. */
export const TREE_WIDTHS = KINDS.map(({ shape }) => 1 / shape);
/** Views in the picture. */
export const TREE_VIEWS = 2 * KINDS.length;
/** Less opaque than this is open air. */
export const CUT = 0.45;

/** Where leaves are thinner than a pixel, so much more of the crown stays closed. */
const CLOSED = 1.12;

interface Level {
  data: Uint8Array<ArrayBuffer>;
  width: number;
  height: number;
}

/** Share of a level that is leaf when its opacity is multiplied by k. */
function coverage({ data }: Level, k: number): number {
  let n = 0;
  for (let i = 3; i < data.length; i += 4) if (data[i] * k > 255 * CUT) n++;
  return (4 * n) / data.length;
}

/** Half the size: the colour is that of the leaves, without the air between them. */
function halve({ data, width, height }: Level): Level {
  const w = width / 2;
  const h = height / 2;
  const out = new Uint8Array(w * h * 4);
  for (let y = 0, o = 0; y < h; y++) {
    for (let x = 0; x < w; x++, o += 4) {
      const a = (2 * y * width + 2 * x) * 4;
      let [r, g, b, sum] = [0, 0, 0, 0];
      for (const i of [a, a + 4, a + 4 * width, a + 4 * width + 4]) {
        const weight = data[i + 3] + 0.01;
        r += data[i] * weight;
        g += data[i + 1] * weight;
        b += data[i + 2] * weight;
        sum += weight;
      }
      out[o] = r / sum;
      out[o + 1] = g / sum;
      out[o + 2] = b / sum;
      out[o + 3] = sum / 4;
    }
  }
  return { data: out, width: w, height: h };
}

/** Smaller and smaller copies whose crowns cover as much as those of the first. */
export function denseLevels(first: Level): Level[] {
  const levels = [first];
  const wanted = coverage(first, 1) * CLOSED;
  for (let last = first; last.width > 1 && last.height > 1; ) {
    last = halve(last);
    let [low, high] = [0.25, 8];
    for (let k = 0; k < 12; k++) {
      const middle = (low + high) / 2;
      if (coverage(last, middle) < wanted) low = middle;
      else high = middle;
    }
    const { data, width, height } = last;
    const dense = data.map((v, i) => (i % 4 === 3 ? Math.min(255, Math.ceil(v * high)) : v));
    levels.push({ data: dense, width, height });
  }
  return levels;
}

async function drawTrees(high: number): Promise<THREE.DataTexture> {
  const wide = high / 2;
  const canvas = document.createElement('canvas');
  canvas.width = TREE_VIEWS * wide;
  canvas.height = high;
  const ctx = canvas.getContext('2d', { willReadFrequently: true });
  if (!ctx) throw new Error('no 2D drawing surface');
  const pictures = await Promise.all(
    KINDS.map(({ file }) => fetchPicture(`${import.meta.env.BASE_URL}models/plants-${file}.webp`)),
  );
  KINDS.forEach(({ views, tint }, kind) => {
    const picture = pictures[kind];
    const w = picture.width / 3;
    views.forEach((view, k) => {
      const x = (2 * kind + k) * wide;
      ctx.drawImage(picture, view * w, 0, w, picture.height, x + 1, 0, wide - 2, high);
    });
    ctx.globalCompositeOperation = 'source-atop';
    ctx.fillStyle = tint;
    ctx.fillRect(2 * kind * wide, 0, 2 * wide, high);
    ctx.globalCompositeOperation = 'source-over';
  });
  const { data } = ctx.getImageData(0, 0, canvas.width, high);
  const levels = denseLevels({ data: new Uint8Array(data), width: canvas.width, height: high });
  const tex = new THREE.DataTexture(levels[0].data, canvas.width, high);
  tex.mipmaps = levels;
  tex.colorSpace = THREE.SRGBColorSpace;
  tex.magFilter = THREE.LinearFilter;
  tex.minFilter = THREE.LinearMipmapLinearFilter;
  tex.needsUpdate = true;
  return tex;
}

/** The picture, once it has come. */
export let treePicture: THREE.DataTexture | null = null;

const WOODS = 'of the woods';
const files = {
  plain: new Shelf('picture', () => drawTrees(256)),
  fine: new Shelf('picture', () => drawTrees(512)),
};

/** Fetches it for a race that has woods; without it there are none, and single trees stay. */
export async function fetchTreePicture(): Promise<void> {
  if (!gfx2Aan() || kwaliteit() === 'laag') return;
  const shelf = kwaliteit() === 'middel' ? files.plain : files.fine;
  const picture = (await shelf.want([WOODS])).get(WOODS);
  // Rather that of another level than no woods; the card keeps room for one.
  if (!picture || picture === treePicture) return;
  treePicture?.dispose();
  treePicture = picture;
}
