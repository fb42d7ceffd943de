/** Amsterdam: the tower with the crown, a tall ship and a white bridge in the harbour, tulips, windmills and orange. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { STEP } from '../../track/model/circuits';
import { bar, box, dome, drum, type How, Sculpture } from '../../world/base/sculpture';
import { staaf } from '../../world/base/shapes';
import type { Build } from '../../world/base/types';
import { gk217Tekst } from '../../world/dressing/festivities';
import { gkKitMaat } from '../../world/models/copies';
import { asModels } from '../../world/models/people';
import type { CityWorld } from '../base/site';
import { SEA_LEVEL, shorePoint } from '../water/shore';
import { gk217StadVlaggen, PAVEMENT_FROM, supporters } from './festival';
import type { Place } from './place';

const BRICK = '#c0654a';
const STONE = '#fff3dc';
const GOLD = '#e8b52c';
/**
 * The street is a multiple of the block size B, counted from gx(0). The scale applies to the whole
 * sculpture, so the blue ball modelled at y 75 ends up about 127 m above the tower's foot.
 */
const TOWER = { street: 8.1, scale: 1.7 };

/** Ahead of the street that the race starts on, where the lap turns away from the harbour. */
const towerSpot = ({ site: { gx, gz, B } }: CityWorld) => ({
  x: gx(0) + TOWER.street * B,
  z: gz(0),
});

const clock = (): THREE.Texture =>
  canvasTex(128, 128, (ctx) => {
    ctx.fillStyle = '#1f3c88';
    ctx.strokeStyle = '#e0b33a';
    ctx.lineWidth = 5;
    ctx.beginPath();
    // Seven radians is more than a full turn (about 6.28), so the arc closes into a whole disc.
    ctx.arc(64, 64, 60, 0, 7);
    ctx.fill();
    ctx.stroke();
    ctx.fillStyle = '#e0b33a';
    for (let i = 0; i < 12; i++) {
      const a = (i / 12) * 2 * Math.PI;
      // Each mark is a 6-pixel square, and 61 is the centre 64 less half of that, so its middle
      // lies on a circle of radius 50. The first mark has its middle at (114, 64), which is three
      // o'clock.
      ctx.fillRect(61 + 50 * Math.cos(a), 61 + 50 * Math.sin(a), 6, 6);
    }
    ctx.lineWidth = 6;
    // Both hands are one stroke through the centre: 40 pixels straight up to twelve, since canvas
    // y runs down, and about 30 pixels to a little past three.
    ctx.beginPath();
    ctx.moveTo(64, 24);
    ctx.lineTo(64, 64);
    ctx.lineTo(92, 74);
    ctx.stroke();
  });

/**
 * The spot is fixed at once, the shapes are made only when the returned build runs. The body is
 * modelled around its own axis in unscaled metres, and the dials are hung on the placed tower, so
 * they use those same units.
 */
