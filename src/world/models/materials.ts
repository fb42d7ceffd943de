/** The materials of the models: one per picture, for the whole visit. */
import type * as THREE from 'three';
import { canvasTex } from '../../core/canvas';
import { shareMaterial } from '../../core/release';
import { type KitMaterial, kitMaterial, lightBothSidesAlike } from './kit';
import { GFX2_PROPS, GFX2_PROPS_TEX, GK_KIT, isBanner, pictureOf } from './library';

let banner: THREE.Texture | undefined;

/** What billboards and screens show. */
export function gkKitBanner(): THREE.Texture {
  banner ??= canvasTex(512, 256, (c) => {
    const night = c.createLinearGradient(0, 0, 0, 256);
    night.addColorStop(0, '#1a0204');
    night.addColorStop(1, '#3a0508');
    c.fillStyle = night;
    c.fillRect(0, 0, 512, 256);
    c.strokeStyle = '#ff2a1a';
    c.lineWidth = 10;
    c.strokeRect(10, 10, 492, 236);
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    const write = (text: string, y: number, font: string, fill: string | CanvasGradient) => {
      c.font = font;
      c.fillStyle = fill;
      c.fillText(text, 256, y);
    };
    const fire = c.createLinearGradient(0, 120, 0, 210);
    fire.addColorStop(0, '#ffd23a');
    fire.addColorStop(1, '#ff5a10');
    write('GRIMMOX', 82, '900 86px "Arial Black", Arial, sans-serif', '#ffffff');
    write('KORVEL', 158, '900 78px "Arial Black", Arial, sans-serif', fire);
    write('8 6 8', 222, '900 34px Arial, sans-serif', '#ff2020');
  });
  return banner;
}

let kitBanner: THREE.Texture | undefined;

/** The same for kit models, whose pictures begin at the top. */
function gkKitBannerKit(): THREE.Texture {
  if (!kitBanner) {
    kitBanner = gkKitBanner().clone();
    kitBanner.flipY = false;
  }
  return kitBanner;
}

/** By kind of use: materials of instanced copies and of merged ones, whose corners bring a tint. */
const made = new Map<string, THREE.MeshStandardMaterial>();

function once(key: string, make: () => THREE.MeshStandardMaterial): THREE.MeshStandardMaterial {
  let m = made.get(key);
  if (!m) made.set(key, (m = shareMaterial(make())));
  return m;
}

/** The material of a kit part; `userData.diepte` holds one for the shadows of what is cut out. */
export function gkKitMat(nr: number, tinted = false): THREE.MeshStandardMaterial {
  return once(`${nr}${tinted}`, () => {
    const about = GK_KIT.mats[nr];
    if (!isBanner(about.tex))
      return kitMaterial(about, pictureOf(GK_KIT.tex[about.tex] ?? ''), tinted);
    const m = kitMaterial(about, gkKitBannerKit(), tinted);
    m.emissive.set('#ffffff');
    m.emissiveMap = m.map;
    m.emissiveIntensity = 0.9;
    return m;
  });
}

const PROP: KitMaterial = { kleur: [1, 1, 1], tex: '', naam: 'main' };

/** Props with leaves that are seen from behind. */
const LEAVES = new Set(['palm']);

/** The material of a prop. */
export function gfx2Mat(key: string, tinted = false): THREE.MeshStandardMaterial {
  const { bron } = GFX2_PROPS[key];
  const leaves = LEAVES.has(key);
  return once(`${bron}${tinted}${leaves}`, () => {
    const { k, n } = GFX2_PROPS_TEX[bron];
    const m = kitMaterial({ ...PROP, dubbel: leaves }, pictureOf(k), tinted);
    if (leaves) lightBothSidesAlike(m);
    m.roughness = 0.92;
    m.normalMap = n ? pictureOf(n) : null;
    return m;
  });
}
