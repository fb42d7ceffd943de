/**
 * The villages of a country road: houses along both sides, with what stands before their doors. A
 * village claims its ground before everything else.
 */

import { hash2 } from '../../core/base/noise';
import type { MeshData, MeshInstance } from '../../core/shapes/mesh';
import type { Biome } from '../../track/model/types';
import { beside } from '../base/beside';
import { footprint } from '../base/scatter';
import type { Build, World } from '../base/types';
import { fitHeight, modelExists } from '../models/merged';
import { strandhuis } from './beach';
import { bouwSlingers } from './bunting';
import { MEX_KLEUR } from './colours';
import { boerderij, brievenbus, schuur } from './farm';
import { adobeHuis, kerkMex, marktkraam, pickup } from './pueblo';
import { villagers } from './villagers';

const HUTS = ['#ef8a8a', '#7fc8e8', '#f2d06b', '#9bd48a', '#f4a259'] as const;
const PICKUPS = ['#5b8cb8', '#c0543c'] as const;

/** From one house to the next: this much, and up to so much more (m). */
const NEXT = [15, 7] as const;
/** A church stands no farther than this from the middle of its village, and takes so much (m). */
const CHURCH_NEAR = 20;
const CHURCH_LONG = 26;
/** A fountain stands on the square beside the church: so far along, and from the road (m). */
const SQUARE = [24, 25] as const;
const FOUNTAIN = 3.4;
/** Groups of people at the guardrail: how far apart, from the middle of the road, and from things (m). */
const PEOPLE = { every: 19, off: 12.9, clear: 4.5, share: 0.62, kinds: 4 };
/** The street's own ground: circles along both sides, from the middle of the road (m). */
const YARD = { off: 24, radius: 10, every: 12 };

/** What a village is made of, by kind: one shape for all spots of a kind. */
type Kinds = Map<string, { shape: MeshData; spots: MeshInstance[] }>;

interface Village {
  start: number;
  length: number;
  r: () => number;
  /** a spot at a distance along the lap, so far from the middle of the road */
  at: (d: number, off: number, turn?: number) => MeshInstance;
  put: (kind: string, shape: () => MeshData, spot: MeshInstance) => void;
  /** it stands already */
  church: boolean;
  /** the middle of the square beside it */
  square?: MeshInstance;
}

/** Builds at one place of one side; returns how much more of the street that took (m). */
type Plot = (v: Village, d: number, off: number, side: 1 | -1) => number;

const pueblo: Plot = (v, d, off, side) => {
  const { r, at, put } = v;
  if (!v.church && side === 1 && Math.abs(d - v.start - v.length / 2) < CHURCH_NEAR) {
    v.church = true;
    put('church', kerkMex, at(d, 30));
    v.square = at(d + SQUARE[0], SQUARE[1]);
    return CHURCH_LONG;
  }
  const k = Math.floor(r() * MEX_KLEUR.length);
  const large = r() < 0.35;
  put(`house${k}${large}`, () => adobeHuis(MEX_KLEUR[k], large), at(d, off));
  const stall = r() < 0.25;
  if (stall) put(`stall${k % 3}`, () => marktkraam(MEX_KLEUR[k % 3], '#ffffff'), at(d + 6, 13.5));
  // Parked behind the guardrail, and behind the stall where there is one.
  if (r() < 0.2)
    put(
      `pickup${k % 2}`,
      () => pickup(PICKUPS[k % 2]),
      at(d + (stall ? 10.5 : 8), 13, Math.PI / 2),
    );
  return 0;
};

const hamlet: Plot = ({ r, at, put }, d, off) => {
  if (r() < 0.5) put('farmhouse', boerderij, at(d, off));
  else put('barn', schuur, at(d, 24));
  if (r() < 0.4) put('mailbox', brievenbus, at(d - 5, 12.6));
  return 0;
};

const huts: Plot = ({ r, at, put }, d) => {
  const colour = HUTS[Math.floor(r() * HUTS.length)];
  put(`hut${colour}`, () => strandhuis(colour), at(d, 16 + 4 * r()));
  return 0;
};

const PLOTS: Partial<Record<Biome, Plot>> = { mexico: pueblo, boer: hamlet };

function planVillage(w: World, start: number, length: number): Kinds {
  const { r, floor } = w;
  const kinds: Kinds = new Map();
  const plot = PLOTS[w.bioom] ?? huts;
  const v: Village = {
    start,
    length,
    r,
    church: false,
    at: () => ({ x: 0, y: 0, z: 0 }),
    put(name, shape, spot) {
      let kind = kinds.get(name);
      if (!kind) kinds.set(name, (kind = { shape: shape(), spots: [] }));
      // Level, on the highest ground under it: its foundations reach down to the rest.
      const c = Math.cos(spot.rot ?? 0);
      const s = Math.sin(spot.rot ?? 0);
      const heights = footprint(kind.shape).map(([x, z]) =>
        floor(spot.x + x * c + z * s, spot.z - x * s + z * c),
      );
      kind.spots.push({ ...spot, y: Math.max(...heights) - 0.04 });
    },
  };
  for (const side of [-1, 1] as const) {
    v.at = (d, off, turn = 0) => {
      const spot = beside(w, d, side, off, '+z');
      spot.rot += turn;
      return spot;
    };
    for (let d = start; d < start + length; d += NEXT[0] + r() * NEXT[1]) {
      const off = 19 + r() * 4;
      d += plot(v, d, off, side);
    }
  }
  gatherPeople(
    w,
    v,
    [...kinds.values()].flatMap(({ spots }) => spots),
  );
  if (v.square && modelExists('fontein')) {
    const { scale } = fitHeight('fontein', FOUNTAIN);
    w.common.models.push({ ...v.square, key: 'fontein', scale });
  }
  return kinds;
}

/** People stand at the guardrail wherever nothing else does. */
function gatherPeople(w: World, { start, length, put }: Village, taken: readonly MeshInstance[]) {
  for (let nr = 0; PEOPLE.every * (nr + 1) < length; nr++) {
    for (const side of [1, -1] as const) {
      if (hash2(nr, side, 61) > PEOPLE.share) continue;
      const d = start + PEOPLE.every * (nr + 0.3 + 0.6 * hash2(nr, side, 62));
      const spot = beside(w, d, side, PEOPLE.off, '+z');
      if (taken.some((p) => Math.hypot(p.x - spot.x, p.z - spot.z) < PEOPLE.clear)) continue;
      const kind = (nr + (side > 0 ? 1 : 0)) % PEOPLE.kinds;
      put(`people${kind}`, () => villagers(71 + kind, w.bioom === 'mexico'), spot);
    }
  }
}

/** Every village of the road. */
export function villages(w: World): Build | undefined {
  const { def, path, room, zet, bioom } = w;
  const all = def.wereld?.dorpen ?? [];
  if (all.length === 0) return undefined;
  const planned = all.map(([start, length]) => planVillage(w, start, length));
  for (const [start, length] of all) {
    for (let d = start; d < start + length; d += YARD.every)
      for (const side of [1, -1] as const)
        room.claim(beside(w, d, side, YARD.off, '+z'), YARD.radius);
  }
  for (const { shape, spots } of planned.flatMap((kinds) => [...kinds.values()])) {
    const radius = Math.max(...footprint(shape).map(([x, z]) => Math.hypot(x, z)));
    for (const spot of spots) room.claim(spot, radius);
  }
  return () => {
    for (const kinds of planned) for (const { shape, spots } of kinds.values()) zet(shape, spots);
    if (bioom === 'mexico') for (const [start, length] of all) bouwSlingers(w, path, start, length);
  };
}
