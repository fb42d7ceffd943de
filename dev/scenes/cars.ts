import * as THREE from 'three';
import { carMesh } from '../../src/cars/carmesh';
import { maakLakMateriaal } from '../../src/cars/paint/paint';
import { herkleurLak, KEY_COLOUR, voegLakMaskerToe } from '../../src/cars/paint/paintmask';
import { carWheelMounts, wheelMesh } from '../../src/cars/wheels/mounts';
import type { Vec3 } from '../../src/core/base/math';
import { layFloor, podium } from '../page/stage';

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
const VIEW_NAMES: Readonly<Record<string, readonly [draai: number, hoog: number]>> = {
  front34: [0.72, 0.2],
  side: [Math.PI / 2, 0.1],
  rear34: [2.45, 0.24],
  front: [0, 0.14],
  rear: [Math.PI, 0.18],
  top: [0, 1.5],
};

const PER_ROW = 6;

/**
 * The bare bodies on plain wheels: all types side by side, or one alone.
 * Query: view = front34 | side | rear34 | front | rear | top, type = one id, kleur = hex, ver = factor
 * on the distance, op = x,y,z of the point of the car to look at.
 */
export default function cars(query: URLSearchParams): void {
  const p = podium(query);
  layFloor(p, '#6f757c');
  const env = p.engine.envRT?.texture ?? null;
  const one = query.get('type');
  const types = one ? [one] : Object.keys(TYPES);
  const [turn, height] = VIEW_NAMES[query.get('view') ?? 'front34'] ?? VIEW_NAMES.front34;

  // Everything turns so that the sun stands beside the camera.
  const [zx, , zz] = p.engine._sunDir ?? [1, 0, 0];
  const rack = new THREE.Group();
  rack.rotation.y = Math.atan2(zx, zz) + 0.7;
  p.groep.add(rack);
  types.forEach((type, i) => {
    const colour = query.has('kleur') ? `#${query.get('kleur')}` : (TYPES[type] ?? '#888888');
    const car = new THREE.Group();
    car.add(body(type, colour, env));
    for (const hub of carWheelMounts(type)) {
      const wheel = p.engine.mesh(wheelMesh(type));
      wheel.position.set(hub.x, hub.y, hub.z);
      wheel.scale.setScalar(hub.schaal ?? 1);
      car.add(wheel);
    }
    const row = Math.floor(i / PER_ROW);
    const inRow = Math.min(PER_ROW, types.length - row * PER_ROW);
    car.position.set(((i % PER_ROW) - (inRow - 1) / 2) * 5.6, 0, -row * 8);
    car.rotation.y = turn;
    rack.add(car);
  });

  const op = (query.get('op') ?? '0,0.62,0').split(',').map(Number);
  const target = one
    ? new THREE.Vector3(...op).applyAxisAngle(new THREE.Vector3(0, 1, 0), turn)
    : new THREE.Vector3(0, 0, -8);
  const far = (one ? 8.5 : 94) * Number(query.get('ver') ?? 1);
  const eye = new THREE.Vector3(
    0,
    Math.sin(height + (one ? 0 : 0.16)),
    Math.cos(height + (one ? 0 : 0.16)),
  );
  eye.multiplyScalar(far).add(target).applyEuler(rack.rotation);
  target.applyEuler(rack.rotation);
  p.foto(
    eye.toArray() as Vec3,
    target.toArray() as Vec3,
    one ? 34 : query.get('view') === 'top' ? 17 : 12,
  );

  function body(kind: string, colour: string, envMap: THREE.Texture | null): THREE.Mesh {
    const geo = p.engine.geometry(carMesh(KEY_COLOUR, '#1f2937', kind));
    voegLakMaskerToe(geo, KEY_COLOUR);
    herkleurLak(geo, colour, 'standaard');
    const paint = { finish: 'glans', env: envMap, livery: 'geen', liveryKleur: '#ffffff' };
    const m = new THREE.Mesh(geo, maakLakMateriaal({ ...paint, bodyColour: colour }));
    m.castShadow = true;
    m.receiveShadow = true;
    return m;
  }
}
