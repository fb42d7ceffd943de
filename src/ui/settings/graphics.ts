/** The graphics level where one looks for it: the pause screen, the top bar, and when it stepped down. */
import { kwaliteit, type QualityLevel, renderScale, saveStep } from '../../core/base/quality';
import {
  changeSettings,
  keuze,
  type SettingChoice,
  type Settings,
  storeSetting,
} from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { pauseRace } from '../../race/controls/pause';
import { inRace } from '../../race/model/phase';
import { state } from '../../race/model/state';
import { el, make, makeButton, mustFind } from '../base/dom';
import { toonMenu } from '../base/menu';
import { screenVisible, showScreen } from '../base/screens';
import { gkFpsMeter } from './framemeter';

/** How long a notice stays, and that of a step down (ms). */
const STAYS = 6000;
const STEP_STAYS = 7000;
const FADE = 450;

/** Every level, with the automatic choice first. */
const gk203Standen = (): readonly [Settings['kwaliteit'], string][] => [
  ['auto', 'Auto'],
  ['laag', gkT('Laag', 'Low', 'Niedrig', 'Bajo')],
  ['middel', gkT('Middel', 'Medium', 'Mittel', 'Medio')],
  ['hoog', gkT('Hoog', 'High', 'Hoch', 'Alto')],
  ['ultra', 'Ultra'],
];

const levelName = (level: QualityLevel): string =>
  gk203Standen().find(([id]) => id === level)?.[1] ?? level;

/** The player picks a level. One that was chosen by hand forgets the step down of "auto". */
export function gk203Kies(level: Settings['kwaliteit']): void {
  if (level !== 'auto') saveStep(null);
  renderScale.dynSchaal = 1;
  changeSettings({ kwaliteit: level });
}

/** Every level as a button; "auto" may name the level in force. */
const levelOptions = (named: boolean): ReturnType<SettingChoice['options']> =>
  gk203Standen().map(([value, tekst]) =>
    value === 'auto' && named ? { value, tekst, klein: levelName(kwaliteit()) } : { value, tekst },
  );

export const QUALITY: SettingChoice = {
  name: 'kwaliteit',
  title: () => __t('Graphics'),
  options: () => levelOptions(true),
  value: () => keuze.kwaliteit,
  choose: (value) => gk203Kies(value as Settings['kwaliteit']),
  explain: () =>
    gkT(
      'Auto kiest zelf: Hoog op een snelle computer, Middel op een laptop met ingebouwde videochip en Laag op een telefoon. Schokt het spel, kies dan een stand lager.',
      'Auto picks for you: High on a fast computer, Medium on a laptop with built-in graphics and Low on a phone. If the game stutters, pick a lower setting.',
      'Auto wählt selbst: Hoch auf schnellen Computern, Mittel auf Laptops mit integrierter Grafik, Niedrig am Handy. Ruckelt es, eine Stufe tiefer wählen.',
      'Auto elige: Alto en un ordenador rápido, Medio en un portátil con gráficos integrados y Bajo en el móvil. Si va a tirones, elige un nivel más bajo.',
    ),
};

/** The same in the pause screen, where it holds in part at once. */
export const QUALITY_IN_RACE: SettingChoice = {
  ...QUALITY,
  title: () => '⚙ Graphics',
  options: () => levelOptions(keuze.kwaliteit === 'auto'),
  explain: () =>
    gkT(
      'Schokt het? Kies een stand lager. De scherpte past meteen aan, schaduwen en decor bij de volgende race.',
      'Stuttering? Pick a lower setting. Sharpness changes right away, shadows and scenery from the next race.',
      'Ruckelt es? Eine Stufe tiefer wählen. Schärfe sofort, Schatten und Deko ab dem nächsten Rennen.',
      '¿Va a tirones? Elige un nivel más bajo. La nitidez cambia ya, sombras y decorado en la próxima carrera.',
    ),
};

const FPS_KEY = 'gk203-fps';
const showsFps = (): boolean => store.read(FPS_KEY) === '1';

/** The switch of the frame-rate counter. */
export const FRAME_RATE: SettingChoice = {
  name: 'fps',
  title: () =>
    gkT(
      'Beelden per seconde tonen',
      'Show frames per second',
      'Bilder pro Sekunde zeigen',
      'Mostrar FPS',
    ),
  options: () => [
    { value: '0', tekst: gkT('Uit', 'Off', 'Aus', 'No') },
    { value: '1', tekst: gkT('Aan', 'On', 'An', 'Sí') },
  ],
  value: () => (showsFps() ? '1' : '0'),
  choose: (value) => {
    storeSetting(FPS_KEY, String(value));
    gkFpsMeter(showsFps());
  },
};

let fading: ReturnType<typeof setTimeout> | undefined;

/** A notice at the top of the page that goes by itself: what it says, and a smaller line. */
function gk203Melding(text: string, small: string, ms = STAYS): void {
  let notice = el('gk203-melding');
  if (!notice) {
    notice = make('div', { id: 'gk203-melding', attr: { role: 'status' } });
    document.body.append(notice);
  }
  const shown = notice;
  shown.replaceChildren(make('p', { tekst: text }), make('small', { tekst: small }));
  shown.hidden = false;
  shown.classList.remove('weg');
  clearTimeout(fading);
  fading = setTimeout(() => {
    shown.classList.add('weg');
    fading = setTimeout(() => (shown.hidden = true), FADE);
  }, ms);
}

/** "auto" has taken a lower level. */
export function tellStep(level: QualityLevel): void {
  const name = levelName(level);
  const text = gkT(
    `Graphics staan nu op ${name} zodat het spel soepel loopt.`,
    `Graphics set to ${name} so the game runs smoothly.`,
    `Grafik auf ${name} gestellt, damit es flüssig läuft.`,
    `Gráficos en ${name} para que el juego vaya fluido.`,
  );
  gk203Melding(
    `⚙ ${text}`,
    gkT(
      'Zelf kiezen kan altijd: pauze of Instellingen › Graphics.',
      'You can always choose yourself: pause or Settings › Graphics.',
      'Selbst wählen: Pause oder Einstellungen › Grafik.',
      'Puedes elegir: pausa o Ajustes › Gráficos.',
    ),
    STEP_STAYS,
  );
}

/** To the graphics level: in the pause of a race, else in the settings. */
function openSettings(): void {
  if (inRace(state) && !screenVisible('scr-start')) {
    pauseRace();
    return;
  }
  if (!screenVisible('scr-start')) showScreen('scr-start');
  toonMenu('instellingen');
}

/** Adds the settings button to the top bar, and the counter when the player wants it. */
export function startGraphics(): void {
  const button = makeButton({ id: 'gk203-inst', klasse: 'bar-knop', onClick: openSettings });
  const label = (): void => {
    button.textContent = `⚙ ${gkT('Instellingen', 'Settings', 'Einstellungen', 'Ajustes')}`;
  };
  label();
  window.addEventListener('gt-taal', label);
  mustFind('btn-volscherm').after(button);
  if (showsFps()) gkFpsMeter(true);
}
