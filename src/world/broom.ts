import * as THREE from 'three';
import { adresWaarde } from '../core/address';
import { bewaak } from '../core/guard';
import { state } from '../race/model/state';
import { ROAD_HALF } from '../track/circuits';
import type { PathSample, TrackPath } from '../track/types';
import { type Monsters, zoekMonsters } from './base/samples';

/**
 * The last line of defence against decor on the road: what still stands in the driving space after
 * a world is built is taken out of sight.
 */

/** The driving space around each sample: across, along, and between these heights (m). */
const DWARS = ROAD_HALF + 0.3;
const LANGS = 2.2;
const ONDER = 0.35;
const BOVEN = 5;
/** Copies of a shape: smaller ones belong on the road (coins, boxes), larger ones are no prop (m). */
const KOPIE_MIN = 1.4;
const KOPIE_MAX = 40;
/** The same for single meshes, by their largest extent and their width (m). */
const MESH_MIN = 2.8;
const MESH_MAX = 60;
/** So many corners in the driving space make a mesh an obstacle; at most so many are looked at. */
const TREFFERS = 3;
const MONSTERS_MAX = 4000;
/** Points on the surface of a repeated shape at which it is felt. */
const VOELPUNTEN = 1500;

/** When the two runs are due after the build, and how soon one that couldn't run tries again (ms). */
const BEURTEN = [2500, 7000];
const OPNIEUW = 500;

export interface Geveegd {
  naam: string;
  p: readonly [number, number, number];
}

/** Raised by every world; a run belongs to the world it was planned for. */
let generatie = 0;

const raakt = (
  bij: Monsters,
  x: number,
  z: number,
  y0: number,
  y1: number,
  straal: number,
): boolean =>
  bij(x, z, straal + DWARS + 4, (s: PathSample) => {
    if (y1 <= s.y + ONDER || y0 >= s.y + BOVEN) return false;
    const dx = x - s.x;
    const dz = z - s.z;
    const dwars = Math.abs(dx * s.right[0] + dz * s.right[2]);
    if (dwars >= DWARS + straal) return false;
    return Math.abs(dx * -s.right[2] + dz * s.right[0]) < LANGS + straal;
  });

const NUL = new THREE.Matrix4().makeScale(0, 0, 0);

function noem(o: THREE.Mesh, aantal?: number): string {
  const mat = Array.isArray(o.material) ? o.material[0] : o.material;
  const kleur = mat && 'color' in mat && mat.color instanceof THREE.Color ? mat.color : null;
  return [
    o.name || o.geometry.type,
    Object.keys(o.userData).join('/'),
    kleur?.getHexString() ?? '',
    aantal === undefined ? o.parent?.name || o.parent?.type : `n${aantal}`,
  ].join('|');
}

/**
 * Points spread over the triangles of a shape. Its corners alone wouldn't do: a photographed tree
 * has four, all of them beside the road or above it.
 */
function voelpunten(geo: THREE.BufferGeometry): THREE.Vector3[] {
  const plekken = geo.getAttribute('position');
  const index = geo.getIndex();
  const hoek = (k: number, uit: THREE.Vector3) =>
    uit.fromBufferAttribute(plekken, index ? index.getX(k) : k);
  const aantal = (index ? index.count : plekken.count) / 3;
  const stap = Math.max(1, aantal / VOELPUNTEN);
  const per = Math.min(400, Math.max(1, Math.floor(VOELPUNTEN / aantal)));
  const [a, b, c] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  const punten: THREE.Vector3[] = [];
  for (let t = 0; t < aantal; t += stap) {
    const k = Math.floor(t) * 3;
    hoek(k, a);
    hoek(k + 1, b).sub(a);
    hoek(k + 2, c).sub(a);
    for (let q = 0; q < per; q++) {
      let u = ((q + 1) * 0.7549) % 1;
      let v = ((q + 1) * 0.5698) % 1;
      if (u + v > 1) [u, v] = [1 - u, 1 - v];
      punten.push(a.clone().addScaledVector(b, u).addScaledVector(c, v));
    }
  }
  return punten;
}

