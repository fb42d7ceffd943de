/** The parade of Rio: right after the start one drives under six arches of light, past floats, dancers and a crowd. */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import { beside, type Side } from '../../world/base/beside';
import { Sculpture } from '../../world/base/sculpture';
import type { Build } from '../../world/base/types';
import { gk217Persoon } from '../../world/dressing/festivities';
import { gk218Momenten } from '../../world/living/moments';
import type { CityWorld } from '../base/site';
import { CARNIVAL, carnival, DANCERS, placeFeathers, praalwagen } from './floats';

/** It begins so far after the start (m), with so many metres between two arches. */
const FIRST = 70;
/**
 * Floats and crowd are spaced by this as well, so a change moves the whole parade.
 */
const APART = 44;
const ARCHES = 6;
/** From the middle of the road to an arch's feet, behind the guardrail, and how high those are (m). */
const HALF = ROAD_EDGE + GRASS_W + 0.3;
const HIGH = 9;
/**
 * Squeezes the half circle of the bow to this share of its height. Feathers and lamps use the same
 * factor and must keep doing so to stay on the bow.
 */
const FLAT = 0.35;
const LAMPS = 21;
const FEATHERS = 13;

/** Floats stand between two arches, by turns on both sides. */
const FLOAT = { off: 15.3, wide: 4.6, long: 12, count: 8, room: 3 };
const CROWD = { off: [12.9, 13.7], count: 90, room: 0.35 };

/**
 * The order of claims matters: first the arches' feet, then the floats, then the people, who fill
 * only what is left. The fixed seed gives the same crowd each time and leaves the city's own
 * random source alone.
 */
export function rioCarnival(w: CityWorld): Build {
  const { path, site, room, common, groep, engine } = w;
  const r = rng(2205);
  const floor = (x: number, z: number): number => site.ground(x, z);
  const spotAt = (d: number, side: Side, off: number) =>
    beside({ path, floor }, d, side, off, '+z');
  const arches = Array.from({ length: ARCHES }, (_, k) => spotAt(FIRST + APART * k, 1, 0));
  for (let k = 0; k < ARCHES; k++)
    for (const side of [1, -1] as const) room.claim(spotAt(FIRST + APART * k, side, HALF), 1);

  const floats = Array.from({ length: FLOAT.count }, (_, k) => {
    const side: Side = k % 2 ? -1 : 1;
    // Halfway between two arches: float 0 stands at 92 m, between those at 70 and 114. Odd floats
    // are one gap farther on, so one side has 92 to 224 and the other 136 to 268.
    const d = FIRST + APART * (Math.floor(k / 2) + 0.5 + (k % 2 ? 1 : 0));
    // Three circles of 3 m cover 7 m either way, a little more than the float's length of 12.
    for (const ahead of [-4, 0, 4]) room.claim(spotAt(d + ahead, side, FLOAT.off), FLOAT.room);
    return { d, side, spot: spotAt(d, side, FLOAT.off) };
  });

  // Skips a person whose spot is taken, so the counts below are upper limits.
  const someone = (d: number, side: Side, off: number, chance: number): void => {
    const spot = spotAt(d, side, off);
    if (!room.isFree(spot, CROWD.room)) return;
    room.claim(spot, CROWD.room, 'slight');
    common.people.cheering.push(
      gk217Persoon(r, [spot.x, spot.y, spot.z], spot.rot, DANCERS, chance),
    );
  };
  for (let k = 0; k < CROWD.count; k++) {
    // Halving k gives both sides the same distance: 45 pairs, about 5.9 m apart, from 60 m on.
    // Pairs stand by turns in the front and the back row.
    const d = FIRST - 10 + ((k >> 1) * (APART * ARCHES)) / (CROWD.count / 2);
    someone(d + 2 * r(), k % 2 ? -1 : 1, CROWD.off[(k >> 1) % 2], 0.85);
  }
  // Dancers before and behind each float.
  for (const { d, side } of floats)
    for (let k = 0; k < 12; k++)
      someone(d + (k % 2 ? 1 : -1) * (8 + 3.5 * r()), side, 13.5 + 4.5 * r(), 0.9);

  return () => {
    const shape = new Sculpture();
    const bow = new THREE.TorusGeometry(HALF, 0.45, 6, 40, Math.PI);
    shape.add(bow, '#ffcf1a', [0, HIGH, 0], { size: [1, FLAT, 1], glow: 0.95 });
    for (const side of [-1, 1])
      shape.add(
        new THREE.CylinderGeometry(0.4, 0.55, HIGH, 8),
        '#ffcf1a',
        [side * HALF, HIGH / 2, 0],
        {
          glow: 0.95,
        },
      );
    for (let v = 0; v < FEATHERS; v++) {
      // Keeps 0.2 radians from both ends of the bow. The middle feather, v = 6, gets exactly a
      // quarter turn and stands upright; the others lean outward. The 2.3 is half a cone's height,
      // which sets its foot on the bow.
      const a = 0.2 + (v / (FEATHERS - 1)) * (Math.PI - 0.4);
      shape.add(
        new THREE.ConeGeometry(0.75, 4.6, 5),
        carnival(v),
        [Math.cos(a) * HALF, HIGH + FLAT * HALF * Math.sin(a) + 2.3, 0],
        { turn: [0, 0, 0.6 * (a - Math.PI / 2)], size: [1, 1, 0.4], glow: 0.95 },
      );
    }
    const all = new Sculpture();
    for (const { x, y, z, rot } of arches) all.join(shape, { x, y, z, rot: rot + Math.PI / 2 });
    chaseLights(w, arches);
    const standing = floats.map(({ spot, d }) => {
      // Toward the cars that come.
      const back = spotAt(d - 1, 1, 0);
      const here = spotAt(d, 1, 0);
      return { ...spot, rot: Math.atan2(back.x - here.x, back.z - here.z) };
    });
    placeFeathers(w, standing, FLOAT.long);
    // Those on one side bob together.
    const moving = kwaliteit() !== 'laag';
    // Even floats stand on one side and odd ones on the other, so k % 2 sorts them by side.
    // Without movement the list holds only the arches' sculpture, k % 1 is 0, and the floats join
    // it; so that one is placed last.
    const sides = moving ? [new Sculpture(), new Sculpture()] : [all];
    standing.forEach((spot, k) => {
      sides[k % sides.length].join(praalwagen(k, FLOAT.wide, FLOAT.long), spot);
    });
    const here = { x: 0, y: 0, z: 0 };
    if (moving) {
      const rows = sides.map((side) => side.place(engine, groep, here));
      decorAnim.push(function floatsBob(t) {
        rows.forEach((row, k) => {
          // The absolute value keeps the floats between 0 and 0.12 above their place, never under
          // the road.
          row.position.y = 0.12 * Math.abs(Math.sin(2.2 * t + k));
        });
      });
    }
    all.place(engine, groep, here);
    gk218Momenten(
      groep,
      arches.map(({ x, y, z }) => ({ x, y, z, r: 20 })),
    );
  };
}

