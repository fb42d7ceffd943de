/**
 * The ceremony's stage: three blocks on the road before the start gate, the cars of the first three on
 * them, a cup, and people beside and behind them. In its own frame x lies across the road, y is up, and
 * the camera stands on the side of +z.
 */
import * as THREE from 'three';
import { mergeGeometries } from '../cars/base/merge';
import { showNear } from '../cars/wheels/wheellod';
import { merkPaar } from '../core/base/brand';
import type { Vec3 } from '../core/base/math';
import { rng } from '../core/base/noise';
import { kwaliteit } from '../core/base/quality';
import type { Engine } from '../core/picture/engine';
import { canvasTex, zachteGloed } from '../core/shapes/canvas';
import { leegMesh } from '../core/shapes/mesh';
import { mergeColoured } from '../items/view/shapes';
import { volgorde } from '../race/model/order';
import type { CarState, RaceState, TrackSpot } from '../race/model/types';
import { sampleAt } from '../track/model/path';
import { showCrowd } from '../world/models/crowd';
import { type CrowdPerson, gk184Persoon, peopleExist } from '../world/models/people';
import { PAPER_FLAGS } from '../world/routes/bunting';
import { standingPerson } from '../world/trackside/people';

/** Middle across the road, and height, of each block (m). */
export const PLEKKEN = [
  { x: 0, h: 2.6 },
  { x: -5.6, h: 1.8 },
  { x: 5.6, h: 1.1 },
] as const;
const METALS = [0xffc23a, 0xd7dde5, 0xcd7f32];
const DIGITS = ['#ffc94a', '#d7dce4', '#d08a4a'];
/** The start gate, which is the backdrop, and how far the stage stands before it (m from the line). */
const GATE = 38;
const BEFORE_GATE = 11;
/** The plaza behind the finish of a stunt track: its middle, and how far from it (m). */
const PLAZA = 30;
const OFF_MIDDLE = 8;
/** Turn of the three cars on their blocks. */
const TURNS = [0.55, 0.8, -0.8];
const SMALL: Readonly<Record<string, number>> = { divez: 0.62, brute: 0.62, trail: 0.78 };

export interface Podium {
  group: THREE.Group;
  cup: THREE.Group;
  /** the cars on it, best first, with where they stood */
  cars: CarState[];
  /** puts cars and world back */
  strike: () => void;
}

/** The three digits side by side. */
const digits = (): THREE.Texture =>
  canvasTex(768, 256, (ctx) => {
    ctx.fillStyle = '#10141d';
    ctx.fillRect(0, 0, 768, 256);
    ctx.font = '900 190px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    DIGITS.forEach((colour, nr) => {
      ctx.fillStyle = colour;
      ctx.fillText(String(nr + 1), 128 + 256 * nr, 140);
    });
    ctx.fillStyle = '#ff6600';
    ctx.fillRect(0, 236, 768, 20);
  });

const wall = (): THREE.Texture =>
  canvasTex(1024, 256, (ctx, w, h) => {
    const g = ctx.createLinearGradient(0, 0, 0, h);
    g.addColorStop(0, '#0b0f18');
    g.addColorStop(1, '#1b2233');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, w, h);
    ctx.font = '900 44px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.textBaseline = 'middle';
    for (let row = 0; row < 3; row++)
      for (let x = row % 2 ? -150 : 20; x < w; x += 345)
        merkPaar(
          ctx,
          x,
          x + ctx.measureText('Mervald ').width,
          48 + 72 * row,
          '#ff7a1a',
          '#e5e7eb',
        );
    ctx.fillStyle = '#ff6a10';
    ctx.fillRect(0, h - 9, w, 9);
  });

const CUP: readonly (readonly [number, number])[] = [
  [0, 0],
  [0.42, 0],
  [0.42, 0.06],
  [0.36, 0.1],
  [0.16, 0.16],
  [0.09, 0.3],
  [0.08, 0.62],
  [0.14, 0.72],
  [0.3, 0.8],
  [0.46, 1],
  [0.56, 1.28],
  [0.6, 1.55],
  [0.62, 1.66],
  [0.58, 1.66],
  [0.54, 1.5],
  [0.5, 1.3],
  [0.4, 1.05],
  [0, 0.92],
];

