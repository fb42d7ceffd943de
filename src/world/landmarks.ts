import * as THREE from 'three';
import { decorAnim } from '../core/engine';
import { mulc, type Vec3 } from '../core/math';
import { leegMesh, type MeshData, type MeshInstance } from '../core/mesh';
import { rng } from '../core/noise';
import { kwaliteit } from '../core/quality';
import { punt, staaf, verf } from './base/shapes';
import { opLand } from './base/surface';
import type { Wereld } from './base/types';
import { lvWiek, lvWindmolenMast } from './town/far';
import { bouwBruggen } from './trackside/footbridge';

const BALLONNEN = ['#ff6600', '#e11d48', '#2563eb', '#facc15'];

/** Bridges over the road, turbines on the horizon, balloons by day, searchlights at night. */
export function bouwBezienswaardigheden(w: Wereld): void {
  const r = rng(w.path.samples.length * 13 + 5);
  const { sterren, regen } = w.theme;
  const laag = kwaliteit() === 'laag';
  bouwBruggen(w);
  if (['duin', 'bos', 'kust'].includes(w.bioom) && sterren < 1) bouwTurbines(w, r, laag ? 4 : 7);
  if (sterren < 0.5 && !regen && w.bioom !== 'stad' && !laag) bouwBallonnen(w, r);
  if (sterren >= 1 && !laag) bouwZoeklichten(w, r);
}

function bouwTurbines({ engine, groep, L, vloer }: Wereld, r: () => number, aantal: number): void {
  const a0 = r() * 2 * Math.PI;
  const plekken: (MeshInstance & { fase: number; snelheid: number })[] = [];
  for (let j = 0; j < aantal; j++) {
    const a = a0 + (j - aantal / 2) * 0.09 + (r() - 0.5) * 0.03;
    // A long circuit reaches farther one way than the other: step in until there is land.
    let ver = L.straal + 220 + r() * 160;
    while (ver > 200 && !opLand(L, L.cx + Math.cos(a) * ver, L.cz + Math.sin(a) * ver)) ver -= 40;
    const x = L.cx + Math.cos(a) * ver;
    const z = L.cz + Math.sin(a) * ver;
    const h = L.hoogte(x, z);
    if (h.d < 120 || (L.zeeNiveau !== null && h.y < L.zeeNiveau + 1)) continue;
    // The rotor (on -z) looks to the circuit, a little past it.
    const rot = r() * 0.6 - 0.3 + Math.PI / 2 - a;
    plekken.push({ x, y: vloer(x, z) - 1, z, rot, fase: r() * 6, snelheid: 0.7 + r() * 0.3 });
  }
  if (plekken.length === 0) return;
  const masten = engine.instanced(lvWindmolenMast(), plekken);
  masten.castShadow = false;
  masten.computeBoundingSphere();
  groep.add(masten);
  const naven = plekken.map(({ x, y, z, rot = 0 }) => ({
    x: x - Math.sin(rot) * 2.6,
    y: y + 72.7,
    z: z - Math.cos(rot) * 2.6,
  }));
  const rotors = engine.instanced(lvWiek(), naven);
  rotors.castShadow = rotors.receiveShadow = false;
  rotors.computeBoundingSphere();
  groep.add(rotors);
  const stand = new THREE.Object3D();
  decorAnim.push(function turbines(t) {
    for (let k = 0; k < plekken.length; k++) {
      const { rot = 0, fase, snelheid } = plekken[k];
      const { x, y, z } = naven[k];
      stand.position.set(x, y, z);
      stand.rotation.set(0, rot, fase + t * snelheid, 'YXZ');
      stand.updateMatrix();
      rotors.setMatrixAt(k, stand.matrix);
    }
    rotors.instanceMatrix.needsUpdate = true;
  });
}

