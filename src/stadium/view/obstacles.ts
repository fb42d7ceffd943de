/** What stands and moves on the road of the stadium, and the signs that warn of it. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import type { RaceState } from '../../race/model/types';
import { type Along, Skin, tone } from '../../stunt/world/surfaces/skin';
import type { StuntObstacle } from '../race/model';
import { runOf } from '../race/run';
import { BAR, CONE_FLIGHT, HAMMER, stuntObstTijd } from '../race/things';
import { DECK_HALF, STUNT_RAND } from '../shapes/elements';
import { roadMaterials, WHITE_SPOT } from '../world/paint';
import { bracket } from '../world/signs';
import { roadPlace } from '../world/survey';

const STEEL = tone('#5b6b80', 0.1);
/**
 * Half the span of the hammer's gate: its two posts stand this far to either side of the road's
 * middle, 0.8 m beyond STUNT_RAND.
 */
const POST = STUNT_RAND + 0.8;

/** The place of an obstacle as a matrix: x to the driver's left, y up, z ahead. */
function frameOf({ p, r, u, t }: Along): THREE.Matrix4 {
  // The three axes become the columns, so a point given in road terms comes out in the world. The
  // position has to come after makeBasis, which overwrites the whole matrix.
  return new THREE.Matrix4()
    .makeBasis(new THREE.Vector3(...r), new THREE.Vector3(...u), new THREE.Vector3(...t))
    .setPosition(...p);
}

/** Its own place, for what is moved about by its object. */
const HERE: Along = { s: 0, p: [0, 0, 0], r: [1, 0, 0], u: [0, 1, 0], t: [0, 0, 1] };

/** A bar in black and yellow blocks, along x. */
function barrier(skin: Skin, half: readonly [number, number, number], y: number): void {
  // The blocks are about 0.9 m wide but always fill the bar exactly, and there are at least two so
  // that both colours show. For a half length of 2.3 that gives round(4.6 / 0.9) = 5 blocks with a
  // half width of 0.46, their middles at -1.84, -0.92, 0, 0.92 and 1.84.
  const blocks = Math.max(2, Math.round((2 * half[0]) / 0.9));
  const wide = half[0] / blocks;
  for (let k = 0; k < blocks; k++)
    skin.box(
      HERE,
      [(2 * k + 1) * wide - half[0], y, 0],
      [wide, half[1], half[2]],
      k % 2 ? tone('#facc15', 0.35) : tone('#111827', 0.1),
      WHITE_SPOT,
    );
}

/** The part of an obstacle that moves. */
function movingPart({ soort }: StuntObstacle): Skin {
  // Built around its own origin, which is the point it turns about or slides from; showObstacles
  // puts that origin in place and later changes only the object's position or rotation. Blocks and
  // cones must not come here, as every other kind falls through to the hammer.
  const skin = new Skin();
  if (soort === 'schuifmuur') barrier(skin, [2.3, 1.1, 0.5], 1.1);
  else if (soort === 'draaibalk') barrier(skin, [BAR.half, 0.35, 0.35], BAR.height);
  else {
    // The shaft hangs down from the pivot at y 0 to -7.6, so turning the part about z swings it
    // across the road.
    skin.box(HERE, [0, -3.8, 0], [0.2, 3.8, 0.2], STEEL, WHITE_SPOT);
    // The head is a drum that lies along the road.
    for (let k = 0; k < 4; k++) {
      // Four boxes turned by 0, 45, 90 and 135 degrees make an eight-sided drum, as each box
      // supplies two opposite sides. The half height 0.52 is close to 1.25 times the tangent of
      // 22.5 degrees, so neighbouring sides meet at their edges.
      const a = (k * Math.PI) / 4;
      const turned: Along = {
        ...HERE,
        p: [0, -HAMMER.arm, 0],
        r: [Math.cos(a), Math.sin(a), 0],
        u: [-Math.sin(a), Math.cos(a), 0],
      };
      skin.box(
        turned,
        [0, 0, 0],
        [1.25, 0.52, 1.6],
        k % 2 ? tone('#facc15', 0.35) : tone('#1f2937', 0.1),
        WHITE_SPOT,
      );
    }
  }
  return skin;
}

/**
 * Adds what never moves to a skin that all obstacles share. The corners are placed by `q`, so they
 * are already in world terms and the mesh made from them needs no place of its own.
 */
