import { addressValue } from '../core/base/address';
import tracks from '../data/stunttracks.json';
import type { CircuitDef } from '../track/model/types';
import type { StuntTrackDef } from './types';

/** The stunt tracks by circuit id; assets/stunt-tracks.mjs lays them. */
export const S3_BANEN: Readonly<Record<string, StuntTrackDef>> = tracks;

/** The stunt track of a circuit, or null for one that is raced in another way. */
export function s3Def(
  def: Pick<CircuitDef, 'id' | 'soort'> | null | undefined,
): StuntTrackDef | null {
  if (def?.soort !== 'stunt' || addressValue('stuntoud') === '1') return null;
  return Object.hasOwn(S3_BANEN, def.id) ? S3_BANEN[def.id] : null;
}
