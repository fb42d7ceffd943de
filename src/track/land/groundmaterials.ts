/** The materials of ground and foliage. */

import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import type { MeshData } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { GLEAM_HEAD, gleam, gleamUniforms } from './gleam';
import { GK_SNOW, gkGrondUni, loadPicture, PBR_TEX, pbrKaarten } from './groundmaps';
import {
  BLOTCHES,
  MEADOW,
  SURFACE_SHARES,
  WORLD_PLACE,
  withBlotches,
  withPieces,
  withWorldPlace,
} from './groundshader';

type MaterialOptions = THREE.MeshStandardMaterialParameters;

/** Whether grass, foliage and rock have textures and relief. */
export const natuurAan = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
/** The same levels, for the detail of horizon and clouds. */
export const lvHq = natuurAan;

/**
 * Builds a new vector from a stored triple, so a uniform holds its own copy and not the array in
 * PBR_TEX.
 */
const vec = ([x, y, z]: readonly number[]): THREE.Vector3 => new THREE.Vector3(x, y, z);

/**
 * GROUND_COLOUR fills the globals gA, gG, gZ and gR, the shares of asphalt, grass, sand and rock;
 * the later pieces read them. `deling` divides a picture by its mean, so it varies the vertex
 * colour without replacing it: a texel equal to the mean gives 1. Near by, texels go to linear
 * light one by one, which asks for `lin`; far off, mipmaps have averaged them in display values
 * first, which asks for `gem`.
 */
const GROUND_HEAD = /* glsl */ `
${WORLD_PLACE}
// light in the crevices, from afar
#define MEAN_LIGHT 0.95
uniform sampler2D uAsphaltC, uAsphaltD, uGrassC, uGrassD, uSandC, uSandD, uRockC, uRockD, uPatch;
uniform vec3 uAsphaltMean, uAsphaltLin, uGrassMean, uGrassLin, uSandMean, uSandLin, uRockMean, uRockLin;
uniform float uSea, uTime, uSnow;
float gA, gG, gZ, gR, gRuw, gNat, gM, gNabij, gHoogte;
const mat2 DRAAI = mat2(0.8, -0.6, 0.6, 0.8);

// One picture at two sizes and angles, so that its repeats don't line up.
vec3 tweemaal(sampler2D t, vec2 p, float s, float m) {
  return mix(texture2D(t, p / s).rgb, texture2D(t, DRAAI * p / (2.37 * s) + 0.37).rgb, m);
}
vec3 minderBont(vec3 k, float deel) {
  return mix(vec3(0.33 * (k.r + k.g + k.b)), k, deel);
}
vec3 deling(vec3 k, vec3 gem, vec3 lin, float ver) {
  return pow(k / mix(lin, gem, ver), vec3(2.2));
}
vec3 rondom(sampler2D t, vec3 w) {
  return texture2D(t, vPlek.zy / 9.0).rgb * w.x + texture2D(t, vPlek.xy / 9.0).rgb * w.z +
    texture2D(t, vPlek.xz / 9.0).rgb * w.y;
}
`;

/**
 * Slope and vertex colour set the shares. At wn.y = 0.5, `steil` is 0.5: asphalt halves, and rock
 * gets 0.475 where there is no asphalt. Shares that add up to more than 1 are scaled back; what is
 * short of 1 stays plain, with factor 1 and roughness 0.94. From 160 m on `ver` is 0 and the
 * surface pictures aren't read. Rock divides its tint by `c` because the sum is multiplied by `c`
 * afterwards. With uSea at -1e9 `boven` is huge, so wetness and foam both come out at 0.
 */