function standingPart(skin: Skin, q: Along, { soort }: StuntObstacle): void {
  if (soort === 'hamer') {
    for (const side of [POST, -POST]) {
      // The post runs from 0.6 m under the road up to HAMMER.height: its middle lies 0.3 below
      // half the height and its half length is 0.3 more than that.
      skin.box(
        q,
        [side, HAMMER.height / 2 - 0.3, 0],
        [0.35, HAMMER.height / 2 + 0.3, 0.35],
        STEEL,
        WHITE_SPOT,
      );
      bracket(skin, q, side);
    }
    // The beam lies at the height of the pivot, so the shaft seems to hang from it.
    skin.box(q, [0, HAMMER.height, 0], [POST + 0.3, 0.35, 0.35], STEEL, WHITE_SPOT);
  } else if (soort === 'schuifmuur')
    skin.box(q, [0, 0.03, 0], [STUNT_RAND, 0.05, 0.2], STEEL, WHITE_SPOT);
  else if (soort === 'draaibalk') skin.box(q, [0, 0.8, 0], [0.35, 0.8, 0.35], STEEL, WHITE_SPOT);
}

/** Red with white stripes. */
const blockPicture = (): THREE.Texture =>
  canvasTex(128, 128, (ctx) => {
    ctx.fillStyle = '#ef1d1d';
    ctx.fillRect(0, 0, 128, 128);
    ctx.fillStyle = '#fff';
    // Each stripe is 14 px wide and shifts 128 px to the right on its way down. The count starts
    // at -4 because the stripe that begins at x -128 still reaches the lower left corner.
    for (let k = -4; k < 8; k++) {
      ctx.beginPath();
      ctx.moveTo(32 * k, 0);
      ctx.lineTo(32 * k + 14, 0);
      ctx.lineTo(32 * k + 142, 128);
      ctx.lineTo(32 * k + 128, 128);
      ctx.fill();
    }
    ctx.strokeStyle = '#111';
    ctx.lineWidth = 8;
    ctx.strokeRect(4, 4, 120, 120);
  });

/**
 * All blocks share one instanced mesh and all their lamps one cloud of points. Nothing here is
 * updated later, as blocks don't move.
 */
function showBlocks(race: RaceState, groep: THREE.Object3D): void {
  const blocks = runOf(race).obst.filter(({ soort }) => soort === 'blok');
  if (blocks.length === 0) return;
  const map = blockPicture();
  // The same picture serves as the glow, so the block lights up in its own red and white and not
  // in one flat colour.
  const look = { map, emissiveMap: map, emissive: '#ffffff', emissiveIntensity: 0.35 };
  const box = new THREE.InstancedMesh(
    new THREE.BoxGeometry(2.6, 2.6, 2.4).translate(0, 1.3, 0),
    new THREE.MeshLambertMaterial(look),
    blocks.length,
  );
  const lamps: number[] = [];
  blocks.forEach(({ d, lat }, k) => {
    // The shift is multiplied on the right, so it happens along the road's own axes: a `lat` of 2
    // puts the block 2 m to the driver's left, also in a bend.
    const m = frameOf(roadPlace(race.path, d)).multiply(
      new THREE.Matrix4().makeTranslation(lat, 0, 0),
    );
    box.setMatrixAt(k, m);
    // The lamp floats 0.3 m over the block's top at 2.6. It goes through the block's matrix
    // because the points have no transform of their own.
    lamps.push(...new THREE.Vector3(0, 2.9, 0).applyMatrix4(m).toArray());
  });
  box.castShadow = true;
  // The sphere is taken from the instance matrices, so it can only be computed once they are all
  // set.
  box.computeBoundingSphere();
  const glow = new THREE.BufferGeometry();
  glow.setAttribute('position', new THREE.Float32BufferAttribute(lamps, 3));
  // Added light that writes no depth: the square edges of a glow don't cut into what is drawn
  // behind it.
  const shine = new THREE.PointsMaterial({
    map: gloeiKaart(),
    size: 3.2,
    color: '#ffb21a',
    transparent: true,
    depthWrite: false,
    blending: THREE.AdditiveBlending,
  });
  groep.add(box, new THREE.Points(glow, shine));
}

