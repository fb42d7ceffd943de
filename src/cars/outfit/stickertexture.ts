/** Turns a sticker's design, colours and finish into pictures and a material. */
import * as THREE from 'three';
import { reportFault } from '../../core/base/guard';
import type { CosmeticChoice } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { canvasTex } from '../../core/shapes/canvas';
import { STICKER_KLEUREN, stickerDef } from '../../data/stickers';
import { STICKER_DRAWINGS } from './drawings';

/** Pixels along the longer side: on a car, and on a button. */
const ON_CAR = 1024;
const ON_BUTTON = 128;

/** Drawings on a car take up to 4 MB each: only the last few of them stay. */
const LARGE = 512;
const LARGE_KEPT = 10;
const drawings = new Map<string, HTMLCanvasElement>();
const largeOnes: string[] = [];

/** A design drawn in its colours, its longer side so many pixels long; nothing for an unknown one. */
export function stickerCanvas(
  id: string,
  first: string,
  second?: string,
  pixels = 512,
): HTMLCanvasElement | undefined {
  const design = stickerDef(id);
  if (!design) return undefined;
  const key = `${id}|${first}|${second}|${pixels}`;
  let canvas = drawings.get(key);
  if (!canvas) {
    canvas = document.createElement('canvas');
    canvas.width = Math.round(pixels * Math.min(1, design.asp));
    canvas.height = Math.round(pixels / Math.max(1, design.asp));
    const ctx = canvas.getContext('2d');
    if (!ctx) throw new Error('no 2D drawing surface');
    try {
      STICKER_DRAWINGS[design.id](ctx, canvas.width, canvas.height, first, second);
    } catch (fault) {
      // What was drawn so far serves.
      reportFault(`sticker ${id}`, fault);
    }
    drawings.set(key, canvas);
    if (pixels > LARGE && largeOnes.push(key) > LARGE_KEPT)
      drawings.delete(largeOnes.shift() ?? '');
  }
  return canvas;
}

/** The picture of a design on its button. */
export const stickerDataUrl = (id: string): string =>
  stickerCanvas(id, '#f6f6f4', '#ff6a10', ON_BUTTON)?.toDataURL() ?? '';

interface Finish {
  rough: number;
  metal?: number;
  matt?: true;
  shine?: number;
}

const GLOSS: Finish = { rough: 0.3, metal: 0.05 };
const FINISHES: Readonly<Record<string, Finish>> = {
  glans: GLOSS,
  mat: { rough: 0.85, matt: true },
  metallic: { rough: 0.32, metal: 0.6 },
  chroom: { rough: 0.06, metal: 1, shine: 1.6 },
  holo: { rough: 0.15, metal: 0.75 },
  carbon: { rough: 0.35, metal: 0.1 },
  neon: { rough: 0.4 },
};

const CARBON = '#2a2c31';
/** Side of a thread in carbon (px). */
const THREAD = 8;

/** Lays a weave over what is drawn. */
function weave(c: CanvasRenderingContext2D, w: number, h: number): void {
  c.globalCompositeOperation = 'source-atop';
  for (let x = 0; x < w; x += THREAD) {
    for (let y = 0; y < h; y += THREAD) {
      c.fillStyle = ((x + y) / THREAD) % 2 ? 'rgba(255,255,255,0.1)' : 'rgba(0,0,0,0.25)';
      c.fillRect(x, y, THREAD, THREAD);
    }
  }
  c.globalCompositeOperation = 'source-over';
}

/** How far the colours reach beyond the edges of a drawing, from far to near (px). */
const SPREAD = [12, 6, 3];

/** The colours alone, carried on beyond the edges: where a picture fades, nothing dark shines in. */
function colours(drawing: HTMLCanvasElement, ground: string, carbon: boolean): THREE.Texture {
  return canvasTex(drawing.width, drawing.height, (c, w, h) => {
    c.fillStyle = ground;
    c.fillRect(0, 0, w, h);
    for (const far of SPREAD) {
      for (let k = 0; k < 8; k++) {
        const a = (k / 4) * Math.PI;
        c.drawImage(drawing, far * Math.cos(a), far * Math.sin(a));
      }
    }
    c.drawImage(drawing, 0, 0);
    if (carbon) weave(c, w, h);
  });
}

/** What a drawing covers, in white on black. */
function coverage(drawing: HTMLCanvasElement): THREE.Texture {
  const tex = canvasTex(drawing.width, drawing.height, (c, w, h) => {
    c.drawImage(drawing, 0, 0);
    c.globalCompositeOperation = 'source-in';
    c.fillStyle = '#fff';
    c.fillRect(0, 0, w, h);
    c.globalCompositeOperation = 'destination-over';
    c.fillStyle = '#000';
    c.fillRect(0, 0, w, h);
  });
  tex.colorSpace = THREE.NoColorSpace;
  return tex;
}

const colourOf = (id: string | undefined): string | undefined =>
  STICKER_KLEUREN.find((k) => k.id === id)?.kleur;

/** The material of a chosen sticker; nothing without one. `plain` has no varnish, for races. */
export function stickerMateriaal(
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  plain: boolean,
): THREE.MeshStandardMaterial | undefined {
  const finish = ownValue(FINISHES, cos.stickerAfwerking) ?? GLOSS;
  const carbon = finish === FINISHES.carbon;
  const first = carbon ? CARBON : (colourOf(cos.stickerKleur) ?? STICKER_KLEUREN[0].kleur);
  const second = colourOf(cos.stickerKleur2);
  // Two equal colours would hide every detail.
  const drawing = stickerCanvas(cos.sticker, first, second === first ? undefined : second, ON_CAR);
  if (!drawing) return undefined;
  const map = colours(drawing, first, carbon);
  const alphaMap = coverage(drawing);
  map.anisotropy = alphaMap.anisotropy = 8;
  const common: THREE.MeshStandardMaterialParameters = {
    map,
    alphaMap,
    transparent: true,
    alphaTest: 0.02,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2.5,
    roughness: finish.rough,
    // Without anything to mirror, metal would be black.
    metalness: (finish.metal ?? 0.05) * (env ? 1 : 0.3),
    envMap: env,
    envMapIntensity: finish.shine ?? 1,
  };
  if (finish === FINISHES.neon) {
    Object.assign(common, { emissive: '#ffffff', emissiveMap: map, emissiveIntensity: 1.6 });
  }
  if (plain) return new THREE.MeshStandardMaterial(common);
  return new THREE.MeshPhysicalMaterial({
    ...common,
    clearcoat: finish.matt ? 0 : 1,
    clearcoatRoughness: 0.05,
    ...(finish === FINISHES.holo && {
      iridescence: 1,
      iridescenceIOR: 1.6,
      iridescenceThicknessRange: [150, 900],
    }),
  });
}
