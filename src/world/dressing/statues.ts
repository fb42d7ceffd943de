/** Two statues that the world knows, each in a frame of its own: it stands at the origin and looks to +z. */
import * as THREE from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { decorAnim } from '../../core/picture/engine';

/**
 * Whatever is left out falls back to the defaults in `gk216Mat`. Without `glow` the emissive
 * colour is black, so `glowStrength` then has no effect.
 */
interface Look {
  rough?: number;
  metal?: number;
  flat?: boolean;
  twoSided?: boolean;
  glow?: THREE.ColorRepresentation;
  glowStrength?: number;
}

/**
 * Makes a new material on each call. `joinParts` groups by the object itself, so parts that should
 * end up in one draw must share one instance, not just equal settings.
 */
export const gk216Mat = (
  color: THREE.ColorRepresentation,
  { rough = 0.7, metal = 0, flat = false, twoSided = false, glow, glowStrength = 1 }: Look = {},
): THREE.MeshStandardMaterial =>
  new THREE.MeshStandardMaterial({
    color,
    roughness: rough,
    metalness: metal,
    flatShading: flat,
    side: twoSided ? THREE.DoubleSide : THREE.FrontSide,
    emissive: glow ?? 0x000000,
    emissiveIntensity: glowStrength,
  });

/**
 * The mesh is returned so that the caller can still tilt it; `joinParts` reads the pose later, so
 * a turn set before that call still counts.
 */
export function gk216Zet(
  group: THREE.Object3D,
  geo: THREE.BufferGeometry,
  mat: THREE.Material,
  [x, y, z]: readonly [number, number, number],
  turn = 0,
  shadow = true,
): THREE.Mesh {
  const o = new THREE.Mesh(geo, mat);
  o.position.set(x, y, z);
  o.rotation.y = turn;
  o.castShadow = shadow;
  o.receiveShadow = true;
  group.add(o);
  return o;
}

/** A turned shape, from its outline of [radius, height]. */
export const gk216Lathe = (
  outline: readonly (readonly [number, number])[],
  segments = 32,
): THREE.LatheGeometry =>
  new THREE.LatheGeometry(
    outline.map(([r, y]) => new THREE.Vector2(r, y)),
    segments,
  );

/** Draws the parts of a statue in one call for each material; what moves isn't among them yet. */
function joinParts(group: THREE.Group): void {
  const byMaterial = new Map<THREE.Material, THREE.BufferGeometry[]>();
  for (const part of group.children) {
    if (!(part instanceof THREE.Mesh)) continue;
    const { material, geometry }: { material: THREE.Material; geometry: THREE.BufferGeometry } =
      part;
    // Position and rotation were only set as properties; without this the matrix would still be
    // the identity and the part would be baked in at the origin.
    part.updateMatrix();
    // `mergeGeometries` wants either all shapes indexed or none. The extruded fort has no index
    // but shares its granite with indexed cylinders, so all are brought to the plain form.
    const shape = geometry.index ? geometry.toNonIndexed() : geometry;
    shape.deleteAttribute('uv').applyMatrix4(part.matrix);
    const same = byMaterial.get(material);
    if (same) same.push(shape);
    else byMaterial.set(material, [shape]);
  }
  // Cleared only after the loop, which walks this same list of children. The merged shapes already
  // hold their places, so they go back in at 0, 0, 0.
  group.clear();
  for (const [material, shapes] of byMaterial)
    gk216Zet(group, mergeGeometries(shapes), material, [0, 0, 0]);
}

/** Lays folds into a robe: each corner's x and z by a factor, and z flatter. */
function fold(
  robe: THREE.BufferGeometry,
  flat: number,
  factor: (a: number, y: number) => number,
): THREE.BufferGeometry {
  const p = robe.attributes.position;
  for (let k = 0; k < p.count; k++) {
    const [x, y, z] = [p.getX(k), p.getY(k), p.getZ(k)];
    // The angle comes from the round outline, before z is flattened, so the folds are spread
    // evenly around it.
    const f = factor(Math.atan2(z, x), y);
    p.setXYZ(k, x * f, y, z * f * flat);
  }
  // The lathe's normals belong to the smooth shape; without new ones the folds would hardly show
  // in the light.
  robe.computeVertexNormals();
  return robe;
}

