/** Follows what the renderer does with the card, and replaces functions of the card's context for that. */
import type * as THREE from 'three';
import type { Textures } from './looks';

/** Parts of the renderer that its types don't tell. */
interface State {
  useProgram: (program: unknown) => boolean;
  bindTexture: (kind: number, texture: WebGLTexture, place?: number) => void;
  setMaterial: (material: THREE.Material, mirrored: boolean) => void;
  setLineWidth: (width: number) => void;
}

const isState = (o: unknown): o is State =>
  typeof o === 'object' && !!o && 'useProgram' in o && 'bindTexture' in o && 'setMaterial' in o;

export class CardWatch {
  /** counts what the card has thrown away: its place may come back as another's */
  age = 0;
  /** the buffers that the renderer believes to be in use, and those that are */
  believed: WebGLVertexArrayObject | null = null;
  private inUse: WebGLVertexArrayObject | null = null;
  /** the textures that the renderer has bound since somebody emptied the list */
  readonly used: Textures[] = [];
  /** binds a texture without its being noted */
  bindTexture: State['bindTexture'];
  private readonly bindBuffers: (it: WebGLVertexArrayObject | null) => void;

  private constructor(
    readonly gl: WebGL2RenderingContext,
    public state: State,
  ) {
    const { deleteVertexArray, deleteTexture, deleteProgram, bindVertexArray } = gl;
    gl.deleteVertexArray = (it) => {
      this.age++;
      deleteVertexArray.call(gl, it);
    };
    gl.deleteTexture = (it) => {
      this.age++;
      deleteTexture.call(gl, it);
    };
    gl.deleteProgram = (it) => {
      this.age++;
      deleteProgram.call(gl, it);
    };
    this.bindBuffers = bindVertexArray.bind(gl);
    gl.bindVertexArray = (it) => {
      this.believed = this.inUse = it;
      this.bindBuffers(it);
    };
    this.bindTexture = this.watchTextures();
  }

  /** Begins; null for a renderer that can't be followed. */
  static over(r: THREE.WebGLRenderer): CardWatch | null {
    const gl = r.getContext();
    const state: unknown = r.state;
    if (!(gl instanceof WebGL2RenderingContext) || !isState(state)) return null;
    const watch = new CardWatch(gl, state);
    // The renderer begins anew once it has its card back.
    r.domElement.addEventListener('webglcontextrestored', () => {
      const fresh: unknown = r.state;
      if (isState(fresh)) watch.state = fresh;
      watch.bindTexture = watch.watchTextures();
      watch.believed = watch.inUse = null;
      watch.age++;
    });
    return watch;
  }

  private watchTextures(): State['bindTexture'] {
    const { state, used } = this;
    const { bindTexture } = state;
    state.bindTexture = (kind, texture, place) => {
      if (place !== undefined) used.push([place, kind, texture]);
      bindTexture(kind, texture, place);
    };
    return bindTexture;
  }

  /** Takes buffers into use without the renderer's knowing. */
  use(buffers: WebGLVertexArrayObject | null): void {
    if (this.inUse === buffers) return;
    this.inUse = buffers;
    this.bindBuffers(buffers);
  }

  /** Puts those back that the renderer believes to be in use. */
  giveBack(): void {
    this.use(this.believed);
  }
}
