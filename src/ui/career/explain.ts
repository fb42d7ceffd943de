/** Three cards that tell what coins and gems are for, and how one moves up. */
import { GK_EDEL_PK } from '../../career/gems';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { closeBeside, make, makeButton } from '../base/dom';
import { gkUitleg868Html } from '../devil/devil';
import { openBestBuy } from './tomenu';

/**
 * The store holds '1' under this key once the cards have been opened; a missing or different value
 * counts as not yet explained.
 */
const KEY = 'gk-uitleg-geld';

/** Whether the cards were shown before. */
export const explained = (): boolean => store.read(KEY) === '1';

/**
 * The fields are texts already in the language of the player. Each entry of lijst becomes one list
 * item, and klein is an optional remark in small print under the main text.
 */
interface Card {
  icoon: string;
  titel: string;
  tekst: string;
  klein?: string;
  lijst: string[];
}

/**
 * A function rather than a constant, so that gkT picks the words each time the cards are opened
 * and not once when the module loads. The order of the array is the order in which the cards are
 * shown.
 */
const cards = (): Card[] => [
  {
    icoon: '🪙',
    titel: gkT('Munten', 'Coins', 'Münzen', 'Monedas'),
    tekst: gkT(
      'Die verdien je met elke race. Hoe hoger je eindigt, hoe meer je krijgt. Ook munten op de baan, inhalen en snelle rondes leveren op.',
      'You earn them every race. The higher you finish, the more you get. Coins on the track, overtakes and fast laps pay too.',
      'Die gibt es bei jedem Rennen. Je weiter vorne, desto mehr. Auch Münzen auf der Strecke, Überholen und schnelle Runden zählen.',
      'Las ganas en cada carrera. Cuanto mejor quedes, más ganas. También monedas en la pista, adelantamientos y vueltas rápidas.',
    ),
    klein: gkT(
      'Soms heten ze tokens: dat is hetzelfde geld.',
      'Sometimes they are called tokens: it is the same money.',
      'Manchmal heißen sie Tokens: Das ist dasselbe Geld.',
      'A veces se llaman tokens: es el mismo dinero.',
    ),
    lijst: [
      gkT(
        '🔧 Werkplaats: motor, turbo, banden = meer PP',
        '🔧 Workshop: engine, turbo, tyres = more PP',
        '🔧 Werkstatt: Motor, Turbo, Reifen = mehr PP',
        '🔧 Taller: motor, turbo, ruedas = más PP',
      ),
      gkT(
        '🚗 Showroom: een snellere auto kopen',
        '🚗 Showroom: buy a faster car',
        '🚗 Showroom: ein schnelleres Auto kaufen',
        '🚗 Concesionario: compra un coche más rápido',
      ),
      gkT(
        '🎨 Garage: lak, velgen en stickers',
        '🎨 Garage: paint, wheels and stickers',
        '🎨 Garage: Lack, Felgen und Sticker',
        '🎨 Garaje: pintura, llantas y pegatinas',
      ),
    ],
  },
  {
    icoon: '💎',
    titel: gkT('Gems', 'Gems', 'Gems', 'Gemas'),
    tekst: gkT(
      'Gems zijn zeldzaam. Je krijgt ze voor een podiumplek, je eerste podium op een circuit en diamanten op de baan.',
      'Gems are rare. You get them for a podium, your first podium on a track and diamonds on the track.',
      'Gems sind selten. Du bekommst sie für Podiumsplätze, dein erstes Podium auf einer Strecke und Diamanten auf der Strecke.',
      'Las gemas son raras. Las consigues con podios, tu primer podio en un circuito y diamantes en la pista.',
    ),
    lijst: [
      gkT(
        `😈 Werkplaats: de Duivelsmotor, +${GK_EDEL_PK} pk per stap`,
        `😈 Workshop: the Grimmox engine, +${GK_EDEL_PK} hp per step`,
        `😈 Werkstatt: der Teufelsmotor, +${GK_EDEL_PK} PS pro Stufe`,
        `😈 Taller: el motor del diablo, +${GK_EDEL_PK} CV por paso`,
      ),
    ],
  },
  {
    icoon: '🏁',
    titel: gkT('Zo kom je hogerop', 'How to move up', 'So kommst du weiter', 'Cómo subir'),
    tekst: gkT(
      'Elk level heeft snellere tegenstanders. Daarvoor heb je een sterkere auto nodig, dat zie je aan je PP.',
      'Every level has faster opponents. You need a stronger car for that, which you see in your PP.',
      'Jedes Level hat schnellere Gegner. Dafür brauchst du ein stärkeres Auto, das zeigt dein PP.',
      'Cada nivel tiene rivales más rápidos. Necesitas un coche más fuerte: lo ves en tus PP.',
    ),
    lijst: [
      gkT(
        '1. Race rijden → munten en gems',
        '1. Race → coins and gems',
        '1. Rennen → Münzen und Gems',
        '1. Corre → monedas y gemas',
      ),
      gkT(
        '2. Werkplaats of showroom → meer PP',
        '2. Workshop or showroom → more PP',
        '2. Werkstatt oder Showroom → mehr PP',
        '2. Taller o concesionario → más PP',
      ),
      gkT(
        '3. Winnen → volgend level open',
        '3. Win → next level unlocked',
        '3. Gewinnen → nächstes Level offen',
        '3. Gana → siguiente nivel abierto',
      ),
    ],
  },
];

