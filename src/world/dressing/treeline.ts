/** The dark edge of the woods on the horizon, in one draw; on the coast it leaves the sea open. */
import { mixc, mulc, type Vec3 } from '../../core/math';
import { leegMesh, push3, push4 } from '../../core/mesh';
import { fbm } from '../../core/noise';
import { screenColour } from '../base/shapes';
import { onLand } from '../base/surface';
import type { World } from '../base/types';

const SEGMENTS = 900;
/** How far beyond the circuit it stands (m); where there is no land so far out, it comes nearer. */
const BEYOND = 520;
const NEARER = 20;

export function placeTreeLine({ engine, groep, L, floor, bioom }: World): void {
  const dark = screenColour(bioom === 'ijs' ? '#4d6a72' : '#24452c');
  const light = mulc(dark, 1.25);
  const m = leegMesh();
  const place = (k: number): Vec3 | null => {
    const a = (k / SEGMENTS) * 2 * Math.PI;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    let far = L.rMax + BEYOND;
    while (far > L.rMax && !onLand(L, L.cx + c * far, L.cz + s * far)) far -= NEARER;
    const [x, z] = [L.cx + c * far, L.cz + s * far];
    const y = floor(x, z);
    const wet = L.zeeNiveau !== null && y < L.zeeNiveau + 1;
    return far <= L.rMax || wet ? null : [x, y - 1, z];
  };
  const up = ([x, y, z]: Vec3, h: number): Vec3 => [x, y + h, z];
  let a = place(0);
  for (let k = 0; k < SEGMENTS; k++) {
    const b = place(k + 1);
    const am = ((k + 0.5) / SEGMENTS) * 2 * Math.PI;
    const inward: Vec3 = [-Math.cos(am), 0, -Math.sin(am)];
    const top = 9 + 14 * fbm(9 * Math.cos(am), 9 * Math.sin(am), 301, 3);
    if (a && b && Math.hypot(a[0] - b[0], a[2] - b[2]) < 60) {
      push4(m, a, b, up(b, 0.45 * top), up(a, 0.45 * top), inward, dark);
      const peak = up(mixc(a, b, 0.5), top);
      const slant: Vec3 = [inward[0], 0.3, inward[2]];
      push3(m, up(a, 0.4 * top), up(b, 0.4 * top), peak, slant, k % 2 ? dark : light);
    }
    a = b;
  }
  if (m.i.length === 0) return;
  const o = engine.mesh(m);
  o.castShadow = o.receiveShadow = false;
  o.userData.brok = true;
  o.geometry.computeBoundingSphere();
  groep.add(o);
}
