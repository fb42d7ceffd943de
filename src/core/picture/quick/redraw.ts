/**
 * Draws again what was drawn before. For each thing in each picture the renderer finds out which program,
 * values and buffers it needs, though hardly any of that has changed since the last picture. Here it's
 * remembered: a thing like before takes only the card's own calls, and one that did change goes the
 * renderer's long way again.
 */
import * as THREE from 'three';
import { isKept, type Kept, MaterialLook, type Program, type Ready } from './looks';
import { AllSent, type Sent } from './sent';
import type { CardWatch } from './watch';

type Attribute = THREE.BufferAttribute | THREE.InterleavedBufferAttribute;

/** What each corner or copy brings, and the slot in which the program reads it. */
interface Brought {
  name: string;
  attribute: Attribute;
  sent: Sent;
  slot: number;
}

/** How a thing was drawn. */
export interface DrawnThing {
  age: number;
  /** the thing's own material, from which that of its shadow follows */
  material: THREE.Material | undefined;
  look: MaterialLook;
  geometry: THREE.BufferGeometry;
  buffers: WebGLVertexArrayObject | null;
  brought: Brought[];
  /** of copies: they get a program of their own with their first colours */
  colours: unknown;
  index: THREE.BufferAttribute | null;
  indexSent: Sent | null;
  /** triangles, lines or points */
  mode: number;
}

/** How things were drawn; parts of a shape with a material of their own each by itself. */
type Memory = WeakMap<THREE.Object3D | THREE.GeometryGroup, DrawnThing>;

/** Which side of a face throws its shadow. */
const SHADOW_SIDE: Record<THREE.Side, THREE.Side> = {
  [THREE.FrontSide]: THREE.BackSide,
  [THREE.BackSide]: THREE.FrontSide,
  [THREE.DoubleSide]: THREE.DoubleSide,
};

/** Lets a shadow's material, which several things may share, follow that of a thing. */
export function dressShadow({ look, material: own }: DrawnThing): void {
  if (own) look.material.side = own.shadowSide ?? SHADOW_SIDE[own.side];
}

/** Only the holes of a picture show in a shadow: without any it's one and the same for all things. */
function dropPicture(shadow: THREE.Material): void {
  if (shadow instanceof THREE.MeshDepthMaterial && shadow.alphaTest === 0) shadow.map = null;
}

/** How a thing lies in the view, and how far that reaches (m). */
export interface Seen {
  /** everything drawn by it lies alike */
  still: boolean;
  place: THREE.Matrix4;
  turn: THREE.Matrix3;
  far: number;
}

/** All that a picture can hold. */
export type Shown = THREE.Mesh | THREE.Points | THREE.Line | THREE.Sprite;

const plainWay = THREE.Object3D.prototype.onBeforeRender;

/** Things of which everything that matters here is known. */
const plain = (o: THREE.Object3D, geometry: THREE.BufferGeometry, m: THREE.Material): boolean =>
  (o instanceof THREE.Mesh ||
    o instanceof THREE.Points ||
    o instanceof THREE.LineSegments ||
    o instanceof THREE.Sprite) &&
  !(o instanceof THREE.SkinnedMesh || o instanceof THREE.BatchedMesh) &&
  Object.keys(geometry.morphAttributes).length === 0 &&
  !('wireframe' in m && m.wireframe) &&
  !m.clippingPlanes;

/** How many copies one draw makes; undefined for a thing without any. */
function copiesOf(o: THREE.Object3D, geometry: THREE.BufferGeometry): number | undefined {
  if (o instanceof THREE.InstancedMesh) return o.count;
  return geometry instanceof THREE.InstancedBufferGeometry ? geometry.instanceCount : undefined;
}

function attributeOf(
  o: THREE.Object3D,
  geometry: THREE.BufferGeometry,
  name: string,
): Attribute | null | undefined {
  const own = geometry.attributes[name];
  if (own || !(o instanceof THREE.InstancedMesh)) return own;
  return name === 'instanceMatrix' ? o.instanceMatrix : o.instanceColor;
}

/** What the renderer keeps about a texture on the card. */
interface Stored {
  __webglTexture?: WebGLTexture;
  __version?: number;
}

const isStored = (o: unknown): o is Stored => typeof o === 'object' && !!o;

/** How far a camera sees (m); 0 for those that measure depth otherwise. */
export const farOf = (camera: THREE.Camera): number =>
  camera instanceof THREE.PerspectiveCamera ? camera.far : 0;

/** How programs measure depth for a camera that sees so far. */
const depthOf = (far: number): number => 2 / Math.log2(far + 1);

export type GroupPart = THREE.GeometryGroup | null;

/** Where in its list the corners begin that are drawn of a shape, or of a part of it. */
const firstCorner = ({ drawRange }: THREE.BufferGeometry, part: GroupPart): number =>
  part ? Math.max(drawRange.start, part.start) : drawRange.start;

