/** New York: two famous towers, the lady in the harbour, a wall of screens, a ballpark, and stars and stripes. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { box, dome, drum, Sculpture } from '../../world/base/sculpture';
import { maakStoom, stoomTextuur } from '../../world/base/steam';
import type { Build } from '../../world/base/types';
import { gk217Tekst } from '../../world/dressing/festivities';
import { gk216Vrijheid } from '../../world/dressing/statues';
import { modelExists } from '../../world/models/merged';
import { asModels } from '../../world/models/people';
import { gkKitBanner } from '../../world/models/tv/channels';
import { gk216Poster } from '../../world/trackside/posters';
import { Stad2Mesh } from '../base/mesh';
import type { CityWorld, Plot } from '../base/site';
import { type FacadeKind, stad2Gevel } from '../houses/facades';
import { frontMaterial } from '../parts';
import { SEA_LEVEL, shorePoint } from '../water/shore';
import {
  gk217StadVlaggen,
  gk217Zijstraat,
  isStreet,
  PAVEMENT_FROM,
  pavementSpots,
  supporters,
} from './festival';

import { type Ahead, ahead, type Place, type Plan, withView } from './place';

/** Sections of a tower from the ground up: width, depth and height (m). */
type Tiers = readonly Vec3[];

const LEDGE: Vec3 = [0.6, 0.58, 0.55];
/** Their windows are larger than those of houses, or one wouldn't see them from so far. */
const LARGE = 2.6;

/** A tower whose windows run on from section to section; returns the height of its top. */
function toren(w: CityWorld, { x, z, size }: Stand, tiers: Tiers, kind: FacadeKind): number {
  // On hills its foot goes deep.
  const foot = w.site.ground(x, z) - (w.site.own ? 0.3 : 10);
  const walls = new Stad2Mesh();
  const ledges = new Stad2Mesh();
  let y = foot;
  for (const tier of tiers) {
    const [wide, deep, high] = mulc(tier, size);
    const [u, v] = [wide / 2, deep / 2];
    const [u0, v0] = stad2Gevel(kind).tegel;
    walls.muren(
      x - u,
      z - v,
      x + u,
      z + v,
      y,
      y + high,
      [LARGE * u0, LARGE * v0],
      foot,
      0,
      [1, 1, 1],
    );
    y += high;
    ledges.doos(x - u - 0.6, z - v - 0.6, x + u + 0.6, z + v + 0.6, y - 0.5, y + 0.6, LEDGE);
  }
  const mesh = new THREE.Mesh(walls.geo(), frontMaterial(w.site, kind));
  mesh.castShadow = true;
  w.groep.add(mesh, new THREE.Mesh(ledges.geo(), w.engine.material));
  return y;
}

/** Where a tower stands, and how much larger it is than in the city. */
export interface Stand {
  x: number;
  z: number;
  size: number;
}

const highest = (w: CityWorld) => ahead(w, 0, 160);
/** Ahead of the next longest straight that looks elsewhere. */
function silver(w: CityWorld): Ahead {
  const { x, z } = highest(w);
  const beyond = 140;
  const spots = [1, 2, 3].map((nr) => ahead(w, nr, beyond));
  const { gx, kx0, midZ } = w.site;
  const west = { x: gx(kx0) - beyond, z: midZ, dx: -1, dz: 0 };
  return spots.find((p) => Math.hypot(p.x - x, p.z - z) > 150) ?? west;
}

