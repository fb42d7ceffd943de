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
export function gfx2B64<T>(tekst: string, Soort: new (bytes: ArrayBuffer) => T): T {
  const rauw = atob(tekst);
  const bytes = new Uint8Array(rauw.length);
  for (let i = 0; i < rauw.length; i++) bytes[i] = rauw.charCodeAt(i);
  return new Soort(bytes.buffer);
}

/** The geometry of a packed mesh, in the model's own unit. Throws when it doesn't hold together. */
export function gfx2DeelGeo(deel: PackedMesh): THREE.BufferGeometry {
  const p = gfx2B64(deel.p, Int16Array);
  const n = gfx2B64(deel.n, Int8Array);
  const index = gfx2B64<Uint16Array | Uint32Array>(deel.i, deel.i32 ? Uint32Array : Uint16Array);
  const aantal = p.length / 3;
  const { mid, half } = deel;
  const geo = new THREE.BufferGeometry();
  const zet = (naam: string, waarden: Float32Array, per: number) => {
    if (waarden.length !== aantal * per) throw new Error(`packed mesh: ${naam} of another length`);
    geo.setAttribute(naam, new THREE.BufferAttribute(waarden, per));
  };
  zet(
    'position',
    Float32Array.from(p, (q, i) => mid[i % 3] + (q / 32767) * half[i % 3]),
    3,
  );
  zet(
    'normal',
    Float32Array.from(n, (q) => q / 127),
    3,
  );
  if (deel.c)
    zet(
      'color',
      Float32Array.from(gfx2B64(deel.c, Uint8Array), (q) => q / 255),
      3,
    );
  if (deel.t && deel.uv) {
    const [u0, v0, u1, v1] = deel.uv;
    const van = [u0, v0];
    const breed = [u1 - u0, v1 - v0];
    const t = gfx2B64(deel.t, Uint16Array);
    zet(
      'uv',
      Float32Array.from(t, (q, i) => van[i % 2] + (q / 65535) * breed[i % 2]),
      2,
    );
  }
  for (const i of index)
    if (i >= aantal) throw new Error('packed mesh: a corner that is not there');
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  geo.computeBoundingSphere();
  return geo;
}
