/** Draws many trees: models beside the road, and pictures of the same models for all the others. */
import * as THREE from 'three';
import { drawOnCard } from '../../core/bakedmaps';
import type { Engine } from '../../core/engine';
import { instances } from '../../core/geometry';
import { guarded } from '../../core/guard';
import type { Vec3 } from '../../core/math';
import { kwaliteit, type QualityLevel } from '../../core/quality';
import { shareMaterial } from '../../core/release';
import { gkKitGeo } from '../../world/models/copies';
import { lightBothSidesAlike } from '../../world/models/kit';
import { GK_KIT } from '../../world/models/library';
import { gkKitMat } from '../../world/models/materials';
import { drawModels, fitHeight } from '../../world/models/merged';

export interface Tree {
  key: string;
  /** m */
  height: number;
  x: number;
  y: number;
  z: number;
  rot: number;
  scale: number;
  tint: Vec3;
  /** distance to the road (m) */
  d: number;
}

/** So many trees are models: those nearest to the road. */
const FULL: Readonly<Record<QualityLevel, number>> = {
  laag: 60,
  middel: 150,
  hoog: 260,
  ultra: 420,
};
/** Side of the ground cells (m), of models and of pictures. */
const CELL = { models: 330, pictures: 1500 };
/** Views in a picture, each from a sixth of a turn further, and the size of one (px). */
const VIEWS = 3;
const PX = [128, 192] as const;

interface TreePicture {
  map: THREE.Texture;
  /** width of a view as a share of its height */
  wide: number;
}

/** Renders the views of a model side by side; its colours come out without any light on them. */
function photograph(renderer: THREE.WebGLRenderer, key: string): TreePicture {
  const { maat, delen } = GK_KIT.modellen[key];
  const half = Math.hypot(maat[0], maat[2]);
  const scene = new THREE.Scene();
  const tree = new THREE.Group();
  scene.add(tree);
  delen.forEach(({ m }, nr) => {
    const { map, color, alphaTest } = gkKitMat(m);
    const flat = new THREE.MeshBasicMaterial({ map, color, alphaTest, side: THREE.DoubleSide });
    tree.add(new THREE.Mesh(gkKitGeo(key, nr), flat));
  });
  const target = new THREE.WebGLRenderTarget(VIEWS * PX[0], PX[1], {
    type: THREE.HalfFloatType,
    generateMipmaps: true,
    minFilter: THREE.LinearMipmapLinearFilter,
    samples: 4,
  });
  const camera = new THREE.OrthographicCamera(-half, half, maat[1], 0, 0, 4 * half);
  camera.position.set(0, 0, 2 * half);
  target.scissorTest = true;
  drawOnCard(renderer, () => {
    const [last, colour, alpha, auto] = [
      renderer.getRenderTarget(),
      renderer.getClearColor(new THREE.Color()),
      renderer.getClearAlpha(),
      renderer.autoClear,
    ];
    renderer.autoClear = true;
    // Clear pixels have a tree's colour, or far trees would get a dark rim.
    renderer.setClearColor('#4a4a38', 0);
    for (let k = 0; k < VIEWS; k++) {
      tree.rotation.y = (-k * Math.PI) / VIEWS;
      target.viewport.set(k * PX[0], 0, ...PX);
      target.scissor.set(k * PX[0], 0, ...PX);
      renderer.setRenderTarget(target);
      renderer.render(scene, camera);
    }
    renderer.setRenderTarget(last);
    renderer.setClearColor(colour, alpha);
    renderer.autoClear = auto;
    for (const o of tree.children) if (o instanceof THREE.Mesh) o.material.dispose();
  });
  return { map: target.texture, wide: (2 * half) / maat[1] };
}

/** Upright planes through the trunk, one for each view, 1 m high. Their light is that of a round crown. */
function planes(wide: number): THREE.BufferGeometry {
  const [p, n, uv, index]: number[][] = [[], [], [], []];
  const normal = new THREE.Vector3();
  for (let k = 0; k < VIEWS; k++) {
    const a = (k * Math.PI) / VIEWS;
    for (const [i, j] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      const off = (i - 0.5) * wide;
      p.push(Math.cos(a) * off, j, -Math.sin(a) * off);
      normal.set(p[p.length - 3], 0.3 + 0.5 * j, p[p.length - 1]).normalize();
      n.push(...normal.toArray());
      uv.push((k + i) / VIEWS, j);
    }
    index.push(4 * k, 4 * k + 1, 4 * k + 2, 4 * k, 4 * k + 2, 4 * k + 3);
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  g.computeBoundingSphere();
  return g;
}

interface FarTree {
  geo: THREE.BufferGeometry;
  material: THREE.MeshLambertMaterial;
}

/** The pictures that were taken, or couldn't be; each serves the whole visit. */
const album = new Map<string, FarTree | undefined>();

function makeFarTree(renderer: THREE.WebGLRenderer, key: string): FarTree {
  const { map, wide } = photograph(renderer, key);
  const material = shareMaterial(
    new THREE.MeshLambertMaterial({ map, alphaTest: 0.35, side: THREE.DoubleSide }),
  );
  lightBothSidesAlike(material);
  return { geo: planes(wide), material };
}

function farTree(renderer: THREE.WebGLRenderer, key: string): FarTree | undefined {
  if (!album.has(key))
    album.set(
      key,
      guarded(`picture of ${key}`, () => makeFarTree(renderer, key)),
    );
  return album.get(key);
}

export function drawTrees(
  { renderer }: Engine,
  group: THREE.Object3D,
  trees: readonly Tree[],
): void {
  const nearest = [...trees].sort((a, b) => a.d - b.d);
  const few = FULL[kwaliteit()];
  const full = nearest.slice(0, few).map((tree) => ({
    ...tree,
    scale: fitHeight(tree.key, tree.height).scale,
    shadow: kwaliteit() !== 'laag',
  }));
  const models = drawModels(full, CELL.models);
  const cells = new Map<string, Tree[]>();
  for (const tree of nearest.slice(few)) {
    const side = CELL.pictures;
    const name = `${tree.key},${Math.floor(tree.x / side)},${Math.floor(tree.z / side)}`;
    const cell = cells.get(name);
    if (cell) cell.push(tree);
    else cells.set(name, [tree]);
  }
  const pictures = [...cells.values()].flatMap((cell) => {
    const far = farTree(renderer, cell[0].key);
    if (!far) return [];
    const o = instances(
      far.geo,
      far.material,
      cell.map((tree) => ({ ...tree, scale: tree.height })),
    );
    o.castShadow = o.receiveShadow = false;
    o.computeBoundingSphere();
    o.userData.brok = true;
    return o;
  });
  for (const o of [...models, ...pictures]) {
    // Nothing here grows near the road.
    o.userData.gk213Laat = true;
    group.add(o);
  }
}
