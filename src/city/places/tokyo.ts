/** Tokyo: the snowy mountain, a red and white tower, a gate in the bay, blossom, lanterns and a fast train. */
import * as THREE from 'three';
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { bar, box, drum, Sculpture } from '../../world/base/sculpture';
import { lump, staaf } from '../../world/base/shapes';
import type { Build } from '../../world/base/types';
import { shrineGate } from '../../world/festival/buildings';
import { gkKitBanner } from '../../world/models/tv/channels';
import { gk216Poster } from '../../world/trackside/posters';
import { Stad2Mesh } from '../base/mesh';
import type { CityWorld } from '../base/site';
import { stad2Gevel } from '../houses/facades';
import { frontMaterial } from '../parts';
import { SEA_LEVEL, shorePoint } from '../water/shore';
import { gk217StadVlaggen, PAVEMENT_FROM, pavementSpots } from './festival';
import { ahead, type Place, withView } from './place';

/**
 * In metres; snow is the middle height of an uneven snow line, not a sharp limit.
 */
const MOUNTAIN = { beyond: 2150, radius: 1500, high: 900, snow: 500 };

/** Ahead of the straight that the race starts on, and a little over the bay, where nothing hides it. */
function snowyMountain(w: CityWorld): Build {
  // Number 1 is the second in the list of straights, where 0 is the longest.
  const { x, z, dx, dz } = ahead(w, 1, MOUNTAIN.beyond);
  return () => {
    const { radius, high, snow } = MOUNTAIN;
    const outline = Array.from({ length: 31 }, (_, k) => {
      // Hollow slopes that steepen toward the top: 1560 m in radius at the foot, about 525 m
      // halfway and 0 at the summit. The extra point 5 m higher gives it a small tip.
      const t = k / 30;
      return new THREE.Vector2(radius * (1 - t) ** 1.6 + 60 * (1 - t), high * t);
    });
    const shape = new THREE.LatheGeometry([...outline, new THREE.Vector2(0, high + 5)], 72);
    const p = shape.getAttribute('position');
    const n = shape.getAttribute('normal');
    const colours: number[] = [];
    for (let k = 0; k < p.count; k++) {
      const a = Math.atan2(p.getZ(k), p.getX(k));
      const y = p.getY(k);
      // The snow line waves between 390 and 610 m around the mountain, with nine large tongues and
      // finer ones between them.
      const white = y > snow + 70 * Math.sin(9 * a) + 40 * Math.sin(23 * a);
      // The moon stands over the city.
      const light = 0.55 + 0.45 * Math.max(0, 0.5 * n.getY(k) - 0.8 * n.getX(k));
      const colour: Vec3 = white ? [0.5, 0.54, 0.68] : [0.05, 0.06, 0.12];
      // Light and shade are stored in the vertices, because the basic material below ignores the
      // lamps of the scene. By day they are 1.4 times as bright.
      colours.push(...mulc(colour, w.site.night ? light : 1.4 * light));
    }
    shape.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
    // Fog is off for this mesh: at more than 2 km it would otherwise fade into the colour of the
    // fog.
    const mountain = new THREE.Mesh(
      shape,
      new THREE.MeshBasicMaterial({ vertexColors: true, fog: false }),
    );
    // Moves the mountain sideways from the line of the street. Looking along x (dx = 1, dz = 0) it
    // shifts 240 m in -z; looking along z it shifts 240 m in -x.
    const aside = 240;
    mountain.position.set(
      x - Math.abs(dz) * aside,
      w.site.ground(x, z) - 20,
      z - Math.abs(dx) * aside,
    );
    w.groep.add(mountain);
  };
}

/**
 * The lattice ends where the mast begins: the mast is 46.4 m long around 0.94 * 290 = 272.6, so
 * its foot is at 249.4. Change one of these and the others have to follow.
 */
const TOWER = { high: 290, lattice: 249.4, sections: 16 };
const towerSpot = (w: CityWorld) => ahead(w, 0, 220);

/** Half the tower's width at a height (m). */
const towerHalf = (h: number): number => 44 * (1 - h / TOWER.high) ** 1.7 + 2.6;

