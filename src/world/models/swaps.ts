/** Puts made trees and rocks in the place of the hand-built ones, wherever those are scattered. */

import type * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import { kwaliteit, type QualityLevel } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { gfx2Aan } from '../../core/picture/photolayer';
import type { MeshData, MeshInstance } from '../../core/shapes/mesh';
import { byCell, type Replaced, type replaceCopies } from '../base/scatter';
import type { StandingModel } from '../base/standing';
import { byKit, softTint } from './copies';
import { GFX2_BOMEN, gkKitAan } from './library';
import { fitHeight, modelExists } from './merged';
import { pictureTrees } from './planetrees';

type Replace = typeof replaceCopies.base;

/** Trees this near to the road may be full models (m), and so many of each sort are. */
const NEAR = 70;
const MOST: Readonly<Record<QualityLevel, number>> = {
  ...{ ultra: 420, hoog: 260, middel: 150, laag: 150 },
};
/** Side of the ground cells of picture trees (m): they are light, so a draw may hold many. */
const CELL = 900;

/** The full models of a sort, by its first picture. */
const SORTS: Readonly<Record<string, readonly string[]>> = {
  den: ['q_den2', 'q_den4', 'q_den5'],
  loof: ['q_loof3', 'q_loof4', 'q_loof5'],
  populier: ['q_populier'],
};

/** Least and greatest coordinate along some of the axes. */
function reach({ p }: MeshData, axes: readonly number[]): number {
  let low = Infinity;
  let high = -Infinity;
  p.forEach((v, k) => {
    if (!axes.includes(k % 3)) return;
    low = Math.min(low, v);
    high = Math.max(high, v);
  });
  return high - low;
}

type RoadsideTree = MeshInstance & { d?: number };

/** Full models for the trees nearest to the road. */
function modelTrees(kinds: readonly string[], tall: number, list: readonly MeshInstance[]) {
  const keys = (ownValue(SORTS, kinds[0]) ?? []).filter(modelExists);
  if (keys.length === 0 || !gkKitAan()) return { models: [], others: list };
  const near = list
    .filter(({ d = 0 }: RoadsideTree) => d <= NEAR)
    .sort((a: RoadsideTree, b: RoadsideTree) => (a.d ?? 0) - (b.d ?? 0))
    .slice(0, MOST[kwaliteit()]);
  const height = Math.max(4, 1.15 * tall);
  const models = [...byKit(near, keys)].flatMap(([key, share]) => {
    const { scale } = fitHeight(key, height);
    return share.map(
      (k): StandingModel => ({
        ...k,
        key,
        y: k.y - 0.15,
        scale: scale * (k.scale || 1),
        tint: softTint(k.tint, 0.1),
      }),
    );
  });
  const taken = new Set(near);
  return { models, others: list.filter((k) => !taken.has(k)) };
}

/** Pictures for all other trees; null without any. */
function picturesOf(
  kinds: readonly string[],
  tall: number,
  list: readonly MeshInstance[],
): THREE.Object3D[] | null {
  const present = kinds.filter((kind) => Object.hasOwn(GFX2_BOMEN, kind));
  if (present.length === 0) return null;
  const height = Math.max(3, 1.05 * tall);
  return byCell(list, CELL).flatMap((cell) => {
    const trees = pictureTrees(present, cell, height);
    for (const o of trees) {
      o.userData.brok = true;
      // Shadows reach no farther from the road than the full models do.
      o.castShadow = false;
    }
    return trees;
  });
}

/** Models for the trees beside the road, pictures for all others. */
export const trees =
  (inner: Replace): Replace =>
  (m, list) => {
    const kinds = m._gfx2Boom;
    if (!kinds || !gfx2Aan()) return inner(m, list);
    const found = guarded('gfx2 boom', (): Replaced => {
      const tall = reach(m, [1]);
      const { models, others } = modelTrees(kinds, tall, list);
      const drawn = picturesOf(kinds, tall, others);
      return { models, drawn: drawn ?? [], others: drawn ? [] : others };
    });
    return found ?? inner(m, list);
  };

/** Height of a palm of scale 1 (m); boulders are as wide as the blocks that they stand for. */
const PALM = 9.5;

/** How deep a thing of scale 1 stands in the ground (m): bushes up to their widest. */
const SUNK = 0.15;
const SUNK_BUSH = 0.4;

/** Models for scattered boulders and bushes, and for palms. */
export const boulders =
  (inner: Replace): Replace =>
  (m, list) => {
    const keys = m._gfx2?.filter(modelExists) ?? [];
    if (keys.length === 0 || !gfx2Aan()) return inner(m, list);
    const half = reach(m, [0, 2]) / 2;
    const models = [...byKit(list, keys)].flatMap(([key, share]) => {
      const natural = fitHeight(key, 1);
      const wide = Math.max(...natural.half) / natural.scale;
      const size = key === 'palm' ? fitHeight(key, PALM).scale : half / wide;
      const sunk = m._mat === 'blad' ? SUNK_BUSH : SUNK;
      return share.map(
        (k): StandingModel => ({
          ...k,
          key,
          y: k.y - sunk * (k.scale || 1),
          scale: size * (k.scale || 1),
          tint: softTint(k.tint, 0.5),
        }),
      );
    });
    return { models, drawn: [], others: [] };
  };
