/*
 * Builds a scene with a flag in the address and checks which start structure stands in its group.
 * The second test starts the channels, then runs two seconds of frames by hand through the shared
 * decorAnim list, where texture versions tell when a picture was renewed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { decorAnim } from '../../src/core/picture/engine';
import { gk217TvKanaal, startChannels } from '../../src/world/models/tv/channels';
import { bareEngine, bouw } from './fixture';

afterEach(() => vi.unstubAllGlobals());

test('the start gate gives way to the plain gantry', () => {
  vi.stubGlobal('location', { search: '?v191=0' });
  const { groep, path } = bouw('kust');
  expect(groep.children.find((o) => o.userData.gk191 === 'poort')).toBeUndefined();
  const gantry = groep.children.find((o) => o.userData.part === 'start gate');
  expect(gantry?.position.x).toBe(path.samples[0].x);
});

test('neighbouring screens show three programmes, which get new pictures by turns', () => {
  keuze.kwaliteit = 'middel';
  bareEngine();
  // Emptied in place, so that the loop below runs only the moves added from here on.
  decorAnim.length = 0;
  startChannels({ id: 'kust', naam: 'Kustbaan' });
  const channels = [0, 1, 2].map(gk217TvKanaal);
  expect(new Set(channels).size).toBe(3);
  expect(gk217TvKanaal()).toBe(channels[0]);
  const versions = () => channels.map(({ t }) => t.version);
  const first = versions();
  let before = first;
  for (let frame = 0; frame < 120; frame++) {
    // All are in view.
    for (const { t } of channels) t.onUpdate?.(t);
    for (const move of decorAnim) move(100 + frame / 60);
    const now = versions();
    // At most one of the three pictures may change in a frame, which spreads the work.
    expect(now.filter((v, k) => v !== before[k]).length).toBeLessThan(2);
    before = now;
  }
  for (const [k, v] of versions().entries()) {
    // So 17 to 20 new pictures each in 120 frames, about nine a second.
    expect(v - first[k]).toBeGreaterThan(16);
    expect(v - first[k]).toBeLessThan(21);
  }
});
