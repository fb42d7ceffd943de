/**
 * In the garage everything can be tried on, in a race only what was bought is worn. This tells so when
 * it matters: at the tap on a look, and when one leaves with looks that aren't paid for.
 */
import {
  cosKeuze,
  gkCosNietBezit,
  gkCosTerug,
  heeftCos,
  koopCos,
  lookItems,
} from '../../career/cosmetics';
import { tnGetal } from '../../career/texts';
import { credits } from '../../career/wallet';
import { bewaarKeuze, keuze } from '../../core/base/settings';
import { ownValue, store } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { COSMETICA, type CosmeticItem } from '../../data/cosmetics';
import { geluid } from '../../sound/sound';
import { coin, el, make, makeButton } from '../base/dom';
import { gkSlotVenster, type LockButton } from '../base/lock';
import { redrawPanel } from '../base/menu';
import { srMelding } from './toast';

/** Set once the large window about missing tokens was read; a short bar says it from then on. */
const TOLD_KEY = 'gk-gx-uitleg';
/** How long the bars stay (ms). */
const OFFER_STAYS = 6000;
const SHORTAGE_STAYS = 4500;
/** A second press within this time still belongs to the tap on the look (ms). */
const SAME_TAP = 450;

const tokens = (n: number): string =>
  `${tnGetal(n)} ${gkT('tokens', 'tokens', 'Tokens', 'tokens')}`;

const line = (cat: string, item: CosmeticItem): string =>
  `${__t(ownValue(COSMETICA, cat)?.naam ?? cat)}: ${__t(item.naam)} · ${tokens(item.prijs)}`;

/** Asks what becomes of the looks that aren't paid for, then goes on. */
export function gkGarageAfrekenen(goOn?: () => void): void {
  const list = gkCosNietBezit();
  if (list.length === 0) {
    goOn?.();
    return;
  }
  const total = list.reduce((sum, { item }) => sum + item.prijs, 0);
  const { saldo } = credits;
  const enough = saldo >= total;
  const [all, have] = [tnGetal(total), tnGetal(saldo)];
  const putBack = (): void => {
    gkCosTerug();
    goOn?.();
  };
  const buyAll = async (): Promise<void> => {
    let bought = true;
    for (const { cat, item } of list) bought = (await koopCos(cat, item.id)) && bought;
    geluid.ui(bought ? 'koop' : 'nee');
    redrawPanel();
    goOn?.();
  };
  const buttons: LockButton[] = [
    {
      tekst: `↺ ${gkT('Niet kopen, terugzetten', 'Don’t buy, put back', 'Nicht kaufen, zurücksetzen', 'No comprar, volver')}`,
      doe: putBack,
    },
  ];
  if (enough) {
    buttons.unshift({
      tekst: `✓ ${gkT('Koop alles', 'Buy all', 'Alles kaufen', 'Comprar todo')} · ${all}`,
      doe: () => void buyAll(),
    });
  }
  gkSlotVenster(
    gkT('Nog niet van jou', 'Not yours yet', 'Noch nicht deins', 'Aún no es tuyo'),
    [
      ...list.map(({ cat, item }) => ({ ok: false, tekst: line(cat, item) })),
      {
        ok: enough,
        tekst: gkT(
          `Samen ${all} tokens · jij hebt er ${have}`,
          `Total ${all} tokens · you have ${have}`,
          `Zusammen ${all} Tokens · du hast ${have}`,
          `Total ${all} tokens · tienes ${have}`,
        ),
        bar: enough ? undefined : { nu: saldo, doel: total, eenh: 'tokens', told: true },
      },
    ],
    buttons,
    { tekst: gkT('Later', 'Later', 'Später', 'Luego'), doe: putBack },
  );
}

let timer: ReturnType<typeof setTimeout> | undefined;

export function removeBar(): void {
  clearTimeout(timer);
  el('gk-gx-koop')?.remove();
}

/** The bar stands at the foot of the garage, where it covers neither the car nor the looks. */
function showBar(stays: number, klasse: string, ...content: (Node | string)[]): void {
  removeBar();
  document
    .querySelector('#mp-garage .m-onder')
    ?.prepend(make('div', { id: 'gk-gx-koop', klasse, attr: { role: 'status' } }, ...content));
  timer = setTimeout(removeBar, stays);
}

