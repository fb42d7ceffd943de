/**
 * Draws crowds: people near the camera as models that clap, each in time of his own, people farther
 * off as plain figures. However many there are, it takes a draw for each of the five figures and one
 * for all who are far. While the player passes a stand, everybody claps faster and hops.
 */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { decorAnim, engine } from '../../core/picture/engine';
import { Outlook } from '../../core/picture/outlook';
import type { MeshInstance } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { state } from '../../race/model/state';
import { huidigLandschap } from '../../track/land/landscape';
import { gkKitGeo } from './copies';
import { GK_KIT } from './library';
import { gkKitMat } from './materials';
import { type CrowdPerson, GK184_MENSEN, gk184Rol, peopleExist, ROLES } from './people';

/** People are chosen in ground cells of this side (m). */
const CELL = 16;
/** Up to here people are models (m, to the edge of a cell). */
const NEAR = 38;
/** Up to there they are drawn at all (m along the ground, to the middle of a cell). */
const FAR = 420;

/** The three poses of a figure. */
const POSES = ['staan', 'klap_a', 'klap_b'] as const;

/** Lists of one entry per corner of every triangle of a figure: place in each pose, and the rest. */
interface Corner {
  places: readonly number[][];
  normal: readonly number[];
  uv: readonly number[];
  role: number;
}

const SKIN = ROLES.indexOf('huid');

/**
 * Skin by its height (m): legs, hands, arms and the head. In the cold all but the head hides under
 * trousers, gloves and sleeves; the shader tells them apart by the fraction.
 */
const skinAt = (y: number): number => SKIN + (y < 0.72 ? 0.1 : y < 0.95 ? 0.2 : y < 1.38 ? 0.3 : 0);

/** The corners of a part, triangle after triangle. */
function* cornersOf(figure: string, part: number): Generator<Corner> {
  const shapes = POSES.map((pose) => gkKitGeo(`m_${figure}_${pose}`, part));
  const role = gk184Rol(GK_KIT.mats[GK_KIT.modellen[`m_${figure}_staan`].delen[part].m].naam);
  const read = (
    { array, itemSize }: THREE.BufferAttribute | THREE.InterleavedBufferAttribute,
    k: number,
  ) => Array.from(array.slice(itemSize * k, itemSize * (k + 1)));
  const lists = shapes.map(({ index }) => index?.array ?? []);
  for (let k = 0; k < lists[0].length; k++) {
    // A pose of another make would be a tangle: then the first serves for all.
    const place = (nr: number): number[] => {
      const same = lists[nr].length === lists[0].length ? nr : 0;
      return read(shapes[same].attributes.position, lists[same][k]);
    };
    const { normal, uv } = shapes[0].attributes;
    const standing = place(0);
    const kind = role ? ROLES.indexOf(role) : ROLES.length;
    yield {
      places: [standing, place(1), place(2)],
      normal: read(normal, lists[0][k]),
      uv: read(uv, lists[0][k]),
      role: kind === SKIN ? skinAt(standing[1]) : kind,
    };
  }
}

/** One shape of all corners, those that are alike only once. */
function shapeFrom(corners: Iterable<Corner>): THREE.BufferGeometry {
  const known = new Map<string, number>();
  const index: number[] = [];
  const lists = { position: [], klapA: [], klapB: [], normal: [], uv: [], rol: [] } as Record<
    string,
    number[]
  >;
  for (const { places, normal, uv, role } of corners) {
    const name = [...places.flat(), ...normal, ...uv, role].map((v) => v.toFixed(3)).join();
    let nr = known.get(name);
    if (nr === undefined) {
      nr = known.size;
      known.set(name, nr);
      lists.position.push(...places[0]);
      lists.klapA.push(...places[1]);
      lists.klapB.push(...places[2]);
      lists.normal.push(...normal);
      lists.uv.push(...uv);
      lists.rol.push(role);
    }
    index.push(nr);
  }
  const g = new THREE.BufferGeometry();
  for (const [name, list] of Object.entries(lists))
    g.setAttribute(name, new THREE.Float32BufferAttribute(list, list.length / known.size));
  g.setIndex(index);
  return g;
}

const figures = new Map<string, THREE.BufferGeometry>();

