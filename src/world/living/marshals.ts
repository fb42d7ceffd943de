/**
 * People at work along the lap: marshals who wave their flags fast when the player comes, and
 * photographers at the sharpest bends, whose cameras flash as he passes.
 */

import * as THREE from 'three';
import { decorAnim, engine } from '../../core/picture/engine';
import type { MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Side, Spot } from '../base/beside';
import { offBanks } from '../base/foothold';
import { placeCopies } from '../base/scatter';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { innerSide, isDry, onVerge } from '../dressing/spots';
import { isAhead } from './ahead';
import { FLASH, marshal, marshalArm, photographer, SHOULDER, STICK } from './figures';
import { flashPicture } from './flashes';
import { gk218Speler } from './moments';

/** One marshal per so many metres of the lap, and the least and most. */
const PER = 450;
const COUNT = [6, 12] as const;
/** He looks for a place on so many samples, this far from the middle of the road (m). */
const TRIES = 10;
const STEP = 3;
const OFF = ROAD_EDGE + 6.2;
const FLAGS = ['#facc15', '#2f7bff', '#facc15', '#1fc45c', '#ffffff'];
const GREEN = '#1fc45c';

/** Photographers come in pairs: so many, so far apart (samples), and where the two stand. */
const PAIRS = 4;
const PAIRS_APART = 40;
const PAIR: readonly (readonly [number, number])[] = [
  [0, ROAD_EDGE + 6],
  [3, ROAD_EDGE + 7.2],
];

/** Every other road keeps this far away; the ground differs at most so much from the road's (m). */
const CLEAR = ROAD_EDGE + 4;
const LEVEL = 4;
const ROOM = 0.6;

/** The player is near a marshal, and near a photographer (m); a marshal is seen from so far. */
const NEAR = 140;
const CLOSE = 35;
const SIGHT = 190;
/** How often a close photographer's flash goes off in a second, and how long it shines (s). */
const SHOTS = 3.6;
const SHINES = 0.08;

function gk183Plek(w: World, i: number, side: Side, off: number): Spot | null {
  const { samples } = w.path;
  const spot = onVerge(w, i, side, off);
  const n = samples.length;
  const road = samples[((i % n) + n) % n].y;
  const fits =
    w.L.idx(spot.x, spot.z, 40).d > CLEAR &&
    Math.abs(spot.y - road) < LEVEL &&
    isDry(w, spot.y) &&
    !onWall(w.floor, spot.x, spot.z) &&
    w.room.isFree(spot, ROOM);
  if (!fits) return null;
  w.room.claim(spot, ROOM, 'slight');
  return spot;
}

function findMarshals(w: World): Spot[] {
  const { samples, totalLength } = w.path;
  const n = samples.length;
  const count = Math.min(COUNT[1], Math.max(COUNT[0], Math.round(totalLength / PER)));
  const found: Spot[] = [];
  for (let k = 0; k < count; k++) {
    const first = Math.round(((k + 0.5) / count) * n);
    let spot: Spot | null = null;
    for (let t = 0; t < TRIES && !spot; t++) {
      const i = first + STEP * t;
      const inside = innerSide(samples[i % n].turn);
      spot = gk183Plek(w, i, inside, OFF) ?? gk183Plek(w, i, -inside as Side, OFF);
    }
    if (spot) found.push(spot);
  }
  return found;
}

function findPhotographers(w: World): Spot[] {
  const { samples } = w.path;
  const n = samples.length;
  const sharpest = samples
    .map(({ turn }, i) => ({ i, turn }))
    .filter(({ i }) => i % 4 === 0)
    .sort((a, b) => Math.abs(b.turn) - Math.abs(a.turn));
  const chosen: number[] = [];
  for (const { i } of sharpest) {
    if (chosen.length === PAIRS) break;
    const apart = (k: number) => Math.min(Math.abs(k - i), n - Math.abs(k - i));
    if (chosen.every((k) => apart(k) > PAIRS_APART)) chosen.push(i);
  }
  return chosen.flatMap((i) =>
    PAIR.flatMap(([more, off]) => gk183Plek(w, i + more, innerSide(samples[i].turn), off) ?? []),
  );
}

/** The cloth of a flag, at its stick. */
const cloth = (): THREE.BufferGeometry =>
  new THREE.PlaneGeometry(1, 0.7).translate(0.5, STICK - 0.35, 0);

/** A signal is seen in any light, also in the shade and by night. */
const signalColour = (): THREE.Material =>
  new THREE.MeshBasicMaterial({ color: 0xe0e0e0, side: THREE.DoubleSide });

