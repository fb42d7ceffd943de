import * as THREE from 'three';
import { decorAnim, type Engine } from '../../core/engine';
import { mixc, type Vec3 } from '../../core/math';
import { kwaliteit } from '../../core/quality';
import type { RaceState } from '../model/types';

/** Slower than this a car throws up nothing (m/s). */
const VANAF = 14;
/** A car makes one more row of drops for every so many m/s, up to a number of rows. */
const PER_RIJ = 16;
const MEESTE_RIJEN = 4;
/** Puffs of one row per second, as many as the ring has room for. */
const TEMPO = 0.075;
/** Where the water leaves the rear wheels: to the side, up, and ahead of the tail (m). */
const WIEL = [0.75, 0.25, 0.2] as const;
const ZWAARTE = 6;
/** Part of the car's speed that the air behind it gives the water: the plume trails the car. */
const MEE = 0.45;
/** Cars farther from the camera throw up nothing that could be seen (m). */
const ZICHT = 130;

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

const PIXEL = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 uKleur;
varying float vZicht;
void main() {
  #include <logdepthbuf_fragment>
  float r = 2.0 * length(gl_PointCoord - 0.5);
  float rand = max(0.0, 1.0 - r);
  gl_FragColor = vec4(uKleur, 0.36 * rand * rand * (3.0 - 2.0 * rand) * vZicht);
  #include <colorspace_fragment>
}`;

const WATER: Vec3 = [0.74, 0.79, 0.86];

/** Water that the cars of a race in the rain throw up behind them. */
export function maakOpspat(race: RaceState, e: Engine): void {
  const aantal = kwaliteit() === 'laag' ? 160 : 420;
  const plek = new Float32Array(aantal * 3);
  const snelheid = new Float32Array(aantal * 3);
  /** what is left of each life (s), and its whole length */
  const over = new Float32Array(aantal);
  const duur = new Float32Array(aantal).fill(1);
  const leeft = new Float32Array(aantal);
  const geo = new THREE.BufferGeometry();
  const plekken = new THREE.BufferAttribute(plek, 3).setUsage(THREE.DynamicDrawUsage);
  const levens = new THREE.BufferAttribute(leeft, 1).setUsage(THREE.DynamicDrawUsage);
  geo.setAttribute('position', plekken);
  geo.setAttribute('leeft', levens);
  const uSchaal = { value: 1 };
  // Spray has no light of its own: in the dark it is as dim as the haze.
  const kleur = mixc(race.theme.fogCol, WATER, race.theme.naam === 'nacht' ? 0.16 : 0.75);
  const wolk = new THREE.Points(
    geo,
    new THREE.ShaderMaterial({
      uniforms: { uSchaal, uKleur: { value: new THREE.Color(...kleur) } },
      vertexShader: VERTEX,
      fragmentShader: PIXEL,
      transparent: true,
      depthWrite: false,
    }),
  );
  wolk.frustumCulled = false;
  wolk.renderOrder = 2;
  e.raceGroup.add(wolk);

  const punt = new THREE.Vector3();
  /** drops that each car still owes, in parts of one */
  const tegoed = new Float32Array(race.cars.length);
  let volgende = 0;

  const werpOp = (nr: number, dt: number): void => {
    const car = race.cars[nr];
    if (!car.group || car.speed <= VANAF) return;
    if (car.group.position.distanceToSquared(e.camera.position) > ZICHT * ZICHT) return;
    tegoed[nr] += Math.min(MEESTE_RIJEN, Math.floor(car.speed / PER_RIJ)) * TEMPO * aantal * dt;
    for (; tegoed[nr] >= 1; tegoed[nr]--) {
      const k = volgende;
      volgende = (volgende + 1) % aantal;
      // Anywhere along what the car drove since the last picture: no strings of beads.
      const achter = (car.lengte ?? 4.4) / 2 - WIEL[2] + Math.random() * car.speed * dt;
      const opzij = (Math.random() < 0.5 ? 1 : -1) * (WIEL[0] + (Math.random() - 0.5) * 0.5);
      car.group.localToWorld(punt.set(opzij, WIEL[1], -achter)).toArray(plek, 3 * k);
      const mee = MEE * car.speed;
      snelheid[3 * k] = Math.cos(car.heading) * mee + (Math.random() - 0.5) * 2.5;
      snelheid[3 * k + 1] = 1.2 + Math.random() * 2.2;
      snelheid[3 * k + 2] = Math.sin(car.heading) * mee + (Math.random() - 0.5) * 2.5;
      over[k] = duur[k] = 0.45 + Math.random() * 0.35;
    }
  };

  let vorige = 0;
  decorAnim.push((t) => {
    const dt = vorige ? Math.min(0.05, t - vorige) : 0;
    vorige = t;
    uSchaal.value = 0.5 * e.renderer.domElement.height * e.camera.projectionMatrix.elements[5];
    if (!race.pauze) for (let nr = 0; nr < race.cars.length; nr++) werpOp(nr, dt);
    for (let k = 0; k < aantal; k++) {
      if (over[k] <= 0) continue;
      over[k] -= dt;
      leeft[k] = Math.max(0, over[k] / duur[k]);
      snelheid[3 * k + 1] -= ZWAARTE * dt;
      for (let as = 3 * k; as < 3 * k + 3; as++) plek[as] += snelheid[as] * dt;
    }
    plekken.needsUpdate = true;
    levens.needsUpdate = true;
  });
}
