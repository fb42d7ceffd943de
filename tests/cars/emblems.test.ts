import * as THREE from 'three';
import { describe, expect, it } from 'vitest';
import { plaatjeGeo } from '../../src/cars/badges/badgeplate';
import { type DecalOptions, plakDecal } from '../../src/cars/badges/decal';
import { BADGE_PLEK, MERKEN, merkVan, TYPE_MERK } from '../../src/cars/base/makes';
import { geometry } from '../../src/core/geometry';
import type { Vec3 } from '../../src/core/math';
import { leegMesh, push4 } from '../../src/core/mesh';
import { CAR_TYPES } from '../../src/data/cartypes';

const VERF = new THREE.MeshBasicMaterial({ side: THREE.DoubleSide });

/** A body of upright panels that face +z: [left edge, right edge, z, painted]. */
function lijf(panelen: [x0: number, x1: number, z: number, lak: number][]): THREE.Mesh {
  const p: number[] = [];
  const lak: number[] = [];
  const index: number[] = [];
  for (const [x0, x1, z, verf] of panelen) {
    const i = p.length / 3;
    p.push(x0, 0, z, x1, 0, z, x1, 2, z, x0, 2, z);
    lak.push(verf, verf, verf, verf);
    // the second triangle is wound the other way round
    index.push(i, i + 1, i + 2, i, i + 3, i + 2);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  const n = p.map((_, i) => (i % 3 === 2 ? 1 : 0));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('lak', new THREE.Float32BufferAttribute(lak, 1));
  geo.setIndex(index);
  return new THREE.Mesh(geo, VERF);
}

const plak = (body: THREE.Mesh, opties?: DecalOptions, x = 0) =>
  plakDecal(body, [x, 1, 9], [0, 0, -2], [0, 1, 0], 0.4, 0.2, VERF, opties);

const lijst = (decal: THREE.Mesh | null, naam: string) => [
  ...(decal?.geometry.getAttribute(naam).array ?? []),
];

describe('a decal', () => {
  it('lies just over the surface, upright, cut to its size and seen from outside', () => {
    const body = lijf([[-1, 1, 2, 1]]);
    body.position.set(5, 0, 7);
    body.rotation.y = 1;
    const decal = plak(body);
    expect(decal?.parent).toBe(body);
    const p = lijst(decal, 'position');
    const uv = lijst(decal, 'uv');
    for (let i = 0; i < p.length / 3; i++) {
      expect(uv[2 * i]).toBeCloseTo((p[3 * i] - 0.0013) / 0.4 + 0.5, 4);
      expect(uv[2 * i + 1]).toBeCloseTo((p[3 * i + 1] - 1) / 0.2 + 0.5, 4);
      expect(p[3 * i + 2]).toBeCloseTo(2.0035, 4);
    }
    expect([Math.min(...uv), Math.max(...uv)].map((v) => Math.round(v * 1e4))).toEqual([0, 1e4]);
    // every triangle anticlockwise, so that a one-sided material shows it
    for (let i = 0; i < p.length; i += 9) {
      const [ax, ay, , bx, by, , cx, cy] = p.slice(i, i + 8);
      expect((bx - ax) * (cy - ay) - (by - ay) * (cx - ax)).toBeGreaterThan(0);
    }
  });

  it('finds the surface beside the seam between two halves', () => {
    const halven = lijf([
      [-1, -0.0005, 2, 1],
      [0.0005, 1, 2, 1],
    ]);
    expect(plak(halven)).not.toBeNull();
  });

  it('passes glass unless it may lie on it', () => {
    const body = lijf([
      [-1, 1, 2, 0],
      [-1, 1, 1, 1],
    ]);
    expect(lijst(plak(body), 'position')[2]).toBeCloseTo(1.0035, 4);
    expect(lijst(plak(body, { ookNietLak: true }), 'position')[2]).toBeCloseTo(2.0035, 4);
  });

  it('is left out where nothing is hit or nothing looks its way', () => {
    const body = lijf([[-1, 1, 2, 1]]);
    expect([plak(body, {}, 4), plak(body, { minFacing: 1.1 }), body.children]).toEqual([
      null,
      null,
      [],
    ]);
  });

  it('mirrors only the picture', () => {
    const body = lijf([[-1, 1, 2, 1]]);
    const gewoon = plak(body);
    const spiegel = plak(body, { spiegel: true });
    const rond = (l: number[]) => l.map((v) => Math.round(v * 1e4));
    expect(rond(lijst(spiegel, 'position')).sort()).toEqual(rond(lijst(gewoon, 'position')).sort());
    const plekBij = (d: THREE.Mesh | null, u: number) => {
      const k = lijst(d, 'uv').findIndex((v, i) => i % 2 === 0 && Math.abs(v - u) < 1e-4);
      return lijst(d, 'position')[(k / 2) * 3];
    };
    expect(plekBij(gewoon, 0)).toBeCloseTo(plekBij(spiegel, 1), 4);
    expect(plekBij(gewoon, 0)).toBeLessThan(plekBij(gewoon, 1));
  });
});

describe('makes', () => {
  it('know every car, its place for the badge and its lettering', () => {
    for (const type of Object.keys(CAR_TYPES)) {
      expect(Object.hasOwn(MERKEN, TYPE_MERK[type] ?? ''), type).toBe(true);
      expect(BADGE_PLEK[type], type).toBeDefined();
      expect(merkVan(type).model[type], type).toBeTruthy();
    }
  });

  it('stand in for a car that has none', () => {
    expect(merkVan('constructor')).toBe(MERKEN.mervald);
  });
});

describe('a badge', () => {
  /** A nose that leans back 45 degrees, with a grille of slats 4 cm before its bottom. */
  const neus = () => {
    const m = leegMesh();
    const wand = (y0: number, y1: number, diep: number) => {
      const z = (y: number) => 2 - y - diep;
      const n: Vec3 = [0, Math.SQRT1_2, Math.SQRT1_2];
      push4(m, [-1, y0, z(y0)], [1, y0, z(y0)], [1, y1, z(y1)], [-1, y1, z(y1)], n, [1, 1, 1]);
    };
    wand(0, 2, 0.06);
    for (let y = 0.8; y < 1.2; y += 0.05) wand(y, y + 0.02, 0);
    return new THREE.Mesh(geometry(m), VERF);
  };

  it('leans with the body and rests on its highest parts, whole and smooth', () => {
    const geo = plaatjeGeo(neus(), [0, 1, 9], [0, 0, -1], 0.2);
    const p = [...(geo?.getAttribute('position').array ?? [])];
    const langs = (i: number) => (p[3 * i + 1] - p[3 * i + 2]) * Math.SQRT1_2;
    const boven = p.filter((_, i) => i % 3 === 0).map((_, i) => p[3 * i + 1] + p[3 * i + 2] - 2);
    for (const h of boven) {
      expect(h * Math.SQRT1_2).toBeGreaterThan(0);
      expect(h * Math.SQRT1_2).toBeLessThan(0.012);
    }
    expect(langs(p.length / 3 - 1) - langs(0)).toBeCloseTo(0.2, 2);
  });
});
