/** The result's large button: what comes next, one press away. */
import { vrijeRit } from '../../career/career';
import { afterChallenge, runningChallenge } from '../../career/challenge';
import { gkKoopTekst, gkPrijsTekst, nextGoal, nextStep } from '../../career/guide';
import { CARR_ORDE, circuitSlot, STUNT_ORDE } from '../../career/unlock';
import { __t, gkT } from '../../core/base/text';
import { skipFilm } from '../../films/flyover';
import type { RaceState } from '../../race/model/types';
import type { RaceResult } from '../../race/rules/finish';
import { CIRCUITS, circuitById } from '../../track/model/circuits';
import { mustFind } from '../base/dom';
import { fitResult } from '../base/resultfit';
import { raceForGoal, raceOn } from '../career/goalrace';
import { gkNaarMenu, gkOpenKoop } from '../career/tomenu';

/** The circuit to race after another: the next open one in its own order. */
function gkVolgendCircuit(id: string): string | null {
  const { soort } = circuitById(id);
  const order =
    soort === 'stad' || soort === 'stadion'
      ? CIRCUITS.filter((c) => c.soort === soort).map((c) => c.id)
      : soort === 'stunt'
        ? STUNT_ORDE()
        : CARR_ORDE;
  const at = order.indexOf(id);
  const rest = [...order.slice(at + 1), ...order.slice(0, at + 1)];
  return (
    rest.find((next) => circuitSlot(next) === null && (soort !== 'stad' || next !== id)) ?? null
  );
}

interface Next {
  title: string;
  small: string;
  go: () => void;
}

const nextRace = (): string =>
  `${gkT('Volgende race', 'Next race', 'Nächstes Rennen', 'Siguiente carrera')} ›`;

/** Horsepower that a circuit waits for: the part that brings it, or the way to one. */
function towardPower(): Next | null {
  const goal = nextGoal();
  if (!goal?.power) return null;
  const advice = nextStep();
  if (advice.what === 'buy') {
    const { option } = advice;
    return {
      title: gkKoopTekst(option),
      small: gkPrijsTekst(option),
      go: () => gkOpenKoop(option),
    };
  }
  if (advice.what === 'other car')
    return {
      title: `🚗 ${gkT('Andere auto', 'Other car', 'Anderes Auto', 'Otro coche')} ›`,
      small: `${goal.power.eis} ${__t('pk')}`,
      go: () => gkNaarMenu('showroom'),
    };
  return {
    title: nextRace(),
    small: __t(circuitById(goal.circuit).naam),
    go: () => {
      skipFilm();
      raceForGoal(goal);
    },
  };
}

/** After a stunt track or a city the next of its kind, on circuits what the career asks for. */
function following({ circuitDef, kind }: RaceState, place: number): Next | null {
  const apart = kind.has.medals || circuitDef.soort === 'stad';
  const power = apart ? null : towardPower();
  if (power || (place > 3 && !kind.has.medals)) return power;
  const goal = apart ? null : nextGoal();
  const next = goal?.circuit ?? gkVolgendCircuit(circuitDef.id);
  if (!next) return null;
  return {
    title: nextRace(),
    small: goal?.tekst ?? __t(circuitById(next).naam),
    go: () => {
      skipFilm();
      if (goal) raceForGoal(goal);
      else raceOn(next);
    },
  };
}

let next: Next | null = null;

/** Offers what comes next, where the race was finished and counts for the career. */
export function gkVolgendeKnop({ race, gehaald, positie }: RaceResult): void {
  const button = mustFind('btn-volgende');
  // Who loses today's challenge first wants another try at it, in the same lent car.
  const tryAgain = runningChallenge() !== null && positie > 3;
  next = gehaald && vrijeRit() && !tryAgain ? afterChallenge(() => following(race, positie)) : null;
  button.hidden = next === null;
  mustFind('btn-opnieuw').className = next ? 'btn ghost' : 'btn plaat';
  if (!next) return;
  const [title, small] = [...button.children];
  title.textContent = next.title;
  small.textContent = next.small;
}

export function startResult(): void {
  mustFind('btn-volgende').addEventListener('click', () => next?.go());
  window.addEventListener('resize', fitResult);
}
