import * as THREE from 'three';
import { meldFout } from '../core/guard';
import { maxDpr } from '../core/quality';
import { maakRenderer } from '../core/renderer';
import { sampleAt } from '../track/path';
import type { CircuitDef, PathSample } from '../track/types';
import { moet } from './dom';
import { inStukjes, type Werk } from './idle';
import { schermZichtbaar } from './screens';
import { bouwMaquette, type Maquette } from './tableworld';

/** How fast the model turns (rad/s), follows a finger (rad/px), and its light drives (m/s). */
const DRAAI = 0.12;
const SLEEP = 0.008;
const RIJDT = 140;
/** How fast a new model comes in (1/s). */
const KOMT = 1.6;
/** From this width on the columns stand beside the model (px). */
const BREED = 820;

interface Tafel {
  r: THREE.WebGLRenderer;
  sc: THREE.Scene;
  cam: THREE.PerspectiveCamera;
  hemi: THREE.HemisphereLight;
  zon: THREE.DirectionalLight;
}

/** The picker's model: its renderer, the models built so far and the one in view. */
const menu = {
  /** undefined before the first use, null when there is no 3D */
  tafel: undefined as Tafel | null | undefined,
  maquettes: new Map<string, Maquette>(),
  huidige: undefined as Maquette | undefined,
  gevraagd: '',
  bouwt: undefined as Werk<Maquette> | undefined,
  hoek: 0.6,
  sleep: null as number | null,
  wissel: 1,
  laatst: 0,
  loopt: false,
};

function maakTafel(doek: HTMLCanvasElement): Tafel | null {
  let r: THREE.WebGLRenderer;
  try {
    r = maakRenderer({ canvas: doek, antialias: true, alpha: true });
  } catch (fout) {
    meldFout('circuit model', fout);
    return null;
  }
  r.toneMappingExposure = 1.05;
  r.shadowMap.enabled = true;
  const sc = new THREE.Scene();
  const hemi = new THREE.HemisphereLight('#bfd4ff', '#3a2f24', 1.3);
  const zon = new THREE.DirectionalLight('#fff1dc', 2.6);
  zon.castShadow = true;
  zon.shadow.mapSize.set(2048, 2048);
  zon.shadow.bias = -0.0006;
  zon.shadow.normalBias = 0.6;
  sc.add(hemi, zon, zon.target);
  return { r, sc, cam: new THREE.PerspectiveCamera(32, 1, 5, 20000), hemi, zon };
}

function volgVinger(doek: HTMLCanvasElement): void {
  doek.addEventListener('pointerdown', (e) => {
    menu.sleep = e.clientX;
    doek.setPointerCapture(e.pointerId);
  });
  doek.addEventListener('pointermove', (e) => {
    if (menu.sleep === null) return;
    menu.hoek -= (e.clientX - menu.sleep) * SLEEP;
    menu.sleep = e.clientX;
  });
  for (const einde of ['pointerup', 'pointercancel'] as const)
    doek.addEventListener(einde, () => {
      menu.sleep = null;
    });
}

/** Makes the renderer on first need, and lets the model turn while the picker shows. */
function circMenu3D(): Tafel | null {
  if (menu.tafel === undefined) {
    const doek = moet('circ-cv') as HTMLCanvasElement;
    menu.tafel = maakTafel(doek);
    if (menu.tafel) volgVinger(doek);
  }
  if (menu.tafel && !menu.loopt) {
    menu.loopt = true;
    menu.laatst = 0;
    requestAnimationFrame(circFrame);
  }
  return menu.tafel;
}

/** Shows a circuit's model; the first time it is built while the picker goes on. */
export function circToon(def: CircuitDef): void {
  if (!circMenu3D()) return;
  menu.gevraagd = def.id;
  menu.bouwt?.stop();
  const klaar = menu.maquettes.get(def.id);
  if (klaar) {
    zetNeer(klaar);
    return;
  }
  const bouwt = inStukjes(bouwMaquette(def));
  menu.bouwt = bouwt;
  bouwt.klaar
    .then((m) => {
      if (!m) return;
      menu.maquettes.set(def.id, m);
      if (menu.gevraagd === def.id) zetNeer(m);
    })
    .catch((fout) => meldFout('circuit model', fout));
}

