/** Asks a finished surface how far it reaches, looking along an axis. */
import type { Vec3 } from '../../core/base/math';
import type { SkinPoint } from './skin';

/** Side of the cells in which triangles are kept for look-up (m). */
const CELL = 0.16;

type AxisIndex = 0 | 1 | 2;

/**
 * Looks along one axis at a surface: the farthest point over a place in the plane of the other two.
 * `rows` is the surface as rows of points, `side` says which end is the farthest.
 */
export function viewer(
  rows: readonly (readonly SkinPoint[])[],
  u: AxisIndex,
  v: AxisIndex,
  depth: AxisIndex,
  side: 1 | -1,
): (pu: number, pv: number) => number | null {
  let cells: Map<number, number[]> | null = null;
  const angle: number[] = [];
  const nr = (i: number, j: number): number => (i + 512) * 4096 + (j + 512);

  const fill = (): Map<number, number[]> => {
    const cel = new Map<number, number[]>();
    const cell = (x: number): number => Math.floor(x / CELL);
    const three = (a: Vec3, b: Vec3, c: Vec3) => {
      const t = angle.length;
      angle.push(a[u], a[v], a[depth], b[u], b[v], b[depth], c[u], c[v], c[depth]);
      const [i1, j1] = [cell(Math.max(a[u], b[u], c[u])), cell(Math.max(a[v], b[v], c[v]))];
      const j0 = cell(Math.min(a[v], b[v], c[v]));
      for (let i = cell(Math.min(a[u], b[u], c[u])); i <= i1; i++) {
        for (let j = j0; j <= j1; j++) {
          const list = cel.get(nr(i, j));
          if (list) list.push(t);
          else cel.set(nr(i, j), [t]);
        }
      }
    };
    for (let i = 0; i < rows.length - 1; i++) {
      for (let j = 0; j < rows[i].length - 1; j++) {
        const [a, c] = [rows[i][j].p, rows[i + 1][j + 1].p];
        three(a, rows[i][j + 1].p, c);
        three(a, c, rows[i + 1][j].p);
      }
    }
    return cel;
  };

  return (pu, pv) => {
    cells ??= fill();
    let best: number | null = null;
    for (const t of cells.get(nr(Math.floor(pu / CELL), Math.floor(pv / CELL))) ?? []) {
      const [ax, ay, ad] = [angle[t], angle[t + 1], angle[t + 2]];
      const [bx, by, bd] = [angle[t + 3], angle[t + 4], angle[t + 5]];
      const [cx, cy, cd] = [angle[t + 6], angle[t + 7], angle[t + 8]];
      const area = (bx - ax) * (cy - ay) - (cx - ax) * (by - ay);
      if (Math.abs(area) < 1e-12) continue;
      const wb = ((pu - ax) * (cy - ay) - (cx - ax) * (pv - ay)) / area;
      const wc = ((bx - ax) * (pv - ay) - (pu - ax) * (by - ay)) / area;
      if (wb < -1e-6 || wc < -1e-6 || wb + wc > 1 + 1e-6) continue;
      const d = ad + wb * (bd - ad) + wc * (cd - ad);
      if (best === null || d * side > best * side) best = d;
    }
    return best;
  };
}
