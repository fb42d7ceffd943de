/** Flags on poles, whose cloths wave: a draw for all poles and one for each kind of flag. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { gk217VlagTex } from './flagpictures';

/** Cells of a cloth, along and up. */
const ALONG = 8;
const UP = 3;
/** A cloth's height as a share of its width, and how far its top hangs under the pole's (m). */
const SHAPE = 0.62;
const UNDER = 0.2;
/** Without a wind of its own, a cloth hangs so (rad). */
const BREEZE = 0.6;

/** A pole; `wind` is where its cloth points, from +x toward +z (rad). */
export interface FlagSpot extends MeshInstance {
  wind?: number;
}

const time = { value: 0 };

/** What is written on these reads right from both sides. */
const LETTERED = ['oranje', 'grimmox', 'feest'];

/** The sun shines through a cloth: the far side gets so much of its light. */
const THROUGH = /* glsl */ `
#if NUM_DIR_LIGHTS > 0
if (dot(normal, directionalLights[0].direction) < 0.0) normal *= -0.75;
#endif`;

/** The free edge of a cloth flutters most, its hoist not at all. */
function clothMaterial(code: string): THREE.MeshLambertMaterial {
  const lettered = LETTERED.includes(code);
  const m = new THREE.MeshLambertMaterial({ map: gk217VlagTex(code), side: THREE.DoubleSide });
  m.onBeforeCompile = (shader) => {
    shader.uniforms.uTijd = time;
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nuniform float uTijd;')
      .replace(
        '#include <begin_vertex>',
        /* glsl */ `#include <begin_vertex>
transformed += normal * 0.32 * uv.x
  * sin(5.0 * uTijd + 5.0 * uv.x + 0.37 * position.x + 0.23 * position.z);`,
      );
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <normal_fragment_maps>',
      `#include <normal_fragment_maps>${THROUGH}`,
    );
    if (lettered)
      shader.fragmentShader = shader.fragmentShader.replace(
        '#include <map_fragment>',
        /* glsl */ `float along = gl_FrontFacing ? vMapUv.x : 1.0 - vMapUv.x;
diffuseColor *= texture2D(map, vec2(along, vMapUv.y));`,
      );
  };
  m.customProgramCacheKey = () => (lettered ? 'waving lettered flag' : 'waving flag');
  return m;
}

/** All cloths of one kind of flag. */
function cloths(spots: readonly FlagSpot[], high: number, wide: number): THREE.BufferGeometry {
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (const { x, y, z, wind = BREEZE } of spots) {
    const [c, s] = [Math.cos(wind), Math.sin(wind)];
    const first = p.length / 3;
    for (let b = 0; b <= UP; b++) {
      for (let a = 0; a <= ALONG; a++) {
        const [u, v] = [a / ALONG, b / UP];
        p.push(x + c * u * wide, y + high - UNDER - (1 - v) * SHAPE * wide, z + s * u * wide);
        n.push(-s, 0, c);
        uv.push(u, v);
        if (a === ALONG || b === UP) continue;
        const k = first + b * (ALONG + 1) + a;
        index.push(k, k + 1, k + ALONG + 2, k, k + ALONG + 2, k + ALONG + 1);
      }
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setIndex(index);
  geo.computeBoundingSphere();
  return geo;
}

/** Adds waving cloths of one flag, whose poles stand at the spots. */
export function waveCloths(
  group: THREE.Object3D,
  spots: readonly FlagSpot[],
  code: string,
  high: number,
  wide: number,
): void {
  if (spots.length === 0) return;
  const o = new THREE.Mesh(cloths(spots, high, wide), clothMaterial(code));
  o.userData.brok = true;
  group.add(o);
  decorAnim.push(function flags(t) {
    time.value = t;
  });
}

/** Flags on poles of `h` metres, `w` metres wide; the spots take the codes by turns. */
export function gk217Vlaggen(
  group: THREE.Object3D,
  spots: readonly FlagSpot[],
  codes: readonly string[],
  { h = 9, w = 3.2 }: { h?: number; w?: number } = {},
): void {
  if (spots.length === 0) return;
  const poles = instances(
    new THREE.CylinderGeometry(0.09, 0.13, h, 6).translate(0, h / 2, 0),
    new THREE.MeshStandardMaterial({ color: '#e8e8ea', metalness: 0.6, roughness: 0.35 }),
    spots.map(({ x, y, z }) => ({ x, y, z })),
  );
  poles.computeBoundingSphere();
  group.add(poles);
  for (const code of new Set(codes)) {
    const mine = spots.filter((_, i) => codes[i % codes.length] === code);
    waveCloths(group, mine, code, h, w);
  }
}
