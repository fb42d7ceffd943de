/** What one sees of a loop: asphalt between walls with light strips, on a thick deck of concrete. */
import * as THREE from 'three';
import { mixc, smooth01, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { geometry } from '../../core/shapes/geometry';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import type { TrackPath } from '../../track/model/types';
import { gk175Tab, LOOP_BAAN, type LoopElement, loopFrame } from './loop';
import {
  type Across,
  type AcrossPoint,
  layAsphalt,
  layStrip,
  lightMat,
  paintedMat,
  pointAcross,
  shining,
  tint,
  toward,
} from './strips';

const HALF = LOOP_BAAN / 2;
const KERB = 0.45;
const WALL = { thick: 0.4, high: 1.05 };
const DECK = 1.15;

/**
 * Near the ground the way in and the way out pass close by each other: there the side between them is
 * this much narrower, and its wall only begins higher up (m above the road).
 */
const NARROWER = 0.8;
const BESIDE = { from: 2, to: 9 };
const WALL_FROM = { from: 5.5, to: 9 };

const WHITE: Vec3 = [0.9, 0.9, 0.88];
const RED: Vec3 = [0.72, 0.03, 0.03];
const CONCRETE: Vec3 = [0.56, 0.58, 0.62];
const SEAM: Vec3 = [0.34, 0.37, 0.42];
const DARK: Vec3 = [0.03, 0.035, 0.05];

/** One side of the loop's road at a place: 1 is the driver's left. */
interface Edge {
  /** where the road ends (m) and how high its wall is */
  half: number;
  wall: number;
}

interface Place extends Across {
  edges: readonly [Edge, Edge];
}

const SIDES = [-1, 1] as const;

function placesOf(path: TrackPath, lp: LoopElement, pieces: number): Place[] {
  const ground = loopFrame(path, lp, 0).p[1];
  return Array.from({ length: pieces + 1 }, (_, i) => {
    const { p, n, right } = loopFrame(path, lp, (2 * Math.PI * i) / pieces);
    const high = p[1] - ground;
    // The way in has the way out on its left.
    const between = i < pieces / 2 ? 1 : -1;
    const edge = (side: number): Edge =>
      side === between
        ? {
            half: HALF - NARROWER * (1 - smooth01(BESIDE.from, BESIDE.to, high)),
            wall: WALL.high * smooth01(WALL_FROM.from, WALL_FROM.to, high),
          }
        : { half: HALF, wall: WALL.high };
    return { p, n, side: right, edges: [edge(-1), edge(1)] };
  });
}

/** Every so many metres the next of two. */
const turns = (s: number, every: number): boolean => Math.floor(s / every) % 2 === 1;

function laySide(
  solid: MeshData,
  light: MeshData,
  a: Place,
  b: Place,
  k: 0 | 1,
  s: number,
  colour: Vec3,
): void {
  const side = SIDES[k];
  const [ea, eb] = [a.edges[k], b.edges[k]];
  const both = (
    m: MeshData,
    cut: (e: Edge) => readonly [AcrossPoint, AcrossPoint],
    face: AcrossPoint,
    c: Vec3,
  ): void => layStrip(m, a, b, cut(ea), face, c, cut(eb));
  const across = (
    e: Edge,
    from: number,
    to: number,
    h0: number,
    h1 = h0,
  ): readonly [AcrossPoint, AcrossPoint] => [
    [side * (e.half + from), h0],
    [side * (e.half + to), h1],
  ];
  both(solid, (e) => across(e, -0.8, -0.6, 0.035), [0, 1], WHITE);
  both(solid, (e) => across(e, -KERB, 0, 0.04, 0.07), [0, 1], turns(s, 1.6) ? RED : WHITE);
  const panel = s % 9 < 1.2 ? SEAM : turns(s, 4.5) ? colour : CONCRETE;
  both(solid, (e) => across(e, WALL.thick, WALL.thick, e.wall, -DECK), [side, 0], panel);
  both(solid, (e) => across(e, 0, WALL.thick, e.wall), [0, 1], DARK);
  if (ea.wall === 0 && eb.wall === 0) return;
  both(solid, (e) => across(e, 0, 0, 0, e.wall), [-side, 0], turns(s, 3) ? colour : WHITE);
  both(
    light,
    (e) => across(e, 0.02, 0.14, e.wall - 0.02, e.wall + 0.04),
    [0, 1],
    shining(colour, 1.5, 0.1),
  );
}

function layUnderside(m: MeshData, a: Place, b: Place, s: number): void {
  const edges = ({ edges: [right, left] }: Place): readonly [AcrossPoint, AcrossPoint] => [
    [-right.half - WALL.thick, -DECK],
    [left.half + WALL.thick, -DECK],
  ];
  layStrip(m, a, b, edges(a), [0, -1], s % 6 < 0.6 ? SEAM : CONCRETE, edges(b));
  const band: readonly [AcrossPoint, AcrossPoint] = [
    [-1.2, -DECK - 0.01],
    [1.2, -DECK - 0.01],
  ];
  layStrip(m, a, b, band, [0, -1], DARK);
}

/** A loop in the colour of its track, added to a group. It stands on the road of any path. */
export function bouwLooping(
  groep: THREE.Object3D,
  path: TrackPath,
  lp: LoopElement,
  kleur: THREE.ColorRepresentation,
): void {
  const pieces = kwaliteit() === 'laag' ? 90 : 200;
  const places = placesOf(path, lp, pieces);
  const step = gk175Tab(lp).S / pieces;
  const colour = mixc(tint(kleur), DARK, 0.1);
  const solid = leegMesh();
  const light = leegMesh();
  for (let i = 0; i < pieces; i++) {
    const [a, b] = [places[i], places[i + 1]];
    laySide(solid, light, a, b, 0, i * step, colour);
    laySide(solid, light, a, b, 1, i * step, colour);
    layUnderside(solid, a, b, i * step);
  }
  // Both ends are closed, so that one doesn't look into the deck.
  for (const [place, forward] of [
    [places[0], -1],
    [places[pieces], 1],
  ] as const) {
    const { p, edges } = place;
    const cuts: readonly [AcrossPoint, AcrossPoint] = [
      [-edges[0].half - WALL.thick, 0],
      [edges[1].half + WALL.thick, 0],
    ];
    const low: Across = { ...place, p: pointAcross(place, [0, -DECK]) };
    const ahead = toward({ ...place, p }, 0, 1);
    layStrip(solid, place, low, cuts, [0, forward * ahead[1]], CONCRETE);
  }
  const road = layAsphalt(places, step, ({ edges: [right, left] }) => [
    KERB - right.half,
    left.half - KERB,
  ]);
  const structure = new THREE.Mesh(geometry(solid), paintedMat());
  const strips = new THREE.Mesh(geometry(light), lightMat());
  structure.castShadow = true;
  structure.receiveShadow = true;
  groep.add(road, structure, strips);
}
