/** Puts a truck's scene group where the truck is, between the last two steps. */
import type { CarState, RaceState } from '../../race/model/types';

/** The truck is wider than the road's rails leave room for: it's drawn and touched at this size. */
export const TRUCK_SCALE = 0.76;
/** How deep a hard landing presses the body (m). */
const DIP = 0.35;

export function s3Plaats(car: CarState, race: Pick<RaceState, '_alfa'> | null): void {
  const { group, _pose: poses, s3a: a } = car;
  if (!group || !poses || !a) return;
  const f = race?._alfa ?? 1;
  const [before, now] = poses;
  const dip = DIP * (car.landVering ?? 0);
  const { u } = a.frame;
  group.position.set(
    before.p[0] + (now.p[0] - before.p[0]) * f - dip * u[0],
    before.p[1] + (now.p[1] - before.p[1]) * f - dip * u[1],
    before.p[2] + (now.p[2] - before.p[2]) * f - dip * u[2],
  );
  group.quaternion.slerpQuaternions(before.q, now.q, f);
  group.scale.setScalar(TRUCK_SCALE);
}
