/** The flare that a low sun leaves in the lens, when nothing stands before it. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import type { Theme } from '../../core/base/theme';
import type { Engine } from '../../core/picture/engine';
import { canvasTex, radialFill } from '../../core/shapes/canvas';
import { huidigLandschap } from '../../track/land/landscape';
import type { RaceState } from '../model/types';

/**
 * Each spot: place between the sun (0) and the point across the middle of the picture (1), size,
 * colour, opacity.
 */
const SPOTS = [
  [0, 2.6, 0xfff4d6, 0.55],
  [0.35, 0.5, 0xffd08a, 0.25],
  [0.6, 0.28, 0x9ad7ff, 0.3],
  [0.85, 0.7, 0xff9a6a, 0.16],
  [1.2, 0.4, 0xa6ffcf, 0.22],
  [1.55, 1, 0x8ab8ff, 0.12],
] as const;

/** From this star strength on no sun shines that could blind. */
const DUSK = 0.6;
/** The sun still flares a little outside the picture. */
const EDGE = 1.15;
/** How far along the line to the sun the ground is looked at (m). */
const LOOKS = [25, 60, 110, 180, 280, 420, 600];
/** How fast the flare goes when the sun hides, per frame. */
const SOFT = 0.15;

/** A hidden group of light spots, drawn over everything. */
function maakFlare(): THREE.Group {
  const map = canvasTex(128, 128, (ctx) =>
    radialFill(ctx, 128, 0, [
      [0, 'rgba(255,255,255,0.9)'],
      [0.25, 'rgba(255,255,255,0.35)'],
      [0.6, 'rgba(255,255,255,0.08)'],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );
  const group = new THREE.Group();
  group.name = 'flare';
  group.visible = false;
  for (const [, , color] of SPOTS) {
    const spot = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map,
        color,
        transparent: true,
        blending: THREE.AdditiveBlending,
        depthTest: false,
        depthWrite: false,
        fog: false,
        toneMapped: false,
      }),
    );
    spot.renderOrder = 999;
    group.add(spot);
  }
  return group;
}

/** Whether a theme's sun flares on this quality level. */
const flares = ({ sterren, regen }: Theme): boolean =>
  sterren < DUSK && !regen && (kwaliteit() === 'hoog' || kwaliteit() === 'ultra');

/** Whether a hill stands between the eye and the sun. */
function behindHill(eye: THREE.Vector3, [dx, dy, dz]: readonly number[]): boolean {
  const L = huidigLandschap;
  if (!L) return false;
  const height = L.meshY ?? ((x: number, z: number) => L.hoogte(x, z).y);
  return LOOKS.some((m) => height(eye.x + dx * m, eye.z + dz * m) > eye.y + dy * m);
}

let flare: THREE.Group | null = null;
let strength = 0;
const at = new THREE.Vector3();

/** Hangs the flare in the scene, so that a race's warm-up reaches it. */
export function prepareFlare({ theme }: RaceState, { scene }: Engine): void {
  if (flare || !flares(theme)) return;
  flare = maakFlare();
  scene.add(flare);
}

/** Puts the flare where the sun stands in the picture. */
export function aimFlare(race: RaceState, e: Engine): void {
  if (!flare) return;
  flare.visible = false;
  const d = e._sunDir;
  if (!d || !flares(race.theme)) return;
  const { camera } = e;
  camera.updateMatrixWorld();
  at.set(d[0], d[1], d[2]).multiplyScalar(1000).add(camera.position).project(camera);
  const { x, y, z } = at;
  const off = Math.max(Math.abs(x), Math.abs(y));
  if (z >= 1 || off >= EDGE) {
    strength = 0;
    return;
  }
  const target = behindHill(camera.position, d) ? 0 : Math.min(1, (1 - off / EDGE) * 1.6);
  strength += (target - strength) * SOFT;
  if (strength < 0.01) return;
  flare.visible = true;
  SPOTS.forEach(([f, size, , opacity], k) => {
    const spot = flare?.children[k];
    if (!(spot instanceof THREE.Sprite)) return;
    spot.position.set(x * (1 - 2 * f), y * (1 - 2 * f), 0.2).unproject(camera);
    spot.scale.setScalar(size * 0.12 * spot.position.distanceTo(camera.position));
    spot.material.opacity = opacity * strength;
  });
}
