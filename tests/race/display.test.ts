import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { layItems } from '../../dev/players/races';

import { enterCup, gkMerkVoor, leaveCup } from '../../src/career/cups';
import { cosBezit } from '../../src/career/wallet';
import { keuze } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { formatTime, type Language, setTranslator } from '../../src/core/base/text';
import { ITEMS } from '../../src/items/kinds';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpDisplay } from '../../src/layers/display';
import { setUpRules } from '../../src/layers/step';
import { placeOf } from '../../src/race/controls/buttons';
import { displayScale, surfaceOf } from '../../src/race/controls/surface';
import type { Zone } from '../../src/race/controls/touchzones';
import { DISPLAY, drawRaceDisplay } from '../../src/race/display/display';
import { Figures } from '../../src/race/display/figures';
import { drawTime } from '../../src/race/display/look';
import { startButton, startCard } from '../../src/race/display/places';
import { setState } from '../../src/race/model/state';
import type { ItemId, RaceState } from '../../src/race/model/types';
import { takeUp } from '../../src/race/rules/friend';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { translateTo } from '../../src/ui/base/languages';
import { paper } from './paper';

setUpRules();

let written: { tekst: string; x: number }[] = [];

/** A surface that only remembers what is written on it; every letter is 8 wide. */
const fakeCanvas = new Proxy(
  {
    fillText: (tekst: string, x: number) => written.push({ tekst, x }),
    measureText: (text: string) => ({ width: 8 * text.length }),
  },
  { get: (own, name) => Reflect.get(own, name) ?? (() => ({ addColorStop: () => {} })) },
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
  race = newRace(circuitById('kust'));
});

function draw(): string[] {
  written = [];
  drawRaceDisplay(race, fakeCanvas, 1280, 720, 1 / 60);
  return written.map((g) => g.tekst);
}

it('writes a clock figure by figure as the result screen writes it', () => {
  for (const t of [0, 0.004, 59.995, 59.999, 75.5, 119.996, 600, 3725.25]) {
    written = [];
    drawTime(fakeCanvas, t, 200, 0, '800 15px x', '#fff');
    const left = [...written].sort((a, b) => a.x - b.x);
    expect(left.map((g) => g.tekst).join('')).toBe(formatTime(t));
  }
});

it('shows in each phase of the race what the player needs then', () => {
  expect(draw()).toEqual(
    expect.arrayContaining(['START DE RACE', '3 rondes · je start als 4e', 'Shift']),
  );
  expect(draw()).not.toContain('ESC');

  race.introT = 0;
  expect(draw()).toEqual(
    expect.arrayContaining(['ESC', 'km/u', 'sturen', 'P4', 'Ronde 1/3', '--:--.--']),
  );
  expect(draw()).not.toContain('START DE RACE');

  const player = race.cars[0];
  race.countdown = 0;
  race.raceTime = 300;
  player.distance = 3 * race.path.totalLength + 80;
  Object.assign(player, { finished: true, finishTime: 213.81, lapTimes: [71, 70, 72.81] });
  race.melding = { tekst: 'YOU ARE A WINNER!', t: 2 };
  expect(draw()).toEqual(expect.arrayContaining(['P1', 'Ronde 3/3', 'YOU ARE A WINNER!']));
  expect(draw()).not.toContain('sturen');

  keuze.besturing = 'mobiel';
  expect(draw()).toEqual(expect.arrayContaining(['REM', 'BOOST', 'PAUZE']));
});

it('offers the way back to the road where there is one, whatever was raced before', () => {
  keuze.besturing = 'mobiel';
  const offered = ['kust', 'stunt-1', 'kust'].map((id) => {
    race = newRace(circuitById(id));
    race.introT = 0;
    return draw().includes('terug');
  });
  expect(offered).toEqual([false, true, false]);
});

it('draws the start button where one presses it, whatever was raced before', () => {
  const { ctx } = paper(1280);
  let line = 0;
  ctx.fillText = (text, _, y) => {
    if (text === 'START DE RACE') line = y;
  };
  const below = ['kust', 'stunt-1', 'kust'].map((id) => {
    race = newRace(circuitById(id));
    setState(race);
    drawRaceDisplay(race, ctx, 1280, 720, 1 / 60);
    return line - startButton(1280, 720, false).y;
  });
  setState(null);
  expect(below).toEqual([below[0], below[0], below[0]]);
  expect(below[0]).toBeGreaterThan(0);
});

