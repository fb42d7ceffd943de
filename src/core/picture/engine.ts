/**
 * The Engine: renderer, scene, light and camera of the race, and the draws that are hidden by
 * distance.
 */
import * as THREE from 'three';
import { layerOn } from '../base/address';
import { chain } from '../base/chain';
import { guarded, reportFault } from '../base/guard';
import { V3, type Vec3 } from '../base/math';
import { kwaliteit } from '../base/quality';
import type { Theme } from '../base/theme';
import { addRoundRect, canvasTex, radialFill } from '../shapes/canvas';
import { geometry, instances } from '../shapes/geometry';
import { type MeshData, type MeshInstance, splitMesh } from '../shapes/mesh';
import { freeTree, shareMaterial } from '../shapes/release';
import { alikeTogether } from './backdrop';
import { bakeMap } from './bakedmaps';
import { Casters, SHADOW_SQUARE } from './casters';
import { drawQuickly, type PictureCounts } from './quick/quick';
import { openScene, reflectionScene } from './reflection';
import { makeRenderer } from './renderer';
import { exposureOf, gradePicture, onScreen } from './tone';

/** Distance of the shadow camera from the player (m). */
const SHADOW_DISTANCE = 60;
const SUN_DISTANCE = 2300;
/** Small objects beyond this aren't drawn (m). */
const SMALL_SIGHT = 330;
/** Blur of what shiny things mirror, and from where to where they see it (m). */
const REFLECTION = [0.02, 0.1, 6000] as const;
/** Turn of the clouds (rad per millisecond of page time): once in about 30 minutes. */
const CLOUD_TURN = 0.0000035;
/** Least and greatest side of the ground cells into which large meshes are cut (m). */
const CHUNK = 260;
const CHUNK_MAX = 8 * CHUNK;
/**
 * A cell with more triangles than this is cut again: fewer aren't worth a draw of their own. The
 * second is for what is drawn at any distance.
 */
const CHUNK_FULL = 6000;
const CHUNK_FULL_FAR = 10000;
/** So many times as much where draws are scarcer than triangles. */
const FULLER = { laag: 2, middel: 1.6, hoog: 1, ultra: 1 } as const;

/**
 * What moves in the world of the running race: called with the page's time (s) before each picture.
 * A new race empties the list.
 */
export const decorAnim: ((t: number) => void)[] = [];

/** What chooses which things a camera sees, before each picture. A new race empties the list. */
export const sights: ((camera: THREE.Camera) => void)[] = [];

/** What features keep outside the race group; each entry is emptied when a race is cleared. */
const RACE_LISTS: { name: string; clear: () => void }[] = [];

const faultsThisRace = new Set<string>();

/** Hidden at a distance by `render`; one of two marks in the object's user data tells how. */
function distanceHidden(o: THREE.Object3D, eye: THREE.Vector3, limit: number): boolean {
  if (o.userData.klein) {
    const kc: THREE.Vector3 = o.userData.kc;
    return kc.distanceToSquared(eye) < SMALL_SIGHT * SMALL_SIGHT;
  }
  if (!(o instanceof THREE.Mesh)) return true;
  for (const child of o.children) if (child instanceof THREE.InstancedMesh) return true;
  const ball: THREE.Sphere | null =
    o instanceof THREE.InstancedMesh ? o.boundingSphere : o.geometry.boundingSphere;
  if (!ball) return o.visible;
  const away = ball.center.distanceTo(eye) - ball.radius;
  const { zicht = limit, from = -Infinity } = o.userData;
  // A plainer shape takes over where the fine one ends.
  return away >= from && (zicht === Infinity || away < Math.min(limit, zicht));
}

/** Shows what can be seen from a point, and hides the rest. */
function hideFar(e: Engine, eye: THREE.Vector3): void {
  const fog = e.scene.fog;
  if (!(fog instanceof THREE.Fog) || !fog.far) return;
  const limit = fog.far * 1.04;
  for (const o of e._brokken) o.visible = distanceHidden(o, eye, limit);
}

