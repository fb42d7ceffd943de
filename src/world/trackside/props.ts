/** Small things along the road: lamps, posts, tyres, rocks, boats. */

import * as THREE from 'three';
import { mulc, V3, type Vec3 } from '../../core/base/math';
import { hash2, rng } from '../../core/base/noise';
import { canvasTex, radialFill } from '../../core/shapes/canvas';
import { cilinder, doos, kegel, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { rectOnWall } from '../base/houseparts';
import { flagCloth, screenColour, staaf, triangleAwayFrom } from '../base/shapes';
import { standingPerson } from './people';

const BLACK: Vec3 = [0.07, 0.07, 0.08];

/** An angular boulder about 3 m wide, sunk a little into the ground. */
export function rotsblok(): MeshData {
  const m = leegMesh();
  const r = rng(5);
  const seg = 8;
  const ring = 5;
  // The eight points of row 0 all fall on the top, since sin(0) is 0 and the hash gets column 0
  // for each. From row 2 down the hash row stays 2, so a column keeps its own bulge while its
  // width grows only from 0.95 to 1.03, 1.08 and 1.13.
  const angle = (i: number, j: number): Vec3 => {
    const th = (i / ring) * Math.PI;
    // The modulo makes column 8 the same point as column 0, which closes the seam.
    const ph = ((j % seg) / seg) * 2 * Math.PI;
    // Below its middle a boulder goes straight down into the ground.
    const depth = Math.max(0, i - 2);
    const k = 0.75 + 0.5 * hash2(Math.min(i, 2), i === 0 ? 0 : j % seg, 12);
    const width = depth ? 0.98 + 0.05 * depth : Math.sin(th);
    const y = 0.5 + Math.cos(th) * 1.2 * (0.8 + 0.3 * k) - 0.2 * depth;
    return [Math.cos(ph) * width * 1.6 * k, y, Math.sin(ph) * width * 1.3 * k];
  };
  // Reference point inside the rock, from which the faces are turned away.
  const centre: Vec3 = [0, 0.4, 0];
  // In the top band a and b coincide, so the triangle a, b, c would have no area and only a, c, d
  // is drawn.
  for (let i = 0; i < ring; i++) {
    for (let j = 0; j < seg; j++) {
      const a = angle(i, j);
      const b = angle(i, j + 1);
      const c = angle(i + 1, j + 1);
      const d = angle(i + 1, j);
      // Faces that look up are lighter and carry some moss.
      for (const [p, q, t] of i === 0
        ? [[a, c, d]]
        : i === ring - 1
          ? [[a, b, c]]
          : [
              [a, b, c],
              [a, c, d],
            ]) {
        const n = V3.norm(V3.cross(V3.sub(q, p), V3.sub(t, p)));
        // The normal's sign depends on the corner order, hence the absolute value. Faces with a
        // mean height of 0.6 or less count for 0.3, so a flat face low down stays dull.
        const upness = Math.abs(n[1]) * (p[1] + q[1] + t[1] > 1.8 ? 1 : 0.3);
        // A level face on top with a draw of 0.5 gets 0.72 + 0.125 + 0.2 = 1.045. The draw happens
        // once per triangle, so a change in the number or order of faces reshuffles the shades.
        const s = 0.72 + 0.25 * r() + 0.2 * upness;
        triangleAwayFrom(
          m,
          p,
          q,
          t,
          [0.52 * s, (0.5 + 0.03 * upness) * s, 0.47 * s * (1 - 0.12 * upness)],
          centre,
        );
      }
    }
  }
  m._mat = 'rots';
  m._gfx2 = ['mos0', 'mos1', 'mos2'];
  return m;
}

/** Colour of the belt around a stack of tyres, by its place in the wall. */
const beltColour = (k: number): Vec3 => (k % 2 ? [0.93, 0.93, 0.92] : [0.82, 0.13, 0.1]);

/** A wall of stacked tyres, 6 m long, held together by a painted belt. */
export function bandenstapel(sides = 8): MeshData {
  const m = leegMesh();
  for (let k = 0; k < 7; k++) {
    // Columns stand 0.9 m apart and a tyre is 0.88 m wide, which leaves 2 cm between neighbours.
    // The outer tyres reach x = -3.14 and 3.14.
    const x = -2.7 + 0.9 * k;
    const colour = beltColour(k);
    // Each tyre is two cones that meet at the bulge, light there and dark at both rims, so that
    // the grooves between the layers show. Layers start at -0.05, 0.27 and 0.59, and the middle
    // one carries the belt.
    for (let b = 0; b < 3; b++) {
      const y = -0.05 + 0.32 * b;
      const c = b === 1 ? colour : BLACK;
      staaf(m, [x, y, 0], [x, y + 0.15, 0], 0.37, 0.44, sides, mulc(c, 0.4), c);
      staaf(m, [x, y + 0.15, 0], [x, y + 0.3, 0], 0.44, 0.37, sides, c, mulc(c, 0.4));
    }
    // Lid in the open top tyre. It lies just under the rim at 0.89, where the cone is about 0.384
    // wide, so a radius of 0.38 fits inside.
    cilinder(m, x, 0.86, 0, 0.38, 0.02, sides, mulc(BLACK, 0.6));
  }
  return m;
}

/** The same wall from afar: its belt between two dark rows. */
export function bandenstapelVer(): MeshData {
  const m = leegMesh();
  const row = (x0: number, x1: number, y: number, colour: Vec3) =>
    doos(m, x0, y, -0.4, x1, y + 0.32, 0.4, mulc(colour, 0.75));
  for (const y of [-0.05, 0.56]) row(-3.1, 3.1, y, BLACK);
  // Blocks share their centres and colours with the columns of the detailed wall: k = 0 spans
  // -3.12 to -2.28, around -2.7. Change both together, or the belt jumps when one replaces the
  // other.
  for (let k = 0; k < 7; k++) row(0.9 * k - 3.12, 0.9 * k - 2.28, 0.25, beltColour(k));
  return m;
}

/**
 * A sailing boat of about 6 m with its bow toward -z. The keel lies below y = 0 and the mast ends
 * at 8.9.
 */
export function zeilboot(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.95, 0.95, 0.94];
  const blue: Vec3 = [0.16, 0.3, 0.52];
  // Hull: cross sections from stern to bow, [z, half width, keel, deck].
  const ribs = [
    [3, 0.72, -0.3, 0.85],
    [1, 0.95, -0.5, 0.8],
    [-1.2, 0.8, -0.5, 0.9],
    [-3.2, 0.04, -0.1, 1.15],
  ] as const;
  // Three hull sections between four ribs; neighbours share a rib and so join without a gap.
  for (let s = 0; s < 3; s++) {
    const [z0, b0, k0, d0] = ribs[s];
    const [z1, b1, k1, d1] = ribs[s + 1];
    for (const k of [1, -1]) {
      const centre: Vec3 = [0, 0.6, (z0 + z1) / 2];
      // Heights h run from keel (0) to deck (1), and f is the share of the half width there. At
      // the stern, h = 0.45 and f = 0.85 give y = -0.3 + 1.15 * 0.45 = 0.22 and x = 0.61.
      const face = (h0: number, h1: number, f0: number, f1: number, c: Vec3) => {
        const p = (b: number, y: number, z: number): Vec3 => [k * b, y, z];
        const [a, q, t, u] = [
          p(b0 * f0, k0 + (d0 - k0) * h0, z0),
          p(b1 * f0, k1 + (d1 - k1) * h0, z1),
          p(b1 * f1, k1 + (d1 - k1) * h1, z1),
          p(b0 * f1, k0 + (d0 - k0) * h1, z0),
        ];
        triangleAwayFrom(m, a, q, t, c, centre);
        triangleAwayFrom(m, a, t, u, c, centre);
      };
      // Each strip starts with the height and width at which the one below ends (0.45 with 0.85,
      // 0.6 with 0.93). Keep these pairs equal, or the hull splits lengthwise.
      face(0, 0.45, 0.3, 0.85, mulc(blue, 0.8));
      face(0.45, 0.6, 0.85, 0.93, [0.8, 0.16, 0.12]);
      face(0.6, 1, 0.93, 1, white);
      // Half of the deck, 5 cm lower along the middle than at the edge. The reference point far
      // below turns it upward.
      triangleAwayFrom(
        m,
        [0, d0 - 0.05, z0],
        [k * b0, d0, z0],
        [k * b1, d1, z1],
        [0.72, 0.55, 0.36],
        [0, -9, 0],
      );
      triangleAwayFrom(
        m,
        [0, d0 - 0.05, z0],
        [k * b1, d1, z1],
        [0, d1 - 0.05, z1],
        [0.72, 0.55, 0.36],
        [0, -9, 0],
      );
    }
  }
  // Closes the stern between the deck corners and the keel of the first rib; its numbers must
  // follow that rib.
  triangleAwayFrom(m, [-0.72, 0.85, 3], [0.72, 0.85, 3], [0, -0.3, 3], white, [0, 0, 0]);
  doos(m, -0.5, 0.8, -0.9, 0.5, 1.25, 0.9, white, [0.85, 0.87, 0.9]);
  rectOnWall(m, '+x', 0.5, -0.7, 0.7, 0.95, 1.15, [0.15, 0.2, 0.28]);
  rectOnWall(m, '-x', -0.5, -0.7, 0.7, 0.95, 1.15, [0.15, 0.2, 0.28]);
  staaf(m, [0, 0.8, 0.3], [0, 8.9, 0.3], 0.07, 0.04, 6, [0.6, 0.6, 0.6]);
  // The boom sticks out 0.4 m behind the stern, to the z of the mainsail's rear corner.
  staaf(m, [0, 1.5, 0.3], [0, 1.5, 3.4], 0.05, 0.04, 5, [0.6, 0.6, 0.6]);
  // Sails swell to one side; each has two panels.
  const mainsail: Vec3 = [0.98, 0.97, 0.94];
  const fok: Vec3 = [0.95, 0.45, 0.2];
  // The triangles of a sail meet in one belly point, 0.35 m to +x, and differ slightly in shade so
  // that the folds show. The reference point at x = -9 turns them toward the swollen side.
  triangleAwayFrom(m, [0, 1.6, 0.35], [0, 8.6, 0.35], [0.35, 3.6, 1.9], mainsail, [-9, 3, 0]);
  triangleAwayFrom(
    m,
    [0, 1.6, 0.35],
    [0.35, 3.6, 1.9],
    [0.1, 1.6, 3.4],
    mulc(mainsail, 0.95),
    [-9, 3, 0],
  );
  triangleAwayFrom(
    m,
    [0, 8.6, 0.35],
    [0.35, 3.6, 1.9],
    [0.1, 1.6, 3.4],
    mulc(mainsail, 0.9),
    [-9, 3, 0],
  );
  const belly: Vec3 = [0.35, 3.2, -1.1];
  triangleAwayFrom(m, [0, 1.5, 0], [0, 7.6, 0.2], belly, fok, [-9, 3, 0]);
  triangleAwayFrom(m, [0, 7.6, 0.2], [0, 1.4, -2.9], belly, mulc(fok, 0.9), [-9, 3, 0]);
  triangleAwayFrom(m, [0, 1.5, 0], [0, 1.4, -2.9], belly, mulc(fok, 0.95), [-9, 3, 0]);
  return m;
}

