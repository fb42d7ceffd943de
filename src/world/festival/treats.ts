/** What stands on the roof of a party tent, larger than life: it tells from afar whose party it is. */
import * as THREE from 'three';
import { hash2 } from '../../core/base/noise';
import { box, drum, Sculpture } from '../base/sculpture';

/** Turned on a lathe from its outline of [radius, height]; each face has one colour, by its angle and height. */
function turned(
  outline: readonly (readonly [number, number])[],
  around: number,
  colour: (a: number, y: number) => string,
): THREE.BufferGeometry {
  // Without an index each triangle owns its three corners; shared corners would blend the colours
  // of neighbouring faces.
  const shape = new THREE.LatheGeometry(
    outline.map(([r, y]) => new THREE.Vector2(r, y)),
    around,
  ).toNonIndexed();
  const p = shape.getAttribute('position');
  const colours: number[] = [];
  for (let k = 0; k < p.count; k += 3) {
    // The middle of the triangle decides its colour, so no face is split between two. The getters
    // are taken off the attribute here, hence the call with p as their owner.
    const [x, y, z] = [p.getX, p.getY, p.getZ].map(
      (get) => (get.call(p, k) + get.call(p, k + 1) + get.call(p, k + 2)) / 3,
    );
    const { r, g, b } = new THREE.Color(colour(Math.atan2(z, x), y));
    colours.push(r, g, b, r, g, b, r, g, b);
  }
  shape.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  return shape;
}

/** A paper cone of chips with mayonnaise. */
export function chips(): Sculpture {
  const s = new Sculpture();
  const paper = turned(
    [
      [0.6, 0],
      [3, 5],
      [5.6, 11],
      [6, 12],
    ],
    24,
    (a) => (Math.sin(6 * a) > 0 ? '#ed2939' : '#fffaf0'),
  );
  s.add(paper, '#fff');
  // Steps of 2.4 rad with a radius that grows as the root of k spread the chips evenly, without
  // rows. The last, k = 25, stands 4.75 from the middle, within the paper's rim of 6.
  for (let k = 0; k < 26; k++) {
    const a = 2.4 * k;
    const off = 0.95 * Math.sqrt(k);
    const long = 8 + 4 * hash2(k, 1, 5);
    // The further out a chip stands, the more its top leans outward: from 0 in the middle to 0.33
    // rad at the edge.
    const lean = 0.07 * off;
    s.add(
      box(1.15, long, 1.15),
      k % 3 ? '#ffc93c' : '#f0ab1f',
      [Math.cos(a) * off, 12, Math.sin(a) * off],
      { turn: [lean * Math.sin(a), 0, -lean * Math.cos(a)] },
    );
  }
  s.add(new THREE.SphereGeometry(2.6, 10, 8), '#fff6da', [1.4, 16.6, 1.6], { size: [1, 0.8, 1] });
  s.add(new THREE.ConeGeometry(1.4, 2.6, 8), '#fff6da', [1.4, 19, 1.6]);
  return s;
}

/** A mug of beer with its foam. */
export function beerMug(): Sculpture {
  const s = new Sculpture();
  s.add(drum(5.4, 5.4, 12, 10), '#f2a21c', [0, 6, 0]);
  for (const y of [0.4, 11.6]) s.add(drum(5.8, 5.8, 1, 10), '#fff3cf', [0, y, 0]);
  for (let k = 0; k < 10; k++) {
    const a = (k / 10) * 2 * Math.PI;
    s.add(drum(0.5, 0.5, 11, 5), '#ffd87a', [5.3 * Math.sin(a), 6, 5.3 * Math.cos(a)]);
  }
  // The ring's inner side lies within the mug's radius of 5.4, so only the outer part shows, as a
  // handle.
  s.add(new THREE.TorusGeometry(3.4, 0.9, 6, 12), '#ffe7a8', [7, 6, 0]);
  // Eight balls make a ring, and the ninth, k = 8, sits higher in the middle to close it.
  for (let k = 0; k < 9; k++) {
    const a = (k / 8) * 2 * Math.PI;
    const off = k === 8 ? 0 : 3.8;
    s.add(new THREE.SphereGeometry(2.6, 8, 6), '#ffffff', [
      off * Math.sin(a),
      k === 8 ? 14.4 : 12.8,
      off * Math.cos(a),
    ]);
  }
  return s;
}

