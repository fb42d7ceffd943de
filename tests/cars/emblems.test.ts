/*
 * Checks what is stuck on a car body: flat decals, the table of makes and the raised badge plate.
 * Small hand-made bodies with known planes take the place of cars, so that each expected
 * coordinate can be worked out. The decal tests go through stick, which aims at such a body from
 * the front, and read the resulting vertex arrays back with list. The badge test measures its
 * plate along and across a slope of 45 degrees.
 */
import * as THREE from 'three';
import { describe, expect, it } from 'vitest';
import { badgePlateGeometry } from '../../src/cars/badges/badgeplate';
import { type DecalOptions, plakDecal } from '../../src/cars/badges/decal';
import { BADGE_PLEK, MERKEN, merkVan, TYPE_MERK } from '../../src/cars/base/makes';
import type { Vec3 } from '../../src/core/base/math';
import { geometry } from '../../src/core/shapes/geometry';
import { leegMesh, push4 } from '../../src/core/shapes/mesh';
import { CAR_TYPES } from '../../src/data/cartypes';

/**
 * Double-sided, because a three.js ray passes the back of a one-sided triangle and shell winds
 * half of its triangles backwards.
 */
const PAINT_LOG = new THREE.MeshBasicMaterial({ side: THREE.DoubleSide });

