/** Cars that drive up and down the side streets of a city. */
import * as THREE from 'three';
import { isTouchDevice } from '../../core/base/device';
import { decorAnim, engine } from '../../core/picture/engine';
import type { Build } from '../../world/base/types';
import { gkKitGeo } from '../../world/models/copies';
import { GK_KIT } from '../../world/models/library';
import { gkKitMat } from '../../world/models/materials';
import { fitHeight, modelExists } from '../../world/models/merged';
import { underSight } from '../base/farsights';
import { goToAndFro, type Shuttle } from '../base/shuttle';
import type { CityWorld } from '../base/site';

/** So many cars, fewer on phones. */
const CARS = 40;
const CARS_PHONE = 18;
const TRIES = 600;
/** A stretch keeps so far from the crossings and from the track, and is at least so long (m). */
const CROSSING = 22;
const CLEAR = 26;
const SHORT = 30;
const LANE = 2.2;
const HIGH = 1.5;
/** From farther off nobody sees them between the houses (m). */
const SIGHT = 260;
const MODELS = ['c_sedan', 'c_hatchback_sports'];
const PAINTS = ['#ffd400', '#d62828', '#1d4ed8', '#f2f2f2', '#222222', '#16a34a', '#9ca3af'];

interface Car {
  x: number;
  y: number;
  from: number;
  long: number;
  phase: number;
  speed: number;
  paint: THREE.Color;
}

const way: Shuttle = { aside: 0, ahead: 0, turn: 0 };

/** Puts a car on its way: up the street on the right, round its end, and back. */
function drive(at: THREE.Object3D, { x, y, from, long, phase, speed }: Car, t: number): void {
  goToAndFro(way, t * speed + phase, long, LANE);
  at.position.set(x + way.aside, y, from + way.ahead);
  at.rotation.y = way.turn;
  at.updateMatrix();
}

/** Draws from the city's one generator, after everything else that does. */
export function gk218Verkeer({ site, groep }: CityWorld): Build | undefined {
  const { r, gx, gz, kx0, kx1, kz0, kz1, road, ground } = site;
  const keys = MODELS.filter(modelExists);
  if (keys.length === 0) return undefined;
  const most = isTouchDevice() ? CARS_PHONE : CARS;
  const cars: Car[] = [];
  for (let tried = 0; tried < TRIES && cars.length < most; tried++) {
    const i = kx0 + 1 + Math.floor(r() * (kx1 - kx0 - 1));
    const j = kz0 + Math.floor(r() * (kz1 - kz0));
    const x = gx(i);
    const [from, to] = [gz(j) + CROSSING, gz(j + 1) - CROSSING];
    let free = to - from >= SHORT && !site.isCanal('z', i);
    for (let z = from; free && z <= to; z += 8)
      free = road(x, z) > CLEAR && !underSight(site, x, z);
    if (!free) continue;
    // The side on which it begins: its place among the draws is part of every city.
    r();
    const phase = 100 * r();
    const speed = 7 + 6 * r();
    const paint = new THREE.Color(PAINTS[Math.floor(PAINTS.length * r())]);
    cars.push({ x, y: ground(x, from), from, long: to - from, phase, speed, paint });
  }
  if (cars.length === 0) return undefined;
  return () => {
    const meshes = keys.map((key) => {
      const o = new THREE.InstancedMesh(
        gkKitGeo(key, 0),
        gkKitMat(GK_KIT.modellen[key].delen[0].m),
        cars.length,
      );
      o.setColorAt(0, cars[0].paint);
      o.frustumCulled = false;
      // They are never where they are measured.
      o.userData.drawnFor = groep;
      groep.add(o);
      return { o, scale: fitHeight(key, HIGH).scale };
    });
    const at = new THREE.Object3D();
    decorAnim.push(function traffic(t) {
      const eye = engine?.camera.position;
      if (!eye) return;
      for (let k = 0; k < meshes.length; k++) {
        const { o, scale } = meshes[k];
        at.scale.setScalar(scale);
        let n = 0;
        for (let c = k; c < cars.length; c += meshes.length) {
          drive(at, cars[c], t);
          const { x, z } = at.position;
          if ((x - eye.x) ** 2 + (z - eye.z) ** 2 > SIGHT * SIGHT) continue;
          o.setMatrixAt(n, at.matrix);
          o.setColorAt(n++, cars[c].paint);
        }
        o.count = n;
        o.visible = n > 0;
        o.instanceMatrix.needsUpdate = true;
        if (o.instanceColor) o.instanceColor.needsUpdate = true;
      }
    });
  };
}
