/** Canyon X4: a tough pickup on high suspension. */
import { gkT } from '../../core/base/text';
import { onBase } from './onbase';
import { trail } from './trail';

export const canyon = onBase(trail, {
  id: 'canyon',
  naam: 'Canyon X4',
  prijs: 6000,
  stars: 12,
  power: 320,
  wheelRoom: 0.06,
  make: 'canyon',
  ownMake: { naam: 'CANYON', kleur: '#dc2626', letter: 'C' },
  bars: { snelheid: 0.66, sprint: 0.62, grip: 0.7, offroad: 0.95 },
  label: () => gkT('PICK-UP', 'PICKUP', 'PICK-UP', 'PICK-UP'),
  kort: () =>
    gkT(
      'Stoere pick-up met hoge vering. Gras en zand merk je amper.',
      'Tough pickup with high suspension. You barely notice grass and sand.',
      'Robuster Pick-up mit hoher Federung.',
      'Pick-up robusta con suspensión alta.',
    ),
});
