/** What waves, flies and shines over the track of the stadium. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import { burstsOf, fireBurst, showBursts } from '../../stunt/view/bursts';
import { Skin, tone } from '../../stunt/world/surfaces/skin';
import { STEP } from '../../track/model/circuits';
import { beamMaterial, beamShape } from '../../world/base/beam';
import { type Extent, placeHelicopter, placeZeppelin } from '../../world/dressing/aircraft';
import { asModels } from '../../world/models/people';
import { DECK_HALF, STUNT_RAND } from '../shapes/elements';
import { nearAdvertising } from './advertising';
import { standLamps } from './events';
import { roadMaterials, WHITE_SPOT } from './paint';
import { bracket } from './signs';
import { isOpen, nearLoop, roadPlace, type StadiumWorld } from './survey';

const POLE = tone('#e2e8f0', 0.1);
/**
 * Metres along and above the road; aside is measured from its middle.
 */
const FLAGS = { first: 40, every: 70, high: 7.5, aside: STUNT_RAND + 1 };
const CLOTH = { wide: 3.2, high: 2 };

/** Three flags side by side: the colour of the track, chequers, and a band. */
const flagPicture = (colour: string): THREE.Texture =>
  canvasTex(768, 160, (ctx) => {
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillStyle = colour;
    ctx.fillRect(0, 0, 256, 160);
    ctx.fillStyle = '#fff';
    ctx.font = 'italic 900 40px Arial, sans-serif';
    ctx.fillText('GRIMMOX', 128, 58);
    ctx.fillText('KORVEL', 128, 102);
    // Eight by five squares of 32 pixels fill the middle third, 256 by 160. The thirds must stay
    // equally wide, because placeStadiumFlags cuts the picture by u / 3.
    for (let x = 0; x < 8; x++)
      for (let y = 0; y < 5; y++) {
        ctx.fillStyle = (x + y) % 2 ? '#111' : '#fff';
        ctx.fillRect(256 + 32 * x, 32 * y, 32, 32);
      }
    ctx.fillStyle = '#0b1020';
    ctx.fillRect(512, 0, 256, 160);
    ctx.fillStyle = colour;
    ctx.fillRect(512, 67, 256, 26);
    ctx.fillStyle = '#fff';
    ctx.font = '900 34px Arial, sans-serif';
    ctx.fillText('P3lmora', 640, 40);
  });

/** The cloth waves in the shader: still at the pole, most at its free end. */
function cloth(map: THREE.Texture, time: { value: number }): THREE.Material {
  const m = new THREE.MeshLambertMaterial({ map, side: THREE.DoubleSide });
  m.onBeforeCompile = (shader) => {
    // The uniform is the very object that the caller holds, so setting time.value there is enough
    // to move the cloth.
    shader.uniforms.uTime = time;
    // position.x is 0 at the pole and 3.2 at the free end, where the swing reaches 0.22 m. The x
    // of the instance shifts the wave, so flags don't move in step. instanceMatrix exists only for
    // instanced meshes, so this material can't go on a plain one.
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nuniform float uTime;')
      .replace(
        '#include <begin_vertex>',
        `#include <begin_vertex>
transformed.z += sin(1.6 * position.x - 6.0 * uTime + instanceMatrix[3].x) * 0.22 * position.x / ${CLOTH.wide.toFixed(1)};`,
      );
  };
  // three.js may share a compiled program between materials with equal keys and settings, so no
  // differently patched material should use this key.
  m.customProgramCacheKey = () => 'stadium flag';
  return m;
}

