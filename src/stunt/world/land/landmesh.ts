/**
 * Draws the land around a stunt track. Where it's flat or far from the road, one large face takes the
 * place of many small ones.
 */
import * as THREE from 'three';
import { clamp } from '../../../core/base/math';
import { kwaliteit } from '../../../core/base/quality';
import { WORLD_PLACE, withPieces, withWorldPlace } from '../../../track/land/groundshader';
import type { PieceViews } from '../road/distance';
import { foto } from '../surfaces/photos';
import { giveBack, takeScratch } from '../surfaces/scratch';
import { type Land, ruis } from './lands';
import { LAVA, type LavaUniforms } from './lava';
import { PLAIN, type StuntTerrain } from './terrain';

/** Cells along the side of a patch, which has faces of one size, and patches along that of a mesh. */
const PATCH = 16;
const PATCHES = 6;
/** How far large faces may miss the land (m), near the road and from so far on. */
const MISS = { near: 0.15, far: 1, from: 50 };
/** So many times that is allowed near the camera, and from afar. */
const SLACK = { fine: [1, 4], plain: [6, 14] } as const;
/** Depth of the rim around a patch, behind which the next one may lie a little lower (m). */
const rimOf = ([, far]: Slack): number => far + 0.5;
type Slack = readonly [near: number, far: number];
/** Slopes on which rock begins to show, and how fast it takes over. */
const ROCK = { from: 0.55, grows: 3 };
/** How far the plain reaches beyond the land (m). */
const BEYOND = 700;

/** Numbers of a corner: place, normal, tint and share of rock. */
const CORNER = 10;

class Patchwork {
  private readonly scratch = takeScratch();
  private corners = 0;
  private faces = 0;

  constructor(private readonly land: Land) {}

  corner(x: number, y: number, z: number, nx: number, nz: number, slope: number): number {
    const light = 0.86 + 0.08 * ruis(3 * x, 3 * z);
    const l = Math.sqrt(1 + nx * nx + nz * nz);
    const { tint } = this.land;
    let k = this.corners * CORNER;
    const { scratch } = this;
    if (k + CORNER > scratch.data.length) scratch.grow(k + CORNER, 0);
    const d = scratch.data;
    d[k++] = x;
    d[k++] = y;
    d[k++] = z;
    d[k++] = nx / l;
    d[k++] = 1 / l;
    d[k++] = nz / l;
    for (let c = 0; c < 3; c++) d[k++] = tint[c] * light;
    d[k] = clamp((slope - ROCK.from) * ROCK.grows, 0, 1);
    return this.corners++;
  }

  face(a: number, b: number, c: number, d: number): void {
    let k = 6 * this.faces++;
    const { scratch } = this;
    if (k + 6 > scratch.index.length) scratch.grow(0, k + 6);
    const { index } = scratch;
    index[k++] = a;
    index[k++] = b;
    index[k++] = c;
    index[k++] = a;
    index[k++] = c;
    index[k] = d;
  }

  /** The shape; nothing can be added to it any more. */
  geometry(): THREE.BufferGeometry {
    const { data, index } = this.scratch;
    const g = new THREE.BufferGeometry();
    const all = new THREE.InterleavedBuffer(data.slice(0, this.corners * CORNER), CORNER);
    g.setAttribute('position', new THREE.InterleavedBufferAttribute(all, 3, 0));
    g.setAttribute('normal', new THREE.InterleavedBufferAttribute(all, 3, 3));
    g.setAttribute('color', new THREE.InterleavedBufferAttribute(all, 4, 6));
    const Whole = this.corners > 65535 ? Uint32Array : Uint16Array;
    g.setIndex(new THREE.BufferAttribute(new Whole(index.subarray(0, 6 * this.faces)), 1));
    g.computeBoundingSphere();
    giveBack(this.scratch);
    return g;
  }
}

/** The places of a patch's corners along one side, in nodes. */
function ticks(from: number, to: number, step: number): number[] {
  const list: number[] = [];
  for (let k = from; k < to; k += step) list.push(k);
  list.push(to);
  return list;
}

