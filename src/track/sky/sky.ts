/** The sky: dome, sun, clouds and stars. */
import * as THREE from 'three';
import { chain } from '../../core/base/chain';
import { clamp, mixc, smooth01, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { asBackdrop } from '../../core/picture/backdrop';
import { canvasTex } from '../../core/shapes/canvas';
import type { Theme } from '../model/types';

const DOME_RADIUS = 2600;
const CLOUD_DISTANCE = 2200;
const STAR_DISTANCE = 2400;
const STAR_COUNT = 1400;

/** Sky colour in a direction: fog below the horizon, the gradient above, a glow around the sun. */
function skyColour(t: Theme, dx: number, dy: number, dz: number): Vec3 {
  let colour = t.fogCol;
  if (dy >= 0) {
    colour =
      dy < 0.09
        ? mixc(t.skyBot, t.skyMid, smooth01(0, 0.09, dy))
        : mixc(t.skyMid, t.skyTop, smooth01(0.09, 0.55, dy));
    if (dy < 0.02) colour = mixc(t.fogCol, colour, dy / 0.02);
  }
  const toSun = Math.max(0, dx * t.sunDir[0] + dy * t.sunDir[1] + dz * t.sunDir[2]);
  // A low sun colours a wide part of the sky; under a high one most of it stays blue.
  const wide = 0.55 - 0.33 * smooth01(0.18, 0.4, t.sunDir[1]);
  return mixc(colour, t.sunGlow, wide * toSun ** 6 + 0.3 * toSun ** 60);
}

/**
 * The themes' colours are light, which comes out pale on a screen: toward the zenith they deepen to
 * what their numbers look like. Near the horizon they stay, since the fog must meet them there.
 */
export function deepen([r, g, b]: Vec3, dy: number): Vec3 {
  // What is dark already would turn black.
  const k = 1 + 1.2 * smooth01(0.015, 0.3, dy) * smooth01(0.04, 0.35, Math.max(r, g, b));
  // Deeper pinks would turn to sweets: they go toward the dusk's rose and slate.
  const pink = Math.max(0, Math.min(r, b) - g);
  const t = smooth01(0, 0.1, dy);
  return [(r - 0.1 * t * pink) ** k, (g + 0.6 * t * pink) ** k, b ** k];
}

function skyDome(theme: Theme): THREE.Mesh {
  const geo = new THREE.SphereGeometry(DOME_RADIUS, 48, 24);
  const pos = geo.attributes.position;
  const colours = new Float32Array(pos.count * 3);
  const p = new THREE.Vector3();
  for (let i = 0; i < pos.count; i++) {
    // Rings lie close together at the horizon, where the colours change.
    p.fromBufferAttribute(pos, i).divideScalar(DOME_RADIUS);
    const angle = Math.asin(clamp(p.y, -1, 1)) / (Math.PI / 2);
    const fresh = Math.sign(angle) * Math.abs(angle) ** 1.7 * (Math.PI / 2);
    const face = Math.hypot(p.x, p.z);
    const f = face > 1e-6 ? Math.cos(fresh) / face : 0;
    p.set(p.x * f, Math.sin(fresh), p.z * f);
    const colour = skyColour(theme, p.x, p.y, p.z);
    // A rain sky is one pale cover.
    colours.set(theme.regen ? colour : deepen(colour, p.y), i * 3);
    pos.setXYZ(i, p.x * DOME_RADIUS, p.y * DOME_RADIUS, p.z * DOME_RADIUS);
  }
  geo.setAttribute('color', new THREE.BufferAttribute(colours, 3));
  const dome = new THREE.Mesh(
    geo,
    new THREE.MeshBasicMaterial({
      vertexColors: true,
      side: THREE.BackSide,
      fog: false,
    }),
  );
  asBackdrop(dome);
  return dome;
}

type ColourStops = readonly (readonly [number, string])[];

/** A disc with a radial gradient whose inner circle may lie off its centre. */
function cloudTuft(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  r: number,
  bx: number,
  by: number,
  br: number,
  stops: ColourStops,
): void {
  const g = ctx.createRadialGradient(bx, by, br, x, y, r);
  for (const [place, colour] of stops) g.addColorStop(place, colour);
  ctx.fillStyle = g;
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
  ctx.fill();
}

const SHADED_SIDE: ColourStops = [
  [0, 'rgba(196,204,220,0.95)'],
  [0.7, 'rgba(186,196,214,0.6)'],
  [1, 'rgba(180,190,210,0)'],
];
const LIT_SIDE: ColourStops = [
  [0, 'rgba(255,255,255,1)'],
  [0.6, 'rgba(250,251,255,0.75)'],
  [1, 'rgba(240,244,252,0)'],
];
const LIT_EDGE: ColourStops = [
  [0, 'rgba(255,255,255,0.55)'],
  [1, 'rgba(255,255,255,0)'],
];

/** A heaped cloud with a shaded flat base, in a picture of 512 x 256 or a part of that. */
function heapedCloud(seed: number, size: number, fluffs: number): THREE.Texture {
  return canvasTex(512 * size, 256 * size, (ctx) => {
    ctx.scale(size, size);
    const [w, h] = [512, 256];
    const r = rng(7 * seed + 1);
    const tufts = Array.from({ length: 46 }, () => {
      const x = 70 + 372 * r();
      const mid = 1 - Math.abs(x - 256) / 200;
      const s = 16 + 40 * r() * (0.5 + 0.7 * mid);
      const y = 172 - 70 * mid * (0.5 + 0.6 * r()) + 16 * (r() - 0.5);
      return { x, y, s };
    });
    for (const { x, y, s } of tufts)
      cloudTuft(ctx, x, y + 0.2 * s, s, x, y + 0.25 * s, 0.1 * s, SHADED_SIDE);
    for (const { x, y, s } of tufts)
      cloudTuft(ctx, x, y - 0.12 * s, 0.85 * s, x - 0.15 * s, y - 0.3 * s, 0.05 * s, LIT_SIDE);
    for (let i = 0; i < fluffs; i++) {
      const p = tufts[Math.floor(46 * r())];
      const a = -Math.PI * (0.05 + 0.9 * r());
      const d = p.s * (0.75 + 0.3 * r());
      const q = 3 + 9 * r();
      const x = p.x + d * Math.cos(a);
      const y = p.y + d * Math.sin(a);
      cloudTuft(ctx, x, y, q, x, y, 0, LIT_EDGE);
    }
    ctx.globalCompositeOperation = 'destination-out';
    const below = ctx.createLinearGradient(0, 178, 0, 226);
    below.addColorStop(0, 'rgba(0,0,0,0)');
    below.addColorStop(1, 'rgba(0,0,0,1)');
    ctx.fillStyle = below;
    ctx.fillRect(0, 178, w, h - 178);
    const side = ctx.createLinearGradient(0, 0, w, 0);
    side.addColorStop(0, 'rgba(0,0,0,1)');
    side.addColorStop(0.12, 'rgba(0,0,0,0)');
    side.addColorStop(0.88, 'rgba(0,0,0,0)');
    side.addColorStop(1, 'rgba(0,0,0,1)');
    ctx.fillStyle = side;
    ctx.fillRect(0, 0, w, h);
  });
}

// Painted once for each seed and kept: a released texture is uploaded again when it is next drawn.
const drawnClouds = new Map<string, THREE.Texture>();

const isRichQuality = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

/** The cloud picture of a seed, as rich as the quality level allows. */
function wolkTextuur(seed: number): THREE.Texture {
  const rich = isRichQuality();
  const key = `${rich}${seed}`;
  let tex = drawnClouds.get(key);
  if (!tex) {
    tex = rich ? heapedCloud(seed, 1, 260) : heapedCloud(seed, 0.5, 90);
    drawnClouds.set(key, tex);
  }
  return tex;
}

function cloudLayer(theme: Theme): THREE.Group {
  const group = new THREE.Group();
  const rich = isRichQuality();
  const seeds = rich ? [3, 11, 23, 37, 41, 53] : [3, 11, 23];
  const [tr, tg, tb] = theme.wolken.map((v) => v ** 2.2);
  const r = rng(7);
  const count = rich ? 56 : 34;
  // One draw for each picture: the sky goes with the camera, so a cloud always faces the middle.
  const shapes = seeds.map(() => ({ p: [] as number[], c: [] as number[], uv: [] as number[] }));
  const [across, up, corner] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  const middle = new THREE.Vector3();
  for (let k = 0; k < count; k++) {
    const a = 2 * Math.PI * r();
    const e = 0.05 + 0.32 * r() ** 1.8;
    const opacity = 0.55 + 0.4 * r();
    const w = 500 + 700 * r();
    const height = 0.32 + 0.16 * r();
    middle.set(Math.cos(e) * Math.cos(a), Math.sin(e), Math.cos(e) * Math.sin(a));
    across.set(-Math.sin(a), 0, Math.cos(a)).multiplyScalar(w);
    up.crossVectors(across, middle).multiplyScalar(-height);
    if (up.y < 0) up.negate();
    middle.multiplyScalar(CLOUD_DISTANCE);
    const { p, c, uv } = shapes[k % seeds.length];
    for (const [u, v] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      corner
        .copy(middle)
        .addScaledVector(across, u - 0.5)
        .addScaledVector(up, v - 0.5);
      p.push(corner.x, corner.y, corner.z);
      // Low clouds lie far away in the haze.
      c.push(tr, tg, tb, opacity * (0.5 + 0.5 * smooth01(0.05, 0.18, e)));
      uv.push(u, v);
    }
  }
  for (const [k, { p, c, uv }] of shapes.entries()) {
    const geo = new THREE.BufferGeometry();
    geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
    geo.setAttribute('color', new THREE.Float32BufferAttribute(c, 4));
    geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
    geo.setIndex(
      Array.from({ length: p.length / 12 }, (_, q) =>
        [0, 1, 2, 0, 2, 3].map((i) => 4 * q + i),
      ).flat(),
    );
    const clouds = new THREE.Mesh(
      geo,
      new THREE.MeshBasicMaterial({
        map: wolkTextuur(seeds[k]),
        vertexColors: true,
        transparent: true,
        side: THREE.DoubleSide,
        forceSinglePass: true,
        depthWrite: false,
        fog: false,
        toneMapped: false,
      }),
    );
    clouds.renderOrder = -1;
    group.add(clouds);
  }
  return group;
}

function starField(strength: number): THREE.Points {
  const r = rng(99);
  const places = new Float32Array(STAR_COUNT * 3);
  for (let i = 0; i < STAR_COUNT; i++) {
    const u = 2 * Math.PI * r();
    const y = Math.sqrt(0.08 + 0.92 * r());
    const face = Math.sqrt(clamp(1 - y * y, 0, 1));
    places[i * 3] = STAR_DISTANCE * Math.cos(u) * face;
    places[i * 3 + 1] = STAR_DISTANCE * y;
    places[i * 3 + 2] = STAR_DISTANCE * Math.sin(u) * face;
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(places, 3));
  const points = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      color: 0xffffff,
      size: 2.2,
      sizeAttenuation: false,
      transparent: true,
      opacity: 0.9 * strength,
      fog: false,
      depthWrite: false,
    }),
  );
  // Behind the clouds.
  points.renderOrder = -1.5;
  return points;
}