const GROUND_COLOUR = /* glsl */ `
{
  vec3 c = diffuseColor.rgb;
  vec3 wn = normalize(vWNormaal);
#ifdef ALLEEN_ROTS
  gA = gG = gZ = 0.0;
  gR = 1.0;
#else
  float steil = smoothstep(0.38, 0.62, 1.0 - abs(wn.y));
  vec3 vlak = vlakken(c, uSnow);
  gA = vlak.x * (1.0 - steil);
  gG = vlak.y * (1.0 - 0.85 * steil);
  gZ = vlak.z * (1.0 - gG) * (1.0 - 0.7 * steil);
  // Only people build so upright: a cast wall shows its courses, and hardly any cracks.
  gR = steil * (1.0 - gA) * mix(0.3, 0.95, smoothstep(0.2, 0.32, abs(wn.y)));
#endif
#ifndef ASPHALT
  gA = 0.0;
#endif
#ifndef ROCK
  gR = 0.0;
#endif
  float som = gA + gG + gZ + gR;
  if (som > 1.0) {
    gA /= som; gG /= som; gZ /= som; gR /= som;
    som = 1.0;
  }
  float afstand = distance(vPlek, cameraPosition);
  gNabij = 1.0 - smoothstep(25.0, 110.0, afstand);
  // Beyond this the pictures have run together to their mean.
  float ver = 1.0 - smoothstep(100.0, 160.0, afstand);
  float mip = smoothstep(8.0, 140.0, afstand);
  vec2 p = vPlek.xz;
  float groot = vBlotch.x;
  float vlek = texture2D(uPatch, p / 71.0).a;
  gM = smoothstep(0.3, 0.7, vlek);

  vec3 r = vec3(1.0 - som);
  float licht = 1.0 - som;
  gRuw = 0.94 * (1.0 - som);
  gHoogte = 0.0;
  if (ver > 0.0) {
  if (gA > 0.01) {
    vec3 d = texture2D(uAsphaltD, p / 1.8).rgb;
    r += gA * deling(tweemaal(uAsphaltC, p, 1.8, gM * 0.5), uAsphaltMean, uAsphaltLin, mip);
    gRuw += gA * d.g;
    gHoogte += gA * d.r;
    licht += gA * d.b;
  }
  if (gG > 0.01) {
    vec3 d = texture2D(uGrassD, p / 2.4).rgb;
    r += gG * minderBont(deling(tweemaal(uGrassC, p, 2.4, gM), uGrassMean, uGrassLin, mip), 0.55);
    gRuw += gG * d.g;
    gHoogte += gG * d.r;
    licht += gG * d.b;
  }
  if (gZ > 0.01) {
    vec3 d = texture2D(uSandD, p / 3.0).rgb;
    r += gZ * minderBont(deling(tweemaal(uSandC, p, 3.0, gM), uSandMean, uSandLin, mip), 0.6);
    gRuw += gZ * d.g;
    gHoogte += gZ * d.r;
    licht += gZ * d.b;
  }
  if (gR > 0.01) {
    vec3 w = wn * wn * wn * wn;
    w /= w.x + w.y + w.z;
    vec3 d = rondom(uRockD, w);
    vec3 kk = minderBont(deling(rondom(uRockC, w), uRockMean, uRockLin, mip), 0.5);
    float mx = max(c.r, max(c.g, c.b));
    vec3 toon = mix(c, vec3(0.42, 0.40, 0.37) * (0.6 + 0.6 * mx), 0.3);
    r += gR * kk * toon / max(c, vec3(0.02));
    gRuw += gR * d.g;
    gHoogte += gR * d.r;
    licht += gR * d.b;
  }
  }
  r = mix(vec3(1.0), r, ver);
  licht = mix(MEAN_LIGHT, licht, ver);
  gRuw = mix(0.9, gRuw, ver);
  float vlekje = texture2D(uPatch, p / 23.0).a;
  c = weide(c, gG * (1.0 - uSnow), 0.5 * (vlek + vBlotch.y));
  c *= clamp(r, 0.0, 3.0) * mix(1.0, licht, 0.7) * (0.86 + 0.28 * groot) *
    mix(1.0, 0.9 + 0.2 * vlekje, gG + gZ);

  gNat = 0.0;
#ifdef SHORE
  float boven = vPlek.y - uSea;
  if (boven >= -0.4) {
    float golf = 0.35 + 0.3 * sin(0.9 * uTime + 0.035 * (p.x + p.y)) +
      0.15 * sin(1.7 * uTime + 0.11 * p.x);
    gNat = 1.0 - smoothstep(golf, golf + 1.8, boven);
    c *= mix(1.0, 0.62, gNat * (1.0 - gA));
    float rand = 1.0 - smoothstep(0.0, 0.35, abs(boven - golf + 0.05));
    float gaten = smoothstep(0.35, 0.7,
      tweemaal(uSandD, p / 2.0 + vec2(0.2 * uTime, 0.0), 3.0, 0.5).r +
      0.5 * texture2D(uPatch, p / 9.0).a);
    c = mix(c, vec3(0.92, 0.95, 0.97), rand * gaten * 0.9 * (1.0 - gA));
  }
#endif
  diffuseColor.rgb = c;
}
`;

