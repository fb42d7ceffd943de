/** Rio: the statue on its mountain, the sugarloaf with its cable car, a beach full of football, and a stadium. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { bar, box, drum, type How, mountain, Sculpture } from '../../world/base/sculpture';
import { screenColour, staaf, triangleAwayFrom } from '../../world/base/shapes';
import type { Build } from '../../world/base/types';
import {
  type Athlete,
  gk217Persoon,
  gk217Sporters,
  gk217Tekst,
} from '../../world/dressing/festivities';
import { gk216Christus } from '../../world/dressing/statues';
import { gk216Rechte } from '../../world/dressing/straights';
import { asModels } from '../../world/models/people';
import type { CityWorld, Plot } from '../base/site';
import { SEA_LEVEL, shoreHeight, shorePoint } from '../water/shore';
import { gk217StadVlaggen } from './festival';
import { DANCERS, placeFeathers, praalwagen } from './floats';
import { type Crossing, jungle, jungleGround } from './jungle';
import { type Ahead, ahead, type Place, withView } from './place';

/** How far beyond the city the mountain with the statue stands, its radius and height (m). */
const PEAK = { beyond: 330, radius: 290, high: 200 };
/** Larger than life: one sees it whole from the street, and from afar (36 m high at scale 1). */
const STATUE = 4.7;

/** Which way the waterfall looks (rad from +x toward +z), and how wide it is (m). */
const FALL = { at: 1.15, wide: 6 };

/** The first long straight that leads north. */
const northward = ({ path }: CityWorld): number =>
  Math.max(0, gk216Rechte(path, 6).findIndex(({ dz }) => dz < -0.5)); // biome-ignore format: one call
const peakSpot = (w: CityWorld): Ahead => ahead(w, northward(w), PEAK.beyond);

/** Where one turns away from it: the street begins before the crossing to bend (m). */
const BENDS = 28;
/**
 * Rounds the point of the straight that northward picks to a crossing of the grid, and looks north
 * from there. The ground of RIO and its jungle plan both call this, so the cleared land and what
 * is built on it share one crossing.
 */
function beforePeak(w: CityWorld): Crossing {
  const { gx, gz, B } = w.site;
  const { x, z } = gk216Rechte(w.path, 6)[northward(w)];
  // BENDS is taken off before the rounding, so the crossing further on wins. If B were 100 and the
  // point lay 560 m past gz(0), it would give (560 - 28) / 100 = 5.32 and so row 5, where 5.6
  // would have become 6.
  const [i, j] = [(x - gx(0)) / B, (z - BENDS - gz(0)) / B].map(Math.round);
  return { x: gx(i), z: gz(j), dx: 0, dz: -1 };
}

/**
 * Red, green and blue as fractions, not hex text: mulc multiplies them with a brightness for a
 * spot on the slope.
 */
const JUNGLE: Vec3 = [0.05, 0.12, 0.035];
const ROCK: Vec3 = [0.21, 0.19, 0.16];

