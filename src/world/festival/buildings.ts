/** What stands in the country around a circuit and tells where one is: shapes around their own foot. */
import * as THREE from 'three';
import { box, dome, drum, Sculpture } from '../base/sculpture';

const quarter = Math.PI / 4;

/** A roof with four sides over a rectangle. */
function roof(
  to: Sculpture,
  [wide, high, deep]: readonly [number, number, number],
  y: number,
  colour: string,
  at: readonly [number, number] = [0, 0],
): void {
  const shape = new THREE.ConeGeometry(Math.SQRT1_2, 1, 4).rotateY(quarter);
  to.add(shape, colour, [at[0], y + high / 2, at[1]], { size: [wide, high, deep] });
}

/** A castle on its hill. */
export function gk217Kasteel(): Sculpture {
  const s = new Sculpture();
  const [stone, dark, slate] = ['#a39a88', '#857c6c', '#3b4a5e'];
  s.add(dome(70, 20, 8), '#4d7036', [0, 0, 0], { size: [1, 0.45, 1] });
  s.add(drum(30, 32, 16, 8), stone, [0, 36, 0]);
  for (let k = 0; k < 24; k++) {
    const a = (k / 24) * 2 * Math.PI;
    s.add(box(3, 2.6, 2), stone, [29 * Math.cos(a), 45, 29 * Math.sin(a)], {
      turn: [0, -a + Math.PI / 2, 0],
    });
  }
  for (const [x, z, r, h] of [
    [0, 0, 12, 48],
    [26, 10, 6, 34],
    [-24, -12, 6, 30],
    [10, -26, 5, 28],
    [-14, 24, 5, 26],
  ]) {
    s.add(drum(r, 1.1 * r, h, 12), stone, [x, 31 + h / 2, z]);
    s.add(drum(1.16 * r, 1.16 * r, 2.2, 12), dark, [x, 30 + h, z]);
    s.add(new THREE.ConeGeometry(1.3 * r, 2.2 * r, 12), slate, [x, 31 + h + 1.1 * r, z]);
    for (const a of [0, 1.57, 3.14, 4.71])
      for (const up of [0.55, 0.8])
        s.add(
          box(1.2, 3, 0.8),
          '#ffdf9a',
          [x + 1.02 * r * Math.sin(a), 31 + up * h, z + 1.02 * r * Math.cos(a)],
          {
            turn: [0, a, 0],
            glow: 0.7,
          },
        );
  }
  return s;
}

/** A long yellow villa with columns before it. */
export function gk217Villa(): Sculpture {
  const s = new Sculpture();
  const white = '#f4efe4';
  s.add(box(90, 20, 30), '#e9c98f', [0, 8, 0]);
  s.add(box(92, 1.2, 32), white, [0, 18.4, 0]);
  roof(s, [96, 8, 35], 19, '#c0582c');
  for (let k = -10; k <= 10; k++)
    for (const y of [5, 13])
      if (Math.abs(k) > 5) s.add(box(1.8, 3.6, 0.4), '#4a5a58', [4.1 * k, y, 15.1]);
  for (let k = -5; k <= 5; k++) s.add(drum(0.8, 0.9, 15, 8), white, [4 * k, 7.5, 19]);
  s.add(box(46, 1.6, 8), white, [0, 15.8, 17.5]);
  s.add(new THREE.CylinderGeometry(1, 1, 7, 3), white, [0, 18.6, 17.5], {
    turn: [Math.PI / 2, 0, Math.PI],
    size: [26, 1, 4],
  });
  s.add(box(50, 1.4, 12), white, [0, 0, 18]);
  return s;
}

/** Three hangars side by side, open to the front. */
export function hangars(): Sculpture {
  const s = new Sculpture();
  for (const x of [-42, 0, 42]) {
    const shell = new THREE.CylinderGeometry(16, 16, 40, 16, 1, true, -Math.PI / 2, Math.PI);
    s.add(shell, '#9aa4ae', [x, 0, 0], { turn: [-Math.PI / 2, 0, 0] });
    s.add(new THREE.CircleGeometry(16, 16, 0, Math.PI), '#59636e', [x, 0, -19.9]);
    s.add(new THREE.RingGeometry(14.6, 16.6, 16, 1, 0, Math.PI), '#c8102e', [x, 0, 20]);
    s.add(box(5, 2.4, 12), '#d9dde2', [x, 1.4, 2]);
  }
  return s;
}

/** A biplane that flies toward +z. */
export function biplane(colour: string): Sculpture {
  const s = new Sculpture();
  s.add(new THREE.CapsuleGeometry(0.8, 6, 4, 8), colour, [0, 0, 0], { turn: [Math.PI / 2, 0, 0] });
  for (const y of [-0.3, 1.5]) s.add(box(11, 0.2, 1.8), colour, [0, y, 0.8]);
  for (const x of [-4, 4]) s.add(box(0.15, 1.8, 1), '#f5f5f5', [x, 0.6, 0.8]);
  s.add(box(3.6, 0.2, 1), colour, [0, 0.2, -3.4]);
  s.add(box(0.2, 1.6, 1), '#f5f5f5', [0, 0.9, -3.4]);
  return s;
}

