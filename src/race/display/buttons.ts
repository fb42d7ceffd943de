/** The buttons of a race as the player sees them, with what is told about their keys. */
import { __t, currentLanguage } from '../../core/base/text';
import { type Control, setControls } from '../controls/buttons';
import type { Zone } from '../controls/touchzones';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { Drawings } from './drawings';
import type { DisplayFrame } from './view';

/** What a player reads about a button's keys: on the start card, in the hint line and in the menu. */
export interface KeyRow {
  name: () => string;
  colour: string;
  /** caps; keys of the same meaning stand in groups with "or" in between */
  caps: readonly (readonly string[])[];
  /** shown beside the keys on the start card */
  note?: (race: RaceState) => string;
  /** what stands beside the keys in the menu */
  help: () => string;
  /** the races that have it; absent: all */
  when?: (race: RaceState) => boolean;
}

/** One button of the race, whole: `Control` has its place, its keys and what it does. */
export interface RaceButton extends Control {
  /** one drives with it: it isn't there in a test drive, in which the car does so itself */
  drives?: true;
  draw?: (b: DisplayFrame, z: Zone) => void;
  row?: KeyRow;
}

const DRAWN = new Drawings();
let rows: readonly KeyRow[] = [];

/** Hands in the race's buttons, for the devices and for the display. */
export function setRaceButtons(list: readonly RaceButton[]): void {
  DRAWN.set(
    list.map(({ name, draw, place, drives }) => ({
      name,
      when: ({ race }) => !(drives && race._proef154),
      run(b) {
        const zone = draw && place?.(b);
        if (zone) draw(b, zone);
      },
    })),
  );
  rows = list.flatMap((button) => button.row ?? []);
  language = '';
  setControls(list);
}

let language = '';
let translated: readonly KeyRow[] = [];

/** All keys one drives with, in the order in which they are read; their caps as the keyboard has them. */
export function allKeyRows(): readonly KeyRow[] {
  if (language !== currentLanguage()) {
    language = currentLanguage();
    translated = rows.map((row) => ({ ...row, caps: row.caps.map((group) => group.map(__t)) }));
  }
  return translated;
}

/** Those of the race that runs. */
export const keyRows = (): readonly KeyRow[] =>
  allKeyRows().filter(({ when }) => !when || (state && when(state)));

/** Draws every button that has a place now, in the order of the list. */
export const drawButtons = (b: DisplayFrame): void => DRAWN.run(b);
