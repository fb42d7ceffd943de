/** The party in the field around a stunt track: its showpiece, giant animals and a board with its name. */
import * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import { rng } from '../../core/base/noise';
import { gk199LichtMob, kwaliteit } from '../../core/base/quality';
import type { Build } from '../../world/base/types';
import { gk191BordTex } from '../../world/dressing/gatepictures';
import { asModels } from '../../world/models/people';
import type { StuntWorld } from '../world/land/survey';
import { tone } from '../world/surfaces/skin';
import { upright } from '../world/surfaces/structures';
import { type Lamp, lightCones } from './lamps';
import { animalSize, partyOf } from './levels';
import { places } from './places';
import { type PieceField, partyColour, SHOWPIECES } from './showpieces';
import { facing, groundUnder } from './spots';

/** Everything keeps so far from the road, and no farther than this (m). */
const CLEAR = 30;
const FARTHEST = 150;
const TRIES = 12;
/** Giant animals, and how many of them on light phones. */
const ANIMALS = [8, 4] as const;
/**
 * `room` is the radius claimed on the ground. It has to exceed half the width with its casing,
 * 26.8 m.
 */
const BOARD = { wide: 52, high: 13, up: 24, room: 29 };

const RED = tone('#7a1216', 0.05);
const DARK = tone('#1b1d22', 0.05);
const ORANGE = tone('#ff9540', 1.9);

/**
 * Works in two steps: places are chosen and claimed now, while the returned function adds the
 * lights, the board and what the showpiece still has to build.
 */
export function planFestival(w: StuntWorld): Build | undefined {
  if (kwaliteit() === 'laag') return undefined;
  const { showpiece, animals } = partyOf(w.def.id, w.thema);
  const { engine, groep, room, box } = w;
  const few = gk199LichtMob();
  const r = rng(w.def.id.length * 313 + 17);
  // The search draws from this series instead of `w.r`, so the festival does not shift the numbers
  // others get from that one.
  const search = places({ ...w, r });
  const middle = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2] as const;
  // `slope` is the height difference under the whole radius in metres, not an angle. Ground from 3
  // to 13 differs by 10: too much for an animal (9), fine for the board (14). The lowest point
  // becomes `y`, so nothing floats on the downhill side.
  const find: PieceField['find'] = (radius, slope) => {
    for (let k = 0; k < TRIES; k++) {
      const spot = search(CLEAR, FARTHEST, radius);
      if (!spot) return undefined;
      const [low, high] = groundUnder(w, spot, radius, radius);
      if (high - low > slope) continue;
      room.claim(spot, radius);
      return { x: spot.x, y: low, z: spot.z };
    }
    return undefined;
  };
  const model: PieceField['model'] = (keys, spot, high) => {
    const rot = facing([spot.x, spot.z], middle) + 0.8 * (r() - 0.5);
    w.invite({ models: asModels(keys, [{ ...spot, rot }], high) });
  };

  const lamps: Lamp[] = [];
  const lamp = (light: Lamp): void => void lamps.push(light);
  const field: PieceField = { engine, groep, r, few, find, model, lamp };
  // The showpiece chooses first, then the animals, then the board, as each `find` claims its
  // ground. Another order would give the large pieces what is left over.
  const build = showpiece && guarded(showpiece, () => SHOWPIECES[showpiece](field));
  // An empty list must stop the loop, since `k % 0` gives no valid index. A spot that is not found
  // costs one animal and is not made up for.
  for (let k = 0; k < ANIMALS[few ? 1 : 0] && animals.length > 0; k++) {
    const key = animals[k % animals.length];
    const { high, radius } = animalSize(key, 24 + 12 * r());
    const spot = find(radius, 9);
    if (!spot) continue;
    model([key], spot, high);
    lamp({ ...spot, high: 1.3 * high, colour: partyColour(k) });
  }
  const board = find(BOARD.room, 14);
  return () => {
    if (showpiece && build) guarded(showpiece, build);
    // Comes after the showpiece's build, so that lamps it adds there are still drawn.
    lightCones(groep, w.thema, lamps);
    if (board) nameBoard(w, { ...board, rot: facing([board.x, board.z], middle) });
  };
}

/** The track's name over the field; television on its back. */
function nameBoard(
  { def, groep, structures }: StuntWorld,
  { x, y, z, rot }: { x: number; y: number; z: number; rot: number },
): void {
  const { wide, high, up } = BOARD;
  const skin = structures.at({ x, z });
  const frame = upright({ x, y: y + up + high / 2, z, rot });
  skin.box(frame, [0, 0, 0], [wide / 2 + 0.8, high / 2 + 0.8, 0.7], DARK, 0);
  for (const side of [-1, 1]) {
    // The frame's origin is the board's middle. The post's centre is at -19.5 with half a length
    // of 13, so it runs from the lower edge at -6.5 to 2 m below the ground.
    const post = -(up + high) / 2 - 1;
    skin.box(frame, [side * 16.6, post, 0], [1.1, up / 2 + 1, 1.1], RED, 0);
    skin.box(frame, [0, side * (high / 2 + 0.7), 0.1], [wide / 2 + 0.9, 0.25, 0.9], ORANGE, 0);
  }
  const back = { x, y: y + up + high / 2, z, rot: rot + Math.PI };
  structures.tv.add(0, back, wide, high, 0.84);
  const face = new THREE.Mesh(
    new THREE.PlaneGeometry(wide, high),
    new THREE.MeshBasicMaterial({ map: gk191BordTex(def) }),
  );
  // Moved 0.85 m along the way it faces, since the casing is 0.7 deep on each side and would cover
  // the picture.
  face.position.set(x + 0.85 * Math.sin(rot), y + up + high / 2, z + 0.85 * Math.cos(rot));
  face.rotation.y = rot;
  groep.add(face);
}
