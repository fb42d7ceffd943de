/*
 * Races every level of the asked circuits without a page and prints a line for each race. A race
 * is made, set as the current state and then stepped in a plain loop, as fast as the processor
 * allows. The first argument holds circuit ids with commas between them; without it, all of
 * CIRCUITS are driven.
 */
import { C } from '../src/career/career';
import { keuze, type NiveauId } from '../src/core/settings';
import { NIVEAUS } from '../src/data/levels';
import { nieuweRace } from '../src/race/newrace';
import { zetState } from '../src/race/state';
import { STAP, update } from '../src/race/step';
import { CIRCUITS, circuitById } from '../src/track/circuits';

export function main(args: string[]): void {
  C().alles = true;
  const ids = args[0] ? args[0].split(',') : CIRCUITS.map((c) => c.id);
  keuze.type = 'gt';
  for (const id of ids) {
    for (const niveau of Object.keys(NIVEAUS) as NiveauId[]) {
      keuze.niveau = niveau;
      const race = nieuweRace(circuitById(id), { autoRij: true });
      zetState(race);
      race.introT = 0;
      let zij = 0;
      let bots = 0;
      // Stops at 900 s of race time too, so a car that never finishes can't keep the loop going.
      while (!race.cars.every((c) => c.finished) && race.raceTime < 900) {
        race.naFinish = 0;
        update(STAP);
        for (const c of race.cars) zij = Math.max(zij, Math.abs(c.lateral));
        bots = race._sp.botsingen;
      }
      const t = race.cars.map((c) => c.finishTime);
      // Car 0 is the player and is left out here.
      const rivalen = t.slice(1).sort((a, b) => a - b);
      const f = (x: number) => x.toFixed(1).padStart(6);
      console.log(
        id.padEnd(16),
        niveau.padEnd(8),
        'L', race.path.totalLength,
        'par', race.path.parSeconds,
        'speler', f(t[0]), f(Math.min(...race.cars[0].lapTimes)),
        'rivalen', rivalen.map(f).join(''),
        'spreiding', f(rivalen[4] - rivalen[0]),
        'zij', zij.toFixed(2), 'bots', bots,
      );
    }
  }
}
