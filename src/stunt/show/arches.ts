/**
 * An arch before every loop, corkscrew, wall ride and jump, with its name on it. Three fireworks burst
 * over the stunt as the player comes.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { gkT } from '../../core/base/text';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { fitText } from '../../core/shapes/lettering';
import { shareMaterial } from '../../core/shapes/release';
import { state } from '../../race/model/state';
import { distantBang } from '../../sound/fireworks';
import { punt } from '../point';
import type { StuntTrack, StuntTrackElement, StuntTrackPoint } from '../types';
import { burst } from '../view/bursts';
import type { StuntWorld } from '../world/land/survey';
import { glowing } from '../world/surfaces/materials';
import { type Frame, Skin, type Tone, tone } from '../world/surfaces/skin';
import { picturePanel } from '../world/surfaces/structures';
import { across } from './spots';

/** What has an arch: its colour, and the name as the language has it. */
const KINDS = {
  looping: {
    colour: '#ff2a6d',
    text: () => gkT('MEGALOOP', 'MEGA LOOP', 'MEGALOOPING', 'MEGALOOP'),
  },
  kurk: {
    colour: '#a855f7',
    text: () => gkT('KURKENTREKKER', 'CORKSCREW', 'KORKENZIEHER', 'SACACORCHOS'),
  },
  wand: {
    colour: '#22d3ee',
    text: () => gkT('WALLRIDE', 'WALL RIDE', 'STEILWAND', 'PARED'),
  },
  gat: { colour: '#ff7a1a', text: () => gkT('SPRONG!', 'JUMP!', 'SPRUNG!', '¡SALTO!') },
} as const;
type Kind = keyof typeof KINDS;
const NAMES = Object.keys(KINDS) as Kind[];
const isNamed = (soort: string): soort is Kind => Object.hasOwn(KINDS, soort);

/** Stunts that follow an arch more closely than this have none of their own (m). */
const APART = 140;
/** Where an arch is tried before its stunt, and the road around it that must be plain (m). */
const BEFORE = [24, 30, 36, 42, 48, 54, 60];
const AROUND = [-6, -3, 0, 3, 6];
const UPRIGHT = 0.96;
const NEARLY = 0.95;

export interface Arch {
  kind: Kind;
  /** the road under it */
  q: StuntTrackPoint;
}

/** A stunt that is greeted with fireworks. */
export interface Greeting {
  /** where it begins (m) */
  s: number;
  bursts: readonly Firework[];
  fired: boolean;
}

interface Firework {
  at: Vec3;
  colour: string;
  /** as `burst` takes it */
  size: number;
  /** where one hears it, from left to right (-1..1) */
  pan: number;
}

/** The last plain road before a stunt that carries an arch. */
function footing(track: StuntTrack, s0: number): StuntTrackPoint | null {
  for (const before of BEFORE) {
    const q = punt(track, s0 - before);
    if (q.gat || q.el || q.pijp > 0 || !q.rand || q.u[1] <= UPRIGHT) continue;
    const plain = AROUND.every((z) => {
      const { gat, el, u } = punt(track, s0 - before + z);
      return !gat && !el && u[1] >= NEARLY;
    });
    if (plain) return q;
  }
  return null;
}

/** Fireworks burst on both sides of a stunt: so far beside the road, ahead of its mouth and over it (m). */
const SIDES = { out: 24, ahead: 25, up: 24, size: 1.9 };
/** The last one bursts over the road behind the mouth, or inside a loop. */
const MIDDLE = { ahead: 50, up: 36, size: 2.1, colour: '#ffc21a' };

function fireworks(
  track: StuntTrack,
  { soort, s0, s1 }: StuntTrackElement,
  colour: string,
): Firework[] {
  const { p, t, b } = punt(track, s0);
  const out = across(punt(track, s0));
  const place = (aside: number, ahead: number, up: number): Vec3 => [
    p[0] + aside * out[0] + ahead * t[0],
    p[1] + up,
    p[2] + aside * out[1] + ahead * t[2],
  ];
  const loop = soort === 'looping';
  const end = punt(track, s1).p;
  // A loop comes down beside its mouth and would hide the one on that side.
  const shift = loop ? (end[0] - p[0]) * out[0] + (end[2] - p[2]) * out[1] : 0;
  const { ahead, up, size } = SIDES;
  const middle = loop
    ? place(shift / 2, 10, 0.4 * (punt(track, (s0 + s1) / 2).p[1] - p[1]))
    : place(0, MIDDLE.ahead, MIDDLE.up);
  return [
    ...[-1, 1].map((side) => {
      const aside = side * (b / 2 + SIDES.out + Math.max(0, side * shift));
      return { at: place(aside, ahead, up), colour, size, pan: -0.6 * side };
    }),
    { at: middle, colour: MIDDLE.colour, size: MIDDLE.size, pan: 0 },
  ];
}

/** Where arches stand, and which stunts are greeted: also those without room for an arch. */
export function planArches(track: StuntTrack): { arches: Arch[]; greetings: Greeting[] } {
  const arches: Arch[] = [];
  const greetings: Greeting[] = [];
  let last = -Infinity;
  for (const stunt of track.extra.elementen) {
    const { soort, s0 } = stunt;
    if (!isNamed(soort) || s0 - last < APART) continue;
    const bursts = fireworks(track, stunt, KINDS[soort].colour);
    greetings.push({ s: s0, bursts, fired: false });
    const q = footing(track, s0);
    if (!q) continue;
    last = s0;
    arches.push({ kind: soort, q });
  }
  return { arches, greetings };
}

const W = 1024;
const H = 160;