/** Ahead of the avenue along the harbour. At night its crown burns red, white and blue. */
export function tallTower(w: CityWorld, at: Stand): Build {
  const { x, z, size } = at;
  return () => {
    const tiers: Tiers = [
      [62, 52, 90],
      [52, 44, 110],
      [40, 34, 90],
      [28, 24, 40],
      [18, 16, 22],
    ];
    const y = toren(w, at, tiers, 'steen');
    const glow = w.site.night ? 1.4 : 0;
    const crown = new Sculpture()
      .add(drum(6, 8, 20, 8), '#d9d4c8', [0, 10, 0], { glow: w.site.night ? 0.5 : 0 })
      .add(drum(1, 3, 34, 8), '#c9ccd2', [0, 37, 0], { glow: w.site.night ? 0.6 : 0 });
    if (glow)
      for (const [colour, up] of [
        ['#ff2a2a', 3],
        ['#ffffff', 9.5],
        ['#2a5bff', 16],
      ] as const)
        crown.add(drum(8.5 - 0.1 * up, 8.8 - 0.1 * up, 5, 8), colour, [0, up, 0], { glow });
    // Light that climbs the steps below it.
    if (glow)
      for (const [wide, deep, high, top, colour] of [
        [18.6, 16.6, 20, -1, '#2a5bff'],
        [28.6, 24.6, 26, -23, '#e8ecff'],
        [40.6, 34.6, 16, -63, '#ff3030'],
      ] as const)
        crown.add(box(wide, high, deep), colour, [0, top - high / 2, 0], { glow: 0.85 });
    crown.place(w.engine, w.groep, { x, y, z, scale: size });
  };
}

/** Steps of its crown: each a ring with a cap on it, with bright triangles of windows. */
const CROWN_STEPS = 6;

export function silverTower(w: CityWorld, at: Stand): Build {
  const { x, z, size } = at;
  return () => {
    const tiers: Tiers = [
      [46, 46, 120],
      [36, 36, 90],
      [30, 30, 30],
    ];
    const y = toren(w, at, tiers, 'steen');
    const { night } = w.site;
    const crown = new Sculpture();
    const metal = night ? { glow: 0.5 } : {};
    for (let k = 0; k < CROWN_STEPS; k++) {
      const [r, h] = [14 - 2.1 * k, 9 - 0.6 * k];
      const foot = 0.82 * k * h;
      const turn: Vec3 = [0, Math.PI / 8, 0];
      crown.add(drum(0.92 * r, r, h, 8), '#aab4be', [0, foot + h / 2, 0], { turn, ...metal });
      crown.add(dome(0.95 * r, 8), '#c2cad2', [0, 0.82 * (k + 1) * h, 0], {
        size: [1, 0.45, 1],
        ...metal,
      });
      for (let side = 0; side < 8; side++) {
        const a = (side / 8) * 2 * Math.PI;
        const pane = new THREE.CircleGeometry(0.3 * r, 3, Math.PI / 2);
        const off = 0.94 * r;
        crown.add(pane, '#fff1c2', [Math.sin(a) * off, foot + 0.55 * h, Math.cos(a) * off], {
          turn: [0, a, 0],
          glow: night ? 1.3 : 0.35,
        });
      }
    }
    crown.add(drum(0.4, 2.2, 45, 8), '#d6dbe2', [0, 61.4, 0], metal);
    crown.place(w.engine, w.groep, { x, y, z, scale: size });
  };
}

/** She stands ahead of the street that leads to the harbour, so far out (m). */
const LADY = { street: 8, out: 470, scale: 2.2 };

function lady({ site, groep, engine }: CityWorld): Build {
  return () => {
    const [x, z] = shorePoint(site, site.gx(LADY.street), LADY.out);
    const water = site.ground(x, z) + SEA_LEVEL;
    new Sculpture()
      .add(drum(104, 112, 5, 28), '#6b6a62', [0, 0.4, 0])
      .add(drum(100, 104, 1, 28), '#4c6b34', [0, 3.2, 0], { glow: site.night ? 0.25 : 0 })
      .place(engine, groep, { x, y: water, z });
    const statue = gk216Vrijheid(LADY.scale, site.night);
    statue.position.set(x, water + 3.5, z);
    statue.rotation.y = Math.PI;
    groep.add(statue);
  };
}