function latticeTower(w: CityWorld): Build {
  const { x, z } = towerSpot(w);
  return () => {
    const { high, lattice, sections } = TOWER;
    const { night } = w.site;
    const tower = new Sculpture();
    // A corner of the tower at a height. Corner 4 is corner 0 a full turn on, so p + 1 below needs
    // no wrapping. towerHalf runs along the diagonal here: 46.6 m at the foot puts the legs 33 m
    // from the middle along x and z.
    const at = (h: number, corner: number): Vec3 => {
      const a = (corner * Math.PI) / 2 + Math.PI / 4;
      return [towerHalf(h) * Math.cos(a), h, towerHalf(h) * Math.sin(a)];
    };
    for (let s = 0; s < sections; s++) {
      const [h0, h1] = [(s / sections) * lattice, ((s + 1) / sections) * lattice];
      // The colour changes after two sections: 0 and 1 are red, 2 and 3 pale, and so on. Sections
      // 14 and 15 are pale, so the red mast stands out above them.
      const red = Math.floor(s / 2) % 2 === 0;
      const colour = red ? '#ff3d18' : '#ffe9c4';
      const glow = night ? (red ? 1.5 : 1.15) : 0;
      // One side per turn: a leg, two crossing braces and the beam on top. The beam also serves as
      // the lower edge of the next section, so it is not drawn twice.
      for (let p = 0; p < 4; p++) {
        bar(tower, at(h0, p), at(h1, p), 1.5, colour, glow);
        bar(tower, at(h0, p), at(h1, p + 1), 0.55, colour, glow);
        bar(tower, at(h0, p + 1), at(h1, p), 0.55, colour, glow);
        bar(tower, at(h1, p), at(h1, p + 1), 0.7, colour, glow);
      }
      // Decks on top of the sixth and tenth sections, at about 94 and 156 m. The drum has four
      // sides and reaches 3 m beyond the legs.
      if (s === 5 || s === 9)
        tower.add(drum(towerHalf(h1) + 3, towerHalf(h1) + 3, 5, 4), '#fff4dc', [0, h1, 0], {
          glow: night ? 1 : 0,
        });
    }
    tower.add(drum(1.2, 2.4, 46.4, 6), '#ff3d18', [0, 0.94 * high, 0], { glow: night ? 1.5 : 0 });
    tower.place(w.engine, w.groep, { x, y: w.site.ground(x, z), z });
  };
}

/** The square at which a street of the lap ends: a crossing of the grid, and half the square's side (m). */
const SQUARE = { i: 8, j: 5, half: 45 };
/**
 * Shared by the claimed ground and by busyCrossing, so that no house ends up on the square.
 */
const squareSpot = ({ site: { gx, gz } }: CityWorld) => ({ x: gx(SQUARE.i), z: gz(SQUARE.j) });

/** Houses with screens around it: where from its middle (m), how high, and which way they look. */
const AROUND: readonly (readonly [number, number, number, number])[] = [
  [8, -62, 50, 0],
  [62, 50, 62, -Math.PI / 2],
  [62, 0, 74, -Math.PI / 2],
  [8, 62, 86, Math.PI],
];

const zebras = (): THREE.Texture =>
  canvasTex(256, 256, (ctx) => {
    ctx.fillStyle = '#2a2b2f';
    ctx.fillRect(0, 0, 256, 256);
    ctx.fillStyle = '#f2f2f2';
    // Eight stripes along each of the four edges, 50 pixels long. The picture spans 90 m, so a
    // stripe is about 6 m wide and 18 m long.
    for (let i = 0; i < 8; i++) {
      for (const edge of [10, 196]) {
        ctx.fillRect(32 * i + 6, edge, 18, 50);
        ctx.fillRect(edge, 32 * i + 6, 50, 18);
      }
    }
  });