const kleur = (doel: THREE.Color, [r, g, b]: readonly number[], k = 1): THREE.Color =>
  doel.setRGB(r * k, g * k, b * k);

function zetNeer(m: Maquette): void {
  const t = menu.tafel;
  if (!t || m === menu.huidige) return;
  if (menu.huidige) t.sc.remove(menu.huidige.groep);
  menu.huidige = m;
  menu.wissel = 0;
  t.sc.add(m.groep);

  const { theme, straal: R } = m;
  kleur(t.zon.color, theme.sunCol);
  t.zon.intensity = Math.max(1.6, theme.zonI ?? 0);
  const [x, y, z] = theme.sunDir;
  t.zon.position.set(2 * R * x, 2 * R * Math.max(0.35, y), 2 * R * z);
  const c = t.zon.shadow.camera;
  c.left = c.bottom = -R;
  c.right = c.top = R;
  c.near = 1;
  c.far = 6 * R;
  c.updateProjectionMatrix();
  kleur(t.hemi.color, theme.ambTop, 1.4);
  kleur(t.hemi.groundColor, theme.ambBot);
}

function pasMaat(t: Tafel): void {
  const doek = t.r.domElement;
  const ratio = Math.min(maxDpr(), devicePixelRatio || 1);
  const w = doek.clientWidth;
  const h = doek.clientHeight;
  if (doek.width === Math.round(w * ratio) && doek.height === Math.round(h * ratio)) return;
  t.r.setPixelRatio(ratio);
  t.r.setSize(w, h, false);
  t.cam.aspect = w / h;
  t.cam.updateProjectionMatrix();
}

const plek: PathSample = { x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, 0] };

/** The light goes on, and its trail follows. */
function rijdStip(m: Maquette, dt: number): void {
  m.d = (m.d + RIJDT * dt) % m.path.totalLength;
  sampleAt(m.path, m.d, plek);
  m.stip.position.set(plek.x, plek.y + 3.5, plek.z);
  m.spoorPos.copyWithin(3, 0, m.spoorPos.length - 3);
  m.stip.position.toArray(m.spoorPos);
  m.spoor.geometry.attributes.position.needsUpdate = true;
}

function circFrame(ts: number): void {
  const t = menu.tafel;
  if (!t || !schermZichtbaar('scr-circuits')) {
    menu.loopt = false;
    return;
  }
  const dt = menu.laatst ? Math.min(0.05, (ts - menu.laatst) / 1000) : 0;
  menu.laatst = ts;
  pasMaat(t);
  const m = menu.huidige;
  if (m) {
    if (menu.sleep === null) menu.hoek += DRAAI * dt;
    menu.wissel = Math.min(1, menu.wissel + KOMT * dt);
    const e = 1 - (1 - menu.wissel) ** 3;
    m.groep.scale.setScalar(0.82 + 0.18 * e);
    richtCamera(t, m.straal, e);
    rijdStip(m, dt);
  }
  t.r.render(t.sc, t.cam);
  requestAnimationFrame(circFrame);
}

function richtCamera({ cam, r }: Tafel, straal: number, e: number): void {
  const w = r.domElement.clientWidth;
  const h = r.domElement.clientHeight;
  const R = straal * (w < BREED ? 3.6 : 3.4) * (1.2 - 0.2 * e);
  cam.position.set(Math.sin(menu.hoek) * R, 0.72 * R, Math.cos(menu.hoek) * R);
  cam.lookAt(0, -0.05 * straal, 0);
  const dicht = Math.max(5, 0.25 * R);
  if (Math.abs(dicht - cam.near) > 1) {
    cam.near = dicht;
    cam.far = 8 * R;
  }
  // A little to the left: the right column is the wider one.
  if (w >= BREED) cam.setViewOffset(w, h, Math.round(0.04 * w), 0, w, h);
  else cam.clearViewOffset();
  cam.updateProjectionMatrix();
}
