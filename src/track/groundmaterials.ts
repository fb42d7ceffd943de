/*
 * Builds standard materials whose shaders lay pictures or noise over the vertex colours of ground,
 * boulders and foliage. Each maker hands GLSL pieces to three.js in onBeforeCompile and names its
 * program with a cache key. Within the fragment shader the colour piece runs first: it works out
 * weights, nearness and wetness or bark, and leaves them in variables that the roughness, relief
 * and light pieces read. Pictures are divided by their mean colour, so they add pattern while the
 * vertex colour still sets the tone. Textures and the uniforms of grass, sand and snow are shared
 * between materials, and natuurMat keeps one material per kind.
 */
import * as THREE from 'three';
import type { MeshData } from '../core/mesh';
import { kwaliteit } from '../core/quality';
import { deelMateriaal } from '../core/release';
import { GK_SNEEUW, gkGrondUni, laadPlaatje, PBR_TEX, pbrKaarten } from './groundmaps';
import { metPlek, metStukken, PLEK, VLAKKEN, WEIDE } from './groundshader';

type Opties = THREE.MeshStandardMaterialParameters;

/** Whether grass, foliage and rock have textures and relief. */
export const natuurAan = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
/** The same levels, for the detail of horizon and clouds. */
export const lvHq = natuurAan;

const vec = ([x, y, z]: readonly number[]): THREE.Vector3 => new THREE.Vector3(x, y, z);

/**
 * The globals gA, gG, gZ and gR are the shares of asphalt, grass, sand and rock; the colour piece
 * fills them before reliefHoogte may be called. deling turns a picture into a factor around 1.
 * Close by it divides by the mean taken in linear light, because the power of 2.2 comes after the
 * division; far away the mipmaps have already averaged the display values, so it moves to the
 * plain mean. Without that shift the ground would change brightness with distance.
 */
const GROND_KOP = /* glsl */ `
${PLEK}
uniform sampler2D uAsfK, uAsfD, uGrasK, uGrasD, uZandK, uZandD, uRotsK, uRotsD, uVlek;
uniform vec3 uAsfGem, uAsfLin, uGrasGem, uGrasLin, uZandGem, uZandLin, uRotsGem, uRotsLin;
uniform float uZee, uTijd, uSneeuw;
float gA, gG, gZ, gR, gRuw, gNat, gM, gNabij;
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
float reliefHoogte(vec2 p) {
  float h = 0.0;
  if (gA > 0.01) h += gA * tweemaal(uAsfD, p, 1.8, gM * 0.5).r;
  if (gG > 0.01) h += gG * tweemaal(uGrasD, p, 2.4, gM).r;
  if (gZ > 0.01) h += gZ * tweemaal(uZandD, p, 3.0, gM).r;
  if (gR > 0.01) h += gR * texture2D(uRotsD, p / 9.0).r;
  return h;
}
`;

/**
 * Shares that add up to more than 1 are scaled back, and what is missing from 1 keeps the plain
 * colour. Pure grass with wn.y = 0.5 gives steil 0.5, gG 0.575 and gR 0.475; their sum of 1.05
 * brings them to about 0.55 and 0.45. The pictures fade out between 260 and 900 m. Foam and wet
 * ground are skipped while uZee is at or below -1e8, the mark for no sea.
 */