function statueOnPeak(w: CityWorld): Build {
  const { x, z } = peakSpot(w);
  return () => {
    const { site, groep, engine } = w;
    // The foot is sunk 6 m below the ground at the middle, so that the rim does not float where
    // the land is uneven.
    const y = site.ground(x, z) - 6;
    const { radius, high } = PEAK;
    // Radius at a fraction t of the height: 306 m at the foot, about 138 m halfway and 16 m at the
    // top. The last 16 m do not shrink, which leaves the statue a summit to stand on.
    const off = (t: number): number => radius * (1 - t) ** 1.25 + 16;
    // Factor on the radius, from 0.82 to 1.18: five broad ridges and thirteen narrow ones around,
    // which twist a little with the height. In the top 12 m it is 1, so the summit stays round
    // under the statue.
    const fold = (a: number, h: number): number =>
      h > high - 12
        ? 1
        : 1 + 0.12 * Math.sin(5 * a + 0.02 * h) + 0.06 * Math.sin(13 * a - 0.05 * h);
    const outline = Array.from({ length: 25 }, (_, k): [number, number] => [
      off(k / 24),
      (high * k) / 24,
    ]);
    // The added last point lies on the axis, 1 m above the rim of the summit, and closes the top;
    // without it there would be a hole 16 m in radius.
    const shape = mountain([...outline, [0, high + 1]], 48, fold, (a, h) => {
      // Bare rock shows only in the upper half, in three strips around the mountain, since the
      // sine of 3a has three crests in a full turn. Together they take a little under half of the
      // way around.
      const bare = h > 0.5 * high && Math.sin(3 * a + 1) > 0.1;
      const f = 0.85 + 0.3 * Math.sin(23 * a + 0.07 * h) * Math.sin(0.11 * h + 5 * a);
      return mulc(bare ? ROCK : JUNGLE, f);
    });
    const hill = new Sculpture().add(shape, '#fff');
    // A waterfall down the side that one sees from the city.
    for (let k = 2; k < 17; k++) {
      // A point of the water at a fraction of the height. It uses the same off and fold as the
      // slope and lies 3 m further out, so a change to either shape carries the water along
      // instead of burying it. The steps of 1/24 match those of the outline.
      const at = (t: number): Vec3 => {
        const r = off(t) * fold(FALL.at, high * t) + 3;
        return [r * Math.cos(FALL.at), high * t, r * Math.sin(FALL.at)];
      };
      // Neighbouring bars share an end, so the water has no gaps. It widens on its way down, from
      // 3.8 m at the top piece (k = 16) to 7.3 m at the lowest (k = 2).
      bar(hill, at(k / 24), at((k + 1) / 24), FALL.wide * (1.3 - k / 24), '#e8f6ff', 1);
    }
    hill.place(engine, groep, { x, y, z });
    const statue = gk216Christus(STATUE, site.night);
    // Two metres below the rim of the summit, measured from the same sunken y as the hill, so the
    // base stays in the rock.
    statue.position.set(x, y + high - 2, z);
    // Turns the statue's +z toward the middle of the city. With the peak due north of it the angle
    // is atan2(0, positive) = 0, which looks south.
    statue.rotation.y = Math.atan2(site.midX - x, site.midZ - z);
    groep.add(statue);
  };
}

/** A rock like a loaf of sugar: nearly upright sides, trees at its foot and in its cracks. */
function loaf(radius: number, high: number, rock: Vec3): THREE.BufferGeometry {
  // The power 0.55 keeps the sides steep: a rock of radius 120 is still 101 m at half its height
  // and 45 m at nine tenths. At k = 20 the cosine comes out a hair above zero, so the power stays
  // a number and about 2 m remain for the closing point.
  const outline = Array.from({ length: 21 }, (_, k): [number, number] => {
    const t = k / 20;
    return [radius * Math.cos((t * Math.PI) / 2) ** 0.55 + 2, high * t];
  });
  return mountain(
    [...outline, [0, high + 1]],
    40,
    (a, y) => 1 + 0.05 * Math.sin(4 * a + 0.01 * y) + 0.02 * Math.sin(11 * a),
    (a, y) => {
      // Two waves of different width make uneven cracks that slant with the height. For the rock
      // of 300 m, green covers everything below 84 m and follows the cracks up to 276 m; above
      // that it is bare.
      const cracks = Math.sin(5 * a + 0.035 * y) + 0.5 * Math.sin(11 * a - 0.05 * y) > 0.75;
      const green = y < 0.28 * high || (y < 0.92 * high && cracks);
      const f = 0.85 + 0.14 * Math.sin(17 * a) + 0.1 * Math.sin(0.2 * y);
      return mulc(green ? JUNGLE : rock, f);
    },
  );
}

/** How far out in the sea the two rocks stand (m). */
const ROCKS = { out: 330, urcaOut: 250, apart: 250 };
/**
 * How fast the cabins swing, in radians per unit of t, and how far the middle of a cabin hangs
 * under its cable (m). One trip there and back takes 2π / 0.08, about 79 units.
 */
const GONDOLA = { swing: 0.08, below: 10.5 };

