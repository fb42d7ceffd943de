/** The materials of the models: one per picture, for the whole visit. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { shareMaterial } from '../../core/shapes/release';
import { type KitMaterial, kitMaterial, lightBothSidesAlike } from './kit';
import { GFX2_PROPS, GFX2_PROPS_TEX, GK_KIT, isBanner, pictureOf } from './library';
import { gkKitBannerKit } from './tv/channels';

export { gkKitBanner } from './tv/channels';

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
export const LEAVES = new Set(['palm']);

/** Mountains that stand in the fog, and how much of it lies before them at most on a clear day. */
export const FAR_OFF = new Set(['berg']);
const HAZE = 0.42;
/** The fog reaches so far on the thickest day and on a clear one (m). */
const FOG_REACH = ['500.0', '900.0'];

/** Fog that leaves a mountain its snow and rocks: without them it is a sheet of paper. */
function standInHaze(m: THREE.Material): void {
  m.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <fog_fragment>',
      `gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, smoothstep(fogNear, fogFar, vFogDepth) *
        mix(1.0, ${HAZE}, smoothstep(${FOG_REACH.join()}, fogFar)));`,
    );
  };
  m.customProgramCacheKey = () => 'mountains in haze';
}

/** The material of a prop. */
export function gfx2Mat(key: string, tinted = false): THREE.MeshStandardMaterial {
  const { bron } = GFX2_PROPS[key];
  const leaves = LEAVES.has(key);
  const relief = kwaliteit() !== 'laag' && !leaves;
  const far = FAR_OFF.has(key);
  return once(`${bron}${tinted}${leaves}${relief}${far}`, () => {
    const { k, n } = GFX2_PROPS_TEX[bron];
    const m = kitMaterial({ ...PROP, dubbel: leaves }, pictureOf(k), tinted);
    if (leaves) lightBothSidesAlike(m);
    if (far) standInHaze(m);
    m.roughness = 0.92;
    m.normalMap = relief && n ? pictureOf(n) : null;
    if (m.normalMap) m.normalMap.colorSpace = THREE.NoColorSpace;
    return m;
  });
}
