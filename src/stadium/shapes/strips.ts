/** Laying strips along a road that may stand on its head: a cross-section from one frame to the next. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { type MeshData, push4 } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { loadPicture, PBR_TEX } from '../../track/land/groundmaps';

/** A place of the road: its middle, its side (to the driver's left) and its up. */
export interface Across {
  p: Vec3;
  side: Vec3;
  n: Vec3;
}

/** A point of the cross-section: so far to the driver's left and so high above the road (m). */
export type AcrossPoint = readonly [w: number, h: number];

export const pointAcross = ({ p, side, n }: Across, [w, h]: AcrossPoint): Vec3 => [
  p[0] + w * side[0] + h * n[0],
  p[1] + w * side[1] + h * n[1],
  p[2] + w * side[2] + h * n[2],
];

/** The direction that is so much to the side and so much up (any length). */
export const toward = ({ side, n }: Across, w: number, h: number): Vec3 => [
  w * side[0] + h * n[0],
  w * side[1] + h * n[1],
  w * side[2] + h * n[2],
];

/**
 * A strip between two points of the cross-section, from one frame to the next; `face` tells to which
 * side and how far up it looks. The far end may have another cross-section.
 */
export function layStrip(
  m: MeshData,
  a: Across,
  b: Across,
  cuts: readonly [AcrossPoint, AcrossPoint],
  face: AcrossPoint,
  colour: Vec3,
  far: readonly [AcrossPoint, AcrossPoint] = cuts,
): void {
  push4(
    m,
    pointAcross(a, cuts[0]),
    pointAcross(a, cuts[1]),
    pointAcross(b, far[1]),
    pointAcross(b, far[0]),
    toward(a, face[0], face[1]),
    colour,
  );
}

/** A colour in linear light. */
export function tint(colour: THREE.ColorRepresentation): Vec3 {
  const { r, g, b } = new THREE.Color(colour);
  return [r, g, b];
}

/** A colour that shines: brighter than it is, each channel up to its full strength. */
export const shining = (c: Vec3, by = 1.6, plus = 0): Vec3 => [
  Math.min(1, c[0] * by + plus),
  Math.min(1, c[1] * by + plus),
  Math.min(1, c[2] * by + plus),
];

const kept = <M extends THREE.Material>(make: () => M): (() => M) => {
  let m: M | undefined;
  return () => (m ??= shareMaterial(make()));
};

/** Concrete, steel and paint: lit, in the colours of the corners. */
export const paintedMat = kept(
  () =>
    // A little light of its own: one drives on its underside, where no sun comes.
    new THREE.MeshLambertMaterial({
      vertexColors: true,
      emissive: '#2b3037',
      side: THREE.DoubleSide,
    }),
);

/** Strips of light: as bright as they are, by day and by night. */
export const lightMat = kept(
  () =>
    new THREE.MeshBasicMaterial({ vertexColors: true, side: THREE.DoubleSide, toneMapped: false }),
);

/** Metres that the picture of the asphalt covers. */
const TILE = 5;

/** The asphalt of a road that one sees from all sides. */
const gk175Asfalt = kept(() => {
  const map = loadPicture(PBR_TEX.asf.k, PBR_TEX.asf.gem);
  map.colorSpace = THREE.SRGBColorSpace;
  return new THREE.MeshLambertMaterial({
    map,
    color: '#b4b8c0',
    // Its underside is driven on too, where no sun comes.
    emissive: '#b4b8c0',
    emissiveMap: map,
    emissiveIntensity: 0.35,
    side: THREE.DoubleSide,
  });
});

/**
 * The driven surface, whose picture runs along it. `edges` tells for each place from where to where it
 * reaches (m to the driver's left); several such pairs leave the lines between them free.
 */
export function layAsphalt<T extends Across>(
  places: readonly T[],
  step: number,
  edges: (place: T) => readonly number[],
): THREE.Mesh {
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  places.forEach((place, i) => {
    const across = edges(place);
    for (const [k, w] of across.entries()) {
      const far = p.length / 3;
      const near = far - across.length;
      // Split as `layStrip` splits its pieces: where the road turns, lines would sink into it otherwise.
      if (i > 0 && k % 2 === 0) index.push(near, far + 1, near + 1, near, far, far + 1);
      p.push(...pointAcross(place, [w, 0.02]));
      n.push(...place.n);
      uv.push(w / TILE, (i * step) / TILE);
    }
  });
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  const road = new THREE.Mesh(g, gk175Asfalt());
  road.receiveShadow = true;
  return road;
}
