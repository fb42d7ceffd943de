import * as THREE from 'three';
import { voegNummersToe } from '../../src/cars/badges/decal';
import { koplampBundels } from '../../src/cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import { maakRaceAuto } from '../../src/cars/racecar';
import { wielLod } from '../../src/cars/wheels/wheellod';
import type { Vec3 } from '../../src/core/math';
import { neemPagina } from '../../src/core/page';
import { AI_COLORS_ALL } from '../../src/core/settings';
import { themeFor } from '../../src/track/themes';
import { podium, vloer } from '../stage';

const TYPES =
  'gt,hyper,vulcano,furia,elektra,retro,rally,audax,bavaro,skyrunner,stallion,volks,tokai,trail,brute,divez,formule';

interface Blik {
  oog: Vec3;
  doel: Vec3;
  fov: number;
}

/** Where the camera stands, in the car frame; "jaag" is where the race camera stands. */
const BLIK: Readonly<Record<string, Blik>> = {
  jaag: { oog: [0, 3, -8.4], doel: [0, 0.55, 0], fov: 21 },
  voor: { oog: [4.4, 1.7, 5.6], doel: [0, 0.6, 0], fov: 36 },
  zij: { oog: [8.4, 1.2, 0], doel: [0, 0.62, 0], fov: 34 },
  achter: { oog: [4.2, 2.1, -5.6], doel: [0, 0.6, 0], fov: 36 },
};
const GROOT: readonly string[] = ['brute', 'divez'];

/**
 * A contact sheet of race cars, each in a picture of its own.
 * Query: type = ids with commas between them (default all), view = jaag | voor | zij | achter (several
 * with commas), kolommen, maat = WxH of one picture, kleur = hex (default the opponents' colours),
 * speler = 1 for the player's model, night, rem = 1, kwaliteit, theme, zon (turn of the sun, rad),
 * ver (factor on the distance), binnen = 1 to see holes and faces that look inward in magenta. `__info` holds triangles, draw calls and building time of each car.
 */
export default function carsheet(vraag: URLSearchParams): void {
  const nacht = vraag.has('night');
  const { gl } = neemPagina();
  const [w, h] = (vraag.get('maat') ?? '420x300').split('x').map(Number);
  Object.assign(gl.style, { width: `${w}px`, height: `${h}px` });
  const p = podium(vraag, nacht ? 'nacht' : 'dag');
  vloer(p, nacht ? '#3b3f45' : '#6f757c');
  const thema = themeFor(vraag.get('theme') ?? (nacht ? 'nacht' : 'dag'));
  const env = p.engine.envRT?.texture ?? null;
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const zon = Math.atan2(zx, zz);
  const types = (vraag.get('type') ?? TYPES).split(',');
  const views = (vraag.get('view') ?? 'jaag').split(',');
  const kolommen = Number(vraag.get('kolommen') ?? 4);

  const vel = document.createElement('canvas');
  vel.width = kolommen * w;
  vel.height = Math.ceil((types.length * views.length) / kolommen) * h;
  Object.assign(vel.style, { position: 'fixed', left: '0', top: '0', zIndex: '99' });
  const ctx = vel.getContext('2d');
  document.body.append(vel);

  const info: Record<string, number[]> = {};
  let nr = 0;
  types.forEach((type, i) => {
    const kleur = vraag.get('kleur');
    const color = kleur ? `#${kleur}` : AI_COLORS_ALL[i % AI_COLORS_ALL.length];
    const begin = performance.now();
    const isPlayer = vraag.has('speler');
    const { body, wielen } = maakRaceAuto({ isPlayer, number: i + 2, color, type }, env);
    if (vraag.has('binnen')) {
      const verraad = new THREE.MeshBasicMaterial({ color: '#ff00ff', side: THREE.BackSide });
      body.add(new THREE.Mesh(body.geometry, verraad));
    }
    const bouwtijd = Math.round(performance.now() - begin);
    voegNummersToe(body, type, i + 2);
    const group = new THREE.Group();
    group.add(body, ...wielen.map((wiel) => wiel.pivot));
    p.groep.add(group);
    const auto = { group, speed: 0, wheels: wielen, isPlayer };
    koplampBundels({ cars: [auto], theme: thema });
    voegRemlichtenToe(auto);
    const rem = vraag.has('rem') ? 1 : 0;
    updateRemlichten({ input: { rem, forward: -rem }, theme: thema }, auto, 0, 1);
    for (const view of views) {
      const { oog, doel, fov } = BLIK[view] ?? BLIK.jaag;
      const ver = Number(vraag.get('ver') ?? 1) * (GROOT.includes(type) ? 1.4 : 1);
      // The sun stands beside and behind the camera, whatever side is looked at.
      group.rotation.y = zon + Number(vraag.get('zon') ?? 0.7) - Math.atan2(oog[0], oog[2]);
      group.updateMatrixWorld(true);
      const punt = (q: Vec3, f: number): Vec3 => {
        const v = new THREE.Vector3(q[0] * f, q[1] * f, q[2] * f).applyMatrix4(group.matrixWorld);
        return [v.x, v.y, v.z];
      };
      const van = punt(oog, ver);
      p.engine.camera.position.set(...van);
      wielLod(auto);
      p.foto(van, punt(doel, ver / Number(vraag.get('ver') ?? 1)), fov);
      ctx?.drawImage(gl, (nr % kolommen) * w, Math.floor(nr / kolommen) * h, w, h);
      nr++;
    }
    let driehoeken = 0;
    let draws = 0;
    group.traverseVisible((o) => {
      if (!(o instanceof THREE.Mesh)) return;
      const geo: THREE.BufferGeometry = o.geometry;
      driehoeken += (geo.index ?? geo.attributes.position).count / 3;
      draws += Array.isArray(o.material) ? o.material.length : 1;
    });
    info[type] = [Math.round(driehoeken), draws, bouwtijd];
    group.removeFromParent();
  });
  Object.assign(window, { __info: info });
}
