import * as THREE from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { WORLD_PARTS } from '../../src/layers/world';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { makeRoom } from '../../src/world/base/room';
import { scatterCount } from '../../src/world/base/scatter';
import { eruption, steamHeight } from '../../src/world/base/steam';
import type { World } from '../../src/world/base/types';
import { buildWorld, type WorldPart } from '../../src/world/build';
import { surveyCircuit } from '../../src/world/survey';
import { bareEngine, copies } from './fixture';

describe('a world', () => {
  test('has more in it on a higher level and along a longer lap', () => {
    const op = (q: 'hoog' | 'ultra' | 'laag', lengte: number) => {
      keuze.kwaliteit = q;
      return scatterCount(1000, lengte);
    };
    expect(op('ultra', 2000)).toBe(1250);
    expect(op('hoog', 2000)).toBe(1000);
    expect(op('laag', 2000)).toBe(400);
    expect(op('hoog', 4400)).toBe(2000);
    expect(op('hoog', 7000)).toBe(2600);
  });
});

describe('the parts of a world', () => {
  const log: string[] = [];
  const part = (name: string, other: Partial<WorldPart> = {}): WorldPart => ({
    name,
    plan: () => {
      log.push(`${name} plans`);
      return () => void log.push(`${name} builds`);
    },
    ...other,
  });
  const broken = (): never => {
    throw new Error('broken');
  };
  const build = (parts: readonly WorldPart[]) => {
    const path = buildPath(circuitById('kust'));
    const theme = themeFor('dag');
    buildWorld(surveyCircuit, parts, {
      engine: bareEngine(),
      groep: new THREE.Group(),
      path,
      def: circuitById('kust'),
      theme,
    });
  };

  beforeEach(() => {
    log.length = 0;
    keuze.kwaliteit = 'laag';
  });
  afterEach(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  });

  test('all plan before the first one builds; gates and switches leave parts out', () => {
    vi.stubGlobal('location', { search: '?v190=0&geen222=1' });
    build([
      part('a'),
      part('b', { plan: undefined, place: () => void log.push('b builds') }),
      part('gated', { when: ({ bioom }) => bioom !== 'kust' }),
      part('off', { off: 'v190' }),
      part('off too', { off: 'geen222=1' }),
      part('c', { off: 'v191' }),
    ]);
    expect(log).toEqual(['a plans', 'c plans', 'a builds', 'b builds', 'c builds']);
  });

  test('one that fails is named once, and the others go on', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    build([
      part('a', { plan: broken, place: () => void log.push('a builds') }),
      part('b', { plan: undefined, place: broken }),
      part('c'),
    ]);
    expect(warn.mock.calls.map(([name]) => name)).toEqual(['a', 'b']);
    expect(log).toEqual(['c plans', 'c builds']);
    expect(() => build([part('ground', { core: true, place: broken })])).toThrow('broken');
  });

  test('no tree grows where a later part has claimed the ground', () => {
    const trees = (claims: boolean) => {
      let w: World | undefined;
      const tents = part('tents', {
        plan: (world) => {
          w = world;
          if (claims) world.room.claim({ x: world.L.cx, z: world.L.cz }, 60);
          return undefined;
        },
      });
      build([...WORLD_PARTS.filter(({ name }) => name === 'woods and rocks'), tents]);
      const m = new THREE.Matrix4();
      const p = new THREE.Vector3();
      let count = 0;
      for (const o of w ? copies(w.groep) : []) {
        for (let k = 0; k < o.count; k++) {
          o.getMatrixAt(k, m);
          p.setFromMatrixPosition(m);
          if (w && Math.hypot(p.x - w.L.cx, p.z - w.L.cz) < 60) count++;
        }
      }
      return count;
    };
    expect(trees(false)).toBeGreaterThan(0);
    expect(trees(true)).toBe(0);
  });
});

test('claimed ground keeps others away, slight things only those that ask for it', () => {
  const room = makeRoom();
  room.claim({ x: 31, z: 0 }, 5);
  room.claim({ x: -200, z: -200 }, 2, 'slight');
  expect(room.isFree({ x: 37, z: 0 })).toBe(true);
  expect(room.isFree({ x: 37, z: 0 }, 2)).toBe(false);
  expect(room.isFree({ x: -201, z: -200 })).toBe(false);
  expect(room.isOpen({ x: -201, z: -200 })).toBe(true);
  // 10 m long, 2 m deep: turned a quarter it reaches past the claim instead of into it.
  expect(room.isOpenBox({ x: 23, y: 0, z: 0 }, 10, 2)).toBe(false);
  expect(room.isOpenBox({ x: 23, y: 0, z: 0, rot: Math.PI / 2 }, 10, 2)).toBe(true);
});

test('the geyser erupts for 3.08 s in every 11 s and reaches 40 m', () => {
  expect(eruption(3)).toBeGreaterThan(0);
  expect(eruption(3.1)).toBe(0);
  expect(eruption(10.9)).toBe(0);
  expect(steamHeight(1, true, eruption(11 + 1.54))).toBeCloseTo(40);
});
