/** Dubai: the golden frame with dancing fountains before it, the hotel like a sail, a market and camels on the beach. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';

import { leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { box, drum, mountain, Sculpture } from '../../world/base/sculpture';
import { lump, staaf } from '../../world/base/shapes';

import type { Build } from '../../world/base/types';
import { asModels } from '../../world/models/people';
import { towerSpot } from '../base/farsights';
import type { CityWorld, Plot } from '../base/site';
import { SEA_LEVEL, shoreHeight, shorePoint } from '../water/shore';
import { gk217Groep, gk217StadVlaggen, gk217Zijstraat } from './festival';
import type { Place } from './place';

const SAND = '#e6d3a3';
const GOLD = '#f0b429';

/**
 * Where the lap turns away from the beach: streets from the city's first, and how far out, so that no
 * house hides them from who comes along the sea (m).
 */
const FRAME = { street: 8.3, out: 30 };
const FOUNTAINS = { street: 7.62, out: 30, pond: 40, ring: 26, jets: 28, low: 6, more: 22 };

const spotOf = ({ site }: CityWorld, { street, out }: { street: number; out: number }) => {
  const [x, z] = shorePoint(site, site.gx(0) + street * site.B, out);
  return { x, z };
};

function goldenFrame(w: CityWorld): Build {
  const { x, z } = spotOf(w, FRAME);
  return () => {
    const { site, groep, engine } = w;
    const glow = site.night ? 0.8 : 0.92;
    const s = new Sculpture();
    // One looks through it from the road.
    for (const side of [-45, 45]) {
      s.add(box(18, 150, 22), GOLD, [0, 75, side], { glow });
      for (let k = 0; k < 12; k++)
        s.add(box(18.8, 1.2, 22.8), '#a8741a', [0, 6 + 12.5 * k, side], { glow });
      s.add(box(18.9, 146, 5), '#ffd873', [0, 75, side], { glow });
    }
    s.add(box(18, 16, 112), GOLD, [0, 158, 0], { glow });
    s.add(box(19, 1.6, 113), '#a8741a', [0, 151, 0], { glow });
    s.add(box(19, 1.6, 113), '#a8741a', [0, 165, 0], { glow });
    // A band of glass around its bridge.
    s.add(box(18.8, 7, 100), '#7fc4e6', [0, 158, 0], { glow: 0.95 });
    s.add(box(60, 6, 150), '#d9c9a0', [0, -2.9, 0]);
    s.place(engine, groep, { x, y: site.ground(x, z), z });
  };
}

/** A wave of jets that runs around the pond; the card moves them. */
function dancingFountains(w: CityWorld): Build {
  const { x, z } = spotOf(w, FOUNTAINS);
  return () => {
    const { site, groep, engine } = w;
    const y = site.ground(x, z) + 0.3;
    new Sculpture()
      .add(drum(43, 44, 5, 40), '#e8dcc0', [0, -2.4, 0])
      .add(drum(40, 40, 0.2, 40), '#1f8fb4', [0, 0.15, 0], { glow: 0.8 })
      .place(engine, groep, { x, y, z });
    const shape = new THREE.CylinderGeometry(0.4, 1.5, 1, 7, 1, true).translate(0, 0.5, 0);
    const time = { value: 0 };
    const water = new THREE.MeshBasicMaterial({
      color: site.night ? '#9fe8ff' : '#f2fbff',
      transparent: true,
      opacity: 0.8,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      depthWrite: false,
    });
    water.onBeforeCompile = (shader) => {
      shader.uniforms.time = time;
      shader.vertexShader = shader.vertexShader
        .replace('#include <common>', '#include <common>\nuniform float time;')
        .replace(
          '#include <begin_vertex>',
          /* glsl */ `#include <begin_vertex>
transformed.y *= ${FOUNTAINS.low.toFixed(1)} + ${FOUNTAINS.more.toFixed(1)}
  * max(0.0, sin(1.7 * time + 0.6 * float(gl_InstanceID))) * (0.5 + 0.5 * sin(0.4 * time));`,
        );
    };
    const jets = new THREE.InstancedMesh(shape, water, FOUNTAINS.jets);
    const at = new THREE.Matrix4();
    for (let k = 0; k < FOUNTAINS.jets; k++) {
      const a = (k / FOUNTAINS.jets) * 2 * Math.PI;
      at.makeTranslation(
        x + FOUNTAINS.ring * Math.cos(a),
        y + 0.2,
        z + FOUNTAINS.ring * Math.sin(a),
      );
      jets.setMatrixAt(k, at);
    }
    jets.boundingSphere = new THREE.Sphere(new THREE.Vector3(x, y + 14, z), 45);
    jets.userData.drawnFor = groep;
    groep.add(jets);
    decorAnim.push(function fountains(t) {
      time.value = t;
    });
  };
}

/** On an island off the beach, ahead to the left of the grid: streets from the city's first, and how far out (m). */
const HOTEL = { street: 5.6, out: 220, high: 230 };