function busyCrossing(w: CityWorld): Build {
  const { x, z } = squareSpot(w);
  return () => {
    const { site, groep } = w;
    // The height at the middle serves the square, the houses and their screens alike. The square
    // lies 0.1 m higher, so it does not flicker with the ground.
    const y = site.ground(x, z);
    const square = new THREE.Mesh(
      new THREE.PlaneGeometry(2 * SQUARE.half, 2 * SQUARE.half).rotateX(-Math.PI / 2),
      new THREE.MeshLambertMaterial({ map: zebras() }),
    );
    square.position.set(x, y + 0.1, z);
    groep.add(square);
    const walls = new Stad2Mesh();
    const { tegel } = stad2Gevel('tokio');
    // One shape and three materials are shared by the screens of the four houses. Tone mapping is
    // off, so the pictures keep their own colours.
    const screen = new THREE.PlaneGeometry(28, 16);
    const shown = [gk216Poster(2), gkKitBanner(), gk216Poster(4)].map(
      (map) => new THREE.MeshBasicMaterial({ map, toneMapped: false }),
    );
    AROUND.forEach(([dx, dz, high, turn], k) => {
      // Houses beside the square in x have their long side along z, the others along x. Either way
      // the wall facing the square is 13 m from the middle of the house, which the 13.3 for the
      // screens depends on.
      const [u, v] = dx > 30 ? [13, 17] : [17, 13];
      const [px, pz] = [x + dx, z + dz];
      walls.muren(px - u, pz - v, px + u, pz + v, y, y + high, tegel, y, 0, [1, 1, 1]);
      walls.floor(px - u, pz - v, px + u, pz + v, y + high, [0.2, 0.2, 0.22]);
      // One above the other, on the side that looks at the square.
      for (let up = high - 14; up > 16; up -= 18) {
        // The number drops by one for the next screen down, so two neighbours show different
        // pictures. The house of 50 m gets screens at 36 and 18 m; the one of 86 m gets four.
        const o = new THREE.Mesh(screen, shown[(k + Math.round(up / 18)) % shown.length]);
        o.position.set(px + 13.3 * Math.sin(turn), y + up, pz + 13.3 * Math.cos(turn));
        o.rotation.y = turn;
        groep.add(o);
      }
    });
    groep.add(new THREE.Mesh(walls.geo(), frontMaterial(site, 'tokio')));
  };
}

/** The gate stands in the bay, ahead of the straight that the race starts on: street, and how far out (m). */
const GATE = { street: 7.4, out: 50 };

function gateInTheBay({ site, groep, engine }: CityWorld): Build {
  return () => {
    const [x, z] = shorePoint(site, site.gx(0) + GATE.street * site.B, GATE.out);
    // One metre below the water, so that the posts rise out of it.
    const y = site.ground(x, z) + SEA_LEVEL - 1;
    const gate = shrineGate(site.night ? 0.85 : 0);
    // Lanterns on the water lead to it, in two rows.
    for (let k = 0; k < 26; k++) {
      // Even numbers go to one row and odd ones to the other, 8 m from the middle line. They run
      // from 10 to 160 m before the gate along its -x, at slightly different heights.
      const at: Vec3 = [-10 - 6 * k, 2.2 + 0.4 * Math.sin(0.6 * k), k % 2 ? 8 : -8];
      gate.add(new THREE.SphereGeometry(0.9, 8, 6), '#ff4a2a', at, {
        size: [1, 1.3, 1],
        glow: site.night ? 1.6 : 0.9,
      });
    }
    gate.place(engine, groep, { x, y, z });
  };
}

const BARK: Vec3 = [0.07, 0.035, 0.025];
/**
 * Parts above 1 are meant: mulc darkens them again by the height in the clump.
 */
const BLOSSOM: readonly Vec3[] = [
  [1.24, 0.6, 0.8],
  [1.24, 0.74, 0.9],
  [1.2, 0.46, 0.7],
];

/** A cherry tree in bloom; `far` is a plainer one. */
function cherryTree(nr: number, far: boolean): MeshData {
  // Nothing is drawn from the city's stream here: the shape follows from nr through hash2. The
  // near and the far tree therefore have their clumps in the same places and can be swapped
  // without a jump.
  const m = leegMesh();
  staaf(m, [0, 0, 0], [0.1, 3.4, 0], 0.3, 0.2, far ? 4 : 6, BARK);
  for (let k = 0; k < 5; k++) {
    const a = 1.26 * k + nr;
    // Four clumps stand around the trunk and the fifth sits on top in the middle.
    const off = k === 4 ? 0 : 1.45;
    const y = k === 4 ? 6.1 : 4.5 + 0.7 * hash2(k, nr, 3);
    if (!far)
      staaf(m, [0.1, 3.2, 0], [Math.cos(a) * off, y, Math.sin(a) * off], 0.16, 0.08, 4, BARK);
    lump(m, {
      x: Math.cos(a) * off,
      y,
      z: Math.sin(a) * off,
      rx: 1.7,
      ry: 1.2,
      rz: 1.7,
      seg: far ? 5 : 8,
      ring: far ? 3 : 5,
      ruw: 0.16,
      seed: 7 * nr + k,
      kleur: (op) => mulc(BLOSSOM[(nr + k) % BLOSSOM.length], 0.84 + 0.16 * op),
    });
  }
  return m;
}

/**
 * At most so many petals, how many for a tree, how far they fall (m) and in what time. The limit
 * takes over from 115 trees, since 114 * 14 = 1596.
 */
