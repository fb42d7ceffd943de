/**
 * What flies, burns and fades: one list of short-lived pictures and one of pieces with a shape.
 * Entries are used again, so that nothing is made while a race runs.
 */
import * as THREE from 'three';
import { smooth01, type Vec3 } from '../../core/base/math';
import { type Picture, pictureNr } from './atlas';
import { addSprite } from './sprites';
import type { ItemStage } from './stage';

/** A picture that faces the camera. */
interface Puff {
  picture: number;
  x: number;
  y: number;
  z: number;
  /** m/s, and how fast it falls (m/s2) */
  vx: number;
  vy: number;
  vz: number;
  g: number;
  /** age (below 0: still to come) and life (s) */
  t: number;
  life: number;
  /** size at birth and at the end (m), and how much longer than thick */
  s0: number;
  s1: number;
  stretch: number;
  /** highest opacity */
  o: number;
  turn: number;
  spin: number;
  colour: THREE.Color;
  /** 1 is light, 0 covers */
  light: number;
}

export interface PuffLook {
  life: number;
  s0: number;
  s1: number;
  o?: number;
  v?: Vec3;
  g?: number;
  stretch?: number;
  spin?: number;
  /** covers what is behind it instead of lighting it up */
  dark?: true;
  /** seconds until it begins */
  after?: number;
}

type PieceKind = 'vuurbal' | 'ring' | 'scherf' | 'brok' | 'brand';

/** A shape in the world. */
interface Piece {
  kind: PieceKind;
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  t: number;
  life: number;
  s0: number;
  s1: number;
  o: number;
  /** turning speeds (rad/s) */
  rx: number;
  ry: number;
  /** the ground it bounces on */
  floor: number;
  /** seconds until its next smoke */
  smoke: number;
  colour: THREE.Color;
  /** the up of the road on which it lies */
  op: THREE.Vector3;
}

export interface PieceLook {
  life: number;
  s0: number;
  s1?: number;
  o?: number;
  v?: Vec3;
  rx?: number;
  ry?: number;
  floor?: number;
  after?: number;
  op?: Readonly<Vec3>;
}

const newPuff = (): Puff => ({
  picture: 0,
  x: 0,
  y: 0,
  z: 0,
  vx: 0,
  vy: 0,
  vz: 0,
  g: 0,
  t: 0,
  life: 0,
  s0: 0,
  s1: 0,
  stretch: 0,
  o: 0,
  turn: 0,
  spin: 0,
  colour: new THREE.Color(),
  light: 0,
});
const newPiece = (): Piece => ({
  kind: 'ring',
  x: 0,
  y: 0,
  z: 0,
  vx: 0,
  vy: 0,
  vz: 0,
  t: 0,
  life: 0,
  s0: 0,
  s1: 0,
  o: 0,
  rx: 0,
  ry: 0,
  floor: 0,
  smoke: 0,
  colour: new THREE.Color(),
  op: new THREE.Vector3(),
});

const puffs: Puff[] = [];
const sparePuffs: Puff[] = [];
const pieces: Piece[] = [];
const sparePieces: Piece[] = [];

const UP = new THREE.Vector3(0, 1, 0);

const SMOKES: readonly Picture[] = ['rook', 'rook2', 'rook3'];
const smokeNr = SMOKES.map(pictureNr);

export const random = (from: number, to: number): number => from + (to - from) * Math.random();

/** Adds a picture at a point of the world. Smoke comes in several pictures. */
export function itDeeltje(
  picture: Picture,
  p: Readonly<Vec3>,
  colour: THREE.ColorRepresentation,
  look: PuffLook,
): void {
  const e: Puff = sparePuffs.pop() ?? newPuff();
  e.picture =
    picture === 'rook' ? smokeNr[Math.floor(Math.random() * smokeNr.length)] : pictureNr(picture);
  [e.x, e.y, e.z] = p;
  [e.vx, e.vy, e.vz] = look.v ?? [0, 0, 0];
  e.g = look.g ?? 0;
  e.t = -(look.after ?? 0);
  e.life = look.life;
  e.s0 = look.s0;
  e.s1 = look.s1;
  e.stretch = look.stretch ?? 0;
  e.o = look.o ?? 1;
  e.spin = look.spin ?? 0;
  e.turn = look.spin !== undefined ? random(0, 7) : 0;
  e.light = look.dark ? 0 : 1;
  e.colour.set(colour);
  puffs.push(e);
}

/** Adds a piece with a shape. */
export function addPiece(
  kind: PieceKind,
  p: Readonly<Vec3>,
  colour: THREE.ColorRepresentation,
  look: PieceLook,
): void {
  const e: Piece = sparePieces.pop() ?? newPiece();
  e.kind = kind;
  [e.x, e.y, e.z] = p;
  [e.vx, e.vy, e.vz] = look.v ?? [0, 0, 0];
  e.t = -(look.after ?? 0);
  e.life = look.life;
  e.s0 = look.s0;
  e.s1 = look.s1 ?? look.s0;
  e.o = look.o ?? 1;
  e.rx = look.rx ?? 0;
  e.ry = look.ry ?? 0;
  e.floor = look.floor ?? Number.NEGATIVE_INFINITY;
  e.smoke = 0;
  e.colour.set(colour);
  if (look.op) e.op.fromArray(look.op);
  else e.op.copy(UP);
  pieces.push(e);
}

export function forgetParticles(): void {
  sparePuffs.push(...puffs.splice(0));
  sparePieces.push(...pieces.splice(0));
}

