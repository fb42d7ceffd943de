/** Hills and rocks seen from afar, with their woods and bare slopes. */
import * as THREE from 'three';
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { fbm } from '../../core/base/noise';

const dome = (radius: number, around: number, up: number): THREE.BufferGeometry =>
  new THREE.SphereGeometry(radius, around, up, 0, 2 * Math.PI, 0, Math.PI / 2);

const FOREST: Vec3 = [0.05, 0.13, 0.025];
const MEADOW: Vec3 = [0.1, 0.2, 0.04];
const GRANITE: Vec3 = [0.2, 0.17, 0.14];

/** How far a hill bulges out at a place of its half ball. */
export const bulge = (x: number, y: number, z: number, seed: number): number =>
  1 +
  0.08 * Math.sin(0.05 * x + seed) * Math.cos(0.04 * z) +
  0.1 * (fbm(x / 60 + 40, (z + y) / 60 + 40, seed, 3) - 0.5);

/**
 * Half a ball of land, `high` times as high as wide: woods grow where it isn't too steep, and rain has
 * drawn dark stripes down the bare rock.
 */
export function hillShape(
  radius: number,
  high: number,
  seed: number,
  [dark, light, rock]: readonly [Vec3, Vec3, Vec3] = [FOREST, MEADOW, GRANITE],
): THREE.BufferGeometry {
  const geo = dome(radius, 64, 32);
  const p = geo.getAttribute('position');
  for (let k = 0; k < p.count; k++) {
    const [vx, vy, vz] = [p.getX(k), p.getY(k), p.getZ(k)];
    const f = bulge(vx, vy, vz, seed);
    p.setXYZ(k, vx * f, vy * high * f, vz * f);
  }
  geo.computeVertexNormals();
  const n = geo.getAttribute('normal');
  const colours: number[] = [];
  /** slopes steeper than this are bare; on a high rock woods hold on to more */
  const bare = 0.62 / Math.max(1, 0.75 * high);
  for (let k = 0; k < p.count; k++) {
    const [x, y, z] = [p.getX(k), p.getY(k), p.getZ(k)];
    const around = Math.atan2(z, x) * 9;
    const stripe = 0.75 + 0.5 * fbm(around + 50, y / 260 + 9, seed + 3, 2);
    const patch = fbm(x / 26 + 70, (y + z) / 26 + 70, seed + 7, 2);
    const steep =
      bare - 0.45 * (patch - 0.5) - n.getY(k) - 0.6 * Math.max(0, 0.3 - y / (radius * high));
    const green = mixc(dark, light, patch);
    colours.push(...mixc(green, mulc(rock, stripe), Math.min(1, Math.max(0, 6 * steep + 0.5))));
  }
  geo.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  return geo;
}
