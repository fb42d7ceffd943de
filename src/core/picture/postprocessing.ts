/**
 * The last touch on "ultra": a soft glow around what is brighter than white, a sharper picture that
 * blurs toward its edges at speed, and darker corners. The scene is drawn as on the canvas, colour
 * curve and all, so that both levels show the same colours.
 */
import * as THREE from 'three';
import { EffectComposer } from 'three/addons/postprocessing/EffectComposer.js';
import { RenderPass } from 'three/addons/postprocessing/RenderPass.js';
import { ShaderPass } from 'three/addons/postprocessing/ShaderPass.js';
import { UnrealBloomPass } from 'three/addons/postprocessing/UnrealBloomPass.js';
import { guarded } from '../base/guard';
import { clamp } from '../base/math';
import type { Engine } from './engine';

const SAMPLES = 4;
/** Only what is brighter than white glows. */
const BLOOM = { strength: 0.24, radius: 0.35, threshold: 1.02 };

const GRAAD_SHADER = {
  uniforms: {
    tDiffuse: { value: null },
    /** 0..1: strength of the speed blur */
    snel: { value: 0 },
    vignet: { value: 0.32 },
    /** one pixel, as a share of the picture */
    px: { value: new THREE.Vector2(1 / 1920, 1 / 1080) },
    scherp: { value: 0.35 },
  },
  vertexShader: /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`,
  fragmentShader: /* glsl */ `
uniform sampler2D tDiffuse;
uniform float snel, vignet, scherp;
uniform vec2 px;
varying vec2 vUv;
vec3 beeld(vec2 p) { return min(texture2D(tDiffuse, p).rgb, 1.0); }
void main() {
  vec2 d = vUv - 0.5;
  float r = length(d);
  vec3 c = beeld(vUv);
  vec3 naast = beeld(vUv + vec2(px.x, 0.0)) + beeld(vUv - vec2(px.x, 0.0)) +
    beeld(vUv + vec2(0.0, px.y)) + beeld(vUv - vec2(0.0, px.y));
  c = clamp(c + (4.0 * c - naast) * scherp * 0.25, 0.0, 1.0);
  float s = snel * smoothstep(0.22, 0.75, r) * 0.028;
  if (s > 0.0005) {
    for (int i = 1; i <= 6; i++) c += beeld(vUv - d * s * float(i));
    c /= 7.0;
  }
  gl_FragColor = vec4(c * (1.0 - vignet * smoothstep(0.35, 0.95, r)), 1.0);
}`,
};

/**
 * Lets a target receive what the canvas would: colour curve and screen colours, by the renderer's
 * mark for headsets. It takes the same shader programs.
 */
export function likeCanvas(target: THREE.RenderTarget): void {
  Object.assign(target, { isXRRenderTarget: true });
  target.texture.colorSpace = THREE.SRGBColorSpace;
}

interface Chain {
  composer: EffectComposer;
  graad: ShaderPass;
}

let chain: Chain | null = null;

function makeChain({ renderer, scene, camera }: Engine): Chain {
  const size = renderer.getSize(new THREE.Vector2());
  const ratio = renderer.getPixelRatio();
  const target = new THREE.WebGLRenderTarget(
    Math.round(size.x * ratio),
    Math.round(size.y * ratio),
    { type: THREE.HalfFloatType, samples: SAMPLES },
  );
  const composer = new EffectComposer(renderer, target);
  likeCanvas(composer.renderTarget1);
  likeCanvas(composer.renderTarget2);
  const graad = new ShaderPass(GRAAD_SHADER);
  composer.addPass(new RenderPass(scene, camera));
  composer.addPass(new UnrealBloomPass(size, BLOOM.strength, BLOOM.radius, BLOOM.threshold));
  composer.addPass(graad);
  composer.setPixelRatio(ratio);
  composer.setSize(size.x, size.y);
  return { composer, graad };
}

/** Switches the last touch on or off. When it can't be made, the engine draws to the canvas. */
export function zetGloed(e: Engine, on: boolean): void {
  if (on && chain) return;
  if (chain) {
    for (const pass of chain.composer.passes) pass.dispose();
    chain.composer.dispose();
    chain = null;
  }
  if (on) chain = guarded('glow', () => makeChain(e)) ?? null;
  e.composer = chain?.composer ?? null;
}

/** Keeps the speed blur current; `pace` is the speed as a share of the car's highest. */
export function feedSpeedBlur(e: Engine, pace: number, boost: boolean): void {
  if (!chain) return;
  const { snel, px } = chain.graad.uniforms;
  const target = Math.min(1, 0.7 * clamp((pace - 0.55) / 0.6, 0, 1) + (boost ? 0.35 : 0));
  snel.value += (target - snel.value) * 0.08;
  const { width, height } = e.renderer.domElement;
  px.value.set(1 / (width || 1920), 1 / (height || 1080));
}
