/**
 * What every festivity is made of besides flags: free spots along a road, athletes, people in the
 * colours of a club, and a way to keep the haze off what stands far away.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { geometry, instances } from '../../core/shapes/geometry';
import { fitText } from '../../core/shapes/lettering';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Landscape, TrackPath } from '../../track/model/types';
import type { Side } from '../base/beside';
import type { Person } from '../base/standing';
import { gk184Publiek } from '../models/crowd';
import { gk184Persoon } from '../models/people';
import { gk189Slingers, type LineEnd } from './bunting';
import { gk216BaanAf } from './straights';

/** A spot along the road. */
export interface PartySpot {
  x: number;
  y: number;
  z: number;
  /** 1 is the driver's left */
  kant: Side;
  /** the road's sample beside it */
  i: number;
  /** where a cloth points that hangs along the road, from +x toward +z (rad) */
  wind: number;
  /** turns a thing's +z toward the road (rad) */
  kijk: number;
}

interface AlongOptions {
  /** on both sides at once, not by turns */
  beide?: boolean;
  /** the first sample */
  start?: number;
  /** the height of the ground, where that isn't the landscape's */
  grond?: (x: number, z: number) => number;
  /** the most that the ground differs from the road (m) */
  hoogteMax?: number;
}

/** Another stretch of road may come so much nearer than the offset (m). */
const NEARER = 1.5;

/** Free spots so many metres from the middle of the road, one every `step` metres. */
export function gk217Langs(
  path: TrackPath,
  L: Landscape | null,
  offset: number,
  step: number,
  { beide = false, start = 0, grond, hoogteMax = 6 }: AlongOptions = {},
): PartySpot[] {
  const { samples, totalLength } = path;
  const every = Math.max(1, Math.round((step * samples.length) / totalLength));
  const height = grond ?? L?.floor ?? ((x, z) => L?.hoogte(x, z).y ?? Number.NaN);
  const spots: PartySpot[] = [];
  for (let i = start; i < samples.length; i += every) {
    const s = samples[i];
    const [rx, , rz] = s.right;
    const turn: Side = Math.floor(i / every) % 2 ? 1 : -1;
    for (const kant of beide ? ([1, -1] as const) : [turn]) {
      const x = s.x + rx * kant * offset;
      const z = s.z + rz * kant * offset;
      if (gk216BaanAf(path, x, z) < offset - NEARER) continue;
      const ground = height(x, z);
      const y = Number.isNaN(ground) ? s.y : ground;
      if (Math.abs(y - s.y) > hoogteMax) continue;
      spots.push({
        x,
        y,
        z,
        kant,
        i,
        wind: Math.atan2(-kant * rz, -kant * rx) + Math.PI / 2,
        kijk: Math.atan2(s.x - x, s.z - z),
      });
    }
  }
  return spots;
}

/** Poles farther apart than this have no line between them (m), and it hangs so far under their tops. */
const LINE_MOST = 70;
const LINE_UNDER = 2.6;
/** A line keeps this far from the middle of every road (m), at so many points along it. */
const LINE_CLEAR = ROAD_EDGE + 4;
const LINE_POINTS = 8;

/** Garlands from pole to pole along each side of the road, never across it. */
export function gk217Slingers(
  group: THREE.Object3D,
  path: TrackPath,
  spots: readonly PartySpot[],
  pole: number,
  colours?: readonly THREE.ColorRepresentation[],
): void {
  const last = new Map<Side, PartySpot>();
  const ends: LineEnd[] = [];
  const top = ({ x, y, z }: PartySpot): LineEnd => [x, y + pole - LINE_UNDER, z, pole - LINE_UNDER];
  const isClear = (a: PartySpot, b: PartySpot): boolean =>
    Array.from({ length: LINE_POINTS + 1 }, (_, k) => k / LINE_POINTS).every(
      (t) => gk216BaanAf(path, a.x + (b.x - a.x) * t, a.z + (b.z - a.z) * t) >= LINE_CLEAR,
    );
  for (const spot of spots) {
    const before = last.get(spot.kant);
    last.set(spot.kant, spot);
    if (!before || Math.hypot(spot.x - before.x, spot.z - before.z) >= LINE_MOST) continue;
    if (isClear(before, spot)) ends.push(top(before), top(spot));
  }
  gk189Slingers(group, ends, colours?.[0], colours);
}

/** Someone at sports; `kleur` is his shirt, and with `ren` he runs about. */
export interface Athlete extends MeshInstance {
  kleur?: THREE.ColorRepresentation;
  ren?: boolean;
}

const SKIN: Vec3 = [0.78, 0.56, 0.42];

let figures: THREE.MeshLambertMaterial | null = null;

