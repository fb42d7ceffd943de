/** People of a village who have come to the road to watch. */

import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { cilinder, kegel, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { screenColour } from '../base/shapes';
import { SKIN, standingPerson } from '../trackside/people';
import { MEX_KLEUR } from './colours';
import { paint } from './parts';

const SHIRTS = MEX_KLEUR.map(paint);
const TROUSERS = ['#26364d', '#5a4630', '#e8e2d4', '#3f4a3a'].map(screenColour);
const STRAW = screenColour('#e2bd6c');

const pick = (list: readonly Vec3[], r: () => number): Vec3 => list[Math.floor(r() * list.length)];

/** Four to six people in a loose row along x, who look along +z; some wear a straw hat. */
export function villagers(seed: number, hats: boolean): MeshData {
  const people = leegMesh();
  const r = rng(seed);
  const count = 4 + Math.floor(3 * r());
  for (let k = 0; k < count; k++) {
    const x = 0.85 * (k - count / 2) + 0.4 * r();
    const z = 0.5 * r() - 0.25;
    const child = r() < 0.25;
    const lengte = child ? 0.62 + 0.1 * r() : 0.9 + 0.15 * r();
    const [sweater, broek, huid] = [pick(SHIRTS, r), pick(TROUSERS, r), pick(SKIN, r)];
    const hat = hats && r() < 0.5;
    const arm = r() < 0.45;
    standingPerson(people, {
      x,
      y: 0,
      z,
      lengte,
      sweater,
      broek,
      huid,
      haar: r(),
      arm,
      cap: !hat && r() < 0.3,
    });
    if (!hat) continue;
    const top = 1.68 * lengte;
    cilinder(people, x, top, z, 0.34, 0.03, 9, STRAW);
    kegel(people, x, top + 0.02, z, 0.16, 0.22, STRAW, 7);
  }
  // They were made to look the other way.
  for (const list of [people.p, people.n])
    for (let k = 0; k < list.length; k += 3) {
      list[k] *= -1;
      list[k + 2] *= -1;
    }
  return people;
}
