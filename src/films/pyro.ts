/**
 * Everything that burns and bursts over the podium, in its frame, with what hangs in the air there.
 * Pools of fixed size; everything follows time, not pictures.
 */
import * as THREE from 'three';
import { zachteGloed } from '../core/shapes/canvas';
import type { FireworkSounds } from '../sound/fireworks';
import { PLEKKEN } from './podium';
import { type Colour, rand, type SparkKind, Sparks } from './sparks';
import { makeConfetti, makeSearchlights, makeSmoke, rate } from './stageair';

const WINPALET: readonly Colour[] = [
  [1, 0.5, 0.1],
  [1, 0.85, 0.3],
  [1, 1, 1],
  [1, 0.25, 0.6],
  [0.3, 0.75, 1],
  [0.4, 1, 0.5],
  [0.8, 0.45, 1],
];
const GOLD: Colour = [1, 0.72, 0.3];
const TRAIL: Colour = [1, 0.75, 0.4];

interface Rocket {
  x0: number;
  x: number;
  z: number;
  /** height at which it bursts (m), and the seconds that it has flown, of how many */
  apex: number;
  t: number;
  long: number;
  big: boolean;
}

/** Rockets, their bursts, and the light that these throw on the sky. */
class Rockets {
  private readonly flying: Rocket[] = [];
  private readonly sky = new THREE.Mesh(
    new THREE.PlaneGeometry(160, 70),
    new THREE.MeshBasicMaterial({
      map: zachteGloed(),
      transparent: true,
      opacity: 0,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
    }),
  );
  private flash = 0;

  constructor(
    parent: THREE.Object3D,
    private readonly sparks: Sparks,
    private readonly shine: number,
  ) {
    this.sky.position.set(0, 24, -30);
    parent.add(this.sky);
  }

  lanceer(big: boolean, sounds: FireworkSounds): void {
    const x = rand(-15, 15);
    const apex = (big ? 10.5 : 8) + 4.5 * Math.random() + 3;
    const [z, long] = [rand(-14, -6), rand(0.95, 1.25)];
    this.flying.push({ x0: 0.6 * x, x, z, apex, t: 0, long, big });
    sounds.fluit(x / 20);
  }

  step(dt: number, sounds: FireworkSounds): void {
    for (let k = this.flying.length - 1; k >= 0; k--) {
      const r = this.flying[k];
      r.t += dt;
      const u = Math.min(1, r.t / r.long);
      const y = r.apex * (1 - (1 - u) ** 2);
      const x = r.x0 + (r.x - r.x0) * u;
      this.sparks.add(x, y, r.z, rand(-0.3, 0.3), -1.5, rand(-0.3, 0.3), 0.5, TRAIL, 'trail');
      if (u < 1) continue;
      this.flying.splice(k, 1);
      this.knal(x, y, r.z, r.big);
      sounds.knal(r.big, x / 20);
    }
    this.flash = Math.max(0, this.flash - 2 * dt);
    this.sky.material.opacity = this.shine * this.flash;
  }

  private knal(x: number, y: number, z: number, big: boolean): void {
    const style = (['ball', 'ring', 'willow', 'crackle'] as const)[Math.floor(4 * Math.random())];
    const pick = (): Colour => WINPALET[Math.floor(WINPALET.length * Math.random())];
    const [one, two] = [pick(), pick()];
    const willow = style === 'willow';
    for (let j = 0; j < (big ? 420 : 260); j++) {
      const a = 2 * Math.PI * Math.random();
      const u = rand(-1, 1);
      const v = (big ? 11 : 8) * rand(0.85, 1.15);
      const flat = v * Math.sqrt(1 - u * u);
      const up = u * v * (style === 'ring' ? 0.12 : 1);
      const long = willow ? 2.8 : rand(1.6, 2.3);
      const crackles = style === 'crackle' || j % 6 === 0;
      const kind: SparkKind = willow ? 'willow' : crackles ? 'crackle' : 'plain';
      const colour = willow ? GOLD : j % 3 ? one : two;
      this.sparks.add(x, y, z, flat * Math.cos(a), up, flat * Math.sin(a), long, colour, kind);
    }
    this.flash = Math.max(this.flash, big ? 0.55 : 0.3);
    this.sky.material.color.setRGB(...one);
  }
}

/** The colour of the next spark, which takes a copy. */
const tint: [number, number, number] = [0, 0, 0];
function tinted(r: number, g: number, b: number): Colour {
  tint[0] = r;
  tint[1] = g;
  tint[2] = b;
  return tint;
}

