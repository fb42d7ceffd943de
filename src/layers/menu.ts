import { type Setting, type SettingListener, setSettingListeners } from '../core/settings';
import { __t } from '../core/text';
import { geluid } from '../sound/sound';
import { bouwPreview } from '../ui/carpreview';
import { drawControls, fillControls } from '../ui/controlspanel';
import { fillInfo } from '../ui/infopanel';
import { type MenuPanel, redrawPanel, setPanels } from '../ui/menu';
import { drawPauseSettings } from '../ui/pause';
import { schermZichtbaar } from '../ui/screens';
import { drawSettings, HANDLING, LANGUAGE, QUALITY, SOUND, setSettings } from '../ui/settings';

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

/** Who hears of a changed setting, in order. */
const SETTING_LISTENERS: readonly SettingListener[] = [
  { name: 'volumes', work: geluid.zetVolumes },
  { name: 'car preview', work: () => schermZichtbaar('scr-start') && bouwPreview() },
  { name: 'menu panel', work: () => schermZichtbaar('scr-start') && redrawPanel() },
  { name: 'pause', work: () => schermZichtbaar('scr-pauze') && drawPauseSettings() },
];

export function setUpMenu(): void {
  setPanels(PANELS);
  setSettings(SETTINGS);
  setSettingListeners(SETTING_LISTENERS);
}
