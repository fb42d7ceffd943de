/** The showroom: every car, the one that is being looked at, and how to get it. */
import { gkDirectPrijs, gkDirectUitleg } from '../../career/carprices';
import { koopCos } from '../../career/cosmetics';
import { gkAutoMag, magType } from '../../career/garagecar';
import { gkEdel } from '../../career/gems';
import {
  lookAtCar,
  shownCar,
  showroomGroups,
  srGekozen,
  stopLooking,
  takeShownCar,
} from '../../career/showroom';
import { autoSlot, sterrenTotaal } from '../../career/stars';
import { tnAutoNaam, tnGetal, tnT } from '../../career/texts';
import { autoSpecs, pk } from '../../career/tuning';
import { credits } from '../../career/wallet';
import { embleemDataUrl } from '../../cars/badges/emblems';
import { merkVan } from '../../cars/base/makes';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { CAR_TYPES } from '../../data/cartypes';
import { VOERTUIGEN } from '../../data/specialcars';
import { geluid } from '../../sound/sound';
import { coin, el, make, makeButton, redraw } from '../base/dom';
import type { LockButton } from '../base/lock';
import { redrawPanel, toonMenu } from '../base/menu';
import { gkNaarMenu } from '../career/tomenu';
import { placeAside } from '../studio/aside';
import { buildPreview } from '../studio/carpreview';
import { buyDirectly, gkAutoSlotVenster } from './carlock';
import { srMelding } from './toast';

/** Every bought car drives alike, which is no reason to want it. */
const SAME_AS_THE_GT = /\s*Rijdt precies als de GT[^.]*\./;

/**
 * Pictures that were already made, kept for as long as the page lives. The list, the card and the
 * menu line are redrawn often, and each car's emblem is then looked up here instead of being made
 * again.
 */
const emblems = new Map<string, string>();
function emblem(type: string, size: number): HTMLElement {
  // The size is part of the key, because the same car is asked for at 160 on the card and at 96 in
  // its row; with the type alone, whichever came first would serve both.
  const key = `${type} ${size}`;
  let src = emblems.get(key);
  if (!src) emblems.set(key, (src = embleemDataUrl(type, size)));
  return make('img', { klasse: 'sr-embleem', attr: { src, alt: '' } });
}

/**
 * A car without an entry in VOERTUIGEN gets GRATIS. The fallback sits inside the call to __t, so
 * it is translated like the other labels.
 */
const label = (type: string): string => __t(ownValue(VOERTUIGEN, type)?.label ?? 'GRATIS');

/**
 * The text of a special car goes before the one in CAR_TYPES. The sentence about the GT is cut out
 * before translation, so __t is handed the shortened Dutch text. The advice to buy first is added
 * only when the stars are there and the car isn't owned yet.
 */
function blurb(type: string): string {
  const text = (ownValue(VOERTUIGEN, type) ?? CAR_TYPES[type]).kort;
  const own = __t(text.replace(SAME_AS_THE_GT, ''));
  // Who still misses stars reads what comes first below.
  return gkAutoMag(type) || autoSlot(type) !== null
    ? own
    : `${own}${__t(' Eerst kopen, dan kun je ermee racen.')}`;
}

/**
 * Pairs of name and value, in the order in which heroCard lists them. The names are translated at
 * each call, which is why this is a function of the type and not a fixed table. A missing price
 * and a price of 0 both read as free.
 */
const FIGURES = (type: string): [naam: string, waarde: string][] => {
  const s = autoSpecs(type);
  const price = ownValue(VOERTUIGEN, type)?.prijs;
  return [
    ['PP', String(s.pp)],
    [tnT('Vermogen'), `${s.pk} ${__t('pk')}`],
    [__t('Topsnelheid'), `${s.top} ${__t('km/u')}`],
    ['0-200', `${tnGetal(s.nul100)} s`],
    [__t('Remweg 200-0'), `${s.remweg} m`],
    [__t('Grip'), `${tnGetal(s.grip)} g`],
    [tnT('Gewicht'), `${tnGetal(s.kg)} kg`],
    [__t('Waarde'), price ? `${tnGetal(price)} 🪙` : __t('gratis')],
  ];
};

