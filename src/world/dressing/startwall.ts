/**
 * A wall of arches before the hill that rises right beside the start of a town circuit, where another
 * stretch runs high above it.
 */
import * as THREE from 'three';
import { canvasTex, type Painter } from '../../core/shapes/canvas';
import { STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import { ROAD_SIDES, type Side } from '../base/beside';
import { isDusk } from '../base/light';
import type { Build, World } from '../base/types';
import { GK191_POORT_D, REACH } from './gate';
import { onVerge } from './spots';

/** The stretch that is looked at, in samples from the line. */
const FROM = -16;
const TO = 22;
/** It begins behind the rail and ends before the houses of the next street (m from the middle). */
const NEAREST = 13.5;
const FARTHEST = 34;
/** It stands where the ground rises to this, and reaches up to the highest ground so far behind (m). */
const FOOT = 0.8;
const FEEL = 0.5;
const BEHIND = [3, 6, 9, 12] as const;
/** Its neighbours count too, so that it runs smoothly (samples). */
const AROUND = [-1, 0, 1] as const;
const PARAPET = 1.2;
/** It runs around the foot of the start gate (m along the road). */
const GATE_DEEP = 5;
/** What is lower than this needs none (m above the road). */
const LOWEST = 4;
/** Ground that each piece takes (radius, m). */
const ROOM = 2.5;

/** Width of a bay and height of the picture (m). */
const BAY = 11;
const HIGH = 24;
const ARCH = { wide: 7.6, high: 7.4 };
const DOORS = ['#a8412f', '#2f6f8a', '#8a6a1f', '#4d3f86'] as const;
const BAYS = DOORS.length;
/** Pixels to a metre. */
const SCALE = 1024 / (BAY * BAYS);

interface Piece {
  x: number;
  z: number;
  low: number;
  top: number;
}

/** The wall's course on one side of the road, or null where the ground lies level. */
function course(w: World, side: Side): Piece[] | null {
  const roadAt = (i: number): number => sampleAt(w.path, STEP * i).y;
  const height = (i: number, off: number): number => onVerge(w, i, side, off).y - roadAt(i);
  /** Where the hill begins. */
  const footAt = (i: number): number => {
    let off = NEAREST;
    while (off < FARTHEST && height(i, off + FEEL) < FOOT) off += FEEL;
    return off;
  };
  const pieces: (Piece | null)[] = [];
  for (let i = FROM; i <= TO; i++) {
    // Before what rises between two pieces, too.
    let off = Math.min(...AROUND.map((k) => footAt(i + k)));
    if (Math.abs(STEP * i - GK191_POORT_D) < GATE_DEEP) off = Math.max(off, REACH + 1);
    const hill = Math.max(
      ...AROUND.flatMap((k) => BEHIND.map((behind) => height(i + k, off + behind))),
    );
    const { x, y, z } = onVerge(w, i, side, off);
    const road = roadAt(i);
    pieces.push(
      hill < LOWEST ? null : { x, z, low: Math.min(y, road) - 2, top: road + hill + PARAPET },
    );
  }
  const first = pieces.findIndex((piece) => piece);
  const last = pieces.findLastIndex((piece) => piece);
  const run = pieces.slice(first, last + 1).filter((piece) => piece !== null);
  return run.length > 4 ? run : null;
}

/** Runs `paint` once for each bay, its lower left corner at 0, 0, in metres upward. */
const inBays =
  (paint: (c: CanvasRenderingContext2D, bay: number) => void): Painter =>
  (c, _, h) => {
    for (let bay = 0; bay < BAYS; bay++) {
      c.save();
      c.translate(bay * BAY * SCALE, h);
      c.scale(SCALE, -SCALE);
      paint(c, bay);
      c.restore();
    }
  };

function arch(c: CanvasRenderingContext2D, colour: string | CanvasGradient, grown = 0): void {
  const half = ARCH.wide / 2 + grown;
  const spring = ARCH.high - ARCH.wide / 2;
  c.fillStyle = colour;
  c.beginPath();
  c.moveTo(BAY / 2 - half, 0);
  c.lineTo(BAY / 2 - half, spring);
  c.arc(BAY / 2, spring, half, Math.PI, 0, true);
  c.lineTo(BAY / 2 + half, 0);
  c.fill();
}

/** A roller door, darker by a share. */
function door(c: CanvasRenderingContext2D, bay: number, dark: number): void {
  c.fillStyle = DOORS[bay];
  c.fillRect(BAY / 2 - 3, 0, 6, 3.6);
  c.fillStyle = `rgba(0,0,0,${dark})`;
  c.fillRect(BAY / 2 - 3, 0, 6, 3.6);
  c.fillStyle = 'rgba(0,0,0,0.3)';
  for (let y = 0.3; y < 3.5; y += 0.45) c.fillRect(BAY / 2 - 3, y, 6, 0.12);
}

/** Windows over a door: left, bottom, width and height within the arch (m). */
const PANES = [-2.6, -1.2, 0.2, 1.6].map((x) => [BAY / 2 + x, 4.1, 1.1, 1.5] as const);
const CORNICES = [8.8, 15.4] as const;

const stone = inBays((c, bay) => {
  c.fillStyle = '#8d8378';
  c.fillRect(0, 0, BAY, HIGH);
  // Courses of blocks, each row shifted by half a block.
  for (let row = 0; row * 0.8 < HIGH; row++) {
    for (let k = -1; k < 7; k++) {
      const shade = ((row * 7 + k * 13 + bay * 5) % 5) / 5;
      c.fillStyle = `rgba(${shade > 0.5 ? '255,240,215' : '40,32,30'},${0.05 + 0.12 * Math.abs(shade - 0.5)})`;
      c.fillRect(k * 1.7 + (row % 2) * 0.85, row * 0.8 + 0.05, 1.64, 0.74);
    }
  }
  c.fillStyle = '#a39a8d';
  c.fillRect(0, 0, 0.8, HIGH);
  c.fillRect(BAY - 0.8, 0, 0.8, HIGH);
  for (const y of CORNICES) c.fillRect(0, y, BAY, 0.7);
  arch(c, '#b8ad9c', 0.55);
  arch(c, '#2a2624');
  door(c, bay, 0);
});

const shine = inBays((c, bay) => {
  c.fillStyle = '#0b0d14';
  c.fillRect(0, 0, BAY, HIGH);
  const light = c.createLinearGradient(0, 0, 0, ARCH.high);
  light.addColorStop(0, '#3a2410');
  light.addColorStop(1, '#ffb45a');
  arch(c, light);
  door(c, bay, 0.45);
  c.fillStyle = '#ffe2a6';
  for (const pane of PANES) c.fillRect(...pane);
  // Tubes along the cornices, and lamps on the pilasters that shine up the stones.
  for (const [k, y] of CORNICES.entries()) {
    c.fillStyle = k ? '#22c8ee' : '#ff7a1a';
    c.fillRect(0, y + 0.2, BAY, 0.28);
  }
  for (const x of [0, BAY]) {
    for (const y of [9.8, 16.4]) {
      const glow = c.createRadialGradient(x, y, 0.1, x, y + 1.6, 4.2);
      glow.addColorStop(0, 'rgba(255,214,150,0.9)');
      glow.addColorStop(0.25, 'rgba(255,170,90,0.4)');
      glow.addColorStop(1, 'rgba(255,150,70,0)');
      c.fillStyle = glow;
      c.fillRect(0, y - 0.4, BAY, 6);
    }
  }
});

function draw({ theme, path }: World, pieces: readonly Piece[]): THREE.Mesh {
  const road = path.samples[0].y;
  const p: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  let along = 0;
  pieces.forEach(({ x, z, low, top }, k) => {
    if (k > 0) along += Math.hypot(x - pieces[k - 1].x, z - pieces[k - 1].z);
    p.push(x, low, z, x, top, z);
    for (const y of [low, top]) uv.push(along / (BAY * BAYS), (y - road) / HIGH);
    const a = 2 * k;
    if (k > 0) index.push(a - 2, a, a - 1, a, a + 1, a - 1);
  });
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  g.computeVertexNormals();
  const picture = (painter: Painter): THREE.Texture => {
    const map = canvasTex(1024, Math.round(HIGH * SCALE), painter);
    map.wrapS = THREE.RepeatWrapping;
    return map;
  };
  const look: THREE.MeshLambertMaterialParameters = { map: picture(stone), side: THREE.DoubleSide };
  if (isDusk(theme)) Object.assign(look, { emissive: '#ffffff', emissiveMap: picture(shine) });
  return new THREE.Mesh(g, new THREE.MeshLambertMaterial(look));
}

export function startWall(w: World): Build {
  const builds: Build[] = [];
  for (const side of ROAD_SIDES) {
    const pieces = course(w, side);
    if (!pieces) continue;
    for (const piece of pieces) w.room.claim(piece, ROOM);
    builds.push(() => w.groep.add(draw(w, pieces)));
  }
  return () => {
    for (const build of builds) build();
  };
}
