/** A city on the picker's table: its blocks, streets and canals, built in pieces. */
import * as THREE from 'three';
import type { Vec3 } from '../core/base/math';
import type { Landscape, Theme } from '../track/model/types';
import { stad2Def } from './base/cities';
import { CityLayer } from './base/mesh';
import { makeSite, type Rect, STREET_HALF } from './base/site';
import { planBlocks } from './houses/blocks';
import { placeSigns, planSigns, signPictures } from './houses/signs';
import { buildHouse, makeLayers, placeHouses } from './parts';
import { planStreets, rectOf } from './streets/streets';
import { planCanals } from './water/canals';
import { PAVED_TO } from './water/shore';

/** How far the city reaches beyond the track, just inside the model's block (m). */
const EDGE = 78;
/** Houses that are built before the page goes on. */
const AT_ONCE = 40;
/** Nobody sees trimmings from above: every house counts as this far from the track (m). */
const FAR = 100;
/** Higher than this, houses are shown at this share of their height (m). */
const HIGH = 22;
const HIGHER = 0.5;
/**
 * The city lies around its lap like a valley, or one wouldn't see it between the houses: they begin so
 * far from the middle of the road, and may rise so much per metre beyond (m).
 */
const VALLEY = { from: 12, low: 5, rise: 0.6 };
/** Streets and water are painted on the ground, this much above it (m). */
const PAINTED = 0.35;

const ASPHALT: Vec3 = [0.09, 0.09, 0.1];
const WATER: Vec3 = [0.05, 0.16, 0.17];
const SAND: Vec3 = [0.88, 0.69, 0.35];
const QUAY: Vec3 = [0.3, 0.29, 0.27];
const SEA: Vec3 = [0.05, 0.3, 0.45];

/** Nothing for a circuit without a street grid. */
export function* cityModel(
  group: THREE.Object3D,
  id: string,
  L: Landscape,
  theme: Theme,
): Generator<void> {
  const city = stad2Def(id);
  if (!city) return;
  const bounds: Rect = [L.minX - EDGE, L.minZ - EDGE, L.maxX + EDGE, L.maxZ + EDGE];
  const site = makeSite(city, L, theme, (x, z) => L.hoogte(x, z).y, undefined, bounds);
  const houses = (yield* planBlocks(site)).houses.map((house) => {
    const most = VALLEY.low + VALLEY.rise * Math.max(0, house.road - VALLEY.from);
    const high = Math.min(house.high, HIGH + HIGHER * (house.high - HIGH), most);
    // A made house can't be lower than it is.
    return high < house.high ? { ...house, high, model: undefined } : house;
  });
  const layers = makeLayers(6000);
  for (const [nr, house] of houses.entries()) {
    buildHouse(site, layers, { ...house, road: FAR });
    if (nr % AT_ONCE === 0) yield;
  }
  yield* placeHouses(site, layers, group);
  if (!site.own) return;

  const ground = new CityLayer(6000);
  const y = L.hoogte(L.cx, L.cz).y + PAINTED;
  const paint = ([x0, z0, x1, z1]: Rect, up: number, colour: Vec3): void => {
    const at: Rect = [
      Math.max(x0, bounds[0]),
      Math.max(z0, bounds[1]),
      Math.min(x1, bounds[2]),
      Math.min(z1, bounds[3]),
    ];
    if (at[2] > at[0] && at[3] > at[1]) ground.at(0, 0).floor(...at, y + up, colour);
  };
  const { streets, crossings } = planStreets(site);
  for (const s of streets) paint(rectOf(s, STREET_HALF), 0, ASPHALT);
  for (const [x, z] of crossings) paint([x - 7, z - 7, x + 7, z + 7], 0, ASPHALT);
  if (city.stijl === 'ams')
    for (const s of planCanals(site).water) paint(rectOf(s, s.half), 0.2, WATER);
  if (site.shore) {
    const { side, sand } = site.shore;
    /** the bounds from so far beyond the outermost street on (m) */
    const beyond = (off: number): Rect => {
      const [x0, z0, x1, z1] = bounds;
      if (side === 'west') return [x0, z0, site.gx(site.kx0) - off, z1];
      return side === 'north'
        ? [x0, z0, x1, site.gz(site.kz0) - off]
        : [x0, site.gz(site.kz1) + off, x1, z1];
    };
    paint(beyond(PAVED_TO), 0, sand ? SAND : QUAY);
    paint(beyond(PAVED_TO + (sand ? 18 : 6)), 0.2, SEA);
  }
  ground.place(group, () => new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.5 }));
  yield;
  const signs = planSigns(site, houses);
  yield;
  // Draws their pictures, unless a race did.
  if (signs.neon.length > 0) signPictures(site);
  yield;
  placeSigns(site, signs, group, false);
}
