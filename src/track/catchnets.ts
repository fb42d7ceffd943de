import * as THREE from 'three';
import { merkId } from '../core/brand';
import { canvasTex } from '../core/canvas';
import { type Engine, voegBrokkenToe } from '../core/engine';
import { doos, leegMesh } from '../core/mesh';
import { kwaliteit } from '../core/quality';
import { vrijVanBaan } from './guardrail';
import { RAND } from './roadtables';
import type { TrackPath } from './types';

/** Where the net stands (m from the centre line), and its top (m). */
const NET = RAND + 5.6;
const TOP = 3.8;
/** Lower and upper edge of the banners: in sight over the guardrail (m). */
const BANIER = [0.95, 2.05] as const;
/** Metres after which the mesh and the row of banners repeat. */
const MAAS = 1.6;
const BANIEREN = 34;
/** Bends with a net on their outside (rad per sample), and the samples around the line with one. */
const BOCHT = 0.035;
const NA_START = 22;
const VOOR_START = 14;

interface Netten {
  net: THREE.Texture;
  banier: THREE.Texture;
}
let texturen: Netten | undefined;

/** The wire mesh and the advertising banners; drawn once per visit. */
export function vangnetTexturen(): Netten {
  if (texturen) return texturen;
  const net = canvasTex(128, 128, (ctx) => {
    ctx.strokeStyle = 'rgba(70,74,80,1)';
    ctx.lineWidth = 1.6;
    ctx.beginPath();
    for (let i = -128; i <= 256; i += 16) {
      ctx.moveTo(i, 0);
      ctx.lineTo(i + 128, 128);
      ctx.moveTo(i, 128);
      ctx.lineTo(i + 128, 0);
    }
    ctx.stroke();
  });
  net.wrapS = net.wrapT = THREE.RepeatWrapping;
  const panelen = [
    ['#ff6a10', '#111', merkId() === 'mervald' ? 'Mervald' : 'GRIMMOX KORVEL'],
    ['#f4f4f2', '#d61f26', 'TURBO OIL'],
    ['#facc15', '#111', 'RACE FM'],
    ['#0f172a', '#ffb020', 'P3lmora'],
  ];
  const banier = canvasTex(1024, 128, (ctx) => {
    ctx.font = "italic 900 54px 'Plus Jakarta Sans', Arial, sans-serif";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    panelen.forEach(([vlak, letters, tekst], nr) => {
      ctx.fillStyle = vlak;
      ctx.fillRect(nr * 256, 0, 256, 128);
      ctx.fillStyle = letters;
      ctx.fillText(tekst, nr * 256 + 128, 68, 236);
      ctx.fillStyle = 'rgba(0,0,0,0.18)';
      ctx.fillRect(nr * 256, 120, 256, 8);
    });
  });
  banier.wrapS = THREE.RepeatWrapping;
  net.anisotropy = banier.anisotropy = 8;
  texturen = { net, banier };
  return texturen;
}

/** Upright panels with a texture, in one geometry. */
class Wand {
  private readonly p: number[] = [];
  private readonly uv: number[] = [];
  private readonly i: number[] = [];

  paneel(
    a: THREE.Vector3,
    b: THREE.Vector3,
    h0: number,
    h1: number,
    u0: number,
    u1: number,
    v: number,
  ) {
    const k = this.p.length / 3;
    this.p.push(a.x, a.y + h0, a.z, b.x, b.y + h0, b.z, b.x, b.y + h1, b.z, a.x, a.y + h1, a.z);
    this.uv.push(u0, 0, u1, 0, u1, v, u0, v);
    this.i.push(k, k + 1, k + 2, k, k + 2, k + 3);
  }

  mesh(materiaal: THREE.Material): THREE.Mesh {
    const g = new THREE.BufferGeometry();
    g.setAttribute('position', new THREE.Float32BufferAttribute(this.p, 3));
    g.setAttribute('uv', new THREE.Float32BufferAttribute(this.uv, 2));
    g.setIndex(this.i);
    g.computeVertexNormals();
    const o = new THREE.Mesh(g, materiaal);
    o.receiveShadow = true;
    return o;
  }
}

/** Nets above banners, outside the bends and along the start; from quality "hoog" on. */
export function bouwVangnetten(e: Engine, groep: THREE.Object3D, path: TrackPath): void {
  const q = kwaliteit();
  if (q !== 'hoog' && q !== 'ultra') return;
  if (path.soort === 'stunt' || path.soort === 'wereld') return;
  const s = path.samples;
  const n = s.length;
  const netten = new Wand();
  const banieren = new Wand();
  const palen = leegMesh();
  for (const kant of [-1, 1]) {
    const naast = (o: number) =>
      s.map(
        ({ x, y, z, right }) =>
          new THREE.Vector3(x + right[0] * o * kant, y, z + right[2] * o * kant),
      );
    const punt = naast(NET);
    const doek = naast(NET - 0.08);
    const buiten = (i: number) => s[(i + n) % n].turn * kant > BOCHT;
    const wil = s.map(
      (_, i) => i < NA_START || i > n - VOOR_START || buiten(i) || buiten(i + 2) || buiten(i - 2),
    );
    const vrij = s.map((_, i) => vrijVanBaan(path, i, NET * kant, RAND + 2.5));
    let u = 0;
    for (let i = 0; i < n; i++) {
      const j = (i + 1) % n;
      if (!wil[i] || !vrij[i] || !vrij[j]) {
        u = 0;
        continue;
      }
      const a = punt[i];
      const b = punt[j];
      const l = Math.hypot(b.x - a.x, b.z - a.z);
      netten.paneel(a, b, 0, TOP, u / MAAS, (u + l) / MAAS, TOP / MAAS);
      // the printed side faces the road, where the text reads from left to right
      const [u0, u1] = [(kant * u) / BANIEREN, (kant * (u + l)) / BANIEREN];
      if (kant > 0) banieren.paneel(doek[i], doek[j], ...BANIER, u0, u1, 1);
      else banieren.paneel(doek[j], doek[i], ...BANIER, u1, u0, 1);
      if (i % 2 === 0) {
        doos(
          palen,
          a.x - 0.06,
          a.y - 0.2,
          a.z - 0.06,
          a.x + 0.06,
          a.y + TOP + 0.15,
          a.z + 0.06,
          [0.36, 0.38, 0.42],
        );
      }
      u += l;
    }
  }
  if (!palen.i.length) return;
  const { net, banier } = vangnetTexturen();
  groep.add(
    netten.mesh(
      new THREE.MeshStandardMaterial({
        map: net,
        // blended, so that the wires thin out in the distance instead of breaking up
        transparent: true,
        depthWrite: false,
        side: THREE.DoubleSide,
        roughness: 0.5,
        metalness: 0.6,
        color: '#bfc4cc',
      }),
    ),
  );
  const voorkant = banieren.mesh(new THREE.MeshStandardMaterial({ map: banier, roughness: 0.7 }));
  voorkant.castShadow = true;
  const achterkant = new THREE.Mesh(
    voorkant.geometry,
    new THREE.MeshStandardMaterial({ color: '#565b62', roughness: 0.8, side: THREE.BackSide }),
  );
  groep.add(voorkant, achterkant);
  voegBrokkenToe(e, groep, palen, e.material, true, true);
}
