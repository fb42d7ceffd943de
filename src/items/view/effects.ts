/** The effects that all items share: explosions, sparks, stars, shards and dust. */
import * as THREE from 'three';
import { chain } from '../../core/base/chain';
import type { Vec3 } from '../../core/base/math';
import { shakeCamera } from '../../race/model/feedback';
import type { CarState, RaceState } from '../../race/model/types';
import { itKick, itSchermFlits } from '../events';
import { addPiece, itDeeltje, random } from './particles';

/** The colours of the rainbow, from red to pink. */
export const RAINBOW = [0xff3b3b, 0xff9f1c, 0xffe14d, 0x4ade80, 0x38bdf8, 0x818cf8, 0xe879f9];

/** A point near another: so far to every side, and so much higher (m). */
const near = ([x, y, z]: Readonly<Vec3>, aside: number, up: number): Vec3 => [
  x + random(-aside, aside),
  y + up,
  z + random(-aside, aside),
];

/** Where a car is in the world, into a new point; null while it isn't built. */
export function carPoint(car: CarState): Vec3 | null {
  const p = car.group?.position;
  return p ? [p.x, p.y, p.z] : null;
}

/** Streaks that fly off to all sides. */
export const itVonken = chain(
  (p: Readonly<Vec3>, colour: THREE.ColorRepresentation, count: number): void => {
    for (let i = 0; i < count; i++) {
      const a = random(0, 2 * Math.PI);
      const b = random(-0.24, 0.96);
      const v = random(6, 18);
      itDeeltje('vonk', [p[0], p[1] + 0.8, p[2]], colour, {
        life: random(0.35, 0.65),
        s0: 0.9,
        s1: 0.5,
        stretch: 4,
        g: 18,
        v: [Math.cos(a) * v, Math.sin(b) * v + 3, Math.sin(a) * v],
      });
    }
  },
);

/** One star that rises and goes out. */
export const itSterretje = chain((p: Readonly<Vec3>, colour: THREE.ColorRepresentation): void =>
  itDeeltje('ster', [p[0], p[1] + random(0.6, 1.8), p[2]], colour, {
    life: 0.7,
    s0: 0.9,
    s1: 0.1,
    v: [0, 1.5, 0],
    spin: 4,
  }),
);

/** A ring that runs out over the ground. */
export const ring = (
  [x, y, z]: Readonly<Vec3>,
  up: number,
  colour: number,
  life: number,
  size: number,
  o: number,
  op?: Readonly<Vec3>,
): void => addPiece('ring', [x, y + up, z], colour, { life, s0: 0.7, s1: size, o, op });

function fire([x, y, z]: Readonly<Vec3>, k: number, op?: Readonly<Vec3>): void {
  addPiece('vuurbal', [x, y + 1, z], 0, { life: 1.1, s0: 0.5 * k, s1: 2.3 * k, v: [0, 1.2, 0] });
  for (const [dx, up, dz, size, after] of [
    [0.9, 1.4, 0.6, 2.9, 0.09],
    [-0.8, 2, -0.7, 2.2, 0.2],
  ])
    addPiece('vuurbal', [x + dx * k, y + up, z + dz * k], 0, {
      life: 1.2,
      s0: 0.6 * k,
      s1: size * k,
      v: [0, 1.2, 0],
      after,
    });
  const flash = (up: number, colour: number, life: number, s0: number, s1: number) =>
    itDeeltje('gloed', [x, y + up, z], colour, { life, s0: s0 * k, s1: s1 * k });
  flash(1.2, 0xfff1c1, 0.25, 4, 12);
  flash(1.5, 0xffe2a8, 0.18, 10, 22);
  flash(1.2, 0xfff4c2, 0.45, 6, 3);
  ring([x, y, z], 0.15, 0xffb060, 0.6, 9 * k, 0.55, op);
}

