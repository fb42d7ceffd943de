/** The player's car behind the menu. */
import * as THREE from 'three';
import { cosActief } from '../../career/cosmetics';
import { shownCar } from '../../career/showroom';
import { comesLate, fetchCarModels, lacksModel } from '../../cars/loaded/library';
import { keepDrawing } from '../../core/acts';
import { media } from '../../core/base/device';
import { guarded, reportFault } from '../../core/base/guard';
import { clamp } from '../../core/base/math';
import { maxDpr } from '../../core/base/quality';
import { keuze } from '../../core/base/settings';
import { makeRenderer } from '../../core/picture/renderer';
import { el, mustFind } from '../base/dom';
import { nextFrame } from '../base/idle';
import { screenVisible } from '../base/screens';
import { shownColumn } from './aside';
import { endHighlight, markChange } from './highlight';
import { bouwStudio, type Studio } from './studio';
import { placeStudioCar, type ShownCar } from './studiocar';
import { placeFlames } from './studioflames';
import { frameStudio } from './studioframe';
import { garageStudio } from './studioview';

/** How fast the car turns by itself (rad/s), with a finger (rad/px), and how long it waits (ms). */
const TURN = 0.35;
const DRAG = 0.012;
const REST = 2500;
/** The same in a close-up, and how far it goes there (rad). */
const DRAG_CLOSE = 0.008;
const MOST_CLOSE = 1.2;

interface PreviewPicture {
  r: THREE.WebGLRenderer;
  sc: THREE.Scene;
  cam: THREE.PerspectiveCamera;
  studio: Studio;
}

const preview = {
  beeld: null as PreviewPicture | null,
  auto: null as ShownCar | null,
  /** wanted angle of the table */
  hoek: 0.7,
  sleep: null as number | null,
  los: -1e4,
  /** the looks of the car that shows, or that is on its way */
  such: '',
  /** the category whose change lights up once the car shows it */
  changed: '',
};

/** The part of the canvas that no menu covers: its size and how far its middle lies off (px). */
const freeRoom = { w: 1, h: 1, dx: 0, dy: 0 };

/**
 * Shows the car as the settings have it now; only when something about it changed. Building one takes
 * a while, so whatever was tapped shows first; of several taps only the last car is built.
 */
export function buildPreview(): void {
  const { beeld: picture } = preview;
  if (!picture) return;
  const type = shownCar();
  const cos = cosActief(false);
  const such = JSON.stringify([type, keuze.kleur, keuze.kwaliteit, cos]);
  if (such === preview.such) return;
  preview.such = such;
  // A tap that changed nothing may have left it.
  preview.changed = '';
  const show = (): void => {
    if (such !== preview.such) return;
    endHighlight();
    preview.auto = placeStudioCar(picture.studio, type, keuze.kleur, cos);
    placeFlames(picture.studio.flames, type, cos, preview.auto);
    if (preview.changed) markChange(preview.auto.group, preview.changed);
    if (lacksModel(type)) replaceLater(type);
  };
  // The car on the stage stays until the next one's model is here.
  building = Promise.all([fetchCarModels([type]), nextFrame().then(nextFrame)]).then(() => {
    guarded('car preview', show);
    picture.r.domElement.classList.add('klaar');
  });
}

/** A plain car makes room for its model when that comes after all, or with the next look at the menu. */
function replaceLater(type: string): void {
  preview.such = '';
  void comesLate(type).then((came) => {
    if (came && screenVisible('scr-start')) buildPreview();
  });
}

let building: Promise<void> = Promise.resolve();

/** Once the car that was asked for last stands there. */
export const previewReady = (): Promise<void> => building;

/** Lets the change of a category be seen: the lights flash and the part lights up. */
export function showChange(cat: string): void {
  garageStudio.puls = 1;
  preview.changed = cat;
}

/** How far down these buttons reach, which lie over the top of the picture (px). */
const topButtons = (frame: DOMRect, ids: readonly string[]): number =>
  Math.max(
    0,
    ...ids.map((id) => {
      const button = el(id)?.getBoundingClientRect();
      return button?.width ? button.bottom - frame.top : 0;
    }),
  );

