/*
 * Checks which circuits, levels, cars and tuning stages are open, what a closed one asks for, and
 * which car really races. The lock functions read the shared career, settings and owned items and
 * return null for open or a text with the first condition not yet met. Tests therefore meet the
 * conditions one by one and watch the text change. Career, ownership, car and mode are reset
 * before each test, but the circuits added at load stay.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { C, eraseCareer, rangVan } from '../../src/career/career';
import { gkDirectPrijs, gkDirectUitleg, gkGemPrijsAuto } from '../../src/career/carprices';
import { magType, putTriedOnBack, raceType } from '../../src/career/garagecar';
import { tnSlot } from '../../src/career/stages';
import { autoSlot, slotenAan } from '../../src/career/stars';
import {
  circuitBeschikbaar,
  circuitSlot,
  hoogsteOpenNiveau,
  niveauSlot,
  openLijst,
} from '../../src/career/unlock';
import { cosBezit } from '../../src/career/wallet';
import { keuze } from '../../src/core/base/settings';
import { TN_DELEN } from '../../src/data/tuning';
import { CIRCUITS } from '../../src/track/model/circuits';
import type { CircuitDef } from '../../src/track/model/types';

/**
 * The name is the id in capitals, so a lock text that refers to one of these tracks is easy to
 * recognise.
 */
const track = (id: string, soort: CircuitDef['soort']): CircuitDef => ({
  id,
  naam: id.toUpperCase(),
  kort: '',
  soort,
  laps: 1,
  parSeconds: 60,
  theme: 'dag',
});
// Added once at load rather than before each test, where every run would put the same tracks in
// the list again.
CIRCUITS.push(
  track('stunt-1', 'stunt'),
  track('stunt-2', 'stunt'),
  track('w-mexico', 'wereld'),
  track('stad-ny', 'stad'),
  track('stad-tokio', 'stad'),
);

const podium = (...ids: string[]) => {
  for (const id of ids) C().podium[id] = true;
};
const stars = (n: number) => {
  // This replaces the total instead of adding to it. One pair may hold more than the three stars a
  // race can give, because the locks look at the sum.
  C().sterren = { 'kust|easy': n };
};

beforeEach(() => {
  eraseCareer();
  cosBezit.clear();
  keuze.type = 'gt';
  keuze.modus = 'oefen';
});

