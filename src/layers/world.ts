import { nieuweGeneratie, planBezem } from '../world/broom';
import { type WorldLayer, zetWereldLagen } from '../world/build';

/** What is added to every world, innermost first. */
export const WORLD_LAYERS: WorldLayer[] = [
  {
    name: 'safety broom',
    before: nieuweGeneratie,
    when: ({ path }) => path.soort !== 'stunt',
    after: ({ groep, path }) => planBezem(groep, path),
  },
];

export const legWereldLagen = (): void => zetWereldLagen(WORLD_LAYERS);