const PETALS = { most: 1600, perTree: 14, fall: 6.5, seconds: 5.6 };

/** Petals that fall from the trees; the card moves them. */
function petals(w: CityWorld, trees: readonly MeshInstance[], draws: Float32Array): void {
  const shape = new THREE.BufferGeometry();
  // They are all over the city.
  shape.boundingSphere = new THREE.Sphere(new THREE.Vector3(), Infinity);
  // This same object becomes the uniform of the shader, so changing its value is enough to move
  // the petals; replacing the object would cut the link.
  const time = { value: 0 };
  const material = new THREE.PointsMaterial({ color: '#ffb3d1', size: 0.3 });
  material.onBeforeCompile = (shader) => {
    shader.uniforms.time = time;
    // Both replacements look for the exact text of a three.js include; where it is not found,
    // replace changes nothing and gives no error. The second must declare transformed itself,
    // because later parts of the shader use it. toFixed keeps a decimal point in the numbers,
    // which GLSL needs for a float.
    shader.vertexShader = shader.vertexShader
      .replace(
        '#include <common>',
        '#include <common>\nuniform float time;\nattribute float phase;',
      )
      .replace(
        '#include <begin_vertex>',
        /* glsl */ `vec3 transformed = position + vec3(
  1.2 * sin(time + 3.0 * phase),
  5.0 - ${PETALS.fall.toFixed(1)} * fract(time / ${PETALS.seconds.toFixed(1)} + phase),
  1.2 * cos(0.8 * time + phase));`,
      );
  };
  // Four draws make one petal: three for its place and one for its phase.
  const count = draws.length / 4;
  const place = new Float32Array(3 * count);
  const phase = new Float32Array(count);
  for (let k = 0; k < count; k++) {
    // Goes round the trees, so a limited number is still spread evenly: with 200 trees and 1600
    // petals there are 8 for each. The list may not be empty, which cherryTrees sees to.
    const tree = trees[k % trees.length];
    place.set(
      [
        tree.x + 9 * (draws[4 * k] - 0.5),
        tree.y + 6 * draws[4 * k + 1],
        tree.z + 9 * (draws[4 * k + 2] - 0.5),
      ],
      3 * k,
    );
    // For the fall only the fraction counts, so petals start at different heights. The swaying
    // uses the whole number, and so differs more between them.
    phase[k] = 6 * draws[4 * k + 3];
  }
  shape.setAttribute('position', new THREE.BufferAttribute(place, 3));
  shape.setAttribute('phase', new THREE.BufferAttribute(phase, 1));
  w.groep.add(new THREE.Points(shape, material));
  decorAnim.push(function fallingPetals(t) {
    time.value = t;
  });
}

function cherryTrees(w: CityWorld): Build | undefined {
  const { r } = w.site;
  const spots = pavementSpots(w, PAVEMENT_FROM + 0.9, 24, 0.9, { beide: true, start: 7 });
  // Two draws for a tree, first the turn and then the size.
  const trees = spots.map((s): MeshInstance => ({ ...s, rot: 6 * r(), scale: 0.95 + 0.3 * r() }));
  if (trees.length === 0) return undefined;
  const count = Math.min(PETALS.most, PETALS.perTree * trees.length);
  // The petals' numbers are drawn while planning, although they are used in the build, so that
  // building does not touch the city's stream. The quality setting does not change how many are
  // drawn.
  const draws = Float32Array.from({ length: 4 * count }, () => r());
  return () => {
    // Where draws are dear, one shape does: each tree is turned and sized by itself.
    const shapes = kwaliteit() === 'laag' ? 1 : 3;
    for (let nr = 0; nr < shapes; nr++) {
      // Deals the trees out in turn: with three shapes, trees 0, 3, 6 get the first one.
      const mine = trees.filter((_, k) => k % shapes === nr);
      w.zet(cherryTree(nr, false), mine, undefined, cherryTree(nr, true));
    }
    petals(w, trees, draws);
  };
}

/**
 * The wire hangs 0.6 m above the middle of a lantern, whose cap reaches 0.64 m, so the two touch.
 * Beyond 20 m no wire is drawn.
 */
const LANTERN = { off: PAVEMENT_FROM + 1.8, every: 9, high: 4.4, wire: 5, apart: 20 };