describe('locks', () => {
  it('leave a new player the first tracks, two levels and the GT', () => {
    // The prefix tells circuits, levels and cars apart, so one list can hold all three.
    expect(openLijst()).toEqual(['c:kust', 'c:stunt-1', 'n:easy', 'n:medium', 'a:gt']);
    expect(circuitSlot('duin')).toBe('Podium op Kustbaan');
    expect(niveauSlot('hard')).toBe('Win 2x Medium');
    expect(autoSlot('formule')).toBe('8 ⭐');
    // A name that every plain object carries must not pass for a circuit.
    expect(circuitBeschikbaar('constructor')).toBe(false);
  });

  // The changes are wrapped in functions because the table is built before any test runs; made
  // directly, they would be undone by the reset.
  it.each<[string, () => void]>([
    ['an official race', () => (keuze.modus = 'officieel')],
    ['everything unlocked', () => (C().alles = true)],
  ])('are off in %s', (_, act) => {
    act();
    for (const slot of [circuitSlot('gp-monaco'), niveauSlot('extreme'), autoSlot('brute')]) {
      expect(slot).toBeNull();
    }
  });

  it('leave official races to roads', () => {
    keuze.modus = 'officieel';
    const ids = ['kust', 'w-mexico', 'stunt-1', 'stad-ny'];
    // The second circuit is available without the podium it normally asks for; the stunt track and
    // the city are refused for their kind.
    expect(ids.map((id) => circuitBeschikbaar(id))).toEqual([true, true, false, false]);
  });

  it('ask for the podium first, then for stars, then for the car', () => {
    // One circuit passes through all three conditions. With 15 stars it still asks for 16; at 16
    // the text changes to the horsepower.
    expect(circuitSlot('gp-nurburgring')).toBe('Podium op Duinen GP');
    podium('gp-zandvoort');
    stars(15);
    expect(circuitSlot('gp-nurburgring')).toBe('16 ⭐');
    stars(16);
    expect(circuitSlot('gp-nurburgring')).toBe('550 pk nodig');
    // A strong car that is only looked at won't be the one that races.
    keuze.type = 'hyper';
    expect(circuitSlot('gp-nurburgring')).toBe('550 pk nodig');
    cosBezit.add('auto:hyper');
    expect(circuitSlot('gp-nurburgring')).toBeNull();
  });

  it('open worlds, cities and stunt tracks by their own ladders', () => {
    expect(circuitSlot('w-mexico')).toBe('Podium op Duincircuit');
    // A podium on the track itself keeps it open, although the circuit it asked for still has
    // none.
    podium('w-mexico');
    expect(circuitSlot('w-mexico')).toBeNull();

    // A city names one missing podium at a time, and asks for horsepower once both are there.
    expect(circuitSlot('stad-ny')).toBe('Podium op Nachtcircuit');
    podium('nacht');
    expect(circuitSlot('stad-ny')).toBe('Podium op Kustbaan');
    podium('kust');
    expect(circuitSlot('stad-ny')).toBe('350 pk nodig');
    expect(circuitSlot('stad-tokio')).toBe('Podium op STAD-NY');

    expect(circuitSlot('stunt-2')).toBe('Brons op STUNT-1');
    C().medaille = { 'stunt-1': 1 };
    expect(circuitSlot('stunt-2')).toBeNull();
  });

  it('open the levels by wins, and what the admin opens', () => {
    C().wins = { medium: 3 };
    expect(hoogsteOpenNiveau()).toBe('hard');
    // These switches open each group whatever the wins, stars or podiums are.
    C().vrij = { levels: true, autos: true, circuits: true };
    expect([hoogsteOpenNiveau(), autoSlot('hyper'), circuitSlot('gp-spa')]).toEqual([
      'extreme',
      null,
      null,
    ]);
  });

  it('hold tuning stages back by rank, level and car', () => {
    // The stages are judged for the GT of a player without experience. Two are free, two wait for
    // rank and level, and the last belongs to another car.
    const motor = TN_DELEN[0].stappen.map((step) => tnSlot(step));
    expect(motor).toEqual([
      null,
      null,
      'Vanaf rang Clubracer en niveau Hard',
      'Vanaf rang Pro en een zege op Prof',
      'Alleen voor de Grimmox 868',
    ]);
    keuze.type = 'devavi';
    // The car has to be owned as well as picked, or the GT would still be the one that races.
    cosBezit.add('auto:devavi');
    expect(tnSlot(TN_DELEN[0].stappen[4])).toBe('Vanaf niveau Extreme');
    C().xp = 3000;
    // Three wins on prof meet the win asked for by the fourth stage and also open extreme for the
    // fifth.
    C().wins = { medium: 2, hard: 3, prof: 3 };
    expect(TN_DELEN[0].stappen.every((step) => tnSlot(step) === null)).toBe(true);
  });

  it('give a rank for experience', () => {
    // The values lie around the limits: 399 is still rank 0 and 400 is rank 1. Above the highest
    // limit the rank stays 5.
    expect([0, 399, 400, 15000, 99999].map(rangVan)).toEqual([0, 0, 1, 5, 5]);
  });
});

describe('the car that is raced', () => {
  it('is the GT until a special car is owned; stars then no longer matter', () => {
    keuze.type = 'hyper';
    expect([magType('hyper'), raceType()]).toEqual([false, 'gt']);
    cosBezit.add('auto:hyper');
    // The locks are still on and no stars were earned, so ownership alone makes the car available.
    // The other special car stays closed.
    expect(slotenAan()).toBe(true);
    expect([magType('hyper'), raceType()]).toEqual([true, 'hyper']);
    expect(magType('formule')).toBe(false);
  });

  it('goes back to the GT at start when it was only being tried', () => {
    keuze.type = 'furia';
    // Unlike `raceType`, which only answers with the GT, this changes the stored choice itself.
    putTriedOnBack();
    expect(keuze.type).toBe('gt');
  });

  it('can be had without its stars, at a price', () => {
    // The car asks for 25 stars, so 21 leave 4 to pay for at 150 each, on top of its own price:
    // 9100 in all.
    stars(21);
    expect(gkDirectPrijs('hyper')).toBe(8500 + 4 * 150);
    expect(gkDirectUitleg('hyper')).toBe('8.500 + 4 ⭐ × 150');
    expect(gkGemPrijsAuto('hyper')).toBe(12);
    stars(24);
    // Once the car is owned its own price drops out. With 24 stars one is missing, which leaves
    // 150 coins or 5 gems.
    cosBezit.add('auto:hyper');
    expect([gkDirectPrijs('hyper'), gkGemPrijsAuto('hyper')]).toEqual([150, 5]);
  });
});
