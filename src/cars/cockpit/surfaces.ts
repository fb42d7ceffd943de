/**
 * What interiors are made of. All of it is one material, so that a whole interior is drawn at once:
 * each corner tells its colour, its weave, how it shines, and how much it glows by itself.
 */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { insertShader } from '../paint/paintshader';

/** The weaves, each a layer of one texture, with how often they repeat in a unit of the shape. */
const WEAVES = [
  'plain',
  'carbon',
  'cloth',
  'quilted',
  'perforated',
  'brushed',
  'panel',
  'mirror',
] as const;
type Weave = (typeof WEAVES)[number];
const REPEATS: Readonly<Record<Weave, number>> = {
  plain: 1,
  carbon: 10,
  cloth: 6,
  quilted: 3,
  perforated: 4,
  brushed: 2,
  panel: 1,
  mirror: 1,
};
/** Side of each picture (px). */
const SIZE = 256;

export interface CockpitSurface {
  colour: string;
  weave: Weave;
  repeats: number;
  rough: number;
  metal: number;
  /** its own light, as a share of its colour; below 0 for what lies outside and has less */
  glow: number;
}

const surface = (
  colour: string,
  rough: number,
  {
    weave = 'plain',
    metal = 0,
    glow = 0,
  }: Partial<Pick<CockpitSurface, 'weave' | 'metal' | 'glow'>> = {},
): CockpitSurface => ({ colour, weave, repeats: REPEATS[weave], rough, metal, glow });

/** The surfaces of an interior in a car of this colour. */
export const surfacesFor = (paint: string) => ({
  lak: surface(paint, 0.22, { metal: 0.15, glow: -0.32 }),
  lakMat: surface(paint, 0.6, { metal: 0.1 }),
  streep: surface('#f4f4f2', 0.22, { glow: -0.32 }),
  carbon: surface('#ffffff', 0.3, { weave: 'carbon', metal: 0.15 }),
  stof: surface('#b4b6be', 1, { weave: 'cloth' }),
  stofDonker: surface('#8f929b', 1, { weave: 'cloth' }),
  leer: surface('#ffffff', 0.6, { weave: 'quilted' }),
  leerGlad: surface('#7a3f20', 0.55),
  leerDash: surface('#d38a55', 0.58, { weave: 'cloth' }),
  leerZwart: surface('#ffffff', 0.6, { weave: 'perforated' }),
  stiksel: surface('#f2dcbc', 0.8),
  rubber: surface('#1c1e23', 0.75),
  metaal: surface('#c8ccd2', 0.25, { metal: 0.8 }),
  alu: surface('#b9bec8', 0.34, { weave: 'brushed', metal: 0.75 }),
  kooi: surface('#3a3e46', 0.4, { metal: 0.5 }),
  oranje: surface('#ff6600', 0.5),
  geel: surface('#ffc21a', 0.5),
  rood: surface('#c81e1e', 0.5, { metal: 0.1 }),
  /** the strips of light along dashboard and doors */
  sfeer: surface('#ffa25a', 1, { glow: 1.2 }),
  handschoen: surface('#343842', 0.7),
  handAccent: surface('#ff6600', 0.6),
  overall: surface('#86a4ee', 0.9, { weave: 'cloth' }),
  spiegel: surface('#ffffff', 0.15, { weave: 'mirror', glow: -0.4 }),
  paneel: surface('#ffffff', 0.6, { weave: 'panel', glow: 0.15 }),
  knop0: surface('#e23a2a', 0.4, { glow: 0.25 }),
  knop1: surface('#2a8ee2', 0.4, { glow: 0.25 }),
  knop2: surface('#f2c21b', 0.4, { glow: 0.25 }),
  knop3: surface('#27c262', 0.4, { glow: 0.25 }),
  knop4: surface('#ffffff', 0.4, { glow: 0.25 }),
});

export type Surfaces = ReturnType<typeof surfacesFor>;

