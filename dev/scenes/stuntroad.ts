import '@fontsource/archivo-black/400.css';
import type { Vec3 } from '../../src/core/base/math';
import { bouw } from '../../src/stunt/builder';
import { punt } from '../../src/stunt/point';
import { S3_BANEN } from '../../src/stunt/tracks';
import { trackInSteps } from '../../src/stunt/world/road/trackmesh';
import { picturesReady } from '../../src/track/land/groundmaps';
import { layFloor, podium } from '../page/stage';

/**
 * The road of a stunt track on a bare floor. Query: id (stunt-1), nacht, theme, kwaliteit, and the
 * camera: at (m from the start) with hoogte (m above the road, 3), naast (m toward r), draai (degrees),
 * neer (degrees), fov; or vrij=x,y,z,x,y,z (eye and target). `kijk('at=300')` takes the next picture.
 */
export default async function stuntroad(query: URLSearchParams): Promise<void> {
  await document.fonts.load("400 20px 'Archivo Black'");
  const def = S3_BANEN[query.get('id') ?? 'stunt-1'];
  const nacht = query.has('nacht');
  const p = podium(query, nacht ? 'nacht' : 'dag');
  const track = bouw(def);
  const t = performance.now();
  const { group: road, steps } = trackInSteps(track, { kleur: def.kleur, nacht });
  const times: number[] = [];
  for (let k = 0; k < steps.length; k++) {
    const from = performance.now();
    steps[k]();
    times.push(Math.round(performance.now() - from));
  }
  const figures = { ms: Math.round(performance.now() - t), steps: times.join() };
  p.groep.add(road);
  layFloor(p, '#5c7a48', 6000);
  await picturesReady();
  const kijk = (text: string): string => {
    lookAlong(p, track, new URLSearchParams(text));
    const { calls, triangles } = p.engine.renderer.info.render;
    return JSON.stringify({ ...figures, draws: calls, triangles });
  };
  Object.assign(window, { kijk, track, road });
  kijk(query.toString());
}

export function lookAlong(
  { foto, engine }: ReturnType<typeof podium>,
  track: ReturnType<typeof bouw>,
  q: URLSearchParams,
): void {
  const figure = (name: string, fallback: number) => Number(q.get(name) ?? fallback);
  engine.camera.near = 0.5;
  if (q.has('vrij')) {
    const [a, b, c, d, e, f] = (q.get('vrij') ?? '').split(',').map(Number);
    engine.camera.up.set(0, 1, 0);
    foto([a, b, c], [d, e, f], figure('fov', 62));
    return;
  }
  const s = punt(track, figure('at', 30));
  const turn = (figure('draai', 0) * Math.PI) / 180;
  const down = (figure('neer', 4) * Math.PI) / 180;
  const axes = (x: number, h: number, z: number): Vec3 =>
    [0, 1, 2].map((k) => x * s.r[k] + h * s.u[k] + z * s.t[k]) as Vec3;
  const eye = axes(figure('naast', 0), figure('hoogte', 3), 0).map((v, k) => v + s.p[k]) as Vec3;
  // Positive turns to the driver's right, which is -r.
  const way = axes(
    -Math.sin(turn) * Math.cos(down),
    -Math.sin(down),
    Math.cos(turn) * Math.cos(down),
  );
  engine.camera.up.set(...s.u);
  foto(eye, eye.map((v, k) => v + 20 * way[k]) as Vec3, figure('fov', 62));
  engine.camera.up.set(0, 1, 0);
}
