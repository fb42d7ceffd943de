/** The garage: every look can be tried on at once, and bought when one wants to keep it. */
import {
  catBeschikbaar,
  cosCats,
  cosItem,
  cosKeuze,
  gkCosEigenBij,
  gkCosNietBezit,
  heeftCos,
  icoon,
  koopCos,
  lookItems,
  schoonKenteken,
  zeldzaamheid,
} from '../../career/cosmetics';
import { raceType } from '../../career/garagecar';
import { tnAutoNaam, tnGetal } from '../../career/texts';
import { credits } from '../../career/wallet';
import { guarded } from '../../core/base/guard';
import { bewaarKeuze, CAR_COLORS, changeSettings, keuze } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { COSMETICA, type CosmeticItem } from '../../data/cosmetics';
import { GARAGE_GROEPEN, GARAGE_SAMEN, GARAGE_SUB, GARAGE_TEGELNAAM } from '../../data/garage';
import { tekenRecordsHTML } from '../../race/rules/records';
import { geluid } from '../../sound/sound';
import { markeer } from '../base/choice';
import { coin, el, make, makeButton, mustFind, redraw } from '../base/dom';
import { redrawPanel, toonMenu } from '../base/menu';
import { showChange } from '../studio/carpreview';
import { focusOf, garageFocus, garageStudio } from '../studio/studioview';
import { afterTap, removeBar } from './checkout';
import { swatch } from './swatches';
import { srMelding } from './toast';
import { workshop } from './tuningchoice';
import { tekenGarageSneller } from './workshop';

/** A typed plate text shows on the car this long after the last key (ms). */
const TYPING = 350;

/** The open tile, or null for all of them. */
let garageCat: string | null = null;

const catName = (cat: string): string => __t(ownValue(COSMETICA, cat)?.naam ?? cat);
/**
 * The tile's own name goes first, then the name of the category; a category known to neither list
 * shows its bare id.
 */
const tileName = (cat: string): string =>
  __t(ownValue(GARAGE_TEGELNAAM, cat) ?? ownValue(COSMETICA, cat)?.naam ?? cat);
/**
 * Reads the current choice, which may be a look that is only being tried on. Whether it is owned
 * has to be asked with heeftCos.
 */
const chosen = (cat: string): CosmeticItem => cosItem(cat, cosKeuze()[cat]);
const tokens = (n: number): string => `${tnGetal(n)}${__t(' tokens')}`;
/**
 * One tile can stand for several categories that open as one page. A category without an entry
 * stands for itself alone.
 */
const together = (cat: string): readonly string[] => ownValue(GARAGE_SAMEN, cat) ?? [cat];

/**
 * Opens a tile, or goes back to all of them with null. garageCat has to be set before the redraw,
 * because drawing reads it to choose between the tiles and the open part.
 */
function open(cat: string | null): void {
  // Kept before garageCat is overwritten; it is needed below to find the tile that was left.
  const last = garageCat;
  garageCat = cat;
  workshop.inGarage = false;
  garageFocus(cat ? focusOf(cat) : 'overzicht', cat);
  redrawPanel();
  document.querySelector('#mp-garage .m-inhoud')?.scrollTo(0, 0);
  // Focus moves only on the way back from an open tile. Opening one, or asking for the overview
  // while it already shows, ends here.
  if (cat || !last) return;
  // Keys go on from the part that was open.
  const from = document.querySelector<HTMLElement>(`[data-k="tegel ${last}"]`);
  // Without preventScroll the browser could scroll to the tile and undo the jump to the top made
  // just before.
  from?.focus({ preventScroll: true });
}

/** Tries a look on. */
function tryOn(cat: string, item: CosmeticItem): void {
  // The look goes into the choice without a check on ownership, since trying on is free. The call
  // to afterTap at the end is what brings up the offer or the shortage.
  cosKeuze()[cat] = item.id;
  geluid.ui('toepassen');
  bewaarKeuze();
  showChange(cat);
  garageFocus(focusOf(cat), garageCat);
  srMelding(`✓ ${catName(cat)}: ${__t(item.naam)}`);
  afterTap(cat, item);
}

/**
 * Paint is an ordinary setting and not an item with a price, so this path has no ownership check
 * and no offer afterwards.
 */
function chooseColour(colour: string): void {
  geluid.ui('toepassen');
  changeSettings({ kleur: colour });
  showChange('finish');
  srMelding(`✓ ${__t('Nieuwe kleur toegepast')}`);
}

