/** The model of a circuit on its turning table. */
import * as THREE from 'three';
import { keepDrawing } from '../../core/acts';
import { reportFault } from '../../core/base/guard';
import { maxDpr } from '../../core/base/quality';
import { makeRenderer } from '../../core/picture/renderer';
import { STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import { themeFor } from '../../track/model/themes';
import type { CircuitDef, PathSample } from '../../track/model/types';
import { mustFind } from '../base/dom';
import { inPieces, type SlicedWork } from '../base/idle';
import { screenVisible } from '../base/screens';
import type { Maquette } from './tableworld';

/** How fast the model turns (rad/s), follows a finger (rad/px), and its light drives (m/s). */
const TURN = 0.12;
const DRAG = 0.008;
const LIGHT_SPEED = 140;
/** The light never drives so far between two pictures (m). */
const JUMP = 60;
/** How fast a new model comes in (1/s). */
const COMES_IN = 1.6;
/** Width of the model over the canvas' height, seen from its usual distance. */
const MODEL = 0.95;

/** Builds a circuit's model piece by piece, so that the picker never stands still. */
type Builder = (def: CircuitDef) => Generator<void, Maquette>;

/** Loads the builder of models, which nobody needs before the picker opens. */
let loadBuilder: (() => Promise<Builder>) | null = null;

export function setModelBuilder(load: () => Promise<Builder>): void {
  loadBuilder = load;
}

interface ModelTable {
  r: THREE.WebGLRenderer;
  sc: THREE.Scene;
  cam: THREE.PerspectiveCamera;
  hemi: THREE.HemisphereLight;
  sun: THREE.DirectionalLight;
}

/** The picker's model: its renderer, the models built so far and the one in view. */
const menu = {
  /** undefined before the first use, null when there is no 3D */
  table: undefined as ModelTable | null | undefined,
  maquettes: new Map<string, Maquette>(),
  huidige: undefined as Maquette | undefined,
  requested: '',
  building: undefined as SlicedWork<unknown> | undefined,
  /** it stands between the columns, not above them */
  between: false,
  /** how much further away it stands, so that it fits there */
  away: 1,
  hoek: 0.6,
  sleep: null as number | null,
  wissel: 1,
};

export function makeTable(canvas: HTMLCanvasElement): ModelTable | null {
  let r: THREE.WebGLRenderer;
  try {
    r = makeRenderer({ canvas, antialias: true, alpha: true });
  } catch (error) {
    reportFault('circuit model', error);
    return null;
  }
  r.toneMappingExposure = 1.05;
  r.shadowMap.enabled = true;
  const sc = new THREE.Scene();
  const hemi = new THREE.HemisphereLight('#bfd4ff', '#3a2f24', 1.3);
  const sun = new THREE.DirectionalLight('#fff1dc', 2.6);
  sun.castShadow = true;
  sun.shadow.mapSize.set(2048, 2048);
  sun.shadow.bias = -0.0006;
  sun.shadow.normalBias = 0.6;
  sc.add(hemi, sun, sun.target);
  for (const light of [hemi, sun]) light.layers.enable(COMING);
  return { r, sc, cam: new THREE.PerspectiveCamera(32, 1, 5, 20000), hemi, sun };
}

function followFinger(canvas: HTMLCanvasElement): void {
  canvas.addEventListener('pointerdown', (e) => {
    menu.sleep = e.clientX;
    canvas.setPointerCapture(e.pointerId);
  });
  canvas.addEventListener('pointermove', (e) => {
    if (menu.sleep === null) return;
    menu.hoek -= (e.clientX - menu.sleep) * DRAG;
    menu.sleep = e.clientX;
  });
  for (const end of ['pointerup', 'pointercancel'] as const)
    canvas.addEventListener(end, () => {
      menu.sleep = null;
    });
}

/** Makes the renderer on first need, and lets the model turn while the picker shows. */
function circMenu3D(): ModelTable | null {
  if (menu.table === undefined) {
    const canvas = mustFind('circ-cv') as HTMLCanvasElement;
    menu.table = makeTable(canvas);
    if (menu.table) followFinger(canvas);
  }
  if (menu.table) keepDrawing('circuit model', circFrame);
  return menu.table;
}

/** Which model a circuit has now: a city's is another one in the evening. */
const nameOf = ({ id, theme }: CircuitDef): string => `${id} ${themeFor(theme).naam}`;

/** Shows a circuit's model; the first time it is built while the picker goes on. */
export function circToon(def: CircuitDef): void {
  if (!circMenu3D()) return;
  const name = nameOf(def);
  menu.requested = name;
  menu.building?.stop();
  const done = menu.maquettes.get(name);
  if (done) {
    putDown(done);
    bringCountry(done);
    return;
  }
  buildModel(def, name).catch((error) => {
    reportFault('circuit model', error);
    // Rather an empty table than another circuit's model.
    if (menu.requested === name) clearTable();
  });
}

async function buildModel(def: CircuitDef, name: string): Promise<void> {
  const build = await loadBuilder?.();
  // The player may have gone on to another circuit, and back.
  if (!build || menu.requested !== name) return;
  const m = await workOn(build(def));
  if (!m) return;
  menu.maquettes.set(name, m);
  if (menu.table) await bringIn(menu.table, m.groep);
  if (menu.requested !== name) return;
  putDown(m);
  bringCountry(m);
}

/** One thing is built at a time: what the player left stands back. */
function workOn<T>(work: Generator<unknown, T>): Promise<T | undefined> {
  menu.building?.stop();
  const building = inPieces(work);
  menu.building = building;
  return building.klaar;
}

/** Gives the model in view its country, which needs files. Without them it turns on as it is. */
function bringCountry(m: Maquette): void {
  const { country } = m;
  if (!country) return;
  const wanted = (): boolean =>
    menu.maquettes.get(menu.requested) === m &&
    m.country === country &&
    screenVisible('scr-circuits');
  const bring = async (): Promise<void> => {
    const work = await country.fetch(wanted);
    if (!work || !wanted()) return;
    const done = await workOn(work);
    if (!done || !menu.table) return;
    await bringIn(menu.table, done.group);
    if (m.country !== country) return;
    country.place(done);
    // What didn't come is asked for again at the next look.
    if (done.lacks === 0) m.country = undefined;
  };
  bring().catch((error) => reportFault('country of a circuit model', error));
}

/** What the camera sees that brings new models to the graphics card. */
const COMING = 1;

/**
 * Draws each piece of a new model once, as a stamp that the next picture covers: at the first whole
 * picture all its shapes and textures would have to reach the graphics card together.
 */
function* drawPieces({ r, sc }: ModelTable, groep: THREE.Object3D): Generator<void, void> {
  const pieces: THREE.Object3D[] = [];
  groep.traverse((o) => {
    if (o instanceof THREE.Mesh || o instanceof THREE.Line || o instanceof THREE.Sprite)
      pieces.push(o);
  });
  const eye = new THREE.PerspectiveCamera();
  eye.layers.set(COMING);
  const whole = new THREE.Vector4();
  for (const o of pieces) {
    const { frustumCulled } = o;
    r.getViewport(whole);
    r.setViewport(0, 0, 1, 1);
    o.frustumCulled = false;
    o.layers.enable(COMING);
    sc.add(groep);
    r.render(sc, eye);
    sc.remove(groep);
    o.layers.disable(COMING);
    o.frustumCulled = frustumCulled;
    r.setViewport(whole);
    yield;
  }
}

/** Readies a new model for its first picture while the page goes on. */
async function bringIn(t: ModelTable, groep: THREE.Object3D): Promise<void> {
  // Shaders are made beside the page, which would wait for them otherwise.
  await t.r.compileAsync(groep, t.cam, t.sc);
  await inPieces(drawPieces(t, groep)).klaar;
}

function clearTable(): void {
  if (menu.huidige) menu.table?.sc.remove(menu.huidige.groep);
  menu.huidige = undefined;
}

const colour = (target: THREE.Color, [r, g, b]: readonly number[], k = 1): THREE.Color =>
  target.setRGB(r * k, g * k, b * k);

function putDown(m: Maquette): void {
  const t = menu.table;
  if (!t || m === menu.huidige) return;
  clearTable();
  menu.huidige = m;
  menu.wissel = 0;
  t.sc.add(m.groep);
  lightTable(t, m);
}

/** Lights the table as the circuit is lit. */
export function lightTable(t: ModelTable, { theme, straal: R }: Maquette): void {
  colour(t.sun.color, theme.sunCol);
  t.sun.intensity = Math.max(1.6, theme.zonI ?? 0);
  const [x, y, z] = theme.sunDir;
  t.sun.position.set(2 * R * x, 2 * R * Math.max(0.35, y), 2 * R * z);
  const c = t.sun.shadow.camera;
  c.left = c.bottom = -R;
  c.right = c.top = R;
  c.near = 1;
  c.far = 6 * R;
  c.updateProjectionMatrix();
  colour(t.hemi.color, theme.ambTop, 1.4);
  colour(t.hemi.groundColor, theme.ambBot);
}

function fitSize(t: ModelTable): void {
  const canvas = t.r.domElement;
  const ratio = Math.min(maxDpr(), devicePixelRatio || 1);
  const w = canvas.clientWidth;
  const h = canvas.clientHeight;
  if (canvas.width !== Math.floor(w * ratio) || canvas.height !== Math.floor(h * ratio)) {
    t.r.setPixelRatio(ratio);
    t.r.setSize(w, h, false);
    t.cam.aspect = w / h;
  }
  // The browser's zoom changes these and leaves the canvas as many pixels.
  const column = (name: string): number =>
    document.querySelector<HTMLElement>(name)?.offsetWidth ?? 0;
  const room = w - column('.c3-links') - column('.c3-rechts');
  // Two halves of an odd width may leave a pixel.
  menu.between = room > 2;
  menu.away = menu.between ? Math.max(1, (MODEL * h) / room) : 1;
}

const place: PathSample = { x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, 0] };

