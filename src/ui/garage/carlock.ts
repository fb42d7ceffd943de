/** The window of a car that waits for its stars: earn them, or buy the car at once. */
import { carPrice, gkDirectPrijs, gkDirectUitleg } from '../../career/carprices';
import { gkDirectKopen } from '../../career/showroom';
import { autoSter, sterrenTotaal } from '../../career/stars';
import { tnAutoNaam, tnGetal } from '../../career/texts';
import { credits } from '../../career/wallet';
import { gkT } from '../../core/base/text';
import { geluid } from '../../sound/sound';
import { mustFind } from '../base/dom';
import { gkSlotVenster, type LockButton } from '../base/lock';
import { redrawPanel } from '../base/menu';
import { srMelding } from './toast';

/** Buys the car with its missing stars, and tells how that went. */
export async function buyDirectly(type: string): Promise<boolean> {
  // The answer decides the sound and the message, so nothing is reported before it is in.
  const bought = await gkDirectKopen(type);
  geluid.ui(bought ? 'koop' : 'nee');
  if (bought) {
    // Only a purchase that went through is spoken of; a refusal has the sound alone.
    srMelding(`✓ ${tnAutoNaam(type)}${gkT(' is van jou', ' is yours', ' gehört dir', ' es tuyo')}`);
  }
  // The redraw follows success and failure alike, and the result goes back to a caller that wants
  // to act on it.
  redrawPanel();
  return bought;
}

/** What the stars are for: some cars cost their price even then. */
function withStars(type: string): string {
  const price = tnGetal(carPrice(type));
  // A price of 0 picks the text about unlocking for free. Any other price names the tokens that
  // the car still costs once its stars are there.
  return carPrice(type)
    ? gkT(
        `Te koop voor ${price} tokens`,
        `On sale for ${price} tokens`,
        `Für ${price} Tokens zu haben`,
        `Por ${price} tokens`,
      )
    : gkT('Gratis vrijspelen', 'Unlock for free', 'Gratis freischalten', 'Gratis');
}

/**
 * The figures are read once, as the window opens, so texts, bars and buttons agree with each
 * other. A balance that changes while the window is open isn't shown in it.
 */
export function gkAutoSlotVenster(type: string): void {
  const needed = autoSter(type);
  const stars = sterrenTotaal();
  const price = gkDirectPrijs(type);
  const { saldo } = credits;
  const sum = gkDirectUitleg(type);
  const [cost, have] = [tnGetal(price), tnGetal(saldo)];
  // A balance equal to the price is enough: with 500 tokens for a price of 500 the buy button
  // appears and the last line has no bar. With 499 there is only the race button, and a bar from
  // 499 to 500.
  const enough = saldo >= price;
  const buttons: LockButton[] = [
    {
      tekst: `🏁 ${gkT('Race voor sterren', 'Race for stars', 'Für Sterne fahren', 'Corre por estrellas')}`,
      // Pressing the menu's own button keeps one route to the tracks. It is looked up at the
      // press, not when the window is made.
      doe: () => mustFind('btn-naar-circuits').click(),
    },
  ];
  if (enough) {
    // Put in front, so buying comes before racing when both are possible.
    buttons.unshift({
      tekst: `🛒 ${gkT('Direct kopen · ', 'Buy now · ', 'Sofort kaufen · ', 'Comprar ya · ')}${cost}`,
      doe: () => void buyDirectly(type),
    });
  }
  gkSlotVenster(
    tnAutoNaam(type) +
      gkT(' zit nog op slot', ' is still locked', ' ist noch gesperrt', ' sigue bloqueado'),
    [
      {
        ok: false,
        tekst: `${withStars(type)}: ${gkT(
          `${needed} ⭐ nodig, jij hebt er ${stars}`,
          `${needed} ⭐ needed, you have ${stars}`,
          `${needed} ⭐ nötig, du hast ${stars}`,
          `${needed} ⭐ necesarias, tienes ${stars}`,
        )}`,
        bar: { nu: stars, doel: needed, eenh: '⭐', told: true },
      },
      {
        ok: false,
        tekst: gkT(
          'Sterren haal je op het podium: 1e plek 3 ⭐, 2e 2 ⭐, 3e 1 ⭐ per circuit en level',
          'Earn stars on the podium: 1st 3 ⭐, 2nd 2 ⭐, 3rd 1 ⭐ per track and level',
          'Sterne gibt es fürs Podium: 1. 3 ⭐, 2. 2 ⭐, 3. 1 ⭐',
          'Estrellas en el podio: 1º 3 ⭐, 2º 2 ⭐, 3º 1 ⭐',
        ),
      },
      {
        ok: enough,
        tekst: gkT(
          `Of nu direct kopen: ${cost} tokens (${sum}) · jij hebt ${have}`,
          `Or buy right now: ${cost} tokens (${sum}) · you have ${have}`,
          `Oder sofort kaufen: ${cost} Tokens (${sum}) · du hast ${have}`,
          `O cómpralo ya: ${cost} tokens (${sum}) · tienes ${have}`,
        ),
        bar: enough ? undefined : { nu: saldo, doel: price, eenh: 'tokens', told: true },
      },
    ],
    buttons,
  );
}
