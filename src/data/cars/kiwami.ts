/** Kiwami Turbo: a Japanese turbo coupé with a big wing. */
import { gkT } from '../../core/base/text';
import { onBase } from './onbase';
import { skyrunner } from './skyrunner';

export const kiwami = onBase(skyrunner, {
  id: 'kiwami',
  naam: 'Kiwami Turbo',
  prijs: 8000,
  stars: 18,
  power: 420,
  wheelRoom: 0.04,
  make: 'kiwami',
  ownMake: { naam: 'KIWAMI', kleur: '#2563eb', letter: 'K' },
  bars: { snelheid: 0.76, sprint: 0.74, grip: 0.8, offroad: 0.55 },
  label: () => gkT('JDM-TURBO', 'JDM TURBO', 'JDM-TURBO', 'TURBO JDM'),
  kort: () =>
    gkT(
      'Japanse turbocoupé met een grote vleugel. Geboren om te driften.',
      'Japanese turbo coupé with a big wing. Born to drift.',
      'Japanisches Turbo-Coupé mit großem Flügel.',
      'Cupé turbo japonés con un gran alerón.',
    ),
});
