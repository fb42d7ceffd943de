/** What happens in the opening film, and when: everything follows the film's time. */
import * as THREE from 'three';
import { clamp, smooth01 } from '../../core/base/math';
import type { Colour } from '../sparks';
import { rate } from '../stageair';
import type { Cast, HeroCar, PassingCar } from './cast';
import type { Fireworks } from './fireworks';
import type { OpeningTitle } from './title';

/** Film seconds. */
export const DUUR = 12.9;
const BOOST = 4.6;
const CUTS = [3.4, 5.6, 10] as const;
const HERO = { from: 3.4, until: 6.2, lane: 0.6 };
const FADES = 11.9;

/** The cars' speeds (m/s): toward the camera, and away under the title. */
const SPEED = { first: 52, second: 95 };
/** When the first car passes z = -7, and when the second run begins (s). */
const PASSES = 2.75;
const SECOND = { waits: 7.5, starts: 7.9 };
/** From here on the night hides them (m along the road). */
const GONE = -210;

/** The words that throw sparks: when, from where on the board, how many, how fast, how steeply. */
const IMPACTS: readonly {
  at: number;
  x: number;
  y: number;
  n: number;
  speed: number;
  up: number;
  colour: Colour;
}[] = [
  { at: 6.1, x: -1.6, y: 0.7, n: 120, speed: 7, up: 1.2, colour: [1, 0.5, 0.15] },
  { at: 7, x: 6.4, y: 0.55, n: 260, speed: 11, up: 1.4, colour: [1, 0.75, 0.35] },
  { at: 10.4, x: 0, y: -2, n: 160, speed: 8, up: 1.1, colour: [1, 0.6, 0.2] },
];

/** White light over the whole picture: when, how strong, how fast it goes (1/s). */
const FLASHES = [
  [6.1, 0.7, 12],
  [7, 0.95, 9],
  [10.4, 0.5, 10],
] as const;
/** The camera shakes: when, how far (m), for how long (s). */
const SHAKES = [
  [6.1, 0.12, 0.3],
  [7, 0.22, 0.4],
  [10.4, 0.1, 0.3],
] as const;

const WHITE = new THREE.Color('#ffe8d0');
const ORANGE = new THREE.Color('#ffa048');
const BLACK = new THREE.Color('#05070b');

export interface Stage {
  scene: THREE.Scene;
  camera: THREE.PerspectiveCamera;
  cast: Cast;
  title: OpeningTitle;
  fireworks: Fireworks;
  /** the light over the whole picture */
  flash: THREE.MeshBasicMaterial;
}

export interface Direction {
  /** what the camera looks at */
  kijk: THREE.Vector3;
  /** brings everything to a film time; `dt` is what passed since the last picture (s) */
  regie: (t: number, dt: number) => void;
  /** what happened before this time isn't caught up on (film seconds) */
  from: (t: number) => void;
}

/** Two rings of light that run out from the boost, one along the road and one upright. */
function shockRings(scene: THREE.Scene): (since: number, z: number) => void {
  const ring = (inner: number, colour: string) => {
    const material = new THREE.MeshBasicMaterial({
      color: colour,
      transparent: true,
      opacity: 0,
      blending: THREE.AdditiveBlending,
      side: THREE.DoubleSide,
      depthWrite: false,
    });
    const mesh = new THREE.Mesh(new THREE.RingGeometry(inner, 1, 96), material);
    scene.add(mesh);
    return mesh;
  };
  const flat = ring(0.8, '#ffa040');
  flat.rotation.x = -Math.PI / 2;
  const upright = ring(0.96, '#bfe3ff');
  return (since, z) => {
    const on = since > 0 && since < 1;
    flat.visible = on;
    upright.visible = on && since < 0.6;
    if (!on) return;
    flat.position.set(HERO.lane, 0.06, z);
    upright.position.set(HERO.lane, 0.6, z);
    flat.scale.setScalar(1 + 26 * since);
    upright.scale.setScalar(1 + 18 * since);
    flat.material.opacity = 0.9 * (1 - since);
    upright.material.opacity = Math.max(0, 0.5 * (1 - since / 0.6));
  };
}

const ease = (x: number): number => smooth01(0, 1, x);

/** Where the hero stands (m along the road). */
const heroZ = (t: number): number => {
  const since = t - BOOST;
  return since < 0
    ? -18.5 - 1.2 * Math.max(0, t - HERO.from)
    : -19.9 - 35 * since * since - 6 * since;
};
/** Its exhausts end so far behind its middle (m). */
const BEHIND = 2.7;

