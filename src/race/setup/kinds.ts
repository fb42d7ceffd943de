/** The kinds of race there are, handed in by layers/kinds.ts. */
import type { LevelId } from '../../core/base/settings';
import type { CircuitDef } from '../../track/model/types';
import type { RaceKind } from '../model/types';
import { raceNiveau, raceRondes } from './settings';

let kinds: readonly RaceKind[] = [];

/** The first kind that fits a track is the one it's raced as; the last fits all that are left. */
export function setKinds(list: readonly RaceKind[]): void {
  kinds = list;
}

export function kindOf(def: CircuitDef): RaceKind {
  const kind = kinds.find(({ fits }) => fits(def));
  if (!kind) throw new Error(`no kind of race for "${def.id}"`);
  return kind;
}

/** Laps and level of the next race on a track. Where there are no laps, there is one way to race. */
export const raceTerms = (def: CircuitDef): { laps: number; niveau: LevelId } =>
  kindOf(def).has.laps
    ? { laps: raceRondes(), niveau: raceNiveau() }
    : { laps: 1, niveau: 'medium' };
