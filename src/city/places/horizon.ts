/** What makes Dubai and Rio known from afar: the highest tower, and mountains, favela and beach. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { engine } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import type { MeshInstance } from '../../core/shapes/mesh';
import { screenColour } from '../../world/base/shapes';
import type { Build } from '../../world/base/types';
import { parasol } from '../../world/trackside/details';
import { FAVELA_HILL, hillSpot, mountainsOf, towerSpot } from '../base/farsights';
import { CityLayer, Stad2Mesh } from '../base/mesh';
import { type CityWorld, pick, type Site } from '../base/site';
import { stad2Gevel } from '../houses/facades';
import { PAVED_TO } from '../water/shore';
import { bulge, hillShape } from './hillshape';
import { letterHill } from './letterhill';

/** Sections of the tower: share of its foot's width, and height (m). */
const TOWER: readonly (readonly [number, number])[] = [
  [1, 70],
  [0.86, 60],
  [0.74, 60],
  [0.62, 55],
  [0.52, 50],
  [0.42, 45],
  [0.33, 40],
  [0.25, 35],
  [0.18, 30],
];
/**
 * Half the width of the lowest section along x (m). Depth is 0.8 of that, so the foot measures 68
 * by 54.4 m and the top section, at a share of 0.18, about 12 by 10 m.
 */
const TOWER_HALF = 34;
const SPIRE = 130;
/** Radius of the red light on its tip, large enough to be seen from the road (m). */
const LIGHT = 2.4;

/**
 * Stacks the sections from the foot up: y carries the height reached so far, and the spire and its
 * light continue from where the last section leaves it, 445 m over the foot.
 */
function highTower({ site, groep }: CityWorld): void {
  const [x, z] = towerSpot(site);
  // Sunk 3 m, so that no gap shows under the walls where the ground dips.
  const foot = site.ground(x, z) - 3;
  const glass = stad2Gevel('glas');
  const m = new Stad2Mesh();
  /** pale ledges where it steps back, and ribs up its sides */
  const stone = new Stad2Mesh();
  const pale: Vec3 = [0.8, 0.8, 0.78];
  let y = foot;
  for (const [share, high] of TOWER) {
    const hw = TOWER_HALF * share;
    const hd = 0.8 * hw;
    m.muren(x - hw, z - hd, x + hw, z + hd, y, y + high, glass.tegel, foot, 0, [0.95, 1, 1.08]);
    m.floor(x - hw, z - hd, x + hw, z + hd, y + high, [0.5, 0.55, 0.6], 12);
    stone.doos(x - hw - 1, z - hd - 1, x + hw + 1, z + hd + 1, y + high - 3, y + high + 0.6, pale);
    // Each box runs right through the tower and sticks out 0.8 m at both ends, so one box gives
    // two ribs. They stand at -0.6, 0 and 0.6 of the half width, and end under a ledge that sticks
    // out farther, 1 m.
    for (const a of [-0.5, 0, 0.5]) {
      const [px, pz] = [x + a * hw * 1.2, z + a * hd * 1.2];
      stone.doos(px - 0.9, z - hd - 0.8, px + 0.9, z + hd + 0.8, y, y + high, pale);
      stone.doos(x - hw - 0.8, pz - 0.9, x + hw + 0.8, pz + 0.9, y, y + high, pale);
    }
    y += high;
  }
  const trim = new THREE.Mesh(stone.geo(), new THREE.MeshLambertMaterial({ vertexColors: true }));
  // Without lit windows the map is left out; the white emissive colour then adds nothing, because
  // its intensity is 0.
  const lit = site.windows > 0;
  const tower = new THREE.Mesh(
    m.geo(),
    new THREE.MeshStandardMaterial({
      map: glass.kleur,
      vertexColors: true,
      roughness: 0.2,
      metalness: 0.6,
      emissive: 0xffffff,
      emissiveMap: lit ? glass.licht : null,
      emissiveIntensity: site.windows,
      envMap: engine?.envRT?.texture ?? null,
      envMapIntensity: 1.3,
    }),
  );
  const spire = new THREE.Mesh(
    new THREE.CylinderGeometry(0.6, 3.2, SPIRE, 8),
    new THREE.MeshStandardMaterial({ color: 0xc8d2dc, metalness: 0.8, roughness: 0.25 }),
  );
  // A cylinder has its origin in its middle, so half its length puts its lower end on the roof.
  spire.position.set(x, y + SPIRE / 2, z);
  const light = new THREE.Mesh(
    new THREE.SphereGeometry(LIGHT, 8, 6),
    new THREE.MeshBasicMaterial({ color: 0xff3020, toneMapped: false, fog: false }),
  );
  // The halo always faces the camera. It writes no depth, or its see-through corners could cut out
  // what is drawn later behind them.
  const glow = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: zachteGloed(),
      color: 0xff3020,
      fog: false,
      depthWrite: false,
    }),
  );
  glow.scale.setScalar(12 * LIGHT);
  for (const o of [light, glow]) o.position.set(x, y + SPIRE + 1, z);
  groep.add(tower, trim, spire, light, glow);
}

