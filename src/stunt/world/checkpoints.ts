/** The inflated arch over a stunt track's checkpoint, turned as the road is there. */
import * as THREE from 'three';
import { __t } from '../../core/text';
import { standGate } from '../../world/gates/gate';
import { stuntGateStyle } from '../../world/gates/styles';
import { punt } from '../point';
import type { StuntTrack } from '../types';

/** The posts stand this far outside the road, and at least so far from its middle (m). */
const ASIDE = 2.6;
const LEAST = 8.2;
const HIGH = 3.2;

/** `nr` counts the checkpoints from 1. */
export function gk222S3Poort(track: StuntTrack, accent: string, nr: number): THREE.Mesh {
  const { cp } = track.extra;
  const { p, r, u, t, b } = punt(track, cp[nr - 1]);
  const axis = (v: readonly number[]) => new THREE.Vector3(v[0], v[1], v[2]);
  const place = new THREE.Matrix4().makeBasis(axis(r), axis(u), axis(t)).setPosition(axis(p));
  const options = {
    ...stuntGateStyle(accent, track.def.thema),
    half: Math.max(LEAST, b / 2 + ASIDE),
    hoog: HIGH,
    boog: true,
    tekst: `${__t('CHECKPOINT')} ${nr}`,
    sub: `${nr}/${cp.length}`,
  };
  return standGate({ checkpoint: nr }, options, place);
}
