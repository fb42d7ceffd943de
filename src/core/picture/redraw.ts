/**
 * Draws again what was drawn before. For each thing in each picture the renderer finds out which program,
 * values and buffers it needs, though hardly any of that has changed since the last picture. Here it's
 * remembered: a thing like before takes only the card's own calls, and one that did change goes the
 * renderer's long way again.
 */
import * as THREE from 'three';
import { isKept, type Kept, Look, type Program, type Ready, type Textures } from './looks';

/** Parts of the renderer that its types don't tell. */
interface State {
  useProgram: (program: unknown) => boolean;
  bindTexture: (kind: number, texture: WebGLTexture, place?: number) => void;
  setMaterial: (material: THREE.Material, mirrored: boolean) => void;
  setLineWidth: (width: number) => void;
}

const isState = (o: unknown): o is State =>
  typeof o === 'object' && !!o && 'useProgram' in o && 'bindTexture' in o && 'setMaterial' in o;

/** How a thing was drawn. */
interface Drawn {
  age: number;
  look: Look;
  geometry: THREE.BufferGeometry;
  buffers: WebGLVertexArrayObject | null;
  names: string[];
  attributes: unknown[];
  /** of copies: they get a program of their own with their first colours */
  colours: unknown;
  index: THREE.BufferAttribute | null;
  indexVersion: number;
  /** triangles, lines or points */
  mode: number;
}

/** How things were drawn; parts of a shape with a material of their own each by itself. */
type Memory = WeakMap<THREE.Object3D | THREE.GeometryGroup, Drawn>;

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

const attributeOf = (o: THREE.Object3D, geometry: THREE.BufferGeometry, name: string): unknown => {
  const own = geometry.attributes[name];
  if (own || !(o instanceof THREE.InstancedMesh)) return own;
  return name === 'instanceMatrix' ? o.instanceMatrix : o.instanceColor;
};

/** What the renderer keeps about a texture on the card. */
interface Stored {
  __webglTexture?: WebGLTexture;
  __version?: number;
}

const isStored = (o: unknown): o is Stored => typeof o === 'object' && !!o;

/** How programs measure depth for a camera that sees so far. */
const depthOf = (far: number): number => 2 / Math.log2(far + 1);

type Part = THREE.GeometryGroup | null;

/** Where in its list the corners begin that are drawn of a shape, or of a part of it. */
const firstCorner = ({ drawRange }: THREE.BufferGeometry, part: Part): number =>
  part ? Math.max(drawRange.start, part.start) : drawRange.start;

/** Where they end; before their beginning when none are drawn. */
function lastCorner({ drawRange, index, attributes }: THREE.BufferGeometry, part: Part): number {
  const all = index ? index.count : attributes.position.count;
  const end = Math.min(drawRange.start + drawRange.count, all);
  return part ? Math.min(end, part.start + part.count) : end;
}

/** What a thing's corners make: points, lines or triangles. */
function modeOf(o: THREE.Object3D, gl: WebGL2RenderingContext): number {
  if (o instanceof THREE.Points) return gl.POINTS;
  return o instanceof THREE.LineSegments ? gl.LINES : gl.TRIANGLES;
}

const coloursOf = (o: THREE.Object3D): unknown =>
  o instanceof THREE.InstancedMesh ? o.instanceColor : null;

/**
 * Hands over what has changed in a list of triangles whose buffers are in use. The renderer, which doesn't
 * know of it, does so again should it draw the thing itself.
 */
function sendIndex(
  gl: WebGL2RenderingContext,
  { array, updateRanges }: THREE.BufferAttribute,
): void {
  if (updateRanges.length === 0) gl.bufferSubData(gl.ELEMENT_ARRAY_BUFFER, 0, array);
  for (const { start, count } of updateRanges)
    gl.bufferSubData(gl.ELEMENT_ARRAY_BUFFER, start * array.BYTES_PER_ELEMENT, array, start, count);
}

/**
 * Lets a renderer remember how it draws a scene whose lights stay the same in number. Once, before
 * anything is drawn.
 */