/** What is white on a figure takes the colour of its copy; skin and hair keep their own. */
function figureMaterial(): THREE.MeshLambertMaterial {
  if (figures) return figures;
  const m = shareMaterial(new THREE.MeshLambertMaterial({ vertexColors: true }));
  m.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace(
      '#include <color_vertex>',
      'vColor.rgb = color.g > 0.95 ? instanceColor.rgb : color.rgb;',
    );
  };
  m.customProgramCacheKey = () => 'athletes';
  figures = m;
  return m;
}

/** A figure in a white shirt. */
function athlete(shorts: Vec3): MeshData {
  const m = leegMesh();
  const white: Vec3 = [1, 1, 1];
  doos(m, -0.17, 0, -0.08, -0.04, 0.8, 0.08, SKIN);
  doos(m, 0.04, 0, -0.08, 0.17, 0.8, 0.08, SKIN);
  doos(m, -0.2, 0.78, -0.11, 0.2, 1.05, 0.11, shorts);
  doos(m, -0.22, 1.05, -0.12, 0.22, 1.5, 0.12, white);
  doos(m, -0.32, 1, -0.06, -0.22, 1.45, 0.06, white);
  doos(m, 0.22, 1, -0.06, 0.32, 1.45, 0.06, white);
  doos(m, -0.1, 1.5, -0.1, 0.1, 1.75, 0.1, SKIN);
  doos(m, -0.11, 1.72, -0.11, 0.11, 1.8, 0.11, [0.12, 0.08, 0.05]);
  return m;
}

/** Athletes, all in one draw; null without any. */
export function gk217Sporters(
  group: THREE.Object3D,
  list: readonly Athlete[],
  shirt: THREE.ColorRepresentation = 0xffffff,
  shorts: Vec3 = [0.1, 0.2, 0.6],
): THREE.InstancedMesh | null {
  if (list.length === 0) return null;
  const copies = list.map(({ kleur, ...k }): MeshInstance => {
    const { r, g, b } = new THREE.Color(kleur ?? shirt);
    return { ...k, tint: [r, g, b] };
  });
  const o = instances(geometry(athlete(shorts)), figureMaterial(), copies);
  // Runners stay within a few metres.
  o.computeBoundingSphere();
  if (o.boundingSphere) o.boundingSphere.radius += 4;
  group.add(o);
  if (!list.some(({ ren }) => ren)) return o;
  const pose = new THREE.Object3D();
  let last = -1;
  decorAnim.push(function runners(t) {
    const tick = Math.floor(20 * t);
    if (tick === last) return;
    last = tick;
    list.forEach(({ x, y, z, rot = 0, scale = 1, ren }, i) => {
      if (!ren) return;
      const f = 2 * t + i;
      pose.position.set(
        x + 3 * Math.sin(0.7 * f),
        y + 0.08 * Math.abs(Math.sin(6 * f)),
        z + 2 * Math.cos(0.5 * f),
      );
      // They look where they run.
      pose.rotation.y = rot + Math.atan2(2.1 * Math.cos(0.7 * f), -Math.sin(0.5 * f));
      pose.scale.setScalar(scale);
      pose.updateMatrix();
      o.setMatrixAt(i, pose.matrix);
    });
    o.instanceMatrix.needsUpdate = true;
  });
  return o;
}

/** Someone of a crowd, who with this chance wears one of the colours. */
export function gk217Persoon(
  r: () => number,
  [x, y, z]: Readonly<Vec3>,
  turn: number,
  colours: readonly THREE.ColorRepresentation[] = [],
  chance = 0.6,
): Person {
  const person = gk184Persoon(r, x, y, z, turn);
  if (colours.length > 0 && r() < chance) {
    const { r: red, g, b } = new THREE.Color(colours[Math.floor(r() * colours.length)]);
    person.kleur.kleding = [red, g, b];
  }
  return person;
}

/** People from the models, who clap or just stand. */
export const gk217Mensen = (
  group: THREE.Object3D,
  list: readonly Person[],
  cheer: boolean,
): THREE.Group => gk184Publiek(group, list, cheer);

/** One line of text on a board. */
export const gk217Tekst = (
  text: string,
  ground: string,
  colour: string,
  wide = 1024,
  high = 128,
): THREE.CanvasTexture =>
  canvasTex(wide, high, (ctx) => {
    ctx.fillStyle = ground;
    ctx.fillRect(0, 0, wide, high);
    ctx.fillStyle = colour;
    fitText(ctx, text, Math.round(0.62 * high), 0.94 * wide, 'italic');
    ctx.fillText(text, wide / 2, high / 2 + 4);
  });

/** Whether festivities build less. */
export const gk217Licht = (): boolean => kwaliteit() === 'laag';