/** The same shapes in carbon and cloth, under blue light. */
export function sporty(s: Surfaces): Surfaces {
  return {
    ...s,
    leer: s.stof,
    leerGlad: s.stof,
    leerDash: s.carbon,
    leerZwart: s.carbon,
    sfeer: { ...s.sfeer, colour: '#38c8ff' },
    stiksel: { ...s.stiksel, colour: '#ff6600' },
  };
}

type Ctx = CanvasRenderingContext2D;

/** Grey or brown noise: each pixel so much, and up to so much more on all colours. */
function noise(ctx: Ctx, [r, g, b]: readonly [number, number, number], more: number): void {
  const random = rng(7);
  const picture = ctx.getImageData(0, 0, SIZE, SIZE);
  for (let i = 0; i < picture.data.length; i += 4) {
    const n = Math.floor(more * random());
    picture.data.set([r + n, g + n, b + n, 255], i);
  }
  ctx.putImageData(picture, 0, 0);
}

const PAINTERS: Readonly<Record<Weave, (ctx: Ctx) => void>> = {
  plain(ctx) {
    ctx.fillStyle = '#fff';
    ctx.fillRect(0, 0, SIZE, SIZE);
  },
  carbon(ctx) {
    const step = SIZE / 8;
    for (let x = 0; x < 8; x++)
      for (let y = 0; y < 8; y++) {
        const across = ((x + y) >> 1) % 2 === 1;
        const [px, py] = [x * step, y * step];
        const g = ctx.createLinearGradient(
          px,
          py,
          across ? px + step : px,
          across ? py : py + step,
        );
        g.addColorStop(0, '#15171c');
        g.addColorStop(0.5, '#3a3f4a');
        g.addColorStop(1, '#121318');
        ctx.fillStyle = g;
        ctx.fillRect(px + 1, py + 1, step - 1, step - 1);
      }
  },
  cloth: (ctx) => noise(ctx, [72, 72, 76], 40),
  quilted(ctx) {
    noise(ctx, [128, 66, 34], 14);
    for (let i = -4; i <= 8; i++)
      for (const way of [SIZE, -SIZE]) {
        const line = (colour: string, width: number, dash: number[], off: number) => {
          ctx.strokeStyle = colour;
          ctx.lineWidth = width;
          ctx.setLineDash(dash);
          ctx.beginPath();
          ctx.moveTo(64 * i + off, 0);
          ctx.lineTo(64 * i + way + off, SIZE);
          ctx.stroke();
        };
        line('rgba(0,0,0,0.35)', 5, [], 0);
        line('rgba(255,228,190,0.75)', 1.4, [5, 4], 3);
      }
  },
  perforated(ctx) {
    noise(ctx, [44, 44, 48], 14);
    ctx.fillStyle = 'rgba(0,0,0,0.6)';
    for (let x = 8; x < SIZE; x += 16) for (let y = 8; y < SIZE; y += 16) ctx.fillRect(x, y, 4, 4);
  },
  brushed(ctx) {
    const random = rng(9);
    ctx.fillStyle = '#b9bec6';
    ctx.fillRect(0, 0, SIZE, SIZE);
    for (let y = 0; y < SIZE; y += 2) {
      const light = random() < 0.5 ? '255,255,255' : '40,45,55';
      ctx.fillStyle = `rgba(${light},${(0.18 * random()).toFixed(3)})`;
      ctx.fillRect(0, y, SIZE, 2);
    }
  },
  // The sky over the road behind: a look back would cost a second picture.
  mirror(ctx) {
    const g = ctx.createLinearGradient(0, 0, 0, SIZE);
    g.addColorStop(0, '#6f8fb0');
    g.addColorStop(0.5, '#c3cdd4');
    g.addColorStop(0.56, '#4a5346');
    g.addColorStop(0.62, '#3c3f44');
    g.addColorStop(1, '#24262a');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, SIZE, SIZE);
  },
  // Half as wide as it shows.
  panel(ctx) {
    ctx.fillStyle = '#1b1e24';
    ctx.fillRect(0, 0, SIZE, SIZE);
    ctx.scale(0.5, 1);
    ctx.strokeStyle = '#ff6600';
    ctx.lineWidth = 4;
    ctx.strokeRect(6, 6, 500, 244);
    ctx.fillStyle = '#e5e7eb';
    ctx.font = '700 22px "IBM Plex Mono", monospace';
    ctx.textAlign = 'center';
    for (const [i, text] of ['IGN', 'FUEL', 'FAN', 'LIGHTS', 'WIPE'].entries())
      ctx.fillText(text, 60 + 98 * i, 40);
    for (const [i, text] of ['START', 'PIT', 'ALS', 'MAP'].entries())
      ctx.fillText(text, 80 + 118 * i, 236);
  },
};

