import { parseArgs } from 'node:util';
import { C } from '../../src/career/career';
import { rng } from '../../src/core/base/noise';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { NIVEAUS } from '../../src/data/levels';
import { TN_DELEN } from '../../src/data/tuning';
import { itemStart } from '../../src/items/boxes';
import { gkDuivelStop } from '../../src/items/devil/run';
import { gkRoodBouw } from '../../src/items/devil/stones';
import { gkEdelBouw } from '../../src/items/gems';
import { bouwBaanItems } from '../../src/items/roaditems';
import { setUpRules } from '../../src/layers/step';
import { tunedStages } from '../../src/race/driving/rivalcar';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { newRace, type RaceLinks } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { PLAYERS, player } from './driver';
import { stuntPlayer } from './stuntdriver';

setUpRules();

const HELP_TEXT = `Drives whole races without a page.
  --circuit kust,berg   circuits (all)
  --level easy,medium   levels (all)
  --car gt              the player's car (gt)
  --items               with items on the road
  --hands               the player's car is driven through its controls, with its own tuning
  --players             a table of places and gaps of every kind of player in a GT that is tuned
                        as each level recommends
  --tuning              the share of races that every kind of player wins, and how far ahead of the
                        best of the others, in a car that is untuned, half and fully tuned
  --times 1             for --tuning: how often on each circuit
  --bench               what a physics step costs`;

/** A race that is driven to the end by every car, and the furthest any got from the centre line. */
export interface DrivenRace {
  race: RaceState;
  /** finish times, the player's first (s) */
  tijden: number[];
  /** m */
  farthest: number;
}

/** Lays everything on the road of a race that one can drive into. */
export function layItems(race: RaceState): void {
  bouwBaanItems(race);
  gkEdelBouw(race);
  itemStart(race);
  gkRoodBouw(race);
}

/** Drives a whole race as the settings have it, with items only when asked: they are luck. */
export function driveRace(circuit: string, how: RaceLinks, items = false): DrivenRace {
  // The others drive on to the line, and not round the devil who waits behind it.
  const race = newRace(circuitById(circuit), { ...how, finishRace: () => gkDuivelStop(race) });
  if (items) layItems(race);
  setState(race);
  race.introT = 0;
  let farthest = 0;
  // The devil wheel goes by the page's clock, which keeps the race's time here.
  const { now } = performance;
  performance.now = () => 1000 * race.raceTime;
  while (race.raceTime < 900 && !race.cars.every((c) => c.finished)) {
    update(STAP);
    for (const c of race.cars) farthest = Math.max(farthest, Math.abs(c.lateral));
  }
  performance.now = now;
  return { race, tijden: race.cars.map((c) => c.finishTime), farthest };
}

/** Microseconds and bytes of one step: the best of some stretches, since other programs run too. */
function measureStep(what: string, begin: () => void, steps: number): void {
  let least = Number.POSITIVE_INFINITY;
  let bytes = 0;
  for (let k = 0; k < 6; k++) {
    begin();
    globalThis.gc?.();
    const full = process.memoryUsage().heapUsed;
    const from = performance.now();
    for (let i = 0; i < steps; i++) update(STAP);
    least = Math.min(least, (performance.now() - from) / steps);
    bytes = (process.memoryUsage().heapUsed - full) / steps;
  }
  console.log(`one step ${what}: ${(1000 * least).toFixed(1)} us`);
  console.log(
    globalThis.gc ? `allocated: ${bytes.toFixed(0)} bytes` : 'allocated: run node with --expose-gc',
  );
}

function startRace(id: string, readInput: RaceLinks['readInput'], items: boolean): void {
  const race = newRace(circuitById(id), { readInput, finishRace: () => {} });
  if (items) layItems(race);
  setState(race);
  race.introT = 0;
}

function measureSteps(): void {
  keuze.rondes = 20;
  for (const items of [false, true]) {
    const extra = items ? ', with items' : '';
    startRace('gp-spa', player(), items);
    measureStep(`of six cars${extra}`, () => {}, 15000);
    // A race of its own each time: the road has an end.
    const begin = () => startRace('stunt-1', stuntPlayer(), items);
    measureStep(`of five trucks${extra}`, begin, 24000);
  }
}

const column = (n: number): string => n.toFixed(1).padStart(7);

