/** After a race below the podium: what one on the level below would open as well. */
import { C } from '../../career/career';
import { easierLevel } from '../../career/level';
import { CARR_ORDE, circuitSlot, podiumBefore } from '../../career/unlock';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import type { RaceResult } from '../../race/rules/finish';
import { circuitById } from '../../track/model/circuits';
import { make } from '../base/dom';

/** The circuit that waits for a podium on this one, and perhaps for more. */
function waiting(id: string): string | undefined {
  if (ownValue(C().podium, id)) return undefined;
  return CARR_ORDE.find((next) => podiumBefore(next) === id && circuitSlot(next) !== null);
}

export function tellEasier({ race, gehaald, positie }: RaceResult, place: HTMLElement): void {
  const easier = easierLevel(race, gehaald ? positie : race.cars.length);
  const next = easier && waiting(race.circuitDef.id);
  if (!next) return;
  const level = NIVEAUS[easier].naam;
  const name = __t(circuitById(next).naam);
  place.prepend(
    make('p', {
      id: 'gk-makkelijker',
      tekst: `💡 ${gkT(
        `Een podium op ${level} telt ook voor ${name}.`,
        `A podium on ${level} counts for ${name} too.`,
        `Ein Podium auf ${level} zählt auch für ${name}.`,
        `Un podio en ${level} también cuenta para ${name}.`,
      )}`,
    }),
  );
}
