import { beforeEach, expect, it } from 'vitest';
import { layItems } from '../../dev/players/races';
import { keuze } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { setUpButtons } from '../../src/layers/buttons';
import { placeOf, pressKey } from '../../src/race/controls/buttons';
import { displayScale, surfaceOf } from '../../src/race/controls/surface';
import type { Zone } from '../../src/race/controls/touchzones';
import { gkSnelStrepen } from '../../src/race/display/effects';
import { ITEM_BUTTON } from '../../src/race/display/itemslot';
import { PLACE_BOX } from '../../src/race/display/position';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

let race: RaceState;

beforeEach(() => {
  setUpButtons();
  Object.assign(keuze, { besturing: 'desktop', stijl: 'makkelijk', modus: 'oefen' });
  race = newRace(circuitById('kust'));
  layItems(race);
  race.introT = race.countdown = 0;
});

const apart = (a: Zone, b: Zone): boolean =>
  a.x + a.w <= b.x || b.x + b.w <= a.x || a.y + a.h <= b.y || b.y + b.h <= a.y;

it.each([
  [320, 568],
  [390, 844],
  [844, 390],
  [1920, 1080],
])('lies free of all other buttons on a page of %i by %i', (w, h) => {
  for (const style of ['makkelijk', 'pro'] as const)
    for (const controls of ['desktop', 'mobiel'] as const)
      for (const side of ['rechts', 'links']) {
        Object.assign(keuze, { besturing: controls, stijl: style });
        ITEM_BUTTON.choose(side);
        const scale = displayScale(w, h, controls === 'mobiel');
        const on = surfaceOf(race, w / scale, h / scale);
        const slot = placeOf('item', on);
        if (!slot) throw new Error('no slot');
        expect(slot.y).toBeGreaterThan(PLACE_BOX.y + PLACE_BOX.h);
        for (const name of ['gas', 'brake', 'left', 'right', 'boost', 'camera', 'music', 'pause']) {
          const other = placeOf(name, on);
          if (other) expect(apart(slot, other), `${style} ${controls} ${side} ${name}`).toBe(true);
        }
      }
});

it('lies above the brake when nonsense is stored', () => {
  store.write('gk-itemplek', 'midden');
  expect(ITEM_BUTTON.value()).toBe('rechts');
});

it.each(['KeyE', 'ControlLeft', 'ControlRight'])(
  'uses the item with %s, and not in a pause',
  (key) => {
    const it = race.cars[0].it;
    if (!it) throw new Error('no items');
    it.slot = 'schild';
    race.pauze = true;
    pressKey(race, key);
    expect(it.slot).toBe('schild');
    race.pauze = false;
    pressKey(race, key);
    expect(it).toMatchObject({ slot: null, schild: 20 });
  },
);

it.each([
  [0.5, 0],
  [0.75, 0.25],
  [1.1, 0.5],
])('at %f of the top speed the stripes have strength %f', (part, strength) => {
  race.cars[0].speed = part * race.phys.maxSpeed;
  race.camMode = 'chase';
  expect(gkSnelStrepen(race)).toBeCloseTo(strength, 5);
  race.camMode = 'cockpit';
  expect(gkSnelStrepen(race)).toBe(0);
});
