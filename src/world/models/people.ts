/**
 * People and things from the models, in great numbers: crowds in clothes of their own that stand or
 * clap, and lists of one kind of thing. Far people are plain; still farther ones aren't drawn.
 */
import * as THREE from 'three';
import { decorAnim, engine } from '../../core/engine';
import type { Vec3 } from '../../core/math';
import type { MeshInstance } from '../../core/mesh';
import { kwaliteit } from '../../core/quality';
import { shareMaterial } from '../../core/release';
import { ownValue } from '../../core/storage';
import type { StandingModel } from '../base/types';
import { gkKitGeo } from './copies';
import { GK_KIT } from './library';
import { gkKitMat } from './materials';
import { drawModels, fitHeight, modelExists } from './merged';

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
}

const GK184_MENSEN = ['man', 'vrouw_casual', 'vrouw_tank', 'vrouw_jurk', 'vrouw2'];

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
const ROLES: readonly Role[] = ['kleding', 'huid', 'haar', 'broek'];

/** A crowd is cut into ground cells of this side (m); on plain devices, where all are plain, larger. */
const CELL = { fine: 100, plain: 250 };
/** Up to here people are models, up to there they are drawn at all (m, to the edge of a cell). */
const NEAR = 55;
const FAR = { fine: 300, plain: 150 };
/** Changes of pose per second. */
const CLAPS = 3.2;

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

/** Joins shapes; each corner tells which of a person's colours it has. */
function joined(parts: readonly [THREE.BufferGeometry, number][]): THREE.BufferGeometry {
  const g = new THREE.BufferGeometry();
  const index: number[] = [];
  const roles: number[] = [];
  for (const [part, role] of parts) {
    const first = roles.length;
    for (const i of part.index?.array ?? []) index.push(first + i);
    for (let k = 0; k < part.attributes.position.count; k++) roles.push(role);
  }
  for (const [name, size] of [
    ['position', 3],
    ['normal', 3],
    ['uv', 2],
  ] as const) {
    const all = parts.flatMap(([part]) => Array.from(part.attributes[name].array));
    g.setAttribute(name, new THREE.Float32BufferAttribute(all, size));
  }
  g.setAttribute('rol', new THREE.Float32BufferAttribute(roles, 1));
  g.setIndex(index);
  return g;
}

const figures = new Map<string, THREE.BufferGeometry>();

/** A figure in a pose, so high as people are; null without its model. */
function figure(nr: number, pose: string): THREE.BufferGeometry | null {
  const key = `m_${GK184_MENSEN[nr]}_${pose}`;
  const model = ownValue(GK_KIT.modellen, key);
  if (!model) return null;
  let g = figures.get(key);
  if (!g) {
    g = joined(
      model.delen.map(({ m }, k) => {
        const role = gk184Rol(GK_KIT.mats[m].naam);
        return [gkKitGeo(key, k), role ? ROLES.indexOf(role) : 4];
      }),
    );
    figures.set(key, g);
  }
  return g;
}

/** The same from afar: legs, body, head and hair of a few faces. */
function plainFigure(): THREE.BufferGeometry {
  const known = figures.get('plain');
  if (known) return known;
  const block = (w: number, h: number, d: number, y: number, role: number) => {
    const box = new THREE.BoxGeometry(w, h, d).translate(0, y + h / 2, 0);
    // Nobody sees the undersides.
    const faces = Array.from(box.index?.array ?? []);
    faces.splice(18, 6);
    box.setIndex(faces);
    return [box, role] as [THREE.BufferGeometry, number];
  };
  const g = joined([
    block(0.3, 0.8, 0.2, 0, 3),
    block(0.46, 0.62, 0.26, 0.8, 0),
    block(0.2, 0.2, 0.2, 1.42, 1),
    block(0.22, 0.1, 0.22, 1.62, 2),
  ]);
  // A white spot of the people's picture, if it has one, is all that the plain ones need.
  g.deleteAttribute('uv');
  figures.set('plain', g);
  return g;
}

const TINTS = /* glsl */ `
attribute float rol;
attribute vec3 kleding;
attribute vec3 huid;
attribute vec3 haar;
attribute vec3 broek;
varying vec3 vDracht;
`;

const made = new Map<string, THREE.MeshLambertMaterial>();

/** The people's picture in the colours of each person. */
function peopleMaterial(map: THREE.Texture | null): THREE.MeshLambertMaterial {
  const name = map?.uuid ?? 'plain';
  let m = made.get(name);
  if (m) return m;
  m = shareMaterial(new THREE.MeshLambertMaterial({ map }));
  m.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `#include <common>${TINTS}`)
      .replace(
        '#include <begin_vertex>',
        /* glsl */ `#include <begin_vertex>
      vDracht = rol < 0.5 ? kleding : rol < 1.5 ? huid : rol < 2.5 ? haar : rol < 3.5 ? broek : vec3(1.0);`,
      );
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying vec3 vDracht;')
      .replace('#include <color_fragment>', 'diffuseColor.rgb *= vDracht;');
  };
  m.customProgramCacheKey = () => 'people';
  made.set(name, m);
  return m;
}

