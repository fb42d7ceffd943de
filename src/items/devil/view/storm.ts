/**
 * The weather of the devil mode: one low, boiling sky that lights up from within, embers that rain down,
 * bolts that strike beside the road, and fire wherever they hit. Made with the race, out of sight.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../../core/base/math';
import { rng } from '../../../core/base/noise';
import { kwaliteit } from '../../../core/base/quality';
import type { Engine } from '../../../core/picture/engine';
import { canvasTex } from '../../../core/shapes/canvas';
import { shakeCamera } from '../../../race/model/feedback';
import type { RaceState, TrackSpot } from '../../../race/model/types';
import { ROAD_HALF } from '../../../track/model/circuits';
import { itDz, itWp, newSpot } from '../../along';
import { itSchermFlits } from '../../events';
import { pictureNr } from '../../view/atlas';
import { itExplosie } from '../../view/effects';
import { itDeeltje, random } from '../../view/particles';
import { addSprite } from '../../view/sprites';
import { stage } from '../../view/stage';
import { DEVIL_EVENTS } from '../events';
import { devilFade } from '../run';

/** What there is of it on the lowest level and above: bolts, columns of fire, seconds between puffs. */
const GK_PLUS = {
  laag: { bouten: 2, vuurzuilen: 3, flames: 18, spoor: 0.06, regen: 220 },
  rest: { bouten: 3, vuurzuilen: 5, flames: 36, spoor: 0.03, regen: 500 },
};
/**
 * buildStorm asks this once for the counts of a whole race, while trail asks again at each puff.
 */
const gkPlusLaag = (): boolean => kwaliteit() === 'laag';

/** Strikes: the first one, and the time between two (s). */
const FIRST = 0.6;
const BETWEEN = [0.5, 1.9] as const;
/**
 * Shorter than the shortest gap in BETWEEN, so a bolt has gone dark before the next one strikes.
 */
const BOLT_TIME = 0.42;
const BOLT_HIGH = 170;
/** A strike nearer than this explodes (m). */
const EXPLODES = 140;
const COLUMN_TIME = 3.2;
/** Flames stand so far from the road's middle, and up to so far ahead (m). */
const FLAME_SIDE = ROAD_HALF + 5.2;
/**
 * A flame is set down within this stretch; burnAlong lets it leave by 10 m behind the car or 20 m
 * beyond the far end before it moves it.
 */
const FLAMES_AHEAD = [30, 250] as const;
/** Near flames are made of puffs, far ones of one picture (m). */
const NEAR = 110;

/**
 * Adding cameraPosition keeps the dome centred on the eye, so its radius of 60 m never shows. With
 * w in the place of z the depth is 1 after the division, the farthest there is.
 */
const SKY_VERTEX = /* glsl */ `
varying vec3 vWay;
void main() {
  vWay = position;
  // Behind everything that stands in the world, before everything in the sky.
  vec4 p = projectionMatrix * viewMatrix * vec4(position + cameraPosition, 1.0);
  gl_Position = p.xyww;
}`;
/**
 * The 0.16 keeps the division finite: p grows from 0 straight overhead to a length of 6.25 at the
 * horizon. The fog is mixed in after the tone and colour steps, so uFog has to arrive as a screen
 * colour already.
 */
const SKY_FRAGMENT = /* glsl */ `
uniform sampler2D uClouds;
uniform vec3 uFog, uBolt;
uniform float uTime, uFlash, uStrength;
varying vec3 vWay;
void main() {
  vec3 way = normalize(vWay);
  float up = max(way.y, 0.0);
  // Clouds on a low ceiling: near overhead, flat and far toward the horizon.
  vec2 p = way.xz / (up + 0.16);
  vec2 swirl = vec2(texture2D(uClouds, 0.11 * p + 0.004 * uTime).r, texture2D(uClouds, 0.13 * p.yx - 0.005 * uTime).r);
  float a = texture2D(uClouds, 0.21 * p + 0.35 * swirl + vec2(0.012, 0.0072) * uTime).r;
  float b = texture2D(uClouds, 0.52 * p - 0.3 * swirl - vec2(0.02, 0.012) * uTime).r;
  float cloud = smoothstep(0.18, 0.86, 0.62 * a + 0.42 * b);
  // Dark bellies with the glow of the fire in the gaps and along the horizon.
  vec3 c = mix(vec3(0.52, 0.075, 0.018), vec3(0.022, 0.009, 0.012), cloud);
  c += vec3(1.1, 0.2, 0.03) * pow(1.0 - up, 7.0) * (1.0 - 0.7 * cloud);
  // Lightning shines through them, most of all where it strikes.
  float near = pow(max(dot(normalize(vec3(way.x, 0.25, way.z)), uBolt), 0.0), 6.0);
  c += vec3(0.62, 0.5, 0.9) * uFlash * (0.25 + 1.6 * near) * (0.25 + 0.75 * cloud) * (0.4 + b);
  gl_FragColor = vec4(c, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(mix(uFog, gl_FragColor.rgb, smoothstep(0.0, 0.08, way.y)), uStrength);
}`;

