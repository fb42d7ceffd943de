/** Draws the pieces of a stunt track and of its land in full near the camera, and plainly from afar. */
import * as THREE from 'three';
import { deinterleaveGeometry } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Vec3 } from '../../../core/base/math';
import { kwaliteit, type QualityLevel } from '../../../core/base/quality';
import { decorAnim, type Engine } from '../../../core/picture/engine';
import { makeMosaics } from '../../../core/shapes/mosaic';
import { hasMosaics, lookEach } from '../../../world/mosaics';
import type { Sheet } from '../surfaces/sheet';
import { Skin } from '../surfaces/skin';
import type { PieceSkins } from './look';

/** A piece is plain from so far on (m, to its nearest end). */
const PLAIN_FROM: Readonly<Record<QualityLevel, number>> = {
  laag: 110,
  middel: 240,
  hoog: 400,
  ultra: 700,
};

/** Road that has a third look is drawn in it from so far on (m). */
const DISTANT_FROM: Readonly<Record<QualityLevel, number>> = {
  laag: 400,
  middel: 550,
  hoog: 850,
  ultra: 1300,
};

/** Asphalt with its lines, concrete, and glowing pads, as one sees them from there. */
const ASPHALT: Vec3 = [0.075, 0.077, 0.085];
const CONCRETE: Vec3 = [0.33, 0.31, 0.285];
const PAD: Vec3 = [0.02, 0.32, 0.9];
/** Pads lie so high over the road that they don't flicker (m). */
const PAD_HEIGHT = 0.35;

export interface PieceViews {
  near: readonly THREE.Mesh[];
  far: THREE.Mesh;
  /** plainer still */
  distant?: THREE.Mesh;
}

const meshesOf = ({ near, far, distant }: PieceViews): THREE.Mesh[] =>
  distant ? [...near, far, distant] : [...near, far];

/** Skins that become one shape. */
export function farSkins({ plain: u }: Sheet): PieceSkins {
  return {
    road: new Skin({ u, tint: ASPHALT }),
    concrete: new Skin({ u, tint: CONCRETE }),
    paint: new Skin(),
    pads: new Skin({ u, tint: PAD, glow: 0.8, raise: PAD_HEIGHT }),
  };
}

/** Lets each piece change its looks as the camera comes and goes; most are hidden in the fog. */
export function changeWithDistance(
  { camera, scene }: Engine,
  pieces: readonly PieceViews[],
  sight?: number,
): void {
  const from = PLAIN_FROM[kwaliteit()];
  const fromDistant = DISTANT_FROM[kwaliteit()];
  for (const piece of pieces) for (const o of meshesOf(piece)) o.visible = false;
  decorAnim.push(function pieceByPiece() {
    const fog = scene.fog instanceof THREE.Fog ? scene.fog.far * 1.04 : Infinity;
    for (const { near, far, distant } of pieces) {
      const ball = far.geometry.boundingSphere;
      const away = ball ? ball.center.distanceTo(camera.position) - ball.radius : 0;
      const end = sight ?? fog;
      for (const o of near) o.visible = away < from;
      far.visible = away >= from && away < (distant ? Math.min(end, fromDistant) : end);
      if (distant) distant.visible = away >= fromDistant && away < end;
    }
  });
}

/** Marks pieces that change in the same way once they are joined; far ones are seen up to the fog or `sight`. */
export function joinWithDistance(pieces: readonly PieceViews[], sight = Number.NaN): void {
  const from = PLAIN_FROM[kwaliteit()];
  const fromDistant = DISTANT_FROM[kwaliteit()];
  for (const piece of pieces) {
    const { near, far, distant } = piece;
    for (const o of near) Object.assign(o.userData, { brok: true, zicht: from });
    Object.assign(far.userData, { brok: true, from, zicht: distant ? fromDistant : sight });
    if (distant) Object.assign(distant.userData, { brok: true, from: fromDistant, zicht: sight });
    for (const { geometry } of meshesOf(piece)) {
      // All looks of a piece change at the same distance.
      geometry.boundingSphere = far.geometry.boundingSphere;
      // What is joined has a list for each attribute.
      deinterleaveGeometry(geometry);
    }
  }
}

/** Lets the pieces of a track change so; where draws are dear, those of one material share theirs. */
export function showTrack(
  engine: Engine,
  group: THREE.Object3D,
  pieces: readonly PieceViews[],
): void {
  if (!hasMosaics()) {
    changeWithDistance(engine, pieces);
    return;
  }
  joinWithDistance(pieces);
  const meshes = pieces.flatMap(meshesOf);
  for (const o of meshes) {
    if (!o.castShadow) continue;
    // A mosaic holds only what the camera sees, and shadows fall into the picture from beside it.
    o.castShadow = false;
    const shape = new THREE.BufferGeometry().setIndex(o.geometry.index);
    shape.setAttribute('position', o.geometry.attributes.position);
    shape.boundingSphere = o.geometry.boundingSphere;
    engine.casters.add(shape);
  }
  engine.casters.join();
  const mosaics = makeMosaics(group, meshes);
  lookEach({ engine }, (view) => {
    for (const o of mosaics) o.look(view);
  });
  // What one sees through can't be joined.
  const apart = pieces.map(({ near, far }) => ({ near: near.filter((o) => o.parent), far }));
  changeWithDistance(
    engine,
    apart.filter(({ near }) => near.length > 0),
  );
}