function lantern(): MeshData {
  const m = leegMesh();
  // Brighter than white: it shines at night, most where the lamp hangs behind the paper.
  const glow: Vec3 = [1.8, 0.17, 0.04];
  const paper: Vec3 = [1.3, 0.012, 0.006];
  const ball = { x: 0, y: 0, z: 0, rx: 0.45, ry: 0.58, rz: 0.45, seg: 8, ring: 6, ruw: 0, seed: 1 };
  // The middle of the ball gets the glow and its top and bottom the darker paper.
  lump(m, { ...ball, kleur: (up) => mixc(glow, paper, Math.abs(up)) });
  doos(m, -0.2, 0.5, -0.2, 0.2, 0.64, 0.2, [0.02, 0.02, 0.02]);
  doos(m, -0.2, -0.64, -0.2, 0.2, -0.5, 0.2, [0.02, 0.02, 0.02]);
  return m;
}

/** Paper lanterns on wires along both pavements. */
function lanterns(w: CityWorld): Build {
  const spots = pavementSpots(w, LANTERN.off, LANTERN.every, 0.05, { beide: true });
  return () => {
    const wires: number[] = [];
    // The last lantern of each side, so that a wire stays on its own pavement even when the spots
    // of both sides come mixed.
    const last = new Map<number, (typeof spots)[number]>();
    for (const s of spots) {
      const before = last.get(s.kant);
      last.set(s.kant, s);
      // At 9 m apart, one missing lantern (18 m) is still bridged, but two (27 m) are not. The
      // spot was stored before this test, so a new row starts from it after the gap.
      if (!before || Math.hypot(s.x - before.x, s.z - before.z) > LANTERN.apart) continue;
      wires.push(before.x, before.y + LANTERN.wire, before.z, s.x, s.y + LANTERN.wire, s.z);
    }
    const hung = spots.map(({ x, y, z }, k) => ({
      x,
      y: y + LANTERN.high + 0.1 * Math.sin(k),
      z,
    }));
    w.zet(lantern(), hung);
    const line = new THREE.BufferGeometry();
    line.setAttribute('position', new THREE.Float32BufferAttribute(wires, 3));
    w.groep.add(new THREE.LineSegments(line, new THREE.LineBasicMaterial({ color: 0x222222 })));
  };
}

const PAGODA = { beyond: 240, scale: 2.2, storeys: 5 };

/** On an island in the bay, ahead of the third straight. */
function pagoda(w: CityWorld): Build {
  const { x, z } = ahead(w, 2, PAGODA.beyond);
  return () => {
    const { site, engine, groep } = w;
    const glow = site.night ? 0.8 : 0;
    const tower = new Sculpture();
    tower.add(drum(34, 38, 3, 24), '#57564e', [0, -1.5, 0]);
    // By day glow is 0 and stays 0 here; at night the grass gets 0.3.
    tower.add(drum(33, 34, 0.6, 24), '#3c5a2c', [0, 0.2, 0], { glow: glow && 0.3 });
    let y = 0;
    for (let v = 0; v < PAGODA.storeys; v++) {
      // Storeys shrink from 26 to 11.6 m in width and from 10 to 7.6 m in height, before the scale
      // of 2.2.
      const [wide, high] = [26 - 3.6 * v, 10 - 0.6 * v];
      tower.add(box(0.7 * wide, high, 0.7 * wide), '#c42a1c', [0, y + high / 2, 0], { glow });
      for (const side of [0, 1, 2, 3]) {
        const a = (side * Math.PI) / 2;
        // The wall is at 0.35 of the width, so the windows stick out just enough to be seen.
        const off = 0.352 * wide;
        tower.add(
          box(0.4 * wide, 0.4 * high, 0.1),
          '#ffb45a',
          [Math.sin(a) * off, y + 0.42 * high, Math.cos(a) * off],
          { turn: [0, a, 0], glow: site.night ? 0.95 : 0.5 },
        );
      }
      // A cone with four sides is a pyramid; an eighth of a turn lines its edges up with the
      // walls.
      const roof = new THREE.ConeGeometry(0.82 * wide, 4.2, 4).rotateY(Math.PI / 4);
      tower.add(roof, '#3b4450', [0, y + high + 1.6, 0], { glow: glow && 0.6 });
      // Less than the height of the roof, so the next storey rises out of it without a gap.
      y += high + 2.4;
    }
    tower.add(drum(0.4, 0.8, 18, 8), '#d4a017', [0, y + 8, 0], { glow });
    for (let k = 0; k < 7; k++)
      tower.add(
        new THREE.TorusGeometry(1.4, 0.25, 5, 12).rotateX(Math.PI / 2),
        '#d4a017',
        [0, y + 2 + 2.2 * k, 0],
        { glow },
      );
    // The island's top lies 4 m above the water and its foot, 3 * 2.2 = 6.6 m lower, is below the
    // surface.
    const level = site.ground(x, z) + SEA_LEVEL + 4;
    tower.place(engine, groep, { x, y: level, z, scale: PAGODA.scale });
  };
}

