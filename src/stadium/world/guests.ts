/** Draws what the parts of the stadium have invited, and the haze that sets everything apart. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { showCrowd } from '../../world/models/crowd';
import { drawModels } from '../../world/models/merged';
import type { StadiumWorld } from './survey';

/** From farther off one doesn't see the small things on the floor (m). */
const SIGHT = { laag: 300, middel: 520, hoog: 800, ultra: 1100 } as const;
const CELL = 200;

export function placeGuests({ groep, guests }: StadiumWorld): void {
  for (const o of drawModels(guests.models, CELL)) {
    o.castShadow = false;
    o.userData.zicht = SIGHT[kwaliteit()];
    groep.add(o);
  }
  showCrowd(groep, guests.cheering, guests.standing);
}

/** A stronger sun against a weaker sky, and a light haze. */
export function gk186Diepte({ engine, theme }: StadiumWorld): void {
  engine.hemi.intensity *= 0.82;
  engine.sun.intensity *= 1.12;
  const { fog } = engine.scene;
  if (!(fog instanceof THREE.Fog) || theme.sterren >= 0.8) return;
  fog.near = Math.min(fog.near, 260);
  fog.far = Math.min(0.85 * fog.far, 1500);
}

/** How dark the floor is below the road, low over it and high over it. */
const DARK = { low: 0.3, high: 0.83 };
const HIGHEST = 80;

/** Soft shadows on the floor, below the road and around the feet of its pillars. */
export function gk181Schaduw({ groep, road, ground, feet }: StadiumWorld): void {
  const p: number[] = [];
  const c: number[] = [];
  const index: number[] = [];
  const corner = (x: number, z: number, light: number, up = 0): number => {
    p.push(x, ground + 0.05 + up, z);
    c.push(light, light, light);
    return p.length / 3 - 1;
  };
  for (const stretch of road) {
    let before = -1;
    for (const { p: at, r } of stretch) {
      const high = at[1] - ground;
      if (high > HIGHEST) {
        before = -1;
        continue;
      }
      const g = DARK.low + (DARK.high - DARK.low) * Math.min(1, Math.max(0, (high - 1.5) / 30));
      const half = 13.1 + 0.12 * high;
      const first = p.length / 3;
      for (const [side, light] of [
        [-1, 1],
        [-0.45, 1 - 0.55 * (1 - g)],
        [0, g],
        [0.45, 1 - 0.55 * (1 - g)],
        [1, 1],
      ])
        corner(at[0] + side * half * r[0], at[2] + side * half * r[2], light);
      if (before >= 0)
        for (let k = 0; k < 4; k++) {
          const [a, b] = [before + k, first + k];
          index.push(a, a + 1, b, a + 1, b + 1, b);
        }
      before = first;
    }
  }
  for (const { p: at, r, t, W } of feet) {
    const middle = corner(at[0], at[2], 0.3, 0.01);
    const rim = Array.from({ length: 14 }, (_, k) => {
      const a = (2 * Math.PI * k) / 14;
      const [x, z] = [(W / 2 + 5) * Math.cos(a), 5.5 * Math.sin(a)];
      return corner(at[0] + x * r[0] + z * t[0], at[2] + x * r[2] + z * t[2], 1, 0.01);
    });
    rim.forEach((one, k) => {
      index.push(middle, rim[(k + 1) % rim.length], one);
    });
  }
  if (index.length === 0) return;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
  geo.setIndex(index);
  const shade = new THREE.Mesh(
    geo,
    new THREE.MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      fog: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      toneMapped: false,
      blending: THREE.CustomBlending,
      blendSrc: THREE.DstColorFactor,
      blendDst: THREE.ZeroFactor,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
    }),
  );
  groep.add(shade);
}
