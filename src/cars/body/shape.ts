import type { Vec3 } from '../../core/math';
import type { Punt } from './skin';

/** Side of the cells in which triangles are kept for look-up (m). */
const CEL = 0.16;

type As = 0 | 1 | 2;

/**
 * Looks along one axis at a surface: the farthest point over a place in the plane of the other two.
 * `rijen` is the surface as rows of points, `kant` says which end is the farthest.
 */
export function kijker(
  rijen: readonly (readonly Punt[])[],
  u: As,
  v: As,
  diep: As,
  kant: 1 | -1,
): (pu: number, pv: number) => number | null {
  let cellen: Map<number, number[]> | null = null;
  const hoek: number[] = [];
  const nr = (i: number, j: number): number => (i + 512) * 4096 + (j + 512);

  const vul = (): Map<number, number[]> => {
    const cel = new Map<number, number[]>();
    const vak = (x: number): number => Math.floor(x / CEL);
    const drie = (a: Vec3, b: Vec3, c: Vec3) => {
      const t = hoek.length;
      hoek.push(a[u], a[v], a[diep], b[u], b[v], b[diep], c[u], c[v], c[diep]);
      const [i1, j1] = [vak(Math.max(a[u], b[u], c[u])), vak(Math.max(a[v], b[v], c[v]))];
      const j0 = vak(Math.min(a[v], b[v], c[v]));
      for (let i = vak(Math.min(a[u], b[u], c[u])); i <= i1; i++) {
        for (let j = j0; j <= j1; j++) {
          const lijst = cel.get(nr(i, j));
          if (lijst) lijst.push(t);
          else cel.set(nr(i, j), [t]);
        }
      }
    };
    for (let i = 0; i < rijen.length - 1; i++) {
      for (let j = 0; j < rijen[i].length - 1; j++) {
        const [a, c] = [rijen[i][j].p, rijen[i + 1][j + 1].p];
        drie(a, rijen[i][j + 1].p, c);
        drie(a, c, rijen[i + 1][j].p);
      }
    }
    return cel;
  };

  return (pu, pv) => {
    cellen ??= vul();
    let beste: number | null = null;
    for (const t of cellen.get(nr(Math.floor(pu / CEL), Math.floor(pv / CEL))) ?? []) {
      const [ax, ay, ad] = [hoek[t], hoek[t + 1], hoek[t + 2]];
      const [bx, by, bd] = [hoek[t + 3], hoek[t + 4], hoek[t + 5]];
      const [cx, cy, cd] = [hoek[t + 6], hoek[t + 7], hoek[t + 8]];
      const opp = (bx - ax) * (cy - ay) - (cx - ax) * (by - ay);
      if (Math.abs(opp) < 1e-12) continue;
      const wb = ((pu - ax) * (cy - ay) - (cx - ax) * (pv - ay)) / opp;
      const wc = ((bx - ax) * (pv - ay) - (pu - ax) * (by - ay)) / opp;
      if (wb < -1e-6 || wc < -1e-6 || wb + wc > 1 + 1e-6) continue;
      const d = ad + wb * (bd - ad) + wc * (cd - ad);
      if (beste === null || d * kant > beste * kant) beste = d;
    }
    return beste;
  };
}