function crownedTower(w: CityWorld): Build {
  const { x, z } = towerSpot(w);
  return () => {
    const { site, groep, engine } = w;
    const s = new Sculpture();
    // Half of one side of an octagon, 22.5 degrees. It brings flat sides rather than corners to
    // the multiples of 45 degrees, where the dark openings are put.
    const eighth: How = { turn: [0, Math.PI / 8, 0] };
    s.add(box(14, 32, 14), BRICK, [0, 16, 0]);
    for (const y of [12, 22, 32]) s.add(box(14.6, 0.7, 14.6), STONE, [0, y, 0]);
    for (const side of [0, 1, 2, 3]) {
      const a = (side * Math.PI) / 2;
      // A point at distance off from the axis on the side that angle a faces. The wall lies at 7,
      // so a window 0.2 thick at 7.05 shows 0.15 outside it and doesn't flicker against the brick.
      const out = (off: number, y: number): Vec3 => [off * Math.sin(a), y, off * Math.cos(a)];
      for (const y of [7, 17, 27])
        s.add(box(2.4, 5, 0.2), '#2a2420', out(7.05, y), { turn: [0, a, 0] });
    }
    s.add(box(11, 12, 11), STONE, [0, 38, 0]);
    s.add(box(12.4, 0.9, 12.4), '#b9b09c', [0, 44, 0]);
    s.add(drum(4.8, 5.6, 11, 8), STONE, [0, 49.5, 0], eighth);
    s.add(drum(3.6, 4.4, 8, 8), STONE, [0, 59, 0], eighth);
    for (let k = 0; k < 8; k++) {
      const a = (k / 8) * 2 * Math.PI;
      // The offsets follow the flat sides, not the corners. Halfway up the lower drum the radius
      // is 5.2, its flat side lies at 5.2 * cos(22.5°), about 4.8, and the opening at 4.9 stands
      // just proud of it.
      const dark = (off: number, y: number, wide: number, high: number) =>
        s.add(box(wide, high, 0.2), '#2c2a28', [off * Math.sin(a), y, off * Math.cos(a)], {
          turn: [0, a, 0],
        });
      dark(4.9, 49.5, 1.7, 6.5);
      dark(3.8, 59, 1.3, 5);
    }
    s.add(dome(3.8, 12, 6), '#4f8f7a', [0, 63, 0]);
    s.add(drum(0.4, 1.4, 8, 8), '#4f8f7a', [0, 69, 0]);
    s.add(new THREE.SphereGeometry(2.6, 14, 10), '#2450b8', [0, 75, 0], { size: [1, 0.8, 1] });
    // Four half hoops at steps of 45 degrees make eight ribs that meet at the top. The ball is
    // flattened to a height of 2.08 above its centre, so the hoops of 2.7 arch clear over it.
    for (let k = 0; k < 4; k++)
      s.add(new THREE.TorusGeometry(2.7, 0.3, 5, 14, Math.PI), GOLD, [0, 75, 0], {
        turn: [0, (k * Math.PI) / 4, 0],
        glow: 0.9,
      });
    s.add(drum(0.15, 0.4, 5, 6), GOLD, [0, 79.5, 0], { glow: 0.9 });
    const tower = s.place(
      engine,
      groep,
      { x, y: site.ground(x, z) - 0.4, z, scale: TOWER.scale },
      true,
    );
    const face = new THREE.CircleGeometry(3.9, 24);
    const dial = new THREE.MeshBasicMaterial({ map: clock() });
    // The stone block reaches 5.5 from the axis, so a dial at 5.6 hangs just before it. A circle
    // faces +z by itself, and the same angle that moves it to a side also turns it outward. All
    // four share one geometry and one material.
    for (let c = 0; c < 4; c++) {
      const a = (c * Math.PI) / 2;
      const o = new THREE.Mesh(face, dial);
      o.position.set(5.6 * Math.sin(a), 38, 5.6 * Math.cos(a));
      o.rotation.y = a;
      tower.add(o);
    }
  };
}

/** Ahead of the longest street, which leads to the harbour: streets from the city's first, and how far out (m). */
const SHIP = { street: 0.1, out: 76 };
/** Length, height and width (m). */
const SHIP_SIZE: Vec3 = [8.3, 64, 34.2];
/**
 * In streets from the city's first, like the ship's own, and multiplied by B in the same helper.
 */
const PIERS = [2.4, 5.2] as const;

/**
 * The piers join the shared model list as soon as this function is called; only the ship waits for
 * the returned build.
 */
function tallShip(w: CityWorld): Build {
  const { site, groep, common } = w;
  // The height is relative to the ground at that very point, so a negative value sinks the model
  // below it.
  const at = (street: number, out: number, up: number): MeshInstance => {
    const [x, z] = shorePoint(site, site.gx(0) + street * site.B, out);
    return { x, y: site.ground(x, z) + up, z };
  };
  common.models.push(
    ...asModels(
      ['ph_modular_wooden_pier'],
      PIERS.map((street) => ({ ...at(street, 40, -2.6), rot: Math.PI / 2 })),
      6,
    ),
  );
  return () =>
    gkKitMaat(
      groep,
      'ph_dutch_ship_large_01',
      [{ ...at(SHIP.street, SHIP.out, -2.4), rot: 0.15 }],
      SHIP_SIZE,
    );
}

const CABINS = ['#2f6b3a', '#1f4e7a', '#7a2f2f', '#3a3a3a', '#6b4f2a'] as const;

