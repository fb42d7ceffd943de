/** Striped inflated arches over the straights. */
import * as THREE from 'three';
import { canvasTex } from '../../core/shapes/canvas';
import { instances } from '../../core/shapes/geometry';
import { cilinder, leegMesh, type MeshInstance } from '../../core/shapes/mesh';
import { wrapDistance } from '../../track/model/along';
import { STEP } from '../../track/model/circuits';
import { RAIL } from '../../track/model/roadtables';
import { SPANS_APART } from '../../track/model/sights';
import { maySpan } from '../../track/road/sectorgates';
import type { Build, World } from '../base/types';
import { bridgePlaces } from '../trackside/footbridge';

/** The widest part of a foot stands right behind the guardrail (m). */
const FOOT = 1.9;
const RADIUS = RAIL + FOOT + 0.1;
const TUBE = 1.35;
/** The first and the last sample that may have one, and the least samples between two. */
const FIRST = 40;
const LAST = 20;
const LEAST = 60;
/** Samples to both sides that may not turn more than this (rad). */
const AROUND = 6;
const TURN = 0.03;
/** A road so much higher or lower may not pass so near (m). */
const OTHER_NEAR = 34;
const OTHER_LEVEL = 3;
/** An arch that would come too near to a gate or a bridge moves on, so many samples at most. */
const MOVES = 24;

/** The samples that have an arch. */
function archSpots(w: World): number[] {
  const { samples, totalLength } = w.path;
  const n = samples.length;
  const bridges = bridgePlaces(w);
  const straight = (i: number): boolean => {
    for (let k = i - AROUND; k <= i + AROUND; k++)
      if (Math.abs(samples[(k + n) % n].turn) > TURN) return false;
    const s = samples[i];
    return !samples.some(
      (q, j) =>
        j % 2 === 0 &&
        Math.abs(q.y - s.y) > OTHER_LEVEL &&
        Math.hypot(q.x - s.x, q.z - s.z) < OTHER_NEAR,
    );
  };
  const clear = (i: number): boolean =>
    maySpan(w.path, w.def, i * STEP) &&
    bridges.every((d) => Math.abs(wrapDistance(d - i * STEP, totalLength)) >= SPANS_APART) &&
    feetOf(w, i).every((p) => w.L.idx(p.x, p.z, 40).d > RADIUS - 0.1 && w.room.isFree(p, FOOT));
  const spots: number[] = [];
  const step = Math.max(LEAST, Math.round(n / 6));
  for (let i = FIRST; i < n - LAST; i += step) {
    if (!straight(i)) continue;
    for (let k = i; k <= i + MOVES && k < n - LAST; k += 2) {
      if (!straight(k) || !clear(k)) continue;
      if (spots.length === 0 || k - spots[spots.length - 1] >= LEAST) spots.push(k);
      break;
    }
  }
  return spots;
}

const feetOf = ({ path, floor }: World, i: number): MeshInstance[] => {
  const { x, z, right } = path.samples[i];
  return [-1, 1].map((k) => {
    const at = { x: x + k * RADIUS * right[0], z: z + k * RADIUS * right[2] };
    return { ...at, y: floor(at.x, at.z) };
  });
};

let cloth: THREE.CanvasTexture | undefined;

/** Red and white all the way over, lighter on top; one for all races. */
function stripes(): THREE.CanvasTexture {
  if (cloth) return cloth;
  cloth = canvasTex(512, 64, (c, w, h) => {
    for (let k = 0; k < 16; k++) {
      c.fillStyle = k % 2 ? '#f4f4f2' : '#e0261b';
      c.fillRect(32 * k, 0, 32, h);
    }
    const light = c.createLinearGradient(0, 0, 0, h);
    light.addColorStop(0, 'rgba(255,255,255,0.18)');
    light.addColorStop(0.5, 'rgba(255,255,255,0)');
    light.addColorStop(1, 'rgba(0,0,0,0.15)');
    c.fillStyle = light;
    c.fillRect(0, 0, w, h);
  });
  cloth.wrapS = cloth.wrapT = THREE.RepeatWrapping;
  cloth.repeat.set(2, 1);
  cloth.anisotropy = 8;
  return cloth;
}

export function gkOpblaasBogen(w: World): Build | undefined {
  const { engine, groep, path, room } = w;
  const spots = archSpots(w);
  if (spots.length === 0) return undefined;
  const feet = spots.flatMap((i) => feetOf(w, i));
  for (const p of feet) room.claim(p, FOOT + 0.2);
  return () => {
    const arches = spots.map((i) => {
      const { x, y, z, heading } = path.samples[i];
      return { x, y: y - 0.15, z, rot: Math.PI / 2 - heading };
    });
    const o = instances(
      new THREE.TorusGeometry(RADIUS, TUBE, 18, 56, Math.PI),
      new THREE.MeshStandardMaterial({ map: stripes(), roughness: 0.38, envMapIntensity: 0.6 }),
      arches,
    );
    o.computeBoundingSphere();
    o.userData.brok = true;
    groep.add(o);
    const blocks = leegMesh();
    feet.forEach(({ x, y, z }, k) => {
      // From the ground up to where the cloth begins.
      const top = arches[k >> 1].y + 0.65;
      const low = Math.min(y - 0.4, top - 0.8);
      cilinder(blocks, x, low, z, FOOT, top - low, 18, [0.012, 0.012, 0.016]);
    });
    const black = engine.mesh(blocks);
    black.geometry.computeBoundingSphere();
    black.userData.brok = true;
    groep.add(black);
  };
}
