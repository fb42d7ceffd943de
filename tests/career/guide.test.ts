/*
 * Checks the advice a player gets: the next step to take, the one goal to race for, and the
 * warning that a car is too slow. The tests fill the shared career, wallet, gems and settings by
 * hand and then ask for advice, often several times while one value changes. Lent cars, from a cup
 * or the daily challenge, get tests of their own, because advice has to follow the player's own
 * car. Everything is put back before each test, except a running challenge, which the tests end
 * themselves.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import {
  afterChallenge,
  enterChallenge,
  runningChallenge,
  udHerstel,
} from '../../src/career/challenge';
import { enterCup, gkMerkVoor, leaveCup } from '../../src/career/cups';
import { raceType } from '../../src/career/garagecar';
import { gkEdel } from '../../src/career/gems';
import {
  carPriceText,
  gkKoopLijst,
  gkPkDoel,
  goalLevel,
  nextGoal,
  nextStep,
  starGoal,
} from '../../src/career/guide';
import { tooSlow } from '../../src/career/tooslow';
import { CARR_ORDE, circuitSlot, STUNT_ORDE } from '../../src/career/unlock';
import { cosBezit, credits } from '../../src/career/wallet';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { setUpChains } from '../../src/layers/chains';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();
setUpChains();

beforeEach(() => {
  // Without storage, nothing saved can reach a test.
  vi.stubGlobal('localStorage', undefined);
  eraseCareer();
  leaveCup();
  cosBezit.clear();
  Object.assign(gkEdel(), { n: 0, pk: {} });
  Object.assign(credits, { saldo: 0, demo: true });
  Object.assign(keuze, { type: 'gt', modus: 'oefen', niveau: 'medium' });
});

/** Podiums up to this circuit, and stars for every grand prix. */
function podiumsUpTo(id: string): void {
  // Includes the named circuit itself. An id that is not in the list would give index -1 and so no
  // podiums.
  const done = CARR_ORDE.slice(0, CARR_ORDE.indexOf(id) + 1);
  C().podium = Object.fromEntries(done.map((c) => [c, true]));
  C().sterren = { 'kust|easy': 40 };
}

