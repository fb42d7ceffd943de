/** A loop, a corkscrew and a wall ride on a straight road. Query: from (degrees around), up (m), far (m). */
import type { Vec3 } from '../../src/core/base/math';
import { bouwLooping } from '../../src/stadium/shapes/loopmesh';
import { stuntRollen } from '../../src/stadium/shapes/roll';
import { bouwRolBaan } from '../../src/stadium/shapes/rollmesh';
import { buildPath } from '../../src/track/model/path';
import { layFloor, podium, prepare } from '../page/stage';

/** A long oval; everything stands on its first straight. */
function oval(): Vec3[] {
  // Both count steps of 4 m: a straight is 400 m, and a bend turns 60 times by 3 degrees, which
  // makes half a circle. The whole lap is 320 points, 1280 m.
  const straight = 100;
  const bend = 60;
  const points: Vec3[] = [];
  const at = { x: 0, z: 0, h: 0 };
  for (let i = 0; i < 2 * (straight + bend); i++) {
    points.push([at.x, 0, at.z]);
    at.x += 4 * Math.cos(at.h);
    at.z += 4 * Math.sin(at.h);
    if (i % (straight + bend) >= straight) at.h += Math.PI / bend;
  }
  // The last step leads back to the origin, but that point isn't pushed, so the first one isn't in
  // the list twice.
  return points;
}

export default async (query: URLSearchParams): Promise<void> => {
  await prepare(query);
  const p = podium(query);
  layFloor(p, '#6f8f5a', 900);
  const path = buildPath({
    id: 'oval',
    naam: '',
    kort: '',
    laps: 1,
    parSeconds: 60,
    theme: 'dag',
    punten: oval(),
  });
  bouwLooping(p.groep, path, { d: 60, r: 13 }, '#22d3ee');
  const stunt = [
    { soort: 'kurk', d: 140 },
    { soort: 'wand', d: 250, kant: 1 },
  ] as const;
  for (const roll of stuntRollen({ stunt })) bouwRolBaan(p.groep, path, roll, '#22d3ee');
  // Besides the parameters named at the top, x, y and fov can be set too.
  const number = (name: string, fallback: number) => Number(query.get(name) ?? fallback);
  const a = (number('from', 60) * Math.PI) / 180;
  // The first straight runs along x at z = 0, so x picks the place on the road. `up` is the eye's
  // own height, not added to y; by default the eye is at about (96, 10, 52).
  const target: Vec3 = [number('x', 66), number('y', 12), 0];
  const far = number('far', 60);
  p.foto(
    [target[0] + far * Math.cos(a), number('up', 10), target[2] + far * Math.sin(a)],
    target,
    number('fov', 50),
  );
};
