/*
 * Checks what hangs on the calendar: daily missions, the reward for days in a row, and the daily
 * challenge. Each test moves a fake clock with on(), lets something happen and looks at what the
 * career, wallet or settings then hold. Storage, career, balance and settings are reset before
 * each test; afterwards the challenge gives its settings back and the real clock returns.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { countForMissions } from '../../src/career/afterrace';
import { C, eraseCareer } from '../../src/career/career';
import { enterChallenge, udHerstel, udReeks, udUitslag, udVan } from '../../src/career/challenge';
import {
  chestReady,
  claimChest,
  claimMission,
  claimReeks,
  drawMissions,
  missionList,
  reeksStaat,
} from '../../src/career/missions';
import type { FinishedRace, Reward } from '../../src/career/reward';
import { credits } from '../../src/career/wallet';
import { changeSettings, keuze } from '../../src/core/base/settings';
import { setUpRules } from '../../src/layers/step';
import { geefRaceMunten } from '../../src/race/rules/coins';
import { newRace } from '../../src/race/setup/newrace';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';

setUpRules();

/**
 * Lives outside beforeEach because a test reads the saved settings straight from it.
 */
const storage = new Map<string, string>();
/**
 * The time carries no zone, so it is local time, and 23:58 and 00:01 lie on either side of the
 * player's own midnight.
 */
const on = (day: string, time = '12:00'): void => void vi.setSystemTime(`${day}T${time}:00`);

beforeEach(() => {
  vi.useFakeTimers();
  storage.clear();
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => storage.get(k) ?? null,
    setItem: (k: string, v: string) => storage.set(k, v),
    removeItem: (k: string) => storage.delete(k),
  });
  eraseCareer();
  Object.assign(credits, { saldo: 0, demo: true });
  // None of level, laps and weather matches what the challenge sets, so a test can tell lent
  // settings from the player's own.
  Object.assign(keuze, { type: 'gt', modus: 'oefen', niveau: 'easy', rondes: 7, weer: 'regen' });
});
afterEach(() => {
  udHerstel();
  vi.useRealTimers();
});

/** A finished race in which the player overtook so many times and drifted once, for long. */
function finish(overtaken: number): void {
  const race = newRace(circuitById('kust'));
  for (let i = 0; i < overtaken; i++) geefRaceMunten(race, 5, 'inhalen');
  // Three payments from one drift: they must count as a single drift, while each overtaking counts
  // by itself.
  for (const coins of [3, 5, 8]) geefRaceMunten(race, coins, 'drift');
  countForMissions({ nieuwOpen: [] as string[] } as Reward, { race, pos: 4 } as FinishedRace);
}

it('draws the same missions for everybody, and passes over what there is not', () => {
  const day = '2025-01-01';
  const all = drawMissions(day);
  expect(all).toEqual([
    { id: 'inhalen', n: 5 },
    { id: 'races', n: 3 },
    { id: 'stuntRaces', n: 1 },
  ]);
  // The list is emptied and refilled in place, since other modules hold the same array. It is made
  // whole again before the checks, so a failing one leaves no short list to later tests.
  const everything = CIRCUITS.splice(0);
  CIRCUITS.push(...everything.filter(({ soort }) => soort !== 'stunt'));
  const roads = drawMissions(day);
  CIRCUITS.splice(0, CIRCUITS.length, ...everything);
  // Leaving out the stunt tracks changes just the third mission; the first two stay as drawn.
  expect(roads.slice(0, 2)).toEqual(all.slice(0, 2));
  expect(roads).toHaveLength(3);
  expect(['loops', 'sprongen', 'stuntRaces', 'schoon']).not.toContain(roads[2].id);
});

it('counts a race for the day on which it ends, and pays each mission once', () => {
  on('2024-12-31', '23:58');
  finish(50);
  expect(C().stat).toMatchObject({ races: 1, inhalen: 50, drifts: 1 });
  on('2025-01-01', '00:01');
  finish(5);
  // The 50 overtakings of the evening before are gone. The new day has 5 of 5, 1 race of 3 and no
  // stunt race.
  expect(missionList().map(({ nu, klaar }) => [nu, klaar])).toEqual([
    [5, true],
    [1, false],
    [0, false],
  ]);
  // The second claim of `inhalen` and the claim of the unfinished `races` pay nothing, which
  // leaves 40.
  for (const id of ['inhalen', 'inhalen', 'races']) claimMission(id);
  expect(credits.saldo).toBe(40);
  expect(chestReady()).toBe(false);
  C().stat = { ...C().stat, races: 9, stuntRaces: 1 };
  for (const id of ['races', 'stuntRaces']) claimMission(id);
  claimChest();
  // A second claim of the chest adds nothing: 40 + 60 + 50 + 150 = 300.
  claimChest();
  expect(credits.saldo).toBe(40 + 60 + 50 + 150);
});