describe('the next step', () => {
  it('is horsepower when a circuit only waits for that: a car that has it, a part, or saving for one', () => {
    podiumsUpTo('duin');
    // The untuned GT has 210 hp and the circuit asks for 250, so 40 are missing in the steps
    // below.
    expect(gkPkDoel()).toMatchObject({ id: 'berg', eis: 250, pk: 210 });
    // Its stars are there, and nothing has to be bought.
    credits.saldo = 450;
    expect(nextStep()).toEqual({ what: 'other car', type: 'formule' });
    // Without stars the other car is no longer offered, and the advice turns to parts for this
    // one.
    C().sterren = {};
    credits.saldo = 0;
    expect(nextStep()).toMatchObject({ what: 'earn', next: { mist: 150 } });
    credits.saldo = 200;
    // 20 hp for 200 tokens beats 10 hp for 150; brakes bring none.
    expect(nextStep()).toMatchObject({ what: 'buy', option: { id: 'motor', pkw: 20 } });
    expect(gkKoopLijst().findIndex(({ id }) => id === 'remmen')).toBeGreaterThan(3);
    credits.saldo = 450;
    // The turbo's 40 hp closes the gap at once: 210 + 40 = 250.
    expect(nextStep()).toMatchObject({ what: 'buy', option: { id: 'turbo', pkw: 40 } });
  });

  it('is another car when this one can never get there', () => {
    podiumsUpTo('gp-suzuka');
    keuze.type = 'rally';
    // With these parts and the 10 hp from gems the rally car is at its end, so even 99,999 tokens
    // lead to another car.
    C().tuning = { rally: { motor: 4, turbo: 3, uitlaat: 3, chip: 3 } };
    gkEdel().pk = { rally: 10 };
    credits.saldo = 99999;
    expect(nextStep()).toEqual({ what: 'other car', type: 'elektra', most: 775 });
    credits.saldo = 0;
    // Without money there is no part to save for, hence `next` is null, but the highest power
    // within reach is still told.
    expect(nextStep()).toEqual({ what: 'earn', next: null, most: 775 });
    credits.saldo = 99999;
    keuze.type = 'formule';
    expect(nextStep()).toMatchObject({ what: 'buy' });
  });

  it('names what opens more horsepower when nothing else is left, and offers no weaker car', () => {
    podiumsUpTo('gp-suzuka');
    C().wins = { medium: 2, hard: 3 };
    keuze.niveau = 'hard';
    C().tuning = { gt: { motor: 3, turbo: 2, uitlaat: 3, chip: 3 } };
    C().xp = 1200;
    gkEdel().pk = { gt: 10 };
    const step = nextStep();
    expect(step).toMatchObject({ what: 'earn', next: null });
    // The text counts what is missing: with 1,200 XP in hand and 1,800 to go, the level opens at
    // 3,000.
    expect(step.what === 'earn' && step.locked).toContain('zege op Prof (nog 1.800 XP)');
    // Elektra and others that get to 795 hp have less than this GT's 695 as they are sold.
    credits.saldo = 12000;
    expect(nextStep()).toEqual(step);
    // Exactly the price is enough; with 12,000 the advice was still to earn.
    credits.saldo = 12500;
    const forNow = { what: 'other car', type: 'furia', most: 695, forNow: true };
    expect(nextStep()).toEqual(forNow);
    expect(carPriceText('furia')).toBe('12.500 🪙');
    cosBezit.add('auto:furia');
    credits.saldo = 0;
    // The car is now owned, so the same advice holds with an empty wallet, and the price text
    // gives its horsepower instead.
    expect(nextStep()).toEqual(forNow);
    expect(carPriceText('furia')).toBe('740 pk');
  });

  it('is a race when the car will do, and the stars are named that a grand prix waits for', () => {
    podiumsUpTo('ijsland');
    C().sterren = { 'kust|easy': 3 };
    C().tuning = { gt: { motor: 4, turbo: 3, uitlaat: 3, chip: 3 } };
    expect(nextStep()).toEqual({ what: 'race', level: 'medium' });
    // Racing on is the advice although the grand prix still lacks 12 - 3 = 9 stars; that is told
    // separately.
    expect(starGoal()).toMatchObject({ nodig: 12, heb: 3 });
  });
});

describe('the one goal', () => {
  it('is the circuit that waits for horsepower, and is raced for where stars are left', () => {
    C().podium = { kust: true };
    expect(nextGoal()).toMatchObject({ circuit: 'duin' });
    C().podium = { kust: true, duin: true };
    C().sterren = { 'kust|easy': 3 };
    keuze.niveau = 'easy';
    // The goal is the circuit that waits for horsepower, but the place to race is an open one with
    // stars left. `kust` has its 3 stars on easy, so it becomes `duin`.
    expect(nextGoal()).toMatchObject({ circuit: 'duin', power: { id: 'berg', eis: 250, pk: 210 } });
    C().tuning = { gt: { motor: 2 } };
    // With the engine tuned the circuit is open, so it becomes the goal itself.
    expect(nextGoal()).toMatchObject({ circuit: 'berg' });
  });

  it('is a circuit that a weaker car closed, once nothing else is left', () => {
    podiumsUpTo('gp-monaco');
    C().wins = { medium: 2, hard: 3, prof: 3 };
    // A medal on each stunt track takes those out of the goals, so that roads with stars to win
    // are left.
    C().medaille = Object.fromEntries(STUNT_ORDE().map((id) => [id, 1]));
    expect(nextGoal()).toMatchObject({ circuit: 'kust', niveau: 'medium' });
    keuze.niveau = 'extreme';
    C().sterren = { 'kust|extreme': 3, 'kust|easy': 40 };
    expect(nextGoal()).toMatchObject({ circuit: 'duin', niveau: 'extreme' });
    // Once both open roads have 3 stars on this level, no race is left to name and the goal is the
    // horsepower itself.
    C().sterren['duin|extreme'] = 3;
    expect(nextGoal()).toMatchObject({ power: { id: 'berg', eis: 250, pk: 210 } });
    expect(nextStep()).toEqual({ what: 'other car', type: 'formule' });
  });

  it('leaves the player his level, unless that is closed', () => {
    keuze.niveau = 'easy';
    expect(goalLevel(nextGoal())).toBe('easy');
    keuze.niveau = 'prof';
    // This career has no wins, so `prof` is closed and the goal falls back to medium.
    expect(goalLevel(nextGoal())).toBe('medium');
  });
});