/**
 * The wrap is taken relative to the eye and then undone, so an ember holds its own path in the
 * world while the car drives through, and jumps only at the border of the box. That box reaches 70
 * m to each side, 30 m down and 40 m up. Embers closer than 5 m fade, and are gone at 1.5 m.
 */
const RAIN_VERTEX = /* glsl */ `
uniform float uTime, uSize;
uniform vec3 uEye;
attribute vec3 kleur;
varying vec3 vColour;
varying float vNear;
void main() {
  float fall = 22.0 + 12.0 * fract(position.x * 7.31 + position.z * 3.17);
  // The same 140 m of embers go along with the eye.
  vec3 p = position + vec3(3.0 * uTime, -fall * uTime, 0.0) - uEye;
  p = mod(p + vec3(70.0, 30.0, 70.0), vec3(140.0, 70.0, 140.0)) - vec3(70.0, 30.0, 70.0);
  vec4 mv = viewMatrix * vec4(p + uEye, 1.0);
  vColour = kleur;
  vNear = smoothstep(1.5, 5.0, -mv.z);
  gl_PointSize = clamp(uSize / -mv.z, 1.5, 26.0);
  gl_Position = projectionMatrix * mv;
}`;
/**
 * Cuts a round spot from the square point: d is 1 at the middle of an edge and about 1.41 in a
 * corner, where max keeps the base of pow from going negative.
 */
const RAIN_FRAGMENT = /* glsl */ `
uniform float uStrength;
varying vec3 vColour;
varying float vNear;
void main() {
  float d = length(gl_PointCoord - 0.5) * 2.0;
  float glow = pow(max(1.0 - d, 0.0), 1.6);
  gl_FragColor = vec4(mix(vColour, vec3(1.0, 0.9, 0.6), glow * glow), glow * vNear * uStrength);
}`;

