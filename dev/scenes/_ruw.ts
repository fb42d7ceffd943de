/*
 * Shows unpainted-looking car bodies from DEFS on their wheels, either the one type asked for or
 * all of them in rows of four. Each body is generated, turned into a mesh and grouped with its
 * wheels, after which a single picture is taken.
 */
import * as THREE from 'three';
import { podium, vloer } from '../stage';
import { DEFS } from './_defs';
import { lijf, wielkasten } from '../../src/cars/bodygen';
import { ruiten } from '../../src/cars/glass';
import { naarMesh } from '../../src/cars/skin';
import { leegMesh } from '../../src/core/mesh';
import { carWheelMounts, wheelMesh } from '../../src/cars/mounts';
export default function (v: URLSearchParams) {
  const p = podium(v); vloer(p);
  const view = v.get('view');
  const ts = v.get('type') ? [v.get('type')!] : Object.keys(DEFS);
  ts.forEach((t, i) => {
    // wielkasten and ruiten work on the same body `c`, so both must run before naarMesh takes its
    // `huid` into the mesh.
    const m = leegMesh(); const c = lijf(DEFS[t], [0.55, 0.02, 0.03]); wielkasten(c); ruiten(c, {voor:[-0.02,0.78],achter:[-1.1,-1.62],aStijl:[[0.74,0.80],[0.0,1.09]],cStijl:[[-1.5,0.82],[-0.95,1.1]],tussen:[[-0.62,-0.62,.05]]}); naarMesh(m, c.huid); m.glad = 34;
    const g = new THREE.Group(); g.add(p.engine.mesh(m, p.engine.carMaterial));
    for (const n of carWheelMounts(t)) { const w = p.engine.mesh(wheelMesh(t)); w.position.set(n.x, n.y, n.z); w.scale.setScalar(n.schaal ?? 1); g.add(w); }
    // Four to a row, centred on zero: i = 5 gives r = 1 and k = -0.5, so x = -2 and z = -7 outside
    // the side view.
    const r = Math.floor(i / 4), k = i % 4 - 1.5;
    if (ts.length > 1) { if (view === 'side') { g.position.set(-r * 8, 0, -k * 6.5); } else g.position.set(k * 4, 0, -r * 7); }
    p.groep.add(g);
  });
  if (ts.length === 1) { p.foto(view === 'side' ? [9, 1, 0] : view === 'rear34' ? [5, 3, -7] : [5, 2.5, 7.5], [0, .6, 0], 34); return; }
  if (view === 'side') p.foto([60, 19, 0], [-12, 0, 0], 18);
  else p.foto([11, 15, 27], [0.5, 0, -9], 26);
}
