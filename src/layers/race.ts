import { koplampBundels } from '../cars/beams';
import { remLichten, updateRemLichten } from '../cars/brakelights';
import { AANSLUITING, RACE_FEATURES } from '../race/boot';
import { spektakelAftellen, spektakelStap } from '../race/events';
import { finishRace } from '../race/finish';
import { AUTO_DELEN, FRAME_PARTS } from '../race/frame';
import { padTussenStappen, readInput } from '../race/input';
import { AUTO_EXTRAS } from '../race/scenecar';
import { stapNa } from '../race/step';

/** What joins a race: its steps, its pictures, its cars. Each list in the order in which it runs. */
export function legRaceLagen(): void {
  AANSLUITING.readInput = readInput;
  AANSLUITING.finishRace = finishRace;

  stapNa('input', {
    naam: 'perfect start',
    fase: 'aftellen',
    eigen: true,
    stap: (race) => spektakelAftellen(race),
  });
  stapNa('collisions', { naam: 'race events', eigen: true, stap: spektakelStap });

  FRAME_PARTS.unshift({ naam: 'controller buttons', eigen: true, teken: padTussenStappen });
}
