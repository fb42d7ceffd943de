/**
 * Pictures that are taken in the running race, for the screens that show them live: what a drone beside
 * the player films, and what follows his car. Small ones, of what is large or near, taken by turns and
 * only while somebody sees such a screen.
 */
import * as THREE from 'three';
import type { RaceModel } from '../../cars/base/types';
import { showFar, showNear } from '../../cars/wheels/wheellod';
import { type Engine, showFor } from '../../core/picture/engine';
import { likeCanvas } from '../../core/picture/postprocessing';
import { HEAVY } from '../../core/shapes/lettering';
import { shareMaterial } from '../../core/shapes/release';
import type { CarState, RaceState } from '../../race/model/types';

/** From farther off nobody makes out what moves on a screen (m). */
const SIGHT = 420;
/** A live picture shows what is near, up to here, and so large as a share of its distance (m). */
const NEAR = 90;
const LARGE = 0.07;
/** Up to the sky. */
const FAR = 4000;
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
/**
 * What it shows is chosen as from the road: from so near to the car, and so high over it (m), with a
 * wider view.
 */
const CHOOSE = { away: 9, above: 4, wider: 25 };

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

/** What is hidden while a live picture is taken, and the rivals that are shown plainly. */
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

/** Hides a draw of things that are small from here, or farther off than `reach`. */
function hideSmall(o: THREE.Object3D, eye: THREE.Vector3, reach: number, large: number): void {
  if (!(o instanceof THREE.Mesh) || !o.visible) return;
  const geo: THREE.BufferGeometry = o.geometry;
  if (!geo.boundingSphere) geo.computeBoundingSphere();
  const one = geo.boundingSphere;
  const all = o instanceof THREE.InstancedMesh ? o.boundingSphere : one;
  if (!one || !all) return;
  const away = middle.copy(all.center).applyMatrix4(o.matrixWorld).distanceTo(eye) - all.radius;
  if (away > reach || one.radius < large * away) hide(o);
}

/** Draws a rival plainly, without the light around him. */
function drawPlainly({ group, model }: CarState): void {
  if (model && showFar(model)) plain.push(model);
  for (const o of group?.children ?? []) if (isGlow(o)) hide(o);
}

/** Leaves out of the next picture what isn't worth its draw. */
function choose(o: THREE.Object3D, eye: THREE.Vector3): void {
  const part: unknown = o.userData.part ?? o.name;
  if (LAND.has(part)) return;
  if (LEFT_OUT.has(part) || isGlow(o)) {
    hide(o);
    return;
  }
  const stretch = STRETCHES.get(part);
  const reach = stretch ?? NEAR;
  const large = stretch ? 0 : LARGE;
  hideSmall(o, eye, reach, large);
  // Copies of a shape: what chooses among them isn't drawn itself.
  if (o instanceof THREE.InstancedMesh)
    for (const drawn of o.children) hideSmall(drawn, eye, reach, large);
}

/** One live picture. */
export class LiveFeed {
  readonly camera: THREE.PerspectiveCamera;
  readonly material: THREE.MeshBasicMaterial;
  private readonly target: THREE.WebGLRenderTarget;
  private readonly chooser: THREE.PerspectiveCamera;
  /** the screens of this race that show it */
  readonly screens: THREE.Mesh[] = [];
  /** since the last picture (s) */
  age = Infinity;
  /** a screen was drawn since then */
  watched = false;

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
    this.camera = new THREE.PerspectiveCamera(fov, wide / high, 0.5, FAR);
    this.chooser = new THREE.PerspectiveCamera(fov + CHOOSE.wider, wide / high, 0.5, FAR);
    this.material = liveMaterial(this.target.texture, over);
  }

  /** Another race: its screens join anew. */
  begin(): void {
    this.screens.length = 0;
    this.age = Infinity;
    this.watched = false;
  }

  /** Lets a screen show it. */
  join(screen: THREE.Mesh): void {
    screen.material = this.material;
    const eye = new THREE.Vector3();
    screen.onBeforeRender = (_r, _s, camera) => {
      eye.setFromMatrixPosition(camera.matrixWorld);
      screen.worldToLocal(eye);
      const far = eye.length() * screen.matrixWorld.getMaxScaleOnAxis();
      if (eye.z > 0 && far < SIGHT) this.watched = true;
    };
    this.screens.push(screen);
  }

  /** Takes the picture, without some things. */
  take(race: RaceState, e: Engine, without: readonly THREE.Object3D[]): void {
    const { camera, chooser, target } = this;
    const car = race.cars[0].group;
    if (!car || !this.aim(camera, race)) return;
    const { renderer, scene, sky } = e;
    chooser.position.copy(camera.position).sub(car.position);
    chooser.position.clampLength(0, CHOOSE.away).add(car.position);
    chooser.position.y = car.position.y + CHOOSE.above;
    chooser.quaternion.copy(camera.quaternion);
    showFor(e, chooser);
    for (const o of without) hide(o);
    for (const o of this.screens) hide(o);
    hide(e.sunSprite);
    for (const o of e.raceGroup.children) choose(o, camera.position);
    for (const o of scene.children) if (LEFT_OUT.has(o.name)) hide(o);
    for (const rival of race.cars) if (!rival.isPlayer) drawPlainly(rival);
    const before = renderer.getRenderTarget();
    const { autoUpdate } = renderer.shadowMap;
    renderer.shadowMap.autoUpdate = false;
    sky?.position.copy(camera.position);
    try {
      renderer.setRenderTarget(target);
      renderer.clear();
      renderer.render(scene, camera);
    } finally {
      renderer.setRenderTarget(before);
      renderer.shadowMap.autoUpdate = autoUpdate;
      for (const o of hidden) o.visible = true;
      for (const model of plain) showNear(model);
      hidden.length = plain.length = 0;
    }
    this.age = 0;
    this.watched = false;
  }

  /** Gives back what a lost card held; the next picture draws into the same target. */
  free(): void {
    this.target.dispose();
  }
}
