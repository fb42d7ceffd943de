import * as THREE from 'three';
import { clamp, wrapPi } from '../../core/math';
import { KERB_W, ROAD_HALF } from '../../track/circuits';
import { gk219R, type HandlingMode } from '../model/handling';
import type { CarState, RaceState } from '../model/types';
import { naafPlek } from './place';
import { type PufSoort, stoot } from './smoke';

/** Springs of the body: stiffness and damping, a little below critical. */
const KANTEL = { k: 240, d: 26 };
const HEF = { k: 320, d: 30 };
const STUUR_SPELER = 0.42;

/** Frame-to-frame memory of one car's body. */
interface Lijf {
  vorigeSnelheid: number;
  vorigeKoers: number;
  gier: number;
  /** last position, velocity and smoothed acceleration in the world */
  p: THREE.Vector3;
  v: THREE.Vector3;
  a: THREE.Vector3;
  rol: number;
  rolV: number;
  duik: number;
  duikV: number;
  hef: number;
  hefV: number;
  /** the body's height at rest, and that of each wheel with its offset */
  y0: number;
  wielY: number[];
  wielT: number[];
}

const lijven = new WeakMap<CarState, Lijf>();

function lijfVan(car: CarState, groep: THREE.Group, body: THREE.Object3D): Lijf {
  let l = lijven.get(car);
  if (!l) {
    l = {
      vorigeSnelheid: car.speed,
      vorigeKoers: car.heading,
      gier: 0,
      p: groep.position.clone(),
      v: new THREE.Vector3(),
      a: new THREE.Vector3(),
      rol: 0,
      rolV: 0,
      duik: 0,
      duikV: 0,
      hef: 0,
      hefV: 0,
      y0: body.position.y,
      wielY: (car.wheels ?? []).map((w) => w.pivot.position.y),
      wielT: (car.wheels ?? []).map(() => 0),
    };
    lijven.set(car, l);
  }
  return l;
}

const snelheid = new THREE.Vector3();
const versnelling = new THREE.Vector3();
const eigenStand = new THREE.Quaternion();

/** The body on springs, driven by the car's measured acceleration. */
function geveerd(
  race: RaceState,
  car: CarState,
  nr: number,
  l: Lijf,
  groep: THREE.Group,
  body: THREE.Object3D,
  stijl: HandlingMode,
  dt: number,
): void {
  const d = clamp(dt, 0.001, 0.05);
  snelheid.copy(groep.position).sub(l.p).divideScalar(d);
  l.p.copy(groep.position);
  // A car that was put elsewhere must not jolt.
  if (snelheid.length() > 160) snelheid.copy(l.v);
  versnelling.copy(snelheid).sub(l.v).divideScalar(d).clampLength(0, 120);
  l.v.copy(snelheid);
  l.a.lerp(versnelling, Math.min(1, 9 * dt));
  const la = versnelling.copy(l.a).applyQuaternion(eigenStand.copy(groep.quaternion).invert());

  const zacht = car.type === 'divez' ? 0.55 : 0.85;
  const fr = stijl.roll * zacht;
  const fp = stijl.pitch * zacht;
  const fv = stijl.veer * zacht;
  const rolDoel = clamp(la.x * 0.0045 * fr, -0.07 * fr, 0.07 * fr);
  const duikDoel = clamp(-la.z * 0.0035 * fp, -0.055 * fp, 0.055 * fp);
  const hefDoel = clamp(-la.y * 0.006 * fv, -0.18, 0.09);
  l.rolV += (KANTEL.k * (rolDoel - l.rol) - KANTEL.d * l.rolV) * d;
  l.rol = clamp(l.rol + l.rolV * d, -0.18, 0.18);
  l.duikV += (KANTEL.k * (duikDoel - l.duik) - KANTEL.d * l.duikV) * d;
  l.duik = clamp(l.duik + l.duikV * d, -0.15, 0.15);
  l.hefV += (HEF.k * (hefDoel - l.hef) - HEF.d * l.hefV) * d;
  l.hef = clamp(l.hef + l.hefV * d, -0.24, 0.14);

  const tempo = Math.min(1, car.speed / 40);
  const t = race.raceTime;
  const tril = tempo * 0.006 * fv * Math.sin(t * 47 + nr * 1.7) * Math.sin(t * 13.3 + nr);
  body.rotation.set(l.duik, 0, l.rol);
  body.position.y = l.y0 + l.hef + tril;

  const zijde = Math.abs(car.lateral);
  const ruw = zijde > ROAD_HALF + KERB_W ? 0.04 : zijde > ROAD_HALF ? 0.03 : 0.006;
  const vaart = Math.min(1, car.speed / 25);
  const s = car.distance;
  (car.wheels ?? []).forEach((w, k) => {
    const hobbel = 0.6 * Math.sin(1.9 * s + 1.37 * k) + 0.4 * Math.sin(0.77 * s + 2.3 * k);
    const doel = ruw * vaart * hobbel + (k % 2 ? 1 : -1) * l.rol * 0.25;
    l.wielT[k] += (doel - l.wielT[k]) * Math.min(1, 18 * dt);
    w.pivot.position.y = l.wielY[k] + l.wielT[k];
  });
}

