/**
 * The finish of the game's own film on the high levels: the car sharp before a soft background, edges
 * that blur at speed, darker corners and a fine grain. The scene is drawn as on the canvas, colour
 * curve and all.
 */
import * as THREE from 'three';
import { addressValue } from '../../core/base/address';
import { reportFault } from '../../core/base/guard';
import { kwaliteit } from '../../core/base/quality';
import type { Engine } from '../../core/picture/engine';
import { likeCanvas } from '../../core/picture/postprocessing';
import { zbFrame } from './camera';
import type { Scene } from './scene';
import type { ShotName } from './state';

const SAMPLES = 4;
/** How far the sharp distance and the blur of speed go toward their aims in a picture. */
const FOLLOWS = { focus: 0.15, motion: 0.1 };
/** How soft the background is; 1 where nothing is told. */
const APERTURE: Partial<Record<ShotName, number>> = { kust: 0.3, held: 1.2, slot: 1.2 };
/** These blur with speed, in full from here on (m/s). */
const FAST: ReadonlySet<string> = new Set(['laag', 'voor', 'zij', 'achter', 'raket']);
const FULL_SPEED = 70;
/** Around the car nothing is blurred (m). */
const CAR = 3.2;

const VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}`;

const FRAGMENT = /* glsl */ `
uniform sampler2D uPicture, uDepth;
uniform float uNear, uFar, uLog, uFocus, uAperture, uAspect, uMotion, uTime;
uniform vec3 uCar;
uniform vec2 uSize;
varying vec2 vUv;

