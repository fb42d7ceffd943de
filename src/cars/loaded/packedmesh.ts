import * as THREE from 'three';

/**
 * One mesh of a model file: its arrays are base64 of little-endian numbers, each quantised to the
 * range that the fields beside it tell.
 */
export interface PackedMesh {
  /** middle and half size of the box around it, in the model's own unit */
  mid: readonly number[];
  half: readonly number[];
  /** positions (int16) and normals (int8), three to a vertex */
  p: string;
  n: string;
  /** colours (uint8), three to a vertex */
  c?: string;
  /** texture coordinates (uint16), two to a vertex, within the rectangle `uv` */
  t?: string;
  uv?: readonly number[];
  /** triangles: uint16, or uint32 when `i32` is set */
  i: string;
  i32?: number | boolean;
}

/** The bytes of a base64 text as an array of numbers. Throws when they don't add up to whole ones. */
function gfx2B64<T>(text: string, Kind: new (bytes: ArrayBuffer) => T): T {
  const raw = atob(text);
  const bytes = new Uint8Array(raw.length);
  for (let i = 0; i < raw.length; i++) bytes[i] = raw.charCodeAt(i);
  return new Kind(bytes.buffer);
}

/** The geometry of a packed mesh, in the model's own unit. Throws when it doesn't hold together. */
export function gfx2DeelGeo(part: PackedMesh): THREE.BufferGeometry {
  const p = gfx2B64(part.p, Int16Array);
  const n = gfx2B64(part.n, Int8Array);
  const index = gfx2B64<Uint16Array | Uint32Array>(part.i, part.i32 ? Uint32Array : Uint16Array);
  const count = p.length / 3;
  const { mid, half } = part;
  const geo = new THREE.BufferGeometry();
  const put = (name: string, values: Float32Array, per: number) => {
    if (values.length !== count * per) throw new Error(`packed mesh: ${name} of another length`);
    geo.setAttribute(name, new THREE.BufferAttribute(values, per));
  };
  put(
    'position',
    Float32Array.from(p, (q, i) => mid[i % 3] + (q / 32767) * half[i % 3]),
    3,
  );
  put(
    'normal',
    Float32Array.from(n, (q) => q / 127),
    3,
  );
  if (part.c)
    put(
      'color',
      Float32Array.from(gfx2B64(part.c, Uint8Array), (q) => q / 255),
      3,
    );
  if (part.t && part.uv) {
    const [u0, v0, u1, v1] = part.uv;
    const from = [u0, v0];
    const width = [u1 - u0, v1 - v0];
    const t = gfx2B64(part.t, Uint16Array);
    put(
      'uv',
      Float32Array.from(t, (q, i) => from[i % 2] + (q / 65535) * width[i % 2]),
      2,
    );
  }
  for (const i of index) if (i >= count) throw new Error('packed mesh: a corner that is not there');
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  geo.computeBoundingSphere();
  return geo;
}
