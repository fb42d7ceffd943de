/** The workshop's parts with their stages, and the figures behind the performance rating. */
import { carTable } from './cars/list';

/** What tuning does to a car, summed over its parts; 0 where nothing helps. */
export interface TuningEffect {
  /** horsepower */
  pk: number;
  /** shares added to the factors of acceleration, top speed, grip in the dry, grip in the rain,
   * grip in any weather, and braking */
  acc: number;
  top: number;
  grip: number;
  regen: number;
  vgrip: number;
  rem: number;
  /** weight saved (kg) */
  kg: number;
  /** boosts: longer and stronger by a share, and extra charges */
  nduur: number;
  nkracht: number;
  nextra: number;
  /** share of the drive that is missing at low speed */
  lag: number;
  /** 1: loses less speed while drifting */
  lsd1: number;
  /** share of drive gained out of a bend */
  lsd2: number;
  /** share of grip gained at speed */
  aero: number;
  /** 1: calmer over the kerbs */
  kerb: number;
  /** 1: pops when the gas is lifted */
  knal: number;
  /** bonus points in the performance rating */
  punten: number;
}

/** One stage of a part. Its effects are the part's total at that stage, not what it adds. */
export interface TuningStage extends Partial<TuningEffect> {
  /** Dutch name */
  n: string;
  /** price (tokens) */
  p: number;
  /** how far the career must be: 0 is always open */
  kl: 0 | 1 | 2 | 3 | 4;
  /** only for the devil car */
  hel?: true;
}

export type TuningGroup = 'vermogen' | 'weg' | 'licht';

export interface TuningPart {
  id: string;
  groep: TuningGroup;
  icoon: string;
  naam: string;
  wat: string;
  stappen: TuningStage[];
}

/** The groups in the order of the workshop. */
export const TN_GROEPEN: readonly { id: TuningGroup; naam: string }[] = [
  { id: 'vermogen', naam: 'Vermogen' },
  { id: 'weg', naam: 'Weggedrag' },
  { id: 'licht', naam: 'Gewicht en aero' },
];

