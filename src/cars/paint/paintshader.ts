/**
 * What the car paint adds to the renderer's physical material, by the line it stands behind.
 * Positions are in the body's own frame: x across, y up, z forward (m).
 */

/** Adds each piece after the line of the renderer's own shader that it names. */
export function insertShader(source: string, pieces: Readonly<Record<string, string>>): string {
  // Holds the text as it grows. Each name is looked up in the result of the insertions before it,
  // not in the bare source, so a piece may itself bring in an include line that a later entry
  // attaches to.
  let out = source;
  // Where a piece ends up is decided by the include lines in the source, not by the order of the
  // record: `opaque_fragment` may be listed first and still lands late in the shader. The order of
  // entries counts only when one piece contains the include line that another one names.
  for (const [na, piece] of Object.entries(pieces)) {
    // The match is literal, down to the single space and the angle brackets: `common` looks for
    // `#include <common>`. So the source must still have its includes unexpanded; once the
    // renderer has filled them in, no name can be found.
    const line = `#include <${na}>`;
    // Without this check `replace` would hand back the text unchanged and the piece would vanish
    // without a word. The damage would then show elsewhere: if the `color_fragment` piece were
    // dropped, `glasDeel` and `scheer` would be undeclared in the pieces that use them, and the
    // shader would not compile.
    if (!out.includes(line)) throw new Error(`no ${na} in the car paint's shader`);
    // The include line is put back in front of the piece, so the renderer's chunk runs first and
    // the piece can adjust what it has set, such as `roughnessFactor`. With a string as pattern
    // only the first occurrence is replaced. In the replacement a dollar sign is special: `$&`
    // would insert the matched line and `$$` a single dollar, so keep such pairs out of the GLSL.
    out = out.replace(line, `${line}\n${piece}`);
  }
  // Reached only when each name was found; an empty record gives the source back as it came.
  return out;
}

/**
 * Both shaders include this one text, because a varying must have the same name and type on either
 * side. The surfaces travel as separate weights, since a code would be blended across a triangle:
 * halfway between glass (1) and grille (3) it would read 2, which is carbon, whereas the weights
 * give half glass and half grille. `vSoort` is full with four, so chrome has its own float.
 * `vPlek` and `vRichting` are left untransformed, which makes weave, mesh and livery stick to the
 * body when the car moves. Blending shortens `vRichting`, so it is normalized before use.
 */
const VARYINGS = /* glsl */ `
varying float vLak;
// glass, carbon, grille, lamp
varying vec4 vSoort;
varying float vChroom;
varying vec3 vPlek;
varying vec3 vRichting;
`;

/**
 * `lak` and `soort` are the attributes that `voegLakMaskerToe` writes, and the limits here repeat
 * the numbers of `SURFACE`, so change both together. Each pair of steps is 1 within half a unit of
 * its code: a `soort` of 2 passes 1.5 and stays under 2.5, giving (0, 1, 0, 0). Code 0, which
 * painted vertices have too, leaves all the weights at zero. Chrome has no upper limit, so a new
 * code above 5 would also count as chrome.
 */
export const PAINT_VERTEX: Readonly<Record<string, string>> = {
  common: /* glsl */ `
attribute float lak;
attribute float soort;
${VARYINGS}`,
  begin_vertex: /* glsl */ `
vLak = lak;
vSoort = vec4(
  step(0.5, soort) * step(soort, 1.5),
  step(1.5, soort) * step(soort, 2.5),
  step(2.5, soort) * step(soort, 3.5),
  step(3.5, soort) * step(soort, 4.5));
vChroom = step(4.5, soort);
vPlek = position;
vRichting = normal;
`,
};

/** Liveries: shares of the livery colour, with edges that are soft by one pixel. */
const LIVERY = /* glsl */ `
float vanaf(float v, float grens) {
  float w = max(fwidth(v), 1e-5);
  return smoothstep(grens - 0.5 * w, grens + 0.5 * w, v);
}
float tussen(float v, float a, float b) { return vanaf(v, a) * (1.0 - vanaf(v, b)); }

float liveryDeel(vec3 q, vec3 n) {
  float qx = abs(q.x - 0.5) * 2.0;
  float nx = abs(n.x);
  if (uLivery == 1) return tussen(qx, 0.09, 0.29) * vanaf(n.y, 0.35);
  if (uLivery == 2) {
    return vanaf(nx, 0.6) * tussen(q.z, 0.06, 0.94)
      * max(tussen(q.y, 0.36, 0.43), tussen(q.y, 0.47, 0.505));
  }
  if (uLivery == 3) return vanaf(q.y, 0.57);
  if (uLivery == 4) return vanaf(n.y, 0.45) * vanaf(q.z, 0.66) * (1.0 - vanaf(q.y, 0.8));
  float paneel = vanaf(nx, 0.6) * tussen(q.y, 0.24, 0.6) * vanaf(q.z, 0.06)
    * (1.0 - vanaf(q.z + 0.9 * (q.y - 0.24), 0.6));
  return max(paneel, vanaf(n.y, 0.35) * (1.0 - vanaf(qx, 0.07)));
}
`;