/** A hat with a wide brim and a woven band. */
export function sombrero(): Sculpture {
  const s = new Sculpture();
  const hat = turned(
    [
      [14.6, 3.6],
      [15, 4.6],
      [14, 4.2],
      [12.4, 2.2],
      [10.4, 0.9],
      [8, 0.4],
      [5.4, 0.7],
      [5, 2.4],
      [4.7, 4.2],
      [4, 8],
      [2.6, 10.4],
      [0, 11],
    ],
    36,
    (a, y) => {
      // Height alone decides here, so the nine pairs of stripes run over the rising brim as well
      // as around the foot of the crown.
      if (y > 1 && y < 3.6) return Math.sin(9 * a) > 0 ? '#1f9d4d' : '#d62828';
      return y > 3.6 && y < 6 ? '#ff2a8a' : '#ffd23d';
    },
  );
  s.add(hat, '#fff');
  for (let k = 0; k < 24; k++) {
    const a = (k / 24) * 2 * Math.PI;
    s.add(new THREE.SphereGeometry(0.75, 6, 5), k % 2 ? '#ffffff' : '#ff2a8a', [
      15 * Math.sin(a),
      3.8,
      15 * Math.cos(a),
    ]);
  }
  return s;
}

/** A wooden shoe; its toe points to +x, and up. */
export function clog(): Sculpture {
  const s = new Sculpture();
  const [wood, inside] = ['#ffb01f', '#5a3418'];
  const shoe = new THREE.SphereGeometry(1, 24, 16);
  const p = shoe.getAttribute('position');
  for (let k = 0; k < p.count; k++) {
    const [x, y, z] = [p.getX(k), p.getY(k), p.getZ(k)];
    // Only what lies ahead of x = 0.25 is lifted, ever steeper: nothing at 0.25, some 3.9 at the
    // tip, x = 1.
    const toe = 7 * Math.max(0, x - 0.25) ** 2;
    // The upper half becomes high at the heel and lower towards the toe; the lower half is
    // flattened to 1.6 and raised by as much, so the sole rests at height 0.
    p.setXYZ(k, 11 * x, (y > 0 ? 6.4 - 1.2 * x : 1.6) * y + 1.6 + toe, 4.6 * z);
  }
  // The sphere's normals no longer fit the moved points and would shade the shoe as a ball.
  shoe.computeVertexNormals();
  s.add(shoe, wood);
  s.add(new THREE.SphereGeometry(1, 16, 8), inside, [-4.8, 7.1, 0], { size: [4.4, 1.5, 3.1] });
  s.add(new THREE.TorusGeometry(1, 0.14, 6, 20), wood, [-4.8, 7.4, 0], {
    turn: [Math.PI / 2, 0, 0],
    size: [4.5, 3.2, 3.2],
  });
  // The country's colours on its instep.
  for (const [k, c] of ['#d62828', '#ffffff', '#21468b'].entries())
    s.add(box(1.5, 0.5, 4), c, [1.4 + 1.5 * k, 7.6 - 0.3 * k, 0], { turn: [0, 0, -0.2] });
  return s;
}

/** A parasol in these colours. */
export function giantParasol(colours: readonly string[]): Sculpture {
  const s = new Sculpture();
  // The angle is cut into twelve panels, each two of the 24 segments wide, and the colours repeat
  // over them: with three colours, panel 7 gets the second. The list needs at least one colour,
  // and a count that divides twelve keeps the pattern regular all around.
  const cloth = turned(
    [
      [12.6, 9],
      [11, 12],
      [7, 14.6],
      [0, 16],
    ],
    24,
    (a) => colours[Math.floor(((a + Math.PI) / (2 * Math.PI)) * 12) % colours.length],
  );
  s.add(cloth, '#fff');
  s.add(drum(0.5, 0.5, 16, 8), '#f5f5f5', [0, 8, 0]);
  s.add(new THREE.SphereGeometry(1, 8, 6), '#ffffff', [0, 16.6, 0]);
  return s;
}
