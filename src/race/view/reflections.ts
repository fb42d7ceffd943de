/**
 * What paint, glass and rims mirror on the higher levels: the race's own surroundings, taken into a
 * cube around the player's car. Once on "hoog"; on "ultra" again and again while the car moves, one
 * face a frame.
 */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { mapFilter } from '../../core/picture/bakedmaps';
import { decorAnim, type Engine, moveDecor, showFor } from '../../core/picture/engine';
import { likeCanvas } from '../../core/picture/postprocessing';
import { brightenSky, skyGain } from '../../core/picture/reflection';
import { sampleAt } from '../../track/model/path';
import type { CarState, RaceState } from '../model/types';

/** Side of a face (px): that of the sky's own map, so that the materials keep their programs. */
const SIZE = 256;
const EYE_HEIGHT = 1.3;
const NEAR = 1.6;
const FAR = 4000;
/** Rest between two rounds on "ultra" (s). */
const PAUSE = 2.5;

interface Reflection {
  /** the surroundings as the canvas would show them */
  crt: THREE.WebGLCubeRenderTarget;
  cam: THREE.CubeCamera;
  /** the same as light */
  light: THREE.WebGLCubeRenderTarget;
  lightCam: THREE.CubeCamera;
  lightScene: THREE.Scene;
  /** what the paint mirrors */
  uit: THREE.WebGLRenderTarget | null;
  /** page time at which the next round may begin (s) */
  t: number;
  /** -1 rests, 0..5 the next face, 6 filters */
  fase: number;
}

let REFL: Reflection | null = null;

const cube = (): THREE.WebGLCubeRenderTarget =>
  new THREE.WebGLCubeRenderTarget(SIZE, { type: THREE.HalfFloatType, generateMipmaps: false });

/** A box around the eye that shows the captured cube as light: the screen's colours taken back. */
function lightBox(map: THREE.CubeTexture): THREE.Scene {
  const mat = new THREE.ShaderMaterial({
    uniforms: { uCube: { value: map } },
    vertexShader: /* glsl */ `
varying vec3 vWeg;
void main() {
  vWeg = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`,
    fragmentShader: /* glsl */ `
uniform samplerCube uCube;
varying vec3 vWeg;
void main() {
  vec3 c = textureCube(uCube, vWeg).rgb;
  gl_FragColor = vec4(pow(max(c, 0.0), vec3(2.2)), 1.0);
}`,
    side: THREE.BackSide,
    depthTest: false,
  });
  const scene = new THREE.Scene();
  scene.add(new THREE.Mesh(new THREE.BoxGeometry(4, 4, 4), mat));
  return scene;
}

function makeReflection({ renderer }: Engine): Reflection {
  const crt = cube();
  likeCanvas(crt);
  const light = cube();
  const cam = new THREE.CubeCamera(NEAR, FAR, crt);
  const lightCam = new THREE.CubeCamera(0.1, 10, light);
  for (const c of [cam, lightCam]) {
    c.coordinateSystem = renderer.coordinateSystem;
    c.updateCoordinateSystem();
  }
  const lightScene = lightBox(crt.texture);
  return { crt, cam, light, lightCam, lightScene, uit: null, t: 0, fase: -1 };
}

/** Where the surroundings were last taken from; null when none are mirrored. */
export const mirrorPlace = (): THREE.Vector3 | null => REFL?.cam.position.clone() ?? null;

/** Frees what a lost card held; the next capture draws into the same maps. */
export function freeReflection(): void {
  for (const map of [REFL?.crt, REFL?.light, REFL?.uit]) map?.dispose();
}

/** Gives back everything; the paint mirrors the sky again after the next change of theme. */
function dropReflection(): void {
  if (!REFL) return;
  const { crt, light, lightScene } = REFL;
  crt.dispose();
  light.dispose();
  lightScene.traverse((o) => {
    if (!(o instanceof THREE.Mesh)) return;
    o.geometry.dispose();
    o.material.dispose();
  });
  REFL = null;
}

const eyeOver = ({ x, y, z }: { x: number; y: number; z: number }): THREE.Vector3 =>
  new THREE.Vector3(x, y + EYE_HEIGHT, z);

/** Where the player will stand on the grid: the cars are put there with the first picture. */
const gridPlace = ({ cars, path }: RaceState): THREE.Vector3 =>
  eyeOver(sampleAt(path, cars[0]?.distance ?? 0));

