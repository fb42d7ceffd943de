/** Smoke, dust, flames and sparks from one pool of puffs, all in one draw. */
import * as THREE from 'three';
import { engine } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import type { Biome } from '../../track/model/types';
import { playerFlame } from '../model/flame';

export type PuffKind = 'stof' | 'rook' | 'vlam' | 'vonk';

interface Puff {
  at: THREE.Vector3;
  colour: THREE.Color;
  /** 1 for light that is added to what lies behind it, else 0 */
  glow: number;
  /** seconds left, and the whole life */
  life: number;
  max: number;
  v: THREE.Vector3;
  growth: number;
  /** highest opacity */
  strength: number;
}

interface SmokePool {
  particles: Puff[];
  cloud: THREE.Mesh<THREE.InstancedBufferGeometry>;
  next: number;
  dust: THREE.Color;
  /** highest opacity of any puff */
  most: number;
}

const PUFF_COUNT = 140;
/** Puffs nearer to the camera than this aren't made; up to the second distance they fade (m). */
const TOO_CLOSE = 2.5;
const FAINT_UNTIL = 9;
const LARGEST = 3.2;

const DUST_COLOURS: Record<Biome, string> = {
  bos: '#9a8a6a',
  kust: '#c9b48a',
  duin: '#e0c48e',
  berg: '#a59a88',
  stad: '#6a6a72',
  ijs: '#f2f6fb',
  boer: '#9a8a6a',
  mexico: '#9a8a6a',
};

const PUFF_KINDS: Record<PuffKind, { leef: number; groei: number; kleur?: string }> = {
  stof: { leef: 1.1, groei: 3.2 },
  rook: { leef: 1.6, groei: 2.4, kleur: '#e6e6ea' },
  vlam: { leef: 0.22, groei: 0.6 },
  vonk: { leef: 0.32, groei: 0.25, kleur: '#ffa040' },
};

let smokePool: SmokePool | null = null;

let puffTex: THREE.Texture | undefined;
function puffTexture(): THREE.Texture {
  puffTex ??= canvasTex(64, 64, (ctx) => {
    const g = ctx.createRadialGradient(32, 32, 2, 32, 32, 32);
    g.addColorStop(0, 'rgba(255,255,255,0.8)');
    g.addColorStop(0.5, 'rgba(255,255,255,0.35)');
    g.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 64, 64);
  });
  return puffTex;
}

/** Numbers that each puff brings to the draw: its place and size, its colour and opacity, its glow. */
const PER_PUFF = { puff: 4, color: 4, glow: 1 };

/** Every puff looks at the camera. */
const FACING = /* glsl */ `
vGlow = glow;
vec4 mvPosition = modelViewMatrix * vec4(puff.xyz, 1.0);
mvPosition.xy += puff.w * position.xy;
gl_Position = projectionMatrix * mvPosition;
`;

function makeCloud(): SmokePool['cloud'] {
  const shape = new THREE.InstancedBufferGeometry();
  const { index, attributes } = new THREE.PlaneGeometry(1, 1);
  shape.setIndex(index);
  shape.setAttribute('position', attributes.position);
  shape.setAttribute('uv', attributes.uv);
  for (const [name, size] of Object.entries(PER_PUFF)) {
    const list = new THREE.InstancedBufferAttribute(new Float32Array(size * PUFF_COUNT), size);
    shape.setAttribute(name, list.setUsage(THREE.DynamicDrawUsage));
  }
  shape.instanceCount = 0;
  const vapour = new THREE.MeshBasicMaterial({
    map: puffTexture(),
    vertexColors: true,
    transparent: true,
    premultipliedAlpha: true,
    depthWrite: false,
  });
  vapour.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader
      .replace(
        '#include <common>',
        '#include <common>\nattribute vec4 puff;\nattribute float glow;\nvarying float vGlow;',
      )
      .replace('#include <project_vertex>', FACING);
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying float vGlow;')
      .replace(
        '#include <premultiplied_alpha_fragment>',
        '#include <premultiplied_alpha_fragment>\ngl_FragColor.a *= 1.0 - vGlow;',
      );
  };
  vapour.customProgramCacheKey = () => 'puffs';
  const cloud = new THREE.Mesh(shape, vapour);
  cloud.frustumCulled = false;
  cloud.visible = false;
  return cloud;
}

