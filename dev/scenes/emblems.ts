import * as THREE from 'three';
import { voegBadgesToe } from '../../src/cars/badges';
import { carMesh } from '../../src/cars/carmesh';
import { EMBLEEM_TEKEN, embleemCanvas } from '../../src/cars/emblems';
import { BADGE_PLEK } from '../../src/cars/makes';
import { podium, vloer } from '../stage';

/**
 * Every make's emblem, large and at the sizes of the menus; with "merk" only those, filling the
 * picture. With "auto" (car types, or "alle") the badges on bodies instead, seen from the front, or
 * from behind with "achter=1"; "kleur" is the paint. One type alone is shown from close by.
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

function toonAutos(vraag: URLSearchParams, types: string[]): void {
  const p = podium(vraag);
  vloer(p);
  const kant = vraag.get('achter') ? -1 : 1;
  const perRij = Math.ceil(Math.sqrt(types.length));
  const breed = perRij * 2.5;
  types.forEach((type, i) => {
    const verf = new THREE.Color(vraag.get('kleur') ? `#${vraag.get('kleur')}` : '#9aa2ad');
    const hex = `#${verf.getHexString(THREE.LinearSRGBColorSpace)}`;
    const body = p.engine.mesh(carMesh(hex, '#1f2937', type), p.engine.carMaterial);
    voegBadgesToe(body, type, p.engine.carMaterial.envMap);
    const rij = Math.floor(i / perRij);
    body.position.set(((i % perRij) - (perRij - 1) / 2) * -2.5 * kant, (perRij - 1 - rij) * 2.2, 0);
    p.groep.add(body);
  });
  if (types.length === 1) {
    const plek = BADGE_PLEK[types[0]];
    const y = (kant > 0 ? plek.voor : plek.achter) ?? plek.voor;
    p.foto([0.5 * kant, y + 0.3, kant * 4.6], [0, y, kant * 2], 24);
    return;
  }
  const hoog = ((perRij - 1) * 2.2) / 2 + 0.75;
  p.foto([0.4 * kant, hoog + 0.3, kant * (3 + breed * 2.4)], [0, hoog, 0], 24);
}
