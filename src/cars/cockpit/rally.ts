/** A bare competition car: cage, switches, the navigator's meter and a hydraulic handbrake. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { at, type Interior, PartFrame, TO_SEAT } from './parts';
import { tekenRallyDisplay, tekenTripmeter } from './screens';
import type { CockpitSurface } from './surfaces';

/**
 * Sideways place of the driver, shared by the eye, the wheel and the display pod. The seats face
 * +z with y up, so a positive x lies on their left.
 */
const SEAT = 0.36;
const DASH = 0.9;
const SCREEN_FOOT = 0.72;
const ROOF = { y: 1.6, z: 0 };
const R = 0.175;

export const RALLY_EYE: Vec3 = [SEAT, 1.24, -0.42];

/**
 * Fills the interior through o and returns only the wheel's frame, which steeringWheel makes. The
 * pod, the meter and the switch panel each get a tilted frame, so their parts are given in flat
 * local coordinates.
 */
export function buildRally(o: Interior): PartFrame {
  const { mat } = o;
  o.kap([SCREEN_FOOT, 1.95], [DASH + 0.05, 0.9], [0.86, 0.78], 'midden', 0.04);
  o.dashboard(DASH - 0.02, SCREEN_FOOT + 0.02, 1.72, mat.stofDonker);
  o.rdoos([0.26, 0.032, 0.035], 0.012, mat.carbon, [SEAT, DASH + 0.212, 0.48]);
  o.lampjes([SEAT + 0.105, DASH + 0.215, 0.462], 0.0233, 0.0085);
  const pod = new PartFrame([SEAT, DASH + 0.1, 0.44], [0.25, 0, 0]);
  o.rdoos([0.23, 0.115, 0.03], 0.012, mat.carbon, [0, 0, 0], pod);
  // The screen stands 0.0165 out on a box 0.03 deep, 0.0015 beyond half its depth, so the two
  // faces don't flicker through each other. Its 512 by 232 pixels keep the ratio of 0.21 by 0.095,
  // or the letters would be stretched.
  o.scherm([0.21, 0.095], [512, 232], [0, 0, -0.0165], TO_SEAT, tekenRallyDisplay, pod);
  switches(o);
  const meter = new PartFrame([0.02, DASH + 0.11, 0.44], [0.25, -0.1, 0]);
  o.rdoos([0.17, 0.075, 0.06], 0.01, mat.rubber, [0, 0, 0.01], meter);
  o.scherm([0.15, 0.052], [300, 104], [0, 0.004, -0.021], TO_SEAT, tekenTripmeter, meter);
  lamp(o);
  levers(o);
  for (const side of [-1, 1] as const) {
    door(o, side);
    cage(o, side);
  }
  // Despite its name, back is a height, 1.6 - 0.08 = 1.52, and front is a z. cage uses the same
  // height and the same -0.03 for its roof rails, so the cross bars meet them only while both
  // places agree.
  const [back, front] = [ROOF.y - 0.08, -0.03];
  const bar = (a: Vec3, b: Vec3, r: number) => o.staaf(a, b, r, r, mat.kooi);
  bar([-0.68, back, front], [0.68, back, front], 0.026);
  bar([-0.68, back, front], [0.68, back, -1.2], 0.022);
  bar([-0.72, DASH - 0.12, 0.42], [0.72, DASH - 0.12, 0.42], 0.022);
  o.rdoos([1.5, 0.04, 1.3], 0.02, mat.lakMat, [0, ROOF.y + 0.02, ROOF.z - 0.6]);
  o.binnenspiegel(ROOF.y, ROOF.z);
  // These two corners are also the ends of the pillars in door; move them together, or a gap opens
  // beside the glass.
  o.voorruit([0.8, DASH + 0.03, SCREEN_FOOT], [0.72, ROOF.y, ROOF.z], true);
  return steeringWheel(o);
}

function switches(o: Interior): void {
  const { mat } = o;
  const buttons: readonly CockpitSurface[] = [
    mat.knop0,
    mat.knop1,
    mat.knop2,
    mat.knop3,
    mat.knop4,
  ];
  const panel = new PartFrame([-0.04, DASH - 0.11, 0.23], [0.2, 0, 0]);
  o.rdoos([0.34, 0.17, 0.016], 0.01, mat.rubber, [0, 0, 0], panel);
  o.voeg(new THREE.PlaneGeometry(0.33, 0.16), mat.paneel, at([0, 0, -0.0085], TO_SEAT), panel);
  for (const [k, colour] of buttons.entries()) {
    const x = 0.153 - 0.0645 * k;
    o.staaf([x, 0.03, -0.01], [x, 0.045, -0.035], 0.005, 0.004, mat.metaal, panel, 10);
    o.ellips([0.007, 0.007, 0.007], colour, [x, 0.047, -0.037], panel);
  }
  for (let k = 0; k < 4; k++) {
    // Shifted by two and wrapped round, so the four knobs take colours 2, 3, 4 and 0.
    const colour = buttons[(k + 2) % buttons.length];
    o.trommel(0.014, 0.016, 0.012, colour, [0.12 - 0.077 * k, -0.035, -0.012], panel, 20);
  }
}

