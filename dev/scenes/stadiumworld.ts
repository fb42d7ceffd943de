import { setUpStadium } from '../../src/layers/stadium';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { stadiumCircuits } from '../../src/stadium/circuits';
import { picturesReady } from '../../src/track/land/groundmaps';
import { aim, podium, prepare } from '../page/stage';

/**
 * A track of the stadium with everything around it, as a race builds it. Query: id, kwaliteit, and the
 * camera as in the scene "world". `cijfers` tells the building time (ms) and what the picture cost.
 */
export default async function stadiumworld(query: URLSearchParams): Promise<void> {
  // The game's page lies at the top, where its models are.
  document.head.append(Object.assign(document.createElement('base'), { href: '/' }));
  const id = query.get('id') ?? 'stunt-1';
  const def = stadiumCircuits().find((c) => c.id === id);
  if (!def) throw new Error(`${id} is no track of the stadium`);
  setUpRules();
  setUpStadium();
  await prepare(query, def.theme);
  const p = podium(query, def.theme);
  const race = newRace(def);
  await race.kind.models?.(def);
  const from = performance.now();
  await race.kind.world(race, p.engine);
  const bouwtijd = Math.round(performance.now() - from);
  await picturesReady();
  aim(p, race.path, query);
  const { calls, triangles } = p.engine.renderer.info.render;
  Object.assign(window, { cijfers: { bouwtijd, draws: calls, driehoeken: triangles } });
}
