import * as THREE from 'three';
import { deelMateriaal } from '../../core/release';
import { voegIn } from '../paint/paint';

const DOORGEGEVEN = /* glsl */ `
varying vec3 vStofKleur;
// roughness, metalness, strength of the reflections, and 1 where the drawing shows
varying vec4 vStof;
`;

const VERTEX: Readonly<Record<string, string>> = {
  common: /* glsl */ `
attribute vec3 stofKleur;
attribute vec4 stof;
${DOORGEGEVEN}`,
  begin_vertex: /* glsl */ `
vStofKleur = stofKleur;
vStof = stof;
`,
};

const FRAGMENT: Readonly<Record<string, string>> = {
  common: DOORGEGEVEN,
  map_fragment: 'diffuseColor.rgb = mix(vStofKleur, diffuseColor.rgb, vStof.w);',
  roughnessmap_fragment: 'roughnessFactor = vStof.x;',
  metalnessmap_fragment: 'metalnessFactor = vStof.y;',
  aomap_fragment: 'reflectedLight.indirectSpecular *= vStof.z;',
};

/**
 * The parts of a wheel that move together in one draw: every corner knows what it is made of, and
 * one part may carry a drawing.
 */
class WielMateriaal extends THREE.MeshStandardMaterial {
  override onBeforeCompile(shader: THREE.WebGLProgramParametersWithUniforms): void {
    shader.vertexShader = voegIn(shader.vertexShader, VERTEX);
    shader.fragmentShader = voegIn(shader.fragmentShader, FRAGMENT);
  }

  override customProgramCacheKey(): string {
    return 'racewiel';
  }
}

/** By the drawing of the tyre: they go when nobody uses that any more. */
const banden = new WeakMap<THREE.Texture, Map<THREE.Texture | null, WielMateriaal>>();

const maak = (bron: THREE.MeshStandardMaterial): WielMateriaal =>
  new WielMateriaal({
    map: bron.map,
    bumpMap: bron.bumpMap,
    bumpScale: bron.bumpScale,
    emissive: bron.emissive,
    emissiveMap: bron.emissiveMap,
    emissiveIntensity: bron.emissiveIntensity,
    envMap: bron.envMap,
    side: THREE.DoubleSide,
  });

/** The one material of all tyres with the same drawing. */
export function bandMateriaal(bron: THREE.MeshStandardMaterial): THREE.MeshStandardMaterial {
  if (!bron.map) return maak(bron);
  let set = banden.get(bron.map);
  if (!set) banden.set(bron.map, (set = new Map()));
  let m = set.get(bron.envMap);
  if (!m) set.set(bron.envMap, (m = deelMateriaal(maak(bron))));
  return m;
}

/** The same for something that glows by itself: a material of its own. */
export const remMateriaal = maak;

/** Middle of the drawing: where a brake disc doesn't glow. */
const MIDDEN = 0.5;

/**
 * Makes one mesh of the meshes in a group. Only what was made of `getekend` keeps its drawing; the
 * rest keeps the colour and the gloss of its material.
 */
export function inEenDraw(
  groep: THREE.Group,
  getekend: THREE.Material,
  materiaal: THREE.Material,
): void {
  const delen = groep.children.filter((o) => o instanceof THREE.Mesh);
  const hoeken = delen.reduce((som, d) => som + d.geometry.attributes.position.count, 0);
  const plek = new Float32Array(3 * hoeken);
  const normaal = new Float32Array(3 * hoeken);
  const uv = new Float32Array(2 * hoeken).fill(MIDDEN);
  const kleur = new Float32Array(3 * hoeken);
  const stof = new Float32Array(4 * hoeken);
  const index: number[] = [];
  let nr = 0;
  for (const { geometry: geo, material: m } of delen) {
    if (!(m instanceof THREE.MeshStandardMaterial)) continue;
    const { position, normal, uv: kaart } = geo.attributes;
    plek.set(position.array, 3 * nr);
    normaal.set(normal.array, 3 * nr);
    if (m === getekend) uv.set(kaart.array, 2 * nr);
    // Under a clear coat a surface shines more than its own roughness tells.
    const vernis = m instanceof THREE.MeshPhysicalMaterial ? m.clearcoat : 0;
    const ruw = m.roughness * (1 - 0.35 * vernis);
    for (let i = nr; i < nr + position.count; i++) {
      kleur.set([m.color.r, m.color.g, m.color.b], 3 * i);
      stof.set([ruw, m.metalness, m.envMapIntensity, m === getekend ? 1 : 0], 4 * i);
    }
    for (const i of geo.index?.array ?? []) index.push(nr + i);
    nr += position.count;
    geo.dispose();
  }
  const samen = new THREE.BufferGeometry();
  samen.setAttribute('position', new THREE.BufferAttribute(plek, 3));
  samen.setAttribute('normal', new THREE.BufferAttribute(normaal, 3));
  samen.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
  samen.setAttribute('stofKleur', new THREE.BufferAttribute(kleur, 3));
  samen.setAttribute('stof', new THREE.BufferAttribute(stof, 4));
  samen.setIndex(index);
  samen.computeBoundingSphere();
  groep.clear();
  const mesh = new THREE.Mesh(samen, materiaal);
  mesh.receiveShadow = true;
  groep.add(mesh);
}
