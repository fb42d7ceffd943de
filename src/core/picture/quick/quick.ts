/**
 * The race's pictures, drawn quicker than the renderer would, and the same to the last point. Nothing
 * else of this folder is known outside. `?snel=0` leaves it out: a picture that is wrong with it and right
 * without it has its fault here.
 */
import type * as THREE from 'three';
import type { Casters } from '../casters';
import { materialsOfCopies } from './programs';
import { Redraw } from './redraw';
import { placeOnlyShown } from './scene';
import { type SharedLights, shareValues } from './sharedvalues';
import { ShortWay } from './shortway';
import { CardWatch } from './watch';

/** How the pictures of the race were drawn since somebody last emptied it. */
export interface PictureCounts {
  /** without the renderer */
  quick: number;
  /** by the renderer, for each reason */
  slow: Record<string, number>;
}

interface RaceLooks extends SharedLights {
  casters?: Casters;
  /** materials of single things and of copies alike, which last as long as the page */
  materials?: readonly THREE.Material[];
}

/** Lets a renderer draw a scene quickly. Once, before anything is drawn; null where that can't be. */
export function drawQuickly(
  r: THREE.WebGLRenderer,
  scene: THREE.Scene,
  { sun, hemi, casters, materials = [] }: RaceLooks,
): PictureCounts | null {
  const watch = CardWatch.over(r);
  if (!watch) return null;
  const { render, renderBufferDirect } = r;
  const redraw = new Redraw(r, scene, watch, renderBufferDirect);
  const tell = shareValues(r, watch.gl, { sun, hemi });
  const materialFor = materialsOfCopies(materials);
  const counts: PictureCounts = { quick: 0, slow: {} };
  placeOnlyShown(scene);

  /** the camera of which the programs were told last; every picture tells anew where it is */
  let told: THREE.Camera | null = null;

  const drawWhole = (drawn: THREE.Object3D, camera: THREE.Camera): void => {
    told = null;
    redraw.during(drawn, camera, () => render.call(r, drawn, camera));
    told = null;
  };
  const shortWay = new ShortWay(r, scene, { redraw, tell, sun, casters, drawWhole });

  r.render = (drawn, camera) => {
    // Mirrors, films and menus are drawn by the renderer, from things that are drawn as before.
    if (drawn === scene && !r.getRenderTarget()) {
      const reason = shortWay.draw(camera);
      if (!reason) {
        counts.quick++;
        return;
      }
      counts.slow[reason] = (counts.slow[reason] ?? 0) + 1;
    }
    drawWhole(drawn, camera);
  };

  r.renderBufferDirect = (camera, drawn, geometry, material, o, part) => {
    if (camera !== told) tell((told = camera));
    redraw.drawAsked(camera, drawn, geometry, materialFor(o, material), o, part);
  };
  return counts;
}