const view = new THREE.Frustum();
const seen = new THREE.Matrix4();

/** What lies beside the picture that is being drawn. */
const aside: THREE.Object3D[] = [];

/**
 * Hides what lies beside the picture. The renderer looks at the ball around each mesh, which for a
 * piece of ground is several times as large as its box. What throws a shadow stays.
 */
function hideAside({ camera, _brokken }: Engine): void {
  camera.updateMatrixWorld();
  view.setFromProjectionMatrix(
    seen.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
  );
  for (const o of _brokken) {
    if (!o.visible || o.castShadow || !o.userData.brok || !(o instanceof THREE.Mesh)) continue;
    if (o instanceof THREE.InstancedMesh) continue;
    const geo: THREE.BufferGeometry = o.geometry;
    if (!geo.boundingBox) geo.computeBoundingBox();
    if (!geo.boundingBox || view.intersectsBox(geo.boundingBox)) continue;
    o.visible = false;
    aside.push(o);
  }
}

/** Shows it again: mirrors look there too. */
function showAside(): void {
  for (const o of aside) o.visible = true;
  aside.length = 0;
}

function chooseSeen(camera: THREE.Camera): void {
  for (const choose of sights) {
    try {
      choose(camera);
    } catch (error) {
      reportFault('choosing what is seen', error, faultsThisRace);
    }
  }
}

/** What shows was chosen for another camera than that of the race. */
let astray = false;

/** Shows what another camera than the race's can see, for a picture taken with it. */
export function showFor(e: Engine, camera: THREE.Camera): void {
  astray = true;
  camera.updateWorldMatrix(true, false);
  hideFar(e, new THREE.Vector3().setFromMatrixPosition(camera.matrixWorld));
  chooseSeen(camera);
}

function hideUnseen(e: Engine): void {
  hideFar(e, e.camera.position);
  hideAside(e);
  astray = false;
}

/** The group of a race. It never moves, or all that stands in it would need its place in each picture. */
const stage = (): THREE.Group => Object.assign(new THREE.Group(), { matrixAutoUpdate: false });

/** Puts all decor that lives by itself where it is at this moment. */
export function moveDecor(): void {
  const now = performance.now() / 1000;
  for (const move of decorAnim) {
    try {
      move(now);
    } catch (error) {
      reportFault(`moving decor ${move.name}`, error, faultsThisRace);
    }
  }
}

/** Draws one frame. Films and show layers lie around it. */
const drawPicture = chain((e: Engine): void => {
  const eye = e.camera.position;
  hideUnseen(e);
  if (e.sky) {
    e.sky.position.copy(eye);
    const clouds: THREE.Object3D | undefined = e.sky.userData.wolken;
    if (clouds) clouds.rotation.y = performance.now() * CLOUD_TURN;
  }
  moveDecor();
  // A mirror among them has looked around from its own place.
  if (astray) hideUnseen(e);
  chooseSeen(e.camera);
  const d = e._sunDir;
  if (d) e.sunSprite.position.set(d[0], d[1], d[2]).multiplyScalar(SUN_DISTANCE).add(eye);
  try {
    if (e.composer) e.composer.render();
    else e.renderer.render(e.scene, e.camera);
  } finally {
    showAside();
  }
});