/** A golden cup, two metres tall. */
function maakBeker(env: THREE.Texture | null): THREE.Group {
  const gold = new THREE.MeshPhysicalMaterial({
    color: 0xffc94a,
    emissive: 0x6a3c00,
    emissiveIntensity: 0.5,
    metalness: 1,
    roughness: 0.16,
    clearcoat: 1,
    clearcoatRoughness: 0.05,
    envMap: env,
    envMapIntensity: 1.6,
    side: THREE.DoubleSide,
  });
  const black = new THREE.MeshPhysicalMaterial({
    color: 0x15161a,
    metalness: 0.3,
    roughness: 0.3,
    clearcoat: 1,
    envMap: env,
  });
  const cup = new THREE.Group();
  const handle = (side: number, turn: number): THREE.BufferGeometry =>
    new THREE.TorusGeometry(0.28, 0.045, 10, 28, 1.1 * Math.PI)
      .rotateZ(turn * Math.PI)
      .translate(0.6 * side, 1.25, 0);
  const golden = mergeGeometries([
    new THREE.LatheGeometry(
      CUP.map(([r, y]) => new THREE.Vector2(r, y)),
      48,
    ),
    handle(1, -0.55),
    handle(-1, 0.45),
    new THREE.CylinderGeometry(0.52, 0.52, 0.06, 40).translate(0, -0.33, 0),
  ]);
  const foot = new THREE.CylinderGeometry(0.5, 0.56, 0.32, 40).translate(0, -0.16, 0);
  cup.add(new THREE.Mesh(golden, gold), new THREE.Mesh(foot, black));
  return cup;
}

const SHIRTS = ['#ff6a10', '#1d4ed8', '#ffffff', '#d61f26', '#16a34a', '#f5c518', '#9333ea'].map(
  (hex) => new THREE.Color(hex).toArray() as [number, number, number],
);

/**
 * Where people clap, in rows that rise: from where on, how far apart, how high the lowest stands and by
 * how much each is higher (m). Those to the sides stand between the blocks and the guardrail. Of those
 * behind the wall one sees who looks over it, so nobody stands lower.
 */
const BESIDE = { rows: 5, from: 8.85, apart: 0.62, low: 0, rise: 0.34, z: [-2.2, 10.4] } as const;
const BEHIND = { rows: 3, from: 3.7, apart: 0.75, low: 3.45, rise: 0.5, half: 8.4 } as const;
/** Between two people in a row (m). */
const ELBOWS = { beside: 1.12, behind: 0.78 };

const rowsOf = (stand: typeof BESIDE | typeof BEHIND): { at: number; y: number }[] =>
  Array.from({ length: stand.rows }, (_, row) => ({
    at: stand.from + stand.apart * row,
    y: stand.low + stand.rise * row,
  }));

function people(): CrowdPerson[] {
  const r = rng(9911);
  const list: CrowdPerson[] = [];
  const add = (x: number, y: number, z: number): void => {
    const turn = Math.atan2(-x, 1.2 - z) + 0.3 * (r() - 0.5);
    const person = gk184Persoon(r, x, y, z, turn);
    if (r() < 0.65) person.kleur.kleding = SHIRTS[Math.floor(r() * SHIRTS.length)];
    list.push(person);
  };
  for (const side of [-1, 1])
    for (const [row, { at, y }] of rowsOf(BESIDE).entries())
      for (let z = BESIDE.z[0] + 0.5 * (row % 2); z < BESIDE.z[1]; z += ELBOWS.beside)
        add(side * (at + 0.12 * r()), y, z + 0.3 * (r() - 0.5));
  for (const [row, { at, y }] of rowsOf(BEHIND).entries())
    for (let x = 0.35 * (row % 2) - BEHIND.half; x <= BEHIND.half; x += ELBOWS.behind)
      add(x + 0.2 * (r() - 0.5), y, -at - 0.12 * r());
  return kwaliteit() === 'laag' ? list.filter((_, nr) => nr % 2 === 0) : list;
}

/** The steps on which they stand. */
function steps(): THREE.BufferGeometry {
  const list: THREE.BufferGeometry[] = [];
  const [z0, z1] = [BESIDE.z[0] - 0.5, BESIDE.z[1] + 0.4];
  for (const { at, y } of rowsOf(BESIDE).slice(1))
    for (const side of [-1, 1])
      list.push(
        new THREE.BoxGeometry(BESIDE.apart, y, z1 - z0).translate(side * at, y / 2, (z0 + z1) / 2),
      );
  for (const { at, y } of rowsOf(BEHIND))
    list.push(
      new THREE.BoxGeometry(2 * BEHIND.half + 0.6, y, BEHIND.apart).translate(0, y / 2, -at),
    );
  return mergeGeometries(list);
}

