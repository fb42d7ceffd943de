/**
 * Pictures that are taken in the running race, for the screens that show them live: what a drone beside
 * the player films, and what follows his car. Small ones, of what is large or near, taken by turns and
 * only while somebody sees such a screen.
 */
import * as THREE from 'three';
import type { RaceModel } from '../../cars/base/types';
import { showFar, showNear } from '../../cars/wheels/wheellod';
import { type Engine, sights } from '../../core/picture/engine';
import { likeCanvas } from '../../core/picture/postprocessing';
import { HEAVY } from '../../core/shapes/lettering';
import { shareMaterial } from '../../core/shapes/release';
import type { CarState, RaceState } from '../../race/model/types';
import { makesOut } from './audience';

/** A live picture shows what is near, up to here, and so large as a share of its distance (m). */
const NEAR = 90;
const LARGE = 0.07;
/** From farther off a screen gets a new picture this often (s), so that none stays black. */
const SELDOM = 1;
/** So many pictures in a row show the same things, unless their camera is suddenly so far off (m). */
const ALIKE = 5;
const JUMP = 40;
/** What makes the land, and the light on its streets, seen at any distance. */
const LAND: ReadonlySet<unknown> = new Set([
  ...['ground', 'horizon', 'sea', 'tree line', 'stunt ground', 'stunt road'],
  ...['city fronts', 'city streets', 'city skyline', 'street lights'],
]);
/** However small they are, these show up to here (m); behind that they are a line. */
const STRETCHES: ReadonlyMap<unknown, number> = new Map([
  ['road', 350],
  ['woods', 500],
]);
/** What nobody makes out in so small a picture. */
const LEFT_OUT: ReadonlySet<unknown> = new Set([
  ...['items', 'gems', 'devil stones', 'catch nets', 'edge lines', 'road marks', 'grass', 'plants'],
  ...['camera flashes', 'loose props', 'heavy decor', 'sharp bends', 'marshals and photographers'],
  ...['pebbles and parasols', 'animals', 'parrots', 'balloons', 'show', 'bunting', 'city signs'],
  ...['flare', 'far villages', 'people', 'festival', 'city festival', 'TV masts'],
  'brand boards',
]);

/** The live picture in screen colours; what is written over it lies in a picture of its own. */
function liveMaterial(map: THREE.Texture, over: THREE.Texture): THREE.MeshBasicMaterial {
  const m = shareMaterial(new THREE.MeshBasicMaterial({ map, toneMapped: false, fog: false }));
  m.onBeforeCompile = (shader) => {
    shader.uniforms.over = { value: over };
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nuniform sampler2D over;')
      .replace(
        '#include <map_fragment>',
        /* glsl */ `
vec4 written = texture2D(over, vMapUv);
vec3 live = sRGBTransferEOTF(vec4(clamp(texture2D(map, vMapUv).rgb, 0.0, 1.0), 1.0)).rgb;
diffuseColor.rgb = mix(live, written.rgb, written.a);`,
      );
  };
  m.customProgramCacheKey = () => 'live picture';
  return m;
}

/** Writes "LIVE" into the upper left corner of what lies over a live picture, 512 px wide. */
export function markLive(c: CanvasRenderingContext2D): void {
  c.fillStyle = 'rgba(0,0,0,0.55)';
  c.fillRect(12, 12, 118, 34);
  c.fillStyle = '#ef4444';
  c.beginPath();
  c.arc(32, 29, 8, 0, 7);
  c.fill();
  c.fillStyle = '#ffffff';
  c.font = `400 22px ${HEAVY}`;
  c.textBaseline = 'middle';
  c.textAlign = 'left';
  c.fillText('LIVE', 48, 30);
}

/** What is hidden while a live picture is taken, and the cars that are shown plainly. */
const hidden: THREE.Object3D[] = [];
const plain: RaceModel[] = [];

function hide(o: THREE.Object3D): void {
  if (!o.visible) return;
  o.visible = false;
  hidden.push(o);
}

const middle = new THREE.Vector3();

const isGlow = (o: THREE.Object3D): boolean =>
  (o instanceof THREE.Mesh || o instanceof THREE.Points) &&
  o.material.transparent &&
  !o.material.depthWrite;

/** Whether a draw is of things that are large from here and no farther off than `reach`. */
function isLarge(o: THREE.Object3D, eye: THREE.Vector3, reach: number, large: number): boolean {
  if (!(o instanceof THREE.Mesh)) return true;
  const geo: THREE.BufferGeometry = o.geometry;
  if (!geo.boundingSphere) geo.computeBoundingSphere();
  const one = geo.boundingSphere;
  const all = o instanceof THREE.InstancedMesh ? o.boundingSphere : one;
  if (!one || !all) return true;
  const away = middle.copy(all.center).applyMatrix4(o.matrixWorld).distanceTo(eye) - all.radius;
  return away <= reach && one.radius >= large * away;
}

/**
 * Adds a thing to what is worth its draw. What is hidden now may show in the next picture, such as the
 * plainer one of two shapes.
 */
function choose(o: THREE.Object3D, eye: THREE.Vector3, chosen: THREE.Object3D[]): void {
  const part: unknown = o.userData.part ?? o.name;
  if (LAND.has(part)) {
    chosen.push(o);
    return;
  }
  if (LEFT_OUT.has(part) || isGlow(o)) return;
  const stretch = STRETCHES.get(part);
  const reach = stretch ?? NEAR;
  const large = stretch ? 0 : LARGE;
  // Copies of a shape: what chooses among them isn't drawn itself.
  if (o instanceof THREE.InstancedMesh && o.children.length > 0) {
    for (const drawn of o.children) if (isLarge(drawn, eye, reach, large)) chosen.push(drawn);
  } else if (isLarge(o, eye, reach, large)) chosen.push(o);
}

