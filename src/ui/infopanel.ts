/** The menu panel that tells how the game works and who made it. */
import { __t } from '../core/base/text';
import { make } from './base/dom';
import { gkUitleg868Html } from './devil/devil';

const steps = (): [string, string][] => [
  [__t('Kies een circuit.'), __t('Elke baan heeft zijn eigen landschap, licht en karakter.')],
  [__t('Stel je race in.'), __t('Rondes, niveau en weer bepaal je zelf.')],
  [__t('Wacht op groen.'), __t('Geef vlak voor het startsein gas en je vliegt weg.')],
  [
    __t('Rij naar voren.'),
    __t('Je start als vierde van zes. Een plek in de top 3 opent het volgende circuit.'),
  ],
];

/** What folds open, and the id that features know it by. */
const details = (): [string, string, string?][] => [
  [
    __t('Privacy'),
    __t(
      'Het spel draait helemaal op je eigen apparaat. Je instellingen, tijden en voortgang staan in de opslag van je browser en gaan nergens heen. Er is geen reclame en niemand volgt je.',
    ),
    'gk-privacy',
  ],
  [
    __t('Disclaimer'),
    __t(
      'Dit is een spel. Auto’s, merken en namen zijn verzonnen. Rij op de echte weg rustig en volgens de regels.',
    ),
  ],
  [
    __t('Voorwaarden'),
    __t(
      'Je speelt gratis en zonder garantie. Wis je de gegevens van je browser, dan is je voortgang ook weg.',
    ),
  ],
  [
    __t('Credits'),
    __t(
      'Ontwerp, modellen, muziek en code: P3LMORA. Lettertypen: Plus Jakarta Sans, IBM Plex Mono en Twemoji (SIL Open Font License). 3D: three.js (MIT).',
    ),
  ],
];

/** Where the maker can be found; a setting of the build, and without it nothing shows. */
function maker(): HTMLElement | null {
  const address: unknown = import.meta.env.VITE_MAKER_URL;
  if (typeof address !== 'string' || !/^https?:/.test(address)) return null;
  const tekst = address.replace(/^https?:\/\/|\/$/g, '');
  const link = make('a', { tekst, attr: { href: address, target: '_blank', rel: 'noopener' } });
  return make('p', { id: 'gk-maker', klasse: 'm-klein' }, link);
}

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
  const made = maker();
  if (made) panel.append(made);
}
