/** The devil on the page: his entrance, his place in the result, and how to become him. */
import './devil.css';
import { sentToHell } from '../../career/devilride';
import { tnGetal } from '../../career/texts';
import { gkT } from '../../core/base/text';
import type { DevilEvent } from '../../items/devil/events';
import type { RaceState } from '../../race/model/types';
import type { RaceResult } from '../../race/rules/finish';
import { gkDuivelLach } from '../../sound/devilsounds';
import { make } from '../base/dom';
import { showsAfter } from '../base/resulttime';
import { showHead } from './devilhead';

/** The entrance fills the picture for this long (ms). */
const ENTRANCE = 2600;
const IN_FILM = 1500;

let entrance: HTMLElement | null = null;

function leave(): void {
  entrance?.remove();
  entrance = null;
}

/**
 * The head springs out of the dark when the mode begins, and goes with it. A film has words of its own
 * and less time.
 */
export function devilEntrance(_: RaceState, { what }: DevilEvent, film = false): void {
  if (what === 'stop') leave();
  if (what !== 'start') return;
  leave();
  const time = film ? IN_FILM : ENTRANCE;
  const place = make('div', { klasse: 'd' });
  const mine = make(
    'div',
    { klasse: 'gk-duivel-intro', attr: { role: 'status', style: `--duur:${time}ms` } },
    place,
    !film &&
      make('b', {
        klasse: 't',
        tekst: gkT('DUIVELSMODUS', 'GRIMMOX MODE', 'TEUFELSMODUS', 'MODO DEVAVI'),
      }),
    !film &&
      make('span', {
        klasse: 's',
        tekst: gkT(
          '1 minuut Grimmox 868 · sloop alles',
          '1 minute Grimmox 868 · wreck everything',
          '1 Minute Grimmox 868 · zerstöre alles',
          '1 minuto Grimmox 868 · destrózalo todo',
        ),
      }),
  );
  entrance = mine;
  document.body.append(mine);
  void showHead(place, {
    size: () => Math.min(620, 0.62 * Math.min(innerWidth, innerHeight)),
    spring: [0.45, 0.35, 1.1],
    time: time / 1000,
  });
  setTimeout(() => {
    if (entrance === mine) leave();
  }, time);
}

/** What a ride as the devil brought, over the other rewards. */
export function gkEindDuivel({ race }: RaceResult, place: HTMLElement): void {
  const ride = race._duivelRit;
  if (!ride?.n) return;
  const head = make('span', { klasse: 'kop', attr: { 'aria-hidden': 'true' } });
  const paid =
    ride.betaald === undefined
      ? [
          gkT(
            'Duivelsmodus gehaald',
            'Grimmox mode unlocked',
            'Teufelsmodus geschafft',
            'Modo diablo conseguido',
          ),
        ]
      : [
          make('b', { tekst: `+${tnGetal(ride.betaald)} 🪙` }),
          ` ${gkT('duivelsbonus', 'grimmox bonus', 'Teufelsbonus', 'bono diabólico')}`,
        ];
  const hits = ride.raak ? [make('b', { tekst: `${ride.raak}` }), `${sentToHell()} · `] : [];
  const block = make(
    'section',
    { id: 'res-duivel' },
    head,
    make(
      'div',
      {},
      make('span', { klasse: 't1', tekst: 'YOU ARE A' }),
      make('b', { klasse: 't2', tekst: 'GRIMMOX KORVEL' }),
      make('span', { klasse: 't3' }, ...hits, ...paid),
    ),
  );
  document.getElementById('res-duivel')?.remove();
  place.append(block);
  void showHead(head, { size: () => head.clientWidth || 84, spring: [0.6, 0.5, 1.05], calm: true });
  void showsAfter(900, block).then((shows) => {
    if (shows) void gkDuivelLach();
  });
}

