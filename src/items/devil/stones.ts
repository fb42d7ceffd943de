/** The red stones in the hardest bends: who takes them all gets two chances at the devil. */
import type { LevelId } from '../../core/base/settings';
import { gkT } from '../../core/base/text';
import { shakeCamera, showMessage } from '../../race/model/feedback';
import { flies } from '../../race/model/ground';
import type { DevilStone, RaceState, TrackPlace } from '../../race/model/types';
import { kromming, wrapDistance } from '../../track/model/along';
import { ROAD_HALF } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { groundBetween, itDz } from '../along';
import { gkDuivelKan } from './chance';
import { DEVIL_EVENTS } from './events';

/** Stones by level. */
const GK_ROOD_AANTAL: Readonly<Record<LevelId, number>> = {
  easy: 3,
  medium: 3,
  hard: 4,
  prof: 4,
  extreme: 5,
};

/** Shares of the lap between which they lie, and the metres between two places looked at. */
const LAP = { from: 0.08, to: 0.96, step: 8 };
/** Where the places take up less of the track than this, the stones lie closer together. */
const WHOLE = 0.75;
/** Free of coins, gems and boxes (m). */
const FREE = 22;
/** From the middle of the road (m). */
const ASIDE = ROAD_HALF - 1.75;
/** How near the player has to come, along and across the road, and across it in a test drive (m). */
const REACH = { along: 2.6, across: 2, testDrive: 6 };
export const CHANCES = 2;
/** Race time at which the player is told of them (s). */
const TOLD_AT = 1.2;

function bendAround(path: TrackPath, d: number): number {
  let sum = 0;
  for (let k = -15; k <= 15; k += 5) sum += Math.abs(kromming(path, d + k));
  return sum;
}

/** Places on a circuit, the hardest bends first, each on the outside of its bend. */
export function bendPlaces(path: TrackPath, taken: readonly number[]): TrackPlace[] {
  const L = path.totalLength;
  const places: { d: number; bend: number }[] = [];
  for (let d = LAP.from * L; d < LAP.to * L; d += LAP.step)
    if (!taken.some((other) => Math.abs(wrapDistance(other - d, L)) <= FREE))
      places.push({ d, bend: bendAround(path, d) });
  places.sort((a, b) => b.bend - a.bend);
  return places.map(({ d }) => ({ d, lat: kromming(path, d) < 0 ? -ASIDE : ASIDE }));
}

/** The first places that lie far enough from each other. */
function choose(race: RaceState, places: readonly TrackPlace[], count: number): TrackPlace[] {
  const all = places.map(({ d }) => d);
  const stretch = (Math.max(...all) - Math.min(...all)) / race.path.totalLength;
  const apart = (race.path.totalLength / (count + 2)) * Math.min(1, stretch / WHOLE);
  const chosen: TrackPlace[] = [];
  for (const place of places) {
    if (chosen.length === count) break;
    if (chosen.every(({ d }) => Math.abs(itDz(race, d, place.d)) > apart)) chosen.push(place);
  }
  return chosen;
}

/** Lays the stones of a new race, in a race that can have them. */
export function gkRoodBouw(race: RaceState): void {
  race._rood = null;
  if (!gkDuivelKan(race) || !race.kind.stonePlaces) return;
  const { path, items, _items, _edel } = race;
  const taken = [
    ...(_items ?? []).filter(({ soort }) => soort === 'munt'),
    ...(_edel?.lijst ?? []),
    ...(items?.boxen ?? []),
  ].map(({ d }) => d);
  const count = GK_ROOD_AANTAL[race.niveau];
  const places = race.kind.stonePlaces(path, taken);
  let chosen = choose(race, places, count);
  // The hardest bend of all may lie so that the others don't fit around it.
  for (let skip = 1; chosen.length < count && skip < places.length; skip++) {
    const other = choose(race, places.slice(skip), count);
    if (other.length > chosen.length) chosen = other;
  }
  // Every second one lies on the other side of its bend.
  const lijst = chosen.map(({ d, lat }, k) => ({ d, lat: k % 2 ? -lat : lat, genomen: -1 }));
  if (lijst.length > 0) race._rood = { lijst, rood: 0, verteld: false, misT: 0 };
}

const findDevil = (): string =>
  gkT(
    'pak een box en stop het rad op de duivel',
    'grab a box and stop the wheel on the grimmox',
    'nimm eine Box und stoppe beim Teufel',
    'coge una caja y para en el diablo',
  );

function tellOfThem(race: RaceState, n: number): void {
  showMessage(race, {
    tekst: gkT('DUIVELSSTENEN', 'GRIMMOX STONES', 'TEUFELSSTEINE', 'PIEDRAS DEL DEVAVI'),
    sub: gkT(
      `pak er ${n} en stop het rad op de duivel`,
      `grab ${n} and stop the wheel on the grimmox`,
      `nimm ${n} und stoppe das Rad beim Teufel`,
      `coge ${n} y para la ruleta en el diablo`,
    ),
    t: 3.2,
    kleur: '#ff3030',
  });
}

function take(race: RaceState, stone: DevilStone): void {
  const { _rood: stones, cars } = race;
  if (!stones) return;
  const n = stones.lijst.length;
  stone.genomen = race.raceTime;
  stones.rood++;
  shakeCamera(race, 0.25);
  if (stones.rood === n) {
    if (cars[0].it) cars[0].it.duivelKans = CHANCES;
    showMessage(race, {
      tekst: gkT(
        'DE DUIVEL WACHT!',
        'THE GRIMMOX AWAITS!',
        'DER TEUFEL WARTET!',
        '¡EL DEVAVI ESPERA!',
      ),
      sub: findDevil(),
      t: 3,
      kleur: '#ff2020',
    });
  } else {
    const name = gkT('DUIVELSSTEEN ', 'GRIMMOX STONE ', 'TEUFELSSTEIN ', 'PIEDRA DEL DEVAVI ');
    showMessage(race, { tekst: `${name}${stones.rood}/${n}`, t: 1.6, kleur: '#ff3030' });
  }
  DEVIL_EVENTS.run(race, { what: 'stone', left: n - stones.rood, stone });
}

/** One step: the player takes what he drives through, but not as the devil. */
export function stepStones(race: RaceState): void {
  const { _rood: stones, cars } = race;
  const [player] = cars;
  if (!stones || player.finished || flies(player)) return;
  if (!stones.verteld && race.raceTime > TOLD_AT) {
    stones.verteld = true;
    tellOfThem(race, stones.lijst.length);
  }
  if (race.duivel || stones.rood === stones.lijst.length) return;
  const across = race._proef154 ? REACH.testDrive : REACH.across;
  for (const stone of stones.lijst) {
    if (stone.genomen >= 0 || Math.abs(player.lateral - stone.lat) >= across) continue;
    if (Math.abs(groundBetween(race, player.distance, stone.d)) < REACH.along) take(race, stone);
  }
}