/** What the car is good at, at a glance. */
const strengths = (type: string): HTMLElement => {
  // The bars are shares from 0 to 1 of the full width, not percentages.
  const { snelheid, sprint, grip, offroad } = CAR_TYPES[type].bars;
  const rows: readonly [naam: string, share: number][] = [
    [__t('Topsnelheid'), snelheid],
    [__t('Acceleratie'), sprint],
    [__t('Bochtengrip'), grip],
    [__t('Op gras'), offroad],
  ];
  // Screen readers skip the whole block, names included. The figures that heroCard puts below it
  // are not hidden from them.
  return make(
    'div',
    { klasse: 'wp-balken sr-balken', attr: { 'aria-hidden': 'true' } },
    ...rows.map(([naam, share]) => {
      // A share of 0.734 becomes a width of 73%; the rounding keeps the style to whole
      // percentages.
      const filled = make('i');
      filled.style.width = `${Math.round(100 * share)}%`;
      return make('div', {}, make('small', { tekst: naam }), make('span', {}, filled));
    }),
  );
};

/** What a car still asks for, as a short text on its row and its card. */
function status(type: string): { tekst: string; ok: boolean } {
  // The star lock is tested first and so wins over price and ownership. Only when it is null do
  // the price and then the ownership decide: no price is free, an owned car gets its tick, and
  // what is left shows the price with a lock.
  const slot = autoSlot(type);
  if (slot !== null) return { tekst: `🔒 ${slot}`, ok: false };
  const price = ownValue(VOERTUIGEN, type)?.prijs;
  if (!price) return { tekst: __t('gratis'), ok: true };
  if (gkAutoMag(type)) return { tekst: `✓ ${__t('in bezit')}`, ok: true };
  return { tekst: `🔒 ${tnGetal(price)}${__t(' tokens')}`, ok: false };
}

/** The focus goes to what gets the shown car: buying it, or else choosing it. */
function focusWay(): void {
  // The selector passes over a buy button that is disabled and a direct button marked stil, so the
  // focus never lands on a purchase the player can't pay for. buyCarButton and directButton set
  // those marks, and a change to either has to be followed here. preventScroll leaves the list
  // where it was.
  const buy = document.querySelector<HTMLElement>('.sr-koop:enabled, .gk-sr-direct:not(.stil)');
  (buy ?? document.querySelector<HTMLElement>('.sr-kies'))?.focus({ preventScroll: true });
}

/**
 * Buys the car and reports the outcome by sound, and by a message when it worked.
 */
async function buy(type: string, button: HTMLButtonElement): Promise<void> {
  // Disabled before the wait, so that a second click can't start another purchase while the first
  // is still running.
  button.disabled = true;
  const bought = await koopCos('auto', type);
  geluid.ui(bought ? 'koop' : 'nee');
  if (bought) {
    const name = tnAutoNaam(type);
    srMelding(
      gkT(`✓ ${name} gekocht`, `✓ ${name} bought`, `✓ ${name} gekauft`, `✓ ${name} comprado`),
    );
  }
  // This runs after a failed purchase as well, because nothing in this function enables the button
  // again. The focus is moved only after the redraw, so that it looks for a button in the new
  // state of the panel.
  redrawPanel();
  if (bought) focusWay();
}

/** The button that buys a car whose stars are there. */
function buyCarButton(type: string): HTMLElement | null {
  // No button for a car that is free, already owned or still short of stars. The last case belongs
  // to directButton, which asks for the opposite answer from autoSlot, so a card never has both.
  const price = ownValue(VOERTUIGEN, type)?.prijs;
  if (!price || gkAutoMag(type) || autoSlot(type) !== null) return null;
  // What is still missing, zero or below when there is enough. With a price of 500 and a balance
  // of 320 it is 180, and the button reads that 180 more tokens are needed; with a balance of
  // exactly 500 it is 0 and the car can be bought.
  const short = price - credits.saldo;
  const button = makeButton({
    klasse: 'plaat sr-koop',
    tekst:
      short > 0
        ? `${__t('Nog ')}${tnGetal(short)}${__t(' tokens nodig')}`
        : `${__t('Koop voor ')}${tnGetal(price)}${__t(' tokens')}`,
    attr: { 'data-k': 'koop' },
  });
  // focusWay relies on this too: it takes this button only while it is enabled.
  button.disabled = short > 0;
  button.addEventListener('click', () => void buy(type, button));
  return button;
}

