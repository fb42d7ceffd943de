/** The result's large button: what comes next, one press away. */
import { carPriceText, carText, gkKoopTekst, gkPrijsTekst, withLevel } from '../../career/guide';
import { acceptLevel } from '../../career/level';
import { type Offer, offerAfter } from '../../career/nextrace';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import { skipFilm } from '../../films/flyover';
import type { RaceResult } from '../../race/rules/finish';
import { circuitById } from '../../track/model/circuits';
import { mustFind } from '../base/dom';
import { fitResult } from '../base/resultfit';
import { raceForGoal, raceOn } from '../career/goalrace';
import { gkOpenKoop } from '../career/tomenu';
import { showCar } from '../garage/showroom';
import { raceAgain } from '../picker/racestart';

/**
 * Text and action of one offer are built together, so the button cannot announce one thing and do
 * another.
 */
interface Next {
  title: string;
  small: string;
  go: () => void;
}

/** What the button says and does. */
function words(offer: Offer): Next {
  if (offer.what === 'buy') {
    const { option } = offer;
    return {
      title: gkKoopTekst(option),
      small: gkPrijsTekst(option),
      go: () => gkOpenKoop(option),
    };
  }
  if (offer.what === 'other car') {
    const { type } = offer;
    return { title: `${carText(type)} ›`, small: carPriceText(type), go: () => showCar(type) };
  }
  // With the two car offers returned above, only a race is left, either easier or next.
  const { circuit, level, goal, easier } = offer;
  if (easier) {
    const { naam } = NIVEAUS[level];
    return {
      title: `↺ ${gkT(`Nu op ${naam}`, `Now on ${naam}`, `Jetzt auf ${naam}`, `Ahora en ${naam}`)}`,
      small: __t(circuitById(circuit).naam),
      // The level is accepted before the restart, so that it is in place when the race begins.
      go: () => {
        acceptLevel(level);
        raceAgain();
      },
    };
  }
  // A goal with power set lends no text: the small line then names the circuit, as it does without
  // a goal.
  const aim = goal?.power ? undefined : goal?.tekst;
  return {
    title: `${gkT('Volgende race', 'Next race', 'Nächstes Rennen', 'Siguiente carrera')} ›`,
    small: withLevel(aim ?? __t(circuitById(circuit).naam), circuit, level),
    go: () => {
      skipFilm();
      if (goal) raceForGoal(goal);
      else raceOn(circuit);
    },
  };
}

/**
 * Shared by the two functions below: each result replaces it, and the one click listener reads it
 * at the moment of the press.
 */
let next: Next | null = null;

/** Offers what comes next, where the race counts for the career. */
export function gkVolgendeKnop({ race, gehaald, positie }: RaceResult): void {
  const button = mustFind('btn-volgende');
  const offer = offerAfter(race, gehaald, positie);
  next = offer && words(offer);
  button.hidden = next === null;
  // One of the two buttons carries the main look: "again" steps back when there is an offer and
  // takes over when there is none. The assignment replaces all classes on it.
  mustFind('btn-opnieuw').className = next ? 'btn ghost' : 'btn plaat';
  if (!next) return;
  // Relies on the button holding two child elements in this order, title first.
  const [title, small] = [...button.children];
  title.textContent = next.title;
  small.textContent = next.small;
}

/**
 * Meant to run once: a second call would add another click listener, and one press would then run
 * the action twice.
 */
export function startResult(): void {
  mustFind('btn-volgende').addEventListener('click', () => next?.go());
  window.addEventListener('resize', fitResult);
}
