/** The first thing that a new player reads in the menu. */
import { gk154Zet } from '../../career/firststeps';
import { keepsProgress } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { accounts } from '../../online/accounts';
import { el, make } from '../base/dom';
import { tipWeg } from '../garage/tip';
import { showCard } from './card';

/**
 * Builds the welcome card and picks between two versions of it: a plain greeting when there is no
 * accounts object, or a choice between signing in and playing as a guest. Both versions share one
 * id and one title, and what they say about progress depends on whether this device keeps it.
 * Nothing is recorded when a card is shown; only the buttons' actions set the 'welkom' step to 1.
 * The exported function doesn't read that step, so whoever calls it has to decide whether a
 * greeting is still due.
 */
const ID = 'gk-welkom';

/**
 * A function and not a constant, so the text is looked up when a card is built and not once when
 * the module loads. The order of languages is Dutch, English, German, Spanish, as in every gkT
 * call here.
 */
const title = (): string =>
  gkT(
    'Welkom bij Grimmox Korvel 868',
    'Welcome to Grimmox Korvel 868',
    'Willkommen bei Grimmox Korvel 868',
    'Bienvenido a Grimmox Korvel 868',
  );

/** Where nobody can sign in it only greets. */
function greet(): void {
  // The note about progress is spread into the list: when keepsProgress() is false an empty array
  // adds nothing, and the card has one paragraph instead of two elements.
  showCard(
    ID,
    '😈',
    title(),
    [
      make('p', {
        tekst: gkT(
          'Vijf rivalen, één duivel. En die duivel kun jij worden. We laten je even zien hoe het werkt.',
          'Five rivals, one devil. And that devil can be you. Let us show you around.',
          'Fünf Rivalen, ein Teufel. Und der Teufel kannst du sein. Wir zeigen dir kurz, wie es geht.',
          'Cinco rivales, un diablo. Y ese diablo puedes ser tú. Te enseñamos cómo va.',
        ),
      }),
      ...(keepsProgress()
        ? [
            make('small', {
              tekst: gkT(
                'Je voortgang blijft op dit toestel bewaard.',
                'Your progress is kept on this device.',
                'Dein Fortschritt bleibt auf diesem Gerät gespeichert.',
                'Tu progreso se guarda en este dispositivo.',
              ),
            }),
          ]
        : []),
    ],
    [
      {
        tekst: gkT('Laat maar zien ›', 'Show me ›', 'Zeig her ›', 'Enséñame ›'),
        doe: () => gk154Zet('welkom', 1),
      },
    ],
  );
}

/**
 * One row of the list of choices, a bold name followed by its explanation. The empty object fills
 * the place of the options, since the children come after it.
 */
const way = (name: string, text: string): HTMLElement =>
  make('li', {}, make('b', { tekst: name }), make('span', { tekst: text }));

/** Greets, and asks whether to play with an account or as a guest. */
export function gk154Welkom(): void {
  // A second call while an element with this id is in the page does nothing, so the id must stay
  // the one that is given to showCard.
  if (el(ID)) return;
  // One thing at a time: the tour tells of the garage.
  tipWeg();
  // Must come before the destructuring below, which would throw on a missing accounts object.
  if (!accounts) {
    greet();
    return;
  }
  // Taken out of its object, open is later called without a receiver, so it must not rely on
  // "this".
  const { open } = accounts;
  // Unlike the plain greeting, the guest's row has a text in both cases: progress stays on this
  // device, or is gone once the page closes.
  showCard(
    ID,
    '😈',
    title(),
    [
      make('p', {
        tekst: gkT(
          'Voor je gaat racen: wil je inloggen? Dan staat je voortgang veilig in je account en speel je verder op elk toestel.',
          'Before you race: would you like to sign in? Your progress is then safe in your account, and you play on with any device.',
          'Bevor du losfährst: Möchtest du dich anmelden? Dann ist dein Fortschritt sicher in deinem Konto und du spielst auf jedem Gerät weiter.',
          'Antes de correr: ¿quieres iniciar sesión? Así tu progreso queda a salvo en tu cuenta y sigues jugando en cualquier dispositivo.',
        ),
      }),
      make(
        'ul',
        { klasse: 'gk154-keus' },
        way(
          `👤 ${gkT('Met account', 'With an account', 'Mit Konto', 'Con cuenta')}`,
          gkT(
            'Voortgang op elk toestel, ook als je telefoon kwijt is.',
            'Progress on every device, even if you lose your phone.',
            'Fortschritt auf jedem Gerät, auch wenn dein Handy weg ist.',
            'Progreso en todos tus dispositivos, aunque pierdas el móvil.',
          ),
        ),
        way(
          `🎮 ${gkT('Als gast', 'As a guest', 'Als Gast', 'Como invitado')}`,
          keepsProgress()
            ? gkT(
                'Voortgang blijft op dit toestel bewaard.',
                'Progress is kept on this device.',
                'Fortschritt bleibt auf diesem Gerät gespeichert.',
                'El progreso se guarda en este dispositivo.',
              )
            : gkT(
                'Voortgang is weg als je de pagina sluit.',
                'Progress is gone when you close the page.',
                'Fortschritt ist weg, wenn du die Seite schließt.',
                'El progreso se pierde al cerrar la página.',
              ),
        ),
      ),
      make('small', {
        tekst: gkT(
          "Je verliest niets: log je later alsnog in (rechtsboven in het menu), dan gaan al je races, tokens en auto's mee naar je account.",
          'You lose nothing: sign in later (top right in the menu) and all your races, tokens and cars move to your account.',
          'Du verlierst nichts: Meldest du dich später an (oben rechts im Menü), kommen alle Rennen, Tokens und Autos mit in dein Konto.',
          'No pierdes nada: si inicias sesión más tarde (arriba a la derecha en el menú), tus carreras, tokens y coches pasan a tu cuenta.',
        ),
      }),
    ],
    [
      {
        tekst: `👤 ${gkT('Inloggen of account maken', 'Sign in or create an account', 'Anmelden oder Konto erstellen', 'Iniciar sesión o crear cuenta')}`,
        doe: () => {
          // Set before open() runs, so the step is recorded even if opening the sign-in fails or
          // the player gives up halfway.
          gk154Zet('welkom', 1);
          open();
        },
      },
      {
        tekst: `🎮 ${gkT('Spelen als gast', 'Play as a guest', 'Als Gast spielen', 'Jugar como invitado')}`,
        // Writes the same value as the sign-in button, so the step tells that the card was
        // answered, not which way was chosen.
        doe: () => gk154Zet('welkom', 1),
      },
    ],
  );
}
