import * as THREE from 'three';
import { hash2 } from '../core/noise';

/** Value noise that repeats: `cx` by `cy` cells over the texture. */
interface Veld {
  cx: number;
  cy: number;
  punten: Float32Array;
}

function veld(cx: number, cy: number, zaad: number): Veld {
  const punten = new Float32Array(cx * cy);
  for (let j = 0; j < cy; j++) for (let i = 0; i < cx; i++) punten[j * cx + i] = hash2(i, j, zaad);
  return { cx, cy, punten };
}

const zacht = (f: number): number => f * f * (3 - 2 * f);

/** The field at a place in textures; it may lie outside 0..1. */
function lees({ cx, cy, punten }: Veld, u: number, v: number): number {
  const x = (u - Math.floor(u)) * cx;
  const y = (v - Math.floor(v)) * cy;
  const i = Math.floor(x);
  const j = Math.floor(y);
  const fx = zacht(x - i);
  const fy = zacht(y - j);
  const i0 = i % cx;
  const i1 = (i + 1) % cx;
  const r0 = (j % cy) * cx;
  const r1 = ((j + 1) % cy) * cx;
  const onder = punten[r0 + i0] + (punten[r0 + i1] - punten[r0 + i0]) * fx;
  const boven = punten[r1 + i0] + (punten[r1 + i1] - punten[r1 + i0]) * fx;
  return onder + (boven - onder) * fy;
}

/**
 * Noise that the ground shaders lay over land and road, n by n texels, seamless. Red is the grit of
 * asphalt, green grass, blue sand and gravel, alpha blotches of tens of metres.
 */
export function maakDetailTextuur(n = 512): THREE.DataTexture {
  const v = (c: number, zaad: number, cy = c) => veld(c, cy, zaad);
  const [r8, r16, r32, r128, r256] = [v(8, 12), v(16, 13), v(32, 14), v(128, 16), v(256, 17)];
  // Blades: four times as long as wide.
  const [g16, g64, g128] = [v(16, 23), v(64, 21), v(128, 22, 32)];
  const [z8, z32, z256] = [v(8, 31), v(32, 32), v(256, 33)];
  const [s3, s6, s12] = [v(3, 41), v(6, 42), v(12, 43)];

  const data = new Uint8Array(n * n * 4);
  const schrijf = (k: number, waarde: number): void => {
    data[k] = Math.max(0, Math.min(255, waarde * 255));
  };
  for (let y = 0, k = 0; y < n; y++) {
    const w = y / n;
    for (let x = 0; x < n; x++, k += 4) {
      const u = x / n;
      const korrel = lees(r256, u, w);
      const teer = lees(r32, u, w);
      let stip = 0;
      if (korrel > 0.8) stip = 5 * (korrel - 0.8);
      else if (korrel < 0.18) stip = -4.5 * (0.18 - korrel);
      const barst = Math.abs(lees(r8, u + 0.08 * teer, w) - 0.5) < 0.006 ? -1.4 : 0;
      const vlek = (lees(r16, u, w) - 0.5) * 0.6 + (teer - 0.5) * 0.3;
      schrijf(k, 0.5 + 0.22 * stip + 0.25 * (lees(r128, u, w) - 0.5) + 0.35 * vlek + 0.25 * barst);

      const spriet = lees(g128, u + 0.02 * Math.sin(2 * Math.PI * w), w) - 0.5;
      const kaal = Math.max(0, lees(g16, u, w) - 0.72);
      schrijf(k + 1, 0.5 + 0.7 * spriet + 0.35 * (lees(g64, u, w) - 0.5) - 1.1 * kaal);

      const ribbel = 0.5 * Math.sin(2 * Math.PI * (18 * u + 2.2 * lees(z8, u, w)));
      const kiezel = lees(z32, u, w) > 0.78 ? 0.25 : 0;
      schrijf(k + 2, 0.5 + 0.35 * ribbel + 0.35 * (lees(z256, u, w) - 0.5) + kiezel);

      const groot =
        0.6 * (lees(s3, u, w) - 0.5) + 0.4 * (lees(s6, u, w) - 0.5) + 0.2 * (lees(s12, u, w) - 0.5);
      schrijf(k + 3, 0.5 + groot);
    }
  }
  const tex = new THREE.DataTexture(data, n, n);
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.magFilter = THREE.LinearFilter;
  tex.minFilter = THREE.LinearMipmapLinearFilter;
  tex.generateMipmaps = true;
  tex.anisotropy = 8;
  tex.needsUpdate = true;
  return tex;
}
