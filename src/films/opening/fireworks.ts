/** The fireworks over the opening film's title: rockets, bursts, their smoke and the light they throw. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { zachteGloed } from '../../core/shapes/canvas';
import { type Colour, rand, type SparkKind, Sparks } from '../sparks';
import { rate } from '../stageair';
import { Glows, mirrored } from './glows';
import type { FilmRocket } from './rockets';

/**
 * A rocket's `colour` is a whole number from 0 to 6 and picks its place here, so seven are needed.
 * A burst's second tint lies two places on and wraps: 6 goes with 1.
 */
const PALET: readonly Colour[] = [
  [1, 0.45, 0.08],
  [1, 0.82, 0.3],
  [1, 0.97, 0.9],
  [1, 0.25, 0.55],
  [0.35, 0.75, 1],
  [0.45, 1, 0.5],
  [0.75, 0.45, 1],
];
const WILLOW: Colour = [1, 0.75, 0.35];
const EMBER: Colour = [0.9, 0.8, 0.6];
const TAIL: Colour = [1, 0.75, 0.4];

/** Stars at a time; a small device has fewer. */
const STARS = { low: 4200, full: 7000 };
const BANGS = 40;
const PUFFS = 90;

/**
 * `Clouds.step` counts `life` down and moves x and y in the object itself, so each `add` needs a
 * fresh one, with `life` equal to `most`.
 */
interface Cloud {
  x: number;
  y: number;
  z: number;
  /** seconds left, of how many */
  life: number;
  most: number;
  /** width at first, and by how much it grows (m, m/s) */
  size: number;
  grows: number;
  rises: number;
  colour: Colour;
}

/** Soft lights that come and go; the newest takes the oldest's place. */
class Clouds {
  private readonly list: Cloud[] = [];
  private next = 0;

  constructor(
    private readonly glows: Glows,
    private readonly count: number,
    private readonly shine: (c: Cloud) => number,
  ) {}

  /**
   * The counter runs on and wraps by remainder: with 40 places the 41st cloud lands on place 0,
   * which is also its sheet in `glows`. What lay there goes, even if still alight.
   */
  add(c: Cloud): void {
    this.list[this.next++ % this.count] = c;
  }

  step(dt: number): void {
    for (let k = 0; k < this.list.length; k++) {
      const c = this.list[k];
      c.life -= dt;
      if (c.life <= 0) {
        // A dead cloud keeps its place in the list, so its sheet has to shrink to nothing or its
        // last picture would stay.
        this.glows.place(k, 0, -99, 0, 0);
        continue;
      }
      c.y += c.rises * dt;
      c.x += 0.8 * c.rises * dt;
      this.glows.place(k, c.x, c.y, c.z, c.size + c.grows * (c.most - c.life));
      const light = this.shine(c);
      this.glows.light(k, c.colour[0] * light, c.colour[1] * light, c.colour[2] * light);
    }
  }
}

export interface Fireworks {
  /** sparks over the road: from where, how many, how fast (m/s), and how steeply */
  spray: (at: THREE.Vector3, n: number, speed: number, colour: Colour, up?: number) => void;
  /** a puff of smoke over the road */
  smoke: (x: number, y: number, z: number, colour: Colour) => void;
  /** film time and time since the last picture (s); `since` is when that was (film seconds) */
  step: (t: number, dt: number, since: number) => void;
}

