import { beforeEach, describe, expect, it } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import { enterChallenge, udHerstel } from '../../src/career/challenge';
import { followLevel, lendLevel } from '../../src/career/level';
import { offerAfter } from '../../src/career/nextrace';
import { CARR_ORDE, STUNT_ORDE } from '../../src/career/unlock';
import { credits } from '../../src/career/wallet';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { setUpChains } from '../../src/layers/chains';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();
setUpChains();

beforeEach(() => {
  eraseCareer();
  lendLevel(null);
  Object.assign(keuze, { type: 'gt', modus: 'oefen', niveauBy: 'game' });
  credits.saldo = 0;
});

/** What a result offers first: a circuit, with its level where that is an easier one, or a part. */
function offered(id: string, pos: number, niveau: LevelId = 'medium', coins = 0): string {
  keuze.niveau = niveau;
  credits.saldo = coins;
  const race = newRace(circuitById(id));
  followLevel(race, pos);
  const offer = offerAfter(race, true, pos);
  lendLevel(null);
  if (offer?.what !== 'race') return offer?.what ?? 'again';
  return offer.easier ? `${offer.circuit} ${offer.level}` : offer.circuit;
}

describe('after a race below the podium', () => {
  beforeEach(() => {
    C().wins = { medium: 2 };
  });

  it.each<[string, Parameters<typeof offered>, string]>([
    ['the level below, whatever could be bought', ['kust', 5, 'medium', 9000], 'kust easy'],
    ['a part where the car is too slow for the level', ['kust', 5, 'hard', 9000], 'buy'],
    ['the level below where no part can be paid', ['kust', 5, 'hard'], 'kust medium'],
    ['a part on the first level, which has none below', ['kust', 5, 'easy', 9000], 'buy'],
    ['another try when nothing else is left', ['kust', 5, 'easy'], 'again'],
  ])('is %s', (_, race, offer) => {
    expect(offered(...race)).toBe(offer);
  });

  it("is another try at today's challenge, in its car", () => {
    const { circuit } = enterChallenge();
    expect(offerAfter(newRace(circuitById(circuit)), true, 5)).toBeNull();
    udHerstel();
  });
});

describe('after a stunt track or a city', () => {
  it('is the first of its kind without a medal or a podium, then what the career asks for', () => {
    const stunts = STUNT_ORDE();
    C().medaille = { [stunts[0]]: 1, [stunts[1]]: 1 };
    expect(offered(stunts[0], 1)).toBe(stunts[2]);
    // Who has won no medal yet isn't sent back to the same track.
    expect(offered(stunts[2], 5)).toBe('kust');
    C().medaille = Object.fromEntries(stunts.map((id) => [id, 1]));
    expect(offered(stunts[9], 1)).toBe('kust');
    C().podium = Object.fromEntries([...CARR_ORDE, 'stad-ny'].map((id) => [id, true]));
    C().tuning = { gt: { motor: 4, turbo: 3, uitlaat: 3, chip: 3 } };
    expect(offered('stad-ny', 1)).toBe('stad-tokio');
  });
});
