/** Classico RS: a timeless sports coupé with its engine at the back. */
import { gkT } from '../../core/base/text';
import { onBase } from './onbase';
import { vulcano } from './vulcano';

export const classico = onBase(
  vulcano,
  {
    id: 'classico',
    naam: 'Classico RS',
    prijs: 9000,
    stars: 22,
    power: 450,
    wheelRoom: 0.02,
    make: 'classico',
    ownMake: { naam: 'CLASSICO', kleur: '#f59e0b', letter: 'C' },
    bars: { snelheid: 0.78, sprint: 0.74, grip: 0.84, offroad: 0.5 },
    label: () => gkT('SPORTCOUPÉ', 'SPORTS COUPÉ', 'SPORTCOUPÉ', 'COUPÉ DEPORTIVO'),
    kort: () =>
      gkT(
        'Tijdloze sportcoupé met de motor achterin. Vlijmscherp in elke bocht.',
        'Timeless sports coupé with its engine at the back. Razor-sharp in every bend.',
        'Zeitloses Sportcoupé mit Heckmotor.',
        'Cupé deportivo atemporal con el motor detrás.',
      ),
  },
  { engine: [2100, 8400, 6, 'sawtooth', 2100, 3, 0.5, 6, 1, 2.6], engineFamily: 'i6' },
);
