/** What trucks drive through: hoops, checkpoints, and the glass tunnels around corkscrews. */
import * as THREE from 'three';
import { kwaliteit } from '../../../core/base/quality';
import { punt } from '../../point';
import type { StuntTrack, StuntTrackElement } from '../../types';
import { at3, Skin, tone } from '../surfaces/skin';
import { DIK } from './deck';
import type { PieceSkins, TrackLook } from './look';

/** Faces around a hoop's tube and along it; from afar one doesn't see the lit ring inside. */
const HOOP = { near: [10, 48], far: [5, 28], distant: [4, 16] } as const;

/** The ring stands so deep that it meets the road just outside its lanes. */
export function buildHoop(
  { paint }: PieceSkins,
  look: TrackLook,
  track: StuntTrack,
  s: number,
): void {
  const q = punt(track, s);
  const b = q.b / 2;
  const radius = b + 2.6;
  const h = Math.sqrt(Math.max(1, radius ** 2 - (b + 0.6) ** 2));
  const { detail, sheet } = look;
  const afar = detail === 'far' || detail === 'distant';
  paint.ring(q, h, radius, 0.55, HOOP[afar ? detail : 'near'], look.hoop, sheet.plain);
  if (!afar) paint.ring(q, h, radius - 0.7, 0.12, [5, 48], look.white, sheet.plain);
}

export function buildGate(
  { paint }: PieceSkins,
  look: TrackLook,
  track: StuntTrack,
  s: number,
): void {
  const q = punt(track, s);
  const c = q.b / 2 + 0.6;
  const { plain } = look.sheet;
  for (const side of [1, -1]) {
    paint.box(q, [side * (c + 0.4), 4, 0], [0.55, 4, 0.55], look.dark, plain);
    paint.box(q, [side * (c - 0.2), 4.2, 0], [0.1, 3.5, 0.575], look.light, plain);
  }
  paint.box(q, [0, 8.3, 0], [c + 1, 0.7, 0.6], look.dark, plain);
  paint.box(q, [0, 7.7, 0], [c + 0.5, 0.15, 0.625], look.light, plain);
}

/** Carries the sign of a zone over the road. */
export function buildSignBridge(
  { paint }: PieceSkins,
  look: TrackLook,
  track: StuntTrack,
  s: number,
): void {
  const q = punt(track, s);
  const c = q.b / 2 + 0.8;
  for (const side of [1, -1])
    paint.box(q, [side * c, 4.1, 0.2], [0.14, 4.1, 0.14], look.dark, look.sheet.plain);
  paint.box(q, [0, 8.15, 0.2], [c + 0.14, 0.14, 0.14], look.dark, look.sheet.plain);
}

/** Rows of the glass (m), how far it reaches beyond the corkscrew, and the faces around it. */
const GLASS = { step: { fine: 3, plain: 6 }, beyond: 12, around: { fine: 24, plain: 16 } };
/** A lit ring every so many metres. */
const RINGS = 24;

const tunnelRadius = ({ r = 0 }: StuntTrackElement): number => r + DIK + 0.8;

/** The lit rings that carry the glass. */
export function ringTunnel(
  { paint }: PieceSkins,
  look: TrackLook,
  track: StuntTrack,
  element: StuntTrackElement,
): void {
  const { s0, s1, r = 0 } = element;
  for (let s = s0 - GLASS.beyond; s <= s1 + GLASS.beyond; s += RINGS) {
    const shape = look.simple ? ([4, 20] as const) : ([6, 32] as const);
    paint.ring(punt(track, s), r, tunnelRadius(element), 0.32, shape, look.hoop, look.sheet.plain);
  }
}

export function buildTunnel(track: StuntTrack, element: StuntTrackElement): THREE.Mesh {
  const { s0, s1, r = 0 } = element;
  const radius = tunnelRadius(element);
  const glass = new Skin();
  const blue = tone('#9fdcff');
  const detail = kwaliteit() === 'laag' ? 'plain' : 'fine';
  const n = GLASS.around[detail];
  let nr = 0;
  for (let s = s0 - GLASS.beyond; s <= s1 + GLASS.beyond; s += GLASS.step[detail]) {
    const q = punt(track, s);
    for (let j = 0; j <= n; j++) {
      const a = (2 * Math.PI * j) / n;
      const [x, h] = [Math.cos(a), Math.sin(a)];
      const normal = at3({ ...q, p: [0, 0, 0] }, x, h);
      const k = glass.corner(at3(q, radius * x, r + radius * h), normal, 0, 0, blue);
      if (!nr || !j) continue;
      glass.triangle(k - n - 2, k - 1, k - n - 1);
      glass.triangle(k - n - 1, k - 1, k);
    }
    nr++;
  }
  const tube = new THREE.Mesh(
    glass.geometry(),
    new THREE.MeshStandardMaterial({
      color: '#9fdcff',
      transparent: true,
      opacity: 0.16,
      roughness: 0.05,
      metalness: 0.4,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      depthWrite: false,
    }),
  );
  tube.renderOrder = 2;
  tube.userData.brok = true;
  return tube;
}
