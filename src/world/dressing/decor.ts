/**
 * Heavy things far outside the guardrail: long walls full of graffiti, towers of lorry tyres in the
 * bends, stacks of shipping containers and giant screens. Each claims its ground; the same circuit
 * always gets the same.
 */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { canvasTex } from '../../core/shapes/canvas';
import { cilinder, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Side, Spot } from '../base/beside';
import { isFoothold } from '../base/foothold';
import { placeCopies } from '../base/scatter';
import { screenColour, staaf } from '../base/shapes';
import type { Build, World } from '../base/types';
import { gk215GrafTex, gk215WandTex, WORDS } from './graffiti';
import { claimScreen, drawScreens, GIANT_SCREEN, screenFits, towardCars } from './screens';
import { BEHIND_RAIL, hidesRoad, isDry, onVerge } from './spots';

/** A wall stands on every so many samples, and so many at most. */
const WALL_PER = 120;
const WALLS = 14;
const WALL_HIGH = 4.2;
const WALL_THICK = 0.9;
/** The picture on a wall repeats after so many metres; a panel is a quarter of that. */
const PICTURE = 18;
const PANEL = PICTURE / 4;
/** Walls wear these pictures by turns. */
const WALL_SEEDS = [5, 12];
/** The ends of a wall differ at most so much in height, and so do neighbouring panels (m). */
const WALL_SLOPE = 4.5;
const PANEL_STEP = 1.1;

/** A tower stands where the road turns so much over six samples (rad). */
const TOWER_BEND = 0.08;
const TYRE_HIGH = 1;

/** Length, height and width of a container (m), and how far apart they stand. */
const CONTAINER = [12.2, 2.6, 2.45] as const;
const CONTAINERS_APART = 2.5;
const PAINTS = ['#b91c1c', '#1d4ed8', '#15803d', '#c2410c', '#7c3aed', '#334155'];
/** Tries for each wall and each stack. */
const TRIES = 150;
const STACKS = [0, 0.25, 0.5, 0.75];
const SCREENS = [0.1, 0.4, 0.7];

interface Site extends World {
  r: () => number;
  /** the nearest road farther than `clear` and in full sight, dry, and nobody there */
  isFree: (spot: Spot, radius: number, clear?: number) => boolean;
  /** a spot beside sample i, on the side that is drawn */
  aside: (i: number, off: number) => Spot;
}

/** A flat-sided shape with places in a picture, in the making. */
class Painted {
  private readonly p: number[] = [];
  private readonly n: number[] = [];
  private readonly uv: number[] = [];
  private readonly index: number[] = [];

  /** Corners from the lower left one round, seen from outside; places left, bottom, right, top. */
  face(corners: readonly [Vec3, Vec3, Vec3, Vec3], n: Vec3, [u0, v0, u1, v1]: readonly number[]) {
    const first = this.p.length / 3;
    for (const c of corners) {
      this.p.push(...c);
      this.n.push(...n);
    }
    this.uv.push(u0, v0, u1, v0, u1, v1, u0, v1);
    this.index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }

  /**
   * A box, `long` along its own x, turned about its foot's middle. `front` and `back` are the pictures
   * of its long sides; the others get a plain bit.
   */
  box(
    { x, y, z, rot }: Spot,
    [long, high, thick]: readonly number[],
    plain: readonly number[],
    front: readonly number[],
    back = front,
  ): void {
    const [c, d] = [Math.cos(rot), Math.sin(rot)];
    const at = (a: number, h: number, b: number): Vec3 => [
      x + (c * a * long + d * b * thick) / 2,
      y + h * high,
      z + (c * b * thick - d * a * long) / 2,
    ];
    for (const k of [1, -1]) {
      const across: Vec3 = [d * k, 0, c * k];
      const along: Vec3 = [c * k, 0, -d * k];
      this.face(
        [at(-k, 0, k), at(k, 0, k), at(k, 1, k), at(-k, 1, k)],
        across,
        k > 0 ? front : back,
      );
      this.face([at(k, 0, k), at(k, 0, -k), at(k, 1, -k), at(k, 1, k)], along, plain);
    }
    this.face([at(-1, 1, 1), at(1, 1, 1), at(1, 1, -1), at(-1, 1, -1)], [0, 1, 0], plain);
  }