/**
 * Scales the material's own roughness by that of the pictures, then lets wet ground shine. With
 * 0.94 and gRuw 0.86 dry ground stays at 0.94; fully wet it goes 0.8 of the way to 0.25, which is
 * about 0.39.
 */
const GROUND_ROUGHNESS = /* glsl */ `
roughnessFactor = mix(clamp(roughnessFactor * gRuw / 0.86, 0.05, 1.0), 0.25, 0.8 * gNat);
`;

/**
 * What relief does to a normal, from the heights that the neighbouring pixels read: k is the height
 * of the relief (m).
 */
const RELIEF = /* glsl */ `
vec3 duwNormaal(float h, float k) {
  vec2 px = dFdx(vPlek.xz);
  vec2 py = dFdy(vPlek.xz);
  vec2 dh = vec2(dFdx(h), dFdy(h));
  float vlak = px.x * py.y - px.y * py.x;
  vec2 helling = vec2(dh.x * py.y - dh.y * px.y, dh.y * px.x - dh.x * py.x) /
    (abs(vlak) < 1e-9 ? 1e-9 : vlak);
  // Upright walls have no relief: there the readings are too close together.
  k *= smoothstep(0.25, 0.6, abs(normalize(vWNormaal).y));
  // Where a pixel covers more than a tuft, relief would only be noise.
  k *= 1.0 - smoothstep(0.04, 0.4, max(length(px), length(py)));
  helling = clamp(-k * helling, -0.6, 0.6);
  return (viewMatrix * vec4(helling.x, 0.0, helling.y, 0.0)).xyz;
}
`;

/**
 * The height of the relief follows the shares: 0.006 m on plain ground, 0.02 m on full grass,
 * 0.036 m on full rock. gNabij flattens it between 25 and 110 m. It needs the gHoogte that
 * GROUND_COLOUR has summed for this pixel.
 */
const GROUND_RELIEF = /* glsl */ `
normal = normalize(normal + duwNormaal(gHoogte,
  (0.006 + 0.004 * gA + 0.014 * gG + 0.022 * gZ + 0.03 * gR) * gNabij));
`;

/** What not every piece of ground has: each costs readings at every pixel, seen or not. */
export const GROUND_PARTS = ['ASPHALT', 'ROCK', 'SHORE'] as const;
/**
 * Each name is also a #define that GROUND_COLOUR tests, and a counter in `partsIn` of ground.ts; a
 * new part needs both.
 */
export type GroundPart = (typeof GROUND_PARTS)[number];

/** Sea level (m) and the time that moves its foam (s), of the race that runs. */
const uSea: THREE.IUniform<number> = { value: -1e9 };
/**
 * All textured ground holds this same object and uSea, so one write to `value` reaches every
 * material. Putting another object in its place would cut that link.
 */
const uTime: THREE.IUniform<number> = { value: 0 };

/** The detail texture that the textured ground was made with; its alpha holds the patches. */
export let patches: THREE.Texture | null = null;

/**
 * Ground with the texture of asphalt, grass, sand and rock, chosen for each pixel by the vertex
 * colour and the slope. The colour itself stays the vertex colour. `rots` is for boulders.
 * userData.zee holds the sea level (m), userData.tijd the time that moves the foam (s).
 */