function paintName(c: CanvasRenderingContext2D, kind: Kind): void {
  const { colour, text } = KINDS[kind];
  const ground = c.createLinearGradient(0, 0, 0, H);
  ground.addColorStop(0, '#16030a');
  ground.addColorStop(1, '#2b0610');
  c.fillStyle = ground;
  c.fillRect(0, 0, W, H);
  c.fillStyle = colour;
  c.fillRect(0, 0, W, 12);
  c.fillRect(0, H - 12, W, 12);
  c.strokeStyle = '#ffd400';
  c.lineWidth = 12;
  for (const x of [44, 70, 96])
    for (const way of [1, -1]) {
      const at = (aside: number) => (way > 0 ? x + aside : W - x - aside);
      c.beginPath();
      c.moveTo(at(10), 46);
      c.lineTo(at(-16), 80);
      c.lineTo(at(10), 114);
      c.stroke();
    }
  fitText(c, text(), 112, W - 300, 'italic');
  const fill = c.createLinearGradient(0, 30, 0, 130);
  fill.addColorStop(0, '#ffffff');
  fill.addColorStop(1, '#ffd23a');
  c.fillStyle = fill;
  c.shadowColor = colour;
  c.shadowBlur = 26;
  c.fillText(text(), W / 2, 86);
  c.shadowBlur = 0;
}

let names: THREE.Material | undefined;

/** All names below each other in one picture, which stays: the language changes with the page. */
function gk214NaamTex(): THREE.Material {
  if (names) return names;
  const map = canvasTex(W, H * NAMES.length, (c) => {
    for (const kind of NAMES) {
      paintName(c, kind);
      c.translate(0, H);
    }
  });
  map.anisotropy = 8;
  names = shareMaterial(
    new THREE.MeshBasicMaterial({ map, vertexColors: true, toneMapped: false }),
  );
  return names;
}

/** Height of the posts (m), and how far they stand beside the road. */
const HIGH = 9.5;
const ASIDE = 1.6;
const STEEL = tone('#1f2937', 0.05);
const BRIGHT: Tone = { colour: [1.1, 1.1, 1.1], glow: 0 };

function build(steel: Skin, pictures: Skin, { kind, q }: Arch): void {
  // Its front looks at who comes.
  const frame: Frame = {
    p: q.p,
    r: q.r.map((v) => -v) as Vec3,
    u: q.u,
    t: q.t.map((v) => -v) as Vec3,
  };
  const light = tone(KINDS[kind].colour, 1.6);
  const box = (look: Tone, x: number, y: number, wide: number, high: number, deep: number): void =>
    steel.box(frame, [x, y, 0], [wide / 2, high / 2, deep / 2], look, 0);
  const b = q.b / 2 + ASIDE;
  const beam = 2 * b + 1.6;
  for (const k of [-1, 1]) {
    box(STEEL, k * b, (HIGH + 2.6) / 2 - 1.5, 1.1, HIGH + 2.6, 1.1);
    box(light, k * (b - 0.5), (HIGH + 2.6) / 2 - 1.1, 0.22, HIGH + 1.8, 1.16);
    box(STEEL, k * b, 0, 2.2, 0.6, 2.2);
  }
  box(STEEL, 0, HIGH + 1.4, beam, 2.8, 0.9);
  for (const k of [-1.5, 1.5]) box(light, 0, HIGH + 1.4 + k, beam + 0.3, 0.2, 1);
  const row = NAMES.indexOf(kind);
  const part = [0, 1 - (row + 1) / NAMES.length, 1, 1 - row / NAMES.length] as const;
  for (const way of [1, -1] as const)
    picturePanel(pictures, frame, [0, HIGH + 1.4, 0.47], way, [beam - 0.4, 2.5], part, BRIGHT);
}

/** The player is greeted from so far before a stunt (m); a new run begins before this distance. */
const GREETED = 70;
const ANEW = 40;
/** Seconds between two bursts, and until one hears each. */
const SALVO = 0.2;
const LATE = 0.15;

function greet(track: StuntTrack, greetings: readonly Greeting[]): void {
  decorAnim.push(function stuntFireworks() {
    const truck = state?.path.s3 === track ? state.cars[0].s3a : undefined;
    if (!truck) return;
    const { s } = truck;
    for (const greeting of greetings) {
      if (s < ANEW) greeting.fired = false;
      if (greeting.fired || s <= greeting.s - GREETED || s >= greeting.s) continue;
      greeting.fired = true;
      for (const [k, { at, colour, size, pan }] of greeting.bursts.entries()) {
        burst(at, colour, size, k * SALVO);
        distantBang(k * SALVO + LATE, pan);
      }
    }
  });
}

/** Adds the arches of a track to its road; returns how many. On a table nothing bursts. */
export function gk214Poorten(group: THREE.Object3D, track: StuntTrack, quiet = false): number {
  const { arches, greetings } = planArches(track);
  if (!quiet) greet(track, greetings);
  if (arches.length === 0) return 0;
  const [steel, pictures] = [new Skin(), new Skin()];
  for (const arch of arches) build(steel, pictures, arch);
  const frames = new THREE.Mesh(steel.geometry(), glowing({ metalness: 0.5, roughness: 0.4 }));
  frames.castShadow = kwaliteit() !== 'laag';
  const signs = new THREE.Mesh(pictures.geometry(), gk214NaamTex());
  for (const o of [frames, signs]) {
    o.userData.s3baan = true;
    group.add(o);
  }
  return arches.length;
}

export function placeArches({ path: { s3baanGroep }, track }: StuntWorld): void {
  if (s3baanGroep) gk214Poorten(s3baanGroep, track);
}
