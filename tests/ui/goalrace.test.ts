import { expect, it, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { enterFriendRace } from '../../src/race/rules/friend';
import { raceOn } from '../../src/ui/career/goalrace';

vi.mock('../../src/race/boot', () => ({ bootRace: vi.fn() }));

it("the next race has the player's own weather again after one for a friend's lap", () => {
  keuze.weer = 'regen';
  enterFriendRace();
  expect(keuze.weer).toBe('droog');
  raceOn('duin');
  expect(keuze.weer).toBe('regen');
});