/** Paint gets less of the sky than there is; chrome, which shows nothing else, all of it. */
const CHROME_LIGHT = 'float chroomLicht = mix(1.0, 1.0 / uSky, vChroom);';

/**
 * The pieces lean on each other: `color_fragment` declares `glasDeel`, `carbonDeel` and `scheer`
 * for the later ones, and `common` holds the functions. Livery places are shares of the bounding
 * box: on a body 2 m wide, livery 1 paints two stripes from 0.09 to 0.29 m either side of the
 * middle, where the surface faces up. A red lamp behind the middle goes from 0.45 to 1.2 as
 * `uBrake` goes from 0 to 1. `uSky` must not be zero, as chrome divides by it. The last test is a
 * negation because a comparison with NaN is false; a plain `>=` would let NaN through.
 */
export const PAINT_FRAGMENT: Readonly<Record<string, string>> = {
  common: /* glsl */ `
uniform int uFinish;
uniform float uRough;
uniform float uMetal;
uniform float uFlakes;
uniform float uSurround;
uniform float uDark;
uniform float uBrake;
uniform vec3 uGlass;
uniform float uGlassR;
uniform float uVarnish;
uniform float uSky;
uniform float uCoat;
uniform int uLivery;
uniform vec3 uLiveryColour;
uniform vec3 uBodyColour;
uniform vec3 uGlow;
uniform vec3 uBbMin;
uniform vec3 uBbMax;
${VARYINGS}
${LIVERY}
// Carbon: twill of 11 mm threads, of which only the mean is left from afar.
vec3 weefsel(vec3 p) {
  vec2 w = 90.0 * vec2(p.x + p.z, p.y - p.z);
  vec2 draad = floor(w);
  float keper = step(1.5, mod(draad.x + draad.y, 4.0));
  float bolling = sin(PI * fract(mix(w.x, w.y, keper)));
  vec3 kleur = mix(vec3(0.006), vec3(0.032, 0.034, 0.04), keper) * (0.4 + 0.8 * bolling);
  return mix(kleur, vec3(0.016), smoothstep(0.4, 1.2, length(fwidth(w))));
}

// What polished metal makes of the world around it: bright sky down to a sharp horizon, a dark line
// of land below it, and the ground coming up lighter.
float spiegelbeeld(vec3 n) {
  float op = transformDirectionByInverseViewMatrix(reflect(-normalize(vViewPosition), n), viewMatrix).y;
  return mix(0.55, 0.1, smoothstep(-0.6, -0.02, op)) + 1.4 * smoothstep(-0.015, 0.06, op);
}

// Turns a colour about the axis of the greys.
vec3 draaiTint(vec3 c, float a) {
  const vec3 k = vec3(0.57735);
  return c * cos(a) + cross(k, c) * sin(a) + k * dot(k, c) * (1.0 - cos(a));
}
`,

  color_fragment: /* glsl */ `
float glasDeel = vSoort.x;
float carbonDeel = vSoort.y;
diffuseColor.rgb *= mix(1.0, uDark, vLak);
// Never below zero by rounding: its powers would be no numbers.
float scheer = max(0.0, 1.0 - abs(dot(normalize(vNormal), normalize(vViewPosition))));

if (uFinish == 5) {
  vec3 gedraaid = max(draaiTint(diffuseColor.rgb, 0.4 + 3.4 * scheer), 0.0) * 1.15;
  diffuseColor.rgb = mix(
    diffuseColor.rgb, gedraaid, 0.9 * vLak * smoothstep(0.08, 0.9, scheer));
} else if (uFinish == 4) {
  diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.95), 0.75 * vLak);
} else if (uFinish == 3) {
  vec3 parel = diffuseColor.rgb * 0.92 + vec3(0.2, 0.05, 0.3) * scheer * scheer + 0.008;
  diffuseColor.rgb = mix(diffuseColor.rgb, parel, vLak);
} else if (uFinish == 1) {
  // Flakes lie flat: bright when looked at straight on, dark along the surface.
  diffuseColor.rgb *= mix(1.0, mix(1.15, 0.6, smoothstep(0.1, 0.85, scheer)), vLak);
}

vec3 carbon = weefsel(vPlek);
diffuseColor.rgb = mix(diffuseColor.rgb, carbon, carbonDeel);
diffuseColor.rgb = mix(diffuseColor.rgb, uGlass, glasDeel);

vec2 raat = vec2(1.1547 * vPlek.x, vPlek.y + 0.25 * vPlek.z) * 34.0;
raat.y += 0.5 * mod(floor(raat.x), 2.0);
vec2 cel = abs(fract(raat) - 0.5);
float spijl = smoothstep(0.36, 0.46, max(1.15 * cel.x, cel.y));
diffuseColor.rgb = mix(
  diffuseColor.rgb, mix(vec3(0.004), vec3(0.075, 0.078, 0.085), spijl), vSoort.z);

if (uLivery > 0) {
  vec3 kleur = uLiveryColour;
  if (uLivery == 4) {
    kleur = 1.4 * carbon;
  }
  vec3 q = (vPlek - uBbMin) / max(uBbMax - uBbMin, vec3(0.001));
  // The lighter and darker places of the paint stay visible.
  float schaduw = dot(diffuseColor.rgb, vec3(1.0)) / max(0.05, dot(uBodyColour, vec3(1.0)));
  diffuseColor.rgb = mix(
    diffuseColor.rgb,
    kleur * clamp(schaduw, 0.3, 1.3),
    step(0.5, vLak) * liveryDeel(q, normalize(vRichting)));
}
`,

  roughnessmap_fragment: /* glsl */ `
roughnessFactor = mix(roughnessFactor, uRough, vLak);
roughnessFactor = mix(roughnessFactor, 0.03, glasDeel);
roughnessFactor = mix(roughnessFactor, 0.28, carbonDeel);
roughnessFactor = mix(roughnessFactor, 0.55, vSoort.z);
roughnessFactor = mix(roughnessFactor, 0.12, vChroom);
`,

  metalnessmap_fragment: /* glsl */ `
metalnessFactor = mix(metalnessFactor, uMetal, vLak);
metalnessFactor = mix(metalnessFactor, 0.0, max(glasDeel, carbonDeel));
metalnessFactor = mix(metalnessFactor, 1.0, vChroom);
`,

  // Flakes of pigment, each tilted its own way. Farther off they are drawn larger, so that one is
  // never smaller than a pixel, and beyond 14 m not at all.
  normal_fragment_maps: /* glsl */ `
if (uFlakes > 0.5) {
  float pixel = 260.0 * length(fwidth(vPlek));
  vec3 schilfer = floor(vPlek * 520.0 / exp2(floor(log2(max(pixel, 1.0)) + 0.5)));
  float h = fract(sin(dot(schilfer, vec3(12.9898, 78.233, 37.719))) * 43758.5453);
  vec3 scheef = fract(h * vec3(13.1, 71.7, 37.3)) - 0.5;
  float zicht = 1.0 - smoothstep(4.0, 14.0, length(vViewPosition));
  float aan = step(0.6, h) * step(0.5, vLak) * zicht;
  normal = normalize(normal + 0.22 * aan * scheef);
}
`,

  emissivemap_fragment: /* glsl */ `
// Coloured lamps shine less, or they would bleach; the red ones on the tail tell of braking.
float bleek = min(1.0, min(diffuseColor.g, diffuseColor.b) / max(diffuseColor.r, 0.01));
float remLamp = step(vPlek.z, 0.0) * step(diffuseColor.g, 0.4);
vec3 lampLicht = mix(
  mix(0.4, 1.0, bleek) * diffuseColor.rgb, vec3(1.0, 0.035, 0.03) * (0.45 + 0.75 * uBrake), remLamp);
totalEmissiveRadiance += vSoort.w * lampLicht;
diffuseColor.rgb *= 1.0 - 0.8 * vSoort.w;
#ifdef GLOED
// Seen edge-on the body shines like a tube of neon; seen straight on it keeps its own colours.
// Hardly any paint shines through: orange below blue light would be white.
vec3 neon = mix(vColor.rgb, uGlow, 0.9) * 1.5 + 0.03;
diffuseColor.rgb *= 1.0 - 0.9 * pow(scheer, 1.6);
totalEmissiveRadiance += 0.8 * pow(scheer, 3.2) * neon;
#endif
`,

  lights_physical_fragment: /* glsl */ `
// Dark paint shows what stands around it; a bright colour would only fade.
material.clearcoatF0 = vec3(mix(uCoat, 0.04, smoothstep(0.02, 0.2, dot(diffuseColor.rgb, vec3(0.2126, 0.7152, 0.0722)))));
material.clearcoat = mix(material.clearcoat * vLak, 1.0, glasDeel);
material.clearcoat = mix(material.clearcoat, 0.6, carbonDeel);
material.clearcoat *= mix(1.0, uGlassR, glasDeel);
material.clearcoatRoughness = mix(material.clearcoatRoughness, 0.045, max(glasDeel, carbonDeel));
`,

  aomap_fragment: /* glsl */ `
${CHROME_LIGHT}
reflectedLight.indirectDiffuse *= uSurround;
reflectedLight.indirectSpecular *= mix(1.0, uGlassR, glasDeel) * (1.0 - 0.6 * carbonDeel) * chroomLicht;
reflectedLight.directSpecular *= mix(1.0, 0.4 + 0.6 * uGlassR, glasDeel);
if (uFinish == 4) reflectedLight.indirectSpecular *= mix(1.0, spiegelbeeld(normal), vLak);
`,

  opaque_fragment: /* glsl */ `
// Where the normals around a point cancel out there is no light to compute. One such pixel would make
// a black block in every softened picture of the car.
if (!(dot(gl_FragColor.rgb, vec3(1.0)) < 1e4)) gl_FragColor.rgb = vec3(0.0);
`,
};