/** Boats that people live on, along the quay. */
function houseboats(w: CityWorld): Build {
  const { site, groep, engine } = w;
  const { r, gx } = site;
  // Drawn here and not in the build, because bicycles, mills and tour boats draw from the same
  // source: the order of the draws then doesn't hang on when each build runs.
  const shifts = Array.from({ length: 14 }, () => 6 * r());
  return () => {
    const boats = new Sculpture();
    shifts.forEach((shift, k) => {
      // Boats start 44 m apart and shift by less than 6, so between two hulls of 24 m at least 14
      // m stays open.
      const [x, z] = shorePoint(site, gx(0) + 40 + 44 * k + shift, 36.5);
      // Not where the ship lies.
      if (Math.abs(x - gx(0) - SHIP.street * site.B) < 30) return;
      const y = site.ground(x, z) + SEA_LEVEL;
      boats.add(box(24, 1.8, 6), '#2a2a2a', [x, y + 0.5, z]);
      // The index also counts a boat that was skipped for the ship, so the others keep their
      // colours whatever the ship's place.
      boats.add(box(18, 2.6, 5.2), CABINS[k % CABINS.length], [x, y + 2.6, z]);
      boats.add(box(18.6, 0.3, 5.8), '#e8e4da', [x, y + 4, z]);
      // Seven windows from -7.2 to 7.2 along a cabin that reaches 9 either way, on the +z side
      // only. Its wall is at 2.6, and the panes at 2.62 stick out a little.
      for (let j = -3; j <= 3; j++)
        boats.add(box(1.5, 1.2, 0.1), '#9fc3d6', [x + 2.4 * j, y + 2.9, z + 2.62], { glow: 0.8 });
      boats.add(box(1.6, 0.7, 1), '#e04a3a', [x + 10.4, y + 1.7, z + 1.6]);
      boats.add(box(1.6, 0.6, 1), '#3f8a3a', [x - 10.4, y + 1.7, z + 1.6]);
    });
    // The parts already have world coordinates, so the whole goes at the origin; any other place
    // would shift every boat.
    boats.place(engine, groep, { x: 0, y: 0, z: 0 });
  };
}

/** Ahead of who drives along the harbour, out in the water. */
const BRIDGE = { street: 8, out: 105 };

function liftBridge(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const [x, z] = shorePoint(site, site.gx(0) + BRIDGE.street * site.B, BRIDGE.out);
    const s = new Sculpture();
    const white = '#f4f1ea';
    // The bridge runs along z. This deck fills the heights 4.4 to 5.6, which the hangers and piers
    // below rely on.
    s.add(box(10, 1.2, 130), white, [0, 5, 0]);
    // High enough to be seen over the houseboats.
    for (const k of [-5, 5]) {
      for (const end of [-18, 18]) s.add(box(2, 32, 2), white, [k, 19, end]);
      // These beams rest on the posts, whose tops are at 19 + 16 = 35. They reach 40 to both ends,
      // so the hangers at 39 still start inside them and come down into the deck at 5.5.
      s.add(box(2, 2, 80), white, [k, 35, 0]);
      s.add(box(0.3, 1.1, 130), white, [k, 6.1, 0]);
      for (const end of [-1, 1]) bar(s, [k, 35, 39 * end], [k, 5.5, 39 * end], 0.3, white);
    }
    for (const end of [-18, 18]) s.add(box(12, 2, 2), white, [0, 33.4, end]);
    for (const end of [-40, 40]) s.add(box(12, 4.4, 5), '#c8392b', [0, 35.4, end]);
    // Eight high around 0.6, so the tops are at 4.6, just inside the deck whose underside is at
    // 4.4: no gap shows.
    for (const pier of [-62, -22, 22, 62]) s.add(box(9, 8, 4), '#8a6a58', [0, 0.6, pier]);
    s.place(engine, groep, { x, y: site.ground(x, z) + SEA_LEVEL, z });
  };
}

