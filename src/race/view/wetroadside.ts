/** Takes the picture of the roadside that a wet road mirrors: boards, nets, crowds, the first trees. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { type Engine, showFor } from '../../core/picture/engine';
import { likeCanvas } from '../../core/picture/postprocessing';
import type { PathSample } from '../../track/model/types';
import { ROADSIDE, roadside } from '../../track/sky/rain';
import { isNight } from '../../world/base/light';
import type { RaceState } from '../model/types';

/** Texels along the lap and up each side. */
const WIDE = 4096;
const HIGH = 64;
/**
 * Samples of the road that share one view: at least the first, and more where the road bends away
 * from a straight line by no more than this (m).
 */
const PIECE = [20, 75] as const;
const BEND = 2;
/** The page may breathe after so many of them. */
const REST = 6;
/** What stands from here to there beside the road's middle (m). */
const FROM = 7.4;
const TO = 30;

/** What is drawn is chosen from so far back (m): the picture is too coarse for more than plain shapes. */
const BACK = 190;

/** Parts of a world that lie on the ground, fly, or stand too far behind the roadside. */
const LAND = [
  ...['ground', 'horizon', 'road', 'edge lines', 'road marks', 'sea', 'tree line', 'woods'],
  ...['grass', 'crop fields', 'parrots', 'balloons', 'northern lights and snow'],
];

/** What the picture leaves out: sky, land, cars, and all that isn't part of the world. */
function leftOut(e: Engine): THREE.Object3D[] {
  const out: (THREE.Object3D | null)[] = [e.sky, e.sunSprite];
  for (const o of e.raceGroup.children) {
    const { part } = o.userData;
    if (!part || LAND.includes(part)) out.push(o);
  }
  return out.filter((o) => o !== null);
}

/** By night lit windows and signs are so much brighter than the screen can show. */
const LAMPS = 2;

/** Turns what the screen would show into light, so that lamps keep their strength when it blurs. */
const asLight = (shown: THREE.Texture, night: boolean): THREE.ShaderMaterial =>
  new THREE.ShaderMaterial({
    uniforms: { uShown: { value: shown }, uLamps: { value: night ? LAMPS : 0 } },
    vertexShader: 'void main() { gl_Position = vec4(position.xy, 0.0, 1.0); }',
    fragmentShader: /* glsl */ `
uniform sampler2D uShown;
uniform float uLamps;
void main() {
  vec4 c = texelFetch(uShown, ivec2(gl_FragCoord.xy), 0);
  float a = min(1.0, c.a);
  vec3 licht = pow(clamp(c.rgb / max(a, 0.01), 0.0, 1.0), vec3(2.2));
  float lamp = smoothstep(0.45, 0.9, max(licht.r, max(licht.g, licht.b)));
  gl_FragColor = vec4(0.85 * licht / (1.15 - licht) * (1.0 + uLamps * lamp) * a, a);
}`,
    depthTest: false,
    blending: THREE.NoBlending,
  });

function makeLight(renderer: THREE.WebGLRenderer, shown: THREE.Texture, night: boolean): void {
  light ??= new THREE.WebGLRenderTarget(WIDE, 2 * HIGH, {
    type: THREE.HalfFloatType,
    generateMipmaps: true,
    minFilter: THREE.LinearMipmapLinearFilter,
    wrapS: THREE.RepeatWrapping,
    depthBuffer: false,
  });
  const whole = new THREE.Mesh(new THREE.PlaneGeometry(2, 2), asLight(shown, night));
  whole.frustumCulled = false;
  renderer.setRenderTarget(light);
  renderer.render(whole, new THREE.Camera());
  renderer.setRenderTarget(null);
  whole.geometry.dispose();
  whole.material.dispose();
}

/** Where the view that begins at a sample ends. */
function pieceEnd(samples: readonly PathSample[], from: number): number {
  const a = samples[from];
  const last = samples.length - 1;
  let end = Math.min(last, from + PIECE[0]);
  for (let to = end + 1; to <= Math.min(last, from + PIECE[1]); to++) {
    const b = samples[to];
    const long = Math.hypot(b.x - a.x, b.z - a.z);
    const bends = ({ x, y, z }: PathSample, k: number): boolean =>
      Math.abs((x - a.x) * (b.z - a.z) - (z - a.z) * (b.x - a.x)) > BEND * long ||
      Math.abs(y - a.y - ((b.y - a.y) * k) / (to - from)) > BEND;
    if (samples.slice(from, to).some(bends)) break;
    end = to;
  }
  return end;
}

