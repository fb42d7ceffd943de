import * as THREE from 'three';
import type { CarModel } from '../../src/cars/base/types';
import { koplampBundels } from '../../src/cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import { maakAutoModel } from '../../src/cars/model';
import { maakRaceAuto } from '../../src/cars/racecar';
import { wielLod } from '../../src/cars/wheels/wheellod';
import type { Vec3 } from '../../src/core/math';
import { AI_COLORS_ALL } from '../../src/core/settings';
import { COSMETICA } from '../../src/data/cosmetics';
import { themeFor } from '../../src/track/themes';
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

/** Cars a row. */
const RIJ = 3;

/**
 * Complete cars in the open air.
 * Query: type = one, several with commas between them, or "alle"; grid = 1 for the six cars of a
 * race (type: all of them); kleur = hex; any look category = item; rij = a category whose items
 * stand side by side; view = voor | zij | achter | boven | neus | staart; race, night, rem (braking),
 * heet (glow of the discs) = 1; theme, ver (factor on the distance), zon (turn of the sun, rad).
 */
export default function carmodel(vraag: URLSearchParams): void {
  const nacht = vraag.has('night');
  const p = podium(vraag, nacht ? 'nacht' : 'dag');
  const thema = themeFor(vraag.get('theme') ?? (nacht ? 'nacht' : 'dag'));
  vloer(p, nacht ? '#3b3f45' : '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const type = vraag.get('type') ?? 'gt';
  const types = type === 'alle' ? Object.keys(TYPES) : type.split(',');
  const gekozen: Record<string, string> = {};
  for (const cat of [...Object.keys(COSMETICA), 'kentekenTekst']) {
    const id = vraag.get(cat);
    if (id) gekozen[cat] = id;
  }
  const kleurVan = (t: string) => (vraag.has('kleur') ? `#${vraag.get('kleur')}` : TYPES[t]);
  const rij = vraag.get('rij');
  const looks = rij ? COSMETICA[rij].items.map((i) => ({ [rij]: i.id })) : [{}];
  const race = vraag.has('race') || nacht;
  const begin = performance.now();
  const modellen: CarModel[] = vraag.has('grid')
    ? AI_COLORS_ALL.slice(0, 6).map((color, i) =>
        maakRaceAuto(
          { isPlayer: i === 0, number: i + 1, color, type: types[i % types.length] },
          env,
        ),
      )
    : types.flatMap((t) =>
        looks.map((l) => maakAutoModel(t, kleurVan(t), { ...gekozen, ...l }, env, race)),
      );

  const bouwtijd = Math.round(performance.now() - begin);
  const perRij = Math.min(modellen.length, RIJ);
  const rijen = Math.ceil(modellen.length / perRij);
  const view = BLIK[vraag.get('view') ?? 'voor'] ?? BLIK.voor;
  // The camera has the sun behind it, and every car turns the asked side toward it.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const rek = new THREE.Group();
  rek.rotation.y = Math.atan2(zx, zz) + Number(vraag.get('zon') ?? 0.6);
  p.groep.add(rek);
  const autos = modellen.map(({ body, wielen, schijfMat }, i) => {
    schijfMat.emissiveIntensity = Number(vraag.get('heet') ?? 0);
    const group = new THREE.Group();
    group.add(body, ...wielen.map((w) => w.pivot));
    for (const w of wielen) if (w.front) w.pivot.rotation.y = 0.3;
    const x = (i % perRij) - (perRij - 1) / 2;
    group.position.set(x * 5, 0, -Math.floor(i / perRij) * 5);
    group.rotation.y = -Math.atan2(view[0], view[2]);
    rek.add(group);
    return { group, speed: 0, wheels: wielen };
  });

  const grote = type === 'brute' || type === 'divez' ? 1.35 : 1;
  const ver = (autos.length === 1 ? 7.4 * grote : 4 + 6 * perRij) * Number(vraag.get('ver') ?? 1);
  const midden = new THREE.Vector3(0, 0.62 * grote, -(rijen - 1) * 2.5);
  const hoog = Math.max(view[1] / Math.hypot(...view), rijen > 1 ? 0.36 : 0);
  const oog = new THREE.Vector3(0, hoog, Math.sqrt(1 - hoog * hoog))
    .multiplyScalar(ver)
    .add(midden);
  oog.applyEuler(rek.rotation);
  midden.applyEuler(rek.rotation);
  p.engine.camera.position.copy(oog);

  if (race) {
    const rem = vraag.has('rem') ? 1 : 0;
    koplampBundels({ cars: autos, theme: thema });
    for (const auto of autos) {
      voegRemlichtenToe(auto);
      updateRemlichten({ input: { rem, forward: -rem }, theme: thema }, auto, 0, 1);
      wielLod(auto);
    }
  }
  p.foto([oog.x, oog.y, oog.z], [midden.x, midden.y, midden.z], 34);
  const { calls, triangles } = p.engine.renderer.info.render;
  Object.assign(window, { __info: { calls, triangles, bouwtijd } });
}