export function makeDirection(stage: Stage): Direction {
  const { scene, camera, cast, title, fireworks, flash } = stage;
  const kijk = new THREE.Vector3(0, 0.9, -18);
  const point = new THREE.Vector3();
  const [eyeA, eyeB, atA, atB] = Array.from({ length: 4 }, () => new THREE.Vector3());
  const rings = shockRings(scene);
  const puffs = rate(13);
  let vorigT = 0;
  const gebeurt = (t: number, when: number): boolean => vorigT < when && when <= t;

  const passing = (car: PassingCar, i: number, t: number, dt: number): void => {
    const { group, lane, delay } = car;
    const second = t > SECOND.waits;
    const late = t - PASSES - delay;
    const z = second
      ? 30 - SPEED.second * Math.max(0, t - SECOND.starts - 0.6 * delay)
      : -7 + SPEED.first * late;
    group.visible = second ? z > GONE : t < 3.6;
    group.position.set(lane + 0.15 * Math.sin(1.3 * t + i), 0, z);
    group.rotation.y = second ? Math.PI : 0;
    // From afar one sees only glare.
    const away = Math.abs(z - camera.position.z);
    const glare = Math.min(6, 1.3 + 0.04 * away) * (0.92 + 0.08 * Math.sin(37 * t + i));
    car.glare(second ? 1.3 : glare);
    car.roll((second ? SPEED.second : SPEED.first) * dt);
    // It scrapes over the road right beside the camera.
    if (gebeurt(t, PASSES + delay + 0.04))
      fireworks.spray(point.set(lane, 0.12, -5), 90, 6, [1, 0.62, 0.22], 0.4);
  };

  const hero = ({ group, roll, flames }: HeroCar, t: number, dt: number): void => {
    group.visible = t > HERO.from && t < HERO.until;
    const since = t - BOOST;
    const z = heroZ(t);
    rings(since, heroZ(BOOST) + BEHIND);
    if (gebeurt(t, BOOST)) {
      const behind = heroZ(BOOST) + BEHIND;
      fireworks.spray(point.set(HERO.lane, 0.55, behind), 220, 9, [1, 0.55, 0.15]);
      fireworks.spray(point.set(HERO.lane, 0.3, behind), 80, 5, [0.6, 0.85, 1]);
    }
    if (!group.visible) return;
    group.position.set(HERO.lane, 0, z);
    if (since < 0) {
      roll(1.2 * dt);
      flames(0.45 + 0.2 * Math.sin(40 * t), 0.9, 40 * t);
      for (let n = puffs(dt); n > 0; n--) {
        const x = HERO.lane + 2.4 * (Math.random() - 0.5);
        const y = 0.3 + 0.4 * Math.random();
        fireworks.smoke(x, y, z + BEHIND + 0.8 * Math.random(), [0.4, 0.38, 0.44]);
      }
    } else {
      roll((20 + 140 * since) * dt);
      flames(Math.max(0, 1.2 - 0.5 * since), 2, 70 * t);
    }
  };

  /** From one place and one aim to another, a share p of the way. */
  const move = (p: number): void => {
    camera.position.lerpVectors(eyeA, eyeB, p);
    kijk.lerpVectors(atA, atB, p);
  };

  const film = (t: number): void => {
    let shake = 0;
    if (t < CUTS[0]) {
      let near = Number.POSITIVE_INFINITY;
      for (const { group } of cast.passing)
        if (Math.abs(group.position.z) < Math.abs(near)) near = group.position.z;
      eyeA.set(9.2, 0.85, -8);
      eyeB.set(8.6, 1.1, 3);
      atA.set(0, 0.9, Math.min(-8, near - 10));
      atB.copy(atA);
      move(ease(t / CUTS[0]));
      shake = 0.08 * Math.max(0, 1 - Math.abs(near - camera.position.z) / 14);
    } else if (t < CUTS[1]) {
      const since = Math.max(0, t - BOOST);
      eyeA.set(3.2, 0.5, -12.5);
      eyeB.set(2.1, 0.7, -13.8);
      atA.set(0.4, 0.75, Math.max(t < HERO.until ? heroZ(t) : -20, -40));
      atB.copy(atA);
      move(ease((t - CUTS[0]) / 1.2));
      camera.position.z -= 2 * since;
      if (since > 0) shake = 0.3 * Math.exp(-3 * since);
    } else if (t < CUTS[2]) {
      eyeA.set(-5.5, 1.6, 10);
      eyeB.set(3.5, 3.6, -2);
      atA.set(-1.5, 4.6, -26);
      atB.set(1.2, 5.6, -26);
      move(ease((t - CUTS[1]) / (CUTS[2] - CUTS[1])));
    } else {
      eyeA.set(3.5, 3.6, -2);
      eyeB.set(0.6, 5.4, -9);
      atA.set(1.2, 5.6, -26);
      atB.set(0.6, 5.4, -26);
      move(ease((t - CUTS[2]) / (DUUR - CUTS[2])));
    }
    for (const [at, far, long] of SHAKES)
      if (t > at && t < at + long) shake = far * (1 - (t - at) / long);
    camera.position.x += shake * (Math.random() - 0.5);
    camera.position.y += shake * (Math.random() - 0.5);
    camera.lookAt(kijk);
  };

  const shine = (t: number): void => {
    let light = 0;
    flash.color.copy(WHITE);
    if (t > BOOST && t < BOOST + 1) {
      light = 0.95 * Math.exp(-6 * (t - BOOST));
      flash.color.copy(ORANGE);
    }
    for (const [at, strong, goes] of FLASHES)
      if (t > at) light = Math.max(light, strong * Math.exp(-goes * (t - at)));
    if (t > FADES) {
      light = Math.max(light, ease(t - FADES));
      flash.color.copy(BLACK);
    }
    flash.opacity = clamp(light, 0, 1);
  };

  return {
    kijk,
    from: (t) => {
      vorigT = t;
    },
    regie: (t, dt) => {
      cast.passing.forEach((car, i) => {
        passing(car, i, t, dt);
      });
      hero(cast.hero, t, dt);
      title.step(t);
      for (const { at, x, y, n, speed, up, colour } of IMPACTS)
        if (gebeurt(t, at)) fireworks.spray(title.onBoard(x, y, point), n, speed, colour, up);
      fireworks.step(t, dt, vorigT);
      film(t);
      shine(t);
      vorigT = t;
    },
  };
}
