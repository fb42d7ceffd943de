/**
 * The people along a circuit: fans behind the guardrail all the way round, those on the banks in the
 * bends, and farther out a paddock with tents, stalls, cars and campers. The same at every visit.
 */
import { hex2rgb3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gk199LichtMob, kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { ROAD_SIDES, type Spot } from '../base/beside';
import { offBanks } from '../base/foothold';
import type { Person } from '../base/standing';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { showCrowd } from '../models/crowd';
import { asModels, gk184Persoon, peopleExist, type Thing } from '../models/people';
import { CROWD_SEATS, earthBank, evenBanks } from '../trackside/crowd';
import { isDry, onVerge, standingHeight, unevenness } from './spots';

/**
 * So many fans stand behind the rail at most; a phone that is spared shows the second number. Laps
 * longer than this (m) have more of them, so that nobody drives alone.
 */
const FANS = 1000;
const FANS_PHONE = 380;
const FANS_LAP = 3000;
/** On a lap there are about so many places for a group, never closer than this (samples). */
const PLACES = 220;
const PLACES_APART = 4;
const GROUP_CHANCE = 0.62;
/** Around the line they stand closer, from this sample to that one. */
const START = [-24, 44] as const;
/** Fans keep between these distances from the middle of the road (m). */
const FANS_FROM = ROAD_EDGE + 5.5;
const FANS_TO = ROAD_EDGE + 11;
/** What one of them takes (m). */
const PERSON = 0.35;
/** So does the paddock; what belongs to a thing may stand a little farther off. */
const PADDOCK_FROM = ROAD_EDGE + 18;
const PADDOCK_TO = ROAD_EDGE + 60;
const PADDOCK_MORE = 10;
/** Where something stands, it has room so much farther out (m). */
const PADDOCK_ROWS = [0, 9, 18];
/** Ground that rises by more than this share of a thing's radius carries nothing large. */
const LEVEL = 0.22;
/** What has wheels leans with the ground, up to this rise. */
const LEVEL_PARKED = 0.34;

/** A bank of people covers the ground so far around its middle (m). */
const BANK_REACH = 5.5;
/** Banks of people in the ice. */
const SNOW: Vec3 = [0.88, 0.92, 0.98];
/** The game's orange, worn by many. */
export const CLUB = hex2rgb3('#ff6600').map((v) => v ** 2.2) as Vec3;

const TENTS: readonly Vec3[] = [
  [1, 0.45, 0.15],
  [0.25, 0.5, 1],
  [1, 1, 1],
  [1, 0.85, 0.2],
  [0.9, 0.2, 0.3],
  [0.2, 0.75, 0.4],
];

/** What stands in a paddock: its models and how high they are (m). */
const KINDS = {
  tent: { keys: ['k_tent', 'k_tentLong'], height: 4.2 },
  foodTruck: { keys: ['p_sushitruck'], height: 3.3 },
  stall: { keys: ['p_marktkraam'], height: 3.1 },
  parasol: { keys: ['p_parasol'], height: 2.7 },
  car: {
    keys: [
      'c_sedan',
      'c_suv',
      'c_hatchback_sports',
      'c_sedan_sports',
      'c_taxi',
      'c_suv_luxury',
      'c_van',
      'c_police',
    ],
    height: (key: string) => (/van|suv/.test(key) ? 1.9 : 1.5),
  },
  camper: {
    keys: ['p_camper', 'p_caravan'],
    height: (key: string) => (key === 'p_camper' ? 3.4 : 3),
  },
  tower: { keys: ['k_bannerTowerRed', 'k_bannerTowerGreen'], height: 9 },
  board: { keys: ['k_billboard', 'k_billboardDouble_exclusive'], height: 8 },
  balloons: { keys: ['p_ballonnen'], height: 2.4 },
  flag: { keys: ['k_flagCheckers', 'k_flagRed'], height: 6.5 },
} as const;
type Kind = keyof typeof KINDS;

const WHEELED: ReadonlySet<Kind> = new Set(['car', 'camper', 'foodTruck']);

/** How much the ground rises per metre along x and z. */
const slopeAt = ({ floor }: World, { x, z }: Spot): [number, number] => [
  (floor(x + 2, z) - floor(x - 2, z)) / 4,
  (floor(x, z + 2) - floor(x, z - 2)) / 4,
];

/** So far from the road, only the shadows of what is large are missed. */
const CASTS: ReadonlySet<Kind> = new Set(['tent', 'foodTruck', 'stall', 'camper', 'board']);

/** By turns along the lap: what a place of the paddock has, and the ground it takes (m). */
const TURNS: readonly { kind: Kind; radius: number; scale?: number }[] = [
  { kind: 'tent', radius: 4, scale: 1.3 },
  { kind: 'foodTruck', radius: 4.5 },
  { kind: 'stall', radius: 3 },
  { kind: 'car', radius: 1.6 },
  { kind: 'camper', radius: 4 },
  { kind: 'tower', radius: 1.5 },
  { kind: 'board', radius: 4 },
  { kind: 'balloons', radius: 1.5, scale: 1.8 },
  { kind: 'flag', radius: 0.8 },
];

/** Whether people from the models stand along a circuit; else the hand-built crowds do. */
export const hasFans = ({ bioom }: World): boolean =>
  kwaliteit() !== 'laag' && bioom !== 'stad' && peopleExist();

/** Takes so many of a list, evenly spread over it. */
export const thinOut = <T>(list: readonly T[], most: number): readonly T[] =>
  list.length <= most
    ? list
    : list.filter(
        (_, i) => Math.floor(((i + 1) * most) / list.length) > Math.floor((i * most) / list.length),
      );

interface Fan {
  person: Person;
  cheers: boolean;
}

/** Fans and paddock, from one generator. */
export function gk187Circuit(w: World): undefined {
  const { def, path, L, room, common } = w;
  const { samples } = path;
  const r = rng(def.id.length * 53 + 19);
  const step = Math.max(PLACES_APART, Math.round(samples.length / PLACES));
  const fans: Fan[] = [];

  const fits = (spot: Spot, from: number, to: number, radius: number, level = LEVEL): boolean => {
    const { d } = L.idx(spot.x, spot.z, PADDOCK_TO + PADDOCK_MORE);
    return (
      d > from &&
      d < to &&
      isDry(w, spot.y) &&
      room.isFree(spot, radius) &&
      // People find a foothold anywhere; poles and balloons don't stand on a steep bank.
      (radius < 0.5 || unevenness(w, spot, Math.max(radius, 2)) <= level * Math.max(radius, 2))
    );
  };
  const put = (kind: Kind, things: readonly Thing[]) => {
    const { keys, height } = KINDS[kind];
    common.models.push(...asModels(keys, things, height, CASTS.has(kind)));
  };

  /** One more fan near sample i, where there is room for him. */
  const fan = (list: Fan[], i: number, side: -1 | 1, off: number, ahead: number): void => {
    const spot = onVerge(w, i, side, off, ahead);
    if (!fits(spot, FANS_FROM, FANS_TO, PERSON) || onWall(w.floor, spot.x, spot.z)) return;
    const cheers = r() < 0.5;
    const turn = spot.rot + 0.5 * (r() - 0.5);
    room.claim(spot, PERSON, 'slight');
    list.push({ cheers, person: gk184Persoon(r, spot.x, spot.y, spot.z, turn, CLUB) });
  };
  const group = (i: number, side: -1 | 1): void => {
    if (r() >= GROUP_CHANCE) return;
    const count = 4 + Math.floor(8 * r());
    for (let k = 0; k < count; k++)
      fan(fans, i, side, ROAD_EDGE + 6.2 + 3.2 * r(), 12 * (r() - 0.5));
  };

  /** A row of parked cars; false where none of them fits. */
  const cars = (i: number, side: -1 | 1, off: number, radius: number): boolean => {
    const parked: Thing[] = [];
    for (const ahead of [-8, -4.8, -1.6, 1.6, 4.8, 8]) {
      const spot = onVerge(w, i, side, off, ahead);
      if (!fits(spot, PADDOCK_FROM, PADDOCK_TO + PADDOCK_MORE, radius, LEVEL_PARKED)) continue;
      if (r() >= 0.85) continue;
      // Side by side with their noses to the road: they are longer than the gaps between them.
      const rot = spot.rot + 0.1 * (r() - 0.5);
      parked.push({ ...spot, rot, k: Math.floor(8 * r()), lean: slopeAt(w, spot) });
    }
    // Claimed together: they stand close.
    for (const car of parked) {
      room.claim(car, radius);
      put('car', [car]);
    }
    return parked.length > 0;
  };

  const paddock = (i: number, nr: number, side: -1 | 1): void => {
    const { kind, radius, scale = 1 } = TURNS[(nr + (side > 0 ? 3 : 0)) % TURNS.length];
    const off = ROAD_EDGE + 22 + 14 * r();
    if (kind === 'car') {
      PADDOCK_ROWS.some((more) => cars(i, side, off + more, radius));
      return;
    }
    const tint = kind === 'tent' ? TENTS[Math.floor(r() * TENTS.length)] : undefined;
    const wheeled = WHEELED.has(kind);
    const spot = PADDOCK_ROWS.map((more) => onVerge(w, i, side, off + more)).find((place) =>
      fits(place, PADDOCK_FROM, PADDOCK_TO, radius, wheeled ? LEVEL_PARKED : LEVEL),
    );
    if (!spot) return;
    const lean = wheeled ? slopeAt(w, spot) : undefined;
    put(kind, [{ ...spot, rot: spot.rot + 0.3 * (r() - 0.5), scale, tint, lean }]);
    room.claim(spot, radius);
    if (kind !== 'stall') return;
    for (const ahead of [-4, 0, 4]) {
      const shade = onVerge(w, i, side, off + 5, ahead);
      if (!fits(shade, ROAD_EDGE + 16, PADDOCK_TO + PADDOCK_MORE, 1.5)) continue;
      put('parasol', [{ ...shade, rot: 6 * r() }]);
      room.claim(shade, 1.5);
    }
  };

  for (let i = 0, nr = 0; i < samples.length; i += step, nr++) {
    for (const side of ROAD_SIDES) {
      group(i, side);
      paddock(i, nr, side);
    }
  }
  // The most of them want to see the start.
  const atStart: Fan[] = [];
  for (let i = START[0]; i < START[1]; i++)
    for (const side of ROAD_SIDES)
      for (let k = 0; k < 2; k++) fan(atStart, i, side, ROAD_EDGE + 6.2 + 3.2 * r(), 4 * r());
  // There must be some left for every stretch of the lap.
  const all = (gk199LichtMob() ? FANS_PHONE : FANS) * Math.max(1, path.totalLength / FANS_LAP);
  const most = Math.round(all) - atStart.length;
  for (const { person, cheers } of [...atStart, ...thinOut(fans, most)])
    common.people[cheers ? 'cheering' : 'standing'].push(person);
}

/** People from the models take the places of the hand-built crowds, which leave their banks. */
export function seatFans(w: World): Build {
  const { common, zet, def } = w;
  const banks: MeshInstance[] = common.crowds.flat();
  for (const list of common.crowds) list.length = 0;
  evenBanks(banks);
  const r = rng(def.id.length * 31 + 7);
  const share = gk199LichtMob() ? 0.3 : 0.62;
  for (const { x, y, z, rot = 0 } of banks) {
    const c = Math.cos(rot);
    const d = Math.sin(rot);
    for (const seat of CROWD_SEATS) {
      if (r() > share) continue;
      const sx = seat.x + 0.3 * (r() - 0.5);
      const px = x + sx * c + seat.z * d;
      const pz = z - sx * d + seat.z * c;
      const person = gk184Persoon(
        r,
        px,
        // A bank lies in ground that may rise behind it.
        Math.max(y + seat.y, w.floor(px, pz)),
        pz,
        rot + Math.PI + 0.4 * (r() - 0.5),
        CLUB,
      );
      const list = common.people[r() < 0.75 ? 'cheering' : 'standing'];
      // Where a higher bank reaches over this one, nobody stands.
      const covered = banks.some(
        (bank) => bank.y > y + 0.2 && Math.hypot(bank.x - px, bank.z - pz) < BANK_REACH,
      );
      if (!covered) list.push(person);
    }
  }
  return () => zet(earthBank(w.bioom === 'ijs' ? SNOW : undefined), banks);
}

/** Whoever came to stand on a bank too steep for that goes elsewhere, once everybody has his place. */
export function leaveBanks(w: World): undefined {
  const { people } = w.common;
  const height = (x: number, z: number) => standingHeight(w, x, z);
  people.cheering = offBanks(w, people.cheering, PERSON, height);
  people.standing = offBanks(w, people.standing, PERSON, height);
  return undefined;
}

/** Draws the people of all parts. */
export const placeFans = ({ groep, common: { people } }: World): void =>
  void showCrowd(groep, people.cheering, people.standing, people.stands);
