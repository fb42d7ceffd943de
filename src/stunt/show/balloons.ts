/** Inflated monster trucks that float on ropes high above the land: one draw for all of them. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { decorAnim } from '../../core/picture/engine';
import { geometry } from '../../core/shapes/geometry';
import type { Build } from '../../world/base/types';
import { punt } from '../point';
import type { StuntWorld } from '../world/land/survey';
import { tone } from '../world/surfaces/skin';
import { upright } from '../world/surfaces/structures';
import { inflatedTruck } from './inflated';
import { places } from './places';

const COLOURS = ['#facc15', '#e11d48', '#2563eb', '#16a34a', '#f97316', '#a855f7'];
const COUNT = { laag: 3, middel: 5, hoog: 5, ultra: 5 } as const;
/** They float so high over the ground, and over the lowest road within reach (m). */
const HIGH = 55;
const OVER = 35;
const REACH = 200;

/**
 * One more hangs straight ahead of a bend where little else of the show is in sight: so far along the
 * track, beyond that and over its road (m).
 */
const AHEAD: Readonly<Record<string, { at: number; beyond: number; over: number }>> = {
  'stunt-7': { at: 9430, beyond: 110, over: 20 },
};
const LARGE = 8;

interface Balloon {
  x: number;
  y: number;
  z: number;
  size: number;
  turn: number;
  phase: number;
  /** rad/s */
  spin: number;
}

export function planBalloons(w: StuntWorld): Build {
  const { r, room, structures, groep, night } = w;
  const search = places(w);
  const balloons: Balloon[] = [];
  const hang = (balloon: Balloon, ground: number): void => {
    balloons.push(balloon);
    const { x, y, z, size } = balloon;
    room.claim(balloon, 4);
    const skin = structures.at(balloon);
    const foot = upright({ x, y: ground, z });
    const long = (y - ground + 1.5 * size) / 2;
    skin.box(foot, [0, long, 0], [0.12, long, 0.12], tone('#f5f5f5', 0.3), 0);
    skin.box(foot, [0, 0.7, 0], [1.3, 1.1, 1.3], tone('#374151'), 0);
  };
  const ahead = ownValue(AHEAD, w.def.id);
  if (ahead) {
    const { p, t } = punt(w.track, ahead.at);
    const [x, z] = [p[0] + ahead.beyond * t[0], p[2] + ahead.beyond * t[2]];
    // Its side toward who comes.
    const turn = Math.atan2(t[0], t[2]) + 1.2;
    hang({ x, y: p[1] + ahead.over, z, size: LARGE, turn, phase: 0, spin: 0 }, w.floor(x, z));
  }
  for (let k = 0; k < COUNT[kwaliteit()]; k++) {
    const spot = search(70, 420, 30, 120);
    if (!spot) continue;
    const { x, y: ground, z } = spot;
    const { height } = search.road(x, z, REACH);
    const y = ground + Math.max(HIGH, (height < 1e9 ? height : 0) + OVER) + r() * 30;
    const size = 5.5 + r() * 2.5;
    const turn = r() * 6.28;
    hang({ x, y, z, size, turn, phase: r() * 6, spin: (r() - 0.5) * 0.08 }, ground);
  }
  return () => {
    if (balloons.length === 0) return;
    const skin = new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.35,
      emissive: '#ffffff',
      emissiveIntensity: night ? 0.05 : 0,
    });
    const o = new THREE.InstancedMesh(geometry(inflatedTruck()), skin, balloons.length);
    for (const [k] of balloons.entries()) o.setColorAt(k, new THREE.Color(COLOURS[k]));
    o.frustumCulled = false;
    o.userData.gk213Laat = true;
    groep.add(o);
    const pose = new THREE.Object3D();
    const trucksFloat = (t: number): void => {
      for (const [k, { x, y, z, size, turn, phase, spin }] of balloons.entries()) {
        pose.position.set(x, y + 2.2 * Math.sin(0.5 * t + phase), z);
        pose.rotation.set(0, turn + spin * t, 0.05 * Math.sin(0.35 * t + phase), 'YXZ');
        pose.scale.setScalar(size);
        pose.updateMatrix();
        o.setMatrixAt(k, pose.matrix);
      }
      o.instanceMatrix.needsUpdate = true;
    };
    // They stand before the first picture.
    trucksFloat(0);
    decorAnim.push(trucksFloat);
  };
}
