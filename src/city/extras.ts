/** What makes Dubai and Rio known from afar: the highest tower, and mountains, favela and beach. */
import * as THREE from 'three';
import type { Vec3 } from '../core/base/math';
import { hash2 } from '../core/base/noise';
import { kwaliteit } from '../core/base/quality';
import { engine } from '../core/picture/engine';
import { zachteGloed } from '../core/shapes/canvas';
import type { MeshInstance } from '../core/shapes/mesh';
import { waterMateriaal } from '../track/land/water';
import { screenColour } from '../world/base/shapes';
import type { Build } from '../world/base/types';
import { parasol } from '../world/trackside/details';
import { stad2Gevel } from './facades';
import { bulge, hillShape } from './hillshape';
import { letterHill } from './letterhill';
import { CityLayer, Stad2Mesh, WHOLE_PICTURE } from './mesh';
import { HILL, hillSpot, mountainsOf, towerSpot } from './sights';
import { type CityWorld, pick, type Site } from './site';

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
 * Half the width of the lowest section along x (m); its depth is 0.8 of that, so the foot measures
 * 68 by 54.4 m.
 */
const TOWER_HALF = 34;
const SPIRE = 130;
/** Radius of the red light on its tip, large enough to be seen from the road (m). */
const LIGHT = 2.4;

/**
 * Stacks the sections from the ground up, with the glass in one mesh and the pale stone in
 * another, then sets the spire and its light on whatever height the stack has reached.
 */
