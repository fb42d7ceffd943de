/**
 * The colour curve of the race picture: filmic, with a little more colour and contrast, warm lights
 * and cool shadows. It runs at every pixel of every lit material, so it is as short as it can be and
 * gives screen colours at once. The same curve stands here in figures, for colours that the renderer
 * leaves alone.
 */
import * as THREE from 'three';
import { layerOn } from '../base/address';
import type { Vec3 } from '../base/math';
import type { Theme } from '../base/theme';

/** What each colour takes from the two others: red, green and blue of the first, then the second. */
type FromOthers = readonly [Vec3, Vec3];

interface Curve {
  /** what strong light of one colour gives to the others */
  spill: FromOthers;
  /** of each colour: where it bends toward white, and how soft the dark begins */
  bend: Vec3;
  dark: Vec3;
  /** the colours apart again: what each gives back */
  apart: FromOthers;
  /** of the root of what is left: cubed, squared, itself and a constant */
  contrast: readonly [Vec3, Vec3, Vec3, Vec3];
}

const NATURAL: Curve = {
  spill: [
    [0.4099, 0.0628, 0.1452],
    [0.0621, 0.0103, 0.0303],
  ],
  bend: [0.2444, 0.1659, 0.364],
  dark: [0.1291, 0.0711, 0.0703],
  apart: [
    [0.2703, 0.0753, 0.116],
    [0.0499, 0.0046, 0.0254],
  ],
  contrast: [
    [1.1065, 0.4671, -0.9081],
    [-1.3038, -0.537, 1.4439],
    [1.6984, 1.196, 0.497],
    [-0.0732, -0.0164, 0.0785],
  ],
};
/** The earlier curve, by "v177=0" in the address. */
const VIVID: Curve = {
  spill: [
    [0.4375, 0.0673, 0.1549],
    [0.0658, 0.0116, 0.0331],
  ],
  bend: [0.2393, 0.1551, 0.3177],
  dark: [0.1577, 0.0812, 0.0924],
  apart: [
    [0.3017, 0.1013, 0.1482],
    [0.0529, 0.01, 0.0408],
  ],
  contrast: [
    [1.4184, 0.518, -0.8038],
    [-1.8318, -0.6416, 1.2223],
    [2.0094, 1.2769, 0.6194],
    [-0.0982, -0.0168, 0.0888],
  ],
};
/** Light from here on is brighter than white: on "ultra" it spreads a glow. */
const GLARE = 1.7394;
const GLARE_STRENGTH = 0.139;

/** The curve in force; null leaves the renderer's plain filmic one. */
let grading: Curve | null = null;

const glsl = (v: number): string => (Number.isInteger(v) ? v.toFixed(1) : String(v));
const vec3 = (v: Vec3): string => `vec3(${v.map(glsl).join(', ')})`;

/** The renderer's own curve without any grading, which marks where ours goes. */
const UNCHANGED = 'vec3 CustomToneMapping( vec3 color ) { return color; }';

const curve = ({ spill, bend, dark, apart, contrast: [cubed, squared, root, all] }: Curve) => `
// set once the colour is one of the screen
bool screenColour = false;
vec3 CustomToneMapping(vec3 color) {
  vec3 light = toneMappingExposure * color;
  vec3 v = light + ${vec3(spill[0])} * light.grg + ${vec3(spill[1])} * light.bbr;
  v = v * v / (v * (v + ${vec3(bend)}) + ${vec3(dark)});
  vec3 s = sqrt(max(v - ${vec3(apart[0])} * v.grg - ${vec3(apart[1])} * v.bbr, 0.0));
  s = ((${vec3(cubed)} * s + ${vec3(squared)}) * s + ${vec3(root)}) * s + ${vec3(all)};
  screenColour = true;
  return clamp(s, 0.0, 1.0) +
    ${glsl(GLARE_STRENGTH)} * max(light.g + 0.3 * light.r - ${glsl(GLARE)}, 0.0);
}`;

const TO_SCREEN = 'gl_FragColor = linearToOutputTexel( gl_FragColor );';
const TO_SCREEN_ONCE = `
#ifdef TONE_MAPPING
if (!screenColour)
#endif
${TO_SCREEN}`;

/**
 * Puts the curve into the renderer's shaders, once; false when they aren't as expected, and the
 * plain filmic curve stays.
 */
export function grafiekGrading(): boolean {
  if (grading) return true;
  const { tonemapping_pars_fragment: text, colorspace_fragment: last } = THREE.ShaderChunk;
  if (!text.includes(UNCHANGED) || !last.includes(TO_SCREEN)) return false;
  grading = layerOn('v177') ? NATURAL : VIVID;
  THREE.ShaderChunk.tonemapping_pars_fragment = text.replace(UNCHANGED, curve(grading));
  THREE.ShaderChunk.colorspace_fragment = last.replace(TO_SCREEN, TO_SCREEN_ONCE);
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

/** What light comes out as on the screen (linear): for fog, which is mixed in after the curve. */
export function onScreen(light: Vec3, exposure: number): Vec3 {
  // The first race asks for its colours before there is a renderer.
  grafiekGrading();
  if (!grading) return filmic(light, exposure);
  const { spill, bend, dark, apart, contrast } = grading;
  const others = ([r, g, b]: Vec3, [one, two]: FromOthers): Vec3 => [
    one[0] * g + two[0] * b,
    one[1] * r + two[1] * b,
    one[2] * g + two[2] * r,
  ];
  const gained = others(light, spill);
  const v = light.map((own, k) => {
    const sum = exposure * (own + gained[k]);
    return (sum * sum) / (sum * (sum + bend[k]) + dark[k]);
  }) as Vec3;
  const lost = others(v, apart);
  const shown = v.map((own, k) => {
    const s = Math.sqrt(Math.max(0, own - lost[k]));
    return limit(contrast.reduce((sum, c) => sum * s + c[k], 0));
  }) as Vec3;
  return linear(shown);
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