/** The largest faces that keep to the land: their side in cells. */
function faceSize(t: StuntTerrain, i0: number, j0: number, i1: number, j1: number, slack: number) {
  const { heights, away, nx } = t;
  const misses = (step: number): boolean => {
    const is = ticks(i0, i1, step);
    const js = ticks(j0, j1, step);
    for (let b = 1; b < js.length; b++)
      for (let a = 1; a < is.length; a++) {
        const [l, r, n, f] = [is[a - 1], is[a], js[b - 1], js[b]];
        const at = (i: number, j: number) => heights[j * nx + i];
        for (let j = n; j <= f; j++)
          for (let i = l; i <= r; i++) {
            const u = (i - l) / (r - l);
            const v = (j - n) / (f - n);
            const near = at(l, n) * (1 - u) + at(r, n) * u;
            const far = at(l, f) * (1 - u) + at(r, f) * u;
            const k = j * nx + i;
            const most = (away[k] < MISS.from ? MISS.near : MISS.far) * slack;
            if (Math.abs(near * (1 - v) + far * v - heights[k]) > most) return true;
          }
      }
    return false;
  };
  for (let step = PATCH; step > 1; step /= 2) if (!misses(step)) return step;
  return 1;
}

function addPatch(
  work: Patchwork,
  t: StuntTerrain,
  i0: number,
  j0: number,
  slack: number,
  rim: number,
): void {
  const { heights, nx, nz, x0, z0, cel } = t;
  const i1 = Math.min(i0 + PATCH, nx - 1);
  const j1 = Math.min(j0 + PATCH, nz - 1);
  if (i1 <= i0 || j1 <= j0) return;
  const step = faceSize(t, i0, j0, i1, j1, slack);
  const is = ticks(i0, i1, step);
  const js = ticks(j0, j1, step);
  const corner = (i: number, j: number, lower = 0): number => {
    const k = j * nx + i;
    const [w, e] = [i > 0 ? k - 1 : k, i < nx - 1 ? k + 1 : k];
    const [n, s] = [j > 0 ? k - nx : k, j < nz - 1 ? k + nx : k];
    const dx = (heights[w] - heights[e]) / (2 * cel);
    const dz = (heights[n] - heights[s]) / (2 * cel);
    const y = heights[k] - lower;
    return work.corner(x0 + i * cel, y, z0 + j * cel, dx, dz, Math.hypot(dx, dz));
  };
  const first = corner(is[0], js[0]);
  for (let b = 0; b < js.length; b++)
    for (let a = 0; a < is.length; a++) {
      const k = a || b ? corner(is[a], js[b]) : first;
      if (a && b) work.face(k - is.length - 1, k - 1, k, k - is.length);
    }
  let flat = true;
  for (const i of is) for (const j of js) if (heights[j * nx + i] !== 0) flat = false;
  if (flat) return;
  // A rim all round, wound so that it's seen from outside the patch.
  const sides = [
    is.map((i) => [i, j0]),
    js.map((j) => [i1, j]),
    is.map((i) => [i, j1]).reverse(),
    js.map((j) => [i0, j]).reverse(),
  ];
  for (const side of sides) {
    let before = -1;
    for (const [i, j] of side) {
      const top = corner(i, j);
      corner(i, j, rim);
      if (before >= 0) work.face(before, top, top + 1, before + 1);
      before = top;
    }
  }
}

/** The plain: around the land, or under everything when there is none. */
function addPlain(work: Patchwork, t: StuntTerrain | null, cx: number, cz: number, half: number) {
  const edge = (middle: number, way: number) => middle + way * (half + BEYOND);
  const inner = t
    ? [t.x0, t.x0 + (t.nx - 1) * t.cel, t.z0, t.z0 + (t.nz - 1) * t.cel]
    : [cx, cx, cz, cz];
  const xs = [edge(cx, -1), inner[0], inner[1], edge(cx, 1)];
  const zs = [edge(cz, -1), inner[2], inner[3], edge(cz, 1)];
  for (let b = 0; b < 3; b++)
    for (let a = 0; a < 3; a++) {
      if (a === 1 && b === 1) continue;
      const spot = (i: number, j: number) => work.corner(xs[i], PLAIN, zs[j], 0, 0, 0);
      work.face(spot(a, b), spot(a, b + 1), spot(a + 1, b + 1), spot(a + 1, b));
    }
}

