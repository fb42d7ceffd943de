/** The panels of the menu, in the order of their tiles. */
import { stad2Def } from '../city/cities';
import { CITY_TIME } from '../city/citytime';
import { cityModel } from '../city/model';
import type { Setting } from '../core/settings';
import { __t } from '../core/text';
import { drawControls, fillControls } from '../ui/controlspanel';
import { fillInfo } from '../ui/infopanel';
import { type MenuPanel, setPanels } from '../ui/menu';
import { drawSettings, HANDLING, LANGUAGE, QUALITY, SOUND, setSettings } from '../ui/settings';
import { type ModelLayer, setModelLayers } from '../ui/tableworld';

/** Every panel of the main menu, in the order of its tiles and of the links below them. */
export const PANELS: readonly MenuPanel[] = [
  {
    name: 'instellingen',
    title: () => __t('Instellingen'),
    tile: () => __t('geluid, graphics en taal'),
    draw: drawSettings,
  },
  { name: 'besturing', title: () => __t('Besturing'), fill: fillControls, draw: drawControls },
  { name: 'info', title: () => __t('Hoe werkt het'), fill: fillInfo },
];

/** The settings panel from top to bottom. */
const SETTINGS: readonly Setting[] = [HANDLING, CITY_TIME, SOUND, QUALITY, LANGUAGE];

/** What features add to the picker's models of circuits. */
const MODEL_LAYERS: readonly ModelLayer[] = [
  {
    name: 'city',
    houses: ({ id }) => stad2Def(id) !== null,
    extras: ({ groep, theme }, def, L) => cityModel(groep, def.id, L, theme),
  },
];

export function setUpMenu(): void {
  setPanels(PANELS);
  setSettings(SETTINGS);
  setModelLayers(MODEL_LAYERS);
}