/** Where they end; before their beginning when none are drawn. */
function lastCorner(
  { drawRange, index, attributes }: THREE.BufferGeometry,
  part: GroupPart,
): number {
  const all = index ? index.count : attributes.position.count;
  const end = Math.min(drawRange.start + drawRange.count, all);
  return part ? Math.min(end, part.start + part.count) : end;
}

/** Whether nothing is drawn of a shape, or of a part of it. */
export const isEmpty = (geometry: THREE.BufferGeometry, part: GroupPart): boolean =>
  lastCorner(geometry, part) < firstCorner(geometry, part);

/** What a thing's corners make: points, lines or triangles. */
function modeOf(o: THREE.Object3D, gl: WebGL2RenderingContext): number {
  if (o instanceof THREE.Points) return gl.POINTS;
  return o instanceof THREE.LineSegments ? gl.LINES : gl.TRIANGLES;
}

const coloursOf = (o: THREE.Object3D): unknown =>
  o instanceof THREE.InstancedMesh ? o.instanceColor : null;

/** What a thing wears where a part of its shape is drawn. */
function materialOf({ material }: Shown, part: GroupPart): THREE.Material | undefined {
  return Array.isArray(material) ? material[part?.materialIndex ?? 0] : material;
}

export const isShown = (o: THREE.Object3D): o is Shown =>
  o instanceof THREE.Mesh ||
  o instanceof THREE.Points ||
  o instanceof THREE.Line ||
  o instanceof THREE.Sprite;

/** What all programs are told of the air and made for, and how often that has changed. */
class Air {
  nr = 0;
  private fog: unknown = null;
  private numbers: number[] = [];
  private readonly now: number[] = [];

  look({ fog, children }: THREE.Scene, r: THREE.WebGLRenderer): void {
    const { now } = this;
    now.length = 0;
    // The size of points follows the picture's.
    now.push(r.toneMappingExposure, r.toneMapping, r.getContext().drawingBufferHeight);
    if (fog instanceof THREE.Fog)
      now.push(fog.near, fog.far, fog.color.r, fog.color.g, fog.color.b);
    for (const o of children)
      if (o instanceof THREE.Light) now.push(Number(o.visible), Number(o.castShadow));
    if (fog === this.fog && now.every((value, k) => value === this.numbers[k])) return;
    this.fog = fog;
    this.numbers = now.slice();
    this.nr++;
  }
}

/** Remembers how a renderer draws a scene whose lights stay the same in number. */
export class Redraw {
  private readonly allSent = new AllSent();
  private readonly things: Memory = new WeakMap();
  /** the same for their shadows, which are drawn of another material */
  private readonly shadows: Memory = new WeakMap();
  private readonly looks = new WeakMap<THREE.Material, MaterialLook>();
  private readonly programs = new WeakMap<Program, Ready>();
  private readonly air = new Air();
  private picture = 0;
  /** whose picture the renderer draws, if it's one of the scene */
  private known: THREE.Camera | null = null;
  /** what was drawn just now: things that look alike and lie alike follow each other often */
  private readonly last = {
    look: null as MaterialLook | null,
    seen: null as Seen | null,
    mirrored: false,
    side: THREE.FrontSide as THREE.Side,
  };
  /** how a thing lies that the renderer asks for */
  private readonly own: Seen = {
    still: false,
    place: new THREE.Matrix4(),
    turn: new THREE.Matrix3(),
    far: 0,
  };

  constructor(
    private readonly r: THREE.WebGLRenderer,
    private readonly scene: THREE.Scene,
    private readonly watch: CardWatch,
    /** the renderer's own way of drawing a thing */
    private readonly drawAnew: THREE.WebGLRenderer['renderBufferDirect'],
  ) {}

  /** A picture begins that does without the renderer. */
  begin(): void {
    this.picture++;
    this.last.look = null;
    this.air.look(this.scene, this.r);
  }

  end(): void {
    this.watch.giveBack();
    this.picture++;
  }

  /** Runs the renderer's own way of drawing a picture, in which things may be drawn as before. */
  during(drawn: THREE.Object3D, camera: THREE.Camera, draw: () => void): void {
    const { r, scene, known } = this;
    const target = r.getRenderTarget();
    const likeCanvas = !target || 'isXRRenderTarget' in target;
    this.known = drawn === scene && likeCanvas && !scene.overrideMaterial ? camera : null;
    this.picture++;
    this.last.look = null;
    if (this.known) this.air.look(scene, r);
    try {
      draw();
    } finally {
      this.end();
      this.known = known;
    }
  }

