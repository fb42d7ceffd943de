import * as THREE from 'three';
import { canvasTex } from '../../core/canvas';
import { engine } from '../../core/engine';
import type { Bioom } from '../../track/types';

export type PufSoort = 'stof' | 'rook' | 'vlam' | 'vonk';

interface Puf {
  sp: THREE.Sprite;
  /** seconds left, and the whole life */
  leef: number;
  max: number;
  v: THREE.Vector3;
  groei: number;
  /** highest opacity */
  sterkte: number;
}

interface Rook {
  deeltjes: Puf[];
  volgende: number;
  stof: THREE.Color;
}

const AANTAL = 140;
/** Puffs nearer to the camera than this aren't made; up to the second distance they fade (m). */
const TE_DICHTBIJ = 2.5;
const VAAG_TOT = 9;
const GROOTSTE = 3.2;

const STOF: Record<Bioom, string> = {
  bos: '#9a8a6a',
  kust: '#c9b48a',
  duin: '#e0c48e',
  berg: '#a59a88',
  stad: '#6a6a72',
  ijs: '#f2f6fb',
  boer: '#9a8a6a',
  mexico: '#9a8a6a',
};

const SOORT: Record<PufSoort, { leef: number; groei: number; kleur?: string }> = {
  stof: { leef: 1.1, groei: 3.2 },
  rook: { leef: 1.6, groei: 2.4, kleur: '#e6e6ea' },
  vlam: { leef: 0.22, groei: 0.6 },
  vonk: { leef: 0.32, groei: 0.25, kleur: '#ffa040' },
};

let rook: Rook | null = null;
/** Boost flames of a car without a colour of its own. */
export const VLAM = '#ff8a2a';
const vlamKleur = new THREE.Color(VLAM);

/** The colour of the player's boost flames. */
export function zetVlamKleur(kleur: THREE.ColorRepresentation): void {
  vlamKleur.set(kleur);
}

let wolkje: THREE.Texture | undefined;
function pufTextuur(): THREE.Texture {
  wolkje ??= canvasTex(64, 64, (ctx) => {
    const g = ctx.createRadialGradient(32, 32, 2, 32, 32, 32);
    g.addColorStop(0, 'rgba(255,255,255,0.8)');
    g.addColorStop(0.5, 'rgba(255,255,255,0.35)');
    g.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 64, 64);
  });
  return wolkje;
}

/** The race's ring of puffs; none is made while it runs. */
export function maakRook(groep: THREE.Object3D, bioom: Bioom): void {
  const deeltjes = Array.from({ length: AANTAL }, (): Puf => {
    const sp = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map: pufTextuur(),
        color: '#dddddd',
        transparent: true,
        depthWrite: false,
        opacity: 0,
      }),
    );
    sp.visible = false;
    groep.add(sp);
    return { sp, leef: 0, max: 1, v: new THREE.Vector3(), groei: 1, sterkte: 0 };
  });
  rook = { deeltjes, volgende: 0, stof: new THREE.Color(STOF[bioom]) };
}

/** Emits one puff at a place in the world; strength 0..1. */
export function stoot(plek: THREE.Vector3, soort: PufSoort, sterkte: number): void {
  const oog = engine?.camera.position;
  if (!rook || (oog && oog.distanceTo(plek) < TE_DICHTBIJ)) return;
  const p = rook.deeltjes[rook.volgende];
  rook.volgende = (rook.volgende + 1) % AANTAL;
  const r = Math.random;
  p.sp.position.set(plek.x + (r() - 0.5) * 0.4, plek.y + 0.25, plek.z + (r() - 0.5) * 0.4);
  if (soort === 'vlam') p.v.set((r() - 0.5) * 0.6, 0.2, (r() - 0.5) * 0.6);
  else p.v.set((r() - 0.5) * 1.5, 0.6 + 0.8 * r(), (r() - 0.5) * 1.5);
  const { leef, groei, kleur } = SOORT[soort];
  p.leef = p.max = leef;
  p.groei = groei;
  p.sterkte = soort === 'vonk' ? 0.85 : Math.min(0.75, 0.3 + 0.5 * sterkte);
  const m = p.sp.material;
  if (kleur) m.color.set(kleur);
  else m.color.copy(soort === 'stof' ? rook.stof : vlamKleur);
  m.blending = soort === 'vonk' ? THREE.AdditiveBlending : THREE.NormalBlending;
  p.sp.scale.setScalar(0.8);
  p.sp.visible = true;
}

/** Moves, grows and fades every live puff. */
export function updateRook(dt: number): void {
  const oog = engine?.camera.position;
  if (!rook || !oog) return;
  for (const p of rook.deeltjes) {
    if (p.leef <= 0) {
      p.sp.visible = false;
      continue;
    }
    p.leef -= dt;
    const t = 1 - p.leef / p.max;
    p.sp.position.addScaledVector(p.v, dt);
    p.sp.scale.setScalar(Math.min(GROOTSTE, 0.8 + t * p.groei * 2));
    let zicht = p.sterkte * Math.max(0, 1 - t) * Math.min(1, 6 * t);
    const d = oog.distanceTo(p.sp.position);
    if (d < VAAG_TOT) zicht *= Math.max(0, (d - TE_DICHTBIJ) / (VAAG_TOT - TE_DICHTBIJ));
    p.sp.material.opacity = zicht;
  }
}
