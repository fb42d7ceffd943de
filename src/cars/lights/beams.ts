import * as THREE from 'three';
import { canvasTex, straal } from '../../core/canvas';
import type { Vec3 } from '../../core/math';
import { kwaliteit } from '../../core/quality';
import { lampPlek } from './lamps';

/**
 * Headlights that light the road without a light: a new light in the scene would make every
 * material compile again. What shines is added to the picture.
 */

/** Pool of light on the road: width, length, distance of its middle ahead, height (m). */
const PLAS = { breed: 7, lang: 13, voor: 9.5, hoog: 0.05, sterkte: 0.42 };
/** Cone from each lamp: radius at its far end and length (m). */
const KEGEL = { r: 2.6, lang: 16, sterkte: 0.032 };
/** Where the lamps of a body without lamps would be (m). */
const LAMP: Vec3 = [0.6, 0.62, 2.2];
/** Upward tilt of the cones (rad). */
const OMHOOG = 0.05;
const SCHEMER = 0.4;
const NACHT = 0.75;
/** A sky with this many stars is a night. */
const STERREN = 0.6;

export interface LampRace {
  cars: readonly { group?: THREE.Object3D }[];
  theme: { naam: string; sterren: number };
}

let plasTex: THREE.Texture | undefined;
function plasTextuur(): THREE.Texture {
  plasTex ??= canvasTex(128, 128, (ctx) =>
    straal(ctx, 128, 2, [
      [0, 'rgba(255,248,225,0.9)'],
      [0.5, 'rgba(255,240,200,0.35)'],
      [1, 'rgba(255,240,200,0)'],
    ]),
  );
  return plasTex;
}

/** An open cone from its tip at the lamp forward; v runs from 1 at the tip to 0. */
const kegelVorm = (): THREE.BufferGeometry =>
  new THREE.ConeGeometry(KEGEL.r, KEGEL.lang, 24, 1, true)
    .translate(0, -KEGEL.lang / 2, 0)
    .rotateX(-Math.PI / 2);

/** Light in the air: strong at the lamp, gone at the far end, and soft along its outline. */
const kegelMateriaal = (sterkte: number): THREE.ShaderMaterial =>
  new THREE.ShaderMaterial({
    uniforms: { kleur: { value: new THREE.Color('#fff4d8').multiplyScalar(sterkte) } },
    vertexShader: /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
varying float vVer;
varying vec3 vNormaal;
varying vec3 vOog;
void main() {
  vec4 mvPosition = modelViewMatrix * vec4(position, 1.0);
  vVer = uv.y;
  vNormaal = normalMatrix * normal;
  vOog = -mvPosition.xyz;
  gl_Position = projectionMatrix * mvPosition;
  #include <logdepthbuf_vertex>
}`,
    fragmentShader: /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 kleur;
varying float vVer;
varying vec3 vNormaal;
varying vec3 vOog;
void main() {
  #include <logdepthbuf_fragment>
  float rand = abs(dot(normalize(vNormaal), normalize(vOog)));
  // A beam that comes from behind must not show as a wedge in front of the eye.
  float ver = smoothstep(5.0, 16.0, length(vOog));
  gl_FragColor = vec4(kleur * rand * rand * vVer * vVer * 1.1 * ver, 1.0);
  #include <colorspace_fragment>
}`,
    blending: THREE.AdditiveBlending,
    transparent: true,
    depthWrite: false,
    side: THREE.DoubleSide,
  });

/** Gives the cars of a race in the dark their beams; on "middel" only the player's. */
export function koplampBundels({ cars, theme }: LampRace): void {
  const schemer = theme.naam === 'avond';
  const donker = schemer || theme.naam === 'nacht' || theme.sterren >= STERREN;
  const niveau = kwaliteit();
  if (!donker || niveau === 'laag') return;
  const k = schemer ? SCHEMER : NACHT;
  const plasMat = new THREE.MeshBasicMaterial({
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    map: plasTextuur(),
    opacity: PLAS.sterkte * k,
    polygonOffset: true,
    polygonOffsetFactor: -6,
  });
  const kegelMat = kegelMateriaal(KEGEL.sterkte * k);
  const plasGeo = new THREE.PlaneGeometry(PLAS.breed, PLAS.lang).rotateX(-Math.PI / 2);
  const kegelGeo = kegelVorm();
  for (const { group } of niveau === 'middel' ? cars.slice(0, 1) : cars) {
    if (!group) continue;
    const plas = new THREE.Mesh(plasGeo, plasMat);
    plas.position.set(0, PLAS.hoog, PLAS.voor);
    group.add(plas);
    const [x, y, z] = lampPlek(group.children[0], 1) ?? LAMP;
    for (const kant of [-1, 1]) {
      const kegel = new THREE.Mesh(kegelGeo, kegelMat);
      kegel.position.set(kant * x, y, z);
      kegel.rotation.x = -OMHOOG;
      group.add(kegel);
    }
  }
}