/** Takes out the entries whose life is over, for later use. */
function removeDead<T extends { t: number; life: number }>(list: T[], spare: T[]): void {
  let n = 0;
  for (const e of list) {
    if (e.t < e.life) list[n++] = e;
    else spare.push(e);
  }
  list.length = n;
}

const right = new THREE.Vector3();
const up = new THREE.Vector3();
const ahead = new THREE.Vector3();

function drawPuffs({ sprites }: ItemStage, camera: THREE.Camera, dt: number): void {
  camera.matrixWorld.extractBasis(right, up, ahead);
  for (const e of puffs) {
    e.t += dt;
    if (e.t < 0) continue;
    const u = e.t / e.life;
    if (u >= 1) continue;
    e.vy -= e.g * dt;
    e.x += e.vx * dt;
    e.y += e.vy * dt;
    e.z += e.vz * dt;
    e.turn += e.spin * dt;
    const s = e.s0 + (e.s1 - e.s0) * u;
    let { turn } = e;
    if (e.stretch) {
      // A streak lies along its way across the picture.
      turn = Math.atan2(
        e.vx * up.x + e.vy * up.y + e.vz * up.z,
        e.vx * right.x + e.vy * right.y + e.vz * right.z,
      );
    }
    addSprite(
      sprites,
      e.picture,
      e.x,
      e.y,
      e.z,
      e.stretch ? s * e.stretch * (1 - 0.6 * u) : s,
      e.stretch ? 0.25 * s : s,
      turn,
      e.colour,
      e.o * (1 - u) * Math.min(1, u / 0.08),
      e.light,
    );
  }
  removeDead(puffs, sparePuffs);
}

const matrix = new THREE.Matrix4();
const place = new THREE.Vector3();
const pose = new THREE.Quaternion();
const slope = new THREE.Quaternion();
const turnBy = new THREE.Euler();
const size = new THREE.Vector3();
const ember = new THREE.Color(0xd0480a);
const here: Vec3 = [0, 0, 0];

const DEBRIS = { falls: 22, smokes: 1.2, every: 0.06 };

function fall(e: Piece, dt: number): void {
  e.vy -= (e.kind === 'brok' ? DEBRIS.falls : 14) * dt;
  if (e.y >= e.floor) return;
  e.y = e.floor;
  e.vy = 0.35 * Math.abs(e.vy);
  e.vx *= 0.6;
  e.vz *= 0.6;
}

function trailSmoke(e: Piece, dt: number): void {
  e.smoke -= dt;
  if (e.smoke > 0 || e.t > DEBRIS.smokes || e.colour.r === 0) return;
  e.smoke = DEBRIS.every;
  here[0] = e.x;
  here[1] = e.y;
  here[2] = e.z;
  itDeeltje('rook', here, 0x3f3f46, {
    life: 0.9,
    s0: 0.4,
    s1: 1.6,
    o: 0.55,
    v: [0, 0.6, 0],
    dark: true,
  });
}

/**
 * Up to the second distance splinters grow smaller toward the camera, and from the first on there are
 * none (m): it drives through them, and one of them could fill the picture.
 */
const NEAR_CAMERA = [1.5, 4.5] as const;

/** How large a splinter at `place` is drawn, 0..1. */
const sizeNear = (camera: THREE.Camera): number =>
  smooth01(...NEAR_CAMERA, place.distanceTo(camera.position));

function drawPieces({ copies }: ItemStage, camera: THREE.Camera, dt: number): void {
  for (const e of pieces) {
    e.t += dt;
    if (e.t < 0) continue;
    const u = e.t / e.life;
    if (u >= 1) continue;
    e.x += e.vx * dt;
    e.y += e.vy * dt;
    e.z += e.vz * dt;
    place.set(e.x, e.y, e.z);
    turnBy.set(e.rx * e.t, e.ry * e.t, 0);
    let s = e.s0;
    let strength = e.o * (1 - u);
    let life = 1;
    if (e.kind === 'vuurbal') {
      s += (e.s1 - e.s0) * (1 - (1 - u) ** 3);
      life = u;
    } else if (e.kind === 'ring') {
      s += (e.s1 - e.s0) * Math.sqrt(u);
    } else if (e.kind === 'brand') {
      turnBy.set(0, e.ry, 0);
      life = Math.min(1, (e.life - e.t) / 2);
    } else {
      fall(e, dt);
      s *= sizeNear(camera);
      if (e.kind === 'scherf') {
        strength = 1;
        life = e.o * (1 - u);
      } else {
        strength = 0.6 * Math.max(0, 1 - e.t / 1.17) ** 2;
        trailSmoke(e, dt);
        // It goes by shrinking: solid things don't fade.
        s *= Math.min(1, 4 * (1 - u));
      }
    }
    size.setScalar(s);
    // Splinters, no dice.
    if (e.kind === 'brok') size.set(0.9 * s, 0.35 * s, 0.6 * s);
    pose.setFromEuler(turnBy);
    if (e.op.y < 1) pose.premultiply(slope.setFromUnitVectors(UP, e.op));
    matrix.compose(place, pose, size);
    const colour = e.kind === 'brok' && e.colour.r > 0 ? ember : e.colour;
    copies[e.kind].add(matrix, colour, strength, life);
  }
  removeDead(pieces, sparePieces);
}

/** Moves everything on by dt (s) and draws it. */
export function drawParticles(stage: ItemStage, camera: THREE.Camera, dt: number): void {
  drawPieces(stage, camera, dt);
  drawPuffs(stage, camera, dt);
}
