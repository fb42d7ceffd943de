/** The handling modes: how the cars feel, and which mode the player chose. */
import { storeSetting } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { state } from './state';
import type { CarState, RaceState } from './types';

export type HandlingId = 'race' | 'arcade' | 'simulatie' | 'drift' | 'basis';

/** One way in which the car can feel. All are factors, 1 is neutral, unless told. */
export interface HandlingMode {
  grip: number;
  rem: number;
  /** share of the bend that the car follows by itself */
  hulp: number;
  /** how fast the steering builds up, and how fast it returns */
  op: number;
  terug: number;
  /** turning rate while drifting */
  drift: number;
  /** how far the body stands across the road in a drift */
  driftHoek: number;
  /** lowest speed at which a drift begins */
  driftMin: number;
  acc: number;
  /** roll, pitch and springing of the drawn body */
  roll: number;
  pitch: number;
  veer: number;
  /** grip gained by braking, as a share */
  trail: number;
  /** speed of time on loop-and-jump tracks */
  K: number;
  /** a sprung body, faster cars and steering that calms down with speed */
  lijf: boolean;
}

/** The handling modes. */
const GK219_STANDEN: Readonly<Record<HandlingId, HandlingMode>> = {
  race: {
    grip: 1.06,
    rem: 1.12,
    hulp: 0.85,
    op: 0.92,
    terug: 0.9,
    drift: 1.2,
    driftHoek: 1.15,
    driftMin: 0.9,
    acc: 1,
    roll: 1.3,
    pitch: 1.4,
    veer: 1,
    trail: 0.06,
    K: 1,
    lijf: true,
  },
  arcade: {
    grip: 1.18,
    rem: 1.15,
    hulp: 1.15,
    op: 1.05,
    terug: 1,
    drift: 1.3,
    driftHoek: 1.1,
    driftMin: 0.85,
    acc: 1.12,
    roll: 1,
    pitch: 1,
    veer: 0.6,
    trail: 0,
    K: 1,
    lijf: true,
  },
  simulatie: {
    grip: 0.96,
    rem: 1.05,
    hulp: 0.55,
    op: 0.8,
    terug: 0.85,
    drift: 0.85,
    driftHoek: 0.85,
    driftMin: 1.1,
    acc: 0.94,
    roll: 1.9,
    pitch: 2,
    veer: 1.5,
    trail: 0.1,
    K: 0.95,
    lijf: true,
  },
  drift: {
    grip: 0.92,
    rem: 1,
    hulp: 0.9,
    op: 0.95,
    terug: 0.9,
    drift: 1.65,
    driftHoek: 1.55,
    driftMin: 0.7,
    acc: 1.05,
    roll: 1.7,
    pitch: 1.4,
    veer: 1.1,
    trail: 0.03,
    K: 1,
    lijf: true,
  },
  basis: {
    grip: 1,
    rem: 1,
    hulp: 1,
    op: 1,
    terug: 1,
    drift: 1,
    driftHoek: 1,
    driftMin: 1,
    acc: 1,
    roll: 1,
    pitch: 1,
    veer: 0,
    trail: 0,
    K: 1.25,
    lijf: false,
  },
};

/** The modes in the order of the choice. */
export const GK219_VOLGORDE: readonly HandlingId[] = [
  'race',
  'arcade',
  'simulatie',
  'drift',
  'basis',
];

/** The player's handling before any mode. */
const GK219_ARCADE0 = { grip: 1.1, brake: 1.22, help: 0.52 } as const;

/** The player's handling in force: extra grip, extra braking, and the share of self-steering. */
export const ARCADE = { grip: 0, rem: 0, hulp: 0 };

const KEY = 'gk219-rij';
const STANDARD: HandlingId = 'race';

const isHandlingMode = (id: string | null): id is HandlingId =>
  id !== null && Object.hasOwn(GK219_STANDEN, id);

let stand: HandlingId = STANDARD;

