/** Trees, palms and lamps in the streets of a city, and the parks between the towers of Dubai. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { zachteGloed } from '../../core/shapes/canvas';
import { cilinder, doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import { placeCopies } from '../../world/base/scatter';
import type { Build } from '../../world/base/types';
import { palm } from '../../world/nature/palms';
import { farBroadleaf, loofboomV65 } from '../../world/nature/trees';
import { lantaarn } from '../../world/trackside/props';
import type { CityStyle } from '../base/cities';
import type { CityWorld, Rect, Site } from '../base/site';
import type { Streets } from './streets';

/** Nothing grows farther than this from the track: it couldn't be seen between the houses (m). */
const SEEN = 130;
const SEEN_LOW = 75;
/** Trees up to here show their leaves (m). */
const TREES_FINE = 42;
/** From the middle of a street to its lamps and its trees (m). */
const LAMP_OFF = 8.2;
const TREE_OFF = 9;
const PIECE = 10;
/** Trees keep so far from what is taken, such as the view to a board (m). */
const TRUNK_CLEAR = 1;
/** Palms beside the track stand this far from its middle (m). */
const PALM_OFF = ROAD_EDGE + GRASS_W - 0.6;
/** Where the crown of a palm begins, its x and y, and what belongs to the trunk below (m). */
const CROWN = [0.98, 6.7] as const;
const TRUNK = 0.45;
/** How much longer the trunks of Los Angeles are, and how large their crowns. */
const TALL = 2.5;
const CROWN_SMALL = 0.72;

const PALMS: readonly CityStyle[] = ['la', 'dubai', 'rio', 'monaco'];

/** The palms of Los Angeles: a small crown on a thin trunk, high over the roofs. */
function tallPalm(far: boolean): MeshData {
  const m = palm(far);
  // The made palm is of another kind.
  m._gfx2 = undefined;
  const [cx, cy] = CROWN;
  for (let k = 0; k < m.p.length; k += 3) {
    const [x, y, z] = [m.p[k], m.p[k + 1], m.p[k + 2]];
    const onTrunk = y < cy + 0.2 && Math.hypot(x - (cx * y) / cy, z) < TRUNK;
    if (onTrunk) m.p[k + 1] = y * TALL;
    else {
      m.p[k] = cx + (x - cx) * CROWN_SMALL;
      m.p[k + 1] = cy * TALL + (y - cy) * CROWN_SMALL;
      m.p[k + 2] = z * CROWN_SMALL;
    }
  }
  return m;
}

interface Green {
  trees: MeshInstance[];
  palms: MeshInstance[];
  /** palms along the track, whose leaves hang over its edge */
  beside: MeshInstance[];
  lamps: MeshInstance[];
}

/** Along the side streets, as far as one sees into them. */
function alongStreets(site: Site, { streets }: Streets, green: Green): void {
  const { r, road, stijl, ground } = site;
  const seen = kwaliteit() === 'laag' ? SEEN_LOW : SEEN;
  let k = 0;
  for (const { along, line, from, to } of streets) {
    for (let v = from + PIECE / 2; v < to - 2; v += PIECE, k++) {
      const place = (off: number) => {
        const [x, z] = along === 'x' ? [v, line + off] : [line + off, v];
        return { x, z, y: ground(x, z) };
      };
      const { x, z } = place(0);
      if (road(x, z) > seen) continue;
      if (k % 3 === 0) {
        const side = k % 6 ? 1 : -1;
        const rot = along === 'x' ? (side > 0 ? Math.PI : 0) : (-side * Math.PI) / 2;
        green.lamps.push({ ...place(side * LAMP_OFF), rot });
      } else if (k % 3 === 1 && stijl !== 'tokio' && r() < 0.8) {
        const tree = {
          ...place((k % 2 ? 1 : -1) * TREE_OFF),
          scale: 0.75 + 0.3 * r(),
          rot: 6.28 * r(),
        };
        if (PALMS.includes(stijl)) green.palms.push(tree);
        else green.trees.push(tree);
      }
    }
  }
}

/** Palms along the track itself; elms in Amsterdam. */
function alongTrack({ path, site, room }: CityWorld, green: Green): void {
  const { stijl, r, road, ground } = site;
  const palms = PALMS.includes(stijl);
  if (!palms && stijl !== 'ams') return;
  const every = stijl === 'la' ? 6 : 9;
  path.samples.forEach((s, i) => {
    if (i % every) return;
    for (const side of stijl === 'la' ? [-1, 1] : [(i / every) % 2 ? 1 : -1]) {
      const x = s.x + s.right[0] * side * PALM_OFF;
      const z = s.z + s.right[2] * side * PALM_OFF;
      const spot = { x, z, y: ground(x, z), rot: 6.28 * r(), scale: 0.9 + 0.35 * r() };
      if (road(x, z) < PALM_OFF - 0.4 || !room.isFree(spot, 1.2)) continue;
      (palms ? green.beside : green.trees).push(spot);
      room.claim(spot, 1, 'slight');
    }
  });
}