/** The single layer between the game's mesh records and the 3D renderer. One per page. */
export class Engine {
  readonly renderer: THREE.WebGLRenderer;
  readonly scene = new THREE.Scene();
  readonly camera = new THREE.PerspectiveCamera(62, 1, 0.3, 3200);
  /** the world: vertex colours, matt */
  readonly material: THREE.MeshLambertMaterial;
  /** lamps, windows: vertex colours without light */
  readonly zelfLicht: THREE.MeshBasicMaterial;
  readonly carMaterial: THREE.MeshPhysicalMaterial;
  readonly hemi = new THREE.HemisphereLight(0xffffff, 0x222222, 1.6);
  readonly sun = new THREE.DirectionalLight(0xffffff, 2.3);
  /** what throws shadows in place of what is seen */
  readonly casters: Casters;
  /** how its pictures were drawn, where that can be quicker than the renderer */
  readonly pictures: PictureCounts | null;
  sky: THREE.Group | null = null;
  readonly sunSprite: THREE.Sprite;
  /** 1 x 1 m, flat; each car scales one to its footprint */
  readonly contactShadowGeo: THREE.PlaneGeometry;
  readonly contactShadowMat: THREE.MeshBasicMaterial;
  /** everything that belongs to one race */
  raceGroup = stage();
  /** size last applied by fitCanvases */
  _lastW = 0;
  _lastH = 0;
  _lastDpr = 0;
  /** pieces that `render` may hide at a distance */
  _brokken: THREE.Object3D[] = [];
  /** what shiny things mirror: the theme's sky, or the surroundings of the race */
  envRT: THREE.WebGLRenderTarget | null = null;
  /** the theme's sky while the surroundings are mirrored; lives until the next theme */
  _envOrigineel: THREE.WebGLRenderTarget | null = null;
  /** the theme's sky for open water, once there is any */
  private waterRT: THREE.WebGLRenderTarget | null = null;
  /** the light in force */
  theme: Theme | null = null;
  _sunDir: Vec3 | null = null;
  /** post-processing, when there is any */
  composer: {
    render(): void;
    setSize(w: number, h: number): void;
    setPixelRatio(r: number): void;
  } | null = null;