/** How far out the viaduct stands and reaches beyond the city, and the height of its deck (m). */
const RAILS = { out: 78, beyond: 300, high: 14 };
const TRAIN = { cars: 8, long: 25, speed: 40 };

function train(w: CityWorld): Build {
  return () => {
    const { site, engine, groep } = w;
    const { gx, kx0, kx1 } = site;
    const [x0, x1] = [gx(kx0) - RAILS.beyond, gx(kx1) + RAILS.beyond];
    // Taken at one end only: the viaduct is straight and level over its whole length, at one z and
    // one height.
    const [, z] = shorePoint(site, x0, RAILS.out);
    const y = site.ground(x0, z) + RAILS.high;
    const night = site.night ? 0.35 : 0;
    const way = new Sculpture();
    const middle = (x0 + x1) / 2;
    way.add(box(x1 - x0, 1.2, 8), '#a8aab0', [0, -0.6, 0], { glow: night });
    for (const side of [-3.9, 3.9])
      way.add(box(x1 - x0, 0.9, 0.3), '#c9ccd2', [0, 0.4, side], { glow: night });
    for (let x = x0; x < x1; x += 40)
      way.add(box(2.4, RAILS.high + 2, 3.2), '#8f9299', [x - middle, -RAILS.high / 2 - 1.6, 0], {
        glow: night,
      });
    // Placed by its middle, which is why the pillars subtract it from their x. They reach 16.6 m
    // below the deck, 2.6 m further than its height, so they stand in the ground.
    way.place(engine, groep, { x: middle, y, z });

    const cars = new Sculpture();
    const { long } = TRAIN;
    const white = site.night ? 0.8 : 0;
    for (let k = 0; k < TRAIN.cars; k++) {
      // The cars are 24 m long at steps of 25, which leaves a metre between them.
      cars.add(box(24, 4, 3.4), '#f2f2f2', [long * k, 2.4, 0], { glow: white });
      cars.add(box(24.1, 0.5, 3.5), '#1d4ed8', [long * k, 1.4, 0], { glow: white });
      cars.add(box(21, 1.2, 3.5), site.night ? '#fff1c0' : '#1b2533', [long * k, 3.1, 0], {
        glow: site.night ? 1.4 : 0,
      });
    }
    // A nose at both ends: it runs either way.
    for (const x of [-12, long * (TRAIN.cars - 1) + 12])
      cars.add(new THREE.SphereGeometry(2, 12, 8), '#f2f2f2', [x, 2.3, 0], {
        size: [3, 0.98, 0.84],
        glow: white,
      });
    const whole = cars.place(engine, groep, { x: x0, y, z });
    // What is left to travel, with the train and a margin taken off, so that both noses stay on
    // the viaduct. The 300 m at either end keep it well above zero.
    const room = x1 - x0 - TRAIN.cars * long - 20;
    decorAnim.push(function fastTrain(t) {
      // Counts there and back in one number. With room = 1000 and t = 30 it is 1200, past the
      // turning point, so the train is at 2000 - 1200 = 800 on its way back.
      const f = (t * TRAIN.speed) % (2 * room);
      whole.position.x = x0 + 20 + (f < room ? f : 2 * room - f);
    });
  };
}

/**
 * Ground is claimed for the tower, with a view that narrows from 70 to 30 m in radius, and for the
 * square. The second circle there covers the two houses on its +x side.
 */
export const TOKYO: Place = {
  ground: (w) => [
    ...withView(towerSpot(w), 70, 220),
    { ...squareSpot(w), r: 62 },
    { x: squareSpot(w).x + 55, z: squareSpot(w).z, r: 40 },
  ],
  landmarks: {
    'snowy mountain': snowyMountain,
    'lattice tower': latticeTower,
    'busy crossing': busyCrossing,
    'gate in the bay': gateInTheBay,
  },
  festival: {
    'cherry trees': cherryTrees,
    flags: gk217StadVlaggen(['jp', 'jp', 'feest'], [0xbc002d, 0xffffff, 0xff7ab6], 50),
    lanterns,
    pagoda,
    train,
  },
};
