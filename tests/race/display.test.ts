import { beforeEach, expect, it, vi } from 'vitest';
import { keuze } from '../../src/core/settings';
import { winkel } from '../../src/core/storage';
import { formatTime } from '../../src/core/text';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpDisplay } from '../../src/layers/display';
import { setUpRules } from '../../src/layers/step';
import { placeOf } from '../../src/race/controls/buttons';
import { displaySchaal, surfaceOf } from '../../src/race/controls/surface';
import type { Zone } from '../../src/race/controls/touchzones';
import { tekenDisplay } from '../../src/race/display/display';
import { tijd } from '../../src/race/display/look';
import { startKaart, startKnop } from '../../src/race/display/places';
import type { RaceState } from '../../src/race/model/types';
import { nieuweRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/circuits';

setUpRules();

let geschreven: { tekst: string; x: number }[] = [];

/** A surface that only remembers what is written on it; every letter is 8 wide. */
const doek = new Proxy(
  {
    fillText: (tekst: string, x: number) => geschreven.push({ tekst, x }),
    measureText: (tekst: string) => ({ width: 8 * tekst.length }),
  },
  { get: (eigen, naam) => Reflect.get(eigen, naam) ?? (() => ({ addColorStop: () => {} })) },
) as unknown as CanvasRenderingContext2D;

let race: RaceState;

setUpButtons();
setUpDisplay();

beforeEach(() => {
  vi.stubGlobal(
    'Path2D',
    class {
      moveTo() {}
      lineTo() {}
      closePath() {}
    },
  );
  Object.assign(keuze, { besturing: 'desktop', stijl: 'makkelijk', modus: 'oefen' });
  race = nieuweRace(circuitById('kust'));
});

function teken(): string[] {
  geschreven = [];
  tekenDisplay(race, doek, 1280, 720, 1 / 60);
  return geschreven.map((g) => g.tekst);
}

it('writes a clock figure by figure as the result screen writes it', () => {
  for (const t of [0, 0.004, 59.995, 59.999, 75.5, 119.996, 600, 3725.25]) {
    geschreven = [];
    tijd(doek, t, 200, 0, '800 15px x', '#fff');
    const links = [...geschreven].sort((a, b) => a.x - b.x);
    expect(links.map((g) => g.tekst).join('')).toBe(formatTime(t));
  }
});

it('shows in each phase of the race what the player needs then', () => {
  expect(teken()).toEqual(
    expect.arrayContaining(['START DE RACE', '3 rondes · je start als 4e', 'Shift']),
  );
  expect(teken()).not.toContain('ESC');

  race.introT = 0;
  expect(teken()).toEqual(
    expect.arrayContaining(['ESC', 'km/u', 'sturen', 'P4', 'Ronde 1/3', '--:--.--']),
  );
  expect(teken()).not.toContain('START DE RACE');

  const ik = race.cars[0];
  race.countdown = 0;
  race.raceTime = 300;
  ik.distance = 3 * race.path.totalLength + 80;
  Object.assign(ik, { finished: true, finishTime: 213.81, lapTimes: [71, 70, 72.81] });
  race.melding = { tekst: 'YOU ARE A WINNER!', t: 2 };
  expect(teken()).toEqual(expect.arrayContaining(['P1', 'Ronde 3/3', 'YOU ARE A WINNER!']));
  expect(teken()).not.toContain('sturen');

  keuze.besturing = 'mobiel';
  expect(teken()).toEqual(expect.arrayContaining(['REM', 'BOOST', 'PAUZE']));
});

it('points at the pause button in the first three races', () => {
  const UITLEG = 'Esc = pauze, opnieuw of stoppen';
  // A count that isn't a number is none.
  winkel.schrijf('gk-pauzehint', 'x');
  const gezien = [1, 2, 3, 4].map(() => {
    race = nieuweRace(circuitById('kust'));
    race.introT = 0;
    expect(teken()).not.toContain(UITLEG);
    race.countdown = 0;
    const begin = teken().includes(UITLEG);
    race.raceTime = 6;
    expect(teken()).not.toContain(UITLEG);
    return begin;
  });
  expect(gezien).toEqual([true, true, true, false]);
  expect(winkel.lees('gk-pauzehint')).toBe('3');
});

it.each([
  [320, 568],
  [390, 844],
  [844, 390],
  [1280, 720],
  [3840, 1600],
])('keeps its buttons apart and on a page of %i by %i', (w, h) => {
  for (const besturing of ['desktop', 'mobiel'] as const) {
    keuze.besturing = besturing;
    const schaal = displaySchaal(w, h, besturing === 'mobiel');
    const plek = (naam: string): Zone => {
      const on = surfaceOf(race, w / schaal, h / schaal);
      const z = placeOf(naam, on);
      if (!z) throw new Error(`no ${naam} button`);
      expect(z.x >= 0 && z.y >= 0 && z.x + z.w <= on.w && z.y + z.h <= on.h).toBe(true);
      return z;
    };
    race.introT = 1;
    plek('start');
    race.introT = 0;
    expect(plek('camera').x + plek('camera').w).toBeLessThan(plek('pause').x);
    expect(plek('music').x + plek('music').w).toBeLessThan(plek('camera').x);
  }
  const kaart = startKaart(w, h, false);
  expect(kaart.y + 84 + kaart.regels * kaart.regel).toBeLessThan(startKnop(w, h, false).y);
});
