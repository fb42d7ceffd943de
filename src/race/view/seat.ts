/** The race from the driver's seat: the player's interior, its camera and its live dashboard. */
import * as THREE from 'three';
import {
  bouwCockpit,
  type Cockpit,
  prepareScreens,
  tekenDashboard,
  turnWheel,
} from '../../cars/cockpit/cockpit';
import { type DashData, newDash, showSpeed } from '../../cars/cockpit/screens';
import { FIRE } from '../../cars/wheels/wheellod';
import { clamp } from '../../core/base/math';
import { engine } from '../../core/picture/engine';
import { gladY } from '../../track/model/along';
import type { CameraPose, CarState, RaceState } from '../model/types';
import { spelerPositie } from '../rules/events';
import { fovInside } from './camera';

/** What the dashboard shows of the running race. */
let dash: DashData | undefined;

/** Builds the interior into the player's car, out of sight. */
export function buildSeat(race: RaceState, car: CarState): void {
  if (!engine || !car.group) return;
  const { theme } = race;
  const dark = theme.naam === 'nacht' || theme.naam === 'avond' || theme.sterren >= 0.5;
  car.cockpit = bouwCockpit(car.type, car.color, engine.envRT?.texture ?? null, dark);
  car.cockpit.groep.visible = false;
  car.group.add(car.cockpit.groep);
  dash = newDash(race.path, race.cars);
  prepareScreens(car.cockpit, dash);
}

/** The eye stands higher in an open car, and looks farther down over its nose (m, degrees). */
const OPEN = { up: 0.34, down: 3.6, fov: 12 };
const CLOSED = { up: 0.04, down: 1.35, fov: 9 };
/** The driver leans into a bend, with this tempo (1/s). */
const LEAN = 4;
/** So far ahead lies what he looks at (m). */
const LOOKS = 20;
/** Full lock turns the wheel so far (rad). */
const LOCK = 1.5;

const pose: CameraPose = {
  eye: [0, 0, 0],
  target: [0, 0, 0],
  up: [0, 1, 0],
  fov: 67,
  vast: true,
  near: 0.1,
};
const eye = new THREE.Vector3();
const target = new THREE.Vector3();
const up = new THREE.Vector3();
const origin = new THREE.Vector3();

/** The race whose next picture is taken from the seat. */
let seated: RaceState | null = null;

export const fromSeat = (race: RaceState): boolean => seated === race;

/** The interior goes with the body, and the wheel with the steering. */
function settle({ steer, model }: CarState, cockpit: Cockpit): void {
  const { groep } = cockpit;
  if (model) {
    groep.rotation.copy(model.body.rotation);
    groep.position.copy(model.body.position);
  }
  turnWheel(cockpit, LOCK * steer);
  groep.updateWorldMatrix(true, false);
}

/** The camera in the seat; null in every other mode. */
export function seatRig(race: RaceState): CameraPose | null {
  seated = null;
  const [car] = race.cars;
  const { cockpit: c } = car;
  if (race.camMode !== 'cockpit' || !c) return null;
  seated = race;
  settle(car, c);
  const dt = race._dt ?? 1 / 60;
  const sf = clamp(car.speed / Math.max(1, race.phys.maxSpeed), 0, 1);
  const seat = c.type === 'formule' ? OPEN : CLOSED;
  const [x, y, z] = c.oog;
  c.leun += (car.steer * sf - c.leun) * (1 - Math.exp(-LEAN * dt));
  const jx = (Math.random() - 0.5) * race.shake * 0.042;
  const jy = (Math.random() - 0.5) * race.shake * 0.03;
  const high = y + seat.up + jy - 0.01 * Math.abs(c.leun);
  const { matrixWorld } = c.groep;
  eye.set(x + jx + 0.035 * c.leun, high, z + 0.1).applyMatrix4(matrixWorld);
  target.set(0.6 * x - 2.6 * c.leun, y - seat.down, z + LOOKS).applyMatrix4(matrixWorld);
  up.setFromMatrixColumn(matrixWorld, 1).normalize();
  if (!race.path.open) lookAlongRoad(race, car, origin.setFromMatrixPosition(matrixWorld).y);
  eye.toArray(pose.eye);
  target.toArray(pose.target);
  up.toArray(pose.up);
  pose.fov = fovInside(race, sf) + seat.fov;
  return pose;
}

/** Half by the car and half by the road ahead: uphill one sees more than sky. */
function lookAlongRoad({ path }: RaceState, { distance: d }: CarState, ground: number): void {
  const pitch = Math.atan2(gladY(path, d + 2) - gladY(path, d - 2), 4);
  const rise = gladY(path, d + LOOKS) - gladY(path, d);
  const level = ground + rise + (target.y - ground) * Math.cos(pitch) - LOOKS * Math.sin(pitch);
  // Where the road itself stands up, the car alone tells.
  target.y += (level - target.y) * 0.5 * clamp((up.y - 0.7) / 0.2, 0, 1);
}

/** What shows of the car from outside, and is hidden while a picture is taken from the seat. */
const outside: THREE.Object3D[] = [];
const fires: THREE.Object3D[] = [];

function hide(o: THREE.Object3D): void {
  if (!o.visible) return;
  o.visible = false;
  outside.push(o);
}

/** Draws the race as the camera sees it. Whoever else draws the car sees it from outside. */
export function drawSeated(race: RaceState, dt: number, draw: (race: RaceState) => void): void {
  const [{ cockpit, model }] = race.cars;
  if (seated !== race || !cockpit || !model) {
    draw(race);
    return;
  }
  tell(race, cockpit, dt);
  const { body, wielen } = model;
  // What burns on the car goes on burning around it.
  for (const o of body.children) if (o.name === FIRE) fires.push(o);
  if (fires.length > 0) cockpit.groep.add(...fires);
  hide(body);
  // One sees the wheels of an open car.
  if (cockpit.type !== 'formule') for (const { pivot } of wielen) hide(pivot);
  cockpit.groep.visible = true;
  try {
    draw(race);
  } finally {
    cockpit.groep.visible = false;
    for (const o of outside) o.visible = true;
    if (fires.length > 0) body.add(...fires);
    outside.length = fires.length = 0;
  }
}

/** The dashboard is told this often (s), whatever the display. */
const PACE = 1 / 60;
let wait = 0;

function tell(race: RaceState, cockpit: Cockpit, dt: number): void {
  wait -= dt;
  if (wait > 0 || !dash) return;
  wait = Math.max(0, wait + PACE);
  const { path, boost, raceTime } = race;
  const [car] = race.cars;
  showSpeed(dash, car.speed, race.phys.maxSpeed);
  dash.afstand = Math.max(0, car.distance);
  dash.ronde = clamp(Math.floor(dash.afstand / path.totalLength) + 1, 1, path.laps);
  dash.boost = boost.over;
  dash.boostAan = boost.actief > 0;
  dash.tijd = car.finished ? car.lastLap : raceTime - car.lapStart;
  dash.pos = spelerPositie(race);
  tekenDashboard(cockpit, dash);
}
