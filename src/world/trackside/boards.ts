/** Boards beside the road: those of the brands, and those that count down to a bend. */

import * as THREE from 'three';
import { merkTekst } from '../../core/base/brand';
import { __t } from '../../core/base/text';
import type { Engine } from '../../core/picture/engine';
import { canvasTex, type Painter } from '../../core/shapes/canvas';
import { instances } from '../../core/shapes/geometry';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { plaatsAfstandsborden } from '../../track/road/structures';
import { staaf } from '../base/shapes';
import type { World } from '../base/types';

const LETTER = '"Plus Jakarta Sans", Arial, sans-serif';
const ORANGE = '#ff6600';
/** Face of a board, and where it hangs (m). */
const WIDTH = 6.4;
const HEIGHT = 1.6;
const MIDDLE = 1.8;
const IN_FRONT = 0.07;

type BoardKind = 0 | 1 | 2;

const BOARD_DRAWINGS: Record<BoardKind, Painter> = {
  0: (ctx, w, h) => {
    const g = ctx.createLinearGradient(0, 0, w, 0);
    g.addColorStop(0, ORANGE);
    g.addColorStop(1, '#ff9a3d');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = 'rgba(255,255,255,0.12)';
    for (let k = 0; k < 8; k += 2) {
      ctx.beginPath();
      ctx.moveTo(600 + 60 * k, 0);
      ctx.lineTo(660 + 60 * k, 0);
      ctx.lineTo(560 + 60 * k, h);
      ctx.lineTo(500 + 60 * k, h);
      ctx.fill();
    }
    for (let i = 0; i < 4; i++) {
      for (let j = 0; j < 3; j++) {
        ctx.fillStyle = (i + j) % 2 ? '#111' : '#fff';
        ctx.fillRect(60 + 34 * i, 70 + 34 * j, 34, 34);
      }
    }
    ctx.fillStyle = '#fff';
    ctx.font = `900 130px ${LETTER}`;
    merkTekst(ctx, 'Mervald', 230, 126);
  },
  1: (ctx, w, h) => {
    ctx.fillStyle = '#0f172a';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = ORANGE;
    ctx.fillRect(0, h - 26, w, 26);
    ctx.font = `900 120px ${LETTER}`;
    ctx.fillText('VALD GT', 60, 112, 470);
    ctx.fillStyle = '#e5e7eb';
    ctx.font = `700 54px ${LETTER}`;
    ctx.fillText(__t('elke maand prijzen'), 560, 112, w - 600);
  },
  2: (ctx, w, h) => {
    ctx.fillStyle = '#f8fafc';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = ORANGE;
    ctx.fillRect(0, 0, 36, h);
    ctx.fillRect(w - 36, 0, 36, h);
    ctx.fillStyle = '#0f172a';
    ctx.font = `900 92px ${LETTER}`;
    ctx.fillText(__t('Rijd je snelste ronde'), 80, 100, w - 160);
    ctx.fillStyle = ORANGE;
    ctx.font = `800 56px ${LETTER}`;
    merkTekst(ctx, 'Mervald GT', 80, 182);
  },
};

/** Made at the first board of a kind, in the language and brand of that moment, for the whole visit. */
const merkTex: Partial<Record<BoardKind, THREE.Material>> = {};

function merkTextuur(kind: BoardKind): THREE.Material {
  const made = merkTex[kind];
  if (made) return made;
  const map = canvasTex(1024, 240, (ctx, w, h) => {
    ctx.textBaseline = 'middle';
    ctx.textAlign = 'left';
    BOARD_DRAWINGS[kind](ctx, w, h);
  });
  map.anisotropy = 8;
  return (merkTex[kind] = shareMaterial(
    new THREE.MeshStandardMaterial({ map, roughness: 0.55, metalness: 0 }),
  ));
}

export function bordFrame(): MeshData {
  const m = leegMesh();
  const post = [0.3, 0.3, 0.33] as const;
  for (const x of [-3.03, 3.03]) {
    doos(m, x - 0.075, -1.5, -0.08, x + 0.075, 2.6, 0.08, [...post]);
    staaf(m, [x, 1.6, 0.06], [x, -0.4, 1], 0.05, 0.05, 5, [...post]);
  }
  doos(m, -3.25, 0.95, -0.06, 3.25, 2.65, 0.06, [0.18, 0.18, 0.2]);
  return m;
}

/** The printed faces of one board: the front and, turned round, the back. */
function boardFaces(): THREE.BufferGeometry {
  const g = new THREE.BufferGeometry();
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const i: number[] = [];
  for (const f of [1, -1]) {
    const s = p.length / 3;
    for (const [u, v] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      p.push((u - 0.5) * WIDTH * f, MIDDLE + (v - 0.5) * HEIGHT, IN_FRONT * f);
      n.push(0, 0, f);
      uv.push(u, v);
    }
    i.push(s, s + 1, s + 2, s, s + 2, s + 3);
  }
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(i);
  return g;
}

/** Brand boards beside the road; list k holds the spots of kind k. */
function plaatsMerkborden(
  engine: Engine,
  group: THREE.Object3D,
  lists: readonly [MeshInstance[], MeshInstance[], MeshInstance[]],
): void {
  const all = lists.flat();
  if (all.length === 0) return;
  const frames = engine.instanced(bordFrame(), all);
  frames.computeBoundingSphere();
  group.add(frames);
  const geo = boardFaces();
  for (const kind of [0, 1, 2] as const) {
    const places = lists[kind];
    if (places.length === 0) continue;
    const o = instances(
      geo,
      merkTextuur(kind),
      places.map((k) => ({ ...k, tint: undefined })),
    );
    o.computeBoundingSphere();
    group.add(o);
  }
}

/** A board keeps so much to others beside and before it (m). */
const ROOM = 0.7;

/** It hides a wall that stands so far behind it (m). */
const BEFORE = 30;

/** Whether a brand board finds free ground from end to end, and neither another board nor writing there. */
export function boardFits(
  { room, common }: Pick<World, 'room' | 'common'>,
  { x, z, rot = 0 }: MeshInstance,
): boolean {
  const ends = [-1, -0.5, 0, 0.5, 1].map((f) => ({
    x: x + (f * Math.cos(rot) * WIDTH) / 2,
    z: z - (f * Math.sin(rot) * WIDTH) / 2,
  }));
  return (
    ends.every((p) => room.isFree(p, ROOM)) &&
    common.boards.flat().every((p) => Math.hypot(p.x - x, p.z - z) > WIDTH + ROOM) &&
    !common.walls.some(({ wide, ...wall }) => {
      const [c, s] = [Math.cos(wall.rot ?? 0), Math.sin(wall.rot ?? 0)];
      const [dx, dz] = [x - wall.x, z - wall.z];
      const ahead = dx * s + dz * c;
      return ahead > 0 && ahead < BEFORE && Math.abs(dx * c - dz * s) < (wide + WIDTH) / 2;
    })
  );
}

/** Draws the brand boards of all parts. */
export const placeBrandBoards = ({ engine, groep, common }: World): void =>
  plaatsMerkborden(engine, groep, common.boards);

export const placeDistanceBoards = ({ groep, path }: World): void =>
  plaatsAfstandsborden(groep, path);
