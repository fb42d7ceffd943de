/*
 * Checks how race results move the player's level, and how that level shapes the next career goal.
 * `race` lends a level, builds a race, hands a finishing place to `followLevel` and ends the loan,
 * after which `ownLevel` tells where the player stands. Settings, career and storage are shared by
 * all tests, so the career is erased and the settings are loaded anew before each one, and a test
 * that enters a challenge or a cup leaves it before going on.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import { enterChallenge, udHerstel } from '../../src/career/challenge';
import { enterCup, gkMerkVoor, leaveCup } from '../../src/career/cups';
import { goalLevel, nextGoal } from '../../src/career/guide';
import {
  acceptLevel,
  chooseLevel,
  easierLevel,
  followLevel,
  keepLevel,
  lendLevel,
  ownLevel,
} from '../../src/career/level';
import { CARR_ORDE } from '../../src/career/unlock';
import { cosBezit } from '../../src/career/wallet';
import { keuze, type LevelId, type Settings } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { setUpChains } from '../../src/layers/chains';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { raceNiveau, restoreSettings } from '../../src/race/setup/settings';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();
setUpChains();

/** The player's settings as a fresh page has them. */
function loadPage(kept?: Partial<Settings>): void {
  // Without `kept` the store is left alone, so the reload reads back what the game saved itself.
  // An empty object still counts as given and replaces the earlier settings.
  if (kept) store.write('tijdrit-keuze', JSON.stringify(kept));
  // Both values are dropped before the reload, or a level still in memory could pass for one that
  // came from the store.
  delete keuze.niveau;
  delete keuze.niveauBy;
  restoreSettings();
}

beforeEach(() => {
  eraseCareer();
  // Two wins on medium open hard. These results add no wins to the career, so prof stays closed
  // and hard is the ceiling.
  C().wins = { medium: 2 };
  lendLevel(null);
  keuze.modus = 'oefen';
  store.write('gk-niv-v125', '1');
  loadPage({ type: 'gt' });
});

/** Races on the level that the game is on, or on another, and returns to the menu. */
function race(pos: number, niveau: LevelId = raceNiveau(), circuit = 'kust'): RaceState {
  // The loan has to be in place before `newRace`, and ends only after `followLevel`, which keeps
  // the driven level in force for another try.
  lendLevel(niveau);
  const raced = newRace(circuitById(circuit));
  followLevel(raced, pos);
  lendLevel(null);
  return raced;
}

