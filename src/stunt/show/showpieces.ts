/** What only one stunt track has in its field: neon towers, crystals, pyramids, floating islands, cacti or hell. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim, type Engine } from '../../core/picture/engine';
import { box, drum, Sculpture } from '../../world/base/sculpture';
import { placeCloud } from '../../world/festival/clouds';
import type { Lamp } from './lamps';

const PARTY = [
  '#ff3b6b',
  '#ffc21a',
  '#19c2ff',
  '#3ddc5a',
  '#a855f7',
  '#ff7a1a',
  '#ff5bd0',
] as const;
export const partyColour = (nr: number): string => PARTY[nr % PARTY.length];

interface Spot {
  x: number;
  y: number;
  z: number;
}

/** What a field is built with: free round spots, a generator, and where it all goes. */
export interface PieceField {
  engine: Engine;
  groep: THREE.Object3D;
  r: () => number;
  /** on light phones */
  few: boolean;
  /** a spot with room for a radius, whose ground rises by no more than this (m) */
  find: (radius: number, slope: number) => Spot | undefined;
  /** places models of this height */
  model: (keys: readonly string[], spot: Spot, high: number) => void;
  /** lights a thing from above, where it's dark */
  lamp: (light: Lamp) => void;
}

/** Adds what was planned. */
type Showpiece = (field: PieceField) => () => void;

/** Free spots; fewer of them on light phones. */
const spots = (
  { find, few }: PieceField,
  count: readonly [all: number, few: number],
  radius: () => number,
  slope: number,
) =>
  Array.from({ length: count[few ? 1 : 0] }, () => {
    const size = radius();
    const spot = find(size, slope);
    return spot && { ...spot, size };
  }).filter((s) => s !== undefined);

/** Everything of a kind lies far apart, and was tested piece by piece. */
function placeAll({ engine, groep }: PieceField, shape: Sculpture): void {
  for (const o of shape.place(engine, groep, { x: 0, y: 0, z: 0 }, true).children)
    o.userData.gk213Laat = true;
}

/** Flat faces, each in one colour by the height of its middle. */
function banded(shape: THREE.BufferGeometry, colour: (y: number) => Vec3): THREE.BufferGeometry {
  const g = shape.toNonIndexed();
  g.computeVertexNormals();
  const p = g.getAttribute('position');
  const colours: number[] = [];
  for (let k = 0; k < p.count; k += 3) {
    const c = colour((p.getY(k) + p.getY(k + 1) + p.getY(k + 2)) / 3);
    colours.push(...c, ...c, ...c);
  }
  g.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  return g;
}

/** Glowing towers with rings that turn around them. */
const neon: Showpiece = (f) => {
  const { groep, r } = f;
  const towers = spots(f, [8, 4], () => 9, 5).map((spot) => ({
    ...spot,
    high: 28 + 26 * r(),
    spin: r() - 0.5,
    lean: 0.5 * (r() - 0.5),
  }));
  towers.forEach(({ x, y, z, high }, nr) => {
    f.lamp({ x, y, z, high: 1.2 * high, colour: partyColour(nr) });
  });
  return () => {
    const s = new Sculpture();
    towers.forEach(({ x, y, z, high }, nr) => {
      s.add(box(3.4, high + 3, 3.4), '#23252f', [x, y + high / 2 - 1.5, z]);
      for (const a of [-1.75, 1.75])
        for (const b of [-1.75, 1.75])
          s.add(box(0.35, high - 1, 0.35), partyColour(nr), [x + a, y + high / 2, z + b], {
            glow: 1.8,
          });
      s.add(new THREE.OctahedronGeometry(2.6), partyColour(nr + 3), [x, y + high + 3, z], {
        glow: 1.5,
      });
    });
    placeAll(f, s);
    const rings = new THREE.InstancedMesh(
      new THREE.TorusGeometry(6, 0.32, 6, 32),
      new THREE.MeshBasicMaterial({ toneMapped: false }),
      4 * towers.length,
    );
    const pose = new THREE.Object3D();
    const turn = (t: number): void => {
      for (let nr = 0; nr < towers.length; nr++) {
        const { x, y, z, high, spin, lean } = towers[nr];
        for (let k = 0; k < 4; k++) {
          pose.position.set(x, y + high * (0.3 + 0.17 * k), z);
          pose.rotation.set(Math.PI / 2 + lean + 0.2 * Math.sin(t + k), 0, (spin + 0.3 * k) * t);
          pose.scale.setScalar(0.85 + 0.1 * k);
          pose.updateMatrix();
          rings.setMatrixAt(4 * nr + k, pose.matrix);
        }
      }
      rings.instanceMatrix.needsUpdate = true;
    };
    for (let k = 0; k < rings.count; k++)
      rings.setColorAt(k, new THREE.Color(partyColour((k >> 2) + (k % 4) + 1)));
    rings.frustumCulled = false;
    rings.userData.gk213Laat = true;
    turn(0);
    groep.add(rings);
    decorAnim.push(turn);
  };
};