/** Draws one face of the surroundings, without some of the cars. */
function drawFace(
  r: Reflection,
  { theme }: RaceState,
  e: Engine,
  face: number,
  without: readonly CarState[],
): void {
  const { renderer, scene, sky } = e;
  const hidden = [
    ...without.map(({ group }) => group),
    e.sunSprite,
    scene.getObjectByName('flare'),
  ].filter((o) => o?.visible);
  const skyAt = sky?.position.clone();
  const target = renderer.getRenderTarget();
  const { autoUpdate } = renderer.shadowMap;
  const camera = r.cam.children[face];
  if (!(camera instanceof THREE.Camera)) return;
  for (const o of hidden) if (o) o.visible = false;
  // After that: the cars' lamps and shadows are drawn by who looks which cars are there.
  showFor(e, camera);
  sky?.position.copy(r.cam.position);
  brightenSky(sky, skyGain(theme));
  renderer.shadowMap.autoUpdate = false;
  try {
    renderer.setRenderTarget(r.crt, face);
    renderer.clear();
    renderer.render(scene, camera);
  } finally {
    renderer.setRenderTarget(target);
    renderer.shadowMap.autoUpdate = autoUpdate;
    brightenSky(sky, 1);
    if (skyAt) sky?.position.copy(skyAt);
    for (const o of hidden) if (o) o.visible = true;
  }
}

/**
 * Puts a map in the place of another in every material of the scene. Open water has one of its own: far
 * out only the sky is mirrored, least of all the hills behind the car.
 */
function swapMaps(e: Engine, old: THREE.Texture | undefined, fresh: THREE.Texture): void {
  const swap = (m: THREE.Material): void => {
    if ('envMap' in m && m.envMap === old && old) m.envMap = fresh;
  };
  e.scene.traverse((o) => {
    const own: unknown = (o as Partial<THREE.Mesh>).material;
    for (const m of Array.isArray(own) ? own : [own]) if (m instanceof THREE.Material) swap(m);
  });
  swap(e.carMaterial);
}

/** Turns the six faces into what rough and smooth paint mirror. */
function filterFaces(r: Reflection, e: Engine): void {
  r.lightCam.update(e.renderer, r.lightScene);
  if (r.uit instanceof THREE.WebGLCubeRenderTarget) {
    mapFilter(e.renderer).fromCubemap(r.light.texture, r.uit);
    return;
  }
  r.uit = mapFilter(e.renderer).fromCubemap(r.light.texture);
  swapMaps(e, e.envRT?.texture, r.uit.texture);
  e._envOrigineel = e.envRT;
  e.envRT = r.uit;
}

const mirrors = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

function standAt({ cam }: Reflection, eye: THREE.Vector3): void {
  cam.position.copy(eye);
  cam.updateMatrixWorld(true);
}

/**
 * Takes the surroundings of a race that stands ready, as seen from a place; `pause` runs after each
 * face. Without the cars: they aren't in their places yet, and will soon have left them.
 */
export async function autoReflectie(
  race: RaceState,
  e: Engine,
  pause: () => Promise<void> = async () => {},
  eye = gridPlace(race),
): Promise<void> {
  if (!mirrors()) {
    dropReflection();
    return;
  }
  REFL ??= makeReflection(e);
  const r = REFL;
  // A new theme has released the last race's.
  if (e.envRT !== r.uit) r.uit = null;
  standAt(r, eye);
  // The show flies where it was built until it is first moved: around the grid.
  moveDecor();
  e.renderer.shadowMap.needsUpdate = true;
  for (let face = 0; face < 6; face++) {
    drawFace(r, race, e, face, race.cars);
    await pause();
  }
  filterFaces(r, e);
  r.fase = -1;
}

/** On "ultra": the next piece of the work. */
function reflStap(r: Reflection, race: RaceState, e: Engine): void {
  try {
    const [own] = race.cars;
    if (r.fase === 0 && own.group) standAt(r, eyeOver(own.group.position));
    if (r.fase < 6) drawFace(r, race, e, r.fase, [own]);
    else filterFaces(r, e);
    r.fase = r.fase < 6 ? r.fase + 1 : -1;
  } catch (fault) {
    r.fase = -1;
    throw fault;
  }
}

/** Keeps the mirror current while the race goes on; once a race. */
export function refreshReflection(race: RaceState, e: Engine): void {
  let begun = false;
  decorAnim.push(function mirror(t) {
    const r = REFL;
    if (!r || race.pauze || race.introT > 0) return;
    if (!begun) r.t = t + PAUSE;
    begun = true;
    if (r.fase < 0) {
      if (t < r.t) return;
      r.fase = 0;
    }
    reflStap(r, race, e);
    if (r.fase < 0) r.t = t + PAUSE;
  });
}
