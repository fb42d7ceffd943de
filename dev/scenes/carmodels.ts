/*
 * Photographs car models, fetched as JSON, into one large canvas with a cell for each type, colour
 * and view. A type is fetched and read once, while build assembles a new car for each colour. For
 * each view the car is turned toward the sun, p.foto draws it on the page's canvas, and that
 * picture is copied to the sheet before the next one replaces it. The body's triangle counts end
 * up in `window.__info`.
 */
import * as THREE from 'three';
import { kentekenMateriaal } from '../../src/cars/badges/plate';
import { koplampBundels } from '../../src/cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import {
  type CarModelData,
  type CarModelParts,
  modelBody,
  modelWheels,
  readCarModel,
} from '../../src/cars/loaded/model';
import { maakLakMateriaal } from '../../src/cars/paint/paint';
import { herkleurLak, KEY_COLOUR, voegLakMaskerToe } from '../../src/cars/paint/paintmask';
import { raceModel } from '../../src/cars/racecar';
import type { Vec3 } from '../../src/core/base/math';
import { takePage } from '../../src/core/base/page';
import KEYS from '../../src/data/carmodels.json';
import { themeFor } from '../../src/track/model/themes';
import { layFloor, podium } from '../page/stage';

/** Where the camera stands, in the car frame; "jaag" is where the race camera stands. */
const VIEWS: Readonly<Record<string, { eye: Vec3; target: Vec3; fov: number }>> = {
  jaag: { eye: [0, 3, -8.4], target: [0, 0.55, 0], fov: 21 },
  voor: { eye: [4.4, 1.5, 5.6], target: [0, 0.55, 0], fov: 30 },
  zij: { eye: [9.4, 1, 0], target: [0, 0.62, 0], fov: 29 },
  achter: { eye: [4.2, 1.9, -5.6], target: [0, 0.55, 0], fov: 31 },
  neus: { eye: [0.6, 1, 8], target: [0, 0.6, 0], fov: 20 },
  staart: { eye: [-0.6, 1.1, -8], target: [0, 0.62, 0], fov: 20 },
  boven: { eye: [0.1, 9, 0.6], target: [0, 0.5, 0], fov: 32 },
  lamp: { eye: [2.6, 1, 4.2], target: [0.6, 0.55, 1.8], fov: 26 },
  wheel: { eye: [3.6, 0.8, 2.2], target: [0.9, 0.45, 1.2], fov: 26 },
  kont: { eye: [2.2, 1.1, -4.4], target: [0.4, 0.6, -2], fov: 28 },
};

/**
 * The car models of public/models/cars/ under the game's lights, a picture each.
 * Query: type = keys with commas (default all); view = see BLIK, with commas; kleur = hex, with
 * commas; kolommen, maat = WxH of a picture, night, theme, rem = 1, zon (turn of the sun, rad),
 * binnen = 1 shows faces that look inward in green. `__info` holds the triangles of each body.
 */