export function maakPbrGrond(
  options: MaterialOptions,
  detail: THREE.Texture | null,
  kind: 1 | 'rots',
  has: readonly GroundPart[] = kind === 'rots' ? ['ROCK'] : GROUND_PARTS,
): THREE.MeshStandardMaterial {
  // Boulders and fitted pieces pass null and take over the texture of the ground made before them.
  // The uniform below keeps what `patches` holds now; a later detail texture doesn't reach this
  // material.
  patches = detail ?? patches;
  const mat = new THREE.MeshStandardMaterial(options);
  // groundFor sets the sea level and runs the foam through these two, without knowing the
  // uniforms.
  Object.assign(mat.userData, { zee: uSea, tijd: uTime });
  // This has to come before the means are read below: the first call may swap entries of PBR_TEX
  // for the richer surfaces, and a picture divided by another picture's mean would shift the
  // colour of the ground.
  const card = pbrKaarten();
  // These are the shared uniform objects themselves, so they go in below without a new `{ value }`
  // around them. That is how setSnowGround changes picture and means in materials that have long
  // been compiled. Asphalt and rock keep their own, since snow doesn't replace their pictures.
  const { gras, zand } = gkGrondUni();
  const uniforms = {
    uAsphaltC: { value: card.asfk },
    uAsphaltD: { value: card.asfd },
    uAsphaltMean: { value: vec(PBR_TEX.asf.gem) },
    uAsphaltLin: { value: vec(PBR_TEX.asf.lin) },
    uGrassC: gras.kaart,
    uGrassD: { value: card.grasd },
    uGrassMean: gras.gem,
    uGrassLin: gras.lin,
    uSandC: zand.kaart,
    uSandD: { value: card.zandd },
    uSandMean: zand.gem,
    uSandLin: zand.lin,
    uRockC: { value: card.rotsk },
    uRockD: { value: card.rotsd },
    uRockMean: { value: vec(PBR_TEX.rots.gem) },
    uRockLin: { value: vec(PBR_TEX.rots.lin) },
    uPatch: { value: patches },
    uSnow: GK_SNOW,
    uSea,
    uTime,
    ...gleamUniforms,
  };
  // The defines go in front of the shader, as its #ifdefs depend on them. A boulder gets
  // ALLEEN_ROTS and ROCK: the first skips the choice by colour and slope and sets gR to 1, the
  // second keeps that from being put back to 0.
  const marks = kind === 'rots' ? ['ALLEEN_ROTS', ...has] : has;
  const head = marks.map((name) => `#define ${name}\n`).join('') + GROUND_HEAD;
  mat.onBeforeCompile = (s) => {
    // Hands over the uniform objects, not copies, so that later changes of sea, time and snow
    // arrive without compiling again.
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withBlotches(s.vertexShader, 'uPatch');
    // Three.js runs these chunks in the order colour, roughness, normal, end of lights. The colour
    // piece must come first, because the others use the shares, wetness and height that it leaves
    // behind.
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: head + BLOTCHES + SURFACE_SHARES + MEADOW + RELIEF + GLEAM_HEAD,
      color_fragment: GROUND_COLOUR,
      roughnessmap_fragment: GROUND_ROUGHNESS,
      normal_fragment_maps: GROUND_RELIEF,
      lights_fragment_end: gleam('gA'),
    });
  };
  // By default three.js tells such materials apart by the text of onBeforeCompile, which is the
  // same for all of these. Without the marks in the key, a piece with a shore could get the
  // program of one without.
  mat.customProgramCacheKey = () => `pbr-grond-${marks.join()}`;
  return shareMaterial(mat);
}

/**
 * gHoogte and gSterk stand outside the braces so that DETAIL_RELIEF can still read them. The noise
 * is laid along the plane that the surface faces most: a wall with normal (1, 0, 0) reads it by
 * `zy`. Beyond 260 m the fine reading gives way to its middle, 0.5, and only the coarse one
 * remains. Noise of 0.5 leaves the colour about as it was: for sand 0.8 + 0.4 * 0.5 = 1.
 */