/** Width of the sun's picture; its disc takes a tenth of that (m). */
const SUN_SIZE = 900;

/** The disc of the sun, or of the moon, with a halo. */
function sunSprite(theme: Theme): THREE.Sprite {
  const map = canvasTex(256, 256, (ctx, w) => {
    const m = w / 2;
    const halo = ctx.createRadialGradient(m, m, 0, m, m, m);
    for (const [place, a] of [
      [0, 1],
      [0.095, 1],
      [0.115, 0.5],
      [0.2, 0.26],
      [0.42, 0.08],
      [1, 0],
    ])
      halo.addColorStop(place, `rgba(255,255,255,${a})`);
    ctx.fillStyle = halo;
    ctx.fillRect(0, 0, w, w);
  });
  const o = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map,
      color: new THREE.Color(...theme.sunGlow),
      transparent: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
      toneMapped: false,
    }),
  );
  o.position.set(...theme.sunDir).multiplyScalar(STAR_DISTANCE);
  o.scale.setScalar(theme.naam === 'nacht' ? 0.6 * SUN_SIZE : SUN_SIZE);
  o.renderOrder = -1.2;
  return o;
}

/** The sky of a theme: dome, clouds (also under userData.wolken), stars where it is dark, the sun. */
export const buildSkyMesh = chain((theme: Theme): THREE.Group => {
  const group = new THREE.Group();
  const w = cloudLayer(theme);
  group.add(skyDome(theme), w);
  group.userData.wolken = w;
  if (theme.regen) return group;
  if (theme.sterren > 0) group.add(starField(theme.sterren));
  group.add(sunSprite(theme));
  return group;
});
