/*
 * Checks layouts computed from circuit definitions: the sector gates of each circuit whose `soort`
 * is not 'stunt', and the boats and jetties of the gp-monaco marina. Both tests gather what is
 * wrong in a list and compare it with an empty one, so that a failure shows all offenders
 * together.
 */
import * as THREE from 'three';
import { expect, test } from 'vitest';
import { setUpRules } from '../../src/layers/step';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { sectorGates } from '../../src/track/road/sectorgates';
import { plotsMeet } from '../../src/world/base/plots';
import { planMarina } from '../../src/world/grandprix/marina';
import { surveyCircuit } from '../../src/world/survey';
import { bareEngine } from './fixture';

setUpRules();

test('every lap has two gates on quiet stretches, none near the start', () => {
  const wrong: string[] = [];
  for (const def of CIRCUITS.filter(({ soort }) => soort !== 'stunt')) {
    const path = buildPath(def);
    const gates = sectorGates(path, def);
    if (gates.length !== 2) wrong.push(`${def.id}: ${gates.length} gates`);
    for (const { d, line } of gates) {
      // Ten samples of 4 m around the gate: d = 200 gives index 50 and samples 45 to 54. Their
      // turns are added with their sign, so a left and a right bend of equal size cancel out.
      const turn = path.samples.slice(Math.floor(d / 4) - 5, Math.floor(d / 4) + 5);
      const bend = Math.abs(turn.reduce((sum, s) => sum + s.turn, 0));
      if (d < 90 || d > path.totalLength - 90 || line < 0 || bend > 0.25)
        wrong.push(`${def.id} at ${d}: bends ${bend}`);
    }
  }
  expect(wrong).toEqual([]);
});

test('no boat of the marina lies in another or in a jetty', () => {
  const def = circuitById('gp-monaco');
  const theme = themeFor(def.theme);
  const ask = { engine: bareEngine(), groep: new THREE.Group(), path: buildPath(def), def, theme };
  const { jetties, boats } = planMarina(surveyCircuit(ask));
  expect(jetties.length).toBeGreaterThanOrEqual(5);
  expect(boats.length).toBeGreaterThan(80);
  const all = [...boats, ...jetties];
  const pairs = all.flatMap((a, i) => all.slice(i + 1).filter((b) => plotsMeet(a, b)));
  expect(pairs).toEqual([]);
});
