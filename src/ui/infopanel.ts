/** The menu panel that tells how the game works and who made it. */
import { __t, gkT } from '../core/base/text';
import { GK_NET, onlineBlock } from '../online/config';
import { make, setText } from './base/dom';
import { gkUitleg868Html } from './devil/devil';

/**
 * A function and not a constant, so the texts are looked up when the panel is filled and not when
 * the module loads.
 */
const steps = (): [string, string][] => [
  [__t('Kies een circuit.'), __t('Elke baan heeft zijn eigen landschap, licht en karakter.')],
  [__t('Stel je race in.'), __t('Rondes, niveau en weer bepaal je zelf.')],
  [__t('Wacht op groen.'), __t('Geef vlak voor het startsein gas en je vliegt weg.')],
  [
    __t('Rij naar voren.'),
    __t('Je start als vierde van zes. Een plek in de top 3 opent het volgende circuit.'),
  ],
];

/** The maker's website; a setting of the build, which may be missing. */
function makerAddress(): string | null {
  // Typed as unknown because the build may leave it out. Whatever is not a string starting with
  // http: or https: counts as missing, so callers only have to check for null before using it as a
  // link.
  const address: unknown = import.meta.env.VITE_MAKER_URL;
  return typeof address === 'string' && /^https?:/.test(address) ? address : null;
}

const plain = (address: string): string => address.replace(/^https?:\/\/|\/$/g, '');

/**
 * Accounts are on unless the configuration says false outright: with an online block, a setting
 * that is left out counts as on. Without an online block they are off, whatever the setting says.
 */
const accountsOn = (): boolean =>
  onlineBlock(GK_NET.cfg) !== null && GK_NET.cfg?.accounts !== false;

/** What is kept of a player, and where: a server does so only where there is one. */
function privacy(): string {
  // The text that everything stays on the device may show only when nothing is sent: no accounts,
  // and no ranking either. The ranking too is off only at an explicit false, so a server with
  // accounts false and no word on scorelijst still gets the longer text.
  const online = onlineBlock(GK_NET.cfg);
  if (!accountsOn() && (!online || online.scorelijst === false))
    return __t(
      'Het spel draait helemaal op je eigen apparaat. Je instellingen, tijden en voortgang staan in de opslag van je browser en gaan nergens heen. Er is geen reclame en niemand volgt je.',
    );
  const kept = gkT(
    'Je kunt spelen zonder account. Doe je mee aan de online ranglijst, dan bewaren we je spelernaam en rondetijden. Met een account bewaren we ook je e-mailadres en je voortgang, zodat je verder kunt op elk toestel. Geen reclame en geen tracking. Je account verwijder je zelf via je naam rechtsboven in het menu.',
    'You can play without an account. If you take part in the online ranking, we keep your player name and lap times. With an account we also keep your e-mail address and your progress, so that you can go on playing on any device. No ads and no tracking. You delete your account yourself through your name at the top right of the menu.',
    'Du kannst ohne Konto spielen. Für die Online-Rangliste speichern wir Spielername und Rundenzeiten, mit einem Konto auch E-Mail-Adresse und Fortschritt. Keine Werbung, kein Tracking. Dein Konto löschst du selbst über deinen Namen oben rechts im Menü.',
    'Puedes jugar sin cuenta. Para la clasificación online guardamos tu nombre de jugador y tus tiempos; con una cuenta, también tu correo y tu progreso. Sin publicidad ni rastreo. Tu cuenta la borras tú desde tu nombre, arriba a la derecha en el menú.',
  );
  // Without an address the text simply ends here, since there is no place to refer to for more.
  const address = makerAddress();
  if (!address) return kept;
  const more = gkT(
    'Meer in de privacyverklaring op ',
    'More in the privacy statement at ',
    'Mehr in der Datenschutzerklärung auf ',
    'Más en la declaración de privacidad en ',
  );
  // Each translation of the lead-in ends in a space, so the address follows it directly and only
  // the full stop is added.
  return `${kept} ${more}${plain(address)}.`;
}

