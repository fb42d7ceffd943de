/*
 * Checks what a result screen offers first: a circuit, an easier level, a part, another car or
 * just another try. Each row of the table sets up a career, and `offered` then builds a race, lets
 * `followLevel` move the level, asks `offerAfter` for the offer and shortens it to one string.
 * Career, gems and any lent level are cleared before each test, because all of them live in shared
 * state.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { C, type Career, eraseCareer } from '../../src/career/career';
import { enterChallenge, udHerstel } from '../../src/career/challenge';
import { eraseGems, gkEdel } from '../../src/career/gems';
import { followLevel, lendLevel } from '../../src/career/level';
import { offerAfter } from '../../src/career/nextrace';
import { CARR_ORDE, STUNT_ORDE } from '../../src/career/unlock';
import { credits } from '../../src/career/wallet';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { setUpChains } from '../../src/layers/chains';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';

setUpRules();
setUpChains();

beforeEach(() => {
  eraseCareer();
  eraseGems();
  lendLevel(null);
  // With the level marked as set by the game, a result may move it at once, which a level chosen
  // by the player would not allow.
  Object.assign(keuze, { type: 'gt', modus: 'oefen', niveauBy: 'game' });
});

/** These done, with a podium or a medal. */
const done = (...ids: string[]): Record<string, true> =>
  Object.fromEntries(ids.map((id) => [id, true]));
/**
 * The value 1 is the lowest medal, and it is enough to open the next stunt track.
 */
const medals = (...ids: string[]): Record<string, number> =>
  Object.fromEntries(ids.map((id) => [id, 1]));

/**
 * Taken in the order of the game, so the rows can speak of the first, second and third stunt track
 * without naming them.
 */
const stunts = STUNT_ORDE();
const away = CIRCUITS.filter(({ soort }) => soort === 'wereld' || soort === 'stad');
const STRONG = { tuning: { gt: { motor: 4, turbo: 3, uitlaat: 3, chip: 3 } } };
/**
 * Two wins on medium open hard, three on hard open prof and three on prof open extreme.
 */
const LEVELS = { wins: { medium: 2, hard: 3, prof: 3 } };
/** Every circuit of the career won in a car that opens them all. */
const WON = { ...STRONG, ...LEVELS, podium: done(...CARR_ORDE), sterren: { 'kust|easy': 40 } };
/** And nothing left that is a goal. */
const ALL = {
  ...WON,
  medaille: medals(...stunts),
  sterren: Object.fromEntries(CARR_ORDE.map((id) => [`${id}|extreme`, 3])),
};

interface Raced {
  id: string;
  pos: number;
  niveau?: LevelId;
  coins?: number;
  /** the time ran out before the line */
  out?: true;
}

/** What a result offers first: a circuit, with its level where that is an easier one, a part or a car. */
function offered({ id, pos, niveau = 'medium', coins = 0, out }: Raced): string {
  // Level and coins have to be set before the race is built and the offer is made, since both
  // steps work from this shared state.
  keuze.niveau = niveau;
  credits.saldo = coins;
  const race = newRace(circuitById(id));
  // When the time ran out, the level follows a last place whatever `pos` says, while `offerAfter`
  // gets the real place together with the news that the race was not finished.
  followLevel(race, out ? race.cars.length : pos);
  const offer = offerAfter(race, !out, pos);
  // `followLevel` leaves the driven level lent for another try; without this it would still be
  // lent when the next race is built.
  lendLevel(null);
  if (offer?.what === 'other car') return offer.type;
  // No offer at all reads as `again`, and a part as its own kind, `buy`. A level is added to the
  // circuit only when it is an easier one, so `kust easy` and plain `duin` are different kinds of
  // answer.
  if (offer?.what !== 'race') return offer?.what ?? 'again';
  return offer.easier ? `${offer.circuit} ${offer.level}` : offer.circuit;
}

