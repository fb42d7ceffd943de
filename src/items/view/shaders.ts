/** The materials of the items that are more than a colour: shield, aura, fireball, flames. */
import * as THREE from 'three';
import { shareMaterial } from '../../core/shapes/release';

/** How much brighter fire is drawn than it is: as dark as the picture is made, fire stays fire. */
export const fireStrength = { value: 1 };

/** Every copy has its own place, shape and colour. */
const VERTEX = /* glsl */ `
uniform float tijd;
attribute float leven;
varying vec3 vPunt;
varying vec3 vNormaal;
varying vec3 vOog;
varying vec2 vKaart;
varying vec3 vKleur;
varying float vLeven;
varying float vVer;
void main() {
  vec3 p = position;
  VERVORM
  vec4 mv = modelViewMatrix * instanceMatrix * vec4(p, 1.0);
  mat3 m = mat3(instanceMatrix);
  vec3 n = normal / vec3(dot(m[0], m[0]), dot(m[1], m[1]), dot(m[2], m[2]));
  vPunt = position;
  vNormaal = normalize(normalMatrix * m * n);
  vOog = normalize(-mv.xyz);
  vVer = length(mv.xyz);
  vKaart = uv;
  vKleur = instanceColor;
  vLeven = leven;
  gl_Position = projectionMatrix * mv;
}`;

const FRAGMENT = /* glsl */ `
uniform float tijd;
uniform float vuurkracht;
varying vec3 vPunt;
varying vec3 vNormaal;
varying vec3 vOog;
varying vec2 vKaart;
varying vec3 vKleur;
varying float vLeven;
varying float vVer;
FUNCTIES
void main() {
  float kijk = min(abs(dot(normalize(vNormaal), normalize(vOog))), 1.0);
  vec4 c = vec4(0.0);
  TEKEN
  gl_FragColor = vec4(c.rgb * vuurkracht, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  float dekking = clamp(c.a, 0.0, 1.0);
  gl_FragColor = vec4(gl_FragColor.rgb * dekking, dekking * BEDEKT);
}`;

interface LightLook {
  /** moves a corner `p` */
  bend?: string;
  functions?: string;
  /** fills `c` with light and opacity */
  draw: string;
  /** how much of what lies behind it is covered, 0..1; else it only adds light */
  covers?: number;
}

/** A material that adds its light to what lies behind it. */
export function lightMaterial({
  bend = '',
  functions = '',
  draw,
  covers = 0,
}: LightLook): THREE.ShaderMaterial {
  return shareMaterial(
    new THREE.ShaderMaterial({
      uniforms: { tijd: { value: 0 }, vuurkracht: fireStrength },
      vertexShader: VERTEX.replace('VERVORM', bend),
      fragmentShader: FRAGMENT.replace('FUNCTIES', functions)
        .replace('TEKEN', draw)
        .replace('BEDEKT', covers.toFixed(2)),
      transparent: true,
      depthWrite: false,
      side: covers ? THREE.FrontSide : THREE.DoubleSide,
      forceSinglePass: true,
      blending: THREE.CustomBlending,
      blendSrc: THREE.OneFactor,
      blendDst: THREE.OneMinusSrcAlphaFactor,
    }),
  );
}

/** A bubble of glowing honeycomb, clear in the middle. */
export const shieldMaterial = (): THREE.ShaderMaterial =>
  lightMaterial({
    functions: /* glsl */ `
float raat(vec2 p) {
  vec2 s = vec2(1.0, 1.7320508);
  vec2 a = mod(p, s) - 0.5 * s;
  vec2 b = mod(p - 0.5 * s, s) - 0.5 * s;
  vec2 g = abs(dot(a, a) < dot(b, b) ? a : b);
  return 0.5 - max(g.x, dot(g, 0.5 * s));
}`,
    draw: /* glsl */ `
float rand = pow(1.0 - kijk, 2.2);
float lijn = 1.0 - smoothstep(0.015, 0.07, raat(vec2(20.0 * vKaart.x, 11.0 * vKaart.y + 0.4 * tijd)));
float golf = 0.5 + 0.5 * sin(20.0 * vKaart.y - 4.0 * tijd);
float pool = smoothstep(0.0, 0.16, vKaart.y) * smoothstep(1.0, 0.84, vKaart.y);
c.a = rand + pool * lijn * (0.26 + 0.34 * golf) + 0.05;
c.rgb = vec3(0.04, 0.76, 1.0) * (0.8 + rand);`,
  });

