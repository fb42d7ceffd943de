/*
 * Drives whole stunt races with a computer player and checks that no road hides the truck, or the
 * road 22 m before it, from the camera. After every 8 steps it takes one picture: it places the
 * car, asks for the camera's eye and sends lines of sight through blocked(). That function walks
 * along a line in short pieces and looks up nearby road points in the track's grid. Places where
 * the view was lost are gathered and weighed against the number of pictures.
 */
import * as THREE from 'three';
import { describe, expect, it } from 'vitest';
import { stuntPlayer } from '../../dev/players/stuntdriver';
import type { Vec3 } from '../../src/core/base/math';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { cellKey } from '../../src/stunt/builder';
import { stuntCircuits } from '../../src/stunt/circuits';
import { punt } from '../../src/stunt/point';
import { isTruck, MOMENTS } from '../../src/stunt/race/model';
import type { StuntTrack, StuntTrackPoint } from '../../src/stunt/types';
import { fixChance } from '../chance';

fixChance();

/**
 * The signed distance of x from the plane through p that has u as its normal: above is positive,
 * below negative.
 */
const between = ({ p, u }: StuntTrackPoint, x: Vec3): number =>
  (x[0] - p[0]) * u[0] + (x[1] - p[1]) * u[1] + (x[2] - p[2]) * u[2];

/** Where a line of sight goes through a road (m along the track), or null. */
function blocked({ grid, cel, pts }: StuntTrack, from: Vec3, to: Vec3): number | null {
  // Pieces of at most 0.8 m, so that a line cannot jump past the neighbouring cells that are
  // searched.
  const pieces = Math.ceil(Math.hypot(...from.map((v, k) => to[k] - v)) / 0.8);
  const at = (i: number): Vec3 =>
    [0, 1, 2].map((k) => from[k] + ((to[k] - from[k]) * i) / pieces) as Vec3;
  for (let i = 1; i <= pieces; i++) {
    const [a, b] = [at(i - 1), at(i)];
    const [x, y, z] = b.map((v) => Math.floor(v / cel));
    for (const dx of [-1, 0, 1])
      for (const dy of [-1, 0, 1])
        for (const dz of [-1, 0, 1])
          for (const j of grid.get(cellKey(x + dx, y + dy, z + dz)) ?? []) {
            const q = pts[j];
            // Puts another axis in the place of the normal, so that between() measures along or
            // across the road instead of above it.
            const away = (axis: Vec3): number => Math.abs(between({ ...q, u: axis }, b));
            const [h0, h1] = [between(q, a), between(q, b)];
            // The piece goes through the surface only if its ends lie on opposite sides: 0.3 and
            // -0.4 give a negative product. Touching it does not count.
            if (h0 * h1 >= 0 || Math.abs(h0 - h1) > 1.5) continue;
            if (away(q.t) < 0.6 && away(q.r) < q.b / 2) return q.s;
          }
  }
  return null;
}

describe('the camera of a stunt race', () => {
  it.each([
    ['chase', 0],
    ['ver', 0],
    ['chase', 9],
  ] as const)('sees the truck and the road before it, mode %s on track %i', (mode, nr) => {
    setUpRules();
    MOMENTS.set([]);
    const race = newRace(stuntCircuits()[nr], { readInput: stuntPlayer(), finishRace: () => {} });
    setState(race);
    Object.assign(race, { introT: 0, countdown: 0, camMode: mode, _dt: 8 * STAP });
    const [car] = race.cars;
    const track = race.path.s3;
    if (!track || !isTruck(car)) throw new Error('no stunt race');
    car.group = new THREE.Group();
    const hidden: number[] = [];
    let pictures = 0;
    while (race.raceTime < 300 && !car.finished) {
      for (let k = 0; k < 8; k++) update(STAP);
      // Shake would move the eye at random, so it is cleared before the camera is asked.
      race.shake = 0;
      race.kind.place(car);
      const eye: Vec3 = [...race.kind.camera(race, car).eye];
      const { s, pos, frame, opWeg } = car.s3a;
      const ahead = punt(track, s + 22);
      const over = (p: Vec3, u: Vec3): Vec3 => [p[0] + u[0], p[1] + u[1], p[2] + u[2]];
      pictures++;
      // Aims 1 m above the truck: along the road's normal while it drives, straight up while it
      // flies. The else keeps it to one entry for each picture, so the share below cannot count a
      // picture twice.
      if (blocked(track, eye, over(pos, opWeg ? frame.u : [0, 1, 0])) !== null) hidden.push(s);
      else if (opWeg && !ahead.gat && blocked(track, eye, over(ahead.p, ahead.u)) !== null)
        hidden.push(s);
    }
    expect(car.finished).toBe(true);
    // Only a steep crest may hide what lies behind it, for a moment.
    expect(hidden.length / pictures, `hidden at ${hidden.map(Math.round)}`).toBeLessThan(0.002);
  });
});