const GROND_KLEUR = /* glsl */ `
{
  vec3 c = diffuseColor.rgb;
  vec3 wn = normalize(vWNormaal);
#ifdef ALLEEN_ROTS
  gA = gG = gZ = 0.0;
  gR = 1.0;
#else
  float steil = smoothstep(0.38, 0.62, 1.0 - abs(wn.y));
  vec3 vlak = vlakken(c, uSneeuw);
  gA = vlak.x * (1.0 - steil);
  gG = vlak.y * (1.0 - 0.85 * steil);
  gZ = vlak.z * (1.0 - gG) * (1.0 - 0.7 * steil);
  gR = steil * (1.0 - gA) * 0.95;
#endif
  float som = gA + gG + gZ + gR;
  if (som > 1.0) {
    gA /= som; gG /= som; gZ /= som; gR /= som;
    som = 1.0;
  }
  float afstand = distance(vPlek, cameraPosition);
  gNabij = 1.0 - smoothstep(25.0, 110.0, afstand);
  float ver = 1.0 - smoothstep(260.0, 900.0, afstand);
  float mip = smoothstep(8.0, 140.0, afstand);
  vec2 p = vPlek.xz;
  float groot = texture2D(uVlek, p / 160.0).a;
  gM = smoothstep(0.3, 0.7, texture2D(uVlek, p / 41.0).a);

  vec3 r = vec3(1.0 - som);
  float licht = 1.0 - som;
  gRuw = 0.94 * (1.0 - som);
  if (gA > 0.01) {
    vec3 d = tweemaal(uAsfD, p, 1.8, gM * 0.5);
    r += gA * deling(tweemaal(uAsfK, p, 1.8, gM * 0.5), uAsfGem, uAsfLin, mip);
    gRuw += gA * d.g;
    licht += gA * d.b;
  }
  if (gG > 0.01) {
    vec3 d = tweemaal(uGrasD, p, 2.4, gM);
    r += gG * minderBont(deling(tweemaal(uGrasK, p, 2.4, gM), uGrasGem, uGrasLin, mip), 0.55);
    gRuw += gG * d.g;
    licht += gG * d.b;
  }
  if (gZ > 0.01) {
    vec3 d = tweemaal(uZandD, p, 3.0, gM);
    r += gZ * minderBont(deling(tweemaal(uZandK, p, 3.0, gM), uZandGem, uZandLin, mip), 0.6);
    gRuw += gZ * d.g;
    licht += gZ * d.b;
  }
  if (gR > 0.01) {
    vec3 w = wn * wn * wn * wn;
    w /= w.x + w.y + w.z;
    vec3 d = rondom(uRotsD, w);
    vec3 kk = minderBont(deling(rondom(uRotsK, w), uRotsGem, uRotsLin, mip), 0.5);
    float mx = max(c.r, max(c.g, c.b));
    vec3 toon = mix(c, vec3(0.42, 0.40, 0.37) * (0.6 + 0.6 * mx), 0.3);
    r += gR * kk * toon / max(c, vec3(0.02));
    gRuw += gR * d.g;
    licht += gR * d.b;
  }
  r = mix(vec3(1.0), r, ver);
  float vlekje = texture2D(uVlek, p / 23.0).a;
  c = weide(c, gG * (1.0 - uSneeuw), uVlek, p);
  c *= clamp(r, 0.0, 3.0) * mix(1.0, licht, 0.7 * ver) * (0.86 + 0.28 * groot) *
    mix(1.0, 0.9 + 0.2 * vlekje, gG + gZ);

  gNat = 0.0;
  float boven = vPlek.y - uZee;
  if (uZee > -1e8 && boven >= -0.4) {
    float golf = 0.35 + 0.3 * sin(0.9 * uTijd + 0.035 * (p.x + p.y)) +
      0.15 * sin(1.7 * uTijd + 0.11 * p.x);
    gNat = 1.0 - smoothstep(golf, golf + 1.8, boven);
    c *= mix(1.0, 0.62, gNat * (1.0 - gA));
    float rand = 1.0 - smoothstep(0.0, 0.35, abs(boven - golf + 0.05));
    float gaten = smoothstep(0.35, 0.7,
      tweemaal(uZandD, p / 2.0 + vec2(0.2 * uTijd, 0.0), 3.0, 0.5).r +
      0.5 * texture2D(uVlek, p / 9.0).a);
    c = mix(c, vec3(0.92, 0.95, 0.97), rand * gaten * 0.9 * (1.0 - gA));
  }
  diffuseColor.rgb = c;
}
`;

/**
 * A summed roughness of 0.86 leaves the material's own value as it is. Water pulls it toward 0.25:
 * a result of 0.9 on fully wet ground becomes 0.2 * 0.9 + 0.8 * 0.25 = 0.38.
 */
const GROND_RUW = /* glsl */ `
roughnessFactor = mix(clamp(roughnessFactor * gRuw / 0.86, 0.05, 1.0), 0.25, 0.8 * gNat);
`;