/** The navigator's reading lamp on its gooseneck. */
function lamp(o: Interior): void {
  const neck = Array.from({ length: 9 }, (_, g) => {
    const t = g / 8;
    const x = -0.5 + 0.03 * Math.sin(1.6 * t);
    return new THREE.Vector3(x, DASH + 0.04 + 0.16 * t, 0.42 - 0.08 * t);
  });
  const tube = new THREE.TubeGeometry(new THREE.CatmullRomCurve3(neck), 24, 0.006, 8);
  o.voeg(tube, o.mat.rubber);
  const shade = new THREE.ConeGeometry(0.02, 0.04, 16, 1, true);
  // The neck's end at t = 1, worked out by hand: 0.04 + 0.16 = 0.2 above DASH, and z 0.42 - 0.08 =
  // 0.34. It must follow any change to the curve.
  o.voeg(shade, o.mat.metaal, at([-0.5 + 0.03 * Math.sin(1.6), DASH + 0.2, 0.34]));
}

function levers(o: Interior): void {
  const { alu, carbon, lakMat, rood } = o.mat;
  o.rdoos([0.3, 0.26, 1.2], 0.04, lakMat, [0, DASH - 0.55, -0.2]);
  o.staaf([0.06, DASH - 0.3, -0.08], [0.11, DASH + 0.0, 0.02], 0.012, 0.01, alu, undefined, 14);
  o.ellips([0.024, 0.042, 0.024], carbon, [0.11, DASH + 0.03, 0.025]);
  const grip: Vec3 = [0.14, DASH - 0.02, -0.3];
  o.staaf([0.12, DASH - 0.42, -0.45], grip, 0.013, 0.012, alu, undefined, 14);
  o.staaf(grip, [0.145, DASH + 0.1, -0.27], 0.02, 0.02, rood, undefined, 16);
  o.staaf([-0.2, DASH - 0.4, -0.05], [-0.2, DASH - 0.4, -0.45], 0.05, 0.05, rood, undefined, 20);
}

/**
 * side mirrors the door: an offset times side, taken from x, goes inwards on both, as in 0.82 -
 * 0.03 = 0.79 and -0.82 + 0.03 = -0.79.
 */
function door(o: Interior, side: 1 | -1): void {
  const { mat } = o;
  const x = 0.82 * side;
  o.rdoos([0.04, 0.46, 1.9], 0.02, mat.carbon, [x, DASH - 0.24, -0.05]);
  const strap = (z: number): Vec3 => [x - 0.03 * side, DASH - 0.12, z];
  o.staaf(strap(-0.05), strap(-0.45), 0.012, 0.012, mat.rood, undefined, 10);
  o.rdoos([0.06, 0.08, 1.7], 0.03, mat.lak, [x - 0.01 * side, DASH + 0.015, -0.1]);
  const roof: Vec3 = [0.72 * side, ROOF.y, ROOF.z];
  o.staaf([0.8 * side, DASH + 0.03, SCREEN_FOOT], roof, 0.04, 0.034, mat.lakMat);
  o.buitenspiegel([0.98 * side, DASH + 0.13, 0.48], side);
  const arm: Vec3 = [0.94 * side, DASH + 0.11, 0.49];
  o.staaf([0.86 * side, DASH + 0.07, 0.5], arm, 0.016, 0.014, mat.lak, undefined, 10);
}

function cage(o: Interior, side: 1 | -1): void {
  const { kooi, rubber } = o.mat;
  const top = ROOF.y - 0.08;
  // Hides the imported at within this function: this one only mirrors a point to the given side.
  const at = (x: number, y: number, z: number): Vec3 => [x * side, y, z];
  const bar = (a: Vec3, b: Vec3, r: number) => o.staaf(a, b, r, r, kooi);
  bar(at(0.81, DASH - 0.4, 0.76), at(0.7, top, -0.01), 0.02);
  bar(at(0.68, top, -0.03), at(0.68, top, -1.2), 0.026);
  // With the next bar it forms a cross beside the seat: this one falls towards the front, the
  // other towards the rear.
  bar(at(0.73, DASH - 0.38, 0.45), at(0.73, DASH - 0.05, -0.9), 0.024);
  bar(at(0.73, DASH - 0.05, 0.45), at(0.73, DASH - 0.38, -0.9), 0.024);
  o.staaf(at(0.68, top, -0.4), at(0.68, top, -0.9), 0.042, 0.042, rubber);
}

/** A deep dish: its hub sits nearer to the driver than its rim. */
function steeringWheel(o: Interior): PartFrame {
  const { mat } = o;
  const wheel = new PartFrame([SEAT, DASH + 0.07, 0.2], [0.32, 0, 0], true);
  o.voeg(new THREE.TorusGeometry(R, 0.02, 14, 64), mat.stof, undefined, wheel);
  // Slightly thicker than the rim, 0.0215 against 0.02, so that it covers it. Its arc of 0.2 rad
  // starts 0.1 before the top, which puts its middle at the top.
  const marker = new THREE.TorusGeometry(R, 0.0215, 14, 8, 0.2);
  o.voeg(marker, mat.geel, at([0, 0, 0], [0, 0, Math.PI / 2 - 0.1]), wheel);
  for (let k = 0; k < 3; k++) {
    // Angles of -90, 30 and 150 degrees: one spoke points straight down.
    const a = -Math.PI / 2 + (2 * Math.PI * k) / 3;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    o.staaf([0.04 * c, 0.04 * s, -0.055], [R * c, R * s, 0], 0.012, 0.012, mat.carbon, wheel, 12);
  }
  o.trommel(0.045, 0.042, 0.025, mat.carbon, [0, 0, -0.055], wheel, 32);
  const boss = new THREE.CylinderGeometry(0.022, 0.022, 0.012, 6).rotateX(Math.PI / 2);
  o.voeg(boss, mat.oranje, at([0, 0, -0.072]), wheel);
  o.trommel(0.035, 0.03, 0.3, mat.rubber, [0, 0, 0.17], wheel, 20);
  for (const s of [-1, 1] as const) o.hand(R * s, 0, s, wheel);
  return wheel;
}
