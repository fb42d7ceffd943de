/** A short explanation of each panel that sells or rewards: offered once, then behind a "?". */
import { store } from '../../core/base/storage';
import { currentLanguage, gkT } from '../../core/base/text';
import { closeBeside, el, make, makeButton } from '../base/dom';
import { currentMenu } from '../base/menu';
import { screenVisible } from '../base/screens';

/** icon, title, text */
type HelpRow = readonly [string, string, string];
/**
 * The key is the panel's name, the same one that stands after `mp-` in the id of its element.
 */
type HelpTable = Readonly<Record<string, readonly HelpRow[]>>;

/**
 * The Dutch rows, shown in this order. A panel needs an entry under the same key in both tables;
 * with only one, its help would exist in some languages and be absent in others.
 */
const GK_HULP: HelpTable = {
  garage: [
    [
      '🎨',
      'Lak, velgen, stickers',
      'Tik een onderdeel aan en kies. Je ziet het meteen op je auto.',
    ],
    ['⚡', 'Sneller worden', 'Bovenaan zie je je PP. Upgrades koop je in de Werkplaats.'],
    ['🚗', 'Andere auto', 'Met "Andere auto kiezen" wissel je naar een auto die je al hebt.'],
  ],
  showroom: [
    [
      '🔒',
      "Auto's vrijspelen",
      'Sterren haal je met podiumplekken. Genoeg sterren = de auto komt vrij.',
    ],
    ['🪙', 'Kopen', 'Betaal met tokens of gems. De prijs staat bij elke auto.'],
    ['📊', 'Vergelijken', 'Tik een auto aan voor pk, topsnelheid, 0-200 en gewicht.'],
  ],
  werkplaats: [
    ['⚙️', 'Upgrades', 'Motor, turbo, banden en meer. Elke stap maakt je auto sterker (meer PP).'],
    ['🎯', 'Waarom?', 'Hogere levels en circuits vragen een minimum PP. Hier haal je dat.'],
    ['💎', 'Duivelsmotor', 'Met gems koop je extra pk bovenop de gewone upgrades.'],
  ],
  missies: [
    ['📅', 'Elke dag nieuw', 'Drie opdrachten per dag. Klaar? Tik op Ophalen voor je tokens.'],
    ['🔥', 'Dagbeloning', 'Kom elke dag terug: de beloning wordt steeds groter.'],
  ],
  trofeeen: [
    ['🏆', 'Verzamel ze', 'Trofeeën krijg je vanzelf door te racen, te driften en stunts te doen.'],
    ['📈', 'Voortgang', 'Het balkje laat zien hoe ver je bent.'],
  ],
};

/**
 * Serves every language other than Dutch; the title and the buttons around these rows do come in
 * all four.
 */
const GK_HULP_EN: HelpTable = {
  garage: [
    ['🎨', 'Paint, wheels, stickers', 'Tap a part and choose. You see it on your car at once.'],
    ['⚡', 'Get faster', 'Your PP is at the top. You buy upgrades in the Workshop.'],
    ['🚗', 'Another car', 'With "Choose another car" you switch to one that you already own.'],
  ],
  showroom: [
    ['🔒', 'Unlocking cars', 'Podium places earn stars. Enough stars = the car is unlocked.'],
    ['🪙', 'Buying', 'Pay with tokens or gems. The price is shown with every car.'],
    ['📊', 'Comparing', 'Tap a car for its power, top speed, 0-200 and weight.'],
  ],
  werkplaats: [
    [
      '⚙️',
      'Upgrades',
      'Engine, turbo, tyres and more. Every step makes your car stronger (more PP).',
    ],
    ['🎯', 'Why?', 'Higher levels and tracks ask for a minimum of PP. You get it here.'],
    ['💎', 'Grimmox engine', 'Gems buy extra horsepower on top of the normal upgrades.'],
  ],
  missies: [
    ['📅', 'New every day', 'Three tasks a day. Done? Tap Collect for your tokens.'],
    ['🔥', 'Daily reward', 'Come back every day: the reward keeps growing.'],
  ],
  trofeeen: [
    ['🏆', 'Collect them', 'Trophies come by themselves as you race, drift and do stunts.'],
    ['📈', 'Progress', 'The bar shows how far you are.'],
  ],
};

/**
 * The panel's name follows it: the garage is kept under "gk-hulp-garage".
 */
const SEEN_KEY = 'gk-hulp-';
/**
 * Begins like the keys per panel, so no panel may be called "nooit": its answer would switch off
 * the offer everywhere.
 */
const NEVER_KEY = 'gk-hulp-nooit';
/** The panel has come in by then, and how long the offer waits for an answer (ms). */
const SETTLED = 350;
const OFFER_STAYS = 15000;

const gkHulpLijst = (panel: string): readonly HelpRow[] | undefined => {
  // Chosen on each call, so help that opens after a switch of language is in the new one.
  const table = currentLanguage() === 'nl' ? GK_HULP : GK_HULP_EN;
  // Only the table's own keys count. A name such as "constructor" would otherwise find something
  // that every object inherits.
  return Object.hasOwn(table, panel) ? table[panel] : undefined;
};

