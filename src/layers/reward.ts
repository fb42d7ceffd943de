/** What features add to a reward before it's paid. Runs without a page. */
import { countForMissions, payChallenge, payCup, payGems, payTwice } from '../career/afterrace';
import { payDevilRide } from '../career/devilride';
import { followLevel } from '../career/level';
import { gkOpenBonus } from '../career/openbonus';
import { type FinishedRace, REWARD, type Reward } from '../career/reward';
import type { Part } from '../core/base/parts';
import { gkActieDubbel } from '../online/event';

const forCareer = (_: Reward, { race }: FinishedRace): boolean => race.kind.has.career;

const REWARD_PARTS: readonly Part<Reward, FinishedRace>[] = [
  { name: 'missions and trophies', when: forCareer, run: countForMissions },
  { name: 'gems', when: forCareer, run: payGems },
  {
    name: 'what opened',
    // The result of a stunt track doesn't tell of it, so the next race pays.
    when: (_, { race }) => !race.kind.has.medals,
    run: (reward) => {
      reward.openBonus = gkOpenBonus();
    },
  },
  {
    name: 'faster ghost',
    when: (_, { race }) => !!race.fasterGhost,
    run: ({ nieuwOpen }) => void nieuwOpen.push('g:1'),
  },
  { name: 'devil ride', run: payDevilRide },
  { name: 'challenge', run: payChallenge },
  { name: 'double tokens', when: gkActieDubbel, run: payTwice },
  { name: 'cup', run: payCup },
  { name: 'level to race on', run: (_, { race, pos }) => followLevel(race, pos) },
];

export const setUpReward = (): void => REWARD.set(REWARD_PARTS);
