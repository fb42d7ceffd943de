/*
 * Measures, for each circuit at the lowest quality, how well the ground and the road fit together,
 * and prints the places that stand out. The terrain and road meshes each become a function that
 * gives the heights at a point. Points beside and across the path are then put to both functions.
 * Three checks follow: ground under posts, surfaces that nearly coincide, and ground under the
 * rail posts.
 */
import { BIOOM } from '../src/track/biomes';
import { keuze } from '../src/core/settings';
import { CIRCUITS, circuitById } from '../src/track/circuits';
import { bouwTerrein, maakLandschap, zetLandschap } from '../src/track/landscape';
import { buildPath } from '../src/track/path';
import { buildTrackMesh } from '../src/track/road';
import { themeFor } from '../src/track/themes';
import { bruggen, RAND, RAIL } from '../src/track/roadtables';
import { vrijVanBaan } from '../src/track/guardrail';
import type { MeshData } from '../src/core/mesh';

/**
 * Sorts the triangles into square cells of 8 by 8 seen from above, so that a question tests just
 * those near the point. The answer holds the height of every surface there, in no set order, and
 * is empty where there is none.
 */
function peiler(m: MeshData) {
  const cellen = new Map<string, number[]>();
  const cel = (v: number) => Math.floor(v / 8);
  for (let t = 0; t < m.i.length; t += 3) {
    const h = [0, 1, 2].map((k) => m.i[t + k] * 3);
    const xs = h.map((o) => cel(m.p[o])), zs = h.map((o) => cel(m.p[o + 2]));
    // A triangle goes into each cell that its bounding box touches: one from x = 6 to 18 is in
    // columns 0, 1 and 2.
    for (let a = Math.min(...xs); a <= Math.max(...xs); a++)
      for (let b = Math.min(...zs); b <= Math.max(...zs); b++) {
        const k = `${a},${b}`; const l = cellen.get(k); if (l) l.push(t); else cellen.set(k, [t]);
      }
  }
  return (x: number, z: number) => {
    const uit: number[] = [];
    for (const t of cellen.get(`${cel(x)},${cel(z)}`) ?? []) {
      const [a, b, c] = [0, 1, 2].map((k) => m.i[t + k] * 3); const { p } = m;
      const det = (p[b + 2] - p[c + 2]) * (p[a] - p[c]) + (p[c] - p[b]) * (p[a + 2] - p[c + 2]);
      // A triangle that stands upright has no area from above, and its weights would divide by
      // nearly zero.
      if (Math.abs(det) < 1e-9) continue;
      const u = ((p[b + 2] - p[c + 2]) * (x - p[c]) + (p[c] - p[b]) * (z - p[c + 2])) / det;
      const v = ((p[c + 2] - p[a + 2]) * (x - p[c]) + (p[a] - p[c]) * (z - p[c + 2])) / det;
      // The small margin keeps a point on a shared edge from falling between two triangles; both
      // may then answer with the same height.
      if (u < -1e-6 || v < -1e-6 || u + v > 1 + 1e-6) continue;
      uit.push(p[a + 1] * u + p[b + 1] * v + p[c + 1] * (1 - u - v));
    }
    return uit;
  };
}

export function main() {
  keuze.kwaliteit = 'laag';
  for (const { id } of CIRCUITS) {
    const path = buildPath(circuitById(id));
    const theme = themeFor(path.theme);
    const L = maakLandschap(path, BIOOM[id]);
    zetLandschap(L);
    const terr = peiler(bouwTerrein(L, theme));
    const baan = peiler(buildTrackMesh(path, theme));
    const onder = bruggen(path);
    const s = path.samples, n = s.length;
    const regel = (naam: string, j: number, o: number) => {
      const { x, y, z, right } = s[j];
      const px = x + right[0] * o, pz = z + right[2] * o;
      const hs = [...terr(px, pz), ...baan(px, pz)].map((h) => h - y);
      // Heights are relative to the road here, and from 3 up they count as overhead. With nothing
      // below that, -99 remains, which is reported as well.
      const top = Math.max(...hs.filter((h) => h < 3), -99);
      // The ground is expected at -0.06, so -0.2 passes and -0.5 is printed.
      if (Math.abs(top + 0.06) > 0.3) console.log(id.padEnd(15), naam, `s=${j} o=${o.toFixed(1)} (${px.toFixed(0)},${pz.toFixed(0)}) ground ${top.toFixed(2)} brug=${onder[j] !== null} ${hs.map((h) => h.toFixed(1))}`);
    };
    for (let j = 10; j < n - 12; j += 6) for (const k of [-1, 1]) {
      const o = k * (onder[j-1] === null&&onder[j] === null&&onder[j+1] === null ? RAND + 5 : RAND + 4.5);
      if (vrijVanBaan(path, j, o, RAND + 1.5, 8)) regel('post', j, o);
    }
    // surfaces that nearly coincide
    const fl: string[] = []; let tel = 0;
    // Measures halfway between two samples; the modulo joins the last to the first.
    for (let j = 0; j < n; j++) for (let o = -24; o <= 24; o += 0.8) {
      const { x, y, z, right } = s[j]; const q = s[(j+1)%n];
      const px = (x+q.x)/2 + right[0] * o, pz = (z+q.z)/2 + right[2] * o;
      const hs = [...terr(px, pz), ...baan(px, pz)].sort((a, b) => b - a);
      let k = 0; while (k < hs.length && hs[k] > y + 3.5) k++;
      tel++;
      // `k` is the highest surface not more than 3.5 above the road. A gap of 0.01 below it is
      // reported; one under 1e-7 is taken as the same surface, found twice on an edge.
      if (k + 1 < hs.length && hs[k] - hs[k + 1] < 0.025 && hs[k] - hs[k+1] > 1e-7) fl.push(`${j}:${o.toFixed(0)}`);
    }
    console.log(id.padEnd(15), 'close surfaces', fl.length, 'of', tel, fl.slice(0, 30).join(' '));
    let rail = 0; const w: string[] = [];
    for (let j = 0; j < n; j++) for (const k of [-1, 1]) {
      const o = k * (RAIL + 0.14);
      if (!vrijVanBaan(path, j, k * RAIL, RAND + 1.2)) continue;
      const { x, y, z, right } = s[j];
      const px = x + right[0] * o, pz = z + right[2] * o;
      const top = Math.max(...[...terr(px, pz), ...baan(px, pz)].map((h) => h - y).filter((h) => h < 3), -99);
      if (top < -0.35 || top > 0.3) { rail++; w.push(`${j}${k > 0 ? 'L' : 'R'}:${top.toFixed(1)}`); }
    }
    console.log(id.padEnd(15), 'rail posts off the ground', rail, w.slice(0, 40).join(' '));
  }
}
