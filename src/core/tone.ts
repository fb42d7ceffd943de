/**
 * The colour curve of the race picture: the renderer's filmic curve, with a little more colour and
 * contrast, warm lights and cool shadows. It runs inside every lit material. The same curve stands
 * here in figures, for colours that the renderer leaves alone.
 */
import * as THREE from 'three';
import { layerOn } from './address';
import { smooth01, type Vec3 } from './math';
import type { Theme } from './theme';

interface Grading {
  /** strength of the colours; strong ones get less */
  colour: number;
  strong: number;
  /**
   * what a colour from 0 to 1 is multiplied by: a constant, its root and itself. It darkens what is
   * darker than mid grey, as a power just over 1 would, which takes much longer at every pixel.
   */
  contrast: Vec3;
  /** added to the lights and to the shadows */
  lights: Vec3;
  shadows: Vec3;
}

const NATURAL: Grading = {
  colour: 1.14,
  strong: 0.08,
  contrast: [0.79784, 0.58426, -0.28357],
  lights: [0.012, 0.006, -0.008],
  shadows: [-0.004, 0, 0.008],
};
/** The earlier curve, by "v177=0" in the address. */
const VIVID: Grading = {
  colour: 1.16,
  strong: 0,
  contrast: [0.76645, 0.67559, -0.32659],
  lights: [0.02, 0.01, -0.012],
  shadows: [-0.006, 0, 0.01],
};
/** Light from here on is brighter than white: on "ultra" it spreads a glow. */
const GLARE = 1.35;

/** The grading in force; null leaves the plain filmic curve. */
let grading: Grading | null = null;

const glsl = (v: number): string => (Number.isInteger(v) ? v.toFixed(1) : String(v));
const vec3 = (v: Vec3): string => `vec3(${v.map(glsl).join(', ')})`;

/** The renderer's own curve without any grading, which marks where ours goes. */
const UNCHANGED = 'vec3 CustomToneMapping( vec3 color ) { return color; }';

const curve = (g: Grading): string => /* glsl */ `
vec3 CustomToneMapping(vec3 color) {
  vec3 c = ACESFilmicToneMapping(color);
  float l = dot(c, vec3(0.2126, 0.7152, 0.0722));
  float top = max(c.r, max(c.g, c.b));
  float sat = (top - min(c.r, min(c.g, c.b))) / max(top, 0.0001);
  c = l + (c - l) * (${glsl(g.colour)} - ${glsl(g.strong)} * smoothstep(0.6, 1.0, sat));
  c = max(c, 0.0);
  c *= ${g.contrast.map(glsl).join(' + ').replace(' + ', ' + sqrt(c) * ')} * c;
  c += ${vec3(g.lights)} * smoothstep(0.35, 1.0, l);
  c += ${vec3(g.shadows)} * (1.0 - smoothstep(0.0, 0.25, l));
  float over = toneMappingExposure * dot(color, vec3(0.2126, 0.7152, 0.0722)) - ${glsl(GLARE)};
  return clamp(c, 0.0, 1.0) + 0.5 * clamp(over, 0.0, 4.0);
}`;

/**
 * Puts the grading into the renderer's shaders, once; false when they aren't as expected, and the
 * plain filmic curve stays.
 */
export function grafiekGrading(): boolean {
  if (grading) return true;
  const { tonemapping_pars_fragment: text } = THREE.ShaderChunk;
  if (!text.includes(UNCHANGED)) return false;
  const chosen = layerOn('v177') ? NATURAL : VIVID;
  THREE.ShaderChunk.tonemapping_pars_fragment = text.replace(UNCHANGED, curve(chosen));
  grading = chosen;
  return true;
}

/** Gives a renderer the graded curve in place of the plain one. */
export function gradePicture(renderer: THREE.WebGLRenderer): void {
  if (grafiekGrading()) renderer.toneMapping = THREE.CustomToneMapping;
}

/** How bright the renderer makes a theme: at night the lamps must not wash out. */
export const exposureOf = ({ sterren }: Pick<Theme, 'sterren'>): number =>
  sterren >= 0.8 ? 1 : 1.08;

const filmCurve = (v: number): number =>
  (v * (v + 0.0245786) - 0.000090537) / (v * (0.983729 * v + 0.432951) + 0.238081);
const limit = (v: number): number => Math.min(1, Math.max(0, v));

function filmic([r, g, b]: Vec3, exposure: number): Vec3 {
  const k = exposure / 0.6;
  const x = filmCurve(k * (0.59719 * r + 0.35458 * g + 0.04823 * b));
  const y = filmCurve(k * (0.076 * r + 0.90834 * g + 0.01566 * b));
  const z = filmCurve(k * (0.0284 * r + 0.13383 * g + 0.83777 * b));
  return [
    limit(1.60475 * x - 0.53108 * y - 0.07367 * z),
    limit(-0.10208 * x + 1.10813 * y - 0.00605 * z),
    limit(-0.00327 * x - 0.07276 * y + 1.07602 * z),
  ];
}

const brightness = ([r, g, b]: Vec3): number => 0.2126 * r + 0.7152 * g + 0.0722 * b;

/** What light comes out as on the screen (linear): for fog, which is mixed in after the curve. */
export function onScreen(light: Vec3, exposure: number): Vec3 {
  const c = filmic(light, exposure);
  const g = grading;
  if (!g) return c;
  const l = brightness(c);
  const top = Math.max(...c);
  const sat = (top - Math.min(...c)) / Math.max(top, 1e-4);
  const colour = g.colour - g.strong * smooth01(0.6, 1, sat);
  const bright = smooth01(0.35, 1, l);
  const dark = 1 - smooth01(0, 0.25, l);
  return c.map((v, k) => {
    const strong = Math.max(0, l + (v - l) * colour);
    const [all, root, own] = g.contrast;
    const contrast = strong * (all + root * Math.sqrt(strong) + own * strong);
    return limit(contrast + g.lights[k] * bright + g.shadows[k] * dark);
  }) as Vec3;
}

/**
 * The light that comes out as a colour of the screen (linear): the way back through the curve, for
 * colours that were measured in a picture.
 */
export function lightFor(shown: Vec3, exposure: number): Vec3 {
  let light: Vec3 = [...shown];
  for (let k = 0; k < 60; k++) {
    const now = onScreen(light, exposure);
    light = light.map((v, i) => v * ((shown[i] + 0.002) / (now[i] + 0.002)) ** 0.8) as Vec3;
  }
  return light;
}

/** A colour as files and style sheets write it (0..1), in linear values. */
export const linear = (shown: Vec3): Vec3 =>
  new THREE.Color().setRGB(...shown, THREE.SRGBColorSpace).toArray() as Vec3;
