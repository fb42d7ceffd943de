/** Cameras of the replay: posts along the track, a helicopter and the race's own camera, by turns. */
import * as THREE from 'three';
import { clamp, type Vec3 } from '../core/base/math';
import { rng } from '../core/base/noise';
import { engine } from '../core/picture/engine';
import type { CameraPose, RaceState } from '../race/model/types';
import { brugPlafond, OPEN_SKY } from '../race/view/cameraclear';
import { huidigLandschap } from '../track/land/landscape';
import { ROAD_EDGE } from '../track/model/circuits';
import { sampleAt } from '../track/model/path';

/** Each kind of camera has so many seconds, in this order. */
const BLOCK = 7;
const TURNS = ['tv', 'heli', 'tv', 'achter'] as const;
/** A post follows a car until it is so far past (m). */
const PAST = 45;
/** Least height of a post over the ground, and space under a bridge (m). */
const OVER_GROUND = 1.6;
const UNDER_BRIDGE = 1.2;
/** How closely a look is followed over the ground, and the highest brow of a road (m). */
const LOOK_STEP = 4;
const BROW = 3;

interface Post {
  /** m along the lap */
  d: number;
  eye: Vec3;
  /** something that stands there hides the road; found out at the first look */
  blind?: boolean;
}

export interface ReplayCameras {
  posten: Post[];
  modus?: (typeof TURNS)[number];
  /** the picture after a cut doesn't glide */
  wissel: boolean;
  post?: Post;
  /** the post that lost the car: the helicopter has it until the next one */
  lost?: Post;
  fov: number;
}

/** Where the camera men stand: beside the road, by turns left and right. */
function layPosts(race: RaceState): Post[] {
  const { path, circuitDef } = race;
  const r = rng(31 * circuitDef.id.length + 7);
  const posts: Post[] = [];
  for (let d = 20, side = 1; d < path.totalLength; side = -side) {
    const s = sampleAt(path, d);
    const lateral = side * (ROAD_EDGE + 1.6 + 1.2 * r());
    const x = s.x + s.right[0] * lateral;
    const z = s.z + s.right[2] * lateral;
    const high = s.y + 2.6 + 2.4 * r();
    const ground = huidigLandschap?.meshY?.(x, z) ?? s.y;
    const ceiling = brugPlafond(race, d);
    const y = Math.max(high, ground + OVER_GROUND);
    posts.push({
      d,
      eye: [x, ceiling < OPEN_SKY ? Math.min(y, s.y + ceiling - UNDER_BRIDGE) : y, z],
    });
    d += 130 + 50 * r();
  }
  return posts;
}

export const replayCameras = (race: RaceState): ReplayCameras => ({
  posten: layPosts(race),
  wissel: true,
  fov: 40,
});

const caster = new THREE.Raycaster();
const from = new THREE.Vector3();
const to = new THREE.Vector3();

/** Whether a board, a stand or a wall hides the road from a post. */
function isBlind(post: Post, { path, cars }: RaceState): boolean {
  if (!engine) return false;
  const moving = new Set<THREE.Object3D | undefined>(cars.map(({ group }) => group));
  const s = sampleAt(path, post.d);
  from.set(...post.eye);
  to.set(s.x, s.y + 1, s.z).sub(from);
  caster.far = to.length() - 1;
  caster.camera = engine.camera;
  caster.set(from, to.normalize());
  const standing = engine.raceGroup.children.filter(
    (o) => o.visible && !moving.has(o) && !(o instanceof THREE.Points),
  );
  return caster.intersectObjects(standing).length > 0;
}