  constructor(
    canvas: HTMLCanvasElement,
    /** builds the sky of a theme */
    readonly buildSky: (theme: Theme) => THREE.Group,
  ) {
    const q = kwaliteit();
    this.renderer = makeRenderer({
      canvas,
      antialias: true,
      logarithmicDepthBuffer: q === 'hoog' || q === 'ultra',
    });
    this.renderer.setOpaqueSort(alikeTogether);
    this.renderer.shadowMap.enabled = true;
    this.renderer.shadowMap.type = THREE.PCFShadowMap;
    this.casters = new Casters(this.renderer, this.scene);
    this.camera.up.set(0, 1, 0);

    const world = { vertexColors: true, fog: true, side: THREE.DoubleSide };
    this.material = shareMaterial(new THREE.MeshLambertMaterial(world));
    this.zelfLicht = shareMaterial(new THREE.MeshBasicMaterial(world));
    this.carMaterial = shareMaterial(
      new THREE.MeshPhysicalMaterial({
        ...world,
        roughness: 0.34,
        metalness: 0.22,
        clearcoat: 1,
        clearcoatRoughness: 0.06,
        envMapIntensity: 0.95,
      }),
    );

    const { renderer, scene, sun, hemi, casters } = this;
    const materials = [this.material, this.zelfLicht];
    this.pictures = layerOn('snel')
      ? drawQuickly(renderer, scene, { sun, hemi, casters, materials })
      : null;

    this.sun.castShadow = true;
    this.sun.shadow.mapSize.set(1536, 1536);
    this.sun.shadow.bias = -0.0015;
    this.sun.shadow.normalBias = 0.03;
    const view = this.sun.shadow.camera;
    view.near = 1;
    view.far = 90;
    view.left = view.bottom = -SHADOW_SQUARE / 2;
    view.right = view.top = SHADOW_SQUARE / 2;
    this.scene.add(this.hemi, this.sun, this.sun.target);

    this.sunSprite = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map: canvasTex(128, 128, (ctx) =>
          radialFill(ctx, 128, 0, [
            [0, 'rgba(255,255,255,1)'],
            [0.3, 'rgba(255,240,200,0.85)'],
            [1, 'rgba(255,240,200,0)'],
          ]),
        ),
        transparent: true,
        depthWrite: false,
        fog: false,
        blending: THREE.AdditiveBlending,
      }),
    );
    this.sunSprite.scale.setScalar(520);
    this.sunSprite.renderOrder = -1;
    this.scene.add(this.sunSprite);

    this.contactShadowGeo = new THREE.PlaneGeometry(1, 1);
    this.contactShadowGeo.rotateX(-Math.PI / 2);
    this.contactShadowMat = shareMaterial(
      new THREE.MeshBasicMaterial({
        map: canvasTex(128, 128, (ctx) => {
          // Dark under the whole car, and soft around it: boxes of which each darkens a little.
          ctx.fillStyle = 'rgba(0,0,0,0.075)';
          for (let i = 0; i < 24; i++) {
            ctx.beginPath();
            addRoundRect(ctx, 2 + i, 2 + 0.8 * i, 124 - 2 * i, 124 - 1.6 * i, 30 - 0.6 * i);
            ctx.fill();
          }
        }),
        transparent: true,
        depthWrite: false,
        fog: false,
      }),
    );
    this.scene.add(this.raceGroup);
  }

  geometry(m: MeshData): THREE.BufferGeometry {
    return geometry(m);
  }

  mesh(m: MeshData, material: THREE.Material = this.material): THREE.Mesh {
    const o = new THREE.Mesh(geometry(m), material);
    o.castShadow = true;
    o.receiveShadow = true;
    return o;
  }

  instanced(
    m: MeshData,
    copies: readonly MeshInstance[],
    material: THREE.Material = this.material,
  ): THREE.InstancedMesh {
    return instances(geometry(m), material, copies);
  }

  /** Releases the last race and returns the empty group for the next. */
  clearRace(): THREE.Group {
    // A picture that failed halfway may have left the card drawing into a shadow map.
    this.renderer.setRenderTarget(null);
    for (const list of RACE_LISTS) guarded(`clearing ${list.name}`, list.clear);
    decorAnim.length = sights.length = 0;
    faultsThisRace.clear();
    const old = this.raceGroup;
    this.scene.remove(old);
    this._brokken = [];
    this.casters.clear();
    this.raceGroup = stage();
    this.scene.add(this.raceGroup);
    guarded('releasing the last race', () => {
      freeTree(old);
      old.clear();
    });
    return this.raceGroup;
  }

  /** Light, fog, sky, reflections and sun of a theme. */
  setTheme(theme: Theme): void {
    const colour = ([r, g, b]: Vec3) => new THREE.Color(r, g, b);
    const exposure = exposureOf(theme);
    this.renderer.toneMappingExposure = exposure;
    this.scene.fog = new THREE.Fog(
      colour(onScreen(theme.fogCol, exposure)),
      theme.fogNear || 160,
      theme.fogFar || 900,
    );
    this.hemi.color.copy(colour(theme.ambTop));
    this.hemi.groundColor.copy(colour(theme.ambBot));
    this.hemi.intensity = theme.luchtI || 1.6;
    this.sun.color.copy(colour(theme.sunCol));
    this.sun.intensity = theme.zonI || 2.3;
    // Shadows of the moon are soft; as hard as by day they look like patches of asphalt.
    this.sun.shadow.intensity = 1 - 0.6 * Math.min(1, theme.sterren);
    this.sun.position.set(...theme.sunDir).multiplyScalar(120);

    if (this.sky) {
      this.scene.remove(this.sky);
      freeTree(this.sky);
    }
    this.sky = this.buildSky(theme);
    this.scene.add(this.sky);

    this.theme = theme;
    this.waterRT?.dispose();
    this.waterRT = null;
    guarded('reflections of the sky', () => this.captureReflection(theme));
    this.sunSprite.material.color.copy(colour(theme.sunGlow));
    // The sun of a picture has a glow of its own.
    this.sunSprite.visible = !theme.regen && !theme.gfx2;
    this._sunDir = theme.sunDir;
  }

  /** Prefilters the theme's sky into the reflections of the car paint. */
  private captureReflection(theme: Theme): void {
    const scene = reflectionScene(theme, this.buildSky(theme));
    const fresh = bakeMap(this.renderer, scene, ...REFLECTION);
    this.envRT?.dispose();
    this._envOrigineel?.dispose();
    this._envOrigineel = null;
    this.envRT = fresh;
    this.carMaterial.envMap = fresh.texture;
    this.carMaterial.needsUpdate = true;
  }

  /** What open water mirrors. Made for the first that asks: many races have none. */
  waterMap(): THREE.Texture | null {
    const { theme } = this;
    if (theme && !this.waterRT)
      guarded('reflections in water', () => {
        const scene = openScene(theme, this.buildSky(theme));
        this.waterRT = bakeMap(this.renderer, scene, ...REFLECTION);
      });
    return this.waterRT?.texture ?? null;
  }

  /** Page pixels; the canvas's own page size is left alone. */
  resize(w: number, h: number, ratio: number): void {
    const r = ratio || 1;
    const bw = Math.max(1, w);
    const bh = Math.max(1, h);
    this.renderer.setPixelRatio(r);
    this.renderer.setSize(bw, bh, false);
    this.composer?.setPixelRatio(r);
    this.composer?.setSize(bw, bh);
    this.camera.aspect = w / bh;
    this.camera.updateProjectionMatrix();
  }

  /**
   * Moves the shadow camera to a point. It moves by whole texels across the sun's direction, so
   * that shadow edges don't crawl.
   */
  followShadow(focus: Vec3, d: Vec3 | null = this._sunDir): void {
    if (!d) return;
    const view = this.sun.shadow.camera;
    const texel = (view.right - view.left) / this.sun.shadow.mapSize.x;
    const u = V3.norm(V3.cross(Math.abs(d[1]) > 0.99 ? [1, 0, 0] : [0, 1, 0], d));
    const v = V3.cross(d, u);
    const alongU = Math.round(V3.dot(focus, u) / texel) * texel;
    const alongV = Math.round(V3.dot(focus, v) / texel) * texel;
    const alongD = V3.dot(focus, d);
    const target = this.sun.target.position;
    target.set(
      u[0] * alongU + v[0] * alongV + d[0] * alongD,
      u[1] * alongU + v[1] * alongV + d[1] * alongD,
      u[2] * alongU + v[2] * alongV + d[2] * alongD,
    );
    this.sun.position.set(d[0], d[1], d[2]).multiplyScalar(SHADOW_DISTANCE).add(target);
    this.sun.target.updateMatrixWorld();
  }

  render(): void {
    drawPicture(this);
  }
}