  add(groep: THREE.Object3D, material: THREE.Material): void {
    if (this.index.length === 0) return;
    const geo = new THREE.BufferGeometry();
    geo.setAttribute('position', new THREE.Float32BufferAttribute(this.p, 3));
    geo.setAttribute('normal', new THREE.Float32BufferAttribute(this.n, 3));
    geo.setAttribute('uv', new THREE.Float32BufferAttribute(this.uv, 2));
    geo.setIndex(this.index);
    geo.computeBoundingSphere();
    const o = new THREE.Mesh(geo, material);
    o.castShadow = o.receiveShadow = true;
    o.userData.brok = true;
    groep.add(o);
  }
}

/** One panel of a wall: where it stands, and where its picture begins in front and behind. */
type Panel = Spot & { u: number; behind: number };

/** The panels of a wall that runs level-headed over uneven ground; null where it is too uneven. */
function panelsOf({ floor }: World, middle: Spot, long: number): Panel[] | null {
  const count = Math.round(long / PANEL);
  const [c, d] = [Math.cos(middle.rot), Math.sin(middle.rot)];
  const panels: Panel[] = [];
  for (let k = 0; k < count; k++) {
    const along = (k - (count - 1) / 2) * PANEL;
    const [x, z] = [middle.x + c * along, middle.z - d * along];
    const y = Math.min(
      ...[-1, 1].map((e) => floor(x + (e * c * PANEL) / 2, z - (e * d * PANEL) / 2)),
    );
    if (k > 0 && Math.abs(y - panels[k - 1].y) > PANEL_STEP) return null;
    panels.push({ x, y: y - 0.2, z, rot: middle.rot, u: k / 4, behind: (count - 1 - k) / 4 });
  }
  return panels;
}

/** Whether nothing stands between the road and a wall, where one would read both at once. */
function isReadable({ L, room }: World, { x, z, rot }: Spot, long: number): boolean {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  return [-0.5, -0.33, -0.17, 0, 0.17, 0.33, 0.5].every((f) =>
    [4, 8, 12, 16, 20].every((ahead) => {
      const p = { x: x + c * f * long + s * ahead, z: z - s * f * long + c * ahead };
      return L.idx(p.x, p.z, 40).d < BEHIND_RAIL || room.isFree(p, 1);
    }),
  );
}

function walls(site: Site): Build {
  const { r, path, room, aside, isFree, groep } = site;
  const n = path.samples.length;
  const wanted = Math.min(WALLS, Math.round(n / WALL_PER));
  const standing: Panel[][] = [];
  for (let tried = 0; tried < TRIES * wanted && standing.length < wanted; tried++) {
    const i = Math.floor(n * r());
    const long = 28 + 26 * r();
    const middle = aside(i, ROAD_EDGE + 18 + 10 * r());
    const ends = [-1, 1].map((e) => ({
      ...middle,
      x: middle.x + (e * Math.cos(middle.rot) * long) / 2,
      z: middle.z - (e * Math.sin(middle.rot) * long) / 2,
    }));
    const parts = [-0.35, 0, 0.35].map((e) => ({
      ...middle,
      x: middle.x + e * Math.cos(middle.rot) * long,
      z: middle.z - e * Math.sin(middle.rot) * long,
    }));
    if (!parts.every((p) => isFree(p, long / 7, ROAD_EDGE + 12))) continue;
    if (!ends.every((p) => isFree(p, 2, ROAD_EDGE + 12))) continue;
    if (!isReadable(site, middle, long)) continue;
    const [a, b] = ends.map((p) => site.floor(p.x, p.z));
    const panels = Math.abs(a - b) > WALL_SLOPE ? null : panelsOf(site, middle, long);
    if (!panels) continue;
    standing.push(panels);
    for (const p of panels) room.claim(p, PANEL / 2 + 0.5);
    site.common.walls.push({ ...middle, wide: long });
  }
  site.common.fixed['graffiti walls'] = [wanted, standing.length];
  return () => {
    const m = new Painted();
    const concrete = [0.01, 0.01, 0.08, 0.03];
    for (const [nr, panels] of standing.entries()) {
      const low = (nr % WALL_SEEDS.length) / WALL_SEEDS.length;
      const high = low + 1 / WALL_SEEDS.length;
      for (const { u, behind, ...spot } of panels)
        m.box(
          spot,
          [PANEL, WALL_HIGH, WALL_THICK],
          concrete,
          [u, low, u + 0.25, high],
          [behind, low, behind + 0.25, high],
        );
    }
    const map = canvasTex(1024, 256 * WALL_SEEDS.length, (ctx) => {
      for (const seed of WALL_SEEDS) {
        gk215WandTex(seed)(ctx, 1024, 256);
        ctx.translate(0, 256);
      }
    });
    map.wrapS = THREE.RepeatWrapping;
    map.anisotropy = 8;
    m.add(groep, new THREE.MeshStandardMaterial({ map, roughness: 0.85 }));
  };
}