const DETAIL_COLOUR = /* glsl */ `
#ifdef ASPHALT
float gHoogte, gSterk;
#endif
{
  vec3 c = diffuseColor.rgb;
  vec3 w = vlakken(c, 0.0);
  w.z *= 1.0 - w.y;
  float afstand = distance(vPlek, cameraPosition);
  float nabij = 1.0 - smoothstep(70.0, 260.0, afstand);
  vec3 n = abs(vWNormaal);
  vec2 p = 2.0 * n.y > max(n.x, n.z) ? vPlek.xz : n.x > n.z ? vPlek.zy : vPlek.xy;
  vec4 d1 = texture2D(uDetail, p / 5.0);
  vec4 d2 = texture2D(uDetail, p / 23.0);
  float groot = vBlotch.x;
  float weg = 0.65 * mix(0.5, d1.r, nabij) + 0.35 * d2.r;
  float gras = 0.6 * mix(0.5, d1.g, nabij) + 0.4 * d2.g;
  float zand = 0.6 * mix(0.5, d1.b, nabij) + 0.4 * d2.b;
  c = weide(c, w.y, 0.5 * texture2D(uDetail, p / 71.0).a + 0.5 * vBlotch.y);
  c *= mix(1.0, 0.86 + 0.28 * weg, w.x * uStrong) * mix(1.0, 0.74 + 0.5 * gras, w.y * uStrong) *
    mix(1.0, 0.8 + 0.4 * zand, w.z * uStrong) * mix(1.0, 0.86 + 0.28 * groot, uStrong);
  diffuseColor.rgb =
    mix(c, c * vec3(1.06, 1.04, 0.9), 0.6 * uStrong * w.y * smoothstep(0.55, 0.8, gras));
#ifdef ASPHALT
  gHoogte = d1.r;
  gSterk = 0.011 * w.x * (1.0 - smoothstep(40.0, 140.0, afstand)) * uStrong;
#endif
}
`;

/**
 * Needs the same condition as the declarations in DETAIL_COLOUR; without ASPHALT these two
 * variables don't exist.
 */
const DETAIL_RELIEF = /* glsl */ `
#ifdef ASPHALT
normal = normalize(normal + duwNormaal(gHoogte, gSterk));
#endif
`;

/**
 * The lighter ground of "middel": one noise texture instead of pictures. Only asphalt has relief: blades
 * of grass are finer than the pixels that it is taken from, and came out as a weave.
 */
export function maakGrondMateriaal(
  options: THREE.MeshLambertMaterialParameters,
  detail: THREE.Texture,
  strength = 1,
  asphalt = true,
): THREE.MeshLambertMaterial {
  const mat = new THREE.MeshLambertMaterial(options);
  // Without `asphalt` only the relief drops out; the colour piece still treats grey ground as
  // road.
  const head = `${asphalt ? '#define ASPHALT' : ''}\n${WORLD_PLACE}\nuniform sampler2D uDetail;\nuniform float uStrong;\n${BLOTCHES}${SURFACE_SHARES}${MEADOW}${RELIEF}`;
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, { uDetail: { value: detail }, uStrong: { value: strength } });
    s.vertexShader = withBlotches(s.vertexShader, 'uDetail');
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: head,
      color_fragment: DETAIL_COLOUR,
      normal_fragment_maps: DETAIL_RELIEF,
    });
  };
  // `strength` isn't in the key because it is a uniform; only the define changes the source.
  mat.customProgramCacheKey = () => `grond-detail${asphalt ? '' : '-land'}`;
  return shareMaterial(mat);
}

/** Channel of the foliage picture and its width on a tree (m). */
const FOLIAGE = { naald: ['r', '0.9'], blad: ['g', '1.3'] } as const;

/**
 * `loof` blends three projections by gW, which the colour piece sets. Nothing may call it before
 * that.
 */
const foliageHead = /* glsl */ `
${WORLD_PLACE}
uniform sampler2D uFoliage;
uniform vec3 uMean;
vec3 gW;
float gNabij, gBast;
vec3 loof(vec3 p) {
  return texture2D(uFoliage, p.zy).rgb * gW.x + texture2D(uFoliage, p.xy).rgb * gW.z +
    texture2D(uFoliage, p.xz).rgb * gW.y;
}
`;

