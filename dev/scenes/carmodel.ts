import * as THREE from 'three';
import type { CarModel } from '../../src/cars/base/types';
import { koplampBundels } from '../../src/cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import { fetchCarModels } from '../../src/cars/loaded/library';
import { maakAutoModel } from '../../src/cars/model';
import { maakRaceAuto, raceModel } from '../../src/cars/racecar';
import { wielLod } from '../../src/cars/wheels/wheellod';
import type { Vec3 } from '../../src/core/base/math';
import { AI_COLORS_ALL } from '../../src/core/base/settings';
import { COSMETICA } from '../../src/data/cosmetics';
import { themeFor } from '../../src/track/model/themes';
import { layFloor, podium } from '../page/stage';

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
const VIEW_NAMES: Readonly<Record<string, Vec3>> = {
  voor: [0.8, 0.3, 1],
  zij: [1, 0.1, 0],
  achter: [0.75, 0.34, -1],
  boven: [0.02, 1, 0.05],
  neus: [0.1, 0.16, 1],
  staart: [-0.1, 0.2, -1],
};

/** Cars a row. */
const CAR_ROW = 3;

/**
 * Complete cars in the open air.
 * Query: type = one, several with commas between them, or "alle"; grid = 1 for the six cars of a
 * race (type: all of them); kleur = hex; any look category = item; rij = a category whose items
 * stand side by side; view = voor | zij | achter | boven | neus | staart; race, night, rem (braking),
 * heet (glow of the discs) = 1; drawn = 1 leaves the loaded models out; theme, ver (factor on the distance), zon (turn of the sun, rad).
 */
export default async function carmodel(query: URLSearchParams): Promise<void> {
  const night = query.has('night');
  const p = podium(query, night ? 'nacht' : 'dag');
  const theme = themeFor(query.get('theme') ?? (night ? 'nacht' : 'dag'));
  layFloor(p, night ? '#3b3f45' : '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const type = query.get('type') ?? 'gt';
  const types = type === 'alle' ? Object.keys(TYPES) : type.split(',');
  if (!query.has('drawn')) await fetchCarModels(types);
  const chosen: Record<string, string> = {};
  for (const cat of [...Object.keys(COSMETICA), 'kentekenTekst']) {
    const id = query.get(cat);
    if (id) chosen[cat] = id;
  }
  const colourOf = (t: string) =>
    query.has('kleur') ? `#${query.get('kleur')}` : (TYPES[t] ?? '#e11d48');
  const row = query.get('rij');
  const looks = row ? COSMETICA[row].items.map((i) => ({ [row]: i.id })) : [{}];
  const race = query.has('race') || night;
  const begin = performance.now();
  const models: CarModel[] = query.has('grid')
    ? AI_COLORS_ALL.slice(0, 6).map((color, i) =>
        maakRaceAuto(
          { isPlayer: i === 0, number: i + 1, color, type: types[i % types.length] },
          env,
        ),
      )
    : types.flatMap((t) =>
        looks.map((l) => maakAutoModel(t, colourOf(t), { ...chosen, ...l }, env, race)),
      );

  const buildTime = Math.round(performance.now() - begin);
  const perRow = Math.min(models.length, CAR_ROW);
  const rows = Math.ceil(models.length / perRow);
  const view = VIEW_NAMES[query.get('view') ?? 'voor'] ?? VIEW_NAMES.voor;
  // The camera has the sun behind it, and every car turns the asked side toward it.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const rack = new THREE.Group();
  rack.rotation.y = Math.atan2(zx, zz) + Number(query.get('zon') ?? 0.6);
  p.groep.add(rack);
  const autos = models.map((model, i) => {
    const { body, wielen, schijfMat } = model;
    schijfMat.emissiveIntensity = Number(query.get('heet') ?? 0);
    const group = new THREE.Group();
    group.add(body, ...wielen.map((w) => w.pivot));
    for (const w of wielen) if (w.front) w.pivot.rotation.y = 0.3;
    const x = (i % perRow) - (perRow - 1) / 2;
    group.position.set(x * 5, 0, -Math.floor(i / perRow) * 5);
    group.rotation.y = -Math.atan2(view[0], view[2]);
    rack.add(group);
    return { group, model: raceModel(model), speed: 0 };
  });

  const large = type === 'brute' || type === 'divez' ? 1.35 : 1;
  const far = (autos.length === 1 ? 7.4 * large : 4 + 6 * perRow) * Number(query.get('ver') ?? 1);
  const middle = new THREE.Vector3(0, 0.62 * large, -(rows - 1) * 2.5);
  const height = Math.max(view[1] / Math.hypot(...view), rows > 1 ? 0.36 : 0);
  const eye = new THREE.Vector3(0, height, Math.sqrt(1 - height * height))
    .multiplyScalar(far)
    .add(middle);
  eye.applyEuler(rack.rotation);
  middle.applyEuler(rack.rotation);
  p.engine.camera.position.copy(eye);

  if (race) {
    const rem = query.has('rem') ? 1 : 0;
    koplampBundels({ cars: autos, theme });
    for (const auto of autos) {
      voegRemlichtenToe(auto.model);
      updateRemlichten({ input: { rem, forward: -rem }, theme }, auto, 0, 1);
      wielLod(auto);
    }
  }
  p.foto([eye.x, eye.y, eye.z], [middle.x, middle.y, middle.z], 34);
  const { calls, triangles } = p.engine.renderer.info.render;
  Object.assign(window, { __info: { calls, triangles, bouwtijd: buildTime } });
}