describe('the level that the game proposes', () => {
  // Each place is followed by the level expected after it. In the third row the 4 drops medium to
  // easy, the 6 finds nothing lower, and the 2 breaks the row begun by the first win. The next two
  // wins lift it to medium, and the last one reaches hard by itself.
  it.each<[string, Partial<Settings>, number[], LevelId[]]>([
    ['goes up with a win, as far as levels are open', {}, [1, 1], ['hard', 'hard']],
    ['stays after a podium', {}, [2, 3], ['medium', 'medium']],
    [
      'goes down below it, and up again after two wins in a row',
      {},
      [4, 6, 1, 2, 1, 1, 1],
      ['easy', 'easy', 'easy', 'easy', 'easy', 'medium', 'hard'],
    ],
    [
      'keeps a choice until two wins in a row',
      { niveau: 'easy', niveauBy: 'player' },
      [1, 4, 1, 1, 4],
      ['easy', 'easy', 'easy', 'medium', 'easy'],
    ],
    ['takes an old setting for a choice', { niveau: 'easy' }, [1, 1], ['easy', 'medium']],
    ['leads on from where everybody began', { niveau: 'medium' }, [1], ['hard']],
  ])('%s', (_, kept, places, levels) => {
    loadPage(kept);
    const seen = places.map((pos) => {
      race(pos);
      // Between two races the page may be loaded anew.
      loadPage();
      return ownLevel();
    });
    expect(seen).toEqual(levels);
  });

  it('leaves another try on the level just driven', () => {
    followLevel(newRace(circuitById('kust')), 1);
    // The win has already moved the player's own level to hard, yet a race started now would still
    // be on medium until the loan ends.
    expect([raceNiveau(), ownLevel()]).toEqual(['medium', 'hard']);
    lendLevel(null);
    expect(raceNiveau()).toBe('hard');
  });

  it('offers an easier one below the podium, which is no choice of the player', () => {
    chooseLevel('hard');
    expect(easierLevel(race(3), 3)).toBeUndefined();
    expect(easierLevel(race(4), 4)).toBe('medium');
    // A level that the player chose is not lowered by the fourth place; the game merely offers the
    // easier one.
    expect(ownLevel()).toBe('hard');
    acceptLevel('medium');
    // After an accepted offer the way back up takes two wins in a row: the first leaves medium,
    // the second gives hard.
    const seen = [1, 1].map((pos) => {
      race(pos);
      return ownLevel();
    });
    expect(seen).toEqual(['medium', 'hard']);
    // Who takes up what he had chosen keeps it.
    chooseLevel('easy');
    acceptLevel('easy');
    race(1);
    expect(ownLevel()).toBe('easy');
    // Easy has no level below it, so even a sixth place brings no offer.
    expect(easierLevel(race(6), 6)).toBeUndefined();
  });

  it("follows no race for a friend's lap", () => {
    keepLevel();
    const raced = newRace(circuitById('kust'));
    // If either result were followed, the level would leave medium: the 6 would lower it and the 1
    // alone would raise it.
    for (const pos of [6, 1]) followLevel(raced, pos);
    expect([ownLevel(), easierLevel(raced, 6)]).toEqual(['medium', undefined]);
    // The race after it leads on again.
    race(1);
    expect(ownLevel()).toBe('hard');
  });

  it('follows no race in a lent car, on a lent level, or without any', () => {
    const stays = (where?: string): void => {
      // The level is passed in because `raceNiveau` may give another one during a challenge, a cup
      // or an official race. Sixth place would lower medium and a win would raise it, so an
      // unchanged medium shows that neither counted.
      expect(easierLevel(race(6, 'medium', where), 6)).toBeUndefined();
      race(1, 'medium', where);
      expect(ownLevel()).toBe('medium');
    };
    stays('stunt-1');
    enterChallenge();
    stays();
    udHerstel();
    const cup = gkMerkVoor('kust');
    cosBezit.add(`auto:${cup?.auto}`);
    // Where no cup is found for the circuit, `cup &&` gives a value other than true and the check
    // fails here.
    expect(cup && enterCup(cup)).toBe(true);
    stays();
    leaveCup();
    keuze.modus = 'officieel';
    stays();
  });
});

describe('a goal with a level of its own', () => {
  // This runs after the outer reset, which would otherwise erase the podiums. With all of them in
  // place, the goals are about levels.
  beforeEach(() => {
    C().podium = Object.fromEntries(CARR_ORDE.map((id) => [id, true]));
  });

  it('is reached by way of the level that the player is on, also one that he chose', () => {
    const goal = () => [nextGoal()?.tekst, goalLevel(nextGoal())];
    const own = ['Win 3x Hard voor Prof', 'hard'];
    C().tuning = { gt: { motor: 4, turbo: 3 } };
    chooseLevel('easy');
    // The first win on the chosen easy leaves one more to go; the second moves the player to
    // medium, where a single win is asked for.
    const seen = [1, 1].map((pos) => {
      race(pos);
      return goal();
    });
    expect(seen).toEqual([
      ['Win op Easy', 'easy'],
      ['Win op Medium', 'medium'],
    ]);
    acceptLevel('hard');
    expect(goal()).toEqual(own);
    // Fifth place drops hard to medium, and the goal counts the two wins back: two in a row, then
    // one, then the goal on hard itself again.
    race(5);
    expect(goal()).toEqual(['Win 2x op rij op Medium', 'medium']);
    race(1);
    expect(goal()).toEqual(['Win op Medium', 'medium']);
    race(1);
    expect(goal()).toEqual(own);
  });

  it('is raced where stars are left on it', () => {
    acceptLevel('hard');
    C().tuning = { gt: { motor: 4, turbo: 3 } };
    expect(nextGoal()?.circuit).toBe('kust');
    // Stars are kept per circuit and level. Three on this pair leave none to earn there, so the
    // goal moves to the next circuit.
    C().sterren = { 'kust|hard': 3 };
    expect(nextGoal()?.circuit).toBe('duin');
  });
});
