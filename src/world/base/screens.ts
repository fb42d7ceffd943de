/** The big screens and boards of a world, and what may stand between them and the cars. */
import type { MeshInstance } from '../../core/shapes/mesh';
import type { Spot } from './beside';

/** Sizes of a kind of screen (m). */
export interface ScreenKind {
  wide: number;
  high: number;
  /** of its middle over the ground */
  middle: number;
  /** of the cabinet */
  deep: number;
}

/** A screen or a board that found its place: its foot, and where its front looks. */
export interface BigScreen extends Spot {
  kind: ScreenKind;
}

type Kind = 'screens' | 'billboards';

interface Screens {
  common: Readonly<Record<Kind, readonly BigScreen[]>>;
}

type Place = Pick<MeshInstance, 'x' | 'z'>;

/**
 * So far before it one looks at a screen, and what a pole leaves free to both sides of its middle (m).
 * Boards stand nearer to the road.
 */
const LOOKED_AT: Readonly<Record<Kind, { far: number; half: number }>> = {
  screens: { far: 70, half: 9 },
  billboards: { far: 30, half: 5 },
};
/** Who comes nearer sees it from more sides: so much wider is the view a metre farther from it (m). */
const OPENS = 0.2;

/**
 * Whether something so high (m) stands between the cars and a screen or a board. `half` tells how much
 * it leaves free to both sides of a screen's middle, so far before that.
 */
function hidesOne(
  { common }: Screens,
  at: Place,
  high: number,
  reach: number,
  half: (screen: BigScreen, kind: Kind, ahead: number) => number,
): boolean {
  const hides = (kind: Kind) => (screen: BigScreen) => {
    const { x, z, rot } = screen;
    const { middle, high: tall } = screen.kind;
    const [dx, dz] = [at.x - x, at.z - z];
    const ahead = dx * Math.sin(rot) + dz * Math.cos(rot);
    if (ahead <= -reach || ahead >= LOOKED_AT[kind].far || high < middle - tall / 2) return false;
    return Math.abs(dx * Math.cos(rot) - dz * Math.sin(rot)) < half(screen, kind, ahead);
  };
  return common.screens.some(hides('screens')) || common.billboards.some(hides('billboards'));
}

/** Whether a pole or a board would stand between the cars and a screen. */
export const beforeScreen = (w: Screens, at: Place, high = Infinity): boolean =>
  hidesOne(w, at, high, 0, (_, kind) => LOOKED_AT[kind].half);

/** The same for a tree whose crown reaches so far from its trunk (m). */
export const treeBeforeScreen = (w: Screens, at: Place, crown: number, high = Infinity): boolean =>
  hidesOne(w, at, high, crown, ({ kind }, _, ahead) => kind.wide / 2 + crown + OPENS * ahead);