/** The wall of screens closes the street that the second straight runs into. */
const SCREENS = { street: 4, line: 8, off: 62, half: 21, high: 130, count: 7 };

const screenSpot = ({ site: { gx, gz } }: CityWorld) => ({
  x: gx(SCREENS.line) + SCREENS.off + SCREENS.half,
  z: gz(SCREENS.street),
});

export function wallOfScreens(w: CityWorld, at: Stand): Build {
  const { x, z } = at;
  return () => {
    const { half, high, count } = SCREENS;
    toren(w, at, [[2 * half, 2 * half, high]], 'glas');
    const y = w.site.ground(x, z);
    const pictures = [gk216Poster(0), gkKitBanner(), gk216Poster(4), gk216Poster(6)];
    const materials = pictures.map(
      (map) => new THREE.MeshBasicMaterial({ map, toneMapped: false, fog: false }),
    );
    // They look at the middle of the city.
    const { midX, midZ } = w.site;
    const quarter = Math.round(Math.atan2(midX - x, midZ - z) / (Math.PI / 2));
    const [dx, dz] = [Math.sin, Math.cos].map((f) => Math.round(f((quarter * Math.PI) / 2)));
    const plane = new THREE.PlaneGeometry(36, 13).rotateY((quarter * Math.PI) / 2);
    for (let k = 0; k < count; k++) {
      const show = k % 2 ? 1 : [0, 2, 3, 0][k / 2];
      const screen = new THREE.Mesh(plane, materials[show]);
      screen.position.set(x + dx * (half + 0.5), y + 16 + 15.5 * k, z + dz * (half + 0.5));
      w.groep.add(screen);
    }
  };
}

/** What stands in the side streets: how often, from the middle of the street, and how high (m). */
const STREET_LIFE = { clear: 26, seen: 110, vents: 10 };

/** Whether a house of brick height has its front right behind a spot on its west. */
const hasFront = ({ sights }: CityWorld['site'], { x, z }: MeshInstance): boolean =>
  [...(sights?.houses ?? [])].some(
    ({ at, high }) =>
      Math.abs(at[0] - x) < 1.2 && z > at[1] + 3 && z < at[3] - 3 && high > 18 && high < 60,
  );

/** So many fire escapes there are; how far apart, and from the middle of their street (m). */
const ESCAPES = { count: 12, apart: 15, off: 9.9 };
/** Brick houses nearer to the track have balconies of their own (m). */
const OWN_BALCONIES = 48;

/** Adds fire escapes on walls that look west on a side street, those nearest to the track first. */
function moreStairs(site: CityWorld['site'], stairs: readonly MeshInstance[]): MeshInstance[] {
  const { gx, B, road, ground, sights } = site;
  const all = [...stairs];
  const walls = [...(sights?.houses ?? [])]
    .flatMap(({ at: [x0, z0, , z1] }) => {
      const i = Math.round((x0 - ESCAPES.off - gx(0)) / B);
      const [x, z] = [gx(i) + ESCAPES.off, (z0 + z1) / 2];
      const off = road(x, z);
      const seen = off > OWN_BALCONIES && off < STREET_LIFE.seen && isStreet(site, i, x, z);
      return seen ? [{ x, y: ground(x, z), z, rot: Math.PI / 2, off }] : [];
    })
    .sort((a, b) => a.off - b.off);
  for (const { off: _, ...spot } of walls) {
    if (all.length >= ESCAPES.count) break;
    const far = all.every((o) => Math.hypot(o.x - spot.x, o.z - spot.z) > ESCAPES.apart);
    if (far && hasFront(site, spot)) all.push(spot);
  }
  return all;
}

