/** The panels of the menu, in the order of their tiles. */
import type { Setting } from '../core/settings';
import { __t } from '../core/text';
import { drawControls, fillControls } from '../ui/controlspanel';
import { fillInfo } from '../ui/infopanel';
import { type MenuPanel, setPanels } from '../ui/menu';
import { drawSettings, HANDLING, LANGUAGE, QUALITY, SOUND, setSettings } from '../ui/settings';
import { bouwStuntMaquette } from '../ui/stunttable';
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
const SETTINGS: readonly Setting[] = [HANDLING, SOUND, QUALITY, LANGUAGE];

/** What features do to the circuit models of the picker. */
const MODELS: readonly ModelLayer[] = [{ name: 'stunt tracks', eigen: bouwStuntMaquette }];

export function setUpMenu(): void {
  setModelLayers(MODELS);
  setPanels(PANELS);
  setSettings(SETTINGS);
}
