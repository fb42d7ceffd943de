/** Los Angeles: a pier with its ferris wheel in the evening sun, surfers, film sets and stars on the pavement. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { HEAVY } from '../../core/shapes/lettering';
import type { MeshInstance } from '../../core/shapes/mesh';
import { bar, box, dome, drum, Sculpture } from '../../world/base/sculpture';
import type { Build } from '../../world/base/types';
import { type Athlete, gk217Langs, gk217Sporters } from '../../world/dressing/festivities';
import { asModels } from '../../world/models/people';
import { LETTER_HILL, letterHillSpot } from '../base/farsights';
import { Stad2Mesh } from '../base/mesh';
import type { CityWorld } from '../base/site';
import { SEA_LEVEL, shorePoint } from '../water/shore';
import { gk217Groep, gk217StadVlaggen, gk217Zijstraat, PAVEMENT_FROM } from './festival';
import { LETTERED } from './letterhill';
import type { Place } from './place';

/** On the hill with the letters: before its crest and beside them (m). */
const OBSERVATORY = { before: 215, aside: -175, scale: 1.25 };

/**
 * The lookup of the hill waits until the returned build runs, so the object named LETTERED has to
 * be in the group by then. If it isn't, nothing is built.
 */
function observatory(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const [hx, hz] = letterHillSpot(site);
    const hill = groep.getObjectByName(LETTERED);
    if (!hill) return;
    const [x, z] = [hx - OBSERVATORY.before, hz + OBSERVATORY.aside];
    // The ray starts at height 999 and falls straight down. Hits come sorted by distance, so the
    // first is the top surface of the hill. A ray that misses gives no hit, and then the hill's
    // own height serves.
    const down = new THREE.Raycaster(new THREE.Vector3(x, 999, z), new THREE.Vector3(0, -1, 0));
    const y = down.intersectObject(hill)[0]?.point.y ?? LETTER_HILL.high;
    const white = { glow: site.night ? 0.7 : 0.98 };
    const s = new Sculpture();
    // The base is 24 high and centred at -12, so its top lies level with the point that was hit
    // and the rest sinks into the slope, 30 m deep after the scale of 1.25.
    s.add(box(96, 24, 40), '#8a6a52', [0, -12, -4], { glow: site.night ? 0.3 : 0.6 });
    s.add(box(70, 14, 22), '#f3e6d4', [0, 7, 0], white);
    for (let k = -6; k <= 6; k++)
      s.add(box(2, 8, 0.4), '#5a4a44', [5 * k, 7, 11.1], { glow: site.night ? 1 : 0.7 });
    for (const [off, r] of [
      [-30, 9],
      [0, 13],
      [30, 9],
    ]) {
      // The pieces stack without gaps: the body ends at 14, the drums run from 14 to 20, and the
      // domes start at 20.
      s.add(drum(r, r, 6, 24), '#f3e6d4', [off, 17, 0], white);
      s.add(dome(r, 24, 8), '#5f7f86', [off, 20, 0], { glow: site.night ? 0.4 : 0.9 });
    }
    // It looks down on the city.
    s.place(engine, groep, { x, y, z, rot: -Math.PI / 2, scale: OBSERVATORY.scale });
  };
}

/** Ahead to the left of who drives along the beach: z by streets, and lengths along it (m). */
const PIER = { street: -0.7, from: 46, to: 330, high: 4, wheel: 150, radius: 34, coaster: 260 };
/**
 * Both the sheds and the cabins of the wheel pick from these with k % 4, so a change in length
 * needs a change there too.
 */
const CABINS = ['#ef4444', '#facc15', '#3b82f6', '#22c55e'] as const;

/**
 * Fixed parts go into one sculpture. The wheel and its cabins become children of the placed pier,
 * so they share its local axes and its half turn, and only they are moved by the animation.
 */
