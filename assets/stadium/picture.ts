/*
 * Turns a circuit into one SVG string, seen from above with x to the right and z downwards. The
 * path is sampled first, its extent sets the frame, and two helpers turn distances along the track
 * into drawing coordinates. Shapes are then added in painting order, road first and start dot
 * last, because later ones cover earlier ones.
 */
import { stuntGaten } from '../../src/stadium/shapes/elements';
import { stuntRollen } from '../../src/stadium/shapes/roll';
import { buildPath, sampleAt } from '../../src/track/model/path';
import type { CircuitDef } from '../../src/track/model/types';

const COLOURS: Record<string, string> = {
  looping: '#ffffff',
  munt: '#facc15',
  blok: '#ef4444',
  kegel: '#fb923c',
  hamer: '#e879f9',
  schuifmuur: '#e879f9',
  draaibalk: '#e879f9',
};

/** A track from above with what stands on it, as SVG. */
export function picture(def: CircuitDef): string {
  const path = buildPath(def);
  const { samples, totalLength } = path;
  const least = (f: (s: (typeof samples)[0]) => number): number => Math.min(...samples.map(f));
  const x0 = least(({ x }) => x) - 40;
  const z0 = least(({ z }) => z) - 40;
  // The least of -x is minus the greatest x: for x from -100 to 300, x0 is -140 and the width 480,
  // a margin of 40 on both sides.
  const w = 40 - x0 - least(({ x }) => -x);
  const h = 40 - z0 - least(({ z }) => -z);
  const point = (d: number, lat = 0): string => {
    const s = sampleAt(path, d);
    return `${(s.x + lat * s.right[0] - x0).toFixed(1)},${(s.z + lat * s.right[2] - z0).toFixed(1)}`;
  };
  const piece = (a: number, b: number, colour: string, width: number): string => {
    // A point every 4 m, the last held at b: from 0 to 10 gives 0, 4, 8 and 10.
    const points = Array.from({ length: Math.ceil((b - a) / 4) + 1 }, (_, i) =>
      point(Math.min(b, a + 4 * i)),
    );
    return `<polyline points="${points.join(' ')}" fill="none" stroke="${colour}" stroke-width="${width}"/>`;
  };
  const out = [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${w} ${h}" width="${w}" height="${h}">`,
    `<rect width="${w}" height="${h}" fill="#10151f"/>`,
    piece(0, totalLength, '#64748b', 14),
    ...stuntGaten(def).map(({ a, b }) => piece(a, b, '#10151f', 16)),
    ...stuntRollen(def, path).map((r) =>
      piece(r.d, r.d + r.len, r.soort === 'kurk' ? '#f472b6' : '#a78bfa', 10),
    ),
    `<text x="8" y="20" fill="#fff" font-size="16">${def.id} ${totalLength} m</text>`,
  ];
  for (const e of def.stunt ?? []) {
    if (e.soort === 'ijs') {
      // Ice that runs past the finish ends at a smaller distance than it starts; a lap is added
      // because `piece` needs b beyond a.
      const end = e.eind > e.d ? e.eind : e.eind + totalLength;
      out.push(piece(e.d, end, '#bae6fd', 6));
      continue;
    }
    const [cx, cy] = point(e.d, 'lat' in e ? e.lat : 0).split(',');
    const r = e.soort === 'looping' ? 8 : 2;
    // These three kinds get no dot; a kind without a colour of its own falls back to green.
    if (!['schans', 'kurk', 'wand'].includes(e.soort))
      out.push(`<circle cx="${cx}" cy="${cy}" r="${r}" fill="${COLOURS[e.soort] ?? '#4ade80'}"/>`);
  }
  const [x, y] = point(0).split(',');
  out.push(`<circle cx="${x}" cy="${y}" r="7" fill="#22c55e"/></svg>`);
  return out.join('\n');
}
