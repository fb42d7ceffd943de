/** An open single-seater: one looks over its nose, between the front wheels. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { at, type Interior, PartFrame, TO_SEAT } from './parts';
import { tekenF1Scherm } from './screens';
import type { CockpitSurface } from './surfaces';

/**
 * Metres, with z pointing forward: this point lies 0.57 behind the wheel's centre and 0.015 below
 * it.
 */
export const FORMULA_EYE: Vec3 = [0, 0.97, -0.14];

export function buildFormula(o: Interior): PartFrame {
  const { mat } = o;
  // The camber comes off on top of the slope, so the tip stands at 0.3 - 0.05 = 0.25.
  o.kap([0.5, 2.62], [0.8, 0.3], [0.4, 0.06], 'midden', 0.05);
  for (const side of [-1, 1] as const) flank(o, side);
  o.rdoos([0.5, 0.045, 0.16], 0.02, mat.carbon, [0, 0.86, 0.72]);
  o.rdoos([0.62, 0.04, 1.4], 0.02, mat.rubber, [0, 0.5, 0.2]);
  for (const x of [-0.11, 0.11])
    o.staaf([x, 0.6, -0.3], [0.9 * x, 0.68, 0.5], 0.085, 0.065, mat.overall);
  frontWing(o);
  return steeringWheel(o);
}

function flank(o: Interior, s: 1 | -1): void {
  const { mat } = o;
  // Mirroring x alone is enough, since the boxes carry no rotation; the mirror gets s as well to
  // turn its glass inward.
  const p = (x: number, y: number, z: number): Vec3 => [x * s, y, z];
  o.rdoos([0.12, 0.32, 1.1], 0.05, mat.lak, p(0.37, 0.69, 0.1));
  o.rdoos([0.02, 0.26, 1], 0.01, mat.carbon, p(0.31, 0.66, 0.1));
  o.rdoos([0.52, 0.32, 1.2], 0.12, mat.lak, p(0.72, 0.46, -0.05));
  o.rdoos([0.5, 0.04, 0.9], 0.02, mat.carbon, p(0.72, 0.3, 0.1));
  o.staaf(p(0.33, 0.86, -0.38), p(0.33, 0.86, 0.5), 0.035, 0.035, mat.stof, undefined, 16);
  // The stalk ends 0.06 inboard of the mirror's centre, within the housing's half width of 0.1, so
  // no gap shows.
  o.staaf(p(0.42, 0.74, 0.52), p(0.6, 0.86, 0.48), 0.012, 0.012, mat.carbon, undefined, 10);
  o.buitenspiegel(p(0.66, 0.88, 0.47), s, [0.2, 0.085]);
  const rod = (a: Vec3, b: Vec3, r0: number, r1: number) =>
    o.staaf(a, b, r0, r1, mat.carbon, undefined, 10);
  // The two lower rods share their outer end and form a V; move that point in both or it comes
  // apart.
  rod(p(0.25, 0.48, 0.95), p(0.94, 0.52, 1.15), 0.018, 0.014);
  rod(p(0.25, 0.48, 1.4), p(0.94, 0.52, 1.15), 0.018, 0.014);
  rod(p(0.28, 0.62, 1.2), p(0.94, 0.6, 1.17), 0.015, 0.012);
}

function frontWing(o: Interior): void {
  const { carbon, lak } = o.mat;
  const profile = new THREE.Shape();
  profile.bezierCurveTo(0.05, 0.05, 0.25, 0.045, 0.42, 0);
  profile.bezierCurveTo(0.25, 0.012, 0.05, -0.015, 0, 0);
  for (const [k, surface] of [carbon, lak].entries()) {
    const wing = new THREE.ExtrudeGeometry(profile, {
      depth: 2.2,
      bevelEnabled: false,
      curveSegments: 8,
    });
    // The turn lays the profile's x along z and its depth along minus x, so 2.2 from x = 1.1 ends
    // at -1.1, centred on the car.
    o.voeg(wing, surface, at([1.1, 0.13 + 0.07 * k, 2.18 + 0.16 * k], [0, -Math.PI / 2, 0]));
  }
  for (const s of [-1, 1]) o.rdoos([0.02, 0.32, 0.72], 0.01, lak, [1.12 * s, 0.26, 2.38]);
}

/** A plate with a screen, between two grips. */
function steeringWheel(o: Interior): PartFrame {
  const { mat } = o;
  // Parts of the wheel are measured from this centre, and negative z faces the seat.
  const wheel = new PartFrame([0, 0.985, 0.43], [0.5, 0, 0], true);
  const plate = new THREE.Shape();
  plate.moveTo(-0.12, -0.085);
  plate.lineTo(0.12, -0.085);
  plate.quadraticCurveTo(0.15, -0.085, 0.15, -0.055);
  plate.lineTo(0.15, 0.065);
  plate.quadraticCurveTo(0.15, 0.085, 0.11, 0.085);
  plate.lineTo(-0.11, 0.085);
  plate.quadraticCurveTo(-0.15, 0.085, -0.15, 0.065);
  plate.lineTo(-0.15, -0.055);
  plate.quadraticCurveTo(-0.15, -0.085, -0.12, -0.085);
  const body = new THREE.ExtrudeGeometry(plate, {
    depth: 0.02,
    bevelThickness: 0.008,
    bevelSize: 0.008,
    bevelSegments: 2,
    curveSegments: 6,
  });
  // With its bevels the plate is 0.036 thick; this shift centres it, which puts its face at z =
  // -0.018. The screen at -0.0185 must stay just in front of that.
  o.voeg(body.translate(0, 0, -0.01), mat.carbon, undefined, wheel);
  const buttons: readonly CockpitSurface[] = [
    mat.knop0,
    mat.knop1,
    mat.knop2,
    mat.knop3,
    mat.knop4,
  ];
  for (const s of [-1, 1] as const) {
    const grip = new THREE.CapsuleGeometry(0.026, 0.1, 4, 12);
    o.voeg(grip, mat.stof, at([0.155 * s, -0.01, 0.005]), wheel);
    o.rdoos([0.06, 0.09, 0.008], 0.004, mat.carbon, [0.09 * s, 0, 0.03], wheel);
    o.trommel(0.014, 0.014, 0.015, mat.alu, [0.07 * s, -0.06, -0.018], wheel, 16);
    o.hand(0.155 * s, -0.01, s, wheel);
  }
  for (let q = 0; q < 6; q++) {
    // Two columns of three: q = 4 gives x = 0.11 and y = 0.045 - 0.028 = 0.017. The sixth button
    // takes the first surface again.
    const place: Vec3 = [q < 3 ? -0.11 : 0.11, 0.045 - 0.028 * (q % 3), -0.016];
    o.trommel(0.009, 0.009, 0.01, buttons[q % buttons.length], place, wheel, 14);
  }
  o.scherm([0.15, 0.075], [512, 256], [0, 0.015, -0.0185], TO_SEAT, tekenF1Scherm, wheel);
  return wheel;
}
