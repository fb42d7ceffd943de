import type { Punt } from './skin';

/** Side of the cells in which triangles are kept for look-up (m). */
const CEL = 0.08;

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
    const drie = (a: Punt, b: Punt, c: Punt) => {
      const t = hoek.length;
      for (const { p } of [a, b, c]) hoek.push(p[u], p[v], p[diep]);
      const vak = (k: number, f: (...w: number[]) => number): number =>
        Math.floor(f(hoek[t + k], hoek[t + 3 + k], hoek[t + 6 + k]) / CEL);
      for (let i = vak(0, Math.min); i <= vak(0, Math.max); i++) {
        for (let j = vak(1, Math.min); j <= vak(1, Math.max); j++) {
          const lijst = cel.get(nr(i, j));
          if (lijst) lijst.push(t);
          else cel.set(nr(i, j), [t]);
        }
      }
    };
    for (let i = 0; i < rijen.length - 1; i++) {
      for (let j = 0; j < rijen[i].length - 1; j++) {
        drie(rijen[i][j], rijen[i][j + 1], rijen[i + 1][j + 1]);
        drie(rijen[i][j], rijen[i + 1][j + 1], rijen[i + 1][j]);
      }
    }
    return cel;
  };

  return (pu, pv) => {
    cellen ??= vul();
    let beste: number | null = null;
    for (const t of cellen.get(nr(Math.floor(pu / CEL), Math.floor(pv / CEL))) ?? []) {
      const [ax, ay, ad, bx, by, bd, cx, cy, cd] = hoek.slice(t, t + 9);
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