/** Clusters of tall ice crystals, every third one violet. */
const crystals: Showpiece = (f) => {
  const { r } = f;
  const clusters = spots(f, [14, 6], () => 10, 5);
  const s = new Sculpture();
  clusters.forEach(({ x, y, z }, nr) => {
    const count = 3 + Math.floor(4 * r());
    const [body, tip] = nr % 3 === 2 ? ['#b98af5', '#ecd9ff'] : ['#7fd0f5', '#e2f7ff'];
    for (let k = 0; k < count; k++) {
      const high = 10 + 18 * r();
      const wide = 0.13 * high;
      const turn: Vec3 = [0.6 * (r() - 0.5), 6 * r(), 0.6 * (r() - 0.5)];
      const at: Vec3 = [x + 8 * (r() - 0.5), y - 1.5, z + 8 * (r() - 0.5)];
      const flat = (g: THREE.BufferGeometry) => {
        const faces = g.toNonIndexed();
        faces.computeVertexNormals();
        return faces;
      };
      const stem = drum(wide, 0.75 * wide, high, 6).translate(0, high / 2, 0);
      s.add(flat(stem), body, at, { turn, glow: 0.85 });
      const point = new THREE.ConeGeometry(wide, 2.2 * wide, 6);
      s.add(flat(point.translate(0, high + 1.1 * wide, 0)), tip, at, { turn, glow: 0.95 });
    }
  });
  return () => placeAll(f, s);
};

/** Pyramids of two kinds of stone with golden tops. */
const pyramids: Showpiece = (f) => {
  const s = new Sculpture();
  for (const { x, y, z, size } of spots(f, [3, 2], () => 32 + 22 * f.r(), 12)) {
    const high = size / 0.8;
    const rows = banded(new THREE.ConeGeometry(0.82 * high, high + 8, 4, 14), (h) => {
      if (h > 0.34 * high) return [1, 0.66, 0.08];
      return Math.floor((h + high) / (high / 12)) % 2 ? [0.62, 0.41, 0.17] : [0.78, 0.54, 0.25];
    });
    s.add(rows, '#fff', [x, y + high / 2 - 4, z], { turn: [0, Math.PI / 4 + 0.3 * f.r(), 0] });
  }
  return () => placeAll(f, s);
};

/** Islands with trees that float in the air. */
const islands: Showpiece = (f) => {
  const { r, engine, groep } = f;
  const all = spots(f, [9, 4], () => 10 + 9 * r(), 99).map((spot) => {
    const s = new Sculpture();
    const { size } = spot;
    const rock = banded(new THREE.ConeGeometry(size, 1.6 * size, 9, 4).rotateX(Math.PI), (y) =>
      Math.floor(y / 4) % 2 ? [0.2, 0.12, 0.07] : [0.27, 0.17, 0.1],
    );
    s.add(rock, '#fff', [0, -0.8 * size, 0]);
    s.add(drum(1.04 * size, size, 1.6, 9), '#55b33f');
    for (let k = 4 + Math.floor(4 * r()); k > 0; k--) {
      const [a, far, tall] = [6.28 * r(), 0.72 * size * Math.sqrt(r()), 0.8 + 0.6 * r()];
      const [x, z] = [far * Math.cos(a), far * Math.sin(a)];
      s.add(drum(0.3, 0.5, 4 * tall, 6), '#7a5230', [x, 2.4 * tall, z]);
      s.add(new THREE.IcosahedronGeometry(2.4 * tall, 1), k % 3 ? '#3f9a35' : '#f29ac0', [
        x,
        6 * tall,
        z,
      ]);
    }
    return { ...spot, shape: s, high: spot.y + 34 + 34 * r(), phase: 6 * r() };
  });
  return () => {
    const floating = all.map(({ x, z, high, shape }) =>
      shape.place(engine, groep, { x, y: high, z }),
    );
    decorAnim.push(function islandsFloat(t) {
      for (let k = 0; k < all.length; k++) {
        const { high, phase } = all[k];
        floating[k].position.y = high + 2.2 * Math.sin(0.35 * t + phase);
        floating[k].rotation.y = phase + 0.02 * t;
      }
    });
  };
};

/** Cacti as tall as houses; the table mountains around them belong to the land. */
const cacti: Showpiece = (f) => {
  for (const spot of spots(f, [16, 8], () => 6, 4))
    f.model(
      ['k_cactus_tall', 'k_cactus_tall', 'k_cactus_short'],
      { ...spot, y: spot.y - 0.2 },
      16 + 10 * f.r(),
    );
  return () => {};
};

/** A horn that bends inward and ends in a point. */
function horn(side: number): THREE.BufferGeometry {
  const g = new THREE.CylinderGeometry(0.3, 3.6, 38, 10, 14).translate(0, 19, 0);
  const p = g.getAttribute('position');
  for (let k = 0; k < p.count; k++) {
    const u = p.getY(k) / 38;
    p.setX(k, p.getX(k) + side * (10 + 8 * Math.sin(Math.PI * u) - 7 * u * u));
  }
  g.computeVertexNormals();
  return g;
}

/** Lakes of lava with fire over them, and horns that rise from the ground. */
const hell: Showpiece = (f) => {
  const lakes = spots(f, [6, 3], () => 14 + 9 * f.r(), 3);
  const horns = spots(f, [3, 1], () => 22, 7);
  return () => {
    const s = new Sculpture();
    for (const { x, y, z, size } of lakes) {
      s.add(drum(size - 1, size + 1, 5, 24), '#2a100c', [x, y + 0.6, z]);
      s.add(drum(size - 2.5, size - 2.5, 0.2, 24), '#ff5a10', [x, y + 3.2, z], { glow: 1.5 });
    }
    horns.forEach(({ x, y, z }, nr) => {
      for (const side of [-1, 1])
        s.add(horn(side), '#d01a10', [x, y - 2, z], { turn: [0, nr * 1.1, 0], glow: 0.8 });
    });
    placeAll(f, s);
    placeCloud(f.groep, 'flare', {
      at: lakes.map(({ x, y, z }) => ({ x, y: y + 3, z })),
      colours: ['#ff7a1a', '#ffb02a'],
      count: 50,
      size: 13,
      opacity: 0.8,
    });
  };
};

export const SHOWPIECES = { neon, crystals, pyramids, islands, cacti, hell } as const;
