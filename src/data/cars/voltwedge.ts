/** Volt Wedge: an electric pickup shaped like a wedge of steel. */
import { gkT } from '../../core/base/text';
import { elektra } from './elektra';
import { onBase } from './onbase';
import { trail } from './trail';

export const voltwedge = onBase(
  trail,
  {
    id: 'voltwedge',
    naam: 'Volt Wedge',
    prijs: 9500,
    stars: 24,
    power: 500,
    wheelRoom: 0.06,
    make: 'volt',
    ownMake: { naam: 'VOLT', kleur: '#22d3ee', letter: 'V' },
    bars: { snelheid: 0.74, sprint: 0.84, grip: 0.72, offroad: 0.92 },
    label: () => gkT('E-PICK-UP', 'E-PICKUP', 'E-PICK-UP', 'PICK-UP ELÉCTRICO'),
    kort: () =>
      gkT(
        'Elektrische pick-up als een stalen wig. Stil, sterk en onverwoestbaar.',
        'Electric pickup like a wedge of steel. Silent, strong and unbreakable.',
        'Elektrischer Pick-up wie ein Keil aus Stahl.',
        'Pick-up eléctrica como una cuña de acero.',
      ),
  },
  { engine: elektra.engine, electric: true, engineFamily: undefined },
);
