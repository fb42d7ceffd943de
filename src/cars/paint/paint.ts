import * as THREE from 'three';
import { kwaliteit } from '../../core/quality';
import { eigen } from '../../core/storage';
import { LAK_FRAGMENT, LAK_VERTEX } from './paintshader';

interface Finish {
  /** its number in the shader */
  nr: number;
  ruw: number;
  metaal: number;
  vernis: number;
  vernisRuw: number;
  /** flakes of metal under the clear coat */
  schilfers?: true;
}

const FINISH_INST: Readonly<Record<string, Finish>> = {
  glans: { nr: 0, ruw: 0.34, metaal: 0.22, vernis: 0.65, vernisRuw: 0.12 },
  metallic: { nr: 1, ruw: 0.3, metaal: 0.38, vernis: 1, vernisRuw: 0.06, schilfers: true },
  mat: { nr: 2, ruw: 0.7, metaal: 0.08, vernis: 0, vernisRuw: 0.5 },
  parelmoer: { nr: 3, ruw: 0.24, metaal: 0.45, vernis: 1, vernisRuw: 0.04, schilfers: true },
  chroom: { nr: 4, ruw: 0.07, metaal: 1, vernis: 0.4, vernisRuw: 0.05 },
  kameleon: { nr: 5, ruw: 0.22, metaal: 0.6, vernis: 1, vernisRuw: 0.04, schilfers: true },
};

/** The order is that of the shader's branches; 0 is none. */
const LIVERIES = ['geen', 'racestrepen', 'zijstreep', 'tweekleur', 'carbonkap', 'sponsor'];

export interface LakKeuze {
  finish: string;
  env: THREE.Texture | null;
  /** strength of the reflections */
  sterkte?: number;
  livery: string;
  liveryKleur: string;
  bodyKleur: string;
}

const waarden = () => ({
  uFinish: { value: 0 },
  uRuw: { value: 0 },
  uMetaal: { value: 0 },
  uSchilfers: { value: 0 },
  /** factor on the light from all around, and on the paint's colour */
  uOmgeving: { value: 1 },
  uDonker: { value: 1 },
  /** 0..1, how brightly the brake lamps shine */
  uRem: { value: 0.12 },
  uGlas: { value: new THREE.Vector3(0.012, 0.016, 0.024) },
  uGlasR: { value: 1 },
  uLivery: { value: 0 },
  uLiveryKleur: { value: new THREE.Color() },
  uBodyKleur: { value: new THREE.Color() },
  /** corners of the box in which liveries are measured */
  uBbMin: { value: new THREE.Vector3() },
  uBbMax: { value: new THREE.Vector3() },
});

/**
 * The skin of a whole car in one draw: paint with its finish and livery, glass, carbon, grille,
 * chrome and lamps, told apart by the paint mask of the body. Copies share these settings.
 */
export class LakMateriaal extends THREE.MeshPhysicalMaterial {
  lak = waarden();

  override onBeforeCompile(shader: THREE.WebGLProgramParametersWithUniforms): void {
    Object.assign(shader.uniforms, this.lak);
    shader.vertexShader = voegIn(shader.vertexShader, LAK_VERTEX);
    shader.fragmentShader = voegIn(shader.fragmentShader, LAK_FRAGMENT);
  }

  /** One program for every car, whatever its finish. */
  override customProgramCacheKey(): string {
    return 'autolak';
  }

  override copy(bron: this): this {
    super.copy(bron);
    this.lak = bron.lak;
    return this;
  }
}

/** Adds each piece after the line of the renderer's own shader that it names. */
export function voegIn(bron: string, stukken: Readonly<Record<string, string>>): string {
  let uit = bron;
  for (const [na, stuk] of Object.entries(stukken)) {
    const regel = `#include <${na}>`;
    if (!uit.includes(regel)) throw new Error(`no ${na} in the car paint's shader`);
    uit = uit.replace(regel, `${regel}\n${stuk}`);
  }
  return uit;
}

/** The paint of one car. */
export function maakLakMateriaal(k: LakKeuze): LakMateriaal {
  const f = eigen(FINISH_INST, k.finish) ?? FINISH_INST.glans;
  const fijn = kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
  const gepoetst = fijn && f !== FINISH_INST.mat;
  const sterkte = k.sterkte ?? 0.8;
  const m = new LakMateriaal({
    vertexColors: true,
    // Bodies are closed; along a crest the far side would shine through as a row of dark dots.
    side: THREE.FrontSide,
    // What isn't paint keeps these two.
    roughness: 0.45,
    metalness: 0.15,
    clearcoat: Math.max(f.vernis, gepoetst ? 0.95 : 0.01),
    clearcoatRoughness: gepoetst ? Math.min(f.vernisRuw, 0.035) : f.vernisRuw,
    envMap: k.env,
    envMapIntensity: gepoetst ? Math.max(sterkte * 1.3, 0.9) : sterkte,
  });
  const { lak } = m;
  lak.uFinish.value = f.nr;
  lak.uRuw.value = f.ruw;
  lak.uMetaal.value = f.metaal;
  lak.uSchilfers.value = fijn && f.schilfers ? 1 : 0;
  lak.uLivery.value = Math.max(0, LIVERIES.indexOf(k.livery));
  lak.uLiveryKleur.value.set(k.liveryKleur);
  lak.uBodyKleur.value.set(k.bodyKleur);
  return m;
}