/** A stiff body that only leans and dives a little. */
function stijf(car: CarState, nr: number, l: Lijf, body: THREE.Object3D, gas: number, dt: number) {
  const dwars = l.gier * car.speed;
  l.rol += (clamp(-0.0028 * dwars, -0.065, 0.065) - l.rol) * Math.min(1, 7 * dt);
  l.duik += (clamp(-0.003 * gas, -0.045, 0.045) - l.duik) * Math.min(1, 6 * dt);
  body.rotation.set(l.duik, 0, l.rol);
  if (!car.isPlayer) return;
  const opKerb = Math.abs(car.lateral) > ROAD_HALF;
  const t = performance.now() / 1000 + nr * 1.7;
  const uitslag = Math.min(1, car.speed / 40) * (opKerb ? 0.018 : 0.004);
  body.position.y =
    l.y0 +
    uitslag * (0.6 * Math.sin(37 * t) + 0.4 * Math.sin(23.3 * t)) +
    (opKerb && car.speed > 8 ? 0.012 : 0);
}

/** A puff behind a random rear wheel. */
function pufAchter(car: CarState, soort: PufSoort, sterkte: number): void {
  const wielen = car.wheels;
  if (!wielen) return;
  let keus = Math.floor(Math.random() * wielen.filter((w) => !w.front).length);
  for (const w of wielen) {
    if (w.front || keus-- > 0) continue;
    const plek = naafPlek(w.pivot);
    plek.y -= 0.35;
    stoot(plek, soort, sterkte);
    return;
  }
}

function stofEnRook(race: RaceState, car: CarState, dt: number): void {
  if (!car.isPlayer && !car.group?.visible) return;
  if (Math.abs(car.lateral) > ROAD_HALF + KERB_W && car.speed > 6) {
    if (Math.random() < (car.isPlayer ? 0.7 : 0.25) * 40 * dt) pufAchter(car, 'stof', 0.5);
    return;
  }
  if (!car.isPlayer) return;
  const slip = Math.min(1, race.slide + (race.drift ? 0.55 : 0));
  const remt = car.speed > 22 && (race.input?.rem ?? 0) > 0 ? 0.5 : 0;
  const kans = Math.max(slip, remt * 0.6);
  if (Math.random() < kans * 40 * dt) pufAchter(car, 'rook', kans);
}

const pijp = new THREE.Vector3();

/** What one car's body, wheels and tyres do in one drawn frame; physics stay as they are. */
export function autoBeweging(race: RaceState, car: CarState, nr: number, dt: number): void {
  const groep = car.group;
  const body = groep?.children[0];
  if (!groep || !body) return;
  const l = lijfVan(car, groep, body);
  const d = Math.max(dt, 0.001);
  const gas = (car.speed - l.vorigeSnelheid) / d;
  const gier = wrapPi(car.heading - l.vorigeKoers) / d;
  l.vorigeSnelheid = car.speed;
  l.vorigeKoers = car.heading;
  l.gier += (gier - l.gier) * Math.min(1, 10 * dt);

  const stijl = gk219R();
  if (stijl.lijf) geveerd(race, car, nr, l, groep, body, stijl, dt);
  else stijf(car, nr, l, body, gas, dt);

  const wielhoek = car.isPlayer
    ? -car.steer * STUUR_SPELER
    : -clamp((l.gier * 2.7) / Math.max(car.speed, 5), -0.45, 0.45);
  for (const w of car.wheels ?? []) {
    w.pivot.rotation.y = w.front ? wielhoek : 0;
    w.spin.rotation.x = car.wheelSpin;
  }

  if (car.isPlayer && race.boost.actief > 0 && Math.random() < 0.9) {
    pijp.set(0, 0.5, -race.phys.lengte / 2 - 0.1);
    stoot(groep.localToWorld(pijp), 'vlam', 1);
  }
  stofEnRook(race, car, dt);
}
