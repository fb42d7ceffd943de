/** The town behind the stands of the stadium. */
import * as THREE from 'three';
import { type FacadeKind, stad2Gevel } from '../../city/houses/facades';
import { layerOn } from '../../core/base/address';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import { Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { drawModels, modelExists } from '../../world/models/merged';
import { asModels } from '../../world/models/people';
import { roadMaterials, WHITE_SPOT } from './paint';
import type { StadiumWorld } from './survey';

/** Fronts by the light that the track lies in, by turns. */
const GK178_GEVELS: Readonly<Record<string, readonly FacadeKind[]>> = {
  dag: ['glas', 'steen', 'tokio', 'baksteen', 'glas'],
  avond: ['glas', 'steen', 'baksteen', 'glas'],
  zand: ['zandsteen', 'stucco', 'zandsteen'],
  ijs: ['steen', 'glas', 'tokio'],
  nacht: ['glas', 'tokio', 'steen', 'glas'],
};
/**
 * Themes that aren't listed get the grey that gk178Gebouwen falls back on.
 */
const ROOFS: Readonly<Record<string, string>> = { zand: '#cdc4b4', ijs: '#eef2f8' };
/** Tint of all fronts, and how bright their windows shine. */
const LIGHT: Readonly<Record<string, readonly [string, number]>> = {
  nacht: ['#acb0ba', 1.15],
  avond: ['#ece8ea', 0.5],
};

/**
 * x and z are the middle of the plan in world metres and rot is a turn about the y axis. The sizes
 * are full ones: walls and slab halve wide and deep themselves.
 */
interface House {
  x: number;
  z: number;
  rot: number;
  wide: number;
  deep: number;
  high: number;
}

/** Between the stands and the mountains, all round. */
function plots({ L, ring, night, low, r }: StadiumWorld): House[] {
  const count = low ? 26 : 64;
  return Array.from({ length: count }, (_, k) => {
    // With 64 houses the step is about 0.098 rad and the shift stays under 0.05, so neighbours
    // keep their order round the ring. As rot is -a, the wide side of a house runs outward along
    // the radius and the deep side along the ring. The draws come in the order written here, so
    // moving a property changes which number it gets.
    const a = (2 * Math.PI * k) / count + 0.05 * r();
    const d = ring + 95 + 160 * r();
    return {
      x: L.cx + d * Math.cos(a),
      z: L.cz + d * Math.sin(a),
      rot: -a,
      wide: 18 + 26 * r(),
      high: 40 + (night ? 170 : 120) * r(),
      deep: 18 + 20 * r(),
    };
  });
}

/** The four walls of a house, their picture in whole floors. */
function walls(
  skin: Skin,
  { x, z, rot, wide, deep }: House,
  [low, high]: readonly [number, number],
  [tw, th]: readonly [number, number],
  shift: number,
  look: Tone,
): void {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  // The same turn that three.js makes for rotation.y, so walls, slabs and plain towers with one
  // rot line up.
  const at = (a: number, b: number, y: number): Vec3 => [x + a * c + b * s, y, z - a * s + b * c];
  const [w, d] = [wide / 2, deep / 2];
  // This order round the plan makes the normals below point outward. The first edge runs from [-w,
  // d] to [w, d], which gives na 0 and nb 1, away from the house. Turned about, both the normals
  // and the winding of the triangles would face inward.
  const corners: readonly [number, number][] = [
    [-w, d],
    [w, d],
    [w, -d],
    [-w, -d],
  ];
  for (let k = 0; k < 4; k++) {
    const [[a0, b0], [a1, b1]] = [corners[k], corners[(k + 1) % 4]];
    const long = Math.hypot(a1 - a0, b1 - b0);
    const [na, nb] = [-(b1 - b0) / long, (a1 - a0) / long];
    const n: Vec3 = [na * c + nb * s, 0, -na * s + nb * c];
    // Another start per wall, so that the picture doesn't begin at the same column on all four
    // sides. It moves sideways only: v starts at 0, which keeps the floors level round the
    // corners.
    const u = shift + 0.37 * k;
    const v = (high - low) / th;
    const p = skin.corner(at(a0, b0, low), n, u, 0, look);
    const q = skin.corner(at(a1, b1, low), n, u + long / tw, 0, look);
    const o = skin.corner(at(a1, b1, high), n, u + long / tw, v, look);
    const m = skin.corner(at(a0, b0, high), n, u, v, look);
    skin.triangle(p, q, o);
    skin.triangle(p, o, m);
  }
}

/**
 * y is the underside, and the slab sticks out by over on all sides. The next thing on top
 * therefore starts at y + thick, which callers add themselves.
 */
function slab(skin: Skin, h: House, y: number, thick: number, over: number, look: Tone): void {
  const [c, s] = [Math.cos(h.rot), Math.sin(h.rot)];
  skin.box(
    { p: [h.x, y + thick / 2, h.z], r: [c, 0, -s], u: [0, 1, 0], t: [s, 0, c] },
    [0, 0, 0],
    [h.wide / 2 + over, thick / 2, h.deep / 2 + over],
    look,
    WHITE_SPOT,
  );
}

/** Houses with real fronts, whole floors, and something on their roofs. */
function gk178Gebouwen(w: StadiumWorld, houses: readonly House[]): void {
  const { groep, thema, ground, low } = w;
  const kinds = GK178_GEVELS[thema] ?? GK178_GEVELS.dag;
  // A stream of its own, seeded by the number of houses: 64 of them give 64 * 31 + 7 = 1991. What
  // is drawn here takes nothing from w.r.
  const r = rng(houses.length * 31 + 7);
  const fronts = new Map<FacadeKind, Skin>();
  const roofs = new Skin();
  const roof = tone(ROOFS[thema] ?? '#a1a3a8', 0.04);
  const unit = tone('#dadbdc', 0.04);
  const plain = tone('#ffffff');
  const lamps: number[] = [];
  houses.forEach((house, k) => {
    const kind = kinds[k % kinds.length];
    // Houses with the same front share one skin, so the whole town comes down to one mesh per kind
    // of front, plus one for all roofs.
    const skin = fronts.get(kind) ?? new Skin();
    fronts.set(kind, skin);
    const { tegel } = stad2Gevel(kind);
    // One tile of the picture holds four floors. Heights are rounded to whole floors, with one as
    // the least, so no wall ends halfway up a window: with floors of 3.5 m, a height of 41 m
    // becomes 12 floors, or 42 m.
    const floor = tegel[1] / 4;
    const whole = (h: number): number => floor * Math.max(1, Math.round(h / floor));
    const shift = r();
    // top climbs along with what is built: wall, slab, perhaps a tower with its own slab. The
    // boxes and the lamp are put on whatever height it has reached.
    let top = ground + whole(house.high);
    walls(skin, house, [ground, top], tegel, shift, plain);
    slab(roofs, house, top, 1.1, 0.4, roof);
    top += 1.1;
    // Above 60 m about two in three houses get a narrower tower on top, 55 to 75% of the plan and
    // 18 to 40% of the height. For lower houses the test stops before r(), so the limit also
    // decides which draws later houses get.
    if (house.high > 60 && r() < 0.65) {
      const [wide, deep] = [house.wide * (0.55 + 0.2 * r()), house.deep * (0.55 + 0.2 * r())];
      const tower = { ...house, wide, deep };
      const high = top + whole(house.high * (0.18 + 0.22 * r()));
      walls(skin, tower, [top, high], tegel, shift + 0.5, plain);
      slab(roofs, tower, high, 0.9, 0.3, roof);
      top = high + 0.9;
    }
    // Two to five boxes. Their middles stay within a quarter of the house's width and depth from
    // its centre, which is still on the tower when there is one, as that is at least 0.275 to
    // either side.
    for (let n = 2 + Math.floor(4 * r()); n > 0; n--) {
      const [a, b] = [((r() - 0.5) * house.wide) / 2, ((r() - 0.5) * house.deep) / 2];
      const [c, s] = [Math.cos(house.rot), Math.sin(house.rot)];
      const box = { ...house, x: house.x + a * c + b * s, z: house.z - a * s + b * c };
      slab(roofs, { ...box, wide: 2 + 4 * r(), deep: 2 + 3 * r() }, top, 1.4 + 2.2 * r(), 0, unit);
    }
    // Four metres clears the boxes, which are at most 3.6 m high.
    lamps.push(house.x, top + 4, house.z);
  });
  const [tint, shine] = LIGHT[thema] ?? ['#ffffff', 0.04];
  for (const [kind, skin] of fronts) {
    const { kleur, licht } = stad2Gevel(kind);
    groep.add(
      new THREE.Mesh(
        skin.geometry(),
        new THREE.MeshLambertMaterial({
          map: kleur,
          color: tint,
          emissiveMap: licht,
          emissive: '#ffffff',
          emissiveIntensity: shine,
        }),
      ),
    );
  }
  groep.add(new THREE.Mesh(roofs.geometry(), roadMaterials(low).paint));
  roofLamps(w, lamps);
}

/** Red lamps on the roofs, which go on and off by dusk. */
function roofLamps({ groep, dusk }: StadiumWorld, places: readonly number[]): void {
  if (!dusk) return;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  const lamps = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: gloeiKaart(),
      size: 9,
      color: '#ff2a2a',
      transparent: true,
      depthWrite: false,
      fog: false,
      blending: THREE.AdditiveBlending,
    }),
  );
  groep.add(lamps);
  // All lamps are one object and blink together: 0.8 s on, 0.8 s off.
  decorAnim.push(function roofLampsBlink(t) {
    lamps.visible = t % 1.6 < 0.8;
  });
}

