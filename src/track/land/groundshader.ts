/** What the ground and foliage materials share: pieces of shader text. */

/** Place (m) and normal in the world, from the vertex to the pixel. */
export const WORLD_PLACE = /* glsl */ `
varying vec3 vPlek;
varying vec3 vWNormaal;
`;

/** A vertex shader of the renderer that passes them on. */
export const withWorldPlace = (vertexShader: string): string =>
  vertexShader.replace('#include <common>', `#include <common>\n${WORLD_PLACE}`).replace(
    '#include <project_vertex>',
    /* glsl */ `#include <project_vertex>
{
  vec4 plek = vec4(transformed, 1.0);
  vec3 naarBuiten = objectNormal;
#ifdef USE_INSTANCING
  plek = instanceMatrix * plek;
  naarBuiten = mat3(instanceMatrix) * naarBuiten;
#endif
  vPlek = (modelMatrix * plek).xyz;
  vWNormaal = mat3(modelMatrix) * naarBuiten;
}`,
  );

/**
 * How much of a surface is asphalt, grass and sand, told by its vertex colour: asphalt is grey and
 * not bright, grass is green, sand is warm but never as light as a painted line. `sneeuw` counts white
 * as grass, which then is snow.
 */
export const SURFACE_SHARES = /* glsl */ `
vec3 vlakken(vec3 c, float sneeuw) {
  float mx = max(c.r, max(c.g, c.b));
  float mn = min(c.r, min(c.g, c.b));
  float bont = (mx - mn) / (mx + 0.001);
  float asfalt = (1.0 - smoothstep(0.14, 0.3, bont)) * (1.0 - smoothstep(0.5, 0.72, mx));
  float gras = smoothstep(0.02, 0.1, c.g - 0.92 * max(c.r, c.b)) * smoothstep(0.1, 0.25, bont);
  gras = max(gras, sneeuw * smoothstep(0.5, 0.75, mn));
  float zand = smoothstep(0.04, 0.14, c.r - c.b) * step(1.08 * c.b, c.g) * smoothstep(0.2, 0.4, mx);
  return vec3(asfalt, gras, zand * smoothstep(0.1, 0.2, bont) * step(mn, 0.75));
}

`;

/**
 * Blotches of the detail texture that are larger than the land's triangles, read at their corners:
 * two sizes, one at an angle, so that the land shows no stripes.
 */
export const BLOTCHES = 'varying vec2 vBlotch;\n';

/** A vertex shader that passes on place, normal and large blotches; `detail` names their texture. */
export const withBlotches = (vertexShader: string, detail: string): string =>
  withPieces(withWorldPlace(vertexShader), {
    common: `${BLOTCHES}uniform sampler2D ${detail};`,
    fog_vertex: /* glsl */ `
vBlotch = vec2(textureLod(${detail}, vPlek.xz / 160.0, 4.0).a,
  textureLod(${detail}, mat2(0.8, -0.6, 0.6, 0.8) * vPlek.xz / 193.0, 4.0).a);`,
  });

/** Grass is darker than its vertex colour, with lush and dry patches; `vlek` tells them apart. */
export const MEADOW = /* glsl */ `
vec3 weide(vec3 c, float gras, float vlek) {
  vec3 sappig = c * vec3(0.55, 0.57, 0.6);
  vec3 droog = c * vec3(0.9, 0.77, 0.76);
  return mix(c, mix(sappig, droog, smoothstep(0.32, 0.72, vlek)), gras);
}
`;

/** Adds text behind the renderer's own pieces, by the name of each. */
export function withPieces(shader: string, pieces: Record<string, string>): string {
  let out = shader;
  for (const [name, text] of Object.entries(pieces)) {
    const place = `#include <${name}>`;
    out = out.replace(place, `${place}\n${text}`);
  }
  return out;
}
