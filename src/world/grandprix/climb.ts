/**
 * Stands and flags on both sides of the steepest climb, and mist that drifts through the valley before
 * it and at the end of every long straight.
 */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { PathSample } from '../../track/model/types';
import { ROAD_SIDES, type Spot } from '../base/beside';
import { onPlot, plotBody } from '../base/plots';
import { quadAwayFrom, screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';
import { isDry, onVerge } from '../dressing/spots';
import { gk216Rechte } from '../dressing/straights';
import { countryOf } from '../levelshow/countries';
import { asModels } from '../models/people';

/** The climb is looked for in this share of the lap, by the rise over so many samples each way. */
const SEARCH = 0.3;
const RISE = 4;
/** Five rows of stands, so many samples apart, and how far they and the flags stand out (m). */
const ROWS = [-2, -1, 0, 1, 2];
const ROW = 6;
const STAND = ROAD_EDGE + 24;
const STAND_CLEAR = ROAD_EDGE + 16;
const FLAG = ROAD_EDGE + 9;
/** Height of a stand and of a flag, and how much larger they are here (m). */
const STANDS = { high: 11, scale: 1.15, room: 9.5, half: [11, 7] } as const;
const FLAGS = { high: 8, scale: 1.3, room: 1 };
const CONCRETE: Vec3 = [0.3, 0.31, 0.33];
const CONCRETE_SIDE = mulc(CONCRETE, 0.8);

/**
 * Veils of mist: how many lie in the valley before the climb and how many at the end of a straight, over
 * so many samples of the road, and from its middle to the middle of a veil (m). Their width and height (m).
 */
const MIST = {
  valley: { count: 46, along: [-115, 25] },
  straight: { count: 20, along: [-30, 45] },
  off: [8, 95],
  wide: [80, 160],
  high: [10, 24],
  strength: [0.75, 1],
} as const;
/** It drifts by so much a second (m), and its picture is so wide (m). */
const WIND = 3.5;
const PICTURE = 120;
/** A veil that comes so near to the eye thins out (m). */
const NEAR = [15, 70] as const;
/** One in so many lies low and thin across the road. */
const ACROSS = 6;
/** Straights with mist, and how far one sees it (m): all that lies farther off is haze. */
const STRAIGHTS = 7;
const SIGHT = 900;
/** Veils turn to the eye each time it has moved so far (m). */
const TURNS = 2;
/** Ground under a veil is known in so many directions and, each way, in so many steps. */
const WAYS = 16;
const STEPS = 4;

/** The sample with the steepest climb around it, or -1 on a level stretch. */
function steepestClimb(samples: readonly Pick<PathSample, 'y'>[]): number {
  const n = samples.length;
  let best = -1;
  let most = 0;
  for (let i = RISE; i < Math.floor(SEARCH * n); i++) {
    const rise = samples[Math.min(n - 1, i + RISE)].y - samples[i - RISE].y;
    if (rise <= most) continue;
    most = rise;
    best = i;
  }
  return best;
}

/**
 * The flanks of both kinds of stands, whose models are 10 m high: how far out (m), and the upper edge of
 * the wall from its rear to its front, each corner's z and height (m).
 */
const FLANK = 8.72;
const FLANK_EDGE = [
  [-5.7, 6.9],
  [-2.4, 5.05],
  [0, 3.6],
  [2.4, 2.2],
] as const;
const FLANK_FOOT = 0.95;

/** The colours of the country over both flanks of a stand, which one sees first on the way up. */
function paintFlanks(m: MeshData, { x, y, z, rot }: Spot, colours: readonly Vec3[]): void {
  const scale = (STANDS.high * STANDS.scale) / 10;
  const [c, s] = [scale * Math.cos(rot), scale * Math.sin(rot)];
  for (const side of ROAD_SIDES) {
    const at = (along: number, up: number): Vec3 => [
      x + c * side * FLANK + s * along,
      y + scale * up,
      z - s * side * FLANK + c * along,
    ];
    for (let k = 0; k + 1 < FLANK_EDGE.length; k++) {
      const [[z0, y0], [z1, y1]] = [FLANK_EDGE[k], FLANK_EDGE[k + 1]];
      const corners = [at(z0, FLANK_FOOT), at(z1, FLANK_FOOT), at(z1, y1), at(z0, y0)] as const;
      quadAwayFrom(m, ...corners, colours[k % colours.length], [x, y, z]);
    }
  }
}

export function gkSpaKlim(w: World): Build | undefined {
  const { engine, groep, path, L, floor, room, common } = w;
  const { samples } = path;
  const top = steepestClimb(samples);
  if (top < 0) return undefined;
  const stands: Spot[] = [];
  const flags: Spot[] = [];
  const plinths = leegMesh();
  const colours = countryOf(w.def.id).colours.map(screenColour);
  for (const k of ROWS) {
    const i = Math.max(0, Math.min(samples.length - 1, top + ROW * k));
    for (const side of ROAD_SIDES) {
      const stand = onVerge(w, i, side, STAND);
      const free = room.isFree(stand, STANDS.room) && isDry(w, stand.y);
      if (!free || L.idx(stand.x, stand.z, 40).d < STAND_CLEAR) continue;
      // It stands level on a slope: on the highest ground under it, over a plinth.
      const way = [Math.cos(stand.rot), -Math.sin(stand.rot)] as const;
      const plot = { x: stand.x, z: stand.z, way, half: STANDS.half };
      const ground = ROAD_SIDES.flatMap((a) => ROAD_SIDES.map((b) => floor(...onPlot(plot, a, b))));
      const y = Math.max(stand.y, ...ground);
      stands.push({ ...stand, y, scale: STANDS.scale });
      paintFlanks(plinths, { ...stand, y }, colours);
      plotBody(plinths, plot, y + 0.05, Math.min(...ground) - 1, CONCRETE, CONCRETE_SIDE);
      if (k % 2) continue;
      const flag = onVerge(w, i, side, FLAG);
      if (isDry(w, flag.y) && room.isFree(flag, FLAGS.room))
        flags.push({ ...flag, scale: FLAGS.scale });
    }
  }
  for (const p of stands) room.claim(p, STANDS.room + 1);
  for (const p of flags) room.claim(p, FLAGS.room, 'slight');
  common.models.push(
    ...asModels(['k_grandStandCovered', 'k_grandStandAwning'], stands, STANDS.high),
    ...asModels(['k_flagCheckers', 'k_flagRed', 'k_bannerTowerRed'], flags, FLAGS.high),
  );
  return () => {
    if (stands.length > 0) groep.add(engine.mesh(plinths));
    groep.add(mist(w, top));
  };
}

interface Veil {
  x: number;
  z: number;
  /** ground by direction and step, the middle first in each (m) */
  ground: Float32Array;
  half: number;
  high: number;
  strength: number;
}

const between = ([low, high]: readonly [number, number], share: number): number =>
  low + (high - low) * share;

function layVeils(w: World, top: number): Veil[] {
  const r = rng(77);
  const veils: Veil[] = [];
  const ends = gk216Rechte(w.path, STRAIGHTS).map(({ x, z }) => w.L.idx(x, z, 20).i);
  const places = [
    { at: top, ...MIST.valley },
    ...ends.map((at) => ({ at, ...MIST.straight })),
  ].flatMap(({ at, count, along }) => Array.from({ length: count }, () => ({ at, along })));
  for (const [k, { at, along }] of places.entries()) {
    const i = Math.round(at + between(along, r()));
    const half = between(MIST.wide, r()) / 2;
    // Its thin end reaches the road, which stays in sight.
    const across = k % ACROSS === 0;
    const off = across ? 0 : between(MIST.off, r() ** 2) + 0.6 * half;
    const { x, y, z } = onVerge(w, i, k % 2 ? 1 : -1, off);
    const high = between(MIST.high, r()) * (across ? 0.5 : 1);
    const strength = between(MIST.strength, r()) * (across ? 0.4 : 1);
    if (!isDry(w, y)) continue;
    const ground = new Float32Array(WAYS * (STEPS + 1));
    for (let way = 0; way < WAYS; way++) {
      const a = (2 * Math.PI * way) / WAYS;
      for (let step = 0; step <= STEPS; step++) {
        const d = (half * step) / STEPS;
        ground[way * (STEPS + 1) + step] = w.floor(x + d * Math.cos(a), z + d * Math.sin(a));
      }
    }
    veils.push({ x, z, ground, half, high, strength });
  }
  return veils;
}

/** Wisps that go on at the left where they end at the right. */
function wisps(): THREE.Texture {
  const tex = canvasTex(512, 128, (c, w, h) => {
    const r = rng(12);
    for (let k = 0; k < 150; k++) {
      const [x, y] = [w * r(), h * (0.35 + 0.4 * r())];
      const size = 22 + 42 * r();
      const light = 0.14 + 0.2 * r();
      for (const shift of [-w, 0, w]) {
        c.save();
        c.translate(x + shift, y);
        c.scale(1, 0.36);
        const g = c.createRadialGradient(0, 0, 0, 0, 0, size);
        g.addColorStop(0, `rgba(255,255,255,${light})`);
        g.addColorStop(0.5, `rgba(255,255,255,${0.45 * light})`);
        g.addColorStop(1, 'rgba(255,255,255,0)');
        c.fillStyle = g;
        c.fillRect(-size, -size, 2 * size, 2 * size);
        c.restore();
      }
    }
  });
  tex.wrapS = THREE.RepeatWrapping;
  return tex;
}

/** Rows of a veil: on the ground, in its thick, and at its upper edge. */
const ROWS_UP = [
  [0, 0.3],
  [0.3, 1],
  [1, 0],
] as const;

/**
 * Veils of mist that turn toward the eye, in one draw. They end softly on the ground under them, so
 * that no hill cuts them off.
 */
function mist(w: World, top: number): THREE.Mesh {
  const { engine } = w;
  const veils = layVeils(w, top);
  const columns = 2 * STEPS + 1;
  const each = columns * ROWS_UP.length;
  const place = new THREE.Float32BufferAttribute(new Float32Array(3 * each * veils.length), 3);
  const colour = new THREE.Float32BufferAttribute(
    new Float32Array(4 * each * veils.length).fill(1),
    4,
  );
  const uv: number[] = [];
  const index: number[] = [];
  veils.forEach(({ half }, nr) => {
    for (const [row, [up]] of ROWS_UP.entries()) {
      for (let c = 0; c < columns; c++) {
        uv.push(0.37 * nr + (half * (c / STEPS - 1)) / PICTURE, up);
        if (row === 0 || c === 0) continue;
        const k = each * nr + columns * row + c;
        index.push(k - columns - 1, k - columns, k, k - columns - 1, k, k - 1);
      }
    }
  });
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', place.setUsage(THREE.DynamicDrawUsage));
  g.setAttribute('color', colour.setUsage(THREE.DynamicDrawUsage));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  const map = wisps();
  const o = new THREE.Mesh(
    g,
    new THREE.MeshBasicMaterial({
      map,
      color: '#f4f8fa',
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
    }),
  );
  // They turn within it.
  const all = new THREE.Box3().setFromPoints(
    veils.map(({ x, z, ground }) => new THREE.Vector3(x, ground[0], z)),
  );
  g.boundingSphere = all.getBoundingSphere(new THREE.Sphere());
  g.boundingSphere.radius += MIST.wide[1];
  // It moves, and nobody measures it.
  o.userData.joined = true;
  const last = new THREE.Vector3(Infinity, 0, 0);
  decorAnim.push(function valleyMist(t) {
    map.offset.x = ((WIND / PICTURE) * t) % 1;
    const eye = engine.camera.position;
    // Soft as it is, it needn't turn to the eye for each metre.
    if (eye.distanceToSquared(last) < TURNS ** 2) return;
    last.copy(eye);
    let nr = 0;
    for (const { x, z, ground, half, high, strength } of veils) {
      const dx = eye.x - x;
      const dz = eye.z - z;
      const far = Math.hypot(dx, dz) || 1;
      if (far > SIGHT) {
        nr += each;
        continue;
      }
      const seen = Math.min(1, Math.max(0, (far - NEAR[0]) / (NEAR[1] - NEAR[0])));
      const way = (Math.atan2(-dx, dz) / (2 * Math.PI) + 1) * WAYS;
      for (const [up, thick] of ROWS_UP) {
        for (let c = -STEPS; c <= STEPS; c++) {
          const from = c < 0 ? way + WAYS / 2 : way;
          const a = Math.floor(from) % WAYS;
          const b = (a + 1) % WAYS;
          const step = Math.abs(c);
          const part = from % 1;
          const low =
            ground[a * (STEPS + 1) + step] * (1 - part) + ground[b * (STEPS + 1) + step] * part;
          const u = c / STEPS;
          place.setXYZ(nr, x + (u * half * dz) / far, low + up * high, z - (u * half * dx) / far);
          colour.setW(nr++, strength * seen * thick * Math.cos((u * Math.PI) / 2) ** 2);
        }
      }
    }
    place.needsUpdate = colour.needsUpdate = true;
  });
  return o;
}