/** The road along the beach leads toward them. */
function sugarloaf(w: CityWorld): Build {
  // The stops carry it all: stations, cables and cabins read their places from them, so moving a
  // stop moves all three. Rocks and stations are laid out in world coordinates, which is why they
  // are placed at the origin.
  const { site, groep, engine } = w;
  const { gx, kx0 } = site;
  return () => {
    const x = gx(kx0) - 60;
    const [, z] = shorePoint(site, x, ROCKS.out);
    const [ux, uz] = shorePoint(site, x + ROCKS.apart, ROCKS.urcaOut);
    // One level, taken at the higher rock, serves both rocks and the stops. The rocks start 8 m
    // below it, so their feet are under water.
    const y = site.ground(x, z) + SEA_LEVEL;
    const rocks = new Sculpture()
      .add(loaf(120, 300, [0.36, 0.3, 0.25]), '#fff', [x, y - 8, z], { turn: [0, 0.3, 0] })
      .add(loaf(105, 150, [0.34, 0.29, 0.24]), '#fff', [ux, y - 8, uz]);
    // From the low station over the smaller rock to the higher one; the order makes stops k and k
    // + 1 the ends of stretch k. The rocks end near y + 142 and y + 292, so the heights here must
    // follow if their sizes change.
    const stops: readonly Vec3[] = [
      [ux + 150, y + 18, uz - 90],
      [ux, y + 148, uz],
      [x, y + 296, z],
    ];
    // A box is placed by its middle, so 4 m lower puts the roof of the station level with the
    // cables.
    for (const [sx, sy, sz] of stops) rocks.add(box(14, 8, 12), '#e8e4da', [sx, sy - 4, sz]);
    for (const side of [-3, 3])
      for (let k = 0; k < 2; k++) {
        const at = ([a, b, c]: Vec3): Vec3 => [a + side, b, c];
        bar(rocks, at(stops[k]), at(stops[k + 1]), 0.5, '#222222');
      }
    rocks.place(engine, groep, { x: 0, y: 0, z: 0 });
    // A sculpture for each stretch, apart from the rocks, because these move. The hanger reaches
    // from 4.5 to 10.5 m above the middle, and its top meets the cable because GONDOLA.below is
    // 10.5 too.
    const cabins = [0, 1].map(() =>
      new Sculpture()
        .add(box(13, 8, 10), '#f5f5f5')
        .add(box(13.2, 3.4, 10.2), '#1e3a5f', [0, 1.2, 0])
        .add(box(13.4, 1.4, 10.4), '#e02020', [0, 4.6, 0], { glow: 0.9 })
        .add(drum(0.4, 0.4, 6, 5), '#222222', [0, 7.5, 0])
        .place(engine, groep, { x: 0, y: 0, z: 0 }),
    );
    const cableCars = (t: number): void => {
      for (let k = 0; k < 2; k++) {
        // Runs between 0 and 1 and slows toward both stations, as a sine does. The shift of 1.7
        // keeps the cabins out of step: at t = 0 the first is halfway (0.5) and the second almost
        // at the upper stop (0.996).
        const f = (Math.sin(GONDOLA.swing * t + 1.7 * k) + 1) / 2;
        const [a, b] = [stops[k], stops[k + 1]];
        cabins[k].position.set(
          a[0] + f * (b[0] - a[0]),
          a[1] + f * (b[1] - a[1]) - GONDOLA.below,
          a[2] + f * (b[2] - a[2]),
        );
      }
    };
    // Puts the cabins on their cables before the animation first runs; until then they would hang
    // at the origin.
    cableCars(0);
    decorAnim.push(cableCars);
  };
}

/** Black and white waves, from the pavement to the sand (m from the middle of the road). */
const PROMENADE = { from: 21, to: 30 };

/** Palms and kiosks stand on the sand right behind it: how far out and how far apart (m). */
const PALMS = { out: 31.5, every: 22, high: 12 };
const KIOSKS = { out: 34, every: 140 };

/** Where drinks are sold, under a white roof. */
function kiosk(): MeshData {
  // doos takes two opposite corners, unlike box, which is given by its size. The posts start at
  // 1.2 m, inside the counter top that ends at 1.25 m, so no gap shows.
  const m = leegMesh();
  doos(m, -2.4, 0, -2, 2.4, 1.1, 2, screenColour('#2f8f5b'));
  doos(m, -2.6, 1.1, -2.2, 2.6, 1.25, 2.2, screenColour('#f0d9a8'));
  for (const x of [-2.2, 2.2])
    for (const z of [-1.8, 1.8]) doos(m, x - 0.1, 1.2, z - 0.1, x + 0.1, 3, z + 0.1, [1, 1, 1]);
  doos(m, -3.4, 3, -3, 3.4, 3.25, 3, screenColour('#ffd21f'));
  doos(m, -2.6, 3.25, -2.2, 2.6, 3.7, 2.2, [0.95, 0.95, 0.9]);
  return m;
}

