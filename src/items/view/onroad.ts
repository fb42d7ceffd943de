/** What stands, lies and flies along the road: boxes, coins, pads, drops and rockets. */
import * as THREE from 'three';
import { clamp, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import type {
  DroppedItem,
  ItemBox,
  RaceState,
  Rocket,
  TrackItem,
  TrackPlace,
  TrackSpot,
} from '../../race/model/types';
import { itWp, newSpot } from '../along';
import { gkKansNu } from '../devil/chance';
import { pictureNr } from './atlas';
import { drawFlame } from './flames';
import { itDeeltje, random } from './particles';
import { addSprite, type SpriteBatch } from './sprites';
import type { ItemStage } from './stage';

/** Small things further away than this aren't drawn (m). */
const SIGHT = 260;

/**
 * Middle of a floating box above the road before it bobs (m).
 */
const BOX_HEIGHT = 1.1;
/**
 * A box that comes back grows from this size, so much a second, and on to a larger one while there is
 * a chance at the devil in it.
 */
const BACK = { size: 0.2, growth: 3, chance: 1.8 };

const GLOW = pictureNr('gloed');
const QUESTION = pictureNr('vraag');
const SMOKE = [pictureNr('rook'), pictureNr('rook2'), pictureNr('rook3')];

/**
 * Keyed by the object itself: d and lat are read once, so a place that changed them later would
 * still be drawn at its old point.
 */
const spots = new WeakMap<TrackPlace, TrackSpot>();

/** The point on the road of something that stays where it is. */
function spotOf(race: RaceState, place: TrackPlace): TrackSpot {
  let spot = spots.get(place);
  if (!spot) spots.set(place, (spot = itWp(race, place.d, place.lat, 0)));
  return spot;
}

/**
 * Scratch objects, reused to spare memory in every frame. frameOf fills frame, which within and
 * drawCloud read; the next call overwrites it.
 */
const frame = new THREE.Matrix4();
const local = new THREE.Matrix4();
const out = new THREE.Matrix4();
const x = new THREE.Vector3();
const y = new THREE.Vector3();
const z = new THREE.Vector3();
const turn = new THREE.Quaternion();
const angles = new THREE.Euler();
const size = new THREE.Vector3();
const place = new THREE.Vector3();
const colour = new THREE.Color();
const white = new THREE.Color(0xffffff);

/** The frame of a point of the track: z is forward, y up. */
function frameOf({ p, vooruit, op }: TrackSpot): THREE.Matrix4 {
  y.fromArray(op);
  z.fromArray(vooruit);
  // Up across forward gives the side: (0, 1, 0) and (0, 0, 1) make (1, 0, 0), a right-handed frame
  // without mirroring.
  x.crossVectors(y, z);
  return frame.makeBasis(x, y, z).setPosition(p[0], p[1], p[2]);
}

/** Something within that frame. */
function within(
  up: number,
  rx: number,
  ry: number,
  rz: number,
  sx: number,
  sy = sx,
  sz = sx,
): THREE.Matrix4 {
  // Size first, then turn, then height, and the road's frame last, so up counts along the road's
  // own up. frameOf must have run for the same spot. The result is the shared out matrix and holds
  // only until the next call.
  local.compose(
    place.set(0, up, 0),
    turn.setFromEuler(angles.set(rx, ry, rz)),
    size.set(sx, sy, sz),
  );
  return out.multiplyMatrices(frame, local);
}

/**
 * Measured flat and in squares, so height doesn't count and no root is needed.
 */
const visible = ({ p }: TrackSpot, eye: THREE.Vector3): boolean =>
  (p[0] - eye.x) ** 2 + (p[2] - eye.z) ** 2 < SIGHT * SIGHT;

/** A picture that floats so high above a point of the road. */
function hover(
  sprites: SpriteBatch,
  { p, op }: TrackSpot,
  picture: number,
  h: number,
  s: number,
  c: THREE.Color,
  o: number,
  light: number,
): void {
  addSprite(
    sprites,
    picture,
    p[0] + op[0] * h,
    p[1] + op[1] * h,
    p[2] + op[2] * h,
    s,
    s,
    0,
    c,
    o,
    light,
  );
}

/**
 * The size each box had in the last frame; one that isn't in here yet starts at full size.
 */
const growth = new WeakMap<ItemBox, number>();

function drawBox(
  race: RaceState,
  { copies, sprites }: ItemStage,
  box: ItemBox,
  eye: THREE.Vector3,
  t: number,
  dt: number,
  goal: number,
): void {
  // While a box is away its size is held at the small start, so it grows from there once it is
  // back.
  if (box.weg > 0) {
    growth.set(box, BACK.size);
    return;
  }
  const was = growth.get(box) ?? 1;
  // The size moves towards the goal by at most 3 a second, up or down: from 0.2 to 1 takes about
  // 0.27 s, to 1.8 about 0.53 s. With a dt of 0 it stands still.
  const grown = was + clamp(goal - was, -BACK.growth * dt, BACK.growth * dt);
  // Stored before the test of sight, so boxes out of view grow as well.
  growth.set(box, grown);
  const spot = spotOf(race, box);
  if (!visible(spot, eye)) return;
  frameOf(spot);
  // Adding lat to the phase keeps boxes beside each other from moving in step.
  const up = BOX_HEIGHT + 0.18 * Math.sin(2.6 * t + box.lat);
  const yaw = 1.4 * t + box.lat;
  // A box without a colour of its own runs through the rainbow. The second remainder lifts
  // negative values into 0 to 1: at t = 0 and lat = -4, -0.4 becomes 0.6.
  if (box.kleur === undefined) colour.setHSL((((0.35 * t + 0.1 * box.lat) % 1) + 1) % 1, 0.9, 0.6);
  else colour.set(box.kleur);
  const whole = within(up, 0, yaw, 0, grown);
  // Both must take the matrix before the next within, which writes the core's pose into the same
  // object.
  copies.glas.add(whole, colour);
  copies.randen.add(whole, colour);
  copies.binnen.add(
    within(up, 2.1 * t, yaw, 1.3 * t, grown),
    box.kleur === undefined ? white : colour,
  );
  // The question mark bobs on a rhythm of its own, so it seems to float loose in the box.
  const mark = up + 0.06 * Math.sin(3 * t + box.d);
  const breath = grown * (1.05 + 0.07 * Math.sin(5 * t + box.lat));
  hover(sprites, spot, GLOW, up, 3.6 * grown, colour, 0.42, 1);
  hover(sprites, spot, QUESTION, mark, breath, white, 1, 0.35);
}

function drawTrackItem(
  race: RaceState,
  { copies, sprites }: ItemStage,
  item: TrackItem,
  lap: number,
  eye: THREE.Vector3,
  t: number,
): void {
  const spot = spotOf(race, item);
  if (!visible(spot, eye)) return;
  // genomen is compared with the lap of the first car, so something taken in lap 2 shows again
  // when that car is in lap 3.
  const taken = item.genomen === lap;
  frameOf(spot);
  // Pads are settled before the test of taken, so they stay in view after use.
  if (item.soort === 'pad') {
    copies.pad.add(within(0.05, 0, Math.PI, 0, 3.2, 1, 6));
  } else if (taken) {
    return;
  } else if (item.soort === 'munt') {
    const spin = 3 * t + 0.3 * item.d;
    copies.munt.add(within(1.05 + 0.12 * Math.sin(3 * t + item.d), 0, spin, 0, 1));
  } else {
    copies.box.add(within(1.4 + 0.25 * Math.sin(2.2 * t + item.d), 0.9 * t, 1.3 * t, 0, 1));
    const { p } = spot;
    addSprite(sprites, GLOW, p[0], p[1] + 1.4, p[2], 5, 5, 0, colour.set(0xf472d0), 0.4, 1);
  }
}

/** One billow of a smoke curtain: where it drifts to, and how it looks there. */
interface Billow {
  x: number;
  y: number;
  z: number;
  size: number;
  vx: number;
  vz: number;
  turn: number;
  spin: number;
  phase: number;
  colour: THREE.Color;
}
/**
 * A cloud is made up once for each drop and kept, or its billows would jump about from frame to
 * frame.
 */
const clouds = new WeakMap<DroppedItem, Billow[]>();
const DARK = new THREE.Color(0x8e949c);
const PALE = new THREE.Color(0xf1f3f5);

function billows(o: DroppedItem): Billow[] {
  // The seed comes from the drop, so the same toeval gives the same cloud. The order of the calls
  // to r matters: one more in between changes all that follow.
  const r = rng(Math.floor(o.toeval * 1e6));
  return Array.from({ length: 24 }, () => {
    // Higher billows are smaller and paler; the palest tone is reached at a high of about 0.83.
    const high = r();
    const a = 2 * Math.PI * r();
    // The root spreads the billows evenly over the disc; without it they would crowd in the
    // middle.
    const far = 5.2 * Math.sqrt(r());
    return {
      x: 1.25 * far * Math.cos(a),
      y: 0.6 + 4.2 * high,
      z: 0.9 * far * Math.sin(a),
      size: (6 + 5 * r()) * (1.15 - 0.35 * high),
      vx: 0.35 * Math.cos(a),
      vz: 0.25 * Math.sin(a),
      turn: 7 * r(),
      spin: 0.25 * (r() - 0.5),
      phase: 6 * r(),
      colour: DARK.clone().lerp(PALE, Math.min(1, 1.2 * high)),
    };
  });
}

/** The curtain billows up, drifts and thins out. */
function drawCloud(race: RaceState, { sprites }: ItemStage, o: DroppedItem): void {
  let cloud = clouds.get(o);
  if (!cloud) clouds.set(o, (cloud = billows(o)));
  const age = o.leeftijd;
  // It fades in over the first 0.35 s, and thins out once o.t falls below 1.6: at 0.4 a quarter is
  // left.
  const fade = Math.min(1, age / 0.35) * Math.min(1, o.t / 1.6);
  // Fast at first and then slower: after 0.45 s, half of the 0.9, it is already at 0.875.
  const grown = 1 - (1 - Math.min(1, age / 0.9)) ** 3;
  const spread = 0.35 + 0.65 * grown;
  frameOf(spotOf(race, o));
  cloud.forEach((b, k) => {
    // The point is worked out within the road's frame and then carried into the world, so it
    // depends on the frameOf just before the loop.
    place
      .set(
        b.x * spread + b.vx * age,
        0.8 + (b.y - 0.8) * grown + 0.12 * age + 0.15 * Math.sin(0.7 * age + b.phase),
        b.z * spread + b.vz * age,
      )
      .applyMatrix4(frame);
    const s = b.size * (0.3 + 0.7 * grown) * (1 + 0.035 * age);
    addSprite(
      sprites,
      SMOKE[k % SMOKE.length],
      place.x,
      place.y,
      place.z,
      s,
      s,
      b.turn + b.spin * age,
      b.colour,
      0.82 * fade,
      0,
    );
  });
}

function drawDrop(race: RaceState, stage: ItemStage, o: DroppedItem): void {
  if (o.soort === 'rook') {
    drawCloud(race, stage, o);
    return;
  }
  frameOf(spotOf(race, o));
  // Below 0.6 on o.t this falls from 1 to 0; the mat shrinks with it, while the oil keeps its size
  // and passes it on to its copy.
  const gone = Math.min(1, o.t / 0.6);
  if (o.soort === 'spijker') {
    // It falls flat out of the car.
    const fallen = Math.min(1, o.leeftijd / 0.18);
    // After 0.09 s it is half grown and 0.37 high; after 0.18 s it lies at 0.02. The lower bound
    // keeps the scale from reaching 0, which would leave a matrix without an inverse.
    stage.copies.mat.add(within(0.02 + 0.7 * (1 - fallen), 0, 0, 0, Math.max(0.01, fallen * gone)));
    return;
  }
  // The puddle spreads from a quarter of its size within 0.45 s, quickly at first: with a toeval
  // of 0.5 from 1.3 to 5.2. toeval also turns it, so that puddles differ.
  const u = Math.min(1, o.leeftijd / 0.45);
  const s = (4.8 + 0.8 * o.toeval) * (0.25 + 0.75 * (1 - (1 - u) ** 3));
  stage.copies.olie.add(within(0.05, 0, 7 * o.toeval, 0, s, 1, s), white, 1, gone);
}

/** Seconds between two puffs of a rocket's trail. */
const TRAIL = 0.035;
/**
 * Seconds each rocket still has to wait for its next puff.
 */
const trails = new WeakMap<Rocket, number>();
/**
 * Filled by drawRocket for the rocket at hand and read again by leaveTrail, which therefore has to
 * run before the next rocket is placed.
 */
const spot = newSpot();
const flameColour = new THREE.Color(0xff7a1a);
const exhaustGlow = new THREE.Color(0xff9a3d);

function leaveTrail(r: Rocket, p: Vec3, dt: number): void {
  let wait = (trails.get(r) ?? 0) - dt;
  // A long frame makes up for several puffs: with no wait left and a dt of 0.1 there are three,
  // and 0.005 s remains. Four is the limit.
  for (let k = 0; k < 4 && wait <= 0; k++) {
    wait += TRAIL;
    // Each puff falls at a random distance behind the rocket that grows with r.v * dt, so a fast
    // one leaves a closed trail and not separate clumps.
    itRookje([
      p[0] - spot.vooruit[0] * r.ri * random(0.8, 1 + r.v * dt),
      p[1],
      p[2] - spot.vooruit[2] * r.ri * random(0.8, 1 + r.v * dt),
    ]);
  }
  // Limits the arrears to one interval, so a stall isn't followed by a long burst of puffs.
  trails.set(r, Math.max(wait, -TRAIL));
}

/** One puff of a rocket's thick trail, now and then with a spark. */
function itRookje(p: Vec3): void {
  itDeeltje('rook', p, 0xf1f5f9, {
    life: 2.2,
    s0: 0.6,
    s1: 4.4,
    o: 0.7,
    v: [0, 0.5, 0],
    spin: random(-1, 1),
    dark: true,
  });
  if (Math.random() < 0.45)
    itDeeltje('gloed', p, 0xffa040, {
      life: 0.25,
      s0: 0.9,
      s1: 0.2,
      v: [random(-1.5, 1.5), random(-1.5, 1.5), random(-1.5, 1.5)],
    });
}

function drawRocket(race: RaceState, stage: ItemStage, r: Rocket, dt: number): void {
  // A rocket moves, so its point is worked out anew in each frame and not kept as in spotOf.
  itWp(race, r.d, r.lat, r.hoogte, spot);
  frameOf(spot);
  const roll = 5 * r.t;
  // The nose tilts by the slope in duik, a rocket with r.ri not above 0 is turned half round, and
  // the roll makes it spin about its length.
  const pose = within(0, Math.atan(r.duik), r.ri > 0 ? 0 : Math.PI, roll, 1.15);
  stage.copies[r.soort === 'raket' ? 'raket' : 'raketBlauw'].add(pose);
  const { p } = spot;
  // pose is the shared out matrix, still valid here because nothing has called within since. The
  // random factor makes the flame flicker between 1.125 and 1.875.
  drawFlame(stage, pose, 0, 0, -0.8, 0.17, 1.5 * random(0.75, 1.25), flameColour);
  addSprite(
    stage.sprites,
    GLOW,
    p[0] - spot.vooruit[0] * r.ri,
    p[1],
    p[2] - spot.vooruit[2] * r.ri,
    2.6,
    2.6,
    0,
    exhaustGlow,
    0.95,
    1,
  );
  leaveTrail(r, p, dt);
}

/** Draws everything along the road; t is the clock of what turns and bobs (s). */
export function drawOnRoad(
  race: RaceState,
  stage: ItemStage,
  eye: THREE.Vector3,
  t: number,
  dt: number,
): void {
  const { items, _items, path, cars } = race;
  if (_items) {
    // The remainder keeps the offset between -1 and 0, so it doesn't grow with the clock; a whole
    // step of a repeating texture isn't seen.
    stage.padTex.offset.y = -(1.4 * t) % 1;
    // A distance below 0 counts as lap 0 and not as -1. On a track of 1000 a distance of 2300
    // gives lap 2.
    const lap = Math.floor(Math.max(0, cars[0].distance) / path.totalLength);
    for (const item of _items) drawTrackItem(race, stage, item, lap, eye, t);
  }
  // The two kinds are independent: the fixed items above are drawn even in a race without boxes,
  // drops and rockets.
  if (!items) return;
  // One goal for all boxes, so they swell and shrink together when the chance comes and goes.
  const goal = gkKansNu(race) ? BACK.chance : 1;
  for (const box of items.boxen) drawBox(race, stage, box, eye, t, dt, goal);
  for (const o of items.obj) drawDrop(race, stage, o);
  for (const r of items.raketten) drawRocket(race, stage, r, dt);
}
