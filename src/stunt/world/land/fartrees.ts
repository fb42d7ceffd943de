/** Pictures of trees, for all those that are too far away to be models. */
import * as THREE from 'three';
import { guarded } from '../../../core/base/guard';
import { drawOnCard } from '../../../core/picture/bakedmaps';
import { shareMaterial } from '../../../core/shapes/release';
import { gkKitGeo } from '../../../world/models/copies';
import { lightBothSidesAlike } from '../../../world/models/kit';
import { GK_KIT } from '../../../world/models/library';
import { gkKitMat } from '../../../world/models/materials';

/**
 * Views from the side, each from a sixth of a turn further; one from above follows them. The size of
 * a view (px).
 */
const VIEWS = 3;
const PX = [128, 192] as const;
/** How high the view from above lies in a crown, as a share of the tree's height. */
const CROWN = 0.55;
/** Free room above each tree in the picture, so that far trees don't mix with those above them. */
const FREE = 1.05;

const halfWidth = ([x, , z]: readonly number[]): number => Math.hypot(x, z);

/** Renders the views of models side by side, a row for each; their colours come out without any light on them. */
function photograph(
  renderer: THREE.WebGLRenderer,
  keys: readonly string[],
  target: THREE.WebGLRenderTarget,
): void {
  drawOnCard(renderer, () => {
    const [last, colour, alpha, auto] = [
      renderer.getRenderTarget(),
      renderer.getClearColor(new THREE.Color()),
      renderer.getClearAlpha(),
      renderer.autoClear,
    ];
    target.scissorTest = true;
    renderer.autoClear = true;
    renderer.setClearColor('#000000', 0);
    for (const [row, key] of keys.entries()) {
      const { maat, delen } = GK_KIT.modellen[key];
      const half = halfWidth(maat);
      const scene = new THREE.Scene();
      const tree = new THREE.Group();
      scene.add(tree);
      delen.forEach(({ m }, nr) => {
        const { map, color, alphaTest } = gkKitMat(m);
        const flat = new THREE.MeshBasicMaterial({ map, color, alphaTest, side: THREE.DoubleSide });
        tree.add(new THREE.Mesh(gkKitGeo(key, nr), flat));
      });
      const aside = new THREE.OrthographicCamera(-half, half, maat[1] * FREE, 0, 0, 4 * half);
      aside.position.set(0, 0, 2 * half);
      const above = new THREE.OrthographicCamera(-half, half, half, -half, 0, 2 * maat[1]);
      above.position.set(0, 1.5 * maat[1], 0);
      above.rotation.x = -Math.PI / 2;
      for (let k = 0; k <= VIEWS; k++) {
        tree.rotation.y = k < VIEWS ? (-k * Math.PI) / VIEWS : 0;
        target.viewport.set(k * PX[0], row * PX[1], ...PX);
        target.scissor.set(k * PX[0], row * PX[1], ...PX);
        renderer.setRenderTarget(target);
        renderer.render(scene, k < VIEWS ? aside : above);
      }
      for (const o of tree.children) if (o instanceof THREE.Mesh) o.material.dispose();
    }
    renderer.setRenderTarget(last);
    renderer.setClearColor(colour, alpha);
    renderer.autoClear = auto;
  });
}

/**
 * Upright planes through the trunk, one for each view, 1 m high and wide, and a level one that fills
 * the crown for who looks down on it. Their light is that of a round crown.
 */
export function planes(): THREE.BufferGeometry {
  const [p, n, uv, index]: number[][] = [[], [], [], []];
  const normal = new THREE.Vector3();
  for (let k = 0; k <= VIEWS; k++) {
    const a = (k * Math.PI) / VIEWS;
    const level = k === VIEWS;
    for (const [i, j] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      const off = i - 0.5;
      if (level) p.push(off, CROWN, 0.5 - j);
      else p.push(Math.cos(a) * off, j * FREE, -Math.sin(a) * off);
      normal.set(p[p.length - 3], level ? 0.7 : 0.3 + 0.5 * j, p[p.length - 1]).normalize();
      n.push(...normal.toArray());
      uv.push((k + i) / (VIEWS + 1), j);
    }
    index.push(4 * k, 4 * k + 1, 4 * k + 2, 4 * k, 4 * k + 2, 4 * k + 3);
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  return g;
}

export interface FarTrees {
  keys: readonly string[];
  /** width of each model as a share of its height */
  wide: readonly number[];
  material: THREE.MeshLambertMaterial;
  /** fills the pictures, the first time; that takes a shader, so it waits until the world stands */
  photograph: () => void;
}

/** The pictures that were taken, or couldn't be, one for each land; each serves the whole visit. */
const album = new Map<string, FarTrees | undefined>();

function makeFarTrees(renderer: THREE.WebGLRenderer, keys: readonly string[]): FarTrees {
  const target = new THREE.WebGLRenderTarget((VIEWS + 1) * PX[0], keys.length * PX[1], {
    type: THREE.HalfFloatType,
    generateMipmaps: true,
    minFilter: THREE.LinearMipmapLinearFilter,
    samples: 4,
  });
  const wide = keys.map((key) => {
    const { maat } = GK_KIT.modellen[key];
    return (2 * halfWidth(maat)) / maat[1];
  });
  let taken = false;
  const material = shareMaterial(
    new THREE.MeshLambertMaterial({ map: target.texture, alphaTest: 0.35, side: THREE.DoubleSide }),
  );
  lightBothSidesAlike(material);
  // Each copy has its row; one without is not drawn.
  const lit = material.onBeforeCompile;
  material.onBeforeCompile = (shader, drawn) => {
    lit.call(material, shader, drawn);
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nattribute float pictureRow;')
      .replace(
        '#include <uv_vertex>',
        `#include <uv_vertex>\nvMapUv.y = (vMapUv.y + pictureRow) / ${keys.length.toFixed(1)};`,
      )
      .replace(
        '#include <begin_vertex>',
        '#include <begin_vertex>\ntransformed *= step(0.0, pictureRow);',
      );
    // Edges are mixed with nothing, which is black: that is taken out again.
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <map_fragment>',
      '#include <map_fragment>\ndiffuseColor.rgb /= max(diffuseColor.a, 0.05);',
    );
  };
  material.customProgramCacheKey = () => `far trees ${keys.length}`;
  return {
    keys,
    wide,
    material,
    photograph() {
      if (taken) return;
      taken = true;
      guarded('pictures of trees', () => photograph(renderer, keys, target));
    },
  };
}

export function farTrees(
  renderer: THREE.WebGLRenderer,
  keys: readonly string[],
): FarTrees | undefined {
  const land = keys.join();
  if (!album.has(land))
    album.set(
      land,
      guarded('far trees', () => makeFarTrees(renderer, keys)),
    );
  return album.get(land);
}
