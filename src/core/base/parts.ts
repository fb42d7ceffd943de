/**
 * Lists in which features meet: the parts of a physics step, of a frame, of a race's set-up, and who
 * answers a moment of the game. Each list stands whole in src/layers/ and is handed down once, before
 * the game starts; nothing enters it later.
 */
import { addressValue } from './address';
import { reportFault } from './guard';

/** One entry. Every list has this shape, some with a field or two of their own. */
export interface Part<A, B = void> {
  name: string;
  /** address switch that leaves it out: "v190" for "v190=0", or with its value as in "geen222=1" */
  off?: string;
  /** the game can't go on without it: a fault isn't kept to the part */
  core?: true;
  when?: (a: A, b: B) => boolean;
  run: (a: A, b: B) => unknown;
}

const switchedOff = ({ off }: { off?: string }): boolean => {
  if (!off) return false;
  const [name, value = '0'] = off.split('=');
  return addressValue(name) === value;
};

/** The entries that the page's address leaves in. */
export const switchedOn = <P extends { off?: string }>(list: readonly P[]): readonly P[] =>
  list.filter((part) => !switchedOff(part));

/** The features that failed since the last race began: each is told once. */
const told = new Set<string>();

/** A new race tells its faults anew. */
export const forgetFaults = (): void => told.clear();

/** Runs one entry. A fault costs only the feature, with one warning a race that names it. */
export function runPart<A, B>(part: Part<A, B>, a: A, b: B): unknown {
  if (part.core) return part.when && !part.when(a, b) ? undefined : part.run(a, b);
  try {
    return part.when && !part.when(a, b) ? undefined : part.run(a, b);
  } catch (fault) {
    reportFault(part.name, fault, told);
    return undefined;
  }
}

/** The same for work that takes its time. */
async function finishPart<A, B>(part: Part<A, B>, a: A, b: B): Promise<void> {
  try {
    await runPart(part, a, b);
  } catch (fault) {
    if (part.core) throw fault;
    reportFault(part.name, fault, told);
  }
}

/** A list that a higher floor hands in. Before that it's empty, and the game runs without it. */
export class PartList<A, B = void, P extends Part<A, B> = Part<A, B>> {
  parts: readonly P[] = [];

  set(parts: readonly P[]): void {
    this.parts = switchedOn(parts);
  }

  run(a: A, b: B): void {
    for (const part of this.parts) runPart(part, a, b);
  }

  /** The same for work that takes its time; `pause` runs after each entry, and false ends it. */
  async inTurn(a: A, b: B, pause?: () => Promise<boolean>): Promise<boolean> {
    for (const part of this.parts) {
      await finishPart(part, a, b);
      if (pause && !(await pause())) return false;
    }
    return true;
  }

  /** The same all at once; resolves when the last is done. */
  async sideBySide(a: A, b: B): Promise<void> {
    await Promise.all(this.parts.map((part) => finishPart(part, a, b)));
  }
}
