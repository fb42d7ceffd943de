import * as THREE from 'three';
import { cosActief } from '../career/cosmetics';
import { raceType } from '../career/garagecar';
import { maakAutoModel } from '../cars/model';
import { canvasTex } from '../core/canvas';
import { media } from '../core/device';
import { bewaak, meldFout } from '../core/guard';
import { clamp } from '../core/math';
import { maxDpr } from '../core/quality';
import { maakRenderer } from '../core/renderer';
import { keuze } from '../core/settings';
import { el, moet } from './dom';
import { schermZichtbaar } from './screens';
import { bouwStudio, DRAAI_TOP, KIJKHOEK, type Studio } from './studio';

/** How fast the car turns by itself (rad/s), with a finger (rad/px), and how long it waits (ms). */
const DRAAI = 0.35;
const SLEEP = 0.012;
const RUST = 2500;
/** How quickly the table and the camera follow (1/s). */
const VOLG = 6;
const CAMERA = 3.4;

interface Beeld {
  r: THREE.WebGLRenderer;
  sc: THREE.Scene;
  cam: THREE.PerspectiveCamera;
  studio: Studio;
}

const stand = {
  beeld: null as Beeld | null,
  /** wanted and present angle of the table */
  hoek: 0.7,
  nu: 0.7,
  sleep: null as number | null,
  los: -1e4,
  laatst: 0,
  loopt: false,
  /** bounding sphere and height of the car in view (m) */
  R: 2.75,
  H: 1.3,
  auto: '',
};

/** The part of the canvas that no menu covers: its size and how far its middle lies off (px). */
const vrij = { w: 1, h: 1, dx: 0, dy: 0 };

const zicht = new THREE.Vector3(0, 0.6, 0);
const oog = new THREE.Vector3(4, 2, 9);
const doelOog = new THREE.Vector3();

/** Puts the chosen car on the table. */
function bouwAuto({ studio }: Beeld): void {
  const { draai, spiegel, env } = studio;
  const oud = draai.getObjectByName('auto');
  oud?.removeFromParent();
  spiegel.clear();

  const model = maakAutoModel(raceType(), keuze.kleur, cosActief(false), env, false);
  const auto = new THREE.Group();
  auto.name = 'auto';
  auto.add(model.body);
  for (const { pivot, front } of model.wielen) {
    if (front) pivot.rotation.y += 0.3;
    auto.add(pivot);
  }
  // Cars differ in how low their tyres reach: each comes to stand on them.
  const band = new THREE.Box3();
  for (const { pivot } of model.wielen) band.expandByObject(pivot);
  const maat = new THREE.Box3().setFromObject(auto);
  const onder = Math.max(band.min.y, maat.min.y);
  stand.R = maat.getBoundingSphere(new THREE.Sphere()).radius;
  stand.H = maat.max.y;
  auto.position.y = DRAAI_TOP - onder;
  const beeld = auto.clone();
  beeld.position.y = -DRAAI_TOP - onder;
  spiegel.add(beeld);
  auto.add(schaduw(maat, onder));
  draai.add(auto);
}

let schaduwMat: THREE.MeshBasicMaterial | undefined;

/** The dark patch under a car that makes it stand on its wheels. */
function schaduw(maat: THREE.Box3, onder: number): THREE.Mesh {
  schaduwMat ??= new THREE.MeshBasicMaterial({
    map: canvasTex(128, 128, (ctx, w) => {
      const rond = ctx.createRadialGradient(w / 2, w / 2, 8, w / 2, w / 2, w / 2);
      rond.addColorStop(0, 'rgba(0,0,0,0.9)');
      rond.addColorStop(0.6, 'rgba(0,0,0,0.55)');
      rond.addColorStop(1, 'rgba(0,0,0,0)');
      ctx.fillStyle = rond;
      ctx.fillRect(0, 0, w, w);
    }),
    transparent: true,
    depthWrite: false,
  });
  const { x, z } = maat.getSize(new THREE.Vector3());
  const vlak = new THREE.Mesh(new THREE.PlaneGeometry(x * 1.3, z * 1.15), schaduwMat);
  vlak.rotation.x = -Math.PI / 2;
  vlak.position.y = onder + 0.006;
  vlak.renderOrder = 3;
  return vlak;
}

/** Shows the car as the settings have it now; only when something about it changed. */
export function bouwPreview(): void {
  const { beeld } = stand;
  if (!beeld) return;
  const zo = JSON.stringify([raceType(), keuze.kleur, keuze.kwaliteit, cosActief(false)]);
  if (zo === stand.auto) return;
  stand.auto = zo;
  bewaak('car preview', () => bouwAuto(beeld));
}