/**
 * The race's ring of puffs; none is made while it runs. Only what wheels throw up is more opaque than
 * `most`.
 */
export function maakRook(group: THREE.Object3D, biome: Biome, most = 1): void {
  const particles = Array.from({ length: PUFF_COUNT }, (): Puff => {
    const [at, v, colour] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Color()];
    return { at, colour, glow: 0, life: 0, max: 1, v, growth: 1, strength: 0 };
  });
  const cloud = makeCloud();
  group.add(cloud);
  smokePool = { particles, cloud, next: 0, dust: new THREE.Color(DUST_COLOURS[biome]), most };
}

/**
 * Emits one puff at a place in the world; strength 0..1. `own` is its colour, where that isn't its kind's,
 * and `drawn` the speed at which a car draws it along (m/s).
 */
export function stoot(
  place: THREE.Vector3,
  kind: PuffKind,
  strength: number,
  own?: THREE.Color,
  drawn?: THREE.Vector3,
): void {
  const eye = engine?.camera.position;
  if (!smokePool || (eye && eye.distanceTo(place) < TOO_CLOSE)) return;
  const p = smokePool.particles[smokePool.next];
  smokePool.next = (smokePool.next + 1) % PUFF_COUNT;
  const r = Math.random;
  p.at.set(place.x + (r() - 0.5) * 0.4, place.y + 0.25, place.z + (r() - 0.5) * 0.4);
  if (kind === 'vlam') p.v.set((r() - 0.5) * 0.6, 0.2, (r() - 0.5) * 0.6);
  else p.v.set((r() - 0.5) * 1.5, 0.6 + 0.8 * r(), (r() - 0.5) * 1.5);
  if (drawn) p.v.add(drawn);
  const { leef, groei, kleur } = PUFF_KINDS[kind];
  p.life = p.max = leef;
  p.growth = groei;
  // What wheels throw up is gone before it could hide anything.
  p.strength = Math.min(
    drawn ? 1 : smokePool.most,
    kind === 'vonk' ? 0.85 : Math.min(0.75, 0.3 + 0.5 * strength),
  );
  if (own) p.colour.copy(own);
  else if (kleur) p.colour.set(kleur);
  else p.colour.copy(kind === 'stof' ? smokePool.dust : playerFlame);
  p.glow = kind === 'vonk' ? 1 : 0;
}

/** Moves, grows and fades every live puff. */
export function updateRook(dt: number): void {
  const eye = engine?.camera.position;
  if (!smokePool || !eye) return;
  const { geometry } = smokePool.cloud;
  const { puff, color, glow } = geometry.attributes;
  let live = 0;
  for (const p of smokePool.particles) {
    if (p.life <= 0) continue;
    p.life -= dt;
    const t = 1 - p.life / p.max;
    p.at.addScaledVector(p.v, dt);
    const size = Math.min(LARGEST, 0.8 + t * p.growth * 2);
    let opacity = p.strength * Math.max(0, 1 - t) * Math.min(1, 6 * t);
    const d = eye.distanceTo(p.at);
    if (d < FAINT_UNTIL) opacity *= Math.max(0, (d - TOO_CLOSE) / (FAINT_UNTIL - TOO_CLOSE));
    puff.setXYZW(live, p.at.x, p.at.y, p.at.z, size);
    color.setXYZW(live, p.colour.r, p.colour.g, p.colour.b, opacity);
    glow.setX(live++, p.glow);
  }
  geometry.instanceCount = live;
  smokePool.cloud.visible = live > 0;
  for (const list of [puff, color, glow]) list.needsUpdate = live > 0;
}
