/** A grand tourer in leather and aluminium, with dials behind the wheel and a map beside it. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { at, type Interior, PartFrame, TO_SEAT } from './parts';
import { tekenGTKaart, tekenGTKlokken } from './screens';

/** The seat, the dashboard's top, the foot of the windscreen, and the roof's front edge (m). */
const SEAT = 0.36;
/**
 * Heights in the cabin hang from this one, but the eye and the roof have their own and don't move
 * along.
 */
const DASH = 0.8;
const SCREEN_FOOT = 0.98;
const ROOF = { y: 1.47, z: 0.1 };
/** Radius of the steering wheel. */
const R = 0.18;

export const GT_EYE: Vec3 = [SEAT, 1.12, -0.42];

export function buildGT(o: Interior): PartFrame {
  const { mat } = o;
  // The double stripes cover 0.31 to 0.53 of the half width, so about 0.27 to 0.46 m from the
  // middle at the windscreen.
  o.kap([SCREEN_FOOT, 2.3], [DASH + 0.05, 0.78], [0.86, 0.78], 'dubbel', 0.06);
  // The dashboard takes 0.02 off the depth it is given, so adding it here ends its outline exactly
  // at the foot of the windscreen.
  o.dashboard(DASH - 0.02, SCREEN_FOOT + 0.02, 1.72, mat.leerDash, 0.3);
  o.rdoos([1.66, 0.1, 0.07], 0.035, mat.leer, [0, DASH - 0.13, 0.28]);
  for (const y of [-0.085, -0.175])
    o.staaf(
      [-0.82, DASH + y, 0.244],
      [0.82, DASH + y, 0.244],
      0.0018,
      0.0018,
      mat.stiksel,
      undefined,
      4,
    );
  o.rdoos([1.6, 0.014, 0.02], 0.006, mat.alu, [0, DASH - 0.068, 0.255]);
  o.rdoos([1.5, 0.006, 0.006], 0.002, mat.sfeer, [0, DASH - 0.19, 0.247]);
  instruments(o);
  // The second number counts down from DASH, so 0.09 means a height of 0.71.
  for (const [x, y] of [
    [-0.66, 0.04],
    [0.66, 0.04],
    [-0.17, 0.09],
    [0.13, 0.09],
  ])
    o.ventilatie([x, DASH - y, 0.255], 0.038);
  middle(o);
  for (const side of [-1, 1] as const) door(o, side);
  o.rdoos([1.5, 0.05, 1.3], 0.02, mat.stofDonker, [0, ROOF.y + 0.02, ROOF.z - 0.6]);
  o.rdoos([1.48, 0.06, 0.09], 0.025, mat.stofDonker, [0, ROOF.y - 0.01, ROOF.z - 0.02]);
  o.binnenspiegel(ROOF.y, ROOF.z);
  // One corner at the foot and one at the roof are enough, as the pane mirrors x itself. The posts
  // in door run between the same points, so change both together.
  o.voorruit([0.8, DASH + 0.03, SCREEN_FOOT], [0.72, ROOF.y, ROOF.z], false);
  return steeringWheel(o);
}

/** Dials under a hood, and the map on a screen of its own. */
function instruments(o: Interior): void {
  const { mat } = o;
  // Half an open tube: after the turn about x its arc is the upper half. The vault's scale then
  // presses the height from 0.2 to 0.112, while the width stays 0.4.
  const hood = new THREE.CylinderGeometry(0.2, 0.2, 0.2, 32, 1, true, Math.PI / 2, Math.PI);
  const vault = at([SEAT, DASH + 0.06, 0.56]);
  vault.scale.set(1, 0.56, 1);
  o.voeg(hood.rotateX(Math.PI / 2), mat.leerZwart, vault);
  o.rdoos(
    [0.37, 0.135, 0.03],
    0.03,
    mat.rubber,
    [SEAT, DASH + 0.077, 0.53],
    undefined,
    [0.25, 0, 0],
  );
  const dials: Vec3 = [SEAT, DASH + 0.087, 0.505];
  // The half turn about y works before the tilt about x, so the screen faces the seat and still
  // leans like the housing behind it.
  o.scherm([0.35, 0.117], [768, 256], dials, [0.25, Math.PI, 0], tekenGTKlokken);
  // This frame doesn't steer, so its place is worked into the fixed mesh, while the screen stays
  // loose and keeps the frame.
  const tablet = new PartFrame([-0.03, DASH + 0.09, 0.46], [0.2, -0.15, 0]);
  o.rdoos([0.29, 0.17, 0.014], 0.012, mat.rubber, [0, 0, 0], tablet);
  o.rdoos([0.3, 0.012, 0.016], 0.005, mat.alu, [0, -0.088, 0], tablet);
  o.scherm([0.272, 0.152], [544, 304], [0, 0, -0.0085], TO_SEAT, tekenGTKaart, tablet);
}

