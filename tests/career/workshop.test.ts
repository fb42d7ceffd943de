import { beforeEach, describe, expect, it } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import { gkDirectPrijs, gkDirectUitleg } from '../../src/career/carprices';
import { gk222BesteKeuze } from '../../src/career/comparison';
import { magType } from '../../src/career/garagecar';
import {
  gkDirectKopen,
  lookAtCar,
  showroomGroups,
  srGekozen,
  stopLooking,
  takeShownCar,
} from '../../src/career/showroom';
import { koopUpgrade } from '../../src/career/stages';
import { tnEffectTekst } from '../../src/career/stagetext';
import { pk, tnPP, tnStap } from '../../src/career/tuning';
import { cosBezit, credits } from '../../src/career/wallet';
import { bewaarKeuze, keuze, SETTINGS_KEY } from '../../src/core/base/settings';
import { readJson } from '../../src/core/base/storage';
import { CAR_TYPES } from '../../src/data/cartypes';
import { TN_DELEN } from '../../src/data/tuning';

const storedType = () => (readJson(SETTINGS_KEY) as { type: string }).type;

beforeEach(() => {
  stopLooking();
  eraseCareer();
  cosBezit.clear();
  credits.saldo = 200;
  keuze.type = 'gt';
  keuze.modus = 'oefen';
});

describe('tuning stages', () => {
  it('cost their price and make the car stronger', async () => {
    expect(await koopUpgrade('motor')).toBe(true);
    expect([credits.saldo, pk('gt'), tnPP('gt')]).toEqual([0, 230, 182]);
  });

  it.each([
    ['too dear', 'chip', 200],
    ['locked', 'bak', 9999],
    ['unknown', 'constructor', 9999],
  ])('that are %s change nothing', async (_, part, tokens) => {
    if (part === 'bak') C().tuning = { gt: { bak: 1 } };
    const before = tnStap('gt', part);
    credits.saldo = tokens;
    expect(await koopUpgrade(part)).toBe(false);
    expect([credits.saldo, tnStap('gt', part)]).toEqual([tokens, before]);
  });

  it('are told by what they add', () => {
    const told = (id: string) =>
      TN_DELEN.filter((d) => d.id === id).flatMap((d) =>
        d.stappen.map((_, i) => tnEffectTekst(d, i + 1)),
      );
    expect(told('turbo')[2]).toBe('+50 pk · turbo-lag onder 80 km/u');
    expect(told('bak')).toEqual([
      '+4% optrekken',
      '+4% optrekken · −1% topsnelheid',
      '+2% optrekken · topsnelheid ✓',
    ]);
    expect(told('banden')[2]).toBe('+2% bochtgrip (regen -2%)');
    expect(told('remmen')).toEqual(['−6% remweg', '−6% remweg', '−7% remweg']);
    expect(told('vering')[1]).toBe('+1,6% bochtgrip · rustiger over de kerbs');
    expect(told('nitro')).toEqual(['boost langer', 'boost sterker', 'boost extra']);
  });

  it('are recommended by what they give for their price', () => {
    const picks = (['beste', 'snel', 'grip'] as const).map((goal) => gk222BesteKeuze('gt', goal));
    expect(picks).toEqual(['remmen', 'motor', 'banden']);
  });
});

describe('the showroom', () => {
  it('lists every car once', () => {
    const ids = showroomGroups().flatMap((g) => g.ids);
    expect([...ids].sort()).toEqual(Object.keys(CAR_TYPES).sort());
  });

  it('forgets the cars that were only looked at, whatever is saved meanwhile', () => {
    bewaarKeuze();
    for (const type of ['hyper', 'brute', 'divez']) lookAtCar(type);
    keuze.kleur = '#2563eb';
    bewaarKeuze();
    expect([keuze.type, srGekozen(), storedType()]).toEqual(['divez', 'gt', 'gt']);
    expect(takeShownCar()).toBe(false);
    stopLooking();
    expect(keuze.type).toBe('gt');
  });

  it('keeps the car that was chosen', () => {
    cosBezit.add('auto:hyper');
    lookAtCar('hyper');
    expect(takeShownCar()).toBe(true);
    expect([keuze.type, srGekozen(), storedType()]).toEqual(['hyper', 'hyper', 'hyper']);
  });

  it('sells a car together with its missing stars', async () => {
    C().sterren = { 'kust|easy': 1 };
    expect([gkDirectPrijs('rally'), gkDirectUitleg('rally')]).toEqual([450, '3 ⭐ × 150']);
    expect(await gkDirectKopen('rally')).toBe(false);
    credits.saldo = 450;
    expect(await gkDirectKopen('rally')).toBe(true);
    expect([credits.saldo, magType('rally'), cosBezit.size]).toEqual([0, true, 0]);
  });
});
