/**
 * What throws a shadow without being seen: coarser shapes in place of those in the picture. They
 * join the scene only while the shadow map is drawn.
 */
import * as THREE from 'three';
import { shadowMapSize } from '../base/quality';
import { sendFirst } from '../shapes/geometry';
import { type Mosaic, makeMosaics } from '../shapes/mosaic';
import { freeTree, shareMaterial } from '../shapes/release';
import { plainer } from '../shapes/simplify';

/** Side of the square around the player that gets shadows (m). */
export const SHADOW_SQUARE = 68;
/** A shadow may be off by so many texels of its map, and by no more than so much (m). */
const TEXELS_OFF = 1.6;
const MOST_OFF = 0.1;
/** The same for the shadow of a car, which everybody looks at: texels, and at least so much (m). */
const CAR_TEXELS_OFF = 0.7;
const CAR_OFF = 0.03;
/** Side of the tiles of what stands still: little of it lies in the square (m). */
const TILE = 12;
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
export function carShadowShape(geo: THREE.BufferGeometry): THREE.BufferGeometry {
  const error = Math.max(CAR_OFF, (CAR_TEXELS_OFF * SHADOW_SQUARE) / shadowMapSize());
  return plainer(geo, error, { outline: true });
}

/** One reading that weighs its four neighbours: a soft edge. */
const PLAIN_SHADOW = 'shadow = texture(shadowMap, shadowCoord.xyz);';

/** Three of them for a wider edge. They stand still, where the renderer's own ones make grain. */
const FINE_SHADOW = /* glsl */ `
vec2 away = shadowRadius / shadowMapSize;
shadow = (texture(shadowMap, shadowCoord.xyz + vec3(0.0, 0.9 * away.y, 0.0)) +
  texture(shadowMap, shadowCoord.xyz + vec3(-0.8 * away.x, -0.45 * away.y, 0.0)) +
  texture(shadowMap, shadowCoord.xyz + vec3(0.8 * away.x, -0.45 * away.y, 0.0))) / 3.0;
`;

/**
 * Shadows grow faint toward the rim of their map, which moves with the player: where a house throws
 * one over the whole road, its end would run ahead of him as a hard line.
 */
const FAINT_RIM = /* glsl */ `
vec2 rim = abs(shadowCoord.xy - 0.5);
shadow = mix(1.0, shadow,
  saturate(min(5.0 - 10.0 * max(rim.x, rim.y), 12.0 - 12.0 * shadowCoord.z)));
`;

/** A text with everything from one piece to another replaced; as it was when they aren't there. */
function exchange(text: string, from: string, to: string, fresh: string): string {
  const begin = text.indexOf(from);
  const end = text.indexOf(to, begin);
  return begin < 0 || end < 0 ? text : text.slice(0, begin) + fresh + text.slice(end + to.length);
}

/**
 * Shorter shadows in the renderer's shaders: every pixel pays for them, in the shadow or not. Once,
 * before anything is drawn.
 */
export function installPlainShadows(): void {
  const { shadowmap_pars_fragment: own } = THREE.ShaderChunk;
  const fine = exchange(own, 'vec2 texelSize', ') * 0.2;', FINE_SHADOW + FAINT_RIM);
  const plain = 'float depth = texture2D( shadowMap, shadowCoord.xy ).r;';
  THREE.ShaderChunk.shadowmap_pars_fragment = exchange(
    fine,
    plain,
    '#endif',
    PLAIN_SHADOW + FAINT_RIM,
  ).replace(/sampler2D (?=\w*[sS]hadowMap\b)/g, 'sampler2DShadow ');
}

/** Lets a light's map answer whether a point lies in the shadow, as the plain shadows ask. */
function letCompare(shadow: THREE.DirectionalLightShadow): boolean {
  const { map } = shadow;
  if (!map?.depthTexture || map.depthTexture.compareFunction !== null) return false;
  const { width, height } = map;
  map.depthTexture.dispose();
  map.dispose();
  const depth = new THREE.DepthTexture(width, height, THREE.UnsignedIntType);
  depth.compareFunction = THREE.LessEqualCompare;
  depth.minFilter = depth.magFilter = THREE.LinearFilter;
  shadow.map = new THREE.WebGLRenderTarget(width, height, { depthTexture: depth });
  return true;
}

/** Whether an object and everything it hangs from are shown. */
export function shown(o: THREE.Object3D | null): boolean {
  for (let up = o; up; up = up.parent) if (!up.visible) return false;
  return true;
}

/** Moving things that throw the same shadow, in one draw; there are as many as cars in a race at most. */
interface Troop {
  mesh: THREE.InstancedMesh;
  of: THREE.Mesh[];
}
const MOST = 8;