/** Takes single copies out of an instanced draw, which itself always stays. */
function veegKopieen(o: THREE.InstancedMesh, bij: Monsters, weg: Geveegd[]): void {
  if (!o.geometry.boundingSphere) o.geometry.computeBoundingSphere();
  const bol = o.geometry.boundingSphere;
  if (!bol) return;
  const m = new THREE.Matrix4();
  const p = new THREE.Vector3();
  let punten: THREE.Vector3[] | null = null;
  for (let k = 0; k < o.count; k++) {
    o.getMatrixAt(k, m);
    m.premultiply(o.matrixWorld);
    const straal = bol.radius * m.getMaxScaleOnAxis();
    if (straal < KOPIE_MIN || straal > KOPIE_MAX) continue;
    const { x, y, z } = p.copy(bol.center).applyMatrix4(m);
    if (!raakt(bij, x, z, y - 0.8 * straal, y + 0.8 * straal, 0.75 * straal)) continue;
    // Near the road: now the shape itself, since a mast or a stand doesn't fill its ball.
    punten ??= voelpunten(o.geometry);
    let treffers = 0;
    for (const punt of punten) {
      p.copy(punt).applyMatrix4(m);
      if (raakt(bij, p.x, p.z, p.y, p.y, 0) && ++treffers === TREFFERS) break;
    }
    if (treffers < TREFFERS) continue;
    o.setMatrixAt(k, NUL);
    o.instanceMatrix.needsUpdate = true;
    weg.push({ naam: noem(o, o.count), p: [Math.round(x), Math.round(y), Math.round(z)] });
  }
}

function veegMesh(o: THREE.Mesh, bij: Monsters, weg: Geveegd[]): void {
  const doos = new THREE.Box3().setFromObject(o, true);
  if (doos.isEmpty()) return;
  const maat = doos.getSize(new THREE.Vector3());
  if (maat.x > MESH_MAX || maat.z > MESH_MAX) return;
  if (Math.max(maat.x, maat.y, maat.z) < MESH_MIN) return;
  const { x, z } = doos.getCenter(new THREE.Vector3());
  const straal = 0.4 * Math.hypot(maat.x, maat.z);
  if (!raakt(bij, x, z, doos.min.y, doos.max.y, straal)) return;
  const plekken = o.geometry.getAttribute('position');
  if (!plekken) return;
  const stap = Math.max(1, Math.floor(plekken.count / MONSTERS_MAX));
  const p = new THREE.Vector3();
  let treffers = 0;
  for (let k = 0; k < plekken.count && treffers < TREFFERS; k += stap) {
    p.fromBufferAttribute(plekken, k).applyMatrix4(o.matrixWorld);
    if (raakt(bij, p.x, p.z, p.y, p.y, 0)) treffers++;
  }
  if (treffers < TREFFERS) return;
  o.visible = false;
  weg.push({ naam: noem(o), p: [Math.round(x), Math.round(doos.min.y), Math.round(z)] });
}

/**
 * Sweeps a world: hides meshes that stand in the driving space and takes out single copies. What is
 * hidden already and what belongs to `spaar` is left alone.
 */
export function gk220Bezem(
  groep: THREE.Object3D,
  path: Pick<TrackPath, 'samples'>,
  spaar: ReadonlySet<THREE.Object3D> = new Set(),
): Geveegd[] {
  const bij = zoekMonsters(path.samples);
  const weg: Geveegd[] = [];
  groep.updateMatrixWorld(true);
  const veeg = (o: THREE.Object3D): void => {
    if (!o.visible || spaar.has(o)) return;
    if (o instanceof THREE.InstancedMesh) veegKopieen(o, bij, weg);
    // Single meshes in ground cells are the road itself, its rails and its lines.
    else if (o instanceof THREE.Mesh && !o.userData.brok) veegMesh(o, bij, weg);
    for (const kind of o.children) veeg(kind);
  };
  for (const kind of groep.children) veeg(kind);
  if (adresWaarde('debug') === '1') console.log('safety broom', weg.length, weg);
  return weg;
}

/** Every world, also one that isn't swept, ends what was planned for the one before. */
export const nieuweGeneratie = (): number => ++generatie;

/**
 * Plans the two runs for a finished world. A run waits until the race of this world stands, since
 * only then the cars are known that it must leave alone; a newer world ends it.
 */
export function planBezem(groep: THREE.Object3D, path: TrackPath): void {
  const mijn = generatie;
  const beurt = (): void => {
    if (mijn !== generatie || !groep.parent) return;
    if (state?.path !== path) {
      setTimeout(beurt, OPNIEUW);
      return;
    }
    const autos = new Set<THREE.Object3D>();
    for (const { group } of state.cars) if (group) autos.add(group);
    bewaak('safety broom', () => gk220Bezem(groep, path, autos));
  };
  for (const ms of BEURTEN) setTimeout(beurt, ms);
}
