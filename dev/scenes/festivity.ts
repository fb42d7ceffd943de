import type { MeshInstance } from '../../src/core/shapes/mesh';
import { gk189Slingers } from '../../src/world/dressing/bunting';
import { gk217Mensen, gk217Persoon, gk217Sporters } from '../../src/world/dressing/festivities';
import { gk217Vlaggen } from '../../src/world/dressing/flags';
import { gk216Christus, gk216Vrijheid } from '../../src/world/dressing/statues';
import { fetchModels } from '../../src/world/models/library';
import { layFloor, podium } from '../stage';

const CODES = 'br us jp nl oranje ae be de it mc is gb fr mx finish grimmox feest'.split(' ');

/**
 * What festivities are made of: every flag, athletes, a crowd and two statues. Query: kijk=vlaggen,
 * mensen or beelden, theme, nacht=1.
 */
export default async function festivity(query: URLSearchParams): Promise<void> {
  await fetchModels(['m_man_staan']);
  const p = podium(query);
  layFloor(p, '#5f7d3c', 900);
  const night = query.get('nacht') === '1';
  const view = query.get('kijk') ?? 'vlaggen';
  const poles = CODES.map((_, k) => ({
    x: 5 * (k % 9) - 20,
    y: 0,
    z: -9 * Math.floor(k / 9),
    wind: 0,
  }));
  gk217Vlaggen(p.groep, poles, CODES, { h: 9, w: 4 });
  gk189Slingers(p.groep, [
    [-20, 6, 3],
    [0, 6, 3],
    [0, 6, 3],
    [20, 6, 3],
  ]);
  const row = (k: number, z: number): MeshInstance => ({ x: 1.6 * k - 12, y: 0, z });
  gk217Sporters(
    p.groep,
    Array.from({ length: 14 }, (_, k) => ({
      ...row(k, 6),
      kleur: k % 2 ? '#e11d48' : '#facc15',
      ren: k % 3 === 0,
    })),
  );
  let seed = 1;
  const r = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
  const crowd = Array.from({ length: 26 }, (_, k) =>
    gk217Persoon(r, [k - 13, 0, 10 + (k % 3)], 0, ['#ff7a00', '#21468b']),
  );
  gk217Mensen(p.groep, crowd, true);
  const christ = gk216Christus(1, night);
  christ.position.set(-70, 0, -120);
  const lady = gk216Vrijheid(1, night);
  lady.position.set(50, 0, -160);
  p.groep.add(christ, lady);
  const views = {
    vlaggen: [[0, 6, 26], [0, 6, 0], 60],
    mensen: [[0, 2.4, 22], [0, 1.4, 6], 50],
    beelden: [[0, 30, 60], [0, 42, -120], 62],
  } as const;
  const [eye, target, fov] = views[view as keyof typeof views] ?? views.vlaggen;
  p.foto([...eye], [...target], fov);
  p.foto([...eye], [...target], fov);
}