/** Offers the look that was just put on. */
function balk(cat: string, item: CosmeticItem): void {
  const name = __t(item.naam);
  const shownAt = performance.now();
  const buy = async (): Promise<void> => {
    // It may have come up right under the finger that chose the look.
    if (performance.now() - shownAt < SAME_TAP) return;
    removeBar();
    const bought = await koopCos(cat, item.id);
    geluid.ui(bought ? 'koop' : 'nee');
    if (bought) {
      srMelding(`✓ ${name}${gkT(' is van jou', ' is yours', ' gehört dir', ' es tuyo')}`);
    }
    redrawPanel();
  };
  showBar(
    OFFER_STAYS,
    '',
    make(
      'span',
      {},
      make('span', { klasse: 'naam', tekst: `${name} · ` }),
      make('b', { tekst: `${tnGetal(item.prijs)} ` }, coin()),
    ),
    makeButton({
      klasse: 'plaat',
      tekst: `🛒 ${gkT('Koop nu', 'Buy now', 'Jetzt kaufen', 'Comprar')}`,
      onClick: () => void buy(),
    }),
  );
}

function balkTekort(item: CosmeticItem, short: number): void {
  const missing = gkT('nog ', 'need ', 'noch ', 'faltan ') + tnGetal(short);
  showBar(SHORTAGE_STAYS, 'tekort', `${__t(item.naam)} · ${tokens(item.prijs)} · ${missing}`);
}

/** Puts one category back to what the player owns. */
function terugZetten(cat: string): void {
  const previous = keuze.cosEigen?.[cat];
  cosKeuze()[cat] = previous && heeftCos(cat, previous) ? previous : lookItems(cat)[0].id;
  bewaarKeuze();
}

function shortageWindow(cat: string, item: CosmeticItem): void {
  const have = tnGetal(credits.saldo);
  const short = tnGetal(item.prijs - credits.saldo);
  gkSlotVenster(
    gkT(
      'Nog niet genoeg tokens',
      'Not enough tokens yet',
      'Noch nicht genug Tokens',
      'Aún no tienes suficientes tokens',
    ),
    [
      {
        ok: false,
        tekst: line(cat, item),
        bar: { nu: credits.saldo, doel: item.prijs, eenh: 'tokens' },
      },
      {
        ok: false,
        tekst: gkT(
          `Je hebt ${have} tokens, je komt er ${short} tekort. Je kunt het nu wel bekijken, houden kan pas als je het koopt.`,
          `You have ${have} tokens, you are ${short} short. You can look at it now, but you can only keep it once you buy it.`,
          `Du hast ${have} Tokens, es fehlen ${short}. Anschauen geht, behalten erst nach dem Kauf.`,
          `Tienes ${have} tokens, te faltan ${short}. Puedes verlo, pero solo lo guardas si lo compras.`,
        ),
      },
    ],
    [
      {
        tekst: `👀 ${gkT('Even bekijken', 'Just looking', 'Nur anschauen', 'Solo mirar')}`,
        doe: () => {},
      },
      {
        tekst: `↺ ${gkT('Terugzetten', 'Put back', 'Zurücksetzen', 'Volver')}`,
        doe: () => terugZetten(cat),
      },
    ],
  );
}

/** Looks whose price the player has already heard to be too high, this visit. */
const told = new Set<string>();

/** What follows the tap on a look: an offer, or what is missing; each shortage is told once. */
export function afterTap(cat: string, item: CosmeticItem): void {
  const key = `${cat}:${item.id}`;
  const short = item.prijs - credits.saldo;
  removeBar();
  if (heeftCos(cat, item.id)) return;
  if (short <= 0) {
    balk(cat, item);
    return;
  }
  if (told.has(key)) return;
  told.add(key);
  if (store.read(TOLD_KEY) === null) {
    store.write(TOLD_KEY, '1');
    shortageWindow(cat, item);
  } else {
    balkTekort(item, short);
  }
}