let weaves: THREE.DataArrayTexture | undefined;

/** Drawn once a page. */
function cockpitTexturen(): THREE.DataArrayTexture {
  if (weaves) return weaves;
  const bytes = 4 * SIZE * SIZE;
  const data = new Uint8Array(bytes * WEAVES.length);
  for (const [nr, name] of WEAVES.entries()) {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = SIZE;
    const ctx = canvas.getContext('2d', { willReadFrequently: true });
    if (!ctx) continue;
    // The first row of a layer is the lowest.
    ctx.setTransform(1, 0, 0, -1, 0, SIZE);
    PAINTERS[name](ctx);
    data.set(ctx.getImageData(0, 0, SIZE, SIZE).data, nr * bytes);
  }
  weaves = new THREE.DataArrayTexture(data, SIZE, SIZE, WEAVES.length);
  weaves.colorSpace = THREE.SRGBColorSpace;
  weaves.wrapS = weaves.wrapT = THREE.RepeatWrapping;
  weaves.magFilter = THREE.LinearFilter;
  weaves.minFilter = THREE.LinearMipmapLinearFilter;
  weaves.generateMipmaps = true;
  weaves.anisotropy = 4;
  weaves.needsUpdate = true;
  return weaves;
}

export const weaveNr = (weave: Weave): number => WEAVES.indexOf(weave);

/** Of the corners of an interior: weave, roughness, metalness and glow. */
export const SURFACE_NAME = 'surface';

const VERTEX = {
  common: `
attribute vec4 ${SURFACE_NAME};
varying vec4 vSurface;
varying vec2 vWeave;`,
  begin_vertex: `vSurface = ${SURFACE_NAME}; vWeave = uv;`,
};
const FRAGMENT = {
  common: `
precision highp sampler2DArray;
uniform sampler2DArray uWeaves;
uniform float uInside;
varying vec4 vSurface;
varying vec2 vWeave;`,
  color_fragment:
    'diffuseColor.rgb *= texture(uWeaves, vec3(vWeave, floor(vSurface.x + 0.5))).rgb;',
  roughnessmap_fragment: 'roughnessFactor = vSurface.y;',
  // Metal that has nothing to mirror would be black.
  metalnessmap_fragment: `
#ifdef USE_ENVMAP
metalnessFactor = vSurface.z;
#else
metalnessFactor = 0.3 * vSurface.z;
#endif`,
  emissivemap_fragment:
    'totalEmissiveRadiance += diffuseColor.rgb * max(uInside + vSurface.w, 0.0);',
};

/** How much an interior glows by itself, by day and in the dark: there is no lamp in it. */
const INSIDE = { day: 0.1, dark: 0.46 };

export class CabinMaterial extends THREE.MeshStandardMaterial {
  readonly inside = { value: INSIDE.day };

  constructor() {
    super({ vertexColors: true, side: THREE.DoubleSide, envMapIntensity: 0.8, fog: false });
  }

  set dark(dark: boolean) {
    this.inside.value = dark ? INSIDE.dark : INSIDE.day;
  }

  override onBeforeCompile(shader: THREE.WebGLProgramParametersWithUniforms): void {
    shader.uniforms.uWeaves = { value: cockpitTexturen() };
    shader.uniforms.uInside = this.inside;
    shader.vertexShader = insertShader(shader.vertexShader, VERTEX);
    shader.fragmentShader = insertShader(shader.fragmentShader, FRAGMENT);
  }

  override customProgramCacheKey(): string {
    return 'cabin';
  }
}