/** A 17 m floodlight mast; the lamps look along -z, to the road. */
export function lichtmast(): MeshData {
  const m = leegMesh();
  const steel: Vec3 = [0.34, 0.36, 0.42];
  const hood: Vec3 = [0.22, 0.23, 0.27];
  doos(m, -0.45, -1, -0.45, 0.45, 0.35, 0.45, [0.6, 0.6, 0.58]);
  staaf(m, [0, 0.2, 0], [0, 16.4, 0], 0.24, 0.13, 8, steel);
  doos(m, -1.5, 16.1, -0.1, 1.5, 16.25, 0.1, steel);
  doos(m, -1.5, 17.1, -0.1, 1.5, 17.25, 0.1, steel);
  for (const y of [15.85, 16.85]) {
    // Four hoods of 0.54 m, 0.18 m apart, run from -1.35 to 1.35 and so sit centred on the mast.
    for (let k = 0; k < 4; k++) {
      const x = -1.35 + 0.72 * k;
      doos(m, x, y, -0.45, x + 0.54, y + 0.62, 0.05, hood);
      // The lamp glass has colour values above 1, brighter than white paint.
      rectOnWall(m, '-z', -0.45, x + 0.05, x + 0.49, y + 0.06, y + 0.56, [3.2, 3.0, 2.5]);
    }
  }
  return m;
}

