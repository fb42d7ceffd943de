/*
 * Builds the table model of a stunt track step by step, times each step and takes its picture. The
 * function `toon` does all of this and is put on the window, so another track can be shown without
 * loading the page again. The stage, its camera and the query's angle and distance are shared by
 * all calls.
 */
import '@fontsource/archivo-black/400.css';
import * as THREE from 'three';
import { stuntCircuits } from '../../src/stunt/circuits';
import { bouwStuntMaquette } from '../../src/ui/picker/stunttable';
import { podium } from '../stage';

/**
 * The model of a stunt track as the picker shows it. Query: id, hoek (rad), ver (factor on the
 * distance). `toon('stunt-3')` shows another; it tells the longest step of its building (ms).
 */
export default async function stunttable(query: URLSearchParams): Promise<void> {
  await document.fonts.load("400 20px 'Archivo Black'");
  const p = podium(query);
  const toon = (id: string): string => {
    const def = stuntCircuits().find((c) => c.id === id);
    const work = def && bouwStuntMaquette(def);
    if (!work) throw new Error(`${id} is no stunt track`);
    const times: number[] = [];
    for (;;) {
      const from = performance.now();
      const { done, value } = work.next();
      times.push(Math.round(performance.now() - from));
      // Values yielded on the way are passed over; the model is what the generator returns at its
      // end. Until then the previous model stays in the group.
      if (!done || !value) continue;
      p.groep.clear();
      p.groep.add(value.groep);
      p.engine.scene.fog = null;
      p.engine.scene.background = new THREE.Color('#241012');
      if (p.engine.sky) p.engine.sky.visible = false;
      const a = Number(query.get('hoek') ?? 0.6);
      // The distance over the ground, which grows with the model, so small and large tracks fill
      // the picture alike. A straal of 10 gives 34, with the eye 24.5 high and the camera's range
      // from 8.5 to 272.
      const far = 3.4 * value.straal * Number(query.get('ver') ?? 1);
      p.engine.camera.near = 0.25 * far;
      p.engine.camera.far = 8 * far;
      p.foto([Math.sin(a) * far, 0.72 * far, Math.cos(a) * far], [0, -0.05 * value.straal, 0], 32);
      const { calls, triangles } = p.engine.renderer.info.render;
      return JSON.stringify({
        id,
        longest: Math.max(...times),
        all: times.join(),
        calls,
        triangles,
      });
    }
  };
  Object.assign(window, { toon });
  toon(query.get('id') ?? 'stunt-1');
}
