import type { MeshData } from './mesh';

/** Vertices closer than this share a position (1 / 400 m). */
const STAPPEN_PER_METER = 400;

/**
 * Shades neighbouring faces as one surface up to the record's crease angle, and with `zacht`
 * averages the colours at one position. Writes back into the record and clears `glad`, so that a
 * record is smoothed once.
 */
export function gladNormalen(m: MeshData): void {
  const grens = Math.cos(((m.glad ?? 0) * Math.PI) / 180);
  const aantal = m.p.length / 3;
  // Groups as linked lists in two arrays: the first vertex at a position, and the next one.
  const eerste = new Map<string, number>();
  const volgende = new Int32Array(aantal).fill(-1);
  for (let v = aantal - 1; v >= 0; v--) {
    const o = v * 3;
    const x = Math.round(m.p[o] * STAPPEN_PER_METER);
    const y = Math.round(m.p[o + 1] * STAPPEN_PER_METER);
    const z = Math.round(m.p[o + 2] * STAPPEN_PER_METER);
    const sleutel = `${x},${y},${z}`;
    volgende[v] = eerste.get(sleutel) ?? -1;
    eerste.set(sleutel, v);
  }
  const n = new Array<number>(m.n.length);
  const c = m.zacht ? new Array<number>(m.c.length) : null;
  for (const kop of eerste.values()) {
    for (let a = kop; a >= 0; a = volgende[a]) {
      const o = a * 3;
      let sx = 0;
      let sy = 0;
      let sz = 0;
      for (let b = kop; b >= 0; b = volgende[b]) {
        const q = b * 3;
        const dot = m.n[o] * m.n[q] + m.n[o + 1] * m.n[q + 1] + m.n[o + 2] * m.n[q + 2];
        if (b === a || dot >= grens) {
          sx += m.n[q];
          sy += m.n[q + 1];
          sz += m.n[q + 2];
        }
      }
      const l = Math.sqrt(sx * sx + sy * sy + sz * sz) || 1;
      n[o] = sx / l;
      n[o + 1] = sy / l;
      n[o + 2] = sz / l;
    }
    if (!c) continue;
    let r = 0;
    let g = 0;
    let bl = 0;
    let k = 0;
    for (let a = kop; a >= 0; a = volgende[a], k++) {
      r += m.c[a * 3];
      g += m.c[a * 3 + 1];
      bl += m.c[a * 3 + 2];
    }
    for (let a = kop; a >= 0; a = volgende[a]) {
      c[a * 3] = r / k;
      c[a * 3 + 1] = g / k;
      c[a * 3 + 2] = bl / k;
    }
  }
  m.n = n;
  if (c) m.c = c;
  m.glad = 0;
}

/** Makes every number fit for the GPU: unit normals, finite positions and colours. */
export function herstel(m: MeshData): void {
  for (let o = 0; o < m.n.length; o += 3) {
    const l = Math.hypot(m.n[o], m.n[o + 1], m.n[o + 2]);
    if (!(l > 1e-6) || !Number.isFinite(l)) {
      m.n[o] = 0;
      m.n[o + 1] = 1;
      m.n[o + 2] = 0;
    } else if (Math.abs(l - 1) > 0.001) {
      m.n[o] /= l;
      m.n[o + 1] /= l;
      m.n[o + 2] /= l;
    }
  }
  for (let k = 0; k < m.p.length; k++) if (!Number.isFinite(m.p[k])) m.p[k] = 0;
  for (let k = 0; k < m.c.length; k++) if (!Number.isFinite(m.c[k])) m.c[k] = 0;
}
