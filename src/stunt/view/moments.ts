/** How the picture answers what happens to the player's truck: sparks, dust, fireworks. */
import * as THREE from 'three';
import { shakeCamera } from '../../race/model/feedback';
import type { RaceState } from '../../race/model/types';
import { stoot } from '../../race/view/smoke';
import { punt, roadPoint } from '../point';
import { isTruck, type Moment, trackOf } from '../race/model';
import { s3Knal } from './bursts';
import { restartCamera } from './camera';

/**
 * One vector serves both scrape and land, which overwrite it before they use it.
 */
const place = new THREE.Vector3();
const q = roadPoint();

/** Fireworks for each kind of moment. */
const SALVO: Partial<Record<Moment['kind'], number>> = {
  checkpoint: 2,
  finish: 6,
  hoop: 1,
  launch: 1,
};

/** Sparks where a truck scrapes along a wall or the divider. */
function scrape(race: RaceState, side: 1 | -1, hit: number): void {
  const [car] = race.cars;
  if (!isTruck(car)) return;
  const { pos, frame } = car.s3a;
  // One metre aside and 0.3 m up, measured along the truck's own axes, so the point stays beside
  // it when it's banked or upside down.
  place.set(
    pos[0] + side * frame.r[0] + 0.3 * frame.u[0],
    pos[1] + side * frame.r[1] + 0.3 * frame.u[1],
    pos[2] + side * frame.r[2] + 0.3 * frame.u[2],
  );
  // A hit of 3 gives 2 sparks, and from 7.5 on it's 4. The shake below stops growing at a hit of
  // 9.25.
  const sparks = Math.min(4, 1 + Math.round(hit / 3));
  for (let i = 0; i < sparks; i++) stoot(place, 'vonk', 1);
  shakeCamera(race, Math.min(0.45, 0.08 + hit / 25));
}

function land(race: RaceState, air: number, hit: number): void {
  const [car] = race.cars;
  // Hops of 0.3 or less raise no dust, shake nothing and leave landVering as it was.
  if (air <= 0.3 || !isTruck(car)) return;
  const { pos } = car.s3a;
  // A hit of 10 gives 6 puffs and a shake of 0.37; the caps hold from 26 and 19.2.
  const dust = Math.min(10, 3 + Math.round(hit / 4));
  for (let i = 0; i < dust; i++) {
    place.set(pos[0] + 3 * Math.random() - 1.5, pos[1], pos[2] + 3 * Math.random() - 1.5);
    stoot(place, 'stof', 1);
  }
  shakeCamera(race, Math.min(0.6, 0.12 + hit / 40));
  car.landVering = Math.min(1, hit / 25);
}

export function showMoment(moment: Moment, race: RaceState): void {
  if (moment.kind === 'wall') scrape(race, moment.side, moment.hit);
  else if (moment.kind === 'landing') land(race, moment.air, moment.hit);
  else if (moment.kind === 'back' || moment.kind === 'fall') restartCamera(race);
  // Kinds without an entry, such as a landing, stop here.
  const salvo = SALVO[moment.kind];
  if (salvo) {
    // A moment with a distance of its own bursts there, any other at the player's distance.
    const s = 's' in moment ? moment.s : race.cars[0].distance;
    s3Knal(punt(trackOf(race), s, q), salvo);
  }
}