/** Shows the cards, one at a time. */
export function gkUitleg(): void {
  // A dialog that is still in the page is taken away first, so that the id stays unique and two
  // explanations cannot lie on top of each other.
  document.getElementById('gk-uitleg')?.remove();
  // Opening is what counts, not reading to the end: a player who skips the first card is also
  // remembered as having seen them.
  store.write(KEY, '1');
  const list = cards();
  const dialog = make('dialog', { id: 'gk-uitleg', klasse: 'kaart' });
  // Every button that ends the explanation goes through here. It does not remove the dialog
  // itself; the close event does that further down.
  const close = (): void => dialog.close();
  const button = (tekst: string, onClick: () => void, main = false): HTMLElement =>
    makeButton({ klasse: main ? 'btn plaat' : 'btn ghost', tekst, onClick });
  // This button stands on each card. It replaces the content of the same dialog, so the cards are
  // gone from view and the way on is the button that closes. Opening the explanation again starts
  // at the first card.
  const devil = (): HTMLElement =>
    button('😈 868?', () => {
      dialog.replaceChildren(
        gkUitleg868Html(),
        make(
          'div',
          { klasse: 'dlg-knoppen' },
          button(
            gkT(
              'Begrepen, racen!',
              'Got it, let’s race!',
              'Verstanden, los!',
              'Entendido, ¡a correr!',
            ),
            close,
            true,
          ),
        ),
      );
    });
  // Draws card nr, counted from 0, without checking the range. That holds because the button to
  // the next card exists only where a later card follows: with three cards it goes 0, 1, 2, and
  // card 2 has the workshop button instead.
  const show = (nr: number): void => {
    const { icoon, titel, tekst, klein, lijst } = list[nr];
    const last = nr === list.length - 1;
    // The whole content is replaced, buttons included, while the listeners on the dialog itself
    // stay. replaceChildren belongs to the DOM and would print a false value as text, which is why
    // a missing klein is spread as an empty array instead of being written with &&.
    dialog.replaceChildren(
      make('div', { klasse: 'ul-icoon', tekst: icoon, attr: { 'aria-hidden': 'true' } }),
      make('h2', { id: 'gk-uitleg-kop', tekst: titel }),
      make('p', { tekst }),
      ...(klein ? [make('small', { tekst: klein })] : []),
      make('ul', {}, ...lijst.map((regel) => make('li', { tekst: regel }))),
      make(
        'div',
        { klasse: 'ul-stippen', attr: { 'aria-hidden': 'true' } },
        ...list.map((_, k) => make('i', { klasse: k === nr ? 'aan' : '' })),
      ),
      make(
        'div',
        { klasse: 'dlg-knoppen' },
        ...(last
          ? [
              button(
                `🔧 ${gkT('Naar de werkplaats', 'Go to the workshop', 'Zur Werkstatt', 'Ir al taller')}`,
                () => {
                  // The dialog closes before the workshop opens, for a modal dialog keeps
                  // everything behind it out of reach.
                  close();
                  openBestBuy();
                },
                true,
              ),
              button(gkT('Begrepen', 'Got it', 'Verstanden', 'Entendido'), close),
            ]
          : [
              button(
                gkT('Volgende ›', 'Next ›', 'Weiter ›', 'Siguiente ›'),
                () => show(nr + 1),
                true,
              ),
              button(gkT('Overslaan', 'Skip', 'Überspringen', 'Saltar'), close),
            ]),
        devil(),
      ),
    );
  };
  // Each card draws its heading with this id, so the name that a screen reader gives the dialog
  // changes along with the card.
  dialog.setAttribute('aria-labelledby', 'gk-uitleg-kop');
  // The browser fires close after the buttons as well as after the Escape key, so removing the
  // element here covers both ways out and leaves no closed dialog behind.
  dialog.addEventListener('close', () => dialog.remove());
  closeBeside(dialog, close);
  // The first card is filled in before the dialog becomes visible, so that showModal finds a
  // button to put the focus on. Appending has to come before showModal, which throws for a dialog
  // that is not in the document.
  show(0);
  document.body.append(dialog);
  dialog.showModal();
}
