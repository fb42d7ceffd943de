import { expect, it, vi } from 'vitest';
import { layItems } from '../../dev/players/races';
import { rng } from '../../src/core/base/noise';
import { keuze } from '../../src/core/base/settings';
import type { FilmOverlay } from '../../src/films/brand/overlay';
import type { Scene } from '../../src/films/brand/scene';
import { BAR_TIME, beginShot, clearFilmRoad, ENDS, SHOTS } from '../../src/films/brand/script';
import { DEVIL_EVENTS } from '../../src/items/devil/events';
import { ITEM_EVENTS } from '../../src/items/events';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();

it('shows in each shot what its title promises', () => {
  Object.assign(keuze, { type: 'devavi', modus: 'oefen', weer: 'droog', niveau: 'medium' });
  vi.spyOn(Math, 'random').mockImplementation(rng(868868));
  const race = newRace(circuitById('kust'), { selfDriving: true });
  layItems(race);
  setState(race);
  Object.assign(race, { introT: 0, countdown: 0 });
  clearFilmRoad(race);
  const overlay = new Proxy({}, { get: () => () => false }) as FilmOverlay;
  const through = vi.fn();
  const scene: Scene = {
    ...{ race, overlay, player: race.cars[0], next: 0 },
    film: { shot: '', t0: 0, seconds: 0, tempo: 1, crashAuto: null, focus: 8 },
    loop: { enter: through, leave() {}, show() {} } as unknown as Scene['loop'],
  };

  let bar = 0;
  const seen: Record<string, number[]> = {};
  const see = (what: string): void => void (seen[what] ??= []).push(bar);
  ITEM_EVENTS.set([
    {
      name: 'test',
      run(_, e) {
        if (e.what === 'hit' && e.by?.isPlayer) see(e.soort);
        else if (e.what === 'box') see('box');
      },
    },
  ]);
  DEVIL_EVENTS.set([{ name: 'test', run: (_, { what }) => see(what) }]);

  let owed = 0;
  for (let frame = 0; bar < ENDS; frame++) {
    const now = frame / 60;
    vi.spyOn(performance, 'now').mockReturnValue(1000 * now);
    bar = now / BAR_TIME;
    while (bar >= SHOTS[scene.next]?.bar) beginShot(scene, SHOTS[scene.next++]);
    SHOTS[scene.next - 1].goesOn?.(scene, now - scene.film.t0 / 1000);
    for (owed += scene.film.tempo / 60; owed >= STAP; owed -= STAP) update(STAP);
  }

  const during = (what: string, from: number, to: number): number =>
    (seen[what] ?? []).filter((at) => at >= from && at < to).length;
  expect(during('box', 3, 4)).toBeGreaterThan(0);
  expect(during('raket', 4.5, 5)).toBe(1);
  expect(during('mega', 6, 7)).toBeGreaterThan(0);
  expect(during('stone', 7, 8.5)).toBe(3);
  expect(during('start', 9.5, 9.6)).toBe(1);
  expect(during('wrecked', 11, 12.5)).toBeGreaterThan(1);
  expect(during('stop', 12.5, 12.6)).toBe(1);
  expect(through).toHaveBeenCalledOnce();
});
