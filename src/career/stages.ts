import { keuze } from '../core/settings';
import { gkT } from '../core/text';
import { TN_DELEN, type TuningStage } from '../data/tuning';
import { B, C, rangVan } from './career';
import { tnT } from './texts';
import { tnStap } from './tuning';
import { niveauSlot, slotenAan } from './unlock';
import { credits } from './wallet';

/** Why a tuning stage can't be bought yet, or null. */
export function tnSlot(stap: TuningStage): string | null {
  if (stap.hel && keuze.type !== 'devavi') {
    return gkT(
      'Alleen voor de Grimmox 868',
      'Only for the Grimmox 868',
      'Nur für den Grimmox 868',
      'Solo para el Grimmox 868',
    );
  }
  if (stap.kl === 0 || !slotenAan()) return null;
  if (stap.hel) {
    return niveauSlot('extreme') === null
      ? null
      : gkT(
          'Vanaf niveau Extreme',
          'From level Extreme',
          'Ab Stufe Extreme',
          'Desde el nivel Extreme',
        );
  }
  const rang = rangVan(C().xp);
  if (stap.kl === 1) {
    const open = rang >= 1 || niveauSlot('medium') === null;
    return open ? null : tnT('Vanaf rang Amateur of niveau Medium');
  }
  if (stap.kl === 2) {
    const open = rang >= 2 && niveauSlot('hard') === null;
    return open ? null : tnT('Vanaf rang Clubracer en niveau Hard');
  }
  const open = rang >= 3 && (C().wins.prof ?? 0) > 0;
  return open ? null : tnT('Vanaf rang Pro en een zege op Prof');
}

/** Whether the chosen car has a next stage that is open and affordable. */
export const tnKanIetsKopen = (): boolean =>
  B().upgrades &&
  TN_DELEN.some((deel) => {
    const stap = deel.stappen[tnStap(keuze.type, deel.id)];
    return stap !== undefined && stap.p <= credits.saldo && tnSlot(stap) === null;
  });