export function planGreenery(w: CityWorld, streets: Streets, more: Partial<Green> = {}): Build {
  const { site, zet, room } = w;
  const green: Green = {
    trees: [...(more.trees ?? [])],
    palms: [...(more.palms ?? [])],
    lamps: [...(more.lamps ?? [])],
    beside: [],
  };
  alongTrack(w, green);
  alongStreets(site, streets, green);
  for (const kind of ['trees', 'palms'] as const)
    green[kind] = green[kind].filter((spot) => room.isOpen(spot, TRUNK_CLEAR));
  if (kwaliteit() === 'laag')
    for (const kind of ['trees', 'palms', 'beside'] as const)
      green[kind] = green[kind].filter((_, k) => k % 2 === 0);
  return () => {
    const shape = site.stijl === 'la' ? tallPalm : palm;
    // High up, and twice as many, the palms of Los Angeles can do with fewer leaves.
    placeCopies(w.engine, w.groep, shape(site.stijl === 'la'), green.beside);
    // In the side streets nobody comes near a tree.
    const close = (p: MeshInstance): boolean => site.road(p.x, p.z) < TREES_FINE;
    const far = (p: MeshInstance): boolean => !close(p);
    zet(shape(false), green.palms.filter(close), undefined, shape(true));
    zet(shape(true), green.palms.filter(far));
    zet(loofboomV65(), green.trees.filter(close), undefined, farBroadleaf());
    zet(farBroadleaf(), green.trees.filter(far));
    zet(lantaarn(), green.lamps);
    if (site.windows > 0 && green.lamps.length > 0) w.groep.add(lampGlow(green.lamps));
  };
}

/** Where the light of a street lamp sits: how high, and how far before its post (m). */
const LIGHT_HIGH = 5.9;
const LIGHT_BEFORE = 1.7;

/** A soft glow around every lamp, in one draw. */
function lampGlow(lamps: readonly MeshInstance[]): THREE.Points {
  const places = lamps.flatMap(({ x, y, z, rot = 0, scale = 1 }) => [
    x - Math.sin(rot) * LIGHT_BEFORE * scale,
    y + LIGHT_HIGH * scale,
    z - Math.cos(rot) * LIGHT_BEFORE * scale,
  ]);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  return new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: zachteGloed(),
      color: 0xffd9a0,
      size: 7,
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
      fog: false,
    }),
  );
}

const LAWN: Vec3 = [0.08, 0.25, 0.03];
const STONE: Vec3 = [0.8, 0.71, 0.55];
const WATER: Vec3 = [0.05, 0.36, 0.55];

/** Radius of the basin of a fountain of scale 1 (m). */
const BASIN = 3;

function fountain(): MeshData {
  const m = leegMesh();
  cilinder(m, 0, 0, 0, BASIN, 0.8, 16, STONE);
  cilinder(m, 0, 0.73, 0, BASIN - 0.25, 0.1, 16, WATER);
  cilinder(m, 0, 0.4, 0, 0.3, 2.4, 8, STONE);
  cilinder(m, 0, 2.6, 0, 0.45 * BASIN, 0.35, 12, STONE, WATER);
  return m;
}

/** A lawn in a border of stone with a fountain; where its four palms stand, or null without room. */
function park(
  m: MeshData,
  fountains: MeshInstance[],
  [x0, z0, x1, z1]: Rect,
  y: number,
): MeshInstance[] | null {
  const [w, d] = [x1 - x0 - 6, z1 - z0 - 6];
  if (w < 6 || d < 6) return null;
  const [x, z] = [(x0 + x1) / 2, (z0 + z1) / 2];
  const slab = (a: number, b: number, top: number, c: Vec3): void =>
    doos(m, x - a / 2, y - 0.1, z - b / 2, x + a / 2, y + top, z + b / 2, c);
  slab(w + 1.2, d + 1.2, 0.3, STONE);
  slab(w, d, 0.38, LAWN);
  const basin = Math.max(1.6, 0.2 * Math.min(w, d)) / BASIN;
  fountains.push({ x, y: y + 0.2, z, scale: basin });
  return [0, 1, 2, 3].map((k) => ({
    x: x + (k % 2 ? 1 : -1) * (w / 2 - 1.5),
    y: y + 0.35,
    z: z + (k > 1 ? 1 : -1) * (d / 2 - 1.5),
    scale: k % 2 ? 1.15 : 0.9,
    rot: 1.7 * k,
  }));
}

/** Turns the open squares of a city into parks. */
export function gkPleinParken(w: CityWorld, squares: readonly Rect[]): void {
  const { engine, groep, site, zet } = w;
  const m = leegMesh();
  const palms: MeshInstance[] = [];
  const fountains: MeshInstance[] = [];
  for (const at of squares) {
    const [x, z] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
    // Farther ones lie behind houses.
    if (site.road(x, z) < SEEN_LOW)
      palms.push(...(park(m, fountains, at, site.ground(x, z)) ?? []));
  }
  if (m.i.length === 0) return;
  const o = engine.mesh(m);
  o.castShadow = false;
  groep.add(o);
  zet(fountain(), fountains);
  zet(palm(), palms, undefined, palm(true));
}
