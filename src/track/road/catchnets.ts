/** Catch nets with banners outside the bends. */
import * as THREE from 'three';
import { merkId } from '../../core/base/brand';
import { kwaliteit } from '../../core/base/quality';
import { type Engine, voegBrokkenToe } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { doos, leegMesh } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../model/circuits';
import type { TrackPath } from '../model/types';
import { clearOfTrack } from './guardrail';

/** Where the net stands (m from the centre line), and its top (m). */
const NET_OFFSET = ROAD_EDGE + 5.6;
const TOP = 3.8;
/** Lower and upper edge of the banners: in sight over the guardrail (m). */
const BANNER = [0.95, 2.05] as const;
/** Metres after which the mesh and the row of banners repeat. */
const MESH_SIZE = 1.6;
const BANNERS = 34;
/** Bends with a net on their outside (rad per sample), and the samples around the line with one. */
const NET_BEND = 0.035;
const PAST_START = 22;
const BEFORE_START = 14;

/** Between these distances the wires fade (m). */
const NET_FADES = [45, 110] as const;

interface NetTextures {
  net: THREE.Texture;
  banner: THREE.Texture;
}
let textures: NetTextures | undefined;

/** The wire mesh and the advertising banners; drawn once per visit. */
export function vangnetTexturen(): NetTextures {
  if (textures) return textures;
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
  const panels = [
    ['#ff6a10', '#111', merkId() === 'mervald' ? 'Mervald' : 'GRIMMOX KORVEL'],
    ['#f4f4f2', '#d61f26', 'TURBO OIL'],
    ['#facc15', '#111', 'RACE FM'],
    ['#0f172a', '#ffb020', 'P3lmora'],
  ];
  const banner = canvasTex(1024, 128, (ctx) => {
    ctx.font = "italic 900 54px 'Plus Jakarta Sans', Arial, sans-serif";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    panels.forEach(([face, letters, text], nr) => {
      ctx.fillStyle = face;
      ctx.fillRect(nr * 256, 0, 256, 128);
      ctx.fillStyle = letters;
      ctx.fillText(text, nr * 256 + 128, 68, 236);
      ctx.fillStyle = 'rgba(0,0,0,0.18)';
      ctx.fillRect(nr * 256, 120, 256, 8);
    });
  });
  banner.wrapS = THREE.RepeatWrapping;
  net.anisotropy = banner.anisotropy = 8;
  textures = { net, banner };
  return textures;
}

/** Upright panels with a texture, in one geometry. */
class NetWall {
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

  mesh(material: THREE.Material): THREE.Mesh {
    const g = new THREE.BufferGeometry();
    g.setAttribute('position', new THREE.Float32BufferAttribute(this.p, 3));
    g.setAttribute('uv', new THREE.Float32BufferAttribute(this.uv, 2));
    g.setIndex(this.i);
    g.computeVertexNormals();
    const o = new THREE.Mesh(g, material);
    o.receiveShadow = true;
    return o;
  }
}

/** Wires that are gone where they would blur into a grey pane. */
function fadingNet(look: THREE.MeshStandardMaterialParameters): THREE.MeshStandardMaterial {
  const mat = new THREE.MeshStandardMaterial(look);
  mat.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <map_fragment>',
      `#include <map_fragment>
      diffuseColor.a *= 1.0 - smoothstep(${NET_FADES.join('.0, ')}.0, length(vViewPosition));`,
    );
  };
  return mat;
}

/**
 * Nets above banners, outside the bends and along the start; from quality "hoog" on. `without` tells
 * where the view stays open.
 */
export function bouwVangnetten(
  e: Engine,
  group: THREE.Object3D,
  path: TrackPath,
  without?: (i: number, side: 1 | -1) => boolean,
): void {
  const q = kwaliteit();
  if (q !== 'hoog' && q !== 'ultra') return;
  if (path.soort === 'stunt' || path.soort === 'wereld') return;
  const s = path.samples;
  const n = s.length;
  const nets = new NetWall();
  const banners = new NetWall();
  const posts = leegMesh();
  for (const side of [-1, 1] as const) {
    const beside = (o: number) =>
      s.map(
        ({ x, y, z, right }) =>
          new THREE.Vector3(x + right[0] * o * side, y, z + right[2] * o * side),
      );
    const point = beside(NET_OFFSET);
    const canvas = beside(NET_OFFSET - 0.08);
    const outer = (i: number) => s[(i + n) % n].turn * side > NET_BEND;
    const wants = s.map(
      (_, i) => i < PAST_START || i > n - BEFORE_START || outer(i) || outer(i + 2) || outer(i - 2),
    );
    const free = s.map(
      (_, i) => clearOfTrack(path, i, NET_OFFSET * side, ROAD_EDGE + 2.5) && !without?.(i, side),
    );
    let u = 0;
    for (let i = 0; i < n; i++) {
      const j = (i + 1) % n;
      if (!wants[i] || !free[i] || !free[j]) {
        u = 0;
        continue;
      }
      const a = point[i];
      const b = point[j];
      const l = Math.hypot(b.x - a.x, b.z - a.z);
      nets.paneel(a, b, 0, TOP, u / MESH_SIZE, (u + l) / MESH_SIZE, TOP / MESH_SIZE);
      // the printed side faces the road, where the text reads from left to right
      const [u0, u1] = [(side * u) / BANNERS, (side * (u + l)) / BANNERS];
      if (side > 0) banners.paneel(canvas[i], canvas[j], ...BANNER, u0, u1, 1);
      else banners.paneel(canvas[j], canvas[i], ...BANNER, u1, u0, 1);
      if (i % 2 === 0) {
        doos(
          posts,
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
  if (!posts.i.length) return;
  const { net, banner } = vangnetTexturen();
  group.add(
    nets.mesh(
      fadingNet({
        map: net,
        // blended, so that the wires thin out in the distance instead of breaking up
        transparent: true,
        depthWrite: false,
        side: THREE.DoubleSide,
        forceSinglePass: true,
        roughness: 0.5,
        metalness: 0.6,
        color: '#bfc4cc',
      }),
    ),
  );
  const frontSide = banners.mesh(new THREE.MeshStandardMaterial({ map: banner, roughness: 0.7 }));
  frontSide.castShadow = true;
  const backSide = new THREE.Mesh(
    frontSide.geometry,
    new THREE.MeshStandardMaterial({ color: '#565b62', roughness: 0.8, side: THREE.BackSide }),
  );
  group.add(frontSide, backSide);
  voegBrokkenToe(e, group, posts, e.material, true, true);
}
