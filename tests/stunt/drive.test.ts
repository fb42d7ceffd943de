/*
 * Drives the stunt car alone, without a race, over tracks built for one question each: top speed,
 * loops, gaps, edges, respawning and zones. A test makes a car with nieuweAuto, sets its state
 * directly and repeats S3.stap with a fixed step. run() does this for the plain cases; tests that
 * must watch the car on its way, or change its state first, have a loop of their own.
 */
import { describe, expect, it } from 'vitest';
import * as S3 from '../../src/stunt/s3';
import type { StuntBlock } from '../../src/stunt/types';

const DT = 1 / 120;
const GAS = { gas: 1, rem: 0, stuur: 0 };
const build = (...baan: StuntBlock[]) => S3.bouw({ naam: 'test', startH: 100, baan });
const straight = (l: number): StuntBlock => ({ t: 'recht', l });

/** Drives until a distance, a fall or the end of the time. */
function run(
  track: ReturnType<typeof build>,
  { s = 5, x = 0, v = 0, to = 1e9, time = 20, input = GAS, koers = false } = {},
) {
  const car = S3.nieuweAuto(track, s, x);
  car.v = v;
  // The distance ends the drive only while the car is on the road, so a car that flies past it
  // goes on until it lands.
  for (let t = 0; t < time && !car.gevallen && !(car.opWeg && car.s >= to); t += DT)
    S3.stap(track, car, input, DT, { koers });
  return car;
}

describe('a stunt car', () => {
  it('settles just above its top speed, and slows down without gas', () => {
    const track = build(straight(3000));
    expect(run(track).v).toBeCloseTo(50.5, 0);
    const coasting = run(track, { v: 40, time: 0.1, input: { gas: 0, rem: 0, stuur: 0 } });
    // The speed lost in 0.1 s, divided by that time, is the slowing down in m/s²: from 40 to about
    // 39.57 gives 4.3.
    expect((40 - coasting.v) / 0.1).toBeCloseTo(4.3, 0);
    const braking = run(track, { v: 40, time: 5, input: { gas: 0, rem: 1, stuur: 0 } });
    expect(braking.v).toBe(0);
  });

  it.each([
    ['too slow for a loop falls out of it', { t: 'looping', r: 40, schuif: 20 }, 38, 1],
    ['fast enough stays in', { t: 'looping', r: 40, schuif: 20 }, 50, 0],
    ['too slow for a corkscrew falls out of it', { t: 'kurk', l: 230, r: 13 }, 30, 1],
    ['fast enough gets round', { t: 'kurk', l: 230, r: 13 }, 50, 0],
    ['a wall ride holds everybody', { t: 'wand', l: 85, hoek: 80 }, 20, 0],
  ])('%s', (_name, element, v, falls) => {
    const track = build(straight(20), element, straight(200));
    const input = { gas: 0.3, rem: 0, stuur: 0 };
    const car = S3.nieuweAuto(track, 10);
    car.v = v;
    let left = 0;
    // Stops 150 m before the end, which is 50 m beyond the element.
    for (let t = 0; t < 9 && car.s < track.lengte - 150; t += DT) {
      S3.stap(track, car, input, DT);
      // Counts leaving the road only within the element itself, and remembers it even if the car
      // lands again.
      if (!car.opWeg && car.frame.el) left = 1;
    }
    expect(left).toBe(falls);
  });

  it('flies over a gap from the lip and lands on the road behind it', () => {
    const track = build(
      straight(100),
      { t: 'schans', l: 16, hoek: 10 },
      { t: 'gat', l: 30, val: 5 },
      straight(200),
    );
    const car = run(track, { v: 45, to: 150 });
    expect(car.gevallen).toBe(0);
    expect(car.losS).toBeGreaterThan(115);
    // The lip is at 100 + 16 = 116 m, so the car must leave the road within the last metre of the
    // ramp.
    expect(car.losS).toBeLessThanOrEqual(116);
    expect(car.luchtTijd).toBeGreaterThan(0.7);
  });

  it('is held by rails, and falls over an edge without them', () => {
    const track = build(straight(600));
    const right = { gas: 1, rem: 0, stuur: 1 };
    // Steering right makes x smaller, and the rail stops the car at -4.7.
    expect(run(track, { v: 30, time: 5, input: right, koers: true }).x).toBeCloseTo(-4.7);
    const open = build({ t: 'rand', aan: false }, straight(600));
    expect(run(open, { v: 30, time: 5, input: right, koers: true }).gevallen).toBe(1);
  });

  it('comes back straight ahead, with the speed that the next stunt needs', () => {
    const track = build({ t: 'rand', aan: false }, straight(900), { t: 'schans', l: 16, hoek: 10 });
    const back = (cpS: number) => {
      const car = S3.nieuweAuto(track, 400);
      // Gives the car a wrong heading, a spin, slip and a dead engine, so that the drive below
      // shows whether respawn clears them.
      Object.assign(car, { cpS, cpV: 40, v: 40, e: 0.8, yawRate: 2, slip: 1 });
      car.eff.motoruit = 3;
      S3.respawn(track, car);
      return car;
    };
    // From 50 m the ramp at 900 m is far off and the car returns with 24 m/s; from 700 m it keeps
    // the 40 of cpV. A checkpoint at 0 puts it at 2 m.
    expect([back(50).v, back(700).v, back(0).s]).toEqual([24, 40, 2]);
    const car = back(50);
    for (let t = 0; t < 3; t += DT) S3.stap(track, car, GAS, DT, { koers: true });
    expect([car.gevallen, Math.abs(car.x) < 0.1]).toEqual([0, true]);
  });

  it('gains no road by falling onto a later stretch', () => {
    // The road turns back under itself, 20 m lower.
    const track = build(
      { t: 'rand', aan: false },
      straight(400),
      { t: 'rand', aan: true },
      { t: 'bocht', hoek: 170, r: 60 },
      { t: 'helling', l: 120, hoek: -18 },
      { t: 'bocht', hoek: 190, r: 60 },
      straight(500),
    );
    // The last straight begins at about 400 + 178 + 120 + 199 = 897 m. The car left the road at
    // 300 m and is dropped from 3 m above that straight. Landing there would win some 600 m, so it
    // must count as a fall and bring the car back to its checkpoint at 100 m.
    const car = S3.nieuweAuto(track, 300);
    const later = track.pts.find(({ s, p }) => s > 900 && p[2] > 200) ?? track.pts[0];
    Object.assign(car, { opWeg: false, luchtT: 0.2, losS: 300, cpS: 100 });
    car.pos = [later.p[0], later.p[1] + 3, later.p[2]];
    car.vel = [0, -5, 0];
    for (let t = 0; t < 2 && !car.gevallen; t += DT) S3.stap(track, car, GAS, DT);
    expect([car.gevallen, Math.round(car.s)]).toEqual([1, 100]);
  });

  // The engine is already off from 20 m, and the zone in the table begins at 30 m. A second
  // motoruit keeps the car slow, slowmo holds it below 40, and reset must end the first zone, as
  // the speed gets above 50 again.
  it.each([
    ['motoruit', (v: number) => v < 45],
    ['slowmo', (v: number) => v < 40],
    ['reset', (v: number) => v > 50],
  ])('feels the zone "%s" for as long as it lasts', (soort, holds) => {
    const track = build(
      straight(20),
      { t: 'effect', soort: 'motoruit' },
      straight(10),
      { t: 'effect', soort },
      straight(900),
    );
    expect(holds(run(track, { s: 15, v: 50, time: 3 }).v)).toBe(true);
  });
});
