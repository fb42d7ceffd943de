/**
 * Draws whole pictures of the race without the renderer, which looks at each thing several times: for its
 * place, for its shadow, for its numbers on the card. Nearly every picture holds only what was drawn
 * before. A few solid things that are new or have changed are left to the renderer; when there are more,
 * or one sees through them, it draws the whole picture.
 */
import * as THREE from 'three';
import { alikeTogether, farFirst, type Drawn as Ordered } from './backdrop';
import type { Casters } from './casters';
import {
  type Drawn,
  dressShadow,
  farOf,
  isEmpty,
  isShown,
  type Part,
  type Redraw,
  type Seen,
  type Shown,
} from './redraw';
import { placeHidden, placeOne } from './scene';
import type { TellValues } from './sharedvalues';

/** One draw of a picture. */
interface Item extends Ordered {
  object: Shown;
  part: Part;
  drawn: Drawn;
}

/** A list whose entries serve again in the next picture, and no longer: they hold on to a whole world. */
class Items {
  readonly list: Item[] = [];
  private readonly spare: Item[] = [];

  clear(): void {
    this.spare.length = 0;
    for (const item of this.list) this.spare.push(item);
    this.list.length = 0;
  }

  add(object: Shown, part: Part, drawn: Drawn, groupOrder: number, z: number): void {
    const item = this.spare.pop() ?? ({} as Item);
    item.object = object;
    item.part = part;
    item.drawn = drawn;
    item.id = object.id;
    item.material = drawn.material ?? drawn.look.material;
    item.materialVariant = object instanceof THREE.InstancedMesh ? 2 : 0;
    item.groupOrder = groupOrder;
    item.renderOrder = object.renderOrder;
    item.z = z;
    this.list.push(item);
  }
}

/** The renderer draws the far side of such things first, and then the near one. */
const drawnTwice = ({ transparent, side, forceSinglePass }: THREE.Material): boolean =>
  transparent && side === THREE.DoubleSide && !forceSinglePass;

/** The renderer draws so many things at most before it's better off with the whole picture. */
const MOST_FRESH = 12;

const ORIGIN = new THREE.Matrix4();
const plainWay = THREE.Object3D.prototype.onBeforeRender;

const lies = (still: boolean): Seen => ({
  still,
  place: new THREE.Matrix4(),
  turn: new THREE.Matrix3(),
  far: 0,
});

const NOWHERE = new THREE.Vector3();
const middle = new THREE.Vector3();

/** The ball around a thing that the renderer sorts it by. */
function ballOf(o: Exclude<Shown, THREE.Sprite>): THREE.Sphere | null {
  const own = o instanceof THREE.InstancedMesh || 'boundingSphere' in o ? o : o.geometry;
  if (!own.boundingSphere && 'computeBoundingSphere' in own) own.computeBoundingSphere();
  return own.boundingSphere instanceof THREE.Sphere ? own.boundingSphere : null;
}

/** How far into a picture the middle of a thing lies; less than 0 behind the camera. */
function depthOf(o: Shown, picture: THREE.Matrix4): number {
  if (o instanceof THREE.Sprite) middle.setFromMatrixPosition(o.matrixWorld);
  else middle.copy(ballOf(o)?.center ?? NOWHERE).applyMatrix4(o.matrixWorld);
  const { elements: e } = picture;
  return e[2] * middle.x + e[6] * middle.y + e[10] * middle.z + e[14];
}

export interface ShortWay {
  redraw: Redraw;
  tell: TellValues;
  sun: THREE.DirectionalLight;
  casters?: Casters;
}

