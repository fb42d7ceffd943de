/** The quality level in force and what it means for resolution, shadows and decor. */
import { gk199SterkToestel, gk203Zwak, isTouchDevice } from './device';
import { keuze, type QualityLevel } from './settings';
import { store } from './storage';

export type { QualityLevel };

/** The step down that slow frames led to in "auto". */
const STAP = 'gt-autoq';
/**
 * The reckoning that led to the stored step: older ones took a slow display or a busy minute for a slow
 * device.
 */
const RECKONING_KEY = 'gt-autoq-v107';
const RECKONING = '3';

interface QualitySettings {
  /** factor on the counts of decor */
  decor: number;
  maxDpr: number;
  /** texels per side of the race's shadow map */
  shadow: number;
  /** size of pictures that change in a race, as a share: handing them to the card takes time */
  boards: number;
}

const NIVEAUS: Record<QualityLevel, QualitySettings> = {
  laag: { decor: 0.4, maxDpr: 1, shadow: 768, boards: 0.5 },
  middel: { decor: 0.7, maxDpr: 1.5, shadow: 1024, boards: 0.75 },
  hoog: { decor: 1, maxDpr: 2, shadow: 3072, boards: 1 },
  ultra: { decor: 1.25, maxDpr: 2, shadow: 4096, boards: 1 },
};
const MAX_DPR_TOUCH = 1.75;

/** The dynamic render scale, written by the frame loop. */
export const renderScale = {
  /** 0.62..1, multiplies the render ratio */
  dynSchaal: 1,
};

// Read once; whoever changes the stored step goes through saveStep.
let step: QualityLevel | null | undefined;

function readStep(): QualityLevel | null {
  if (store.read(RECKONING_KEY) !== RECKONING) {
    store.erase(STAP);
    store.write(RECKONING_KEY, RECKONING);
  }
  const word = store.read(STAP);
  return word === 'laag' || word === 'middel' ? word : null;
}

function autoStep(): QualityLevel | null {
  if (step === undefined) step = readStep();
  return step;
}

/** Stores the step down of "auto"; null forgets it. */
export function saveStep(fresh: 'laag' | 'middel' | null): void {
  if (fresh) store.write(STAP, fresh);
  else store.erase(STAP);
  step = fresh;
}

/** The quality level in force. "ultra" is only ever chosen, never automatic. */
export function kwaliteit(): QualityLevel {
  const chosen = keuze.kwaliteit || 'auto';
  if (chosen !== 'auto') return chosen;
  if (isTouchDevice()) return 'laag';
  const stepped = autoStep();
  if (stepped) return stepped;
  return gk203Zwak() ? 'middel' : 'hoog';
}

/** Size of the pictures on boards and screens that change in a race, as a share of the full one. */
export const boardSize = (): number => NIVEAUS[kwaliteit()].boards;

export const decorDichtheid = (): number => NIVEAUS[kwaliteit()].decor;

/** Highest pixel ratio of the level; every 3D canvas keeps to it. */
export function maxDpr(): number {
  const m = NIVEAUS[kwaliteit()].maxDpr;
  return isTouchDevice() ? Math.min(MAX_DPR_TOUCH, m) : m;
}

/** Texels per side of the race's shadow map. */
export function shadowMapSize(): number {
  const q = kwaliteit();
  return q === 'hoog' && isTouchDevice() ? 2048 : NIVEAUS[q].shadow;
}

/** Whether a touch device gets the light variant of the decor. */
export function gk199LichtMob(): boolean {
  if (!isTouchDevice()) return false;
  const chosen = keuze.kwaliteit || 'auto';
  if (chosen !== 'auto') return chosen === 'laag' || chosen === 'middel';
  return autoStep() !== null || !gk199SterkToestel();
}

/** Pixel ratio of the race picture for a device ratio r in a window of this width. */
export function renderRatio(r: number, openingWidth: number): number {
  const q = kwaliteit();
  let basis: number;
  if (q === 'ultra') basis = Math.max(r, 1.5);
  else if (q === 'hoog')
    basis = isTouchDevice() ? Math.max(r, 1.25) : Math.min(1.5, Math.max(r, 1.25));
  else basis = openingWidth >= 1100 ? Math.min(r, 1) : r;
  return Math.max(0.6, Math.min(maxDpr(), basis) * renderScale.dynSchaal);
}