export const TN_DELEN: readonly TuningPart[] = [
  {
    id: 'motor',
    groep: 'vermogen',
    icoon: '⚙️',
    naam: 'Motortuning',
    wat: 'meer pk: topsnelheid en optrekken',
    stappen: [
      { n: 'Sport', p: 200, kl: 0, pk: 20 },
      { n: 'Club', p: 600, kl: 1, pk: 45 },
      { n: 'Race', p: 1500, kl: 2, pk: 80 },
      { n: 'Pro', p: 3250, kl: 3, pk: 130 },
      { n: 'Hel', p: 8688, kl: 4, pk: 166, hel: true },
    ],
  },
  {
    id: 'turbo',
    groep: 'vermogen',
    icoon: '🌀',
    naam: 'Turbo',
    wat: 'veel extra pk, de hoogste stap heeft turbo-lag',
    stappen: [
      { n: 'Lage toeren', p: 450, kl: 1, pk: 40 },
      { n: 'Midden', p: 1250, kl: 2, pk: 80 },
      { n: 'Hoog', p: 2750, kl: 3, pk: 130, lag: 0.12 },
    ],
  },
  {
    id: 'uitlaat',
    groep: 'vermogen',
    icoon: '💨',
    naam: 'Uitlaat',
    wat: 'een beetje pk en een ander geluid',
    stappen: [
      { n: 'Sport', p: 150, kl: 0, pk: 10 },
      { n: 'Semi-race', p: 350, kl: 1, pk: 20 },
      { n: 'Titanium race', p: 900, kl: 2, pk: 30, knal: 1 },
    ],
  },
  {
    id: 'chip',
    groep: 'vermogen',
    icoon: '💾',
    naam: 'Computerchip',
    wat: 'pk uit je motorcomputer',
    stappen: [
      { n: 'Stap 1', p: 250, kl: 0, pk: 15 },
      { n: 'Stap 2', p: 750, kl: 1, pk: 30 },
      { n: 'Stap 3', p: 1750, kl: 2, pk: 45 },
    ],
  },
  {
    id: 'bak',
    groep: 'vermogen',
    icoon: '🕹️',
    naam: 'Versnellingsbak',
    wat: 'sneller optrekken',
    stappen: [
      { n: 'Korte sportbak', p: 300, kl: 0, acc: 0.04 },
      { n: 'Sequentiële racebak', p: 1000, kl: 2, acc: 0.08, top: -0.01 },
      { n: 'Volledig instelbaar', p: 2250, kl: 3, acc: 0.1 },
    ],
  },
  {
    id: 'nitro',
    groep: 'vermogen',
    icoon: '🔥',
    naam: 'Nitro',
    wat: 'langere, sterkere of een extra boost',
    stappen: [
      { n: 'Langere boost', p: 400, kl: 1, nduur: 0.2 },
      { n: 'Sterkere boost', p: 1100, kl: 2, nduur: 0.2, nkracht: 0.2 },
      { n: 'Extra lading', p: 2500, kl: 3, nduur: 0.2, nkracht: 0.2, nextra: 1 },
    ],
  },
  {
    id: 'banden',
    groep: 'weg',
    icoon: '🛞',
    naam: 'Banden',
    wat: 'grip in de bochten (slicks zijn slecht in de regen)',
    stappen: [
      { n: 'Sport', p: 150, kl: 0, grip: 0.03, regen: 0.03 },
      { n: 'Semi-slick', p: 500, kl: 1, grip: 0.06, regen: 0.04 },
      { n: 'Raceslick', p: 1400, kl: 2, grip: 0.08, regen: 0.02 },
    ],
  },
  {
    id: 'remmen',
    groep: 'weg',
    icoon: '🛑',
    naam: 'Remmen',
    wat: 'korter remmen',
    stappen: [
      { n: 'Sportblokken', p: 150, kl: 0, rem: 0.06 },
      { n: 'Remkit', p: 500, kl: 1, rem: 0.12 },
      { n: 'Keramisch', p: 1600, kl: 2, rem: 0.2 },
    ],
  },
  {
    id: 'vering',
    groep: 'weg',
    icoon: '🔩',
    naam: 'Ophanging',
    wat: 'grip in de bochten en rustiger over de kerbs',
    stappen: [
      { n: 'Sport', p: 250, kl: 0, vgrip: 0.015 },
      { n: 'Verstelbaar', p: 800, kl: 1, vgrip: 0.03, kerb: 1 },
      { n: 'Race', p: 1900, kl: 2, vgrip: 0.04, kerb: 1 },
    ],
  },
  {
    id: 'lsd',
    groep: 'weg',
    icoon: '🔀',
    naam: 'Sperdifferentieel',
    wat: 'makkelijker driften en sneller de bocht uit',
    stappen: [
      { n: 'Stap 1', p: 350, kl: 1, lsd1: 1 },
      { n: 'Stap 2', p: 1000, kl: 2, lsd1: 1, lsd2: 0.05 },
    ],
  },
  {
    id: 'gewicht',
    groep: 'licht',
    icoon: '🪶',
    naam: 'Gewicht',
    wat: 'lichter: sneller optrekken, korter remmen, meer grip',
    stappen: [
      { n: 'Stap 1', p: 200, kl: 0, kg: 40 },
      { n: 'Stap 2', p: 650, kl: 1, kg: 80 },
      { n: 'Stap 3', p: 1600, kl: 2, kg: 130 },
      { n: 'Carbon delen', p: 2500, kl: 3, kg: 160 },
    ],
  },
  {
    id: 'aero',
    groep: 'licht',
    icoon: '✈️',
    naam: 'Aerodynamica',
    wat: 'meer grip bij hoge snelheid, iets lagere topsnelheid',
    stappen: [
      { n: 'Spoiler', p: 400, kl: 1, aero: 0.03, top: -0.01 },
      { n: 'Diffuser en splitter', p: 1200, kl: 2, aero: 0.06, top: -0.01 },
    ],
  },
];

/** Parts that earn bonus points in the performance rating, for every stage bought. */
export const TN_POINTS: Readonly<Record<string, number>> = { nitro: 8, lsd: 8, aero: 8 };

/** Tuning horsepower at which the power factor is 1: the last ordinary stages together. */
export const TN_PK_MAX = 335;
/** Kilograms at which the weight factor is 1. */
export const TN_KG_MAX = 160;

/** Horsepower of each car type before any tuning; a type without a row has TN_PK_OTHERS. */
export const TN_BASIS_PK: Record<string, number> = carTable((car) => car.power);
export const TN_PK_OTHERS = 400;

/** Horsepower by which the three start cars are stronger than their factors would make them. */
export const GK_START_EXTRA: Readonly<Record<string, number>> = carTable((car) => car.startPower);

/** Horsepower at which a car is neither faster nor slower than its type. */
export const GK_PK_REF = 450;

/** Cars made for rough ground: quicker off the line, slower and looser on the road. */
export const AUTO_TERREIN: Record<string, 1> = carTable((car) =>
  car.roughTerrain ? 1 : undefined,
);

/** Performance rating that suits each level. */
export const TN_AANBEVOLEN: Readonly<Record<string, number>> = {
  easy: 120,
  medium: 160,
  hard: 300,
  prof: 420,
  extreme: 560,
};
