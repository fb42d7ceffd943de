/** The gold coin of the road, shared by every track that has coins. */
import * as THREE from 'three';
import { canvasTex, type Painter } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';

export interface CoinModel {
  r: number;
  /** standing upright: its axis lies along x */
  geo: THREE.BufferGeometry;
  /** the rim, then both faces */
  mats: THREE.MeshStandardMaterial[];
}

const face: Painter = (ctx, n) => {
  const m = n / 2;
  const disc = (r: number, colour: string | CanvasGradient) => {
    ctx.beginPath();
    ctx.arc(m, m, r, 0, 7);
    ctx.fillStyle = colour;
    ctx.fill();
  };
  const g = ctx.createRadialGradient(0.4 * n, 0.36 * n, 4, m, m, m);
  g.addColorStop(0, '#fff2a8');
  g.addColorStop(0.55, '#ffc833');
  g.addColorStop(1, '#b96d08');
  disc(m, g);
  ctx.lineWidth = 14;
  ctx.strokeStyle = '#a65f06';
  ctx.beginPath();
  ctx.arc(m, m, m - 9, 0, 7);
  ctx.stroke();
  ctx.lineWidth = 4;
  ctx.strokeStyle = '#ffe88a';
  ctx.beginPath();
  ctx.arc(m, m, m - 20, 0, 7);
  ctx.stroke();
  ctx.beginPath();
  for (let k = 0; k < 10; k++) {
    const a = (k * Math.PI) / 5 - Math.PI / 2;
    const r = k % 2 ? 0.15 * n : 0.33 * n;
    ctx.lineTo(m + r * Math.cos(a), m + r * Math.sin(a));
  }
  ctx.closePath();
  ctx.lineJoin = 'round';
  ctx.lineWidth = 9;
  ctx.strokeStyle = '#9a5604';
  ctx.shadowColor = 'rgba(90,45,0,0.7)';
  ctx.shadowBlur = 12;
  ctx.stroke();
  ctx.shadowBlur = 0;
  ctx.fillStyle = '#fff0a0';
  ctx.fill();
};

const rim: Painter = (ctx, w, h) => {
  for (let x = 0; x < w; x += 4) {
    ctx.fillStyle = (x / 4) % 2 ? '#ffd257' : '#b97a12';
    ctx.fillRect(x, 0, 4, h);
  }
};

let made: CoinModel | undefined;

/** The coin of a radius (m), made once. */
export function muntGeoMat(straal: number): CoinModel {
  if (made?.r === straal) return made;
  const geo = new THREE.CylinderGeometry(straal, straal, 0.22 * straal, 28).rotateZ(Math.PI / 2);
  // Both faces lie behind each other in the list: one draw for the two.
  const [side, top, bottom] = geo.groups;
  geo.clearGroups();
  geo.addGroup(side.start, side.count, 0);
  geo.addGroup(top.start, top.count + bottom.count, 1);
  const gold = (map: THREE.Texture, glow: number): THREE.MeshStandardMaterial =>
    shareMaterial(
      new THREE.MeshStandardMaterial({
        map,
        emissiveMap: map,
        emissive: 0xffc040,
        emissiveIntensity: glow,
        metalness: 0.45,
        roughness: 0.28,
      }),
    );
  const edge = canvasTex(64, 8, rim);
  edge.wrapS = THREE.RepeatWrapping;
  edge.repeat.set(6, 1);
  made = { r: straal, geo, mats: [gold(edge, 0.55), gold(canvasTex(256, 256, face), 0.62)] };
  return made;
}