/**
 * Compares the height with that 2 cm farther along x and z and tilts the normal toward the lower
 * side. The bracket is the depth of the relief in metres, divided by the same 0.02 step: pure
 * grass gives 0.02 / 0.02 = 1 close by. Change the step in both places. The push is in world axes,
 * hence viewMatrix. The three height readings are costly, so beyond 110 m they are skipped.
 */
const GROND_RELIEF = /* glsl */ `
if (gNabij > 0.01) {
  vec2 p = vPlek.xz;
  float k = (0.006 + 0.004 * gA + 0.014 * gG + 0.022 * gZ + 0.03 * gR) / 0.02 * gNabij;
  float h = reliefHoogte(p);
  vec3 duw = vec3(h - reliefHoogte(p + vec2(0.02, 0.0)), 0.0, h - reliefHoogte(p + vec2(0.0, 0.02)));
  normal = normalize(normal + (viewMatrix * vec4(duw * k, 0.0)).xyz);
}
`;

/** The detail texture that the textured ground was made with; its alpha holds the patches. */
export let vlekken: THREE.Texture | null = null;

/**
 * Ground with the texture of asphalt, grass, sand and rock, chosen for each pixel by the vertex
 * colour and the slope. The colour itself stays the vertex colour. `rots` is for boulders.
 * userData.zee holds the sea level (m), userData.tijd the time that moves the foam (s).
 */
export function maakPbrGrond(
  opties: Opties,
  detail: THREE.Texture | null,
  soort: 1 | 'rots',
): THREE.MeshStandardMaterial {
  // Boulders pass null and so keep the texture of an earlier ground. This has to come before the
  // uniforms are built, since uVlek takes the value of this moment.
  vlekken = detail ?? vlekken;
  const mat = new THREE.MeshStandardMaterial(opties);
  // Far below the shader's limit of -1e8, so there is no foam until groundFor fills in a sea
  // level.
  const zee: THREE.IUniform<number> = { value: -1e9 };
  const tijd: THREE.IUniform<number> = { value: 0 };
  // These are the uniform objects themselves, so writing their value from outside reaches the
  // shader without a new compile.
  Object.assign(mat.userData, { zee, tijd });
  // The textures may still hold a single colour here; a picture that arrives later goes into the
  // same texture object.
  const kaart = pbrKaarten();
  const { gras, zand } = gkGrondUni();
  // Grass and sand pass on their shared uniform objects unwrapped. That way zetSneeuwGrond can
  // swap picture and means for all these materials at once; a fresh { value } here would cut the
  // link.
  const uniforms = {
    uAsfK: { value: kaart.asfk },
    uAsfD: { value: kaart.asfd },
    uAsfGem: { value: vec(PBR_TEX.asf.gem) },
    uAsfLin: { value: vec(PBR_TEX.asf.lin) },
    uGrasK: gras.kaart,
    uGrasD: { value: kaart.grasd },
    uGrasGem: gras.gem,
    uGrasLin: gras.lin,
    uZandK: zand.kaart,
    uZandD: { value: kaart.zandd },
    uZandGem: zand.gem,
    uZandLin: zand.lin,
    uRotsK: { value: kaart.rotsk },
    uRotsD: { value: kaart.rotsd },
    uRotsGem: { value: vec(PBR_TEX.rots.gem) },
    uRotsLin: { value: vec(PBR_TEX.rots.lin) },
    uVlek: { value: vlekken },
    uSneeuw: GK_SNEEUW,
    uZee: zee,
    uTijd: tijd,
  };
  // The define has to stand before the #ifdef in GROND_KLEUR, which then skips the choice by
  // colour and slope and makes everything rock.
  const kop = soort === 'rots' ? `#define ALLEEN_ROTS\n${GROND_KOP}` : GROND_KOP;
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = metPlek(s.vertexShader);
    s.fragmentShader = metStukken(s.fragmentShader, {
      common: kop + VLAKKEN + WEIDE,
      color_fragment: GROND_KLEUR,
      roughnessmap_fragment: GROND_RUW,
      normal_fragment_maps: GROND_RELIEF,
    });
  };
  // By default three.js tells programs apart by the text of onBeforeCompile, which is the same for
  // both kinds. Without the kind in the key, boulders and land could end up sharing one program.
  mat.customProgramCacheKey = () => `pbr-grond-${soort}`;
  return deelMateriaal(mat);
}

