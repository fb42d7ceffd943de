/** On an iPhone a page can't fill the screen by itself: tells how the game does from the home screen. */
import { playing } from '../../core/acts';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { accounts } from '../../online/accounts';
import { dialogOpen, make, makeButton, makeIcon } from '../base/dom';
import { showNotice } from '../base/notice';
import { screenVisible } from '../base/screens';
import { installCard } from './card';

/**
 * Set at the moment the tip shows, so a visit that ends earlier leaves no mark. What is stored
 * doesn't matter, only that something is.
 */
const TIP_KEY = 'gk-ios-tip';
/** The tip comes so long after the start, when the menu is free (ms). */
const TIP_AFTER = 20000;

/**
 * One line of the numbered list. A plain string stays plain text and a string in an array turns
 * bold, so `'Tap ', ['Share']` gives "Tap" followed by a bold "Share". Spaces between the pieces
 * have to be in the strings themselves. The icon comes after the words and is hidden from screen
 * readers.
 */
const step = (icon: string, ...words: (string | [string])[]): HTMLElement =>
  make(
    'li',
    {},
    make('span', {}, ...words.map((w) => (typeof w === 'string' ? w : make('b', { tekst: w[0] })))),
    make('i', { tekst: icon, attr: { 'aria-hidden': 'true' } }),
  );

/** What becomes of the progress, where there are accounts. */
function progress(close: () => void): Node[] {
  // An empty list spreads to nothing in the card, so without accounts the steps are followed
  // directly by the closing button.
  if (!accounts) return [];
  if (accounts.signedIn())
    return [
      make('p', {
        tekst: gkT(
          '✓ Je bent ingelogd, dus je voortgang gaat mee.',
          '✓ You are signed in, so your progress comes along.',
          '✓ Du bist angemeldet, dein Fortschritt kommt also mit.',
          '✓ Has iniciado sesión, así que tu progreso te acompaña.',
        ),
      }),
    ];
  // Taken out of `accounts` here, so the click below calls it as a plain function, without
  // `accounts` as its `this`.
  const { open } = accounts;
  return [
    make('p', {
      tekst: gkT(
        "⚠️ Log eerst in. De app op je beginscherm heeft een eigen geheugen; met een account neem je je tokens en auto's mee.",
        '⚠️ Sign in first. The app on your home screen has a memory of its own; with an account your tokens and cars come along.',
        '⚠️ Melde dich zuerst an. Die App auf dem Home-Bildschirm hat einen eigenen Speicher; mit einem Konto nimmst du Tokens und Autos mit.',
        '⚠️ Inicia sesión antes. La app de la pantalla de inicio tiene su propia memoria; con una cuenta te llevas tus tokens y coches.',
      ),
    }),
    makeButton({
      klasse: 'btn ghost',
      tekst: gkT('Inloggen', 'Sign in', 'Anmelden', 'Iniciar sesión'),
      // The card goes first, so that the sign-in doesn't open while this card still stands there.
      onClick: () => {
        close();
        open();
      },
    }),
  ];
}

/**
 * Stands in for full screen on an iPhone: `startInstall` hands it over as what to do instead. Each
 * call builds a new card, so the language and the sign-in state are those of that moment.
 */
export function gk164IosUitleg(): void {
  // Reads `card` only when it is called. The constant gets its value on the next statement, so
  // calling this while the card is still being built would throw; handlers may hold it, but not
  // run it yet.
  const close = (): void => card.close();
  const card = installCard(
    'gk-ios-vol-uitleg',
    gkT(
      'Schermvullend spelen op je iPhone',
      'Play full screen on your iPhone',
      'Im Vollbild auf dem iPhone spielen',
      'Juega a pantalla completa en tu iPhone',
    ),
    make('p', {
      tekst: gkT(
        'Safari kan een website niet zelf schermvullend maken. Zet de game op je beginscherm, dan start hij als een app: schermvullend en zonder balken.',
        'Safari can’t make a website full screen by itself. Put the game on your home screen and it starts like an app: full screen, without bars.',
        'Safari kann eine Website nicht selbst im Vollbild zeigen. Leg das Spiel auf den Home-Bildschirm, dann startet es wie eine App: im Vollbild und ohne Leisten.',
        'Safari no puede poner una web a pantalla completa. Añade el juego a tu pantalla de inicio y se abrirá como una app: a pantalla completa y sin barras.',
      ),
    }),
    make(
      'ol',
      {},
      step(
        '⬆',
        gkT(
          'Tik onderin Safari op ',
          'At the bottom of Safari, tap ',
          'Tippe unten in Safari auf ',
          'Abajo en Safari, toca ',
        ),
        [gkT('Deel', 'Share', 'Teilen', 'Compartir')],
      ),
      step('+', gkT('Kies ', 'Choose ', 'Wähle ', 'Elige '), [
        gkT(
          'Zet op beginscherm',
          'Add to Home Screen',
          'Zum Home-Bildschirm',
          'Añadir a pantalla de inicio',
        ),
      ]),
      step(
        '😈',
        gkT('Open ', 'Open ', 'Öffne ', 'Abre '),
        ['Grimmox Korvel 868'],
        gkT(
          ' vanaf je beginscherm',
          ' from your home screen',
          ' vom Home-Bildschirm',
          ' desde tu pantalla de inicio',
        ),
      ),
    ),
    ...progress(() => close()),
    makeButton({
      klasse: 'btn plaat',
      tekst: gkT('Begrepen', 'Got it', 'Verstanden', 'Entendido'),
      onClick: () => close(),
    }),
  );
  // Puts the icon and a space before the title that is already in the heading; a card without a
  // heading is left as it is.
  card.querySelector('h2')?.prepend(makeIcon('vol'), ' ');
}

/** Tells of it once, in a visit in which the menu is free at that moment. */
export function tipOnce(): void {
  // Anything but null means that the tip has been shown, and then no timer starts at all.
  if (store.read(TIP_KEY) !== null) return;
  setTimeout(() => {
    // Judged when the timer ends, not when it starts. Whoever is racing or has a dialog open after
    // those 20 seconds gets no tip from this call; nothing is written then, so a later visit tries
    // again.
    if (!screenVisible('scr-start') || playing() || dialogOpen()) return;
    store.write(TIP_KEY, '1');
    showNotice(
      gkT(
        '📱 Tip: tik op ⛶ Volledig scherm om schermvullend te spelen',
        '📱 Tip: tap ⛶ Full screen to play full screen',
        '📱 Tipp: Tippe auf ⛶ Vollbild, um im Vollbild zu spielen',
        '📱 Consejo: toca ⛶ Pantalla completa para jugar a pantalla completa',
      ),
    );
  }, TIP_AFTER);
}
