/**
 * The televised show along a stunt track: LED screens with films or the player's truck live, covered
 * stands beside them and at the start, boards of those who pay for it, and light under the road's
 * edges. Everything hangs at the height of the road, on pillars where the land lies deep.
 */
import * as THREE from 'three';
import { hex2rgb3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import type { Build } from '../../world/base/types';
import {
  type CrowdPerson,
  gk184Persoon,
  gk222PubliekVerzamel,
  peopleExist,
} from '../../world/models/people';
import { AdFaces } from '../../world/screens/ads';
import { gk222Scherm, type LedScreen } from '../../world/screens/led';
import { gk222LiveTex } from '../../world/screens/livetv';
import { DS, punt } from '../point';
import { density } from '../world/decor';
import type { StuntWorld } from '../world/land/survey';
import { at3, type Tone, tone } from '../world/surfaces/skin';
import { upright } from '../world/surfaces/structures';
import { carry, type Hung } from './pillars';
import { GK222_MERKEN, GK222_S3THEMA, type ShowStyle } from './showstyle';
import { across, besideDeck, groundUnder, hidesScreen, toPoint } from './spots';

/** Half the width of the widest road (m). */
const WIDEST = 16;
/** A place is looked for so far before and after the wanted one (m). */
const ALONG = [0, 15, 30, 45, 60];
/** Things hang so far over the road beside them, and over the ground at least (m). */
const OVER = 2;

/** How large a thing is and how much room it keeps to every road around, above and below it (m). */
interface Size {
  /** distances from the road's edge, in the order in which they are tried */
  out: readonly number[];
  high: number;
  margin: number;
  /** of the ground that it takes */
  radius: number;
  /** half its width, and how far it reaches back */
  wide: number;
  deep: number;
  /** the most that it stands over its ground */
  legs?: number;
  /** whether it leaves the view of the screens free */
  aside?: boolean;
}

interface Stage {
  w: StuntWorld;
  r: () => number;
  style: ShowStyle;
  frame: Tone;
  ads: AdFaces;
  people: CrowdPerson[];
}

/** Whether a column keeps this margin to every road. */
function columnFree(w: StuntWorld, x: number, z: number, y0: number, y1: number, margin: number) {
  let free = true;
  w.near(x, z, margin + WIDEST, ({ p, b, gat }) => {
    if (!free || gat) return;
    const dy = p[1] < y0 ? y0 - p[1] : p[1] > y1 ? p[1] - y1 : 0;
    if (Math.hypot(p[0] - x, p[2] - z, dy) - b / 2 < margin) free = false;
  });
  return free;
}

/** The first place near a distance along the track where a thing fits, turned to look at `look`. */
function findSpot(w: StuntWorld, s: number, size: Size, look: number): Hung | null {
  const { out, high, margin, radius, wide, deep, legs = Infinity, aside } = size;
  for (const ds of ALONG)
    for (const way of ds ? [-1, 1] : [1]) {
      const at = Math.min(w.track.lengte - 5, Math.max(5, s + way * ds));
      const q = punt(w.track, at);
      if (q.gat) continue;
      const [rx, rz] = across(q);
      for (const off of out)
        for (const side of [-1, 1]) {
          const [x, z] = besideDeck(q, side * (q.b / 2 + off));
          if (!w.room.isFree({ x, z }, radius)) continue;
          if (aside && hidesScreen(w, [x, z], wide)) continue;
          const low = w.floor(x, z);
          const y = Math.max(low + OVER, q.p[1] + OVER);
          if (y - low > legs) continue;
          const free = [-1, -0.5, 0, 0.5, 1].every((u) =>
            [-1, deep / 2, deep].every((back) => {
              const px = x - rz * u * wide + rx * side * back;
              const pz = z + rx * u * wide + rz * side * back;
              return columnFree(w, px, pz, low, y + high, margin) && w.floor(px, pz) < y;
            }),
          );
          if (!free) continue;
          w.room.claim({ x, z }, radius);
          return { x, y, z, rot: toPoint([x, z], punt(w.track, Math.max(2, look))), low };
        }
    }
  return null;
}

/** Someone on a stand, before it has its place. */
const seated = ({ w, r }: Stage, x: number, y: number, z: number): CrowdPerson =>
  gk184Persoon(r, x, y, z, 0, hex2rgb3(w.accent));

/** Steps of a stand: their number, width, height of the first and of the others, and depth (m). */
interface Steps {
  rows: number;
  wide: number;
  first: number;
  rise: number;
  deep: number;
}

/** The steps with the block that carries them, down to the ground. */
function steps({ w, frame }: Stage, spot: Hung, { rows, wide, first, rise, deep }: Steps): void {
  const { x, y, z, rot } = spot;
  const skin = w.structures.at(spot);
  const place = upright(spot);
  for (let j = 0; j < rows; j++) {
    const half = (first + rise * j) / 2;
    skin.box(place, [0, half, -deep * j], [wide / 2, half, deep / 2], frame, 0);
    const edge = -deep * (j - 0.5) + 0.02;
    skin.box(place, [0, 2 * half - 0.06, edge], [wide / 2, 0.05, 0.03], tone(w.accent, 0.5), 0);
  }
  const back = (deep * (rows - 1)) / 2;
  const half: [number, number] = [wide / 2 + 0.2, (deep * rows) / 2 + 0.2];
  const [px, pz] = [x - back * Math.sin(rot), z - back * Math.cos(rot)];
  const [low] = groundUnder(w, { x: px, z: pz, rot }, ...half);
  w.guests.feet.push({ x: px, z: pz, turn: rot, half, low: low - 0.5, top: y + 0.02 });
}

const SMALL: Steps = { rows: 4, wide: 16, first: 0.5, rise: 0.55, deep: 1.2 };
const LARGE: Steps = { rows: 6, wide: 28, first: 0.5, rise: 0.6, deep: 1.25 };
/** A block under a stand is no higher than this (m). */
const BLOCK = 37;

function fill(stage: Stage, spot: Hung, { rows, wide, first, rise, deep }: Steps, seats: number) {
  const { r, people, w } = stage;
  const taken: CrowdPerson[] = [];
  const share = seats > 20 ? 0.9 : 1;
  for (let j = 0; j < rows; j++)
    for (let k = 0; k < seats; k++) {
      const x = -wide / 2 + 0.6 + (k * (wide - 1.2)) / (seats - 1) + (r() - 0.5) * 0.3;
      if (share < 1 && r() >= share) continue;
      const person = seated(stage, x, first + rise * j, -deep * j);
      if ((7 * k + 3 * j) % 10 < 10 * density()) taken.push(person);
    }
  people.push(...gk222PubliekVerzamel(taken, spot));
  w.guests.stands.push({ x: spot.x, y: spot.y, z: spot.z, rot: spot.rot });
}

/** The start's screen and all others: width of their pictures (m). */
const START = { s: 70, wide: 22 };
const WIDE = 16;
const SCREENS = 7;
const APART = 260;
/** Hoops that follow so far after another count as a stunt of this length (m). */
const HOOPS = { apart: 300, length: 400 };
const STUNTS = ['looping', 'kurk', 'wand', 'pijp'];
/** One looks at a screen from so far before its stunt (m). */
const LOOKED_AT = [130, 90, 60];

/** Where screens stand: the start, then the longest stunts. */
function screenPlaces({ extra }: StuntWorld['track']): number[] {
  const hoops = extra.poortringen.filter((s, k, all) => k === 0 || s - all[k - 1] > HOOPS.apart);
  const stunts = [
    ...extra.elementen
      .filter(({ soort }) => STUNTS.includes(soort))
      .map(({ s0, s1 }) => ({ s: s0, length: s1 - s0 })),
    ...hoops.map((s) => ({ s, length: HOOPS.length })),
  ].sort((a, b) => b.length - a.length);
  const chosen = [START.s];
  for (const { s } of stunts)
    if (chosen.length < SCREENS && chosen.every((other) => Math.abs(other - s) > APART))
      chosen.push(s);
  return chosen;
}

function planScreens(stage: Stage): LedScreen[] {
  const { w, frame } = stage;
  const screens: LedScreen[] = [];
  const hasLive = gk222LiveTex() !== null;
  for (const [i, s] of screenPlaces(w.track).entries()) {
    const wide = i ? WIDE : START.wide;
    const high = (9 * wide) / 16 + 2.2;
    const size = {
      out: [24, 32, 42, 54],
      high: high + 2,
      margin: 10,
      radius: 0.6 * wide,
      wide: wide / 2 + 0.8,
      deep: 2,
    };
    const spot = findSpot(w, s - 10, size, s - 90);
    if (!spot) continue;
    const { x, y, z, rot } = spot;
    screens.push({ x, y, z, rot, wide, live: hasLive && i % 2 === 1, ad: i });
    carry(w, spot, 0.3 * wide, frame);
    for (const before of LOOKED_AT) {
      const { p } = punt(w.track, Math.max(0, s - before));
      w.views.push({ from: [p[0], p[2]], to: [x, z], half: wide / 2 });
    }
    if (!i || !peopleExist()) continue;
    const room = { out: [14, 20, 28], high: 6, margin: 6, radius: 9, wide: 8.5, deep: 5 };
    const stand = findSpot(w, s + 25, { ...room, legs: BLOCK }, s + 25);
    if (!stand) continue;
    steps(stage, stand, SMALL);
    fill(stage, stand, SMALL, 14);
  }
  return screens;
}

/** Covered stands along the start (m). */
const STADIUM = [40, 95, 150, 205];
const ROOF = 7.3;

function planStadium(stage: Stage): void {
  if (!peopleExist()) return;
  const { w, frame } = stage;
  const size = { out: [12, 17, 24], high: 8, margin: 6, radius: 15, wide: 14.5, deep: 8 };
  for (const s of STADIUM) {
    const spot = findSpot(w, s, { ...size, legs: BLOCK }, s);
    if (!spot) continue;
    steps(stage, spot, LARGE);
    fill(stage, spot, LARGE, 24);
    const skin = w.structures.at(spot);
    const place = upright(spot);
    skin.box(place, [0, ROOF, -3.1], [14.5, 0.18, 4.5], frame, 0);
    skin.box(place, [0, ROOF - 0.1, 1.5], [14.52, 0.25, 0.1], tone(w.accent, 1.5), 0);
    for (const k of [-14, 14])
      skin.box(place, [k, ROOF / 2, -6.65], [0.2, ROOF / 2, 0.2], frame, 0);
  }
}

/** A board every so many metres, not near the ends, and its size (m). */
const BOARDS = { from: 160, every: 170, end: 100 };
const BOARD = [12, 3.75] as const;
const UP = 2.2;

function planBoards(stage: Stage): void {
  const { w, r, ads, frame } = stage;
  const { lengte } = w.track;
  const size = { out: [9, 13, 18], high: 6, margin: 6, radius: 7, wide: 6.2, deep: 1, aside: true };
  for (let s = BOARDS.from; s < lengte - BOARDS.end; s += BOARDS.every) {
    const q = punt(w.track, s);
    if (q.el || q.lus || q.gat) continue;
    const spot = findSpot(w, s, size, s - 70);
    if (!spot) continue;
    const { x, y, z, rot } = spot;
    const skin = w.structures.at(spot);
    const place = upright(spot);
    const middle = UP + BOARD[1] / 2;
    skin.box(place, [0, middle, 0], [6.2, BOARD[1] / 2 + 0.2, 0.14], frame, 0);
    for (const k of [-4.2, 4.2]) skin.box(place, [k, UP / 2, 0], [0.2, UP / 2, 0.2], frame, 0);
    const text = Math.floor(r() * GK222_MERKEN.length);
    for (const turn of [0, Math.PI])
      ads.add(text, { x, y: y + middle, z, rot: rot + turn }, ...BOARD, 0.17);
    carry(w, spot, 4.2, frame);
  }
}

/** A strip of light hangs outside the road's edge: how far out, and from where to where (m). */
const STRIP = { out: 0.66, top: -0.6, low: -0.95 };
/** On a straight it runs on without a corner up to so many points. */
const STRAIGHT = 80;

function neonStrips({ track, accent, groep }: StuntWorld): void {
  const { pts } = track;
  const p: number[] = [];
  const index: number[] = [];
  for (const side of [1, -1]) {
    let before = -1;
    let last = pts[0];
    for (let i = 0; i < pts.length; i += 2) {
      const q = pts[i];
      if (q.gat) {
        before = -1;
        continue;
      }
      const next = pts[Math.min(pts.length - 1, i + 2)];
      const goesOn =
        before >= 0 && !next.gat && i + 2 < pts.length && (q.s - last.s) / DS < STRAIGHT;
      const turned =
        3 -
        [last.t, last.u, last.r].reduce((sum, axis, k) => {
          const now = [next.t, next.u, next.r][k];
          return sum + axis[0] * now[0] + axis[1] * now[1] + axis[2] * now[2];
        }, 0);
      if (goesOn && turned < 4e-4 && next.b === last.b) continue;
      last = q;
      const out = side * (q.b / 2 + STRIP.out);
      const first = p.length / 3;
      p.push(...at3(q, out, STRIP.top), ...at3(q, out, STRIP.low));
      if (before >= 0) index.push(before, before + 1, first, before + 1, first + 1, first);
      before = first;
    }
  }
  const shape = new THREE.BufferGeometry();
  shape.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  shape.setIndex(index);
  const light = new THREE.MeshBasicMaterial({ side: THREE.DoubleSide, toneMapped: false });
  light.color.set(accent).multiplyScalar(1.25);
  const o = new THREE.Mesh(shape, light);
  o.frustumCulled = false;
  o.userData.gk213Laat = true;
  groep.add(o);
}

export function gk222StuntShow(w: StuntWorld): Build {
  const style = GK222_S3THEMA[w.thema] ?? GK222_S3THEMA.dag;
  const { letters } = style;
  const stage: Stage = {
    w,
    r: rng(Math.floor(w.track.lengte)),
    style,
    frame: tone(style.frame, 0.15),
    ads: new AdFaces(GK222_MERKEN.map((text) => ({ text, colour: w.accent, letters }))),
    people: w.guests.cheering,
  };
  const screens = planScreens(stage);
  planStadium(stage);
  planBoards(stage);
  return () => {
    gk222Scherm(w, w.def, screens, { frame: style.frame, rim: w.accent }, stage.ads);
    stage.ads.place(w.groep);
    if (style.neon) neonStrips(w);
  };
}
