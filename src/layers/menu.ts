/** The panels of the menu, in the order of their tiles. */
import { CITY_TIME } from '../city/citytime';
import type { Part } from '../core/base/parts';
import type { Setting } from '../core/base/settings';
import { __t } from '../core/base/text';
import { STEERING } from '../race/controls/tilt';
import { ITEM_BUTTON } from '../race/display/itemslot';
import { s3MenuInfo } from '../stunt/menu';
import type { CircuitDef } from '../track/model/types';
import { type MenuPanel, setPanels } from '../ui/base/menu';
import { tekenMissies, tekenTrofeeen } from '../ui/career/panels';
import { drawGarage, fillGarage, garageFoot } from '../ui/garage/looks';
import { drawRating } from '../ui/garage/ppline';
import { fillShowroom, showroomFoot, tekenShowroom } from '../ui/garage/showroom';
import { tekenWerkplaats } from '../ui/garage/workshop';
import { drawInfo, fillInfo } from '../ui/infopanel';
import { type OwnDrawing, setOwnDrawings } from '../ui/picker/circuitinfo';
import { RACE_OPTIONS } from '../ui/picker/raceoptions';
import { drawStuntMap } from '../ui/picker/stuntcard';
import { setModelBuilder } from '../ui/picker/tablemodel';
import { drawControls, fillControls } from '../ui/settings/controlspanel';
import { FRAME_RATE, QUALITY } from '../ui/settings/graphics';
import { drawSettings, HANDLING, LANGUAGE, SOUND, setSettings } from '../ui/settings/settings';
import { STUNT_CAMERA } from '../ui/settings/stuntcamera';

/** Every panel of the main menu, in the order of its tiles and of the links below them. */
export const PANELS: readonly MenuPanel[] = [
  {
    name: 'werkplaats',
    // A function and not a string, so that the text is looked up when the panel is drawn and
    // follows a change of language. A plain string would keep the language from when this module
    // loaded.
    title: () => __t('Werkplaats'),
    tile: () => __t('meer pk: motor, turbo, banden'),
    // Only gives the empty body its id, and tekenWerkplaats does the content. Ids must differ
    // between panels, as they share one page.
    fill: (body) => {
      body.id = 'wp-inhoud';
    },
    draw: tekenWerkplaats,
  },
  {
    name: 'showroom',
    title: () => __t('Showroom'),
    tile: () => __t("alle auto's bekijken en kopen"),
    fill: fillShowroom,
    draw: tekenShowroom,
    foot: showroomFoot,
  },
  {
    name: 'garage',
    // The names 'garage', 'showroom' and 'werkplaats' are compared as plain strings in hears.ts
    // when a panel is left. Renaming one only here would silently skip its leaving steps, such as
    // the checkout after the garage.
    title: () => __t('Garage'),
    tile: () => __t('lak, velgen, bodykit en meer'),
    fill: fillGarage,
    draw: drawGarage,
    foot: garageFoot,
  },
  {
    name: 'missies',
    title: () => __t('Missies'),
    tile: () => __t('elke dag nieuw'),
    fill: (body) => {
      body.id = 'mi-inhoud';
    },
    draw: tekenMissies,
  },
  {
    name: 'trofeeen',
    title: () => __t('Trofeeën'),
    tile: () => __t('wat je allemaal haalde'),
    fill: (body) => {
      body.id = 'tr-inhoud';
    },
    draw: tekenTrofeeen,
  },
  {
    name: 'instellingen',
    // This panel has no fill, so draw does all of its content. The two after it have no tile text.
    title: () => __t('Instellingen'),
    tile: () => __t('geluid, graphics en taal'),
    draw: drawSettings,
  },
  { name: 'besturing', title: () => __t('Besturing'), fill: fillControls, draw: drawControls },
  { name: 'info', title: () => __t('Hoe werkt het'), fill: fillInfo, draw: drawInfo },
];

/** The settings panel from top to bottom. */
const SETTINGS: readonly Setting[] = [
  HANDLING,
  CITY_TIME,
  SOUND,
  QUALITY,
  FRAME_RATE,
  STUNT_CAMERA,
  ITEM_BUTTON,
  STEERING,
  LANGUAGE,
];

/** What stands below the choices of the circuit picker. */
const RACE_OPTION_LINES: readonly Part<CircuitDef>[] = [{ name: 'rating', run: drawRating }];

/** Circuits whose facts and small map come from elsewhere. */
export const OWN_DRAWINGS: readonly OwnDrawing[] = [{ info: s3MenuInfo, teken: drawStuntMap }];

/**
 * Hands the lists above to the code that draws them. Something new goes into its list, and its
 * place there is its place on the screen.
 */
export function setUpMenu(): void {
  setOwnDrawings(OWN_DRAWINGS);
  RACE_OPTIONS.set(RACE_OPTION_LINES);
  setPanels(PANELS);
  setSettings(SETTINGS);
  // The tables module is fetched when the builder is first called, which keeps it out of the first
  // load. Later calls get the same module back. If fetching fails, the promise rejects and the
  // caller has to deal with it.
  setModelBuilder(async () => (await import('./tables')).buildModel);
}