/** The ten paints as a group of round buttons. */
function drawColours(group: Element): void {
  // The buttons are made only while the group is empty. Later draws of the same group just move
  // the mark; without this test each draw would add the whole row again.
  if (!group.childElementCount) {
    group.append(
      ...CAR_COLORS.map((colour) => {
        const button = makeButton({
          klasse: 'g-kleur',
          attr: { role: 'radio', 'data-kleur': colour, 'aria-label': `${__t('Kleur ')}${colour}` },
          onClick: () => chooseColour(colour),
        });
        // The stylesheet gets the paint through this property, so one class serves all the
        // colours.
        button.style.setProperty('--lak', colour);
        return button;
      }),
    );
  }
  markeer(group, (k) => k.dataset.kleur === keuze.kleur);
}

/**
 * A new, filled group for the colour section of an open tile. It is separate from the lasting one
 * with the id pk-colors, which drawGarage updates.
 */
const colourGroup = (): HTMLElement => {
  const group = make('div', {
    klasse: 'g-kleuren',
    attr: { role: 'radiogroup', 'aria-label': __t('Kleur') },
  });
  drawColours(group);
  return group;
};

/** Buys something once; the button waits for the answer. */
async function buy(button: HTMLButtonElement, list: readonly [string, string][]): Promise<void> {
  // Disabled before the first await, so a second press can't start the same purchase again while
  // the first is under way.
  button.disabled = true;
  let all = true;
  // The purchases run one after another. The await stands before "&& all" on purpose: if the first
  // of two items fails, the second is still tried, and all stays false. The other way round, the
  // first failure would skip the rest.
  for (const [cat, id] of list) all = (await koopCos(cat, id)) && all;
  geluid.ui(all ? 'koop' : 'nee');
  // The bar at the foot may still offer the very look that was just bought here.
  removeBar();
  redrawPanel();
  // Looked up after the redraw, so that the class lands on the balance that is now on the page.
  if (all) document.querySelector('.g-beurs b')?.classList.add('flits');
}

/** A button that buys, or one that says how much is missing. */
function buyButton(price: number, name: string, list: readonly [string, string][]): HTMLElement {
  // What is missing: a price of 300 with 220 tokens gives 80, so the button is disabled and names
  // those 80. With 300 tokens or more it is zero or negative, and the button sells.
  const short = price - credits.saldo;
  const amount = tnGetal(price);
  const missing = tnGetal(short);
  const button = makeButton({
    klasse: `plaat g-koop${short > 0 ? ' tekort' : ''}`,
    attr: { 'data-k': `koop ${list[0]}` },
    tekst:
      short > 0
        ? gkT(
            `Nog ${missing} tokens nodig voor ${name}`,
            `${missing} more tokens needed for ${name}`,
            `Noch ${missing} Tokens nötig für ${name}`,
            `Faltan ${missing} tokens para ${name}`,
          )
        : gkT(
            `Koop ${name} voor ${amount} tokens`,
            `Buy ${name} for ${amount} tokens`,
            `${name} für ${amount} Tokens kaufen`,
            `Comprar ${name} por ${amount} tokens`,
          ),
  });
  button.disabled = short > 0;
  // The button passes itself along, because buy has to disable it while the answer is awaited.
  button.addEventListener('click', () => void buy(button, list));
  return button;
}

/**
 * One look as a radio button. Only the chosen one has tabindex 0, so the Tab key enters the group
 * at that look and not at every chip. The price line tests for a price of 0 first, so a free look
 * says so instead of showing the tick of an owned one.
 */
function itemChip(cat: string, item: CosmeticItem, small: boolean): HTMLElement {
  const on = chosen(cat).id === item.id;
  const owned = heeftCos(cat, item.id);
  // Rarity follows from the price alone: a word for the label and a code for the class.
  const [rarity, code] = zeldzaamheid(item.prijs);
  return makeButton(
    {
      klasse: `g-item z-${code}${on ? ' on' : ''}${owned ? ' van-jou' : ''}`,
      attr: {
        role: 'radio',
        'aria-checked': String(on),
        tabindex: on ? '0' : '-1',
        'data-k': `${cat}:${item.id}`,
      },
      onClick: () => tryOn(cat, item),
    },
    swatch(cat, item),
    make('b', { tekst: __t(item.naam) }),
    !small && make('small', { klasse: 'g-zeld', tekst: __t(rarity) }),
    item.prijs === 0
      ? make('small', { klasse: 'g-prijs', tekst: __t('gratis') })
      : owned
        ? make('small', { klasse: 'g-prijs', tekst: '✓' })
        : make('small', { klasse: 'g-prijs', tekst: `${tnGetal(item.prijs)} ` }, coin()),
  );
}