/** The button that buys a car together with the stars that it still misses. */
function directButton(type: string): HTMLElement | null {
  // A null slot means that no stars are missing, and then buyCarButton takes over.
  if (autoSlot(type) === null) return null;
  const price = gkDirectPrijs(type);
  // This holds for the moment of drawing and settles only the look and the text. The balance is
  // shown in the small print just when it falls short.
  const enough = credits.saldo >= price;
  const have = tnGetal(credits.saldo);
  const left = gkT(
    ` · je hebt er ${have}`,
    ` · you have ${have}`,
    ` · du hast ${have}`,
    ` · tienes ${have}`,
  );
  // A button the player can't afford is only marked stil and not disabled, since a click on it
  // still has to open the lock window.
  return makeButton(
    {
      klasse: `plaat gk-sr-direct${enough ? '' : ' stil'}`,
      attr: { 'data-k': 'direct' },
      // The balance is read again at the click, because it may have changed since the button was
      // drawn. The price is still the one that was drawn.
      onClick: () => {
        // The focus waits until buyDirectly is done, so that it goes by the buttons that are there
        // afterwards.
        if (credits.saldo >= price) void buyDirectly(type).then(focusWay);
        else gkAutoSlotVenster(type);
      },
    },
    make(
      'span',
      { klasse: 'p-tekst' },
      make(
        'span',
        {
          tekst: `🛒 ${gkT('Direct kopen: ', 'Buy now: ', 'Sofort kaufen: ', 'Comprar ya: ')}`,
        },
        make('b', { tekst: tnGetal(price) }),
        __t(' tokens'),
      ),
      make('small', { tekst: gkDirectUitleg(type) + (enough ? '' : left) }),
    ),
  );
}

/**
 * Tells which stars the car asks for, and adds what it costs after that. The second sentence is
 * left out for a car that is owned or has no price, since the stars are then all it needs.
 */
function starLine(type: string): HTMLElement | null {
  const slot = autoSlot(type);
  if (slot === null) return null;
  const stars = sterrenTotaal();
  // Undefined for an owned car, which makes the text in then empty. The 0 that price falls back to
  // is therefore never shown.
  const toBuy = gkAutoMag(type) ? undefined : ownValue(VOERTUIGEN, type)?.prijs;
  const price = tnGetal(toBuy ?? 0);
  const then = toBuy
    ? gkT(
        ` Daarna kun je hem kopen voor ${price} tokens.`,
        ` Then you can buy it for ${price} tokens.`,
        ` Danach kannst du es für ${price} Tokens kaufen.`,
        ` Después puedes comprarlo por ${price} tokens.`,
      )
    : '';
  return make('p', {
    klasse: 'sr-ster',
    tekst:
      gkT(
        `🔒 Speel deze auto vrij met ${slot} (je hebt er ${stars}).`,
        `🔒 Unlock this car with ${slot} (you have ${stars}).`,
        `🔒 Spiele dieses Auto mit ${slot} frei (du hast ${stars}).`,
        `🔒 Desbloquea este coche con ${slot} (tienes ${stars}).`,
      ) + then,
  });
}

/** Everything about the car that is shown. */
function heroCard(type: string): HTMLElement {
  // The underscore keeps this from hiding the imported make, which builds the whole card below.
  const make_ = merkVan(type);
  const { ok, tekst } = status(type);
  // Only cars in VOERTUIGEN get a chip with their status. For the others label already says
  // GRATIS, and a second chip would mostly repeat it.
  const special = Object.hasOwn(VOERTUIGEN, type);
  // Parts that don't apply are handed to make as false or null: the chip of the player's own car,
  // the line about stars and the two buttons.
  return make(
    'section',
    { klasse: 'sr-kaart' },
    make(
      'header',
      {},
      emblem(type, 160),
      make(
        'div',
        {},
        make('small', { tekst: `${make_.naam} · ${__t(make_.slogan).toUpperCase()}` }),
        make('h3', { tekst: tnAutoNaam(type) }),
      ),
    ),
    make(
      'p',
      { klasse: 'sr-chips' },
      type === srGekozen() && make('span', { klasse: 'jouw', tekst: `● ${__t('JOUW AUTO')}` }),
      make('span', { tekst: label(type) }),
      special && make('span', { klasse: ok ? 'ok' : 'dicht', tekst: tekst }),
    ),
    make('p', { klasse: 'sr-kort', tekst: blurb(type) }),
    strengths(type),
    make(
      'dl',
      { klasse: 'sr-specs' },
      ...FIGURES(type).map(([naam, waarde]) =>
        make('div', {}, make('dt', { tekst: naam }), make('dd', { tekst: waarde })),
      ),
    ),
    make('p', {
      klasse: 'm-klein',
      tekst: __t('Met jouw upgrades, zoals je in een race rijdt.'),
    }),
    starLine(type),
    buyCarButton(type),
    directButton(type),
  );
}

