import '@fontsource/archivo-black/400.css';
import { STUNT_WORLD_PARTS } from '../../src/layers/stuntworld';
import { stuntCircuits } from '../../src/stunt/circuits';
import { s3Pad } from '../../src/stunt/path';
import { surveyStunt } from '../../src/stunt/world/land/survey';
import { stuntModels } from '../../src/stunt/world/wanted';
import { picturesReady } from '../../src/track/land/groundmaps';
import { themeFor } from '../../src/track/model/themes';
import { buildWorld } from '../../src/world/build';
import { podium } from '../page/stage';
import { lookAlong } from './stuntroad';

/**
 * A stunt track in its land, as a race builds it. Query: id, theme, kwaliteit, kaal = 1 (without
 * models), and the camera as in the scene "stuntroad". `kijk('at=300')` takes the next picture;
 * `groep` is the world itself, `parts` tells how long each part took (ms).
 */
export default async function stuntworld(query: URLSearchParams): Promise<void> {
  // The game's page lies at the top, where its models are.
  document.head.append(Object.assign(document.createElement('base'), { href: '/' }));
  await document.fonts.load("400 20px 'Archivo Black'");
  const id = query.get('id') ?? 'stunt-1';
  const def = stuntCircuits().find((c) => c.id === id);
  const path = def && s3Pad(def);
  if (!def || !path?.s3) throw new Error(`${id} is no stunt track`);
  const theme = query.get('theme') ?? def.theme;
  const p = podium(query, theme);
  if (!query.has('kaal')) await stuntModels(def, path.s3def?.thema);
  const from = performance.now();
  const parts: Record<string, number> = {};
  const timed = <A, B>(name: string, work?: (a: A) => B) =>
    work &&
    ((a: A): B => {
      const start = performance.now();
      const done = work(a);
      parts[name] = Math.round((parts[name] ?? 0) + performance.now() - start);
      return done;
    });
  buildWorld(
    surveyStunt,
    STUNT_WORLD_PARTS.map((part) => ({
      ...part,
      plan: timed(`${part.name} plan`, part.plan),
      place: timed(part.name, part.place),
    })),
    { engine: p.engine, groep: p.groep, path, def, theme: themeFor(theme) },
  );
  const ms = Math.round(performance.now() - from);
  await picturesReady();
  const track = path.s3;
  const kijk = (text: string): string => {
    const q = new URLSearchParams(text);
    lookAlong(p, track, q);
    const { calls, triangles } = p.engine.renderer.info.render;
    return JSON.stringify({ ms, draws: calls, triangles });
  };
  Object.assign(window, { kijk, parts, track, groep: p.groep, engine: p.engine });
  kijk(query.toString());
  const { calls, triangles } = p.engine.renderer.info.render;
  Object.assign(window, { cijfers: { bouwtijd: ms, draws: calls, driehoeken: triangles } });
}