describe('a lent car', () => {
  it('opens nothing after a cup: locks and goals ask for the player’s own', () => {
    podiumsUpTo('duin');
    const cup = gkMerkVoor('duin');
    if (!cup) throw new Error('no cup');
    cosBezit.add(`auto:${cup.auto}`);
    enterCup(cup);
    expect(raceType()).toBe(cup.auto);
    // The lent car is the one being driven, yet the lock still asks for 250 hp and the goal counts
    // the 210 of the player's own GT.
    expect(circuitSlot('berg')).toBe('250 pk nodig');
    expect(nextGoal()).toMatchObject({ power: { id: 'berg', pk: 210 } });
  });

  it('opens nothing after today’s challenge, which runs on', () => {
    vi.useFakeTimers({ now: new Date('2026-01-01T12:00:00') });
    enterChallenge();
    expect([raceType(), circuitSlot('gp-spa')]).toEqual(['formule', null]);
    // The callback is answered as if the challenge were over: inside it the locks are the player's
    // own again. The check on runningChallenge below shows that the challenge itself goes on.
    expect(afterChallenge(() => [nextGoal()?.circuit, circuitSlot('duin')])).toEqual([
      'kust',
      'Podium op Kustbaan',
    ]);
    podiumsUpTo('duin');
    expect(afterChallenge(gkPkDoel)).toMatchObject({ id: 'berg', pk: 210 });
    expect([runningChallenge()?.dag, circuitSlot('gp-spa')]).toEqual(['2026-01-01', null]);
    // beforeEach ends a cup but not a challenge, so it is ended here.
    udHerstel();
    vi.useRealTimers();
  });
});

describe('the warning about a slow car', () => {
  // Gives null without a warning, and otherwise the level it is about, the car's figure, the
  // figure to reach, and whether the level is news.
  const warned = (niveau: LevelId, won: boolean) => {
    const warning = tooSlow({ kind: newRace(circuitById('kust')).kind, niveau }, won);
    return warning && [warning.check.niv, warning.check.pp, warning.check.doel, warning.news];
  };

  it('tells once of a level that opened, also to the winner', () => {
    expect(warned('medium', true)).toBeNull();
    C().wins = { medium: 2 };
    // Winning on medium warns about hard, the level that just opened. The same win again gives
    // null, as the news is told once.
    expect(warned('medium', true)).toEqual(['hard', 171, 300, true]);
    expect(warned('medium', true)).toBeNull();
    // A loss on the level itself warns as well, but not as news; a win there shows that the car
    // will do.
    expect(warned('hard', false)).toEqual(['hard', 171, 300, false]);
    expect(warned('hard', true)).toBeNull();
    // Who won on the level below is warned each time that the next race is up there.
    keuze.niveau = 'hard';
    expect(warned('medium', true)).toEqual(['hard', 171, 300, false]);
  });

  it("stays away after today's challenge, whose car is fast enough", () => {
    enterChallenge();
    expect(warned('prof', false)).toBeNull();
    udHerstel();
    // The same race does warn once the challenge is over, so the silence before came from the lent
    // car.
    expect(warned('prof', false)).not.toBeNull();
  });

  it('stays away after a cup, where everybody drives the same car', () => {
    const cup = gkMerkVoor('kust');
    if (!cup) throw new Error('no cup');
    cosBezit.add(`auto:${cup.auto}`);
    C().wins = { medium: 2 };
    enterCup(cup);
    expect(warned('hard', false)).toBeNull();
    leaveCup();
    // After the cup the same loss warns again, which shows that the cup kept it quiet.
    expect(warned('hard', false)).not.toBeNull();
  });
});
