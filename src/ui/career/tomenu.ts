/** The way from anywhere to a panel of the main menu, most of all to what can be bought. */
import { type BuyOption, gkKoopLijst } from '../../career/guide';
import { state } from '../../race/model/state';
import { endRace } from '../../race/rules/leave';
import { toonMenu } from '../base/menu';
import { showScreen } from '../base/screens';
import { offerToBuy, showOffered, workshop } from '../garage/tuningchoice';

export function gkNaarMenu(panel: string): void {
  endRace(state);
  showScreen('scr-start');
  toonMenu(panel);
}

/** Opens the workshop on what is to be bought. */
export function gkOpenKoop(option?: BuyOption): void {
  workshop.inGarage = false;
  workshop.offered = '';
  if (option) offerToBuy(option);
  gkNaarMenu('werkplaats');
  showOffered();
}

/** The same on the best that the player can pay now; with `power` on what brings horsepower. */
export const openBestBuy = (power = false): void =>
  gkOpenKoop(gkKoopLijst().find(({ kan, pkw }) => kan && (pkw > 0 || !power)));