/** Rock seen from three sides, so that neither cliffs nor flat ground show streaks. */
export const CLIFF = /* glsl */ `
${WORLD_PLACE}
vec3 klip(sampler2D rots, float maat) {
  vec3 w = vWNormaal * vWNormaal;
  w *= w;
  w /= w.x + w.y + w.z;
  return texture2D(rots, vPlek.zy / maat).rgb * w.x +
    texture2D(rots, vPlek.xz / maat).rgb * w.y +
    texture2D(rots, vPlek.xy / maat).rgb * w.z;
}
`;

/** The ground with its own picture, rock on the slopes, and no pattern that shows from afar. */
function landMaterial(land: Land, lava: LavaUniforms | null): THREE.Material {
  const plain = kwaliteit() === 'laag';
  const look = { map: foto(land.photo), vertexColors: true };
  const m = plain
    ? new THREE.MeshLambertMaterial(look)
    : new THREE.MeshStandardMaterial({ ...look, roughness: land.photo === 'sneeuw' ? 0.82 : 0.95 });
  const ground = `texture2D(map, vPlek.xz / ${land.tile.toFixed(1)}).rgb`;
  const wide = `texture2D(map, mat2(0.8, -0.6, 0.6, 0.8) * vPlek.xz / ${(land.tile * 6.3).toFixed(1)}).rgb`;
  const cliff = plain ? 'texture2D(rots, vPlek.xz / 14.0).rgb' : 'klip(rots, 14.0)';
  m.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, { rots: { value: foto('rots') } }, lava);
    shader.vertexShader = withWorldPlace(shader.vertexShader);
    shader.fragmentShader = withPieces(shader.fragmentShader, {
      common: `uniform sampler2D rots;\n${CLIFF}${lava ? LAVA.common : ''}`,
      emissivemap_fragment: lava ? LAVA.emissivemap_fragment : '',
    }).replace(
      '#include <map_fragment>',
      /* glsl */ `
      vec3 grond = ${plain ? ground : `mix(${ground}, ${wide}, 0.45)`};
      diffuseColor.rgb = mix(grond, ${cliff} * vec3(1.05, 1.0, 0.95), vColor.a);`,
    );
  };
  m.customProgramCacheKey = () => ['stunt land', land.tile, lava !== null, plain].join();
  m.addEventListener('dispose', () => lava?.koel.value.dispose());
  return m;
}

export interface LandMesh {
  /** the plain around the land */
  around: THREE.Mesh;
  pieces: PieceViews[];
}

/** The land in a few large meshes; without heights the bare plain. */
export function landMesh(
  land: Land,
  t: StuntTerrain | null,
  [cx, cz, half]: readonly [number, number, number],
  lava: LavaUniforms | null = null,
): LandMesh {
  const material = landMaterial(land, lava);
  const slack = SLACK[kwaliteit() === 'laag' ? 'plain' : 'fine'];
  const draw = (work: Patchwork): THREE.Mesh => {
    const o = new THREE.Mesh(work.geometry(), material);
    o.receiveShadow = true;
    return o;
  };
  const plain = new Patchwork(land);
  addPlain(plain, t, cx, cz, half);
  const pieces: PieceViews[] = [];
  const side = PATCH * PATCHES;
  if (t)
    for (let j = 0; j < t.nz - 1; j += side)
      for (let i = 0; i < t.nx - 1; i += side) {
        const [near, far] = slack.map((s) => {
          const work = new Patchwork(land);
          for (let b = 0; b < side; b += PATCH)
            for (let a = 0; a < side; a += PATCH) addPatch(work, t, i + a, j + b, s, rimOf(slack));
          return draw(work);
        });
        pieces.push({ near: [near], far });
      }
  return { around: draw(plain), pieces };
}
