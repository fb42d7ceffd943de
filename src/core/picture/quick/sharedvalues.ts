/**
 * What all shader programs of a picture are told alike: the camera, the sun and its shadow, the sky's
 * light. They read it from one place on the graphics card, where it's written once for each camera,
 * not once for each program. Programs that aren't the renderer's own may use the same names.
 */
import * as THREE from 'three';

/** The lights of the one scene that has any. */
export interface SharedLights {
  sun: THREE.DirectionalLight;
  hemi: THREE.HemisphereLight;
}

/** Numbers of the list, by the places that its shader text gives them. */
const AT = {
  projection: 0,
  view: 16,
  shadowPlace: 32,
  eye: 48,
  sunDirection: 52,
  sunColour: 56,
  skyColour: 60,
  groundColour: 64,
  shadow: 68,
  shadowSize: 72,
};
const LENGTH = 76;

const LIST = /* glsl */ `layout(std140) uniform SharedValues {
  highp mat4 projectionMatrix;
  highp mat4 viewMatrix;
  highp mat4 sunShadowMatrix;
  highp vec3 cameraPosition;
  highp vec3 sunDirection;
  highp vec3 sunColour;
  highp vec3 skyColour;
  highp vec3 groundColour;
  highp vec4 sunShadow;
  highp vec2 sunShadowSize;
};`;
const NAMES = new Set([...LIST.matchAll(/(\w+);/g)].map(([, name]) => name));

/** What the renderer's texts declare, and how they read it: with one light of each kind. */
const LIGHTS: readonly [declared: string, read: RegExp, instead: string][] = [
  [
    'uniform DirectionalLight directionalLights[ 1 ];',
    /\bdirectionalLights\[ ?0 ?\]/g,
    'DirectionalLight(sunDirection, sunColour)',
  ],
  [
    'uniform HemisphereLight hemisphereLights[ 1 ];',
    /\bhemisphereLights\[ ?0 ?\]/g,
    'HemisphereLight(viewMatrix[1].xyz, skyColour, groundColour)',
  ],
  [
    'uniform mat4 directionalShadowMatrix[ 1 ];',
    /\bdirectionalShadowMatrix\[ ?0 ?\]/g,
    'sunShadowMatrix',
  ],
  [
    'uniform DirectionalLightShadow directionalLightShadows[ 1 ];',
    /\bdirectionalLightShadows\[ ?0 ?\]/g,
    'DirectionalLightShadow(sunShadow.x, sunShadow.y, sunShadow.z, sunShadow.w, sunShadowSize)',
  ],
];

/** A shader's text that reads the list; another's stays as it is. */
function withSharedValues(text: string): string {
  const own = 'uniform mat4 viewMatrix;\n';
  if (!text.includes(own) || !text.includes('uniform bool isOrthographic;')) return text;
  let out = text
    .replace('uniform mat4 projectionMatrix;\n', '')
    .replace('uniform vec3 cameraPosition;\n', '')
    .replace(own, `${LIST}\n`);
  for (const [declared, read, instead] of LIGHTS)
    if (out.includes(declared)) out = out.replace(declared, '').replace(read, instead);
  return out;
}

/** Writes the list for what a camera is about to draw. */
export type TellValues = (camera: THREE.Camera) => void;

/** Lets every program of a renderer read the list. Once, before anything is drawn. */
export function shareValues(
  r: THREE.WebGLRenderer,
  gl: WebGL2RenderingContext,
  { sun, hemi }: SharedLights,
): TellValues {
  const { shaderSource, getActiveUniform } = gl;
  gl.shaderSource = (shader, text) => shaderSource.call(gl, shader, withSharedValues(text));
  // The renderer sets each value that it finds in a program: these it may not find.
  gl.getActiveUniform = (program, nr) => {
    const found = getActiveUniform.call(gl, program, nr);
    return found && NAMES.has(found.name)
      ? { name: 'shared', size: found.size, type: found.type }
      : found;
  };

  const values = new Float32Array(LENGTH);
  const direction = new THREE.Vector3();
  const target = new THREE.Vector3();
  let list: WebGLBuffer | null = null;
  r.domElement.addEventListener('webglcontextlost', () => {
    list = null;
  });

  return (camera) => {
    const { shadow } = sun;
    camera.projectionMatrix.toArray(values, AT.projection);
    camera.matrixWorldInverse.toArray(values, AT.view);
    shadow.matrix.toArray(values, AT.shadowPlace);
    direction.setFromMatrixPosition(camera.matrixWorld).toArray(values, AT.eye);
    direction
      .setFromMatrixPosition(sun.matrixWorld)
      .sub(target.setFromMatrixPosition(sun.target.matrixWorld))
      .transformDirection(camera.matrixWorldInverse)
      .toArray(values, AT.sunDirection);
    for (const [colour, strength, at] of [
      [sun.color, sun.intensity, AT.sunColour],
      [hemi.color, hemi.intensity, AT.skyColour],
      [hemi.groundColor, hemi.intensity, AT.groundColour],
    ] as const) {
      values[at] = colour.r * strength;
      values[at + 1] = colour.g * strength;
      values[at + 2] = colour.b * strength;
    }
    values[AT.shadow] = shadow.intensity;
    values[AT.shadow + 1] = shadow.bias;
    values[AT.shadow + 2] = shadow.normalBias;
    values[AT.shadow + 3] = shadow.radius;
    shadow.mapSize.toArray(values, AT.shadowSize);
    if (!list) {
      list = gl.createBuffer();
      gl.bindBufferBase(gl.UNIFORM_BUFFER, 0, list);
      gl.bufferData(gl.UNIFORM_BUFFER, values, gl.DYNAMIC_DRAW);
    } else gl.bufferSubData(gl.UNIFORM_BUFFER, 0, values);
  };
}
