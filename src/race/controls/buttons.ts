/** The buttons of a race as keys, controllers and fingers press them. */
import { inRace } from '../model/phase';
import type { RaceState } from '../model/types';
import type { Surface } from './surface';
import { inZone, type Zone } from './touchzones';

/** What a button drives for as long as it is held. */
export type HoldId = 'left' | 'right' | 'gas' | 'rem' | 'boost';

/** A button of the race as the player's devices know it; any of them may be missing. */
export interface Control {
  name: string;
  /** keys, by their code */
  keys?: readonly string[];
  /** buttons of a game controller, numbered as in the standard layout */
  pad?: readonly number[];
  /** where it lies now; nothing where it isn't */
  place?: (on: Surface) => Zone | null | undefined;
  holds?: HoldId;
  /** what a press does, however short */
  press?: (race: RaceState) => void;
  /** when a press counts; absent: while the race moves or waits for green */
  when?: (race: RaceState) => boolean;
}

let controls: readonly Control[] = [];
/** Every key that belongs to a race. */
let raceKeys: ReadonlySet<string> = new Set();
/** The keys and controller buttons of what is held. */
const held: Record<HoldId, { keys: string[]; pad: number[] }> = {
  left: { keys: [], pad: [] },
  right: { keys: [], pad: [] },
  gas: { keys: [], pad: [] },
  rem: { keys: [], pad: [] },
  boost: { keys: [], pad: [] },
};

/** Hands in the buttons. Where two share a key or a place, the first that counts now has it. */
export function setControls(list: readonly Control[]): void {
  controls = list;
  raceKeys = new Set(list.flatMap((c) => c.keys ?? []));
  for (const id of Object.keys(held) as HoldId[]) {
    const own = list.filter((c) => c.holds === id);
    held[id] = { keys: own.flatMap((c) => c.keys ?? []), pad: own.flatMap((c) => c.pad ?? []) };
  }
}

export const isRaceKey = (code: string): boolean => raceKeys.has(code);
export const heldKeys = (id: HoldId): readonly string[] => held[id].keys;
export const heldPad = (id: HoldId): readonly number[] => held[id].pad;

const counts = (c: Control, race: RaceState): boolean =>
  c.when ? c.when(race) : inRace(race) && !race.pauze;

/** Presses the button that this key belongs to now. */
export const pressKey = (race: RaceState, code: string): void =>
  controls.find((c) => c.press && c.keys?.includes(code) && counts(c, race))?.press?.(race);

/** The same for a button of a game controller. */
export const pressPad = (race: RaceState, nr: number): void =>
  controls.find((c) => c.press && c.pad?.includes(nr) && counts(c, race))?.press?.(race);

/** Presses the button at a point; false when there is none, or one that goes on being held. */
export function pressAt(race: RaceState, on: Surface, x: number, y: number): boolean {
  const hit = controls.find((c) => c.press && counts(c, race) && inZone(c.place?.(on), x, y));
  hit?.press?.(race);
  return !!hit && !hit.holds;
}

/** What a finger at a point holds. */
export const holdAt = (on: Surface, x: number, y: number): HoldId | undefined =>
  controls.find((c) => c.holds && inZone(c.place?.(on), x, y))?.holds;

/** Where a button lies on a display. */
export const placeOf = (name: string, on: Surface): Zone | null =>
  controls.find((c) => c.name === name)?.place?.(on) ?? null;