float away(vec2 p) {
  float d = texture2D(uDepth, p).r;
  if (uLog > 0.5) return exp2(d * log2(uFar + 1.0)) - 1.0;
  return 2.0 * uNear * uFar / (uFar + uNear - (2.0 * d - 1.0) * (uFar - uNear));
}
// 0 on the car and close around it
float besideCar(vec2 p) {
  if (uCar.z <= 0.0) return 1.0;
  vec2 d = p - uCar.xy;
  return smoothstep(0.75 * uCar.z, 1.25 * uCar.z, length(vec2(d.x * uAspect, d.y)));
}
float softness(float depth, vec2 p) {
  return clamp(abs(depth - uFocus) / (uFocus * 3.5 + 4.0), 0.0, 1.0) * besideCar(p);
}
void main() {
  float here = away(vUv);
  float reach = softness(here, vUv) * uAperture * uSize.y * 0.009;
  vec4 sum = vec4(texture2D(uPicture, vUv).rgb, 1.0);
  if (reach > 0.4) {
    for (int i = 0; i < 16; i++) {
      float k = float(i);
      float a = k * 2.39996;
      vec2 p = vUv + vec2(cos(a), sin(a)) * sqrt((k + 0.5) / 16.0) * reach / uSize;
      float there = away(p);
      // What stands sharp before it doesn't run into it.
      float weight = there < here - 0.5 ? softness(there, p) : 1.0;
      sum += vec4(texture2D(uPicture, p).rgb, 1.0) * weight;
    }
  }
  vec3 c = sum.rgb / sum.a;
  vec2 o = vUv - 0.5;
  if (uMotion > 0.001) {
    float edge = uMotion * smoothstep(0.08, 0.5, length(o)) * besideCar(vUv);
    for (int j = 1; j <= 6; j++) c += texture2D(uPicture, vUv - o * float(j) * 0.006 * edge).rgb;
    c /= 7.0;
  }
  float light = dot(c, vec3(0.299, 0.587, 0.114));
  c = mix(vec3(light), c, 1.06);
  c = (c - 0.5) * 1.04 + 0.5;
  c *= 1.0 - 0.5 * dot(o, o);
  vec2 grain = vUv * uSize + uTime;
  c += (fract(sin(dot(grain, vec2(12.9898, 78.233))) * 43758.5453) - 0.5) * 0.022;
  gl_FragColor = vec4(clamp(c, 0.0, 1.0), 1.0);
}`;

const gkFilmPostAan = (): boolean =>
  (kwaliteit() === 'hoog' || kwaliteit() === 'ultra') && addressValue('filmpost') !== '0';

const size = new THREE.Vector2();
const place = new THREE.Vector3();

function gkFilmPostMaak({ renderer }: Engine) {
  renderer.getDrawingBufferSize(size);
  const target = new THREE.WebGLRenderTarget(size.x, size.y, {
    type: THREE.HalfFloatType,
    samples: SAMPLES,
    depthTexture: new THREE.DepthTexture(size.x, size.y, THREE.UnsignedIntType),
  });
  likeCanvas(target);
  const pass = new THREE.ShaderMaterial({
    uniforms: {
      uPicture: { value: target.texture },
      uDepth: { value: target.depthTexture },
      uNear: { value: 0.3 },
      uFar: { value: 1000 },
      uLog: { value: renderer.capabilities.logarithmicDepthBuffer ? 1 : 0 },
      uFocus: { value: 8 },
      uAperture: { value: 1 },
      uCar: { value: new THREE.Vector3(0.5, 0.5, 0) },
      uAspect: { value: 1.78 },
      uMotion: { value: 0 },
      uTime: { value: 0 },
      uSize: { value: new THREE.Vector2(size.x, size.y) },
    },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    depthTest: false,
    depthWrite: false,
    toneMapped: false,
  });
  const screen = new THREE.Mesh(new THREE.PlaneGeometry(2, 2), pass);
  screen.frustumCulled = false;
  return { target, pass, screen };
}

/** Where the filmed car is in the picture, and how large a circle around it stays sharp. */
function findCar({ camera }: Engine, scene: Scene, out: THREE.Vector3): void {
  const { film, race, player } = scene;
  const car = film.shot === 'crash' && film.crashAuto ? film.crashAuto : player;
  const [x, y, z] = zbFrame(race, car).p;
  const away = place.set(x, y + 0.6, z).distanceTo(camera.position);
  place.project(camera);
  const seen = film.shot !== 'kust' && Math.abs(place.z) < 1;
  const high = Math.max(0.5, away * Math.tan((camera.fov * Math.PI) / 360));
  const grown = car.it?.schaal ?? 1;
  out.set(place.x / 2 + 0.5, place.y / 2 + 0.5, seen ? (0.5 * CAR * grown) / high : 0);
}

/**
 * Draws the film's pictures through it until what it returns is called. On the lower levels, and where
 * it can't be made, they stay as they are.
 */
export function finishFilm(e: Engine, scene: Scene): () => void {
  if (!gkFilmPostAan()) return () => {};
  const { renderer, camera } = e;
  const { target, pass, screen } = gkFilmPostMaak(e);
  const { uniforms: u } = pass;
  const own = e.composer;
  const free = (): void => {
    if (e.composer !== mine) return;
    e.composer = own;
    target.depthTexture?.dispose();
    target.dispose();
    pass.dispose();
    screen.geometry.dispose();
    // Whatever was resized meanwhile.
    e._lastW = 0;
  };
  const follow = (): void => {
    renderer.getDrawingBufferSize(size);
    if (target.width !== size.x || target.height !== size.y) target.setSize(size.x, size.y);
    u.uSize.value.copy(size);
    const { film, player } = scene;
    u.uFocus.value += (film.focus - u.uFocus.value) * FOLLOWS.focus;
    u.uNear.value = camera.near;
    u.uFar.value = camera.far;
    u.uAspect.value = camera.aspect;
    u.uAperture.value = (film.shot && APERTURE[film.shot]) || 0.9;
    const motion = FAST.has(film.shot) ? Math.min(1, player.speed / FULL_SPEED) : 0;
    u.uMotion.value += (motion - u.uMotion.value) * FOLLOWS.motion;
    u.uTime.value = (performance.now() % 10000) / 1000;
    findCar(e, scene, u.uCar.value);
  };
  const mine: NonNullable<Engine['composer']> = {
    render() {
      try {
        follow();
        renderer.setRenderTarget(target);
        renderer.render(e.scene, camera);
        renderer.setRenderTarget(null);
        renderer.render(screen, camera);
      } catch (fault) {
        reportFault('film finish', fault);
        renderer.setRenderTarget(null);
        free();
        renderer.render(e.scene, camera);
      }
    },
    setSize() {},
    setPixelRatio() {},
  };
  e.composer = mine;
  return free;
}
