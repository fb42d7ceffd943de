/** Light that one sees in the air: a cone that is brightest along its middle and at its lamp. */
import * as THREE from 'three';

const VERTEX = /* glsl */ `#include <project_vertex>
vec3 beamNormal = normal;
#ifdef USE_INSTANCING
  beamNormal = mat3(instanceMatrix) * beamNormal;
#endif
vBeam = normalMatrix * beamNormal;
vToEye = -mvPosition.xyz;`;

const FRAGMENT = /* glsl */ `#include <color_fragment>
{
  float middle = abs(dot(normalize(vBeam), normalize(vToEye)));
  diffuseColor.a *= middle * middle;
}`;

const HANDED = 'varying vec3 vBeam;\nvarying vec3 vToEye;\n';

/** The light of a beam; `opacity` counts at its lamp. */
export function beamMaterial(color: string, opacity: number): THREE.MeshBasicMaterial {
  const m = new THREE.MeshBasicMaterial({
    color,
    opacity,
    vertexColors: true,
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    side: THREE.DoubleSide,
    forceSinglePass: true,
    fog: false,
  });
  m.onBeforeCompile = (shader) => {
    shader.vertexShader = HANDED + shader.vertexShader.replace('#include <project_vertex>', VERTEX);
    shader.fragmentShader =
      HANDED + shader.fragmentShader.replace('#include <color_fragment>', FRAGMENT);
  };
  m.customProgramCacheKey = () => 'beam';
  return m;
}

/** A beam that rises from the origin, so wide (m) where it begins and where it has faded away. */
export function beamShape(length: number, from: number, to: number): THREE.BufferGeometry {
  const cone = new THREE.CylinderGeometry(to, from, length, 20, 6, true).translate(
    0,
    length / 2,
    0,
  );
  const { position } = cone.attributes;
  const light = Array.from({ length: position.count }, (_, k) => 1 - position.getY(k) / length);
  cone.setAttribute(
    'color',
    new THREE.Float32BufferAttribute(
      light.flatMap((v) => [v ** 1.5, v ** 1.5, v ** 1.5]),
      3,
    ),
  );
  return cone;
}
