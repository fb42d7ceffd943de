/** The buttons of the race display, in their order. */
import { __t, gkT } from '../core/base/text';
import { endFlight, filmRuns } from '../films/flyover';
import { gebruikItem } from '../items/use';
import { skipIntro } from '../race/boot';
import { togglePauze } from '../race/controls/pause';
import type { Surface } from '../race/controls/surface';
import type { TouchZones, Zone } from '../race/controls/touchzones';
import { drawBoostKnop } from '../race/display/boostbutton';
import { type RaceButton, setRaceButtons } from '../race/display/buttons';
import { itemSlotPlace, itemUI } from '../race/display/itemslot';
import { drawMuziekKnop } from '../race/display/musicbutton';
import { pauseButton, rowButton, startButton } from '../race/display/places';
import { drawStartButton } from '../race/display/startbutton';
import { drawBackButton, drawCamButton, drawPauzeKnop } from '../race/display/topbuttons';
import {
  drawBrakePedal,
  drawGasPedal,
  drawLeftPad,
  drawRightPad,
  drawStick,
} from '../race/display/touchbuttons';
import { inRace, onStartCard } from '../race/model/phase';
import { toggleCamera } from '../race/view/camera';
import { volgendNummer } from '../sound/musicchoice';

/** A touch control: it has a place only where one drives with fingers. */
const thumb =
  (name: keyof TouchZones) =>
  ({ touch, zones }: Surface): Zone | null | undefined =>
    touch ? zones[name] : null;
/** The row at the top right during the race, counted away from the pause button. */
const topRow =
  (nr: number) =>
  ({ w, racing }: Surface): Zone | null =>
    racing ? rowButton(w, nr) : null;

/**
 * Every button of the race, in the order in which the start card tells their keys and the display
 * draws them. Where two share a key, the first that counts at that moment has it.
 */