/** The figure with spread arms on its pedestal: 36 m high at scale 1. */
export function gk216Christus(scale: number, night: boolean): THREE.Group {
  const g = new THREE.Group();
  const stone = gk216Mat('#e9e3d6', {
    rough: 0.85,
    glow: night ? '#fff2d8' : undefined,
    glowStrength: 0.35,
  });
  const base = gk216Mat('#cfc8ba', { rough: 0.9 });
  gk216Zet(g, new THREE.BoxGeometry(10, 8, 10), base, [0, 4, 0]);
  gk216Zet(g, new THREE.BoxGeometry(8.4, 1, 8.4), base, [0, 8.5, 0]);
  const robe = gk216Lathe(
    [
      [0, 0],
      [3.4, 0],
      [3.2, 4],
      [2.9, 9],
      [2.7, 13],
      [2.9, 16],
      [3.3, 19],
      [3.6, 21.5],
      [2.6, 23.2],
      [1.1, 23.8],
      [0, 24],
    ],
    28,
  );
  // Nine folds around, fading upward: 4.5% of the radius at the hem, 2.25% at 10 m and none from
  // 20 m, so that the shoulders stay smooth.
  const folds = (a: number, y: number): number =>
    y < 20 ? 1 + 0.045 * Math.sin(9 * a) * (1 - y / 20) : 1;
  gk216Zet(g, fold(robe, 0.78, folds), stone, [0, 9, 0]);
  gk216Zet(g, new THREE.CylinderGeometry(0.75, 0.9, 1.6, 12), stone, [0, 33.2, 0]);
  gk216Zet(g, new THREE.SphereGeometry(1.45, 18, 14), stone, [0, 34.6, 0.2]);
  for (const k of [-1, 1]) {
    const arm = gk216Zet(g, new THREE.CylinderGeometry(0.85, 1.25, 12.5, 12), stone, [
      7.9 * k,
      30.6,
      0,
    ]);
    // Just short of a right angle, so each arm droops a little: its middle is at 30.6 m, its outer
    // end about 0.15 m lower. The inner end, 1.65 m from the axis, is hidden in the robe.
    arm.rotation.z = (k * 0.985 * Math.PI) / 2;
    const sleeve = new THREE.CylinderGeometry(1.3, 1.9, 3.2, 12, 1, true);
    const cuff = gk216Zet(g, sleeve, stone, [10.6 * k, 30.3, 0], 0, false);
    cuff.rotation.z = (k * Math.PI) / 2;
    gk216Zet(g, new THREE.BoxGeometry(1.6, 1.1, 0.6), stone, [14.6 * k, 30.4, 0], 0, false);
  }
  joinParts(g);
  g.scale.setScalar(scale);
  return g;
}

