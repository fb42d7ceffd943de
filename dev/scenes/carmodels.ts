import * as THREE from 'three';
import { kentekenMateriaal } from '../../src/cars/badges/plate';
import { koplampBundels } from '../../src/cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import {
  type AutoDelen,
  type AutoModelData,
  leesAutoModel,
  modelLijf,
  modelWielen,
} from '../../src/cars/loaded/model';
import { maakLakMateriaal } from '../../src/cars/paint/paint';
import { herkleurLak, KEY_COLOUR, voegLakMaskerToe } from '../../src/cars/paint/paintmask';
import type { Vec3 } from '../../src/core/math';
import { takePage } from '../../src/core/page';
import KEYS from '../../src/data/carmodels.json';
import { themeFor } from '../../src/track/themes';
import { layFloor, podium } from '../stage';

/** Where the camera stands, in the car frame; "jaag" is where the race camera stands. */
const BLIK: Readonly<Record<string, { oog: Vec3; doel: Vec3; fov: number }>> = {
  jaag: { oog: [0, 3, -8.4], doel: [0, 0.55, 0], fov: 21 },
  voor: { oog: [4.4, 1.5, 5.6], doel: [0, 0.55, 0], fov: 30 },
  zij: { oog: [9.4, 1, 0], doel: [0, 0.62, 0], fov: 29 },
  achter: { oog: [4.2, 1.9, -5.6], doel: [0, 0.55, 0], fov: 31 },
  neus: { oog: [0.6, 1, 8], doel: [0, 0.6, 0], fov: 20 },
  staart: { oog: [-0.6, 1.1, -8], doel: [0, 0.62, 0], fov: 20 },
  boven: { oog: [0.1, 9, 0.6], doel: [0, 0.5, 0], fov: 32 },
  lamp: { oog: [2.6, 1, 4.2], doel: [0.6, 0.55, 1.8], fov: 26 },
  wiel: { oog: [3.6, 0.8, 2.2], doel: [0.9, 0.45, 1.2], fov: 26 },
  kont: { oog: [2.2, 1.1, -4.4], doel: [0.4, 0.6, -2], fov: 28 },
};

/**
 * The car models of public/models/cars/ under the game's lights, a picture each.
 * Query: type = keys with commas (default all); view = see BLIK, with commas; kleur = hex, with
 * commas; kolommen, maat = WxH of a picture, night, theme, rem = 1, zon (turn of the sun, rad),
 * binnen = 1 shows faces that look inward in green. `__info` holds the triangles of each body.
 */