function sailHotel(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const [x, z] = shorePoint(site, site.gx(0) + HOTEL.street * site.B, HOTEL.out);
    const y = site.ground(x, z) + SEA_LEVEL;
    const s = new Sculpture();
    s.add(drum(62, 68, 6, 28), '#d9c9a0', [0, 0.5, 0]);
    s.add(drum(50, 50, 0.6, 28), '#5f8f45', [0, 3.7, 0]);
    // The sail swells between two masts: white cloth, with a band of windows at every floor.
    const floors = 40;
    const front = (t: number): number => 74 * Math.sin(Math.PI * t ** 0.85) * (1 - 0.25 * t);
    const deep = (t: number): number => 15 * (1 - 0.75 * t);
    for (let k = 0; k < floors; k++) {
      const [t0, t1] = [k / floors, (k + 1) / floors];
      const wide = Math.max(1.5, front((t0 + t1) / 2));
      const high = HOTEL.high / floors;
      const colour = k % 2 ? '#ffffff' : '#6fb3d8';
      s.add(box(wide, high, 2 * deep(t0)), colour, [wide / 2 - 20, 4 + (k + 0.5) * high, 0], {
        glow: site.night ? 0.9 : 0.96,
      });
    }
    for (const side of [-1, 1])
      s.add(box(3, 262, 3), '#f4f7fa', [-21, 134, 9 * side], { turn: [-0.035 * side, 0, 0] });
    s.add(drum(0.5, 1.6, 50, 6), '#f4f7fa', [-21, 285, 0]);
    // Where helicopters land.
    s.add(drum(14, 11, 2, 24), '#e9eef2', [26, 190, 0]);
    s.add(drum(10, 10, 0.4, 24), '#2f9e6a', [26, 191.2, 0]);
    s.add(box(34, 2, 3), '#e9eef2', [8, 188.5, 0]);
    s.add(box(8, 3, HOTEL.out - 40), '#d9c9a0', [-40, 0.6, (HOTEL.out - 40) / 2]);
    s.place(engine, groep, { x, y, z });
  };
}

/** An island for the highest tower, which stands out in the sea. */
function towerIsland(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const [x, z] = towerSpot(site);
    new Sculpture()
      .add(drum(96, 106, 6, 32), SAND, [0, 0, 0])
      .add(drum(84, 84, 0.8, 32), '#5f8f45', [0, 3.2, 0])
      .place(engine, groep, { x, y: site.ground(x, z) + SEA_LEVEL, z });
  };
}

/** An island in the shape of a palm, with villas on its leaves. */
const PALM = { street: 2.6, out: 330 };

function palmIsland(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const [x, z] = shorePoint(site, site.gx(0) + PALM.street * site.B, PALM.out);
    const s = new Sculpture();
    s.add(box(30, 3, 320), SAND, [0, 0, 0]);
    for (let b = 0; b < 16; b++) {
      const k = b % 2 ? 1 : -1;
      const bz = 140 - 34 * Math.floor(b / 2);
      s.add(box(150, 3, 14), SAND, [85 * k, 0, bz], { turn: [0, 0.35 * k, 0] });
      for (let v = 0; v < 8; v++) {
        const at: Vec3 = [k * (30 + 16 * v), 3.5, bz - 5.6 * v + 19];
        s.add(box(7, 4, 7), '#fbf5e8', at, { glow: 0.9 });
      }
    }
    s.place(engine, groep, { x, y: site.ground(x, z) + SEA_LEVEL, z });
  };
}

/**
 * Where the first street from the beach ends the desert begins: streets and lines from the city's
 * first, and how wide and high each dune is (m).
 */
const DUNES = [
  [7, 4.1, 80, 14],
  [8, 4.7, 115, 26],
  [7, 5.6, 120, 38],
  [8.6, 6.3, 165, 54],
  [6.9, 7.6, 170, 66],
] as const;

const duneGround = ({ site: { gx, gz, B } }: CityWorld): Plot[] =>
  DUNES.map(([street, line, r]) => ({ x: gx(0) + street * B, z: gz(0) + line * B, r: 0.9 * r }));

/** No tower stands in the desert behind them. */
const emptyDesert = ({ site: { gx, gz, B } }: CityWorld): Plot[] =>
  [11.5, 14, 16.5].map((line) => ({ x: gx(0) + 7.3 * B, z: gz(0) + line * B, r: 190 }));

function dunes(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const s = new Sculpture();
    duneGround(w).forEach(({ x, z }, k) => {
      const [, , r, high] = DUNES[k];
      // Steep on the side away from the wind.
      const dune = mountain(
        [
          [1, 0],
          [0.8, 0.12],
          [0.55, 0.45],
          [0.3, 0.82],
          [0.12, 0.97],
          [0, 1],
        ],
        28,
        (a) => 1 + 0.1 * Math.sin(3 * a + k) - 0.12 * Math.max(0, Math.cos(a - 0.6)),
        (a) => (Math.cos(a - 0.6) > 0.35 ? [0.6, 0.34, 0.14] : [0.82, 0.52, 0.24]),
      );
      s.add(dune, '#fff', [x, site.ground(x, z) - 0.6, z], { size: [r, high, 0.9 * r] });
    });
    s.place(engine, groep, { x: 0, y: 0, z: 0 });
  };
}

