/*
 * Builds every stunt circuit and checks that its track has the right size, keeps clear of itself
 * and can be driven by several simulated drivers without a fall. After that come fixed figures for
 * single circuits: medal times, map, menu facts and the line that a race follows. `s3Pad` makes
 * the path from a circuit, and the detailed track hangs below it as `s3`.
 */
import { describe, expect, it } from 'vitest';
import { missingBoxes, touching } from '../../assets/stunt/check';
import { driveTrack, opponent, steered } from '../../dev/players/stuntdriver';
import { medailleTijden, medailleVoor } from '../../src/career/medals';
import { stuntCircuits } from '../../src/stunt/circuits';
import { s3MenuInfo, stuntMap } from '../../src/stunt/menu';
import { outlineOf } from '../../src/stunt/outline';
import { s3Pad } from '../../src/stunt/path';
import { punt } from '../../src/stunt/point';
import { driveReference } from '../../src/stunt/reference';
import { s3Def } from '../../src/stunt/tracks';
import { circuitById } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

const circuits = stuntCircuits();

describe('the stunt tracks', () => {
  it.each(circuits.map((c) => [c.naam, c] as const))(
    '%s can be driven by all',
    (_naam, circuit) => {
      const path = s3Pad(circuit);
      const track = path?.s3;
      if (!path || !track) throw new Error('no track');
      expect(track.lengte).toBeGreaterThan(9500);
      expect(track.lengte).toBeLessThan(11000);
      // Points in a gap are skipped, and 999 is only the start of the minimum. With 0 decimals the
      // lowest point must lie less than 0.5 from 5.
      const low = track.pts.reduce((y, q) => (q.gat ? y : Math.min(y, q.p[1])), 999);
      expect(low).toBeCloseTo(5, 0);
      expect(touching(track)).toEqual([]);
      expect(missingBoxes(track)).toEqual([]);
      expect(s3MenuInfo(circuit), 'assets/stunt-tracks.mjs --outlines').toEqual(outlineOf(track));

      const coins = track.extra.munten.map(({ s }) => punt(track, s));
      expect(coins.length).toBeGreaterThanOrEqual(14);
      // Lists the offenders instead of counting them, so a failure shows which coins are wrong:
      // over a gap, on an element, or where the road leans more than about 18 degrees.
      expect(coins.filter(({ gat, el, u }) => gat || el || u[1] < 0.95)).toEqual([]);

      const reference = driveReference(track);
      expect(reference?.falls).toBe(0);
      // The par time may differ by 2% from the reference drive: for 267 s that is about 5.3 s
      // either way.
      expect(Math.abs((reference?.time ?? 0) / path.parSeconds - 1)).toBeLessThan(0.02);
      for (const driver of [opponent(31, 2.7), steered(58), steered(76)])
        expect(driveTrack(track, driver), driver.name).toMatchObject({ falls: [], stuck: null });
    },
  );

  it('are measured by their own times', () => {
    const [first] = circuits;
    expect(first).toMatchObject({ id: 'stunt-1', parSeconds: 267, refRonde: 202 });
    expect(medailleTijden(first)).toEqual([252.5, 228.26, 212.1, 202]);
    // A time equal to a limit earns its medal, as 252.5 does. 212.11 is just over 212.1 and stays
    // at 2.
    expect([300, 252.5, 228.26, 212.11, 202].map((t) => medailleVoor(first, t))).toEqual([
      0, 1, 2, 2, 4,
    ]);
    expect(circuits.slice(1, 3).map((c) => [c.parSeconds, c.refRonde])).toEqual([
      [260, 196.6],
      [276, 208.6],
    ]);
  });

  it('show their jumps on the map, and their height without the flights', () => {
    const map = stuntMap(circuits[0]);
    expect([map?.roads.length, map?.loops.length, map?.corkscrews.length]).toEqual([8, 7, 2]);
    const facts = s3MenuInfo(circuits[0]);
    expect(facts?.lengte).toBe(10087.5);
    expect(facts?.hoogte).toBeGreaterThan(70);
    expect(stuntMap(circuitById('kust'))).toBeNull();
  });

  it('give the race a line of one run', () => {
    const path = s3Pad(circuits[0]);
    // 2522 samples at 4 apart make 10088, the length of 10087.5 rounded up to whole steps.
    expect([path?.samples.length, path?.totalLength, path?.laps]).toEqual([2522, 10088, 1]);
    expect(s3Def({ id: 'kust' })).toBeNull();
    // Every plain object inherits `toString`, so a careless lookup by id would find something
    // here.
    expect(s3Def({ id: 'toString', soort: 'stunt' })).toBeNull();
  });
});
