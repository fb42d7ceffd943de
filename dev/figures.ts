/*
 * Measures how long path, index, terrain and road mesh take for each circuit, and returns the
 * times in a record by circuit id. The shared path, theme and land are built first and untimed;
 * the timed calls then work from these, and their results are thrown away.
 */
import { BIOOM } from '../src/track/biomes';
import { CIRCUITS } from '../src/track/circuits';
import { bouwTerrein, maakLandschap } from '../src/track/landscape';
import { buildPath } from '../src/track/path';
import { buildTrackMesh } from '../src/track/road';
import { themeFor } from '../src/track/themes';
import { baanIndex } from '../src/track/trackindex';

const tijd = (werk: () => unknown): number => {
  const t = performance.now();
  werk();
  return Math.round(performance.now() - t);
};

/** Milliseconds that the bare ground of each circuit takes, without a page. */
export function grondTijden(): Record<string, Record<string, number>> {
  const uit: Record<string, Record<string, number>> = {};
  for (const def of CIRCUITS) {
    const path = buildPath(def);
    const theme = themeFor(def.theme);
    const land = maakLandschap(path, BIOOM[def.id] ?? 'bos');
    // The path is built once more here, only to be timed.
    uit[def.id] = {
      'path (ms)': tijd(() => buildPath(def)),
      'index (ms)': tijd(() => baanIndex(path)),
      'terrain (ms)': tijd(() => bouwTerrein(land, theme)),
      'road mesh (ms)': tijd(() => buildTrackMesh(path, theme)),
    };
  }
  return uit;
}