function sideStreets(w: CityWorld): undefined {
  gk217Zijstraat(w, ['c_race', 'c_race_future', 'c_sedan_sports', 'c_suv_luxury'], 0.22, (key) =>
    key.startsWith('c_race') ? 1.2 : 1.4,
  );
}

const FUR: Vec3 = [0.58, 0.38, 0.19];
const SHADE: Vec3 = [0.42, 0.26, 0.12];

/** A camel with a colourful saddle, its head at +x. */
function camel(): MeshData {
  const m = leegMesh();
  const part = (at: Vec3, [rx, ry, rz]: Vec3, colour = FUR): void => {
    const [x, y, z] = at;
    lump(m, { x, y, z, rx, ry, rz, seg: 8, ring: 5, ruw: 0.05, seed: 3, kleur: () => colour });
  };
  part([0, 2.1, 0], [1.35, 0.58, 0.5]);
  part([-0.1, 2.75, 0], [0.55, 0.5, 0.34]);
  part([-0.1, 2.5, 0], [0.72, 0.42, 0.55], [0.7, 0.02, 0.05]);
  part([-0.1, 2.62, 0], [0.5, 0.4, 0.5], [0.95, 0.55, 0.03]);
  for (const x of [-0.95, 0.9])
    for (const z of [-0.28, 0.28]) {
      staaf(m, [x, 2, z], [x + 0.05, 1, z], 0.2, 0.11, 5, FUR, SHADE);
      staaf(m, [x + 0.05, 1, z], [x, 0, z], 0.12, 0.09, 5, SHADE);
    }
  // The neck bends down and up again.
  staaf(m, [1.1, 2.1, 0], [1.75, 2.2, 0], 0.34, 0.22, 6, FUR);
  staaf(m, [1.7, 2.15, 0], [2.1, 3.3, 0], 0.23, 0.16, 6, FUR);
  part([2.35, 3.35, 0], [0.42, 0.2, 0.17]);
  staaf(m, [-1.3, 2.3, 0], [-1.5, 1.3, 0], 0.06, 0.04, 4, SHADE);
  return m;
}

/** A caravan on the beach, beside the straight that the race starts on. */
function camels(w: CityWorld): Build {
  const { site } = w;
  const { r, gx, B } = site;
  const spots = Array.from({ length: 24 }, (_, k): MeshInstance => {
    const group = Math.floor(k / 6);
    const out = 27 + 7 * r() + (group % 2 ? 4 : 0);
    const [x, z] = shorePoint(site, gx(0) + (3 + group) * B + 6.5 * (k % 6) + 2 * r(), out);
    const rot = r() < 0.85 ? 0.1 : Math.PI;
    return { x, y: site.ground(x, z) + shoreHeight(site, out), z, rot, scale: 0.9 + 0.15 * r() };
  });
  return () => w.zet(camel(), spots);
}

/** Stalls on the beach where the street from the south ends, in two rows (m). */
const SOUK = { count: 16, apart: 7, out: [26, 34] as const };

function goldenSouk(w: CityWorld): undefined {
  const { site, common } = w;
  const spots = Array.from({ length: SOUK.count }, (_, k) => {
    const out = SOUK.out[k % 2];
    const [x, z] = shorePoint(site, site.gx(0) + SOUK.apart * (Math.floor(k / 2) - 4), out);
    const tint: Vec3 = [1.2, 0.95, 0.4];
    return { x, y: site.ground(x, z) - 0.15, z, rot: 0, tint };
  });
  common.models.push(...asModels(['p_marktkraam'], spots, 3.2));
  const [x, z] = shorePoint(site, site.gx(0), 30);
  gk217Groep(w, [x, z], 30, 18, ['#ffffff', '#d4a017'], false);
}

export const DUBAI: Place = {
  ground: (w) => [
    { ...spotOf(w, FRAME), r: 80 },
    { ...spotOf(w, FOUNTAINS), r: 62 },
    ...duneGround(w),
    ...emptyDesert(w),
  ],
  landmarks: {
    'golden frame': goldenFrame,
    'sail hotel': sailHotel,
    'tower island': towerIsland,
    'palm island': palmIsland,
    dunes,
  },
  festival: {
    flags: gk217StadVlaggen(
      ['ae', 'ae', 'feest'],
      [0x00732f, 0xffffff, 0x000000, 0xff0000, 0xd4a017],
    ),
    'side streets': sideStreets,
    camels,
    'golden souk': goldenSouk,
    'dancing fountains': dancingFountains,
  },
};