const steps = (): string[] => [
  gkT(
    'In elke gewone race liggen rode duivelsstenen in de scherpste bochten, aan de rand van de baan. Op Easy en Medium 3, op Hard en Prof 4, op Extreme 5.',
    'Every normal race has red grimmox stones in the sharpest bends, at the edge of the track. 3 on Easy and Medium, 4 on Hard and Prof, 5 on Extreme.',
    'In jedem normalen Rennen liegen rote Teufelssteine in den schärfsten Kurven, am Rand der Strecke. Auf Easy und Medium 3, auf Hard und Prof 4, auf Extreme 5.',
    'En cada carrera normal hay piedras rojas del diablo en las curvas más cerradas, al borde de la pista. 3 en Easy y Medium, 4 en Hard y Prof, 5 en Extreme.',
  ),
  gkT(
    'Pak ze allemaal. De volgende itembox krijgt dan een duivel op het rad: KANS OP 868!',
    'Take them all. The next item box then has a grimmox on its wheel: CHANCE AT 868!',
    'Nimm sie alle. Die nächste Itembox hat dann einen Teufel auf dem Rad: CHANCE AUF 868!',
    'Cógelas todas. La siguiente caja lleva entonces un diablo en la ruleta: ¡OPORTUNIDAD 868!',
  ),
  gkT(
    'Druk op je itemknop (E op de pc, de itemknop op je telefoon) precies als de duivel langskomt. Bij elke ronde van de duivel hoor je een zware dreun, zo kun je timen.',
    'Press your item button (E on a computer, the item button on your phone) right when the grimmox comes by. Each time he does you hear a heavy thud, so you can time it.',
    'Drücke deine Itemtaste (E am PC, die Itemtaste am Handy) genau wenn der Teufel vorbeikommt. Jedes Mal hörst du einen schweren Schlag, so triffst du den Moment.',
    'Pulsa tu botón de objeto (E en el ordenador, el botón en el móvil) justo cuando pase el diablo. Cada vez suena un golpe grave: úsalo para acertar.',
  ),
  gkT(
    'Raak? Dan ben je 60 seconden de Grimmox Korvel 868: onkwetsbaar, altijd volle boost, en wie je raakt vliegt van de baan. Mis je, dan krijg je nog één kans bij de volgende box.',
    'Hit? Then you are the Grimmox Korvel 868 for 60 seconds: invulnerable, always on full boost, and whoever you touch flies off the track. Miss, and the next box gives you one more chance.',
    'Getroffen? Dann bist du 60 Sekunden lang der Grimmox Korvel 868: unverwundbar, immer voller Boost, und wen du berührst, der fliegt von der Strecke. Daneben? Bei der nächsten Box hast du noch eine Chance.',
    '¿Acertaste? Durante 60 segundos eres el Grimmox Korvel 868: invulnerable, siempre con boost, y a quien toques sale volando. Si fallas, la siguiente caja te da otra oportunidad.',
  ),
  gkT(
    'Na de race krijg je extra tokens voor je duivelsrit: hoe vaker je raak rijdt, hoe meer, tot 333 tokens.',
    'After the race you get extra tokens for your grimmox ride: the more cars you hit, the more, up to 333 tokens.',
    'Nach dem Rennen gibt es Extra-Tokens für deine Teufelsfahrt: je mehr Treffer, desto mehr, bis zu 333 Tokens.',
    'Tras la carrera recibes tokens extra por tu viaje diabólico: cuantos más toques, más, hasta 333 tokens.',
  ),
];

/** How to become the devil car, for the menu and the first explanation. */
export const gkUitleg868Html = (): HTMLElement =>
  make(
    'section',
    { klasse: 'm-blok gk-868-uitleg' },
    make('h3', {
      tekst: gkT(
        '😈 Zo maak je kans op de Grimmox Korvel 868',
        '😈 How to become the Grimmox Korvel 868',
        '😈 So wirst du zum Grimmox Korvel 868',
        '😈 Cómo convertirte en el Grimmox Korvel 868',
      ),
    }),
    make('ol', {}, ...steps().map((tekst) => make('li', { tekst }))),
  );
