/** What each car of a race carries alike, drawn for all of them at once. */
import * as THREE from 'three';
import { LAMPS } from '../../cars/lights/brakelights';
import { shown } from '../../core/picture/casters';
import { type Engine, sights } from '../../core/picture/engine';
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
    spots.instanceMatrix.needsUpdate = true;
  });
}

/** Draws the glows in place of the cars' own sprites, which go on telling where and how strong. */
export function drawBrakeGlows({ cars }: RaceState, e: Engine): void {
  const like = cars.flatMap(({ model }) => model?.remlichten ?? [])[0]?.material;
  if (!like) return;
  const most = LAMPS * cars.length;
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
        map: { value: like.map },
        kleur: { value: like.color },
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

  const place = new THREE.Vector3();
  sights.push(() => {
    // Smoke nearer than the player's car covers them.
    if (cars[0].group) glows.position.copy(cars[0].group.position);
    let n = 0;
    for (const { model } of cars) {
      if (!model) continue;
      for (const light of model.remlichten) {
        light.visible = false;
        if (n === most || !shown(light.parent)) continue;
        light.getWorldPosition(place);
        lamp.setXYZW(n, place.x, place.y, place.z, light.scale.x);
        strength.setX(n++, light.material.opacity);
      }
    }
    geo.instanceCount = n;
    glows.visible = n > 0;
    lamp.needsUpdate = strength.needsUpdate = true;
  });
}