/** Golden fountains on the steps of the podium and beside it, with their sparks a second. */
function makeFountains(sparks: Sparks): (dt: number) => void {
  const fountains = [
    { x: -2.9, y: 2.75, due: rate(420) },
    { x: 2.9, y: 2.75, due: rate(420) },
    { x: -8.4, y: 1.95, due: rate(240) },
    { x: 8.4, y: 1.25, due: rate(240) },
  ];
  return (dt) => {
    for (const { x, y, due } of fountains)
      for (let n = due(dt); n > 0; n--) {
        const at = x + rand(-0.15, 0.15);
        const [vx, vy, vz] = [rand(-0.8, 0.8), rand(7, 11), rand(-0.8, 0.8)];
        const long = rand(0.7, 1.2);
        sparks.add(at, y, 1.7, vx, vy, vz, long, tinted(1, rand(0.78, 0.93), 0.35), 'fountain');
      }
  };
}

/** The flames fire on the music's beat (film seconds), for this share of it. */
const BEAT = 60 / 128;
const FIRES = 0.38;

function makeFlames(sparks: Sparks): (t: number, dt: number) => void {
  const jets = [
    { x: -7.6, z: 2.9, shift: 0, due: rate(380) },
    { x: -2.75, z: 2.6, shift: 0.5, due: rate(380) },
    { x: 2.75, z: 2.6, shift: 0, due: rate(380) },
    { x: 7.6, z: 2.9, shift: 0.5, due: rate(380) },
  ];
  return (t, dt) => {
    for (const { x, z, shift, due } of jets) {
      const beat = (t / BEAT + shift) % 1;
      if (beat > FIRES) continue;
      const high = Math.sin((Math.PI * beat) / FIRES);
      for (let n = due(dt); n > 0; n--) {
        const [px, pz] = [x + rand(-0.2, 0.2), z + rand(-0.2, 0.2)];
        const [vx, vy, vz] = [rand(-0.7, 0.7), rand(7, 15) * high, rand(-0.7, 0.7)];
        const long = rand(0.25, 0.5);
        const colour = Math.random() < 0.4 ? tinted(1, 0.85, 0.5) : tinted(1, 0.42, 0.08);
        sparks.add(px, 0.3, pz, vx, vy, vz, long, colour, 'flame');
      }
    }
  };
}

const CHAMPAGNE: Colour = [0.5, 0.47, 0.4];

/** It sprays from whoever stands on a step of the podium. */
function makeChampagne(sparks: Sparks, place: number): (t: number, dt: number) => void {
  const { x, h } = PLEKKEN[place - 1];
  const due = rate(420);
  return (t, dt) => {
    for (let n = due(dt); n > 0; n--) {
      const a = 0.9 + rand(-0.25, 0.25);
      const v = rand(7, 10);
      const vx = v * Math.cos(a) + 0.6 * Math.sin(1.7 * t);
      const vy = v * Math.sin(a);
      sparks.add(x + 0.6, h + 1, 0.8, vx, vy, rand(1.5, 2.5), 1.2, CHAMPAGNE, 'spray');
    }
  };
}

/** Volleys of large rockets: when (film seconds), and how many. */
const SALVOS = [
  { at: 3.1, n: 5 },
  { at: 7.4, n: 7 },
  { at: 10.2, n: 10 },
] as const;

export interface Pyro {
  /** film time and time since the last picture (s), and who makes the noise */
  step: (t: number, dt: number, sounds: FireworkSounds) => void;
}

/** `shine` is how strongly light shows against the sky: 1 by night, less by day. */
export function makePyro(parent: THREE.Object3D, place: number, shine: number): Pyro {
  const sparks = new Sparks(parent);
  const rockets = new Rockets(parent, sparks, shine);
  const confetti = makeConfetti(parent);
  const smoke = makeSmoke(parent);
  const searchlights = makeSearchlights(parent, shine);
  const fountains = makeFountains(sparks);
  const flames = makeFlames(sparks);
  const champagne = makeChampagne(sparks, place);
  let launchAt = 0.6;
  let salvos = 0;
  return {
    step(t, dt, sounds) {
      if (t > launchAt) {
        launchAt = t + rand(0.28, 0.63);
        rockets.lanceer(Math.random() < 0.3, sounds);
      }
      for (; salvos < SALVOS.length && t > SALVOS[salvos].at; salvos++)
        for (let n = SALVOS[salvos].n; n > 0; n--) rockets.lanceer(true, sounds);
      rockets.step(dt, sounds);
      if (t > 0.3 && t < 11) fountains(dt);
      if (t > 0.8 && t < 11.5) flames(t, dt);
      if (t > 1.5 && t < 9) champagne(t, dt);
      smoke(t, dt);
      sparks.step(dt);
      searchlights(t);
      confetti(t, dt);
    },
  };
}
