/*
 * Turns a laid-out track into a single SVG string. The points are first scaled to fit a page 1000
 * wide; after that X and Z turn an index in `pts` into page coordinates, so the road, the stunt
 * marks and the checkpoint numbers are all placed by index. SVG paints in document order, so the
 * marks go in after the road and lie on top of it. The height profile comes last, in its own strip
 * below `top`.
 */
import type { StuntTrack } from '../../src/stunt/types';

const COLOURS: Record<string, string> = {
  looping: '#ffffff',
  kurk: '#f472b6',
  wand: '#a78bfa',
  gat: '#22c55e',
  pijp: '#fb923c',
  deler: '#facc15',
  koker: '#94a3b8',
};

/** A track from above, coloured by height, with its profile below it; as SVG. */
export function picture({ pts, extra, lengte, def }: StuntTrack): string {
  // Negating both axes turns the plan half round without mirroring it, so left and right bends
  // still look like left and right bends.
  const xs = pts.map((q) => -q.p[0]);
  const zs = pts.map((q) => -q.p[2]);
  // Without a start value `reduce` throws on an empty list, so the track must have at least one
  // point.
  const least = (a: number[]): number => a.reduce((p, q) => Math.min(p, q));
  const most = (a: number[]): number => a.reduce((p, q) => Math.max(p, q));
  const x0 = least(xs);
  const z0 = least(zs);
  const width = 1000;
  // One scale serves both directions, set by the longer side, so bends keep their shape; the 60 is
  // a margin of 30 on each side.
  const scale = (width - 60) / Math.max(most(xs) - x0, most(zs) - z0);
  const top = (most(zs) - z0) * scale + 60;
  const X = (i: number): string => (30 + (xs[i] - x0) * scale).toFixed(1);
  const Z = (i: number): string => (30 + (zs[i] - z0) * scale).toFixed(1);
  const out = [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${(top + 140).toFixed(0)}">`,
    `<rect width="${width}" height="${(top + 140).toFixed(0)}" fill="#10151f"/>`,
  ];
  for (let i = 0; i + 8 < pts.length; i += 8) {
    const q = pts[i];
    if (q.gat) continue;
    // Hue runs from 220 at height 0 to 0 at 50 and stays there above: 25 gives 110. Below 0 it
    // goes past 220.
    const h = Math.min(1, q.p[1] / 50);
    out.push(
      `<line x1="${X(i)}" y1="${Z(i)}" x2="${X(i + 8)}" y2="${Z(i + 8)}" stroke="hsl(${(220 - 220 * h).toFixed(0)},80%,${q.rand ? 55 : 35}%)" stroke-width="${(q.b * scale).toFixed(1)}"/>`,
    );
  }
  for (const { soort, s0, s1 } of extra.elementen) {
    if (soort === 'schans') continue;
    // The middle of the stunt, at two points per metre: from 100 to 140 m the middle is 120 m,
    // which is index 240.
    const i = Math.round(s0 + s1);
    out.push(`<circle cx="${X(i)}" cy="${Z(i)}" r="6" fill="${COLOURS[soort]}"/>`);
  }
  extra.cp.forEach((s, n) => {
    const i = Math.round(s * 2);
    out.push(`<text x="${X(i)}" y="${Z(i)}" fill="#4ade80" font-size="15">${n + 1}</text>`);
  });
  out.push(`<circle cx="${X(0)}" cy="${Z(0)}" r="9" fill="#22c55e"/>`);
  out.push(`<circle cx="${X(pts.length - 1)}" cy="${Z(pts.length - 1)}" r="9" fill="#ef4444"/>`);
  let line = '';
  // Height counts one unit per metre here whatever `scale` is, while distance is stretched over
  // the width; height 40 lies at `top + 90`.
  for (let i = 0; i < pts.length; i += 10)
    line += `${((pts[i].s / lengte) * (width - 20) + 10).toFixed(1)},${(top + 130 - pts[i].p[1]).toFixed(1)} `;
  out.push(`<polyline points="${line}" fill="none" stroke="${def.kleur}" stroke-width="1.5"/>`);
  out.push(`<text x="12" y="22" fill="#fff" font-size="18">${def.naam}</text></svg>`);
  return out.join('\n');
}
