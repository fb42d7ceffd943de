/** The loop that stands on the coast only for the film, and the way through it. */
import * as THREE from 'three';
import type { Engine } from '../../core/picture/engine';
import type { CarState, RaceKind, RaceState } from '../../race/model/types';
import { STAP } from '../../race/step';
import { gk175Tab, type LoopElement, loopFrame, newLoopFrame } from '../../stadium/shapes/loop';
import { bouwLooping } from '../../stadium/shapes/loopmesh';
import { trackHeading } from '../../track/model/along';

/** Where it stands (m along the lap): the road is level there, with the sea on both sides. */
const FILM_LOOP: LoopElement = { d: 205, r: 9.5 };
const COLOUR = '#ff5a1a';
/** How fast one drives through it (m/s), and the lane on which one comes in and goes out (m). */
const PACE = 40;
const LANE = 4;
/** Behind it the road goes on (m). */
const OUT = 0.3;
/** Radius of a wheel (m). */
const WHEEL = 0.42;

export interface FilmLoop {
  /** Puts a car so far before the loop (m), to drive through it. */
  enter: (car: CarState, before: number) => void;
  show: (on: boolean) => void;
  /** One step of the race (s); true for the car that it leads. */
  step: (car: CarState, dt: number) => boolean;
  /** Lets the car go on from where it is. */
  leave: () => void;
  place: RaceKind['place'];
  /** its middle, over the road */
  middle: THREE.Vector3;
}

/** Builds the loop into a race, out of sight. */
export function gkFilmLooping(race: RaceState, { raceGroup }: Engine): FilmLoop {
  const { path, kind } = race;
  const group = new THREE.Group();
  bouwLooping(group, path, FILM_LOOP, COLOUR);
  group.visible = false;
  raceGroup.add(group);
  const { S, dx } = gk175Tab(FILM_LOOP);
  const frame = newLoopFrame();
  const turned = new THREE.Matrix4();
  const [left, up, ahead] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  const [x, y, z] = loopFrame(path, FILM_LOOP, Math.PI, -LANE).p;
  let rider: CarState | null = null;
  /** metres into the loop; negative before it */
  let s = 0;
  const follow = (car: CarState): void => {
    const u = Math.min(1, s / S);
    car.distance = FILM_LOOP.d + (s > 0 ? dx * u : s);
    car.lateral = LANE * (s > 0 ? 2 * u - 1 : -1);
    car.heading = trackHeading(path, car.distance);
    car.speed = PACE;
    car.wheelSpin += (PACE * STAP) / WHEEL;
  };
  return {
    enter(car, before) {
      rider = car;
      s = -before;
      follow(car);
      car._vorig = undefined;
    },
    show: (on) => {
      group.visible = on;
    },
    step(car, dt) {
      if (car !== rider) return false;
      s += PACE * dt;
      follow(car);
      if (s > S + OUT) rider = null;
      return true;
    },
    leave: () => {
      rider = null;
    },
    place(car) {
      kind.place(car);
      // It is drawn between two steps.
      const drawn = s - PACE * STAP * (1 - (race._alfa ?? 1));
      if (car !== rider || drawn <= 0 || !car.group) return;
      loopFrame(path, FILM_LOOP, (2 * Math.PI * drawn) / S, -LANE, frame);
      up.fromArray(frame.n);
      ahead.fromArray(frame.t);
      left.crossVectors(up, ahead);
      car.group.position.fromArray(frame.p);
      car.group.quaternion.setFromRotationMatrix(turned.makeBasis(left, up, ahead));
    },
    middle: new THREE.Vector3(x, y - FILM_LOOP.r, z),
  };
}
