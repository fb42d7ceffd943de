import * as THREE from 'three';
import { maakAutoModel } from '../../src/cars/model';
import type { Vec3 } from '../../src/core/math';
import { COSMETICA } from '../../src/data/cosmetics';
import { podium, vloer } from '../stage';

/** Every car type with a paint that suits it. */
const TYPES: Readonly<Record<string, string>> = {
  gt: '#e11d48',
  hyper: '#ff6600',
  vulcano: '#a3161b',
  furia: '#facc15',
  elektra: '#2563eb',
  retro: '#16a34a',
  rally: '#2563eb',
  audax: '#0891b2',
  bavaro: '#9333ea',
  skyrunner: '#f8fafc',
  stallion: '#ff6600',
  volks: '#f8fafc',
  tokai: '#f8fafc',
  trail: '#16a34a',
  brute: '#3a3d42',
  divez: '#ff6600',
  formule: '#ff6600',
};

/** Where the camera stands, in the car frame. */
const BLIK: Readonly<Record<string, Vec3>> = {
  voor: [0.8, 0.3, 1],
  zij: [1, 0.1, 0],
  achter: [0.75, 0.34, -1],
  boven: [0.02, 1, 0.05],
  neus: [0.1, 0.16, 1],
  staart: [-0.1, 0.2, -1],
};

/**
 * Complete cars in the open air.
 * Query: type (or "alle"), kleur = hex, any look category = item, rij = a category whose items stand
 * side by side, view = voor | zij | achter | boven | neus | staart, race=1, night=1, theme, ver.
 */
export default function carmodel(vraag: URLSearchParams): void {
  const p = podium(vraag, vraag.has('night') ? 'nacht' : 'dag');
  vloer(p, vraag.has('night') ? '#3b3f45' : '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const rij = vraag.get('rij');
  const type = vraag.get('type') ?? 'gt';
  const types = type === 'alle' ? Object.keys(TYPES) : type.split(',');
  const looks = rij ? COSMETICA[rij].items.map((i) => ({ [rij]: i.id })) : [{}];
  const autos = types.flatMap((t) => looks.map((look) => ({ t, look })));
  const perRij = autos.length > 4 ? Math.ceil(autos.length / Math.ceil(autos.length / 6)) : autos.length;
  const view = BLIK[vraag.get('view') ?? 'voor'] ?? BLIK.voor;

  // The camera looks with the sun, whichever way the theme has it.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const draai = Math.atan2(zx, zz) - Math.atan2(view[0], view[2]) + Number(vraag.get('zon') ?? 0.6);
  const rek = new THREE.Group();
  rek.rotation.y = draai;
  p.groep.add(rek);

  autos.forEach(({ t, look }, i) => {
    const cos: Record<string, string> = {};
    for (const cat of [...Object.keys(COSMETICA), 'kentekenTekst']) {
      const id = vraag.get(cat);
      if (id) cos[cat] = id;
    }
    Object.assign(cos, look);
    const kleur = vraag.has('kleur') ? `#${vraag.get('kleur')}` : (TYPES[t] ?? '#888888');
    const { body, wielen, schijfMat } = maakAutoModel(t, kleur, cos, env, vraag.has('race'));
    schijfMat.emissiveIntensity = Number(vraag.get('heet') ?? 0);
    const auto = new THREE.Group();
    auto.add(body, ...wielen.map((w) => w.pivot));
    for (const w of wielen) if (w.front) w.pivot.rotation.y = Number(vraag.get('stuur') ?? 0.3);
    const x = (i % perRij) - (perRij - 1) / 2;
    auto.position.set(x * 3.1, 0, -Math.floor(i / perRij) * 6 - Math.abs(x) * 0.4);
    rek.add(auto);
  });

  const grote = type === 'brute' || type === 'divez' ? 1.35 : 1;
  const rijen = Math.ceil(autos.length / perRij);
  const ver = (autos.length === 1 ? 7.4 * grote : 5 + 4.4 * perRij) * Number(vraag.get('ver') ?? 1);
  const midden = new THREE.Vector3(0, 0.62 * grote, -(rijen - 1) * 3);
  const oog = new THREE.Vector3(...view).normalize().multiplyScalar(ver).add(midden);
  oog.applyEuler(rek.rotation);
  midden.applyEuler(rek.rotation);
  p.foto([oog.x, oog.y, oog.z], [midden.x, midden.y, midden.z], 34);
}
