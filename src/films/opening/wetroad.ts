/** The wet road of the opening film, and the picture of the night that lies in it. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { MIRRORED } from './glows';

/** The mirror has this share of the picture's pixels from side to side. */
const SHARE = { low: 0.3, full: 0.5 };

/**
 * Puddles mirror sharply; where the road is drier, lights run down in long streaks. Each reading is
 * so soft that it reaches the next one, or a streak would fall into stripes.
 */
const MIRROR = (taps: number): string => /* glsl */ `
vec2 ground = vOnRoad.xz;
float wet = 0.4 + 0.6 * smoothstep(0.35, 0.65, roadNoise(0.12 * ground));
vec2 tremble = 0.004 * (vec2(roadNoise(3.0 * ground), roadNoise(3.0 * ground + 7.0)) - 0.5);
vec2 seen = vMirrored.xy / vMirrored.w + tremble;
float dry = 1.0 - wet;
vec3 night = vec3(0.0);
for (int k = 0; k < ${taps}; k++) {
  float off = float(k) - ${((taps - 1) / 2).toFixed(1)};
  night += texture2D(mirror, seen + vec2(0.0, off * (0.002 + 0.018 * dry)), 1.0 + 4.0 * dry).rgb;
}
gl_FragColor.rgb = gl_FragColor.rgb * (0.75 + 0.25 * roadNoise(2.5 * ground)) +
  night * (0.85 / ${taps.toFixed(1)}) * wet;`;

const NOISE = /* glsl */ `
varying vec3 vOnRoad;
varying vec4 vMirrored;
uniform sampler2D mirror;
float roadHash(vec2 p) {
  return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453);
}
float roadNoise(vec2 p) {
  vec2 i = floor(p);
  vec2 f = fract(p);
  f = f * f * (3.0 - 2.0 * f);
  return mix(mix(roadHash(i), roadHash(i + vec2(1.0, 0.0)), f.x),
    mix(roadHash(i + vec2(0.0, 1.0)), roadHash(i + 1.0), f.x), f.y);
}`;

export interface WetRoad {
  /** draws what the road mirrors, for a camera that looks at a point */
  reflect: (eye: THREE.PerspectiveCamera, target: THREE.Vector3) => void;
  /** the size of the picture in pixels */
  fit: (width: number, height: number) => void;
  free: () => void;
}

export function makeWetRoad(
  renderer: THREE.WebGLRenderer,
  scene: THREE.Scene,
  env: THREE.Texture | null,
): WetRoad {
  const low = kwaliteit() === 'laag';
  const share = low ? SHARE.low : SHARE.full;
  // Lamps are brighter than white.
  const target = new THREE.WebGLRenderTarget(512, 288, {
    type: THREE.HalfFloatType,
    samples: low ? 0 : 2,
    generateMipmaps: true,
    minFilter: THREE.LinearMipmapLinearFilter,
  });
  const camera = new THREE.PerspectiveCamera();
  camera.layers.set(MIRRORED);
  const onMirror = new THREE.Matrix4();
  const material = new THREE.MeshStandardMaterial({
    color: '#14161b',
    roughness: 0.42,
    metalness: 0.1,
    envMap: env,
    envMapIntensity: 0.6,
  });
  material.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, {
      mirror: { value: target.texture },
      onMirror: { value: onMirror },
    });
    shader.vertexShader = `uniform mat4 onMirror;
varying vec3 vOnRoad;
varying vec4 vMirrored;
${shader.vertexShader}`.replace(
      '#include <project_vertex>',
      `#include <project_vertex>
vOnRoad = (modelMatrix * vec4(transformed, 1.0)).xyz;
vMirrored = onMirror * vec4(vOnRoad, 1.0);`,
    );
    shader.fragmentShader = `${NOISE}\n${shader.fragmentShader}`.replace(
      '#include <opaque_fragment>',
      `#include <opaque_fragment>\n${MIRROR(low ? 1 : 5)}`,
    );
  };
  material.customProgramCacheKey = () => `wet road ${low}`;
  const road = new THREE.Mesh(new THREE.PlaneGeometry(400, 900), material);
  road.rotation.x = -Math.PI / 2;
  road.position.z = -300;
  scene.add(road);
  return {
    reflect: (eye, at) => {
      camera.projectionMatrix.copy(eye.projectionMatrix);
      camera.projectionMatrixInverse.copy(eye.projectionMatrixInverse);
      camera.position.set(eye.position.x, -eye.position.y, eye.position.z);
      camera.up.set(0, -1, 0);
      camera.lookAt(at.x, -at.y, at.z);
      camera.updateMatrixWorld();
      onMirror
        .set(0.5, 0, 0, 0.5, 0, 0.5, 0, 0.5, 0, 0, 0.5, 0.5, 0, 0, 0, 1)
        .multiply(camera.projectionMatrix)
        .multiply(camera.matrixWorldInverse);
      renderer.setRenderTarget(target);
      renderer.clear();
      renderer.render(scene, camera);
      renderer.setRenderTarget(null);
    },
    fit: (width, height) => {
      target.setSize(
        Math.max(1, Math.round(share * width)),
        Math.max(1, Math.round(share * height)),
      );
    },
    free: () => target.dispose(),
  };
}