/**
 * gRuw and gRelief are declared outside the braces because the roughness and normal pieces use
 * them later in the same main(). Noise of 0.5 is about neutral: asphalt gets 0.86 + 0.28 * 0.5 =
 * 1. The fine layer therefore fades to 0.5 between 70 and 260 m, leaving only the coarse one.
 * Relief is much weaker on asphalt, with a factor of 0.18 against 1.4 elsewhere.
 */
const DETAIL_KLEUR = /* glsl */ `
float gRuw;
vec3 gRelief;
{
  vec3 c = diffuseColor.rgb;
  vec3 w = vlakken(c, 0.0);
  w.z *= 1.0 - w.y;
  float afstand = distance(vPlek, cameraPosition);
  float nabij = 1.0 - smoothstep(70.0, 260.0, afstand);
  vec2 p = vPlek.xz;
  vec4 d1 = texture2D(uDetail, p / 5.0);
  vec4 d2 = texture2D(uDetail, p / 23.0);
  float groot = texture2D(uDetail, p / 160.0).a;
  float weg = 0.65 * mix(0.5, d1.r, nabij) + 0.35 * d2.r;
  float gras = 0.6 * mix(0.5, d1.g, nabij) + 0.4 * d2.g;
  float zand = 0.6 * mix(0.5, d1.b, nabij) + 0.4 * d2.b;
  c = weide(c, w.y, uDetail, p);
  c *= mix(1.0, 0.86 + 0.28 * weg, w.x * uSterk) * mix(1.0, 0.74 + 0.5 * gras, w.y * uSterk) *
    mix(1.0, 0.8 + 0.4 * zand, w.z * uSterk) * mix(1.0, 0.86 + 0.28 * groot, uSterk);
  diffuseColor.rgb =
    mix(c, c * vec3(1.06, 1.04, 0.9), 0.6 * uSterk * w.y * smoothstep(0.55, 0.8, gras));
  gRuw = 0.2 * w.x * (d1.r - 0.5) - 0.12 * w.x * uSterk;
  float dicht = 1.0 - smoothstep(40.0, 140.0, afstand);
  float h = dot(d1.rgb, w);
  gRelief = vec3(h - dot(texture2D(uDetail, (p + vec2(0.06, 0.0)) / 5.0).rgb, w), 0.0,
    h - dot(texture2D(uDetail, (p + vec2(0.0, 0.06)) / 5.0).rgb, w)) *
    (1.4 - 1.22 * w.x) * dicht * uSterk;
}
`;

/** The lighter ground of "middel": one noise texture instead of pictures. */
export function maakGrondMateriaal(
  opties: Opties,
  detail: THREE.Texture,
  sterkte = 1,
): THREE.MeshStandardMaterial {
  // No zee goes into userData here, so groundFor leaves out the sea for this material.
  const mat = new THREE.MeshStandardMaterial(opties);
  const kop = `${PLEK}\nuniform sampler2D uDetail;\nuniform float uSterk;\n${VLAKKEN}${WEIDE}`;
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, { uDetail: { value: detail }, uSterk: { value: sterkte } });
    s.vertexShader = metPlek(s.vertexShader);
    s.fragmentShader = metStukken(s.fragmentShader, {
      common: kop,
      color_fragment: DETAIL_KLEUR,
      roughnessmap_fragment: 'roughnessFactor = clamp(roughnessFactor + gRuw, 0.4, 1.0);',
      normal_fragment_maps: 'normal = normalize(normal + (viewMatrix * vec4(gRelief, 0.0)).xyz);',
    });
  };
  // One key is enough: texture and strength are uniforms, and the shader text doesn't depend on
  // them.
  mat.customProgramCacheKey = () => 'grond-detail';
  return deelMateriaal(mat);
}

/** Channel of the foliage picture and its width on a tree (m). */
const LOOF = { naald: ['r', '0.9'], blad: ['g', '1.3'] } as const;

/**
 * loof projects the picture along the three axes and weighs them with gW, which the colour piece
 * must set before the first call.
 */