/** A body of upright panels that face +z: [left edge, right edge, z, painted]. */
function shell(panels: [x0: number, x1: number, z: number, lak: number][]): THREE.Mesh {
  const p: number[] = [];
  const paint: number[] = [];
  const index: number[] = [];
  for (const [x0, x1, z, dye] of panels) {
    // Number of the panel's first corner; it must be taken before the new corners are pushed.
    const i = p.length / 3;
    p.push(x0, 0, z, x1, 0, z, x1, 2, z, x0, 2, z);
    paint.push(dye, dye, dye, dye);
    // the second triangle is wound the other way round
    index.push(i, i + 1, i + 2, i, i + 3, i + 2);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  // The normals all point to +z, whatever the winding, so the two triangles of a panel disagree on
  // winding alone.
  const n = p.map((_, i) => (i % 3 === 2 ? 1 : 0));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('lak', new THREE.Float32BufferAttribute(paint, 1));
  geo.setIndex(index);
  return new THREE.Mesh(geo, PAINT_LOG);
}

/**
 * Aims from z = 9 towards -z at height 1, for a picture 0.4 wide and 0.2 high. The direction has
 * length 2, so the result may not depend on a unit vector.
 */
const stick = (body: THREE.Mesh, options?: DecalOptions, x = 0) =>
  plakDecal(body, [x, 1, 9], [0, 0, -2], [0, 1, 0], 0.4, 0.2, PAINT_LOG, options);

const list = (decal: THREE.Mesh | null, name: string) => [
  ...(decal?.geometry.getAttribute(name).array ?? []),
];

describe('a decal', () => {
  it('lies just over the surface, upright, cut to its size and seen from outside', () => {
    const body = shell([[-1, 1, 2, 1]]);
    // The body is moved and turned, yet the expected numbers below stay the same: a decal is a
    // child of the body and has its vertices in the body's own space.
    body.position.set(5, 0, 7);
    body.rotation.y = 1;
    const decal = stick(body);
    expect(decal?.parent).toBe(body);
    const p = list(decal, 'position');
    const uv = list(decal, 'uv');
    for (let i = 0; i < p.length / 3; i++) {
      // The middle lies 0.0013 beside the asked x, so u runs from 0 at x = -0.1987 to 1 at x =
      // 0.2013.
      expect(uv[2 * i]).toBeCloseTo((p[3 * i] - 0.0013) / 0.4 + 0.5, 4);
      expect(uv[2 * i + 1]).toBeCloseTo((p[3 * i + 1] - 1) / 0.2 + 0.5, 4);
      expect(p[3 * i + 2]).toBeCloseTo(2.0035, 4);
    }
    expect([Math.min(...uv), Math.max(...uv)].map((v) => Math.round(v * 1e4))).toEqual([0, 1e4]);
    // every triangle anticlockwise, so that a one-sided material shows it
    for (let i = 0; i < p.length; i += 9) {
      const [ax, ay, , bx, by, , cx, cy] = p.slice(i, i + 8);
      // Twice the signed area seen from +z. Half of the shell's triangles would come out negative
      // if their order were copied.
      expect((bx - ax) * (cy - ay) - (by - ay) * (cx - ax)).toBeGreaterThan(0);
    }
  });

  it('finds the surface beside the seam between two halves', () => {
    // The halves leave a gap of 1 mm around x = 0, through which a ray exactly in the middle would
    // pass.
    const halves = shell([
      [-1, -0.0005, 2, 1],
      [0.0005, 1, 2, 1],
    ]);
    expect(stick(halves)).not.toBeNull();
  });

  it('passes glass unless it may lie on it', () => {
    // The unpainted panel at z = 2 stands before the painted one at z = 1, so the first z of the
    // decal tells which of them it lies on.
    const body = shell([
      [-1, 1, 2, 0],
      [-1, 1, 1, 1],
    ]);
    expect(list(stick(body), 'position')[2]).toBeCloseTo(1.0035, 4);
    expect(list(stick(body, { ookNietLak: true }), 'position')[2]).toBeCloseTo(2.0035, 4);
  });

  it('is left out where nothing is hit or nothing looks its way', () => {
    const body = shell([[-1, 1, 2, 1]]);
    // The panel ends at x = 1, so a try at 4 misses; a cosine is at most 1, so no surface faces
    // well enough for 1.1. The empty list of children shows that a refused decal leaves nothing
    // behind.
    expect([stick(body, {}, 4), stick(body, { minFacing: 1.1 }), body.children]).toEqual([
      null,
      null,
      [],
    ]);
  });

  it('mirrors only the picture', () => {
    const body = shell([[-1, 1, 2, 1]]);
    const plain = stick(body);
    const mirror = stick(body, { spiegel: true });
    const round = (l: number[]) => l.map((v) => Math.round(v * 1e4));
    // Sorting lets the corners come in another order. The first decal already hangs on the body
    // here, and equal places mean that the second did not land on top of it.
    expect(round(list(mirror, 'position')).sort()).toEqual(round(list(plain, 'position')).sort());
    const placeBeside = (d: THREE.Mesh | null, u: number) => {
      // Even places in uv hold u, so k / 2 is the vertex and three times that is the place of its
      // x.
      const k = list(d, 'uv').findIndex((v, i) => i % 2 === 0 && Math.abs(v - u) < 1e-4);
      return list(d, 'position')[(k / 2) * 3];
    };
    expect(placeBeside(plain, 0)).toBeCloseTo(placeBeside(mirror, 1), 4);
    expect(placeBeside(plain, 0)).toBeLessThan(placeBeside(plain, 1));
  });
});

describe('makes', () => {
  it('know every car, its place for the badge and its lettering', () => {
    for (const type of Object.keys(CAR_TYPES)) {
      // An own key is asked for, since names such as 'constructor' are found on every plain
      // object.
      expect(Object.hasOwn(MERKEN, TYPE_MERK[type] ?? ''), type).toBe(true);
      expect(BADGE_PLEK[type], type).toBeDefined();
      expect(merkVan(type).model[type], type).toBeTruthy();
    }
  });

  it('stand in for a car that has none', () => {
    // A bare lookup of 'constructor' would give the inherited function instead of the fallback.
    expect(merkVan('constructor')).toBe(MERKEN.mervald);
  });
});

describe('a badge', () => {
  /** A nose that leans back 45 degrees, with a grille of slats 4 cm before its bottom. */
  const nose = () => {
    const m = leegMesh();
    const wall = (y0: number, y1: number, depth: number) => {
      // The depth is measured along z; 0.06 comes to 0.06 × 0.707 = 0.042 square to the slope.
      const z = (y: number) => 2 - y - depth;
      const n: Vec3 = [0, Math.SQRT1_2, Math.SQRT1_2];
      push4(m, [-1, y0, z(y0)], [1, y0, z(y0)], [1, y1, z(y1)], [-1, y1, z(y1)], n, [1, 1, 1]);
    };
    wall(0, 2, 0.06);
    // Slats 2 cm high, one every 5 cm, stand out from the wall behind them. A plate that followed
    // each ray would dent between them.
    for (let y = 0.8; y < 1.2; y += 0.05) wall(y, y + 0.02, 0);
    return new THREE.Mesh(geometry(m), PAINT_LOG);
  };

  it('leans with the body and rests on its highest parts, whole and smooth', () => {
    const geo = badgePlateGeometry(nose(), [0, 1, 9], [0, 0, -1], 0.2);
    const p = [...(geo?.getAttribute('position').array ?? [])];
    const along = (i: number) => (p[3 * i + 1] - p[3 * i + 2]) * Math.SQRT1_2;
    // On the front of the slats y + z is 2, so this is zero there and positive outside. Times the
    // root of a half it is the distance square to the slope, which must stay under 12 mm.
    const above = p.filter((_, i) => i % 3 === 0).map((_, i) => p[3 * i + 1] + p[3 * i + 2] - 2);
    for (const h of above) {
      expect(h * Math.SQRT1_2).toBeGreaterThan(0);
      expect(h * Math.SQRT1_2).toBeLessThan(0.012);
    }
    // First and last vertex must lie 0.2 apart up the slope. An upright plate of that height would
    // give only 0.141.
    expect(along(p.length / 3 - 1) - along(0)).toBeCloseTo(0.2, 2);
  });
});
