/** The material of a car's skin: finishes, liveries, glass and trim in one draw. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { cleanMud, MUD, MUD_FRAGMENT, MUD_VERTEX } from './mud';
import { insertShader, PAINT_FRAGMENT, PAINT_VERTEX, PLAIN_LIGHT } from './paintshader';

interface Finish {
  /** its number in the shader */
  nr: number;
  rough: number;
  metal: number;
  varnish: number;
  varnishRoughness: number;
  /** flakes of metal under the clear coat */
  flakes?: true;
}

const FINISH_INST: Readonly<Record<string, Finish>> = {
  glans: { nr: 0, rough: 0.34, metal: 0.22, varnish: 0.65, varnishRoughness: 0.12 },
  metallic: { nr: 1, rough: 0.3, metal: 0.38, varnish: 1, varnishRoughness: 0.06, flakes: true },
  mat: { nr: 2, rough: 0.7, metal: 0.08, varnish: 0, varnishRoughness: 0.5 },
  parelmoer: { nr: 3, rough: 0.24, metal: 0.45, varnish: 1, varnishRoughness: 0.04, flakes: true },
  chroom: { nr: 4, rough: 0.07, metal: 1, varnish: 0.4, varnishRoughness: 0.05 },
  kameleon: { nr: 5, rough: 0.22, metal: 0.6, varnish: 1, varnishRoughness: 0.04, flakes: true },
};

/** The order is that of the shader's branches; 0 is none. */
const LIVERIES = ['geen', 'racestrepen', 'zijstreep', 'tweekleur', 'carbonkap', 'sponsor'];

export interface PaintChoice {
  finish: string;
  env: THREE.Texture | null;
  /** strength of the reflections */
  sterkte?: number;
  /** polished on every quality level: one car in a show room can have it */
  polished?: boolean;
  livery: string;
  liveryKleur: string;
  bodyColour: string;
  /** lit by the short light of the lower levels, which knows one sun and the sky */
  plain?: boolean;
}

const paintUniforms = () => ({
  uFinish: { value: 0 },
  uRough: { value: 0 },
  uMetal: { value: 0 },
  uFlakes: { value: 0 },
  /** factor on the light from all around, and on the paint's colour */
  uSurround: { value: 1 },
  uDark: { value: 1 },
  /** 0..1, how brightly the brake lamps shine */
  uBrake: { value: 0.12 },
  uGlass: { value: new THREE.Vector3(0.012, 0.016, 0.024) },
  uGlassR: { value: 1 },
  /** share of the light that the varnish over dark paint mirrors, seen straight on */
  uCoat: { value: 0.04 },
  /** of the plain light: strength of the varnish, and of the sky in it */
  uVarnish: { value: 0 },
  uSky: { value: 1 },
  /** colour of the outline that glows at night */
  uGlow: { value: new THREE.Color() },
  uLivery: { value: 0 },
  uLiveryColour: { value: new THREE.Color() },
  uBodyColour: { value: new THREE.Color() },
  /** corners of the box in which liveries are measured */
  uBbMin: { value: new THREE.Vector3() },
  uBbMax: { value: new THREE.Vector3() },
});

/** What a car's look decides between, by type in the shader. */
const CHOICES = [
  ['int', 'uFinish'],
  ['float', 'uFlakes'],
  ['int', 'uLivery'],
] as const;

/**
 * The skin of a whole car in one draw: paint with its finish and livery, glass, carbon, grille,
 * chrome and lamps, told apart by the paint mask of the body. Copies share these settings.
 */
export class PaintMaterial extends THREE.MeshPhysicalMaterial {
  lak = paintUniforms();
  mud = cleanMud();
  plain = false;