/**
 * Stops the offer for this one panel; the "?" goes on working.
 */
const answered = (panel: string): void => store.write(`${SEEN_KEY}${panel}`, '1');

/** The help of a panel goes with it. */
export function clearHelp(): void {
  el('gk-hulp-bal')?.remove();
  el('gk-hulp-kaart')?.remove();
}

/** Shows a panel's help. */
function gkHulpKaart(panel: string): void {
  const rows = gkHulpLijst(panel);
  if (!rows) return;
  // Takes away the offer and any earlier card, so that one card at most is in the page.
  clearHelp();
  const card = make(
    'dialog',
    { id: 'gk-hulp-kaart', klasse: 'kaart', attr: { 'aria-labelledby': 'gk-hulp-kop' } },
    make('h2', {
      id: 'gk-hulp-kop',
      tekst: gkT('Zo werkt het', 'How it works', 'So funktioniert es', 'Así funciona'),
    }),
    make(
      'ul',
      {},
      ...rows.map(([icon, title, text]) =>
        make(
          'li',
          {},
          make('span', { tekst: icon, attr: { 'aria-hidden': 'true' } }),
          make('div', {}, make('b', { tekst: title }), make('small', { tekst: text })),
        ),
      ),
    ),
    makeButton({
      klasse: 'btn plaat',
      tekst: gkT('Begrepen', 'Got it', 'Verstanden', 'Entendido'),
      onClick: () => card.close(),
    }),
  );
  // The button, Escape and a click beside it all end in this event, so the element is cleared up
  // in one place.
  card.addEventListener('close', () => card.remove());
  closeBeside(card, () => card.close());
  document.body.append(card);
  card.showModal();
  // Counts as answered as soon as the card shows, also when it was opened with the "?", so the
  // offer doesn't come for this panel afterwards.
  answered(panel);
}

/** Asks whether a first visitor wants the help. */
function offerHelp(panel: string): void {
  // Makes one of the three buttons. Each of them marks the panel as answered and takes the offer
  // away; `doe` is what comes on top of that, and a plain no has nothing to add.
  const answer = (tekst: string, doe?: () => void): HTMLElement =>
    makeButton({
      tekst,
      onClick: () => {
        answered(panel);
        // `offer` is declared below, which works because this is read only on a click, when it has
        // its value.
        offer.remove();
        doe?.();
      },
    });
  const offer = make(
    'aside',
    { id: 'gk-hulp-bal', attr: { role: 'status' } },
    make('p', {
      tekst: gkT(
        'Eerste keer hier? Wil je een korte uitleg?',
        'First time here? Want a quick explanation?',
        'Zum ersten Mal hier? Möchtest du eine kurze Erklärung?',
        '¿Primera vez aquí? ¿Quieres una explicación breve?',
      ),
    }),
    answer(gkT('Ja, kort', 'Yes, quickly', 'Ja, kurz', 'Sí, breve'), () => gkHulpKaart(panel)),
    answer(gkT('Nee', 'No', 'Nein', 'No')),
    answer(gkT('Nooit meer', 'Never again', 'Nie wieder', 'Nunca más'), () =>
      store.write(NEVER_KEY, '1'),
    ),
  );
  document.body.append(offer);
  // Running out of time isn't an answer: nothing is stored, so the offer returns at a later
  // opening of the panel. The timer holds this element and not the id, so it can't cut short the
  // offer of another panel, and removing it twice does no harm.
  setTimeout(() => offer.remove(), OFFER_STAYS);
}

/**
 * Gives a panel its "?" and, where that is still wanted, the offer. A panel without rows gets
 * neither.
 */
function gkHulpOpScherm(panel: string): void {
  if (!gkHulpLijst(panel)) return;
  const back = document.querySelector(`#mp-${panel} .m-terug`);
  // This runs at each opening while the panel's element stays, so a button that is already there
  // isn't added again.
  if (back && !back.parentElement?.querySelector('.gk-hulp-knop'))
    back.after(
      makeButton({
        klasse: 'gk-hulp-knop',
        tekst: '?',
        attr: { title: gkT('Uitleg', 'Help', 'Hilfe', 'Ayuda') },
        onClick: (e) => {
          // Keeps the click from also reaching the listeners on the elements around it.
          e.stopPropagation();
          gkHulpKaart(panel);
        },
      }),
    );
  // Either key is enough to stay silent: this panel has been answered, or the player wants no
  // offers at all.
  if (store.read(`${SEEN_KEY}${panel}`) === null && store.read(NEVER_KEY) === null)
    offerHelp(panel);
}

/** Another panel opens: the help of the last one goes, and this one's comes once it has settled. */
export function helpForPanel(to: string): void {
  // Happens at once, also on the way back to the main column, which has no help of its own.
  clearHelp();
  setTimeout(() => {
    // The player may have moved on in the meantime. Going from the garage to the showroom within
    // 350 ms leaves two timers; the garage's finds another panel open and does nothing.
    if (currentMenu() === to && screenVisible('scr-start')) gkHulpOpScherm(to);
  }, SETTLED);
}
