import * as THREE from 'three';
import { cosActief, cosItem } from '../career/cosmetics';
import { carriereNaRace } from '../career/reward';
import { circuitBeschikbaar } from '../career/unlock';
import { voegNummersToe } from '../cars/badges/decal';
import { koplampBundels } from '../cars/lights/beams';
import { updateRemlichten, voegRemlichtenToe } from '../cars/lights/brakelights';
import { spelerLook } from '../cars/racecar';
import { wielLod } from '../cars/wheels/wheellod';
import { AANSLUITING, RACE_FEATURES, TOETSEN } from '../race/boot';
import { padTussenStappen, readInput } from '../race/controls/input';
import { AUTO_DELEN, FRAME_PARTS } from '../race/frame';
import { OP_SEIN } from '../race/model/signals';
import { state } from '../race/model/state';
import { geefRaceMunten, muntStap, OP_MUNTEN, START_MUNTEN } from '../race/rules/coins';
import { MUNT_STAPPEN, spektakelAftellen, spektakelStap } from '../race/rules/events';
import { finishRace, NA_FINISH } from '../race/rules/finish';
import { stapNa } from '../race/step';
import { maakRemlijn } from '../race/view/brakeline';
import { AUTO_EXTRAS } from '../race/view/scenecar';
import { VLAM, zetVlamKleur } from '../race/view/smoke';
import { maakOpspat } from '../race/view/spray';
import { maakLampSpiegels } from '../race/view/wetlamps';
import { geluid } from '../sound/sound';
import { maakRegen } from '../track/rain';
import { RESULTAAT_DELEN, toonUitslag } from '../ui/result';
import { toonBeloning } from '../ui/reward';

/** What joins a race, each list in the order in which it runs. */
export function legRaceLagen(): void {
  TOETSEN.push({ naam: 'locked circuits', mag: circuitBeschikbaar });
  AANSLUITING.readInput = readInput;
  AANSLUITING.finishRace = finishRace;

  spelerLook.extend('own looks', () => () => cosActief(true));
  AUTO_EXTRAS.push(
    {
      naam: 'start numbers',
      voeg: (_, car) => {
        const body = car.group?.children[0];
        if (body instanceof THREE.Mesh) voegNummersToe(body, car.type, car.number);
      },
    },
    {
      naam: 'boost flames',
      when: (_, car) => car.isPlayer,
      voeg: () => zetVlamKleur(cosItem('vlam', spelerLook().vlam).kleur ?? VLAM),
    },
    { naam: 'remlichten', voeg: (_, car) => voegRemlichtenToe(car) },
  );
  RACE_FEATURES.push(
    {
      naam: 'remlijn',
      when: (race) => race.path.soort !== 'stunt',
      start: (race, e) => maakRemlijn(race, e.raceGroup),
    },
    { naam: 'koplampen', start: koplampBundels },
    {
      naam: 'regen',
      when: ({ weer }) => weer === 'regen',
      start: (race, e) => {
        maakRegen(e, e.raceGroup, race.path, race.theme);
        maakOpspat(race, e);
        maakLampSpiegels(race, e);
      },
    },
  );

  stapNa('input', {
    naam: 'perfect start',
    fase: 'aftellen',
    eigen: true,
    stap: (race) => spektakelAftellen(race),
  });
  stapNa('collisions', { naam: 'race events', eigen: true, stap: spektakelStap });
  MUNT_STAPPEN.push(muntStap);
  OP_SEIN.push((sein) => {
    if (sein === 'perfect' && state) geefRaceMunten(state, START_MUNTEN, 'start');
  });
  OP_MUNTEN.push((n) => geluid.ui('munten', Math.min(8, 1 + Math.round(n / 3))));

  AUTO_DELEN.push(updateRemlichten, (_, car) => wielLod(car));
  FRAME_PARTS.unshift({ naam: 'controller buttons', eigen: true, teken: padTussenStappen });

  NA_FINISH.push(
    {
      naam: 'beloning',
      werk: (uitslag) => {
        const { race, gehaald, positie, record } = uitslag;
        if (gehaald) uitslag.beloning = carriereNaRace(race, positie, record?.totaal ?? false);
      },
    },
    { naam: 'result screen', werk: toonUitslag },
  );
  RESULTAAT_DELEN.push(toonBeloning);
}
