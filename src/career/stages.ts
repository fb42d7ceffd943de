/** The workshop's stages: which one comes next, and why it may be closed. */
import { keuze } from '../core/settings';
import { gkT } from '../core/text';
import { TN_DELEN, type TuningStage } from '../data/tuning';
import { B, C, rangVan } from './career';
import { tnT } from './texts';
import { tnStap } from './tuning';
import { niveauSlot, slotenAan } from './unlock';
import { credits } from './wallet';

/** Why a tuning stage can't be bought yet, or null. */
export function tnSlot(step: TuningStage): string | null {
  if (step.hel && keuze.type !== 'devavi') {
    return gkT(
      'Alleen voor de Grimmox 868',
      'Only for the Grimmox 868',
      'Nur für den Grimmox 868',
      'Solo para el Grimmox 868',
    );
  }
  if (step.kl === 0 || !slotenAan()) return null;
  if (step.hel) {
    return niveauSlot('extreme') === null
      ? null
      : gkT(
          'Vanaf niveau Extreme',
          'From level Extreme',
          'Ab Stufe Extreme',
          'Desde el nivel Extreme',
        );
  }
  const rank = rangVan(C().xp);
  if (step.kl === 1) {
    const open = rank >= 1 || niveauSlot('medium') === null;
    return open ? null : tnT('Vanaf rang Amateur of niveau Medium');
  }
  if (step.kl === 2) {
    const open = rank >= 2 && niveauSlot('hard') === null;
    return open ? null : tnT('Vanaf rang Clubracer en niveau Hard');
  }
  const open = rank >= 3 && (C().wins.prof ?? 0) > 0;
  return open ? null : tnT('Vanaf rang Pro en een zege op Prof');
}

/** Whether the chosen car has a next stage that is open and affordable. */
export const tnKanIetsKopen = (): boolean =>
  B().upgrades &&
  TN_DELEN.some((part) => {
    const step = part.stappen[tnStap(keuze.type, part.id)];
    return step !== undefined && step.p <= credits.saldo && tnSlot(step) === null;
  });
