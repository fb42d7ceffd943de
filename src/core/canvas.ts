import * as THREE from 'three';

export type Tekenaar = (ctx: CanvasRenderingContext2D, w: number, h: number) => void;

/** A texture drawn at run time. Wrapping and repeat are the caller's. */
export function canvasTex(w: number, h: number, teken: Tekenaar): THREE.CanvasTexture {
  const doek = document.createElement('canvas');
  doek.width = w;
  doek.height = h;
  const ctx = doek.getContext('2d');
  if (!ctx) throw new Error('no 2D drawing surface');
  teken(ctx, w, h);
  const tex = new THREE.CanvasTexture(doek);
  tex.colorSpace = THREE.SRGBColorSpace;
  tex.anisotropy = 4;
  return tex;
}

/** Fills the whole surface with a radial gradient; stops are [place, css colour]. */
export function straal(
  ctx: CanvasRenderingContext2D,
  maat: number,
  binnen: number,
  stops: readonly (readonly [number, string])[],
): void {
  const m = maat / 2;
  const g = ctx.createRadialGradient(m, m, binnen, m, m, m);
  for (const [plek, kleur] of stops) g.addColorStop(plek, kleur);
  ctx.fillStyle = g;
  ctx.fillRect(0, 0, maat, maat);
}

const gloed = (binnen: number, midden: [number, number]) =>
  canvasTex(64, 64, (ctx) =>
    straal(ctx, 64, binnen, [
      [0, 'rgba(255,255,255,1)'],
      [midden[0], `rgba(255,255,255,${midden[1]})`],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );

let _zachteGloed: THREE.Texture | undefined;
/** Soft white glow for lamps, sparks and smoke; one texture for everybody. */
export function zachteGloed(): THREE.Texture {
  _zachteGloed ??= gloed(1, [0.4, 0.35]);
  return _zachteGloed;
}

let _gloeiKaart: THREE.Texture | undefined;
/** The same, a little brighter around the middle. */
export function gloeiKaart(): THREE.Texture {
  _gloeiKaart ??= gloed(0, [0.3, 0.6]);
  return _gloeiKaart;
}