function smokeAndDebris(p: Readonly<Vec3>, k: number, op?: Readonly<Vec3>): void {
  for (let q = 0; q < 7 * k; q++)
    itDeeltje('rook', near(p, 1, 1), q < 3 ? 0x3f3f46 : 0x71717a, {
      life: random(1.6, 2.6),
      s0: 1.5 * k,
      s1: random(5, 8) * k,
      o: 0.75,
      v: [random(-1, 1), random(2, 4), random(-1, 1)],
      spin: random(-0.75, 0.75),
      dark: true,
    });
  for (let q = 0; q < Math.round(6 * k); q++)
    itDeeltje('rook', near(p, 0.75, 1.5 + 0.5 * q), q % 3 ? 0x52525b : 0x27272a, {
      life: random(2.2, 3.4),
      s0: 2 * k,
      s1: random(6, 10) * k,
      o: 0.5,
      v: [0, random(1.6, 3), 0],
      spin: random(-0.5, 0.5),
      dark: true,
    });
  for (let q = 0; q < Math.round(12 * k); q++) {
    const a = random(0, 2 * Math.PI);
    const v = random(5, 14) * k;
    addPiece('brok', [p[0], p[1] + 1, p[2]], 0xff8040, {
      life: 2.6,
      s0: random(0.45, 1.15),
      v: [Math.cos(a) * v, 7 + random(0, 9) * k, Math.sin(a) * v],
      rx: random(-7, 7),
      ry: random(-7, 7),
      floor: p[1] + 0.15,
    });
  }
  addPiece('brand', [p[0], p[1] + 0.06, p[2]], 0xffffff, {
    life: 8,
    s0: 5.5 * k,
    ry: random(0, 7),
    op,
  });
}

/** What the player feels of an explosion: nothing from this far on (m). */
const FELT = 60;

/** An explosion on the road, whose up is `op`; strength 1 is that of a rocket. */
export const itExplosie = chain(
  (race: RaceState, p: Readonly<Vec3>, k = 1, op?: Readonly<Vec3>): void => {
    fire(p, k, op);
    itVonken(p, 0xffb347, Math.round(28 * k));
    smokeAndDebris(p, k, op);
    const player = carPoint(race.cars[0]);
    const far = player ? Math.hypot(player[0] - p[0], player[1] - p[1], player[2] - p[2]) : FELT;
    if (far >= FELT) return;
    const c = 1 - far / FELT;
    shakeCamera(race, (0.5 + 0.6 * c) * k);
    itKick(race, 9 * c * k);
    itSchermFlits(race, 'rgba(255,170,60,0.85)', 0.9 * c * k + 0.15);
  },
);

const tint = new THREE.Color();

/** A box bursts into glass and stars. */
export function itScherven(p: Readonly<Vec3>): void {
  for (let k = 0; k < 14; k++) {
    const a = random(0, 2 * Math.PI);
    const v = random(3, 8);
    addPiece('scherf', p, tint.setHSL(k / 14, 0.9, 0.65), {
      life: 0.7,
      s0: 1,
      o: 0.95,
      rx: 8,
      ry: 6,
      v: [Math.cos(a) * v, random(3, 8), Math.sin(a) * v],
    });
  }
  itDeeltje('ster', p, 0xffffff, { life: 0.35, s0: 1, s1: 4 });
  for (let k = 0; k < 10; k++) itSterretje(near(p, 1.2, -0.6), RAINBOW[k % RAINBOW.length]);
}

/** Dust to all sides where a car grows. */
export function itStof(p: Readonly<Vec3>, op?: Readonly<Vec3>): void {
  for (let q = 0; q < 12; q++) {
    const c = Math.cos((q * Math.PI) / 6);
    const s = Math.sin((q * Math.PI) / 6);
    itDeeltje('rook', [p[0] + 2 * c, p[1] + 0.4, p[2] + 2 * s], 0xb8a98f, {
      life: 1.2,
      s0: 1,
      s1: 4,
      o: 0.7,
      v: [5 * c, 1, 5 * s],
      dark: true,
      spin: random(-1, 1),
    });
  }
  ring(p, 0.1, 0xe9d5ff, 0.7, 10, 0.7, op);
}

/** One puff of smoke that rises. */
export const smokePuff = (
  p: Readonly<Vec3>,
  aside: number,
  up: number,
  colour: number,
  life: number,
  s0: number,
  s1: number,
  o: number,
  rise: number,
): void =>
  itDeeltje('rook', near(p, aside, up), colour, {
    life,
    s0,
    s1,
    o,
    v: [0, rise, 0],
    spin: random(-1, 1),
    dark: true,
  });