/** A bicycle, its front at +x. */
function bicycle(): MeshData {
  const m = leegMesh();
  const black: Vec3 = [0.02, 0.02, 0.02];
  const frame: Vec3 = [0.5, 0.08, 0.03];
  // Each wheel is a ring of eight straight bars. The last bar ends at n = 8, a full turn, which is
  // the point of n = 0, so the ring closes. The lowest point is at 0.36 - 0.33 = 0.03, just above
  // the ground.
  for (const x of [-0.5, 0.5])
    for (let k = 0; k < 8; k++) {
      const at = (n: number): Vec3 => {
        const a = (n / 8) * 2 * Math.PI;
        return [x + 0.33 * Math.cos(a), 0.36 + 0.33 * Math.sin(a), 0];
      };
      staaf(m, at(k), at(k + 1), 0.035, 0.035, 3, black);
    }
  // Pairs of end points. The last two run along z: the handlebar, 0.5 wide, and the saddle, 0.16
  // wide. The tuples are read-only here, so the call below passes copies.
  for (const [a, b] of [
    [[-0.5, 0.36, 0], [-0.15, 0.85, 0]],
    [[-0.15, 0.85, 0], [0.36, 0.88, 0]],
    [[-0.1, 0.4, 0], [0.36, 0.85, 0]],
    [[0.36, 0.95, 0], [0.5, 0.36, 0]],
    [[0.34, 1.02, -0.25], [0.34, 1.02, 0.25]],
    [[-0.2, 0.95, -0.08], [-0.2, 0.95, 0.08]],
  ] as const) // biome-ignore format: the tubes of a frame
    staaf(m, [...a], [...b], 0.03, 0.03, 3, frame);
  return m;
}

function bicycles(w: CityWorld): Build {
  const { site } = w;
  const { r, gx, kx0, kx1 } = site;
  const spots: MeshInstance[] = [];
  // These are tries, not a promised number: a spot too near the road or outside the first six
  // streets is dropped. Both draws come before that test, so a dropped spot uses up as many as a
  // kept one.
  for (let k = 0; k < 120; k++) {
    const x = gx(kx0) + 10 + r() * (gx(kx1) - gx(kx0) - 20);
    const [, z] = shorePoint(site, x, 23 + 1.5 * r());
    if (site.road(x, z) < 20 || x < gx(0) || x > gx(6)) continue;
    // A quarter turn sets the bicycle, modelled along x, across the quay. The slant comes from a
    // hash of k and so takes no draw from the city's random source.
    spots.push({ x, y: site.ground(x, z) - 0.05, z, rot: Math.PI / 2 + 0.3 * hash2(k, 1, 3) });
  }
  return () => w.zet(bicycle(), spots);
}

const TULIPS = ['#f0181c', '#ffc814', '#f26ab8', '#ff7a08', '#8a30b8', '#ffffff'] as const;
/** The polder lies on the other side of the harbour: how far out, how wide, and its fields in bands (m). */
const POLDER = { out: 205, wide: 1500, band: 12, count: 15, mills: 7, apart: 190 };