/** A hot-air balloon about its envelope's middle: gores in two colours, ropes and a basket. */
export function ballon(kleur: Vec3): MeshData {
  const m = leegMesh();
  const banen = 16;
  // [height, radius] from the mouth to the crown (m)
  const lijn = [
    [-12, 1.5],
    [-9.2, 4.2],
    [-5.5, 7.2],
    [-1.5, 8.9],
    [2.5, 9.1],
    [6.2, 7.7],
    [9, 4.8],
    [10.4, 0],
  ] as const;
  const wit: Vec3 = [0.94, 0.94, 0.92];
  for (let k = 0; k < banen; k++) {
    const a0 = (k / banen) * 6.2832;
    const a1 = ((k + 1) / banen) * 6.2832;
    for (let q = 0; q + 1 < lijn.length; q++) {
      const op = (a: number, [y, r]: readonly [number, number]): Vec3 => [
        Math.cos(a) * r,
        y,
        Math.sin(a) * r,
      ];
      const midden = q === 3 || q === 2;
      const c = midden ? (k % 2 ? wit : kleur) : k % 4 === 0 ? wit : mulc(kleur, q < 2 ? 0.8 : 1);
      const [a, b, d, e] = [
        op(a0, lijn[q]),
        op(a1, lijn[q]),
        op(a1, lijn[q + 1]),
        op(a0, lijn[q + 1]),
      ];
      punt(m, a, b, d, c, [0, 0, 0]);
      if (q + 2 < lijn.length) punt(m, a, d, e, c, [0, 0, 0]);
    }
  }
  m.glad = 40;
  const riet = verf('#7c4a1e');
  for (const x of [-1, 1]) {
    for (const z of [-1, 1])
      staaf(m, [x * 0.9, -14.8, z * 0.9], [x * 1.05, -12, z * 1.05], 0.05, 0.05, 3, riet);
  }
  for (let k = 0; k < 4; k++) {
    const h = k * 1.5708 + 0.7854;
    const op = (a: number, y: number, r: number): Vec3 => [Math.cos(a) * r, y, Math.sin(a) * r];
    const [a, b, d, e] = [
      op(h, -16.6, 1.3),
      op(h + 1.5708, -16.6, 1.3),
      op(h + 1.5708, -14.8, 1.5),
      op(h, -14.8, 1.5),
    ];
    const c = mulc(riet, k % 2 ? 1 : 0.8);
    punt(m, a, b, d, c, [0, -15.5, 0]);
    punt(m, a, d, e, c, [0, -15.5, 0]);
  }
  return m;
}

function bouwBallonnen({ engine, groep, L }: Wereld, r: () => number): void {
  const grond = L.hoogte(L.cx, L.cz).y;
  const vloot = BALLONNEN.map((hex) => {
    const o = engine.mesh(ballon(verf(hex)));
    o.castShadow = false;
    groep.add(o);
    const straal = L.straal * (0.7 + r() * 0.9) + 60;
    const a0 = r() * 6.28;
    const hoog = grond + 90 + r() * 80;
    return { o, straal, a0, hoog, snelheid: 0.004 + r() * 0.004 };
  });
  const ballonnen = (t: number): void => {
    for (const { o, straal, a0, hoog, snelheid } of vloot) {
      const a = a0 + t * snelheid;
      o.position.set(
        L.cx + Math.cos(a) * straal,
        hoog + Math.sin(0.21 * t + a0) * 4,
        L.cz + Math.sin(a) * straal,
      );
      o.rotation.y = a * 3;
    }
  };
  ballonnen(0);
  decorAnim.push(ballonnen);
}

function bouwZoeklichten({ groep, L, vloer }: Wereld, r: () => number): void {
  const geo = new THREE.CylinderGeometry(14, 0.6, 420, 24, 1, true).translate(0, 210, 0);
  const mat = new THREE.MeshBasicMaterial({
    color: '#bfd7ff',
    transparent: true,
    opacity: 0.075,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    side: THREE.DoubleSide,
    fog: false,
  });
  const bundels = [0, 1, 2, 3].map((k) => {
    const a = (k / 4) * 2 * Math.PI + r() * 0.6;
    let ver = L.straal + 140 + r() * 120;
    while (ver > 200 && !opLand(L, L.cx + Math.cos(a) * ver, L.cz + Math.sin(a) * ver)) ver -= 40;
    const x = L.cx + Math.cos(a) * ver;
    const z = L.cz + Math.sin(a) * ver;
    const o = new THREE.Mesh(geo, mat);
    o.position.set(x, vloer(x, z), z);
    groep.add(o);
    return { o, f: r() * 6 };
  });
  decorAnim.push(function zoeklichten(t) {
    for (const { o, f } of bundels) {
      o.rotation.x = Math.sin(0.35 * t + f) * 0.45;
      o.rotation.z = Math.cos(0.27 * t + 1.3 * f) * 0.3;
    }
  });
}