/**
 * Palms and the places of the kiosks are settled while planning, since the palms draw from the
 * city's stream. A palm costs three draws, in the order shift, size, turn; another spacing or
 * order changes what later plans draw.
 */
function promenade(w: CityWorld): Build {
  const { site, groep, common } = w;
  const { r, gx, kx0, kx1 } = site;
  const palms: MeshInstance[] = [];
  // The row reaches 100 m past the city on both sides. The shift is at most 1.5 m either way, so
  // neighbours stay at least 19 m apart.
  for (let along = gx(kx0) - 100; along < gx(kx1) + 100; along += PALMS.every) {
    const [x, y, z] = onSand(w, along + 3 * (r() - 0.5), PALMS.out);
    palms.push({ x, y, z, scale: 0.85 + 0.4 * r(), rot: 6.28 * r() });
  }
  common.models.push(...asModels(['palm'], palms, PALMS.high));
  const kiosks: MeshInstance[] = [];
  for (let along = gx(kx0) + 31; along < gx(kx1); along += KIOSKS.every) {
    const [x, y, z] = onSand(w, along, KIOSKS.out);
    kiosks.push({ x, y, z });
  }
  return () => {
    w.zet(kiosk(), kiosks);
    const waves = canvasTex(512, 128, (ctx) => {
      ctx.fillStyle = '#f2efe8';
      ctx.fillRect(0, 0, 512, 128);
      ctx.fillStyle = '#1b1b1b';
      for (const band of [0, 1]) {
        ctx.beginPath();
        // Two whole waves fit in the 512 pixels, so the left and right edges meet when the picture
        // repeats. The path runs along this edge and returns 26 pixels lower, which makes a band
        // of even height.
        const edge = (px: number) => 22 + 64 * band + 18 * Math.sin((4 * Math.PI * px) / 512);
        for (let px = 0; px <= 512; px += 4) ctx.lineTo(px, edge(px));
        for (let px = 512; px >= 0; px -= 4) ctx.lineTo(px, edge(px) + 26);
        ctx.fill();
      }
    });
    // Without this wrapping the texture would not repeat, and its last column of pixels would be
    // smeared over the rest of the walk. Over 3000 m, 140 repeats make a picture of about 21 m, so
    // a wave of about 10.7 m.
    waves.wrapS = THREE.RepeatWrapping;
    waves.repeat.x = 140;
    const wide = PROMENADE.to - PROMENADE.from;
    const walk = new THREE.Mesh(
      new THREE.PlaneGeometry(3000, wide).rotateX(-Math.PI / 2),
      new THREE.MeshLambertMaterial({ map: waves }),
    );
    // The plane is placed by its middle: 21 + 9 / 2 = 25.5 m out. It is one flat piece, so the
    // height at this single point counts for its whole length.
    const [x, z] = shorePoint(site, site.midX, PROMENADE.from + wide / 2);
    walk.position.set(x, site.ground(x, z) - 0.03, z);
    walk.receiveShadow = true;
    groep.add(walk);
  };
}

/** Where on the beach everything is, from the middle of the road (m). */
const BEACH = { football: 71, nets: 68, monument: 47, floats: 41, dancers: 47, crowd: [33, 80] };
/**
 * Distance between fields, half their length and width, and the height of the crossbar (m).
 */
const FIELD = { every: 210, half: [18, 10], goal: 2.4 } as const;

/** The point on the sand, as a place for something that stands there. */
function onSand({ site }: CityWorld, x: number, out: number): Vec3 {
  // Only z comes from the shore; x is returned as it was given. The height adds the slope of the
  // beach at that distance out to the ground, so whatever stands here must get its y from this
  // function.
  const [, z] = shorePoint(site, x, out);
  return [x, site.ground(x, z) + shoreHeight(site, out), z];
}