/** One sees them from all along the quay, and ahead of the long street that leads to it. */
function tulipsAndMills(w: CityWorld): Build {
  const { site, groep, engine } = w;
  // At most 0.3 radians, about 17 degrees, to either side, so every mill still shows its sails to
  // the quay.
  const turns = Array.from({ length: POLDER.mills }, () => 0.6 * (site.r() - 0.5));
  return () => {
    const { out, wide, band, count } = POLDER;
    const [x, z] = shorePoint(site, site.gx(4), out);
    const y = site.ground(x, z) + SEA_LEVEL;
    const land = new Sculpture();
    // With 15 bands of 12 m the land is 270 deep around z = -90, so it runs from 45 to -225. The
    // bands take -7 to -185 of that, and the strip in front is left for the mills.
    land.add(box(wide + 80, 3, count * band + 90), '#4f8a34', [0, 0, -count * band * 0.5]);
    for (let n = 0; n < count; n++) {
      // The farther off, the higher: one sees every band.
      const up = 1.4 + 1.3 * n;
      // Each band starts at 1.4, just under the land's top at 1.5. The first rises to 2.8 and the
      // last to 21. Taking 2 off the width leaves a green strip between neighbours.
      land.add(
        box(wide, up, band - 2),
        TULIPS[n % TULIPS.length],
        [0, 1.4 + up / 2, -band * n - 12],
        {
          glow: 0.9,
        },
      );
    }
    land.place(engine, groep, { x, y, z });
    turns.forEach((turn, j) => {
      const mx = site.gx(0) - 60 + POLDER.apart * j;
      // The mills stand by turns 26 and 16 before the land's middle line, in both cases on the
      // strip ahead of the first tulips.
      const mz = z + 26 - 10 * (j % 2);
      const mill = new Sculpture()
        .add(drum(4, 6.5, 22, 8), '#6a5238', [0, 11, 0])
        .add(drum(7.6, 7.6, 0.6, 8), '#f0ece0', [0, 8, 0])
        .add(drum(6.7, 7.2, 4, 8), '#8a3b2a', [0, 2, 0])
        .add(new THREE.ConeGeometry(4.6, 6, 8), '#2f2a24', [0, 25, 0])
        .add(box(1.6, 3, 0.3), '#2f6b3a', [0, 1.6, 6.9]);
      const tower = mill.place(engine, groep, { x: mx, y: y + 1.4, z: mz, rot: turn, scale: 1.6 });
      const sails = new Sculpture();
      for (let arm = 0; arm < 4; arm++) {
        const a = (arm * Math.PI) / 2;
        // Places a part by its distance along the arm and its distance across it. For arm 1, at 90
        // degrees, the cloth's (8.8, 1.1) becomes x 8.8, y -1.1. The 1.1 is half the cloth's
        // width, so one edge lies along the spar.
        const put = (shape: THREE.BufferGeometry, colour: string, up: number, aside: number) =>
          sails.add(
            shape,
            colour,
            [up * Math.sin(a) + aside * Math.cos(a), up * Math.cos(a) - aside * Math.sin(a), 0],
            { turn: [0, 0, -a] },
          );
        put(box(0.4, 15, 0.4), '#4a3420', 7.5, 0);
        put(box(2.2, 12, 0.12), '#fbf7ec', 8.8, 1.1);
      }
      // Placed in the tower and not in the city's group, so it takes over the tower's spot, turn
      // and scale. The sails are modelled around the origin, which makes this point their axle.
      const hub = sails.place(engine, tower, { x: 0, y: 22, z: 5.6 });
      // The angle follows from t itself and isn't added up, so skipped frames do no harm. Each
      // next mill turns a little faster, from 0.6 to 1.02 radians per unit of t, and they don't
      // stay in step.
      decorAnim.push(function millTurns(t) {
        hub.rotation.z = t * (0.6 + 0.07 * j);
      });
    });
  };
}

/** Glass boats full of visitors, which sail to and fro between the ship and the bridge. */
function tourBoats(w: CityWorld): Build {
  const { site, groep, engine } = w;
  // Each boat has its own lane, 17 m farther out than the one before, so boats of different speeds
  // can pass each other.
  const boats = Array.from({ length: 5 }, (_, b) => ({
    phase: 1000 * site.r(),
    speed: 6 + 4 * site.r(),
    out: 92 + 17 * b,
  }));
  return () => {
    const { gx, kx0 } = site;
    const [x0, x1] = [gx(kx0), gx(0) + 7.6 * site.B];
    const long = x1 - x0;
    const fleet = boats.map(({ out }) => {
      const [x, z] = shorePoint(site, x0, out);
      return new Sculpture()
        .add(box(22, 1.8, 4.2), '#1e3a5f', [0, 0.6, 0])
        .add(box(22.2, 0.4, 4.4), '#ff7a00', [0, 1.3, 0])
        .add(box(17, 1.5, 3.6), '#9ccbe0', [0, 2.2, 0], { glow: 0.8 })
        .add(box(17.4, 0.2, 3.9), '#ffffff', [0, 3.05, 0])
        .add(drum(0.12, 0.12, 10, 5), '#ffffff', [-8, 6, 0])
        .add(box(5, 3, 0.1), '#ff7a00', [-5.4, 9.4, 0], { glow: 0.95 })
        .place(engine, groep, { x, y: site.ground(x, z) + SEA_LEVEL, z, scale: 1.7 });
    });
    decorAnim.push(function tourBoatsSail(t) {
      for (let b = 0; b < fleet.length; b++) {
        // The remainder runs over there and back, and its second half is mirrored. With a stretch
        // of 100, f = 130 gives 70 on the way back. Only x is written: y and z stay as found at
        // the stretch's beginning.
        const f = (boats[b].speed * t + boats[b].phase) % (2 * long);
        fleet[b].position.x = x0 + (f < long ? f : 2 * long - f);
      }
    });
  };
}

