import { engine } from '../../src/core/engine';
import { circuitById } from '../../src/track/circuits';
import { buildPath, sampleAt } from '../../src/track/path';
import {
  bouwRandlijnen,
  bouwVangnetten,
  gantryMesh,
  pitMesh,
  plaatsAfstandsborden,
} from '../../src/track/structures';
import { themeFor } from '../../src/track/themes';
import landscape from './landscape';

declare global {
  interface Window {
    kijk?: (vraag: string) => void;
  }
}

/**
 * A circuit in its land with everything that stands along the road by itself: lines, posts, boards,
 * nets, gantry and pit building. Query and `kijk` as in the scene "landscape".
 */
export default async function circuit(vraag: URLSearchParams): Promise<void> {
  await landscape(vraag);
  if (!engine) return;
  const def = circuitById(vraag.get('id') ?? 'nurburgring');
  const path = buildPath(def);
  const groep = engine.raceGroup;
  bouwRandlijnen(engine, groep, path, themeFor(vraag.get('theme') ?? def.theme));
  bouwVangnetten(engine, groep, path);
  plaatsAfstandsborden(groep, path);
  const [start] = path.samples;
  const poort = engine.mesh(gantryMesh());
  poort.position.set(start.x, start.y, start.z);
  poort.rotation.y = Math.PI / 2 - start.heading;
  const box = sampleAt(path, -60);
  const pit = engine.mesh(pitMesh());
  pit.position.set(box.x - box.right[0] * 36, box.y - 1, box.z - box.right[2] * 36);
  pit.rotation.y = -box.heading;
  groep.add(poort, pit);
  window.kijk?.(vraag.toString());
}
