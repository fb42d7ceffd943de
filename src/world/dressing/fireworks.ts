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

/** What one kind of burst looks like. */
interface Look {
  /** bursts that can be seen at once, and the sparks of each */
  bursts: number;
  sparks: number;
  /** how long a burst lasts (s), how far its sparks fly (m), how soon they slow down, how they fall */
  lasts: number;
  reach: number;
  slows: number;
  falls: number;
  /** size of a spark (m) */
  size: number;
  /** the sparks shine; by day they are coloured smoke */
  dark: boolean;
  /** distance greys them */
  fog: boolean;
}

const OVER_START = {
  bursts: 6,
  sparks: 110,
  lasts: 2.4,
  reach: 26,
  slows: 2.6,
  falls: 5,
  fog: true,
};
/** How long after the one before it a burst comes (s). */
const APART = 0.35;

const COLOURS = ['#ff6600', '#facc15', '#22d3ee', '#f472b6', '#34d399', '#ffffff', '#ef4444'].map(
  (hex) => new THREE.Color(hex),
);

/** Bursts take their colours in turn. */
export const fireColour = (nr: number): THREE.Color => COLOURS[nr % COLOURS.length];

export interface Burst {
  /** page time at which it goes off (s) */
  from: number;
  at: THREE.Vector3;
  colour: THREE.Color;
}

/** Bursts in one draw; whoever fires sets one of them and calls `draw` with the page time each frame. */
export function fireworkBursts(
  groep: THREE.Object3D,
  r: () => number,
  { bursts: count, sparks: each, lasts, reach, slows, falls, size, dark, fog }: Look,
): { bursts: readonly Burst[]; draw: (t: number) => void } {
  const bursts: Burst[] = Array.from({ length: count }, () => ({
    from: -99,
    at: new THREE.Vector3(),
    colour: COLOURS[0],
  }));
  /** each spark's direction, as long as its share of the reach */
  const ways = new Float32Array(3 * count * each);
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
      size,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      fog,
      blending: dark ? THREE.AdditiveBlending : THREE.NormalBlending,
    }),
  );
  sparks.frustumCulled = false;
  sparks.visible = false;
  groep.add(sparks);

  const drawOne = (nr: number, { from, at, colour }: Burst, t: number): boolean => {
    const age = t - from;
    const shown = age >= 0 && age <= lasts;
    const far = reach * (1 - Math.exp(-slows * age));
    for (let k = nr * each; k < (nr + 1) * each; k++) {
      if (shown)
        place.setXYZ(
          k,
          at.x + ways[3 * k] * far,
          at.y + ways[3 * k + 1] * far - falls * age * age,
          at.z + ways[3 * k + 2] * far,
        );
      shine.setXYZW(k, colour.r, colour.g, colour.b, shown ? 1 - age / lasts : 0);
    }
    return shown;
  };
  return {
    bursts,
    draw(t) {
      if (bursts.every(({ from }) => t > from + lasts)) {
        sparks.visible = false;
        return;
      }
      let any = false;
      for (let k = 0; k < count; k++) any = drawOne(k, bursts[k], t) || any;
      sparks.visible = any;
      place.needsUpdate = shine.needsUpdate = any;
    },
  };
}

/** `dark`: the sparks shine; by day they are coloured smoke. */
export function placeFireworks(
  { groep, path, def }: Pick<World, 'groep' | 'path' | 'def'>,
  dark: boolean,
): void {
  const r = rng(def.id.length * 71 + 13);
  const { bursts, draw } = fireworkBursts(groep, r, {
    ...OVER_START,
    size: dark ? 3.2 : 2.2,
    dark,
  });
  let fired = 0;
  const fire = (count: number, t: number): void => {
    for (let k = 0; k < count; k++) {
      const burst = bursts[fired++ % bursts.length];
      const { x, y, z } = sampleAt(path, 60 * (r() - 0.5));
      burst.from = t + APART * k;
      burst.at.set(x + 50 * (r() - 0.5), y + 30 + 25 * r(), z + 50 * (r() - 0.5));
      burst.colour = fireColour(fired + k);
    }
    if (state && !state.raceDone) geluid.ui('perfect');
  };
  const due = occasions();
  decorAnim.push(function fireworks(t) {
    // Races on other roads are none of this world's business.
    if (state?.path === path) for (const { count, delay } of due(state)) fire(count, t + delay);
    draw(t);
  });
}
