/** The inflated arch over a stunt track's checkpoint, turned as the road is there. */
import type * as THREE from 'three';
import { __t } from '../../../core/base/text';
import { standGate } from '../../../world/gates/gate';
import { stuntGateStyle } from '../../../world/gates/styles';
import { punt } from '../../point';
import type { StuntTrack, StuntTrackPoint } from '../../types';
import { matrixAt } from '../surfaces/skin';
import type { PieceSkins, TrackLook } from './look';

/** The posts stand this far outside the road, and at least so far from its middle (m). */
const ASIDE = 2.6;
const LEAST = 8.2;
const HIGH = 3.2;
/** Where the arch springs from its posts (m), and the hoop in its tube that is left of it from afar. */
const SPRING = HIGH - 0.6;
const HOOP = 0.8;

const halfWidth = ({ b }: Pick<StuntTrackPoint, 'b'>): number => Math.max(LEAST, b / 2 + ASIDE);

/** What one sees of an arch from afar; near by it's hidden in the tube. */
export function buildFarArch(
  { paint }: PieceSkins,
  look: TrackLook,
  track: StuntTrack,
  s: number,
): void {
  const q = punt(track, s);
  paint.ring(q, SPRING, halfWidth(q), HOOP, [5, 20], look.hoop, look.sheet.plain, Math.PI);
}

/** `nr` counts the checkpoints from 1. */
export function gk222S3Poort(track: StuntTrack, accent: string, nr: number): THREE.Mesh {
  const { cp } = track.extra;
  const q = punt(track, cp[nr - 1]);
  const options = {
    ...stuntGateStyle(accent, track.def.thema),
    half: halfWidth(q),
    hoog: HIGH,
    boog: true,
    tekst: `${__t('CHECKPOINT')} ${nr}`,
    sub: `${nr}/${cp.length}`,
  };
  return standGate({ checkpoint: nr }, options, matrixAt(q));
}
