/**
 * What throws a shadow without being seen: coarser shapes in place of those in the picture. They
 * join the scene only while the shadow map is drawn.
 */
import * as THREE from 'three';
import { shadowMapSize } from './quality';
import { freeTree, shareMaterial } from './release';
import { plainer } from './simplify';

/** Side of the square around the player that gets shadows (m). */
export const SHADOW_SQUARE = 68;
/** A shadow may be off by so many texels of its map, and by no more than so much (m). */
const TEXELS_OFF = 1.6;
const MOST_OFF = 0.1;
/** The same for the shadow of a car, which everybody looks at (m). */
const CAR_OFF = 0.03;
/** Shapes with fewer triangles than this throw their own shadow. */
const PLAIN = 40;
/** In shapes with more triangles than this small parts run together. */
const BUSY = 800;

/**
 * The shape that throws the shadow of a thing: coarser, as far as the shadow map can't tell. Who
 * knows a better one leaves it in the shape's `userData.shadow`.
 */
export function shadowShape(geo: THREE.BufferGeometry): THREE.BufferGeometry {
  const own: unknown = geo.userData.shadow;
  if (own instanceof THREE.BufferGeometry) return own;
  const triangles = (geo.index?.count ?? geo.attributes.position.count) / 3;
  if (triangles < PLAIN) return geo;
  const error = Math.min(MOST_OFF, (TEXELS_OFF * SHADOW_SQUARE) / shadowMapSize());
  return plainer(geo, error, { outline: true, grain: triangles > BUSY ? 0.6 * error : undefined });
}

/** The same for a car. Its colours don't matter, so all cars of a type share it. */
export const carShadowShape = (geo: THREE.BufferGeometry): THREE.BufferGeometry =>
  plainer(geo, CAR_OFF, { outline: true });

/** Four readings between which a shadow's edge runs softly. */
const SOFT_EDGE = /* glsl */ `
vec2 texel = shadowCoord.xy * shadowMapSize - 0.5;
ivec2 at = ivec2(floor(texel));
vec2 part = fract(texel);
vec4 lit = step(shadowCoord.z, vec4(
  texelFetch(shadowMap, at, 0).r, texelFetch(shadowMap, at + ivec2(1, 0), 0).r,
  texelFetch(shadowMap, at + ivec2(0, 1), 0).r, texelFetch(shadowMap, at + 1, 0).r));
shadow = mix(mix(lit.x, lit.y, part.x), mix(lit.z, lit.w, part.x), part.y);
`;

/**
 * Gives the renderer's plainest shadows a soft edge. They take a third of the work of its fine ones
 * at every pixel, in the shadow or not. Once, before anything is drawn.
 */
export function installPlainShadows(): void {
  const { shadowmap_pars_fragment: text } = THREE.ShaderChunk;
  const begin = text.indexOf('float depth = texture2D( shadowMap, shadowCoord.xy ).r;');
  const end = text.indexOf('#endif', begin) + '#endif'.length;
  if (begin < 0) return;
  THREE.ShaderChunk.shadowmap_pars_fragment = text.slice(0, begin) + SOFT_EDGE + text.slice(end);
}

/** Whether an object and everything it hangs from are shown. */
function shown(o: THREE.Object3D | null): boolean {
  for (let up = o; up; up = up.parent) if (!up.visible) return false;
  return true;
}

export class Casters {
  private readonly group = new THREE.Group();
  private readonly standIns: { caster: THREE.Mesh; of: THREE.Mesh }[] = [];
  private readonly unseen = shareMaterial(new THREE.MeshBasicMaterial({ side: THREE.DoubleSide }));

  constructor(
    private readonly renderer: THREE.WebGLRenderer,
    private readonly scene: THREE.Scene,
  ) {
    this.attach();
  }

  /** Joins the drawing of shadows; once more after a lost card, when the renderer begins anew. */
  attach(): void {
    const { scene } = this;
    const { shadowMap } = this.renderer;
    const draw = shadowMap.render.bind(shadowMap);
    shadowMap.render = (lights, drawn, camera) => {
      if (drawn !== scene) {
        draw(lights, drawn, camera);
        return;
      }
      for (const { caster, of } of this.standIns) caster.visible = shown(of);
      scene.children.push(this.group);
      try {
        draw(lights, drawn, camera);
      } finally {
        scene.children.pop();
      }
    };
  }

  /** A shape whose places are those of the world. */
  add(shape: THREE.BufferGeometry): THREE.Mesh {
    const caster = new THREE.Mesh(shape, this.unseen);
    caster.castShadow = true;
    this.group.add(caster);
    return caster;
  }

  /** Lets a coarser shape throw the shadow of a mesh, wherever that goes. */
  standIn(of: THREE.Mesh, shape: THREE.BufferGeometry): void {
    of.castShadow = false;
    const caster = this.add(shape);
    caster.matrixWorld = of.matrixWorld;
    this.standIns.push({ caster, of });
  }

  /** Frees the graphics card's copies; the shapes stay. */
  free(): void {
    freeTree(this.group);
  }

  clear(): void {
    this.free();
    this.group.clear();
    this.standIns.length = 0;
  }
}
