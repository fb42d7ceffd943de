/** The starting grid. */
import { raceType } from '../../career/garagecar';
import { chain } from '../../core/base/chain';
import { rng } from '../../core/base/noise';
import { AI_COLORS_ALL, keuze } from '../../core/base/settings';
import { VOERTUIGEN } from '../../data/specialcars';
import { trackHeading } from '../../track/model/along';
import type { TrackPath } from '../../track/model/types';
import type { CarState } from '../model/types';
import { NIVEAUS, raceNiveau } from './settings';

/** Distances before the start line (m). The player is the first and starts fourth. */
const GRID = [-27, -6, -13, -20, -34, -41];
/** Offset of a grid place to either side (m). */
const GRID_OFFSET = 2.3;
/** The opponents' skill before chance and the level have their say. */
const SKILL = [0.99, 0.96, 0.93, 0.97, 0.9];

/** The opponents' car: the player's own type, or the GT when that is a car one has to buy. A cup extends it. */
export const rivalType = chain((player: string): string =>
  Object.hasOwn(VOERTUIGEN, player) ? 'gt' : player,
);

/** The cars of a race on their starting places, the player's first; the same each time. */
export const makeCars = chain((path: TrackPath): CarState[] => {
  const colours = AI_COLORS_ALL.filter((k) => k !== keuze.kleur);
  const chance = rng(path.samples.length * 31 + 7);
  const type = raceType();
  const extra = NIVEAUS[raceNiveau()].skill;
  return GRID.map((distance, i): CarState => {
    const isPlayer = i === 0;
    const lateral = Math.round(-distance / 7) % 2 === 0 ? -GRID_OFFSET : GRID_OFFSET;
    return {
      isPlayer,
      type: isPlayer ? type : rivalType(type),
      number: i + 1,
      color: isPlayer ? keuze.kleur : colours[(i - 1) % colours.length],
      skill: isPlayer ? 1 : SKILL[i - 1] - 0.02 * chance() + extra,
      lijn: (chance() - 0.5) * 1.2,
      distance,
      lateral,
      heading: trackHeading(path, distance),
      yawRate: 0,
      steer: 0,
      speed: 0,
      wheelSpin: 0,
      ronde: 1,
      lapStart: 0,
      lapTimes: [],
      lastLap: 0,
      finished: false,
      finishTime: 0,
      drift: false,
      driftHoek: 0,
      driftKant: 1,
      driftT: 0,
      _remVorig: false,
      _w9: 0,
      latKick: 0,
      doelS: lateral,
      hoekS: 0,
      latV: 0,
      latA: 0,
      pedaal: 0,
      ontwijk: { wie: null, kant: 1, vrij: 0 },
    };
  });
});