/**
 * Without accounts progress can only be in the browser, so that version warns without the
 * condition of playing without one. The answer depends on the online configuration, which is why
 * drawInfo asks for this text again.
 */
const terms = (): string =>
  accountsOn()
    ? gkT(
        'Je speelt gratis en zonder garantie. Speel je zonder account en wis je de gegevens van je browser, dan is je voortgang ook weg.',
        'You play for free and without warranty. If you play without an account and clear your browser’s data, your progress goes with it.',
        'Du spielst kostenlos und ohne Gewähr. Spielst du ohne Konto und löschst die Daten deines Browsers, ist auch dein Fortschritt weg.',
        'Juegas gratis y sin garantía. Si juegas sin cuenta y borras los datos del navegador, también se borra tu progreso.',
      )
    : __t(
        'Je speelt gratis en zonder garantie. Wis je de gegevens van je browser, dan is je voortgang ook weg.',
      );

/** What folds open, and the id that features know it by. */
const details = (): [string, string, string?][] => [
  [__t('Privacy'), privacy(), 'gk-privacy'],
  [
    __t('Disclaimer'),
    __t(
      'Dit is een spel. Auto’s, merken en namen zijn verzonnen. Rij op de echte weg rustig en volgens de regels.',
    ),
  ],
  [__t('Voorwaarden'), terms(), 'gk-voorwaarden'],
  [
    __t('Credits'),
    __t(
      'Ontwerp, modellen, muziek en code: P3LMORA. Lettertypen: Plus Jakarta Sans, IBM Plex Mono en Twemoji (SIL Open Font License). 3D: three.js (MIT).',
    ),
  ],
];

/** Where the maker can be found. */
function maker(): HTMLElement | null {
  const address = makerAddress();
  if (!address) return null;
  // The link opens in a new tab, so the game keeps running in this one; noopener keeps the opened
  // page from getting hold of the game's window.
  const link = make('a', {
    tekst: plain(address),
    attr: { href: address, target: '_blank', rel: 'noopener' },
  });
  return make('p', { id: 'gk-maker', klasse: 'm-klein' }, link);
}

/**
 * Appends without emptying the panel first, so it is meant to run once per panel: a second call
 * would double the contents and their ids. Texts that change afterwards go through drawInfo, which
 * leaves the rest standing, with the folds as the player left them.
 */
export function fillInfo(panel: HTMLElement): void {
  const paragraph = (tekst: string) => make('p', { tekst });
  panel.append(
    make(
      'ol',
      { klasse: 'm-stappen' },
      ...steps().map(([first, rest]) =>
        make('li', {}, make('b', { tekst: first }), ' ', make('span', { tekst: rest })),
      ),
    ),
    gkUitleg868Html(),
    make(
      'section',
      { klasse: 'm-blok' },
      make('h3', { tekst: __t('Sneller worden') }),
      paragraph(
        __t(
          'Rem voor de bocht, stuur naar de binnenkant en geef gas zodra de weg opengaat. Je hebt drie boosts: bewaar ze voor het rechte stuk. Rij vlak achter een ander en je wordt meegezogen.',
        ),
      ),
    ),
    make(
      'section',
      { id: 'gk-tokens', klasse: 'm-blok' },
      make('h3', { tekst: 'Tokens' }),
      paragraph(
        __t(
          "Met elke race verdien je tokens. Daarmee koop je onderdelen, lak en nieuwe auto's. Tokens zijn geen geld en blijven in het spel.",
        ),
      ),
    ),
    ...details().map(([title, text, id]) =>
      make('details', { id, klasse: 'm-blok' }, make('summary', { tekst: title }), paragraph(text)),
    ),
  );
  // Stands last in the panel, and adds nothing when the build has no usable address.
  const made = maker();
  if (made) panel.append(made);
}

/** Whether there is a server is known only after the panel was filled. */
export function drawInfo(panel: HTMLElement): void {
  // Only these two texts depend on the online configuration, so only they are written again. They
  // are found by the ids that details() gives them; an id changed there has to change here too.
  setText(panel.querySelector('#gk-privacy p'), privacy());
  setText(panel.querySelector('#gk-voorwaarden p'), terms());
}