/** A figure in all its poses; null without its models. */
function figureShape(figure: string): THREE.BufferGeometry | null {
  const parts = ownValue(GK_KIT.modellen, `m_${figure}_staan`)?.delen;
  if (!parts || !POSES.every((pose) => Object.hasOwn(GK_KIT.modellen, `m_${figure}_${pose}`)))
    return null;
  let g = figures.get(figure);
  if (!g) {
    g = shapeFrom(parts.flatMap((_, part) => [...cornersOf(figure, part)]));
    figures.set(figure, g);
  }
  return g;
}

/** Faces of a box, as they lie in its list of corners. */
const TOP = 12;
const UNDERSIDE = 18;
const FACE = 6;

/** Width, height and depth of a part, where it begins (m), its role, that of its top, and its hidden faces. */
type PlainPart = readonly [number, number, number, number, number, number, number];
const LEGS_AND_BODY: readonly PlainPart[] = [
  [0.3, 0.8, 0.2, 0, 3, 3, TOP],
  [0.46, 0.62, 0.26, 0.8, 0, 0, UNDERSIDE],
];
const HEAD_AND_HAIR: readonly PlainPart[] = [
  [0.2, 0.2, 0.2, 1.42, 1, 1, TOP],
  [0.22, 0.1, 0.22, 1.62, 2, 2, UNDERSIDE],
];
/** On "laag", where hair is less than a pixel high, it is the top of the head. */
const HEAD_LOW: readonly PlainPart[] = [[0.21, 0.3, 0.21, 1.42, 1, 2, UNDERSIDE]];

/** Anybody from afar: legs, body, head and hair of a few faces. */
function plainShape(): THREE.BufferGeometry {
  const low = kwaliteit() === 'laag';
  const name = low ? 'plainest' : 'plain';
  const known = figures.get(name);
  if (known) return known;
  const corners: Corner[] = [];
  for (const [w, h, d, y, role, above, hidden] of [
    ...LEGS_AND_BODY,
    ...(low ? HEAD_LOW : HEAD_AND_HAIR),
  ]) {
    const { attributes, index } = new THREE.BoxGeometry(w, h, d).translate(0, y + h / 2, 0);
    const list = Array.from(index?.array ?? []);
    // Nobody sees the undersides, nor what the next part covers.
    list.splice(hidden, UNDERSIDE + FACE - hidden);
    for (const k of list) {
      const place = [0, 1, 2].map((axis) => attributes.position.getComponent(k, axis));
      const normal = [0, 1, 2].map((axis) => attributes.normal.getComponent(k, axis));
      const places = [place, place, place];
      corners.push({ places, normal, uv: [0, 0], role: place[1] > y + h / 2 ? above : role });
    }
  }
  const g = shapeFrom(corners);
  figures.set(name, g);
  return g;
}

/** So near to a stand the player stirs the crowd (m). */
const STIRS = 90;
/** So often a second hands open or close, calm and stirred. */
const CLAPS = [2.6, 7] as const;

/** How far the clapping has come: half a turn opens or closes the hands. */
const claps = { value: 0 };
/** 1 while the crowd is stirred */
const stirred = { value: 0 };
/** 1 where people dress for snow */
const cold = { value: 0 };
let clapped = 0;

/** Claps on; t is the page's time (s). */
function clapOn(t: number, stands: readonly MeshInstance[]): void {
  const dt = Math.min(0.1, Math.max(0, t - clapped));
  clapped = t;
  const p = state?.cars[0]?.group?.position;
  // Others, such as those at a podium, clap along.
  if (stands.length > 0) stirred.value = 0;
  if (p)
    for (const { x, y, z } of stands)
      if ((x - p.x) ** 2 + (y - p.y) ** 2 + (z - p.z) ** 2 < STIRS * STIRS) stirred.value = 1;
  claps.value = (claps.value + Math.PI * CLAPS[stirred.value] * dt) % (2000 * Math.PI);
}

const HEAD = /* glsl */ `
uniform float claps, stirred, cold;
attribute float rol;
attribute vec3 klapA, klapB;
attribute vec3 kleding, huid, haar, broek;
// above 0 for who claps: when he does
attribute float maat;
varying vec3 vDracht;
`;

