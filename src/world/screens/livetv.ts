/** What the live screens show in a frame of the race: the drone's picture and the chase, by turns. */
import type * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import type { Engine } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import type { RaceState } from '../../race/model/types';
import { gk182Frame, liveDrone } from './drone';
import { LiveFeed, markLive } from './live';

/** Size of the chase picture (px), its field of view, and the time between two: three frames of 60. */
const PICTURE = [384, 216] as const;
const FOV = 46;
const EVERY = 3 / 60;
/** Where its camera is, as the car sees it: to the side, above and behind; it looks at the roof (m). */
const CHASE = [5.5, 4.2, -11] as const;
const ROOF = 1;

let chase: LiveFeed | null = null;

function follow(camera: THREE.PerspectiveCamera, { cars: [{ group }] }: RaceState): boolean {
  if (!group) return false;
  camera.position
    .set(...CHASE)
    .applyQuaternion(group.quaternion)
    .add(group.position);
  camera.lookAt(group.position.x, group.position.y + ROOF, group.position.z);
  camera.updateMatrixWorld();
  return true;
}

/** Only the high levels show live pictures. */
export const hasLive = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

/** The chase picture for the screens of a new world; null where there are no live pictures. */
export function gk222LiveTex(): LiveFeed | null {
  if (!hasLive()) return null;
  chase ??= new LiveFeed(PICTURE, FOV, EVERY, follow, canvasTex(512, 288, markLive));
  chase.begin();
  return chase;
}

/**
 * Flies the drone and takes the picture that has waited longest, one a frame at most. In a film or a
 * replay there is neither.
 */
export function gk222LiveFrame(race: RaceState, e: Engine, dt: number, filming: boolean): void {
  const tv = liveDrone();
  if (tv) tv.group.visible = !filming;
  if (filming) return;
  if (tv) gk182Frame(race, dt, performance.now() / 1000);
  let next: LiveFeed | null = null;
  for (const feed of [tv?.feed, chase]) {
    if (!feed) continue;
    feed.age += dt;
    if (feed.watched && feed.age >= feed.every && feed.age > (next?.age ?? 0)) next = feed;
  }
  if (!next) return;
  next.take(race, e, tv && next === tv.feed ? tv.group : null);
}

/** The race is over: nobody films it any more. */
export function restLive(): void {
  const tv = liveDrone();
  if (tv) tv.group.visible = false;
  tv?.feed.forget();
  chase?.forget();
}

/** Frees what a lost card held. */
export function freeLive(): void {
  liveDrone()?.feed.free();
  chase?.free();
}
