/** What runs on a car, as one sees it: shield, star, spikes, flames, sparks and smoke. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import type { CarItemState, CarState, RaceState } from '../../race/model/types';
import { itSterretje, itVonken, RAINBOW, smokePuff } from './effects';
import { gkBoostVlammen } from './flames';
import { itDeeltje, random } from './particles';
import type { ItemStage } from './stage';

/** Trails and sparks of cars further from the player than this are left out (m). */
const SIGHT = 140;
/** Seconds between two of each. */
const EVERY = { rainbow: 0.03, fire: 0.025, star: 0.07, sparks: 0.06, smoke: 0.05 };
const SPIKE_TIME = 7;
const FIRE = [0xff2200, 0xff5a00, 0xffa000, 0x7f1d1d];

type Trail = keyof typeof EVERY;

/** This file's own memory of a car. */
interface CarLook {
  wait: Record<Trail, number>;
  /** its paint, and how it glowed before the star; null without such paint */
  paint: THREE.MeshStandardMaterial | null;
  before: { colour: THREE.Color; strength: number } | null;
}
const looks = new WeakMap<CarState, CarLook>();

function paintOf(car: CarState): THREE.MeshStandardMaterial | null {
  let found: THREE.MeshStandardMaterial | null = null;
  car.group?.traverse((o) => {
    if (
      !found &&
      o instanceof THREE.Mesh &&
      o.userData.kit === 'lak' &&
      o.material instanceof THREE.MeshStandardMaterial
    )
      found = o.material;
  });
  return found;
}

function lookOf(car: CarState): CarLook {
  let look = looks.get(car);
  if (!look) {
    look = {
      wait: { rainbow: 0, fire: 0, star: 0, sparks: 0, smoke: 0 },
      paint: paintOf(car),
      before: null,
    };
    looks.set(car, look);
  }
  return look;
}

/** Runs work as often as its interval came round in this frame. */
function emit(look: CarLook, trail: Trail, dt: number, work: () => void): void {
  look.wait[trail] -= dt;
  for (let k = 0; k < 4 && look.wait[trail] < 0; k++) {
    look.wait[trail] += EVERY[trail];
    work();
  }
  look.wait[trail] = Math.max(look.wait[trail], -EVERY[trail]);
}

/**
 * With a star the paint runs through all colours, with the power of the devil's box it glows red;
 * afterwards it is as it was.
 */
function shimmer(race: RaceState, look: CarLook, on: boolean, devil: boolean): void {
  const { paint } = look;
  if (!paint) return;
  const t = race.raceTime;
  if (on) {
    look.before ??= { colour: paint.emissive.clone(), strength: paint.emissiveIntensity };
    if (devil) paint.emissive.setRGB(1, 0.08 + 0.06 * Math.sin(9 * t), 0.02);
    else paint.emissive.setHSL((1.6 * t) % 1, 1, 0.5);
    paint.emissiveIntensity = devil ? 0.5 + 0.3 * Math.sin(14 * t) : 0.2 + 0.08 * Math.sin(20 * t);
  } else if (look.before) {
    paint.emissive.copy(look.before.colour);
    paint.emissiveIntensity = look.before.strength;
    look.before = null;
  }
}

const tint = new THREE.Color();

function trails(
  race: RaceState,
  car: CarState,
  it: CarItemState,
  look: CarLook,
  p: Vec3,
  dt: number,
): void {
  if (it.duivel > 0) {
    emit(look, 'fire', dt, () =>
      itDeeltje(
        'gloed',
        [p[0] + random(-1.5, 1.5), p[1] + random(0.6, 2.2), p[2] + random(-1.5, 1.5)],
        FIRE[Math.floor(FIRE.length * Math.random())],
        { life: 0.7, s0: 2.6, s1: 0.5, o: 0.95, v: [0, 2.5, 0] },
      ),
    );
  } else if (it.ster > 0) {
    emit(look, 'rainbow', dt, () =>
      itDeeltje(
        'gloed',
        [p[0] + random(-0.6, 0.6), p[1] + random(0.5, 1.1), p[2] + random(-0.6, 0.6)],
        RAINBOW[Math.floor(20 * race.raceTime) % RAINBOW.length],
        { life: 0.9, s0: 2, s1: 0.4, o: 0.5 },
      ),
    );
  }
  if (it.ster > 0 || it.mega > 0) {
    emit(look, 'star', dt, () =>
      itSterretje(
        [p[0] + random(-1, 1) * it.schaal, p[1], p[2] + random(-1, 1) * it.schaal],
        it.ster > 0 ? tint.setHSL(Math.random(), 1, 0.6) : 0xc084fc,
      ),
    );
  }
  if ((it.stekels > 0 || it.lek > 0) && car.speed > 5) {
    const back: Vec3 = [
      p[0] - 1.3 * Math.cos(car.heading),
      p[1] - 0.6,
      p[2] - 1.3 * Math.sin(car.heading),
    ];
    emit(look, 'sparks', dt, () => itVonken(back, it.lek > 0 ? 0xfff3c4 : 0xffb347, 3));
  }
  if (it.olieRook > 0)
    emit(look, 'smoke', dt, () => smokePuff(p, 1, 0.4, 0xd4d4d8, 1.3, 1.2, 4.2, 0.55, 0.7));
}

