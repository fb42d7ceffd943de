/** Pocket Rocket: a small, nimble hatchback. */
import { gkT } from '../../core/base/text';
import { onBase } from './onbase';
import { tokai } from './tokai';

export const pocket = onBase(tokai, {
  id: 'pocket',
  naam: 'Pocket Rocket',
  prijs: 4000,
  stars: 6,
  power: 230,
  wheelRoom: 0.04,
  make: 'pocket',
  ownMake: { naam: 'POCKET', kleur: '#a855f7', letter: 'P' },
  bars: { snelheid: 0.62, sprint: 0.72, grip: 0.8, offroad: 0.55 },
  label: () => gkT('STADSRAKET', 'CITY ROCKET', 'STADTRAKETE', 'COHETE URBANO'),
  kort: () =>
    gkT(
      'Klein, wendbaar en razendsnel weg bij het stoplicht. De perfecte eerste auto.',
      'Small, nimble and very quick off the line. The perfect first car.',
      'Klein, wendig und blitzschnell vom Start weg. Das perfekte erste Auto.',
      'Pequeño, ágil y rapidísimo en la salida. El primer coche perfecto.',
    ),
});