export default async function carmodels(query: URLSearchParams): Promise<void> {
  const night = query.has('night');
  const { gl } = takePage();
  const [w, h] = (query.get('maat') ?? '640x400').split('x').map(Number);
  Object.assign(gl.style, { width: `${w}px`, height: `${h}px` });
  const p = podium(query, night ? 'nacht' : 'dag');
  const theme = themeFor(query.get('theme') ?? (night ? 'nacht' : 'dag'));
  layFloor(p, night ? '#3b3f45' : '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  // Bearing of the sun around the y axis, plus an offset that keeps the light from falling
  // straight along the view. Without a sun direction, [1, 0, 0] gives 1.57 + 0.7 = 2.27 rad.
  const sun = Math.atan2(zx, zz) + Number(query.get('zon') ?? 0.7);
  const list = (name: string, otherwise: string) => (query.get(name) ?? otherwise).split(',');
  const types = list('type', KEYS.join());
  const views = list('view', 'voor,achter');
  const colours = list('kleur', 'c81018');
  const columns = Number(query.get('kolommen') ?? 2);

  const sheet = document.createElement('canvas');
  sheet.width = columns * w;
  // Rounded up to whole rows: three types, two views and one colour in two columns make three
  // rows, 1200 px at the default height.
  sheet.height = Math.ceil((types.length * views.length * colours.length) / columns) * h;
  Object.assign(sheet.style, { position: 'fixed', left: '0', top: '0', zIndex: '99' });
  const ctx = sheet.getContext('2d');
  document.body.append(sheet);
  const info: Record<string, number> = {};
  // Runs on through all three loops, so the cells fill from left to right by type, then colour,
  // then view.
  let nr = 0;
  for (const type of types) {
    const data: CarModelData = await (await fetch(`/models/cars/${type}.json`)).json();
    const parts = readCarModel(type, data);
    // Each picture is taken once, so a texture that arrived later would be absent from the sheet.
    await ready(parts.bandTex);
    for (const hex of colours) {
      const car = build(data, parts, `#${hex}`, env);
      // Three indices a triangle, wheels left out. A geometry without an index counts as 0.
      info[type] = (car.model.body.geometry.index?.count ?? 0) / 3;
      if (query.has('binnen')) {
        // BackSide draws only faces seen from behind, so green shows where the body's surface is
        // turned the wrong way.
        const inward = new THREE.MeshBasicMaterial({ color: '#00ff00', side: THREE.BackSide });
        car.model.body.add(new THREE.Mesh(car.model.body.geometry, inward));
      }
      p.groep.add(car.group);
      koplampBundels({ cars: [car], theme });
      voegRemlichtenToe(car.model);
      const rem = query.has('rem') ? 1 : 0;
      updateRemlichten({ input: { rem, forward: -rem }, theme }, car, 0, 1);
      for (const view of views) {
        const { eye, target, fov } = VIEWS[view] ?? VIEWS.voor;
        // Brings the eye to the sun's bearing whichever side is viewed. For "zij" the eye lies at
        // 1.57 rad in the car frame, so the car turns by sun - 1.57 and the eye ends up at sun.
        car.group.rotation.y = sun - Math.atan2(eye[0], eye[2]);
        // Setting the rotation does not refresh matrixWorld, and point reads it before anything is
        // drawn.
        car.group.updateMatrixWorld(true);
        const point = (q: Vec3): Vec3 => {
          const v = new THREE.Vector3(...q).applyMatrix4(car.group.matrixWorld);
          return [v.x, v.y, v.z];
        };
        p.foto(point(eye), point(target), fov);
        // Copied straight after drawing, because a WebGL canvas need not keep its picture once the
        // task ends. With two columns of 640x400, nr = 5 lands at x = 640, y = 800.
        ctx?.drawImage(gl, (nr % columns) * w, Math.floor(nr / columns) * h, w, h);
        nr++;
      }
      // Otherwise this car would stand in the pictures of the next.
      car.group.removeFromParent();
    }
  }
  Object.assign(window, { __info: info });
}

/** Waits for a picture that loads in the background. */
async function ready(tex: THREE.Texture | undefined): Promise<void> {
  // Looks again every 20 ms; without a texture it returns at once.
  while (tex && !tex.image) await new Promise((go) => setTimeout(go, 20));
}

function build(
  data: CarModelData,
  parts: CarModelParts,
  colour: string,
  env: THREE.Texture | null,
) {
  const geo = modelBody(parts, 1, {});
  // The mask goes by KEY_COLOUR, so it is laid before herkleurLak brings in the asked colour.
  voegLakMaskerToe(geo, KEY_COLOUR);
  herkleurLak(geo, colour, 'standaard');
  const lak = maakLakMateriaal({
    finish: 'glans',
    env,
    sterkte: 0.95,
    livery: 'geen',
    liveryKleur: '#ffffff',
    bodyColour: colour,
  });
  lak.lak.uSurround.value = 0.7;
  lak.lak.uDark.value = 0.95;
  lak.envMapIntensity = 0.8;
  lak.lak.uGlass.value.set(0.035, 0.042, 0.052);
  lak.lak.uGlassR.value = 0.9;
  const body = new THREE.Mesh(geo, lak);
  body.castShadow = true;
  body.receiveShadow = true;
  hangPlate(body);
  const wielen = modelWheels(data, parts, 1, env, new THREE.MeshBasicMaterial());
  for (const wheel of wielen) if (wheel.front) wheel.pivot.rotation.y = 0.25;
  const group = new THREE.Group();
  group.add(body, ...wielen.map((wheel) => wheel.pivot));
  const model = raceModel({ body, wielen, schijfMat: { emissiveIntensity: 0 } });
  return { group, model, speed: 0, isPlayer: true };
}

/** A plate at three tenths of the height, clear of the bumper. */
function hangPlate(body: THREE.Mesh): void {
  const box = body.geometry.boundingBox ?? new THREE.Box3();
  const size = box.getSize(new THREE.Vector3());
  // Shrinks the plate on bodies narrower than 2: a width of 1.8 gives 0.9 and a plate 0.468 wide.
  const ks = Math.min(1, size.x / 2);
  const y = box.min.y + 0.3 * size.y;
  const ray = new THREE.Raycaster();
  // Three rays start 2 behind the body and run forward to find its rear surface near the middle
  // and both ends of the plate. A ray that misses falls back to the rearmost z of the box.
  const z = [-0.24, 0, 0.24].map((x) => {
    ray.set(new THREE.Vector3(x * ks, y, box.min.z - 2), new THREE.Vector3(0, 0, 1));
    return ray.intersectObject(body, false)[0]?.point.z ?? box.min.z;
  });
  const plate = new THREE.Mesh(
    new THREE.PlaneGeometry(0.52 * ks, 0.112 * ks),
    kentekenMateriaal('RX-16-KW'),
  );
  // The rear is at low z, so the smallest hit is the one that sticks out furthest. Hits at -2.10,
  // -2.14 and -2.10 put the plate at -2.152, clear of a curved bumper.
  plate.position.set(0, y, Math.min(...z) - 0.012);
  // A plane faces +z by itself; half a turn makes it readable from behind the car.
  plate.rotation.y = Math.PI;
  body.add(plate);
}