/** What throws shadows is chosen for a square so much wider, until it has moved by that (m). */
const AHEAD = 4;

const ball = new THREE.Sphere();
const place = new THREE.Vector3();

export class Casters {
  readonly group = new THREE.Group();
  private readonly troops: Troop[] = [];
  private mosaics: Mosaic[] = [];
  /** how wide the square was for which it was chosen what stands still; 0 before that */
  private width = 0;
  private readonly view = {
    eye: new THREE.Vector3(),
    frustum: new THREE.Frustum(),
    limit: Infinity,
  };
  private readonly unseen = shareMaterial(new THREE.MeshBasicMaterial({ side: THREE.DoubleSide }));
  /** Copies have a program of their own: the renderer would look for it at every change. */
  private readonly depthOfCopies = shareMaterial(new THREE.MeshDepthMaterial());

  constructor(
    private readonly renderer: THREE.WebGLRenderer,
    private readonly scene: THREE.Scene,
  ) {
    this.attach();
    // The renderer begins anew once it has its card back, and the next picture needs its shadows.
    renderer.domElement.addEventListener('webglcontextrestored', () => this.attach());
  }

  /** Joins the drawing of shadows. */
  private attach(): void {
    const { scene } = this;
    const { shadowMap } = this.renderer;
    const draw = shadowMap.render.bind(shadowMap);
    shadowMap.render = (lights, drawn, camera) => {
      if (drawn !== scene) {
        draw(lights, drawn, camera);
        return;
      }
      const sun = lights.find((l) => l instanceof THREE.DirectionalLight);
      if (sun) this.choose(sun);
      scene.children.push(this.group);
      try {
        draw(lights, drawn, camera);
        let fresh = false;
        for (const l of lights)
          if (l instanceof THREE.DirectionalLight && letCompare(l.shadow)) fresh = true;
        if (!fresh) return;
        // Also while shadows stand still and are drawn only once.
        shadowMap.needsUpdate = true;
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

  /** Draws all that was added together, once the world stands. */
  join(): void {
    const still = this.group.children.filter(
      (o): o is THREE.Mesh => o instanceof THREE.Mesh && !(o instanceof THREE.InstancedMesh),
    );
    this.mosaics = makeMosaics(this.group, still, TILE);
    this.width = 0;
  }

  /** Chooses what can throw a shadow into the map. */
  choose(sun: THREE.DirectionalLight): void {
    const { eye, frustum } = this.view;
    sun.shadow.updateMatrices(sun);
    place.setFromMatrixPosition(sun.matrixWorld);
    const [width] = sun.shadow.camera.projectionMatrix.elements;
    if (this.width !== width || place.distanceTo(eye) > AHEAD) {
      this.width = width;
      eye.copy(place);
      frustum.copy(sun.shadow.getFrustum());
      for (const plane of frustum.planes) plane.constant += AHEAD;
      for (const o of this.mosaics) o.look(this.view);
    }
    const seen = sun.shadow.getFrustum();
    for (const { mesh, of } of this.troops) {
      let n = 0;
      for (const o of of) {
        if (!shown(o)) continue;
        if (mesh.geometry.boundingSphere) ball.copy(mesh.geometry.boundingSphere);
        if (seen.intersectsSphere(ball.applyMatrix4(o.matrixWorld)))
          mesh.setMatrixAt(n++, o.matrixWorld);
      }
      mesh.count = n;
      mesh.visible = n > 0;
      if (n > 0) sendFirst(mesh.instanceMatrix, n);
    }
  }

  /** Lets a coarser shape throw the shadow of a mesh, wherever that goes. */
  standIn(of: THREE.Mesh, shape: THREE.BufferGeometry): void {
    of.castShadow = false;
    const like = this.troops.find(
      (troop) => troop.mesh.geometry === shape && troop.of.length < MOST,
    );
    if (like) {
      like.of.push(of);
      return;
    }
    if (!shape.boundingSphere) shape.computeBoundingSphere();
    const mesh = new THREE.InstancedMesh(shape, this.unseen, MOST);
    mesh.castShadow = true;
    mesh.frustumCulled = false;
    mesh.customDepthMaterial = this.depthOfCopies;
    this.group.add(mesh);
    this.troops.push({ mesh, of: [of] });
  }

  /** Frees the graphics card's copies; the shapes stay. */
  free(): void {
    freeTree(this.group);
  }

  clear(): void {
    this.free();
    this.group.clear();
    this.troops.length = 0;
    this.mosaics = [];
  }
}
