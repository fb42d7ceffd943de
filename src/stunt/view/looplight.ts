/**
 * Light on trucks where neither sun nor sky reaches what one sees of them: in a loop, and between the
 * walls of the road.
 */
import { drawnFinely, skyAround } from '../../cars/model';
import { PaintMaterial } from '../../cars/paint/paint';
import { clamp, type Vec3 } from '../../core/base/math';
import type { CarState } from '../../race/model/types';

/** Share of the way from upright to upside down from which all of it counts. */
const LEANS = 0.2;
/** So much more light comes from all around: where the sun doesn't reach the roof, and upside down. */
const MORE = { shade: 1.75, turned: 2.8 };
/** A sun that stands lower lights roofs no less. */
const LOW_SUN = 0.3;

/**
 * The light from all around on level road. Fine paint mirrors how dark that is: with as little as on a
 * circuit, orange turns red in the shade.
 */
export const uprightLight = (): number => (drawnFinely() ? 1.6 : skyAround());

export function lightLoop({ group, model }: Pick<CarState, 'group' | 'model'>, sun: Vec3): void {
  const paint = model?.body.material;
  if (!group || !(paint instanceof PaintMaterial)) return;
  const { x, y, z, w } = group.quaternion;
  // 0 upright, 1 upside down.
  const turned = x * x + z * z;
  const roof =
    2 * (x * y - w * z) * sun[0] + (1 - 2 * turned) * sun[1] + 2 * (y * z + w * x) * sun[2];
  const shade = clamp(1 - roof / Math.max(sun[1], LOW_SUN), 0, 1);
  const more = MORE.shade * shade + MORE.turned * turned;
  const light = skyAround() + Math.min(1, turned / LEANS) * more;
  paint.lak.uSurround.value = Math.max(uprightLight(), light);
}
