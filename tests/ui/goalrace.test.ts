/*
 * Checks how choices in the shared settings survive a detour: the weather after a friend's race,
 * and the circuit picker after a race for another goal.
 */
import { expect, it, vi } from 'vitest';
import { C } from '../../src/career/career';
import { keuze } from '../../src/core/base/settings';
import { enterFriendRace } from '../../src/race/rules/friend';
import { pointAtGoal, raceForGoal, raceOn } from '../../src/ui/career/goalrace';

// Vitest lifts this above the imports, so the race functions run in full without booting a race.
vi.mock('../../src/race/boot', () => ({ bootRace: vi.fn() }));

it("the next race has the player's own weather again after one for a friend's lap", () => {
  keuze.weer = 'regen';
  enterFriendRace();
  expect(keuze.weer).toBe('droog');
  raceOn('duin');
  expect(keuze.weer).toBe('regen');
});

it('the picker opens on the goal again after a race elsewhere, and stays where the player looks', () => {
  C().podium = { kust: true };
  const goal = (circuit: string) => ({ circuit, tekst: '' });
  pointAtGoal(goal('kust'));
  raceForGoal(goal('duin'));
  pointAtGoal(goal('kust'));
  expect(keuze.circuit).toBe('kust');
  // A choice made by the player after the goal was pointed at has to outlast the next call for
  // that same goal.
  keuze.circuit = 'duin';
  pointAtGoal(goal('kust'));
  expect(keuze.circuit).toBe('duin');
  // Not where nothing can be raced any more.
  keuze.circuit = 'berg';
  pointAtGoal(goal('kust'));
  expect(keuze.circuit).toBe('kust');
});
