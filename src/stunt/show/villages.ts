/** Villages, farms and turbines in the land around a stunt track, by the plan of each track. */
import type { SurroundingsPlan } from '../../data/surroundings';
import type { Build } from '../../world/base/types';
import { placeTurbines } from '../../world/landmarks';
import { gfx2Omgeving } from '../../world/surroundings';
import { fillTurbines } from '../../world/turbinerows';
import type { StuntWorld } from '../world/land/survey';
import { places } from './places';

/** Rows as in the plans of the circuits; two tracks have none. */
export const GK213_PLAN: Readonly<Record<string, SurroundingsPlan>> = {
  'stunt-1': [
    ['huis', 14, 60, 220, 'cluster'],
    ['k_huis_a', 8, 60, 200, 'cluster'],
    ['k_huis_e', 8, 60, 200, 'cluster'],
    ['kerk', 1, 90, 220],
    ['schuur', 6, 50, 220],
    ['windturbine', 10, 260, 520, 'rij'],
  ],
  'stunt-2': [
    ['k_huis_b', 10, 60, 200, 'cluster'],
    ['k_huis_e', 10, 60, 200, 'cluster'],
    ['huis', 8, 70, 220, 'cluster'],
    ['kerk', 1, 90, 220],
  ],
  'stunt-3': [
    ['huis', 12, 70, 230, 'cluster'],
    ['kerk', 1, 100, 230],
    ['schuur', 5, 60, 220],
  ],
  'stunt-4': [
    ['huis', 8, 70, 220, 'cluster'],
    ['k_huis_a', 6, 70, 200, 'cluster'],
    ['windturbine', 8, 280, 520, 'rij'],
  ],
  'stunt-5': [
    ['adobe', 14, 70, 240, 'cluster'],
    ['quiver1', 30, 40, 300],
    ['quiver2', 20, 40, 300],
  ],
  'stunt-6': [
    ['boerderij', 4, 70, 230, 'cluster'],
    ['schuur', 8, 50, 230],
    ['hooi', 40, 40, 220],
    ['huis', 8, 70, 230, 'cluster'],
    ['kerk', 2, 90, 240],
  ],
  'stunt-8': [
    ['k_gebouw_a', 18, 70, 260, 'cluster'],
    ['k_gebouw_c', 14, 70, 260, 'cluster'],
    ['k_gebouw_f', 14, 70, 260, 'cluster'],
    ['k_toren_b', 6, 120, 320],
    ['flat', 8, 80, 280, 'cluster'],
  ],
  'stunt-9': [
    ['adobe', 10, 70, 240, 'cluster'],
    ['quiver1', 24, 40, 300],
    ['quiver2', 16, 40, 300],
    ['windturbine', 8, 300, 560, 'rij'],
  ],
};

/**
 * Works in two stages: while planning, the models that pass the land test go straight into the
 * shared `guests.models`, but the turbines are only chosen. They reach the scene when the returned
 * function is called, so a caller that drops it gets houses without turbines.
 */
export function planVillages(w: StuntWorld): Build | undefined {
  const { def, path, L, floor, room, guests, engine, groep } = w;
  // A track without a row of its own, such as stunt-7, ends here before anything is added to
  // `guests`. Only own keys count, so an id like "constructor" finds no plan either.
  if (!Object.hasOwn(GK213_PLAN, def.id)) return undefined;
  const { onLand, road } = places(w);
  // They stand on the true hills.
  const ground = { ...L, floor, idx: L.idx };
  const ask = { id: def.id, path, L: ground, plan: GK213_PLAN[def.id], room };
  const { models, turbines } = gfx2Omgeving(ask);
  // Appends to the list and keeps what is already in it; models that fail the test are dropped,
  // not moved.
  guests.models.push(...models.filter(({ x, z }) => onLand(x, z, 12)));
  // Stricter than for the models: a turbine also needs `least` above 55, so 55 itself is refused.
  // The road is only asked about once the land test has passed.
  const isFree = (x: number, z: number) => onLand(x, z, 10) && road(x, z, 60).least > 55;
  const row = turbines.filter(({ x, z }) => isFree(x, z));
  // Gets the same `ask` and the same test as the row above.
  const all = fillTurbines(ask, row, isFree);
  return () => placeTurbines(engine, groep, all);
}
