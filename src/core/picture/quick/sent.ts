/**
 * What the card has of the numbers that shapes are made of. Things that are drawn without the renderer
 * hand over their changed numbers here. The renderer, which doesn't know of it, sends the same ones again
 * when it next draws them itself.
 */
import type * as THREE from 'three';

type Numbers = THREE.BufferAttribute | THREE.InterleavedBuffer;

/** Some numbers, and which version of them the card has. */
export class Sent {
  private version: number;
  /** their place on the card, once something had to be sent there */
  private place: WebGLBuffer | null = null;

  constructor(private readonly numbers: Numbers) {
    this.version = numbers.version;
  }

  get isLatest(): boolean {
    return this.numbers.version === this.version;
  }

  /** The renderer has just sent them. */
  note(): void {
    this.version = this.numbers.version;
  }

  /** They may have got another place on the card. */
  forgetPlace(): void {
    this.place = null;
  }

  /** Sends what has changed of a list of triangles whose buffers are in use. */
  sendIndex(gl: WebGL2RenderingContext): void {
    this.send(gl, gl.ELEMENT_ARRAY_BUFFER);
  }

  /** The same for what corners or copies bring, which the buffers in use read in a slot of their program. */
  sendCorners(gl: WebGL2RenderingContext, slot: number): void {
    this.place ??= gl.getVertexAttrib(slot, gl.VERTEX_ATTRIB_ARRAY_BUFFER_BINDING);
    gl.bindBuffer(gl.ARRAY_BUFFER, this.place);
    this.send(gl, gl.ARRAY_BUFFER);
  }

  private send(gl: WebGL2RenderingContext, target: number): void {
    const { array, updateRanges, version } = this.numbers;
    this.version = version;
    if (updateRanges.length === 0) gl.bufferSubData(target, 0, array);
    for (const { start, count } of updateRanges)
      gl.bufferSubData(target, start * array.BYTES_PER_ELEMENT, array, start, count);
  }
}

/** All that one renderer's card has. */
export class AllSent {
  private readonly known = new WeakMap<Numbers, Sent>();

  of(a: THREE.BufferAttribute | THREE.InterleavedBufferAttribute): Sent {
    const numbers = 'data' in a ? a.data : a;
    let sent = this.known.get(numbers);
    if (!sent) this.known.set(numbers, (sent = new Sent(numbers)));
    return sent;
  }
}
