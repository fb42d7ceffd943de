/*
 * Shows a box, a cylinder, a cone and a ball merged into one mesh, and a red ball in the car
 * material, all under the light of the chosen theme.
 */
import { bol, cilinder, doos, kegel, leegMesh } from '../../src/core/shapes/mesh';
import { layFloor, podium } from '../page/stage';

/** A light theme over the mesh primitives. Query: theme, kwaliteit. */
export default function theme(query: URLSearchParams): void {
  const p = podium(query);
  layFloor(p, '#7c8a6a', 600);
  const m = leegMesh();
  doos(m, -7, 0, -2, -3, 4, 2, [0.9, 0.86, 0.78], [0.75, 0.32, 0.25]);
  cilinder(m, 0, 0, 0, 1.6, 5, 24, [0.3, 0.45, 0.7], [0.9, 0.9, 0.9]);
  kegel(m, 5, 0, 0, 2, 5, [0.25, 0.5, 0.25], 16);
  bol(m, 10, 2, 0, 2, 2, 2, [0.95, 0.7, 0.2], 24, 16);
  m.glad = 40;
  p.groep.add(p.engine.mesh(m));
  p.groep.add(p.engine.mesh(ballPaint(), p.engine.carMaterial));
  p.foto([2, 3.2, 16], [2, 3.4, 0]);
}

/**
 * A mesh apart, because the material is given per mesh. Its centre is as high as its radius, so it
 * rests on the floor.
 */
function ballPaint() {
  const m = leegMesh();
  bol(m, 2, 1.2, 6, 1.2, 1.2, 1.2, [0.8, 0.05, 0.05], 40, 30);
  m.glad = 60;
  return m;
}
