/** Joins a detailed wheel into few draws for the race. */
import * as THREE from 'three';
import { shareMaterial } from '../../core/shapes/release';
import { layMud, MUD, type Mud } from '../paint/mud';
import { insertShader } from '../paint/paintshader';

const VARYINGS = /* glsl */ `
varying vec3 vStofKleur;
// roughness, metalness, strength of the reflections, and 1 where the drawing shows
varying vec4 vStof;
`;

const VERTEX: Readonly<Record<string, string>> = {
  common: /* glsl */ `
attribute vec3 stofKleur;
attribute vec4 stof;
${VARYINGS}`,
  begin_vertex: /* glsl */ `
vStofKleur = stofKleur;
vStof = stof;
`,
};

const FRAGMENT: Readonly<Record<string, string>> = {
  common: VARYINGS,
  map_fragment: 'diffuseColor.rgb = mix(vStofKleur, diffuseColor.rgb, vStof.w);',
  roughnessmap_fragment: 'roughnessFactor = vStof.x;',
  metalnessmap_fragment: 'metalnessFactor = vStof.y;',
  aomap_fragment: 'reflectedLight.indirectSpecular *= vStof.z;',
};

/**
 * The parts of a wheel that move together in one draw: every corner knows what it is made of, and
 * one part may carry a drawing.
 */
export class WheelMaterial extends THREE.MeshStandardMaterial {
  private mud?: Mud;

  override onBeforeCompile(shader: THREE.WebGLProgramParametersWithUniforms): void {
    if (this.mud) layMud(shader, this.mud);
    shader.vertexShader = insertShader(shader.vertexShader, VERTEX);
    shader.fragmentShader = insertShader(shader.fragmentShader, FRAGMENT);
  }

  /** A copy for one car that gets dirty; cars share the material of their tyres. */
  muddy(mud: Mud): WheelMaterial {
    const copy = this.clone();
    copy.mud = mud;
    copy.defines = { ...copy.defines, [MUD]: '1.0' };
    return copy;
  }

  override customProgramCacheKey(): string {
    return 'racewiel';
  }
}

/** By the drawing of the tyre: they go when nobody uses that any more. */
const tyres = new WeakMap<THREE.Texture, Map<THREE.Texture | null, WheelMaterial>>();

const makeWheelMaterial = (source: THREE.MeshStandardMaterial): WheelMaterial =>
  new WheelMaterial({
    map: source.map,
    bumpMap: source.bumpMap,
    bumpScale: source.bumpScale,
    emissive: source.emissive,
    emissiveMap: source.emissiveMap,
    emissiveIntensity: source.emissiveIntensity,
    envMap: source.envMap,
    side: THREE.DoubleSide,
  });

/** The one material of all tyres with the same drawing. */
export function tyreMaterial(source: THREE.MeshStandardMaterial): THREE.MeshStandardMaterial {
  if (!source.map) return makeWheelMaterial(source);
  let set = tyres.get(source.map);
  if (!set) tyres.set(source.map, (set = new Map()));
  let m = set.get(source.envMap);
  if (!m) set.set(source.envMap, (m = shareMaterial(makeWheelMaterial(source))));
  return m;
}

/** The same for something that glows by itself: a material of its own. */
export const brakeMaterial = makeWheelMaterial;

/** Middle of the drawing: where a brake disc doesn't glow. */
const MIDDLE = 0.5;

/**
 * Makes one mesh of the meshes in a group, and gives its shape. Only what was made of `drawn` keeps
 * its drawing; the rest keeps the colour and the gloss of its material.
 */
export function inOneDraw(
  group: THREE.Group,
  drawn: THREE.Material,
  material: THREE.Material,
): THREE.BufferGeometry {
  const parts = group.children.filter((o) => o instanceof THREE.Mesh);
  const corners = parts.reduce((sum, d) => sum + d.geometry.attributes.position.count, 0);
  const place = new Float32Array(3 * corners);
  const normals = new Float32Array(3 * corners);
  const uv = new Float32Array(2 * corners).fill(MIDDLE);
  const colour = new Float32Array(3 * corners);
  const surface = new Float32Array(4 * corners);
  const index: number[] = [];
  let nr = 0;
  for (const { geometry: geo, material: m } of parts) {
    if (!(m instanceof THREE.MeshStandardMaterial)) continue;
    const { position, normal, uv: card } = geo.attributes;
    place.set(position.array, 3 * nr);
    normals.set(normal.array, 3 * nr);
    if (m === drawn) uv.set(card.array, 2 * nr);
    // Under a clear coat a surface shines more than its own roughness tells.
    const varnish = m instanceof THREE.MeshPhysicalMaterial ? m.clearcoat : 0;
    const rough = m.roughness * (1 - 0.35 * varnish);
    const own = m.vertexColors ? geo.attributes.color : undefined;
    for (let i = nr; i < nr + position.count; i++) {
      if (own) colour.set([own.getX(i - nr), own.getY(i - nr), own.getZ(i - nr)], 3 * i);
      else colour.set([m.color.r, m.color.g, m.color.b], 3 * i);
      surface.set([rough, m.metalness, m.envMapIntensity, m === drawn ? 1 : 0], 4 * i);
    }
    for (const i of geo.index?.array ?? []) index.push(nr + i);
    nr += position.count;
    geo.dispose();
  }
  const together = new THREE.BufferGeometry();
  together.setAttribute('position', new THREE.BufferAttribute(place, 3));
  together.setAttribute('normal', new THREE.BufferAttribute(normals, 3));
  together.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
  together.setAttribute('stofKleur', new THREE.BufferAttribute(colour, 3));
  together.setAttribute('stof', new THREE.BufferAttribute(surface, 4));
  together.setIndex(index);
  together.computeBoundingSphere();
  group.clear();
  const mesh = new THREE.Mesh(together, material);
  mesh.receiveShadow = true;
  group.add(mesh);
  return together;
}