/** A tall lighthouse in red and white; its lamp stands this high (m). */
export const LAMP = 64;
export function gk217Vuurtoren(): Sculpture {
  const s = new Sculpture();
  for (let k = -1; k < 6; k++)
    s.add(drum(4.6 - 0.35 * k, 5 - 0.35 * k, 6, 16), k % 2 ? '#f5f5f5' : '#d62828', [
      0,
      3 + 6 * k,
      0,
    ]);
  s.add(drum(4, 3.4, 0.8, 16), '#2b2f36', [0, 36.6, 0]);
  s.add(drum(2.6, 2.6, 4, 12), '#fff3b8', [0, 39, 0], { glow: 1.4 });
  s.add(new THREE.ConeGeometry(3.4, 4, 16), '#d62828', [0, 43, 0]);
  s.add(box(12, 5, 8), '#f5f0e6', [9, 2, 0]);
  roof(s, [13, 3.4, 9], 4.5, '#b5452c', [9, 0]);
  return s;
}

/** The casino of a harbour town; its board hangs at (0, 22, 17.3). */
export function casino(): Sculpture {
  const s = new Sculpture();
  const [wall, white, copper] = ['#f2e0bd', '#fffaf0', '#5f8f80'];
  s.add(box(70, 30, 34), wall, [0, 11, 0]);
  s.add(box(72, 1.4, 36), white, [0, 26, 0]);
  roof(s, [66, 7, 30], 26.6, copper);
  for (let k = -4; k <= 4; k++) {
    s.add(box(3, 8, 0.5), '#ffdf9a', [5.6 * k, 8, 17], { glow: 0.8 });
    s.add(dome(1.5, 8, 3), '#ffdf9a', [5.6 * k, 12, 17], { glow: 0.8 });
  }
  for (const x of [-30, 30]) {
    s.add(drum(6, 6, 38, 12), wall, [x, 15, 17]);
    s.add(drum(6.6, 6.6, 1.4, 12), white, [x, 33.6, 17]);
    s.add(dome(6.4, 14, 6), copper, [x, 34, 17]);
    s.add(new THREE.ConeGeometry(0.5, 6, 6), '#f6c344', [x, 43, 17]);
  }
  return s;
}

/** A devil's head of sand. */
export function sandDevil(): Sculpture {
  const s = new Sculpture();
  const sand = '#dcb873';
  s.add(drum(16, 20, 5, 14), '#c9a25f', [0, 0.5, 0]);
  s.add(new THREE.IcosahedronGeometry(12, 2), sand, [0, 14, 0], { size: [1, 1.15, 0.9] });
  for (const side of [-1, 1]) {
    s.add(new THREE.ConeGeometry(2.8, 15, 8), sand, [9 * side, 29, 0], {
      turn: [0, 0, -0.45 * side],
    });
    s.add(new THREE.SphereGeometry(2, 10, 8), '#4a2d14', [4.4 * side, 16.5, 9.6]);
    s.add(box(5.4, 1.3, 2), '#b88d4c', [4.4 * side, 19.4, 10], { turn: [0, 0, 0.35 * side] });
    s.add(new THREE.ConeGeometry(0.9, 3, 6), '#fff2d0', [3 * side, 8, 10.2], {
      turn: [Math.PI, 0, 0],
    });
  }
  s.add(new THREE.TorusGeometry(5, 0.9, 6, 14, Math.PI), '#4a2d14', [0, 11.6, 9.4], {
    turn: [0, 0, Math.PI],
  });
  return s;
}

/** The volcano's outline from its foot to its crater: radius and height (m). */
const VOLCANO = [
  [270, -90],
  [230, -30],
  [150, 45],
  [95, 110],
  [55, 180],
  [32, 232],
  [20, 218],
] as const;
/** Streams of lava: where they run down (rad), and the height at which they end (m). */
const STREAMS = [
  [0.3, 95],
  [1.1, 130],
  [2, 70],
  [3, 120],
  [3.8, 85],
  [4.7, 110],
  [5.6, 75],
] as const;