/** The same as the game's own figures, where there are no models of people. */
function plainPeople(e: Engine): THREE.Mesh {
  const m = leegMesh();
  const r = rng(77);
  for (const { x, y, z, scale, kleur } of people())
    standingPerson(m, {
      x,
      y,
      z,
      lengte: scale,
      sweater: kleur.kleding,
      broek: kleur.broek,
      huid: kleur.huid,
      haar: r(),
      arm: r() < 0.7,
      cap: r() < 0.2,
    });
  return e.mesh(m);
}

const point = new THREE.Vector3();

interface StagePlace {
  at: Vec3;
  /** direction of the road, and whether the camera stands farther along it (1) or before it (-1) */
  heading: number;
  ahead: 1 | -1;
}

/** Where there is room for it: it looks to the side from which the sun lights it. */
function stagePlace({ kind, path, theme: { sunDir } }: RaceState): StagePlace {
  const lit = (heading: number): 1 | -1 =>
    Math.cos(heading) * sunDir[0] + Math.sin(heading) * sunDir[2] > 0 ? 1 : -1;
  if (!kind.has.laps) {
    const end: TrackSpot = { p: [0, 0, 0], vooruit: [1, 0, 0], op: [0, 1, 0] };
    kind.spot(path, path.totalLength - 1, 0, 0, end);
    const [fx, , fz] = end.vooruit;
    const heading = Math.atan2(fz, fx);
    const ahead = lit(heading);
    const far = PLAZA - ahead * OFF_MIDDLE;
    return { at: [end.p[0] + fx * far, end.p[1], end.p[2] + fz * far], heading, ahead };
  }
  const ahead = lit(sampleAt(path, GATE).heading);
  const { x, y, z, heading } = sampleAt(path, GATE + ahead * BEFORE_GATE);
  return { at: [x, y, z], heading, ahead };
}

/** Builds the stage, out of sight, with the cars of the race itself. */
export function buildPodium(race: RaceState, e: Engine): Podium {
  const group = new THREE.Group();
  const env = e.envRT?.texture ?? null;
  const { at, heading, ahead } = stagePlace(race);
  group.position.set(at[0], at[1] + 0.02, at[2]);
  // +z along the road, toward the camera.
  group.rotation.y = Math.atan2(ahead * Math.cos(heading), ahead * Math.sin(heading));

  const night = race.theme.sterren > 0.3;
  const dark = new THREE.MeshStandardMaterial({
    color: 0x161b24,
    roughness: 0.3,
    metalness: 0.5,
    envMap: env,
    emissive: 0x10141c,
    emissiveIntensity: night ? 1.2 : 0.3,
  });
  const glow = new THREE.MeshBasicMaterial({
    color: new THREE.Color(0xff6a10).multiplyScalar(1.6),
  });
  const box = (w: number, h: number, d: number, x: number, y: number, z: number) =>
    new THREE.BoxGeometry(w, h, d).translate(x, y, z);
  const add = (geo: THREE.BufferGeometry, material: THREE.Material, shadow = false): void => {
    const mesh = new THREE.Mesh(geo, material);
    mesh.castShadow = shadow;
    mesh.receiveShadow = material !== glow;
    group.add(mesh);
  };
  /** Shines by itself, more by night. */
  const board = (map: THREE.Texture, day: number, dark: number): THREE.Material =>
    new THREE.MeshStandardMaterial({
      map,
      emissiveMap: map,
      emissive: 0xffffff,
      emissiveIntensity: night ? dark : day,
      roughness: 0.5,
    });
  const blocks = PLEKKEN.map(({ x, h }) => box(5.2, h, 3.6, x, h / 2, 0));
  add(mergeGeometries([...blocks, box(17.6, 4.6, 0.3, 0, 2.3, -2.9)]), dark, true);
  add(steps(), new THREE.MeshStandardMaterial({ color: 0x2b3342, roughness: 0.7 }));
  add(
    mergeGeometries(
      PLEKKEN.flatMap(({ x, h }) => [
        box(5.24, 0.08, 0.08, x, h, 1.86),
        box(5.4, 0.1, 3.8, x, 0.05, 0),
      ]),
    ),
    glow,
  );
  add(
    mergeColoured(
      PLEKKEN.map(({ x, h }, nr) => ({
        geo: box(5.3, 0.16, 3.7, x, h + 0.08, 0),
        colour: METALS[nr],
      })),
    ),
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      metalness: 0.9,
      roughness: 0.25,
      envMap: env,
    }),
  );
  const faces = PLEKKEN.map(({ x, h }, nr) => {
    const face = new THREE.PlaneGeometry(5.2, h).translate(x, h / 2, 1.805);
    const { uv } = face.attributes;
    for (let k = 0; k < uv.count; k++) uv.setX(k, (uv.getX(k) + nr) / PLEKKEN.length);
    return face;
  });
  add(mergeGeometries(faces), board(digits(), 0.25, 0.7));
  add(new THREE.PlaneGeometry(17.6, 4.6).translate(0, 2.3, -2.745), board(wall(), 0.35, 0.75));

  const cup = maakBeker(env);
  cup.position.set(0, 5.4, 1.2);
  cup.scale.setScalar(1.15);
  const halo = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: zachteGloed(),
      color: 0xffc04a,
      blending: THREE.AdditiveBlending,
      opacity: 0.5,
      depthWrite: false,
      fog: false,
    }),
  );
  halo.position.set(0, 6.3, 1.2);
  halo.scale.setScalar(7);
  group.add(cup, halo);
  group.visible = false;
  e.scene.add(group);

  const cars = volgorde(race).slice(0, PLEKKEN.length);
  return { group, cup, cars, strike: () => {} };
}