export default async function carmodels(vraag: URLSearchParams): Promise<void> {
  const nacht = vraag.has('night');
  const { gl } = takePage();
  const [w, h] = (vraag.get('maat') ?? '640x400').split('x').map(Number);
  Object.assign(gl.style, { width: `${w}px`, height: `${h}px` });
  const p = podium(vraag, nacht ? 'nacht' : 'dag');
  const thema = themeFor(vraag.get('theme') ?? (nacht ? 'nacht' : 'dag'));
  layFloor(p, nacht ? '#3b3f45' : '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const zon = Math.atan2(zx, zz) + Number(vraag.get('zon') ?? 0.7);
  const lijst = (naam: string, anders: string) => (vraag.get(naam) ?? anders).split(',');
  const types = lijst('type', KEYS.join());
  const views = lijst('view', 'voor,achter');
  const kleuren = lijst('kleur', 'c81018');
  const kolommen = Number(vraag.get('kolommen') ?? 2);

  const vel = document.createElement('canvas');
  vel.width = kolommen * w;
  vel.height = Math.ceil((types.length * views.length * kleuren.length) / kolommen) * h;
  Object.assign(vel.style, { position: 'fixed', left: '0', top: '0', zIndex: '99' });
  const ctx = vel.getContext('2d');
  document.body.append(vel);
  const info: Record<string, number> = {};
  let nr = 0;
  for (const type of types) {
    const data: AutoModelData = await (await fetch(`/models/cars/${type}.json`)).json();
    const delen = leesAutoModel(type, data);
    await klaar(delen.bandTex);
    for (const hex of kleuren) {
      const auto = bouw(data, delen, `#${hex}`, env);
      info[type] = (auto.body.geometry.index?.count ?? 0) / 3;
      if (vraag.has('binnen')) {
        const verraad = new THREE.MeshBasicMaterial({ color: '#00ff00', side: THREE.BackSide });
        auto.body.add(new THREE.Mesh(auto.body.geometry, verraad));
      }
      p.groep.add(auto.group);
      koplampBundels({ cars: [auto], theme: thema });
      voegRemlichtenToe(auto);
      const rem = vraag.has('rem') ? 1 : 0;
      updateRemlichten({ input: { rem, forward: -rem }, theme: thema }, auto, 0, 1);
      for (const view of views) {
        const { oog, doel, fov } = BLIK[view] ?? BLIK.voor;
        auto.group.rotation.y = zon - Math.atan2(oog[0], oog[2]);
        auto.group.updateMatrixWorld(true);
        const punt = (q: Vec3): Vec3 => {
          const v = new THREE.Vector3(...q).applyMatrix4(auto.group.matrixWorld);
          return [v.x, v.y, v.z];
        };
        p.foto(punt(oog), punt(doel), fov);
        ctx?.drawImage(gl, (nr % kolommen) * w, Math.floor(nr / kolommen) * h, w, h);
        nr++;
      }
      auto.group.removeFromParent();
    }
  }
  Object.assign(window, { __info: info });
}

/** Waits for a picture that loads in the background. */
async function klaar(tex: THREE.Texture | undefined): Promise<void> {
  while (tex && !tex.image) await new Promise((verder) => setTimeout(verder, 20));
}

function bouw(data: AutoModelData, delen: AutoDelen, kleur: string, env: THREE.Texture | null) {
  const geo = modelLijf(delen, 1, {});
  voegLakMaskerToe(geo, KEY_COLOUR);
  herkleurLak(geo, kleur, 'standaard');
  const lak = maakLakMateriaal({
    finish: 'glans',
    env,
    sterkte: 0.95,
    livery: 'geen',
    liveryKleur: '#ffffff',
    bodyColour: kleur,
  });
  lak.lak.uSurround.value = 0.7;
  lak.lak.uDark.value = 0.95;
  lak.envMapIntensity = 0.8;
  lak.lak.uGlass.value.set(0.035, 0.042, 0.052);
  lak.lak.uGlassR.value = 0.9;
  const body = new THREE.Mesh(geo, lak);
  body.castShadow = true;
  body.receiveShadow = true;
  hangKenteken(body);
  const wheels = modelWielen(data, delen, 1, env, new THREE.MeshBasicMaterial());
  for (const wiel of wheels) if (wiel.front) wiel.pivot.rotation.y = 0.25;
  const group = new THREE.Group();
  group.add(body, ...wheels.map((wiel) => wiel.pivot));
  return { group, body, speed: 0, wheels, isPlayer: true };
}

/** A plate at three tenths of the height, clear of the bumper. */
function hangKenteken(body: THREE.Mesh): void {
  const doos = body.geometry.boundingBox ?? new THREE.Box3();
  const maat = doos.getSize(new THREE.Vector3());
  const ks = Math.min(1, maat.x / 2);
  const y = doos.min.y + 0.3 * maat.y;
  const straal = new THREE.Raycaster();
  const z = [-0.24, 0, 0.24].map((x) => {
    straal.set(new THREE.Vector3(x * ks, y, doos.min.z - 2), new THREE.Vector3(0, 0, 1));
    return straal.intersectObject(body, false)[0]?.point.z ?? doos.min.z;
  });
  const plaat = new THREE.Mesh(
    new THREE.PlaneGeometry(0.52 * ks, 0.112 * ks),
    kentekenMateriaal('RX-16-KW'),
  );
  plaat.position.set(0, y, Math.min(...z) - 0.012);
  plaat.rotation.y = Math.PI;
  body.add(plaat);
}
