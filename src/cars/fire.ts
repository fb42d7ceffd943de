/**
 * The fire around the devil car: flames along its flanks, over the wheels highest, and a wall of them
 * behind it. All are drawn at once, facing the eye, and lean back as the car moves.
 */
import * as THREE from 'three';
import { rng } from '../core/base/noise';
import { canvasTex } from '../core/shapes/canvas';
import { shareMaterial } from '../core/shapes/release';
import { FIRE } from './wheels/wheellod';

/** Pictures of a flame, side by side, and the size of each (px): small, so that their edges are soft. */
const PICTURES = 3;
const SIZE = { w: 48, h: 96 };

/** One picture: five tongues, the middle one highest, on a bed of embers. */
function tongues(ctx: CanvasRenderingContext2D, r: () => number): void {
  const { w: W, h: H } = SIZE;
  ctx.globalCompositeOperation = 'lighter';
  for (let k = 0; k < 5; k++) {
    const u = (k + 0.5) / 5;
    const x = W * (0.18 + 0.64 * u) + (r() - 0.5) * 3;
    // For the middle tongue, u = 0.5, this gives 76 to 93 px of the 96; for the outermost ones,
    // 0.4 away from it, 53 to 59.
    const high = H * (0.42 + 0.5 * (1 - 1.6 * Math.abs(u - 0.5)) * (0.75 + 0.35 * r()));
    const b = W * (0.09 + 0.04 * r());
    const bend = (r() - 0.5) * 13;
    const top = H - 4 - high;
    const g = ctx.createLinearGradient(0, H, 0, top);
    g.addColorStop(0, 'rgba(255,255,255,0.75)');
    g.addColorStop(0.5, 'rgba(255,255,255,0.6)');
    g.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = g;
    ctx.beginPath();
    ctx.moveTo(x - b, H);
    ctx.bezierCurveTo(
      x - 1.4 * b,
      H - 0.35 * high,
      x + bend - 0.7 * b,
      top + 0.35 * high,
      x + 1.3 * bend,
      top,
    );
    ctx.bezierCurveTo(x + bend + 0.6 * b, top + 0.4 * high, x + 1.3 * b, H - 0.3 * high, x + b, H);
    ctx.fill();
  }
  const bed = ctx.createRadialGradient(W / 2, H - 8, 1, W / 2, H - 8, 0.5 * W);
  bed.addColorStop(0, 'rgba(255,255,255,0.7)');
  bed.addColorStop(1, 'rgba(255,255,255,0)');
  ctx.fillStyle = bed;
  ctx.fillRect(0, 0, W, H);
  // Nothing may end at the edge of the picture.
  ctx.globalCompositeOperation = 'destination-in';
  // What is already drawn keeps its share of this gradient's alpha: full in the middle, fading to
  // nothing over the outer fifth on each side.
  const side = ctx.createLinearGradient(0, 0, W, 0);
  for (const [place, alpha] of [
    [0, 0],
    [0.2, 1],
    [0.8, 1],
    [1, 0],
  ])
    side.addColorStop(place, `rgba(0,0,0,${alpha})`);
  ctx.fillStyle = side;
  ctx.fillRect(0, 0, W, H);
}

let picture: THREE.Texture | undefined;

/** The flames of the devil car, side by side; what else burns in its mode may use them. */
function gkVuurTex(): THREE.Texture {
  picture ??= canvasTex(PICTURES * SIZE.w, SIZE.h, (ctx) => {
    for (let n = 0; n < PICTURES; n++) {
      // Restoring undoes the shift, the clip and the drawing mode that tongues leaves behind. The
      // clip is essential: 'destination-in' also clears what lies outside the new shape, which
      // would wipe the pictures drawn before.
      ctx.save();
      ctx.translate(n * SIZE.w, 0);
      ctx.beginPath();
      ctx.rect(0, 0, SIZE.w, SIZE.h);
      ctx.clip();
      tongues(ctx, rng(7 + 31 * n));
      ctx.restore();
    }
  });
  return picture;
}

/**
 * Each instance is one flat quad: plek holds its foot and phase, maat its width, height and
 * picture number. The corners are added to the foot in view space, so the quad faces the eye. Its
 * upward direction is the car's, bent back by wind; seen nearly end-on that becomes too short to
 * use, and the blend turns to the screen's up. The flicker f stays between 0.52 and 1.16.
 */
const VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
uniform float tijd;
uniform float wind;
attribute vec4 plek;
attribute vec3 maat;
varying vec2 vKaart;
varying float vNr;
varying float vFase;
void main() {
  float ph = plek.w;
  float f = 0.84 + 0.16 * sin(8.0 * tijd + ph) + 0.1 * sin(19.0 * tijd + 1.7 * ph)
    + 0.06 * sin(37.0 * tijd + 3.1 * ph);
  vec4 mv = modelViewMatrix * vec4(plek.xyz, 1.0);
  // The flame stands up in the car's frame and leans away from where it drives.
  vec2 op = (modelViewMatrix * vec4(0.0, 1.0, -wind, 0.0)).xy;
  float lang = length(op);
  op = normalize(mix(vec2(0.0, 1.0), op / max(lang, 0.001), smoothstep(0.1, 0.4, lang)));
  vec2 opzij = vec2(op.y, -op.x);
  float hoog = maat.y * f * (1.0 + 0.35 * wind);
  mv.xy += opzij * position.x * maat.x * (0.9 + 0.12 * f) + op * position.y * hoog;
  gl_Position = projectionMatrix * mv;
  #include <logdepthbuf_vertex>
  vKaart = vec2(position.x + 0.5, position.y);
  vNr = maat.z;
  vFase = ph;
}`;

/**
 * Only the alpha of the picture counts; the colour follows from heet, from dark red to pale
 * yellow. The sideways wobble grows with y, so the foot stands still, and x outside the picture is
 * discarded, or a neighbouring flame would show. Colour is multiplied by dekking after the colour
 * conversion, as the blending in makeMaterial expects.
 */
const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D vlam;
uniform float tijd;
varying vec2 vKaart;
varying float vNr;
varying float vFase;
void main() {
  #include <logdepthbuf_fragment>
  float y = vKaart.y;
  float x = vKaart.x + y * (0.11 * sin(5.0 * y - 9.0 * tijd + vFase)
    + 0.05 * sin(13.0 * y - 21.0 * tijd + 2.0 * vFase));
  if (x < 0.01 || x > 0.99) discard;
  float a = texture2D(vlam, vec2((floor(vNr + 0.5) + x) / ${PICTURES}.0, y)).a;
  // Holes run upwards through it.
  a *= 0.8 + 0.35 * sin(11.0 * x + vFase) * sin(9.0 * y - 14.0 * tijd + 3.0 * vFase);
  float heet = a * (1.3 - 0.9 * y) * (0.45 + 0.55 * smoothstep(0.04, 0.34, y));
  vec3 c = mix(vec3(0.5, 0.02, 0.0), vec3(1.0, 0.2, 0.01), smoothstep(0.05, 0.4, heet));
  c = mix(c, vec3(1.0, 0.52, 0.07), smoothstep(0.35, 0.75, heet));
  c = mix(c, vec3(1.0, 0.85, 0.42), smoothstep(0.75, 1.1, heet));
  // Round at its foot.
  float opzij = 2.0 * vKaart.x - 1.0;
  float dekking = clamp(1.25 * a, 0.0, 1.0) * smoothstep(0.0, 0.2, y - 0.16 * opzij * opzij);
  if (dekking < 0.01) discard;
  gl_FragColor = vec4(c, 1.0);
  #include <colorspace_fragment>
  // By day a flame that only added light would be white.
  gl_FragColor = vec4(gl_FragColor.rgb * dekking, 0.55 * dekking);
}`;

/**
 * The shader's colour is added in full while the background is dimmed by its alpha, at most 0.55,
 * so at least 0.45 of it remains. Depth is not written, so flames don't cut holes in one another.
 */
function makeMaterial(): THREE.ShaderMaterial {
  return shareMaterial(
    new THREE.ShaderMaterial({
      uniforms: { vlam: { value: gkVuurTex() }, tijd: { value: 0 }, wind: { value: 0 } },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      depthWrite: false,
      toneMapped: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      blending: THREE.CustomBlending,
      blendSrc: THREE.OneFactor,
      blendDst: THREE.OneMinusSrcAlphaFactor,
    }),
  );
}

let material: THREE.ShaderMaterial | undefined;