/** Brings the people who clap, out of sight too. */
export function inviteCrowd({ group }: Podium, e: Engine): void {
  if (!peopleExist()) {
    group.add(plainPeople(e));
    return;
  }
  // They stand in the world itself.
  group.updateMatrixWorld(true);
  const list = people().map((p) => {
    point.set(p.x, p.y, p.z).applyMatrix4(group.matrixWorld);
    return { ...p, x: point.x, y: point.y, z: point.z, rot: p.rot + group.rotation.y };
  });
  const crowd = showCrowd(e.raceGroup, list, []);
  crowd.visible = false;
  group.userData.crowd = crowd;
}

/** Things that fly, lie, stand and hang over the road of a race, but not at its end. */
const ROAD_THINGS = new Set(['items', 'devil stones', 'storm', PAPER_FLAGS]);

/** Shows the stage: the cars go onto their blocks, and whatever is in the way leaves. */
export function showPodium(p: Podium, race: RaceState, e: Engine): void {
  const { group, cars } = p;
  const hidden: THREE.Object3D[] = [];
  const hide = (o: THREE.Object3D | undefined): void => {
    if (!o?.visible) return;
    o.visible = false;
    hidden.push(o);
  };
  e.raceGroup.traverse((o) => {
    if (ROAD_THINGS.has(o.name)) hide(o);
  });
  for (const car of race.cars) if (!cars.includes(car)) hide(car.group ?? undefined);
  group.visible = true;
  const crowd: unknown = group.userData.crowd;
  if (crowd instanceof THREE.Object3D) crowd.visible = true;
  group.updateMatrixWorld(true);
  const before = cars.map(({ group: car }) =>
    car
      ? {
          car,
          position: car.position.clone(),
          turn: car.quaternion.clone(),
          scale: car.scale.clone(),
        }
      : null,
  );
  cars.forEach(({ group: car, model, type }, nr) => {
    if (!car) return;
    if (model) showNear(model);
    const { x, h } = PLEKKEN[nr];
    car.position.set(x, h + 0.17, 0.1).applyMatrix4(group.matrixWorld);
    car.rotation.set(0, group.rotation.y + TURNS[nr], 0);
    car.scale.setScalar(SMALL[type] ?? 0.86);
    car.visible = true;
    car.updateMatrixWorld(true);
  });
  p.strike = () => {
    for (const o of hidden) o.visible = true;
    for (const b of before) {
      if (!b) continue;
      b.car.position.copy(b.position);
      b.car.quaternion.copy(b.turn);
      b.car.scale.copy(b.scale);
    }
    if (crowd instanceof THREE.Object3D) crowd.visible = false;
  };
}