const BOLT_VERTEX = /* glsl */ `
attribute float across;
varying float vAcross;
void main() {
  vAcross = across;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;
/**
 * The blending is additive, so all the fading goes through the colour: at uLight 0 the ribbon adds
 * nothing, though its alpha stays 1.
 */
const BOLT_FRAGMENT = /* glsl */ `
uniform float uLight;
varying float vAcross;
void main() {
  // Smoothed edges reach a little past 1.
  float u = min(abs(vAcross), 1.0);
  float core = smoothstep(0.26, 0.14, u);
  float glow = pow(1.0 - u, 2.4);
  gl_FragColor = vec4((vec3(0.93, 0.96, 1.0) * core + vec3(0.6, 0.42, 1.0) * 0.5 * glow) * uLight, 1.0);
}`;

let wolkTex: THREE.Texture | undefined;

/** Soft billows that repeat without a seam. */
function gkWolkTex(): THREE.Texture {
  if (wolkTex) return wolkTex;
  const size = 256;
  wolkTex = canvasTex(size, size, (ctx) => {
    const r = rng(868);
    ctx.fillStyle = '#000';
    ctx.fillRect(0, 0, size, size);
    for (let k = 0; k < 420; k++) {
      const [x, y] = [size * r(), size * r()];
      // The first 160 spots are large, with a radius of 26 to 56 pixels, and the later ones put
      // detail of 8 to 24 on top.
      const far = (k < 160 ? 26 : 8) + (k < 160 ? 30 : 16) * r();
      const light = Math.round(255 * (0.2 + 0.8 * r()));
      // Each spot is painted at up to nine places, one canvas size apart, so what runs over one
      // edge comes in at the opposite one. A spot at x 250 with radius 20 is also painted at x -6,
      // where it covers the first 14 pixels.
      for (const dx of [-size, 0, size])
        for (const dy of [-size, 0, size]) {
          if (x + dx + far < 0 || x + dx - far > size || y + dy + far < 0 || y + dy - far > size)
            continue;
          const g = ctx.createRadialGradient(x + dx, y + dy, 0, x + dx, y + dy, far);
          g.addColorStop(0, `rgba(${light},${light},${light},0.32)`);
          g.addColorStop(1, `rgba(${light},${light},${light},0)`);
          ctx.fillStyle = g;
          ctx.fillRect(x + dx - far, y + dy - far, 2 * far, 2 * far);
        }
    }
  });
  wolkTex.wrapS = wolkTex.wrapT = THREE.RepeatWrapping;
  // The shader reads red as a plain amount of cloud; decoding it as a colour would shift the
  // thresholds in SKY_FRAGMENT.
  wolkTex.colorSpace = THREE.NoColorSpace;
  return wolkTex;
}

/**
 * t is the seconds of light left. Each bolt has a material of its own, because uLight differs from
 * bolt to bolt.
 */
interface Bolt {
  mesh: THREE.Mesh<THREE.BufferGeometry, THREE.ShaderMaterial>;
  t: number;
}
/**
 * p is the foot of the fire, t the seconds it still burns (0 or less is out), and wait the seconds
 * to its next puff.
 */
interface Column {
  p: Vec3;
  t: number;
  wait: number;
}
/**
 * d is a distance along the track, which stays put until burnAlong moves the flame ahead; phase
 * keeps the flames from flickering in step.
 */
interface Flame {
  d: number;
  side: 1 | -1;
  phase: number;
  wait: number;
}

interface Storm {
  group: THREE.Group;
  sky: THREE.ShaderMaterial;
  rain: THREE.ShaderMaterial;
  bouten: Bolt[];
  /**
   * Counts on without a reset; the remainder by the number of bolts picks the next in turn. zuilI
   * does the same for the columns.
   */
  boutI: number;
  zuilen: Column[];
  zuilI: number;
  vlammen: Flame[];
  /** seconds to the next strike, the next sheet lightning and the next puff behind the car */
  flitsT: number;
  wolkKlok: number;
  spoorKlok: number;
  /** how much the clouds and the whole picture light up */
  wolkFlits: number;
  bliksemT: number;
  on: boolean;
}

/**
 * Replaced as a whole by each buildStorm. One that is left from an earlier race is told by its
 * group, which no longer hangs in the raceGroup.
 */
let storm: Storm | null = null;

/** Points of a bolt: the main branch and three side ones. */
const MAIN = 19;
const SIDES = 3;
const SIDE_MOST = 9;
const POINTS = MAIN + SIDES * SIDE_MOST;

/**
 * The buffers get their full size here, two corners for each of the 46 points, and a strike only
 * rewrites the positions. Indices and across values therefore hold for every shape of bolt.
 */
function gkMaakBout(): Bolt {
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(new Float32Array(POINTS * 6), 3));
  // Even corners are one edge of the ribbon and odd ones the other, the same order in which
  // gkBoutGeo writes them.
  const across = Float32Array.from({ length: POINTS * 2 }, (_, k) => (k % 2 ? -1 : 1));
  geo.setAttribute('across', new THREE.BufferAttribute(across, 1));
  const index: number[] = [];
  // n points give n - 1 quads of two triangles. Each branch gets its own call, so no quad joins
  // the end of one (point 18) to the start of the next (point 19).
  const ribbon = (from: number, n: number): void => {
    for (let k = from; k < from + n - 1; k++)
      index.push(2 * k, 2 * k + 1, 2 * k + 2, 2 * k + 1, 2 * k + 3, 2 * k + 2);
  };
  ribbon(0, MAIN);
  for (let s = 0; s < SIDES; s++) ribbon(MAIN + s * SIDE_MOST, SIDE_MOST);
  geo.setIndex(index);
  const mat = new THREE.ShaderMaterial({
    uniforms: { uLight: { value: 0 } },
    vertexShader: BOLT_VERTEX,
    fragmentShader: BOLT_FRAGMENT,
    transparent: true,
    depthWrite: false,
    side: THREE.DoubleSide,
    blending: THREE.AdditiveBlending,
  });
  const mesh = new THREE.Mesh(geo, mat);
  // The bounds would be worked out once and kept, while each strike lays the points somewhere
  // else; culling by them could hide a bolt in full view.
  mesh.frustumCulled = false;
  mesh.renderOrder = 6;
  mesh.visible = false;
  return { mesh, t: 0 };
}

/** Lays the branches into a bolt, as ribbons that face the eye. */
function gkBoutGeo({ mesh }: Bolt, points: readonly (readonly number[])[], eye: THREE.Vector3) {
  const at = mesh.geometry.getAttribute('position');
  points.forEach(([x, y, z, width], k) => {
    // With the eye exactly above or below a point the distance is 0; the 1 then avoids a division
    // by zero, and the ribbon has no width there.
    const away = Math.hypot(eye.x - x, eye.z - z) || 1;
    // The offset is square to the level line toward the eye, and width is half the ribbon: with
    // the eye due +x of the point, dx is 0 and dz is the width.
    const dx = (-(eye.z - z) / away) * width;
    const dz = ((eye.x - x) / away) * width;
    at.setXYZ(2 * k, x + dx, y, z + dz);
    at.setXYZ(2 * k + 1, x - dx, y, z - dz);
  });
  at.needsUpdate = true;
}

/** Builds the storm of a race that can have one. */
export function buildStorm(race: RaceState, e: Engine): void {
  const size = gkPlusLaag() ? GK_PLUS.laag : GK_PLUS.rest;
  const group = new THREE.Group();
  group.name = 'storm';
  const sky = new THREE.ShaderMaterial({
    uniforms: {
      uClouds: { value: gkWolkTex() },
      uFog: { value: new THREE.Color() },
      uBolt: { value: new THREE.Vector3(0, 0, 1) },
      uTime: { value: 0 },
      uFlash: { value: 0 },
      uStrength: { value: 0 },
    },
    vertexShader: SKY_VERTEX,
    fragmentShader: SKY_FRAGMENT,
    transparent: true,
    depthWrite: false,
    side: THREE.BackSide,
  });
  const dome = new THREE.Mesh(new THREE.SphereGeometry(60, 24, 16), sky);
  // The shader moves the dome to the camera, so a test of its bounds at the origin would say
  // nothing about what is seen.
  dome.frustumCulled = false;
  // After the race's own clouds, stars and sun.
  dome.renderOrder = -0.9;

  const geo = new THREE.BufferGeometry();
  const places = new Float32Array(3 * size.regen);
  const colours = new Float32Array(3 * size.regen);
  for (let k = 0; k < size.regen; k++) {
    // The same box of 140 by 70 by 140 m as in RAIN_VERTEX; change one without the other and the
    // embers are no longer evenly spread.
    places.set([random(0, 140), random(0, 70), random(0, 140)], 3 * k);
    colours.set(
      [
        [1, 0.25, 0.05],
        [1, 0.55, 0.1],
        [1, 0.1, 0.05],
      ][k % 3],
      3 * k,
    );
  }
  geo.setAttribute('position', new THREE.BufferAttribute(places, 3));
  geo.setAttribute('kleur', new THREE.BufferAttribute(colours, 3));
  const rain = new THREE.ShaderMaterial({
    uniforms: {
      uTime: { value: 0 },
      uSize: { value: 200 },
      uEye: { value: new THREE.Vector3() },
      uStrength: { value: 0 },
    },
    vertexShader: RAIN_VERTEX,
    fragmentShader: RAIN_FRAGMENT,
    transparent: true,
    depthWrite: false,
    blending: THREE.AdditiveBlending,
  });
  const embers = new THREE.Points(geo, rain);
  embers.frustumCulled = false;
  embers.renderOrder = 6;

  const bouten = Array.from({ length: size.bouten }, gkMaakBout);
  group.add(dome, embers, ...bouten.map(({ mesh }) => mesh));
  group.visible = false;
  e.raceGroup.add(group);
  // The race's own sky leaves its depth free for this one.
  e.sky?.traverse((o) => {
    if (o instanceof THREE.Mesh && o.material instanceof THREE.Material)
      o.material.depthWrite = false;
  });
  const player = race.cars[0].distance;
  // The flames begin 1000 m behind the player; burnAlong gives them their real places once it
  // finds them outside its stretch.
  storm = {
    group,
    sky,
    rain,
    bouten,
    boutI: 0,
    zuilen: Array.from({ length: size.vuurzuilen }, () => ({ p: [0, 0, 0], t: 0, wait: 0 })),
    zuilI: 0,
    vlammen: Array.from({ length: size.flames }, (_, k) => ({
      d: player - 1000,
      side: k % 2 ? 1 : -1,
      phase: random(0, 6),
      wait: 0,
    })),
    flitsT: FIRST,
    wolkKlok: 0.8,
    spoorKlok: 0,
    wolkFlits: 0,
    bliksemT: 0,
    on: false,
  };
}

/**
 * Scratch space for gkBliksem and burnAlong: each itWp call overwrites it, so whatever has to last
 * must be copied out first.
 */
const spot: TrackSpot = newSpot();
/**
 * Rewritten in full by each strike, in the order of the index: the main branch first, then the
 * side ones. Each point holds x, y, z and half a width.
 */
const branch: number[][] = Array.from({ length: POINTS }, () => [0, 0, 0, 0]);
const jitter = (v: number): number => random(-v, v);

/** One strike beside the road ahead: bolt, flash, column of fire and thunder. */
function gkBliksem(race: RaceState, s: Storm, { camera }: Engine): void {
  const [player] = race.cars;
  const side = Math.random() < 0.5 ? -1 : 1;
  itWp(race, player.distance + random(35, 145), side * (ROAD_HALF + random(6.5, 31)), 0, spot);
  const [x, y, z] = spot.p;
  for (let k = 0; k < MAIN; k++) {
    const u = k / (MAIN - 1);
    // The top and the foot stay in place, so the bolt ends exactly where the column of fire and
    // the explosion come; only the points between are shaken, by up to 9 m.
    const loose = k && k < MAIN - 1 ? 9 : 0;
    const p = branch[k];
    p[0] = x + jitter(loose);
    p[1] = y + BOLT_HIGH * (1 - u);
    p[2] = z + jitter(loose);
    p[3] = 5 * (1 - 0.55 * u);
  }
  for (let b = 0; b < SIDES; b++) {
    // A side branch leaves the main one at point 2 to 10. Point 10 is about 76 m up, and the
    // branch drops 55 m, so even the lowest ends some 20 m over the ground.
    const from = branch[2 + Math.floor(random(0, 9))];
    const [dx, dz] = [jitter(25), jitter(25)];
    for (let k = 0; k < SIDE_MOST; k++) {
      const v = k / (SIDE_MOST - 1);
      const p = branch[MAIN + b * SIDE_MOST + k];
      p[0] = from[0] + dx * v + (k ? jitter(3) : 0);
      p[1] = from[1] - 55 * v;
      // The first point gets no jitter, or the branch would come loose from the main one.
      p[2] = from[2] + dz * v + (k ? jitter(3) : 0);
      p[3] = 2.6 * (1 - 0.7 * v);
    }
  }
  const bolt = s.bouten[s.boutI++ % s.bouten.length];
  // The ribbons are turned to the eye at this moment only, and keep that stand while the bolt
  // fades.
  gkBoutGeo(bolt, branch, camera.position);
  bolt.t = BOLT_TIME;
  s.bliksemT = 0.3;
  s.wolkFlits = 1;
  // Only the level direction counts. It stays until the next strike, so sheet lightning in between
  // is also brightest on that side.
  s.sky.uniforms.uBolt.value.set(x - camera.position.x, 0, z - camera.position.z).normalize();
  itSchermFlits(race, 'rgba(214,222,255,0.8)', 0.55);
  // Strikes can come faster than a column burns out: three columns may be used up in 1.5 s,
  // against 3.2 s of burning. The oldest fire then moves to the new spot.
  const column = s.zuilen[s.zuilI++ % s.zuilen.length];
  // A new array, since spot is written again by the next flame.
  column.p = [x, y, z];
  column.t = COLUMN_TIME;
  const far = Math.hypot(x - camera.position.x, z - camera.position.z);
  shakeCamera(race, far < EXPLODES ? 0.3 : 0.15);
  if (far < EXPLODES) itExplosie(race, [x, y + 1, z], 1.3, spot.op);
  DEVIL_EVENTS.run(race, { what: 'thunder', heavy: Math.random() < 0.6 });
}

const HOT = [0xffc860, 0xff7a18, 0xff3a08];
const fire = new THREE.Color();
const GLOW = pictureNr('gloed');

/** A puff of a fire: small and hot at its foot, then it rises and goes out. */
function puff(x: number, y: number, z: number, size: number, rise: number): void {
  itDeeltje(
    'gloed',
    [x + jitter(0.3 * size), y, z + jitter(0.3 * size)],
    HOT[Math.floor(random(0, 3))],
    {
      life: random(0.4, 0.75),
      s0: size,
      s1: 0.25 * size,
      v: [jitter(0.6), rise, jitter(0.6)],
    },
  );
}

function burnAlong(race: RaceState, s: Storm, k: number, dt: number): void {
  if (!stage) return;
  const { sprites } = stage;
  const [player] = race.cars;
  const t = race.raceTime;
  s.vlammen.forEach((f, nr) => {
    const ahead = itDz(race, player.distance, f.d);
    if (ahead < -10 || ahead > FLAMES_AHEAD[1] + 20) {
      const [from, to] = FLAMES_AHEAD;
      // The place comes from the flame's own number, which spreads them out when all move at once:
      // number 18 of 36 lands 140 to 148 m ahead. The last can land just past 250 m, which the 20
      // m of slack allows for.
      f.d = player.distance + from + (to - from) * (nr / s.vlammen.length) + random(0, 8);
    }
    itWp(race, f.d, f.side * FLAME_SIDE, 0, spot);
    const [x, y, z] = spot.p;
    // Runs from 0.4 to 1.25, so a flame is between 2.2 and 7 m high.
    const flicker = 0.75 + 0.35 * Math.sin(13 * t + f.phase) + 0.15 * Math.random();
    fire.set(f.side > 0 ? 0xff5a10 : 0xff2a00);
    const high = 5.6 * flicker;
    addSprite(sprites, GLOW, x, y + 0.4 * high, z, 3.4 * flicker, high, 0, fire, 0.8 * k, 1);
    f.wait -= dt;
    // The clock also runs while the flame is too far off, so it puffs in the first frame that it
    // is near enough.
    if (f.wait > 0 || ahead > NEAR || ahead < 0) return;
    f.wait = 0.055;
    puff(x, y + 0.5, z, 2.3, random(4, 8));
  });
}

function burnColumns(s: Storm, dt: number): void {
  for (const column of s.zuilen) {
    if (column.t <= 0) continue;
    column.t -= dt;
    column.wait -= dt;
    if (column.wait > 0) continue;
    column.wait = 0.035;
    const [x, y, z] = column.p;
    // The fire sinks in its last 0.8 s: with 0.4 s left a is 0.5, which gives a size of 3.75 and
    // half the rise.
    const a = Math.min(1, column.t / 0.8);
    puff(x, y + 1, z, 5.5 * a + 1, random(12, 26) * a);
    if (Math.random() < 0.3)
      itDeeltje('rook', [x, y + 9, z], 0x140c0c, {
        life: 2.2,
        s0: 3,
        s1: 9,
        o: 0.5,
        v: [jitter(1), 6, jitter(1)],
        spin: jitter(0.6),
        dark: true,
      });
  }
}

function trail({ cars: [car] }: RaceState, s: Storm, dt: number): void {
  s.spoorKlok -= dt;
  // The clock runs on below 0 for a slow car, so the trail starts at once when it gets going.
  // There is at most one puff per frame.
  if (s.spoorKlok > 0 || car.speed < 4 || car.finished || !car.group) return;
  s.spoorKlok = gkPlusLaag() ? GK_PLUS.laag.spoor : GK_PLUS.rest.spoor;
  const { x, y, z } = car.group.position;
  const back = 3.4;
  const at: Vec3 = [
    x - back * Math.cos(car.heading) + jitter(0.7),
    y + 0.5,
    z - back * Math.sin(car.heading) + jitter(0.7),
  ];
  itDeeltje('gloed', at, Math.random() < 0.33 ? 0xffb030 : 0xff5a10, {
    life: 0.7,
    s0: 1,
    s1: 3.2,
    o: 0.5,
    v: [0, 3, 0],
  });
}

function strikes(race: RaceState, s: Storm, e: Engine, dt: number): void {
  s.flitsT -= dt;
  // Strikes come before the loop over the bolts below, so a new bolt is lit and visible in the
  // frame it strikes.
  if (s.flitsT <= 0) {
    s.flitsT = random(...BETWEEN);
    gkBliksem(race, s, e);
  }
  s.wolkKlok -= dt;
  if (s.wolkKlok <= 0) {
    s.wolkKlok = random(0.4, 1.7);
    // The larger one wins, so that a weak sheet doesn't dim the clouds just after a strike.
    s.wolkFlits = Math.max(s.wolkFlits, random(0.35, 0.7));
    if (Math.random() < 0.25) DEVIL_EVENTS.run(race, { what: 'thunder', heavy: false });
  }
  for (const bolt of s.bouten) {
    bolt.t = Math.max(0, bolt.t - dt);
    // In about a third of the frames the bolt drops to 35% of its light, on top of the even fade.
    const flicker = Math.random() < 0.35 ? 0.35 : 1;
    bolt.mesh.material.uniforms.uLight.value = (bolt.t / BOLT_TIME) * flicker;
    bolt.mesh.visible = bolt.t > 0;
  }
  s.bliksemT = Math.max(0, s.bliksemT - dt);
  // A full flash of 1 is gone in about 0.31 s, close to the 0.3 s of bliksemT.
  s.wolkFlits = Math.max(0, s.wolkFlits - 3.2 * dt);
}

/** One frame of it; after the light of the mode, to which the lightning adds. */
export function drawStorm(race: RaceState, e: Engine, frameTime: number): void {
  const s = storm;
  if (!s || s.group.parent !== e.raceGroup) return;
  const k = devilFade(race);
  s.group.visible = !!race.duivel && k > 0;
  if (!race.duivel) {
    s.on = false;
    return;
  }
  // First frame of a run of the mode: bolts and columns that were still burning when the last one
  // ended are put out, and the wait for the first strike starts afresh.
  if (!s.on) {
    s.on = true;
    s.flitsT = FIRST;
    s.zuilen.forEach((column) => {
      column.t = 0;
    });
    s.bouten.forEach((bolt) => {
      bolt.t = 0;
    });
  }
  // A pause stops all clocks, and a long hitch counts as 0.1 s at most.
  const dt = race.pauze ? 0 : Math.min(0.1, frameTime);
  strikes(race, s, e, dt);
  const { sky, rain } = s;
  const flash = Math.max(s.wolkFlits, 3 * s.bliksemT);
  const fog = e.scene.fog?.color;
  // As the world's own fog reaches the screen.
  if (fog) sky.uniforms.uFog.value.copy(fog).convertLinearToSRGB();
  sky.uniforms.uTime.value = race.raceTime;
  sky.uniforms.uFlash.value = flash;
  sky.uniforms.uStrength.value = k;
  rain.uniforms.uTime.value = race.raceTime;
  rain.uniforms.uStrength.value = 0.95 * k;
  // The size in pixels of an ember at 1 m, tied to the height of the canvas so that it looks the
  // same at any resolution: 1080 pixels give 346, or about 17 at 20 m.
  rain.uniforms.uSize.value = 0.32 * e.renderer.domElement.height;
  rain.uniforms.uEye.value.copy(e.camera.position);
  // This multiplies, so lightDevil must have set the exposure anew in the same frame, or the
  // flashes would pile up. Right at a strike it is nearly 1.75 times 1.2, or 2.1; the first factor
  // is back at 1 after 0.15 s.
  e.renderer.toneMappingExposure *=
    (1 + 5 * Math.max(0, s.bliksemT - 0.15)) * (1 + 0.2 * s.wolkFlits);
  if (!dt) return;
  burnAlong(race, s, k, dt);
  burnColumns(s, dt);
  trail(race, s, dt);
}