const loofKop = /* glsl */ `
${PLEK}
uniform sampler2D uLoof;
uniform vec3 uGem;
vec3 gW;
float gNabij, gBast;
vec3 loof(vec3 p) {
  return texture2D(uLoof, p.zy).rgb * gW.x + texture2D(uLoof, p.xy).rgb * gW.z +
    texture2D(uLoof, p.xz).rgb * gW.y;
}
`;

/** Shader pieces for one kind of foliage. */
function loofStukken(soort: 'naald' | 'blad'): Record<string, string> {
  // Both are strings that are pasted into GLSL. A width needs its decimal point, as GLSL ES
  // doesn't turn whole numbers into floats by itself.
  const [kanaal, maat] = LOOF[soort];
  // The inner brackets make a shifted place such as vPlek + vec3(0.03, 0.0, 0.0) move first and be
  // divided afterwards.
  const lees = (plek: string) => `loof((${plek}) / ${maat}).${kanaal}`;
  // Bark is told from leaves by the vertex colour: gBast is 0 while red is no more than green and
  // 1 from 0.05 above it. A new tree colour must respect that. Bark reads the blue channel with
  // the height squeezed to a quarter, which draws its pattern out lengthwise. Close by, the
  // brightness factor stays between 0.4 and 1.64.
  return {
    common: loofKop,
    color_fragment: /* glsl */ `
{
  vec3 w = pow(abs(normalize(vWNormaal)), vec3(3.0));
  gW = w / (w.x + w.y + w.z);
  gBast = smoothstep(0.0, 0.05, diffuseColor.r - diffuseColor.g);
  gNabij = 1.0 - smoothstep(30.0, 220.0, distance(vPlek, cameraPosition));
  float v = mix(${lees('vPlek')} / uGem.${kanaal},
    loof(vPlek * vec3(1.0, 0.25, 1.0) / 0.7).b / uGem.b, gBast);
  diffuseColor.rgb *= mix(1.0, clamp(v, 0.25, 1.8), 0.8 * gNabij);
}`,
    normal_fragment_maps: /* glsl */ `
if (gNabij > 0.01 && gBast < 0.99) {
  vec3 duw = ${lees('vPlek')} - vec3(${lees('vPlek + vec3(0.03, 0.0, 0.0)')},
    ${lees('vPlek + vec3(0.0, 0.03, 0.0)')}, ${lees('vPlek + vec3(0.0, 0.0, 0.03)')});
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

let loofKaart: THREE.Texture | undefined;

/** Needles or leaves with bark under them, for trees and bushes. */
export function maakLoofMat(soort: 'naald' | 'blad'): THREE.MeshStandardMaterial {
  // Needles, leaves and bark sit in separate channels of one picture, so both kinds share this
  // texture.
  loofKaart ??= laadPlaatje(PBR_TEX.loof.k, PBR_TEX.loof.gem);
  const uniforms = { uLoof: { value: loofKaart }, uGem: { value: vec(PBR_TEX.loof.gem) } };
  const mat = new THREE.MeshStandardMaterial({
    vertexColors: true,
    side: THREE.DoubleSide,
    roughness: 0.82,
    metalness: 0,
  });
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = metPlek(s.vertexShader);
    s.fragmentShader = metStukken(s.fragmentShader, loofStukken(soort));
  };
  // The two kinds differ in channel and width inside the shader text, so each needs its own
  // program.
  mat.customProgramCacheKey = () => `loof-${soort}`;
  return deelMateriaal(mat);
}

const NATUUR_MAT = new Map<string, THREE.MeshStandardMaterial>();

/** The material of a shape's nature tag; null for none, and on the lower quality levels. */
export function natuurMat(soort: MeshData['_mat']): THREE.MeshStandardMaterial | null {
  // The quality is checked before the map, so a material made earlier is not handed out after the
  // level drops; it stays in the map for when the level rises again.
  if (!soort || !natuurAan()) return null;
  let mat = NATUUR_MAT.get(soort);
  if (!mat) {
    mat =
      soort === 'rots'
        ? maakPbrGrond(
            { vertexColors: true, side: THREE.DoubleSide, roughness: 0.9, metalness: 0 },
            null,
            'rots',
          )
        : maakLoofMat(soort);
    NATUUR_MAT.set(soort, mat);
  }
  return mat;
}