/** A dark mountain with fire in its crater; it smokes from (0, 230, 0). */
export function volcano(): Sculpture {
  const s = new Sculpture();
  const outline = VOLCANO.flatMap(([r, y], k) => {
    const [r1, y1] = VOLCANO[Math.min(k + 1, VOLCANO.length - 1)];
    const parts = y1 > 45 && y1 > y ? 4 : 1;
    return Array.from({ length: parts }, (_, j) => {
      const f = j / parts;
      return new THREE.Vector2(r + f * (r1 - r), y + f * (y1 - y));
    });
  });
  const slope = new THREE.LatheGeometry(outline, 80);
  const p = slope.getAttribute('position');
  const colours: number[] = [];
  const [rock, snow, lava] = ['#5a4a45', '#f4f8fb', '#ff7a20'].map((c) => new THREE.Color(c));
  for (let k = 0; k < p.count; k++) {
    const [x, y, z] = [p.getX(k), p.getY(k), p.getZ(k)];
    const a = Math.atan2(z, x);
    const f = 1 + 0.09 * Math.sin(5 * a) + 0.06 * Math.sin(9 * a + y * 0.02);
    p.setXYZ(k, x * f, y, z * f);
    const stream = STREAMS.some(([way, end]) => {
      const off = a - way - 0.12 * Math.sin(0.06 * y + way);
      return y > end && Math.abs(Math.sin(off / 2)) < 0.045;
    });
    // Snow lies around its foot and reaches up in tongues.
    const tongue = 70 + 45 * Math.sin(7 * a) + 28 * Math.sin(17 * a + 1);
    const c = y > 215 || stream ? lava : y < tongue ? snow : rock;
    colours.push(c.r, c.g, c.b);
  }
  slope.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  slope.computeVertexNormals();
  // The fire above lights its flanks.
  s.add(slope, '#fff', [0, 0, 0], { glow: 0.6 });
  s.add(new THREE.CircleGeometry(30, 20), '#ff6a18', [0, 222, 0], {
    turn: [-Math.PI / 2, 0, 0],
    glow: 1.5,
  });
  return s;
}

/** A longship with a striped sail, its keel along x; it floats at y = 0. */
export function longship(): Sculpture {
  const s = new Sculpture();
  const wood = '#7a4c28';
  const hull = new THREE.SphereGeometry(1, 16, 8, 0, 2 * Math.PI, Math.PI / 2, Math.PI / 2);
  s.add(hull, wood, [0, 2, 0], { size: [15, 3.4, 3.4] });
  s.add(drum(1, 1, 0.3, 16), '#a06a3a', [0, 1.9, 0], { size: [14.6, 1, 3.1] });
  for (const side of [-1, 1]) {
    s.add(new THREE.TorusGeometry(3, 0.45, 6, 10, 2.4), wood, [12 * side, 3.4, 0], {
      turn: [0, side < 0 ? Math.PI : 0, -0.9],
    });
    for (let k = -4; k <= 4; k++)
      s.add(
        new THREE.CylinderGeometry(0.9, 0.9, 0.2, 10),
        ['#facc15', '#b3261e', '#1d4ed8'][Math.abs(k) % 3],
        [2.4 * k, 2.2, side * (3.35 - 0.05 * k * k)],
        { turn: [Math.PI / 2, 0, 0] },
      );
  }
  s.add(drum(0.3, 0.35, 17, 6), wood, [0, 9, 0]);
  for (let k = 0; k < 8; k++)
    s.add(box(0.25, 9, 1.6), k % 2 ? '#f1ece0' : '#b3261e', [0.5, 11.5, 1.6 * (k - 3.5)]);
  return s;
}

/** The red gate of a shrine, 31 m high; one walks through it along x. `glow`: floodlit by night. */
export function shrineGate(glow = 0): Sculpture {
  const s = new Sculpture();
  const [red, black] = ['#d92b1e', '#2a2a30'];
  for (const side of [-13, 13]) {
    s.add(drum(1.6, 1.9, 26, 14), red, [0, 13, side], { glow });
    s.add(drum(2.3, 2.5, 3, 14), '#1a1a1a', [0, 1.5, side]);
  }
  s.add(box(4, 2.2, 33), red, [0, 22, 0], { glow });
  s.add(box(5, 3, 38), red, [0, 27, 0], { glow });
  s.add(box(6.2, 1.5, 43), black, [0, 29.2, 0]);
  for (const end of [-1, 1])
    s.add(box(6.2, 1.5, 6), black, [0, 30, 23 * end], { turn: [-0.3 * end, 0, 0] });
  return s;
}

/** A party tent with room for a board at (0, 7.2, 9.2), and on its roof 13 m up. */
export function tent(colour: string): Sculpture {
  const s = new Sculpture();
  s.add(box(34, 8, 18), '#f5f3ee', [0, 2, 0]);
  roof(s, [37, 6, 20], 6, colour);
  for (const x of [-12, -4, 4, 12]) s.add(box(5, 4, 0.3), '#5b4630', [x, 2, 9.05]);
  for (const x of [-17, 17]) s.add(drum(0.2, 0.2, 15, 5), '#dddddd', [x, 6, 9]);
  s.add(drum(5, 6, 5, 12), '#f5f3ee', [0, 10.5, 0]);
  return s;
}

/** A paper star full of sweets, around its own middle. */
export function pinata(nr: number): Sculpture {
  const s = new Sculpture();
  const body = ['#ff2a8a', '#ffd400', '#00c2ff', '#22c55e'][nr % 4];
  s.add(new THREE.IcosahedronGeometry(1.2, 1), body);
  for (let k = 0; k < 5; k++) {
    const a = Math.PI / 2 + (k / 5) * 2 * Math.PI;
    const colour = ['#ff7a00', '#a855f7', '#ffffff'][k % 3];
    s.add(new THREE.ConeGeometry(0.55, 1.8, 6), colour, [1.7 * Math.cos(a), 1.7 * Math.sin(a), 0], {
      turn: [0, 0, a - Math.PI / 2],
    });
  }
  return s;
}