it('says on the start card what the race is for', () => {
  const title = (): string | undefined => draw().find((text) => text.includes(' · MEDIUM · '));
  expect(title()).toMatch(/^VRIJE RACE/);
  takeUp({ circuit: 'kust', naam: 'Noor', lengte: 61.5, type: 'gt', data: [], van: null });
  race = newRace(circuitById('kust'));
  expect(title()).toMatch(/^NOOR 1:01.50/);
  const cup = gkMerkVoor('kust');
  cosBezit.add(`auto:${cup?.auto}`);
  expect(cup && enterCup(cup)).toBe(true);
  race = newRace(circuitById('kust'));
  expect(title()).toMatch(/^RAPIDO TURBO CUP/);
  leaveCup();
});

it('points at the pause button in the first three races', () => {
  const EXPLANATION = 'Esc = pauze, opnieuw of stoppen';
  // A count that isn't a number is none.
  store.write('gk-pauzehint', 'x');
  const seen = [1, 2, 3, 4].map(() => {
    race = newRace(circuitById('kust'));
    race.introT = 0;
    expect(draw()).not.toContain(EXPLANATION);
    race.countdown = 0;
    const begin = draw().includes(EXPLANATION);
    race.raceTime = 6;
    expect(draw()).not.toContain(EXPLANATION);
    return begin;
  });
  expect(seen).toEqual([true, true, true, false]);
  expect(store.read('gk-pauzehint')).toBe('3');
});

it('shows 6.1 km/u on the speedometer for each metre a second', () => {
  const shown = vi.spyOn(Figures.prototype, 'number');
  race.introT = race.countdown = 0;
  race.cars[0].speed = 30;
  draw();
  expect(shown.mock.calls.map(([, value]) => value)).toContain(183);
  shown.mockRestore();
});

it('shows the track from above, not from below', () => {
  const outlines: number[][][] = [];
  vi.stubGlobal(
    'Path2D',
    class {
      points: number[][] = [];
      constructor() {
        outlines.push(this.points);
      }
      moveTo() {}
      lineTo(...point: number[]) {
        this.points.push(point);
      }
      closePath() {}
    },
  );
  race.introT = 0;
  draw();
  const [lap] = outlines.sort((a, b) => b.length - a.length);
  // On the display y grows downward: an area above 0 was gone round to the right.
  const area = lap.reduce((sum, [x, y], i) => {
    const [x2, y2] = lap[(i + 1) % lap.length];
    return sum + x * y2 - x2 * y;
  }, 0);
  const turned = race.path.samples.reduce((sum, { turn }) => sum + turn, 0);
  expect(Math.sign(area)).toBe(Math.sign(turned));
});

it.each([
  [320, 568],
  [390, 844],
  [844, 390],
  [1280, 720],
  [3840, 1600],
])('keeps its buttons apart and on a page of %i by %i', (w, h) => {
  for (const controls of ['desktop', 'mobiel'] as const) {
    keuze.besturing = controls;
    const scale = displayScale(w, h, controls === 'mobiel');
    const place = (name: string): Zone => {
      const on = surfaceOf(race, w / scale, h / scale);
      const z = placeOf(name, on);
      if (!z) throw new Error(`no ${name} button`);
      expect(z.x >= 0 && z.y >= 0 && z.x + z.w <= on.w && z.y + z.h <= on.h).toBe(true);
      return z;
    };
    race.introT = 1;
    place('start');
    race.introT = 0;
    expect(place('camera').x + place('camera').w).toBeLessThan(place('pause').x);
    expect(place('music').x + place('music').w).toBeLessThan(place('camera').x);
  }
  const card = startCard(w, h, false);
  expect(card.y + 84 + card.regels * card.regel).toBeLessThan(startButton(w, h, false).y);
});

