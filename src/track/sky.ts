import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import { chain } from '../core/chain';
import { clamp, mixc, smooth01, type Vec3 } from '../core/math';
import { rng } from '../core/noise';
import { kwaliteit } from '../core/quality';
import type { Theme } from './types';

const KOEPEL = 2600;
const WOLKEN_AFSTAND = 2200;
const STERREN_AFSTAND = 2400;
const STERREN = 1400;

/** Sky colour in a direction: fog below the horizon, the gradient above, a glow around the sun. */
export function hemelKleur(t: Theme, dx: number, dy: number, dz: number): Vec3 {
  let kleur = t.fogCol;
  if (dy >= 0) {
    kleur =
      dy < 0.09
        ? mixc(t.skyBot, t.skyMid, smooth01(0, 0.09, dy))
        : mixc(t.skyMid, t.skyTop, smooth01(0.09, 0.55, dy));
    if (dy < 0.02) kleur = mixc(t.fogCol, kleur, dy / 0.02);
  }
  const naarZon = Math.max(0, dx * t.sunDir[0] + dy * t.sunDir[1] + dz * t.sunDir[2]);
  // A low sun colours a wide part of the sky; under a high one most of it stays blue.
  const wijd = 0.55 - 0.33 * smooth01(0.18, 0.4, t.sunDir[1]);
  return mixc(kleur, t.sunGlow, wijd * naarZon ** 6 + 0.3 * naarZon ** 60);
}

/**
 * The themes' colours are light, which comes out pale on a screen: toward the zenith they deepen to
 * what their numbers look like. Near the horizon they stay, since the fog must meet them there.
 */
function diep([r, g, b]: Vec3, dy: number): Vec3 {
  // What is dark already would turn black.
  const k = 1 + 1.2 * smooth01(0.015, 0.3, dy) * smooth01(0.04, 0.35, Math.max(r, g, b));
  // Deeper pinks would turn to sweets: they go toward the dusk's rose and slate.
  const roze = Math.max(0, Math.min(r, b) - g);
  const t = smooth01(0, 0.1, dy);
  return [(r - 0.1 * t * roze) ** k, (g + 0.6 * t * roze) ** k, b ** k];
}

function koepel(theme: Theme): THREE.Mesh {
  const geo = new THREE.SphereGeometry(KOEPEL, 48, 24);
  const pos = geo.attributes.position;
  const kleuren = new Float32Array(pos.count * 3);
  const p = new THREE.Vector3();
  for (let i = 0; i < pos.count; i++) {
    // Rings lie close together at the horizon, where the colours change.
    p.fromBufferAttribute(pos, i).divideScalar(KOEPEL);
    const hoek = Math.asin(clamp(p.y, -1, 1)) / (Math.PI / 2);
    const nieuw = Math.sign(hoek) * Math.abs(hoek) ** 1.7 * (Math.PI / 2);
    const vlak = Math.hypot(p.x, p.z);
    const f = vlak > 1e-6 ? Math.cos(nieuw) / vlak : 0;
    p.set(p.x * f, Math.sin(nieuw), p.z * f);
    const kleur = hemelKleur(theme, p.x, p.y, p.z);
    // A rain sky is one pale cover.
    kleuren.set(theme.regen ? kleur : diep(kleur, p.y), i * 3);
    pos.setXYZ(i, p.x * KOEPEL, p.y * KOEPEL, p.z * KOEPEL);
  }
  geo.setAttribute('color', new THREE.BufferAttribute(kleuren, 3));
  const dome = new THREE.Mesh(
    geo,
    new THREE.MeshBasicMaterial({
      vertexColors: true,
      side: THREE.BackSide,
      fog: false,
      depthWrite: false,
    }),
  );
  dome.renderOrder = -2;
  return dome;
}

type Stops = readonly (readonly [number, string])[];