const GRAVITY = 9.8;

/** Cones fly off when they are hit, and come back. */
function showCones(race: RaceState, groep: THREE.Object3D): void {
  const run = runOf(race);
  const cones = run.obst.filter(({ soort }) => soort === 'kegel');
  if (cones.length === 0) return;
  const skin = new Skin();
  // Radius, height and colour of each ring, from the foot up. A band between two rings takes the
  // colour of the lower one.
  const rings = [
    [0.45, 0, '#ff6a13'],
    [0.3, 0.42, '#ffffff'],
    [0.2, 0.72, '#ff6a13'],
    [0.04, 1.1, '#ff6a13'],
  ] as const;
  for (let k = 0; k + 1 < rings.length; k++) {
    const [[r0, y0, colour], [r1, y1]] = [rings[k], rings[k + 1]];
    const look = tone(colour, 0.25);
    for (let i = 0; i < 10; i++) {
      // A corner at a tenth of a turn for each step of `a`; step 10 falls on step 0 again, which
      // closes the cone. The normal leans a little upward, as the side slopes.
      const at = (a: number, r: number, y: number) => {
        const [c, s] = [Math.cos((a * Math.PI) / 5), Math.sin((a * Math.PI) / 5)];
        return skin.corner([r * c, y, r * s], [c, 0.35, s], WHITE_SPOT, 0, look);
      };
      // Lower, upper, next upper, next lower: in this order both triangles face outward.
      const [a, b, c, d] = [at(i, r0, y0), at(i, r1, y1), at(i + 1, r1, y1), at(i + 1, r0, y0)];
      skin.triangle(a, b, c);
      skin.triangle(a, c, d);
    }
  }
  skin.box(HERE, [0, 0.03, 0], [0.5, 0.04, 0.5], tone('#1f2937'), WHITE_SPOT);
  const o = new THREE.InstancedMesh(skin.geometry(), roadMaterials(true).paint, cones.length);
  const homes = cones.map(({ d, lat }) =>
    frameOf(roadPlace(race.path, d)).multiply(new THREE.Matrix4().makeTranslation(lat, 0, 0)),
  );
  homes.forEach((m, k) => {
    o.setMatrixAt(k, m);
  });
  o.castShadow = true;
  // Cones fly far from where they stood, and bounds taken from their homes would make the whole
  // set vanish while one is still in the picture.
  o.frustumCulled = false;
  groep.add(o);
  const off = new THREE.Matrix4();
  const tip = new THREE.Matrix4();
  // Whether each cone was in flight in the previous picture, so that its landing is noticed.
  const flying = cones.map(() => false);
  decorAnim.push(function knockedCones() {
    for (let k = 0; k < cones.length; k++) {
      const { weg } = cones[k];
      // A cone that was not hit counts as one whose flight is over.
      const t = weg ? race.raceTime - weg.t : CONE_FLIGHT;
      const flies = weg !== null && t < CONE_FLIGHT;
      // A standing cone is left alone. One whose flight has just ended still passes once, and the
      // next lines put it back on its home.
      if (!flies && !flying[k]) continue;
      flying[k] = flies;
      o.setMatrixAt(k, homes[k]);
      if (flies) {
        const [z, y, x] = weg.v;
        // Speed times time along the road's axes, with the fall taken off the height: an upward
        // speed of 6 gives 6 - 4.9 = 1.1 m after one second.
        off.makeTranslation(x * t, y * t - (GRAVITY * t * t) / 2, 6 * z * t);
        // Read from right to left: the cone tumbles about its own foot, then moves along its
        // flight, and then goes to its home on the road. Another order would make it swing around
        // a distant point.
        off.premultiply(homes[k]).multiply(tip.makeRotationX(12 * t));
        o.setMatrixAt(k, off);
      }
      o.instanceMatrix.needsUpdate = true;
    }
  });
}

/** Signs stand so far before the first of several obstacles (m). */
const SIGN = { before: 35, group: 80 };

/**
 * Puts a pair of signs, left and right, before each group of obstacles of any kind.
 */