/** Rubber, and the paint on some; they tint a copy. */
const RUBBER: Vec3 = [0.02, 0.02, 0.024];
const PAINTED = ['#f4f4f0', '#d6262b'].map(screenColour);

/** A lorry's tyre, lying flat; its copies bring their colour. */
function tyre(): MeshData {
  const m = leegMesh();
  const rubber: Vec3 = [0.6, 0.6, 0.6];
  const tread: Vec3 = [1, 1, 1];
  staaf(m, [0, 0.1, 0], [0, 0.3, 0], 1.35, 1.62, 14, rubber, tread);
  staaf(m, [0, 0.3, 0], [0, 0.72, 0], 1.62, 1.62, 14, tread);
  staaf(m, [0, 0.72, 0], [0, 0.95, 0], 1.62, 1.3, 14, tread, rubber);
  staaf(m, [0, 0.95, 0], [0, 0.85, 0], 1.3, 0.72, 14, rubber);
  return m;
}

/** The painted rim in the topmost one. */
function rim(): MeshData {
  const m = leegMesh();
  const red = screenColour('#ff3b1a');
  cilinder(m, 0, 0.5, 0, 0.75, 0.42, 12, red, mulc(red, 0.8));
  cilinder(m, 0, 0.92, 0, 0.2, 0.06, 8, [0.5, 0.5, 0.52]);
  return m;
}

function tyreTowers(site: Site): Build {
  const { r, path, floor, room, aside, isFree, engine, groep } = site;
  const { samples } = path;
  const n = samples.length;
  const tyres: MeshInstance[] = [];
  const rims: MeshInstance[] = [];
  const step = Math.max(6, Math.round(n / 60));
  for (let i = 0; i < n; i += step) {
    const turned = samples[Math.min(n - 1, i + 6)].heading - samples[i].heading;
    const bend = Math.abs(((turned + 3 * Math.PI) % (2 * Math.PI)) - Math.PI);
    if (bend < TOWER_BEND || r() < 0.3) continue;
    const spot = aside(i, ROAD_EDGE + 9 + 4 * r());
    if (!isFree(spot, 1.7, ROAD_EDGE + 7)) continue;
    room.claim(spot, 2);
    const count = 3 + Math.floor(4 * r());
    if (!isFoothold(floor, spot.x, spot.z)) continue;
    for (let k = 0; k < count; k++)
      tyres.push({
        ...spot,
        x: spot.x + 0.12 * Math.sin(5 * k + i),
        z: spot.z + 0.12 * Math.cos(3 * k + i),
        y: spot.y - 0.15 + TYRE_HIGH * 0.9 * k,
        rot: tyres.length,
        tint: k % 2 ? PAINTED[Math.floor(k / 2) % 2] : RUBBER,
      });
    rims.push({ ...tyres[tyres.length - 1], tint: undefined });
  }
  return () => {
    placeCopies(engine, groep, tyre(), tyres);
    placeCopies(engine, groep, rim(), rims, false);
  };
}

