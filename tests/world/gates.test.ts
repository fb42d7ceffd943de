import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { setUpRules } from '../../src/layers/step';
import { WALL_LAT } from '../../src/race/model/cartypes';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { sectorGates } from '../../src/track/road/sectorgates';
import { touch } from '../../src/world/base/plots';
import { planMarina } from '../../src/world/grandprix/marina';
import { addModels } from '../../src/world/models/library';
import { surveyCircuit } from '../../src/world/survey';
import { bareEngine, bouw } from './fixture';

setUpRules();

/** Half a car. */
const CAR = 1;
const SPANS = ['sector gates', 'inflatable arches'];

test('every lap has two gates on quiet stretches, none near the start', () => {
  const wrong: string[] = [];
  for (const def of CIRCUITS.filter(({ soort }) => soort !== 'stunt')) {
    const path = buildPath(def);
    const gates = sectorGates(path, def);
    if (gates.length !== 2) wrong.push(`${def.id}: ${gates.length} gates`);
    for (const { d, line } of gates) {
      const turn = path.samples.slice(Math.floor(d / 4) - 5, Math.floor(d / 4) + 5);
      const bend = Math.abs(turn.reduce((sum, s) => sum + s.turn, 0));
      if (d < 90 || d > path.totalLength - 90 || line < 0 || bend > 0.25)
        wrong.push(`${def.id} at ${d}: bends ${bend}`);
    }
  }
  expect(wrong).toEqual([]);
});

describe('what spans the road', () => {
  beforeAll(() => {
    for (const name of ['people', 'furniture']) {
      const file = join(import.meta.dirname, `../../public/models/${name}.json`);
      addModels(JSON.parse(readFileSync(file, 'utf8')));
    }
  });

  test.each(['kust', 'gp-zandvoort', 'nacht'])('of %s lets a car pass along the rail', (id) => {
    const { groep, path } = bouw(id, 'middel');
    const p = new THREE.Vector3();
    const m = new THREE.Matrix4();
    const seen = new Set<string>();
    let hits = 0;
    groep.updateMatrixWorld(true);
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
              path.samples.some((s) => low(s) && Math.hypot(s.x - p.x, s.z - p.z) < WALL_LAT + CAR)
            )
              hits++;
          }
        }
      });
    }
    expect(seen.size).toBe(id === 'nacht' ? 1 : 2);
    expect(hits).toBe(0);
  });
});

test('no boat of the marina lies in another or in a jetty', () => {
  const def = circuitById('gp-monaco');
  const theme = themeFor(def.theme);
  const ask = { engine: bareEngine(), groep: new THREE.Group(), path: buildPath(def), def, theme };
  const { jetties, boats } = planMarina(surveyCircuit(ask));
  expect(jetties.length).toBeGreaterThanOrEqual(5);
  expect(boats.length).toBeGreaterThan(80);
  const all = [...boats, ...jetties];
  const pairs = all.flatMap((a, i) => all.slice(i + 1).filter((b) => touch(a, b)));
  expect(pairs).toEqual([]);
});
