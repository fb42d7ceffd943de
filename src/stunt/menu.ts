/**
 * What the menus show of a stunt track. Facts and map were written down when the track was laid, so
 * that a tab of ten tracks opens at once; only the model on the table needs the whole track.
 */
import outlines from '../data/stuntmaps.json';
import type { CircuitDef } from '../track/model/types';
import { bouwInStukken } from './builder';
import type { Outline, StuntFacts, StuntMap } from './outline';
import { s3Def } from './tracks';
import type { StuntTrack } from './types';

/** Builds the track of a circuit piece by piece; null for one that is no stunt track. */
export function* s3BouwVoorMenu(def: CircuitDef): Generator<void, StuntTrack | null> {
  const s3def = s3Def(def);
  return s3def && (yield* bouwInStukken(s3def));
}

const OUTLINES: Readonly<Record<string, Outline>> = outlines;

const outlineFor = (def: CircuitDef): Outline | null => (s3Def(def) && OUTLINES[def.id]) ?? null;

export const s3MenuInfo = (def: CircuitDef): StuntFacts | null => outlineFor(def);
export const stuntMap = (def: CircuitDef): StuntMap | null => outlineFor(def)?.map ?? null;
