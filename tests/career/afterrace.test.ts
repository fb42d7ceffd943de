/*
 * Checks what a finished race pays: the bonus for newly opened things, and the tokens and gems of
 * a cup. The tests share the career, wallet and settings modules, which are put back before each
 * test, so a test sets its own podiums, wins and cars first. Payments are checked twice over, as
 * lines on the reward and as a balance, and then repeated to see that they are not made again.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { payCup, payGems } from '../../src/career/afterrace';
import { C, eraseCareer } from '../../src/career/career';
import { enterCup, gkMerkF, gkMerkVoor, leaveCup } from '../../src/career/cups';
import { gkEdel } from '../../src/career/gems';
import { rememberOpen } from '../../src/career/openbonus';
import { carriereNaRace, type FinishedRace, type Reward } from '../../src/career/reward';
import { cosBezit, credits } from '../../src/career/wallet';
import { keuze } from '../../src/core/base/settings';
import { setUpReward } from '../../src/layers/reward';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();

beforeEach(() => {
  // A new map for each test, so nothing saved by one is read by the next.
  const storage = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => storage.get(k) ?? null,
    setItem: (k: string, v: string) => storage.set(k, v),
    removeItem: (k: string) => storage.delete(k),
  });
  eraseCareer();
  cosBezit.clear();
  Object.assign(credits, { saldo: 100, demo: true });
  Object.assign(keuze, { type: 'gt', modus: 'oefen' });
});

describe('what opens', () => {
  it('pays once, with the first race on a road, also when a stunt track opened it', () => {
    setUpReward();
    // Has to come before the podium and wins are filled in: the bonus is for what opened since
    // this call.
    rememberOpen();
    C().podium = { kust: true };
    C().wins = { medium: 2 };
    const finish = (id: string): Reward | null =>
      carriereNaRace(newRace(circuitById(id)), 6, false);
    expect(finish('stunt-1')?.openBonus).toBeUndefined();
    const before = credits.saldo;
    const reward = finish('kust');
    expect(reward?.openBonus?.regels.map(({ n }) => n)).toEqual([0, 1000]);
    // The bonus of 1000 comes on top of `totaal` and is not part of it.
    expect(credits.saldo).toBe(before + (reward?.totaal ?? 0) + 1000);
    expect(reward?.saldo).toBe(credits.saldo);
    expect(finish('kust')?.openBonus).toBeNull();
  });
});

describe('a cup', () => {
  it('pays its first win once, and every gem has its line', () => {
    const cup = gkMerkVoor('duin');
    if (!cup) throw new Error('no cup');
    // A cup cannot be entered until its car is owned.
    expect(enterCup(cup)).toBe(false);
    cosBezit.add(`auto:${cup.auto}`);
    expect(enterCup(cup)).toBe(true);
    const before = gkEdel().n;
    const ride = {
      race: newRace(circuitById('duin')),
      pos: 1,
      vrij: true,
      firstPodium: false,
      medalBefore: 0,
    } as FinishedRace;
    // Each call starts with an empty reward but the same ride, so a difference between two wins
    // comes from what the career remembers.
    const win = (): Reward => {
      const reward = { regels: [], demo: true } as unknown as Reward;
      payGems(reward, ride);
      payCup(reward, ride);
      return reward;
    };
    const first = win();
    expect(first.regels.map(({ n }) => n)).toEqual([1000]);
    expect(first.edel).toMatchObject({ totaal: 10, saldo: before + 10 });
    expect(first.edel?.regels.map(({ n }) => n)).toEqual([5, 5]);
    // The second win brings no tokens and 5 gems instead of 10, so the gems stand at 10 + 5 = 15
    // above the start.
    expect(win()).toMatchObject({ regels: [], edel: { totaal: 5, saldo: before + 15 } });
    leaveCup();
  });

  it('is driven alike by a tuned car and a stock one', () => {
    const stock = gkMerkF('retro');
    C().tuning = { retro: { motor: 4, banden: 3, nitro: 3 } };
    // Changed in place, and emptied again below because beforeEach does not reset it itself.
    gkEdel().pk.retro = 10;
    expect(gkMerkF('retro')).toEqual(stock);
    gkEdel().pk = {};
  });
});