/** Flags on both sides of the road, by turns, each on an arm of the deck. */
export function placeStadiumFlags(w: StadiumWorld): void {
  const { path, groep, accent, low } = w;
  const poles = new Skin();
  const spots: THREE.Matrix4[][] = [[], [], []];
  let nr = 0;
  for (let d = FLAGS.first; d < path.totalLength - 20; d += FLAGS.every) {
    if (isOpen(w, d, 20) || nearLoop(w, d, 15, 35)) continue;
    // nr counts the flags that were placed, not the steps along the road. Sides and pictures thus
    // keep taking turns after a stretch that was skipped.
    const side = nr % 2 ? 1 : -1;
    const q = roadPlace(path, d);
    const lat = side * FLAGS.aside;
    // The pole runs from 0.4 m below the road to 7.5 m above it, so its foot goes through the arm
    // that bracket lays there.
    poles.box(
      q,
      [lat, FLAGS.high / 2 - 0.2, 0],
      [0.07, FLAGS.high / 2 + 0.2, 0.07],
      POLE,
      WHITE_SPOT,
    );
    bracket(poles, q, lat, 0.3);
    const heading = Math.atan2(q.t[2], q.t[0]);
    // The turn points the cloth back against the driving direction, 0.3 rad aslant. makeRotationY
    // overwrites the whole matrix, so the position has to be set after it. The cloth hangs from
    // 5.4 to 7.4 m, just under the top of the pole.
    spots[nr % 3].push(
      new THREE.Matrix4()
        .makeRotationY(Math.PI - heading + 0.3 * side)
        .setPosition(q.p[0] + lat * q.r[0], q.p[1] + FLAGS.high - 1.1, q.p[2] + lat * q.r[2]),
    );
    nr++;
  }
  if (nr === 0) return;
  groep.add(new THREE.Mesh(poles.geometry(), roadMaterials(low).paint));
  const time = { value: 0 };
  const look = cloth(flagPicture(accent), time);
  spots.forEach((list, k) => {
    // The edge at the pole is moved to x = 0, on which the wave in the shader counts. The eight
    // segments give it points to bend.
    const shape = new THREE.PlaneGeometry(CLOTH.wide, CLOTH.high, 8, 1).translate(
      CLOTH.wide / 2,
      0,
      0,
    );
    const { uv } = shape.attributes;
    // Squeezes u into one third of the picture: for k = 1 it runs from 1/3 to 2/3. Each list has a
    // shape of its own, so the change doesn't reach the others.
    for (let i = 0; i < uv.count; i++) uv.setX(i, (uv.getX(i) + k) / 3);
    const o = new THREE.InstancedMesh(shape, look, list.length);
    list.forEach((m, i) => {
      o.setMatrixAt(i, m);
    });
    o.computeBoundingSphere();
    groep.add(o);
  });
  // Wrapping the time keeps the number small enough for the precision of the shader.
  decorAnim.push(function flagsWave(t) {
    time.value = t % 600;
  });
}

/** An inflated arch, striped red and white, behind the start line. */
export function placeArch({ groep, path, low }: StadiumWorld): void {
  const q = roadPlace(path, 14);
  const radius = STUNT_RAND + 2.2;
  const map = canvasTex(256, 32, (ctx) => {
    for (let k = 0; k < 16; k++) {
      ctx.fillStyle = k % 2 ? '#ffffff' : '#e11d48';
      ctx.fillRect(16 * k, 0, 16, 32);
    }
  });
  map.wrapS = THREE.RepeatWrapping;
  // Three times 16 stripes along the arch. 16 is even, so red and white also alternate where the
  // picture repeats.
  map.repeat.set(3, 1);
  const arch = new THREE.Mesh(
    new THREE.TorusGeometry(radius, 1.1, 12, 40, Math.PI),
    new THREE.MeshLambertMaterial({ map }),
  );
  arch.position.set(...q.p);
  // Turns the opening of the half ring to the driving direction, with its feet left and right of
  // the road. It is a turn about y alone, so the arch stays upright on a slope.
  arch.rotation.y = Math.atan2(q.t[0], q.t[2]);
  arch.castShadow = true;
  const arms = new Skin();
  for (const side of [1, -1]) bracket(arms, q, side * radius, 1.4);
  groep.add(arch, new THREE.Mesh(arms.geometry(), roadMaterials(low).paint));
}

