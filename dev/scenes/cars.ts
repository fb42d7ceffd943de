import * as THREE from 'three';
import { carMesh } from '../../src/cars/carmesh';
import { maakLakMateriaal } from '../../src/cars/paint/paint';
import { herkleurLak, SLEUTELKLEUR, voegLakMaskerToe } from '../../src/cars/paint/paintmask';
import { carWheelMounts, wheelMesh } from '../../src/cars/wheels/mounts';
import type { Vec3 } from '../../src/core/math';
import { podium, vloer } from '../stage';

/** Every body type with the paint it is shown in here. */
const TYPES: Readonly<Record<string, string>> = {
  gt: '#d0122c',
  hyper: '#f26a0f',
  vulcano: '#8f1018',
  furia: '#f2b705',
  elektra: '#1d6fd8',
  retro: '#1f5c3a',
  rally: '#1b4fa8',
  audax: '#5d6b75',
  bavaro: '#2a4d9b',
  skyrunner: '#8a8f98',
  stallion: '#c92a2a',
  volks: '#e9ecef',
  tokai: '#f1f3f5',
  trail: '#5f7148',
  brute: '#b08d57',
  divez: '#2f9e44',
  formule: '#d00f26',
};

/** How far a car is turned away from the camera (rad), and how high the camera looks from (rad). */
const BLIK: Readonly<Record<string, readonly [draai: number, hoog: number]>> = {
  front34: [0.72, 0.2],
  side: [Math.PI / 2, 0.1],
  rear34: [2.45, 0.24],
  front: [0, 0.14],
  rear: [Math.PI, 0.18],
  top: [0, 1.5],
};

const PER_RIJ = 6;

/**
 * The bare bodies on plain wheels: all types side by side, or one alone.
 * Query: view = front34 | side | rear34 | front | rear | top, type = one id, kleur = hex, ver = factor
 * on the distance, op = x,y,z of the point of the car to look at.
 */
export default function cars(vraag: URLSearchParams): void {
  const p = podium(vraag);
  vloer(p, '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const een = vraag.get('type');
  const types = een ? [een] : Object.keys(TYPES);
  const [draai, hoog] = BLIK[vraag.get('view') ?? 'front34'] ?? BLIK.front34;

  // Everything turns so that the sun stands beside the camera.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const rek = new THREE.Group();
  rek.rotation.y = Math.atan2(zx, zz) + 0.7;
  p.groep.add(rek);
  types.forEach((type, i) => {
    const kleur = vraag.has('kleur') ? `#${vraag.get('kleur')}` : (TYPES[type] ?? '#888888');
    const wagen = new THREE.Group();
    wagen.add(body(type, kleur, env));
    for (const naaf of carWheelMounts(type)) {
      const wiel = p.engine.mesh(wheelMesh(type));
      wiel.position.set(naaf.x, naaf.y, naaf.z);
      wiel.scale.setScalar(naaf.schaal ?? 1);
      wagen.add(wiel);
    }
    const rij = Math.floor(i / PER_RIJ);
    const inRij = Math.min(PER_RIJ, types.length - rij * PER_RIJ);
    wagen.position.set(((i % PER_RIJ) - (inRij - 1) / 2) * 5.6, 0, -rij * 8);
    wagen.rotation.y = draai;
    rek.add(wagen);
  });

  const op = (vraag.get('op') ?? '0,0.62,0').split(',').map(Number);
  const doel = een
    ? new THREE.Vector3(...op).applyAxisAngle(new THREE.Vector3(0, 1, 0), draai)
    : new THREE.Vector3(0, 0, -8);
  const ver = (een ? 8.5 : 94) * Number(vraag.get('ver') ?? 1);
  const oog = new THREE.Vector3(
    0,
    Math.sin(hoog + (een ? 0 : 0.16)),
    Math.cos(hoog + (een ? 0 : 0.16)),
  );
  oog.multiplyScalar(ver).add(doel).applyEuler(rek.rotation);
  doel.applyEuler(rek.rotation);
  p.foto(
    oog.toArray() as Vec3,
    doel.toArray() as Vec3,
    een ? 34 : vraag.get('view') === 'top' ? 17 : 12,
  );

  function body(soort: string, kleur: string, envMap: THREE.Texture | null): THREE.Mesh {
    const geo = p.engine.geometry(carMesh(SLEUTELKLEUR, '#1f2937', soort));
    voegLakMaskerToe(geo, SLEUTELKLEUR);
    herkleurLak(geo, kleur, 'standaard');
    const lak = { finish: 'glans', env: envMap, livery: 'geen', liveryKleur: '#ffffff' };
    const m = new THREE.Mesh(geo, maakLakMateriaal({ ...lak, bodyKleur: kleur }));
    m.castShadow = true;
    m.receiveShadow = true;
    return m;
  }
}