/** Taxis, hydrants, fire escapes and steam from below the street. */
function streetLife(w: CityWorld): Build {
  const { site, common } = w;
  const { r, gx, gz, kx0, kx1, kz0, kz1, road, ground } = site;
  const taxis: MeshInstance[] = [];
  const hydrants: MeshInstance[] = [];
  const stairs: MeshInstance[] = [];
  const vents: MeshInstance[] = [];
  for (let i = kx0 + 1; i < kx1; i++) {
    const x = gx(i);
    for (let j = kz0; j < kz1; j++) {
      for (let z = gz(j) + 16; z < gz(j + 1) - 16; z += 18) {
        const off = road(x, z);
        if (off < STREET_LIFE.clear) continue;
        const y = ground(x, z);
        const seen = off < STREET_LIFE.seen && isStreet(site, i, x, z);
        const add = (list: MeshInstance[], spot: MeshInstance) => seen && list.push(spot);
        if (r() < 0.25) add(taxis, { x: x + 4.2, y, z });
        if (r() < 0.12)
          add(hydrants, { x: x + (r() < 0.5 ? -8.6 : 8.6), y: y + 0.1, z, rot: 6.28 * r() });
        if (r() < 0.1) add(stairs, { x: x + ESCAPES.off, y, z, rot: Math.PI / 2 });
        if (r() < 0.035) add(vents, { x: x - 1.5, y, z });
      }
    }
  }
  common.models.push(
    ...asModels(['c_taxi'], taxis, 1.5),
    ...asModels(['ph_fire_hydrant'], hydrants, 0.9),
    ...asModels(
      ['ph_modular_fire_escape'],
      moreStairs(
        site,
        stairs.filter((spot) => hasFront(site, spot)),
      ),
      17,
    ),
  );
  return () => {
    const puff = stoomTextuur();
    for (const { x, y, z } of vents.slice(0, STREET_LIFE.vents))
      maakStoom(w.groep, x, y, z, 4, false, puff);
  };
}

/** How high they are (m). */
export const HIGH: Readonly<Record<string, number>> = {
  c_taxi: 1.5,
  c_police: 1.5,
  c_firetruck: 3.1,
  p_bus: 3.1,
  c_delivery: 2.8,
};

function sideStreets(w: CityWorld): undefined {
  gk217Zijstraat(w, ['c_firetruck', 'c_police', 'p_bus', 'c_delivery'], 0.14, (key) => HIGH[key]);
}

const STEEL: Vec3 = [0.66, 0.66, 0.7];
const KETCHUP: Vec3 = [0.78, 0.02, 0.01];
const MUSTARD: Vec3 = [0.9, 0.6, 0.03];

function hotDogCart(): MeshData {
  const m = leegMesh();
  doos(m, -1.1, 0.4, -0.7, 1.1, 1.3, 0.7, STEEL);
  doos(m, -1.1, 1.3, -0.7, 1.1, 1.36, 0.7, KETCHUP);
  doos(m, -1.13, 0.75, -0.73, 1.13, 1, 0.73, MUSTARD);
  for (const x of [-0.8, 0.8]) doos(m, x - 0.3, 0, -0.78, x + 0.3, 0.6, -0.66, [0.03, 0.03, 0.03]);
  doos(m, -0.75, 1.36, -0.3, 0.35, 1.46, -0.16, [0.6, 0.36, 0.12]);
  doos(m, -0.7, 1.44, -0.27, 0.3, 1.52, -0.19, [0.5, 0.1, 0.04]);
  return m;
}

const hotDogs: Plan = (w) =>
  sellHotDogs(
    w,
    pavementSpots(w, PAVEMENT_FROM + 2.2, 120, 1.3).map((s) => ({ ...s, rot: s.kijk })),
  );

export function sellHotDogs(
  w: CityWorld,
  spots: readonly (MeshInstance & { rot: number })[],
): Build {
  const shades = spots.map((s) => ({ ...s, y: s.y + 0.3, rot: s.rot + Math.PI / 2 }));
  if (modelExists('p_parasol')) w.common.models.push(...asModels(['p_parasol'], shades, 2.6));
  return () => w.zet(hotDogCart(), spots);
}

