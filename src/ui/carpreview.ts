/** The player's car behind the menu. */
import * as THREE from 'three';
import { cosActief } from '../career/cosmetics';
import { raceType } from '../career/garagecar';
import { fetchCarModels } from '../cars/loaded/library';
import { maakAutoModel } from '../cars/model';
import { canvasTex } from '../core/canvas';
import { media } from '../core/device';
import { guarded, reportFault } from '../core/guard';
import { clamp } from '../core/math';
import { maxDpr } from '../core/quality';
import { makeRenderer } from '../core/renderer';
import { keuze } from '../core/settings';
import { el, mustFind } from './dom';
import { screenVisible } from './screens';
import { bouwStudio, type Studio, TURNTABLE_TOP, VIEW_ANGLE } from './studio';

/** How fast the car turns by itself (rad/s), with a finger (rad/px), and how long it waits (ms). */
const TURN = 0.35;
const DRAG = 0.012;
const REST = 2500;
/** How quickly the table and the camera follow (1/s). */
const FOLLOW = 6;
const CAMERA_HEIGHT = 3.4;

interface PreviewPicture {
  r: THREE.WebGLRenderer;
  sc: THREE.Scene;
  cam: THREE.PerspectiveCamera;
  studio: Studio;
}

const preview = {
  beeld: null as PreviewPicture | null,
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
const freeRoom = { w: 1, h: 1, dx: 0, dy: 0 };

const lookAt = new THREE.Vector3(0, 0.6, 0);
const eye = new THREE.Vector3(4, 2, 9);
const eyeTarget = new THREE.Vector3();

/** Puts the chosen car on the table. */
function assembleCar({ studio }: PreviewPicture): void {
  const { draai, spiegel, env } = studio;
  const old = draai.getObjectByName('auto');
  old?.removeFromParent();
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
  const bounds = new THREE.Box3();
  for (const { pivot } of model.wielen) bounds.expandByObject(pivot);
  const size = new THREE.Box3().setFromObject(auto);
  const below = Math.max(bounds.min.y, size.min.y);
  preview.R = size.getBoundingSphere(new THREE.Sphere()).radius;
  preview.H = size.max.y;
  auto.position.y = TURNTABLE_TOP - below;
  const picture = auto.clone();
  picture.position.y = -TURNTABLE_TOP - below;
  spiegel.add(picture);
  auto.add(shadow(size, below));
  draai.add(auto);
}

let shadowMaterial: THREE.MeshBasicMaterial | undefined;

/** The dark patch under a car that makes it stand on its wheels. */
function shadow(size: THREE.Box3, below: number): THREE.Mesh {
  shadowMaterial ??= new THREE.MeshBasicMaterial({
    map: canvasTex(128, 128, (ctx, w) => {
      const round = ctx.createRadialGradient(w / 2, w / 2, 8, w / 2, w / 2, w / 2);
      round.addColorStop(0, 'rgba(0,0,0,0.9)');
      round.addColorStop(0.6, 'rgba(0,0,0,0.55)');
      round.addColorStop(1, 'rgba(0,0,0,0)');
      ctx.fillStyle = round;
      ctx.fillRect(0, 0, w, w);
    }),
    transparent: true,
    depthWrite: false,
  });
  const { x, z } = size.getSize(new THREE.Vector3());
  const face = new THREE.Mesh(new THREE.PlaneGeometry(x * 1.3, z * 1.15), shadowMaterial);
  face.rotation.x = -Math.PI / 2;
  face.position.y = below + 0.006;
  face.renderOrder = 3;
  return face;
}

/** Shows the car as the settings have it now; only when something about it changed. */
export function buildPreview(): void {
  const { beeld: picture } = preview;
  if (!picture) return;
  const such = JSON.stringify([raceType(), keuze.kleur, keuze.kwaliteit, cosActief(false)]);
  if (such === preview.auto) return;
  preview.auto = such;
  // The car that is on the table stays until the next one is here.
  const show = () => {
    if (such === preview.auto) guarded('car preview', () => assembleCar(picture));
  };
  void fetchCarModels([raceType()]).then(show);
}

/** Finds the room that the menu, or an open panel, leaves for the car. */
function measureFreeRoom(canvas: HTMLCanvasElement): void {
  const w = canvas.clientWidth;
  const h = canvas.clientHeight;
  const frame = canvas.getBoundingClientRect();
  Object.assign(freeRoom, { w, h, dx: 0, dy: 0 });
  const openPanel =
    document.querySelector<HTMLElement>('.m-paneel:not([hidden])') ??
    el('scr-start')?.querySelector<HTMLElement>('.m-hoofd');
  const cell = openPanel?.getBoundingClientRect();
  if (!cell?.width) return;
  if (cell.width >= 0.9 * w) {
    const top = cell.top - frame.top;
    if (top > 0.15 * h && top < h) {
      freeRoom.h = top;
      freeRoom.dy = Math.round((h - top) / 2);
    }
  } else if (cell.left - frame.left > 0.3 * w) {
    freeRoom.w = cell.left - frame.left;
    freeRoom.dx = Math.round((w - freeRoom.w) / 2);
  } else if (cell.right - frame.left < 0.7 * w) {
    freeRoom.w = w - (cell.right - frame.left);
    freeRoom.dx = -Math.round((w - freeRoom.w) / 2);
  }
}

function fitSize({ r, cam }: PreviewPicture): void {
  const canvas = r.domElement;
  const ratio = Math.min(maxDpr(), devicePixelRatio || 1);
  const w = canvas.clientWidth;
  const h = canvas.clientHeight;
  if (canvas.width !== Math.round(w * ratio) || canvas.height !== Math.round(h * ratio)) {
    r.setPixelRatio(ratio);
    r.setSize(w, h, false);
    cam.aspect = w / h;
  }
  measureFreeRoom(canvas);
  cam.setViewOffset(w, h, freeRoom.dx, freeRoom.dy, w, h);
}

/** Stands as far off as the whole car needs in the free room. */
function aimCamera({ cam, sc }: PreviewPicture, t: number, dt: number): void {
  const v =
    2 * Math.atan(Math.tan((cam.fov * Math.PI) / 360) * (freeRoom.h / cam.view!.fullHeight));
  const b = 2 * Math.atan(Math.tan(v / 2) * (freeRoom.w / freeRoom.h));
  const d = (preview.R / Math.sin(Math.min(v, b) / 2)) * 1.04;
  const middle = Math.max(0.5, 0.45 * preview.H);
  if (sc.fog instanceof THREE.Fog) {
    sc.fog.near = Math.max(12, d + 2);
    sc.fog.far = Math.max(26, d + 18);
  }
  const height = middle + (1.4 * d) / 9 + 0.05 * Math.sin(0.4 * t);
  eyeTarget.set(Math.sin(VIEW_ANGLE) * d, height, Math.cos(VIEW_ANGLE) * d);
  const k = 1 - Math.exp(-CAMERA_HEIGHT * dt);
  eye.lerp(eyeTarget, k);
  lookAt.y += (middle - lookAt.y) * k;
  cam.position.copy(eye);
  cam.lookAt(lookAt);
}

function frame(ts: number): void {
  const { beeld: picture } = preview;
  const begin = el('opening');
  if (!picture || !screenVisible('scr-start') || (begin && !begin.classList.contains('weg'))) {
    preview.loopt = false;
    return;
  }
  const dt = preview.laatst ? Math.min(0.05, (ts - preview.laatst) / 1000) : 1;
  preview.laatst = ts;
  const itself = preview.sleep === null && ts - preview.los > REST;
  if (itself && dt < 1 && !media('(prefers-reduced-motion: reduce)')) preview.hoek += TURN * dt;
  preview.nu += (preview.hoek - preview.nu) * (1 - Math.exp(-FOLLOW * dt));
  picture.studio.draai.rotation.y = preview.nu;
  picture.studio.spiegel.rotation.y = preview.nu;
  fitSize(picture);
  aimCamera(picture, ts / 1000, dt);
  picture.r.render(picture.sc, picture.cam);
  picture.r.domElement.classList.add('klaar');
  requestAnimationFrame(frame);
}

/** Lets the car turn again; it sleeps whenever the menu is out of sight. */
export function wakker(): void {
  if (!preview.beeld || preview.loopt) return;
  preview.loopt = true;
  preview.laatst = 0;
  requestAnimationFrame(frame);
}

function followFinger(canvas: HTMLCanvasElement): void {
  canvas.addEventListener('pointerdown', (e) => {
    preview.sleep = e.clientX;
    canvas.setPointerCapture(e.pointerId);
  });
  canvas.addEventListener('pointermove', (e) => {
    if (preview.sleep === null) return;
    preview.hoek += clamp(e.clientX - preview.sleep, -200, 200) * DRAG;
    preview.sleep = e.clientX;
  });
  for (const end of ['pointerup', 'pointercancel'] as const)
    canvas.addEventListener(end, () => {
      preview.sleep = null;
      preview.los = performance.now();
    });
}

/** Sets up the car behind the menu. Without 3D the menu does without it. */
export function startPreview(): void {
  const canvas = mustFind('pv-cv') as HTMLCanvasElement;
  try {
    const r = makeRenderer({ canvas, antialias: true, alpha: true });
    r.shadowMap.enabled = true;
    const sc = new THREE.Scene();
    const cam = new THREE.PerspectiveCamera(30, 2, 0.1, 100);
    preview.beeld = { r, sc, cam, studio: bouwStudio(r, sc) };
  } catch (error) {
    reportFault('car preview', error);
    canvas.hidden = true;
    return;
  }
  followFinger(canvas);
  buildPreview();
  wakker();
}