it('draws everything with each item in the slot', () => {
  const warn = vi.spyOn(console, 'warn');
  const canvas = { getContext: () => null, addEventListener: () => {} };
  vi.stubGlobal('document', { createElement: () => ({ ...canvas }) });
  layItems(race);
  race.introT = 0;
  for (const slot of Object.keys(ITEMS) as ItemId[]) {
    Object.assign(race.cars[0].it ?? {}, { slot });
    expect(draw(), slot).toContain('ESC');
  }
  expect(warn).not.toHaveBeenCalled();
  vi.unstubAllGlobals();
});

describe('on its own list', () => {
  const { parts } = DISPLAY;
  afterEach(() => {
    DISPLAY.parts = parts;
  });

  it('leaves the canvas as it was after a fault in one drawing', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { ctx, drawn } = paper(1280);
    DISPLAY.set([
      {
        name: 'broken',
        run(b) {
          for (let k = 0; k < 3; k++) {
            b.ctx.save();
            b.ctx.translate(50, 50);
          }
          throw new Error('no such item');
        },
      },
      { name: 'next', run: (b) => b.ctx.fillText('here', 100, 100) },
    ]);
    for (let frame = 0; frame < 2; frame++) drawRaceDisplay(race, ctx, 1280, 720, 1 / 60);
    expect(drawn.map(({ x0, y1 }) => [x0, y1])).toEqual([
      [100, 100],
      [100, 100],
    ]);
  });

  /** What happens on a small phone, and what it shows then. */
  const MOMENTS: Readonly<Record<string, () => void>> = {
    'start lights': () => {
      race.countdown = 1;
    },
    'first seconds': () => {
      race.raceTime = 1;
      race.melding = { tekst: 'PIEDRAS DEL DEVAVI', sub: 'coge 3 y para la ruleta', t: 1, _d: 3 };
    },
    'chance at the devil': () => {
      Object.assign(race, { raceTime: 40 });
      Object.assign(race._sp, { munten: 134, muntOp: 1 });
      Object.assign(race.cars[0].it ?? {}, { duivelKans: 1 });
      race.melding = { tekst: 'NUEVO RÉCORD DE VUELTA', sub: '1:12.34', t: 1, _d: 3 };
    },
    'slipstream seen from close by': () => {
      Object.assign(race, { raceTime: 40, slip: 1, camMode: 'dicht' });
    },
    'overtaking in a slipstream, seen from the seat': () => {
      Object.assign(race, { raceTime: 40, slip: 1, camMode: 'cockpit' });
      race.melding = { tekst: 'ADELANTADO', sub: 'P4', t: 1, _d: 3 };
    },
  };

  it.each([
    [667, 375],
    [844, 390],
  ])('no part covers another on a phone of %i by %i', (w, h) => {
    let part = '';
    DISPLAY.parts = parts.map(({ name, when, run }) => {
      const named = (b: Parameters<typeof run>[0]): unknown => {
        part = name;
        return run(b);
      };
      return { name, when, run: named };
    });
    const covered = new Set<string>();
    for (const id of ['kust', 'stunt-1']) {
      race = newRace(circuitById(id));
      layItems(race);
      race.introT = 0;
      for (const language of ['nl', 'en', 'de', 'es'] as Language[])
        for (const stijl of ['makkelijk', 'pro'] as const)
          for (const [moment, set] of Object.entries(MOMENTS)) {
            setTranslator((text) => translateTo(text, language), language);
            Object.assign(keuze, { besturing: 'mobiel', stijl });
            Object.assign(race, { countdown: 0, melding: null, slip: 0, camMode: 'chase' });
            Object.assign(race.cars[0].it ?? {}, { duivelKans: 0 });
            race._sp.munten = 0;
            set();
            const { ctx, drawn } = paper(w, () => part);
            drawRaceDisplay(race, ctx, w, h, 1 / 60);
            drawn.forEach((a, i) => {
              for (const b of drawn.slice(i + 1)) {
                // The hint at the pause button may cover the map.
                if (a.part === b.part || b.part === 'pause hint') continue;
                const x = Math.min(a.x1, b.x1) - Math.max(a.x0, b.x0);
                const y = Math.min(a.y1, b.y1) - Math.max(a.y0, b.y0);
                if (x > 1 && y > 1)
                  covered.add(`${id} ${language} ${moment}: ${b.part} on ${a.part}`);
              }
            });
          }
    }
    setTranslator((text) => text, 'nl');
    expect([...covered]).toEqual([]);
  });
});