it('rewards days in a row, also over a change of the clock, and begins anew after seven', () => {
  // The night of 30 March has 23 hours in Europe.
  const days = Array.from({ length: 8 }, (_, i) => {
    // Runs from 28 to 31 March for i = 0 to 3, then from 1 to 4 April for i = 4 to 7. At 23:30, a
    // count in steps of 24 hours would go wrong around the short night.
    on(`2025-${i < 4 ? '03' : '04'}-${String(i < 4 ? 28 + i : i - 3).padStart(2, '0')}`, '23:30');
    claimReeks();
    // The second claim on the same day must change neither the day nor the balance.
    claimReeks();
    return reeksStaat().dag;
  });
  expect(days).toEqual([1, 2, 3, 4, 5, 6, 7, 1]);
  expect(C().reeks?.max).toBe(7);
  expect(credits.saldo).toBe(30 + 50 + 75 + 100 + 125 + 150 + 300 + 30);
  // The last claim was on 4 April, so 5 April was missed and the row starts again at day 1.
  on('2025-04-06');
  expect(reeksStaat()).toMatchObject({ dag: 1, kan: true });
});

it('sets everybody the same task, short on a grand prix', () => {
  expect(udVan('2025-01-01')).toMatchObject({ auto: 'gt', niveau: 'medium', rondes: 3 });
  // Date.UTC carries days over into the next months, so i = 31 gives 1 February. Staying in UTC
  // keeps the date from shifting with the time zone.
  const year = Array.from({ length: 365 }, (_, i) =>
    udVan(new Date(Date.UTC(2025, 0, 1 + i)).toISOString().slice(0, 10)),
  );
  const kinds = year.map((u) => [circuitById(u.circuit).soort, u.rondes]);
  expect(new Set(kinds.map(([kind]) => kind))).toEqual(
    new Set([undefined, 'gp', 'wereld', 'stad']),
  );
  expect(kinds.filter(([kind]) => kind === 'gp').every(([, laps]) => laps === 3)).toBe(true);
  expect(kinds.some(([, laps]) => laps === 5)).toBe(true);
});

it('lends the challenge its settings, while the player keeps his own', () => {
  on('2025-01-01');
  const { niveau } = enterChallenge();
  expect(keuze).toMatchObject({ niveau, rondes: 3, weer: 'droog' });
  changeSettings({ kleur: '#ffffff' });
  // What is saved holds the player's own level, laps and weather together with the new colour,
  // even while the challenge lends others.
  expect(JSON.parse(storage.get('tijdrit-keuze') ?? '{}')).toMatchObject({
    niveau: 'easy',
    rondes: 7,
    weer: 'regen',
    kleur: '#ffffff',
  });
  udHerstel();
  expect(keuze).toMatchObject({ niveau: 'easy', rondes: 7, weer: 'regen', kleur: '#ffffff' });
});

it('counts a challenge for the day on which it began', () => {
  // Enters at 23:50 and finishes on `wonOn`. A second place does not count and an unknown circuit
  // gives null; neither stands in the way of the win that follows.
  const win = (day: string, wonOn = day) => {
    on(day, '23:50');
    const { circuit } = enterChallenge();
    on(wonOn, wonOn === day ? '23:55' : '00:05');
    expect(udUitslag(circuit, true, 2)).toMatchObject({ gehaald: false });
    expect(udUitslag('no such circuit', true, 1)).toBeNull();
    return udUitslag(circuit, true, 1);
  };
  expect(win('2025-02-01')).toEqual({ gehaald: true, reeks: 1 });
  // Won five minutes past midnight, but counted for 2 February. That leaves 3 February free to
  // bring the row to 3 on the next line.
  expect(win('2025-02-02', '2025-02-03')).toEqual({ gehaald: true, reeks: 2 });
  expect(win('2025-02-03')).toEqual({ gehaald: true, reeks: 3 });
  expect(win('2025-02-03')).toEqual({ gehaald: true, reeks: 3, al: true });
  // 4 February was skipped, so the row starts again at 1.
  expect(win('2025-02-05')).toEqual({ gehaald: true, reeks: 1 });
  on('2025-02-07');
  // With nothing won on 6 February, the row already reads 0 before a new challenge is entered.
  expect(udReeks()).toBe(0);
});