/** Place and seconds to the best of the others, for each kind of player. */
function comparePlayers(circuits: string[], levels: LevelId[]): void {
  const kinds = Object.entries(PLAYERS);
  console.log(
    `${'circuit'.padEnd(16)}level   ${kinds.map(([name]) => name.padStart(12)).join('')}`,
  );
  for (const id of circuits) {
    for (const level of levels) {
      keuze.niveau = level;
      C().tuning = { gt: { ...tunedStages(level) } };
      const cells = kinds.map(([, skill]) => {
        const { tijden } = driveRace(id, { readInput: player(skill) });
        const [mine, ...rest] = tijden.map((t) => t || Number.POSITIVE_INFINITY);
        const place = 1 + rest.filter((t) => t < mine).length;
        return `P${place} ${(mine - Math.min(...rest)).toFixed(1).padStart(6)}`.padStart(12);
      });
      console.log(id.padEnd(16) + level.padEnd(8) + cells.join(''));
    }
  }
}

/** A car as it comes, with half the stages of each part, and with all. */
const TUNED = { untuned: 0, half: 0.5, full: 1 };

/** This share of the stages of each part. */
export const stagesOf = (share: number): Record<string, number> =>
  Object.fromEntries(
    TN_DELEN.map(({ id, stappen }) => [
      id,
      Math.floor(share * stappen.filter(({ hel }) => !hel).length),
    ]),
  );

/** Wins and the mean lead (s) of each kind of player on each level, as tuning goes on. */
function compareTuning(circuits: string[], levels: LevelId[], times: number, items: boolean): void {
  const type = keuze.type ?? 'gt';
  const kinds = Object.entries(PLAYERS).filter(([name]) => name !== 'expert');
  console.log(`level   tuning  ${kinds.map(([name]) => name.padStart(14)).join('')}`);
  for (const level of levels) {
    keuze.niveau = level;
    for (const [name, share] of Object.entries(TUNED)) {
      C().tuning = { [type]: stagesOf(share) };
      const cells = kinds.map(([, skill]) => {
        const leads: number[] = [];
        for (let k = 0; k < times; k++) {
          for (const id of circuits) {
            Math.random = rng(leads.length);
            const readInput = player(skill, leads.length);
            const [mine, ...rest] = driveRace(id, { readInput }, items).tijden;
            leads.push(Math.min(...rest) - mine);
          }
        }
        const won = leads.filter((lead) => lead > 0).length / leads.length;
        const mean = leads.reduce((sum, lead) => sum + lead, 0) / leads.length;
        return `${(100 * won).toFixed(0)} %${mean.toFixed(1).padStart(7)}`.padStart(14);
      });
      console.log(level.padEnd(8) + name.padEnd(8) + cells.join(''));
    }
  }
}

export function main(args: string[]): void {
  const { values } = parseArgs({
    args,
    options: {
      circuit: { type: 'string' },
      level: { type: 'string' },
      car: { type: 'string', default: 'gt' },
      hands: { type: 'boolean' },
      players: { type: 'boolean' },
      tuning: { type: 'boolean' },
      times: { type: 'string', default: '1' },
      items: { type: 'boolean' },
      bench: { type: 'boolean' },
      help: { type: 'boolean' },
    },
  });
  if (values.help) {
    console.log(HELP_TEXT);
    return;
  }
  C().alles = true;
  keuze.type = values.car;
  if (values.bench) {
    measureSteps();
    return;
  }
  const circuits = values.circuit?.split(',') ?? CIRCUITS.map((c) => c.id);
  const levels = values.level?.split(',') ?? Object.keys(NIVEAUS);
  if (values.players) {
    comparePlayers(circuits, levels as LevelId[]);
    return;
  }
  if (values.tuning) {
    compareTuning(circuits, levels as LevelId[], Number(values.times), values.items === true);
    return;
  }
  console.log(
    'circuit         level    best lap  player |  the others, m from the centre, hard hits',
  );
  for (const id of circuits) {
    for (const level of levels) {
      keuze.niveau = level as LevelId;
      const { race, tijden, farthest } = driveRace(
        id,
        values.hands ? { readInput: player() } : { selfDriving: true },
        values.items,
      );
      const [mine, ...rest] = tijden;
      console.log(
        id.padEnd(15),
        level.padEnd(8),
        column(Math.min(...race.cars[0].lapTimes)),
        column(mine),
        '|',
        rest
          .toSorted((a, b) => a - b)
          .map(column)
          .join(''),
        column(farthest),
        String(race._sp.botsingen).padStart(3),
      );
    }
  }
}