/** A disc with a radial gradient whose inner circle may lie off its centre. */
function pluk(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  r: number,
  bx: number,
  by: number,
  br: number,
  stops: Stops,
): void {
  const g = ctx.createRadialGradient(bx, by, br, x, y, r);
  for (const [plek, kleur] of stops) g.addColorStop(plek, kleur);
  ctx.fillStyle = g;
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
  ctx.fill();
}

const SCHADUWKANT: Stops = [
  [0, 'rgba(196,204,220,0.95)'],
  [0.7, 'rgba(186,196,214,0.6)'],
  [1, 'rgba(180,190,210,0)'],
];
const LICHTKANT: Stops = [
  [0, 'rgba(255,255,255,1)'],
  [0.6, 'rgba(250,251,255,0.75)'],
  [1, 'rgba(240,244,252,0)'],
];
const RAND: Stops = [
  [0, 'rgba(255,255,255,0.55)'],
  [1, 'rgba(255,255,255,0)'],
];

/** A heaped cloud with a shaded flat base, in a picture of 512 x 256 or a part of that. */
function stapelwolk(seed: number, maat: number, pluisjes: number): THREE.Texture {
  return canvasTex(512 * maat, 256 * maat, (ctx) => {
    ctx.scale(maat, maat);
    const [w, h] = [512, 256];
    const r = rng(7 * seed + 1);
    const plukken = Array.from({ length: 46 }, () => {
      const x = 70 + 372 * r();
      const mid = 1 - Math.abs(x - 256) / 200;
      const s = 16 + 40 * r() * (0.5 + 0.7 * mid);
      const y = 172 - 70 * mid * (0.5 + 0.6 * r()) + 16 * (r() - 0.5);
      return { x, y, s };
    });
    for (const { x, y, s } of plukken)
      pluk(ctx, x, y + 0.2 * s, s, x, y + 0.25 * s, 0.1 * s, SCHADUWKANT);
    for (const { x, y, s } of plukken)
      pluk(ctx, x, y - 0.12 * s, 0.85 * s, x - 0.15 * s, y - 0.3 * s, 0.05 * s, LICHTKANT);
    for (let i = 0; i < pluisjes; i++) {
      const p = plukken[Math.floor(46 * r())];
      const a = -Math.PI * (0.05 + 0.9 * r());
      const d = p.s * (0.75 + 0.3 * r());
      const q = 3 + 9 * r();
      const x = p.x + d * Math.cos(a);
      const y = p.y + d * Math.sin(a);
      pluk(ctx, x, y, q, x, y, 0, RAND);
    }
    ctx.globalCompositeOperation = 'destination-out';
    const onder = ctx.createLinearGradient(0, 178, 0, 226);
    onder.addColorStop(0, 'rgba(0,0,0,0)');
    onder.addColorStop(1, 'rgba(0,0,0,1)');
    ctx.fillStyle = onder;
    ctx.fillRect(0, 178, w, h - 178);
    const zij = ctx.createLinearGradient(0, 0, w, 0);
    zij.addColorStop(0, 'rgba(0,0,0,1)');
    zij.addColorStop(0.12, 'rgba(0,0,0,0)');
    zij.addColorStop(0.88, 'rgba(0,0,0,0)');
    zij.addColorStop(1, 'rgba(0,0,0,1)');
    ctx.fillStyle = zij;
    ctx.fillRect(0, 0, w, h);
  });
}

// Painted once for each seed and kept: a released texture is uploaded again when it is next drawn.
const getekend = new Map<string, THREE.Texture>();

const isRijk = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

/** The cloud picture of a seed, as rich as the quality level allows. */
export function wolkTextuur(seed: number): THREE.Texture {
  const rijk = isRijk();
  const sleutel = `${rijk}${seed}`;
  let tex = getekend.get(sleutel);
  if (!tex) {
    tex = rijk ? stapelwolk(seed, 1, 260) : stapelwolk(seed, 0.5, 90);
    getekend.set(sleutel, tex);
  }
  return tex;
}

