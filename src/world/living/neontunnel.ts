/** Arches of light over the longest straight of Tokyo, whose colours run along with the cars. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import type { PathSample } from '../../track/model/types';
import { ROAD_SIDES } from '../base/beside';
import type { Build, World } from '../base/types';

/** The road turns less than this on a straight (rad), which has at least so many samples. */
const STRAIGHT = 0.05;
const LEAST = 20;
/** Metres between two arches, so many on each side of the middle, and how far from the ends (samples). */
const EVERY = 11;
const HALF = 7;
const ENDS = 4;
/** From the middle of the road to a foot, and how thick an arch is (m). */
const RADIUS = ROAD_EDGE + GRASS_W + 0.4;
const THICK = 0.38;
const CENTRE = 1.5;
const COLOURS = ['#ff2a8a', '#00e5ff', '#ffd400', '#7c3aed'];
const GLOW = 1.6;
/** Colours move on so often a second. */
const RUNS = 3;

/** The longest straight, from one sample to another. */
function longestStraight(samples: readonly PathSample[]): readonly [number, number] {
  const angle = ({ right }: PathSample) => Math.atan2(right[0], -right[2]);
  let best: readonly [number, number] = [0, 0];
  let first = 0;
  for (let i = 1; i <= samples.length; i++) {
    if (i < samples.length && Math.abs(angle(samples[i]) - angle(samples[first])) <= STRAIGHT)
      continue;
    if (i - 1 - first > best[1] - best[0]) best = [first, i - 1];
    first = i;
  }
  return best;
}

export function gk218NeonTunnel({ path, room, groep }: World): Build | undefined {
  const { samples, totalLength } = path;
  const [first, last] = longestStraight(samples);
  if (last - first < LEAST) return undefined;
  const step = Math.max(1, Math.round((EVERY * samples.length) / totalLength));
  const middle = Math.floor((first + last) / 2);
  const arches: PathSample[] = [];
  const end = Math.min(last - ENDS, middle + HALF * step);
  for (let i = Math.max(first + ENDS, middle - HALF * step); i <= end; i += step)
    arches.push(samples[i]);
  for (const { x, z, right } of arches)
    for (const side of ROAD_SIDES)
      room.claim({ x: x + right[0] * side * RADIUS, z: z + right[2] * side * RADIUS }, 1, 'slight');
  return () => {
    const [around, along] = kwaliteit() === 'laag' ? [5, 16] : [8, 28];
    const tunnel = new THREE.InstancedMesh(
      new THREE.TorusGeometry(RADIUS, THICK, around, along, Math.PI),
      new THREE.MeshBasicMaterial({ toneMapped: false }),
      arches.length,
    );
    const lights = COLOURS.map((hex) => new THREE.Color(hex).multiplyScalar(GLOW));
    const at = new THREE.Object3D();
    const place = (t: number): void => {
      for (let i = 0; i < arches.length; i++) {
        const { x, y, z, heading } = arches[i];
        at.position.set(x, y + CENTRE, z);
        at.rotation.y = Math.PI / 2 - heading;
        at.scale.setScalar(1 + 0.0075 * (Math.sin(6 * t - 0.8 * i) + 1));
        at.updateMatrix();
        tunnel.setMatrixAt(i, at.matrix);
        tunnel.setColorAt(i, lights[(i + Math.floor(RUNS * t)) % lights.length]);
      }
      tunnel.instanceMatrix.needsUpdate = true;
      if (tunnel.instanceColor) tunnel.instanceColor.needsUpdate = true;
    };
    place(0);
    tunnel.computeBoundingSphere();
    groep.add(tunnel);
    decorAnim.push(function neonTunnel(t) {
      place(t);
    });
  };
}
