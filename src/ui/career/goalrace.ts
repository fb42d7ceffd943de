/** A race toward the next goal of the career, from wherever the game offers one. */
import { udHerstel } from '../../career/challenge';
import { leaveCup } from '../../career/cups';
import { goalLevel, type NextGoal } from '../../career/guide';
import { lendLevel } from '../../career/level';
import { CARR_ORDE, circuitBeschikbaar } from '../../career/unlock';
import { changeSettings, keuze } from '../../core/base/settings';
import { bootRace } from '../../race/boot';
import { leaveFriendRace } from '../../race/rules/friend';
import { circuitById } from '../../track/model/circuits';

/** The settings that show a circuit in the picker. */
export function pickerPlace(circuit: string): { circuit: string; circTab: string } {
  const { soort = 'straat' } = circuitById(circuit);
  return { circuit, circTab: soort === 'stad' ? 'wereld' : soort };
}

/** Challenge, cup, goal and friend's race are over: the player has his own car and settings again. */
export function leaveLentRace(): void {
  udHerstel();
  leaveCup();
  lendLevel(null);
  leaveFriendRace();
}

/** The circuit that the game last led the player to. */
let pointedAt = '';

/** The settings are those of a free race in the player's own car; a goal may ask for another level. */
export function setOut(circuit: string, goal?: NextGoal | null): void {
  // Also when it is on the same circuit.
  leaveLentRace();
  pointedAt = circuit;
  changeSettings({ modus: 'oefen', ...pickerPlace(circuit) });
  if (goal) lendLevel(goalLevel(goal));
}

export function raceOn(circuit: string, goal?: NextGoal): void {
  setOut(circuit, goal);
  void bootRace(circuit);
}

export const raceForGoal = (goal: NextGoal): void => raceOn(goal.circuit, goal);

/**
 * The picker opens on the circuit of a new goal, until the player looks at another. What has closed since,
 * as for a weaker car, gives way too.
 */
export function pointAtGoal(goal: NextGoal | null): void {
  const { circuit = '' } = keuze;
  const stays = !goal || pointedAt === goal.circuit;
  if (stays && circuitBeschikbaar(circuit)) return;
  pointedAt = goal?.circuit ?? CARR_ORDE[0];
  Object.assign(keuze, pickerPlace(pointedAt));
}