function pier(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    // Local +x leads out to sea.
    const [x, z] = shorePoint(site, site.gz(0) + PIER.street * site.B, 0);
    const y = site.ground(x, z) + SEA_LEVEL;
    const s = new Sculpture();
    const lamp = site.night ? 1.4 : 1;
    const { from, to, high, wheel, radius, coaster } = PIER;
    s.add(box(to - from, 1.2, 26), '#8a6444', [(from + to) / 2, high, 0], { glow: 0.8 });
    for (const side of [-12.8, 12.8]) {
      s.add(box(to - from, 0.25, 0.25), '#fff3df', [(from + to) / 2, high + 1.7, side], {
        glow: 0.9,
      });
      // Each pile runs from 5.5 below the water line to 3.5 above it, just into the deck, whose
      // underside is at 3.4. Piles stand a little inward of the railing, while the lamp posts
      // stand on its line.
      for (let u = from + 6; u < to; u += 14) {
        s.add(drum(0.6, 0.6, 9, 6), '#5a3f2a', [u, high - 5, side * 0.85]);
        s.add(drum(0.1, 0.1, 5, 4), '#3a3a3a', [u, high + 3, side]);
        s.add(new THREE.SphereGeometry(0.45, 6, 4), '#ffe9b0', [u, high + 5.6, side], {
          glow: 1.4,
        });
      }
    }
    // Arcades and sheds in all colours.
    for (let k = 0; k < 5; k++) {
      // Centres fall at 70, 87, 104, 121 and 138. Sheds 13 wide on steps of 17 leave gaps of 4,
      // and the fifth takes the first colour again.
      const u = from + 24 + 17 * k;
      s.add(box(13, 6, 9), CABINS[k % 4], [u, high + 3.6, -6], { glow: 0.85 });
      // A cone with four sides is a pyramid. The eighth of a turn sets its edges parallel to the
      // shed's walls, and its foot lies on their top, 6.6 above the deck's middle.
      s.add(
        new THREE.ConeGeometry(7.4, 4, 4).rotateY(Math.PI / 4),
        '#fff3df',
        [u, high + 8.6, -6],
        { glow: 0.9 },
      );
    }
    // The wheel faces who comes along the beach.
    for (const side of [-7, 7])
      for (const lean of [-16, 16])
        bar(
          s,
          [wheel + lean, high, side],
          [wheel, high + radius + 4, 0.4 * side],
          0.7,
          '#ffffff',
          0.9,
        );
    // One round of the coaster: an ellipse from 208 to 312 along the pier that stays within the
    // deck's width. The factor 3 gives three hills per round, between 5 and 21 above the deck's
    // middle. The first point isn't repeated at the end, because the curve closes itself.
    const points = Array.from({ length: 48 }, (_, k) => {
      const u = (2 * Math.PI * k) / 48;
      return new THREE.Vector3(
        coaster + 52 * Math.cos(u),
        high + 13 + 8 * Math.sin(3 * u),
        11 * Math.sin(u),
      );
    });
    const rail = new THREE.TubeGeometry(
      new THREE.CatmullRomCurve3(points, true),
      140,
      0.7,
      5,
      true,
    );
    s.add(rail, '#ff2f55', [0, 0, 0], { glow: 0.9 });
    // A post under every second point is enough. They use the same points as the rail, so they
    // keep meeting it if its shape changes.
    for (let k = 0; k < 48; k += 2) {
      const p = points[k];
      bar(s, [p.x, high, p.z], p.toArray(), 0.3, '#fff3df', 0.85);
    }
    const whole = s.place(engine, groep, { x, y, z, rot: Math.PI });

    // The wheel is modelled around its own origin, because turning it about z must turn it about
    // the hub. In the fixed sculpture it couldn't move by itself.
    const spokes = new Sculpture();
    for (const [r, tube] of [
      [radius, 0.6],
      [0.6 * radius, 0.4],
    ])
      spokes.add(new THREE.TorusGeometry(r, tube, 5, 48), '#ffffff', [0, 0, 0], { glow: lamp });
    // Sixteen spokes at steps of a sixteenth turn, the same angles as the cabins get below. Change
    // both counts together, or cabins will hang between spokes.
    for (let k = 0; k < 16; k++) {
      const a = (k / 16) * 2 * Math.PI;
      const end: Vec3 = [radius * Math.cos(a), radius * Math.sin(a), 0];
      bar(spokes, [0, 0, 0], end, 0.25, k % 2 ? '#ff4fd8' : '#ffd34f', lamp);
    }
    const turning = spokes.place(engine, whole, {
      x: wheel,
      y: high + radius + 4,
      z: 0,
    });
    const cabins = new THREE.InstancedMesh(new THREE.BoxGeometry(3, 2.8, 3), engine.material, 16);
    // A plain box has 24 corners of three values each, hence 72. White leaves the colour of each
    // instance as it is when the two are multiplied.
    const white = new Float32Array(72).fill(1);
    cabins.geometry.setAttribute('color', new THREE.BufferAttribute(white, 3));
    cabins.userData.drawnFor = groep;
    // The cabins move all the time, but the bounds used for culling aren't renewed with their
    // matrices, so cabins in view could vanish.
    cabins.frustumCulled = false;
    for (let k = 0; k < 16; k++) cabins.setColorAt(k, new THREE.Color(CABINS[k % 4]));
    whole.add(cabins);
    const at = new THREE.Matrix4();
    // Wheel and cabins must use the same 0.08 radians per unit of t, about 78.5 units for a full
    // turn. Cabins are only shifted, never rotated, so they stay upright. Their circle lies 2
    // below the hub, so each hangs under its spoke end: at t = 0 the first is at height 40 and its
    // spoke ends at 42.
    const pierWheel = (t: number): void => {
      turning.rotation.z = 0.08 * t;
      for (let k = 0; k < 16; k++) {
        const c = 0.08 * t + (k / 16) * 2 * Math.PI;
        at.makeTranslation(
          wheel + radius * Math.cos(c),
          high + radius + 2 + radius * Math.sin(c),
          0,
        );
        cabins.setMatrixAt(k, at);
      }
      cabins.instanceMatrix.needsUpdate = true;
    };
    // This gives the cabins their places before the animation first runs.
    pierWheel(0);
    decorAnim.push(pierWheel);
  };
}