/** The page's one Engine; null before the first race. */
export let engine: Engine | null = null;

/** The race's canvas has lost the graphics card: nothing that is drawn now shows. */
export const cardLost = (): boolean => engine?.renderer.getContext().isContextLost() ?? false;

/** Makes the page's Engine, or returns the one there is. */
export function makeEngine(
  canvas: HTMLCanvasElement,
  buildSky: (theme: Theme) => THREE.Group,
): Engine {
  if (!engine) {
    engine = new Engine(canvas, buildSky);
    gradePicture(engine.renderer);
  }
  return engine;
}

/** Pieces of a mesh in ground cells, small where there is much in them. */
const splitIntoChunks = (m: MeshData, cel: number, full: number): MeshData[] =>
  splitMesh(m, cel).flatMap((piece) =>
    piece.i.length > 3 * full && cel > CHUNK ? splitIntoChunks(piece, cel / 2, full) : [piece],
  );

/**
 * Adds a large mesh in ground cells, so that the renderer can skip what is out of sight. With
 * `hideAt` cells are hidden in the fog, or already from that distance (m).
 */
export function voegBrokkenToe(
  e: Engine,
  group: THREE.Object3D,
  m: MeshData,
  material: THREE.Material = e.material,
  castsShadow = false,
  hideAt: boolean | number = false,
): void {
  const cel = typeof hideAt === 'number' ? CHUNK : CHUNK_MAX;
  const full = (hideAt ? CHUNK_FULL : CHUNK_FULL_FAR) * FULLER[kwaliteit()];
  for (const piece of splitIntoChunks(m, cel, full)) {
    const o = e.mesh(piece, material);
    o.castShadow = castsShadow;
    o.geometry.computeBoundingSphere();
    o.userData.brok = true;
    if (hideAt !== true) o.userData.zicht = hideAt || Infinity;
    group.add(o);
  }
}
