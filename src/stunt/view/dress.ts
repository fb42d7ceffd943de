/** What a race adds to a stunt track's world: start and finish, coins and rings, fireworks. */
import type * as THREE from 'three';
import type { RaceState } from '../../race/model/types';
import { trackOf } from '../race/model';
import { makeBursts } from './bursts';
import { readStuntCamera } from './camera';
import { s3StartFinish } from './startfinish';
import { s3MuntenEnRingen } from './treasures';

export function dressStunt(race: RaceState, group: THREE.Object3D): void {
  const track = trackOf(race);
  readStuntCamera();
  s3StartFinish(group, track, track.def.kleur ?? '#22d3ee');
  s3MuntenEnRingen(race, group);
  makeBursts(group);
}