/** The arms and flags of the marshals in sight. */
class Wavers {
  private readonly arms: THREE.InstancedMesh;
  private readonly flags: THREE.InstancedMesh;
  private readonly arm = new THREE.Object3D();
  private readonly flag = new THREE.Object3D();
  private readonly colours: readonly THREE.Color[];
  /** who waves in the picture */
  private readonly shown: number[] = [];

  constructor(
    { engine, groep }: World,
    private readonly marshals: readonly Spot[],
  ) {
    const count = marshals.length;
    this.arms = new THREE.InstancedMesh(engine.geometry(marshalArm()), engine.material, count);
    this.flags = new THREE.InstancedMesh(cloth(), signalColour(), count);
    this.colours = marshals.map((_, k) => new THREE.Color(k ? FLAGS[k % FLAGS.length] : GREEN));
    this.flags.setColorAt(0, this.colours[0]);
    this.arm.add(this.flag);
    for (const o of [this.arms, this.flags]) {
      o.frustumCulled = false;
      // They are never where they are measured.
      o.userData.drawnFor = groep;
      groep.add(o);
    }
  }

  wave(t: number, camera: THREE.Camera, player: THREE.Vector3 | null): void {
    const { shown, colours } = this;
    let n = 0;
    for (let k = 0; k < this.marshals.length; k++) {
      const { x, y, z, rot } = this.marshals[k];
      if (!isAhead(camera, x, z, SIGHT)) continue;
      const near = player && (x - player.x) ** 2 + (z - player.z) ** 2 < NEAR * NEAR;
      const speed = near ? 7 : 1.6;
      const { arm, flag } = this;
      arm.position.set(
        x + Math.cos(rot) * SHOULDER[0],
        y + SHOULDER[1],
        z - Math.sin(rot) * SHOULDER[0],
      );
      arm.rotation.set(0, rot, -0.65 + (near ? 0.75 : 0.25) * Math.sin(speed * t + 2 * k), 'YXZ');
      flag.rotation.y = 0.5 * Math.sin(1.3 * speed * t + 2 * k);
      arm.updateMatrixWorld(true);
      this.arms.setMatrixAt(n, arm.matrixWorld);
      this.flags.setMatrixAt(n, flag.matrixWorld);
      if (shown[n] !== k && this.flags.instanceColor) {
        this.flags.setColorAt(n, colours[k]);
        this.flags.instanceColor.needsUpdate = true;
        shown[n] = k;
      }
      n++;
    }
    for (const o of [this.arms, this.flags]) {
      o.count = n;
      o.visible = n > 0;
      if (n > 0) o.instanceMatrix.needsUpdate = true;
    }
  }
}

/** One flash for all photographers: it goes off where the player is. */
function flashes({ groep }: World, spots: readonly MeshInstance[]): (t: number) => void {
  const flash = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: flashPicture(),
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
      toneMapped: false,
    }),
  );
  flash.scale.setScalar(2.2);
  flash.visible = false;
  flash.userData.joined = true;
  groep.add(flash);
  const at = spots.map(({ x, y, z, rot = 0 }) => ({
    x: x + Math.sin(rot) * FLASH[2],
    y: y + FLASH[1],
    z: z + Math.cos(rot) * FLASH[2],
  }));
  let fired = -1;
  let last = 0;
  return (t) => {
    const dt = Math.min(0.1, t - last);
    last = t;
    flash.visible = t - fired < SHINES;
    const player = gk218Speler();
    if (flash.visible || !player) return;
    for (let k = 0; k < at.length; k++) {
      const { x, y, z } = at[k];
      if ((x - player.x) ** 2 + (z - player.z) ** 2 > CLOSE * CLOSE) continue;
      if (Math.random() > SHOTS * dt) continue;
      flash.position.set(x, y, z);
      fired = t;
      return;
    }
  };
}

export function gk183Mensen(w: World): Build {
  const found = [findMarshals(w), findPhotographers(w)];
  return () => {
    const [marshals, photographers] = found.map((list) => offBanks(w, list, ROOM));
    placeCopies(w.engine, w.groep, marshal(), marshals);
    placeCopies(w.engine, w.groep, photographer(), photographers);
    const wavers = marshals.length > 0 ? new Wavers(w, marshals) : null;
    const shoot = flashes(w, photographers);
    decorAnim.push(function circuitLife(t) {
      shoot(t);
      if (engine) wavers?.wave(t, engine.camera, gk218Speler());
    });
  };
}