/** Places and sizes of the flames around a body: x, y, z, phase, width, height. */
function flames({ min, max }: THREE.Box3): number[][] {
  const h = max.y - min.y;
  const L = max.z - min.z;
  const y = min.y - 0.1 * h;
  const r = rng(868);
  const out: number[][] = [];
  let phase = 0;
  // A bell: 1 at its centre, about 0.37 at 0.12 to either side. It makes high about 1.12 for the
  // flames at u = 1/6, and leaves it near 0.75 at u = 0.5.
  const arch = (u: number, at: number): number => Math.exp(-(((u - at) / 0.12) ** 2));
  for (let i = 0; i < 7; i++) {
    const u = i / 6;
    const high = 0.75 + 0.45 * Math.max(arch(u, 0.22), arch(u, 0.78));
    for (const side of [-1, 1]) {
      const tall = h * high * 0.9 * (0.85 + 0.3 * r());
      // Uses max.x for both sides, so the body must be centred on x = 0. The order matters: gkVuur
      // sends the first four to plek and the last two to maat.
      out.push([side * 1.04 * max.x, y, min.z + L * (0.04 + 0.92 * u), phase, 0.8 * h, tall]);
      phase += 1.3;
    }
  }
  for (const u of [-0.45, 0, 0.45]) {
    const tall = h * (1.05 + 0.5 * (1 - Math.abs(u)));
    out.push([u * max.x, y, min.z - 0.12 * h, phase, 0.85 * h, tall]);
    phase += 2.1;
  }
  for (const side of [-1, 1]) {
    out.push([side * 0.5 * max.x, y, max.z + 0.04 * h, phase, 0.6 * h, 0.5 * h]);
    phase += 1.7;
  }
  return out;
}

/** Speed at which the flames lean by half a right angle (m/s), and the most they lean. */
const LEANS = { at: 34, most: 1.3 };

/**
 * Scratch shared by all fires; its value is used only within one call.
 */
const here = new THREE.Vector3();

/** Sets a body on fire. */
export function gkVuur(body: THREE.Mesh): void {
  const shape: THREE.BufferGeometry = body.geometry;
  if (!shape.boundingBox) shape.computeBoundingBox();
  if (!shape.boundingBox) return;
  const all = flames(shape.boundingBox);
  const geo = new THREE.InstancedBufferGeometry();
  const corners = [-0.5, 0, 0, 0.5, 0, 0, 0.5, 1, 0, -0.5, 1, 0];
  geo.setAttribute('position', new THREE.Float32BufferAttribute(corners, 3));
  geo.setIndex([0, 1, 2, 0, 2, 3]);
  const places = all.flatMap((flame) => flame.slice(0, 4));
  const sizes = all.flatMap(([, , , , w, h], k) => [w, h, k % PICTURES]);
  geo.setAttribute('plek', new THREE.InstancedBufferAttribute(new Float32Array(places), 4));
  geo.setAttribute('maat', new THREE.InstancedBufferAttribute(new Float32Array(sizes), 3));
  geo.instanceCount = all.length;
  // Set by hand, because the positions describe just one unit quad and not where the instances
  // stand. The extra half leaves room for flames that rise above the body, or they could vanish at
  // the edge of view.
  geo.boundingSphere = shape.boundingBox.getBoundingSphere(new THREE.Sphere());
  geo.boundingSphere.radius *= 1.5;

  material ??= makeMaterial();
  const { uniforms } = material;
  const fire = new THREE.Mesh(geo, material);
  fire.name = FIRE;
  fire.renderOrder = 5;
  const last = new THREE.Vector3();
  let seen = 0;
  let wind = 0;
  let fresh = true;
  fire.onBeforeRender = () => {
    const now = performance.now() / 1000;
    const dt = now - seen;
    // A fire may be drawn more than once in a frame; so short a gap would give a useless speed, so
    // place and time are left as they were.
    if (dt > 0.004) {
      here.setFromMatrixPosition(fire.matrixWorld);
      // Only its second picture tells how fast a fire moves that comes into view.
      if (dt >= 0.5) fresh = true;
      else {
        const leans = Math.min(LEANS.most, here.distanceTo(last) / dt / LEANS.at);
        // Closes a tenth of the gap per frame at 60 a second; when fresh it jumps to the value at
        // once.
        wind += (leans - wind) * (fresh ? 1 : Math.min(1, 6 * dt));
        fresh = false;
      }
      last.copy(here);
      seen = now;
    }
    // Kept below 1000, as a large number would lose its fine steps in the shader's floats.
    uniforms.tijd.value = now % 1000;
    uniforms.wind.value = wind;
    // Fires share one material, and three.js may skip the upload for a second object with the same
    // material; without this it could take the wind of the one before.
    fire.material.uniformsNeedUpdate = true;
  };
  body.add(fire);
}
