/*
 * Times four steps in building a circuit's ground and returns whole milliseconds by circuit id.
 * Path, theme and landscape are made before the clock starts, so a step's time holds its own work
 * and not that of its input.
 */
import { bouwTerrein, maakLandschap } from '../../src/track/land/landscape';
import { BIOOM } from '../../src/track/model/biomes';
import { CIRCUITS } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { baanIndex } from '../../src/track/model/trackindex';
import { buildTrackMesh } from '../../src/track/road/road';

/**
 * Drops what the work returns and rounds its time, so a step of 0.4 ms is told as 0.
 */
const time = (work: () => unknown): number => {
  const t = performance.now();
  work();
  return Math.round(performance.now() - t);
};

/** Milliseconds that the bare ground of each circuit takes, without a page. */
export function groundTimes(): Record<string, Record<string, number>> {
  const out: Record<string, Record<string, number>> = {};
  for (const def of CIRCUITS) {
    const path = buildPath(def);
    const theme = themeFor(def.theme);
    const land = maakLandschap(path, BIOOM[def.id] ?? 'bos');
    out[def.id] = {
      'path (ms)': time(() => buildPath(def)),
      'index (ms)': time(() => baanIndex(path)),
      'terrain (ms)': time(() => bouwTerrein(land, theme)),
      'road mesh (ms)': time(() => buildTrackMesh(path, theme)),
    };
  }
  return out;
}