/** Whether the wet road mirrors more than sky and lamps. */
export const mirrorsRoadside = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

/** The roadside as the screen would show it, and the same as light. */
let picture: THREE.WebGLRenderTarget | null = null;
let light: THREE.WebGLRenderTarget | null = null;

/** Frees what a lost card held. */
export function freeRoadside(): void {
  picture?.dispose();
  light?.dispose();
}

/** Views the lap from its middle, piece by piece to both sides. `pause` runs now and then. */
export async function takeRoadside(
  { path, theme }: RaceState,
  e: Engine,
  pause: () => Promise<void> = async () => {},
): Promise<void> {
  const { renderer, scene } = e;
  if (!picture) {
    picture = new THREE.WebGLRenderTarget(WIDE, 2 * HIGH, { type: THREE.HalfFloatType });
    likeCanvas(picture);
  }
  const target = picture;
  const { samples } = path;
  const camera = new THREE.OrthographicCamera();
  camera.near = FROM;
  camera.far = TO;
  const chooser = new THREE.OrthographicCamera();
  const hidden = leftOut(e);
  const shown = hidden.filter((o) => o.visible);
  const lap = roadside.uLap.value;
  const clear = renderer.getClearColor(new THREE.Color());
  const clearAlpha = renderer.getClearAlpha();
  const { autoClear } = renderer;
  const { autoUpdate } = renderer.shadowMap;

  const view = (from: number, to: number, side: 0 | 1): void => {
    const a = samples[from];
    const b = samples[to];
    const long = Math.hypot(b.x - a.x, b.z - a.z);
    const way = side ? 1 : -1;
    const [rx, rz] = [(a.right[0] + b.right[0]) * way, (a.right[2] + b.right[2]) * way];
    camera.position.set((a.x + b.x) / 2, (a.y + b.y) / 2, (a.z + b.z) / 2);
    // Upright over the road, also where it climbs.
    const climb = (b.y - a.y) / long ** 2;
    camera.up.set((a.x - b.x) * climb, 1, (a.z - b.z) * climb);
    camera.lookAt(camera.position.x + rx, camera.position.y, camera.position.z + rz);
    camera.left = -long / 2;
    camera.right = long / 2;
    camera.bottom = 0;
    camera.top = ROADSIDE.high;
    camera.updateProjectionMatrix();
    camera.updateMatrixWorld();
    chooser.copy(camera).translateZ(BACK);
    chooser.near += BACK;
    chooser.far += BACK;
    chooser.updateProjectionMatrix();
    // On the driver's right the lap runs from right to left.
    const x0 = Math.round((WIDE * at) / lap);
    const x1 = Math.max(x0 + 1, Math.round((WIDE * (at + long)) / lap));
    target.viewport.set(side ? x0 : WIDE - x1, side * HIGH, x1 - x0, HIGH);
    target.scissor.copy(target.viewport);
    showFor(e, chooser);
    for (const o of hidden) o.visible = false;
    renderer.setRenderTarget(target);
    renderer.render(scene, camera);
  };

  let at = 0;
  target.scissorTest = true;
  let rest = REST;
  for (let from = 0; from < samples.length - 1; ) {
    const to = pieceEnd(samples, from);
    renderer.setClearColor(0, 0);
    renderer.autoClear = true;
    renderer.shadowMap.autoUpdate = false;
    try {
      view(from, to, 0);
      view(from, to, 1);
    } finally {
      renderer.setRenderTarget(null);
      renderer.setClearColor(clear, clearAlpha);
      renderer.autoClear = autoClear;
      renderer.shadowMap.autoUpdate = autoUpdate;
      for (const o of shown) o.visible = true;
    }
    at += Math.hypot(samples[to].x - samples[from].x, samples[to].z - samples[from].z);
    from = to;
    if (--rest > 0) continue;
    rest = REST;
    await pause();
  }
  makeLight(renderer, target.texture, isNight(theme));
  roadside.uRoadside.value = light?.texture ?? null;
}