function highTower({ site, groep }: CityWorld): void {
  const [x, z] = towerSpot(site);
  const foot = site.ground(x, z) - 3;
  const glass = stad2Gevel('glas');
  const m = new Stad2Mesh();
  /** pale ledges where it steps back, and ribs up its sides */
  const stone = new Stad2Mesh();
  const pale: Vec3 = [0.8, 0.8, 0.78];
  // Bottom of the section in hand. After the loop it is the top of the last one, 445 m above the
  // foot, and the spire stands on it.
  let y = foot;
  for (const [share, high] of TOWER) {
    const hw = TOWER_HALF * share;
    const hd = 0.8 * hw;
    m.muren(x - hw, z - hd, x + hw, z + hd, y, y + high, glass.tegel, foot, 0, [0.95, 1, 1.08]);
    m.floor(x - hw, z - hd, x + hw, z + hd, y + high, [0.5, 0.55, 0.6], 12);
    // The ledge juts out 1 m all around, from 3 m below the top of the section to 0.6 m above it,
    // and so frames the edge of the roof laid just before.
    stone.doos(x - hw - 1, z - hd - 1, x + hw + 1, z + hd + 1, y + high - 3, y + high + 0.6, pale);
    // Each rib is one box right through the tower that sticks out 0.8 m at both ends, so it serves
    // two opposite sides. In the lowest section the outer ones stand 20.4 m from the middle.
    for (const a of [-0.5, 0, 0.5]) {
      const [px, pz] = [x + a * hw * 1.2, z + a * hd * 1.2];
      stone.doos(px - 0.9, z - hd - 0.8, px + 0.9, z + hd + 0.8, y, y + high, pale);
      stone.doos(x - hw - 0.8, pz - 0.9, x + hw + 0.8, pz + 0.9, y, y + high, pale);
    }
    y += high;
  }
  const trim = new THREE.Mesh(stone.geo(), new THREE.MeshLambertMaterial({ vertexColors: true }));
  // By day the strength is 0 and the map is left out. The emissive colour is white, so without a
  // map any strength above 0 would make the whole wall glow.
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
  // A cylinder has its origin halfway up, so it is raised by half its length to stand on the roof.
  spire.position.set(x, y + SPIRE / 2, z);
  // Neither lamps, fog nor tone mapping touch this material, so the light stays the same red from
  // afar.
  const light = new THREE.Mesh(
    new THREE.SphereGeometry(LIGHT, 8, 6),
    new THREE.MeshBasicMaterial({ color: 0xff3020, toneMapped: false, fog: false }),
  );
  // It writes no depth, or the clear corners of the square sprite could cut holes in what is drawn
  // after it.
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

/**
 * Each mountain is two hills around one middle: the steep one, and a flatter one 1.35 times as
 * wide that spreads around its base. Both are sunk 4 m below the ground there.
 */
function mountains({ site, groep }: CityWorld): void {
  const { ground } = site;
  const mat = new THREE.MeshLambertMaterial({ vertexColors: true });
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
 * The hill's mesh and the heights of its houses must use the same seed, or the houses would float
 * above the slope or sink into it.
 */
const HILL_SEED = 23;

/** Hundreds of small coloured houses up a hill. */
function planFavela(site: Site): (w: CityWorld) => void {
  // Each house takes five numbers from the stream: angle, distance, width, height and colour.
  // Another number or order of draws changes everything that is drawn later.
  const { r, ground } = site;
  const [hx, hz] = hillSpot(site);
  // The hill's mesh is placed at this same height further on; the two must stay equal.
  const base = ground(hx, hz) - 6;
  const houses = new CityLayer(700);
  const { radius, flat } = HILL;
  for (let k = 0; k < 1100; k++) {
    const a = 2 * Math.PI * r();
    // The root spreads the houses evenly over the circle; without it they would crowd around the
    // middle. The factor 0.92 keeps them off the rim.
    const d = Math.sqrt(r()) * radius * 0.92;
    const [x, z] = [hx + Math.cos(a) * d, hz + Math.sin(a) * d];
    // Height of a plain dome at this distance, needed only to give bulge a direction. With radius
    // 100 and d 60 it is 80; a bulge of 1.1 makes out 110, and the surface then lies 92.2 times
    // flat above the base.
    const up = Math.sqrt(Math.max(0, radius * radius - d * d));
    const out = radius * bulge(x - hx, up, z - hz, HILL_SEED);
    // Where the bulge dents the hill to less than d the difference is negative; the 0 keeps the
    // root from giving NaN.
    const fy = base + flat * Math.sqrt(Math.max(0, out * out - d * d));
    const half = (3 + 4 * r()) / 2;
    const high = 3 + 5 * r();
    const m = houses.at(x, z);
    // The walls go 5 m into the slope, so that no gap shows under the downhill side.
    m.doos(x - half, z - half, x + half, z + half, fy - 5, fy + high, pick(r, FAVELA));
    // A door and a window in the side that looks at the city.
    const dark: Vec3 = [0.12, 0.12, 0.15];
    // It stands 5 cm out from the wall, as two faces in one plane would flicker.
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

/** The beach slopes down into the sea, so that the two never lie in one plane (m). */
export const BEACH = { from: 21, flat: 38, to: 72, low: -2.2, sea: -0.95 };

/** Seen from the road the sea is blue: it mirrors less of the pale sky over the horizon. */
const CLEAR_SEA = { envMapIntensity: 0.45, clearcoat: 0.2, roughness: 0.2 };
const PARASOLS = ['#d8452f', '#f2c230', '#2f7fd8'].map(screenColour);

function beach({ site, groep, zet }: CityWorld): void {
  const { gx, gz, kx0, kx1, kz1, midX, ground } = site;
  const z0 = gz(kz1);
  const y = ground(midX, z0);
  const sand = new Stad2Mesh();
  const half = 2000;
  const colour: Vec3 = [0.88, 0.69, 0.35];
  const n: Vec3 = [0, 1, 0];
  // A strip across the whole beach, from height ya at za to yb at zb. Its normal points straight
  // up even where it slopes.
  const strip = (za: number, ya: number, zb: number, yb: number): void =>
    sand.quad(
      [midX - half, ya, za],
      [midX + half, ya, za],
      [midX + half, yb, zb],
      [midX - half, yb, zb],
      n,
      WHOLE_PICTURE,
      colour,
    );
  // The second strip starts where this one ends, at the same height, so no seam opens. It drops 2
  // m over 34 m and meets the sea, at 0.95 m below the street, about 51 m out.
  strip(z0 + BEACH.from, y - 0.08, z0 + BEACH.flat, y - 0.2);
  strip(z0 + BEACH.flat, y - 0.2, z0 + BEACH.to, y + BEACH.low);
  const shore = new THREE.Mesh(sand.geo(), new THREE.MeshLambertMaterial({ vertexColors: true }));
  shore.receiveShadow = true;
  const sea = new THREE.Mesh(
    new THREE.PlaneGeometry(6000, 3000).rotateX(-Math.PI / 2),
    kwaliteit() === 'laag'
      ? new THREE.MeshStandardMaterial({ color: 0x1f6f8b, roughness: 0.12, metalness: 0.2 })
      : Object.assign(waterMateriaal(0x1f6f8b), CLEAR_SEA),
  );
  // The plane is 3000 m deep, so its near edge lies at BEACH.flat, where the sand is still 0.75 m
  // higher and hides it.
  sea.position.set(midX, y + BEACH.sea, z0 + BEACH.flat + 1500);
  groep.add(shore, sea);
  // The colours start 5 m apart and repeat every 17 m. The scatter comes from hash2 of the
  // position and not from the site's stream, so parasols leave later draws alone.
  PARASOLS.forEach((colour, k) => {
    const spots: MeshInstance[] = [];
    for (let x = gx(kx0) + 5 * k; x < gx(kx1); x += 17) {
      const nr = Math.round(x);
      const z = z0 + BEACH.from + 3 + 13 * hash2(nr, k, 5);
      spots.push({ x: x + 6 * hash2(nr, k, 7), y: y - 0.15, z, rot: 6.28 * hash2(nr, k, 9) });
    }
    zet(parasol(colour), spots);
  });
}

/** The far sights of a city, if it has any. */
export function stad2Extra(w: CityWorld): Build | undefined {
  if (w.site.stijl === 'dubai') return () => highTower(w);
  if (w.site.stijl === 'la') return () => letterHill(w);
  // Only Rio gets past this line. Its favela is planned at once, because the houses draw from the
  // site's random stream; the function returned later builds what was planned.
  if (w.site.stijl !== 'rio') return undefined;
  const favela = planFavela(w.site);
  return () => {
    mountains(w);
    favela(w);
    beach(w);
  };
}
