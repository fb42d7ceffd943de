/*
 * Builds flags, bunting, people, statues, screens and confetti once on one stage, well apart from
 * each other, and then picks a camera for the group asked for. The whole set is built whatever the
 * view, so a view differs only in eye, target and angle. Confetti is the exception: it is set off
 * after a first picture and needs time to pass before the last one.
 */
import type { MeshInstance } from '../../src/core/shapes/mesh';
import { gk189Slingers } from '../../src/world/dressing/bunting';
import { gk217Mensen, gk217Persoon, gk217Sporters } from '../../src/world/dressing/festivities';
import { gk217Vlaggen } from '../../src/world/dressing/flags';
import { gk216Christus, gk216Vrijheid } from '../../src/world/dressing/statues';
import { gk218Confetti } from '../../src/world/living/confetti';
import { fetchModels } from '../../src/world/models/library';
import { AdFaces } from '../../src/world/screens/ads';
import { gk222Scherm } from '../../src/world/screens/led';
import { gk218LiveMasten } from '../../src/world/screens/livemasts';
import { gk217TvMasten } from '../../src/world/screens/masts';
import { layFloor, podium } from '../page/stage';

/**
 * The order counts: the pole at an index belongs to the code at that index. Seventeen codes fill a
 * row of nine and a row of eight.
 */
const CODES = 'br us jp nl oranje ae be de it mc is gb fr mx finish grimmox feest'.split(' ');

/**
 * What festivities are made of: every flag, athletes, a crowd, two statues, screens and confetti. Query:
 * kijk=vlaggen, mensen, beelden, schermen or confetti (at so many seconds), theme, nacht=1.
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
  // A small generator with a fixed seed, so the crowd is the same at each load. The product stays
  // below 2^53 and is therefore exact. The people share it, so an extra draw for one changes those
  // after it.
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
  const ads = new AdFaces([
    { text: 'GRIMMOX KORVEL 868', colour: '#ff6a1a', letters: '#ffffff' },
    { text: 'ZON', colour: '#16a34a', letters: '#ffe6b0' },
  ]);
  const spot = (x: number, kijk = 0) => ({ x, y: 0, z: 40, kijk });
  gk217TvMasten(p, [spot(100), spot(120, 2.8)], 14, 7.9);
  gk218LiveMasten(p, [spot(144)]);
  gk222Scherm(
    p,
    { naam: 'Monza' },
    [
      { x: 168, y: 4, z: 40, rot: 0, wide: 16, legs: 4, ad: 0 },
      { x: 190, y: 4, z: 40, rot: 2.8, wide: 16, legs: 4, ad: 1 },
    ],
    { frame: '#15181f', rim: '#009246' },
    ads,
  );
  ads.place(p.groep);
  const burst = gk218Confetti(p.groep);
  const age = Number(query.get('s') ?? 1);
  const views = {
    schermen: [[145, 8, 92], [145, 10, 40], 62],
    confetti: [[300, 3, 60], [300, 14, 0], 62],
    vlaggen: [[0, 6, 26], [0, 6, 0], 60],
    mensen: [[0, 2.4, 22], [0, 1.4, 6], 50],
    beelden: [[0, 30, 60], [0, 42, -120], 62],
  } as const;
  // An unknown `kijk` falls back to the flags.
  const [eye, target, fov] = views[view as keyof typeof views] ?? views.vlaggen;
  p.foto([...eye], [...target], fov);
  // Burst, picture, wait, picture: with `s=2` the last one is taken about two seconds after the
  // burst. The burst is aimed at x 300, where this view looks and nothing else stands.
  if (view === 'confetti') {
    // Page time goes on by this much between the two pictures.
    burst(300, 6, 0);
    p.foto([...eye], [...target], fov);
    await new Promise((done) => setTimeout(done, 1000 * age));
  }
  p.foto([...eye], [...target], fov);
}