/** On a pier in the harbour, ahead of who drives along the water: streets from the city's first, and how far out (m). */
const PARK = { street: 0.9, out: 235, radius: 120 };

/** One looks into it along its +z; its walls go `foot` metres down. */
export function ballpark({ site, groep, engine }: CityWorld, at: MeshInstance, foot = 5): Build {
  return () => {
    const lit = site.night ? 0.55 : 0;
    const g = new Sculpture();
    g.add(drum(142, 146, foot, 40), '#6f6a60', [0, 0.1 - foot / 2, 0]);
    const arc = [-0.75 * Math.PI, 1.5 * Math.PI] as const;
    // Stands that rise outward, under a white rim.
    for (const [inner, outer, low, high, colour] of [
      [88, 104, 3, 14, '#2b4a8a'],
      [104, 120, 17, 34, '#b22234'],
    ] as const) {
      const stand = new THREE.CylinderGeometry(outer, inner, high - low, 40, 1, true, ...arc);
      g.add(stand, colour, [0, (low + high) / 2, 0], { glow: lit });
    }
    const wall = new THREE.CylinderGeometry(121, 121, 36, 40, 1, true, ...arc);
    g.add(wall, '#8f5a44', [0, 18, 0], { glow: lit });
    const rim = new THREE.CylinderGeometry(122, 122, 2.5, 40, 1, true, ...arc);
    g.add(rim, '#ffffff', [0, 36, 0], { glow: lit && 1.2 });
    g.add(new THREE.CircleGeometry(118, 40).rotateX(-Math.PI / 2), '#3f8f3a', [0, 0.5, 0], {
      glow: lit,
    });
    g.add(box(40, 0.2, 40), '#b07a4a', [0, 0.7, 45], { turn: [0, Math.PI / 4, 0], glow: lit });
    for (const px of [-95, 95])
      for (const pz of [-50, 50]) {
        g.add(drum(1, 1.3, 55, 8), '#dadde2', [px, 27, pz]);
        g.add(box(14, 7, 2), '#fff3c4', [px, 57, pz], { glow: site.night ? 2.4 : 0.9 });
      }
    const whole = g.place(engine, groep, at);
    const name = new THREE.Mesh(
      new THREE.PlaneGeometry(130, 17),
      new THREE.MeshBasicMaterial({
        map: gk217Tekst('GRIMMOX BALLPARK', '#0b2a5b', '#ffffff'),
        fog: false,
      }),
    );
    name.position.set(0, 46, 116);
    name.rotation.y = Math.PI;
    whole.add(name);
  };
}

function harbourPark(w: CityWorld): Build {
  const { site } = w;
  const [x, z] = shorePoint(site, site.gx(0) + PARK.street * site.B, PARK.out);
  return ballpark(w, { x, y: site.ground(x, z), z, rot: -1.05 });
}

const towerGround = (w: CityWorld): Plot[] => [
  ...withView(highest(w), 50, 160),
  ...withView(silver(w), 45, 140),
];
export const FLAGS = gk217StadVlaggen(['us', 'us', 'us', 'feest'], [0xb22234, 0xffffff, 0x3c3b6e]);
export const FANS = supporters(8, 18, 5, [0xb22234, 0x3c3b6e, 0xffffff]);

export const NEW_YORK: Place = {
  ground: (w) => [...towerGround(w), { ...screenSpot(w), r: SCREENS.half + 8 }],
  landmarks: {
    'tallest tower': (w) => tallTower(w, { ...highest(w), size: 1 }),
    'silver tower': (w) => silverTower(w, { ...silver(w), size: 1 }),
    'lady in the harbour': lady,
    'wall of screens': (w) => wallOfScreens(w, { ...screenSpot(w), size: 1 }),
    'street life': streetLife,
  },
  festival: {
    flags: FLAGS,
    'side streets': sideStreets,
    'hot dogs': hotDogs,
    ballpark: harbourPark,
    supporters: FANS,
  },
};
