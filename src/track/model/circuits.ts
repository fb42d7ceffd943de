/** The circuits, and the measures that every road shares. */
import type { Vec3 } from '../../core/base/math';
import gp from '../../data/gp.json';
import { pointsOf } from './points';
import type { CircuitDef, Section } from './types';
import { WORLD_ROUTES } from './worldroutes';

/** Metres between two samples of a track path. */
export const STEP = 4;
/** Half the road's width (m); the kerb starts here. */
export const ROAD_HALF = 6.2;
export const KERB_W = 0.9;
/** Outer edge of the kerb, from the middle of the road. */
export const ROAD_EDGE = ROAD_HALF + KERB_W;
/** Width of the verge outside the kerb (m). */
export const GRASS_W = 9;
/** Heading per unit of curve and step (rad). The same everywhere, so that a bend of a given
 * strength is equally sharp on every circuit. */
export const HEADING_PER_CURVE = 0.0205;

/** Bend strengths of the sections (curve units). */
const CURVE = { NONE: 0, EASY: 2.1, MEDIUM: 3.6, HARD: 5.4, HAIRPIN: 8.6 } as const;
/** Heights gained over a section (m). */
export const HILL = { NONE: 0, LOW: 9, MEDIUM: 20, HIGH: 33 } as const;

export const sec = (len: number, curve?: number, hill?: number): Section => ({
  len,
  curve: curve || 0,
  hill: hill || 0,
});

const { EASY, MEDIUM, HARD, HAIRPIN } = CURVE;
const { LOW, MEDIUM: MID, HIGH } = HILL;

const gpPoints = (id: keyof typeof gp): Vec3[] => pointsOf(gp[id]);

/**
 * Every track there is, in the order of the menus. Other subsystems append theirs. The texts are
 * Dutch source texts: whoever shows one passes it through `__t`.
 */
