/** What may stand on the road and right beside it. */
import * as THREE from 'three';
import { expect } from 'vitest';
import { decorAnim } from '../../../src/core/picture/engine';
import { CITY_IDS } from '../../../src/data/cities';
import { WALL_LAT } from '../../../src/race/model/cartypes';
import { sampleAt } from '../../../src/track/model/path';
import { findSamples } from '../../../src/world/base/samples';
import { gk220Bezem } from '../../../src/world/broom';
import type { Check } from './check';

/** The driving space in a city: half its width, and the heights between which nothing may be (m). */
const HALF = 7.1;
const LOW = 0.3;
const HIGH = 5;
const HOUSES = ['city fronts', 'city behind'];

/** Half a car. */
const CAR = 1;
const SPANS = ['sector gates', 'inflatable arches'];

export const ROAD: readonly Check[] = [
  {
    name: 'leaves the road free',
    level: 'middel',
    look({ groep, path }) {
      for (const move of decorAnim) move(0);
      expect(gk220Bezem(groep, path)).toEqual([]);
    },
  },
  {
    // The broom doesn't look into what is drawn by ground cells.
    name: 'has no house in the driving space',
    level: 'middel',
    of: CITY_IDS,
    look({ groep, L }) {
      const p = new THREE.Vector3();
      const hits: string[] = [];
      let corners = 0;
      for (const part of groep.children.filter((o) => HOUSES.includes(o.userData.part)))
        part.traverse((o) => {
          if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh) return;
          const at: THREE.BufferAttribute = o.geometry.getAttribute('position');
          corners += at.count;
          for (let k = 0; k < at.count; k++) {
            p.fromBufferAttribute(at, k);
            if (p.y > LOW && p.y < HIGH && L.idx(p.x, p.z, 24).d < HALF)
              hits.push(p.toArray().map(Math.round).join());
          }
        });
      expect(corners).toBeGreaterThan(10000);
      expect(hits).toEqual([]);
    },
  },
  {
    name: 'lets a car pass along the rail below what spans the road',
    level: 'hoog',
    of: ['kust', 'gp-zandvoort', 'nacht'],
    look({ groep, path, def }) {
      const p = new THREE.Vector3();
      const m = new THREE.Matrix4();
      const seen = new Set<string>();
      let hits = 0;
      for (const part of groep.children.filter((o) => SPANS.includes(o.userData.part))) {
        seen.add(part.userData.part);
        part.traverse((o) => {
          // What a flock draws is chosen from itself.
          if (!(o instanceof THREE.Mesh) || o.parent instanceof THREE.InstancedMesh) return;
          const at = o.geometry.getAttribute('position');
          const copies = o instanceof THREE.InstancedMesh ? o.count : 1;
          for (let c = 0; c < copies; c++) {
            m.identity();
            if (o instanceof THREE.InstancedMesh) o.getMatrixAt(c, m);
            for (let k = 0; k < at.count; k++) {
              p.fromBufferAttribute(at, k).applyMatrix4(m);
              const low = (s: { y: number }) => p.y > s.y - 0.5 && p.y < s.y + 1.6;
              if (
                path.samples.some(
                  (s) => low(s) && Math.hypot(s.x - p.x, s.z - p.z) < WALL_LAT + CAR,
                )
              )
                hits++;
            }
          }
        });
      }
      expect(seen.size).toBe(def.id === 'nacht' ? 1 : 2);
      expect(hits).toBe(0);
    },
  },
  {
    name: 'has no model on the road',
    level: 'hoog',
    of: [
      'nurburgring',
      'kust',
      'duin',
      'berg',
      'ijsland',
      'nacht',
      'gp-spa',
      'gp-monaco',
      'gp-suzuka',
    ],
    look({ groep, path, def }) {
      // On lower levels models are joined with whatever stands beside them.
      const near = findSamples(path.samples);
      const inTheWay: string[] = [];
      let models = 0;
      for (const o of groep.children) {
        if (!(o instanceof THREE.Mesh) || !o.userData.models) continue;
        models += o.userData.models;
        const p = o.geometry.attributes.position;
        for (let i = 0; i < p.count; i += 3) {
          const [x, y, z] = [p.getX(i), p.getY(i), p.getZ(i)];
          const hit = near(x, z, 9, (s) => {
            const high = y - s.y;
            return high > 0.3 && high < 5 && Math.hypot(s.x - x, s.z - z) < 9;
          });
          if (hit) inTheWay.push(`${o.material.name} ${x.toFixed()},${z.toFixed()}`);
        }
      }
      expect(inTheWay.slice(0, 5)).toEqual([]);
      expect(models).toBeGreaterThan(def.id === 'ijsland' ? -1 : 40);
    },
  },
  {
    name: 'has its start gate across the road, 38 m past the line',
    level: 'laag',
    of: ['kust', 'gp-monaco', 'stad-tokio'],
    look({ groep, path }) {
      const gate = groep.children.find((o) => o.userData.gk191 === 'poort');
      const s = sampleAt(path, 38);
      expect(gate?.position.toArray()).toEqual([s.x, s.y, s.z]);
      // Its x runs across the road, and its far side along it.
      const across = new THREE.Vector3(1, 0, 0).applyEuler((gate as THREE.Mesh).rotation);
      expect(across.dot(new THREE.Vector3(...s.right))).toBeCloseTo(1, 5);
      expect(groep.children.filter((o) => o.userData.part === 'start gate')).toHaveLength(1);
    },
  },
];
