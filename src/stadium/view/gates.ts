/** The gates at the checkpoints of the stadium, which flash when the player passes. */
import * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import type { RaceState } from '../../race/model/types';
import { type Along, Skin, tone } from '../../stunt/world/surfaces/skin';
import { runOf } from '../race/run';
import { STUNT_RAND } from '../shapes/elements';
import { roadMaterials, WHITE_SPOT } from '../world/paint';
import { bracket } from '../world/signs';
import { roadPlace } from '../world/survey';

const HIGH = 8.2;
const HALF = STUNT_RAND + 0.6;
const POST = HALF + 0.3;
/** A gate flashes for so long (s). */
const FLASH = 1.2;

const WHITE = tone('#f1f5f9', 0.15);
const DARK = tone('#1e293b', 0.05);

/** The lights of a gate, and the moment of the page at which they last flashed (s). */
interface Gate {
  /**
   * Each gate has a material of its own, so that one can flash while the others go on glowing.
   */
  led: THREE.MeshBasicMaterial;
  flits: number;
}

/** By the number of their checkpoint; one that couldn't be built is missing. */
let poorten: (Gate | undefined)[] = [];

function boardPicture(colour: string): THREE.Texture {
  return canvasTex(512, 96, (ctx) => {
    const g = ctx.createLinearGradient(0, 0, 0, 96);
    g.addColorStop(0, '#0b1020');
    g.addColorStop(1, '#1e293b');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 512, 96);
    ctx.fillStyle = colour;
    ctx.fillRect(0, 0, 512, 8);
    ctx.fillRect(0, 88, 512, 8);
    for (const side of [-1, 1])
      for (let k = 0; k < 3; k++) {
        // Three chevrons at each end, pointing to the middle: they start at 494, 478 and 462 on
        // the right, and at 18, 34 and 50 on the left. `side` mirrors the shape.
        const x = 256 + side * (238 - 16 * k);
        ctx.beginPath();
        for (const [dx, y] of [
          [0, 30],
          [-9, 30],
          [-18, 48],
          [-9, 66],
          [0, 66],
          [-9, 48],
        ])
          ctx.lineTo(x + side * dx, y);
        ctx.fill();
      }
    ctx.fillStyle = '#fff';
    ctx.font = 'italic 900 58px Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    // At most 360 wide, the text stays between 76 and 436, clear of the innermost tips at 68 and
    // 444.
    ctx.fillText('CHECKPOINT', 256, 50, 360);
  });
}

/** The steel of a gate; `lights` takes what shines. */
function gk176Poort(steel: Skin, lights: Skin, q: Along): void {
  const shine = tone('#ffffff');
  for (const side of [1, -1]) {
    steel.box(q, [side * POST, HIGH / 2, 0], [0.5, HIGH / 2, 0.7], WHITE, WHITE_SPOT);
    steel.box(q, [side * POST, 0.25, 0], [0.8, 0.3, 1], DARK, WHITE_SPOT);
    bracket(steel, q, side * POST, 1);
    for (const z of [-0.5, 0.5])
      lights.box(q, [side * (POST - 0.55), HIGH / 2, z], [0.06, 3.5, 0.06], shine, WHITE_SPOT);
  }
  steel.box(q, [0, HIGH + 0.6, 0], [HALF + 1, 0.95, 0.7], DARK, WHITE_SPOT);
  // A little deeper than the beam, 0.75 against 0.7, so that the light shows along its lower edge
  // from before and behind.
  lights.box(q, [0, HIGH - 0.4, 0], [HALF + 1, 0.09, 0.75], shine, WHITE_SPOT);
}

export function showGates(race: RaceState, groep: THREE.Object3D, accent: string): void {
  const { cps } = runOf(race);
  const paint = roadMaterials(true).paint;
  const basis = new THREE.Color(accent).multiplyScalar(1.4);
  const board = new THREE.MeshBasicMaterial({ map: boardPicture(accent), toneMapped: false });
  const plane = new THREE.PlaneGeometry(2 * HALF + 1.6, 1.6);
  // The steel of all gates goes into this one skin and becomes a single mesh; only the lights are
  // separate for each gate.
  const steel = new Skin();
  // The place in the list is the checkpoint's number, which `flashStadiumGate` looks up. A gate
  // that fails therefore leaves a hole instead of moving the later ones up.
  poorten = cps.map((d) =>
    guarded('checkpoint gate', () => {
      const q = roadPlace(race.path, d);
      const lights = new Skin();
      gk176Poort(steel, lights, q);
      const led = new THREE.MeshBasicMaterial({ toneMapped: false });
      groep.add(new THREE.Mesh(lights.geometry(), led));
      // A plane shows only its front, so each way of driving has its own board. It hangs 0.03
      // before the beam, whose face is at 0.7, and its turn takes only the level part of the
      // road's direction, which keeps it upright.
      for (const way of [1, -1]) {
        const face = new THREE.Mesh(plane, board);
        const out = 0.73 * way;
        face.position.set(q.p[0] + out * q.t[0], q.p[1] + HIGH + 0.6, q.p[2] + out * q.t[2]);
        face.rotation.y = Math.atan2(way * q.t[0], way * q.t[2]);
        groep.add(face);
      }
      // Long enough ago that no gate flashes at the start: at time 0, `f` is already 1 - 9 / 1.2 =
      // -6.5.
      return { led, flits: -9 };
    }),
  );
  if (steel.corners > 0) {
    const o = new THREE.Mesh(steel.geometry(), paint);
    o.castShadow = true;
    groep.add(o);
  }
  const white = new THREE.Color('#ffffff');
  decorAnim.push(function gateLights(t) {
    for (let k = 0; k < poorten.length; k++) {
      const gate = poorten[k];
      if (!gate) continue;
      // Runs from 1 at the flash down to 0: after 0.6 s it is 0.5, which gives a colour halfway to
      // white at 1.75 times its strength. `t` must run on the same clock as `flits`.
      const f = 1 - (t - gate.flits) / FLASH;
      if (f > 0 && f <= 1)
        gate.led.color
          .copy(basis)
          .lerp(white, f)
          .multiplyScalar(1 + 1.5 * f);
      else gate.led.color.copy(basis).multiplyScalar(0.75 + 0.25 * Math.sin(4 * t + k));
    }
  });
}

/**
 * A number without a gate does nothing. A second pass during a flash starts it afresh.
 */
export function flashStadiumGate(nr: number): void {
  const gate = poorten[nr];
  if (gate) gate.flits = performance.now() / 1000;
}