/** Lamps along the bows, of which every third is dark by turns. */
function chaseLights(
  { groep }: CityWorld,
  arches: readonly { x: number; y: number; z: number; rot: number }[],
): void {
  const lamps = new THREE.InstancedMesh(
    new THREE.SphereGeometry(0.34, 7, 5),
    new THREE.MeshBasicMaterial({ toneMapped: false }),
    arches.length * LAMPS,
  );
  // These two never enter the scene; they only work out matrices. The quarter turn must equal the
  // one the arches get, or the lamps leave the bows.
  const frame = new THREE.Object3D();
  const lamp = new THREE.Object3D();
  frame.add(lamp);
  arches.forEach(({ x, y, z, rot }, b) => {
    frame.position.set(x, y, z);
    frame.rotation.y = rot + Math.PI / 2;
    for (let l = 0; l < LAMPS; l++) {
      const a = (l / (LAMPS - 1)) * Math.PI;
      lamp.position.set(HALF * Math.cos(a), HIGH + FLAT * HALF * Math.sin(a) - 0.5, 0);
      // Nothing is rendered in between, so the world matrices must be renewed by hand before each
      // is read.
      frame.updateMatrixWorld(true);
      lamps.setMatrixAt(b * LAMPS + l, lamp.matrixWorld);
    }
  });
  // Must follow the last matrix, since the sphere is measured from the lamps' places and decides
  // whether they are drawn.
  lamps.computeBoundingSphere();
  const lit = CARNIVAL.map((colour) => new THREE.Color(colour).lerp(new THREE.Color('#fff'), 0.25));
  const dark = new THREE.Color('#3a2a10');
  let last = -1;
  const chase = (t: number): void => {
    const tick = Math.floor(6 * t);
    // Colours change only six times per unit of t. Starting last at -1 lets the first call, with
    // tick 0, through.
    if (tick === last) return;
    last = tick;
    for (let k = 0; k < lamps.count; k++) {
      const b = Math.floor(k / LAMPS);
      // On the first arch lamps 0, 3, 6 are dark at tick 0 and 2, 5, 8 at tick 1, so the gaps run
      // back along the bow. Adding b puts each arch one step ahead of the one before.
      lamps.setColorAt(k, (k - b * LAMPS + tick + b) % 3 === 0 ? dark : lit[k % lit.length]);
    }
    if (lamps.instanceColor) lamps.instanceColor.needsUpdate = true;
  };
  // Gives every lamp its colour before the first frame.
  chase(0);
  decorAnim.push(chase);
  groep.add(lamps);
}