/** A street lamp whose arm reaches along -z, over the road side. */
export function lantaarn(): MeshData {
  const m = leegMesh();
  const steel: Vec3 = [0.3, 0.31, 0.35];
  // Each rod begins at the point and with the radius where the previous one ends, so the bends
  // show no step.
  staaf(m, [0, -0.5, 0], [0, 5.4, 0], 0.1, 0.07, 6, steel);
  staaf(m, [0, 5.4, 0], [0, 5.95, -0.5], 0.07, 0.06, 6, steel);
  staaf(m, [0, 5.95, -0.5], [0, 6.05, -1.6], 0.06, 0.05, 6, steel);
  doos(m, -0.22, 5.98, -2.1, 0.22, 6.12, -1.3, steel);
  doos(m, -0.17, 5.92, -2.0, 0.17, 5.98, -1.4, [2.4, 2.2, 1.6]);
  return m;
}

/** The hut of a marshal, open to the road on -z, with a flag ready. */
export function marshalpost(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.96, 0.96, 0.96];
  const orange = screenColour('#ff6a10');
  doos(m, -1, -1.2, -1, 1, 0.15, 1, [0.55, 0.55, 0.54]);
  // This box is closed, so the marshal, whose feet are at the floor height of 0.15, shows only
  // above its top at 1.1.
  doos(m, -0.9, 0.15, -0.9, 0.9, 1.1, 0.9, white, [0.9, 0.9, 0.91]);
  for (const x of [-0.85, 0.85])
    for (const z of [-0.85, 0.85]) doos(m, x - 0.06, 1.1, z - 0.06, x + 0.06, 2.3, z + 0.06, white);
  doos(m, -0.9, 1.1, 0.8, 0.9, 2.3, 0.9, white, [0.86, 0.86, 0.88]);
  // Lies on the front of the back wall, so it is seen through the opening above the parapet.
  rectOnWall(m, '-z', 0.8, -0.7, 0.7, 1.1, 2.2, [0.2, 0.24, 0.3], 0.02);
  doos(m, -1.15, 2.3, -1.25, 1.15, 2.45, 1.05, orange, mulc(orange, 0.85));
  rectOnWall(m, '-z', -0.9, -0.9, 0.9, 0.55, 0.85, orange);
  const take = {
    broek: orange,
    sweater: orange,
    huid: screenColour('#dba47c'),
    haar: 0.2,
    cap: true,
  };
  standingPerson(m, { ...take, x: -0.3, y: 0.15, z: 0.1, lengte: 0.95, arm: false });
  // Yellow flag on its stick.
  staaf(m, [1, 1, -0.95], [1.15, 2.9, -1.1], 0.025, 0.025, 5, [0.4, 0.3, 0.2]);
  // Both halves share the edge from [1.1, 2.2] to [1.85, 2.5], and the left corners lie on the
  // slanting stick. The reference point at z = 9 turns them to the road.
  triangleAwayFrom(
    m,
    [1.1, 2.2, -1.05],
    [1.15, 2.9, -1.1],
    [1.85, 2.5, -0.9],
    [0.98, 0.85, 0.1],
    [1, 2, 9],
  );
  triangleAwayFrom(
    m,
    [1.1, 2.2, -1.05],
    [1.85, 2.5, -0.9],
    [1.75, 1.95, -0.85],
    [0.9, 0.76, 0.08],
    [1, 2, 9],
  );
  return m;
}

