/** Giant inflatable devils, 38 m high, that wave at who comes: three draws for all of them. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { geometry } from '../../core/shapes/geometry';
import { cilinder, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../../world/base/shapes';
import { blob } from './inflated';

const RED = screenColour('#d01616');
const DARK = screenColour('#7d0a0a');
const BLACK = screenColour('#1a0505');
const HORN = screenColour('#f4e7c8');
const YELLOW = screenColour('#ffd400');
const WHITE = screenColour('#fff6e8');

/** The joints of head and arms, from the foot's middle (m). */
const NECK = 22.5;
/**
 * The body, head and arms are modelled around their own joints, and `wavingDevils` puts them here.
 * Changing a joint moves the part without touching its mesh.
 */
const SHOULDER = { aside: 5.6, up: 19.5 };

function body(): MeshData {
  const m = leegMesh();
  cilinder(m, 0, 0, 0, 8.5, 2, 20, BLACK);
  for (const k of [-1, 1]) blob(m, [3 * k, 3.4, 0.8], [2.9, 2.6, 4], 0.85, DARK, 14, 8);
  blob(m, [0, 13, 0], [6.6, 11, 5.6], 0.86, RED, 22, 14);
  blob(m, [0, 11.5, 1.2], [4.9, 7.4, 4.9], 0.9, screenColour('#ff6a2a'), 18, 10);
  m.glad = 70;
  return m;
}

/**
 * Measured from the neck, so a rotation nods it around that point. The horn tips at 16.2 come to
 * 38.7 m over the foot.
 */
function head(): MeshData {
  const m = leegMesh();
  blob(m, [0, 5.6, 0], [6.6, 6.2, 6.1], 0.92, RED, 22, 14);
  for (const k of [-1, 1]) {
    // Horns bend outward, then up.
    staaf(m, [3.4 * k, 9.6, 0], [5.6 * k, 12.6, 0], 1.6, 1.15, 12, HORN);
    // Starts 0.1 m below the end of the lower piece, so that no gap opens at the bend.
    staaf(m, [5.6 * k, 12.5, 0], [5.9 * k, 16.2, 0], 1.15, 0.08, 12, HORN);
    blob(m, [2.5 * k, 6.8, 5.1], [1.5, 1.8, 0.9], 1, YELLOW, 12, 8);
    blob(m, [2.3 * k, 6.6, 5.95], [0.55, 0.9, 0.3], 1, BLACK, 8, 6);
    staaf(m, [0.9 * k, 8.1, 5.75], [4.2 * k, 9.5, 4.6], 0.42, 0.42, 8, BLACK);
    staaf(m, [1.2 * k, 2.9, 5.75], [1.4 * k, 1.7, 5.7], 0.55, 0.05, 8, WHITE);
  }
  // A wide grin, its corners up.
  const grin = Array.from({ length: 9 }, (_, k) => {
    // Nine angles from -1.05 to 1.05 along an arc. The middle one gives x = 0, y = 2.7, the outer
    // ones x = ±3.6, y = 4.5, which lifts the corners.
    const a = -1.05 + (2.1 * k) / 8;
    const [x, y] = [4.1 * Math.sin(a), 6.2 - 3.5 * Math.cos(a)];
    // Depth follows the rounding of the head, 0.2 m in front of it, so the mouth does not sink
    // into the face. `Math.max` keeps the root from a negative number.
    return [x, y, 0.2 + 6.1 * Math.sqrt(Math.max(0, 1 - (x / 6.6) ** 2 - ((y - 5.6) / 6.2) ** 2))];
  });
  for (let k = 0; k < 8; k++)
    staaf(
      m,
      [grin[k][0], grin[k][1], grin[k][2]],
      [grin[k + 1][0], grin[k + 1][1], grin[k + 1][2]],
      0.42,
      0.42,
      8,
      BLACK,
    );
  m.glad = 70;
  return m;
}

/** Up from the shoulder. */
function arm(): MeshData {
  // The lower end reaches 1.4 m below the joint (5.8 - 7.2), which hides the seam at the shoulder
  // while the arm swings.
  const m = leegMesh();
  blob(m, [0, 5.8, 0], [1.75, 7.2, 1.75], 0.8, RED, 12, 10);
  blob(m, [0, 13.2, 0], [2.3, 2.1, 1.7], 0.95, WHITE, 12, 8);
  m.glad = 70;
  return m;
}

/** Devils at these feet, each turned by its `rot`; by night they glow a little. */
export function gk218Grimmox(
  group: THREE.Object3D,
  spots: readonly MeshInstance[],
  night: boolean,
): void {
  if (spots.length === 0) return;
  const paint = new THREE.MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.38,
    emissive: '#ff2010',
    emissiveIntensity: night ? 0.12 : 0.02,
  });
  // `each` is how many of this part one devil has. The arms need two places per devil, and `lay`
  // must stay within that number.
  const draw = (m: MeshData, each: number): THREE.InstancedMesh => {
    const o = new THREE.InstancedMesh(geometry(m), paint, each * spots.length);
    o.castShadow = true;
    // They move, and each has a free place of its own.
    o.frustumCulled = false;
    o.userData.gk213Laat = true;
    group.add(o);
    return o;
  };
  const [bodies, heads, arms] = [draw(body(), 1), draw(head(), 1), draw(arm(), 2)];
  const foot = new THREE.Object3D();
  const part = new THREE.Object3D();
  foot.add(part);
  const lay = (o: THREE.InstancedMesh, k: number): void => {
    part.updateMatrix();
    // `premultiply` overwrites `part.matrix` with foot times part. That is why `updateMatrix`
    // rebuilds it before each use, and why the foot's matrix must be ready first.
    o.setMatrixAt(k, part.matrix.premultiply(foot.matrix));
    o.instanceMatrix.needsUpdate = true;
  };
  const wavingDevils = (t: number): void => {
    for (const [k, { x, y, z, rot = 0 }] of spots.entries()) {
      foot.position.set(x, y, z);
      foot.rotation.y = rot;
      foot.updateMatrix();
      // One `part` serves for everything, so what the last arm of the previous devil left behind
      // is cleared here.
      part.position.set(0, 0, 0);
      part.rotation.set(0, 0, 0);
      part.scale.set(1 + 0.02 * Math.sin(1.3 * t), 1, 1);
      lay(bodies, k);
      // Takes back the breathing of the body, 2 % in width, which would otherwise stretch the head
      // and arms.
      part.scale.setScalar(1);
      part.position.y = NECK;
      part.rotation.z = 0.08 * Math.sin(1.1 * t);
      lay(heads, k);
      for (const side of [0, 1]) {
        const way = side ? -1 : 1;
        part.position.set(-way * SHOULDER.aside, SHOULDER.up, 0);
        // Swings between -0.1 and 1.3 rad, outward on both sides through `way`. Adding `side` puts
        // the arms one radian apart, so they do not wave in step.
        part.rotation.z = way * (0.6 + 0.7 * Math.sin(2.2 * t + side));
        // Arms lie in pairs: devil 3 has places 6 and 7.
        lay(arms, 2 * k + side);
      }
    }
  };
  // They stand before the first picture.
  wavingDevils(0);
  decorAnim.push(wavingDevils);
}