/** The lady with the torch on her fort: 97 m high at scale 1. */
export function gk216Vrijheid(scale: number, night: boolean): THREE.Group {
  const g = new THREE.Group();
  // Floodlit at night, without a light that every pixel of the picture would pay for.
  const lit = (glow: string, glowStrength: number) => (night ? { glow, glowStrength } : {});
  const copper = gk216Mat('#5f9e8b', { rough: 0.6, metal: 0.25, ...lit('#6fb8a2', 0.5) });
  const granite = gk216Mat('#b9ae9c', { rough: 0.85, ...lit('#c9b48e', 0.3) });
  const gold = gk216Mat('#ffc23a', {
    metal: 0.6,
    rough: 0.3,
    glow: '#ff9a10',
    glowStrength: night ? 2.2 : 0.9,
  });
  // Corners lie in turn 42 and 30 m out, which makes a star of eleven points. The number of
  // corners must stay even, or two outer ones would meet where the outline closes.
  const outline = Array.from({ length: 22 }, (_, k) => {
    const a = (k / 22) * 2 * Math.PI;
    const r = k % 2 ? 30 : 42;
    return new THREE.Vector2(r * Math.cos(a), r * Math.sin(a));
  });
  // A shape is extruded along z; the quarter turn lays it flat, with its top at 7 m.
  const fort = new THREE.ExtrudeGeometry(new THREE.Shape(outline), {
    depth: 7,
    bevelEnabled: false,
  }).rotateX(-Math.PI / 2);
  gk216Zet(g, fort, granite, [0, 0, 0]);
  // Radii, height and middle of each block. They stack from the fort up: 7 to 19 m, 19 to 45 m,
  // and a slab up to 47.25 m in which the robe's hem at 47 m is sunk.
  for (const [top, bottom, high, y] of [
    [11, 13, 12, 13],
    [8.5, 10, 26, 32],
    [9.5, 9.5, 2.5, 46],
  ]) {
    // Four segments make a square block whose radius runs to its corners; the eighth of a turn
    // brings its flat sides to face along x and z.
    const block = new THREE.CylinderGeometry(top, bottom, high, 4, 1).rotateY(Math.PI / 4);
    gk216Zet(g, block, granite, [0, y, 0]);
  }
  const robe = gk216Lathe(
    [
      [0, 0],
      [5, 0],
      [4.8, 6],
      [4.2, 14],
      [3.8, 20],
      [4.2, 25],
      [3.4, 29],
      [1.6, 31],
      [0, 31.5],
    ],
    28,
  );
  // The height shifts the phase, so these seven folds wind around the body, by about 1.35 rad from
  // hem to neck.
  const folds = (a: number, y: number): number => 1 + 0.05 * Math.sin(7 * a + 0.3 * y);
  gk216Zet(g, fold(robe, 0.85, folds), copper, [0, 47, 0]);
  gk216Zet(g, new THREE.SphereGeometry(2.1, 18, 14), copper, [0, 80.2, 0.3]);
  const up = new THREE.Vector3(0, 1, 0);
  for (let p = 0; p < 7; p++) {
    // A fan over her forehead, from ear to ear.
    const h = 0.32 * (p - 3);
    const ray = gk216Zet(g, new THREE.ConeGeometry(0.45, 4.2, 6), copper, [
      2.6 * Math.sin(h),
      82 + 1.4 * Math.cos(h),
      0.6,
    ]);
    // A cone points along +y, so it is turned from there to its own direction, up to 0.96 rad
    // sideways and a little forward. Both vectors must have length 1 here.
    ray.quaternion.setFromUnitVectors(
      up,
      new THREE.Vector3(Math.sin(h), Math.cos(h), 0.25).normalize(),
    );
  }
  const arm = gk216Zet(g, new THREE.CylinderGeometry(1, 1.25, 14, 10), copper, [3.4, 83, 0]);
  // Leans the top outward to about x 4.65, y 89.9, where the torch's handle begins; moving the arm
  // means moving handle, bowl and flame too.
  arm.rotation.z = -0.18;
  gk216Zet(g, new THREE.CylinderGeometry(1.1, 0.7, 3.2, 10), copper, [4.7, 91, 0]);
  gk216Zet(g, new THREE.CylinderGeometry(1.7, 1.2, 1.4, 12), gold, [4.8, 93.2, 0]);
  const tablet = gk216Zet(g, new THREE.BoxGeometry(4.2, 6.4, 1.2), copper, [-3.6, 66, 2.6]);
  tablet.rotation.z = 0.18;
  joinParts(g);
  // Added after the joining, since it must remain a mesh of its own: `torch` scales it about its
  // own middle, and its height swings between about 3.2 and 4 m.
  const flame = gk216Zet(g, new THREE.ConeGeometry(1.3, 3.6, 10), gold, [4.8, 95.6, 0]);
  g.scale.setScalar(scale);
  decorAnim.push(function torch(t) {
    flame.scale.set(
      1 + 0.08 * Math.sin(9 * t),
      1 + 0.12 * Math.sin(11 * t),
      1 + 0.08 * Math.cos(8 * t),
    );
  });
  return g;
}