/**
 * Kept outside plateInput, so that a field drawn anew cancels the timer its predecessor left
 * running.
 */
let typing: ReturnType<typeof setTimeout> | undefined;

/** The player's own text for the plate. */
function plateInput(): HTMLElement {
  const input = make('input', {
    attr: {
      type: 'text',
      maxlength: '8',
      autocomplete: 'off',
      spellcheck: 'false',
      'data-k': 'kenteken',
    },
  });
  // The stored text is cleaned before it is shown, by the same function that cleans what is typed.
  input.value = schoonKenteken(cosKeuze().kentekenTekst);
  // The first key replaces the text that stands there.
  input.addEventListener('click', () => input.select(), { once: true });
  // Every key updates the choice in memory at once, but saving waits for a pause. Keys at 0, 200
  // and 400 ms lead to one save, at 750 ms.
  input.addEventListener('input', () => {
    const cos = cosKeuze();
    cos.kentekenTekst = schoonKenteken(input.value);
    // Typing also selects the player's own plate, so the text doesn't stay unseen behind another
    // plate.
    if (cos.kenteken !== 'eigen') cos.kenteken = 'eigen';
    clearTimeout(typing);
    typing = setTimeout(() => {
      bewaarKeuze();
      // The field is looked up again because it may have been replaced in the meantime; the cursor
      // then goes to the end, so typing can continue.
      const again = document.querySelector<HTMLInputElement>('.g-tekst input');
      again?.setSelectionRange(again.value.length, again.value.length);
    }, TYPING);
  });
  return make('label', { klasse: 'g-tekst' }, make('span', { tekst: __t('Jouw tekst') }), input);
}

/** One part of an open tile: its items, and what buying the chosen one costs. */
function section(cat: string, nr: number): HTMLElement {
  // Colour has no looks to list or buy, so it leaves before the lookups below, which expect a
  // cosmetic item.
  if (cat === 'kleur') {
    return make(
      'section',
      {},
      make(
        'h3',
        { klasse: 'pk-label', tekst: __t('Kleur') },
        make('small', { tekst: __t('tik een kleur') }),
      ),
      colourGroup(),
    );
  }
  const item = chosen(cat);
  // The first part of a tile gets full chips. Later parts get small ones without the rarity,
  // except finish, which stays large wherever it stands.
  const small = nr > 0 && cat !== 'finish';
  return make(
    'section',
    {},
    make(
      'h3',
      { klasse: 'pk-label', tekst: catName(cat) },
      make('small', { tekst: `${__t('Nu: ')}${__t(item.naam)}` }),
    ),
    make(
      'div',
      {
        klasse: `g-items${small ? ' klein' : ''}`,
        attr: { role: 'radiogroup', 'aria-label': catName(cat) },
      },
      ...lookItems(cat).map((i) => itemChip(cat, i, small)),
    ),
    cat === 'kenteken' && plateInput(),
    !heeftCos(cat, item.id) && buyButton(item.prijs, __t(item.naam), [[cat, item.id]]),
  );
}

function tile(cat: string): HTMLElement {
  const can = catBeschikbaar(cat);
  const item = chosen(cat);
  // The lock covers everything under the tile: it shows if even one part in it is worn unpaid,
  // although the tile's own category may be owned. Colour is passed over because it is never
  // bought.
  const tried = together(cat).some((c) => c !== 'kleur' && !heeftCos(c, chosen(c).id));
  // The first look of a category counts as the standard one; anything else marks the tile as
  // changed. Unlike the lock, this looks at the tile's own category only.
  const changed = item.id !== lookItems(cat)[0].id;
  const sign = make('span', { klasse: 'g-icoon', attr: { 'aria-hidden': 'true' } });
  // The icon comes as markup text, so it is set as HTML.
  sign.innerHTML = icoon(cat);
  const button = makeButton(
    {
      klasse: `g-tegel${can && changed ? ' anders' : ''}`,
      attr: { 'data-k': `tegel ${cat}` },
      onClick: () => open(cat),
    },
    sign,
    make(
      'span',
      {},
      make('b', { tekst: tileName(cat) }),
      make('small', {
        tekst: can
          ? __t(item.naam)
          : gkT(
              'kan niet op deze auto (eigen carrosserie)',
              'not for this car (own body)',
              'nicht für dieses Auto (eigene Karosserie)',
              'no para este coche (carrocería propia)',
            ),
      }),
    ),
    can && tried && make('i', { klasse: 'g-slot', tekst: '🔒' }),
  );
  // The tile stays in view with the reason as its text, but can't be opened for this car.
  button.disabled = !can;
  return button;
}