/**
 * Yields the x of what repeats along the beach. Fields start at 60 and nets at 165, which is half
 * of 210 further, so a net lies midway between two fields. In a city 1000 m wide, fields come at
 * 60, 270, 480, 690 and 900, and nets at 165, 375, 585 and 795.
 */
function* everyField({ gx, kx0, kx1 }: CityWorld['site'], from: number, to: number) {
  for (let x = gx(kx0) + from; x < gx(kx1) - to; x += FIELD.every) yield x;
}

/** Fields with goals, players and a ball, and nets for volleyball between them. */
function beachSports(w: CityWorld): Build {
  const { site, groep, engine } = w;
  const { r } = site;
  const players: Athlete[] = [];
  const fields = [...everyField(site, 60, 40)].map((x) => onSand(w, x, BEACH.football));
  for (const [x, y, z] of fields) {
    // Ten players, the first five in yellow and the others in white. They stay within 15.3 m and 8
    // m of the middle, inside the lines at 18 and 10. Three draws go to each of them, here in the
    // plan and not in the build.
    for (let k = 0; k < 10; k++) {
      const px = x + (r() - 0.5) * 30.6;
      const pz = z + (r() - 0.5) * 16;
      const kleur = k < 5 ? 0xffdf00 : 0xffffff;
      players.push({ x: px, y, z: pz, rot: 6.28 * r(), kleur, ren: true });
    }
  }
  const nets = [...everyField(site, 165, 0)].map((x) => onSand(w, x, BEACH.nets));
  return () => {
    const lines = new Sculpture();
    const [u, v] = FIELD.half;
    const white = { glow: 1 };
    for (const [x, y, z] of fields) {
      // A strip 5 cm thick with its middle 4 cm up, so it lies just clear of the sand and does not
      // flicker with it.
      const line = (wide: number, deep: number, dx: number, dz: number) =>
        lines.add(box(wide, 0.05, deep), '#ffffff', [x + dx, y + 0.04, z + dz], white);
      for (const side of [-1, 1]) {
        line(2 * u, 0.3, 0, side * v);
        line(0.3, 2 * v, side * u, 0);
        for (const post of [-2.5, 2.5])
          lines.add(box(0.35, 2.4, 0.35), '#ffffff', [x + side * u, y + 1.2, z + post], white);
        lines.add(box(0.35, 0.35, 5.3), '#ffffff', [x + side * u, y + FIELD.goal, z], white);
      }
      line(0.3, 2 * v, 0, 0);
    }
    for (const [x, y, z] of nets) {
      for (const side of [-5, 5])
        lines.add(drum(0.16, 0.16, 3, 6), '#ffcf1a', [x + side, y + 1.5, z], white);
      // Cords between two bands, not a cloth: one looks through it.
      for (const up of [1.55, 2.65])
        lines.add(box(10, 0.18, 0.06), '#ffcf1a', [x, y + up, z], white);
      for (let k = 0; k < 5; k++)
        lines.add(box(10, 0.05, 0.03), '#f2f2f2', [x, y + 1.65 + 0.22 * k, z], white);
      for (let k = -9; k < 10; k++)
        lines.add(box(0.04, 0.95, 0.03), '#f2f2f2', [x + 0.5 * k, y + 2.1, z], white);
    }
    lines.place(engine, groep, { x: 0, y: 0, z: 0 });
    gk217Sporters(groep, players, 0xffdf00, [0.05, 0.1, 0.4]);
    const balls = new THREE.InstancedMesh(
      new THREE.SphereGeometry(0.5, 10, 8),
      new THREE.MeshLambertMaterial({ color: '#ffffff' }),
      fields.length,
    );
    // The matrices change with each run of footballs, but the sphere that three.js culls by does
    // not follow them, so balls could vanish while in view.
    balls.frustumCulled = false;
    balls.userData.drawnFor = groep;
    groep.add(balls);
    const at = new THREE.Matrix4();
    const footballs = (t: number): void => {
      for (let k = 0; k < fields.length; k++) {
        const [x, y, z] = fields[k];
        // The field's number shifts the time, so the balls do not move in step. The swings of 12 m
        // and 6 m keep them within the lines, and the height is lowest at 0.5 m, the radius, where
        // a ball touches the sand.
        const s = t + k;
        at.makeTranslation(
          x + 12 * Math.sin(0.9 * s),
          y + 0.5 + 1.2 * Math.abs(Math.sin(3 * s)),
          z + 6 * Math.cos(1.3 * s),
        );
        balls.setMatrixAt(k, at);
      }
      // Tells three.js to send the changed matrices to the graphics card; without it the balls
      // would stand still.
      balls.instanceMatrix.needsUpdate = true;
    };
    footballs(0);
    decorAnim.push(footballs);
  };
}

