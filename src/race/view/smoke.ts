/** Smoke, dust, flames and sparks from one pool of puffs. */
import * as THREE from 'three';
import { engine } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import type { Biome } from '../../track/model/types';
import { playerFlame } from '../model/flame';

export type PuffKind = 'stof' | 'rook' | 'vlam' | 'vonk';

interface Puff {
  sp: THREE.Sprite;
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

/** The race's ring of puffs, none of them more opaque than `most`; none is made while it runs. */
export function maakRook(group: THREE.Object3D, biome: Biome, most = 1): void {
  const particles = Array.from({ length: PUFF_COUNT }, (): Puff => {
    const sp = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map: puffTexture(),
        color: '#dddddd',
        transparent: true,
        depthWrite: false,
        opacity: 0,
      }),
    );
    sp.visible = false;
    group.add(sp);
    return { sp, life: 0, max: 1, v: new THREE.Vector3(), growth: 1, strength: 0 };
  });
  smokePool = { particles, next: 0, dust: new THREE.Color(DUST_COLOURS[biome]), most };
}

/** Emits one puff at a place in the world; strength 0..1. `own` is its colour, where that isn't its kind's. */
export function stoot(
  place: THREE.Vector3,
  kind: PuffKind,
  strength: number,
  own?: THREE.Color,
): void {
  const eye = engine?.camera.position;
  if (!smokePool || (eye && eye.distanceTo(place) < TOO_CLOSE)) return;
  const p = smokePool.particles[smokePool.next];
  smokePool.next = (smokePool.next + 1) % PUFF_COUNT;
  const r = Math.random;
  p.sp.position.set(place.x + (r() - 0.5) * 0.4, place.y + 0.25, place.z + (r() - 0.5) * 0.4);
  if (kind === 'vlam') p.v.set((r() - 0.5) * 0.6, 0.2, (r() - 0.5) * 0.6);
  else p.v.set((r() - 0.5) * 1.5, 0.6 + 0.8 * r(), (r() - 0.5) * 1.5);
  const { leef, groei, kleur } = PUFF_KINDS[kind];
  p.life = p.max = leef;
  p.growth = groei;
  p.strength = Math.min(
    smokePool.most,
    kind === 'vonk' ? 0.85 : Math.min(0.75, 0.3 + 0.5 * strength),
  );
  const m = p.sp.material;
  if (own) m.color.copy(own);
  else if (kleur) m.color.set(kleur);
  else m.color.copy(kind === 'stof' ? smokePool.dust : playerFlame);
  m.blending = kind === 'vonk' ? THREE.AdditiveBlending : THREE.NormalBlending;
  p.sp.scale.setScalar(0.8);
  p.sp.visible = true;
}

/** Moves, grows and fades every live puff. */
export function updateRook(dt: number): void {
  const eye = engine?.camera.position;
  if (!smokePool || !eye) return;
  for (const p of smokePool.particles) {
    if (p.life <= 0) {
      p.sp.visible = false;
      continue;
    }
    p.life -= dt;
    const t = 1 - p.life / p.max;
    p.sp.position.addScaledVector(p.v, dt);
    p.sp.scale.setScalar(Math.min(LARGEST, 0.8 + t * p.growth * 2));
    let sight = p.strength * Math.max(0, 1 - t) * Math.min(1, 6 * t);
    const d = eye.distanceTo(p.sp.position);
    if (d < FAINT_UNTIL) sight *= Math.max(0, (d - TOO_CLOSE) / (FAINT_UNTIL - TOO_CLOSE));
    p.sp.material.opacity = sight;
  }
}