const local = new THREE.Matrix4();
const out = new THREE.Matrix4();
const turn = new THREE.Quaternion();
const angles = new THREE.Euler();
const place = new THREE.Vector3();
const size = new THREE.Vector3();

/** A bubble around the car: its half axes and its height (m). */
function bubble(
  frame: THREE.Matrix4,
  x: number,
  y: number,
  z: number,
  up: number,
  yaw: number,
): THREE.Matrix4 {
  local.compose(place.set(0, up, 0), turn.setFromEuler(angles.set(0, yaw, 0)), size.set(x, y, z));
  return out.multiplyMatrices(frame, local);
}

/** Size of the spiked hubs: they spring out at the beginning and are drawn in at the end. */
function hubSize(left: number, t: number): number {
  const k = Math.min(1, 3 * left, 5 * (SPIKE_TIME - left));
  return Math.max(
    0.01,
    k < 1 ? k * (1 + 0.35 * Math.sin(Math.PI * k)) : 1 + 0.04 * Math.sin(9 * t),
  );
}

/** Half the width of a tyre, from which the hub stands out (m). */
const TYRE = 0.1;

function hubs(race: RaceState, { copies }: ItemStage, car: CarState, it: CarItemState): void {
  const t = race.raceTime;
  const s = hubSize(it.stekels, t);
  const spin = 4 * t + 0.6 * car.distance;
  for (const { pivot } of car.model?.wielen ?? []) {
    pivot.updateWorldMatrix(true, false);
    const side = pivot.position.x < 0 ? -1 : 1;
    // On the right side the hub is turned round, so that its spikes point away from the car.
    local.compose(
      place.set(side * TYRE, 0, 0),
      turn.setFromEuler(angles.set(spin, side < 0 ? Math.PI : 0, 0, 'XYZ')),
      size.setScalar(s),
    );
    out.multiplyMatrices(pivot.matrixWorld, local);
    copies.naaf.add(out);
    copies.naafGloed.add(out, undefined, 2.2);
  }
}

const here: Vec3 = [0, 0, 0];

/** Draws what the items do to one car. */
function drawCar(race: RaceState, stage: ItemStage, car: CarState, dt: number): void {
  const { it, group } = car;
  if (!group) return;
  group.updateWorldMatrix(true, false);
  const boosts = car.isPlayer ? race.boost.actief > 0 : (it?.nitro ?? 0) > 0;
  gkBoostVlammen(race, stage, car, boosts && !race.pauze && !race.raceDone, dt);
  if (!it) return;
  const look = lookOf(car);
  // The devil car burns by itself; the star that protects it isn't seen.
  const burns = car.isPlayer && !!race.duivel;
  shimmer(race, look, it.ster > 0 && !burns, it.duivel > 0);
  const width = car.model?.breedte ?? race.phys.breedte;
  const length = car.model?.lengte ?? race.phys.lengte;
  const t = race.raceTime;
  if (it.schild > 0) {
    const pulse = 1 + 0.02 * Math.sin(3 * t);
    // The last seconds of a shield flicker.
    if (it.schild > 3 || Math.sin(22 * it.schild) > -0.4)
      stage.copies.schild.add(
        bubble(
          group.matrixWorld,
          0.95 * width * pulse,
          1.45 * pulse,
          0.66 * length * pulse,
          0.72,
          0,
        ),
      );
  }
  if (it.ster > 0 && !burns && it.duivel <= 0)
    stage.copies.aura.add(bubble(group.matrixWorld, 0.7 * width, 0.95, 0.58 * length, 0.55, 0));
  if (it.stekels > 0) hubs(race, stage, car, it);
  const player = race.cars[0].group?.position;
  if (dt > 0 && !burns && (!player || player.distanceTo(group.position) < SIGHT)) {
    here[0] = group.position.x;
    here[1] = group.position.y;
    here[2] = group.position.z;
    trails(race, car, it, look, here, dt);
  }
}

export function drawOnCars(race: RaceState, stage: ItemStage, dt: number): void {
  const t = race.raceTime;
  for (const c of ['schild', 'aura', 'vlam'] as const) {
    const m = stage.copies[c].mesh.material;
    if (m instanceof THREE.ShaderMaterial) m.uniforms.tijd.value = t;
  }
  for (const car of race.cars) drawCar(race, stage, car, dt);
}
