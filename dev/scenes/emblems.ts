/*
 * Draws either flat emblems in a grid of page cells or photographs of badges on cars, depending on
 * the query. The emblems are canvases put straight into the body. The cars go one by one onto a
 * shared stage, where each is pictured from the front and the back and copied into a 2D sheet
 * before it is removed.
 */
import * as THREE from 'three';
import { voegBadgesToe } from '../../src/cars/badges/badges';
import { EMBLEEM_TEKEN, embleemCanvas } from '../../src/cars/badges/emblems';
import { BADGE_PLEK } from '../../src/cars/base/makes';
import { carMesh } from '../../src/cars/carmesh';
import { layFloor, podium } from '../page/stage';

/**
 * Every make's emblem, large and at the sizes of the menus; with "merk" only those, filling the
 * picture. With "auto" (car types, or "alle") the badges on noses and tails instead; "kleur" is the
 * paint.
 */
export default function emblems(query: URLSearchParams): void {
  const auto = query.get('auto');
  if (auto) showCars(query, auto === 'alle' ? Object.keys(BADGE_PLEK) : auto.split(','));
  else showEmblems(query.get('merk')?.split(','));
}

function showEmblems(keuze?: string[]): void {
  document.body.innerHTML = '';
  document.body.style.cssText = 'display:flex;flex-wrap:wrap;align-content:flex-start';
  const names = keuze ?? [...Object.keys(EMBLEEM_TEKEN), 'onbekend'];
  for (const [i, brand] of names.entries()) {
    const cell = document.createElement('div');
    // The shift by one after eight cells makes a chessboard when eight fit in a row: cell 0 is
    // dark and cell 8, below it, is light.
    const light = (i + (i >> 3)) % 2 === 1;
    cell.style.cssText = `width:${keuze ? 560 : 232}px;padding:12px;text-align:center;color:#888`;
    cell.style.background = light ? '#e8e9ec' : '#1c1f25';
    for (const size of keuze ? [512] : [160, 48, 24]) {
      // Asked for at double the size it is shown at, 320 for 160, so that it stays sharp on a
      // dense screen.
      const canvas = embleemCanvas(brand, size * 2);
      canvas.style.width = `${size}px`;
      cell.append(canvas);
    }
    cell.append(document.createElement('br'), brand);
    document.body.append(cell);
  }
}

/** Nose and tail of each car, from close by. */
function showCars(query: URLSearchParams, types: string[]): void {
  const p = podium(query);
  layFloor(p);
  const gl = document.querySelector<HTMLCanvasElement>('#gl');
  const sheet = document.querySelector<HTMLCanvasElement>('#hudcv');
  const c = sheet?.getContext('2d');
  if (!gl || !sheet || !c) return;
  sheet.width = innerWidth * devicePixelRatio;
  sheet.height = innerHeight * devicePixelRatio;
  // An even number, so that a nose and its tail stay side by side. Eight types give 4 columns and
  // 16 pictures in 4 rows.
  const columns = 2 * Math.ceil(Math.sqrt(types.length / 2));
  const w = sheet.width / columns;
  const h = (w * innerHeight) / innerWidth;
  const paint = new THREE.Color(`#${query.get('kleur') ?? '9aa2ad'}`);
  let cell = 0;
  for (const type of types) {
    // THREE.Color holds the paint in linear light. Asking for the linear hex keeps those numbers,
    // so the digits differ from those in `kleur`.
    const hex = `#${paint.getHexString(THREE.LinearSRGBColorSpace)}`;
    const body = p.engine.mesh(carMesh(hex, '#1f2937', type), p.engine.carMaterial);
    voegBadgesToe(body, type, p.engine.carMaterial.envMap);
    p.groep.add(body);
    const box = new THREE.Box3().setFromObject(body);
    const place = BADGE_PLEK[type];
    for (const side of [1, -1]) {
      // A make without a height of its own for the tail uses that of the nose.
      const y = (side > 0 ? place.voor : place.achter) ?? place.voor;
      const z = side > 0 ? box.max.z : box.min.z;
      p.foto([0.5 * side, y + 0.35, z + 2.6 * side], [0, y, z], side > 0 ? 14 : 20);
      const x = (cell % columns) * w;
      const below = Math.floor(cell / columns) * h;
      c.drawImage(gl, x, below, w, h);
      c.fillText(type, x + 4, below + 12);
      cell++;
    }
    p.groep.remove(body);
  }
}
