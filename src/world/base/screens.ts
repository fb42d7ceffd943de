/** The big screens of a world, and what may stand between them and the cars. */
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

/** A screen that found its place: its foot, and where its front looks. */
export interface BigScreen extends Spot {
  kind: ScreenKind;
}

interface Screens {
  common: { screens: readonly BigScreen[] };
}

/** So far before a screen one looks at it (m). */
const LOOKED_AT = 70;
/** What a pole leaves free to both sides of its middle (m). */
const HALF = 9;
/** Who comes nearer sees it from more sides: so much wider is the view a metre farther from it (m). */
const OPENS = 0.2;

/** Where something stands as a screen sees it: before its front, and to a side of its middle (m). */
function seenFrom({ x, z, rot }: BigScreen, at: Pick<MeshInstance, 'x' | 'z'>) {
  const [dx, dz] = [at.x - x, at.z - z];
  return {
    ahead: dx * Math.sin(rot) + dz * Math.cos(rot),
    aside: Math.abs(dx * Math.cos(rot) - dz * Math.sin(rot)),
  };
}

/** Whether a pole would stand between the cars and a screen. */
export const beforeScreen = ({ common }: Screens, at: Pick<MeshInstance, 'x' | 'z'>): boolean =>
  common.screens.some((screen) => {
    const { ahead, aside } = seenFrom(screen, at);
    return ahead > 0 && ahead < LOOKED_AT && aside < HALF;
  });

/** The same for a tree whose crown reaches so far from its trunk (m). */
export const treeBeforeScreen = (
  { common }: Screens,
  at: Pick<MeshInstance, 'x' | 'z'>,
  crown: number,
): boolean =>
  common.screens.some((screen) => {
    const { ahead, aside } = seenFrom(screen, at);
    return (
      ahead > -crown && ahead < LOOKED_AT && aside < screen.kind.wide / 2 + crown + OPENS * ahead
    );
  });