/** The light goes on, and its trail follows. Where it starts anew, so does the trail. */
function moveDot(m: Maquette, dt: number): void {
  // A road that isn't closed ends at its last sample.
  m.d = (m.d + LIGHT_SPEED * dt) % (m.path.totalLength - (m.open ? STEP : 0));
  sampleAt(m.path, m.d, place);
  const { position } = m.stip;
  const [x, y, z] = [place.x, place.y + 3.5, place.z];
  const jumps = Math.hypot(x - position.x, z - position.z) > JUMP;
  position.set(x, y, z);
  if (jumps) for (let k = 0; k < m.spoorPos.length; k += 3) position.toArray(m.spoorPos, k);
  m.spoorPos.copyWithin(3, 0, m.spoorPos.length - 3);
  position.toArray(m.spoorPos);
  m.spoor.geometry.attributes.position.needsUpdate = true;
}

function circFrame(passed: number): boolean {
  const t = menu.table;
  if (!t || !screenVisible('scr-circuits')) return false;
  const dt = Math.min(0.05, passed);
  fitSize(t);
  const m = menu.huidige;
  if (m) {
    if (menu.sleep === null) menu.hoek += TURN * dt;
    menu.wissel = Math.min(1, menu.wissel + COMES_IN * dt);
    const e = 1 - (1 - menu.wissel) ** 3;
    m.groep.scale.setScalar(0.82 + 0.18 * e);
    aimCamera(t, m.straal, e);
    moveDot(m, dt);
  }
  t.r.render(t.sc, t.cam);
  return true;
}

function aimCamera({ cam, r }: ModelTable, radius: number, e: number): void {
  const w = r.domElement.clientWidth;
  const h = r.domElement.clientHeight;
  const R = radius * (h >= w ? 3.6 : 3.4) * menu.away * (1.2 - 0.2 * e);
  cam.position.set(Math.sin(menu.hoek) * R, 0.72 * R, Math.cos(menu.hoek) * R);
  cam.lookAt(0, -0.05 * radius, 0);
  const near = Math.max(5, 0.25 * R);
  if (Math.abs(near - cam.near) > 1) {
    cam.near = near;
    cam.far = 8 * R;
  }
  // A little to the left: the right column is the wider one.
  if (menu.between) cam.setViewOffset(w, h, Math.round(0.04 * w), 0, w, h);
  else cam.clearViewOffset();
  cam.updateProjectionMatrix();
}
