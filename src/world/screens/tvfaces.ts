/** Screens that show the TV channels: neighbours differ, and all of a set take three draws at most. */
import * as THREE from 'three';
import type { MeshInstance } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { Faces } from '../base/faces';
import { gkKitBanner } from '../models/tv/channels';
import { hasMosaics } from '../mosaics';
import { type ScreenFront, takeTurns } from './audience';

const CHANNELS = 3;

/** What shines from a screen, one for each channel. */
const lit = new Map<THREE.Texture, THREE.MeshBasicMaterial>();

function screenOf(map: THREE.Texture): THREE.MeshBasicMaterial {
  let m = lit.get(map);
  if (!m) {
    m = shareMaterial(new THREE.MeshBasicMaterial({ map, toneMapped: false }));
    lit.set(map, m);
  }
  return m;
}

/**
 * The same for screens that are too far off to see them move: it shows the channel's last picture, but
 * nobody paints or fetches a new one for it.
 */
const restingOn = ({ map }: THREE.MeshBasicMaterial): THREE.MeshBasicMaterial =>
  new THREE.MeshBasicMaterial({ map: map?.clone(), toneMapped: false });

export class TvFaces {
  private readonly sets = Array.from({ length: CHANNELS }, () => ({
    faces: new Faces(),
    fronts: [] as ScreenFront[],
  }));

  /** Channel `nr`, round the three, on a face that looks along its spot's +z. */
  add(nr: number, spot: MeshInstance, wide: number, high: number, out = 0): void {
    const { faces, fronts } = this.sets[nr % CHANNELS];
    faces.one(spot, wide, high, out);
    fronts.push({ ...spot, wide });
  }

  place(group: THREE.Object3D): void {
    for (const { faces, fronts } of this.sets) {
      if (faces.isEmpty()) continue;
      const o = new THREE.Mesh(faces.shape(), screenOf(gkKitBanner()));
      o.userData.brok = true;
      group.add(o);
      // Where all cells share a draw, one more costs as much as a new picture now and then.
      if (hasMosaics()) continue;
      const resting = new THREE.Mesh(o.geometry, restingOn(o.material));
      resting.userData.brok = true;
      group.add(resting);
      takeTurns(o, resting, fronts);
    }
  }
}
