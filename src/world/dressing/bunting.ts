/** Lines of pennants between poles: one draw for all pennants and one for all poles. */
import * as THREE from 'three';

/** The top of a pole, and how high it is (m; 7 when absent). */
export type LineEnd = readonly [x: number, y: number, z: number, pole?: number];

const COLOURS = ['#ef4444', '#facc15', '#2563eb', '#16a34a', '#ffffff', '#ff6600', '#a855f7'];
const OWN = '#06b6d4';
/** Metres from one pennant to the next, the fewest on a line, and how far they hang down (m). */
const EVERY = 0.9;
const LEAST = 4;
const HANGS = 0.7;
/** How deep the middle of a line sags (m), and the height of a pole. */
const SAG = 1.6;
const POLE = 7;

/**
 * Hangs a line between every two points: the first and second, the third and fourth. The pennants take
 * their colours by turns; `extra` is the last of them.
 */
export function gk189Slingers(
  group: THREE.Object3D,
  points: readonly LineEnd[],
  extra: THREE.ColorRepresentation = OWN,
  colours: readonly THREE.ColorRepresentation[] = [...COLOURS, extra],
): void {
  const paint = colours.map((colour) => new THREE.Color(colour));
  const p: number[] = [];
  const c: number[] = [];
  const ends: LineEnd[] = [];
  for (let k = 0; k + 1 < points.length; k += 2) {
    const [a, b] = [points[k], points[k + 1]];
    ends.push(a, b);
    const count = Math.max(LEAST, Math.round(Math.hypot(b[0] - a[0], b[2] - a[2]) / EVERY));
    const at = (t: number, down = 0): number[] => [
      a[0] + (b[0] - a[0]) * t,
      a[1] + (b[1] - a[1]) * t - 4 * SAG * t * (1 - t) - down,
      a[2] + (b[2] - a[2]) * t,
    ];
    for (let q = 0; q < count; q++) {
      const [from, to] = [q / count, (q + 0.6) / count];
      p.push(...at(from), ...at(to), ...at((from + to) / 2, HANGS));
      const { r, g, b: blue } = paint[q % paint.length];
      for (let corner = 0; corner < 3; corner++) c.push(r, g, blue);
    }
  }
  if (p.length === 0) return;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
  geo.computeVertexNormals();
  geo.computeBoundingSphere();
  const cloth = { vertexColors: true, side: THREE.DoubleSide } as const;
  group.add(new THREE.Mesh(geo, new THREE.MeshLambertMaterial(cloth)));
  const poles = new THREE.InstancedMesh(
    new THREE.CylinderGeometry(0.12, 0.15, 1, 6).translate(0, -0.5, 0),
    new THREE.MeshStandardMaterial({ color: '#e5e7eb', metalness: 0.5, roughness: 0.4 }),
    ends.length,
  );
  const pose = new THREE.Matrix4();
  ends.forEach(([x, y, z, high = POLE], k) => {
    poles.setMatrixAt(k, pose.makeScale(1, high, 1).setPosition(x, y, z));
  });
  poles.computeBoundingSphere();
  group.add(poles);
}
