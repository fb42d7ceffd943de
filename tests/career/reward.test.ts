/*
 * Checks what a finished race pays and what it changes in the career, then how coins are earned
 * during a race. `carriereNaRace` takes a race, a place and whether a record was set; it returns
 * the reward in labelled lines and also updates balance, experience, wins, podiums and stars.
 * Calls within one test therefore build on each other, while the reset before each test starts
 * again from 100 coins and an empty career. The second part runs the coin step by hand, without
 * driving the cars.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import { countDevilRide, payDevilRide } from '../../src/career/devilride';
import { carriereNaRace, type FinishedRace, type Reward } from '../../src/career/reward';
import { circuitSlot } from '../../src/career/unlock';
import { cosBezit, credits } from '../../src/career/wallet';
import { keuze, type LevelId } from '../../src/core/base/settings';
import type { DevilEvent } from '../../src/items/devil/events';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import { geefRaceMunten, muntStap } from '../../src/race/rules/coins';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();

beforeEach(() => {
  eraseCareer();
  cosBezit.clear();
  credits.saldo = 100;
  credits.demo = true;
  Object.assign(keuze, { type: 'gt', modus: 'oefen', niveau: 'medium', rondes: 3 });
  C().dag = '';
});

const race = (niveau: LevelId = 'medium', laps = 3): RaceState => {
  // The laps go into the settings before the race is built, whereas the level is put on the
  // finished race and leaves the settings alone.
  keuze.rondes = laps;
  return Object.assign(newRace(circuitById('kust')), { niveau });
};

/**
 * Keyed by label, so a line that was not paid reads as undefined, and no reward at all gives an
 * empty record.
 */
const lines = (b: Reward | null): Record<string, number> =>
  Object.fromEntries((b?.regels ?? []).map((r) => [r.tekst, r.n]));

describe('a finished race', () => {
  it('pays, counts and opens the next circuit', () => {
    const r = race('hard');
    // Drift coins get a line of their own on a normal circuit; those under `elders` do not.
    r._sp.muntLijst = { drift: 8, elders: 4 };
    r._sp.munten = 12;
    const b = carriereNaRace(r, 1, true);
    expect(lines(b)).toEqual({
      Schatkist: 130,
      'Plek 1': 200,
      Drifts: 8,
      Podiumbonus: 800,
      'Schone race': 20,
      'Nieuw record': 25,
      Dagbonus: 100,
    });
    // The lines add up to 130 + 200 + 8 + 800 + 20 + 25 + 100 = 1283, which on top of the first
    // 100 makes 1383.
    expect(b).toMatchObject({ totaal: 1283, saldo: 1383, xp: 212, sterren: 3, sterNieuw: 3 });
    expect(b?.nieuwOpen).toEqual(['c:duin']);
    expect(credits.saldo).toBe(1383);
    expect(C()).toMatchObject({ wins: { hard: 1 }, sterren: { 'kust|hard': 3 }, xp: 212 });
    expect(circuitSlot('duin')).toBeNull();
  });

  it('pays more for more laps', () => {
    expect(lines(carriereNaRace(race('medium', 10), 1, false))).toMatchObject({
      Schatkist: 315,
      'Plek 1': 450,
    });
  });

  it('pays a first podium once, in whatever steps it comes', () => {
    const bonus = [3, 4, 1, 2, 1].map(
      (pos) => lines(carriereNaRace(race('easy'), pos, false)).Podiumbonus,
    );
    // Third place pays 100 and the later win the remaining 300. Falling back to fourth or second
    // and winning again add nothing.
    expect(bonus).toEqual([100, undefined, 300, undefined, undefined]);
    // The second place after the win does not lower the stars: the best result stays.
    expect(C().sterren).toEqual({ 'kust|easy': 3 });
  });

  it('pays every third win in a row', () => {
    const series = [1, 1, 2, 1, 1, 1, 1].map(
      (pos) => lines(carriereNaRace(race(), pos, false)).Winreeks,
    );
    // The 2 restarts the count, so the sixth race is the third win in a row. The fourth win in a
    // row pays nothing.
    expect(series.map(Boolean)).toEqual([false, false, false, false, false, true, false]);
  });

  it('pays every rank that it passes', () => {
    C().xp = 1100;
    const r = race();
    r._sp.munten = 1850;
    const b = carriereNaRace(r, 1, false);
    // One race passes two ranks, from 1 to 3. Their bonus is kept outside `totaal`, which is why
    // the balance below adds the 900 separately.
    expect(b).toMatchObject({ rang0: 1, rang1: 3, rangBonus: 900 });
    expect(credits.saldo).toBe(100 + (b?.totaal ?? 0) + 900);
  });

  it('pays each place its own sum, and more for a harder level', () => {
    const pays = (level: LevelId): number[] =>
      [1, 2, 3, 4, 5, 6, 7].map((pos) => {
        // Podium bonuses and win series change from one call to the next, so only the line for the
        // place is compared.
        const paid = lines(carriereNaRace(race(level), pos, false));
        return paid[`Plek ${pos}`];
      });
    expect(pays('easy')).toEqual([100, 65, 45, 25, 15, 10, 5]);
    // Each sum is four times the one on easy: 100 becomes 400 and 5 becomes 20.
    expect(pays('extreme')).toEqual([400, 260, 180, 100, 60, 40, 20]);
  });

  it('pays a ride as the devil, each opponent sent flying, and a second ride', () => {
    const ride = (...events: DevilEvent['what'][]): number | undefined => {
      const r = race();
      // The events are counted on the race first; `payDevilRide` then turns that count into a line
      // on the reward that already exists.
      for (const what of events) countDevilRide(r, { what } as DevilEvent);
      const reward = carriereNaRace(r, 2, false)!;
      payDevilRide(reward, { race: r, multi: 1 } as FinishedRace);
      return lines(reward).Duivelsrit;
    };
    expect(ride()).toBeUndefined();
    expect(ride('start')).toBe(100);
    // The ride brings 100 and each wrecked opponent 20, so two make 140. Below, one opponent and a
    // second start make 100 + 20 + 40 = 160.
    expect(ride('start', 'wrecked', 'wrecked')).toBe(140);
    expect(ride('start', 'wrecked', 'start')).toBe(160);
  });

  it('pays all coins of a stunt track, whatever they were earned with', () => {
    const r = newRace(circuitById('stunt-1'));
    // No lap is driven here, so the finish and the lap time are filled in by hand. The time is too
    // slow for a medal.
    r.cars[0].finishTime = 900;
    r.cars[0].lapTimes.push(900);
    const reasons = ['start', 'drift', 'inhalen', 'ronde', 'ring', 'munt'] as const;
    for (const reason of reasons) geefRaceMunten(r, 3, reason);
    const { totaal, regels } = carriereNaRace(r, 1, false)!;
    // Six reasons of 3 coins each. Each reason also gets its own line, which gives the 6 in the
    // line count below.
    expect(r._sp.munten).toBe(18);
    // The rest is for no medal and the first race of the day.
    expect([totaal, regels.length]).toEqual([18 + 10 + 100, 6 + 2]);
  });

  it('in official mode pays the place only, and opens nothing', () => {
    keuze.modus = 'officieel';
    const b = carriereNaRace(race('medium'), 1, false);
    expect(lines(b)).toEqual({ 'Plek 1': 100, 'Schone race': 20, Dagbonus: 100 });
    // Experience still grows in official mode, though wins, podiums and stars do not.
    expect(C()).toMatchObject({ wins: {}, podium: {}, sterren: {}, xp: 150 });
  });

  it('brings nothing when the computer drove', () => {
    const r = race();
    r.droveItself = true;
    // A win with a record would pay well, but null is returned before balance, experience or
    // podiums change.
    expect(carriereNaRace(r, 1, true)).toBeNull();
    expect([credits.saldo, C().xp, C().podium]).toEqual([100, 0, {}]);
  });
});

