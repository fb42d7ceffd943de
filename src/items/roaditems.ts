/** Coins, boost pads and mystery boxes on the road of a free race. */
import { B, vrijeRit } from '../career/career';
import type { CoinReason } from '../career/rewardline';
import { credits } from '../career/wallet';
import { chain } from '../core/base/chain';
import { type GamePart, speldeel } from '../core/base/gameparts';
import { clamp } from '../core/base/math';
import { rng } from '../core/base/noise';
import { __t, gkT } from '../core/base/text';
import { shakeCamera, showMessage } from '../race/model/feedback';
import { giveSignal } from '../race/model/signals';
import { countsForPlayer } from '../race/model/state';
import type { CarState, RaceState, TrackItem } from '../race/model/types';
import { kromming } from '../track/model/along';
import { ROAD_HALF, STEP } from '../track/model/circuits';
import type { TrackPath } from '../track/model/types';
import { groundBetween } from './along';
import { ITEM_EVENTS, ROAD_COINS } from './events';
import { gkBoxPak } from './wheel';

/** Half the road on which they lie (m). */
const HALF = ROAD_HALF - 1.6;
/** Heading change over one sample, as the layout reckons with it. */
const turnAt = (path: TrackPath, d: number): number => kromming(path, d) * STEP;

type Random = () => number;

/** Rows of six coins: on the inside of a bend, or slanting over a straight. */
function layCoins(path: TrackPath, r: Random, out: TrackItem[]): void {
  for (let d = 160; d < path.totalLength - 80; d += 200 + 90 * r()) {
    const turn = turnAt(path, d + 15);
    const lat =
      Math.abs(turn) > 0.02 ? clamp(-60 * turn, -HALF, HALF) : (r() - 0.5) * 2 * 0.8 * HALF;
    const slant = (r() - 0.5) * 0.25;
    for (let k = 0; k < 6; k++)
      out.push({
        soort: 'munt',
        d: d + 6 * k,
        lat: clamp(lat + 6 * k * slant, -HALF, HALF),
        genomen: -1,
      });
  }
}

/** Boost pads, each on the next stretch that is straight. */
function layPads(path: TrackPath, r: Random, out: TrackItem[]): void {
  const L = path.totalLength;
  const bends = (d: number): boolean => {
    for (let k = 0; k <= 60; k += 10) if (Math.abs(turnAt(path, d + k)) > 0.015) return true;
    return false;
  };
  for (let d = 260; d < L - 120; d += 420 + 260 * r()) {
    for (let k = 0; k < 30 && bends(d); k++) d += 15;
    if (d > L - 100) return;
    out.push({ soort: 'pad', d, lat: (r() - 0.5) * 2 * (HALF - 0.5), genomen: -1 });
  }
}

/** Three mystery boxes, never in the middle of the road. */
function layBoxes({ totalLength }: TrackPath, r: Random, out: TrackItem[]): void {
  for (const part of [0.27, 0.58, 0.86]) {
    const d = totalLength * part + (r() - 0.5) * 60;
    const side = r() < 0.5 ? 1 : -1;
    out.push({ soort: 'box', d, lat: side * (1.5 + r() * (HALF - 1.5)), genomen: -1 });
  }
}

const PART_OF: Readonly<Record<TrackItem['soort'], GamePart>> = {
  munt: 'munten',
  pad: 'boostpads',
  box: 'boxen',
};

/** What lies on the road of a circuit; the same on every visit. */
export function roadLayout(path: TrackPath): TrackItem[] {
  const r = rng(Math.round(path.totalLength) * 7 + 3);
  const out: TrackItem[] = [];
  layCoins(path, r, out);
  layPads(path, r, out);
  layBoxes(path, r, out);
  return out;
}

/** Free races have them, as long as the coins go into this device's own wallet. */
const baanItemsAan = (race: RaceState): boolean =>
  credits.demo && B().baanItems && vrijeRit() && !race.geesten && !!race.kind.trackItems;

/** Lays a new race's road items. */
export const bouwBaanItems = chain((race: RaceState): void => {
  race._items = baanItemsAan(race)
    ? (race.kind.trackItems?.(race.path) ?? []).filter(({ soort }) => speldeel(PART_OF[soort]))
    : null;
});

/** How near the player has to come: along the road, and across it by kind (m). */
const REACH = { along: 2.6, munt: 1.7, pad: 2, box: 2.1 };
const PAD = { boost: 1.6, speed: 5, coins: 5 };
const BOX_COINS = 25;
const DOUBLE_TIME = 10;

/** Pays coins for what lay on the road. They only count for who drives himself. */
const earn = (race: RaceState, n: number, reason: CoinReason): void =>
  ROAD_COINS.run(race, { n, reason });

/** A mystery box in a race without items. */
function surprise(race: RaceState): void {
  const nr = ++race._sp.boxTel;
  const tekst = gkT('MYSTERYBOX!', 'MYSTERY BOX!', 'MYSTERYBOX!', '¡CAJA MISTERIOSA!');
  switch (Math.floor(7 * nr + 3 * Math.random()) % 3) {
    case 0:
      showMessage(race, { tekst, sub: `+${BOX_COINS} 🪙`, t: 1.6, kleur: '#ec4899' });
      earn(race, BOX_COINS, 'box');
      return;
    case 1:
      race.boost.over = race.boost.aantal;
      race.boost.laden = 0;
      showMessage(race, { tekst, sub: __t('boost vol'), t: 1.6, kleur: '#ec4899' });
      giveSignal('perfect');
      return;
    default: {
      race._sp.dubbelTot = race.raceTime + DOUBLE_TIME;
      const sub = gkT(
        '10 sec dubbele tokens',
        'double tokens for 10 s',
        '10 s doppelte Tokens',
        '10 s de tokens dobles',
      );
      showMessage(race, { tekst, sub, t: 1.8, kleur: '#facc15' });
      giveSignal('koop');
    }
  }
}

function take(race: RaceState, car: CarState, item: TrackItem): void {
  ITEM_EVENTS.run(race, { what: 'taken', item });
  if (item.soort === 'munt') {
    if (countsForPlayer(race)) race._sp.mMunt++;
    earn(race, 1, 'munten');
  } else if (item.soort === 'pad') {
    race.boost.actief = Math.max(race.boost.actief, PAD.boost);
    car.speed += PAD.speed;
    shakeCamera(race, 0.15);
    showMessage(race, {
      tekst: gkT('BOOSTPAD!', 'BOOST PAD!', 'BOOSTPAD!', '¡PLACA TURBO!'),
      sub: countsForPlayer(race) ? `+${PAD.coins} 🪙` : '',
      t: 1,
      kleur: '#38bdf8',
      kind: 'moment',
    });
    earn(race, PAD.coins, 'pads');
  } else if (!gkBoxPak(race, car)) surprise(race);
}

/** One step of what the player picks up. Everything is back in the next lap. */
export const baanItemStap = chain((race: RaceState, _dt: number): void => {
  const { _items, path, cars } = race;
  const [player] = cars;
  if (!_items || player.finished || !B().raceTokens) return;
  const lap = Math.floor(Math.max(0, player.distance) / path.totalLength);
  for (const item of _items) {
    if (item.genomen === lap || Math.abs(player.lateral - item.lat) >= REACH[item.soort]) continue;
    if (Math.abs(groundBetween(race, player.distance, item.d)) >= REACH.along) continue;
    item.genomen = lap;
    take(race, player, item);
  }
});
