/**
 * Reads the model files that assets/models/ makes: shapes as whole numbers in base64, one picture per
 * group. Makes geometries and materials; who places them keeps them.
 */
import * as THREE from 'three';

export interface PackedPart {
  /** the part of the picture that the stored places span: left, top, right, bottom */
  uv: [number, number, number, number];
  /** positions, 16-bit, as shares of the model's `maat` */
  p: string;
  /** normals, 8-bit */
  n: string;
  /** places in the picture, 16-bit */
  t: string;
  /** triangles, 16-bit, or 32-bit when i32 is set */
  i: string;
  i32: 0 | 1;
}

/** Half the extent in x and z, the full height in y (m). */
export type ModelSize = [number, number, number];

export interface KitPart extends PackedPart {
  /** index into the kit's materials */
  m: number;
}

export interface KitModel {
  maat: ModelSize;
  delen: KitPart[];
}

export interface KitMaterial {
  /** linear */
  kleur: [number, number, number];
  /** a key of `tex`; names that begin with tankcoBanner show the game's moving pictures */
  tex: string;
  naam: string;
  /** drawn from both sides */
  dubbel?: 1 | boolean;
  /** cut out */
  alpha?: 1 | boolean;
}

export interface ModelKit {
  modellen: Record<string, KitModel>;
  mats: KitMaterial[];
  tex: Record<string, string>;
}

/** Views decoded bytes as numbers of the given kind. */
function gkKitB64<T>(text: string, child: new (bytes: ArrayBuffer) => T): T {
  return new child(Uint8Array.from(atob(text), (c) => c.charCodeAt(0)).buffer);
}

/** The shape of one part; `scale` is baked into the positions. */
export function readPart(part: PackedPart, size: ModelSize, scale = 1): THREE.BufferGeometry {
  const { uv } = part;
  const numbers = {
    position: Float32Array.from(
      gkKitB64(part.p, Int16Array),
      (q, k) => (q / 32767) * size[k % 3] * scale,
    ),
    normal: Float32Array.from(gkKitB64(part.n, Int8Array), (q) => q / 127),
    uv: Float32Array.from(
      gkKitB64(part.t, Uint16Array),
      (q, k) => uv[k % 2] + (q / 65535) * (uv[(k % 2) + 2] - uv[k % 2]),
    ),
  };
  const index = part.i32 ? gkKitB64(part.i, Uint32Array) : gkKitB64(part.i, Uint16Array);
  const corners = numbers.position.length / 3;
  const whole = numbers.normal.length === 3 * corners && numbers.uv.length === 2 * corners;
  if (!whole || index.some((i) => i >= corners)) throw new Error('a mesh that is not whole');
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.BufferAttribute(numbers.position, 3));
  g.setAttribute('normal', new THREE.BufferAttribute(numbers.normal, 3));
  g.setAttribute('uv', new THREE.BufferAttribute(numbers.uv, 2));
  g.setIndex(new THREE.BufferAttribute(index, 1));
  g.computeBoundingSphere();
  return g;
}

/** How much of a flag's normals points up, for each part that points away from its cloth. */
const FLAG_UP = 2.6;

/** A cloth that hangs from a pole along x: light from above falls on both sides alike, as through cloth. */
export function lightThroughFlag({ attributes }: THREE.BufferGeometry): void {
  const { position, normal } = attributes;
  for (let k = 0; k < normal.count; k++) {
    const z = normal.getZ(k);
    if (position.getX(k) < 0.06 || Math.abs(z) < 0.5) continue;
    const side = Math.sign(z) / Math.hypot(1, FLAG_UP);
    normal.setXYZ(k, 0, FLAG_UP * Math.abs(side), side);
  }
}

/**
 * Leaves are lit from the side their normals point to, also where their back is seen. They have no gloss:
 * against the sun, a back would shine like a mirror.
 */
export function lightBothSidesAlike(m: THREE.Material): void {
  m.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader
      .replace(
        '#include <normal_fragment_begin>',
        THREE.ShaderChunk.normal_fragment_begin.replace(
          /float faceDirection = [^;]+;/,
          'float faceDirection = 1.0;',
        ),
      )
      .replace(
        '#include <lights_fragment_end>',
        `#include <lights_fragment_end>
reflectedLight.directSpecular = reflectedLight.indirectSpecular = vec3(0.0);`,
      );
  };
  m.customProgramCacheKey = () => 'kit leaves';
}

/**
 * The material of a kit; `picture` is unflipped. Cut-out ones bring a depth material for shadows.
 * With `tinted` every corner brings a tint.
 */
export function kitMaterial(
  about: KitMaterial,
  picture: THREE.Texture | null,
  tinted = false,
): THREE.MeshStandardMaterial {
  const m = new THREE.MeshStandardMaterial({
    name: about.naam,
    color: new THREE.Color(...about.kleur),
    map: picture,
    roughness: 0.82,
    metalness: 0,
    side: about.dubbel ? THREE.DoubleSide : THREE.FrontSide,
    vertexColors: tinted,
  });
  if (!about.alpha) return m;
  m.alphaTest = 0.45;
  lightBothSidesAlike(m);
  m.userData.diepte = new THREE.MeshDepthMaterial({
    depthPacking: THREE.RGBADepthPacking,
    map: picture,
    alphaTest: 0.45,
    side: THREE.DoubleSide,
  });
  return m;
}