const BODY = /* glsl */ `#include <begin_vertex>
vDracht = rol < 0.5 ? kleding : rol < 1.5 ? huid : rol < 2.5 ? haar : rol < 3.5 ? broek : vec3(1.0);
if (cold > 0.0 && rol > 1.05 && rol < 1.35)
  vDracht = rol < 1.15 ? broek : rol < 1.25 ? haar : kleding;
if (maat > 0.0) {
  float clap = sin(claps + maat);
  transformed = mix(klapA, klapB, 0.5 + 0.5 * clap);
  // Now and then he jumps, and all the time while the player passes.
  float hops = max(stirred, step(0.3, sin(0.11 * claps + 2.0 * maat)));
  transformed.y += mix(0.22, 0.14, stirred) * max(0.0, clap) * hops;
}`;

const materials = new Map<string, THREE.MeshLambertMaterial>();

/** The people's picture in the colours of each person. */
function peopleMaterial(map: THREE.Texture | null): THREE.MeshLambertMaterial {
  const name = map?.uuid ?? 'plain';
  let m = materials.get(name);
  if (m) return m;
  m = shareMaterial(new THREE.MeshLambertMaterial({ map }));
  m.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, { claps, stirred, cold });
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `#include <common>${HEAD}`)
      .replace('#include <begin_vertex>', BODY);
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying vec3 vDracht;')
      .replace('#include <color_fragment>', 'diffuseColor.rgb *= vDracht;');
  };
  m.customProgramCacheKey = () => 'people';
  materials.set(name, m);
  return m;
}

/** Numbers that each copy brings: its place, its colours, and when it claps. */
const PER_PERSON = { instanceMatrix: 16, kleding: 3, huid: 3, haar: 3, broek: 3, maat: 1 };
type Field = keyof typeof PER_PERSON;
const FIELDS = Object.keys(PER_PERSON) as Field[];

/** Room for so many people of one shape, of whom those in view are filled in. */
class Cast {
  readonly mesh: THREE.InstancedMesh;
  private readonly lists: Record<Field, THREE.InstancedBufferAttribute>;
  private readonly from: number[] = [];
  /** tell whether others were added than those who are shown */
  private stamp = 0;
  private shown = 0;

  constructor(shape: THREE.BufferGeometry, map: THREE.Texture | null, most: number) {
    const g = new THREE.BufferGeometry();
    for (const name of Object.keys(shape.attributes)) g.setAttribute(name, shape.attributes[name]);
    g.setIndex(shape.index);
    this.mesh = new THREE.InstancedMesh(g, peopleMaterial(map), most);
    const list = (field: Field) => {
      if (field === 'instanceMatrix') return this.mesh.instanceMatrix;
      const a = new THREE.InstancedBufferAttribute(
        new Float32Array(PER_PERSON[field] * most),
        PER_PERSON[field],
      );
      g.setAttribute(field, a);
      return a;
    };
    this.lists = Object.fromEntries(FIELDS.map((f) => [f, list(f)])) as typeof this.lists;
    this.mesh.count = 0;
    this.mesh.visible = false;
    this.mesh.frustumCulled = false;
    this.mesh.receiveShadow = true;
  }

  begin(): void {
    this.from.length = 0;
    this.stamp = 7;
  }

  add(person: number): void {
    this.from.push(person);
    this.stamp = (Math.imul(this.stamp, 31) + person) | 0;
  }

  /** Copies those who were added out of the whole crowd's numbers. */
  show(all: Record<Field, Float32Array>): void {
    if (this.stamp === this.shown) return;
    this.shown = this.stamp;
    const count = this.from.length;
    this.mesh.count = count;
    this.mesh.visible = count > 0;
    if (count === 0) return;
    for (const field of FIELDS) {
      const size = PER_PERSON[field];
      const list = this.lists[field];
      for (let k = 0; k < count; k++) {
        const a = this.from[k] * size;
        for (let j = 0; j < size; j++) list.array[k * size + j] = all[field][a + j];
      }
      list.clearUpdateRanges();
      list.addUpdateRange(0, size * count);
      list.needsUpdate = true;
    }
  }
}

interface CrowdCell {
  people: number[];
  ball: THREE.Sphere;
}

