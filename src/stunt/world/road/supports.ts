/** What holds the road up: ribs and beams under the deck, and pillars down to the ground. */
import type { Vec3 } from '../../../core/base/math';
import { DS } from '../../point';
import type { StuntTrack, StuntTrackPoint } from '../../types';
import { at3, FACES, type Frame } from '../surfaces/skin';
import { CONCRETE_TILE, DIK } from './deck';
import type { PieceSkins, TrackLook } from './look';
import { nearRoad } from './near';

/** A pillar every so many points (18 m). */
const EVERY = 36;
/** Points between two ribs (9 m), and in loops and the like (4 m). */
const RIBS = { road: 18, element: 8 };
/** Half the thickness of a pillar (m). */
const HALF = 1.1;
/** Road that leans more has no pillars: least height of its up vector. */
const UPRIGHT = 0.85;
/** Room that a pillar leaves beside the lower roads that it passes, and above them (m). */
const ASIDE = 1.6 + HALF * Math.SQRT2;
const HEADROOM = [0, 2.5, 5];
/** Trucks that fly over a gap need more (m). */
const FLIGHT = { aside: 3, headroom: [0, 3, 6, 9] };

/** The faces that one sees of a rib under the deck, of a lamp at its end, and of a pillar. */
const HANGING = FACES.r | FACES['-r'] | FACES['-u'] | FACES.t | FACES['-t'];
const LAMP = { r: FACES.r | FACES.t | FACES['-t'], '-r': FACES['-r'] | FACES.t | FACES['-t'] };
const PILLAR = FACES.r | FACES['-r'] | FACES.t | FACES['-t'];

/** Whether a pillar of this height may stand somewhere: not through a road or its driving space. */
export type PillarFits = (x: number, top: number, z: number) => boolean;

export function pillarRoom({ pts }: StuntTrack): PillarFits {
  const near = nearRoad(pts, 3, () => true);
  return (x, top, z) => {
    let free = true;
    near(x, z, 24, ({ p, u, b, gat }) => {
      if (!free || p[1] - DIK > top) return;
      const aside = b / 2 + ASIDE + (gat ? FLIGHT.aside : 0);
      for (const h of gat ? FLIGHT.headroom : HEADROOM) {
        const [dx, dz] = [p[0] + h * u[0] - x, p[2] + h * u[2] - z];
        if (p[1] + h * u[1] < top && dx * dx + dz * dz < aside * aside) free = false;
      }
    });
    return free;
  };
}

/** Upright, and turned with the road. */
const standing = ({ t }: StuntTrackPoint, p: Vec3): Frame => {
  const l = Math.hypot(t[0], t[2]) || 1;
  return { p, r: [t[2] / l, 0, -t[0] / l], u: [0, 1, 0], t: [t[0] / l, 0, t[2] / l] };
};

export function buildSupports(
  { concrete, paint }: PieceSkins,
  look: TrackLook,
  q: StuntTrackPoint,
  ground: (x: number, z: number) => number,
  fits: PillarFits,
): void {
  const { detail } = look;
  const i = Math.round(q.s / DS);
  const { plain } = look.sheet;
  const b = q.b / 2;
  if (
    detail !== 'model' &&
    detail !== 'distant' &&
    (q.el || detail === 'fine') &&
    !q.gat &&
    q.pijp <= 0 &&
    i % (q.el ? RIBS.element : RIBS.road) === 0
  ) {
    const half = q.el ? 0.7 : 0.5;
    paint.box(q, [0, -2.7, 0], [b + 0.65, 0.375, half], look.rib, plain, 0, HANGING);
    for (const side of detail === 'far' ? [] : [1, -1])
      paint.box(
        q,
        [side * (b + 0.66), -2.7, 0],
        [0.06, 0.25, half + 0.025],
        look.light,
        plain,
        0,
        side > 0 ? LAMP.r : LAMP['-r'],
      );
  }
  if (i % EVERY || q.gat || q.u[1] < UPRIGHT || q.p[1] - DIK - ground(q.p[0], q.p[2]) < 1.5) return;
  if (detail !== 'distant')
    concrete.box(q, [0, -2.85, 0], [b + 0.3, 0.45, 0.8], look.pillar, 0, CONCRETE_TILE, HANGING);
  for (const side of [1, -1]) {
    const top = at3(q, side * (b - 1.2), -2.5);
    const low = ground(top[0], top[2]) - 0.5;
    const high = top[1] - low;
    if (high < 1.5 || !fits(top[0], top[1], top[2])) continue;
    const foot = standing(q, [top[0], low, top[2]]);
    concrete.box(
      foot,
      [0, high / 2, 0],
      [HALF, high / 2, HALF],
      look.pillar,
      0,
      CONCRETE_TILE,
      PILLAR,
    );
  }
}
