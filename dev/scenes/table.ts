import '@fontsource/archivo-black/400.css';
import * as THREE from 'three';
import { takePage } from '../../src/core/base/page';
import { keuze, type QualityLevel } from '../../src/core/base/settings';
import { setUpChains } from '../../src/layers/chains';
import { setUpRules } from '../../src/layers/step';
import { buildModel } from '../../src/layers/tables';
import { circuitById } from '../../src/track/model/circuits';
import { sampleAt } from '../../src/track/model/path';
import { lightTable, makeTable } from '../../src/ui/picker/tablemodel';

interface Look {
  /** from which side (rad), and a factor on the distance */
  hoek?: number;
  ver?: number;
  /** looks at this place of the lap (m) in place of the middle */
  bij?: number;
  /** without what needs files */
  kaal?: boolean;
}

/**
 * The model of a circuit as the picker shows it. Query: kwaliteit. `toon('kust', { hoek: 2 })` shows one
 * and tells the longest step of its building and the long ones of its country (ms).
 */
export default async function table(query: URLSearchParams): Promise<void> {
  await document.fonts.load("400 20px 'Archivo Black'");
  setUpChains();
  setUpRules();
  keuze.kwaliteit = (query.get('kwaliteit') ?? 'hoog') as QualityLevel;
  const t = makeTable(takePage().gl);
  if (!t) throw new Error('no 3D');
  t.sc.background = null;
  document.body.style.background = '#241012';

  const toon = async (id: string, look: Look = {}): Promise<string> => {
    const { hoek = 0.6, ver = 1, bij, kaal = false } = look;
    const times: number[] = [];
    const finish = <T>(work: Generator<unknown, T>): T => {
      for (;;) {
        const from = performance.now();
        const step = work.next();
        times.push(Math.round(performance.now() - from));
        if (step.done) return step.value;
      }
    };
    const m = finish(buildModel(circuitById(id)));
    const longest = Math.max(...times.splice(0));
    const country = kaal ? null : await m.country?.fetch();
    if (country) m.country?.place(finish(country));
    t.sc.add(m.groep);
    lightTable(t, m);
    const { clientWidth: w, clientHeight: h } = t.r.domElement;
    t.r.setSize(w, h, false);
    const far = 3.4 * m.straal * ver;
    t.cam.aspect = w / h;
    t.cam.near = 0.1 * far;
    t.cam.far = 20 * far;
    const target = new THREE.Vector3(0, -0.05 * m.straal, 0);
    if (bij !== undefined) {
      const { x, y, z } = sampleAt(m.path, bij);
      m.groep.updateMatrixWorld(true);
      m.stip.parent?.localToWorld(target.set(x, y, z));
    }
    t.cam.position.set(Math.sin(hoek) * far, 0.72 * far, Math.cos(hoek) * far).add(target);
    t.cam.lookAt(target);
    t.cam.updateProjectionMatrix();
    // What moves takes its place while the first picture is drawn.
    for (let k = 0; k < 2; k++) t.r.render(t.sc, t.cam);
    t.sc.remove(m.groep);
    const { calls, triangles } = t.r.info.render;
    return JSON.stringify({
      id,
      longest,
      country: times.filter((ms) => ms > 15).join(),
      calls,
      triangles,
    });
  };
  Object.assign(window, { toon });
}
