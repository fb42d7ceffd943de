/** People in clothes of their own, and lists of one kind of thing, from the models. */

import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import type { MeshInstance } from '../../core/shapes/mesh';
import type { StandingModel } from '../base/standing';
import { fitHeight, modelExists } from './merged';

type Role = 'kleding' | 'huid' | 'haar' | 'broek';

export interface CrowdPerson extends MeshInstance {
  rot: number;
  scale: number;
  /** which figure */
  k: number;
  kleur: Record<Role, Vec3>;
}

/** A thing of a list; without `k` its place tells which of the list's models it is. */
export interface Thing extends MeshInstance {
  k?: number;
  lean?: StandingModel['lean'];
}

export const GK184_MENSEN = ['man', 'vrouw_casual', 'vrouw_tank', 'vrouw_jurk', 'vrouw2'];

const linear = (hex: string): Vec3 => {
  const { r, g, b } = new THREE.Color(hex);
  return [r, g, b];
};
const palette = (text: string): readonly Vec3[] => text.split(' ').map((hex) => linear(`#${hex}`));

const PALETTES: Readonly<Record<Role, readonly Vec3[]>> = {
  kleding: palette(
    'ff6600 e11d48 2563eb facc15 16a34a f8fafc a855f7 06b6d4 f97316 ec4899 111827 dc2626',
  ),
  huid: palette('f1c7a5 e0ac85 c68863 8d5a3b 5c3a24 f6d5bd'),
  haar: palette('1c120c 3d2412 7a4a1f d8b46a 0d0d0d 9a3b1b'),
  broek: palette('1e3a8a 1f2937 0f172a 78716c 334155 1d4ed8'),
};
export const ROLES: readonly Role[] = ['kleding', 'huid', 'haar', 'broek'];

/** What a part of a figure is, by the name of its material. */
export function gk184Rol(material: string): Role | null {
  if (/shirt|dress|jacket/i.test(material)) return 'kleding';
  if (/skin/i.test(material)) return 'huid';
  if (/hair/i.test(material)) return 'haar';
  return /pants/i.test(material) ? 'broek' : null;
}

/** Draws one person; `shirt` is a colour that many of a crowd wear. */
export function gk184Persoon(
  r: () => number,
  x: number,
  y: number,
  z: number,
  rot: number,
  shirt?: Vec3,
): CrowdPerson {
  const pick = (role: Role): Vec3 => PALETTES[role][Math.floor(r() * PALETTES[role].length)];
  const kleding = r() < 0.18 && shirt ? shirt : pick('kleding');
  const scale = 0.92 + 0.14 * r();
  const k = Math.floor(r() * GK184_MENSEN.length);
  return {
    x,
    y,
    z,
    rot,
    scale,
    k,
    kleur: { kleding, huid: pick('huid'), haar: pick('haar'), broek: pick('broek') },
  };
}

/** People who were placed on a stand, as they are where the stand is. */
export function gk222PubliekVerzamel(
  people: readonly CrowdPerson[],
  { x, y, z, rot = 0 }: MeshInstance,
): CrowdPerson[] {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  return people.map((p) => ({
    ...p,
    x: x + c * p.x + s * p.z,
    y: y + p.y,
    z: z + c * p.z - s * p.x,
    rot: p.rot + rot,
  }));
}

/** Whether there are models of people. */
export const peopleExist = (): boolean => modelExists('m_man_staan');

/** Models that each thing of a list becomes, `height` metres high at scale 1. */
export function asModels(
  keys: readonly string[],
  list: readonly Thing[],
  height: number | ((key: string) => number),
  shadow = true,
): StandingModel[] {
  return list.flatMap((thing, i) => {
    const nr = thing.k ?? 7 * i + Math.floor(Math.abs(13 * thing.x + 7 * thing.z));
    const key = keys[nr % keys.length];
    if (!key || !modelExists(key)) return [];
    const { scale } = fitHeight(key, typeof height === 'number' ? height : height(key));
    return { ...thing, key, scale: scale * (thing.scale || 1), shadow };
  });
}
