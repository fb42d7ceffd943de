/** The five trucks of a stunt race on their starting places. */
import { CAR_TYPES } from '../../data/cartypes';
import type { CarState } from '../../race/model/types';
import { makeCars } from '../../race/setup/grid';
import type { TrackPath } from '../../track/model/types';
import { AUTO, nieuweAuto } from '../car';
import { punt } from '../point';
import { S3_BANEN } from '../tracks';
import { trackOf } from './model';
import { TRUCK } from './owntruck';
import { firstPose } from './pose';
import { inForm } from './rivals';
import { copySync } from './sync';

/** Distance along the track and offset from its middle (m), the player's first. */
const GK213_GRID: readonly [number, number][] = [
  [26, 0],
  [20, -2.7],
  [20, 2.7],
  [13, -2.7],
  [13, 2.7],
];
/** Room between a truck and the edge (m). */
const ROOM = 1.6;

/** Opponents' colours by car number. */
const GK_S3_KLEUREN = ['#e11d48', '#2563eb', '#16a34a', '#f59e0b', '#a855f7', '#06b6d4'] as const;

/** How good the opponents are, as a share of the plain car, and how much that varies by race. */
const FORM = [0.78, 0.84, 0.89, 0.93] as const;
const VARIES = { least: 0.985, by: 0.03 };
/** The same on the first track and on the last; in between it grows from track to track. */
const HARDER = { first: 0.965, last: 0.985 };
/** How far behind a player who outruns them each settles (m), on the first track and on the last. */
const BEHIND = { first: [25, 60, 100, 140], last: [5, 40, 75, 110] } as const;
const lerp = (first: number, last: number, hard: number): number => first + hard * (last - first);

/** 0 on the first track, 1 on the last. */
function hardness({ id }: TrackPath): number {
  const ids = Object.keys(S3_BANEN);
  return Math.max(0, ids.indexOf(id)) / (ids.length - 1);
}

export function stuntGrid(path: TrackPath): CarState[] {
  const track = trackOf({ path });
  const hard = hardness(path);
  const cars = makeCars(path).slice(0, GK213_GRID.length);
  cars.forEach((car, i) => {
    const [s, offset] = GK213_GRID[i];
    const half = punt(track, s).b / 2 - ROOM;
    const x = Math.max(-half, Math.min(half, offset));
    if (Object.hasOwn(CAR_TYPES, TRUCK)) car.type = TRUCK;
    car.s3a = nieuweAuto(track, s, x);
    car.s3a.cpS = s;
    if (!car.isPlayer) {
      car.color = GK_S3_KLEUREN[(car.number - 1) % GK_S3_KLEUREN.length];
      const k = (i - 1) % FORM.length;
      const today = VARIES.least + VARIES.by * Math.random();
      car._form = FORM[k] * lerp(HARDER.first, HARDER.last, hard) * today;
      car.s3auto = inForm({ ...AUTO }, car._form);
      car._settles = lerp(BEHIND.first[k], BEHIND.last[k], hard);
    }
    car._lijn = car._lijnBasis = x;
    car._cpI = 0;
    copySync(track, car, 0);
    firstPose(car);
  });
  return cars;
}