/**
 * One row of the radio group. The checked row is the car being looked at, which need not be the
 * player's own; that one carries the class jouw and its own text. Only the shown row has tabindex
 * 0, so the Tab key stops once in the list instead of at every car.
 */
function carRow(type: string): HTMLElement {
  const { ok, tekst } = status(type);
  const shown = type === shownCar();
  const own = type === srGekozen();
  return makeButton(
    {
      klasse: `sr-rij${shown ? ' on' : ''}${own ? ' jouw' : ''}`,
      attr: {
        role: 'radio',
        'aria-checked': String(shown),
        tabindex: shown ? '0' : '-1',
        'data-k': type,
        'data-auto': type,
      },
      // A click only looks at the car. Making it the player's own goes through srBevestig.
      onClick: () => viewCar(type),
    },
    emblem(type, 96),
    make(
      'span',
      {},
      make('b', { tekst: tnAutoNaam(type) }),
      make('small', { tekst: `${label(type)} · ${pk(type)} ${__t('pk')}` }),
    ),
    make(
      'em',
      { klasse: ok ? 'ok' : '' },
      own && make('span', { tekst: `● ${__t('JOUW AUTO')} ` }),
      tekst,
    ),
  );
}

/** Shows a car without choosing it. The panel answers at once; the car follows when it is built. */
export function viewCar(type: string): void {
  // This has to come first: tekenShowroom asks shownCar which car to draw, and would otherwise
  // draw the previous one.
  lookAtCar(type);
  geluid.ui('kies');
  redrawPanel();
  buildPreview();
}

/** Opens the showroom on a car, ready to be taken or bought. */
export function showCar(type: string): void {
  // The order counts. The menu has to be open before its list can be drawn, the row gets its class
  // on in that drawing, and only then can it be found and scrolled to the middle. The focus comes
  // last and doesn't scroll, so the row stays in view.
  gkNaarMenu('showroom');
  viewCar(type);
  el('sr-lijst')?.querySelector('.on')?.scrollIntoView({ block: 'center' });
  focusWay();
}

/** What the player has to open cars with. */
const riches = (): HTMLElement =>
  make(
    'p',
    { klasse: 'gk-sr-ster' },
    make(
      'span',
      { tekst: `⭐ ${gkT('Jij hebt ', 'You have ', 'Du hast ', 'Tienes ')}` },
      make('b', { tekst: tnGetal(sterrenTotaal()) }),
      ` ${gkT('sterren', 'stars', 'Sterne', 'estrellas')}`,
    ),
    make(
      'span',
      { tekst: '💎 ' },
      make('b', { tekst: tnGetal(gkEdel().n) }),
      gkEdel().n === 1
        ? gkT(' gem', ' gem', ' Edelstein', ' gema')
        : gkT(' gems', ' gems', ' Edelsteine', ' gemas'),
    ),
    make('span', {}, make('b', { tekst: `${tnGetal(credits.saldo)} ` }), coin()),
  );

/**
 * Lays out the empty places only. tekenShowroom finds them by their ids and fills them, so it can
 * run again and again without building the frame anew.
 */
export function fillShowroom(panel: HTMLElement): void {
  panel.append(
    make('div', { id: 'sr-held' }),
    make(
      'h3',
      { klasse: 'pk-label', tekst: __t("Alle auto's") },
      make('small', { tekst: __t('tik om te bekijken') }),
    ),
    make('div', { id: 'sr-ster' }),
    make('div', { id: 'sr-lijst', attr: { role: 'radiogroup', 'aria-label': __t("Auto's") } }),
  );
}

/** Draws the showroom for the car that is shown. */
export function tekenShowroom(): void {
  // The list stands for the whole panel: without it the showroom isn't on the page and there is
  // nothing to draw.
  const list = el('sr-lijst');
  if (!list) return;
  const type = shownCar();
  placeAside('sr-links', heroCard(type), el('sr-held'));
  el('sr-ster')?.replaceChildren(riches());
  // Each group gives its heading followed by its rows, all flattened into one run of children, so
  // the single radio group spans every heading.
  redraw(
    list,
    ...showroomGroups().flatMap(({ naam, ids }) => [
      make('h4', { tekst: __t(naam) }),
      ...ids.map(carRow),
    ]),
  );
  // The choose button stands in the foot and not in the list, so it has to be brought up to date
  // separately.
  drawChoose(type);
}

