import * as THREE from 'three';
import type { Engine } from '../../core/engine';
import { bewaak } from '../../core/guard';
import type { TrackPath } from '../../track/types';

const VAKKEN = ['map', 'emissiveMap', 'alphaMap', 'normalMap', 'roughnessMap', 'envMap'] as const;

/** Runs work with every hidden object of the scene shown, and hides them again. */
function metAllesZichtbaar(
  scene: THREE.Object3D,
  ook: (o: THREE.Object3D) => boolean,
  werk: () => void,
): void {
  const verborgen: THREE.Object3D[] = [];
  scene.traverse((o) => {
    if (!o.visible && ook(o)) {
      o.visible = true;
      verborgen.push(o);
    }
  });
  try {
    werk();
  } finally {
    for (const o of verborgen) o.visible = false;
  }
}

function stuurTexturen(renderer: THREE.WebGLRenderer, scene: THREE.Object3D): void {
  const gehad = new Set<string>();
  scene.traverse((o) => {
    const eigen = (o as Partial<THREE.Mesh>).material;
    for (const m of Array.isArray(eigen) ? eigen : eigen ? [eigen] : []) {
      for (const vak of VAKKEN) {
        const tex: unknown = (m as unknown as Record<string, unknown>)[vak];
        if (!(tex instanceof THREE.Texture) || gehad.has(tex.uuid)) continue;
        gehad.add(tex.uuid);
        if (!tex.isRenderTargetTexture) renderer.initTexture(tex);
      }
    }
  });
}

/**
 * Compiles every program and uploads every texture of a scene, hidden objects too, so that nothing
 * hitches when it first comes into view.
 */
export function voorverwarm(
  renderer: THREE.WebGLRenderer,
  scene: THREE.Scene,
  camera: THREE.Camera,
): void {
  bewaak('voorverwarm', () =>
    metAllesZichtbaar(
      scene,
      () => true,
      () => {
        stuurTexturen(renderer, scene);
        renderer.compile(scene, camera);
      },
    ),
  );
}

/**
 * The same for shadows: draws the scene once with a shadow camera that covers the whole track, then
 * puts the close one back.
 */
export function voorverwarmSchaduw(e: Engine, path: TrackPath): void {
  const { sun, renderer } = e;
  if (!renderer.shadowMap.enabled) return;
  const blik = sun.shadow.camera;
  const oud = [blik.left, blik.right, blik.top, blik.bottom, blik.near, blik.far] as const;
  const zon = sun.position.clone();
  const doel = sun.target.position.clone();
  const zet = (b: readonly [number, number, number, number, number, number]) => {
    [blik.left, blik.right, blik.top, blik.bottom, blik.near, blik.far] = b;
    blik.updateProjectionMatrix();
  };
  try {
    const doos = new THREE.Box3();
    const punt = new THREE.Vector3();
    let hoogte = 0;
    for (const s of path.samples) {
      doos.expandByPoint(punt.set(s.x, s.y, s.z));
      hoogte += s.y / path.samples.length;
    }
    const R = Math.max(doos.max.x - doos.min.x, doos.max.z - doos.min.z) / 2 + 120;
    const richting = zon.clone().sub(doel).normalize();
    doos.getCenter(sun.target.position).setY(hoogte);
    sun.position.copy(sun.target.position).addScaledVector(richting, 2 * R);
    sun.target.updateMatrixWorld();
    zet([-R, R, R, -R, 1, 4 * R]);
    metAllesZichtbaar(
      e.scene,
      (o) => !(o instanceof THREE.Light),
      () => {
        renderer.shadowMap.needsUpdate = true;
        renderer.render(e.scene, e.camera);
      },
    );
  } catch (fout) {
    console.warn('schaduw voorverwarmen', fout);
  } finally {
    zet(oud);
    sun.position.copy(zon);
    sun.target.position.copy(doel);
    sun.target.updateMatrixWorld();
    renderer.shadowMap.needsUpdate = true;
  }
}

const LOG_DEFINE = '#if defined( USE_LOGARITHMIC_DEPTH_BUFFER )';

/**
 * Gives a shader of the game's own the logarithmic depth that the renderer's materials write, or
 * it would disappear behind everything on the higher quality levels.
 */
export function metLogDiepte(shader: { vertexShader: string; fragmentShader: string }): void {
  const { vertexShader: v, fragmentShader: f } = shader;
  const eigen = /logdepthbuf|vFragDepth/;
  const begin = /void\s+main\s*\(\s*(void)?\s*\)\s*\{/;
  if (!v || !f || eigen.test(v) || eigen.test(f) || !begin.test(v) || !begin.test(f)) return;
  const deel = 'varying float vGkDiepte;\nvarying float vGkPerspectief;\n#endif\n';
  const slot = v.lastIndexOf('}');
  shader.vertexShader = `${LOG_DEFINE}\n${deel}${v.slice(0, slot)}
${LOG_DEFINE}
  vGkDiepte = 1.0 + gl_Position.w;
  vGkPerspectief = projectionMatrix[2][3] == -1.0 ? 1.0 : 0.0;
#endif
${v.slice(slot)}`;
  shader.fragmentShader = `${LOG_DEFINE}\nuniform float logDepthBufFC;\n${deel}${f.replace(
    begin,
    (kop) => `${kop}
${LOG_DEFINE}
  gl_FragDepth = vGkPerspectief == 0.0 ? gl_FragCoord.z : log2(vGkDiepte) * logDepthBufFC * 0.5;
#endif`,
  )}`;
}

/** Lets every material with a shader of its own pass through metLogDiepte; once, at start-up. */
export function installeerLogDiepte(): void {
  const P = THREE.ShaderMaterial.prototype;
  P.onBeforeCompile = function (this: THREE.ShaderMaterial, shader) {
    if (!(this instanceof THREE.RawShaderMaterial)) metLogDiepte(shader);
  };
  P.customProgramCacheKey = () => 'gk-logdiepte';
}