/** Finds the room that the menu, or an open panel with what stands beside it, leaves for the car. */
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
    const below = cell.top - frame.top;
    if (below > 0.15 * h && below < h) {
      const top = topButtons(frame, ['gk203-inst', 'btn-vol-zwevend', 'g-zoom']);
      freeRoom.h = below - top;
      freeRoom.dy = Math.round((h - freeRoom.h) / 2 - top);
    }
  } else if (cell.left - frame.left > 0.3 * w) {
    const right = cell.left - frame.left;
    const column = shownColumn()?.getBoundingClientRect();
    const top = column ? column.top - frame.top : 0;
    const left = column ? Math.max(0, Math.min(right - 140, column.right - frame.left)) : 0;
    if (column && right * top > (right - left) * h) {
      // The band above the column is larger than the strip beside it.
      freeRoom.h = top;
      freeRoom.dy = Math.round((h - top) / 2);
      freeRoom.w = right;
    } else {
      freeRoom.w = right - left;
    }
    freeRoom.dx = Math.round((w - freeRoom.w) / 2 - (right - freeRoom.w));
  } else if (cell.right - frame.left < 0.7 * w) {
    const left = cell.right - frame.left;
    // A tip hangs at the right, the buttons at the top, and the next goal lies below the car.
    const tip = el('gk-tip-garage')?.getBoundingClientRect();
    const right = tip?.width && tip.left > cell.right ? tip.left - frame.left : w;
    const top = topButtons(frame, ['gk203-inst']);
    const goal = el('gk-doel')?.getBoundingClientRect();
    const low = goal?.width && goal.left >= cell.right ? goal.top - frame.top : h;
    freeRoom.w = right - left;
    freeRoom.dx = Math.round((w - left - right) / 2);
    freeRoom.h = Math.max(0.5 * h, low) - top;
    freeRoom.dy = Math.round((h - freeRoom.h) / 2 - top);
  }
}

function fitSize({ r, cam }: PreviewPicture): void {
  const canvas = r.domElement;
  const ratio = Math.min(maxDpr(), devicePixelRatio || 1);
  const w = canvas.clientWidth;
  const h = canvas.clientHeight;
  if (canvas.width !== Math.floor(w * ratio) || canvas.height !== Math.floor(h * ratio)) {
    r.setPixelRatio(ratio);
    r.setSize(w, h, false);
    cam.aspect = w / h;
  }
  measureFreeRoom(canvas);
  cam.setViewOffset(w, h, freeRoom.dx, freeRoom.dy, w, h);
}

function frame(passed: number, ts: number): boolean {
  const { beeld: picture } = preview;
  if (!picture || !screenVisible('scr-start')) return false;
  // Its first step is long: the car stands in its place at once.
  const dt = passed ? Math.min(0.05, passed) : 1;
  const whole = garageStudio.focus === 'overzicht';
  const itself = whole && preview.sleep === null && ts - preview.los > REST;
  if (itself && dt < 1 && !media('(prefers-reduced-motion: reduce)')) preview.hoek += TURN * dt;
  fitSize(picture);
  const room = {
    h: freeRoom.h / picture.r.domElement.clientHeight,
    aspect: freeRoom.w / freeRoom.h,
  };
  frameStudio(picture.studio, preview.auto, picture.cam, room, preview.hoek, ts / 1000, dt);
  picture.r.render(picture.sc, picture.cam);
  return true;
}

/** Lets the car turn again; it sleeps whenever the menu is out of sight. */
export function wakker(): void {
  if (preview.beeld) keepDrawing('car preview', frame);
}

function followFinger(canvas: HTMLCanvasElement): void {
  canvas.addEventListener('pointerdown', (e) => {
    preview.sleep = e.clientX;
    canvas.setPointerCapture(e.pointerId);
  });
  canvas.addEventListener('pointermove', (e) => {
    if (preview.sleep === null) return;
    const moved = clamp(e.clientX - preview.sleep, -200, 200);
    if (garageStudio.focus === 'overzicht') preview.hoek += moved * DRAG;
    else {
      const turned = garageStudio.focusDraai + moved * DRAG_CLOSE;
      garageStudio.focusDraai = clamp(turned, -MOST_CLOSE, MOST_CLOSE);
    }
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
