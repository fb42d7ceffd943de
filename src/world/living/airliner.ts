/** An airliner that crosses the sky over a level, every minute from another side. */
import * as THREE from 'three';
import { mulc } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { bol, doos, leegMesh, type MeshData, push4 } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../base/shapes';
import type { MastSite } from '../screens/masts';

/** It crosses in so many seconds of each minute. */
const MINUTE = 60;
const CROSSES = 45;
/** Its height, and how far it stays above what stands so near to its way (m). */
const HIGH = 330;
const CLEAR = 70;
const NEAR = 220;
/** How far it comes from beyond the level, there and back (m). */
const BEYOND = 2400;
/** Ways across the level among which it chooses: the lowest, and those that are hardly higher (m). */
const WAYS = 24;
const HARDLY = 15;
const SCALE = 1.5;

/** Its nose along +z. */
function airliner(): MeshData {
  const m = leegMesh();
  const white = screenColour('#f2f4f7');
  const grey = mulc(white, 0.6);
  const blue = screenColour('#1d4ed8');
  staaf(m, [0, 0, -8], [0, 0, 11], 2.2, 2.2, 14, white);
  bol(m, 0, 0, 11, 2.2, 2.2, 4.4, white, 14, 8);
  staaf(m, [0, 0.9, -16.5], [0, 0, -8], 0.5, 2.2, 14, white);
  doos(m, -1.4, 0.7, 12.2, 1.4, 1.35, 14, [0.03, 0.04, 0.06]);
  for (const k of [-1, 1]) {
    const wing = (y: number, up: number) =>
      push4(
        m,
        [2 * k, y, 4],
        [17 * k, y + 1, -3.4],
        [17 * k, y + 1, -5],
        [2 * k, y, -2.4],
        [0, up, 0],
        up > 0 ? white : grey,
      );
    wing(-0.5, 1);
    wing(-0.9, -1);
    staaf(m, [6.5 * k, -1.7, -0.6], [6.5 * k, -1.7, 3.4], 0.75, 1, 9, blue, white);
    for (const up of [1, -1])
      push4(
        m,
        [0.5 * k, 1, -12],
        [5.8 * k, 1.4, -15.6],
        [5.8 * k, 1.4, -16.8],
        [0.5 * k, 1, -15.4],
        [0, up, 0],
        up > 0 ? white : grey,
      );
    push4(
      m,
      [0.2 * k, 1, -10.5],
      [0.2 * k, 7.4, -15.6],
      [0.2 * k, 7.4, -17.4],
      [0.2 * k, 1, -15.8],
      [k, 0, 0],
      blue,
    );
  }
  m.glad = 40;
  return m;
}

/** Everything that reaches up to where it flies: x, y, z of each corner (m). */
function peaks(groep: THREE.Object3D): number[] {
  const found: number[] = [];
  const box = new THREE.Box3();
  const p = new THREE.Vector3();
  for (const o of groep.children) {
    if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh || o.userData.drawnFor)
      continue;
    const geo: THREE.BufferGeometry = o.geometry;
    if (!geo.boundingBox) geo.computeBoundingBox();
    if (!geo.boundingBox) continue;
    o.updateMatrixWorld();
    if (box.copy(geo.boundingBox).applyMatrix4(o.matrixWorld).max.y < HIGH - CLEAR) continue;
    const { position } = geo.attributes;
    for (let k = 0; k < position.count; k++) {
      p.fromBufferAttribute(position, k).applyMatrix4(o.matrixWorld);
      if (p.y > HIGH - CLEAR) found.push(p.x, p.y, p.z);
    }
  }
  return found;
}

interface Way {
  /** rad */
  hoek: number;
  y: number;
}

/** The lowest ways over the middle of a level, of this length. */
function waysOver(groep: THREE.Object3D, cx: number, cz: number, long: number): Way[] {
  const tops = peaks(groep);
  const ways = Array.from({ length: WAYS }, (_, k): Way => {
    const hoek = (2 * Math.PI * k) / WAYS;
    const [s, c] = [Math.sin(hoek), Math.cos(hoek)];
    let y = HIGH;
    for (let i = 0; i < tops.length; i += 3) {
      const [dx, dz] = [tops[i] - cx, tops[i + 2] - cz];
      if (Math.abs(dx * c - dz * s) < NEAR && Math.abs(dx * s + dz * c) < long / 2 + NEAR)
        y = Math.max(y, tops[i + 1] + CLEAR);
    }
    return { hoek, y };
  });
  const lowest = Math.min(...ways.map(({ y }) => y));
  return ways.filter(({ y }) => y < lowest + HARDLY);
}

/** Over the middle of a level, whose half diagonal is `radius` (m). */
export function gk218Vliegtuig(
  { engine, groep }: MastSite,
  cx: number,
  cz: number,
  radius: number,
): void {
  const plane = new THREE.Group();
  // The haze would hide it.
  const paint = new THREE.MeshLambertMaterial({ vertexColors: true, fog: false });
  const lights = new THREE.Mesh(
    engine.geometry(
      [-1, 1].reduce((m, k) => {
        bol(m, 17 * k, 0.5, -4, 0.6, 0.6, 0.6, k < 0 ? [2, 0.1, 0.1] : [0.1, 2, 0.3], 6, 4);
        return m;
      }, leegMesh()),
    ),
    new THREE.MeshBasicMaterial({ vertexColors: true, fog: false }),
  );
  plane.add(new THREE.Mesh(engine.geometry(airliner()), paint), lights);
  plane.visible = false;
  plane.userData.joined = true;
  plane.scale.setScalar(SCALE);
  const way = 2 * radius + BEYOND;
  const ways = waysOver(groep, cx, cz, way);
  groep.add(plane);
  const choose = (): Way => ways[Math.floor(ways.length * Math.random())];
  let { hoek, y } = choose();
  plane.position.set(cx, y, cz);
  let last = 0;
  decorAnim.push(function crossSky(t) {
    const now = t % MINUTE;
    if (now < last) ({ hoek, y } = choose());
    last = now;
    plane.visible = now < CROSSES;
    const along = way * (now / CROSSES - 0.5);
    plane.position.set(cx + along * Math.sin(hoek), y, cz + along * Math.cos(hoek));
    plane.rotation.y = hoek;
    lights.visible = t % 1 < 0.2;
  });
}
