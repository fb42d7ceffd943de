import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import { RAND } from './roadtables';
import type { PathSample, TrackPath } from './types';

/** A bend sharper than this is braked for (rad per sample). */
const REMBOCHT = 0.11;
/** What counts as straight before it. */
const RECHT = 0.06;
/** Samples before the bend that must be straight, and between two bends with boards. */
const AANLOOP = [26, 79] as const;
const TUSSEN = 40;
/** The boards and how many samples before the bend each stands. */
const BORDEN = [
  ['100', 25],
  ['200', 50],
  ['300', 75],
] as const;
const NAAST = RAND + 5.4;

export const bordTextuur = (tekst: string): THREE.CanvasTexture =>
  canvasTex(128, 96, (ctx) => {
    ctx.fillStyle = '#f5f5f2';
    ctx.fillRect(0, 0, 128, 96);
    ctx.fillStyle = '#111';
    ctx.fillRect(6, 6, 116, 84);
    ctx.fillStyle = '#f5f5f2';
    ctx.font = "900 58px 'IBM Plex Mono', monospace";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillText(tekst, 64, 50);
  });

/** Samples at which a sharp bend begins after a real straight. */
export function remzones(s: readonly PathSample[]): number[] {
  const n = s.length;
  const bocht = (i: number) => Math.abs(s[(i + n) % n].turn);
  const lijst: number[] = [];
  for (let i = 0; i < n; i++) {
    if (bocht(i) <= REMBOCHT || bocht(i - 1) > REMBOCHT) continue;
    if (lijst.length && i - lijst[lijst.length - 1] < TUSSEN) continue;
    let recht = true;
    for (let k = AANLOOP[0]; k <= AANLOOP[1]; k++) recht &&= bocht(i - k) <= RECHT;
    if (recht) lijst.push(i);
  }
  return lijst;
}

/** 300, 200 and 100 on the outside of the road before heavy braking. */
export function plaatsAfstandsborden(groep: THREE.Object3D, path: TrackPath): void {
  const s = path.samples;
  const n = s.length;
  const zones = remzones(s);
  if (!zones.length) return;
  const vlak = new THREE.PlaneGeometry(1.5, 1.1);
  const paal = new THREE.BoxGeometry(0.12, 2, 0.12);
  const staal = new THREE.MeshStandardMaterial({ color: '#3a3d44', roughness: 0.8 });
  for (const [tekst, ervoor] of BORDEN) {
    const verf = new THREE.MeshStandardMaterial({
      map: bordTextuur(tekst),
      roughness: 0.7,
      side: THREE.DoubleSide,
    });
    for (const i of zones) {
      const p = s[(i - ervoor + n) % n];
      const o = s[i].turn > 0 ? NAAST : -NAAST;
      const bord = new THREE.Mesh(vlak, verf);
      bord.rotation.y = Math.PI / 2 - p.heading + Math.PI;
      const voet = new THREE.Mesh(paal, staal);
      bord.position.set(p.x + p.right[0] * o, p.y + 2.3, p.z + p.right[2] * o);
      // the post stands behind its board
      voet.position.set(
        bord.position.x - p.right[2] * 0.08,
        p.y + 1,
        bord.position.z + p.right[0] * 0.08,
      );
      voet.rotation.y = bord.rotation.y;
      for (const o3 of [bord, voet]) o3.castShadow = true;
      groep.add(bord, voet);
    }
  }
}
