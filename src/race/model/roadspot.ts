/** A road on the ground, as things on and above it need it. */
import { gladYw, wrapDistance } from '../../track/model/along';
import { sampleAt } from '../../track/model/path';
import type { PathSample, TrackPath } from '../../track/model/types';
import type { TrackSpot } from './types';

/** Half the distance over which the road's slope is measured (m). */
const PROBE = 2;

const here: PathSample = { x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, -1] };

/** Metres from one distance to another, the short way round the lap. */
export const roadApart = ({ totalLength }: TrackPath, from: number, to: number): number =>
  wrapDistance(to - from, totalLength);

/** The point at a distance along the road, so far to the driver's left and so high above it (m). */
export function roadSpot(
  path: TrackPath,
  d: number,
  lat: number,
  up: number,
  out: TrackSpot,
): void {
  const { x, z, heading, right } = sampleAt(path, d, here);
  const rise = (gladYw(path, d + PROBE, 4) - gladYw(path, d - PROBE, 4)) / (2 * PROBE);
  const flat = 1 / Math.hypot(1, rise);
  const c = Math.cos(heading) * flat;
  const s = Math.sin(heading) * flat;
  out.vooruit[0] = c;
  out.vooruit[1] = rise * flat;
  out.vooruit[2] = s;
  out.op[0] = -rise * c;
  out.op[1] = flat;
  out.op[2] = -rise * s;
  out.p[0] = x + right[0] * lat + out.op[0] * up;
  out.p[1] = gladYw(path, d, 4) + out.op[1] * up;
  out.p[2] = z + right[2] * lat + out.op[2] * up;
}
