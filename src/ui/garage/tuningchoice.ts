/** What is chosen and offered in the workshop, and buying it. */
import { type BuyOption, type HpGoal, nextGoal, nextStep } from '../../career/guide';
import { gkOpenBonus } from '../../career/openbonus';
import { koopUpgrade } from '../../career/stages';
import { nowOpen, tnGetal } from '../../career/texts';
import { circuitSlot } from '../../career/unlock';
import { gkT } from '../../core/base/text';
import { geluid } from '../../sound/sound';
import { make } from '../base/dom';
import { redrawPanel } from '../base/menu';
import { srMelding } from './toast';

/** After a purchase what one buys next lies under the same finger for this long (ms). */
const SAME_TAP = 700;

export const workshop = {
  /** the part whose card shows */
  gekozen: '',
  /** the card belongs to the strip in the garage */
  inGarage: false,
  /**
   * whose button is the loud one for a player whom the game led here: that of a part, of the gem engine,
   * or of the race after them
   */
  offered: '' as BuyOption['soort'] | 'race' | '',
};

/** Offers what the player came for, or has to buy next. */
export function offerToBuy(option: BuyOption): void {
  if (option.id) workshop.gekozen = option.id;
  workshop.offered = option.kan ? option.soort : '';
}

/** Something else is offered than buying this. */
export const isQuiet = (what: BuyOption['soort']): boolean =>
  workshop.offered !== '' && workshop.offered !== what;

/** What the next circuit still waits for, over the button that brings it. */
export function powerLeft(what: BuyOption['soort']): HTMLElement | null {
  const goal = nextGoal()?.power;
  if (!goal || (workshop.offered === 'edel') !== (what === 'edel')) return null;
  const hp = goal.eis - goal.pk;
  const left = gkT(`nog ${hp} pk`, `${hp} hp to go`, `noch ${hp} PS`, `faltan ${hp} CV`);
  return make('p', { klasse: 'wp-mist', tekst: `🔒 ${goal.naam}: ${left}` });
}

const LOUD = {
  deel: ':is(#wp-inhoud, #wp-links) button.wp-actie',
  edel: '#wp-inhoud .gk-edelmotor button',
  race: '#mp-werkplaats .m-race',
} as const;

/** Gives the focus to what is offered; on a phone it stands below other things. */
export function showOffered(): void {
  if (!workshop.offered) return;
  const button = document.querySelector<HTMLElement>(LOUD[workshop.offered]);
  if (!button) return;
  const column = button.closest('.m-inhoud');
  const middle = (e: Element): number => {
    const { top, height } = e.getBoundingClientRect();
    return top + height / 2;
  };
  if (column) column.scrollTop += middle(button) - middle(column);
  button.focus({ preventScroll: true });
}

/** What is still missing for the next circuit comes next, while it can be paid, and then the race. */
function leadOn(): void {
  if (!workshop.offered) return;
  const advice = nextGoal()?.power && nextStep();
  if (advice && advice.what === 'buy') offerToBuy(advice.option);
  else workshop.offered = 'race';
}

/** The circuit that waited for horsepower is open: that is told, and pays, before one races there. */
function tellOpened({ id, naam }: HpGoal): void {
  if (circuitSlot(id) !== null) return;
  const bonus = gkOpenBonus()?.totaal;
  srMelding(`🔓 ${nowOpen(naam)}${bonus ? ` +${tnGetal(bonus)}\u00a0🪙` : ''}`);
}

let buying = false;
let boughtAt = Number.NEGATIVE_INFINITY;

/** Buys something for the car, once per tap, and draws the panel anew. Answers whether it was bought. */
export async function buyOnce(buy: () => Promise<boolean>): Promise<boolean> {
  if (buying || performance.now() - boughtAt < SAME_TAP) return false;
  buying = true;
  const goal = nextGoal()?.power;
  const bought = await buy().finally(() => {
    buying = false;
  });
  if (bought) {
    if (goal) tellOpened(goal);
    leadOn();
  }
  redrawPanel();
  if (bought) {
    showOffered();
    // Drawing takes a slow phone a while, and a second tap waits for it.
    boughtAt = performance.now();
  }
  return bought;
}

/** Buys the next stage of a part for the player's car. */
export async function wpKoop(id: string): Promise<void> {
  const bought = await buyOnce(async () => {
    workshop.gekozen = id;
    const done = await koopUpgrade(id);
    geluid.ui(done ? 'toepassen' : 'nee');
    if (done) setTimeout(() => geluid.ui('motorbrul'), 120);
    return done;
  });
  if (!bought) return;
  // The card may show what comes next by now.
  const changed = workshop.gekozen === id ? '.wp-pp, .wp-kaart' : '.wp-pp';
  for (const e of document.querySelectorAll(changed)) e.classList.add('gekocht');
}

/** Shows the card of a part. */
export function choosePart(id: string): void {
  workshop.gekozen = id;
  if (workshop.offered) workshop.offered = 'deel';
  geluid.ui('kies');
  redrawPanel();
}
