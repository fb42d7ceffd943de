/** The tuning part that is chosen, and buying its next stage. */
import type { BuyOption } from '../../career/guide';
import { koopUpgrade } from '../../career/stages';
import { geluid } from '../../sound/sound';
import { redrawPanel } from '../base/menu';

/** After a purchase the next stage's button lies under the same finger for this long (ms). */
const SAME_TAP = 700;

export const workshop = {
  /** the part whose card shows */
  gekozen: '',
  /** the card belongs to the strip in the garage */
  inGarage: false,
  /** what the game led the player here to buy, a part or the gem engine: its button is the loud one */
  offered: '' as BuyOption['soort'] | '',
};

/** It has been bought: what comes next is the race. */
export function boughtOffer(): void {
  if (!workshop.offered) return;
  workshop.offered = '';
  document.querySelector<HTMLElement>('#mp-werkplaats .m-race')?.focus({ preventScroll: true });
}

let buying = false;
let boughtAt = Number.NEGATIVE_INFINITY;

/** Buys the next stage of a part for the player's car, once per tap. */
export async function wpKoop(id: string): Promise<boolean> {
  if (buying || performance.now() - boughtAt < SAME_TAP) return false;
  buying = true;
  const bought = await koopUpgrade(id).finally(() => {
    buying = false;
  });
  geluid.ui(bought ? 'toepassen' : 'nee');
  if (bought) {
    boughtAt = performance.now();
    boughtOffer();
    setTimeout(() => geluid.ui('motorbrul'), 120);
  }
  redrawPanel();
  if (bought) {
    for (const e of document.querySelectorAll('.wp-pp, .wp-kaart')) e.classList.add('gekocht');
  }
  return bought;
}

/** Shows the card of a part. */
export function choosePart(id: string): void {
  workshop.gekozen = id;
  geluid.ui('kies');
  redrawPanel();
}
