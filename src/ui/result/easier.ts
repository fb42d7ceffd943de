/** After a race below the podium: the same circuit one level lower. */
import { C } from '../../career/career';
import { acceptLevel, easierLevel } from '../../career/level';
import { CARR_ORDE, circuitSlot, podiumBefore } from '../../career/unlock';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import type { RaceResult } from '../../race/rules/finish';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton } from '../base/dom';
import { raceAgain } from '../picker/racestart';

/** The circuit that waits for a podium on this one, and perhaps for more. */
function waiting(id: string): string | undefined {
  if (ownValue(C().podium, id)) return undefined;
  return CARR_ORDE.find((next) => podiumBefore(next) === id && circuitSlot(next) !== null);
}

export function offerEasier({ race, gehaald, positie }: RaceResult, place: HTMLElement): void {
  const easier = easierLevel(race, gehaald ? positie : race.cars.length);
  if (!easier) return;
  const level = NIVEAUS[easier].naam;
  const next = waiting(race.circuitDef.id);
  const name = next && __t(circuitById(next).naam);
  place.prepend(
    make(
      'section',
      { id: 'gk-makkelijker' },
      name &&
        make('p', {
          tekst: `💡 ${gkT(
            `Een podium op ${level} telt ook voor ${name}.`,
            `A podium on ${level} counts for ${name} too.`,
            `Ein Podium auf ${level} zählt auch für ${name}.`,
            `Un podio en ${level} también cuenta para ${name}.`,
          )}`,
        }),
      makeButton({
        tekst: `↺ ${gkT(`Nu op ${level}`, `Now on ${level}`, `Jetzt auf ${level}`, `Ahora en ${level}`)}`,
        onClick: () => {
          acceptLevel(easier);
          raceAgain();
        },
      }),
    ),
  );
}