/** A giant ball on a green plinth, in the middle of the beach. */
function ballMonument(w: CityWorld): Build {
  const { groep, engine, site } = w;
  return () => {
    const [x, y, z] = onSand(w, site.midX, BEACH.monument);
    new Sculpture()
      .add(drum(11, 12.5, 5, 28), '#009c3b', [0, 2.2, 0])
      .add(new THREE.TorusGeometry(11.3, 0.5, 8, 48).rotateX(Math.PI / 2), '#ffdf00', [0, 4.8, 0], {
        glow: 0.95,
      })
      .place(engine, groep, { x, y, z }, true);
    const leather = canvasTex(512, 256, (ctx) => {
      ctx.fillStyle = '#f7f7f7';
      ctx.fillRect(0, 0, 512, 256);
      ctx.fillStyle = '#111';
      for (let j = 0; j < 5; j++)
        for (let i = 0; i < 12; i++) {
          ctx.beginPath();
          for (let k = 0; k < 5; k++) {
            // Starts at a quarter turn back, so that one corner of the pentagon points up in the
            // picture. Odd rows are moved by 21 pixels, half of the 42.7 between two patches.
            const a = (k / 5) * 2 * Math.PI - Math.PI / 2;
            ctx.lineTo(
              42.7 * i + 21 * (j % 2) + 13 * Math.cos(a) + 10,
              52 * j + 24 + 13 * Math.sin(a),
            );
          }
          ctx.fill();
        }
    });
    const ball = new THREE.Mesh(
      new THREE.SphereGeometry(12, 32, 24),
      new THREE.MeshLambertMaterial({ map: leather }),
    );
    // With a radius of 12 the ball reaches down to y + 4, while the plinth ends at y + 4.7: it
    // rests in the plinth, not on a single point.
    ball.position.set(x, y + 16, z);
    ball.castShadow = true;
    groep.add(ball);
    decorAnim.push(function turningBall(t) {
      ball.rotation.y = 0.3 * t;
    });
  };
}

const BEACH_FLOAT = { wide: 6.4, long: 17 };

/** Floats on the beach, between the football fields, and who dances around them. */
function beachParty(w: CityWorld): Build {
  const { site, common, groep, engine } = w;
  const { gx, kx0, kx1, r } = site;
  // The same x as the nets numbered 0, 2, 3 and 5, but 41 m out instead of 68. The 165 has to stay
  // equal to the start of the nets, which parasols also relies on to keep the floats clear.
  const spots = [0, 2, 3, 5].map((k) => onSand(w, gx(kx0) + 165 + FIELD.every * k, BEACH.floats));
  for (const [x, , z] of spots) {
    for (let k = 0; k < 22; k++) {
      // Half a turn, so the sine is not negative and the dancers stand on the sea side, from 47 to
      // about 56 m out. With a = π / 2 and off = 11 one stands at 47 + 7.7 = 54.7 m, right before
      // the middle of the float.
      const a = Math.PI * r();
      const off = 9 + 4 * r();
      const px = x + off * Math.cos(a) * 1.2;
      const out = BEACH.dancers + 0.7 * off * Math.sin(a);
      const at = onSand(w, px, out);
      const turn = Math.atan2(x - px, z - at[2]);
      common.people.cheering.push(gk217Persoon(r, at, turn, DANCERS, 0.75));
    }
  }
  for (let k = 0; k < 160; k++) {
    const x = gx(kx0) - 40 + r() * (gx(kx1) - gx(kx0) + 80);
    const at = onSand(w, x, BEACH.crowd[0] + r() * (BEACH.crowd[1] - BEACH.crowd[0]));
    common.people.standing.push(gk217Persoon(r, at, 6.28 * r(), ['#ffdf00', '#009c3b'], 0.55));
  }
  return () => {
    const standing = spots.map(([x, y, z]) => ({ x, y, z, rot: Math.PI / 2 }));
    placeFeathers(w, standing, BEACH_FLOAT.long);
    // The floats are joined into one sculpture. Their spots are world coordinates already, hence
    // the origin in place.
    const floats = new Sculpture();
    standing.forEach((spot, k) => {
      floats.join(praalwagen(k, BEACH_FLOAT.wide, BEACH_FLOAT.long), spot);
    });
    floats.place(engine, groep, { x: 0, y: 0, z: 0 }, true);
  };
}

