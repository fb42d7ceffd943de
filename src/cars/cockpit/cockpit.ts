/** The interior that the player sits in: one a race, for his own car. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { ownValue } from '../../core/base/storage';
import { shareMaterial } from '../../core/shapes/release';
import { VOERTUIGEN } from '../../data/specialcars';
import { buildFormula, FORMULA_EYE } from './formule';
import { buildGT, GT_EYE } from './gt';
import { type CockpitScreen, Interior, LED_COLOURS, type PartFrame } from './parts';
import { buildRally, RALLY_EYE } from './rally';
import type { DashData } from './screens';
import { CabinMaterial, sporty, surfacesFor } from './surfaces';

type CockpitKind = 'formule' | 'rally' | 'gt' | 'hyper';

interface Arm {
  mesh: THREE.Mesh;
  /** in the frame of the wheel */
  wrist: THREE.Vector3;
  /** in the frame in which the wheel stands */
  elbow: THREE.Vector3;
}

export interface Cockpit {
  /** hangs in the car's scene group, and leans with its body */
  groep: THREE.Group;
  /** the steering wheel with the hands, and its tilt (rad) */
  stuur: THREE.Object3D;
  stuurRot: number;
  /** each reaches from the driver's elbow to a hand on the wheel */
  arms: readonly Arm[];
  /** in the frame of `groep` (m) */
  oog: Vec3;
  type: CockpitKind;
  schermen: readonly CockpitScreen[];
  leds?: THREE.InstancedMesh;
  /** how far the driver leans, and how often the dashboard was told */
  leun: number;
  told: number;
}

const LAYOUTS: Readonly<
  Record<
    'formule' | 'rally' | 'gt',
    { eye: Vec3; scale: number; build: (o: Interior) => PartFrame }
  >
> = {
  formule: { eye: FORMULA_EYE, scale: 0.95, build: buildFormula },
  rally: { eye: RALLY_EYE, scale: 1, build: buildRally },
  gt: { eye: GT_EYE, scale: 1, build: buildGT },
};

/** Which interior a car has, and how much higher it sits (m). */
function kindOf(type: string): { kind: CockpitKind; lift: number } {
  const shop = ownValue(VOERTUIGEN, type);
  if (shop) return { kind: shop.cockpit, lift: shop.cockpitY ?? 0 };
  return { kind: type === 'gt' || type === 'rally' ? type : 'formule', lift: 0 };
}

let cabin: CabinMaterial | undefined;

/** `dark`: it is evening or night outside. */
export function bouwCockpit(
  type: string,
  paint: string,
  env: THREE.Texture | null,
  dark: boolean,
): Cockpit {
  const { kind, lift } = kindOf(type);
  const { eye, scale, build } = LAYOUTS[kind === 'hyper' ? 'gt' : kind];
  const material = (cabin ??= shareMaterial(new CabinMaterial()));
  material.envMap = env;
  material.dark = dark;
  const surfaces = surfacesFor(paint);
  const interior = new Interior(kind === 'hyper' ? sporty(surfaces) : surfaces);
  const wheel = build(interior);
  wheel.scale.setScalar(scale);

  const { fixed, turning } = interior.merged(material);
  const inner = new THREE.Group().add(fixed, wheel);
  wheel.add(turning);
  for (const { mesh, frame } of interior.loose) {
    if (frame && !frame.parent) inner.add(frame);
    (frame ?? inner).add(mesh);
  }
  wheel.updateMatrix();
  const arms = interior.arms.map(({ sleeve, wrist, elbow }): Arm => {
    const mesh = sleeve.mesh(material);
    inner.add(mesh);
    return { mesh, wrist, elbow: elbow.applyMatrix4(wheel.matrix) };
  });
  inner.traverse((o) => {
    o.frustumCulled = false;
  });
  inner.position.y = lift;
  const groep = new THREE.Group().add(inner);
  const cockpit: Cockpit = {
    groep,
    stuur: wheel,
    stuurRot: wheel.rotation.x,
    arms,
    oog: [eye[0], eye[1] + lift, eye[2]],
    type: kind,
    schermen: interior.schermen,
    leds: interior.leds,
    leun: 0,
    told: 0,
  };
  turnWheel(cockpit, 0);
  return cockpit;
}

const FORWARD = new THREE.Vector3(0, 0, 1);
const way = new THREE.Vector3();

/** Turns the steering wheel (rad, positive to the right); the hands go along, the elbows stay. */
export function turnWheel({ stuur, stuurRot, arms }: Cockpit, angle: number): void {
  stuur.rotation.set(stuurRot, 0, angle);
  stuur.updateMatrix();
  for (const { mesh, wrist, elbow } of arms) {
    mesh.position.copy(wrist).applyMatrix4(stuur.matrix);
    way.copy(elbow).sub(mesh.position);
    mesh.scale.z = way.length();
    mesh.quaternion.setFromUnitVectors(FORWARD, way.normalize());
  }
}

const DARK = new THREE.Color('#15181f');
const FLASH = new THREE.Color('#60a5fa');
const LIT = LED_COLOURS.map((colour) => new THREE.Color(colour));
/** From here on the shift lights flash. */
const SHIFT = 0.93;
/** Drawn frames that a flash lasts, and between two pictures on a screen. */
const FLASH_FRAMES = 4;
const SCREEN_FRAMES = 2;

function light(leds: THREE.InstancedMesh, toeren: number, told: number): void {
  const flash = toeren > SHIFT && Math.floor(told / FLASH_FRAMES) % 2 === 1;
  for (const [i, own] of LIT.entries()) {
    const lit = toeren * LIT.length > i + 0.3;
    leds.setColorAt(i, flash ? FLASH : lit ? own : DARK);
  }
  if (leds.instanceColor) leds.instanceColor.needsUpdate = true;
}

/** Paints what the screens can show in the race that this tells of. */
export function prepareScreens({ schermen }: Cockpit, d: DashData): void {
  for (const scherm of schermen) {
    scherm.layOut = scherm.teken(scherm.screen, d);
    scherm.screen.finish();
  }
}

/** Tells the dashboard how the race goes; once per picture of it at a pace of 60 a second. */
export function tekenDashboard(cockpit: Cockpit, d: DashData): void {
  cockpit.told++;
  if (cockpit.leds) light(cockpit.leds, d.toeren, cockpit.told);
  // They take turns.
  for (const [k, { screen, layOut }] of cockpit.schermen.entries())
    if (layOut && (cockpit.told + k) % SCREEN_FRAMES === 0) screen.show(layOut, d);
}
