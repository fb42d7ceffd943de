/** At night every car glows: its outline, the road below it and before it, and its headlights. */
import * as THREE from 'three';
import { gekozen } from '../../cars/base/look';
import { planeAhead } from '../../cars/lights/beams';
import { lampSpot } from '../../cars/lights/lamps';
import { PaintMaterial } from '../../cars/paint/paint';
import { playerLook } from '../../cars/racecar';
import { kwaliteit } from '../../core/base/quality';
import { shown } from '../../core/picture/casters';
import { type Engine, sights } from '../../core/picture/engine';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import { sendFirst } from '../../core/shapes/geometry';
import type { CarState, RaceState } from '../model/types';
import { drawGlows } from './carbatches';
import { layAhead } from './roadlight';

/** The player's car glows as chosen, the others in their paint. */
const glowOf = ({ isPlayer, color }: CarState): string =>
  (isPlayer && gekozen(playerLook(), 'gloed')?.kleur) || color;

/** Lets the outline of a car glow. */
export function glowAtNight(_: RaceState, car: CarState): void {
  const paint = car.model?.body.material;
  if (paint instanceof PaintMaterial) paint.glows(glowOf(car));
}

/** The patches of light on the road, against the dark spot there: size, strength and height (m). */
const PATCHES = [
  { size: 1.38, strength: 0.9, up: 0.07 },
  { size: 2.25, strength: 0.45, up: 0.08 },
] as const;

/** Halos around the headlights: size (m), strength, and how far ahead of the lamp (m). */
const HALO = { size: 0.95, strength: 0.55, ahead: 0.12 };
const SIDES = [-1, 1] as const;
const HALO_COLOUR = '#cfe2ff';

/** A patch that bends as much as its copy is high, so that it lies on the road of a loop. */
function bentPatch(): THREE.BufferGeometry {
  const patch = new THREE.PlaneGeometry(1, 1, 1, 8).rotateX(-Math.PI / 2);
  const p = patch.getAttribute('position');
  for (let k = 0; k < p.count; k++) p.setY(k, p.getZ(k) ** 2);
  return patch;
}

/** Draws the light around all cars, in two draws. */
export function drawNightGlow(race: RaceState, e: Engine): void {
  const { cars } = race;
  const patches = new THREE.InstancedMesh(
    bentPatch(),
    new THREE.MeshBasicMaterial({
      map: gloeiKaart(),
      transparent: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
    }),
    PATCHES.length * cars.length,
  );
  patches.frustumCulled = false;
  e.raceGroup.add(patches);
  const tints = cars.map((car) => {
    const hsl = { h: 0, s: 0, l: 0 };
    new THREE.Color(glowOf(car)).getHSL(hsl, THREE.SRGBColorSpace);
    const s = Math.min(1, 1.25 * hsl.s + 0.15);
    const tint = new THREE.Color().setHSL(hsl.h, s, 0.55, THREE.SRGBColorSpace);
    return PATCHES.map(({ strength }) => tint.clone().multiplyScalar(strength));
  });
  // With its first colour a set of copies gets another shader: before the warm-up.
  patches.setColorAt(0, tints[0][0]);
  const lies = PATCHES.map(({ size, up }) =>
    new THREE.Matrix4().makeTranslation(0, up, 0).scale(new THREE.Vector3(size, 1, size)),
  );
  const place = new THREE.Matrix4();
  sights.push(() => {
    let n = 0;
    for (let i = 0; i < cars.length; i++) {
      const { schaduw, group, hollow = 0 } = cars[i];
      if (!schaduw || !shown(schaduw.parent)) continue;
      schaduw.updateWorldMatrix(true, false);
      const bend = 0.5 * hollow * (group?.scale.y ?? 1) * schaduw.scale.z ** 2;
      for (let k = 0; k < lies.length; k++) {
        lies[k].elements[5] = bend * PATCHES[k].size ** 2;
        patches.setMatrixAt(n, place.multiplyMatrices(schaduw.matrixWorld, lies[k]));
        patches.setColorAt(n++, tints[i][k]);
      }
    }
    patches.count = n;
    patches.visible = n > 0;
    patches.instanceMatrix.needsUpdate = true;
    if (patches.instanceColor) patches.instanceColor.needsUpdate = true;
  });

  const lamps = cars.map(({ model }) => model && lampSpot(model.body, 1));
  const lamp = new THREE.Vector3();
  const halo = { map: gloeiKaart(), color: new THREE.Color(HALO_COLOUR) };
  drawGlows(race, e, halo, 2 * cars.length, (add) => {
    for (let i = 0; i < cars.length; i++) {
      const { model } = cars[i];
      const spot = lamps[i];
      if (!model || !spot || !shown(model.body)) continue;
      const [x, y, z] = spot;
      for (const side of SIDES) {
        lamp.set(side * x, y, z + HALO.ahead);
        add(model.body.localToWorld(lamp), HALO.size, HALO.strength);
      }
    }
  });
}

/** The cone of light on the road: its width and length, from the car's nose to its middle, height (m). */
const CONE = { wide: 7, long: 18, ahead: 8.6, up: 0.06 };
/** Its strength where the headlights have beams as well, which light the same place. */
const BESIDE_BEAMS = 0.45;

let coneTex: THREE.Texture | undefined;
/** Narrow and bright at the car, wide and gone at its far end, soft at its sides. */
function conePicture(): THREE.Texture {
  coneTex ??= canvasTex(64, 128, (ctx, w, h) => {
    const layers = 8;
    const g = ctx.createLinearGradient(0, h, 0, 0);
    // Seen from behind, the car itself covers the near half.
    for (const [place, light] of [
      [0, 0.55],
      [0.6, 0.42],
    ])
      g.addColorStop(place, `rgba(255,240,210,${light / layers})`);
    g.addColorStop(1, 'rgba(255,240,210,0)');
    ctx.fillStyle = g;
    for (let k = 1; k <= layers; k++) {
      const near = (6 * k) / layers;
      const far = ((w / 2) * k) / layers;
      ctx.beginPath();
      ctx.moveTo(w / 2 - near, h);
      ctx.lineTo(w / 2 + near, h);
      ctx.lineTo(w / 2 + far, 0);
      ctx.lineTo(w / 2 - far, 0);
      ctx.fill();
    }
  });
  return coneTex;
}

/** Lays warm light on the road before each car, in one draw. */
export function lightRoad(race: RaceState, e: Engine): void {
  const { cars, phys } = race;
  const cones = new THREE.InstancedMesh(
    // Its far end lies ahead, along +z.
    planeAhead(CONE.wide, CONE.long, phys.lengte / 2 + CONE.ahead),
    new THREE.MeshBasicMaterial({
      map: conePicture(),
      opacity: kwaliteit() === 'laag' ? 1 : BESIDE_BEAMS,
      transparent: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -6,
    }),
    cars.length,
  );
  cones.frustumCulled = false;
  e.raceGroup.add(cones);
  const place = new THREE.Matrix4();
  sights.push(() => {
    let n = 0;
    for (const car of cars) {
      const { group } = car;
      if (!group || !shown(group)) continue;
      group.updateWorldMatrix(true, false);
      const length = car.model?.lengte ?? phys.lengte;
      layAhead(race, car, group, CONE.up, length / 2 + CONE.ahead + CONE.long / 2, place);
      cones.setMatrixAt(n++, place.premultiply(group.matrixWorld));
    }
    cones.count = n;
    cones.visible = n > 0;
    sendFirst(cones.instanceMatrix, n);
  });
}