/** Plain towers with lit windows. */
function plainTowers(w: StadiumWorld, houses: readonly House[]): void {
  const { groep, thema, ground, night, dusk, r } = w;
  // One picture for all towers, 7 windows across and 15 up, stretched to the size of each. On a
  // tower of 160 m the rows are therefore 10 m apart, on one of 80 m only 5 m.
  const map = canvasTex(64, 128, (ctx) => {
    ctx.fillStyle = '#1b2333';
    ctx.fillRect(0, 0, 64, 128);
    for (let x = 4; x < 60; x += 8)
      for (let y = 4; y < 124; y += 8) {
        const lit = r() < (night ? 0.55 : 0.25);
        ctx.fillStyle = lit ? (r() < 0.7 ? '#ffe7a8' : '#a5f3fc') : '#2c3a52';
        ctx.fillRect(x, y, 5, 5);
      }
  });
  const colours: Readonly<Record<string, readonly string[]>> = {
    zand: ['#f3dfbf', '#e7c8a0', '#ffffff'],
    ijs: ['#dbeafe', '#bfdbfe', '#ffffff'],
  };
  const list = colours[thema] ?? ['#ffffff', '#cbd5e1', '#94a3b8'];
  // The unit box is lifted to stand on y = 0, so scaling by high lets it grow upward from the
  // ground instead of sinking half of it below.
  const towers = new THREE.InstancedMesh(
    new THREE.BoxGeometry(1, 1, 1).translate(0, 0.5, 0),
    new THREE.MeshLambertMaterial({
      map,
      emissive: '#ffffff',
      emissiveMap: map,
      emissiveIntensity: night ? 1 : dusk ? 0.55 : 0.12,
    }),
    houses.length,
  );
  const pose = new THREE.Object3D();
  houses.forEach(({ x, z, rot, wide, high, deep }, k) => {
    pose.position.set(x, ground, z);
    pose.rotation.y = rot;
    pose.scale.set(wide, high, deep);
    pose.updateMatrix();
    towers.setMatrixAt(k, pose.matrix);
    towers.setColorAt(k, new THREE.Color(list[k % list.length]));
  });
  // Must come after the matrices are set: three.js culls the whole set by this sphere.
  towers.computeBoundingSphere();
  groep.add(towers);
  roofLamps(
    w,
    houses.flatMap(({ x, z, high }) => [x, ground + high + 1.5, z]),
  );
}

