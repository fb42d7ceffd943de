/** The way from anywhere to a panel of the main menu, most of all to what can be bought. */
import { type BuyOption, gkKoopLijst } from '../../career/guide';
import { state } from '../../race/model/state';
import { endRace } from '../../race/rules/leave';
import { toonMenu } from '../base/menu';
import { showScreen } from '../base/screens';
import { workshop } from '../garage/tuningchoice';

export function gkNaarMenu(panel: string): void {
  endRace(state);
  showScreen('scr-start');
  toonMenu(panel);
}

/** Opens the workshop on what is to be bought. */
export function gkOpenKoop(option?: BuyOption): void {
  if (option?.id) workshop.gekozen = option.id;
  workshop.inGarage = false;
  workshop.offered = option?.kan ? option.soort : '';
  gkNaarMenu('werkplaats');
  if (workshop.offered)
    showButton(workshop.offered === 'edel' ? '.gk-edelmotor button' : 'button.wp-actie');
}

/** What buys it stands below other things on a phone. */
function showButton(query: string): void {
  const buy = document.querySelector<HTMLElement>(`#scr-start :is(#wp-inhoud, #wp-links) ${query}`);
  if (!buy) return;
  const column = buy.closest('.m-inhoud');
  const middle = (e: Element): number => {
    const { top, height } = e.getBoundingClientRect();
    return top + height / 2;
  };
  if (column) column.scrollTop += middle(buy) - middle(column);
  buy.focus({ preventScroll: true });
}

/** The same on the best that the player can pay now; with `power` on what brings horsepower. */
export const openBestBuy = (power = false): void =>
  gkOpenKoop(gkKoopLijst().find(({ kan, pkw }) => kan && (pkw > 0 || !power)));