/** After the start, between these metres of the lap; how far from the middle of the road, and its room (m). */
const ORGAN = { from: 40, to: 92, off: PAVEMENT_FROM + 1.7, room: 3 };

function barrelOrgan(w: CityWorld): Build | undefined {
  const { path, site, room, groep, engine } = w;
  // Metres become sample indices through STEP, and the end index itself is left out. Subtracting
  // the right vector puts the places on the left of the road.
  const places = path.samples
    .slice(Math.ceil(ORGAN.from / STEP), Math.floor(ORGAN.to / STEP))
    .map((s) => ({ s, x: s.x - s.right[0] * ORGAN.off, z: s.z - s.right[2] * ORGAN.off }));
  // The farthest place that fits wins. If none does, there is no organ and nothing is claimed;
  // otherwise the claim is made now, before the build runs.
  const place = places.findLast((p) => site.road(p.x, p.z) >= 14 && room.isFree(p, ORGAN.room));
  if (!place) return undefined;
  const { s, x, z } = place;
  room.claim(place, ORGAN.room);
  return () => {
    // Turns the organ's +z side, with the pipes and the name, toward the road's middle at this
    // sample.
    const rot = Math.atan2(s.x - x, s.z - z);
    const organ = new Sculpture()
      .add(box(5, 3.4, 1.8), '#c81e4b', [0, 2.3, 0])
      .add(box(5.4, 0.4, 2.1), GOLD, [0, 4.1, 0])
      .add(box(5.4, 0.3, 2.1), GOLD, [0, 0.7, 0]);
    // Eleven pipes, 1.9 long in the middle and 1.2 at the ends. All are centred at y 2, so they
    // shorten at top and bottom alike.
    for (let k = -5; k <= 5; k++)
      organ.add(drum(0.12, 0.12, 1.9 - 0.14 * Math.abs(k), 6), GOLD, [0.42 * k, 2, 0.98], {
        glow: 0.9,
      });
    for (const px of [-1.8, 1.8])
      organ.add(new THREE.TorusGeometry(0.5, 0.12, 5, 12), '#222222', [px, 0.55, 1]);
    const whole = organ.place(engine, groep, { x, y: site.ground(x, z), z, rot }, true);
    const name = new THREE.Mesh(
      new THREE.PlaneGeometry(4.4, 0.9),
      new THREE.MeshBasicMaterial({ map: gk217Tekst('DE DUIVEL', '#f6c344', '#7a0408', 512, 128) }),
    );
    // The case's front is at 0.9, so the sign hangs just before it. Its lower edge, at 3.05,
    // clears the tallest pipe, which ends at 2.95.
    name.position.set(0, 3.5, 0.93);
    whole.add(name);
  };
}

/**
 * The plot and the tower both take their place from towerSpot, so they can't drift apart. The
 * radius of 22 holds the scaled tower, whose corners reach about 17.5 m.
 */
export const AMSTERDAM: Place = {
  ground: (w) => [{ ...towerSpot(w), r: 22 }],
  landmarks: {
    'crowned tower': crownedTower,
    'tall ship': tallShip,
    houseboats,
    'lift bridge': liftBridge,
    bicycles,
  },
  festival: {
    flags: gk217StadVlaggen(
      ['nl', 'oranje', 'nl', 'feest'],
      [0xff7a00, 0xffffff, 0xff7a00, 0x21468b],
      44,
    ),
    'tulips and mills': tulipsAndMills,
    'tour boats': tourBoats,
    supporters: supporters(6, 16, 4, [0xff7a00, 0xff7a00, 0xffffff]),
    'barrel organ': barrelOrgan,
  },
};