/** Rainbow bands that sweep over a car's outline. */
export const auraMaterial = (): THREE.ShaderMaterial =>
  lightMaterial({
    draw: /* glsl */ `
float rand = pow(1.0 - kijk, 1.6);
float tint = fract(0.8 * vPunt.y + 0.25 * vPunt.z - 1.2 * tijd);
vec3 regenboog = clamp(abs(fract(tint + vec3(0.0, 0.6667, 0.3333)) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
c.rgb = regenboog * 1.2;
c.a = rand * 0.7 * (0.75 + 0.25 * sin(30.0 * tijd));`,
  });

/** A ball of fire that breaks up and goes out as its life runs from 0 to 1. */
export const fireballMaterial = (): THREE.ShaderMaterial =>
  lightMaterial({
    covers: 0.85,
    functions: /* glsl */ `
float toeval(vec3 p) { return fract(43758.5453 * sin(dot(p, vec3(12.9898, 78.233, 45.164)))); }
float ruis(vec3 x) {
  vec3 i = floor(x);
  vec3 f = fract(x);
  f = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(mix(toeval(i), toeval(i + vec3(1, 0, 0)), f.x),
        mix(toeval(i + vec3(0, 1, 0)), toeval(i + vec3(1, 1, 0)), f.x), f.y),
    mix(mix(toeval(i + vec3(0, 0, 1)), toeval(i + vec3(1, 0, 1)), f.x),
        mix(toeval(i + vec3(0, 1, 1)), toeval(i + vec3(1, 1, 1)), f.x), f.y), f.z);
}`,
    draw: /* glsl */ `
float u = vLeven;
float n = 0.6 * ruis(3.0 * vPunt + 4.0 * u) + 0.4 * ruis(7.0 * vPunt - 6.0 * u);
float kern = pow(kijk, 1.5);
float heet = smoothstep(0.18, 0.62, kern * n * (1.3 - 0.6 * u));
vec3 vuur = mix(vec3(0.9, 0.12, 0.01), vec3(1.0, 0.42, 0.04), smoothstep(0.0, 0.5, heet));
vuur = mix(vuur, vec3(1.0, 0.86, 0.4), smoothstep(0.45, 1.0, heet));
c.rgb = 1.5 * mix(vuur, vec3(0.16, 0.12, 0.1), smoothstep(0.4, 0.95, u));
c.a = (0.9 * kern + 0.2) * smoothstep(0.15, 0.55, n + 0.3 - 0.6 * u) * (1.0 - smoothstep(0.6, 1.0, u));
// Its outline is torn, and nowhere an edge.
c.a *= smoothstep(0.04, 0.3 + 0.5 * n, kijk);
// Nobody looks out from inside of it.
c.a *= smoothstep(0.8, 3.2, vVer);`,
  });

/** Exhaust flames: a mantle in its own colour, or with life 1 the blue-white core. */
export const flameMaterial = (): THREE.ShaderMaterial =>
  lightMaterial({
    bend: /* glsl */ `
float zij = 0.06 * uv.y * sin(18.0 * uv.y - 40.0 * tijd);
p.x += zij;
p.y += 0.6 * zij;`,
    functions: 'float gok(float n) { return fract(sin(n) * 43758.5453); }',
    draw: /* glsl */ `
float v = 1.0 - vKaart.y;
float rand = 0.45 + 0.55 * pow(kijk, 0.6);
float flakker = 0.75 + 0.25 * sin(55.0 * tijd + 12.0 * vKaart.x) * gok(floor(30.0 * tijd));
vec3 mantel = mix(mix(vKleur, vec3(1.0, 0.9, 0.6), 0.35), vKleur, smoothstep(0.0, 0.35, v));
mantel = mix(mantel, vKleur * 0.45, smoothstep(0.6, 1.0, v));
vec3 kern = mix(vec3(0.85, 0.95, 1.0), vec3(0.35, 0.55, 1.0), smoothstep(0.0, 0.5, v));
c.rgb = mix(0.85 * mantel, 1.3 * kern, vLeven);
c.a = rand * flakker * mix(0.85 * (1.0 - smoothstep(0.15, 1.0, v)), 1.0 - smoothstep(0.0, 0.75, v), vLeven);`,
  });