  /** How a thing was drawn, or its shadow; undefined when something has changed since. */
  find(o: Shown, part: GroupPart, shadow: boolean): DrawnThing | undefined {
    const drawn = (shadow ? this.shadows : this.things).get(part ?? o);
    if (!drawn || drawn.material !== materialOf(o, part)) return undefined;
    if (shadow) dressShadow(drawn);
    return this.holds(drawn, o, o.geometry, drawn.look.material) ? drawn : undefined;
  }

  /** The same for one that may have changed just now. */
  stillHolds(drawn: DrawnThing, o: Shown): boolean {
    drawn.look.askAnew();
    this.last.look = null;
    return this.holds(drawn, o, o.geometry, drawn.look.material);
  }

  /**
   * Draws a thing for which the renderer was asked: as before where that holds, and else the renderer's
   * own way, which gets remembered. Shadows come without a scene.
   */
  drawAsked(
    camera: THREE.Camera,
    scene: THREE.Scene,
    geometry: THREE.BufferGeometry,
    material: THREE.Material,
    o: THREE.Object3D,
    part: THREE.GeometryGroup,
  ): void {
    const { last, own, watch, air } = this;
    if (!scene) dropPicture(material);
    const memory = scene ? this.things : this.shadows;
    const mine = this.known && (scene ? camera === this.known : true);
    if (mine) {
      own.far = farOf(camera);
      own.place = o.modelViewMatrix;
      own.turn = o.normalMatrix;
      const before = memory.get(part ?? o);
      // It may have changed its material just now.
      if (o.onBeforeRender !== plainWay) {
        before?.look.askAnew();
        last.look = null;
      }
      if (before && this.holds(before, o, geometry, material)) {
        // All but the triangles it has sent already.
        for (const { sent } of before.brought) sent.note();
        this.draw(before, o, geometry, part, own);
        return;
      }
    }
    watch.giveBack();
    last.look = null;
    // It must tell its program everything, whatever that has heard before.
    watch.state.useProgram(null);
    watch.used.length = 0;
    this.drawAnew.call(this.r, camera, scene, geometry, material, o, part);
    this.noteSent(o, geometry);
    const kept: unknown = this.r.properties.get(material);
    if (!isKept(kept) || !kept.currentProgram) return;
    const ready = this.readyFor(kept);
    ready.look = null;
    ready.air = mine ? air.nr : -1;
    ready.far = farOf(camera);
    if (mine && kept.uniformsList && plain(o, geometry, material))
      this.remember(memory, o, geometry, material, kept, ready, part);
  }

  /** Draws a thing as before. */
  draw(
    { look, brought, buffers, index, indexSent, mode }: DrawnThing,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    part: GroupPart,
    seen: Seen,
  ): void {
    const { watch, last } = this;
    const { gl, state } = watch;
    const { ready, material } = look;
    const worn = look === last.look;
    if (!worn) this.wear(look);
    if (!worn || !seen.still || seen !== last.seen) this.lay(ready, o, seen);
    ready.shaded?.setValue(gl, o.receiveShadow);
    if (o instanceof THREE.Sprite) ready.centre?.setValue(gl, o.center);
    const mirrored =
      !seen.still && o instanceof THREE.Mesh && o.matrixWorld.determinantAffine() < 0;
    // One material throws the shadows of many, each with the side of its own.
    if (!worn || mirrored !== last.mirrored || material.side !== last.side)
      state.setMaterial(material, mirrored);
    last.look = look;
    last.seen = seen;
    last.mirrored = mirrored;
    last.side = material.side;
    watch.use(buffers);
    for (let k = 0; k < brought.length; k++)
      if (!brought[k].sent.isLatest) brought[k].sent.sendCorners(gl, brought[k].slot);
    if (indexSent && !indexSent.isLatest) indexSent.sendIndex(gl);
    if (mode === gl.LINES) state.setLineWidth(this.lineWidth(material));
    this.drawCorners(mode, index, geometry, part, copiesOf(o, geometry));
  }

  private drawCorners(
    mode: number,
    index: THREE.BufferAttribute | null,
    geometry: THREE.BufferGeometry,
    part: GroupPart,
    copies: number | undefined,
  ): void {
    const { gl } = this.watch;
    const start = firstCorner(geometry, part);
    const corners = lastCorner(geometry, part) - start;
    if (corners < 0 || copies === 0) return;
    if (index) {
      const wide = index.array.BYTES_PER_ELEMENT;
      const kind = wide === 4 ? gl.UNSIGNED_INT : gl.UNSIGNED_SHORT;
      if (copies === undefined) gl.drawElements(mode, corners, kind, start * wide);
      else gl.drawElementsInstanced(mode, corners, kind, start * wide, copies);
    } else if (copies === undefined) gl.drawArrays(mode, start, corners);
    else gl.drawArraysInstanced(mode, start, corners, copies);
    this.r.info.update(corners, mode, copies ?? 1);
  }

