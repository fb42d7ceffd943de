/** The models of circuits on the picker's table. They load once the menu shows. */
import { stad2Def } from '../city/base/cities';
import { cityModel } from '../city/tablemodel';
import type { CircuitDef } from '../track/model/types';
import { bouwStuntMaquette } from '../ui/picker/stunttable';
import { bouwMaquette, type Maquette, type ModelLayer } from '../ui/picker/tableworld';

/** What features add to the picker's models of circuits. */
export const MODEL_LAYERS: readonly ModelLayer[] = [
  { name: 'stunt tracks', eigen: bouwStuntMaquette },
  {
    name: 'city',
    houses: ({ id }) => stad2Def(id) !== null,
    extras: ({ groep, theme }, def, L) => cityModel(groep, def.id, L, theme),
  },
];

export const buildModel = (def: CircuitDef): Generator<void, Maquette> =>
  bouwMaquette(def, MODEL_LAYERS);
