/** What the circuit picker remembers. */
import { keuze } from '../../core/base/settings';
import { account, attemptsLeft, telLimiet } from '../../race/setup/settings';
import { CIRCUITS } from '../../track/model/circuits';

/** The circuit in view in the picker. */
export const circMenu = { gekozen: '' };

/** The one circuit of this month's prize race; the online part fills it in. */
export const prijs = { circuit: null as string | null };

export const prijsModus = (): boolean =>
  keuze.modus === 'officieel' && keuze.klasse !== 'open' && prijs.circuit !== null;

/** The official attempts of this month are used up. */
export const attemptsUsedUp = (): boolean => telLimiet() && account.ingelogd && attemptsLeft() <= 0;

/** The circuit that the start button starts. */
export const chosenCircuit = (): string =>
  (prijsModus() ? prijs.circuit : circMenu.gekozen) || CIRCUITS[0].id;
