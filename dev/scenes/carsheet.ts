import * as THREE from 'three';
import { voegNummersToe } from '../../src/cars/badges/decal';
import { koplampBundels } from '../../src/cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import { fetchCarModels } from '../../src/cars/loaded/library';
import { getsDirty } from '../../src/cars/outfit/dirt';
import { PaintMaterial } from '../../src/cars/paint/paint';
import { maakRaceAuto } from '../../src/cars/racecar';
import { wielLod } from '../../src/cars/wheels/wheellod';
import type { Vec3 } from '../../src/core/base/math';
import { takePage } from '../../src/core/base/page';
import { AI_COLORS_ALL, type CosmeticChoice } from '../../src/core/base/settings';
import { CARS } from '../../src/data/cars/list';
import { themeFor } from '../../src/track/model/themes';
import { layFloor, podium } from '../page/stage';

const TYPES = CARS.map((car) => car.id).join();

interface ViewSide {
  eye: Vec3;
  target: Vec3;
  fov: number;
}

/** Where the camera stands, in the car frame; "jaag" is where the race camera stands. */
const VIEW_NAMES: Readonly<Record<string, ViewSide>> = {
  jaag: { eye: [0, 3, -8.4], target: [0, 0.55, 0], fov: 21 },
  voor: { eye: [4.4, 1.7, 5.6], target: [0, 0.6, 0], fov: 36 },
  zij: { eye: [8.4, 1.2, 0], target: [0, 0.62, 0], fov: 34 },
  achter: { eye: [4.2, 2.1, -5.6], target: [0, 0.6, 0], fov: 36 },
  links: { eye: [-8.4, 1.2, 0], target: [0, 0.62, 0], fov: 34 },
  boven: { eye: [0.01, 9, 0], target: [0, 0, 0], fov: 36 },
  neus: { eye: [0.4, 1, 8], target: [0, 0.6, 0], fov: 22 },
  staart: { eye: [0.4, 1.4, -8], target: [0, 0.6, 0], fov: 22 },
  kap: { eye: [1.6, 3.2, 5], target: [0, 0.5, 1.2], fov: 28 },
  bovenvoor: { eye: [0.01, 6, 1.9], target: [0, 0, 1.89], fov: 26 },
  hoek: { eye: [4.6, 1.5, 5.6], target: [0.75, 0.45, 1.95], fov: 16 },
  drempel: { eye: [5.6, 1.4, -3.6], target: [0.85, 0.35, -0.5], fov: 20 },
  uitlaat: { eye: [1.2, 1.1, -5.4], target: [0, 0.36, -2], fov: 26 },
};
const LARGE: readonly string[] = ['brute', 'divez'];

/**
 * A contact sheet of race cars, each in a picture of its own.
 * Query: type = ids with commas between them (default all), view = jaag | voor | zij | achter | links |
 * boven | neus | staart | kap | hoek | bovenvoor | drempel | uitlaat (several with commas), looks = what each car wears in turn, as in
 * "spoiler:gt,uitlaat:quad;sticker:turbo,view:boven", modellen = 1 for the loaded models, kolommen, maat = WxH of one picture, kleur = hex (default the opponents' colours),
 * speler = 1 for the player's model, leun = "dive,roll" of the body (rad), stuur = turn of the front wheels (rad), vuil = 0..1 of mud, night, rem = 1, kwaliteit, theme, zon (turn of the sun, rad),
 * ver (factor on the distance), binnen = 1 to see holes and faces that look inward in magenta. `__info` holds triangles, draw calls and building time of each car.
 */
