/** After a lost race: where the next circuit waits for a podium here, an easier level opens it too. */
import { C } from '../../career/career';
import { runningChallenge } from '../../career/challenge';
import { runningCup } from '../../career/cups';
import { CARR_ORDE, circuitSlot, NIV_ORDE, podiumBefore } from '../../career/unlock';
import { changeSettings } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { NIVEAUS } from '../../data/levels';
import type { RaceResult } from '../../race/rules/finish';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton } from '../base/dom';
import { leaveGoalRace } from '../career/goalrace';
import { raceAgain } from '../picker/racestart';

/** The circuit that a podium on this one would open. */
function waiting(id: string): string | undefined {
  if (ownValue(C().podium, id)) return undefined;
  return CARR_ORDE.find((next) => podiumBefore(next) === id && circuitSlot(next) !== null);
}

export function offerEasier({ race, positie }: RaceResult, place: HTMLElement): void {
  const easier = NIV_ORDE[NIV_ORDE.indexOf(race.niveau) - 1];
  if (positie <= 3 || !easier || race.kind.has.medals || runningChallenge() || runningCup()) return;
  const next = waiting(race.circuitDef.id);
  if (!next) return;
  const level = NIVEAUS[easier].naam;
  const name = __t(circuitById(next).naam);
  place.prepend(
    make(
      'section',
      { id: 'gk-makkelijker' },
      make('p', {
        tekst: `💡 ${gkT(
          `Een podium op ${level} opent ${name} ook.`,
          `A podium on ${level} opens ${name} too.`,
          `Ein Podium auf ${level} öffnet ${name} auch.`,
          `Un podio en ${level} también abre ${name}.`,
        )}`,
      }),
      makeButton({
        tekst: `↺ ${gkT(`Nu op ${level}`, `Now on ${level}`, `Jetzt auf ${level}`, `Ahora en ${level}`)}`,
        onClick: () => {
          // From here on it is the player's own choice.
          leaveGoalRace();
          changeSettings({ niveau: easier });
          raceAgain();
        },
      }),
    ),
  );
}