/** Lets a renderer be left out wherever it can be. After everything else that changes how it draws. */
export function goShortWay(
  r: THREE.WebGLRenderer,
  scene: THREE.Scene,
  { redraw, tell, sun, casters }: ShortWay,
): void {
  const { render } = r;
  const solid = new Items();
  const clear = new Items();
  const casting = new Items();
  /** what the renderer draws after all other solid things */
  const fresh: Shown[] = [];
  /** what may throw a shadow, in the picture or beside it */
  const throwing: Shown[] = [];
  const frustum = new THREE.Frustum();
  const inPicture = new THREE.Matrix4();
  /** a thing that stands where it was made, as nearly all do */
  const still = lies(true);
  const moved = lies(false);
  let camera: THREE.Camera = new THREE.Camera();

  /** Leaves a thing to the renderer; false when that must draw everything. */
  const leave = (o: Shown, { transparent }: THREE.Material): boolean => {
    if (fresh.at(-1) !== o) fresh.push(o);
    return !transparent && fresh.length <= MOST_FRESH;
  };

  const takePart = (o: Shown, m: THREE.Material, part: Part, order: number, z: number): boolean => {
    if (!m.visible || isEmpty(o.geometry, part)) return true;
    const drawn = drawnTwice(m) ? undefined : redraw.find(o, part, false);
    if (!drawn) return leave(o, m);
    (m.transparent ? clear : solid).add(o, part, drawn, order, z);
    return true;
  };

  const take = (o: Shown, order: number): boolean => {
    if (o.castShadow) throwing.push(o);
    if (o.frustumCulled && !o.intersectsFrustum(frustum)) return true;
    const z = depthOf(o, inPicture);
    const { material, geometry } = o;
    if (!Array.isArray(material)) return takePart(o, material, null, order, z);
    return geometry.groups.every((part) => {
      const own = material[part.materialIndex ?? 0];
      return !own || takePart(o, own, part, order, z);
    });
  };

  /**
   * Puts a thing that shows and what hangs from it in their places, and gathers what they draw; false when
   * the renderer must do it.
   */
  const gather = (o: THREE.Object3D, order: number, force: boolean): boolean => {
    if (!o.visible) {
      if (force) o.matrixWorldNeedsUpdate = true;
      return true;
    }
    const moved = placeOne(o, force);
    let own = order;
    if (o.layers.test(camera.layers)) {
      if (o instanceof THREE.Group) own = o.renderOrder;
      else if (isShown(o) && !take(o, own)) return false;
    }
    const { children } = o;
    for (let k = 0; k < children.length; k++) if (!gather(children[k], own, moved)) return false;
    return true;
  };

  const throwsShadow = (o: Shown): boolean => {
    if (o instanceof THREE.Sprite || !o.castShadow) return true;
    if (o.frustumCulled && !o.intersectsFrustum(sun.shadow.getFrustum())) return true;
    const { material, geometry } = o;
    const parts = Array.isArray(material) ? geometry.groups : [null];
    return parts.every((part) => {
      const own = Array.isArray(material) ? material[part?.materialIndex ?? 0] : material;
      if (!own?.visible || isEmpty(geometry, part)) return true;
      const drawn = redraw.find(o, part, true);
      if (drawn) casting.add(o, part, drawn, 0, 0);
      return !!drawn;
    });
  };

  const gatherCasters = (o: THREE.Object3D): boolean =>
    !o.visible || ((!isShown(o) || throwsShadow(o)) && o.children.every(gatherCasters));

  /** Whether this picture needs the sun's shadows anew. */
  const shadowsMove = ({ enabled, autoUpdate, needsUpdate } = r.shadowMap): boolean =>
    enabled && sun.visible && sun.castShadow && (autoUpdate || needsUpdate);

  const gatherShadows = (): boolean => {
    const { map, mapSize } = sun.shadow;
    if (!(map instanceof THREE.WebGLRenderTarget)) return false;
    if (map.width !== mapSize.x || map.height !== mapSize.y) return false;
    if (casters) casters.choose(sun);
    else sun.shadow.updateMatrices(sun);
    return throwing.every(throwsShadow) && (!casters || gatherCasters(casters.group));
  };

  const placeFor = (view: THREE.Camera): void => {
    still.place.copy(view.matrixWorldInverse);
    still.turn.getNormalMatrix(still.place);
    still.far = moved.far = farOf(view);
    tell(view);
  };

  const show = ({ object, part, drawn }: Item, view: THREE.Camera): void => {
    if (object.matrixWorld.equals(ORIGIN)) {
      redraw.draw(drawn, object, part, still);
      return;
    }
    moved.place.multiplyMatrices(view.matrixWorldInverse, object.matrixWorld);
    moved.turn.getNormalMatrix(moved.place);
    redraw.draw(drawn, object, part, moved);
  };

  const drawShadows = (): void => {
    const { shadow } = sun;
    if (shadow.map instanceof THREE.WebGLRenderTarget) r.setRenderTarget(shadow.map);
    r.clear();
    placeFor(shadow.camera);
    for (const item of casting.list) {
      dressShadow(item.drawn);
      show(item, shadow.camera);
    }
    r.setRenderTarget(null);
    shadow.needsUpdate = r.shadowMap.needsUpdate = false;
  };

  /** Draws things in their order; false when one changes just then, which only the renderer can follow. */
  const drawAll = ({ list }: Items): boolean => {
    for (let k = 0; k < list.length; k++) {
      const { object, drawn, material, part } = list[k];
      if (object.onBeforeRender !== plainWay) {
        object.onBeforeRender(r, scene, camera, object.geometry, material, part as never);
        if (!redraw.stillHolds(drawn, object)) {
          if (leave(object, material)) continue;
          return false;
        }
      }
      show(list[k], camera);
    }
    return true;
  };

  /** Lets the renderer draw what is left to it into the picture, as if there were nothing else. */
  const drawFresh = (): void => {
    if (fresh.length === 0) return;
    const { children } = scene;
    const { info, shadowMap, autoClear } = r;
    const { autoReset } = info;
    const { autoUpdate } = shadowMap;
    const hung = fresh.map((o) => o.children);
    redraw.end();
    try {
      for (const o of fresh) o.children = [];
      scene.children = [...children.filter((o) => o instanceof THREE.Light), ...fresh];
      info.autoReset = shadowMap.autoUpdate = r.autoClear = false;
      render.call(r, scene, camera);
    } finally {
      scene.children = children;
      fresh.forEach((o, k) => {
        o.children = hung[k];
      });
      info.autoReset = autoReset;
      shadowMap.autoUpdate = autoUpdate;
      r.autoClear = autoClear;
      redraw.begin();
    }
  };

  const background = new THREE.Color();

  /** False when only the renderer can follow. */
  const drawPicture = (): boolean => {
    const { buffers } = r.state;
    r.info.render.frame++;
    if (r.info.autoReset) r.info.reset();
    if (shadowsMove()) drawShadows();
    placeFor(camera);
    r.setClearColor(r.getClearColor(background), r.getClearAlpha());
    buffers.depth.setTest(true);
    buffers.depth.setMask(true);
    buffers.color.setMask(true);
    if (r.autoClear) r.clear(r.autoClearColor, r.autoClearDepth, r.autoClearStencil);
    let whole = drawAll(solid);
    if (whole) {
      drawFresh();
      whole = drawAll(clear);
    }
    buffers.depth.setTest(true);
    buffers.depth.setMask(true);
    buffers.color.setMask(true);
    r.state.setPolygonOffset(false);
    return whole;
  };

  /** Draws the picture; false when that takes the renderer. */
  const goes = (): boolean => {
    for (const items of [solid, clear, casting]) items.clear();
    throwing.length = fresh.length = 0;
    placeHidden(scene);
    camera.updateMatrixWorld();
    inPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    frustum.setFromProjectionMatrix(inPicture);
    if (!gather(scene, 0, false) || (shadowsMove() && !gatherShadows())) return false;
    solid.list.sort(alikeTogether);
    clear.list.sort(farFirst);
    return drawPicture();
  };

  r.render = (drawn, view) => {
    const plain = drawn === scene && !view.parent && !scene.overrideMaterial && !scene.background;
    if (plain && !r.getRenderTarget() && !r.getContext().isContextLost()) {
      camera = view;
      redraw.begin();
      try {
        if (goes()) return;
      } finally {
        redraw.end();
      }
    }
    render.call(r, drawn, view);
  };
}