export default async function carsheet(query: URLSearchParams): Promise<void> {
  const night = query.has('night');
  const { gl } = takePage();
  const [w, h] = (query.get('maat') ?? '420x300').split('x').map(Number);
  Object.assign(gl.style, { width: `${w}px`, height: `${h}px` });
  const p = podium(query, night ? 'nacht' : 'dag');
  layFloor(p, night ? '#3b3f45' : '#6f757c');
  const theme = themeFor(query.get('theme') ?? (night ? 'nacht' : 'dag'));
  const env = p.engine.envRT?.texture ?? null;
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const sun = Math.atan2(zx, zz);
  const types = (query.get('type') ?? TYPES).split(',');
  if (query.has('modellen')) await fetchCarModels(types);
  const looks = (query.get('looks') ?? '')
    .split(';')
    .map((text): CosmeticChoice => Object.fromEntries(text.split(',').map((w) => w.split(':'))));
  const viewsOf = (look: CosmeticChoice) =>
    look.view?.split('+') ?? (query.get('view') ?? 'jaag').split(',');
  const pictures = looks.reduce((sum, look) => sum + viewsOf(look).length, 0);
  const columns = Number(query.get('kolommen') ?? 4);

  const sheet = document.createElement('canvas');
  sheet.width = columns * w;
  sheet.height = Math.ceil((types.length * pictures) / columns) * h;
  Object.assign(sheet.style, { position: 'fixed', left: '0', top: '0', zIndex: '99' });
  const ctx = sheet.getContext('2d');
  document.body.append(sheet);

  const info: Record<string, number[]> = {};
  let nr = 0;
  const cars = types.flatMap((type, i) => looks.map((look) => ({ type, i, look })));
  for (const { type, i, look } of cars) {
    const colour = query.get('kleur');
    const color = colour ? `#${colour}` : AI_COLORS_ALL[i % AI_COLORS_ALL.length];
    const begin = performance.now();
    const isPlayer = query.has('speler');
    const model = maakRaceAuto(
      { isPlayer, number: i + 2, color, type, ...(query.has('looks') && { look }) },
      env,
    );
    const { body, wielen } = model;
    if (query.has('binnen')) {
      const giveAway = new THREE.MeshBasicMaterial({ color: '#ff00ff', side: THREE.BackSide });
      body.add(new THREE.Mesh(body.geometry, giveAway));
    }
    const [dive = 0, roll = 0] = (query.get('leun') ?? '').split(',').map(Number);
    body.rotation.set(dive, 0, roll);
    for (const { front, pivot } of wielen)
      if (front) pivot.rotation.y = Number(query.get('stuur') ?? 0);
    const buildTime = Math.round(performance.now() - begin);
    const dirt = Number(query.get('vuil'));
    if (dirt) getsDirty(model);
    if (model.mud) model.mud.value = dirt;
    if (theme.naam === 'nacht' && body.material instanceof PaintMaterial) {
      body.material.glows(color);
    }
    voegNummersToe(body, type, i + 2);
    const group = new THREE.Group();
    group.add(body, ...wielen.map((wheel) => wheel.pivot));
    p.groep.add(group);
    const auto = { group, model, speed: 0, isPlayer };
    koplampBundels({ cars: [auto], theme });
    voegRemlichtenToe(model);
    const rem = query.has('rem') ? 1 : 0;
    updateRemlichten({ input: { rem, forward: -rem }, theme }, auto, 0, 1);
    for (const view of viewsOf(look)) {
      const { eye, target, fov } = VIEW_NAMES[view] ?? VIEW_NAMES.jaag;
      const far = Number(query.get('ver') ?? 1) * (LARGE.includes(type) ? 1.4 : 1);
      // The sun stands beside and behind the camera, whatever side is looked at.
      group.rotation.y = sun + Number(query.get('zon') ?? 0.7) - Math.atan2(eye[0], eye[2]);
      group.updateMatrixWorld(true);
      const point = (q: Vec3, f: number): Vec3 => {
        const v = new THREE.Vector3(q[0] * f, q[1] * f, q[2] * f).applyMatrix4(group.matrixWorld);
        return [v.x, v.y, v.z];
      };
      const from = point(eye, far);
      p.engine.camera.position.set(...from);
      wielLod(auto);
      p.foto(from, point(target, far / Number(query.get('ver') ?? 1)), fov);
      ctx?.drawImage(gl, (nr % columns) * w, Math.floor(nr / columns) * h, w, h);
      nr++;
    }
    let triangles = 0;
    let draws = 0;
    group.traverseVisible((o) => {
      if (!(o instanceof THREE.Mesh)) return;
      const geo: THREE.BufferGeometry = o.geometry;
      triangles += (geo.index ?? geo.attributes.position).count / 3;
      draws += Array.isArray(o.material) ? o.material.length : 1;
    });
    info[type] = [Math.round(triangles), draws, buildTime];
    group.removeFromParent();
  }
  Object.assign(window, { __info: info });
}
