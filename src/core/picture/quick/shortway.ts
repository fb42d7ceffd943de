/**
 * Draws whole pictures of the race without the renderer, which looks at each thing several times: for its
 * place, for its shadow, for its numbers on the card. Nearly every picture holds only what was drawn
 * before. A few solid things that are new or have changed are left to the renderer; when there are more,
 * or one sees through them, it draws the whole picture.
 */
import * as THREE from 'three';
import { alikeTogether, type Drawn, farFirst } from '../backdrop';
import type { Casters } from '../casters';
import {
  type DrawnThing,
  dressShadow,
  farOf,
  type GroupPart,
  isEmpty,
  isShown,
  type Redraw,
  type Seen,
  type Shown,
} from './redraw';
import { placeHidden, placeOne } from './scene';
import type { TellValues } from './sharedvalues';

/** One draw of a picture. */
interface Item extends Drawn {
  object: Shown;
  part: GroupPart;
  drawn: DrawnThing;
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

  add(object: Shown, part: GroupPart, drawn: DrawnThing, groupOrder: number, z: number): void {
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

/** What a thing is called: by itself, or by the part of the world to which it belongs. */
function nameOf(o: THREE.Object3D): string {
  for (let up: THREE.Object3D | null = o; up; up = up.parent) {
    const part: unknown = up.userData.part;
    if (up.name || typeof part === 'string') return up.name || String(part);
  }
  return o.type;
}

export interface ShortWayParts {
  redraw: Redraw;
  tell: TellValues;
  sun: THREE.DirectionalLight;
  casters?: Casters;
  /** lets the renderer draw a picture all by itself */
  drawWhole: (scene: THREE.Scene, camera: THREE.Camera) => void;
}

export class ShortWay {
  private readonly solid = new Items();
  private readonly clear = new Items();
  private readonly casting = new Items();
  /** what the renderer draws after all other solid things */
  private readonly fresh: Shown[] = [];
  /** what may throw a shadow, in the picture or beside it */
  private readonly throwing: Shown[] = [];
  private readonly frustum = new THREE.Frustum();
  private readonly inPicture = new THREE.Matrix4();
  private readonly background = new THREE.Color();
  /** a thing that stands where it was made, as nearly all do */
  private readonly still = lies(true);
  private readonly moved = lies(false);
  private camera: THREE.Camera = new THREE.Camera();
  /** why only the renderer can draw this picture */
  private reason = '';

  constructor(
    private readonly r: THREE.WebGLRenderer,
    private readonly scene: THREE.Scene,
    private readonly parts: ShortWayParts,
  ) {}

  /** Draws a picture of the scene; answers why that takes the renderer, or nothing when it's done. */
  draw(camera: THREE.Camera): string {
    const { scene, parts, r } = this;
    if (camera.parent) return 'the camera stands in the scene';
    if (scene.overrideMaterial || scene.background) return 'the scene is drawn otherwise';
    if (r.getContext().isContextLost()) return 'the card is lost';
    this.camera = camera;
    this.reason = '';
    parts.redraw.begin();
    try {
      if (this.gatherAll() && this.drawPicture()) return '';
    } finally {
      parts.redraw.end();
    }
    return this.reason;
  }

  /** Finds out what the picture shows; false when the renderer must do it. */
  private gatherAll(): boolean {
    const { solid, clear, casting, camera, inPicture, scene } = this;
    for (const items of [solid, clear, casting]) items.clear();
    this.throwing.length = this.fresh.length = 0;
    placeHidden(scene);
    camera.updateMatrixWorld();
    inPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    this.frustum.setFromProjectionMatrix(inPicture);
    if (!this.gather(scene, 0, false)) return false;
    if (this.shadowsMove() && !this.gatherShadows()) return false;
    solid.list.sort(alikeTogether);
    clear.list.sort(farFirst);
    return true;
  }

  /**
   * Puts a thing that shows and what hangs from it in their places, and gathers what they draw; false when
   * the renderer must do it.
   */
  private gather(o: THREE.Object3D, order: number, force: boolean): boolean {
    if (!o.visible) {
      if (force) o.matrixWorldNeedsUpdate = true;
      return true;
    }
    const moved = placeOne(o, force);
    let own = order;
    if (o.layers.test(this.camera.layers)) {
      if (o instanceof THREE.Group) own = o.renderOrder;
      else if (isShown(o) && !this.take(o, own)) return false;
    }
    const { children } = o;
    for (let k = 0; k < children.length; k++)
      if (!this.gather(children[k], own, moved)) return false;
    return true;
  }

  private take(o: Shown, order: number): boolean {
    if (o.castShadow) this.throwing.push(o);
    if (o.frustumCulled && !o.intersectsFrustum(this.frustum)) return true;
    const z = depthOf(o, this.inPicture);
    const { material, geometry } = o;
    if (!Array.isArray(material)) return this.takePart(o, material, null, order, z);
    return geometry.groups.every((part) => {
      const own = material[part.materialIndex ?? 0];
      return !own || this.takePart(o, own, part, order, z);
    });
  }

  private takePart(
    o: Shown,
    m: THREE.Material,
    part: GroupPart,
    order: number,
    z: number,
  ): boolean {
    if (!m.visible || isEmpty(o.geometry, part)) return true;
    const drawn = drawnTwice(m) ? undefined : this.parts.redraw.find(o, part, false);
    if (!drawn) return this.leave(o, m);
    (m.transparent ? this.clear : this.solid).add(o, part, drawn, order, z);
    return true;
  }

  /** Leaves a thing to the renderer; false when that must draw everything. */
  private leave(o: Shown, { transparent }: THREE.Material): boolean {
    const { fresh } = this;
    if (fresh.at(-1) !== o) fresh.push(o);
    if (transparent) this.reason = `new, and one sees through it: ${nameOf(o)}`;
    else if (fresh.length > MOST_FRESH) this.reason = `too much is new, the last: ${nameOf(o)}`;
    return !this.reason;
  }

  /** Whether this picture needs the sun's shadows anew. */
  private shadowsMove(): boolean {
    const { enabled, autoUpdate, needsUpdate } = this.r.shadowMap;
    const { sun } = this.parts;
    return enabled && sun.visible && sun.castShadow && (autoUpdate || needsUpdate);
  }

  private gatherShadows(): boolean {
    const { sun, casters } = this.parts;
    const { map, mapSize } = sun.shadow;
    if (
      !(map instanceof THREE.WebGLRenderTarget) ||
      map.width !== mapSize.x ||
      map.height !== mapSize.y
    ) {
      this.reason = 'the shadows have another size';
      return false;
    }
    if (casters) casters.choose(sun);
    else sun.shadow.updateMatrices(sun);
    const { throwing } = this;
    for (let k = 0; k < throwing.length; k++) if (!this.throwsShadow(throwing[k])) return false;
    return !casters || this.gatherCasters(casters.group);
  }

  private gatherCasters(o: THREE.Object3D): boolean {
    if (!o.visible) return true;
    if (isShown(o) && !this.throwsShadow(o)) return false;
    const { children } = o;
    for (let k = 0; k < children.length; k++) if (!this.gatherCasters(children[k])) return false;
    return true;
  }

  private throwsShadow(o: Shown): boolean {
    const { redraw, sun } = this.parts;
    if (o instanceof THREE.Sprite || !o.castShadow) return true;
    if (o.frustumCulled && !o.intersectsFrustum(sun.shadow.getFrustum())) return true;
    const { material, geometry } = o;
    const parts = Array.isArray(material) ? geometry.groups : [null];
    return parts.every((part) => {
      const own = Array.isArray(material) ? material[part?.materialIndex ?? 0] : material;
      if (!own?.visible || isEmpty(geometry, part)) return true;
      const drawn = redraw.find(o, part, true);
      if (drawn) this.casting.add(o, part, drawn, 0, 0);
      else this.reason = `a new shadow: ${nameOf(o)}`;
      return !!drawn;
    });
  }

  /** False when only the renderer can follow. */
  private drawPicture(): boolean {
    const { r, camera } = this;
    const { buffers } = r.state;
    r.info.render.frame++;
    if (r.info.autoReset) r.info.reset();
    if (this.shadowsMove()) this.drawShadows();
    this.placeFor(camera);
    r.setClearColor(r.getClearColor(this.background), r.getClearAlpha());
    buffers.depth.setTest(true);
    buffers.depth.setMask(true);
    buffers.color.setMask(true);
    if (r.autoClear) r.clear(r.autoClearColor, r.autoClearDepth, r.autoClearStencil);
    let whole = this.drawAll(this.solid);
    if (whole) {
      this.drawFresh();
      whole = this.drawAll(this.clear);
    }
    buffers.depth.setTest(true);
    buffers.depth.setMask(true);
    buffers.color.setMask(true);
    r.state.setPolygonOffset(false);
    return whole;
  }

  private drawShadows(): void {
    const { r, casting } = this;
    const { shadow } = this.parts.sun;
    if (shadow.map instanceof THREE.WebGLRenderTarget) r.setRenderTarget(shadow.map);
    r.clear();
    this.placeFor(shadow.camera);
    for (const item of casting.list) {
      dressShadow(item.drawn);
      this.show(item, shadow.camera);
    }
    r.setRenderTarget(null);
    shadow.needsUpdate = r.shadowMap.needsUpdate = false;
  }

  private placeFor(view: THREE.Camera): void {
    const { still, moved } = this;
    still.place.copy(view.matrixWorldInverse);
    still.turn.getNormalMatrix(still.place);
    still.far = moved.far = farOf(view);
    this.parts.tell(view);
  }

  private show({ object, part, drawn }: Item, view: THREE.Camera): void {
    const { still, moved } = this;
    const { redraw } = this.parts;
    if (object.matrixWorld.equals(ORIGIN)) {
      redraw.draw(drawn, object, object.geometry, part, still);
      return;
    }
    moved.place.multiplyMatrices(view.matrixWorldInverse, object.matrixWorld);
    moved.turn.getNormalMatrix(moved.place);
    redraw.draw(drawn, object, object.geometry, part, moved);
  }

  /** Draws things in their order; false when one changes just then, which only the renderer can follow. */
  private drawAll({ list }: Items): boolean {
    const { r, scene, camera } = this;
    for (let k = 0; k < list.length; k++) {
      const { object, drawn, material, part } = list[k];
      if (object.onBeforeRender !== plainWay) {
        object.onBeforeRender(r, scene, camera, object.geometry, material, part as never);
        if (!this.parts.redraw.stillHolds(drawn, object)) {
          if (this.leave(object, material)) continue;
          return false;
        }
      }
      this.show(list[k], camera);
    }
    return true;
  }

  /** Lets the renderer draw what is left to it into the picture, as if there were nothing else. */
  private drawFresh(): void {
    const { fresh, r, scene, camera } = this;
    const { redraw, drawWhole } = this.parts;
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
      drawWhole(scene, camera);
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
  }
}