/** A hill or the road's own brow stands between an eye and what it looks at. */
function hidden(eye: Readonly<Vec3>, target: Readonly<Vec3>, { path }: RaceState): boolean {
  const land = huidigLandschap;
  if (!land?.meshY) return false;
  const steps = Math.ceil(Math.hypot(target[0] - eye[0], target[2] - eye[2]) / LOOK_STEP);
  for (let k = 1; k < steps; k++) {
    const q = k / steps;
    const x = eye[0] + (target[0] - eye[0]) * q;
    const y = eye[1] + (target[1] - eye[1]) * q;
    const z = eye[2] + (target[2] - eye[2]) * q;
    const near = land.idx(x, z, 20);
    if (near.i < 0 || near.d > 7) {
      if (land.meshY(x, z) > y + 0.1) return true;
      continue;
    }
    // A road far above the look is a bridge.
    const over = path.samples[near.i].y - y;
    if (over > 0 && over < BROW) return true;
  }
  return false;
}

/** The first post that the car hasn't left behind. */
function nextPost(cams: ReplayCameras, race: RaceState, distance: number): Post | undefined {
  const L = race.path.totalLength;
  const ahead = ({ d }: Post): number => (((d - distance + PAST) % L) + L) % L;
  let best: Post | undefined;
  for (const post of cams.posten)
    if (!post.blind && (!best || ahead(post) < ahead(best))) best = post;
  if (!best || best === cams.post) return best;
  best.blind ??= isBlind(best, race);
  return best.blind ? nextPost(cams, race, distance) : best;
}

const pose: CameraPose = {
  eye: [0, 0, 0],
  target: [0, 0, 0],
  up: [0, 1, 0],
  fov: 42,
  vast: true,
  near: 0.3,
};

/** The picture of one moment of the replay (s), so much later than the one before. */
export function replayPose(
  cams: ReplayCameras,
  race: RaceState,
  time: number,
  dt: number,
): CameraPose {
  const [car] = race.cars;
  const modus = TURNS[Math.floor(time / BLOCK) % TURNS.length];
  if (modus !== cams.modus) {
    cams.modus = modus;
    cams.wissel = true;
    cams.lost = undefined;
  }
  // Asked in every picture, so that it is behind the car when its turn comes.
  const chase = race.kind.camera(race, car);
  if (modus === 'achter') {
    if (cams.wissel) chase.vast = true;
    cams.wissel = false;
    return chase;
  }
  const s = sampleAt(race.path, car.distance);
  const x = s.x + s.right[0] * car.lateral;
  const z = s.z + s.right[2] * car.lateral;
  pose.target = [x, s.y + 0.6, z];

  const post = modus === 'tv' ? nextPost(cams, race, car.distance) : undefined;
  if (post && hidden(post.eye, pose.target, race)) cams.lost = post;
  if (post && post !== cams.lost) {
    const away = Math.max(1, Math.hypot(post.eye[0] - x, post.eye[1] - s.y, post.eye[2] - z));
    const fov = clamp((2 * Math.atan(4.2 / away) * 180) / Math.PI, 9, 58);
    const cut = cams.wissel || cams.post !== post;
    cams.fov = cut ? fov : cams.fov + (fov - cams.fov) * Math.min(1, 3 * dt);
    cams.post = post;
    cams.wissel = false;
    pose.eye = post.eye;
    pose.fov = cams.fov;
    return pose;
  }
  if (race.circuitDef.soort === 'stad') {
    // Over the street: anywhere else it would be among the houses.
    const over = sampleAt(race.path, car.distance - 24);
    pose.eye = [over.x, over.y + 16, over.z];
  } else {
    // It sways, but not where houses stand beside the road.
    const sway = huidigLandschap?.bioom === 'stad' ? 0 : 0.6 * Math.sin(0.25 * time);
    const a = car.heading + Math.PI + sway;
    pose.eye = [x + 22 * Math.cos(a), s.y + 16, z + 22 * Math.sin(a)];
  }
  const ground = huidigLandschap?.meshY?.(pose.eye[0], pose.eye[2]) ?? s.y;
  pose.eye[1] = Math.max(pose.eye[1], ground + 6);
  pose.fov = 42;
  cams.wissel = true;
  return pose;
}
