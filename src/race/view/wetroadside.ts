/** Takes the picture of the roadside that a wet road mirrors: boards, nets, crowds, the first trees. */
import * as THREE from 'three';
import type { Engine } from '../../core/engine';
import { likeCanvas } from '../../core/postprocessing';
import { kwaliteit } from '../../core/quality';
import { ROADSIDE, roadside } from '../../track/rain';
import type { RaceState } from '../model/types';

/** Texels along the lap and up each side. */
const WIDE = 4096;
const HIGH = 64;
/** Samples of the road that share one view. */
const PIECE = 20;
/** What stands from here to there beside the road's middle (m). */
const FROM = 7.4;
const TO = 30;

/** Larger single shapes are the land, the mountains and the road itself (radius, m). */
const LAND = 90;

/** What the picture leaves out: sky, land, the woods behind the roadside, and the cars. */
function leftOut(e: Engine, cars: RaceState['cars']): THREE.Object3D[] {
  const out: (THREE.Object3D | null | undefined)[] = [e.sky, e.sunSprite];
  for (const { group } of cars) out.push(group);
  for (const o of e.raceGroup.children) {
    if (o.userData.gk190) out.push(o);
    if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh) continue;
    if ((o.geometry.boundingSphere?.radius ?? 0) > LAND) out.push(o);
  }
  return out.filter((o): o is THREE.Object3D => !!o?.visible);
}

/** Whether the wet road mirrors more than sky and lamps. */
export const mirrorsRoadside = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

let picture: THREE.WebGLRenderTarget | null = null;

/** Views the lap from its middle, piece by piece to both sides. `pause` runs now and then. */
export async function takeRoadside(
  { path, cars }: RaceState,
  e: Engine,
  pause: () => Promise<void> = async () => {},
): Promise<void> {
  const { renderer, scene } = e;
  if (!picture) {
    picture = new THREE.WebGLRenderTarget(WIDE, 2 * HIGH, {
      type: THREE.HalfFloatType,
      generateMipmaps: true,
      minFilter: THREE.LinearMipmapLinearFilter,
      wrapS: THREE.RepeatWrapping,
    });
    likeCanvas(picture);
  }
  const target = picture;
  const { samples } = path;
  const camera = new THREE.OrthographicCamera();
  camera.near = FROM;
  camera.far = TO;
  const hidden = leftOut(e, cars);
  const lap = roadside.uLap.value;
  const clear = renderer.getClearColor(new THREE.Color());
  const clearAlpha = renderer.getClearAlpha();
  const { autoClear } = renderer;
  const { autoUpdate } = renderer.shadowMap;

  const view = (from: number, side: 0 | 1): void => {
    const a = samples[from];
    const b = samples[Math.min(samples.length - 1, from + PIECE)];
    const long = Math.hypot(b.x - a.x, b.z - a.z);
    const way = side ? 1 : -1;
    const [rx, rz] = [(a.right[0] + b.right[0]) * way, (a.right[2] + b.right[2]) * way];
    camera.position.set((a.x + b.x) / 2, (a.y + b.y) / 2, (a.z + b.z) / 2);
    camera.lookAt(camera.position.x + rx, camera.position.y, camera.position.z + rz);
    camera.left = -long / 2;
    camera.right = long / 2;
    camera.bottom = 0;
    camera.top = ROADSIDE.high;
    camera.updateProjectionMatrix();
    camera.updateMatrixWorld();
    // On the driver's right the lap runs from right to left.
    const x0 = Math.round((WIDE * at) / lap);
    const x1 = Math.max(x0 + 1, Math.round((WIDE * (at + long)) / lap));
    target.viewport.set(side ? x0 : WIDE - x1, side * HIGH, x1 - x0, HIGH);
    target.scissor.copy(target.viewport);
    renderer.setRenderTarget(target);
    renderer.render(scene, camera);
  };

  let at = 0;
  target.scissorTest = true;
  for (let from = 0; from < samples.length - 1; from += PIECE) {
    for (const o of hidden) o.visible = false;
    renderer.setClearColor(0, 0);
    renderer.autoClear = true;
    renderer.shadowMap.autoUpdate = false;
    try {
      view(from, 0);
      view(from, 1);
    } finally {
      renderer.setRenderTarget(null);
      renderer.setClearColor(clear, clearAlpha);
      renderer.autoClear = autoClear;
      renderer.shadowMap.autoUpdate = autoUpdate;
      for (const o of hidden) o.visible = true;
    }
    const b = samples[Math.min(samples.length - 1, from + PIECE)];
    at += Math.hypot(b.x - samples[from].x, b.z - samples[from].z);
    if (from % (PIECE * 8) === 0) await pause();
    // The smaller copies are made once, from the whole picture.
    target.texture.generateMipmaps = from + 2 * PIECE >= samples.length - 1;
  }
  roadside.uRoadside.value = target.texture;
}
