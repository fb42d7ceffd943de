/*
 * Runs complete races under Node by calling the physics step in a loop, and prints one row of
 * results for each circuit and level. main turns the flags into values on the shared `keuze`
 * object, then goes either to meet for timing or to rijdRace for each combination. Both build a
 * race, install it with zetState and only then call update, which gets the step length but no
 * race. The settings therefore have to be in place before the race is built.
 */
import { parseArgs } from 'node:util';
import { C } from '../src/career/career';
import { keuze, type NiveauId } from '../src/core/settings';
import { NIVEAUS } from '../src/data/levels';
import { setUpRules } from '../src/layers/step';
import { zetState } from '../src/race/model/state';
import type { RaceState } from '../src/race/model/types';
import { nieuweRace, type RaceLinks } from '../src/race/setup/newrace';
import { STAP, update } from '../src/race/step';
import { CIRCUITS, circuitById } from '../src/track/circuits';
import { speler } from './driver';

setUpRules();

const HULP = `Drives whole races without a page.
  --circuit kust,berg   circuits (all)
  --level easy,medium   levels (all)
  --car gt              the player's car (gt)
  --hands               the player's car is driven through its controls, with its own tuning
  --bench               what a physics step costs`;

/** A race that is driven to the end by every car, and the furthest any got from the centre line. */
export interface Gereden {
  /**
   * Left as it stood after the last step, so main can still read lap times and collisions from it.
   */
  race: RaceState;
  /** finish times, the player's first (s) */
  tijden: number[];
  /** m */
  verst: number;
}

/** Drives a whole race as the settings have it. */
export function rijdRace(circuit: string, hoe: RaceLinks): Gereden {
  // finishRace comes after the spread, so the empty function wins over one passed in `hoe`. The
  // loop below decides when the race is over.
  const race = nieuweRace(circuitById(circuit), { ...hoe, finishRace: () => {} });
  zetState(race);
  race.introT = 0;
  let verst = 0;
  // Ends once every car has finished or the race clock reaches 900, so a stranded car cannot keep
  // the loop going.
  while (race.raceTime < 900 && !race.cars.every((c) => c.finished)) {
    update(STAP);
    for (const c of race.cars) verst = Math.max(verst, Math.abs(c.lateral));
  }
  return { race, tijden: race.cars.map((c) => c.finishTime), verst };
}

/** Microseconds and bytes of one step with six cars. */
function meet(): void {
  keuze.rondes = 20;
  const race = nieuweRace(circuitById('gp-spa'), { readInput: speler() });
  zetState(race);
  race.introT = 0;
  const rijd = (stappen: number) => {
    for (let i = 0; i < stappen; i++) update(STAP);
  };
  // Unmeasured steps first, so that the JIT has compiled the hot code before the clock starts.
  rijd(30000);
  // gc exists only when node runs with --expose-gc. Collecting here keeps garbage from the warm-up
  // out of the heap baseline read two lines on.
  globalThis.gc?.();
  const begin = performance.now();
  const vol = process.memoryUsage().heapUsed;
  const n = 60000;
  rijd(n);
  const bytes = (process.memoryUsage().heapUsed - vol) / n;
  // Milliseconds times 1000, shared over the steps: 1200 ms for 60000 steps prints 20.0 us.
  console.log(`one step: ${(((performance.now() - begin) * 1000) / n).toFixed(1)} us`);
  console.log(
    globalThis.gc ? `allocated: ${bytes.toFixed(0)} bytes` : 'allocated: run node with --expose-gc',
  );
}

/**
 * Seven characters wide with one decimal: 83.456 becomes "83.5" behind three spaces.
 */
const kolom = (n: number): string => n.toFixed(1).padStart(7);

export function main(args: string[]): void {
  const { values } = parseArgs({
    args,
    options: {
      circuit: { type: 'string' },
      level: { type: 'string' },
      car: { type: 'string', default: 'gt' },
      hands: { type: 'boolean' },
      bench: { type: 'boolean' },
      help: { type: 'boolean' },
    },
  });
  if (values.help) {
    console.log(HULP);
    return;
  }
  C().alles = true;
  keuze.type = values.car;
  if (values.bench) {
    meet();
    return;
  }
  console.log(
    'circuit         level    best lap  player |  the others, m from the centre, hard hits',
  );
  for (const id of values.circuit?.split(',') ?? CIRCUITS.map((c) => c.id)) {
    for (const niveau of values.level?.split(',') ?? Object.keys(NIVEAUS)) {
      keuze.niveau = niveau as NiveauId;
      const { race, tijden, verst } = rijdRace(
        id,
        values.hands ? { readInput: speler() } : { autoRij: true },
      );
      // The player's time is first in the list. The others are sorted fastest first below, so
      // their columns show finishing order and do not belong to fixed cars.
      const [ik, ...rest] = tijden;
      console.log(
        id.padEnd(15),
        niveau.padEnd(8),
        kolom(Math.min(...race.cars[0].lapTimes)),
        kolom(ik),
        '|',
        rest
          .toSorted((a, b) => a - b)
          .map(kolom)
          .join(''),
        kolom(verst),
        String(race._sp.botsingen).padStart(3),
      );
    }
  }
}