const RACE_BUTTONS: readonly RaceButton[] = [
  {
    name: 'skip the flight over the circuit',
    keys: ['Enter', 'Space', 'Escape', 'NumpadEnter'],
    pad: [0, 9],
    // Anywhere, also beside a notch.
    place: ({ w, h }) => ({ x: -w, y: -h, w: 3 * w, h: 3 * h }),
    when: filmRuns,
    press: endFlight,
  },
  {
    name: 'start',
    keys: ['Space', 'Enter', 'NumpadEnter'],
    pad: [0, 9],
    place: ({ w, h, touch, intro }) => (intro ? startButton(w, h, touch) : null),
    when: onStartCard,
    press: skipIntro,
    draw: drawStartButton,
  },
  {
    name: 'gas',
    drives: true,
    keys: ['ArrowUp', 'KeyW'],
    pad: [7],
    place: thumb('gas'),
    holds: 'gas',
    draw: drawGasPedal,
    row: {
      name: () => gkT('gas', 'throttle', 'Gas', 'acelerar'),
      colour: '#4ade80',
      caps: [['↑'], ['W']],
      help: () => __t('Gas'),
    },
  },
  {
    name: 'brake',
    drives: true,
    keys: ['ArrowDown', 'KeyS', 'ShiftLeft', 'ShiftRight'],
    pad: [6],
    place: thumb('rem'),
    holds: 'rem',
    draw: drawBrakePedal,
    row: {
      name: () => gkT('rem', 'brake', 'Bremse', 'frenar'),
      colour: '#ff5a4d',
      caps: [['Shift'], ['↓']],
      help: () => __t('Rem (tegelijk met gas mag)'),
    },
  },
  {
    name: 'left',
    drives: true,
    keys: ['ArrowLeft', 'KeyA'],
    place: thumb('links'),
    holds: 'left',
    draw: drawLeftPad,
    // Tells of both sides.
    row: {
      name: () => gkT('sturen', 'steer', 'lenken', 'girar'),
      colour: '#f6e7dd',
      caps: [
        ['←', '→'],
        ['A', 'D'],
      ],
      help: () => __t('Sturen'),
    },
  },
  {
    name: 'right',
    drives: true,
    keys: ['ArrowRight', 'KeyD'],
    place: thumb('rechts'),
    holds: 'right',
    draw: drawRightPad,
  },
  // A finger that comes down in its zone steers until it is lifted; see controls/held.ts.
  { name: 'stick', drives: true, place: thumb('stick'), draw: drawStick },
  {
    name: 'boost',
    drives: true,
    keys: ['Space', 'KeyX', 'KeyZ'],
    pad: [0, 2],
    place: thumb('boost'),
    holds: 'boost',
    press: (race) => {
      race.boost.vraag = true;
    },
    draw: drawBoostKnop,
    row: {
      name: () => gkT('boost', 'boost', 'Boost', 'turbo'),
      colour: '#38bdf8',
      caps: [['Spatie']],
      note: (race) => `max ${race.boost.aantal}${__t(', laadt zich weer op')}`,
      help: () => __t('Boost (max 3, laadt weer op)'),
    },
  },
  {
    name: 'item',
    // No page can keep a browser from closing its tab on Ctrl+W, and W is the throttle: only E is told.
    keys: ['KeyE', 'ControlLeft', 'ControlRight'],
    place: itemSlotPlace,
    when: (race) => inRace(race) && !race.pauze && race.items !== null && !race.duivel,
    press: (race) => gebruikItem(race, race.cars[0]),
    draw: itemUI,
    row: {
      name: () => gkT('box', 'item', 'Item', 'objeto'),
      colour: '#fbbf24',
      caps: [['E']],
      note: () =>
        gkT(
          'stop het rad, nog eens = gebruiken',
          'stop the wheel, again = use',
          'Rad stoppen, nochmal = benutzen',
          'para la ruleta, otra vez = usar',
        ),
      help: () =>
        gkT(
          'Rad stoppen en je item gebruiken',
          'Stop the wheel and use your item',
          'Rad stoppen und Item benutzen',
          'Parar la ruleta y usar tu objeto',
        ),
      when: ({ items }) => items !== null,
    },
  },
  {
    name: 'camera',
    keys: ['KeyC'],
    place: topRow(1),
    press: toggleCamera,
    draw: drawCamButton,
    row: {
      name: () => gkT('camera', 'camera', 'Kamera', 'cámara'),
      colour: '#b8a7a2',
      caps: [['C']],
      note: () => __t('cockpit of achter'),
      help: () => __t('Cockpit of achteraanzicht'),
    },
  },
  {
    name: 'music',
    keys: ['KeyN'],
    place: topRow(2),
    when: (race) => !race.raceDone,
    press: volgendNummer,
    draw: drawMuziekKnop,
  },
  // Where one can lose the road: back to the last checkpoint.
  {
    name: 'put back',
    keys: ['KeyR', 'Backspace'],
    place: ({ w, touch, racing, back }) => (touch && racing && back ? rowButton(w, 3) : null),
    when: (race) => race.kind.back !== undefined && inRace(race) && !race.pauze,
    press: (race) => race.kind.back?.(race),
    draw: drawBackButton,
    row: {
      name: () => gkT('terug', 'back', 'zurück', 'volver'),
      colour: '#c084fc',
      caps: [['R']],
      note: () =>
        gkT(
          'naar het laatste checkpoint',
          'to the last checkpoint',
          'zum letzten Checkpoint',
          'al último control',
        ),
      help: () =>
        gkT(
          'Stuntbaan: terug naar het laatste checkpoint',
          'Stunt track: back to the last checkpoint',
          'Stuntstrecke: zurück zum letzten Checkpoint',
          'Pista de stunts: volver al último control',
        ),
      when: ({ kind }) => kind.back !== undefined,
    },
  },
  {
    name: 'pause',
    keys: ['Escape', 'KeyP'],
    pad: [9],
    place: ({ w, racing }) => (racing ? pauseButton(w) : null),
    when: inRace,
    press: togglePauze,
    draw: drawPauzeKnop,
    row: {
      name: () => gkT('pauze', 'pause', 'Pause', 'pausa'),
      colour: '#b8a7a2',
      caps: [['Esc']],
      help: () => __t('Pauze'),
    },
  },
];

export const setUpButtons = (): void => setRaceButtons(RACE_BUTTONS);