/**
 * The light on the paint of the lower levels, in place of the renderer's own: one reading of the sky
 * and one highlight of the sun serve both the paint and the varnish over it.
 */
export const PLAIN_LIGHT = /* glsl */ `
vec3 kijk = normalize(vViewPosition);
float vlakte = saturate(dot(normal, kijk));
float vernis = clamp(mix(uVarnish * vLak, uGlassR, glasDeel) + 0.6 * carbonDeel, 0.0, 1.0);
#ifdef MODDER
  vernis *= 1.0 - 0.8 * modder;
#endif
float terug = 0.04 + 0.96 * pow(1.0 - vlakte, 5.0);
vec3 metaal = mix(vec3(0.04), diffuseColor.rgb, metalnessFactor);
vec3 mat = diffuseColor.rgb * (1.0 - metalnessFactor) * (1.0 - vernis * terug);
${CHROME_LIGHT}
vec3 rondom = ambientLightColor;
#if NUM_HEMI_LIGHTS > 0
  rondom += getHemisphereLightIrradiance(hemisphereLights[0], normal);
#endif
reflectedLight.indirectDiffuse = uSurround * RECIPROCAL_PI * rondom * mat;

#ifdef USE_ENVMAP
  vec3 lucht = getIBLRadiance(kijk, normal, mix(max(roughnessFactor, 0.1), 0.1, vernis));
#elif NUM_HEMI_LIGHTS > 0
  // A band of sky over a dark horizon, as paint shows it. Chrome has nothing else to show: it also
  // mirrors the ground.
  float hoog = dot(reflect(-kijk, normal), hemisphereLights[0].direction);
  vec3 lucht = uSky * RECIPROCAL_PI * mix(
    mix(0.3, 0.9, vChroom) * hemisphereLights[0].groundColor,
    hemisphereLights[0].skyColor * (1.5 - 0.5 * hoog), smoothstep(-0.06, 0.14, hoog));
#else
  vec3 lucht = vec3(0.0);
#endif
reflectedLight.indirectSpecular = lucht * mix(1.0, uGlassR, glasDeel) * chroomLicht *
  (metaal * (1.0 - 0.6 * roughnessFactor) + vernis * terug);
if (uFinish == 4) reflectedLight.indirectSpecular *= mix(1.0, spiegelbeeld(normal), vLak);

#if NUM_DIR_LIGHTS > 0
{
  vec3 zon = directionalLights[0].direction;
  float op = saturate(dot(normal, zon));
  vec3 licht = op * directionalLights[0].color;
#if defined(USE_SHADOWMAP) && NUM_DIR_LIGHT_SHADOWS > 0
  DirectionalLightShadow s = directionalLightShadows[0];
  if (receiveShadow && op > 0.0) licht *= getShadow(directionalShadowMap[0], s.shadowMapSize,
    s.shadowIntensity, s.shadowBias, s.shadowRadius, vDirectionalShadowCoord[0]);
#endif
  reflectedLight.directDiffuse = RECIPROCAL_PI * licht * mat;
  float half2 = pow2(saturate(dot(normal, normalize(kijk + zon))));
  float a = pow2(pow2(max(roughnessFactor, 0.2)));
  float b = 0.0004;
  float glans = a / pow2(half2 * (a - 1.0) + 1.0);
  float glansVernis = b / pow2(half2 * (b - 1.0) + 1.0);
  reflectedLight.directSpecular =
    0.25 * RECIPROCAL_PI * licht * (metaal * glans + 0.04 * vernis * min(glansVernis, 400.0));
}
#endif
`;
