/** A card in the picker of a stunt track: the player's own monster truck, or the way to one. */
import { lookAtCar } from '../../career/showroom';
import { pk, tnPP } from '../../career/tuning';
import { changeSettings } from '../../core/base/settings';
import { __t, gkT } from '../../core/base/text';
import { ownsTruck, TRUCK } from '../../stunt/race/owntruck';
import type { CircuitDef } from '../../track/model/types';
import { el, make, makeButton } from '../base/dom';
import { redrawPanel } from '../base/menu';
import { gkNaarMenu } from '../career/tomenu';

/** Opens a panel of the menu on the truck. */
function toPanel(panel: 'garage' | 'werkplaats' | 'showroom'): void {
  if (panel !== 'showroom') changeSettings({ type: TRUCK });
  gkNaarMenu(panel);
  if (panel !== 'showroom') return;
  lookAtCar(TRUCK);
  redrawPanel();
}

const button = (tekst: string, panel: Parameters<typeof toPanel>[0]): HTMLElement =>
  makeButton({ tekst, onClick: () => toPanel(panel) });

function ownTruck(): { title: string; line: string; buttons: HTMLElement[] } {
  return {
    title: gkT('JOUW DIVEZ', 'YOUR DIVEZ', 'DEIN DIVEZ', 'TU DIVEZ'),
    line: `${pk(TRUCK)} ${__t('pk')} · ${tnPP(TRUCK)} PP`,
    buttons: [
      button(`🎨 ${gkT('Pimpen', 'Customize', 'Tunen', 'Personalizar')}`, 'garage'),
      button(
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
      button(
        `🛒 ${gkT('Naar de showroom', 'To the showroom', 'Zum Showroom', 'Al concesionario')}`,
        'showroom',
      ),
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