/**
 * Gives the choose button its text, which showroomFoot leaves out. The cases go from certain to
 * locked: the player's own car, one that may be taken, one that lacks stars and shows its direct
 * price, and one that only has to be bought. The class stil changes the look alone; a click still
 * reaches srBevestig, which explains the refusal.
 */
function drawChoose(type: string): void {
  const button = document.querySelector<HTMLElement>('.sr-kies');
  if (!button) return;
  button.classList.toggle('stil', !magType(type));
  button.textContent =
    type === srGekozen()
      ? `✓ ${__t('Dit is je auto · terug')}`
      : magType(type)
        ? __t('✓ Kies deze auto')
        : autoSlot(type) !== null
          ? `🛒 ${gkT('Kopen · ', 'Buy · ', 'Kaufen · ', 'Comprar · ')}${tnGetal(gkDirectPrijs(type))} 🪙`
          : __t('Eerst kopen');
}

/** Makes the shown car the player's own, and goes to the menu or on to the garage. */
function srBevestig(toGarage: boolean): void {
  // The type and fresh are settled before takeShownCar, because taking the car makes it the chosen
  // one and the comparison would then no longer tell a new car from the old.
  const type = shownCar();
  const fresh = type !== srGekozen();
  // On a refusal the player stays in the showroom. Missing stars open the lock window, where there
  // is something to do about them; otherwise a short message is enough.
  if (!takeShownCar()) {
    geluid.ui('nee');
    if (autoSlot(type) !== null) gkAutoSlotVenster(type);
    else srMelding(__t('Eerst kopen'));
    return;
  }
  geluid.ui('toepassen');
  toonMenu(toGarage ? 'garage' : 'hoofd');
  // With a new car one goes on to the race, not back to the showroom.
  if (fresh && !toGarage) el('btn-naar-circuits')?.focus({ preventScroll: true });
  // The garage message goes before the other two, so it also appears when the car was already the
  // player's own.
  const name = tnAutoNaam(type);
  srMelding(
    toGarage
      ? gkT(
          `🔧 Je tunet nu de ${name}`,
          `🔧 You are tuning the ${name}`,
          `🔧 Du tunst jetzt: ${name}`,
          `🔧 Ahora preparas: ${name}`,
        )
      : fresh
        ? gkT(`✓ ${name} gekozen`, `✓ ${name} chosen`, `✓ ${name} gewählt`, `✓ ${name} elegido`)
        : gkT(
            `✓ Je rijdt met de ${name}`,
            `✓ You drive the ${name}`,
            `✓ Du fährst: ${name}`,
            `✓ Conduces: ${name}`,
          ),
  );
}

/**
 * Both buttons take the shown car first, so adjusting the looks is refused as well for a car that
 * can't be taken.
 */
export const showroomFoot = (): HTMLElement[] => [
  makeButton({
    klasse: 'sr-tunen plaat stil',
    tekst: `🎨 ${__t('Uiterlijk aanpassen')}`,
    onClick: () => srBevestig(true),
  }),
  makeButton({ klasse: 'sr-kies plaat', onClick: () => srBevestig(false) }),
];

/** Leaving without choosing puts the player's own car back. */
export function leaveShowroom(): void {
  // The look has to end before the preview is built, or it would be built for the car that was
  // only being viewed.
  stopLooking();
  buildPreview();
}

/** The way from a lock window to another car. */
export const showroomButton = (): LockButton => ({
  tekst: `🚗 ${gkT('Andere auto', 'Other car', 'Anderes Auto', 'Otro coche')}`,
  doe: () => gkNaarMenu('showroom'),
});

/** The car with which the player races, at the foot of the menu. */
export function werkMenuAutoBij(): void {
  // The line is missing on pages without this menu, and then nothing is done.
  const line = el('m-jouwauto');
  if (!line) return;
  const type = srGekozen();
  line.replaceChildren(
    emblem(type, 96),
    make(
      'span',
      {},
      make('small', { tekst: tnT('Jouw auto') }),
      make('b', { tekst: tnAutoNaam(type) }),
    ),
  );
  // Shown only after it has been filled, so it is never seen empty.
  line.hidden = false;
}
