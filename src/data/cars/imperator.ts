/** Imperator W16: a hypercar with sixteen cylinders. */
import { gkT } from '../../core/base/text';
import { onBase } from './onbase';
import { vulcano } from './vulcano';

export const imperator = onBase(
  vulcano,
  {
    id: 'imperator',
    naam: 'Imperator W16',
    prijs: 22000,
    stars: 38,
    power: 900,
    wheelRoom: 0.025,
    make: 'imperator',
    ownMake: { naam: 'IMPERATOR', kleur: '#b91c1c', letter: 'I' },
    bars: { snelheid: 0.94, sprint: 0.88, grip: 0.86, offroad: 0.5 },
    label: () => 'HYPERCAR',
    kort: () =>
      gkT(
        'Zestien cilinders en vier turbo’s. De snelste auto op de weg, op de duivelsauto na.',
        'Sixteen cylinders and four turbos. The fastest car on the road, except the devil car.',
        'Sechzehn Zylinder und vier Turbos.',
        'Dieciséis cilindros y cuatro turbos.',
      ),
  },
  { engine: [1500, 7000, 16, 'sawtooth', 1700, 3, 0.9, 7, 0.8, 2.2] },
);
