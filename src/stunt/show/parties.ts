/**
 * The party around a stunt track: people, flags and balloons at every big stunt, checkpoint, start and
 * finish, and blocks of fans beside the stunts.
 */
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import type { Person } from '../../world/base/standing';
import type { Build } from '../../world/base/types';
import { gk189Slingers, type LineEnd } from '../../world/dressing/bunting';
import { gk217Persoon } from '../../world/dressing/festivities';
import { type FlagSpot, gk217Vlaggen } from '../../world/dressing/flags';
import { asModels } from '../../world/models/people';
import { punt } from '../point';
import type { StuntTrackElement, StuntTrackPoint } from '../types';
import { density } from '../world/decor';
import { type StuntWorld, settle } from '../world/land/survey';
import { tone } from '../world/surfaces/skin';
import { upright } from '../world/surfaces/structures';
import { besideDeck, type Clear, clearOf, type Flat, groundUnder, inSight, toPoint } from './spots';

/** Colours of the party by land; the fans also wear white there, or black by night. */
const COLOURS: Readonly<Record<string, readonly string[]>> = {
  dag: ['#ff6a1a', '#ffd400', '#1d4ed8'],
  avond: ['#ff2a8a', '#ffb000', '#7c3aed'],
  ijs: ['#38bdf8', '#ffffff', '#1d4ed8'],
  zand: ['#ff7a00', '#ffd27a', '#b91c1c'],
  nacht: ['#ff00cc', '#00ff88', '#00ccff'],
  hel: ['#d4140c', '#111111', '#ff7a00'],
};
/**
 * Added for the fans alone, in planFans; a land without a row here keeps its three party colours.
 */
const EXTRA: Readonly<Record<string, string>> = {
  dag: '#ffffff',
  avond: '#ffffff',
  nacht: '#111111',
};
const coloursOf = (thema: string): readonly string[] => COLOURS[thema] ?? COLOURS.dag;

const BIG = ['looping', 'kurk', 'pijp', 'koker', 'wand'];
const isBig = ({ soort }: StuntTrackElement): boolean => BIG.includes(soort);

export const MARGINS = { aside: 4, below: 10, above: 8 };

/** A party is tried this far beside the road, from near to far (m), and takes so much room. */
const OUT = [28, 38, 48, 58, 68, 78, 88];
/**
 * Serves as the radius that is tested and claimed, so it has to hold the whole crowd, which stands
 * up to 13 m from the middle.
 */
const ROOM = 14;
const PEOPLE = 26;
const POLE = 13;
const CLOTH = 5.2;
const LINE = 7.4;
/** The ground under a party may differ by so much (m). */
const UNEVEN = 7;

/** A free place on either side, in sight of who comes; by turns the one or the other side goes first. */
function findPlace(
  w: StuntWorld,
  q: StuntTrackPoint,
  nr: number,
  out: readonly number[],
  radius: number,
  clear: Clear,
): Flat | null {
  for (const [a, far] of out.entries())
    for (const turn of [0, 1]) {
      // The side that goes first flips with each party and with each distance: for nr 0 the tries
      // run -28, 28, 38, -38, each counted from the road's edge.
      const side = (nr + a + turn) % 2 ? 1 : -1;
      const spot = besideDeck(q, side * (q.b / 2 + far));
      const [x, z] = spot;
      const y = w.floor(x, z);
      if (!clear(x, z, radius, y, y + 8) || !w.room.isFree({ x, z }, radius)) continue;
      const [low, high] = groundUnder(w, { x, z }, radius, radius);
      if (high - low > UNEVEN || !inSight(w, q.s, [x, y + 3, z])) continue;
      // Claimed after every test has passed, so a rejected place reserves nothing, and a later
      // search finds this one taken.
      w.room.claim({ x, z }, radius);
      return spot;
    }
  return null;
}

/**
 * Places are sought, claimed and filled with guests at once; the function returned sets up just
 * the flags and bunting gathered here.
 */
