/** The three long country roads, with what one meets along them. */
import routes from '../../data/routes.json';
import { pointsOf } from './points';
import type { CircuitDef } from './types';

/**
 * The distances under `wereld` are plain metres from the start line, not tied to points, so a
 * change to a route's points that shifts the road means measuring them again. The pairs differ in
 * meaning: `dorpen` holds a start and a length, `drift` a start and an end. In the first entry the
 * village runs from 30.5 to 30.5 + 395.7 = 426.2 m, 18.2 m short of the camera at 444.4, while the
 * drift zone 1233 to 1418 is 185 m long. `buildPath` leaves `wereld` out of its path, so these
 * sights must be read from the definition.
 */
export const WORLD_ROUTES: readonly CircuitDef[] = [
  {
    id: 'w-mexico',
    naam: 'Baja Pueblo',
    kort: 'Door de Mexicaanse woestijn: een dorp met kleurrijke huisjes, een witte kerk en marktkramen, cactussen en rode rotsen.',
    label: 'STAD · MEXICO · WOESTIJN',
    soort: 'wereld',
    bochten: 10,
    laps: 2,
    parSeconds: 78,
    theme: 'mexico',
    relief: 1,
    punten: pointsOf(routes['w-mexico']),
    wereld: {
      dorpen: [[30.5, 395.7]],
      flitsers: [444.4, 1953],
      drift: [[1233, 1418]],
    },
  },
  {
    id: 'w-boer',
    naam: 'Boerenland',
    kort: "Over smalle polderwegen langs akkers, rode schuren, silo's, koeien en windmolens. Pas op voor de haakse bochten!",
    label: 'STAD · PLATTELAND · POLDER',
    soort: 'wereld',
    bochten: 7,
    laps: 2,
    parSeconds: 81,
    theme: 'dag',
    relief: 1,
    punten: pointsOf(routes['w-boer']),
    wereld: {
      dorpen: [[1542, 175.7]],
      flitsers: [412.2, 2145],
      drift: [[1056, 1239]],
    },
  },
  {
    id: 'w-kust',
    naam: 'Kustweg',
    kort: 'Een slingerende kustweg bij zonsondergang, langs de zee, strandhuisjes, een vuurtoren en hoge kliffen.',
    label: 'STAD · KUST · ZONSONDERGANG',
    soort: 'wereld',
    bochten: 15,
    laps: 2,
    parSeconds: 82,
    theme: 'avond',
    relief: 1.7,
    punten: pointsOf(routes['w-kust']),
    wereld: {
      dorpen: [[20, 260]],
      flitsers: [330, 2740],
      drift: [[1245, 1425]],
      vuurtoren: [1284, 36],
    },
  },
];
