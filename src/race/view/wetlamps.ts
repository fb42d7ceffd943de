/** Lamps that are mirrored in a wet road. */
import * as THREE from 'three';
import { LAMPS } from '../../cars/lights/brakelights';
import { decorAnim, type Engine } from '../../core/picture/engine';
import { huidigLandschap } from '../../track/land/landscape';
import { plassenTextuur } from '../../track/sky/rain';
import type { RaceState } from '../model/types';

/** Half the width of a streak of light: of a tail lamp and of a street light (m). */
const HALF_WIDTH_TAIL = 0.34;
const HALF_WIDTH_STREET = 1.5;
const RED = [0.7, 0.06, 0.03] as const;
const STREET_LIGHT = [0.36, 0.3, 0.2] as const;

/**
 * A lamp over a wet road stands upside down in it, drawn out toward who looks. The streak lies where
 * the line of sight to the mirror image meets the ground.
 */
const VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
attribute vec3 lamp;
attribute vec4 vlak; // normal of the road, and its distance from the origin
attribute vec4 tint; // colour, half width
varying vec3 vStreep;
varying vec3 vTint;
varying vec3 vPlek;
void main() {
  vec3 n = vlak.xyz;
  float diep = mix(0.05, 2.6, position.y);
  vec3 beeld = lamp - n * (dot(n, lamp) - vlak.w) * (1.0 + diep);
  beeld += normalize(cross(beeld - cameraPosition, n)) * tint.w * position.x;
  float oog = dot(n, cameraPosition) - vlak.w;
  float s = oog / max(1e-3, oog - dot(n, beeld) + vlak.w);
  vec3 straal = (beeld - cameraPosition) * s;
  vPlek = cameraPosition + straal;
  // Even over the mirror image, not over the ground that it lies on.
  vStreep = s * vec3(position.x, diep, 1.0);
  float ver = length(straal);
  vTint = tint.rgb * (1.0 - smoothstep(60.0, 150.0, ver));
  // A little nearer along the line of sight: the road isn't as flat as this reckons.
  gl_Position = projectionMatrix * viewMatrix * vec4(cameraPosition + 0.988 * straal, 1.0);
  if (oog <= 0.1) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);
  #include <logdepthbuf_vertex>
}`;

/**
 * Dividing by the third part of `vStreep` takes out the factor `s` per pixel, so the pattern
 * spreads evenly over the mirror image. Across the streak the light falls to nothing at both
 * edges: halfway out, at 0.5, 0.75 cubed leaves about 0.42. Lengthwise it has faded out at 2.6,
 * the greatest depth the vertex shader gives, so the quad's end never shows as a hard line.
 */
const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D uMask;
varying vec3 vStreep;
varying vec3 vTint;
varying vec3 vPlek;
void main() {
  #include <logdepthbuf_fragment>
  vec2 streep = vStreep.xy / vStreep.z;
  float opzij = 1.0 - streep.x * streep.x;
  float langs = smoothstep(0.05, 0.9, streep.y) * pow(1.0 - smoothstep(0.8, 2.6, streep.y), 2.0);
  float nat = 0.5 + 0.5 * smoothstep(0.55, 0.95, texture2D(uMask, vPlek.xz * 0.09).r);
  gl_FragColor = vec4(vTint * opzij * opzij * opzij * langs * nat, 1.0);
  #include <colorspace_fragment>
}`;

/** The tail lamps and the street lights of a race in the rain, mirrored in the road. */
export function makeLampReflections(race: RaceState, e: Engine): void {
  const { cars } = race;
  const street = huidigLandschap?.lampen ?? [];
  // Room for every lamp at once. The loop that fills in the tail lamps doesn't check this bound,
  // so no car may have more than `LAMPS` of them.
  const count = street.length + LAMPS * cars.length;

  const lamp = new THREE.InstancedBufferAttribute(new Float32Array(count * 3), 3);
  const face = new THREE.InstancedBufferAttribute(new Float32Array(count * 4), 4);
  const tint = new THREE.InstancedBufferAttribute(new Float32Array(count * 4), 4);
  // Street lights take the first places and are written only here. Their road is a level plane at
  // height `voet`.
  street.forEach(({ plek: [x, y, z], voet, kleur = STREET_LIGHT, half = HALF_WIDTH_STREET }, i) => {
    lamp.setXYZ(i, x, y, z);
    face.setXYZW(i, 0, 1, 0, voet);
    tint.setXYZW(i, kleur[0], kleur[1], kleur[2], half);
  });
  const geo = new THREE.InstancedBufferGeometry();
  // Not places in the world: x runs from edge to edge of a streak and y along its depth, and the
  // vertex shader works out the rest for each lamp.
  geo.setAttribute(
    'position',
    new THREE.Float32BufferAttribute([-1, 0, 0, 1, 0, 0, -1, 1, 0, 1, 1, 0], 3),
  );
  geo.setIndex([0, 1, 2, 2, 1, 3]);
  geo.setAttribute('lamp', lamp);
  geo.setAttribute('vlak', face);
  geo.setAttribute('tint', tint);

  const mirrors = new THREE.Mesh(
    geo,
    new THREE.ShaderMaterial({
      uniforms: { uMask: { value: plassenTextuur() } },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      // Many streaks over each other get brighter, but never a white spot.
      blending: THREE.CustomBlending,
      blendSrc: THREE.OneFactor,
      blendDst: THREE.OneMinusSrcColorFactor,
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
    }),
  );
  // The quad's own bounds say nothing of where the streaks lie, so culling by them would drop
  // streaks that are in view.
  mirrors.frustumCulled = false;
  mirrors.renderOrder = 1;
  e.raceGroup.add(mirrors);

  const point = new THREE.Vector3();
  const upward = new THREE.Vector3();
  decorAnim.push(() => {
    // Tail lamps follow the street lights without gaps, also where a car is skipped.
    let i = street.length;
    for (const { group, model } of cars) {
      if (!group || !model) continue;
      upward.setFromMatrixColumn(group.matrixWorld, 1).normalize();
      for (const light of model.remlichten) {
        light.getWorldPosition(point);
        lamp.setXYZ(i, point.x, point.y, point.z);
        // The road is taken as the plane through the car's origin, square to its upward axis:
        // upright at height 3 that gives (0, 1, 0) and 3. This holds while the car's parent isn't
        // moved or turned.
        face.setXYZW(i, upward.x, upward.y, upward.z, upward.dot(group.position));
        // The streak dims with its lamp: at opacity 0.5 the red is 0.35, and at 0 it is black,
        // which this blending leaves unseen.
        const k = light.material.opacity;
        tint.setXYZW(i++, RED[0] * k, RED[1] * k, RED[2] * k, HALF_WIDTH_TAIL);
      }
    }
    // Places past `i` may hold lamps of an earlier picture, so they must stay out of the draw.
    geo.instanceCount = i;
    lamp.needsUpdate = face.needsUpdate = tint.needsUpdate = true;
  });
}
