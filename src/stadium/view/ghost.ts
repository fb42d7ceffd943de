/** The player's fastest lap on a track of the stadium, as a see-through car that he races. */
import * as THREE from 'three';
import { speldeel } from '../../core/base/gameparts';
import { isRecord, readJson, store } from '../../core/base/storage';
import type { StoredKey } from '../../core/base/storedkeys';
import { decorAnim } from '../../core/picture/engine';
import { countsForPlayer } from '../../race/model/state';
import type { RaceState } from '../../race/model/types';
import { bookName, GHOST_KEY } from '../../race/rules/records';
import { runOf } from '../race/run';

/** Time between two samples (s); a lap of so few isn't worth keeping. */
const EVERY = 0.1;
const LEAST = 20;
/** Numbers of a sample: time (s), place (m), and how the car is turned. */
const SAMPLE = 8;
/** A car that was put elsewhere doesn't fly there (m). */
const JUMP = 25;

interface GhostLap {
  t: number;
  p: number[][];
}

const isSample = (v: unknown): v is number[] =>
  Array.isArray(v) && v.length === SAMPLE && v.every(Number.isFinite);

function readGhost(key: StoredKey): GhostLap | null {
  const v = readJson(key);
  if (!isRecord(v) || typeof v.t !== 'number' || !(v.t > 0) || !Array.isArray(v.p)) return null;
  return v.p.length > LEAST / 2 && v.p.every(isSample) ? { t: v.t, p: v.p } : null;
}

const round = (v: number, by: number): number => Math.round(v * by) / by;

/** In the shape of the player's car; null before that stands. */
function ghostCar({ cars: [{ model }] }: RaceState): THREE.Object3D | null {
  if (!model) return null;
  const look = new THREE.MeshBasicMaterial({
    color: '#9ff3ff',
    transparent: true,
    opacity: 0.3,
    depthWrite: false,
  });
  const body = new THREE.Mesh(model.body.geometry, look);
  body.position.copy(model.body.position);
  body.renderOrder = 3;
  return new THREE.Group().add(body);
}

/** Notes every lap that the player drives, and shows the best one beside him. */
export function showGhost(race: RaceState, groep: THREE.Object3D): void {
  if (!speldeel('geesten')) return;
  const key: StoredKey = `${GHOST_KEY}${bookName(race.circuitDef)}`;
  let best = readGhost(key);
  let noted: number[][] = [];
  let laps = 0;
  let i = 0;
  const [player] = race.cars;
  let car: THREE.Object3D | null = null;
  const turn = [new THREE.Quaternion(), new THREE.Quaternion()] as const;

  const note = (t: number): void => {
    const { group } = player;
    if (!group || t < noted.length * EVERY) return;
    const { position: p, quaternion: q } = group;
    noted.push([
      round(t, 100),
      ...[p.x, p.y, p.z].map((v) => round(v, 100)),
      ...[q.x, q.y, q.z, q.w].map((v) => round(v, 1000)),
    ]);
  };
  // With the physics step: a race is scored in the one in which its last lap ends.
  runOf(race).lapDone = () => {
    if (player.lapTimes.length === laps) return;
    if (noted.length > LEAST && countsForPlayer(race) && !(best && player.lastLap >= best.t)) {
      if (best) race.fasterGhost = true;
      best = { t: player.lastLap, p: noted };
      store.write(key, JSON.stringify(best));
    }
    noted = [];
    laps = player.lapTimes.length;
    i = 0;
  };
  const show = (t: number): void => {
    if (!car) {
      car = ghostCar(race);
      if (car) groep.add(car);
      return;
    }
    car.visible = best !== null && race.countdown <= 0 && !player.finished && t >= 0 && t <= best.t;
    if (!best || !car.visible) return;
    const { p } = best;
    while (i + 2 < p.length && p[i + 1][0] <= t) i++;
    const [a, b] = [p[i], p[i + 1]];
    const far = Math.hypot(b[1] - a[1], b[2] - a[2], b[3] - a[3]) > JUMP;
    const f = far ? 0 : Math.max(0, Math.min(1, (t - a[0]) / (b[0] - a[0] || 1)));
    car.position.set(a[1] + (b[1] - a[1]) * f, a[2] + (b[2] - a[2]) * f, a[3] + (b[3] - a[3]) * f);
    turn[0].set(a[4], a[5], a[6], a[7]);
    turn[1].set(b[4], b[5], b[6], b[7]);
    car.quaternion.slerpQuaternions(turn[0], turn[1], f);
  };
  decorAnim.push(function ghostLap() {
    const t = race.raceTime - player.lapStart;
    if (race.countdown <= 0 && !player.finished) note(t);
    show(t);
  });
}
