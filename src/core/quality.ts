import { gk199SterkToestel, gk203Zwak, isAanraak } from './device';
import { keuze, type QualityLevel } from './settings';
import { winkel } from './storage';

export type { QualityLevel };

/** The step down that slow frames led to in "auto". */
const STAP = 'gt-autoq';
/** Set once the steps down of an older reckoning have been dropped. */
const STAP_GELDIG = 'gt-autoq-v107';

interface Niveau {
  /** factor on the counts of decor */
  decor: number;
  maxDpr: number;
  /** texels per side of the race's shadow map */
  schaduw: number;
}

const NIVEAUS: Record<QualityLevel, Niveau> = {
  laag: { decor: 0.4, maxDpr: 1, schaduw: 768 },
  middel: { decor: 0.7, maxDpr: 1.5, schaduw: 1024 },
  hoog: { decor: 1, maxDpr: 2, schaduw: 3072 },
  ultra: { decor: 1.25, maxDpr: 2, schaduw: 4096 },
};
const MAX_DPR_AANRAAK = 1.75;

/** The dynamic render scale, written by the frame loop. */
export const grafiek = {
  /** 0.62..1, multiplies the render ratio */
  dynSchaal: 1,
  /** calm checks in a row before the scale may rise */
  rustigTeller: 0,
};

// Read once; whoever changes the stored step goes through zetStap.
let stap: QualityLevel | null | undefined;

function leesStap(): QualityLevel | null {
  if (winkel.lees(STAP_GELDIG) === null) {
    winkel.wis(STAP);
    winkel.schrijf(STAP_GELDIG, '1');
  }
  const woord = winkel.lees(STAP);
  return woord === 'laag' || woord === 'middel' ? woord : null;
}

function autoStap(): QualityLevel | null {
  if (stap === undefined) stap = leesStap();
  return stap;
}

/** Stores the step down of "auto"; null forgets it. */
export function zetStap(nieuw: 'laag' | 'middel' | null): void {
  if (nieuw) winkel.schrijf(STAP, nieuw);
  else winkel.wis(STAP);
  stap = nieuw;
}

/** The quality level in force. "ultra" is only ever chosen, never automatic. */
export function kwaliteit(): QualityLevel {
  const gekozen = keuze.kwaliteit || 'auto';
  if (gekozen !== 'auto') return gekozen;
  if (isAanraak()) return 'laag';
  const gestapt = autoStap();
  if (gestapt) return gestapt;
  return gk203Zwak() ? 'middel' : 'hoog';
}

export const decorDichtheid = (): number => NIVEAUS[kwaliteit()].decor;

/** Highest pixel ratio of the level; every 3D canvas keeps to it. */
export function maxDpr(): number {
  const m = NIVEAUS[kwaliteit()].maxDpr;
  return isAanraak() ? Math.min(MAX_DPR_AANRAAK, m) : m;
}

/** Texels per side of the race's shadow map. */
export function schaduwMaat(): number {
  const q = kwaliteit();
  return q === 'hoog' && isAanraak() ? 2048 : NIVEAUS[q].schaduw;
}

/** Whether a touch device gets the light variant of the decor. */
export function gk199LichtMob(): boolean {
  if (!isAanraak()) return false;
  const gekozen = keuze.kwaliteit || 'auto';
  if (gekozen !== 'auto') return gekozen === 'laag' || gekozen === 'middel';
  return autoStap() !== null || !gk199SterkToestel();
}

/** Pixel ratio of the race picture for a device ratio r in a window of this width. */
export function renderRatio(r: number, vensterBreedte: number): number {
  const q = kwaliteit();
  let basis: number;
  if (q === 'ultra') basis = Math.max(r, 1.5);
  else if (q === 'hoog') basis = isAanraak() ? Math.max(r, 1.25) : Math.min(1.5, Math.max(r, 1.25));
  else basis = vensterBreedte >= 1100 ? Math.min(r, 1) : r;
  return Math.max(0.6, Math.min(maxDpr(), basis) * grafiek.dynSchaal);
}
