/** A card in the picker of a stunt track: the player's own monster truck, or the way to one. */
import { pk, tnPP } from '../../career/tuning';
import { changeSettings } from '../../core/base/settings';
import { __t, gkT } from '../../core/base/text';
import { ownsTruck, TRUCK } from '../../stunt/race/owntruck';
import type { CircuitDef } from '../../track/model/types';
import { el, make, makeButton } from '../base/dom';
import { gkNaarMenu } from '../career/tomenu';
import { showCar } from '../garage/showroom';

/** A button to a panel of the menu, with the truck as the player's car. */
const toPanel = (tekst: string, panel: 'garage' | 'werkplaats'): HTMLElement =>
  makeButton({
    tekst,
    onClick: () => {
      changeSettings({ type: TRUCK });
      gkNaarMenu(panel);
    },
  });

function ownTruck(): { title: string; line: string; buttons: HTMLElement[] } {
  return {
    title: gkT('JOUW DIVEZ', 'YOUR DIVEZ', 'DEIN DIVEZ', 'TU DIVEZ'),
    line: `${pk(TRUCK)} ${__t('pk')} · ${tnPP(TRUCK)} PP`,
    buttons: [
      toPanel(`🎨 ${gkT('Pimpen', 'Customize', 'Tunen', 'Personalizar')}`, 'garage'),
      toPanel(
        `⚙️ ${gkT('Sneller maken', 'Make faster', 'Schneller machen', 'Más rápido')}`,
        'werkplaats',
      ),
    ],
  };
}

function noTruck(): ReturnType<typeof ownTruck> {
  return {
    title: gkT(
      'RIJD MET JE EIGEN DIVEZ',
      'DRIVE YOUR OWN DIVEZ',
      'FAHR DEINEN EIGENEN DIVEZ',
      'CONDUCE TU PROPIO DIVEZ',
    ),
    line: gkT(
      'Koop hem in de showroom, pimp hem en maak hem sneller',
      'Buy it in the showroom, customize it and make it faster',
      'Kauf ihn im Showroom, tune ihn und mach ihn schneller',
      'Cómpralo en el concesionario, personalízalo y hazlo más rápido',
    ),
    buttons: [
      makeButton({
        tekst: `🛒 ${gkT('Naar de showroom', 'To the showroom', 'Zum Showroom', 'Al concesionario')}`,
        onClick: () => showCar(TRUCK),
      }),
    ],
  };
}

export function gk216DivezKaart({ soort }: CircuitDef): void {
  el('gk216-divez')?.remove();
  if (soort !== 'stunt') return;
  const { title, line, buttons } = ownsTruck() ? ownTruck() : noTruck();
  el('c3-stats')?.after(
    make(
      'section',
      { id: 'gk216-divez' },
      make('i', { tekst: '🚚' }),
      make('div', {}, make('b', { tekst: title }), make('small', { tekst: line })),
      make('p', {}, ...buttons),
    ),
  );
}