const overview = (): HTMLElement[] => {
  const times = make('div', { klasse: 'g-tijden' });
  // The element exists before its contents are drawn, so it keeps its place in the page whatever
  // happens inside the callback.
  guarded('records', () => {
    times.innerHTML = tekenRecordsHTML();
  });
  // Categories in GARAGE_SUB get no tile of their own here.
  return [
    ...GARAGE_GROEPEN.flatMap(({ naam, cats }) => [
      make('h3', { klasse: 'pk-label', tekst: __t(naam) }),
      make('div', { klasse: 'g-tegels' }, ...cats.filter((c) => !GARAGE_SUB.has(c)).map(tile)),
    ]),
    make('h3', { klasse: 'pk-label', tekst: __t('Mijn tijden') }),
    times,
  ];
};

/**
 * The position in the list reaches section as its number, and that decides which parts are drawn
 * small.
 */
const openTile = (cat: string): HTMLElement[] => [
  makeButton({
    klasse: 'g-terug',
    tekst: `← ${__t('Terug naar alle onderdelen')}`,
    attr: { 'data-k': 'terug' },
    onClick: () => open(null),
  }),
  ...together(cat).map(section),
];

/** What is worn in all, as far as it was paid for. */
const buildValue = (): number =>
  cosCats()
    .map((cat) => [cat, chosen(cat)] as const)
    .filter(([cat, item]) => heeftCos(cat, item.id))
    .reduce((sum, [, item]) => sum + item.prijs, 0);

function note(count: number, total: number): string {
  if (count === 0) {
    return __t(
      'Alles wat je gekozen hebt is van jou. Lak, velgen en stickers maken je niet sneller.',
    );
  }
  const price = tnGetal(total);
  // Singular and plural are chosen for each language; in German the whole clause changes with the
  // number.
  const one = count === 1;
  return gkT(
    `Je probeert ${count} ${one ? 'onderdeel' : 'onderdelen'} uit die je nog niet hebt (${price} tokens). Bekijken mag, maar in de race rijd je alleen met wat je gekocht hebt.`,
    `You are trying ${count} ${one ? 'part' : 'parts'} that you don’t own yet (${price} tokens). Looking is free, but you race only with what you bought.`,
    `Du probierst ${count} ${one ? 'Teil aus, das dir noch nicht gehört' : 'Teile aus, die dir noch nicht gehören'} (${price} Tokens). Ansehen darfst du, im Rennen fährst du nur mit Gekauftem.`,
    `Estás probando ${count} ${one ? 'pieza' : 'piezas'} que aún no tienes (${price} tokens). Mirar es gratis, pero en carrera solo llevas lo que has comprado.`,
  );
}

/** Draws the shop: all tiles, or the open one. */
function tekenGarageUI(place: HTMLElement): void {
  gkCosEigenBij();
  const tried = gkCosNietBezit();
  const total = tried.reduce((sum, { item }) => sum + item.prijs, 0);
  // Offered for two looks or more, and only if the balance covers them together: looks of 200 and
  // 350 need 550 tokens, so with 500 the button stays away. A single look has a buy button in its
  // own section.
  const all = tried.length > 1 && total <= credits.saldo;
  const buyAll = makeButton({
    klasse: 'plaat g-koop',
    attr: { 'data-k': 'alles' },
    tekst: gkT(
      `Koop alles wat je probeert (${tnGetal(total)} tokens)`,
      `Buy everything you are trying (${tnGetal(total)} tokens)`,
      `Alles Ausprobierte kaufen (${tnGetal(total)} Tokens)`,
      `Comprar todo lo que pruebas (${tnGetal(total)} tokens)`,
    ),
  });
  // The list is the one read at this draw, so the press buys what the label added up.
  buyAll.addEventListener(
    'click',
    () =>
      void buy(
        buyAll,
        tried.map(({ cat, item }) => [cat, item.id]),
      ),
  );
  redraw(
    place,
    make(
      'div',
      { klasse: 'g-beurs' },
      make(
        'p',
        {},
        make('small', {
          tekst: gkT('Jouw tokens', 'Your tokens', 'Deine Tokens', 'Tus tokens'),
        }),
        make('b', { tekst: tokens(credits.saldo) }),
      ),
      make(
        'p',
        {},
        make('small', { tekst: __t('Waarde van je build') }),
        make('span', { tekst: tokens(buildValue()) }),
      ),
    ),
    ...(garageCat ? openTile(garageCat) : overview()),
    all && buyAll,
    make('p', { klasse: 'm-klein', tekst: note(tried.length, total) }),
  );
}

