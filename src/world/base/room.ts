/** The record of the ground that is taken in a world: parts claim it while they plan. */

import type { MeshInstance } from '../../core/shapes/mesh';

/** Side of the cells into which claims are sorted (m). */
const CELL = 32;
/** Share of a claim's radius that whole buildings in a row keep clear of. */
const ROW = 0.8;

type Spot = Pick<MeshInstance, 'x' | 'z'>;

interface Claim {
  x: number;
  z: number;
  r: number;
  slight: boolean;
}

export interface Room {
  /**
   * Takes a round piece of ground. A slight thing, such as a sign or a mast, keeps other things
   * away, but plants grow beside it and houses stand behind it.
   */
  claim(spot: Spot, r: number, weight?: 'slight'): void;
  /** Whether nothing stands within r metres. */
  isFree(spot: Spot, r?: number): boolean;
  /** The same for plants and large buildings, which don't mind slight things. */
  isOpen(spot: Spot, r?: number): boolean;
  /** The same for a rectangle around a spot, turned with it. */
  isOpenBox(spot: MeshInstance, wide: number, deep: number): boolean;
}

export function makeRoom(): Room {
  const cells = new Map<number, Claim[]>();
  /** Whether a test holds for a claim in one of the cells within r metres. */
  const some = ({ x, z }: Spot, r: number, test: (cell: Claim[], key: number) => boolean) => {
    const x1 = Math.floor((x + r) / CELL);
    const z1 = Math.floor((z + r) / CELL);
    for (let cx = Math.floor((x - r) / CELL); cx <= x1; cx++) {
      for (let cz = Math.floor((z - r) / CELL); cz <= z1; cz++) {
        const key = cx * 65536 + cz;
        if (test(cells.get(key) ?? [], key)) return true;
      }
    }
    return false;
  };
  const isClear = (spot: Spot, r: number, slight: boolean): boolean =>
    !some(spot, r, (cell) =>
      cell.some((c) => (slight || !c.slight) && Math.hypot(c.x - spot.x, c.z - spot.z) < c.r + r),
    );
  return {
    claim({ x, z }, r, weight) {
      const claim = { x, z, r, slight: weight === 'slight' };
      some(claim, r, (cell, key) => {
        cell.push(claim);
        cells.set(key, cell);
        return false;
      });
    },
    isFree: (spot, r = 0) => isClear(spot, r, true),
    isOpen: (spot, r = 0) => isClear(spot, r, false),
    isOpenBox({ x, z, rot = 0 }, wide, deep) {
      const c = Math.cos(rot);
      const s = Math.sin(rot);
      const meets = (k: Claim): boolean => {
        const dx = k.x - x;
        const dz = k.z - z;
        const r = ROW * k.r;
        return (
          !k.slight &&
          Math.abs(dx * c - dz * s) < wide / 2 + r &&
          Math.abs(dx * s + dz * c) < deep / 2 + r
        );
      };
      return !some({ x, z }, Math.hypot(wide, deep) / 2, (cell) => cell.some(meets));
    },
  };
}
