/** The texture that gives plain ground its grain. */
import * as THREE from 'three';
import { hash2 } from '../../core/base/noise';

/** Value noise that repeats: `cx` by `cy` cells over the texture. */
interface NoiseField {
  cx: number;
  cy: number;
  points: Float32Array;
}

function noiseField(cx: number, cy: number, seed: number): NoiseField {
  const points = new Float32Array(cx * cy);
  for (let j = 0; j < cy; j++) for (let i = 0; i < cx; i++) points[j * cx + i] = hash2(i, j, seed);
  return { cx, cy, points };
}

const soft = (f: number): number => f * f * (3 - 2 * f);

/** The field at a place in textures; it may lie outside 0..1. */
function readField({ cx, cy, points }: NoiseField, u: number, v: number): number {
  const x = (u - Math.floor(u)) * cx;
  const y = (v - Math.floor(v)) * cy;
  const i = Math.floor(x);
  const j = Math.floor(y);
  const fx = soft(x - i);
  const fy = soft(y - j);
  const i0 = i % cx;
  const i1 = (i + 1) % cx;
  const r0 = (j % cy) * cx;
  const r1 = ((j + 1) % cy) * cx;
  const below = points[r0 + i0] + (points[r0 + i1] - points[r0 + i0]) * fx;
  const above = points[r1 + i0] + (points[r1 + i1] - points[r1 + i0]) * fx;
  return below + (above - below) * fy;
}

/**
 * Noise that the ground shaders lay over land and road, n by n texels, seamless. Red is the grit of
 * asphalt, green grass, blue sand and gravel, alpha blotches of tens of metres.
 */
export function maakDetailTextuur(n = 512): THREE.DataTexture {
  const v = (c: number, seed: number, cy = c) => noiseField(c, cy, seed);
  const [r8, r16, r32, r128, r256] = [v(8, 12), v(16, 13), v(32, 14), v(128, 16), v(256, 17)];
  // Blades: four times as long as wide.
  const [g16, g64, g128] = [v(16, 23), v(64, 21), v(128, 22, 32)];
  const [z8, z32, z256] = [v(8, 31), v(32, 32), v(256, 33)];
  const [s3, s6, s12] = [v(3, 41), v(6, 42), v(12, 43)];

  const data = new Uint8Array(n * n * 4);
  const write = (k: number, value: number): void => {
    data[k] = Math.max(0, Math.min(255, value * 255));
  };
  for (let y = 0, k = 0; y < n; y++) {
    const w = y / n;
    for (let x = 0; x < n; x++, k += 4) {
      const u = x / n;
      const grain = readField(r256, u, w);
      const tar = readField(r32, u, w);
      let dot = 0;
      if (grain > 0.8) dot = 5 * (grain - 0.8);
      else if (grain < 0.18) dot = -4.5 * (0.18 - grain);
      const crack = Math.abs(readField(r8, u + 0.08 * tar, w) - 0.5) < 0.006 ? -1.4 : 0;
      const patch = (readField(r16, u, w) - 0.5) * 0.6 + (tar - 0.5) * 0.3;
      write(
        k,
        0.5 + 0.22 * dot + 0.25 * (readField(r128, u, w) - 0.5) + 0.35 * patch + 0.25 * crack,
      );

      const blade = readField(g128, u + 0.02 * Math.sin(2 * Math.PI * w), w) - 0.5;
      const bare = Math.max(0, readField(g16, u, w) - 0.72);
      write(k + 1, 0.5 + 0.7 * blade + 0.35 * (readField(g64, u, w) - 0.5) - 1.1 * bare);

      const ripple = 0.5 * Math.sin(2 * Math.PI * (18 * u + 2.2 * readField(z8, u, w)));
      const pebble = readField(z32, u, w) > 0.78 ? 0.25 : 0;
      write(k + 2, 0.5 + 0.35 * ripple + 0.35 * (readField(z256, u, w) - 0.5) + pebble);

      const large =
        0.6 * (readField(s3, u, w) - 0.5) +
        0.4 * (readField(s6, u, w) - 0.5) +
        0.2 * (readField(s12, u, w) - 0.5);
      write(k + 3, 0.5 + large);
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