export function planParties(w: StuntWorld): Build {
  const { track, thema, groep, floor } = w;
  const { lengte, extra } = track;
  // Seeded from the track's length: 1200.7 gives 1200 * 11 + 217 = 13417. An extra draw anywhere
  // below shifts whatever is drawn after it.
  const r = rng(Math.floor(lengte) * 11 + 217);
  const colours = coloursOf(thema);
  const clear = clearOf(w, MARGINS);
  const flags: FlagSpot[] = [];
  const lines: LineEnd[] = [];
  const middles = extra.elementen.filter(isBig).map(({ s0, s1 }) => (s0 + s1) / 2);
  // Big stunts come first and so get first pick of the room, then checkpoints, then start and
  // finish. A party without a place still uses up its number.
  for (const [nr, s] of [...middles, ...extra.cp, 20, lengte - 20].entries()) {
    const q = punt(track, s);
    const spot = findPlace(w, q, nr, OUT, ROOM, clear);
    if (!spot) continue;
    const [x, z] = spot;
    const k = toPoint(spot, q);
    const people: Person[] = [];
    for (let n = 0; n < PEOPLE; n++) {
      // People spread up to 1.1 rad to either side of k, 2 to 13 m from the middle.
      const way = k + (r() - 0.5) * 2.2;
      const far = 2 + r() * 11;
      const [px, pz] = [x - far * Math.sin(way), z - far * Math.cos(way)];
      const turn = k + (r() - 0.5) * 0.5;
      people.push(gk217Persoon(r, [px, floor(px, pz), pz], turn, colours, 0.65));
    }
    // The full crowd is made first and then cut, so density doesn't change the draws that follow
    // for the balloons.
    w.invite({ models: [], cheering: people.slice(0, Math.ceil(PEOPLE * density())) });
    const poles = [1, -1].map((side): FlagSpot => {
      const [px, pz] = [x + side * 14 * Math.cos(k), z - side * 14 * Math.sin(k)];
      return { x: px, y: floor(px, pz), z: pz, wind: k };
    });
    // The poles stand on the rim of the claimed circle, so each needs its own test, and higher up.
    // They come in pairs or not at all, which gives each line both its ends.
    if (poles.every((pole) => clear(pole.x, pole.z, 3, pole.y, pole.y + 10))) {
      flags.push(...poles);
      for (const pole of poles) lines.push([pole.x, pole.y + LINE, pole.z, LINE]);
    }
    // About half of the parties go without balloons; a step added below this would be skipped for
    // them too.
    if (r() >= 0.5) continue;
    const [bx, bz] = [x - 10 * Math.sin(k), z - 10 * Math.cos(k)];
    const balloons = { x: bx, y: floor(bx, bz), z: bz, rot: 6 * r() };
    w.invite({ models: asModels(['p_ballonnen'], [balloons], 3).flatMap((m) => settle(floor, m)) });
  }
  return () => {
    gk217Vlaggen(groep, flags, ['grimmox', 'feest'], { h: POLE, w: CLOTH });
    gk189Slingers(groep, lines, colours[0]);
  };
}

/** Fans in rows on steps: how many rows and in each, how far apart and how high a step is (m). */
const ROWS = 5;
const ROW = 12;
const SEAT = 1.2;
const DEEP = 1.4;
const STEP = 0.7;
const FANS_OUT = [46, 56, 66, 76, 86];

/** A block of fans on each side of a big stunt. */
export function planFans(w: StuntWorld): undefined {
  // Leaves before any place is claimed, so at low quality the room stays free for others.
  if (kwaliteit() === 'laag') return;
  const { track, thema, structures, accent } = w;
  const r = rng(Math.floor(track.lengte) + 4217);
  const colours = [...coloursOf(thema), ...(EXTRA[thema] ? [EXTRA[thema]] : [])];
  const clear = clearOf(w, MARGINS);
  const [grey, edge] = [tone('#aeb4bd', 0.12), tone(accent, 0.9)];
  for (const { s0, s1 } of track.extra.elementen.filter(isBig)) {
    const q = punt(track, (s0 + s1) / 2);
    // The two blocks start their search on opposite sides, but may end up on the same one when the
    // other has no place.
    for (const nr of [0, 1]) {
      const spot = findPlace(w, q, nr, FANS_OUT, 10, clear);
      if (!spot) continue;
      const [x, z] = spot;
      const rot = toPoint(spot, q);
      // Half the width: 12 * 1.2 / 2 + 0.4 = 7.6 m. With half the depth, 3.5 m, the corners stay
      // within the radius of 10 asked for above.
      const wide = (ROW * SEAT) / 2 + 0.4;
      const [low, high] = groundUnder(w, { x, z, rot }, wide, (ROWS * DEEP) / 2);
      // The stand's foot is at the highest ground under it, so no step sinks into a slope.
      const frame = upright({ x, y: high, z, rot });
      const skin = structures.at({ x, z });
      const people: Person[] = [];
      for (let row = 0; row < ROWS; row++) {
        const top = STEP * (row + 1);
        // Centres the rows from 2.8 to -2.8 m, the lowest in front; the 2 is the middle of five
        // rows and must change along with ROWS.
        const back = DEEP * (2 - row);
        // Half the height of a box that reaches 0.5 m below the lowest ground. With 2 m of slope
        // the first step has top 0.7 and deep 1.6, so it runs from 0.7 down to -2.5.
        const deep = (top + high - low + 0.5) / 2;
        skin.box(frame, [0, top - deep, back], [wide, deep, DEEP / 2], grey, 0);
        const rim = back + DEEP / 2 + 0.02;
        skin.box(frame, [0, top - 0.1, rim], [wide, 0.08, 0.03], edge, 0);
        for (let k = 0; k < ROW; k++) {
          const aside = (k - (ROW - 1) / 2) * SEAT;
          const px = x + aside * frame.r[0] + back * frame.t[0];
          const pz = z + aside * frame.r[2] + back * frame.t[2];
          const turn = rot + (r() - 0.5) * 0.4;
          const person = gk217Persoon(r, [px, high + top, pz], turn, colours, 1);
          // Tested after the person is made, so the draws are the same at every density. Each row
          // empties from its far end: 0.5 keeps seats 0 to 5.
          if (k / ROW < density()) people.push(person);
        }
      }
      w.invite({ models: [], cheering: people, stands: [{ x, y: high, z, rot }] });
    }
  }
}
