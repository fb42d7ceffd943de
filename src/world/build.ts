/**
 * Builds a world from the list of its parts, in two passes: first every part claims its ground and
 * decides what will stand where, then every part places what it has.
 */

import { guarded } from '../core/base/guard';
import { switchedOn } from '../core/base/parts';
import type { Landscape } from '../track/model/types';
import type { Build, World, WorldRequest } from './base/types';

/** One thing that one sees in a world. `W` is what the parts of that kind of world share. */
export interface WorldPart<W = World> {
  name: string;
  /** address switch that leaves it out: "v190" for "v190=0", or with its value as in "geen222=1" */
  off?: string;
  /** whether this world has it */
  when?: (w: W) => boolean;
  /** there is no world without it: its fault ends the building */
  core?: true;
  /** claims its ground and decides what will stand where; returns what builds that */
  plan?: (w: W) => Build | undefined;
  /** builds what needs no ground of its own, and what several parts have planned together */
  place?: (w: W) => void;
}

/** A part whose plan fails places nothing; one warning names it. */
export function buildWorld<W extends { L: Landscape }>(
  survey: (ask: WorldRequest) => W,
  parts: readonly WorldPart<W>[],
  ask: WorldRequest,
): Landscape {
  const w = survey(ask);
  const run = ({ name, core }: WorldPart<W>, work: Build): void => {
    if (core) work();
    else guarded(name, work);
  };
  const planned: [WorldPart<W>, Build][] = [];
  for (const part of switchedOn(parts)) {
    run(part, () => {
      if (part.when && !part.when(w)) return;
      const build = part.plan?.(w);
      planned.push([
        part,
        () => {
          build?.();
          part.place?.(w);
        },
      ]);
    });
  }
  for (const [part, build] of planned) {
    const { children } = ask.groep;
    const before = children.length;
    run(part, build);
    // The bench tells by this name what a picture costs.
    for (let k = before; k < children.length; k++) children[k].userData.part ??= part.name;
  }
  return w.L;
}