/** Round arches over the straights; their legs stand on arms beside the deck. */
export function planStadiumArches(w: StadiumWorld): () => void {
  const { path, guests, groep, low } = w;
  const arms = new Skin();
  const inner = STUNT_RAND + 0.7;
  for (let i = 20; i < path.samples.length - 10; i += 30) {
    const d = i * STEP;
    if (isOpen(w, d, 30) || nearLoop(w, d, 30, 45)) continue;
    // Too sharp a bend or advertising nearby rules a place out. The next try is 30 samples on, so
    // a skipped arch isn't moved to a better spot.
    if (Math.abs(path.samples[i].turn) > 0.09 || nearAdvertising(w, d)) continue;
    const q = roadPlace(path, d);
    const rot = Math.atan2(-q.r[2], q.r[0]);
    guests.models.push(
      ...asModels(
        ['k_overheadRoundColored'],
        [{ x: q.p[0], y: q.p[1], z: q.p[2], rot }],
        inner / 0.632,
      ),
    );
    for (const side of [1, -1]) bracket(arms, q, side * (DECK_HALF + 1), 1);
  }
  // The arches are already in guests.models by now. Their arms reach the scene when the caller
  // runs this function, and without arms no empty mesh is added.
  return () => {
    if (arms.corners > 0) groep.add(new THREE.Mesh(arms.geometry(), roadMaterials(low).paint));
  };
}

const extentOf = ({ L }: StadiumWorld): Extent => ({
  cx: L.cx,
  cz: L.cz,
  half: L.rMax,
  maxY: L.maxY + 30,
});

export const placeZeppelinOver = (w: StadiumWorld): void => placeZeppelin(w, extentOf(w), null);
export const placeHelicopterOver = (w: StadiumWorld): void =>
  void placeHelicopter(w, extentOf(w), null);

/** How the fireworks over the field fly, and how large they are: 64 m wide. */
const SHOW = { sparks: 90, lives: 2.6, slows: 2.4, falls: 6, size: 1.9, tail: 0.05 };
const SHOW_SIZE = 2.46;
const SHOW_COLOURS = ['#ff6600', '#facc15', '#22d3ee', '#f472b6', '#34d399', '#ffffff'];
/** The longest wait before a burst (s), and how high over the floor they go off (m). */
const PAUSE = 2.5;
const HIGH = { least: 90, more: 60 };

/** Fireworks over the whole field, all race long. */
export function placeShow({ groep, L, ground, night, def, accent }: StadiumWorld): void {
  // Seeded by the length of the id, so tracks with equally long ids draw the same numbers.
  const r = rng(131 * def.id.length + 9);
  const colours = [...SHOW_COLOURS, accent];
  const bursts = burstsOf({ ...SHOW, count: night ? 8 : 5 });
  showBursts(groep, bursts);
  decorAnim.push(function fireworksOverField(t) {
    bursts.from.forEach((from, nr) => {
      // A burst that is waiting or still in the air is left alone. Once its 2.6 s are over, the
      // slot is used again with a new wait of up to 2.5 s. This counts on fireBurst to move from
      // ahead, or the slot would fire again on the next frame.
      if (t <= from + SHOW.lives) return;
      const wait = PAUSE * r();
      const a = 2 * Math.PI * r();
      const far = L.rMax * (0.5 + 0.6 * r());
      const y = ground + HIGH.least + HIGH.more * r();
      // Burst 3 at t = 12.4 takes (3 + 12) % 7 = 1, the yellow.
      const colour = colours[(nr + Math.floor(t)) % colours.length];
      const at: Vec3 = [L.cx + far * Math.cos(a), y, L.cz + far * Math.sin(a)];
      fireBurst(bursts, nr, at, colour, SHOW_SIZE, wait);
    });
  });
}

const PLANES = ['#e11d48', '#2563eb', '#e11d48'];
const SMOKE = ['#ff3b6b', '#3b82f6', '#ffffff'];
/**
 * The puffs are a ring that is written over from the start. 46 * 0.12 = 5.52 s is just longer than
 * a puff lives, so a slot comes round after its puff has faded. Keep that when changing one of the
 * three numbers.
 */
const PUFFS = 46;
const PUFF_TIME = 0.12;
const PUFF_LIVES = 5.5;

