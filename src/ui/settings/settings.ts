/** The settings panel, and the settings that belong to the game as a whole. */
import type { Setting, SettingChoice, SettingDrawing } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import {
  GK219_VOLGORDE,
  gk219Kies,
  gk219Namen,
  gk219Stand,
  handlingTitle,
} from '../../race/model/handling';
import { drawChoice } from '../base/choice';
import { make, makeButton, setText } from '../base/dom';
import { knoppen } from '../base/languages';
import { tekenGeluidKnoppen } from './soundcontrols';

export const HANDLING: SettingChoice = {
  name: 'rijgevoel',
  title: handlingTitle,
  options: () => GK219_VOLGORDE.map((id) => ({ value: id, tekst: gk219Namen()[id][0] })),
  value: gk219Stand,
  choose: (value) => {
    const id = GK219_VOLGORDE.find((s) => s === value);
    if (id) gk219Kies(id);
  },
  explain: () => gk219Namen()[gk219Stand()][1],
};

export const SOUND: SettingDrawing = {
  name: 'geluid',
  title: () => __t('Geluid'),
  draw: tekenGeluidKnoppen,
};

function choiceGroup(group: Element, label: string): void {
  group.className = 'seg';
  group.setAttribute('role', 'radiogroup');
  group.setAttribute('aria-label', label);
}

const LANGUAGES = { nl: 'Nederlands', en: 'English', de: 'Deutsch', es: 'Español' };

/** Its buttons stay: another language loads the page again, or marks them by itself. */
export const LANGUAGE: SettingDrawing = {
  name: 'taal',
  title: () => __t('Taal'),
  draw: (place) => {
    choiceGroup(place, __t('Taal'));
    if (place.firstChild) return;
    place.append(
      ...Object.entries(LANGUAGES).map(([code, name]) =>
        makeButton({
          tekst: name,
          attr: { role: 'radio', 'aria-checked': 'false', 'data-taal': code, lang: code },
        }),
      ),
    );
    knoppen(place, true);
  },
};

let settings: readonly Setting[] = [];

/** Hands in the settings, in the order of the panel. */
export function setSettings(list: readonly Setting[]): void {
  settings = list;
}

/** Draws one setting, with its heading and its explanation, into an element of its own. */
export function drawSetting(place: HTMLElement, setting: Setting, id: string): void {
  if (!place.firstChild) {
    place.append(
      make('h3', { klasse: 'pk-label' }),
      make('div', { id }),
      make('p', { klasse: 'm-klein' }),
    );
  }
  const [title, group, explanation] = place.children;
  setText(title, setting.title());
  if ('draw' in setting) {
    setting.draw(group);
  } else {
    choiceGroup(group, setting.title());
    drawChoice(group, setting.options(), setting.value(), setting.choose);
  }
  const text = setting.explain?.() ?? '';
  setText(explanation, text);
  explanation.toggleAttribute('hidden', !text);
}

/** Draws the settings panel: when it opens, and after every change. */
export function drawSettings(panel: HTMLElement): void {
  for (const setting of settings) {
    let place = panel.querySelector<HTMLElement>(`[data-deel="${setting.name}"]`);
    if (!place) panel.append((place = make('section', { attr: { 'data-deel': setting.name } })));
    drawSetting(place, setting, `pk-${setting.name}`);
  }
}