/**
 * Makes the empty frame once. drawGarage finds these places by id with mustFind, so this has to
 * run first and the ids must stay the same in both.
 */
export function fillGarage(panel: HTMLElement): void {
  const colours = make('div', {
    id: 'pk-colors',
    klasse: 'g-kleuren',
    attr: { role: 'radiogroup', 'aria-label': __t('Kleur') },
  });
  panel.append(
    make('div', { id: 'g-autonaam' }),
    make('div', { id: 'g-sneller' }),
    make('h3', { klasse: 'pk-label g-lak', tekst: __t('Kleur') }),
    colours,
    make('div', { id: 'pk-garage' }),
  );
}

/** Which car is being dressed, and the way to another. */
function drawCarName(place: HTMLElement): void {
  redraw(
    place,
    make(
      'p',
      {},
      make('small', { tekst: __t('Je tunet nu') }),
      make('b', { tekst: tnAutoNaam(raceType()) }),
    ),
    makeButton({
      klasse: 'btn ghost',
      tekst: `🚗 ${__t('Andere auto kiezen')}`,
      attr: { 'data-k': 'auto' },
      onClick: () => toonMenu('showroom'),
    }),
  );
}

/** Draws the garage panel. */
export function drawGarage(panel: HTMLElement): void {
  panel.classList.toggle('g-open', garageCat !== null);
  drawCarName(mustFind('g-autonaam'));
  tekenGarageSneller(mustFind('g-sneller'));
  drawColours(mustFind('pk-colors'));
  tekenGarageUI(mustFind('pk-garage'));
  // The button made by garageFoot has no text of its own; it gets it here, depending on whether a
  // tile is open.
  const ready = document.querySelector<HTMLElement>('.g-klaar');
  if (ready) {
    ready.classList.toggle('g-deel', garageCat !== null);
    ready.textContent = garageCat
      ? `✓ ${tileName(garageCat)}${__t(' klaar · terug naar onderdelen')}`
      : __t('✓ Klaar met tunen · terug naar menu');
  }
  werkZoomKnopBij();
}

/** The button over the car that shows all of it, or the part again. */
function werkZoomKnopBij(): void {
  const button = el('g-zoom');
  if (!button) return;
  const { focusDetail, uitgezoomd } = garageStudio;
  // There is nothing to zoom without an open tile, or when the part's own view is already the
  // whole car.
  button.hidden = garageCat === null || focusDetail === 'overzicht';
  // The label says what a press will do, not how the view is now.
  button.textContent = uitgezoomd
    ? `🔍 ${__t('Inzoomen op het onderdeel')}`
    : `⤢ ${__t('Hele auto bekijken')}`;
}

/**
 * One button with two steps: with a tile open it goes back to the tiles, otherwise to the main
 * menu. The choice is saved in both cases.
 */
function ready(): void {
  geluid.ui('toepassen');
  bewaarKeuze();
  if (garageCat) {
    // Taken before open(null) clears garageCat, since the message still needs the name.
    const name = tileName(garageCat);
    open(null);
    srMelding(`✓ ${name}${__t(' opgeslagen')}`);
    return;
  }
  toonMenu('hoofd');
  srMelding(`✓ ${__t('Je auto is opgeslagen')}`);
}

export const garageFoot = (): HTMLElement[] => [
  makeButton({ klasse: 'g-klaar plaat', onClick: ready }),
];

/** Wires the button over the car, once. */
export function startGarage(): void {
  mustFind('g-zoom').addEventListener('click', () => {
    // The flag turns first, because the label drawn below is read from it.
    garageStudio.uitgezoomd = !garageStudio.uitgezoomd;
    garageFocus(garageStudio.focusDetail, garageCat);
    geluid.ui('tab');
    werkZoomKnopBij();
  });
}

/** Another panel opens: the next visit begins with all tiles and the whole car. */
export function leaveGarage(): void {
  // Resets the state without the redraw and the focus move of open(null), since another panel
  // takes over. garageCat must be null before the last call, which then hides the zoom button.
  workshop.inGarage = false;
  garageCat = null;
  garageFocus('overzicht', null);
  werkZoomKnopBij();
}