/**
 * The nose lies along +z, the side that lookAt turns to its target. Box sizes are halves: the
 * wings span 8 m.
 */
function stuntPlane(colour: string): THREE.Mesh {
  const skin = new Skin();
  const here = { p: [0, 0, 0], r: [1, 0, 0], u: [0, 1, 0], t: [0, 0, 1] } as const;
  const q = { p: [...here.p], r: [...here.r], u: [...here.u], t: [...here.t] } as Parameters<
    Skin['box']
  >[0];
  const paint = tone(colour, 0.1);
  const white = tone('#ffffff', 0.1);
  skin.box(q, [0, 0, 0.2], [0.5, 0.45, 2.6], paint, WHITE_SPOT);
  skin.box(q, [0, 0, 3], [0.35, 0.32, 0.4], white, WHITE_SPOT);
  skin.box(q, [0, 0.5, 0.3], [0.35, 0.25, 0.8], tone('#1f2937'), WHITE_SPOT);
  skin.box(q, [0, 0.05, 0.7], [4, 0.08, 0.7], white, WHITE_SPOT);
  skin.box(q, [0, 0.1, -2.5], [1.4, 0.06, 0.4], white, WHITE_SPOT);
  skin.box(q, [0, 0.7, -2.5], [0.06, 0.6, 0.45], paint, WHITE_SPOT);
  return new THREE.Mesh(skin.geometry(), roadMaterials(true).paint);
}

/** Three stunt planes that circle over the field and draw coloured smoke. */
export function gk176Vliegers({ groep, L, ground }: StadiumWorld): void {
  const r0 = Math.max(160, 0.55 * L.rMax);
  const planes = PLANES.map((colour, i) => {
    const plane = stuntPlane(colour);
    const place = new THREE.BufferAttribute(new Float32Array(3 * PUFFS), 3);
    // Four numbers per puff: with a fourth one three.js takes it as opacity, which lets puffs in
    // one cloud fade separately.
    const shade = new THREE.BufferAttribute(new Float32Array(4 * PUFFS), 4);
    const geo = new THREE.BufferGeometry();
    geo.setAttribute('position', place);
    geo.setAttribute('color', shade);
    const smoke = new THREE.Points(
      geo,
      new THREE.PointsMaterial({
        map: gloeiKaart(),
        size: 9,
        vertexColors: true,
        transparent: true,
        depthWrite: false,
      }),
    );
    // The points move in their buffer, while three.js would go on culling by a sphere worked out
    // once.
    smoke.frustumCulled = false;
    groep.add(plane, smoke);
    // Born long ago means faded: slots not yet used lie at the origin with opacity 0.
    const born = new Float64Array(PUFFS).fill(-99);
    return { plane, place, shade, born, colour: new THREE.Color(SMOKE[i]), next: 0, last: -1 };
  });
  // Writes into out and returns it, so no vectors are made per frame. The path is an ellipse, 0.8
  // as long in z, and each next plane flies 25 m wider and 14 m higher.
  const point = (i: number, w: number, t: number, out: THREE.Vector3): THREE.Vector3 => {
    const r = r0 + 25 * i;
    return out.set(
      L.cx + r * Math.cos(w),
      ground + 95 + 14 * i + 9 * Math.sin(0.7 * t + i),
      L.cz + 0.8 * r * Math.sin(w),
    );
  };
  const ahead = new THREE.Vector3();
  decorAnim.push(function stuntPlanes(t) {
    planes.forEach((p, i) => {
      // A lap takes about 39 s, with the planes roughly a third of a lap apart.
      const w = 0.16 * t + 2.1 * i;
      // at is the position of the plane itself, so this line moves it. lookAt needs that new
      // position, and it resets the rotation, which is why the roll comes last and doesn't add up
      // over frames.
      const at = point(i, w, t, p.plane.position);
      p.plane.lookAt(point(i, w + 0.02, t + 0.1, ahead));
      p.plane.rotateZ(-0.5 + 0.4 * Math.sin(1.3 * t + i));
      if (t - p.last > PUFF_TIME) {
        p.last = t;
        p.born[p.next] = t;
        p.place.setXYZ(p.next, at.x, at.y, at.z);
        p.next = (p.next + 1) % PUFFS;
        p.place.needsUpdate = true;
      }
      const { r, g, b } = p.colour;
      // Opacity falls evenly from 0.55 to 0: a puff of 2.75 s old has 0.275 left.
      for (let k = 0; k < PUFFS; k++)
        p.shade.setXYZW(k, r, g, b, 0.55 * Math.max(0, 1 - (t - p.born[k]) / PUFF_LIVES));
      p.shade.needsUpdate = true;
    });
  });
}