export function makeFireworks(scene: THREE.Scene, rockets: readonly FilmRocket[]): Fireworks {
  const stars = new Sparks(scene, kwaliteit() === 'laag' ? STARS.low : STARS.full, 1.15);
  const sparks = new Sparks(scene, 600, 0.22);
  // Fog as thick as the street's would leave about 6 % of a light 200 m from the camera, so it is
  // off here.
  const far = { fog: false, map: zachteGloed() };
  const flashGlow = new Glows(scene, 1, far);
  const bangGlows = new Glows(scene, BANGS, far);
  const smokeGlows = new Glows(scene, PUFFS, far);
  flashGlow.place(0, 0, 30, -120, 420, 200);
  flashGlow.light(0, 0, 0, 0);
  const bangs = new Clouds(bangGlows, BANGS, (c) => 0.32 * (c.life / c.most) ** 2);
  // A puff comes quickly and goes slowly: one of 3.5 s is brightest after 0.3 s, where the rising
  // 3 × age meets the falling share of life left.
  const smoke = new Clouds(
    smokeGlows,
    PUFFS,
    (c) => 0.045 * Math.min(1, c.life / c.most, 3 * (c.most - c.life)),
  );
  let flash = 0;
  let flashColour: Colour = PALET[0];
  const tails = rockets.map(() => rate(60));

  const burst = ({ x, y, z, big, colour, kind }: FilmRocket): void => {
    const [one, two] = [PALET[colour], PALET[(colour + 2) % PALET.length]];
    const willow = kind === 'willow';
    // The random height `u` and the circle that belongs to it spread the stars evenly over a ball:
    // at v = 30, u = 0.6 gives 18 up and 24 sideways. A ring keeps 15 % of the rise, here 2.7, so
    // it becomes a flat disc.
    const throwStar = (v: number, tint: Colour, long: number, how: SparkKind): void => {
      const a = 2 * Math.PI * Math.random();
      const u = rand(-1, 1);
      const flat = v * Math.sqrt(1 - u * u);
      const up = u * v * (kind === 'ring' ? 0.15 : 1);
      stars.add(x, y, z, flat * Math.cos(a), up, flat * Math.sin(a), long, tint, how);
    };
    for (let i = 0; i < (big ? 420 : 240); i++) {
      const how = willow ? 'weeping' : i % 5 ? 'star' : 'twinkle';
      const tint = willow ? WILLOW : i % 3 ? one : two;
      throwStar((big ? 31 : 23) * rand(0.88, 1.12), tint, willow ? 2.6 : rand(1.5, 2.1), how);
    }
    for (let i = 0; i < (big ? 24 : 12); i++)
      throwStar(rand(6, 10), EMBER, rand(2, 2.6), 'twinkle');
    // The stronger light wins, so a small burst does not dim a big one still glowing; the colour
    // goes to the newest.
    flash = Math.max(flash, big ? 0.5 : 0.3);
    flashColour = one;
    const most = big ? 0.9 : 0.6;
    bangs.add({ x, y, z, life: most, most, size: 34, grows: 0, rises: 0, colour: one });
    for (let k = 0; k < 4; k++)
      smoke.add({
        x: x + rand(-4, 4),
        y: y + rand(-3, 3),
        z: z + rand(-3, 3),
        life: 3.5,
        most: 3.5,
        size: 12,
        grows: 2.5,
        rises: 0.6,
        colour: one,
      });
  };

  for (const glows of [flashGlow, bangGlows]) mirrored(glows.mesh);
  // Dots with a colour each go into the road's mirror; the night sky's share one colour and stay
  // out. This finds just what is in the scene by now, so both `Sparks` have to be made first.
  scene.traverse((o) => {
    if (o instanceof THREE.Points && o.geometry.attributes.color) mirrored(o);
  });
  return {
    spray: (at, n, speed, colour, up = 1) => {
      for (let k = 0; k < n; k++) {
        const a = 2 * Math.PI * Math.random();
        const e = 1.2 * rand(-0.2, 0.8);
        const v = speed * rand(0.4, 1.2);
        const flat = v * Math.cos(e);
        // Angles below the ground are folded upwards, and the extra 2 m/s lift a spark even when
        // `up` is 0.
        const rise = Math.abs(Math.sin(e)) * v * up + 2;
        const [vx, vz] = [flat * Math.cos(a), flat * Math.sin(a)];
        sparks.add(at.x, at.y, at.z, vx, rise, vz, rand(0.6, 1.5), colour, 'scrape');
      }
    },
    smoke: (x, y, z, colour) =>
      smoke.add({ x, y, z, life: 2.6, most: 2.6, size: 0.8, grows: 1.6, rises: 0.35, colour }),
    step: (t, dt, since) => {
      rockets.forEach((r, k) => {
        if (t >= r.start && t < r.bang) {
          const u = (t - r.start) / (r.bang - r.start);
          const y = r.y * (1 - (1 - u) ** 2);
          for (let n = tails[k](dt); n > 0; n--) {
            const [vx, vz] = [rand(-0.3, 0.3), rand(-0.3, 0.3)];
            stars.add(r.x * (0.9 + 0.1 * u), y, r.z, vx, rand(-4, -2), vz, 0.45, TAIL, 'trail');
          }
        }
        // As long as `since` is the `t` of the step before, a bang falls into exactly one step,
        // however long that step is.
        if (since < r.bang && r.bang <= t) burst(r);
      });
      flash = Math.max(0, flash - 2.2 * dt);
      const light = 0.35 * flash;
      flashGlow.light(0, flashColour[0] * light, flashColour[1] * light, flashColour[2] * light);
      stars.step(dt);
      sparks.step(dt);
      bangs.step(dt);
      smoke.step(dt);
    },
  };
}