function wolken(theme: Theme): THREE.Group {
  const groep = new THREE.Group();
  const rijk = isRijk();
  const zaden = rijk ? [3, 11, 23, 37, 41, 53] : [3, 11, 23];
  const [tr, tg, tb] = theme.wolken.map((v) => v ** 2.2);
  const materialen = zaden.map(wolkTextuur);
  const r = rng(7);
  const aantal = rijk ? 56 : 34;
  for (let k = 0; k < aantal; k++) {
    const a = 2 * Math.PI * r();
    const e = 0.05 + 0.32 * r() ** 1.8;
    const opacity = 0.55 + 0.4 * r();
    const w = 500 + 700 * r();
    const hoog = 0.32 + 0.16 * r();
    const wolk = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map: materialen[k % materialen.length],
        color: new THREE.Color(tr, tg, tb),
        transparent: true,
        // Low clouds lie far away in the haze.
        opacity: opacity * (0.5 + 0.5 * smooth01(0.05, 0.18, e)),
        depthWrite: false,
        fog: false,
        toneMapped: false,
      }),
    );
    wolk.position.set(
      WOLKEN_AFSTAND * Math.cos(e) * Math.cos(a),
      WOLKEN_AFSTAND * Math.sin(e),
      WOLKEN_AFSTAND * Math.cos(e) * Math.sin(a),
    );
    wolk.scale.set(w, w * hoog, 1);
    wolk.renderOrder = -1;
    groep.add(wolk);
  }
  return groep;
}

function sterren(sterkte: number): THREE.Points {
  const r = rng(99);
  const plekken = new Float32Array(STERREN * 3);
  for (let i = 0; i < STERREN; i++) {
    const u = 2 * Math.PI * r();
    const y = Math.sqrt(0.08 + 0.92 * r());
    const vlak = Math.sqrt(clamp(1 - y * y, 0, 1));
    plekken[i * 3] = STERREN_AFSTAND * Math.cos(u) * vlak;
    plekken[i * 3 + 1] = STERREN_AFSTAND * y;
    plekken[i * 3 + 2] = STERREN_AFSTAND * Math.sin(u) * vlak;
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(plekken, 3));
  const punten = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      color: 0xffffff,
      size: 2.2,
      sizeAttenuation: false,
      transparent: true,
      opacity: 0.9 * sterkte,
      fog: false,
      depthWrite: false,
    }),
  );
  // Behind the clouds.
  punten.renderOrder = -1.5;
  return punten;
}

/** Width of the sun's picture; its disc takes a tenth of that (m). */
const ZON = 900;

/** The disc of the sun, or of the moon, with a halo. */
function zon(theme: Theme): THREE.Sprite {
  const map = canvasTex(256, 256, (ctx, w) => {
    const m = w / 2;
    const halo = ctx.createRadialGradient(m, m, 0, m, m, m);
    for (const [plek, a] of [
      [0, 1],
      [0.095, 1],
      [0.115, 0.5],
      [0.2, 0.26],
      [0.42, 0.08],
      [1, 0],
    ])
      halo.addColorStop(plek, `rgba(255,255,255,${a})`);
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
  o.position.set(...theme.sunDir).multiplyScalar(STERREN_AFSTAND);
  o.scale.setScalar(theme.naam === 'nacht' ? 0.6 * ZON : ZON);
  o.renderOrder = -1.2;
  return o;
}

/** The sky of a theme: dome, clouds (also under userData.wolken), stars where it is dark, the sun. */
export const buildSkyMesh = chain((theme: Theme): THREE.Group => {
  const groep = new THREE.Group();
  const w = wolken(theme);
  groep.add(koepel(theme), w);
  groep.userData.wolken = w;
  if (theme.regen) return groep;
  if (theme.sterren > 0) groep.add(sterren(theme.sterren));
  groep.add(zon(theme));
  return groep;
});
