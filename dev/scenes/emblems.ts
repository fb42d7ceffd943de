import * as THREE from 'three';
import { voegBadgesToe } from '../../src/cars/badges/badges';
import { EMBLEEM_TEKEN, embleemCanvas } from '../../src/cars/badges/emblems';
import { BADGE_PLEK } from '../../src/cars/base/makes';
import { carMesh } from '../../src/cars/carmesh';
import { podium, vloer } from '../stage';

/**
 * Every make's emblem, large and at the sizes of the menus; with "merk" only those, filling the
 * picture. With "auto" (car types, or "alle") the badges on noses and tails instead; "kleur" is the
 * paint.
 */
export default function emblems(vraag: URLSearchParams): void {
  const auto = vraag.get('auto');
  if (auto) toonAutos(vraag, auto === 'alle' ? Object.keys(BADGE_PLEK) : auto.split(','));
  else toonEmblemen(vraag.get('merk')?.split(','));
}

function toonEmblemen(keuze?: string[]): void {
  document.body.innerHTML = '';
  document.body.style.cssText = 'display:flex;flex-wrap:wrap;align-content:flex-start';
  const namen = keuze ?? [...Object.keys(EMBLEEM_TEKEN), 'onbekend'];
  for (const [i, merk] of namen.entries()) {
    const vak = document.createElement('div');
    const licht = (i + (i >> 3)) % 2 === 1;
    vak.style.cssText = `width:${keuze ? 560 : 232}px;padding:12px;text-align:center;color:#888`;
    vak.style.background = licht ? '#e8e9ec' : '#1c1f25';
    for (const maat of keuze ? [512] : [160, 48, 24]) {
      const doek = embleemCanvas(merk, maat * 2);
      doek.style.width = `${maat}px`;
      vak.append(doek);
    }
    vak.append(document.createElement('br'), merk);
    document.body.append(vak);
  }
}

/** Nose and tail of each car, from close by. */
function toonAutos(vraag: URLSearchParams, types: string[]): void {
  const p = podium(vraag);
  vloer(p);
  const gl = document.querySelector<HTMLCanvasElement>('#gl');
  const vel = document.querySelector<HTMLCanvasElement>('#hudcv');
  const c = vel?.getContext('2d');
  if (!gl || !vel || !c) return;
  vel.width = innerWidth * devicePixelRatio;
  vel.height = innerHeight * devicePixelRatio;
  const kolommen = 2 * Math.ceil(Math.sqrt(types.length / 2));
  const w = vel.width / kolommen;
  const h = (w * innerHeight) / innerWidth;
  const verf = new THREE.Color(`#${vraag.get('kleur') ?? '9aa2ad'}`);
  let vak = 0;
  for (const type of types) {
    const hex = `#${verf.getHexString(THREE.LinearSRGBColorSpace)}`;
    const body = p.engine.mesh(carMesh(hex, '#1f2937', type), p.engine.carMaterial);
    voegBadgesToe(body, type, p.engine.carMaterial.envMap);
    p.groep.add(body);
    const doos = new THREE.Box3().setFromObject(body);
    const plek = BADGE_PLEK[type];
    for (const kant of [1, -1]) {
      const y = (kant > 0 ? plek.voor : plek.achter) ?? plek.voor;
      const z = kant > 0 ? doos.max.z : doos.min.z;
      p.foto([0.5 * kant, y + 0.35, z + 2.6 * kant], [0, y, z], kant > 0 ? 14 : 20);
      const x = (vak % kolommen) * w;
      const onder = Math.floor(vak / kolommen) * h;
      c.drawImage(gl, x, onder, w, h);
      c.fillText(type, x + 4, onder + 12);
      vak++;
    }
    p.groep.remove(body);
  }
}