const PARASOLS = {
  count: 260,
  out: [34, 82],
  colours: ['#ef4444', '#facc15', '#3b82f6', '#22c55e', '#f97316', '#ffffff', '#ec4899'],
} as const;

/** White, for tints; its cloth has a few faces, since there are so many. */
function beachParasol(): MeshData {
  const m = leegMesh();
  staaf(m, [0, -0.2, 0], [0, 2.3, 0], 0.05, 0.05, 3, [1, 1, 1]);
  for (let k = 0; k < 8; k++) {
    // Corner g of eight. Corner 8 falls on corner 0 again, so the last piece of cloth closes the
    // circle.
    const rim = (g: number): Vec3 => [
      1.7 * Math.cos((g * Math.PI) / 4),
      1.95,
      1.7 * Math.sin((g * Math.PI) / 4),
    ];
    const shade = k % 2 ? 1 : 0.8;
    triangleAwayFrom(m, rim(k), rim(k + 1), [0, 2.6, 0], [shade, shade, shade], [0, 1, 0]);
  }
  return m;
}

/** All over the sand, but not on the fields. */
function parasols(w: CityWorld): Build {
  const { site } = w;
  const { gx, kx0, kx1 } = site;
  // On its own: the city's stream goes on as it did.
  const r = rng(2207);
  // Circles to keep clear: x along the beach, metres out, radius. Two of 15 m cover a field: its
  // corner at (18, 10) is 12.8 m from the middle at (10, 0), and the midpoint of a long side 14.1
  // m.
  const taken = [
    ...[...everyField(site, 60, 40)].flatMap((x) =>
      [-10, 10].map((off) => [x + off, BEACH.football, 15]),
    ),
    ...[...everyField(site, 165, 0)].flatMap((x) => [
      [x, BEACH.nets, 8],
      [x, BEACH.floats, 11],
    ]),
    [site.midX, BEACH.monument, 15],
  ];
  const spots: MeshInstance[] = [];
  const [near, far] = PARASOLS.out;
  // A rejected place uses up a try as well, so the loop ends after 1040 tries even when too little
  // sand is free; there may then be fewer than 260.
  for (let k = 0; spots.length < PARASOLS.count && k < 4 * PARASOLS.count; k++) {
    const along = gx(kx0) - 100 + r() * (gx(kx1) - gx(kx0) + 200);
    const out = near + r() * (far - near);
    if (taken.some(([x, o, room]) => Math.hypot(x - along, o - out) < room)) continue;
    const [x, y, z] = onSand(w, along, out);
    const { r: red, g, b } = new THREE.Color(PARASOLS.colours[k % PARASOLS.colours.length]);
    spots.push({ x, y, z, rot: 6.28 * r(), tint: [red, g, b] });
  }
  return () => w.zet(beachParasol(), spots);
}

/** The stadium closes the street that the race starts on: its place in the grid, and how large it is. */
const STADIUM = { i: 9.95, scale: 1.2, radius: 104, squeeze: 0.72 };
/**
 * Column 9.95 lies between two streets. The claimed ground and the building both use this spot, so
 * they move together.
 */
const stadiumSpot = ({ site: { gx, gz } }: CityWorld) => ({ x: gx(STADIUM.i), z: gz(0) - 24 });