function warningSigns(race: RaceState, groep: THREE.Object3D): void {
  const { obst } = runOf(race);
  const firsts: number[] = [];
  // Sorts a copy, since sorting works in place and the run's own list must keep its order. The
  // distance counts from the last obstacle that got signs: with obstacles at 100, 150, 190 and 260
  // the signs belong to 100 and 190.
  for (const { d } of [...obst].sort((a, b) => a.d - b.d))
    if (firsts.length === 0 || d - firsts[firsts.length - 1] >= SIGN.group) firsts.push(d);
  if (firsts.length === 0) return;
  const map = canvasTex(128, 128, (ctx) => {
    ctx.beginPath();
    ctx.moveTo(64, 10);
    ctx.lineTo(120, 112);
    ctx.lineTo(8, 112);
    ctx.closePath();
    ctx.fillStyle = '#facc15';
    ctx.fill();
    ctx.lineWidth = 8;
    ctx.lineJoin = 'round';
    ctx.strokeStyle = '#111';
    ctx.stroke();
    ctx.fillStyle = '#111';
    ctx.font = '900 70px Arial, sans-serif';
    ctx.textAlign = 'center';
    ctx.fillText('!', 64, 102);
  });
  // A plane faces ahead by itself, so it is turned half round to be readable for who drives up to
  // it. The alpha test cuts away the corners beside the triangle without any blending.
  const o = new THREE.InstancedMesh(
    new THREE.PlaneGeometry(2.6, 2.6).rotateY(Math.PI).translate(0, 2.6, 0),
    new THREE.MeshBasicMaterial({ map, alphaTest: 0.5, side: THREE.DoubleSide }),
    2 * firsts.length,
  );
  const skin = new Skin();
  firsts.forEach((d, k) => {
    const q = roadPlace(race.path, d - SIGN.before);
    // Two instances for each group: 2k on the driver's left and 2k + 1 on his right.
    for (const [nr, side] of [1, -1].entries()) {
      const lat = side * (DECK_HALF + 1.2);
      const place = new THREE.Matrix4().makeTranslation(lat, 0, 0);
      o.setMatrixAt(2 * k + nr, frameOf(q).multiply(place));
      // The post stands 0.08 m further along the road with a half depth of 0.07, so it stays just
      // behind the picture.
      skin.box(q, [lat, 0.6, 0.08], [0.07, 0.9, 0.07], STEEL, WHITE_SPOT);
      bracket(skin, q, lat);
    }
  });
  o.computeBoundingSphere();
  groep.add(o, new THREE.Mesh(skin.geometry(), roadMaterials(true).paint));
}

/**
 * Blocks, cones and signs look after themselves. The other kinds are split here into a fixed part,
 * merged into one mesh for all, and a moving part with its own object.
 */
export function showObstacles(race: RaceState, groep: THREE.Object3D): void {
  showBlocks(race, groep);
  showCones(race, groep);
  warningSigns(race, groep);
  const run = runOf(race);
  const paint = roadMaterials(true).paint;
  const still = new Skin();
  const moving: [StuntObstacle, THREE.Mesh][] = [];
  for (const o of run.obst) {
    if (o.soort === 'blok' || o.soort === 'kegel') continue;
    const q = roadPlace(race.path, o.d);
    standingPart(still, q, o);
    const place = new THREE.Group();
    // The group carries the place and direction on the road, so the part inside it can be moved
    // with plain road coordinates: x across, y up, z ahead.
    place.applyMatrix4(frameOf(q));
    const part = new THREE.Mesh(movingPart(o).geometry(), paint);
    if (o.soort === 'hamer') part.position.y = HAMMER.height;
    part.castShadow = true;
    place.add(part);
    groep.add(place);
    moving.push([o, part]);
  }
  // Each obstacle that gets a standing part also gets a moving one, so without moving parts there
  // is no frame to show either.
  if (moving.length === 0) return;
  const frame = new THREE.Mesh(still.geometry(), paint);
  frame.castShadow = true;
  groep.add(frame);
  decorAnim.push(function obstacles() {
    // By the clock of the race: what is seen is what is hit.
    stuntObstTijd(run, race.raceTime);
    // The hammer swings about the road's direction, the wall slides across it, and the beam turns
    // about the upright axis with its angle negated.
    for (const [o, part] of moving) {
      if (o.soort === 'hamer') part.rotation.z = o.hoek;
      else if (o.soort === 'schuifmuur') part.position.x = o.lat;
      else part.rotation.y = -o.hoek;
    }
  });
}
