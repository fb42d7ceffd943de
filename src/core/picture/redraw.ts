/**
 * Draws again what was drawn before. For each thing in each picture the renderer finds out which program,
 * values and buffers it needs, though hardly any of that has changed since the last picture. Here it's
 * remembered: a thing like before takes only the card's own calls, and one that did change goes the
 * renderer's long way again.
 */
import * as THREE from 'three';
import { isKept, type Kept, Look, type Program, type Ready, type Textures } from './looks';
import { AllSent, type Sent } from './sent';

/** Parts of the renderer that its types don't tell. */
interface State {
  useProgram: (program: unknown) => boolean;
  bindTexture: (kind: number, texture: WebGLTexture, place?: number) => void;
  setMaterial: (material: THREE.Material, mirrored: boolean) => void;
  setLineWidth: (width: number) => void;
}

const isState = (o: unknown): o is State =>
  typeof o === 'object' && !!o && 'useProgram' in o && 'bindTexture' in o && 'setMaterial' in o;

type Attribute = THREE.BufferAttribute | THREE.InterleavedBufferAttribute;

/** What each corner or copy brings, and the slot in which the program reads it. */
interface Brought {
  name: string;
  attribute: Attribute;
  sent: Sent;
  slot: number;
}

/** How a thing was drawn. */
export interface Drawn {
  age: number;
  /** the thing's own material, from which that of its shadow follows */
  material: THREE.Material | undefined;
  look: Look;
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
type Memory = WeakMap<THREE.Object3D | THREE.GeometryGroup, Drawn>;

/** Draws a picture's things as before, one by one, for who does without the renderer. */
export interface Redraw {
  begin: () => void;
  end: () => void;
  /** How a thing was drawn, or its shadow; undefined when something has changed since. */
  find: (o: Shown, part: Part, shadow: boolean) => Drawn | undefined;
  /** The same for one that may have changed just now. */
  stillHolds: (drawn: Drawn, o: Shown) => boolean;
  draw: (drawn: Drawn, o: Shown, part: Part, seen: Seen) => void;
}

/** Which side of a face throws its shadow. */
const SHADOW_SIDE: Record<THREE.Side, THREE.Side> = {
  [THREE.FrontSide]: THREE.BackSide,
  [THREE.BackSide]: THREE.FrontSide,
  [THREE.DoubleSide]: THREE.DoubleSide,
};

/** Lets a shadow's material, which several things may share, follow that of a thing. */
export function dressShadow({ look, material: own }: Drawn): void {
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

export type Part = THREE.GeometryGroup | null;

/** Where in its list the corners begin that are drawn of a shape, or of a part of it. */
const firstCorner = ({ drawRange }: THREE.BufferGeometry, part: Part): number =>
  part ? Math.max(drawRange.start, part.start) : drawRange.start;

/** Where they end; before their beginning when none are drawn. */
function lastCorner({ drawRange, index, attributes }: THREE.BufferGeometry, part: Part): number {
  const all = index ? index.count : attributes.position.count;
  const end = Math.min(drawRange.start + drawRange.count, all);
  return part ? Math.min(end, part.start + part.count) : end;
}

/** Whether nothing is drawn of a shape, or of a part of it. */
export const isEmpty = (geometry: THREE.BufferGeometry, part: Part): boolean =>
  lastCorner(geometry, part) < firstCorner(geometry, part);

/** What a thing's corners make: points, lines or triangles. */
function modeOf(o: THREE.Object3D, gl: WebGL2RenderingContext): number {
  if (o instanceof THREE.Points) return gl.POINTS;
  return o instanceof THREE.LineSegments ? gl.LINES : gl.TRIANGLES;
}

const coloursOf = (o: THREE.Object3D): unknown =>
  o instanceof THREE.InstancedMesh ? o.instanceColor : null;

/** What a thing wears where a part of its shape is drawn. */
function materialOf({ material }: Shown, part: Part): THREE.Material | undefined {
  return Array.isArray(material) ? material[part?.materialIndex ?? 0] : material;
}

export const isShown = (o: THREE.Object3D): o is Shown =>
  o instanceof THREE.Mesh ||
  o instanceof THREE.Points ||
  o instanceof THREE.Line ||
  o instanceof THREE.Sprite;

/**
 * Lets a renderer remember how it draws a scene whose lights stay the same in number. Once, before
 * anything is drawn.
 */
export function redrawQuickly(r: THREE.WebGLRenderer, scene: THREE.Scene): Redraw | null {
  const gl = r.getContext();
  const first: unknown = r.state;
  if (!(gl instanceof WebGL2RenderingContext) || !isState(first)) return null;
  let state = first;

  // What the card has thrown away may come back in another place.
  let age = 0;
  const { deleteVertexArray, deleteTexture, deleteProgram, bindVertexArray } = gl;
  gl.deleteVertexArray = (it) => {
    age++;
    deleteVertexArray.call(gl, it);
  };
  gl.deleteTexture = (it) => {
    age++;
    deleteTexture.call(gl, it);
  };
  gl.deleteProgram = (it) => {
    age++;
    deleteProgram.call(gl, it);
  };

  /** the buffers that the renderer believes to be in use, and those that are */
  let believed: WebGLVertexArrayObject | null = null;
  let inUse: WebGLVertexArrayObject | null = null;
  gl.bindVertexArray = (it) => {
    believed = inUse = it;
    bindVertexArray.call(gl, it);
  };
  const giveBack = (): void => {
    if (inUse === believed) return;
    inUse = believed;
    bindVertexArray.call(gl, believed);
  };

  const used: Textures[] = [];
  let { bindTexture } = state;
  const watchTextures = (): void => {
    ({ bindTexture } = state);
    state.bindTexture = (kind, texture, place) => {
      if (place !== undefined) used.push([place, kind, texture]);
      bindTexture(kind, texture, place);
    };
  };
  watchTextures();
  // The renderer begins anew once it has its card back.
  r.domElement.addEventListener('webglcontextrestored', () => {
    const fresh: unknown = r.state;
    if (isState(fresh)) state = fresh;
    watchTextures();
    believed = inUse = null;
    age++;
  });

  const allSent = new AllSent();
  const things: Memory = new WeakMap();
  /** the same for their shadows, which are drawn of another material */
  const shadows: Memory = new WeakMap();
  const looks = new WeakMap<THREE.Material, Look>();
  const programs = new WeakMap<Program, Ready>();

  /** what all programs are told of the air and made for, and how often that has changed */
  const air = { fog: null as unknown, numbers: [] as number[], nr: 0 };
  const airNow: number[] = [];
  let picture = 0;
  let known: THREE.Camera | null = null;

  const lookAtAir = (): void => {
    const { fog } = scene;
    airNow.length = 0;
    // The size of points follows the picture's.
    airNow.push(r.toneMappingExposure, r.toneMapping, gl.drawingBufferHeight);
    if (fog instanceof THREE.Fog)
      airNow.push(fog.near, fog.far, fog.color.r, fog.color.g, fog.color.b);
    for (const o of scene.children)
      if (o instanceof THREE.Light) airNow.push(Number(o.visible), Number(o.castShadow));
    if (fog === air.fog && airNow.every((value, k) => value === air.numbers[k])) return;
    air.fog = fog;
    air.numbers = airNow.slice();
    air.nr++;
  };

  const { render, renderBufferDirect: draw } = r;
  r.render = (drawn, camera) => {
    const before = known;
    const target = r.getRenderTarget();
    const likeCanvas = !target || 'isXRRenderTarget' in target;
    known = drawn === scene && likeCanvas && !scene.overrideMaterial ? camera : null;
    picture++;
    last.look = null;
    if (known) lookAtAir();
    try {
      render.call(r, drawn, camera);
    } finally {
      giveBack();
      known = before;
      picture++;
    }
  };

  /** Hands over a texture's new picture; false when the renderer needs to find a place for it. */
  const renew = (texture: THREE.Texture): boolean => {
    const kept: unknown = r.properties.get(texture);
    if (!isStored(kept) || !kept.__webglTexture) return false;
    const before = kept.__webglTexture;
    r.initTexture(texture);
    if (kept.__webglTexture === before) return kept.__version === texture.version;
    // Others may have been drawn with it in its old place, which stays for yet another texture.
    age++;
    return false;
  };

  const lineWidth = (m: THREE.Material): number => {
    const wide = 'linewidth' in m && typeof m.linewidth === 'number' ? m.linewidth : 1;
    return wide * (r.getRenderTarget() ? 1 : r.getPixelRatio());
  };

  /** Whether a thing can be drawn as before. */
  const holds = (
    { age: then, look, geometry: shape, brought, colours, index }: Drawn,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    material: THREE.Material,
  ): boolean => {
    if (then !== age || shape !== geometry || index !== geometry.index) return false;
    if (look.ready.air !== air.nr || colours !== coloursOf(o)) return false;
    for (let k = 0; k < brought.length; k++)
      if (attributeOf(o, geometry, brought[k].name) !== brought[k].attribute) return false;
    return look.same(material, picture, renew);
  };

  /** What was drawn just now: things that look alike and lie alike follow each other often. */
  const last = {
    look: null as Look | null,
    seen: null as Seen | null,
    mirrored: false,
    side: THREE.FrontSide as THREE.Side,
  };

  /** Lets the card draw what looks like this. */
  const wear = (look: Look): void => {
    const { ready, textures } = look;
    state.useProgram(ready.program.program);
    if (ready.look !== look || look.told !== picture) {
      ready.look = look;
      look.told = picture;
      look.tell(gl);
    }
    for (let k = 0; k < textures.length; k++)
      bindTexture(textures[k][1], textures[k][2], textures[k][0]);
  };

  /** Tells the card where a thing lies. */
  const lay = (ready: Ready, o: THREE.Object3D, { place, turn, far }: Seen): void => {
    if (ready.far !== far) {
      ready.far = far;
      ready.depth?.setValue(gl, depthOf(far));
    }
    ready.placeInView?.setValue(gl, place);
    ready.turnInView?.setValue(gl, turn);
    ready.place?.setValue(gl, o.matrixWorld);
  };

  /** Draws a thing as before. */
  const again = (
    { look, brought, buffers, index, indexSent, mode }: Drawn,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    part: Part,
    seen: Seen,
  ): void => {
    const { ready, material } = look;
    const worn = look === last.look;
    if (!worn) wear(look);
    if (!worn || !seen.still || seen !== last.seen) lay(ready, o, seen);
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
    if (inUse !== buffers) {
      inUse = buffers;
      bindVertexArray.call(gl, inUse);
    }
    for (let k = 0; k < brought.length; k++)
      if (!brought[k].sent.isLatest) brought[k].sent.sendCorners(gl, brought[k].slot);
    if (indexSent && !indexSent.isLatest) indexSent.sendIndex(gl);

    const start = firstCorner(geometry, part);
    const corners = lastCorner(geometry, part) - start;
    const copies = copiesOf(o, geometry);
    if (corners < 0 || copies === 0) return;
    if (mode === gl.LINES) state.setLineWidth(lineWidth(material));
    if (index) {
      const wide = index.array.BYTES_PER_ELEMENT;
      const kind = wide === 4 ? gl.UNSIGNED_INT : gl.UNSIGNED_SHORT;
      if (copies === undefined) gl.drawElements(mode, corners, kind, start * wide);
      else gl.drawElementsInstanced(mode, corners, kind, start * wide, copies);
    } else if (copies === undefined) gl.drawArrays(mode, start, corners);
    else gl.drawArraysInstanced(mode, start, corners, copies);
    r.info.update(corners, mode, copies ?? 1);
  };

  /** What is known of the program that the renderer has just used for a material. */
  const readyFor = (kept: Kept): Ready => {
    const program = kept.currentProgram;
    let ready = programs.get(program);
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
      programs.set(program, ready);
    }
    return ready;
  };

  /** Remembers how the renderer has just drawn a thing. */
  const remember = (
    memory: Memory,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    material: THREE.Material,
    kept: Kept,
    ready: Ready,
    part: Part,
  ): void => {
    let look = looks.get(material);
    if (!look || look.ready !== ready || look.version !== material.version) {
      look = new Look(material, ready, kept);
      looks.set(material, look);
    }
    // Of what has no corners the renderer hasn't chosen buffers.
    if (!look.steady || isEmpty(geometry, part)) return;
    look.drawn(picture, used);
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
      age,
      material: isShown(o) ? materialOf(o, part) : undefined,
      look,
      geometry,
      buffers: believed,
      brought,
      colours: coloursOf(o),
      index,
      indexSent: index && allSent.of(index),
      mode: modeOf(o, gl),
    });
  };

  /** The renderer has sent to the card what a thing is made of. */
  const noteSent = (o: THREE.Object3D, geometry: THREE.BufferGeometry): void => {
    for (const attribute of Object.values(geometry.attributes)) allSent.of(attribute).note();
    if (geometry.index) allSent.of(geometry.index).note();
    if (!(o instanceof THREE.InstancedMesh)) return;
    allSent.of(o.instanceMatrix).note();
    if (o.instanceColor) allSent.of(o.instanceColor).note();
  };

  const own: Seen = {
    still: false,
    place: new THREE.Matrix4(),
    turn: new THREE.Matrix3(),
    far: 0,
  };

  r.renderBufferDirect = (camera, drawn, geometry, material, object, part) => {
    if (!drawn) dropPicture(material);
    const memory = drawn ? things : shadows;
    // Its shadows come without a scene.
    const mine = known && (drawn ? camera === known : true);
    if (mine) {
      own.far = farOf(camera);
      own.place = object.modelViewMatrix;
      own.turn = object.normalMatrix;
      const before = memory.get(part ?? object);
      // It may have changed its material just now.
      if (object.onBeforeRender !== plainWay) {
        before?.look.askAnew();
        last.look = null;
      }
      if (before && holds(before, object, geometry, material)) {
        // All but the triangles it has sent already.
        for (const { sent } of before.brought) sent.note();
        again(before, object, geometry, part, own);
        return;
      }
    }
    giveBack();
    last.look = null;
    // It must tell its program everything, whatever that has heard before.
    state.useProgram(null);
    used.length = 0;
    draw.call(r, camera, drawn, geometry, material, object, part);
    noteSent(object, geometry);
    const kept: unknown = r.properties.get(material);
    if (!isKept(kept) || !kept.currentProgram) return;
    const ready = readyFor(kept);
    ready.look = null;
    ready.air = mine ? air.nr : -1;
    ready.far = farOf(camera);
    if (mine && kept.uniformsList && plain(object, geometry, material))
      remember(memory, object, geometry, material, kept, ready, part);
  };

  return {
    begin() {
      picture++;
      last.look = null;
      lookAtAir();
    },
    end() {
      giveBack();
      picture++;
    },
    find(o, part, shadow) {
      const drawn = (shadow ? shadows : things).get(part ?? o);
      if (!drawn || drawn.material !== materialOf(o, part)) return undefined;
      if (shadow) dressShadow(drawn);
      return holds(drawn, o, o.geometry, drawn.look.material) ? drawn : undefined;
    },
    stillHolds(drawn, o) {
      drawn.look.askAnew();
      last.look = null;
      return holds(drawn, o, o.geometry, drawn.look.material);
    },
    draw: (drawn, o, part, from) => again(drawn, o, o.geometry, part, from),
  };
}
