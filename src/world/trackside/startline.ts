/** What marks the start: the pit building beside it and the gantry over the line. */

import * as THREE from 'three';
import { merkVol } from '../../core/base/brand';
import { guarded } from '../../core/base/guard';
import { mulc, type Vec3 } from '../../core/base/math';
import { canvasTex } from '../../core/shapes/canvas';
import { doos } from '../../core/shapes/mesh';
import { gantryMesh, pitMesh } from '../../track/road/structures';
import { isNight } from '../base/light';
import { splitLights } from '../base/shapes';
import type { Build, World } from '../base/types';

/** Where the ground is felt along the doors of the pit building, and how far before them (m). */
const DOORS = [-24, -12, 0, 12, 24];
const APRON = 8;
/** Radius of the ground that each piece of the building takes (m). */
const PIECE = 9;

/** The pit building, on a floor of its own, so much over the ground (m). */
export function pitBuilding(
  { engine, groep, L, floor, room, theme }: World,
  step = 0,
): Build | undefined {
  const pit = L.pitPlek;
  if (!pit) return undefined;
  const { fw, right, kant } = pit;
  // As high as the ground before its doors, so that none of them is buried.
  let y = -Infinity;
  for (const along of DOORS) {
    const x = pit.x + fw[0] * along;
    const z = pit.z + fw[1] * along;
    y = Math.max(y, floor(x - right[0] * kant * APRON, z - right[2] * kant * APRON));
    room.claim({ x, z }, PIECE, 'slight');
  }
  return () => {
    const [m, light] = splitLights(pitMesh(isNight(theme)));
    const concrete: Vec3 = [0.56, 0.56, 0.57];
    doos(m, -25, -5, -10, 25, 0.05, 6, concrete, mulc(concrete, 0.8));
    const o = engine.mesh(m);
    o.position.set(pit.x, y + step, pit.z);
    o.rotation.y = -pit.heading + (kant > 0 ? Math.PI : 0);
    if (light) {
      const shine = engine.mesh(light, engine.zelfLicht);
      shine.castShadow = false;
      o.add(shine);
    }
    groep.add(o);
  };
}

export function placeGantry({
  engine,
  groep,
  path,
}: Pick<World, 'engine' | 'groep' | 'path'>): void {
  const [s] = path.samples;
  const gantry = engine.mesh(gantryMesh());
  guarded('name on the gantry', () => gantry.add(gantryName()));
  gantry.position.set(s.x, s.y, s.z);
  gantry.rotation.y = Math.PI / 2 - s.heading;
  groep.add(gantry);
}

/** The game's name on the white board of the gantry, toward the cars that come to the line. */
function gantryName(): THREE.Mesh {
  const text = canvasTex(1024, 76, (ctx, w, h) => {
    ctx.fillStyle = '#f7f7f2';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = '#180709';
    ctx.font = "italic 800 58px 'Plus Jakarta Sans', sans-serif";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillText(merkVol().toUpperCase(), w / 2, h / 2 + 4);
  });
  const board = new THREE.Mesh(
    new THREE.PlaneGeometry(11.9, 0.88),
    new THREE.MeshStandardMaterial({ map: text, roughness: 0.8 }),
  );
  board.position.set(0, 7.9, -0.78);
  board.rotation.y = Math.PI;
  return board;
}