describe('the first offer of a result', () => {
  // Rows that differ in one value show which offer goes first. Fifth on hard gives `buy` with 9000
  // coins and `kust medium` with none. On medium the level below comes first even with 9000 coins.
  // On easy there is none below, so the same place gives `buy` with coins and `again` without.
  it.each<[string, Partial<Career>, Raced, string]>([
    // below the podium
    [
      'is the level below, whatever could be bought',
      {},
      { id: 'kust', pos: 5, coins: 9000 },
      'kust easy',
    ],
    [
      'is a part where the car is too slow for the level',
      LEVELS,
      { id: 'kust', pos: 5, niveau: 'hard', coins: 9000 },
      'buy',
    ],
    [
      'is the level below where no part can be paid',
      LEVELS,
      { id: 'kust', pos: 5, niveau: 'hard' },
      'kust medium',
    ],
    [
      'is a part on the first level, which has none below',
      {},
      { id: 'kust', pos: 5, niveau: 'easy', coins: 9000 },
      'buy',
    ],
    [
      'is another try when nothing else is left',
      {},
      { id: 'kust', pos: 5, niveau: 'easy' },
      'again',
    ],
    [
      'is the level below when the time ran out, from whatever place',
      {},
      { id: 'kust', pos: 1, out: true },
      'kust easy',
    ],
    // on it
    [
      'is the next circuit after a third place',
      { podium: done('kust') },
      { id: 'kust', pos: 3 },
      'duin',
    ],
    [
      'is a part before a level that the car is too slow for',
      { ...LEVELS, podium: done('kust') },
      { id: 'kust', pos: 1, coins: 9000 },
      'buy',
    ],
    [
      'is a part that a closed circuit waits for',
      { podium: done('kust', 'duin') },
      { id: 'duin', pos: 2, coins: 200 },
      'buy',
    ],
    [
      "is the player's other car where that has the horsepower",
      { podium: done('kust', 'duin'), sterren: { 'kust|easy': 40 } },
      { id: 'duin', pos: 2, coins: 200 },
      'formule',
    ],
    [
      'is that part after a stunt track too',
      { podium: done('kust', 'duin'), medaille: medals(stunts[0]) },
      { id: stunts[0], pos: 1, coins: 200 },
      'buy',
    ],
    // on a stunt track or in a city
    [
      'is the first stunt track without a medal',
      { medaille: medals(stunts[0], stunts[1]) },
      { id: stunts[0], pos: 1 },
      stunts[2],
    ],
    [
      'is what the career asks for when the next one is closed',
      { medaille: medals(stunts[0], stunts[1]) },
      { id: stunts[2], pos: 5 },
      'kust',
    ],
    [
      'is another try when that is the same track',
      { ...WON, medaille: medals(stunts[0]) },
      { id: stunts[1], pos: 5 },
      'again',
    ],
    [
      'is the next city',
      { ...STRONG, podium: done(...CARR_ORDE, 'stad-ny') },
      { id: 'stad-ny', pos: 1 },
      'stad-tokio',
    ],
    // with all goals reached
    [
      'is a route or a city without a podium',
      { ...ALL, podium: done(...CARR_ORDE, away[0].id) },
      { id: 'kust', pos: 1, niveau: 'extreme' },
      away[1].id,
    ],
    [
      'is another round when there is none',
      { ...ALL, podium: done(...CARR_ORDE, ...away.map(({ id }) => id)) },
      { id: 'kust', pos: 1, niveau: 'extreme' },
      'duin',
    ],
  ])('%s', (_, career, raced, offer) => {
    // Several rows share the same constants. The copy keeps a change to the career from reaching
    // them and, through them, later rows.
    Object.assign(C(), structuredClone(career));
    // Stars and tuning occur together only in the rows built on `WON` or `ALL`, so just those give
    // the GT ten extra horsepower from gems.
    if (career.sterren && career.tuning) gkEdel().pk = { gt: 10 };
    expect(offered(raced)).toBe(offer);
  });

  it("is another try at today's challenge, in its car", () => {
    const { circuit } = enterChallenge();
    // Fifth place would otherwise bring an easier level or a part. In the challenge the answer is
    // null, which stands for another try.
    expect(offerAfter(newRace(circuitById(circuit)), true, 5)).toBeNull();
    // The reset before each test does not end a challenge, so it is ended here.
    udHerstel();
  });
});
