import * as THREE from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { decorAnim } from '../../src/core/engine';
import { keuze } from '../../src/core/settings';
import { CIRCUITS, circuitById } from '../../src/track/circuits';
import { buildPath } from '../../src/track/path';
import { themeFor } from '../../src/track/themes';
import type { TrackPath } from '../../src/track/types';
import { strooiAantal } from '../../src/world/base/scatter';
import { stoomHoogte, uitbarsting } from '../../src/world/base/steam';
import { gk220Bezem } from '../../src/world/broom';
import {
  ANDERE_WERELDEN,
  bouwWereld,
  type WorldLayer,
  zetWereldLagen,
} from '../../src/world/build';
import { bouw, kaleEngine } from './fixture';

const kopieen = (groep: THREE.Object3D): THREE.InstancedMesh[] => {
  const lijst: THREE.InstancedMesh[] = [];
  groep.traverse((o) => o instanceof THREE.InstancedMesh && lijst.push(o));
  return lijst;
};

describe('a world', () => {
  test.each(CIRCUITS.filter((c) => c.soort !== 'stunt').map((c) => c.id))(
    'of %s leaves the road free',
    (id) => {
      const { groep, path } = bouw(id, 'middel');
      for (const beweeg of decorAnim) beweeg(0);
      expect(gk220Bezem(groep, path)).toEqual([]);
    },
  );

  test.each(['nurburgring', 'berg'])('of %s has no tree that floats or sinks', (id) => {
    const { groep, L } = bouw(id, 'middel');
    // The land comes first; land and road share their material.
    const [land] = groep.children;
    const grond = groep.children.filter(
      (o) => o instanceof THREE.Mesh && land instanceof THREE.Mesh && o.material === land.material,
    );
    groep.updateMatrixWorld(true);
    const straal = new THREE.Raycaster();
    const omlaag = new THREE.Vector3(0, -1, 0);
    const m = new THREE.Matrix4();
    const p = new THREE.Vector3();
    const hoogten: number[] = [];
    const bossen = kopieen(groep).filter((o) => o.count >= 60);
    for (const o of bossen) {
      for (let k = 0; k < o.count; k += 37) {
        o.getMatrixAt(k, m);
        p.setFromMatrixPosition(m);
        if (L.idx(p.x, p.z).d < 15) continue;
        straal.set(p.clone().setY(p.y + 2), omlaag);
        const [raak] = straal.intersectObjects(grond, false);
        hoogten.push(raak ? p.y - raak.point.y : Infinity);
      }
    }
    expect(hoogten.length).toBeGreaterThan(40);
    expect(hoogten.filter((h) => Math.abs(h) > 0.05)).toEqual([]);
  });

  test('is the same at every visit', () => {
    const een = bouw('kust');
    const twee = bouw('kust');
    expect(twee.L.pitPlek).toEqual(een.L.pitPlek);
    const [a, b] = [kopieen(een.groep), kopieen(twee.groep)];
    expect(b.length).toBe(a.length);
    a.forEach((o, k) => {
      expect(b[k].instanceMatrix.array).toEqual(o.instanceMatrix.array);
    });
  });

  test('has more in it on a higher level and along a longer lap', () => {
    const op = (q: 'hoog' | 'ultra' | 'laag', lengte: number) => {
      keuze.kwaliteit = q;
      return strooiAantal(1000, lengte);
    };
    expect(op('ultra', 2000)).toBe(1250);
    expect(op('hoog', 2000)).toBe(1000);
    expect(op('laag', 2000)).toBe(400);
    expect(op('hoog', 4400)).toBe(2000);
    expect(op('hoog', 7000)).toBe(2600);
  });
});

describe('the layers around a world', () => {
  const verslag: string[] = [];
  const laag = (name: string, anders: Partial<WorldLayer> = {}): WorldLayer => ({
    name,
    before: () => verslag.push(`${name} before`),
    reset: () => verslag.push(`${name} reset`),
    after: () => verslag.push(`${name} after`),
    ...anders,
  });
  const leeg: TrackPath = { ...buildPath(circuitById('nurburgring')), soort: 'stunt' };
  const bouwLeeg = () =>
    bouwWereld(kaleEngine(), new THREE.Group(), leeg, circuitById(''), themeFor('dag'));

  beforeEach(() => {
    verslag.length = 0;
    ANDERE_WERELDEN.push({
      naam: 'test',
      when: (p) => p.soort === 'stunt',
      bouw: ({ path }) => {
        verslag.push('world');
        if (path.naam === 'kapot') throw new Error('broken');
        return Object.create(null);
      },
    });
  });
  afterEach(() => {
    ANDERE_WERELDEN.pop();
    zetWereldLagen([]);
    leeg.naam = '';
    vi.restoreAllMocks();
  });

  test('prepare from the last to the first and add from the first to the last', () => {
    zetWereldLagen([laag('a'), laag('b', { when: () => false }), laag('c', { reset: undefined })]);
    bouwLeeg();
    expect(verslag).toEqual([
      'c before',
      'b before',
      'a before',
      'world',
      'a reset',
      'a after',
      'b reset',
      'c after',
    ]);
  });

  test('one that fails is named once, and the others go on', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const stuk = () => {
      throw new Error('broken');
    };
    zetWereldLagen([laag('a', { after: stuk }), laag('b')]);
    bouwLeeg();
    expect(warn.mock.calls.map(([naam]) => naam)).toEqual(['a']);
    expect(verslag).toContain('b after');
  });

  test('put their records back when the world itself fails', () => {
    leeg.naam = 'kapot';
    zetWereldLagen([laag('a')]);
    expect(bouwLeeg).toThrow('broken');
    expect(verslag).toEqual(['a before', 'world', 'a reset']);
  });
});

test('the geyser erupts for 3.08 s in every 11 s and reaches 40 m', () => {
  expect(uitbarsting(3)).toBeGreaterThan(0);
  expect(uitbarsting(3.1)).toBe(0);
  expect(uitbarsting(10.9)).toBe(0);
  expect(stoomHoogte(1, true, uitbarsting(11 + 1.54))).toBeCloseTo(40);
});
