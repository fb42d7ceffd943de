import * as THREE from 'three';
import { engine } from '../core/engine';
import { meldFout } from '../core/guard';
import { clamp, type Vec3 } from '../core/math';
import { pagina } from '../core/page';
import { kwaliteit } from '../core/quality';
import { tekenDisplay } from './display/display';
import { WALL_LAT } from './model/cartypes';
import type { CarState, RaceState } from './model/types';
import { autoBeweging } from './view/bodymotion';
import { type CameraPose, cameraRig } from './view/camera';
import { camVrijVanTerrein } from './view/cameraclear';
import { placeCar } from './view/place';
import { sporenUpdate } from './view/skids';
import { stoot, updateRook } from './view/smoke';

/** One part of a drawn frame. `eigen` parts are optional features: a fault costs only themselves. */
export interface FramePart {
  naam: string;
  eigen?: boolean;
  when?: (race: RaceState) => boolean;
  teken: (race: RaceState, dt: number) => void;
}

/** What is done to each car after it was placed; the first is the player's. */
export const AUTO_DELEN: ((race: RaceState, car: CarState, nr: number, dt: number) => void)[] = [
  autoBeweging,
];

function zetAutos(race: RaceState, dt: number): void {
  race.cars.forEach((car, nr) => {
    placeCar(car);
    for (const deel of AUTO_DELEN) {
      try {
        deel(race, car, nr, dt);
      } catch (fout) {
        meldFout('moving a car', fout, fouten);
      }
    }
  });
}

/** Brake discs glow after hard braking from speed. */
function remGloed(race: RaceState, dt: number): void {
  const car = race.cars[0];
  if (!car.schijfMat) return;
  const kracht = car.speed > 15 ? ((race.input?.rem ?? 0) * car.speed) / 60 : 0;
  car.hitte = clamp((car.hitte ?? 0) + kracht * dt * 1.6 - dt * 0.35, 0, 1);
  car.schijfMat.emissiveIntensity = car.hitte ** 2 * 2.2;
}

const plek = new THREE.Vector3();

/** Sparks where the player's car scrapes the guardrail or has just hit something. */
function vonken(race: RaceState): void {
  const car = race.cars[0];
  if (!car.group) return;
  const schuurt = Math.abs(car.lateral) > WALL_LAT - 0.15 && car.speed > 10;
  const aantal = (race.botsFlits > 0.12 ? 3 : 0) + (schuurt && Math.random() < 0.7 ? 2 : 0);
  for (let i = 0; i < aantal; i++) {
    plek.set(Math.sign(car.lateral) * (schuurt ? 1 : 0.6), 0.2, (Math.random() - 0.3) * 2);
    stoot(car.group.localToWorld(plek), 'vonk', 1);
  }
}

/**
 * Cameras in order of precedence: the first that answers takes the picture. Films and the replay
 * enter before the race camera.
 */
export const CAMERAS: {
  naam: string;
  vrij?: boolean;
  pose: (race: RaceState) => CameraPose | null;
}[] = [{ naam: 'race', vrij: true, pose: (race) => cameraRig(race, race.cars[0]) }];

const oog: Vec3 = [0, 0, 0];

function volg(nu: Vec3 | null | undefined, doel: Vec3, deel: number): Vec3 {
  if (!nu) return [...doel];
  for (let k = 0; k < 3; k++) nu[k] += (doel[k] - nu[k]) * deel;
  return nu;
}

function richtCamera(race: RaceState, dt: number): void {
  if (!engine) return;
  let pose: CameraPose | null = null;
  let vrij = false;
  for (const camera of CAMERAS) {
    pose = camera.pose(race);
    if (!pose) continue;
    vrij = !!camera.vrij && !pose.vast;
    break;
  }
  if (!pose) return;
  const deel = 1 - Math.exp(-11 * dt);
  race.camEye = pose.vast ? [...pose.eye] : volg(race.camEye, pose.eye, deel);
  race.camTarget = pose.vast ? [...pose.target] : volg(race.camTarget, pose.target, deel);
  for (let k = 0; k < 3; k++) oog[k] = race.camEye[k];
  if (vrij) camVrijVanTerrein(race, oog, pose.target, dt);

  const c = engine.camera;
  const diep = engine.renderer.capabilities.logarithmicDepthBuffer;
  const near = pose.vast ? (diep ? 0.04 : 0.1) : 0.3;
  if (c.near !== near || Math.abs(c.fov - pose.fov) > 0.02) {
    c.near = near;
    c.fov = pose.fov;
    c.updateProjectionMatrix();
  }
  c.up.set(...pose.up);
  c.position.set(...oog);
  c.lookAt(...race.camTarget);
}

function tekenWereld(race: RaceState): void {
  const p = race.cars[0].group?.position;
  if (!engine || !p) return;
  engine.followShadow([p.x, p.y, p.z]);
  engine.render();
}

function tekenVoorgrond(race: RaceState, dt: number): void {
  if (!pagina) return;
  const { hud, hctx } = pagina;
  const schaal = hud.width / Math.max(1, hud.clientWidth);
  hctx.setTransform(schaal, 0, 0, schaal, 0, 0);
  tekenDisplay(race, hctx, hud.clientWidth, hud.clientHeight, dt);
}

/** The parts of one drawn frame, in order. Features that come later enter their place here. */
export const FRAME_PARTS: FramePart[] = [
  { naam: 'cars', teken: zetAutos },
  { naam: 'brake glow', eigen: true, teken: remGloed },
  { naam: 'sparks', eigen: true, teken: vonken },
  {
    naam: 'skid marks',
    eigen: true,
    when: () => kwaliteit() !== 'laag',
    teken: (race) => engine && sporenUpdate(race, race.cars[0], engine.raceGroup),
  },
  { naam: 'smoke', eigen: true, teken: (_, dt) => updateRook(dt) },
  { naam: 'camera', teken: richtCamera },
  { naam: 'world', teken: tekenWereld },
  { naam: 'race display', teken: tekenVoorgrond },
];

/** What has been reported in this race. */
const fouten = new Set<string>();
let foutenVan: RaceState | null = null;

/** Draws one frame; dt is the frame's time (s). */
export function tekenFrame(race: RaceState, dt: number): void {
  if (foutenVan !== race) {
    foutenVan = race;
    fouten.clear();
  }
  race._dt = dt;
  for (const deel of FRAME_PARTS) {
    if (deel.when && !deel.when(race)) continue;
    try {
      deel.teken(race, dt);
    } catch (fout) {
      if (!deel.eigen) throw fout;
      meldFout(deel.naam, fout, fouten);
    }
  }
}
