/** Inflated monster trucks that float on ropes high above the land: one draw for all of them. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { geometry } from '../../core/shapes/geometry';
import type { Build } from '../../world/base/types';
import { tone } from '../world/skin';
import { upright } from '../world/structures';
import type { StuntWorld } from '../world/survey';
import { inflatedTruck } from './inflated';
import { places } from './places';

const COLOURS = ['#e11d48', '#facc15', '#2563eb', '#16a34a', '#f97316', '#a855f7'];
const COUNT = { laag: 3, middel: 5, hoog: 5, ultra: 5 } as const;
/** They float so high over the ground, and over the lowest road within reach (m). */
const HIGH = 55;
const OVER = 35;
const REACH = 200;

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
  for (let k = 0; k < COUNT[kwaliteit()]; k++) {
    const spot = search(70, 420, 30, 120);
    if (!spot) continue;
    const { x, y: ground, z } = spot;
    const { height } = search.road(x, z, REACH);
    const y = ground + Math.max(HIGH, (height < 1e9 ? height : 0) + OVER) + r() * 30;
    const size = 5.5 + r() * 2.5;
    balloons.push({
      x,
      y,
      z,
      size,
      turn: r() * 6.28,
      phase: r() * 6,
      spin: (r() - 0.5) * 0.08,
    });
    room.claim(spot, 4);
    const skin = structures.at(spot);
    const foot = upright(spot);
    const long = (y - ground + 1.5 * size) / 2;
    skin.box(foot, [0, long, 0], [0.12, long, 0.12], tone('#f5f5f5', 0.3), 0);
    skin.box(foot, [0, 0.7, 0], [1.3, 1.1, 1.3], tone('#374151'), 0);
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