/** Palms along the beach, with the sun behind them: how far out, how far apart and how high (m). */
const PALMS = { out: 25, every: 18, high: 15 };

/**
 * This does its work at once and returns no build: the palms go into the shared list of models.
 * Each palm draws twice from the site's r, so another draw here would shift what later users of r
 * get.
 */
function beachPalms({ site, common }: CityWorld): undefined {
  const { r, gz, kz0, kz1 } = site;
  const spots: MeshInstance[] = [];
  for (let along = gz(kz0); along < gz(kz1); along += PALMS.every) {
    const [x, z] = shorePoint(site, along, PALMS.out);
    const scale = 1 + 0.5 * r();
    spots.push({ x, y: site.ground(x, z) - 0.1, z, scale, rot: 6 * r() });
  }
  common.models.push(...asModels(['palm'], spots, PALMS.high));
}

/**
 * There must be eight: each name has a tile of 128 pixels in a picture of 1024, and the stars
 * choose their tile with k % 8.
 */
const NAMES = [
  'GRIMMOX',
  'DIVEZ',
  'P3LMORA',
  'NITRO',
  'TURBO',
  'KORVEL',
  'VULCANO',
  'FURIA',
] as const;
const STAR = { off: PAVEMENT_FROM + 0.9, every: 7, half: 0.85, up: 0.03 };

/** Stars with names in the pavements: one picture holds all names, one mesh all stars. */
function pavementStars(w: CityWorld): Build {
  const { site, path, groep } = w;
  const spots = gk217Langs(path, null, STAR.off, STAR.every, { beide: true, grond: site.ground });
  return () => {
    const picture = canvasTex(1024, 128, (ctx) => {
      NAMES.forEach((name, nr) => {
        const left = 128 * nr;
        ctx.fillStyle = '#3a2a2e';
        ctx.fillRect(left, 0, 128, 128);
        ctx.fillStyle = '#f08fae';
        ctx.beginPath();
        // Ten corners alternate between radius 58 for the points and 26 for the notches. The
        // quarter turn back puts the first point on top, since y runs downward on a canvas: its
        // corner lies at y = 66 - 58 = 8.
        for (let k = 0; k < 10; k++) {
          const a = (k / 10) * 2 * Math.PI - Math.PI / 2;
          const r = k % 2 ? 26 : 58;
          ctx.lineTo(left + 64 + r * Math.cos(a), 66 + r * Math.sin(a));
        }
        ctx.fill();
        ctx.fillStyle = '#5a1530';
        ctx.font = `15px ${HEAVY}`;
        ctx.textAlign = 'center';
        // The last argument caps the width at 80 pixels, so a long name is squeezed and stays
        // within its star.
        ctx.fillText(name, left + 64, 68, 80);
      });
    });
    const m = new Stad2Mesh();
    const h = STAR.half;
    spots.forEach(({ x, y, z, kijk }, k) => {
      const [s, c] = [Math.sin(kijk), Math.cos(kijk)];
      // Its foot toward the road.
      const at = (u: number, v: number): Vec3 => [
        x + u * c + v * s,
        y + STAR.up,
        z - u * s + v * c,
      ];
      // Star 9, for example, takes tile 1 and so the strip from 0.125 to 0.25 of the picture.
      const [u0, u1] = [(k % 8) / 8, ((k % 8) + 1) / 8];
      // The four corners go round counterclockwise seen from above, so the face looks up. The
      // picture's corners follow in the same order; reversing just one of the two lists would
      // mirror the name.
      m.quad(at(-h, h), at(h, h), at(h, -h), at(-h, -h), [0, 1, 0], [[u0, 0], [u1, 0], [u1, 1], [u0, 1]], [1, 1, 1]); // biome-ignore format: a picture's corners
    });
    // The stars lie only 3 cm above the pavement, too little for the depth buffer from afar. The
    // offset draws them nearer in depth, so that they don't flicker.
    const stars = new THREE.Mesh(
      m.geo(),
      new THREE.MeshLambertMaterial({
        map: picture,
        polygonOffset: true,
        polygonOffsetFactor: -2,
        polygonOffsetUnits: -2,
      }),
    );
    stars.receiveShadow = true;
    groep.add(stars);
  };
}

