/** Paper flags on strings over a village street. */

import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { doos, leegMesh, push4 } from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import type { TrackPath } from '../../track/model/types';
import { screenColour } from '../base/shapes';
import type { World } from '../base/types';
import { paint } from './parts';

const COLOURS = [
  '#e9a3b5',
  '#5fc6c0',
  '#f2c14e',
  '#d9734e',
  '#9ad0f5',
  '#f5e6c8',
  '#c86b98',
  '#ff4d6d',
  '#ffd166',
  '#06d6a0',
].map(paint);

/** Poles stand behind the guardrail, this far from the middle of the road (m). */
const HALF = 11.8;
const APART = 22;
/** None so near to the ends of the village (m). */
const ENDS = 10;
const HIGH = 6.5;
const SAG = 1.4;
const FLAGS = 20;
const FLAG_HIGH = 0.9;
/** By this name a film finds those of all villages. */
export const PAPER_FLAGS = 'paper flags';

export function bouwSlingers(
  { engine, groep, floor }: Pick<World, 'engine' | 'groep' | 'floor'>,
  path: TrackPath,
  start: number,
  length: number,
): void {
  const m = leegMesh();
  const wood = screenColour('#5a3b22');
  for (let d = start + ENDS; d < start + length - ENDS; d += APART) {
    const { x, y, z, heading, right } = sampleAt(path, d);
    const forward: Vec3 = [Math.cos(heading), 0, Math.sin(heading)];
    const at = (t: number, down = 0): Vec3 => {
      const out = HALF * (1 - 2 * t);
      const high = y + HIGH - Math.sin(Math.PI * t) * SAG - down;
      return [x + right[0] * out, high, z + right[2] * out];
    };
    for (const t of [0, 1]) {
      const [px, top, pz] = at(t);
      doos(m, px - 0.08, floor(px, pz) - 0.4, pz - 0.08, px + 0.08, top + 0.3, pz + 0.08, wood);
    }
    for (let i = 0; i < FLAGS; i++) {
      const [t0, t1] = [(i + 0.1) / FLAGS, (i + 0.9) / FLAGS];
      const c = COLOURS[(i + Math.round(d)) % COLOURS.length];
      push4(m, at(t0), at(t1), at(t1, FLAG_HIGH), at(t0, FLAG_HIGH), forward, c);
      // The string runs on between them.
      const [a, b] = [at(i / FLAGS), at((i + 1) / FLAGS)];
      push4(
        m,
        a,
        b,
        [b[0], b[1] - 0.04, b[2]],
        [a[0], a[1] - 0.04, a[2]],
        forward,
        mulc(wood, 0.6),
      );
    }
  }
  if (m.i.length === 0) return;
  const flags = new THREE.Mesh(
    engine.geometry(m),
    new THREE.MeshLambertMaterial({ vertexColors: true, side: THREE.DoubleSide }),
  );
  flags.name = PAPER_FLAGS;
  flags.castShadow = true;
  // It goes with them when a film hides them.
  flags.userData.ownShadow = true;
  groep.add(flags);
}
