import * as THREE from 'three';
import { carMesh } from '../../src/cars/carmesh';
import { carWheelMounts, wheelMesh } from '../../src/cars/mounts';
import type { Vec3 } from '../../src/core/math';
import { podium, vloer } from '../stage';

/** Every body type with the paint it is shown in here. */
const TYPES: Readonly<Record<string, string>> = {
  gt: '#c8102e',
  hyper: '#e8590c',
  vulcano: '#a3161b',
  furia: '#f2b705',
  elektra: '#1d6fd8',
  retro: '#1f5c3a',
  rally: '#1b4fa8',
  audax: '#5d6b75',
  bavaro: '#2a4d9b',
  skyrunner: '#8a8f98',
  stallion: '#d9480f',
  volks: '#e9ecef',
  tokai: '#f1f3f5',
  trail: '#5f7148',
  brute: '#b08d57',
  divez: '#2f9e44',
  formule: '#d00f26',
};

/** Where the camera stands for one car, in the car frame, as a direction. */
const BLIK: Readonly<Record<string, Vec3>> = {
  front34: [0.75, 0.36, 1],
  side: [1, 0.16, 0],
  rear34: [0.75, 0.42, -1],
  top: [0.02, 1, 0.05],
  front: [0, 0.2, 1],
  rear: [0, 0.25, -1],
};

/**
 * The procedural bodies on their wheels, all side by side or one alone.
 * Query: view = front34 | side | rear34 | top | front | rear, type = one id, kleur = hex, theme.
 */
export default function cars(vraag: URLSearchParams): void {
  const p = podium(vraag);
  vloer(p);
  const gevraagd = vraag.get('type');
  const kleur = vraag.get('kleur');
  const types = gevraagd ? [gevraagd] : Object.keys(TYPES);
  const view = vraag.get('view') ?? 'front34';
  const perRij = gevraagd ? 1 : 6;
  const [stapX, stapZ] = view === 'side' ? [4.6, 6.6] : [4.2, 7];
  types.forEach((type, i) => {
    const auto = new THREE.Group();
    const hex = kleur ? `#${kleur.replace('#', '')}` : (TYPES[type] ?? '#888888');
    // Vertex colours are linear; the paint is given as it should look.
    const verf = `#${new THREE.Color(new THREE.Color(hex).getHex(THREE.LinearSRGBColorSpace)).getHexString(THREE.LinearSRGBColorSpace)}`;
    auto.add(p.engine.mesh(carMesh(verf, '#1f2937', type), p.engine.carMaterial));
    for (const naaf of carWheelMounts(type)) {
      const wiel = p.engine.mesh(wheelMesh(type), p.engine.material);
      wiel.position.set(naaf.x, naaf.y, naaf.z);
      wiel.scale.setScalar(naaf.schaal ?? 1);
      auto.add(wiel);
    }
    const rij = Math.floor(i / perRij);
    const plek = (i % perRij) - (perRij - 1) / 2;
    if (view === 'side') auto.position.set(-rij * stapX, 0, gevraagd ? 0 : -plek * stapZ);
    else auto.position.set(gevraagd ? 0 : plek * stapX, 0, -rij * stapZ);
    p.groep.add(auto);
  });
  const richting = BLIK[view] ?? BLIK.front34;
  if (gevraagd) {
    const ver =
      10 * Number(vraag.get('ver') ?? (gevraagd === 'brute' || gevraagd === 'divez' ? 1.25 : 1));
    const l = Math.hypot(...richting);
    const hoog = 0.62;
    p.foto(
      [(richting[0] * ver) / l, hoog + (richting[1] * ver) / l, (richting[2] * ver) / l],
      [0, hoog, 0],
      30,
    );
    return;
  }
  if (view === 'side') p.foto([44, 14, 0], [-5, 0.5, 0], 30);
  else if (view === 'rear34') p.foto([14, 13, -40], [0, 0, -7], 30);
  else if (view === 'top') p.foto([0, 48, -7], [0, 0, -7.01], 30);
  else p.foto([14, 13, 27], [0, 0, -7], 30);
}