function sideStreets(w: CityWorld): undefined {
  const cars = ['c_sedan_sports', 'c_hatchback_sports', 'c_suv_luxury', 'c_sedan'];
  // One height of 1.4 m does for these four, whereas New York passes a function, because its
  // vehicles differ in height.
  gk217Zijstraat(w, cars, 0.2, 1.4);
}

const SETS = { count: 4, off: PAVEMENT_FROM + 1.8, long: 18 };
/**
 * Where a clapperboard may stand by its carpet, along it (m), what ground it takes, and from how many
 * samples of the road before it one looks at it.
 */
const CLAPPER = { along: [0, 6, -6, 11, -11, 16, -16], room: 1.4, before: 14 } as const;

/** What begins every shot, taller than a car; one sees it from +z. */
function clapperboard(): Sculpture {
  const s = new Sculpture();
  const [black, white] = ['#15171c', '#ffffff'];
  s.add(box(6, 4.6, 0.3), black, [0, 3.1, 0]);
  for (const y of [1.9, 3, 4.1]) s.add(box(5.4, 0.16, 0.1), white, [0, y, 0.16], { glow: 0.95 });
  for (const x of [-1, 1.2]) s.add(box(0.16, 1.1, 0.1), white, [x, 2.4, 0.16], { glow: 0.95 });
  // Its arm stands open.
  const open = 0.28;
  const [c, n] = [Math.cos(open), Math.sin(open)];
  // Gives the point u metres along the arm from its hinge at (-3, 5.9), so the stripes follow if
  // the angle changes. The arm's middle, at u = 3, comes to about (-0.12, 6.73).
  const along = (u: number, z: number): Vec3 => [u * c - 3, 5.9 + u * n, z];
  s.add(box(6, 1, 0.3), black, along(3, 0), { turn: [0, 0, open] });
  for (let u = 0.9; u < 6; u += 1.3)
    s.add(box(0.7, 1, 0.1), white, along(u, 0.16), { turn: [0, 0, open - 0.5], glow: 0.95 });
  // The feet reach 0.1 into the ground and 0.1 into the board, so no gap shows at either end.
  for (const x of [-2.4, 2.4]) s.add(box(0.3, 1, 0.3), black, [x, 0.4, 0]);
  return s;
}

/** Red carpets with lights, cameras and a crowd in evening dress. */
function filmSets(w: CityWorld): Build {
  const { path, site, room, common, groep, engine } = w;
  const carpets: MeshInstance[] = [];
  const boards: MeshInstance[] = [];
  for (let k = 0; k < SETS.count; k++) {
    // The sets come at about 11, 36, 61 and 86 percent of the round. A clapperboard looks back 14
    // samples from here, so the path needs at least 128 samples for the first set.
    const at = Math.floor((0.25 * k + 0.11) * path.samples.length);
    const q = path.samples[at];
    const side = k % 2 ? -1 : 1;
    const x = q.x + q.right[0] * side * SETS.off;
    const z = q.z + q.right[2] * side * SETS.off;
    // Too near the road the whole set is dropped: carpet, lights, cameras, board and crowd.
    if (site.road(x, z) < 15) continue;
    // The angle turns local +z from the set toward the road. The helper below then walks sideways
    // along the carpet, keeping the ground height of its middle.
    const rot = Math.atan2(q.x - x, q.z - z);
    const y = site.ground(x, z);
    const along = (u: number): MeshInstance => ({
      x: x + u * Math.cos(rot),
      y,
      z: z - u * Math.sin(rot),
      rot,
    });
    const free = (u: number) => room.isFree(along(u), 0.5);
    carpets.push({ x, y, z, rot });
    // Offsets are tried in their listed order, so the free spot nearest the middle wins. If none
    // is free, the set does without a board.
    const board = CLAPPER.along.map(along).find((spot) => room.isFree(spot, CLAPPER.room));
    if (board) {
      // It looks at who comes.
      const from = path.samples[at - CLAPPER.before];
      boards.push({ ...board, rot: Math.atan2(from.x - board.x, from.z - board.z) });
    }
    common.models.push(
      ...asModels(['p_spot'], [-7, 7].filter(free).map(along), 4.2),
      ...asModels(['p_camstatief'], [-4, 4].filter(free).map(along), 2),
    );
    gk217Groep(w, [x, z], 20, 7, ['#111111', '#ffffff', '#b3001b'], true);
  }
  return () => {
    const s = new Sculpture();
    for (const { x, y, z, rot = 0 } of carpets)
      s.add(box(SETS.long, 0.06, 2.2), '#c00020', [x, y + 0.04, z], { turn: [0, rot, 0] });
    // Carpets and boards already have world positions, so they share one sculpture that is placed
    // at the origin. A board exists only beside a carpet, so testing the carpets is enough.
    for (const spot of boards) s.join(clapperboard(), spot);
    if (carpets.length > 0) s.place(engine, groep, { x: 0, y: 0, z: 0 });
  };
}