  private lineWidth(m: THREE.Material): number {
    const wide = 'linewidth' in m && typeof m.linewidth === 'number' ? m.linewidth : 1;
    return wide * (this.r.getRenderTarget() ? 1 : this.r.getPixelRatio());
  }

  /** Lets the card draw what looks like this. */
  private wear(look: MaterialLook): void {
    const { watch, picture } = this;
    const { ready, textures } = look;
    watch.state.useProgram(ready.program.program);
    if (ready.look !== look || look.told !== picture) {
      ready.look = look;
      look.told = picture;
      look.tell(watch.gl);
    }
    for (let k = 0; k < textures.length; k++)
      watch.bindTexture(textures[k][1], textures[k][2], textures[k][0]);
  }

  /** Tells the card where a thing lies. */
  private lay(ready: Ready, o: THREE.Object3D, { place, turn, far }: Seen): void {
    const { gl } = this.watch;
    if (ready.far !== far) {
      ready.far = far;
      ready.depth?.setValue(gl, depthOf(far));
    }
    ready.placeInView?.setValue(gl, place);
    ready.turnInView?.setValue(gl, turn);
    ready.place?.setValue(gl, o.matrixWorld);
  }

  /** Whether a thing can be drawn as before. */
  private holds(
    { age, look, geometry: shape, brought, colours, index }: DrawnThing,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    material: THREE.Material,
  ): boolean {
    if (age !== this.watch.age || shape !== geometry || index !== geometry.index) return false;
    if (look.ready.air !== this.air.nr || colours !== coloursOf(o)) return false;
    for (let k = 0; k < brought.length; k++)
      if (attributeOf(o, geometry, brought[k].name) !== brought[k].attribute) return false;
    return look.same(material, this.picture, this.renew);
  }

  /** Hands over a texture's new picture; false when the renderer needs to find a place for it. */
  private readonly renew = (texture: THREE.Texture): boolean => {
    const kept: unknown = this.r.properties.get(texture);
    if (!isStored(kept) || !kept.__webglTexture) return false;
    const before = kept.__webglTexture;
    this.r.initTexture(texture);
    if (kept.__webglTexture === before) return kept.__version === texture.version;
    // Others may have been drawn with it in its old place, which stays for yet another texture.
    this.watch.age++;
    return false;
  };

  /** What is known of the program that the renderer has just used for a material. */
  private readyFor({ currentProgram: program }: Kept): Ready {
    let ready = this.programs.get(program);
    if (!ready) {
      const { map } = program.getUniforms();
      ready = {
        program,
        look: null,
        air: -1,
        far: 0,
        depth: map.logDepthBufFC,
        place: map.modelMatrix,
        placeInView: map.modelViewMatrix,
        turnInView: map.normalMatrix,
        shaded: map.receiveShadow,
        centre: map.center,
      };
      this.programs.set(program, ready);
    }
    return ready;
  }

  /** Remembers how the renderer has just drawn a thing. */
  private remember(
    memory: Memory,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    material: THREE.Material,
    kept: Kept,
    ready: Ready,
    part: GroupPart,
  ): void {
    const { allSent, watch } = this;
    let look = this.looks.get(material);
    if (!look || look.ready !== ready || look.version !== material.version) {
      look = new MaterialLook(material, ready, kept);
      this.looks.set(material, look);
    }
    // Of what has no corners the renderer hasn't chosen buffers.
    if (!look.steady || isEmpty(geometry, part)) return;
    look.drawn(this.picture, watch.used);
    ready.look = look;
    const { index } = geometry;
    const brought = Object.entries(ready.program.getAttributes()).flatMap(
      ([name, { location: slot }]): Brought[] => {
        const attribute = attributeOf(o, geometry, name);
        if (!attribute) return [];
        const sent = allSent.of(attribute);
        sent.forgetPlace();
        return [{ name, attribute, sent, slot }];
      },
    );
    memory.set(part ?? o, {
      age: watch.age,
      material: isShown(o) ? materialOf(o, part) : undefined,
      look,
      geometry,
      buffers: watch.believed,
      brought,
      colours: coloursOf(o),
      index,
      indexSent: index && allSent.of(index),
      mode: modeOf(o, watch.gl),
    });
  }

  /** The renderer has sent to the card what a thing is made of. */
  private noteSent(o: THREE.Object3D, geometry: THREE.BufferGeometry): void {
    const { allSent } = this;
    for (const attribute of Object.values(geometry.attributes)) allSent.of(attribute).note();
    if (geometry.index) allSent.of(geometry.index).note();
    if (!(o instanceof THREE.InstancedMesh)) return;
    allSent.of(o.instanceMatrix).note();
    if (o.instanceColor) allSent.of(o.instanceColor).note();
  }
}