/** Brings ARCADE in line with the mode in force. */
function gk219Pas(): void {
  const m = GK219_STANDEN[stand];
  ARCADE.grip = GK219_ARCADE0.grip * m.grip;
  ARCADE.rem = GK219_ARCADE0.brake * m.rem;
  ARCADE.hulp = GK219_ARCADE0.help * m.hulp;
}
gk219Pas();

/** The handling mode in force: its name, its figures, and its speed of time on stunt tracks. */
export const gk219Stand = (): HandlingId => stand;
export const gk219R = (): HandlingMode => GK219_STANDEN[stand];
export const gk219K = (): number => GK219_STANDEN[stand].K;

/** Takes the stored mode, once at start-up and whenever another save is put in its place. */
export function restoreHandling(): void {
  const id = store.read(KEY);
  stand = isHandlingMode(id) ? id : STANDARD;
  gk219Pas();
}

/** The player's choice. It holds from the next step on, also in the middle of a race. */
export function gk219Kies(id: HandlingId): void {
  stand = id;
  gk219Pas();
  if (state) state.pkF = null;
  storeSetting(KEY, id);
}

export const handlingTitle = (): string => gkT('Rijgevoel', 'Handling', 'Fahrgefühl', 'Conducción');

/** Name and explanation of every mode. */
export const gk219Namen = (): Record<HandlingId, [string, string]> => ({
  race: [
    gkT('Race', 'Race', 'Rennen', 'Carrera'),
    gkT(
      'Aanbevolen. Strak op de weg, voelbaar gewicht, remmen voor de bocht loont en driften gaat soepel.',
      'Recommended. Planted on the road, you feel the weight, braking before a corner pays off and drifting is smooth.',
      'Empfohlen. Satt auf der Straße, spürbares Gewicht, Bremsen vor der Kurve lohnt sich.',
      'Recomendado. Pegado a la carretera, se nota el peso y derrapar es fluido.',
    ),
  ],
  arcade: [
    'Track',
    gkT(
      'Heel veel grip, scherp sturen, kort op de rem en je glijdt de bocht door.',
      'Lots of grip, sharp steering, tap the brake and slide through.',
      'Viel Grip, scharfe Lenkung, kurz bremsen und durch die Kurve rutschen.',
      'Mucho agarre y dirección rápida.',
    ),
  ],
  simulatie: [
    'GT',
    gkT(
      'Zwaarder, minder hulp, de auto duikt bij remmen en helt over in de bocht.',
      'Heavier, less assist, the car dives under braking and leans in corners.',
      'Schwerer, weniger Hilfe, das Auto taucht beim Bremsen ein.',
      'Más peso y menos ayuda.',
    ),
  ],
  drift: [
    'Drift',
    gkT(
      'Lange, scheurende slides. Tik op de rem in de bocht en hou hem dwars.',
      'Long, screaming slides. Tap the brake in a corner and hold it sideways.',
      'Lange Drifts.',
      'Derrapes largos.',
    ),
  ],
  basis: [
    gkT('Basis', 'Classic', 'Klassisch', 'Clásico'),
    gkT(
      'Zonder vering en zonder extra snelheid: de auto rijdt strak en voorspelbaar.',
      'No suspension and no extra speed: the car drives tight and predictable.',
      'Ohne Federung und ohne Extra-Tempo: das Auto fährt straff und berechenbar.',
      'Sin suspensión ni velocidad extra: el coche va firme y previsible.',
    ),
  ],
});

/**
 * Grip factor from the weight that moves forward under braking and back under power. `steer` is
 * the steering of the step before.
 */
export function gk219Gewicht(
  { input }: Pick<RaceState, 'input'>,
  car: CarState,
  dt: number,
  steer: number,
): number {
  const { trail } = gk219R();
  if (trail === 0) {
    car._w9 = 0;
    return 1;
  }
  let target = 0;
  if (input && input.rem > 0) target = trail;
  else if (input && input.gas > 0.8 && Math.abs(steer) > 0.5) target = -0.5 * trail;
  car._w9 += (target - car._w9) * Math.min(1, 5 * dt);
  return 1 + car._w9;
}