/** A wide lawn before it, so that one sees it from the start. */
const beforeStadium = ({ site: { gx, gz } }: CityWorld): Plot[] => [
  { x: gx(6.7), z: gz(0), r: 26 },
  { x: gx(7.2), z: gz(0) - 8, r: 38 },
  { x: gx(7.8), z: gz(0) - 12, r: 52 },
  { x: gx(8.3), z: gz(0) - 18, r: 64 },
];

function stadium(w: CityWorld): Build {
  const { site, groep, engine } = w;
  return () => {
    const { x, z } = stadiumSpot(w);
    const s = new Sculpture();
    // Makes ovals of the round parts: 104 by about 75 m before the scale of 1.2. The masts are
    // left out of it and have places of their own, outside the oval.
    const flat: How = { size: [1, 1, STADIUM.squeeze] };
    const turned = (outline: readonly [number, number][]) =>
      new THREE.LatheGeometry(
        outline.map(([r, y]) => new THREE.Vector2(r, y)),
        56,
      );
    s.add(turned([[100, 0], [104, 0], [104, 30], [96, 34]]), '#f2efe6', [0, 0, 0], flat); // biome-ignore format: an outline
    for (const y of [8, 15, 22])
      s.add(turned([[104.6, y], [104.6, y + 3]]), y === 15 ? '#ffdf00' : '#009c3b', [0, 0, 0], { ...flat, glow: 0.9 }); // biome-ignore format: an outline
    const stands = mountain(
      [
        [71, 6.5],
        [95, 33],
      ],
      56,
      () => 1,
      (a) => (Math.floor((a + 3.2) * 6) % 2 ? [0, 0.33, 0.05] : [1, 0.73, 0]),
    );
    s.add(stands, '#fff', [0, 0, 0], flat);
    s.add(new THREE.TorusGeometry(100, 3, 6, 56).rotateX(Math.PI / 2), '#ffffff', [0, 34, 0], flat);
    s.add(new THREE.CircleGeometry(70, 40).rotateX(-Math.PI / 2), '#2f9e44', [0, 1, 0], flat);
    for (const px of [-78, 78])
      for (const pz of [-62, 62]) {
        s.add(drum(1, 1.4, 60, 8), '#d5d9df', [px, 30, pz]);
        s.add(box(10, 6, 3), '#fff8dc', [px, 62, pz], { glow: 1 });
      }
    // A turn of -π / 2 points the local +z to -x, where the lawn lies. The name is added to the
    // result, so it takes over this turn and scale.
    const whole = s.place(engine, groep, {
      x,
      y: site.ground(x, z) - 0.5,
      z,
      // Its long side looks at the city.
      rot: -Math.PI / 2,
      scale: STADIUM.scale,
    });
    const name = new THREE.Mesh(
      new THREE.PlaneGeometry(90, 12),
      new THREE.MeshBasicMaterial({ map: gk217Tekst('ESTÁDIO GRIMMOX 868', '#009c3b', '#ffdf00') }),
    );
    // In the local measure: just at the squeezed wall, 0.72 * 104 = 74.9, and from 36 to 48 m
    // high, above the wall that ends at 34.
    name.position.set(0, 42, STADIUM.squeeze * 104);
    whole.add(name);
  };
}

/**
 * The peak keeps a whole line of sight free: withView gives ten circles from 290 m down to 182 m
 * in radius. In the lists below order counts, because promenade, beach sports and beach party draw
 * from one stream; parasols has its own and can move freely.
 */
export const RIO: Place = {
  ground: (w) => [
    ...withView(peakSpot(w), PEAK.radius, PEAK.beyond),
    { ...stadiumSpot(w), r: 112 },
    ...beforeStadium(w),
    ...jungleGround(beforePeak(w)),
  ],
  landmarks: {
    'statue on its mountain': statueOnPeak,
    sugarloaf,
    promenade,
  },
  festival: {
    flags: gk217StadVlaggen(
      ['br', 'br', 'br', 'feest'],
      [0x009c3b, 0xffdf00, 0x009c3b, 0xffdf00, 0x002776],
      44,
    ),
    'beach sports': beachSports,
    'ball monument': ballMonument,
    'beach party': beachParty,
    parasols,
    stadium,
    jungle: (w) => jungle(w, beforePeak(w)),
  },
};