interface Sweep {
  count: number;
  /** how far from the stands, and over the floor (m) */
  out: number;
  up: number;
  /**
   * The middle tilt (rad), around which a beam sways by 0.3, and below it the speed of turning
   * round (rad/s).
   */
  lean: number;
  turn: number;
}

/** Beams that sweep the sky from a circle around the field. */
function sweep(
  w: StadiumWorld,
  shape: THREE.BufferGeometry,
  look: THREE.Material,
  how: Sweep,
): void {
  const { groep, L, ring, ground } = w;
  const beams = new THREE.InstancedMesh(shape, look, how.count);
  beams.frustumCulled = false;
  groep.add(beams);
  const pose = new THREE.Object3D();
  // Tilt first, then turn about the upright axis, so a beam sweeps round. In the default order the
  // tilt would come last and stay on one fixed axis.
  pose.rotation.order = 'YXZ';
  decorAnim.push(function beamsSweep(t) {
    for (let k = 0; k < how.count; k++) {
      const a = (2 * Math.PI * k) / how.count;
      const f = 1.3 * k;
      const far = ring + how.out;
      pose.position.set(L.cx + far * Math.cos(a), ground + how.up, L.cz + far * Math.sin(a));
      pose.rotation.set(how.lean + 0.3 * Math.sin(0.45 * t + f), how.turn * t + f, 0);
      pose.updateMatrix();
      beams.setMatrixAt(k, pose.matrix);
    }
    beams.instanceMatrix.needsUpdate = true;
  });
}

/** The lamps before the stands throw a thin beam each, which sways. */
export function placeStandBeams(w: StadiumWorld): void {
  const lamps = standLamps(w);
  const look = beamMaterial(w.accent, 0.16);
  const beams = new THREE.InstancedMesh(beamShape(140, 0.4, 4), look, lamps.length);
  // The matrices change with the sway, so the set isn't culled by a sphere that would be out of
  // date.
  beams.frustumCulled = false;
  w.groep.add(beams);
  const pose = new THREE.Object3D();
  decorAnim.push(function standBeamsSway(t) {
    lamps.forEach(({ x, z }, k) => {
      const f = 0.7 * k;
      pose.position.set(x, w.ground + 2, z);
      pose.rotation.set(0.45 * Math.sin(0.5 * t + f), 0.15 * t + f, 0.3 * Math.cos(0.4 * t + f));
      pose.updateMatrix();
      beams.setMatrixAt(k, pose.matrix);
    });
    beams.instanceMatrix.needsUpdate = true;
  });
}

const LASERS = ['#ff2bd6', '#22d3ee', '#34d399', '#facc15'];

/** Lasers from the roofs and searchlights behind them. */
export function placeBeams(w: StadiumWorld): void {
  // One draw picks the colour for all ten lasers, and a track gets the same one each time.
  const r = rng(w.def.id.length);
  const laser = beamMaterial(LASERS[Math.floor(r() * LASERS.length)], 0.75);
  sweep(w, beamShape(420, 0.3, 0.7), laser, { count: 10, out: -20, up: 34, lean: 1, turn: 0.2 });
  const white = beamMaterial('#bfe9ff', w.night ? 0.3 : 0.18);
  sweep(w, beamShape(260, 0.8, 9), white, { count: 8, out: 45, up: 0, lean: 0.25, turn: 0.1 });
}
