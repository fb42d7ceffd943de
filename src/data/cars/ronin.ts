/** Ronin GT-X: a wide Japanese coupé with a bodykit and a wing. */
import { gkT } from '../../core/base/text';
import { onBase } from './onbase';
import { skyrunner } from './skyrunner';

export const ronin = onBase(skyrunner, {
  id: 'ronin',
  naam: 'Ronin GT-X',
  prijs: 11000,
  stars: 28,
  power: 560,
  wheelRoom: 0.02,
  make: 'ronin',
  ownMake: { naam: 'RONIN', kleur: '#e11d48', letter: 'R' },
  bars: { snelheid: 0.82, sprint: 0.82, grip: 0.86, offroad: 0.55 },
  label: () => gkT('JDM-LEGENDE', 'JDM LEGEND', 'JDM-LEGENDE', 'LEYENDA JDM'),
  kort: () =>
    gkT(
      'Brede bodykit, grote vleugel en vierwielaandrijving. Een legende op het circuit.',
      'Wide bodykit, big wing and four-wheel drive. A legend on the track.',
      'Breites Bodykit, großer Flügel und Allradantrieb.',
      'Kit ancho, gran alerón y tracción a las cuatro ruedas.',
    ),
});