export const CIRCUITS: CircuitDef[] = [
  {
    id: 'nurburgring',
    naam: 'Eifelring',
    kort: 'Lang, glooiend en legendarisch, door de bossen van de Eifel.',
    laps: 3,
    parSeconds: 58,
    theme: 'dag',
    sections: [
      sec(340),
      sec(110, EASY),
      sec(150, 0, LOW),
      sec(95, MEDIUM),
      sec(75, -MEDIUM),
      sec(170, 0, MID),
      sec(130, HARD, HIGH),
      sec(190, 0, -HIGH),
      sec(115, -HARD),
      sec(210),
      sec(175, HAIRPIN, LOW),
      sec(150),
      sec(130, -MEDIUM, -MID),
      sec(180),
      sec(100, EASY),
    ],
  },
  {
    id: 'kust',
    naam: 'Kustbaan',
    kort: 'Lange rechte stukken en zacht glooiende bochten langs zee.',
    laps: 3,
    parSeconds: 62,
    theme: 'avond',
    sections: [
      sec(350),
      sec(150, EASY, LOW),
      sec(300, 0, -MID),
      sec(165, MEDIUM, LOW),
      sec(250, 0, MID),
      sec(130, -EASY, -LOW),
      sec(360, 0, -MID),
      sec(180, MEDIUM, LOW),
      sec(200, 0, LOW),
      sec(150, -MEDIUM, -LOW),
      sec(265, 0, 2),
    ],
  },
  {
    id: 'duin',
    naam: 'Duincircuit',
    kort: 'Haarspeldbocht en een chicane — voor de echte uitdaging.',
    laps: 3,
    parSeconds: 70,
    theme: 'zand',
    sections: [
      sec(215),
      sec(100, HARD, LOW),
      sec(100, 0, LOW),
      sec(75, MEDIUM, -LOW),
      sec(75, -MEDIUM),
      sec(75, MEDIUM, LOW),
      sec(165, 0, -MID),
      sec(180, HAIRPIN),
      sec(150, 0, MID),
      sec(130, -HARD, -LOW),
      sec(200, 0, -LOW),
      sec(115, EASY),
      sec(180),
    ],
  },
  {
    id: 'berg',
    naam: 'Bergcircuit',
    kort: 'Pittige hoogteverschillen — hou de auto onder controle bergop én bergaf.',
    laps: 3,
    parSeconds: 76,
    theme: 'alpen',
    sections: [
      sec(230, 0, MID),
      sec(130, MEDIUM, HIGH),
      sec(180, 0, -HIGH),
      sec(150, -MEDIUM, -MID),
      sec(215, 0, LOW),
      sec(115, HARD, MID),
      sec(165, 0, -MID),
      sec(150, -HARD),
      sec(200, 0, HIGH),
      sec(130, EASY, -HIGH),
      sec(180),
    ],
  },
  {
    id: 'nacht',
    naam: 'Nachtcircuit',
    kort: 'Het moeilijkste circuit: technisch, snel van richting wisselend — en in het donker.',
    laps: 3,
    parSeconds: 82,
    theme: 'nacht',
    sections: [
      sec(180),
      sec(85, HARD),
      sec(60, -HARD),
      sec(60, HARD),
      sec(130, 0, MID),
      sec(150, HAIRPIN),
      sec(130, 0, -MID),
      sec(75, -MEDIUM),
      sec(75, MEDIUM),
      sec(75, -MEDIUM),
      sec(165, 0, LOW),
      sec(130, -HAIRPIN, LOW),
      sec(165, 0, -LOW),
      sec(100, HARD),
      sec(165, 0, -LOW),
    ],
  },
  {
    id: 'ijsland',
    naam: 'IJsland',
    kort: 'Sneeuw, zwart lavagesteente, een bevroren meer en het noorderlicht boven de gletsjer.',
    laps: 3,
    parSeconds: 72,
    theme: 'ijs',
    sections: [
      sec(300),
      sec(140, EASY, LOW),
      sec(115, -MEDIUM),
      sec(90, MEDIUM),
      sec(210, 0, -LOW),
      sec(170, 7),
      sec(170, 0, MID),
      sec(115, -HARD, -MID),
      sec(250, 0, MID),
      sec(125, EASY, LOW),
      sec(80, -MEDIUM),
      sec(80, MEDIUM, -LOW),
      sec(230, 0, -MID),
    ],
  },
  {
    id: 'gp-nurburgring',
    naam: 'Eifel GP',
    kort: 'Een Grand Prix-baan in de Eifel: 5,1 km met een snelle arena, een lange haarspeld en een chicane vlak voor de finish.',
    label: 'GP · Eifel, Duitsland',
    soort: 'gp',
    bochten: 15,
    laps: 3,
    parSeconds: 120,
    theme: 'dag',
    relief: 0.7,
    punten: gpPoints('gp-nurburgring'),
  },
  {
    id: 'gp-zandvoort',
    naam: 'Duinen GP',
    kort: 'Het Nederlandse duincircuit: 4,3 km door de duinen, met een kombocht na het rechte stuk en snelle bochten over de duintoppen.',
    label: 'GP · duinen, Nederland',
    soort: 'gp',
    bochten: 14,
    laps: 3,
    parSeconds: 100,
    theme: 'dag',
    relief: 0.75,
    punten: gpPoints('gp-zandvoort'),
  },
  {
    id: 'gp-spa',
    naam: 'Ardennen GP',
    kort: 'De langste en wildste: 7 km door de Ardennen, met een steile klim na de start en 100 m hoogteverschil.',
    label: 'GP · Ardennen, België',
    soort: 'gp',
    bochten: 19,
    laps: 3,
    parSeconds: 155,
    theme: 'alpen',
    relief: 1,
    punten: gpPoints('gp-spa'),
  },
  {
    id: 'gp-monza',
    naam: 'Lombardije GP',
    kort: 'De tempel van snelheid: 5,8 km lange rechte stukken, snelle chicanes en een lange kombocht naar de finish.',
    label: 'GP · koninklijk park, Italië',
    soort: 'gp',
    bochten: 11,
    laps: 3,
    parSeconds: 128,
    theme: 'zand',
    relief: 0.22,
    punten: gpPoints('gp-monza'),
  },
  {
    id: 'gp-silverstone',
    naam: 'Vliegveld GP',
    kort: 'Het oude vliegveld: 5,9 km snelle bochten en een razendsnelle slinger door het midden.',
    label: 'GP · Engeland',
    soort: 'gp',
    bochten: 18,
    laps: 3,
    parSeconds: 132,
    theme: 'avond',
    relief: 0.2,
    punten: gpPoints('gp-silverstone'),
  },
  {
    id: 'gp-suzuka',
    naam: 'Achtvorm GP',
    kort: 'De enige achtvorm: 5,8 km met S-bochten, een lange haarspeld, een supersnelle bocht en een brug over de baan zelf.',
    label: 'GP · Japan',
    soort: 'gp',
    bochten: 18,
    laps: 3,
    parSeconds: 131,
    theme: 'dag',
    relief: 0.55,
    punten: gpPoints('gp-suzuka'),
  },
  {
    id: 'gp-monaco',
    naam: 'Rivièra GP',
    kort: 'Een echt stratencircuit: 3,3 km tussen de flats door, omhoog naar het casino, de haarspeld en langs de haven.',
    label: 'GP · straatcircuit, Rivièra',
    soort: 'gp',
    bochten: 19,
    laps: 3,
    parSeconds: 92,
    theme: 'dag',
    relief: 0.6,
    punten: gpPoints('gp-monaco'),
  },
  ...WORLD_ROUTES,
];

/** The circuit of an id; an unknown id gives the first one, never nothing. */
export const circuitById = (id: string): CircuitDef =>
  CIRCUITS.find((c) => c.id === id) ?? CIRCUITS[0];
