/** The lighthouse that shows the way along a coast road, with its turning beam. */

import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { beamMaterial, beamShape } from '../base/beam';
import { beside } from '../base/beside';
import type { Build, World } from '../base/types';
import { vuurtoren } from '../town/buildings';

const SCALE = 1.35;
/** Radius of the ground it takes, with the keeper's cottage (m). */
const ROOM = 11;
/** Height of the lamp over its foot (m), and the beam's length and turning speed (m, rad/s). */
const LAMP = 19.1 * SCALE;
const BEAM = 190;
const TURNING = 0.7;

export function lighthouse(w: World): Build | undefined {
  const { groep, def, room, floor, zet } = w;
  const told = def.wereld?.vuurtoren;
  if (!told) return undefined;
  const [d, left] = told;
  const spot = { ...beside(w, d, left > 0 ? 1 : -1, Math.abs(left), '+z'), scale: SCALE };
  const around = [-4, 4].flatMap((x) => [-4, 4].map((z) => floor(spot.x + x, spot.z + z)));
  spot.y = Math.max(...around) - 0.3;
  room.claim(spot, ROOM);
  return () => {
    zet(vuurtoren(), [spot]);
    if (kwaliteit() === 'laag') return;
    const shape = beamShape(BEAM, 0.8, 10).rotateZ(-Math.PI / 2);
    const beam = new THREE.Mesh(shape, beamMaterial('#ffe2a8', 0.3));
    const back = beam.clone();
    back.rotation.y = Math.PI;
    const lamp = new THREE.Group();
    lamp.add(beam, back);
    lamp.position.set(spot.x, spot.y + LAMP, spot.z);
    groep.add(lamp);
    decorAnim.push(function turnLamp(t) {
      lamp.rotation.y = TURNING * t;
    });
  };
}