/** Shader pieces for one kind of foliage. */
function foliagePieces(kind: 'naald' | 'blad'): Record<string, string> {
  // The size is text because it lands in GLSL as it stands: a number such as 1.0 would be written
  // as 1, which is no float there.
  const [channel, size] = FOLIAGE[kind];
  // For needles, `read('vPlek')` gives `loof((vPlek) / 0.9).r`. The inner brackets matter when an
  // offset is added, or only the offset would be divided.
  const read = (place: string) => `loof((${place}) / ${size}).${channel}`;
  // Vertex colours tell bark from leaves: it is all bark once red exceeds green by 0.05. Bark is
  // read at a quarter of the height, which stretches it upright. The relief compares the picture
  // with itself 0.03 m along each axis and leans the normal away from the rise. It relies on gW,
  // gBast and gNabij from the colour piece.
  return {
    common: foliageHead,
    color_fragment: /* glsl */ `
{
  vec3 w = pow(abs(normalize(vWNormaal)), vec3(3.0));
  gW = w / (w.x + w.y + w.z);
  gBast = smoothstep(0.0, 0.05, diffuseColor.r - diffuseColor.g);
  gNabij = 1.0 - smoothstep(30.0, 220.0, distance(vPlek, cameraPosition));
  float v = mix(${read('vPlek')} / uMean.${channel},
    loof(vPlek * vec3(1.0, 0.25, 1.0) / 0.7).b / uMean.b, gBast);
  diffuseColor.rgb *= mix(1.0, clamp(v, 0.25, 1.8), 0.8 * gNabij);
}`,
    normal_fragment_maps: /* glsl */ `
if (gNabij > 0.01 && gBast < 0.99) {
  vec3 duw = ${read('vPlek')} - vec3(${read('vPlek + vec3(0.03, 0.0, 0.0)')},
    ${read('vPlek + vec3(0.0, 0.03, 0.0)')}, ${read('vPlek + vec3(0.0, 0.0, 0.03)')});
  duw *= 0.025 / 0.03 * gNabij * (1.0 - gBast);
  normal = normalize(normal + (viewMatrix * vec4(duw, 0.0)).xyz);
}`,
    // Light that falls through the leaves toward someone who looks at the sun.
    lights_fragment_end: /* glsl */ `
#if NUM_DIR_LIGHTS > 0
{
  float door = max(dot(normalize(-vViewPosition), directionalLights[0].direction), 0.0);
  reflectedLight.indirectDiffuse +=
    diffuseColor.rgb * directionalLights[0].color * pow(door, 4.0) * 0.08 * (1.0 - gBast);
}
#endif`,
  };
}

let foliageMap: THREE.Texture | undefined;

/** Needles or leaves with bark under them, for trees and bushes. */
function maakLoofMat(kind: 'naald' | 'blad'): THREE.MeshStandardMaterial {
  // Needles and leaves share one picture. Until it has come it shows its mean colour, which
  // divided by uMean gives about 1, so the trees keep their vertex colour.
  foliageMap ??= loadPicture(PBR_TEX.loof.k, PBR_TEX.loof.gem);
  // The shader divides the file's values without converting them to linear light, hence `gem` and
  // not `lin`.
  const uniforms = { uFoliage: { value: foliageMap }, uMean: { value: vec(PBR_TEX.loof.gem) } };
  const mat = new THREE.MeshStandardMaterial({
    vertexColors: true,
    side: THREE.DoubleSide,
    roughness: 0.82,
    metalness: 0,
  });
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withWorldPlace(s.vertexShader);
    s.fragmentShader = withPieces(s.fragmentShader, foliagePieces(kind));
  };
  // Channel and size are written into the source, so needles and leaves need a program each,
  // though their hooks read the same.
  mat.customProgramCacheKey = () => `loof-${kind}`;
  return shareMaterial(mat);
}

const NATUUR_MAT = new Map<string, THREE.MeshStandardMaterial>();

/** The material of a shape's nature tag; null for none, and on the lower quality levels. */
export function natuurMat(kind: MeshData['_mat']): THREE.MeshStandardMaterial | null {
  // Quality is asked at every call, ahead of the map, so a material made earlier isn't handed out
  // once the level has dropped.
  if (!kind || !natuurAan()) return null;
  let mat = NATUUR_MAT.get(kind);
  if (!mat) {
    // Boulders bring no detail texture of their own and get ROCK alone; any other tag is taken as
    // a kind of foliage.
    mat =
      kind === 'rots'
        ? maakPbrGrond(
            { vertexColors: true, side: THREE.DoubleSide, roughness: 0.9, metalness: 0 },
            null,
            'rots',
          )
        : maakLoofMat(kind);
    NATUUR_MAT.set(kind, mat);
  }
  return mat;
}
