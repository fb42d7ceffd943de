/** Gems on the road: two small ones, and a big one on the outside of the hardest bend. */
import { B } from '../career/career';
import { clamp } from '../core/base/math';
import { gkT } from '../core/base/text';
import { shakeCamera, showMessage } from '../race/model/feedback';
import { giveSignal } from '../race/model/signals';
import { countsForPlayer } from '../race/model/state';
import type { RaceState, TrackGem } from '../race/model/types';
import { kromming } from '../track/model/along';
import { ROAD_HALF } from '../track/model/circuits';
import type { TrackPath } from '../track/model/types';
import { groundBetween } from './along';

const HALF = ROAD_HALF - 1.6;
/** Free of coins so far to both sides, and the big one so far from the small ones (m). */
const CLEAR = 18;
const APART = 140;
const REACH = { along: 2.6, across: 1.9 };

function sharpness(path: TrackPath, d: number): number {
  let most = 0;
  for (let k = -20; k <= 20; k += 10) most = Math.max(most, Math.abs(kromming(path, d + k)));
  return most;
}

/** Where the gems of a circuit lie, clear of the coins at these distances. */
export function gemPlaces(path: TrackPath, coins: readonly number[]): TrackGem[] {
  const L = path.totalLength;
  const between = (a: number, b: number): number => {
    const d = Math.abs(a - b) % L;
    return Math.min(d, L - d);
  };
  const clear = (d: number): boolean => coins.every((c) => between(c, d) >= CLEAR);
  const small = [0.36, 0.71].map((part, nr): TrackGem => {
    let d = part * L;
    for (let k = 0; k < 12 && !clear(d); k++) d += 9;
    return { d: d % L, lat: (nr ? -1 : 1) * (HALF - 0.4), w: 1, genomen: -1 };
  });
  let best = 0.5 * L;
  let most = 0;
  for (let k = 0; k < 42; k++) {
    const d = (0.12 + 0.02 * k) * L;
    const bend = sharpness(path, d);
    if (bend <= most || !clear(d) || small.some((g) => between(g.d, d) <= APART)) continue;
    best = d;
    most = bend;
  }
  const side = kromming(path, best) >= 0 ? 1 : -1;
  return [...small, { d: best, lat: clamp(side * (HALF - 0.2), -HALF, HALF), w: 3, genomen: -1 }];
}

/** Lays the gems of a race that has coins on its road. */
export function gkEdelBouw(race: RaceState): void {
  const { _items, kind, path } = race;
  const coins = (_items ?? []).filter(({ soort }) => soort === 'munt').map(({ d }) => d);
  race._edel = _items && kind.has.rail ? { lijst: gemPlaces(path, coins) } : null;
}

export const GEM_COLOUR = { 1: 0x67e8f9, 3: 0xf472b6 } as const;

/** One step: each gem can be taken once in a race. */
export function stepGems(race: RaceState): void {
  const [player] = race.cars;
  if (!race._edel || player.finished || !B().raceTokens || !countsForPlayer(race)) return;
  for (const gem of race._edel.lijst) {
    if (gem.genomen >= 0 || Math.abs(player.lateral - gem.lat) >= REACH.across) continue;
    if (Math.abs(groundBetween(race, player.distance, gem.d)) >= REACH.along) continue;
    gem.genomen = race.raceTime;
    race._sp.edel += gem.w;
    const big = gem.w === 3;
    showMessage(race, {
      tekst: big
        ? gkT('GROTE EDELSTEEN!', 'BIG GEM!', 'GROSSER EDELSTEIN!', '¡GEMA GRANDE!')
        : gkT('EDELSTEEN!', 'GEM!', 'EDELSTEIN!', '¡GEMA!'),
      sub: `+${gem.w} 💎`,
      t: 1.6,
      kleur: `#${GEM_COLOUR[gem.w].toString(16).padStart(6, '0')}`,
    });
    giveSignal(big ? 'edel-groot' : 'edel');
    shakeCamera(race, 0.12);
  }
}
