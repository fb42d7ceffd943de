/**
 * The water of a canal: it mirrors the sky, and before its far quay the row of gabled houses there.
 * Nothing is drawn twice: the shader knows where the fronts stand and makes up the rest.
 */
import * as THREE from 'three';
import { mixc, type Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { withPieces } from '../../track/land/groundshader';
import { waveMap } from '../../track/land/water';
import type { Theme } from '../../track/model/types';
import { deepen } from '../../track/sky/sky';
import type { CityLayer } from '../base/mesh';
import type { Basin } from '../base/site';

/** Length of a piece (m). */
const PIECE = 100;
/** Distances travel to the shader as colours, in this unit (m). */
const UNIT = 100;

/**
 * The place is in world space because the fragment code subtracts cameraPosition from it; uv
 * carries metres laid down by layCanal, not picture coordinates.
 */
const VERTEX = /* glsl */ `
vPlace = (modelMatrix * vec4(transformed, 1.0)).xyz;
vCanal = uv;
`;

/**
 * Goes into both shaders, since a varying must be declared alike in each.
 */
const HEAD = /* glsl */ `
varying vec3 vPlace;
// along the canal, and across it from its middle (m)
varying vec2 vCanal;
`;

/**
 * chance gives the same number for the same house in every frame, so its height and colour hold
 * still; the offsets 3 and 7 keep its separate draws apart.
 */
const FRAGMENT_HEAD = /* glsl */ `
${HEAD}
uniform sampler2D uWave;
uniform float uTime;
uniform vec3 uLow, uHigh, uDeep, uLit;

// Width of a house (m), and how much taller the houses seem in the water than they are: seen from a
// car it would else hold nothing but their doors.
#define HOUSE 7.8
#define TALLER 6.0

vec2 ripples(vec2 p) { return texture2D(uWave, p).rg * 2.0 - 1.0; }
float chance(float n) { return fract(sin(n * 12.9898) * 43758.5453); }
`;

/**
 * Follows the mirrored ray to the plane of the fronts it heads for. With fronts 12 m from the
 * middle, a point at -3 and way.y 0.5, reach is (12 + 3) / 0.5 = 30 m; at r.y 0.1 that is 18 up
 * the stretched houses. Gables add 3.5 in the middle of a house down to 0.875 at its sides, and
 * above them the sky takes over. r.y is kept above 0, or waves could send the ray below the water.
 * Mirroring goes from 0.3 looking straight down to 0.92 at a grazing look.
 */
const COLOUR = /* glsl */ `
{
  vec3 look = vPlace - cameraPosition;
  float far = length(look);
  look /= far;
  vec2 p = vPlace.xz;
  vec2 wave = ripples(p / 23.0 + vec2(0.013, -0.009) * uTime) +
    ripples(p.yx / 71.0 - vec2(0.004, 0.006) * uTime);
  vec3 r = reflect(look, normalize(vec3(0.02 * wave.x, 1.0, 0.02 * wave.y)));
  r.y = max(r.y, 0.01);
  vec3 mirrored = mix(uLow, uHigh, smoothstep(0.05, 0.45, r.y + 0.06 * wave.x));

  // vColor: to the fronts on either side, and whether the canal runs along z.
  vec2 way = vColor.b > 0.5 ? r.zx : r.xz;
  float front = way.y > 0.0 ? vColor.r : -vColor.g;
  float reach = (front * ${UNIT.toFixed(1)} - vCanal.y) / way.y;
  float up = reach * r.y * TALLER;
  float u = (vCanal.x + reach * way.x) / HOUSE;
  float house = floor(u);
  float aside = abs(fract(u) - 0.5);
  // Stepped gables.
  float top = 12.0 + 4.0 * chance(house) + 3.5 * (1.0 - floor(aside * 8.0) / 4.0);
  vec3 brick = mix(vec3(0.2, 0.085, 0.055), vec3(0.09, 0.06, 0.055), chance(house + 7.0));
  if (chance(house + 3.0) > 0.78) brick = vec3(0.5, 0.45, 0.36);
  // Rows of windows with white frames.
  float frames = step(0.55, fract(3.0 * u)) * step(0.5, fract(up / 3.4));
  brick = mix(brick, vec3(0.34, 0.36, 0.37), 0.3 * frames * (1.0 - smoothstep(60.0, 160.0, far)));
  mirrored = mix(1.3 * brick * uLit, mirrored, smoothstep(top - 2.0, top + 3.0, up));

  float flat1 = 1.0 + look.y;
  float flat2 = flat1 * flat1;
  diffuseColor.rgb = mix(uDeep, mirrored, 0.3 + 0.62 * flat2 * flat2);
}
`;

/** Adds a stretch of canal whose houses stand so far behind its quays (m). */
export function layCanal(
  layer: CityLayer,
  { along, line, half, from, to }: Omit<Basin, 'side'>,
  y: number,
  behind: number,
): void {
  const x = along === 'x';
  const fronts = (half + behind) / UNIT;
  // Read back by COLOUR as vColor: a half of 8 and 4 behind it give 0.12, thus 12 m. Blue picks
  // which world axis runs along the canal.
  const colour: Vec3 = [fronts, fronts, x ? 0 : 1];
  const corner = (v: number, w: number): Vec3 => (x ? [v, y, line + w] : [line + w, y, v]);
  // From 0 to 250 this lays pieces of 100, 100 and 50; an empty stretch adds nothing.
  for (let v = from; v < to; v += PIECE) {
    const end = Math.min(v + PIECE, to);
    // Along the canal these are world coordinates, not counted from the piece's start, so the
    // mirrored houses run on unbroken across the joints.
    const at = [
      [v, -half],
      [end, -half],
      [end, half],
      [v, half],
    ] as const;
    const [a, b, c, d] = at.map(([u, w]) => corner(u, w));
    layer.at(a[0], a[2]).quad(a, b, c, d, [0, 1, 0], at, colour);
  }
}

/** The sky as it shows at two heights: a photo as it is, a painted one deepened. */
function mirroredSky({ skyBot, skyMid, skyTop, gfx2, regen }: Theme): [low: Vec3, high: Vec3] {
  // The second argument is the height at which the colour stands in the sky, near the ends of the
  // shader's blend from uLow to uHigh.
  const shown = (c: Vec3, up: number): Vec3 => (gfx2 || regen ? c : deepen(c, up));
  return [shown(mixc(skyBot, skyMid, 0.85), 0.15), shown(mixc(skyMid, skyTop, 0.75), 0.4)];
}

export function canalWater(theme: Theme): THREE.Material {
  const { ambTop, sunCol, sterren } = theme;
  const waves = waveMap();
  const [low, high] = mirroredSky(theme);
  const colour = (c: Vec3) => ({ value: new THREE.Color(...c) });
  // The sun's share in uLit falls from 0.5 to 0.1 as sterren goes from 0 to 1.
  const uniforms: Record<string, THREE.IUniform> = {
    uWave: { value: waves },
    uTime: { value: 0 },
    uLow: colour(low),
    uHigh: colour(high),
    uDeep: colour([0.03 * ambTop[0], 0.09 * ambTop[1], 0.085 * ambTop[2]]),
    uLit: colour(mixc(ambTop, sunCol, 0.5 - 0.4 * sterren)),
  };
  // Unlit, so daylight reaches the water only through the theme's colours in the uniforms. Without
  // vertexColors the shader would have no vColor to read the distances from.
  const mat = new THREE.MeshBasicMaterial({ vertexColors: true });
  mat.userData.water = uniforms;
  mat.onBeforeCompile = (s) => {
    // Hands over the same uniform objects, not copies, so the time written below reaches the
    // compiled shader.
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withPieces(s.vertexShader, { common: HEAD, project_vertex: VERTEX });
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: FRAGMENT_HEAD,
      color_fragment: COLOUR,
    });
  };
  // Themes differ only in uniforms, so all canal materials can share one program; shader text that
  // varied by theme would need a key that varies too.
  mat.customProgramCacheKey = () => 'canal water';
  // Disposing a material doesn't free its textures in three.js, so the wave map goes along here.
  mat.addEventListener('dispose', () => waves.dispose());
  decorAnim.push((t) => {
    uniforms.uTime.value = t;
  });
  return mat;
}
