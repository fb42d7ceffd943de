/** A race toward the next goal of the career, from wherever the game offers one. */
import { udHerstel } from '../../career/challenge';
import { goalLevel, type NextGoal } from '../../career/guide';
import { borrowSettings, changeSettings, keuze } from '../../core/base/settings';
import { bootRace } from '../../race/boot';
import { circuitById } from '../../track/model/circuits';

/** The settings that show a circuit in the picker. */
export function pickerPlace(circuit: string): { circuit: string; circTab: string } {
  const { soort = 'straat' } = circuitById(circuit);
  return { circuit, circTab: soort === 'stad' ? 'wereld' : soort };
}

let giveBack: (() => void) | null = null;

/** The level that the player chose himself holds again. */
export function leaveGoalRace(): void {
  giveBack?.();
  giveBack = null;
}

export function raceForGoal(goal: NextGoal): void {
  // The next race isn't the day's challenge any more.
  udHerstel();
  leaveGoalRace();
  changeSettings({ modus: 'oefen', ...pickerPlace(goal.circuit) });
  giveBack = borrowSettings({ niveau: goalLevel(goal) });
  void bootRace(goal.circuit);
}

let pointedAt = '';

/** A new goal: the picker opens on its circuit, until the player looks at another. */
export function pointAtGoal(goal: NextGoal | null): void {
  if (!goal || pointedAt === goal.circuit) return;
  pointedAt = goal.circuit;
  Object.assign(keuze, pickerPlace(goal.circuit));
}