function sortPeople(list: readonly CrowdPerson[]): CrowdCell[] {
  const cells = new Map<string, CrowdCell>();
  const box = new THREE.Box3();
  const point = new THREE.Vector3();
  for (const [nr, { x, z }] of list.entries()) {
    const name = `${Math.floor(x / CELL)},${Math.floor(z / CELL)}`;
    const cell = cells.get(name);
    if (cell) cell.people.push(nr);
    else cells.set(name, { people: [nr], ball: new THREE.Sphere() });
  }
  for (const { people, ball } of cells.values()) {
    box.makeEmpty();
    for (const nr of people) box.expandByPoint(point.set(list[nr].x, list[nr].y + 0.9, list[nr].z));
    box.getBoundingSphere(ball);
    ball.radius += 1.2;
  }
  return [...cells.values()];
}

/** What every person brings to his draw, in the order of the list. */
function numbersOf(list: readonly CrowdPerson[], cheering: number): Record<Field, Float32Array> {
  const all = Object.fromEntries(
    FIELDS.map((f) => [f, new Float32Array(PER_PERSON[f] * list.length)]),
  ) as Record<Field, Float32Array>;
  const pose = new THREE.Object3D();
  list.forEach(({ x, y, z, rot, scale, kleur }, nr) => {
    pose.position.set(x, y, z);
    pose.rotation.y = rot;
    pose.scale.setScalar(scale);
    pose.updateMatrix();
    pose.matrix.toArray(all.instanceMatrix, 16 * nr);
    for (const role of ROLES) all[role].set(kleur[role], 3 * nr);
    all.maat[nr] = nr < cheering ? 1 + ((nr * 2.4) % 6.28) : 0;
  });
  return all;
}

/**
 * Shows people who clap and people who just stand, in one group that the caller may hide. The player
 * stirs them when he comes by one of the stands.
 */
export function showCrowd(
  parent: THREE.Object3D,
  cheering: readonly CrowdPerson[],
  standing: readonly CrowdPerson[],
  stands: readonly MeshInstance[] = [],
): THREE.Group {
  const group = new THREE.Group();
  const list = [...cheering, ...standing];
  parent.add(group);
  if (list.length === 0 || !peopleExist()) return group;
  const all = numbersOf(list, cheering.length);
  const far = new Cast(plainShape(), null, list.length);
  const near = GK184_MENSEN.map((figure, k) => {
    const shape = figureShape(figure);
    const most = list.filter((p) => p.k % GK184_MENSEN.length === k).length;
    const { m } = GK_KIT.modellen[`m_${figure}_staan`]?.delen[0] ?? { m: 0 };
    return shape && most > 0 ? new Cast(shape, gkKitMat(m).map, most) : null;
  });
  const casts = [...near.filter((cast) => cast !== null), far];
  for (const { mesh } of casts) {
    // Those who are drawn change: nobody else looks at them.
    mesh.userData.drawnFor = group;
    group.add(mesh);
  }

  const cells = sortPeople(list);
  stirred.value = 0;
  cold.value = huidigLandschap?.bioom === 'ijs' ? 1 : 0;
  const outlook = new Outlook();
  const { frustum, eye } = outlook;
  let stamp = 0;
  decorAnim.push(function crowd(t) {
    clapOn(t, stands);
    const camera = engine?.camera;
    if (!camera || !group.visible) return;
    camera.updateMatrixWorld();
    if (!outlook.look(camera)) return;
    const { x, z } = eye;
    const detail = ({ ball }: CrowdCell): number => {
      const { center, radius } = ball;
      if (Math.hypot(center.x - x, center.z - z) >= FAR || !frustum.intersectsSphere(ball))
        return 0;
      return center.distanceTo(eye) - radius < NEAR ? 2 : 1;
    };
    let fresh = 7;
    for (let k = 0; k < cells.length; k++) fresh = (Math.imul(fresh, 31) + detail(cells[k])) | 0;
    if (fresh === stamp) return;
    stamp = fresh;
    for (const cast of casts) cast.begin();
    for (const cell of cells) {
      const choice = detail(cell);
      if (choice === 0) continue;
      for (const nr of cell.people)
        ((choice === 2 && near[list[nr].k % near.length]) || far).add(nr);
    }
    for (const cast of casts) cast.show(all);
  });
  return group;
}

/** Shows people who stand, or who clap. */
export const gk184Publiek = (
  parent: THREE.Object3D,
  list: readonly CrowdPerson[],
  cheer: boolean,
): THREE.Group => showCrowd(parent, cheer ? list : [], cheer ? [] : list);
