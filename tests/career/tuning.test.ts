import { beforeEach, describe, expect, it } from 'vitest';
import { B, C, eraseCareer, isAdmin } from '../../src/career/career';
import { gkEdel } from '../../src/career/gems';
import {
  autoProfiel,
  autoSpecs,
  pk,
  pkFactoren,
  raceBoosts,
  tnEffect,
  tnPP,
  tnU,
  tnZetAlles,
} from '../../src/career/tuning';
import { keuze } from '../../src/core/base/settings';
import { TN_DELEN } from '../../src/data/tuning';
import { gk219Kies } from '../../src/race/model/handling';

isAdmin.extend('accounts', () => () => true);

/** Every part of a car at its last stage that any car can have. */
const fullyTuned = (type: string) => {
  for (const d of TN_DELEN) tnU(type)[d.id] = d.stappen.filter((s) => !s.hel).length;
};

beforeEach(() => {
  eraseCareer();
  gkEdel().pk = {};
  B().upgrades = true;
  keuze.type = 'gt';
  keuze.modus = 'oefen';
  gk219Kies('basis');
});

describe('what a car can do', () => {
  it('is told by its figures, stock and tuned', () => {
    expect(autoSpecs('gt')).toEqual({
      pk: 210,
      top: 265,
      nul100: 4.7,
      remweg: 18,
      grip: 3.1,
      kg: 1350,
      pp: 171,
    });
    expect([tnPP('rally'), tnPP('formule')]).toEqual([153, 211]);
    fullyTuned('gt');
    expect(autoSpecs('gt')).toEqual({
      pk: 545,
      top: 301,
      nul100: 3.1,
      remweg: 15,
      grip: 3.53,
      kg: 1190,
      pp: 604,
    });
  });

  it('loses its tuning when upgrades are off', () => {
    fullyTuned('gt');
    B().upgrades = false;
    expect([tnPP('gt'), pk('gt')]).toEqual([311, 210]);
  });

  it('grows with gems, but not through the tuning factors', () => {
    const front = autoProfiel('gt').top;
    gkEdel().pk = { gt: 10 };
    expect(pk('gt')).toBe(460);
    expect(autoProfiel('gt').top).toBeGreaterThan(front);
    expect(tnEffect('gt').pk).toBe(0);
    expect(pk('constructor')).toBe(400);
  });

  it('counts each part at its highest stage only', () => {
    Object.assign(tnU('gt'), { bak: 2, aero: 2, motor: 99 });
    expect(tnEffect('gt')).toMatchObject({ acc: 0.08, top: -0.02, pk: 166, punten: 16 });
    expect(tnEffect('gt', 'bak', 1).top).toBe(-0.01);
  });
});

describe('a race', () => {
  it('is equal for everybody when it is official', () => {
    fullyTuned('gt');
    keuze.modus = 'officieel';
    expect(pkFactoren()).toEqual({ top: 1, acc: 1, grip: 1, rem: 1 });
    expect(raceBoosts()).toEqual({ aantal: 3, duur: 2.5 });
  });

  it('lets tuning count when it is free', () => {
    fullyTuned('gt');
    expect(pkFactoren()).toMatchObject({ nitro: 1.2, lag: 0.12, lsd1: 1, lsd2: 0.05, kerb: 1 });
    expect(raceBoosts()).toEqual({ aantal: 4, duur: 3 });
  });
});

it('moves the old upgrades to the chosen car, once', () => {
  C().upg = { motor: 3, turbo: 1, banden: 0, remmen: 6, gewicht: 5 };
  keuze.type = 'rally';
  tnU('gt');
  expect(C().tuning).toEqual({ rally: { motor: 2, turbo: 1, remmen: 3, gewicht: 3 }, gt: {} });
  C().upg.banden = 6;
  expect(tnU('rally').banden).toBeUndefined();
  tnZetAlles(true);
  expect(tnU('volks')).toMatchObject({ motor: 5, lsd: 2 });
});
