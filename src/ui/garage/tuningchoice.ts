/** The tuning part that is chosen, and buying its next stage. */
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
};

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
