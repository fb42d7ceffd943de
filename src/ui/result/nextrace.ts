/** The result's large button: what comes next, one press away. */
import { vrijeRit } from '../../career/career';
import { afterChallenge, runningChallenge } from '../../career/challenge';
import {
  type BuyOption,
  gkKoopLijst,
  gkKoopTekst,
  gkPrijsTekst,
  goalLevel,
  nextGoal,
  nextStep,
  withLevel,
} from '../../career/guide';
import { nextTooSlow } from '../../career/tooslow';
import { CARR_ORDE, circuitSlot, STUNT_ORDE } from '../../career/unlock';
import type { LevelId } from '../../core/base/settings';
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

const part = (option: BuyOption): Next => ({
  title: gkKoopTekst(option),
  small: gkPrijsTekst(option),
  go: () => gkOpenKoop(option),
});

/** Where a race is, and on which level. */
const raceName = (circuit: string, level: LevelId): string =>
  withLevel(__t(circuitById(circuit).naam), circuit, level);

/** Horsepower that a circuit waits for: the part that brings it, or the way to one. */
function towardPower(): Next | null {
  const goal = nextGoal();
  if (!goal?.power) return null;
  const advice = nextStep();
  if (advice.what === 'buy') return part(advice.option);
  if (advice.what === 'other car')
    return {
      title: `🚗 ${gkT('Andere auto', 'Other car', 'Anderes Auto', 'Otro coche')} ›`,
      small: `${goal.power.eis} ${__t('pk')}`,
      go: () => gkNaarMenu('showroom'),
    };
  return {
    title: nextRace(),
    small: raceName(goal.circuit, goalLevel(goal)),
    go: () => {
      skipFilm();
      raceForGoal(goal);
    },
  };
}

/** After a stunt track or a city the next of its kind, on circuits what the career asks for. */
function following({ circuitDef, kind }: RaceState, pos: number, slow: boolean): Next | null {
  const apart = kind.has.medals || circuitDef.soort === 'stad';
  const power = apart ? null : towardPower();
  if (power || (pos > 3 && !kind.has.medals)) return power;
  // Before a race that the car is too slow for comes what makes it faster.
  const faster = slow && gkKoopLijst().find(({ kan }) => kan);
  if (faster) return part(faster);
  const goal = apart ? null : nextGoal();
  const next = goal?.circuit ?? gkVolgendCircuit(circuitDef.id);
  if (!next) return null;
  const level = goalLevel(goal);
  return {
    title: nextRace(),
    small: goal ? withLevel(goal.tekst, next, level) : raceName(next, level),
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
  const slow = nextTooSlow(race, positie === 1) !== null;
  next =
    gehaald && vrijeRit() && !tryAgain
      ? afterChallenge(() => following(race, positie, slow))
      : null;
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
