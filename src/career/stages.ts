/** The workshop's stages: which one comes next, why it may be closed, and buying it. */
import { gkT } from '../core/base/text';
import type { TuningPart, TuningStage } from '../data/tuning';
import { B, bewaarCarriere, C, rangVan } from './career';
import { ownCar } from './garagecar';
import { pay } from './purchase';
import { slotenAan } from './stars';
import { tnT } from './texts';
import { tnDeel, tnStap, tnU } from './tuning';
import { niveauSlot } from './unlock';
import { credits } from './wallet';

/** The stage of a part that a car can get next; nothing when it has them all. */
export const nextStage = (type: string, part: TuningPart): TuningStage | undefined =>
  part.stappen[tnStap(type, part.id)];

/** Why a tuning stage can't be bought yet, or null. */
export function tnSlot(step: TuningStage, type = ownCar()): string | null {
  if (step.hel && type !== 'devavi') {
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

/** Whether a car can get the next stage of a part right now: it exists, is open and is affordable. */
export function canBuyStage(type: string, part: TuningPart): boolean {
  const step = nextStage(type, part);
  return (
    B().upgrades && step !== undefined && step.p <= credits.saldo && tnSlot(step, type) === null
  );
}

/** Buys the next stage of a part. True when the car has it afterwards. */
export async function koopUpgrade(id: string, type = ownCar()): Promise<boolean> {
  const part = tnDeel(id);
  const step = part && nextStage(type, part);
  if (!step || tnSlot(step, type) !== null) return false;
  const stage = tnStap(type, id) + 1;
  return pay({
    sleutel: `tune:${type}:${id}-${stage}`,
    prijs: step.p,
    currency: 'tokens',
    give: () => {
      tnU(type)[id] = stage;
      bewaarCarriere();
    },
  });
}