/** Finds the room that the menu, or an open panel, leaves for the car. */
function meetVrij(doek: HTMLCanvasElement): void {
  const w = doek.clientWidth;
  const h = doek.clientHeight;
  const kader = doek.getBoundingClientRect();
  Object.assign(vrij, { w, h, dx: 0, dy: 0 });
  const over =
    document.querySelector<HTMLElement>('.m-paneel:not([hidden])') ??
    el('scr-start')?.querySelector<HTMLElement>('.m-hoofd');
  const vak = over?.getBoundingClientRect();
  if (!vak?.width) return;
  if (vak.width >= 0.9 * w) {
    const top = vak.top - kader.top;
    if (top > 0.15 * h && top < h) {
      vrij.h = top;
      vrij.dy = Math.round((h - top) / 2);
    }
  } else if (vak.left - kader.left > 0.3 * w) {
    vrij.w = vak.left - kader.left;
    vrij.dx = Math.round((w - vrij.w) / 2);
  } else if (vak.right - kader.left < 0.7 * w) {
    vrij.w = w - (vak.right - kader.left);
    vrij.dx = -Math.round((w - vrij.w) / 2);
  }
}

function pasMaat({ r, cam }: Beeld): void {
  const doek = r.domElement;
  const ratio = Math.min(maxDpr(), devicePixelRatio || 1);
  const w = doek.clientWidth;
  const h = doek.clientHeight;
  if (doek.width !== Math.round(w * ratio) || doek.height !== Math.round(h * ratio)) {
    r.setPixelRatio(ratio);
    r.setSize(w, h, false);
    cam.aspect = w / h;
  }
  meetVrij(doek);
  cam.setViewOffset(w, h, vrij.dx, vrij.dy, w, h);
}

/** Stands as far off as the whole car needs in the free room. */
function richtCamera({ cam, sc }: Beeld, t: number, dt: number): void {
  const v = 2 * Math.atan(Math.tan((cam.fov * Math.PI) / 360) * (vrij.h / cam.view!.fullHeight));
  const b = 2 * Math.atan(Math.tan(v / 2) * (vrij.w / vrij.h));
  const d = (stand.R / Math.sin(Math.min(v, b) / 2)) * 1.04;
  const midden = Math.max(0.5, 0.45 * stand.H);
  if (sc.fog instanceof THREE.Fog) {
    sc.fog.near = Math.max(12, d + 2);
    sc.fog.far = Math.max(26, d + 18);
  }
  const hoog = midden + (1.4 * d) / 9 + 0.05 * Math.sin(0.4 * t);
  doelOog.set(Math.sin(KIJKHOEK) * d, hoog, Math.cos(KIJKHOEK) * d);
  const k = 1 - Math.exp(-CAMERA * dt);
  oog.lerp(doelOog, k);
  zicht.y += (midden - zicht.y) * k;
  cam.position.copy(oog);
  cam.lookAt(zicht);
}

function frame(ts: number): void {
  const { beeld } = stand;
  const begin = el('opening');
  if (!beeld || !schermZichtbaar('scr-start') || (begin && !begin.classList.contains('weg'))) {
    stand.loopt = false;
    return;
  }
  const dt = stand.laatst ? Math.min(0.05, (ts - stand.laatst) / 1000) : 1;
  stand.laatst = ts;
  const zelf = stand.sleep === null && ts - stand.los > RUST;
  if (zelf && dt < 1 && !media('(prefers-reduced-motion: reduce)')) stand.hoek += DRAAI * dt;
  stand.nu += (stand.hoek - stand.nu) * (1 - Math.exp(-VOLG * dt));
  beeld.studio.draai.rotation.y = stand.nu;
  beeld.studio.spiegel.rotation.y = stand.nu;
  pasMaat(beeld);
  richtCamera(beeld, ts / 1000, dt);
  beeld.r.render(beeld.sc, beeld.cam);
  beeld.r.domElement.classList.add('klaar');
  requestAnimationFrame(frame);
}

/** Lets the car turn again; it sleeps whenever the menu is out of sight. */
export function wakker(): void {
  if (!stand.beeld || stand.loopt) return;
  stand.loopt = true;
  stand.laatst = 0;
  requestAnimationFrame(frame);
}

function volgVinger(doek: HTMLCanvasElement): void {
  doek.addEventListener('pointerdown', (e) => {
    stand.sleep = e.clientX;
    doek.setPointerCapture(e.pointerId);
  });
  doek.addEventListener('pointermove', (e) => {
    if (stand.sleep === null) return;
    stand.hoek += clamp(e.clientX - stand.sleep, -200, 200) * SLEEP;
    stand.sleep = e.clientX;
  });
  for (const einde of ['pointerup', 'pointercancel'] as const)
    doek.addEventListener(einde, () => {
      stand.sleep = null;
      stand.los = performance.now();
    });
}

/** Sets up the car behind the menu. Without 3D the menu does without it. */
export function startPreview(): void {
  const doek = moet('pv-cv') as HTMLCanvasElement;
  try {
    const r = maakRenderer({ canvas: doek, antialias: true, alpha: true });
    r.shadowMap.enabled = true;
    const sc = new THREE.Scene();
    const cam = new THREE.PerspectiveCamera(30, 2, 0.1, 100);
    stand.beeld = { r, sc, cam, studio: bouwStudio(r, sc) };
  } catch (fout) {
    meldFout('car preview', fout);
    doek.hidden = true;
    return;
  }
  volgVinger(doek);
  bouwPreview();
  wakker();
}
