import { engine } from '../../src/core/picture/engine';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath, sampleAt } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import {
  bouwRandlijnen,
  bouwVangnetten,
  gantryMesh,
  pitMesh,
  plaatsAfstandsborden,
} from '../../src/track/road/structures';
import landscape from './landscape';

declare global {
  interface Window {
    kijk?: (query: string) => void;
  }
}

/**
 * A circuit in its land with everything that stands along the road by itself: lines, posts, boards,
 * nets, gantry and pit building. Query and `kijk` as in the scene "landscape".
 */
export default async function circuit(query: URLSearchParams): Promise<void> {
  await landscape(query);
  if (!engine) return;
  const def = circuitById(query.get('id') ?? 'nurburgring');
  const path = buildPath(def);
  const group = engine.raceGroup;
  bouwRandlijnen(engine, group, path, themeFor(query.get('theme') ?? def.theme));
  bouwVangnetten(engine, group, path);
  plaatsAfstandsborden(group, path);
  const [start] = path.samples;
  const gantry = engine.mesh(gantryMesh());
  gantry.position.set(start.x, start.y, start.z);
  gantry.rotation.y = Math.PI / 2 - start.heading;
  const box = sampleAt(path, -60);
  const pit = engine.mesh(pitMesh());
  pit.position.set(box.x - box.right[0] * 36, box.y - 1, box.z - box.right[2] * 36);
  pit.rotation.y = -box.heading;
  group.add(gantry, pit);
  window.kijk?.(query.toString());
}
