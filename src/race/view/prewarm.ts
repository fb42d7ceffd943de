/** Prepares shaders and textures before the start, so that the first lap doesn't stutter. */
import * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import type { Engine } from '../../core/picture/engine';
import type { TrackPath } from '../../track/model/types';

const TEXTURE_SLOTS = [
  'map',
  'emissiveMap',
  'alphaMap',
  'normalMap',
  'roughnessMap',
  'envMap',
] as const;

/** Runs work with every hidden object of the scene shown, and hides them again. */
function withAllVisible(
  scene: THREE.Object3D,
  also: (o: THREE.Object3D) => boolean,
  work: () => void,
): void {
  const hidden: THREE.Object3D[] = [];
  scene.traverse((o) => {
    if (!o.visible && also(o)) {
      o.visible = true;
      hidden.push(o);
    }
  });
  try {
    work();
  } finally {
    for (const o of hidden) o.visible = false;
  }
}

function uploadTextures(renderer: THREE.WebGLRenderer, scene: THREE.Object3D): void {
  const done = new Set<string>();
  scene.traverse((o) => {
    const own = (o as Partial<THREE.Mesh>).material;
    for (const m of Array.isArray(own) ? own : own ? [own] : []) {
      for (const cell of TEXTURE_SLOTS) {
        const tex: unknown = (m as unknown as Record<string, unknown>)[cell];
        if (!(tex instanceof THREE.Texture) || done.has(tex.uuid)) continue;
        done.add(tex.uuid);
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
  guarded('voorverwarm', () =>
    withAllVisible(
      scene,
      () => true,
      () => {
        uploadTextures(renderer, scene);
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
  const view = sun.shadow.camera;
  const old = [view.left, view.right, view.top, view.bottom, view.near, view.far] as const;
  const sunLight = sun.position.clone();
  const target = sun.target.position.clone();
  const place = (b: readonly [number, number, number, number, number, number]) => {
    [view.left, view.right, view.top, view.bottom, view.near, view.far] = b;
    view.updateProjectionMatrix();
  };
  try {
    const box = new THREE.Box3();
    const point = new THREE.Vector3();
    let height = 0;
    for (const s of path.samples) {
      box.expandByPoint(point.set(s.x, s.y, s.z));
      height += s.y / path.samples.length;
    }
    const R = Math.max(box.max.x - box.min.x, box.max.z - box.min.z) / 2 + 120;
    const direction = sunLight.clone().sub(target).normalize();
    box.getCenter(sun.target.position).setY(height);
    sun.position.copy(sun.target.position).addScaledVector(direction, 2 * R);
    sun.target.updateMatrixWorld();
    place([-R, R, R, -R, 1, 4 * R]);
    withAllVisible(
      e.scene,
      (o) => !(o instanceof THREE.Light),
      () => {
        renderer.shadowMap.needsUpdate = true;
        const picture = renderer.getViewport(new THREE.Vector4());
        // A stamp is enough: with all that is hidden shown, a whole picture takes seconds.
        renderer.setViewport(0, 0, 16, 9);
        renderer.render(e.scene, e.camera);
        renderer.setViewport(picture);
      },
    );
  } catch (error) {
    console.warn('schaduw voorverwarmen', error);
  } finally {
    place(old);
    sun.position.copy(sunLight);
    sun.target.position.copy(target);
    sun.target.updateMatrixWorld();
    renderer.shadowMap.needsUpdate = true;
  }
}

const LOG_DEFINE = '#if defined( USE_LOGARITHMIC_DEPTH_BUFFER )';

/**
 * Gives a shader of the game's own the logarithmic depth that the renderer's materials write, or
 * it would disappear behind everything on the higher quality levels.
 */
function withLogDepth(shader: { vertexShader: string; fragmentShader: string }): void {
  const { vertexShader: v, fragmentShader: f } = shader;
  const own = /logdepthbuf|vFragDepth/;
  const begin = /void\s+main\s*\(\s*(void)?\s*\)\s*\{/;
  if (!v || !f || own.test(v) || own.test(f) || !begin.test(v) || !begin.test(f)) return;
  const part = 'varying float vGkDiepte;\nvarying float vGkPerspectief;\n#endif\n';
  const slot = v.lastIndexOf('}');
  shader.vertexShader = `${LOG_DEFINE}\n${part}${v.slice(0, slot)}
${LOG_DEFINE}
  vGkDiepte = 1.0 + gl_Position.w;
  vGkPerspectief = projectionMatrix[2][3] == -1.0 ? 1.0 : 0.0;
#endif
${v.slice(slot)}`;
  shader.fragmentShader = `${LOG_DEFINE}\nuniform float logDepthBufFC;\n${part}${f.replace(
    begin,
    (head) => `${head}
${LOG_DEFINE}
  gl_FragDepth = vGkPerspectief == 0.0 ? gl_FragCoord.z : log2(vGkDiepte) * logDepthBufFC * 0.5;
#endif`,
  )}`;
}

/** Lets every material with a shader of its own pass through withLogDepth; once, at start-up. */
export function installLogDepth(): void {
  const P = THREE.ShaderMaterial.prototype;
  P.onBeforeCompile = function (this: THREE.ShaderMaterial, shader) {
    if (!(this instanceof THREE.RawShaderMaterial)) withLogDepth(shader);
  };
  P.customProgramCacheKey = () => 'gk-logdiepte';
}
