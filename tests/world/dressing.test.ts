/*
 * Checks what is placed along a circuit: people, big screens, fireworks, a helicopter, festivities
 * and lamplight. The people and the screens are read from worlds that are planned but not drawn.
 * The other tests call the placing functions directly, on a path or on a small race object, and so
 * need no world.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { decorAnim } from '../../src/core/picture/engine';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { bruggen, RAIL_FOOT } from '../../src/track/model/roadtables';
import { placeHelicopter } from '../../src/world/dressing/aircraft';
import { gk217Langs } from '../../src/world/dressing/festivities';
import { occasions } from '../../src/world/dressing/occasions';

import { gk216BaanAf, gk216Rechte } from '../../src/world/dressing/straights';
import { addModels } from '../../src/world/models/library';
import { poolsOfLight } from '../../src/world/trackside/furniture';
import { bareEngine, planned } from './fixture';

describe('the people along a circuit', () => {
  beforeAll(() => {
    for (const name of ['people', 'events', 'vehicles', 'furniture']) {
      const file = join(import.meta.dirname, `../../public/models/${name}.json`);
      addModels(JSON.parse(readFileSync(file, 'utf8')));
    }
  });

  test.each(['kust', 'gp-spa'])('of %s last the whole lap, on the ground behind the rail', (id) => {
    const w = planned(id);
    const { cheering, standing, stands } = w.common.people;
    const quarters = [0, 0, 0, 0];
    for (const { x, y, z } of [...cheering, ...standing]) {
      // Gives the distance to the road and the index of the road sample that belongs to this
      // place.
      const { d, i } = w.L.idx(x, z, 60);
      expect(d).toBeGreaterThan(RAIL_FOOT);
      // Those on a bank, whose earth reaches 4 m down, or in a stand are above the ground.
      const seated = stands.some((stand) => Math.hypot(stand.x - x, stand.z - z) < 18);
      // The lower bound leaves some room for slopes. Within 18 m of the middle of a stand people
      // may be up to 7.6 m above the ground, elsewhere up to 4 m.
      expect(y - w.floor(x, z)).toBeGreaterThan(-0.9);
      expect(y - w.floor(x, z)).toBeLessThan(seated ? 7.6 : 4);
      // Counts by quarter of the lap: with 1000 samples, index 749 falls in quarter 2 and 750 in
      // quarter 3.
      quarters[Math.floor((4 * i) / w.path.samples.length)]++;
    }
    // The emptiest quarter decides, so a crowd around the start alone can't make up for an empty
    // far side.
    expect(Math.min(...quarters)).toBeGreaterThan(80);
    expect(w.common.crowds.flat()).toEqual([]);
  });
});

test.each(['nurburgring', 'berg'])('no hill or dam of %s hides a big screen', (id) => {
  const { path, floor, common } = planned(id, 'laag');
  const hidden = common.screens.filter(({ x, y, z, rot, kind }) => {
    // The way the screen faces on the ground; with rot 0 that is along positive z.
    const [nx, nz] = [Math.sin(rot), Math.cos(rot)];
    /** how far before the screen the road is that it looks at, and how high that lies */
    let [far, high] = [Infinity, 0];
    for (const s of path.samples) {
      const ahead = (s.x - x) * nx + (s.z - z) * nz;
      // Keeps the nearest road point that is at least 5 m in front of the screen and at most 3 m
      // to the side of its axis.
      if (ahead < 5 || ahead > far || Math.abs((s.x - x) * nz - (s.z - z) * nx) > 3) continue;
      [far, high] = [ahead, s.y + 3];
    }
    for (let d = 4; d < far; d += 2) {
      // Height of the line from the middle of the screen to an eye 3 m above the road. From 13 m
      // down to 3 m over a distance of 100 m, it is at 8 m halfway; ground above that hides the
      // screen.
      const sight = y + kind.middle + ((high - y - kind.middle) * d) / far;
      if (floor(x + nx * d, z + nz * d) > sight) return true;
    }
    return false;
  });
  expect(common.screens.length).toBeGreaterThan(8);
  expect(hidden).toEqual([]);
});

