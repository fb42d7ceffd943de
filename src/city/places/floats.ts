/** Carnival floats: a car under gold, a fan of feathers and a mask. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import type { MeshInstance } from '../../core/shapes/mesh';
import { box, drum, Sculpture } from '../../world/base/sculpture';
import type { World } from '../../world/base/types';

export const CARNIVAL = [
  '#ff2a8a',
  '#ffdf00',
  '#22c55e',
  '#3b82f6',
  '#a855f7',
  '#ff7a00',
  '#00e5ff',
] as const;
export const carnival = (nr: number): string => CARNIVAL[nr % CARNIVAL.length];
/** Shirts of those who dance. */
export const DANCERS = ['#ffdf00', '#009c3b', '#ff2a8a', '#00e5ff', '#a855f7'] as const;

const GOLD = '#ffcf1a';
/** Colours as strong as cloth in the sun. */
const BRIGHT = 0.95;

/** Where on a float the fan stands, as a share of its length. */
const BACK = -0.28;

/** A float of so many metres, along z, its front at +z; the fan stands across its back. */
export function praalwagen(nr: number, wide: number, long: number): Sculpture {
  const s = new Sculpture();
  const glow = BRIGHT;
  s.add(box(wide, 2.2, long), carnival(nr), [0, 1.5, 0], { glow });
  s.add(box(wide + 0.3, 0.5, long + 0.3), GOLD, [0, 2.8, 0], { glow });
  s.add(box(wide + 0.1, 0.35, long + 0.1), carnival(nr + 3), [0, 0.9, 0], { glow });
  for (let k = 0; k < 9; k++) {
    const z = (k / 8 - 0.5) * long;
    for (const side of [-1, 1])
      s.add(new THREE.SphereGeometry(0.22, 6, 4), '#fff3b0', [(side * wide) / 2, 2.2, z], {
        glow: 1.5,
      });
  }
  s.add(new THREE.SphereGeometry(2, 16, 8), GOLD, [0, 3.9, BACK * long], {
    size: [1, 1, 0.35],
    glow,
  });
  const front = 0.22 * long;
  s.add(drum(1.5, 1.9, 1.4, 12), carnival(nr + 4), [0, 3.6, front], { glow });
  s.add(new THREE.SphereGeometry(1.7, 18, 14), '#ffc45e', [0, 6, front], {
    size: [0.95, 1.2, 0.8],
    glow,
  });
  for (const side of [-1, 1]) {
    s.add(new THREE.SphereGeometry(0.42, 10, 8), '#ffffff', [0.62 * side, 6.4, front + 1.2], {
      glow,
    });
    s.add(new THREE.SphereGeometry(0.24, 8, 6), '#101014', [0.62 * side, 6.4, front + 1.55]);
  }
  s.add(new THREE.TorusGeometry(0.6, 0.16, 6, 12, Math.PI), '#d81e3a', [0, 5.3, front + 1.22], {
    turn: [0, 0, Math.PI],
    glow,
  });
  s.add(new THREE.ConeGeometry(1.2, 2.6, 5), '#ff2a8a', [0, 8.9, front], { glow });
  return s;
}

/** The fan of feathers on its back, apart: it sways. */
function feathers(nr: number, long: number): Sculpture {
  const s = new Sculpture();
  const back = BACK * long;
  for (let v = 0; v < 15; v++) {
    const a = -1.25 + (2.5 * v) / 14;
    const turn: Vec3 = [0, 0, -a];
    for (const [reach, size, colour] of [
      [4.2, 1, carnival(v + nr)],
      [2.6, 0.62, carnival(v + nr + 2)],
    ] as const) {
      const at: Vec3 = [Math.sin(a) * reach, 4 + Math.cos(a) * reach, back + (1 - size)];
      s.add(new THREE.ConeGeometry(0.62 * size, 5.4 * size, 5), colour, at, {
        turn,
        size: [1, 1, 0.35],
        glow: BRIGHT,
      });
    }
  }
  return s;
}

/** Feathers begin so high over the ground (m). */
const ROOT = 4;

/** Draws the fans of all floats at once; they stand at these spots on level ground. */
export function placeFeathers(
  { engine, groep }: Pick<World, 'engine' | 'groep'>,
  floats: readonly MeshInstance[],
  long: number,
): void {
  const all = new Sculpture();
  const { y } = floats[0];
  floats.forEach((spot, nr) => {
    all.join(feathers(nr, long), { ...spot, y: spot.y - y });
  });
  const time = { value: 0 };
  const cloth = engine.zelfLicht.clone();
  cloth.onBeforeCompile = (shader) => {
    shader.uniforms.time = time;
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nuniform float time;')
      .replace(
        '#include <begin_vertex>',
        `#include <begin_vertex>
float reach = max(0.0, position.y - ${ROOT.toFixed(1)});
float wave = 2.4 * time + 0.5 * (position.x + position.z);
transformed += reach * vec3(0.09 * sin(wave), 0.0, 0.09 * cos(0.8 * wave));`,
      );
  };
  cloth.customProgramCacheKey = () => 'feathers';
  all.place({ material: engine.material, zelfLicht: cloth }, groep, { x: 0, y, z: 0 });
  decorAnim.push(function feathersSway(t) {
    time.value = t % 600;
  });
}
