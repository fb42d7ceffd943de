/** The kinds of race there are, handed in by layers/kinds.ts. */
import type { CircuitDef } from '../../track/model/types';
import type { RaceKind } from '../model/types';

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
