/** Rows of spectators in the colours of the place, along the fences of a circuit and the streets of a city. */
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import type { Person } from '../base/standing';
import { onLand, onWall } from '../base/surface';
import type { World } from '../base/types';
import { thinOut } from '../dressing/crowd';
import { gk217Langs, gk217Persoon } from '../dressing/festivities';
import { isDry, onVerge, standingHeight, unevenness } from '../dressing/spots';
import { modelExists } from '../models/merged';
import { asModels, peopleExist } from '../models/people';

const COLOURS: Readonly<Record<string, readonly string[]>> = {
  'gp-spa': ['#fae042', '#ed2939', '#111111'],
  'gp-nurburgring': ['#dd0000', '#ffce00', '#111111'],
  nurburgring: ['#dd0000', '#ffce00', '#111111'],
  'gp-monza': ['#ce2b37', '#ce2b37', '#009246'],
  'gp-silverstone': ['#012169', '#c8102e', '#ffffff'],
  'gp-suzuka': ['#bc002d', '#ffffff'],
  'gp-zandvoort': ['#ff7a00', '#ff7a00', '#ffffff'],
  'gp-monaco': ['#ce1126', '#ffffff'],
  ijsland: ['#02529c', '#ffffff', '#dc1e35'],
  'w-mexico': ['#ff2a8a', '#ffd400', '#22c55e'],
  'stad-rio': ['#ffdf00', '#009c3b', '#ffffff', '#002776'],
  'stad-ny': ['#b22234', '#ffffff', '#3c3b6e', '#111111'],
  nacht: ['#b22234', '#ffffff', '#3c3b6e', '#111111'],
  'stad-tokio': ['#ff2a8a', '#ffffff', '#00e5ff', '#111111'],
  'stad-amsterdam': ['#ff7a00', '#ff7a00', '#ffffff', '#21468b'],
  'stad-la': ['#ffd36b', '#111111', '#ffffff', '#e88aa8'],
  'stad-dubai': ['#ffffff', '#d4a017', '#00732f', '#111111'],
};
const OTHERS = ['#ff6a1a', '#ffffff', '#1d4ed8', '#ffd400'];

/** From the middle of the road, metres between two groups, and the most who fit in a lap. */
const OPEN = { off: ROAD_EDGE + 13, every: 21, most: 1100 };
const STREET = { off: ROAD_EDGE + GRASS_W + 0.9, every: 16, most: 900 };
const GROUP = 5;
/** Between two people of a group, and how uneven their row is (m). */
const APART = 1.1;
const UNEVEN = 0.4;
const ROOM = 0.35;
/** Share of those who clap. */
const CHEER = 0.6;

/** Bunches of balloons farther out: how many are tried, where (m), and their height. */
const BALLOONS = 10;
const BALLOONS_OFF = [40, 90] as const;
const BALLOONS_HIGH = 3.2;
/** Nobody ties them to a steep bank: there the ground differs by more within 2 m (m). */
const BALLOONS_SLOPE = 0.7;

function balloons(w: World, r: () => number): void {
  if (!modelExists('p_ballonnen')) return;
  const { path, L, room, common } = w;
  for (let k = 0; k < BALLOONS; k++) {
    const off = BALLOONS_OFF[0] + (BALLOONS_OFF[1] - BALLOONS_OFF[0]) * r();
    const side = r() < 0.5 ? 1 : -1;
    const spot = onVerge(w, Math.floor(path.samples.length * r()), side, off);
    const turn = 6 * r();
    if (L.idx(spot.x, spot.z, 60).d < BALLOONS_OFF[0] - 2) continue;
    if (!isDry(w, spot.y) || !room.isFree(spot, 1.5) || !onLand(L, spot.x, spot.z)) continue;
    if (unevenness(w, spot, 2) > BALLOONS_SLOPE) continue;
    room.claim(spot, 1.5);
    common.models.push(
      ...asModels(['p_ballonnen'], [{ ...spot, rot: turn }], BALLOONS_HIGH, false),
    );
  }
}

export const hasRows = (): boolean => kwaliteit() !== 'laag' && peopleExist();

export function gk217Rijen(w: World): undefined {
  const { path, L, def, room, floor, common } = w;
  const { off, every, most } = w.bioom === 'stad' ? STREET : OPEN;
  const depth = w.bioom === 'stad' ? 0.6 : 1.2;
  const colours = ownValue(COLOURS, def.id) ?? OTHERS;
  const r = rng(31 * path.samples.length + 7);
  const people: Person[] = [];
  for (const spot of gk217Langs(path, L, off, every, { beide: true })) {
    const s = path.samples[spot.i];
    const out = Math.atan2(spot.x - s.x, spot.z - s.z);
    const [c, d] = [Math.cos(out), Math.sin(out)];
    for (let k = 0; k < GROUP; k++) {
      const along = (k - (GROUP - 1) / 2) * APART + UNEVEN * (r() - 0.5);
      const back = depth * r();
      const turn = spot.kijk + 0.6 * (r() - 0.5);
      const x = spot.x + c * along + d * back;
      const z = spot.z - d * along + c * back;
      const y = standingHeight(w, x, z);
      const person = gk217Persoon(r, [x, y, z], turn, colours, 0.75);
      const clear = L.idx(x, z, 40).d > off - 2 && isDry(w, y) && !onWall(floor, x, z);
      if (clear && room.isFree(person, ROOM)) people.push(person);
    }
  }
  // There must be some left for the whole lap.
  for (const [nr, person] of thinOut(people, most).entries()) {
    room.claim(person, ROOM, 'slight');
    common.people[(nr * 0.618) % 1 < CHEER ? 'cheering' : 'standing'].push(person);
  }
  if (w.bioom !== 'stad') balloons(w, r);
}