export function redrawQuickly(r: THREE.WebGLRenderer, scene: THREE.Scene): void {
  const gl = r.getContext();
  const first: unknown = r.state;
  if (!(gl instanceof WebGL2RenderingContext) || !isState(first)) return;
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

  const seen: Textures[] = [];
  let { bindTexture } = state;
  const watchTextures = (): void => {
    ({ bindTexture } = state);
    state.bindTexture = (kind, texture, place) => {
      if (place !== undefined) seen.push([place, kind, texture]);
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
  let far = 0;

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

  /** Draws a thing as before; false when something has changed. */
  const again = (
    drawn: Drawn | undefined,
    o: THREE.Object3D,
    geometry: THREE.BufferGeometry,
    material: THREE.Material,
    part: Part,
  ): boolean => {
    if (!drawn || drawn.age !== age || drawn.geometry !== geometry) return false;
    const { look, names, attributes, index } = drawn;
    // It may have changed its material just now.
    if (o.onBeforeRender !== plainWay) look.askAnew();
    if (!look.same(material, picture, renew)) return false;
    const { ready } = look;
    if (drawn.colours !== coloursOf(o)) return false;
    if (ready.air !== air.nr || index !== geometry.index) return false;
    for (let k = 0; k < names.length; k++)
      if (attributeOf(o, geometry, names[k]) !== attributes[k]) return false;

    state.useProgram(ready.program.program);
    if (ready.look !== look || look.told !== picture) {
      ready.look = look;
      look.told = picture;
      look.tell(gl);
    }
    const { textures } = look;
    for (let k = 0; k < textures.length; k++)
      bindTexture(textures[k][1], textures[k][2], textures[k][0]);
    if (ready.far !== far) {
      ready.far = far;
      ready.depth?.setValue(gl, depthOf(far));
    }
    ready.placeInView?.setValue(gl, o.modelViewMatrix);
    ready.turnInView?.setValue(gl, o.normalMatrix);
    ready.place?.setValue(gl, o.matrixWorld);
    ready.shaded?.setValue(gl, o.receiveShadow);
    if (o instanceof THREE.Sprite) ready.centre?.setValue(gl, o.center);
    state.setMaterial(material, o instanceof THREE.Mesh && o.matrixWorld.determinantAffine() < 0);
    if (inUse !== drawn.buffers) {
      inUse = drawn.buffers;
      bindVertexArray.call(gl, inUse);
    }

    if (index && index.version !== drawn.indexVersion) {
      drawn.indexVersion = index.version;
      sendIndex(gl, index);
    }

    const start = firstCorner(geometry, part);
    const corners = lastCorner(geometry, part) - start;
    const copies = copiesOf(o, geometry);
    if (corners < 0 || copies === 0) return true;
    const { mode } = drawn;
    if (mode === gl.LINES) state.setLineWidth(lineWidth(material));
    if (index) {
      const wide = index.array.BYTES_PER_ELEMENT;
      const kind = wide === 4 ? gl.UNSIGNED_INT : gl.UNSIGNED_SHORT;
      if (copies === undefined) gl.drawElements(mode, corners, kind, start * wide);
      else gl.drawElementsInstanced(mode, corners, kind, start * wide, copies);
    } else if (copies === undefined) gl.drawArrays(mode, start, corners);
    else gl.drawArraysInstanced(mode, start, corners, copies);
    r.info.update(corners, mode, copies ?? 1);
    return true;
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
    if (!look.steady || lastCorner(geometry, part) < firstCorner(geometry, part)) return;
    look.drawn(picture, seen);
    ready.look = look;
    const names = Object.keys(ready.program.getAttributes());
    const { index } = geometry;
    memory.set(part ?? o, {
      age,
      look,
      geometry,
      buffers: believed,
      names,
      attributes: names.map((name) => attributeOf(o, geometry, name)),
      colours: coloursOf(o),
      index,
      indexVersion: index?.version ?? 0,
      mode: modeOf(o, gl),
    });
  };

  r.renderBufferDirect = (camera, drawn, geometry, material, object, part) => {
    const memory = drawn ? things : shadows;
    // Its shadows come without a scene.
    const mine = known && (drawn ? camera === known : true);
    if (mine) {
      far = camera instanceof THREE.PerspectiveCamera ? camera.far : 0;
      if (again(memory.get(part ?? object), object, geometry, material, part)) return;
    }
    giveBack();
    // It must tell its program everything, whatever that has heard before.
    state.useProgram(null);
    seen.length = 0;
    draw.call(r, camera, drawn, geometry, material, object, part);
    const kept: unknown = r.properties.get(material);
    if (!isKept(kept) || !kept.currentProgram) return;
    const ready = readyFor(kept);
    ready.look = null;
    ready.air = mine ? air.nr : -1;
    ready.far = far;
    if (mine && kept.uniformsList && plain(object, geometry, material))
      remember(memory, object, geometry, material, kept, ready, part);
  };
}
