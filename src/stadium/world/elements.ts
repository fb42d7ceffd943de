/** The loops, corkscrews and wall rides of a track, with what holds them over the field. */
import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import type { Vec3 } from '../../core/base/math';
import { type Frame, Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { DECK_HALF, STUNT_RAND } from '../shapes/elements';
import { gk175Tab } from '../shapes/loop';
import { bouwLooping } from '../shapes/loopmesh';
import type { RollElement } from '../shapes/roll';
import { bouwRolBaan } from '../shapes/rollmesh';
import { roadMaterials, WHITE_SPOT } from './paint';
import { bracket } from './signs';
import { roadPlace, type Stadium } from './survey';

const STEEL = tone('#e3e7ec', 0.1);
const DARK = tone('#2b3039', 0.05);
const CONCRETE = tone('#d9dcdf', 0.1);
const FOOT = tone('#6f747c');

/** A straight beam from one point to another. */
function beam(skin: Skin, a: Vec3, b: Vec3, half: number, look: Tone): void {
  const way = new THREE.Vector3(b[0] - a[0], b[1] - a[1], b[2] - a[2]);
  const long = way.length();
  way.normalize();
  const side = new THREE.Vector3(0, 1, 0).cross(way);
  if (side.lengthSq() < 1e-6) side.set(1, 0, 0);
  side.normalize();
  const up = way.clone().cross(side);
  const q: Frame = { p: a, r: side.toArray(), u: up.toArray(), t: way.toArray() };
  skin.box(q, [0, 0, long / 2], [half, half, long / 2], look, WHITE_SPOT);
}

/** The dark block on which a leg stands, so that one sees where it meets the floor. */
const block = (skin: Skin, q: Frame, aside: number, ground: number, half: number): void =>
  skin.box(q, [aside, ground + 0.3 - q.p[1], 0], [half + 0.7, 0.45, half + 0.7], FOOT, WHITE_SPOT);

/** A leg from a point down to the floor. */
function leg(skin: Skin, p: Vec3, ground: number, half: number): void {
  beam(skin, p, [p[0], ground, p[2]], half, STEEL);
  block(skin, { p, r: [1, 0, 0], u: [0, 1, 0], t: [0, 0, 1] }, 0, ground, half);
}

/** A point around the middle of a place, by an angle from the driver's left over the top. */
const around = ({ p, r, u }: Frame, up: number, radius: number, a: number): Vec3 => {
  const [c, s] = [radius * Math.cos(a), radius * Math.sin(a)];
  return [p[0] + c * r[0], p[1] + up + s * u[1], p[2] + c * r[2]];
};

/** A steel cage like that of a roller coaster, with lamps on its hoops. */
function gk185Kooi(skin: Skin, { path, ground, colour }: Stadium, r: RollElement): void {
  const radius = Math.hypot(r.R, STUNT_RAND) + 2.2;
  const lamp: Tone = { colour, glow: 2 };
  const paint: Tone = { colour, glow: 0.3 };
  for (let s = 0; s <= r.len; s += 7) {
    const q = roadPlace(path, r.d + s);
    skin.ring(q, r.R, radius, 0.26, [5, 28], STEEL, WHITE_SPOT);
    for (let l = 0; l < 12; l++) {
      const p = around(q, r.R, radius - 0.35, (l * Math.PI) / 6);
      skin.box({ ...q, p }, [0, 0, 0], [0.15, 0.15, 0.15], lamp, WHITE_SPOT);
    }
    if (s % 14) continue;
    for (const side of [1.25, 1.75]) leg(skin, around(q, r.R, radius, side * Math.PI), ground, 0.4);
  }
  const [from, to] = [roadPlace(path, r.d), roadPlace(path, r.d + r.len)];
  for (let k = 0; k < 6; k++) {
    const a = 0.26 + (k * Math.PI) / 3;
    const look = k % 3 ? STEEL : paint;
    beam(skin, around(from, r.R, radius, a), around(to, r.R, radius, a), k % 2 ? 0.18 : 0.26, look);
  }
}

/** Gates of two arches over a wall ride, on posts of their own. */
function gk185Poorten(skin: Skin, { path, ground, colour }: Stadium, r: RollElement): void {
  const radius = r.R + STUNT_RAND + 2.5;
  const paint: Tone = { colour, glow: 0.3 };
  const lamp: Tone = { colour, glow: 2 };
  for (let s = 6; s < r.len - 2; s += 13) {
    const q = roadPlace(path, r.d + s);
    const behind = roadPlace(path, r.d + s + 1.6);
    behind.r = q.r;
    skin.ring(q, 0, radius, 0.36, [5, 22], STEEL, WHITE_SPOT, Math.PI);
    skin.ring(behind, 0, radius, 0.24, [5, 22], paint, WHITE_SPOT, Math.PI);
    for (let a = 0.15; a < Math.PI; a += 0.36) {
      beam(skin, around(q, 0, radius, a), around(behind, 0, radius, a), 0.12, DARK);
      const p = around(q, 0, radius - 0.5, a);
      skin.box({ ...q, p }, [0, 0, 0], [0.16, 0.16, 0.16], lamp, WHITE_SPOT);
    }
    for (const side of [0, Math.PI]) leg(skin, around(q, 0, radius, side), ground, 0.5);
  }
}

/** A pillar under an end of the turned road, its beam across. */
function gk185Pijler(skin: Skin, { path, ground, colour }: Stadium, d: number): void {
  const q = roadPlace(path, d);
  const top = q.p[1] - 1.7;
  if (top - ground < 2) return;
  const middle = (top + ground) / 2 - q.p[1];
  for (const side of [-3.5, 3.5]) {
    skin.box(q, [side, middle, 0], [1, (top - ground) / 2, 1], CONCRETE, WHITE_SPOT);
    block(skin, q, side, ground, 1);
  }
  skin.box(q, [0, -2.4, 0], [DECK_HALF - 0.3, 0.8, 1.2], { colour, glow: 0.1 }, WHITE_SPOT);
}

/** Rings of light and white posts. */
function plainRings(skin: Skin, { path, ground, colour }: Stadium, r: RollElement): void {
  const light: Tone = { colour, glow: 1.6 };
  const screw = r.soort === 'kurk';
  const radius = screw ? Math.hypot(r.R, STUNT_RAND) + 0.8 : r.R + 1.2;
  const feet = screw ? [1.25, 1.75] : [0, 1];
  for (let s = 6; s < r.len - 4; s += 12) {
    const q = roadPlace(path, r.d + s);
    const arc = screw ? undefined : Math.PI;
    skin.ring(q, r.R, radius, 0.21, [5, 30], light, WHITE_SPOT, arc);
    for (const side of feet) leg(skin, around(q, r.R, radius, side * Math.PI), ground, 0.22);
  }
  for (const d of [r.d - 2, r.d + r.len + 2]) {
    const q = roadPlace(path, d);
    const high = q.p[1] - 1.6 - ground;
    skin.box(q, [0, -1.6 - high / 2, 0], [1, high / 2, 1], tone('#e5e7eb'), WHITE_SPOT);
  }
}

/** Blocks beside the ends of a loop, on arms of the deck. */
function loopFeet(skin: Skin, { path, shapes }: Stadium): void {
  for (const lp of shapes.loops)
    for (const [d, side] of [
      [lp.d + 1.5, -1],
      [lp.d + gk175Tab(lp).dx - 1.5, 1],
    ]) {
      const q = roadPlace(path, d);
      const lat = side * 9.1;
      skin.box(q, [lat, 0.3, 0], [0.5, 0.9, 1.6], tone('#9ca3af', 0.05), WHITE_SPOT);
      bracket(skin, q, lat, 0.9);
    }
}

export function placeElements(w: Stadium): void {
  const { groep, path, shapes, accent, low } = w;
  const structures = layerOn('v185');
  for (const lp of shapes.loops) bouwLooping(groep, path, lp, accent);
  const skin = new Skin();
  loopFeet(skin, w);
  for (const r of shapes.rollen) {
    bouwRolBaan(groep, path, r, accent, !structures);
    if (!structures || low) {
      plainRings(skin, w, r);
      continue;
    }
    if (r.soort === 'kurk') gk185Kooi(skin, w, r);
    else gk185Poorten(skin, w, r);
    for (const d of [r.d - 2, r.d + r.len + 2]) gk185Pijler(skin, w, d);
  }
  if (skin.corners === 0) return;
  const o = new THREE.Mesh(skin.geometry(), roadMaterials(low).paint);
  o.receiveShadow = true;
  groep.add(o);
}