  override onBeforeCompile(shader: THREE.WebGLProgramParametersWithUniforms): void {
    Object.assign(shader.uniforms, this.lak, this.mud);
    const source = this.plain ? lightPlainly(shader.fragmentShader) : shader.fragmentShader;
    // What is put in last comes first: the mud lies over the paint.
    const muddy = this.defines?.[MUD] !== undefined;
    const vertex = muddy ? insertShader(shader.vertexShader, MUD_VERTEX) : shader.vertexShader;
    shader.vertexShader = insertShader(vertex, PAINT_VERTEX);
    const below = muddy ? insertShader(source, this.fitting(MUD_FRAGMENT)) : source;
    const fragment = insertShader(below, this.fitting(PAINT_FRAGMENT));
    shader.fragmentShader = this.plain ? this.settle(fragment) : fragment;
  }

  /** The short light has no place for what changes the long one. */
  private fitting(pieces: Readonly<Record<string, string>>): Readonly<Record<string, string>> {
    if (!this.plain) return pieces;
    const { lights_physical_fragment: _, aomap_fragment: __, ...others } = pieces;
    return others;
  }

  /** Lets mud lie on it; before it is drawn first. Windows are wiped now and then. */
  getsMuddy(): void {
    this.defines = { ...this.defines, [MUD]: '(1.0 - 0.65 * glasDeel)' };
  }

  /** Lets its outline glow in a colour; before it is drawn first. */
  glows(colour: THREE.ColorRepresentation): void {
    this.defines = { ...this.defines, GLOED: '' };
    this.lak.uGlow.value.set(colour);
  }

  /**
   * One program for every car, whatever its finish. On the lower levels one for each look: every
   * pixel would pay for all finishes and liveries there are.
   */
  override customProgramCacheKey(): string {
    if (!this.plain) return 'autolak';
    return `autolak ${CHOICES.map(([, name]) => this.lak[name].value).join(' ')}`;
  }

  /** The shader's text with the car's own look for good in place of what could be any. */
  private settle(text: string): string {
    let out = text;
    for (const [type, name] of CHOICES) {
      const { value } = this.lak[name];
      out = out.replace(`uniform ${type} ${name};`, `const ${type} ${name} = ${type}(${value});`);
    }
    return out;
  }

  override copy(source: this): this {
    super.copy(source);
    this.lak = source.lak;
    this.mud = source.mud;
    this.plain = source.plain;
    return this;
  }
}

const LIGHT_LINES = /#include <lights_physical_fragment>[\s\S]*#include <aomap_fragment>/;

/** A physical material's shader with the short light in place of its own. */
function lightPlainly(source: string): string {
  if (!LIGHT_LINES.test(source)) throw new Error("no light in the car paint's shader");
  return source.replace(LIGHT_LINES, PLAIN_LIGHT);
}

/** The paint of one car. */
export function maakLakMateriaal(k: PaintChoice): PaintMaterial {
  const f = ownValue(FINISH_INST, k.finish) ?? FINISH_INST.glans;
  const fine = k.polished || kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
  const polished = fine && f !== FINISH_INST.mat;
  const strength = k.sterkte ?? 0.8;
  const m = new PaintMaterial({
    vertexColors: true,
    // Bodies are closed; along a crest the far side would shine through as a row of dark dots.
    side: THREE.FrontSide,
    // What isn't paint keeps these two.
    roughness: 0.45,
    metalness: 0.15,
    clearcoat: Math.max(f.varnish, polished ? 0.95 : 0.01),
    clearcoatRoughness: polished ? Math.min(f.varnishRoughness, 0.035) : f.varnishRoughness,
    envMap: k.env,
    envMapIntensity: polished ? Math.max(strength * 1.3, 0.9) : strength,
  });
  const { lak } = m;
  if (k.plain) {
    m.plain = true;
    m.clearcoat = 0;
    lak.uVarnish.value = Math.max(f.varnish, 0.01);
    if (kwaliteit() === 'laag') m.envMap = null;
  }
  lak.uFinish.value = f.nr;
  lak.uRough.value = f.rough;
  lak.uMetal.value = f.metal;
  lak.uFlakes.value = fine && f.flakes ? 1 : 0;
  lak.uLivery.value = Math.max(0, LIVERIES.indexOf(k.livery));
  lak.uLiveryColour.value.set(k.liveryKleur);
  lak.uBodyColour.value.set(k.bodyColour);
  return m;
}