/** Boards that stand in the sand between the palms, larger than life: how far out, how far apart and how high (m). */
const PLANTED = { out: 29, every: 2 * PALMS.every, high: 6.5 };
const BOARDS = ['#ff8c1a', '#1ab2ff', '#ffffff', '#f23380'] as const;

/** They wait for their wave, beside the road along the beach. */
function surfers(w: CityWorld): Build {
  const { site, groep, engine } = w;
  const { r, gz, kz1, B } = site;
  // The places are drawn now and kept, so that the later build puts each board under its own
  // surfer.
  const people = Array.from({ length: 26 }, (): Athlete => {
    const along = gz(0) + (r() * 5 - 0.6) * B;
    const [x, z] = shorePoint(site, along, 84 + 90 * r());
    return { x, y: site.ground(x, z) + SEA_LEVEL + 0.2, z, rot: 6.28 * r() };
  });
  return () => {
    const boards = new Sculpture();
    people.forEach(({ x, y, z, rot = 0 }, k) => {
      boards.add(drum(1, 1, 0.12, 10), BOARDS[k % 4], [x, y - 0.04, z], {
        turn: [0, rot, 0],
        size: [1.3, 1, 0.36],
        glow: 0.9,
      });
    });
    for (let k = 0; gz(0) + k * PLANTED.every < gz(kz1); k++) {
      const [x, z] = shorePoint(site, gz(0) + (k + 0.25) * PLANTED.every, PLANTED.out);
      const { high } = PLANTED;
      // The centre is at 2.6 m while half the length is 3.25 m, so about 0.65 m of the board
      // stands in the sand.
      const y = site.ground(x, z) + 0.4 * high;
      const turn: Vec3 = [0, 0.3 * (k % 3), 0.08 * ((k % 2) - 0.5)];
      const lies = { turn, glow: 0.9 };
      // The ball has a diameter of 1, so size gives full measures. The stripe is 0.34 thick
      // against 0.3 for the board, and so shows on both faces. The board gets a clone, so that the
      // two never share a geometry.
      const shape = new THREE.SphereGeometry(0.5, 14, 10);
      boards.add(shape.clone(), BOARDS[k % 4], [x, y, z], {
        ...lies,
        size: [0.3 * high, high, 0.3],
      });
      // A stripe from end to end.
      boards.add(shape, BOARDS[(k + 2) % 4], [x, y, z], {
        ...lies,
        size: [0.4, 0.99 * high, 0.34],
      });
    }
    boards.place(engine, groep, { x: 0, y: 0, z: 0 });
    gk217Sporters(groep, people, 0x111111, [0.02, 0.02, 0.02]);
  };
}

/**
 * Entries that return a build leave their drawing for later; the palms and side streets do all
 * their work when called and return nothing.
 */
export const LOS_ANGELES: Place = {
  ground: () => [],
  landmarks: { observatory, pier, 'beach palms': beachPalms },
  festival: {
    flags: gk217StadVlaggen(['us', 'feest', 'us'], [0xb22234, 0xffffff, 0x3c3b6e, 0xffd700], 52),
    'pavement stars': pavementStars,
    'side streets': sideStreets,
    'film sets': filmSets,
    surfers,
  },
};