function middle(o: Interior): void {
  const { alu, carbon, leer } = o.mat;
  o.rdoos([0.3, 0.3, 0.9], 0.05, leer, [0, DASH - 0.47, -0.12]);
  o.rdoos([0.24, 0.02, 0.6], 0.01, carbon, [0, DASH - 0.31, -0.18]);
  o.staaf([0, DASH - 0.32, -0.08], [0, DASH - 0.26, -0.09], 0.032, 0.026, alu, undefined, 28);
  // The cap reaches down to 0.533, below the lever's end at 0.54, which closes the joint.
  o.ellips([0.028, 0.012, 0.028], carbon, [0, DASH - 0.255, -0.09]);
  o.staaf([0, DASH - 0.32, -0.3], [0, DASH - 0.3, -0.3], 0.03, 0.03, alu, undefined, 32);
}

function door(o: Interior, side: 1 | -1): void {
  const { mat } = o;
  // Subtracting a multiple of side from x moves a part toward the cabin on both sides: 0.035 gives
  // 0.785 on one and -0.785 on the other.
  const x = 0.82 * side;
  o.rdoos([0.06, 0.5, 1.9], 0.03, mat.leerZwart, [x, DASH - 0.26, -0.05]);
  o.rdoos([0.02, 0.26, 1.2], 0.02, mat.leer, [x - 0.035 * side, DASH - 0.22, -0.2]);
  o.rdoos([0.1, 0.06, 0.6], 0.03, mat.leerGlad, [x - 0.06 * side, DASH - 0.36, -0.3]);
  o.rdoos([0.02, 0.025, 0.18], 0.01, mat.carbon, [x - 0.05 * side, DASH - 0.08, 0.05]);
  o.rdoos([0.006, 0.006, 1.4], 0.002, mat.sfeer, [x - 0.032 * side, DASH - 0.075, -0.15]);
  o.rdoos([0.06, 0.08, 1.7], 0.03, mat.leer, [x - 0.01 * side, DASH + 0.02, -0.1]);
  const roof: Vec3 = [0.72 * side, ROOF.y, ROOF.z];
  o.staaf([0.8 * side, DASH + 0.03, SCREEN_FOOT], roof, 0.04, 0.034, mat.stofDonker);
  o.buitenspiegel([0.98 * side, DASH + 0.13, 0.5], side);
  const arm: Vec3 = [0.94 * side, DASH + 0.11, 0.51];
  o.staaf([0.86 * side, DASH + 0.07, 0.52], arm, 0.016, 0.014, mat.lak, undefined, 10);
}

/** Flat at the bottom, with paddles behind it. */
function steeringWheel(o: Interior): PartFrame {
  const { mat } = o;
  const wheel = new PartFrame([SEAT, DASH + 0.06, 0.22], [0.32, 0, 0], true);
  const rim = Array.from({ length: 64 }, (_, a) => {
    const t = (2 * Math.PI * a) / 64;
    const y = R * Math.sin(t);
    const flat = -0.8 * R;
    // Below -0.144 only 15% of the depth is kept: the lowest point goes from -0.18 to about
    // -0.149. A little curve remains, and the outline has no jump.
    return new THREE.Vector3(R * Math.cos(t), y < flat ? flat + 0.15 * (y - flat) : y, 0);
  });
  // Closing the curve joins the last point to the first, so the list must not repeat its start.
  const curve = new THREE.CatmullRomCurve3(rim, true);
  o.voeg(new THREE.TubeGeometry(curve, 72, 0.019, 12, true), mat.leerZwart, undefined, wheel);
  const marker = new THREE.TorusGeometry(R, 0.0205, 12, 8, 0.14);
  // The arc of 0.14 rad begins 0.07 before the top, which centres it there. Its tube is 0.0015
  // thicker than the rim's, so it stands out instead of sinking in.
  o.voeg(marker, mat.leer, at([0, 0, 0], [0, 0, Math.PI / 2 - 0.07]), wheel);
  for (const s of [-1, 1] as const) {
    // Each spoke runs from x = 0.0225 to 0.1755, so it ends inside both the hub and the rim.
    o.rdoos([0.85 * R, 0.034, 0.016], 0.012, mat.alu, [0.55 * R * s, -0.005, 0.006], wheel);
    const foot: Vec3 = [0.07 * s, -0.13, 0.004];
    o.staaf([0.03 * s, -0.04, 0.006], foot, 0.011, 0.011, mat.leerZwart, wheel, 12);
    o.rdoos([0.05, 0.11, 0.008], 0.012, mat.carbon, [0.15 * s, 0.03, 0.045], wheel);
    // The hands hold the rim at its widest, where it isn't flattened. Each call also adds a
    // forearm to o.arms, the right one first.
    o.hand(R * s, 0, s, wheel);
  }
  o.trommel(0.05, 0.048, 0.05, mat.leerZwart, [0, 0, 0], wheel, 40);
  // The hub's face is at z = -0.025, and each disc lies 0.001 nearer the seat than what it covers,
  // or the surfaces would flicker through each other.
  o.schijf(0.026, 0.026, mat.alu, [0, 0, -0.026], wheel);
  o.schijf(0.018, 0.018, mat.oranje, [0, 0, -0.027], wheel);
  o.trommel(0.045, 0.035, 0.3, mat.leerZwart, [0, 0, 0.17], wheel);
  return wheel;
}
