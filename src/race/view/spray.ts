/** Spray behind cars in the rain. */
import * as THREE from 'three';
import { mixc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim, type Engine } from '../../core/picture/engine';
import type { RaceState } from '../model/types';

/** Slower than this a car throws up nothing (m/s). */
const FROM_SPEED = 14;
/** A car makes one more row of drops for every so many m/s, up to a number of rows. */
const PER_ROW = 16;
const MOST_ROWS = 4;
/** Puffs of one row per second, as many as the ring has room for. */
const PUFF_TEMPO = 0.075;
/** Where the water leaves the rear wheels: to the side, up, and ahead of the tail (m). */
const WHEEL_SPOT = [0.75, 0.25, 0.2] as const;
const GRAVITY = 6;
/** Part of the car's speed that the air behind it gives the water: the plume trails the car. */
const CARRIED_ALONG = 0.45;
/** Cars farther from the camera throw up nothing that could be seen (m). */
const SIGHT = 130;

const VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
attribute float leeft; // 1 when thrown up, 0 when gone
uniform float uSchaal;
varying float vZicht;
void main() {
  vec4 mvPosition = viewMatrix * vec4(position, 1.0);
  float ver = -mvPosition.z;
  gl_Position = projectionMatrix * mvPosition;
  gl_PointSize = uSchaal * mix(2.9, 0.7, leeft) / max(ver, 0.5);
  // Thin near the camera: the road must stay in sight.
  vZicht = leeft * (1.0 - smoothstep(0.93, 1.0, leeft)) * smoothstep(3.0, 10.0, ver);
  if (leeft <= 0.0) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);
  #include <logdepthbuf_vertex>
}`;

const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 uColour;
varying float vZicht;
void main() {
  #include <logdepthbuf_fragment>
  float r = 2.0 * length(gl_PointCoord - 0.5);
  float rand = max(0.0, 1.0 - r);
  gl_FragColor = vec4(uColour, 0.36 * rand * rand * (3.0 - 2.0 * rand) * vZicht);
  #include <colorspace_fragment>
}`;

const WATER: Vec3 = [0.74, 0.79, 0.86];
/** Spray has no light of its own: in the dark it is as dim as the haze, unless signs hang over it. */
const SHOWN = { day: 0.75, signs: 0.5, dark: 0.16 };

/** Water that the cars of a race in the rain throw up behind them. */
export function makeSpray(race: RaceState, e: Engine): void {
  const count = kwaliteit() === 'laag' ? 160 : 420;
  const place = new Float32Array(count * 3);
  const speed = new Float32Array(count * 3);
  /** what is left of each life (s), and its whole length */
  const lifeLeft = new Float32Array(count);
  const duration = new Float32Array(count).fill(1);
  const lifeTime = new Float32Array(count);
  const geo = new THREE.BufferGeometry();
  const places = new THREE.BufferAttribute(place, 3).setUsage(THREE.DynamicDrawUsage);
  const lifeTimes = new THREE.BufferAttribute(lifeTime, 1).setUsage(THREE.DynamicDrawUsage);
  geo.setAttribute('position', places);
  geo.setAttribute('leeft', lifeTimes);
  const uSchaal = { value: 1 };
  const { theme, circuitDef } = race;
  const light = theme.naam !== 'nacht' ? 'day' : circuitDef.soort === 'stad' ? 'signs' : 'dark';
  const colour = mixc(theme.fogCol, WATER, SHOWN[light]);
  const cloud = new THREE.Points(
    geo,
    new THREE.ShaderMaterial({
      uniforms: { uSchaal, uColour: { value: new THREE.Color(...colour) } },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      depthWrite: false,
    }),
  );
  cloud.frustumCulled = false;
  cloud.renderOrder = 2;
  e.raceGroup.add(cloud);

  const point = new THREE.Vector3();
  /** drops that each car still owes, in parts of one */
  const balance = new Float32Array(race.cars.length);
  let next = 0;

  const throwUp = (nr: number, dt: number): void => {
    const car = race.cars[nr];
    if (!car.group || car.speed <= FROM_SPEED) return;
    if (car.group.position.distanceToSquared(e.camera.position) > SIGHT * SIGHT) return;
    balance[nr] += Math.min(MOST_ROWS, Math.floor(car.speed / PER_ROW)) * PUFF_TEMPO * count * dt;
    for (; balance[nr] >= 1; balance[nr]--) {
      const k = next;
      next = (next + 1) % count;
      // Anywhere along what the car drove since the last picture: no strings of beads.
      const behind =
        (car.model?.lengte ?? 4.4) / 2 - WHEEL_SPOT[2] + Math.random() * car.speed * dt;
      const aside = (Math.random() < 0.5 ? 1 : -1) * (WHEEL_SPOT[0] + (Math.random() - 0.5) * 0.5);
      car.group.localToWorld(point.set(aside, WHEEL_SPOT[1], -behind)).toArray(place, 3 * k);
      const carried = CARRIED_ALONG * car.speed;
      speed[3 * k] = Math.cos(car.heading) * carried + (Math.random() - 0.5) * 2.5;
      speed[3 * k + 1] = 1.2 + Math.random() * 2.2;
      speed[3 * k + 2] = Math.sin(car.heading) * carried + (Math.random() - 0.5) * 2.5;
      lifeLeft[k] = duration[k] = 0.45 + Math.random() * 0.35;
    }
  };

  let previous = 0;
  decorAnim.push((t) => {
    const dt = previous ? Math.min(0.05, t - previous) : 0;
    previous = t;
    uSchaal.value = 0.5 * e.renderer.domElement.height * e.camera.projectionMatrix.elements[5];
    if (!race.pauze) for (let nr = 0; nr < race.cars.length; nr++) throwUp(nr, dt);
    for (let k = 0; k < count; k++) {
      if (lifeLeft[k] <= 0) continue;
      lifeLeft[k] -= dt;
      lifeTime[k] = Math.max(0, lifeLeft[k] / duration[k]);
      speed[3 * k + 1] -= GRAVITY * dt;
      for (let axis = 3 * k; axis < 3 * k + 3; axis++) place[axis] += speed[axis] * dt;
    }
    places.needsUpdate = true;
    lifeTimes.needsUpdate = true;
  });
}