function containers(site: Site): Build {
  const { r, path, floor, room, aside, isFree, groep } = site;
  const n = path.samples.length;
  const boxes: (Spot & { paint: number })[] = [];
  let standing = 0;
  for (const f of STACKS) {
    for (let tried = 0; tried < TRIES; tried++) {
      // The longer it takes, the farther from its place.
      const i = Math.floor((f * n + (40 + tried) * (r() - 0.5) + n) % n);
      const spot = aside(i, ROAD_EDGE + 22 + 25 * r());
      if (!isFree(spot, 8, ROAD_EDGE + 12)) continue;
      const ground = [-6, 0, 6].flatMap((a) =>
        [-5, 0, 5].map((b) => floor(spot.x + a, spot.z + b)),
      );
      if (Math.max(...ground) - Math.min(...ground) > 2.2) continue;
      const y = Math.min(...ground) + 0.35 * (Math.max(...ground) - Math.min(...ground));
      room.claim(spot, 9);
      standing++;
      const below = 2 + Math.floor(3 * r());
      for (const [layer, count] of [below, below - 1].entries()) {
        for (let c = 0; c < count; c++) {
          const along = (c - (below - 1) / 2 + 0.5 * layer) * CONTAINERS_APART;
          boxes.push({
            // Side by side along the road, with an end toward it.
            x: spot.x + Math.cos(spot.rot) * along,
            y: y + CONTAINER[1] * layer,
            z: spot.z - Math.sin(spot.rot) * along,
            rot: spot.rot + Math.PI / 2,
            paint: Math.floor(PAINTS.length * r()),
          });
        }
      }
      break;
    }
  }
  site.common.fixed['container stacks'] = [STACKS.length, standing];
  return () => {
    const m = new Painted();
    const rows = PAINTS.length;
    for (const { paint, ...spot } of boxes) {
      const [low, high] = [1 - (paint + 1) / rows, 1 - paint / rows];
      m.box(spot, CONTAINER, [0.01, low + 0.005, 0.1, high - 0.005], [0, low, 1, high]);
    }
    const map = canvasTex(512, 128 * rows, (ctx) => {
      PAINTS.forEach((colour, k) => {
        ctx.save();
        ctx.translate(0, 128 * k);
        ctx.beginPath();
        ctx.rect(0, 0, 512, 128);
        ctx.clip();
        gk215GrafTex(colour, WORDS[k], 17 * k + 3)(ctx, 512, 128);
        ctx.restore();
      });
    });
    m.add(groep, new THREE.MeshStandardMaterial({ map, roughness: 0.6, metalness: 0.1 }));
  };
}

function giantScreens(site: Site): Build {
  const { r, path, aside } = site;
  const n = path.samples.length;
  const spots: Spot[] = [];
  for (const f of SCREENS) {
    for (let tried = 0; tried < 10; tried++) {
      const i = Math.floor(f * n + 7 * tried) % n;
      const spot = towardCars(site, aside(i, ROAD_EDGE + 30 + 20 * r()), i, 60);
      if (site.L.idx(spot.x, spot.z, 60).d < ROAD_EDGE + 26) continue;
      if (!site.room.isFree(spot, 4) || !screenFits(site, spot, GIANT_SCREEN)) continue;
      claimScreen(site, spot, GIANT_SCREEN);
      spots.push(spot);
      break;
    }
  }
  site.common.fixed['giant screens'] = [SCREENS.length, spots.length];
  return () => drawScreens(site, GIANT_SCREEN, spots);
}

export function gk215Circuit(w: World): Build {
  const r = rng(w.def.id.length * 131 + 215);
  const site: Site = {
    ...w,
    r,
    isFree: (spot, radius, clear = ROAD_EDGE + 12) =>
      w.L.idx(spot.x, spot.z, 80).d > Math.max(BEHIND_RAIL, clear) + radius &&
      isDry(w, w.floor(spot.x, spot.z)) &&
      w.room.isFree(spot, radius) &&
      !hidesRoad(w, spot, radius),
    aside: (i, off) => onVerge(w, i, (r() < 0.5 ? 1 : -1) as Side, off),
  };
  const builds = [walls(site), tyreTowers(site), containers(site), giantScreens(site)];
  return () => {
    for (const build of builds) build();
  };
}
