/** Smooth normals for mesh records. */
import type { MeshData } from './mesh';

/** Vertices closer than this share a position (1 / 400 m). */
const STEPS_PER_METRE = 400;

/**
 * Shades neighbouring faces as one surface up to the record's crease angle, and with `zacht`
 * averages the colours at one position. Writes back into the record and clears `glad`, so that a
 * record is smoothed once.
 */
export function gladNormalen(m: MeshData): void {
  const limit = Math.cos(((m.glad ?? 0) * Math.PI) / 180);
  const count = m.p.length / 3;
  // Groups as linked lists in two arrays: the first vertex at a position, and the next one.
  const first = new Map<string, number>();
  const next = new Int32Array(count).fill(-1);
  for (let v = count - 1; v >= 0; v--) {
    const o = v * 3;
    const x = Math.round(m.p[o] * STEPS_PER_METRE);
    const y = Math.round(m.p[o + 1] * STEPS_PER_METRE);
    const z = Math.round(m.p[o + 2] * STEPS_PER_METRE);
    const key = `${x},${y},${z}`;
    next[v] = first.get(key) ?? -1;
    first.set(key, v);
  }
  const n = new Array<number>(m.n.length);
  const c = m.zacht ? new Array<number>(m.c.length) : null;
  for (const head of first.values()) {
    for (let a = head; a >= 0; a = next[a]) {
      const o = a * 3;
      let sx = 0;
      let sy = 0;
      let sz = 0;
      for (let b = head; b >= 0; b = next[b]) {
        const q = b * 3;
        const dot = m.n[o] * m.n[q] + m.n[o + 1] * m.n[q + 1] + m.n[o + 2] * m.n[q + 2];
        if (b === a || dot >= limit) {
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
    for (let a = head; a >= 0; a = next[a], k++) {
      r += m.c[a * 3];
      g += m.c[a * 3 + 1];
      bl += m.c[a * 3 + 2];
    }
    for (let a = head; a >= 0; a = next[a]) {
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
export function repairMesh(m: MeshData): void {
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