/** One draw of people of one figure. */
function drawPeople(
  shape: THREE.BufferGeometry,
  map: THREE.Texture | null,
  list: readonly CrowdPerson[],
): THREE.InstancedMesh {
  const g = new THREE.BufferGeometry();
  for (const name of Object.keys(shape.attributes)) g.setAttribute(name, shape.attributes[name]);
  g.setIndex(shape.index);
  for (const role of ROLES) {
    const colours = Float32Array.from(list.flatMap((p) => p.kleur[role]));
    g.setAttribute(role, new THREE.InstancedBufferAttribute(colours, 3));
  }
  const o = new THREE.InstancedMesh(g, peopleMaterial(map), list.length);
  const pose = new THREE.Object3D();
  list.forEach(({ x, y, z, rot, scale }, nr) => {
    pose.position.set(x, y, z);
    pose.rotation.y = rot;
    pose.scale.setScalar(scale);
    pose.updateMatrix();
    o.setMatrixAt(nr, pose.matrix);
  });
  o.receiveShadow = true;
  o.computeBoundingSphere();
  return o;
}

interface CrowdCell {
  middle: THREE.Vector3;
  radius: number;
  /** the poses that take turns, of people who are near */
  poses: THREE.Group[];
  far: THREE.Object3D;
}

function crowdCell(list: readonly CrowdPerson[], poses: readonly string[]): CrowdCell {
  const groups = poses.map((pose) => {
    const group = new THREE.Group();
    for (let nr = 0; nr < GK184_MENSEN.length; nr++) {
      const shape = figure(nr, pose);
      const mine = list.filter(({ k }) => k % GK184_MENSEN.length === nr);
      if (!shape || mine.length === 0) continue;
      const part = GK_KIT.modellen[`m_${GK184_MENSEN[nr]}_${pose}`].delen[0];
      const o = drawPeople(shape, gkKitMat(part.m).map, mine);
      // The figures are so high as people already.
      o.userData.kit = GK184_MENSEN[nr];
      group.add(o);
    }
    return group;
  });
  const far = drawPeople(plainFigure(), null, list);
  const ball = far.boundingSphere ?? new THREE.Sphere();
  return { middle: ball.center, radius: ball.radius, poses: groups, far };
}

/** Whether there are models of people. */
export const peopleExist = (): boolean => modelExists('m_man_staan');

/** Shows people who stand, or who clap; all of them in one group that the caller may hide. */
export function gk184Publiek(
  parent: THREE.Object3D,
  list: readonly CrowdPerson[],
  cheer: boolean,
): THREE.Group {
  const all = new THREE.Group();
  if (list.length === 0 || !peopleExist()) return all;
  const detail = kwaliteit() === 'laag' ? 'plain' : 'fine';
  const side = CELL[detail];
  const byPlace = new Map<string, CrowdPerson[]>();
  for (const p of list) {
    const name = `${Math.floor(p.x / side)},${Math.floor(p.z / side)}`;
    const cell = byPlace.get(name);
    if (cell) cell.push(p);
    else byPlace.set(name, [p]);
  }
  const poses = detail === 'plain' ? [] : cheer ? ['klap_a', 'klap_b'] : ['staan'];
  const cells = [...byPlace.values()].map((people) => crowdCell(people, poses));
  for (const { poses: near, far } of cells) all.add(...near, far);
  parent.add(all);
  decorAnim.push(function crowd(t) {
    const eye = engine?.camera.position;
    cells.forEach(({ middle, radius, poses: near, far }, nr) => {
      const away = eye ? middle.distanceTo(eye) - radius : 0;
      const models = near.length > 0 && away < NEAR;
      const turn = Math.floor(CLAPS * t + 0.37 * nr) % near.length;
      near.forEach((pose, k) => {
        pose.visible = models && k === turn;
      });
      far.visible = !models && away < FAR[detail];
    });
  });
  return all;
}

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

/** Places a list of things; unknown models leave theirs out. */
export function gk184Zet(
  parent: THREE.Object3D,
  keys: readonly string[],
  list: readonly Thing[],
  height: number | ((key: string) => number),
  { schaduw = true }: { schaduw?: boolean } = {},
): THREE.Group {
  const group = new THREE.Group();
  const meshes = drawModels(asModels(keys, list, height, schaduw));
  if (meshes.length > 0) group.add(...meshes);
  parent.add(group);
  return group;
}