test('fireworks greet the start, every lap and the finish, once each', () => {
  const due = occasions();
  const player = { lapTimes: [] as number[], finished: false };
  const race = { countdown: 2, introT: 0, cars: [player] };
  const seen: string[] = [];
  const look = () => {
    // Asks twice for the same state: the second time must give nothing, or a show would be listed
    // double.
    for (const { count, delay } of [...due(race), ...due(race)]) seen.push(`${count} in ${delay}`);
  };
  look();
  race.countdown = 0;
  // Looks before the lap time is added, so each finished lap is first noticed in the next round.
  for (const lap of [60, 61, 62]) {
    look();
    player.lapTimes.push(lap);
  }
  player.finished = true;
  look();
  // The third lap has no show of its own: it ends together with the race, and only the finish is
  // fired.
  expect(seen).toEqual(['4 in 0', '3 in 0', '3 in 0', '6 in 1.2']);
});

test('the helicopter flies alike at any frame rate, above the roofs', () => {
  const path = buildPath(circuitById('kust'));
  const flight = (rate: number) => {
    const groep = new THREE.Group();
    // Empties the shared list, so that only the helicopter of this flight is moved.
    decorAnim.length = 0;
    const extent = { cx: 0, cz: 0, half: 300, maxY: 10 };
    placeHelicopter({ engine: bareEngine(), groep, path }, extent, () => 180);
    // Twenty seconds either way, in 600 steps at 30 a second and 2400 at 120.
    for (let k = 0; k <= 20 * rate; k++) for (const move of decorAnim) move(k / rate);
    // This is the live position, not a copy. It stays put afterwards because the next flight
    // empties the list that moves it.
    return groep.children[0].position;
  };
  const slow = flight(30);
  expect(flight(120).distanceTo(slow)).toBeLessThan(1.5);
  expect(slow.y).toBeGreaterThan(190);
});

describe('places for a festivity', () => {
  const path = buildPath(circuitById('nurburgring'));

  test('are as far from every stretch of road as asked', () => {
    const spots = gk217Langs(path, null, 20, 52, { beide: true, grond: () => path.samples[0].y });
    expect(spots.length).toBeGreaterThan(10);
    for (const { x, z } of spots) expect(gk216BaanAf(path, x, z)).toBeGreaterThan(18.4);
    // A place far from everything gets this fixed large number instead of a real distance.
    expect(gk216BaanAf(path, 1e5, 1e5)).toBe(1e9);
  });

  test('lie ahead of the straights, the longest first', () => {
    const straights = gk216Rechte(path);
    const lengths = straights.map(({ len }) => len);
    expect(lengths).toEqual(lengths.toSorted((a, b) => b - a));
    expect(lengths[lengths.length - 1]).toBeGreaterThan(120);
    // The direction of a straight has length 1, so it can be multiplied by metres.
    for (const { dx, dz } of straights) expect(Math.hypot(dx, dz)).toBeCloseTo(1, 6);
  });
});

test('the light of a street lamp lies on the road, also on a bridge', () => {
  const path = buildPath(circuitById('nacht'));
  // The first road sample that lies on a bridge; the lamp is put there.
  const at = bruggen(path).findIndex((below) => below !== null);
  const { y } = path.samples[at];
  // The ground lies far below.
  const { p, i } = poolsOfLight({ path, floor: () => y - 20 }, [path.samples[at]], [at]);
  // Positions lie flat, three numbers to a point, so index k starts at 3 * k.
  const lit = i.map((k) => p.slice(3 * k, 3 * k + 3));
  const road = path.samples.slice(at - 3, at + 4);
  const above = road.map((s) => {
    const light = lit.find(([x, , z]) => Math.hypot(s.x - x, s.z - z) < 0.01);
    return light && (light[1] - s.y).toFixed(3);
  });
  // The seven samples around the lamp each need a point of light 8 cm above the road. Light laid
  // on the ground would be some 20 m lower, and a sample without a point gives undefined and
  // fails.
  expect(above).toEqual(Array(7).fill('0.080'));
});
