/** Textures that are painted by code, and the glows that many things share. */
import * as THREE from 'three';

export type Painter = (ctx: CanvasRenderingContext2D, w: number, h: number) => void;

/** A texture drawn at run time. Wrapping and repeat are the caller's. */
export function canvasTex(w: number, h: number, draw: Painter): THREE.CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = w;
  canvas.height = h;
  const ctx = canvas.getContext('2d');
  if (!ctx) throw new Error('no 2D drawing surface');
  draw(ctx, w, h);
  const tex = new THREE.CanvasTexture(canvas);
  tex.colorSpace = THREE.SRGBColorSpace;
  tex.anisotropy = 4;
  return tex;
}

/**
 * For a picture that changes during a race: from here on it's painted standing on its head, `size` times as
 * large. Turning it over on its way to the card would take five times as long as sending it.
 */
export function paintHeadDown(
  ctx: CanvasRenderingContext2D,
  picture: THREE.Texture,
  size = 1,
): void {
  ctx.setTransform(size, 0, 0, -size, 0, ctx.canvas.height);
  picture.flipY = false;
}

/** Adds a rectangle with round corners to a path: not every browser has one of its own. */
export function addRoundRect(
  path: CanvasPath,
  x: number,
  y: number,
  w: number,
  h: number,
  corner: number,
): void {
  const r = Math.min(corner, w / 2, h / 2);
  path.moveTo(x + r, y);
  path.arcTo(x + w, y, x + w, y + h, r);
  path.arcTo(x + w, y + h, x, y + h, r);
  path.arcTo(x, y + h, x, y, r);
  path.arcTo(x, y, x + w, y, r);
  path.closePath();
}

/** Fills the whole surface with a radial gradient; stops are [place, css colour]. */
export function radialFill(
  ctx: CanvasRenderingContext2D,
  size: number,
  inner: number,
  stops: readonly (readonly [number, string])[],
): void {
  const m = size / 2;
  const g = ctx.createRadialGradient(m, m, inner, m, m, m);
  for (const [place, colour] of stops) g.addColorStop(place, colour);
  ctx.fillStyle = g;
  ctx.fillRect(0, 0, size, size);
}

const glow = (inner: number, middle: [number, number]) =>
  canvasTex(64, 64, (ctx) =>
    radialFill(ctx, 64, inner, [
      [0, 'rgba(255,255,255,1)'],
      [middle[0], `rgba(255,255,255,${middle[1]})`],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );

let softGlowTex: THREE.Texture | undefined;
/** Soft white glow for lamps, sparks and smoke; one texture for everybody. */
export function zachteGloed(): THREE.Texture {
  softGlowTex ??= glow(1, [0.4, 0.35]);
  return softGlowTex;
}

let _gloeiKaart: THREE.Texture | undefined;
/** The same, a little brighter around the middle. */
export function gloeiKaart(): THREE.Texture {
  _gloeiKaart ??= glow(0, [0.3, 0.6]);
  return _gloeiKaart;
}
