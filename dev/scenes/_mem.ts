/*
 * Builds a run of worlds in one page and notes the renderer's geometry, texture and program counts
 * after each, leaving the lines in `window.uit`. Each circuit comes four times in a row, so growth
 * between its repeats can be read off.
 */
import { legWereldLagen } from '../../src/layers/world';
import { circuitById } from '../../src/track/circuits';
import { plaatjesKlaar } from '../../src/track/groundmaps';
import { buildPath } from '../../src/track/path';
import { themeFor } from '../../src/track/themes';
import { bouwWereld } from '../../src/world/build';
import { podium } from '../stage';
export default async function mem(vraag: URLSearchParams): Promise<void> {
  legWereldLagen();
  const uit: string[] = [];
  for (const id of ['kust', 'kust', 'kust', 'kust', 'nacht', 'nacht','nacht', 'nacht', 'ijsland','ijsland','ijsland','ijsland']) {
    const def = circuitById(id);
    const p = podium(vraag, def.theme);
    const path = buildPath(def);
    bouwWereld(p.engine, p.groep, path, def, themeFor(def.theme));
    await plaatjesKlaar();
    const s = path.samples[0];
    // three.js counts geometries and textures once they are drawn, hence two opposite views before
    // reading.
    for (const k of [1,-1]) p.foto([s.x, s.y + 2, s.z], [s.x + 20*k, s.y + 2, s.z]);
    const i = p.engine.renderer.info;
    uit.push(`${id} g${i.memory.geometries} t${i.memory.textures} p${i.programs?.length}`);
  }
  Object.assign(window, { uit: uit.join('\n') });
}
