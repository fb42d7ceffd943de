/** What each car of a race carries alike, drawn for all of them at once. */
import * as THREE from 'three';
import { LAMPS } from '../../cars/lights/brakelights';
import { shown } from '../../core/picture/casters';
import { type Engine, sights } from '../../core/picture/engine';
import { sendFirst } from '../../core/shapes/geometry';
import type { RaceState } from '../model/types';

const VERTEX = /* glsl */ `
attribute vec4 lamp;
attribute float sterkte;
varying vec2 vKaart;
varying float vSterkte;
#include <common>
#include <logdepthbuf_pars_vertex>
#ifdef USE_FOG
uniform float fogNear;
uniform float fogFar;
#endif
void main() {
  vKaart = position.xy + 0.5;
  vec4 mv = viewMatrix * vec4(lamp.xyz, 1.0);
  mv.xy += position.xy * lamp.w;
  vSterkte = sterkte;
  #ifdef USE_FOG
  vSterkte *= 1.0 - smoothstep(fogNear, fogFar, -mv.z);
  #endif
  gl_Position = projectionMatrix * mv;
  #include <logdepthbuf_vertex>
}`;

const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D map;
uniform vec3 kleur;
varying vec2 vKaart;
varying float vSterkte;
void main() {
  #include <logdepthbuf_fragment>
  vec4 gloed = texture2D(map, vKaart);
  gl_FragColor = vec4(gloed.rgb * kleur, gloed.a * vSterkte);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;

/** Draws the dark spots on the road below the cars, which stay where they hang in their cars. */
export function drawContactShadows({ cars }: RaceState, e: Engine): void {
  const spots = new THREE.InstancedMesh(e.contactShadowGeo, e.contactShadowMat, cars.length);
  spots.frustumCulled = false;
  spots.renderOrder = -1;
  e.raceGroup.add(spots);
  sights.push(() => {
    let n = 0;
    for (const { schaduw } of cars) {
      if (!schaduw) continue;
      schaduw.visible = false;
      if (!shown(schaduw.parent)) continue;
      schaduw.updateWorldMatrix(true, false);
      spots.setMatrixAt(n++, schaduw.matrixWorld);
    }
    spots.count = n;
    spots.visible = n > 0;
    sendFirst(spots.instanceMatrix, n);
  });
}

/** Adds a round glow to the picture: where it hangs in the world, its size (m) and its strength. */
export type AddGlow = (place: THREE.Vector3, size: number, strength: number) => void;

/**
 * Draws round glows that face the eye, `most` of them in one draw. `fill` tells them anew for every
 * picture.
 */
export function drawGlows(
  { cars }: RaceState,
  e: Engine,
  { map, color }: { map: THREE.Texture | null; color: THREE.Color },
  most: number,
  fill: (add: AddGlow) => void,
): void {
  const lamp = new THREE.InstancedBufferAttribute(new Float32Array(4 * most), 4);
  const strength = new THREE.InstancedBufferAttribute(new Float32Array(most), 1);
  const geo = new THREE.InstancedBufferGeometry();
  const corners = [-0.5, -0.5, 0, 0.5, -0.5, 0, -0.5, 0.5, 0, 0.5, 0.5, 0];
  geo.setAttribute('position', new THREE.Float32BufferAttribute(corners, 3));
  geo.setIndex([0, 1, 2, 2, 1, 3]);
  geo.setAttribute('lamp', lamp);
  geo.setAttribute('sterkte', strength);
  const glows = new THREE.Mesh(
    geo,
    new THREE.ShaderMaterial({
      uniforms: {
        ...THREE.UniformsUtils.clone(THREE.UniformsLib.fog),
        map: { value: map },
        kleur: { value: color },
      },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      fog: true,
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
    }),
  );
  glows.frustumCulled = false;
  e.raceGroup.add(glows);

  let n = 0;
  const add: AddGlow = (place, size, power) => {
    if (n === most) return;
    lamp.setXYZW(n, place.x, place.y, place.z, size);
    strength.setX(n++, power);
  };
  sights.push(() => {
    // Smoke nearer than the player's car covers them.
    if (cars[0].group) glows.position.copy(cars[0].group.position);
    n = 0;
    fill(add);
    geo.instanceCount = n;
    glows.visible = n > 0;
    if (n === 0) return;
    sendFirst(lamp, n);
    sendFirst(strength, n);
  });
}

/** Draws the glows in place of the cars' own sprites, which go on telling where and how strong. */
export function drawBrakeGlows(race: RaceState, e: Engine): void {
  const { cars } = race;
  const like = cars.flatMap(({ model }) => model?.remlichten ?? [])[0]?.material;
  if (!like) return;
  const place = new THREE.Vector3();
  drawGlows(race, e, like, LAMPS * cars.length, (add) => {
    for (const { model } of cars) {
      if (!model) continue;
      for (const light of model.remlichten) {
        light.visible = false;
        if (!shown(light.parent)) continue;
        add(light.getWorldPosition(place), light.scale.x, light.material.opacity);
      }
    }
  });
}