const view = new THREE.Frustum();
const seen = new THREE.Matrix4();

/**
 * Whether a thing lies beside the picture. The renderer looks at the ball around it, which for a long piece
 * of road is many times as large as its box.
 */
function isAside(o: THREE.Object3D): boolean {
  if (!o.userData.brok || !(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh)
    return false;
  const geo: THREE.BufferGeometry = o.geometry;
  if (!geo.boundingBox) geo.computeBoundingBox();
  return !!geo.boundingBox && !view.intersectsBox(geo.boundingBox);
}

/** What one picture shows. */
const inPicture: THREE.Object3D[] = [];

/** Draws a car plainly, a rival also without the light around him. */
function drawPlainly({ group, model, isPlayer }: CarState): void {
  if (!group) return;
  if (model && showFar(model)) plain.push(model);
  if (!isPlayer) for (const o of group.children) if (isGlow(o)) hide(o);
  group.updateMatrixWorld();
}

type Screen = THREE.Mesh<THREE.PlaneGeometry>;

/** One live picture. */
export class LiveFeed {
  readonly camera: THREE.PerspectiveCamera;
  readonly material: THREE.MeshBasicMaterial;
  private readonly target: THREE.WebGLRenderTarget;
  /** what it shows of the race's things, from where that was chosen, and for how many pictures more */
  private readonly chosen: THREE.Object3D[] = [];
  private readonly from = new THREE.Vector3();
  private alike = 0;
  /** the screens of this race that show it */
  readonly screens: Screen[] = [];
  /** since the last picture (s) */
  age = Infinity;
  /** a screen was drawn since then */
  watched = false;
  /** the card has had no picture yet */
  private empty = true;

  constructor(
    [wide, high]: readonly [number, number],
    fov: number,
    /** time between two pictures (s) */
    readonly every: number,
    /** puts the camera in its place; false when there is nothing to film */
    private readonly aim: (camera: THREE.PerspectiveCamera, race: RaceState) => boolean,
    over: THREE.Texture,
  ) {
    this.target = new THREE.WebGLRenderTarget(wide, high, { type: THREE.HalfFloatType });
    likeCanvas(this.target);
    this.camera = new THREE.PerspectiveCamera(fov, wide / high, 0.5);
    this.material = liveMaterial(this.target.texture, over);
  }

  /** Another race: its screens join anew. */
  begin(): void {
    this.screens.length = 0;
    this.age = Infinity;
    this.watched = false;
    this.forget();
  }

  /** Lets go of the things of a race. */
  forget(): void {
    this.chosen.length = this.alike = 0;
  }

  /** Lets a screen show it. */
  join(screen: Screen): void {
    screen.material = this.material;
    const eye = new THREE.Vector3();
    const { width } = screen.geometry.parameters;
    screen.onBeforeRender = (_r, _s, camera) => {
      screen.worldToLocal(eye.setFromMatrixPosition(camera.matrixWorld));
      if (this.age > SELDOM || makesOut(eye.length(), eye.z, width)) this.watched = true;
    };
    // One that is seen from behind isn't worth a draw.
    sights.push(({ matrixWorld }) => {
      const before = screen.worldToLocal(eye.setFromMatrixPosition(matrixWorld)).z > 0;
      // Small ones are hidden by their distance too.
      if (!before || !screen.userData.klein) screen.visible = before;
    });
    this.screens.push(screen);
  }

  /**
   * Takes the picture, without one thing. Of what stands around the player it shows what his own last
   * picture was chosen from.
   */
  take(race: RaceState, e: Engine, without: THREE.Object3D | null): void {
    const { camera, chosen, target } = this;
    if (!this.aim(camera, race)) return;
    const { renderer, scene, sky, raceGroup } = e;
    // All programs would have to be told of another distance, and then again for the player's picture.
    if (camera.far !== e.camera.far) {
      camera.far = e.camera.far;
      camera.updateProjectionMatrix();
    }
    if (this.alike-- <= 0 || this.from.distanceTo(camera.position) > JUMP) {
      this.from.copy(camera.position);
      this.alike = ALIKE - 1;
      chosen.length = 0;
      for (const o of raceGroup.children) choose(o, camera.position, chosen);
    }
    view.setFromProjectionMatrix(
      seen.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
    // Some may have gone since.
    for (const o of chosen) if (o.parent && !isAside(o)) inPicture.push(o);
    sky?.position.copy(camera.position);
    sky?.updateMatrixWorld();
    const before = renderer.getRenderTarget();
    const { autoUpdate } = renderer.shadowMap;
    const { children } = raceGroup;
    renderer.shadowMap.autoUpdate = false;
    // All others are where they were.
    scene.matrixWorldAutoUpdate = false;
    raceGroup.children = inPicture;
    try {
      if (without) hide(without);
      for (const o of this.screens) hide(o);
      hide(e.sunSprite);
      for (const o of scene.children) if (LEFT_OUT.has(o.name)) hide(o);
      for (const car of race.cars) drawPlainly(car);
      renderer.setRenderTarget(target);
      renderer.render(scene, camera);
    } finally {
      raceGroup.children = children;
      scene.matrixWorldAutoUpdate = true;
      renderer.setRenderTarget(before);
      renderer.shadowMap.autoUpdate = autoUpdate;
      for (const o of hidden) o.visible = true;
      for (const model of plain) showNear(model);
      hidden.length = plain.length = inPicture.length = 0;
    }
    this.age = 0;
    this.watched = false;
    // Screens that were drawn before it would go on showing nothing.
    if (this.empty) this.material.needsUpdate = true;
    this.empty = false;
  }

  /** Gives back what a lost card held; the next picture draws into the same target. */
  free(): void {
    this.target.dispose();
    this.empty = true;
  }
}