describe('coins in a race', () => {
  /** Runs the coin step for some seconds. */
  const drive = (r: RaceState, sec: number): void => {
    // There are 120 steps in a second. The race clock is moved here as well, because the coin step
    // alone does not stand for a whole race step.
    for (let t = 0; t < sec * 120; t++) {
      r.raceTime += 1 / 120;
      muntStap(r, 1 / 120);
    }
  };

  it('reward a long drift in three steps', () => {
    const r = race();
    r.drift = 1;
    drive(r, 2.5);
    // The drift has not ended yet: coins are paid while it lasts, 8 by now and 16 after four
    // seconds.
    expect([r._sp.munten, r.melding?.tekst]).toEqual([8, 'SUPER DRIFT!']);
    drive(r, 1.5);
    expect(r._sp.muntLijst).toEqual({ drift: 16 });
  });

  it('reward places gained, once', () => {
    const r = race();
    const place = (pos: number): void => {
      r.cars.forEach((car, nr) => {
        // The player is car 0 at 100. For place 4, cars 1 to 3 are put ahead at 200 and the others
        // behind at 50.
        car.distance = nr === 0 ? 100 : nr < pos ? 200 : 50;
      });
      drive(r, 2);
    };
    for (const pos of [4, 2, 5, 2]) place(pos);
    // Second place is lost and won back, yet pays once. Only the step to first place raises the
    // sum to 20.
    expect(r._sp.munten).toBe(10);
    place(1);
    expect(r._sp.munten).toBe(20);
  });

  it('count double for a while, and not at all in an official race', () => {
    const r = race();
    r._sp.dubbelTot = 5;
    geefRaceMunten(r, 3, 'pads');
    r.raceTime = 6;
    geefRaceMunten(r, 3, 'pads');
    // Before second 5 the 3 coins count as 6, after it as 3, together 9. The official race then
    // adds nothing.
    expect(r._sp.muntLijst).toEqual({ pads: 9 });
    keuze.modus = 'officieel';
    geefRaceMunten(r, 3, 'pads');
    expect(r._sp.munten).toBe(9);
  });
});
