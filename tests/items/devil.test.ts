import { beforeEach, describe, expect, it, vi } from 'vitest';
import { player as somebody } from '../../dev/players/driver';
import { layItems } from '../../dev/players/races';
import { stuntPlayer } from '../../dev/players/stuntdriver';
import { C } from '../../src/career/career';
import { rng } from '../../src/core/base/noise';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { placeDevilBox } from '../../src/items/devil/box';
import { DEVIL_WHEEL, gkKansNu, gkRadPos } from '../../src/items/devil/chance';
import { DEVIL_EVENTS } from '../../src/items/devil/events';
import { devilFade, gkDuivelStart, gkDuivelStop } from '../../src/items/devil/run';
import { ITEM_EVENTS } from '../../src/items/events';
import { itRaak } from '../../src/items/hits';
import { gebruikItem } from '../../src/items/use';
import { gkBoxPak } from '../../src/items/wheel';
import { beginTestDrive } from '../../src/race/driving/testdrive';
import { countsForPlayer, setState } from '../../src/race/model/state';
import type { CarItemState, CarState, DevilStones, RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { wrapDistance } from '../../src/track/model/along';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';

let race: RaceState;
let player: CarState;
let told: string[];

function begin(circuit = 'kust', niveau: LevelId = 'medium'): void {
  keuze.niveau = niveau;
  race = newRace(circuitById(circuit), { finishRace: () => {} });
  layItems(race);
  // Without intro and countdown the first update is already racing.
  race.introT = race.countdown = 0;
  setState(race);
  [player] = race.cars;
}

beforeEach(() => {
  // Comes first, as it takes away the clock that an earlier test may have fixed; the seeded chance
  // is then laid anew, so each test draws the same numbers.
  vi.restoreAllMocks();
  vi.spyOn(Math, 'random').mockImplementation(rng(7));
  C().alles = true;
  C().wins = {};
  C().duivelGehad = undefined;
  Object.assign(keuze, { type: 'gt', modus: 'oefen', weer: 'droog' });
  told = [];
  DEVIL_EVENTS.set([{ name: 'test', run: (_, { what }) => told.push(what) }]);
  // Last, so that the race is made with the settings and career set above.
  begin();
});

const items = (car: CarState): CarItemState => {
  if (!car.it) throw new Error('a car without items');
  return car.it;
};
const stones = (): DevilStones => {
  if (!race._rood) throw new Error('no stones');
  return race._rood;
};

function run(seconds: number, each: () => void = () => {}): void {
  // Counts whole steps instead of adding up time, so rounding errors can't add or lose one. `each`
  // runs after every step and sees its result.
  for (let n = Math.round(seconds / STAP); n > 0; n--) {
    update(STAP);
    each();
  }
}

/** The player comes by, and stands still there. */
function passBy(d: number, lateral: number): void {
  Object.assign(player, { distance: d, lateral, speed: 0 });
  // One step is enough for the rules to see the car at this place, and with speed 0 it doesn't
  // carry him on to the next thing.
  update(STAP);
}

function takeAll(): void {
  for (const { d, lat } of stones().lijst) passBy(d, lat);
}

describe('red stones', () => {
  it.each([
    ['easy', 3],
    ['medium', 3],
    ['hard', 4],
    ['prof', 4],
    ['extreme', 5],
  ] as const)('on level %s there are %i, apart and free of all else', (level, n) => {
    for (const { id } of CIRCUITS) {
      begin(id, level);
      const { lijst } = stones();
      const L = race.path.totalLength;
      const closed = race.kind.has.rail;
      expect(lijst.length, id).toBeLessThanOrEqual(n);
      // With rail the number must be exact; without, a level that asks for more may settle for
      // fewer, down to 3.
      expect(lijst.length, id).toBeGreaterThanOrEqual(closed ? n : 3);
      // A road that is driven only once leaves a minute behind the last.
      const apart = (closed ? 1 : 0.4) * (L / (n + 2));
      for (const [k, { d }] of lijst.entries()) {
        expect(d / L).toBeGreaterThanOrEqual(0.08);
        expect(d / L).toBeLessThan(closed ? 0.96 : 0.46);
        for (const other of [...(race.items?.boxen ?? []), ...(race._edel?.lijst ?? [])])
          expect(Math.abs(wrapDistance(other.d - d, L))).toBeGreaterThan(22);
        // Only the stones after this one, so each pair is measured once.
        for (const other of lijst.slice(k + 1))
          expect(Math.abs(race.kind.apart(race.path, d, other.d))).toBeGreaterThan(apart);
      }
    }
  });

  it('give two chances once all are taken', () => {
    const [first] = stones().lijst;
    // Passes 2.1 m from the stone on the side of the road's middle, which is too far to take it.
    passBy(first.d, first.lat - Math.sign(first.lat) * 2.1);
    expect(stones().rood).toBe(0);
    takeAll();
    expect(items(player).duivelKans).toBe(2);
    expect(race.melding?.tekst).toBe('DE DUIVEL WACHT!');
    // The pass beside the first stone isn't told; the three are those of medium level on this
    // circuit.
    expect(told).toEqual(['stone', 'stone', 'stone']);
  });

  it('are not there in an official race or one without items', () => {
    keuze.modus = 'officieel';
    begin();
    expect(race._rood).toBeNull();
  });
});

describe('the devil wheel', () => {
  // Fixes the clock at the moment the wheel stands at the given picture and then uses the item,
  // giving back whether that was accepted. The part behind the point is how far the picture has
  // moved on. The clock stays fixed until the next test.
  const press = (picture: number): boolean => {
    const { radT0 } = items(player);
    vi.spyOn(performance, 'now').mockReturnValue(radT0 + (14 + picture) * DEVIL_WHEEL.step);
    return gebruikItem(race, player);
  };

  // Runs after the outer preparation, so each test here has a fresh race with two chances and a
  // wheel already turning. The other cars are removed so that none of them can interfere.
  beforeEach(() => {
    takeAll();
    race.cars.length = 1;
    gkBoxPak(race, player);
    run(0.5);
  });

  // The devil counts from 6 up to 7 and a little beyond: 0.25 is still a hit, 0.35 is not, and
  // neither is 5.95, just before him.
  it.each([
    [6.01, true],
    [6.99, true],
    [0.25, true],
    [0.35, false],
    [5.95, false],
  ])('pressed at picture %f: the devil %s', (picture, met) => {
    // Noted before the press, because a hit puts the devil in place of this item and a miss must
    // still give it.
    const { gekozen } = items(player);
    press(picture);
    expect(!!race.duivel).toBe(met);
    expect(items(player).duivelKans).toBe(met ? 0 : 1);
    run(0.4);
    expect(items(player).slot).toBe(met ? null : gekozen);
  });

  it('costs a chance when it runs out, and is a plain one after two', () => {
    run(6);
    expect(items(player)).toMatchObject({ duivelKans: 1, duivelRad: false });
    expect(race.melding?.tekst).toBe('NET MIS!');
    // The hand is emptied so that the next box can start a wheel. The chances go from 2 to 1 by
    // running out and to 0 by the press at picture 3, so the third box gives a wheel without the
    // devil.
    items(player).slot = null;
    gkBoxPak(race, player);
    press(3);
    run(0.6);
    expect(race.melding?.tekst).toBe('DE DUIVEL IS WEG');
    items(player).slot = null;
    gkBoxPak(race, player);
    expect(items(player).duivelRad).toBe(false);
  });

  it('is over at the finish, with the chance that was left', () => {
    player.finished = true;
    run(STAP);
    // The press stands last in the list because it is carried out as the list is built; by then
    // the finish must have ended the wheel, so even a picture that would hit is refused.
    expect([items(player).duivelRad, gkKansNu(race), press(6.5)]).toEqual([false, false, false]);
    run(1);
    expect(race.duivel).toBeFalsy();
    expect(race.melding?.tekst).toBe('YOU ARE A WINNER!');
  });

  it('lets boxes be taken from farther aside', () => {
    const box = race.items?.boxen[0];
    if (!box) throw new Error('no boxes');
    // Ends the wheel from the preparation, so that `rad` above 0 can only come from this box. The
    // two chances stay, and with them the wider reach of 2.5 m.
    Object.assign(items(player), { rad: 0, gekozen: null, duivelRad: false });
    passBy(box.d, box.lat - 2.5);
    expect(items(player).rad).toBeGreaterThan(0);
  });
});

describe('the mode', () => {
  it('lasts sixty seconds of racing, laughs four times, and leaves nothing', () => {
    race.cars.length = 1;
    gkDuivelStart(race);
    expect(devilFade(race)).toBe(0);
    run(2, () => expect(race.boost.actief).toBeGreaterThan(0));
    expect(devilFade(race)).toBe(1);
    // The times add up to the length: 2 + 57.9 = 59.9 s is still within it, and 0.2 s more makes
    // 60.1, just past it.
    run(57.9);
    expect(race.duivel).toBeTruthy();
    run(0.2);
    expect(race.duivel).toBeNull();
    expect(items(player).ster).toBe(0);
    // Stopping once more must do nothing; otherwise a second 'stop' would be told.
    gkDuivelStop(race);
    expect(told).toEqual(['start', 'laugh', 'laugh', 'laugh', 'laugh', 'stop']);
  });

  it('keeps the player safe, and throws off whoever he touches', () => {
    gkDuivelStart(race);
    const [, rival] = race.cars;
    Object.assign(player, { speed: 50 });
    expect(itRaak(race, player, 'raket', rival, 0)).toBe(false);
    expect(player.speed).toBe(50);
    // The shield doesn't help the rival against the devil's touch.
    items(rival).schild = 20;
    rival.speed = 40;
    itRaak(race, rival, 'ster', player, 1);
    expect(rival.speed).toBe(10);
    expect(items(rival)).toMatchObject({ spin: 2.4, hop: 3 });
  });

  it.each([-0.6, 0.6])('brings the others to him from %d laps ahead, and takes no lap', (laps) => {
    const [, ...others] = race.cars;
    const lap = race.path.totalLength;
    race.readInput = somebody();
    // A lap in hand lets those behind start at 0.4 of a lap instead of below zero. They stand 12 m
    // apart so as not to begin inside each other.
    player.distance = lap;
    others.forEach((car, i) => {
      car.distance = lap * (1 + laps) + 12 * i;
    });
    gkDuivelStart(race);
    // One second short of the end, so the mode is still at work when the distances are measured.
    run(59);
    for (const car of others)
      expect(Math.abs(car.distance - player.distance)).toBeLessThan(0.7 * lap);
  });

  it('throws off whom he rams from behind', () => {
    gkDuivelStart(race);
    const [, rival] = race.cars;
    Object.assign(player, { distance: 300, lateral: 0, speed: 60 });
    Object.assign(rival, { distance: 306, lateral: 0, speed: 20 });
    // The gap of 6 m closes at 60 - 20 = 40 m/s in 0.15 s, so 0.2 s is enough to touch, and the
    // touch must count once.
    run(0.2);
    expect(race.duivel?.raak?.n).toBe(1);
  });
});

describe("the devil's box", () => {
  it('comes after three wins, and never again once taken', () => {
    placeDevilBox(race);
    expect(race.items?.duivelBox).toBeUndefined();
    // The wins of all levels are added: 1 + 2 = 3.
    C().wins = { easy: 1, medium: 2 };
    placeDevilBox(race);
    const box = race.items?.duivelBox;
    if (!box) throw new Error('no box');
    expect(box.d / race.path.totalLength).toBeCloseTo(0.42, 5);
    // A held item and a turning wheel must both give way to the box.
    Object.assign(items(player), { slot: 'schild', rad: 3, gekozen: 'nitro' });
    passBy(box.d, 1);
    expect(items(player)).toMatchObject({ slot: 'duivel', rad: 0, gekozen: null });
    // A new race but the same career, which is where the taking is remembered.
    begin();
    placeDevilBox(race);
    expect(race.items?.duivelBox).toBeUndefined();
  });

  it('gives star and mega at once, and knocks others away', () => {
    const [, rival] = race.cars;
    items(player).slot = 'duivel';
    expect(gebruikItem(race, player)).toBe(true);
    expect(items(player)).toMatchObject({ slot: null, duivel: 30, ster: 30, mega: 30 });
    itRaak(race, rival, 'ster', player, 1);
    // The star of the box throws longer and higher than the devil's own touch in the mode: a hop
    // of 4.2 against 3, though the spin is shorter, 2 against 2.4.
    expect(items(rival)).toMatchObject({ spin: 2, hop: 4.2 });
  });
});

it("goes off in three beats a quarter of a second apart when the devil's box is used", () => {
  const beats: number[] = [];
  // The listeners are shared by all races, so they are kept here and put back before the check,
  // which might fail.
  const before = ITEM_EVENTS.parts;
  ITEM_EVENTS.set([
    {
      name: 'test',
      run: (_, e) => {
        if (e.what === 'beat' || e.what === 'used') beats.push(race.raceTime);
      },
    },
  ]);
  race.cars.length = 1;
  const from = race.raceTime;
  items(player).slot = 'duivel';
  gebruikItem(race, player);
  run(3);
  ITEM_EVENTS.parts = before;
  // Rounded to twentieths of a second, since a beat falls on a whole step: 0.26 gives 5.2, then 5,
  // then 0.25.
  expect(beats.map((t) => Math.round(20 * (t - from)) / 20)).toEqual([0, 0.25, 0.5]);
});

describe('a test drive', () => {
  it.each(['kust', 'duin', 'nurburgring', 'berg'])(
    'leads on "%s" to every stone and to the wheel, again after a miss, and keeps nothing',
    (circuit) => {
      begin(circuit, 'easy');
      // The test drive changes this shared setting, so its old value is kept to see that
      // `giveBack` restores it.
      const normal = DEVIL_WHEEL.step;
      const giveBack = beginTestDrive(race);
      // Ties the wheel to the race's time; on the real clock it would hardly turn while hundreds
      // of seconds are run through in a moment.
      vi.spyOn(performance, 'now').mockImplementation(() => 1000 * race.raceTime);
      const wheels: number[] = [];
      run(300, () => {
        // Notes the start of each wheel once: a time is added only while fewer are noted than
        // 'wheel' has been told.
        if (items(player).duivelRad && wheels.length < told.filter((t) => t === 'wheel').length)
          wheels.push(race.raceTime);
        if (race.duivel) return;
        // The first wheel is left to run out.
        if (wheels.length > 1 && items(player).duivelRad && gkRadPos(items(player)) > 6.2)
          gebruikItem(race, player);
      });
      expect(stones().rood).toBe(3);
      expect(told.filter((t) => t === 'miss')).toHaveLength(1);
      expect(told).toContain('start');
      expect(wheels[0]).toBeLessThan(180);
      expect(DEVIL_WHEEL.step).toBe(240);
      expect([countsForPlayer(race), player.finished, race._sp.munten]).toEqual([false, false, 0]);
      giveBack();
      expect(DEVIL_WHEEL.step).toBe(normal);
    },
  );
});

it.each([
  ['kust', somebody],
  ['stunt-1', stuntPlayer],
] as const)(
  'the others come to the devil on %s, who wrecks four or more in his minute',
  (id, drive) => {
    keuze.niveau = 'medium';
    race = newRace(circuitById(id), { readInput: drive(), finishRace: () => {} });
    layItems(race);
    setState(race);
    race.introT = 0;
    while (race.raceTime < 45) update(STAP);
    gkDuivelStart(race);
    let victims = 0;
    while (race.duivel) {
      // Read before the step, because the step that ends the mode takes the count away with it.
      victims = race.duivel.raak?.n ?? 0;
      update(STAP);
    }
    expect(victims).toBeGreaterThanOrEqual(4);
  },
);