/** A flagpole of 7 m with a waving flag. */
export function vlaggenmast(colour: Vec3): MeshData {
  const m = leegMesh();
  staaf(m, [0, -0.6, 0], [0, 7, 0], 0.07, 0.045, 6, [0.85, 0.85, 0.88]);
  kegel(m, 0, 7, 0, 0.09, 0.14, [0.9, 0.75, 0.3], 6);
  // Zero at e = 0, so the cloth stays fixed at the pole and swings only further out.
  const wave = (e: number) => 0.12 * Math.sin(1.3 * e);
  for (let e = 0; e < 4; e++) {
    const x0 = 0.06 + 0.45 * e;
    const x1 = x0 + 0.45;
    // Sag makes the panels join: the first ends at a top height of 6.87, and the second starts at
    // 6.9 - 0.03 = 6.87.
    const sag = 0.03 * e;
    const c = mulc(colour, e % 2 ? 0.86 : 1);
    flagCloth(
      m,
      [
        [x0, 5.6 - sag, wave(e)],
        [x1, 5.57 - sag, wave(e + 1)],
        [x1, 6.87 - sag, wave(e + 1)],
        [x0, 6.9 - sag, wave(e)],
      ],
      c,
    );
  }
  return m;
}

/** Additive light on the ground: a soft disc in a colour. */
export function lichtVlekMat(
  colour: THREE.ColorRepresentation,
  strength: number,
): THREE.MeshBasicMaterial {
  // White with falling opacity, so that the colour below tints it. A strength of 0.6 gives 0.6 in
  // the middle, 0.21 halfway and 0 at the rim, where nothing is added and no edge shows.
  const map = canvasTex(128, 128, (ctx) =>
    radialFill(ctx, 128, 0, [
      [0, `rgba(255,255,255,${strength})`],
      [0.5, `rgba(255,255,255,${strength * 0.35})`],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );
  // Without depth writes, overlapping discs don't cut each other out and their light adds up.
  return new THREE.MeshBasicMaterial({
    map,
    color: colour,
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    fog: true,
  });
}
