/** The items: what each is, how likely it comes to whom, and when a computer driver uses it. */
import { __t } from '../core/base/text';
import type { CarState, ItemId, RaceState } from '../race/model/types';

/** Whom a computer driver waits for before it uses an item. */
export type Target = 'ahead' | 'behind' | 'beside';

export interface ItemKind {
  naam: string;
  /** of its slot, its messages and its flash */
  kleur: string;
  /** how often it comes; `p` is 0 for the leader and 1 for the last */
  weight: (p: number) => number;
  /** the same for computer cars, as a factor */
  rivals?: number;
  waitsFor?: Target;
}

/** In the order of the wheel. */
export const ITEMS: Readonly<Record<ItemId, ItemKind>> = {
  stekels: { naam: 'Wielstekels', kleur: '#f97316', weight: () => 10, waitsFor: 'beside' },
  raket: { naam: 'Zoekraket', kleur: '#ef4444', weight: () => 13, waitsFor: 'ahead' },
  koplopers: {
    naam: 'Koplopersraket',
    kleur: '#3b82f6',
    weight: (p) => (p > 0.45 ? 4 + 6 * p : 0),
  },
  olie: {
    naam: 'Olievlek',
    kleur: '#a3a3a3',
    weight: (p) => 4 + 14 * (1 - p),
    rivals: 0.55,
    waitsFor: 'behind',
  },
  spijker: {
    naam: 'Spijkermat',
    kleur: '#e5e7eb',
    weight: (p) => 4 + 10 * (1 - p),
    rivals: 0.55,
    waitsFor: 'behind',
  },
  rook: {
    naam: 'Rookgordijn',
    kleur: '#94a3b8',
    weight: (p) => 3 + 9 * (1 - p),
    rivals: 0.7,
    waitsFor: 'behind',
  },
  schild: { naam: 'Schildbel', kleur: '#22d3ee', weight: (p) => 9 + 4 * (1 - p) },
  ster: { naam: 'Superster', kleur: '#facc15', weight: (p) => 0.6 + 9 * p },
  nitro: { naam: 'Nitrotank', kleur: '#fb923c', weight: (p) => 1.5 + 8 * p },
  mega: { naam: 'Mega-auto', kleur: '#a855f7', weight: (p) => 0.8 + 7 * p },
  duivel: { naam: 'Duivelsbox', kleur: '#dc2626', weight: () => 0 },
};

/** What the wheel may give; the devil's box holds its own. */
export const ITEM_IDS: readonly ItemId[] = (Object.keys(ITEMS) as ItemId[]).filter(
  (id) => id !== 'duivel',
);

export const itemName = (id: ItemId): string => __t(ITEMS[id].naam);

/** A car's place for the items, from 1; cars side by side share the better one. */
export function itemPositie(race: RaceState, car: CarState): number {
  let pos = 1;
  for (const o of race.cars) if (o.distance > car.distance) pos++;
  return pos;
}

/** How likely each item is at a place in the race: 0 leads, 1 is last. */
export const itemGewichten = (p: number): Record<ItemId, number> =>
  Object.fromEntries(ITEM_IDS.map((id) => [id, ITEMS[id].weight(p)])) as Record<ItemId, number>;

/** Draws an item for a car: who is behind gets the strong ones. */
export function kiesItem(race: RaceState, car: CarState): ItemId {
  const others = race.cars.length - 1;
  const p = others > 0 ? (itemPositie(race, car) - 1) / others : 0;
  const share = (id: ItemId): number =>
    ITEMS[id].weight(p) * (car.isPlayer ? 1 : (ITEMS[id].rivals ?? 1));
  let left = Math.random() * ITEM_IDS.reduce((sum, id) => sum + share(id), 0);
  for (const id of ITEM_IDS) {
    left -= share(id);
    if (left <= 0) return id;
  }
  return 'schild';
}