/** As a screen shows them. */
const FAVELA = (
  [
    [0.95, 0.75, 0.3],
    [0.55, 0.75, 0.95],
    [0.95, 0.5, 0.55],
    [0.6, 0.85, 0.55],
    [0.95, 0.9, 0.8],
    [0.85, 0.55, 0.35],
    [0.7, 0.6, 0.9],
  ] as const
).map(([r, g, b]): Vec3 => [r ** 2.2, g ** 2.2, b ** 2.2]);

function mountains({ site, groep }: CityWorld): void {
  const { ground } = site;
  const mat = new THREE.MeshLambertMaterial({ vertexColors: true });
  // The number of a mountain seeds its shape. The second, low hill around it is 1.35 times as wide
  // and about 0.47 radius high, so that the steep side runs out gently.
  mountainsOf(site).forEach(({ x, z, radius, high }, nr) => {
    const mountain = new THREE.Mesh(hillShape(radius, high, nr), mat);
    const foot = new THREE.Mesh(hillShape(1.35 * radius, 0.35, nr + 11), mat);
    for (const o of [mountain, foot]) {
      o.position.set(x, ground(x, z) - 4, z);
      groep.add(o);
    }
  });
}

/**
 * The houses and the hill's mesh must use the same seed, or the houses would float over the bulges
 * or sink into them.
 */
const HILL_SEED = 23;

/** Hundreds of small coloured houses up a hill. */
function planFavela(site: Site): (w: CityWorld) => void {
  const { r, ground } = site;
  const [hx, hz] = hillSpot(site);
  const base = ground(hx, hz) - 6;
  const houses = new CityLayer(700);
  const { radius, flat } = FAVELA_HILL;
  for (let k = 0; k < 1100; k++) {
    const a = 2 * Math.PI * r();
    // The root spreads the houses evenly over the disc instead of crowding them in the middle;
    // 0.92 keeps them off the rim.
    const d = Math.sqrt(r()) * radius * 0.92;
    const [x, z] = [hx + Math.cos(a) * d, hz + Math.sin(a) * d];
    // Height of the plain half ball over this spot, as bulge expects a place from before the
    // stretching.
    const up = Math.sqrt(Math.max(0, radius * radius - d * d));
    const out = radius * bulge(x - hx, up, z - hz, HILL_SEED);
    // Close to the height of the drawn slope: with out 100 and d 60 the root gives 80, times flat.
    // The maximum prevents NaN where the bulge falls short of d.
    const fy = base + flat * Math.sqrt(Math.max(0, out * out - d * d));
    const half = (3 + 4 * r()) / 2;
    const high = 3 + 5 * r();
    const m = houses.at(x, z);
    // Walls start 5 m under the slope, so that the downhill side doesn't hang in the air.
    m.doos(x - half, z - half, x + half, z + half, fy - 5, fy + high, pick(r, FAVELA));
    // A door and a window in the side that looks at the city.
    const dark: Vec3 = [0.12, 0.12, 0.15];
    m.doos(x + half, z - 0.3 * half, x + half + 0.05, z + 0.3 * half, fy + 1, fy + 2.2, dark);
  }
  return ({ groep }) => {
    const hill = new THREE.Mesh(
      hillShape(radius, flat, HILL_SEED),
      new THREE.MeshLambertMaterial({ vertexColors: true }),
    );
    hill.position.set(hx, base, hz);
    groep.add(hill);
    houses.place(groep, () => new THREE.MeshLambertMaterial({ vertexColors: true }));
  };
}

const PARASOLS = ['#d8452f', '#f2c230', '#2f7fd8'].map(screenColour);

/** Colourful parasols on the sand, in rows between which people walk. */
function beachParasols({ site, zet }: CityWorld): void {
  const { gx, gz, kx0, kx1, kz1, midX, ground } = site;
  const y = ground(midX, gz(kz1)) - 0.15;
  PARASOLS.forEach((colour, k) => {
    const spots: MeshInstance[] = [];
    // Rows of the three colours start 5 m apart and repeat every 17 m. The scatter comes from
    // hashes of the place, so it takes nothing from the site's random stream.
    for (let x = gx(kx0) + 5 * k; x < gx(kx1); x += 17) {
      const nr = Math.round(x);
      const z = gz(kz1) + PAVED_TO + 12 + 14 * hash2(nr, k, 5);
      spots.push({ x: x + 6 * hash2(nr, k, 7), y, z, rot: 6.28 * hash2(nr, k, 9) });
    }
    zet(parasol(colour), spots);
  });
}

/** The far sights of a city, if it has any. */
export function stad2Extra(w: CityWorld): Build | undefined {
  if (w.site.stijl === 'dubai') return () => highTower(w);
  if (w.site.stijl === 'la') return () => letterHill(w);
  if (w.site.stijl !== 'rio') return undefined;
  // Planned at once, not while building, because the houses draw from the site's random stream:
  // moving this call changes what later draws yield.
  const favela = planFavela(w.site);
  return () => {
    mountains(w);
    favela(w);
    beachParasols(w);
  };
}