/** Models of houses for whatever is higher than so many metres. */
const TOWN: readonly (readonly [higher: number, keys: readonly string[]])[] = [
  [120, ['k_toren_b', 'k_toren_d']],
  [75, ['k_gebouw_m', 'k_toren_b', 'k_gebouw_l']],
  [0, ['k_gebouw_n', 'k_gebouw_l', 'k_gebouw_j', 'k_gebouw_h']],
];
const TOWN_TINTS: Readonly<Record<string, Vec3>> = {
  zand: [1.08, 1, 0.86],
  ijs: [0.92, 0.98, 1.1],
};

/** The models that a skyline without fronts of its own needs. */
export const townModels = (thema: string): readonly string[] =>
  layerOn('v178') || thema === 'nacht' ? [] : TOWN.flatMap(([, keys]) => keys);

/** Houses from the workshop; false when their models aren't there. */
function gkStuntGebouwen(
  { groep, thema, ground, ring, r }: StadiumWorld,
  houses: House[],
): boolean {
  // find takes the first row that fits, so TOWN has to run from high to low: 130 m lands in the
  // first row, 80 m in the second, 40 m in the last. Keys without a model are dropped.
  const models = houses.flatMap(({ high, ...house }) => {
    const keys = TOWN.find(([higher]) => high > higher)?.[1].filter(modelExists) ?? [];
    const tint = TOWN_TINTS[thema] ?? [0.9 + 0.2 * r(), 0.9 + 0.2 * r(), 0.9 + 0.2 * r()];
    const rot = house.rot + 0.4 * (r() - 0.5);
    return asModels(keys, [{ ...house, y: ground - 0.3, rot, tint }], high, false);
  });
  for (const o of drawModels(models, 2 * ring)) {
    o.userData.zicht = Infinity;
    groep.add(o);
  }
  return models.length > 0;
}

export function placeSkyline(w: StadiumWorld): void {
  const houses = plots(w);
  // gkStuntGebouwen does its building inside this condition. It comes last so that it isn't run
  // for low or for nacht, and when it returns false the same plots are filled with plain towers.
  if (layerOn('v178') && !w.low) gk178Gebouwen(w, houses);
  else if (w.low || w.thema === 'nacht' || !gkStuntGebouwen(w, houses)) plainTowers(w, houses);
}
