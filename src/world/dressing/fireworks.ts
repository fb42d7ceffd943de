/** Fireworks over the start line, all in one draw, when the race on this road calls for them. */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import { state } from '../../race/model/state';
import { geluid } from '../../sound/sound';
import { sampleAt } from '../../track/model/path';
import type { World } from '../base/types';
import { occasions } from './occasions';

/** Bursts that can be seen at once, and the sparks of each. */
const BURSTS = 6;
const SPARKS = 110;
/** How long a burst lasts, and how long after the one before it comes (s). */
const LASTS = 2.4;
const APART = 0.35;
/** How far the sparks fly (m). */
const REACH = 26;

const COLOURS = ['#ff6600', '#facc15', '#22d3ee', '#f472b6', '#34d399', '#ffffff', '#ef4444'].map(
  (hex) => new THREE.Color(hex),
);

interface Burst {
  /** page time at which it goes off (s) */
  from: number;
  at: THREE.Vector3;
  colour: THREE.Color;
}

/** `dark`: the sparks shine; by day they are coloured smoke. */
export function placeFireworks(
  { groep, path, def }: Pick<World, 'groep' | 'path' | 'def'>,
  dark: boolean,
): void {
  const r = rng(def.id.length * 71 + 13);
  const bursts: Burst[] = Array.from({ length: BURSTS }, () => ({
    from: -99,
    at: new THREE.Vector3(),
    colour: COLOURS[0],
  }));
  /** each spark's direction, as long as its share of the reach */
  const ways = new Float32Array(3 * BURSTS * SPARKS);
  for (let k = 0; k < ways.length; k += 3) {
    const up = 2 * r() - 1;
    const a = 2 * Math.PI * r();
    const level = Math.sqrt(1 - up * up);
    const speed = 0.6 + 0.4 * r();
    ways.set([level * Math.cos(a) * speed, up * speed, level * Math.sin(a) * speed], k);
  }
  const place = new THREE.BufferAttribute(new Float32Array(ways.length), 3);
  const shine = new THREE.BufferAttribute(new Float32Array((4 * ways.length) / 3), 4);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', place);
  geo.setAttribute('color', shine);
  const sparks = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: zachteGloed(),
      size: dark ? 3.2 : 2.2,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      blending: dark ? THREE.AdditiveBlending : THREE.NormalBlending,
    }),
  );
  sparks.frustumCulled = false;
  sparks.visible = false;
  groep.add(sparks);

  let fired = 0;
  const fire = (count: number, t: number): void => {
    for (let k = 0; k < count; k++) {
      const burst = bursts[fired++ % BURSTS];
      const { x, y, z } = sampleAt(path, 60 * (r() - 0.5));
      burst.from = t + APART * k;
      burst.at.set(x + 50 * (r() - 0.5), y + 30 + 25 * r(), z + 50 * (r() - 0.5));
      burst.colour = COLOURS[(fired + k) % COLOURS.length];
    }
    if (state && !state.raceDone) geluid.ui('perfect');
  };
  const draw = (nr: number, { from, at, colour }: Burst, t: number): boolean => {
    const age = t - from;
    const shown = age >= 0 && age <= LASTS;
    const far = REACH * (1 - Math.exp(-2.6 * age));
    for (let k = nr * SPARKS; k < (nr + 1) * SPARKS; k++) {
      if (shown)
        place.setXYZ(
          k,
          at.x + ways[3 * k] * far,
          at.y + ways[3 * k + 1] * far - 5 * age * age,
          at.z + ways[3 * k + 2] * far,
        );
      shine.setXYZW(k, colour.r, colour.g, colour.b, shown ? 1 - age / LASTS : 0);
    }
    return shown;
  };
  const due = occasions();
  decorAnim.push(function fireworks(t) {
    // Races on other roads are none of this world's business.
    if (state?.path === path) for (const { count, delay } of due(state)) fire(count, t + delay);
    if (bursts.every(({ from }) => t > from + LASTS)) {
      sparks.visible = false;
      return;
    }
    let any = false;
    for (let k = 0; k < BURSTS; k++) any = draw(k, bursts[k], t) || any;
    sparks.visible = any;
    place.needsUpdate = shine.needsUpdate = any;
  });
}
