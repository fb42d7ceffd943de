import { eigen } from '../core/storage';

/** How the engine of a car type sounds. */
export interface Karakter {
  /** idle and top engine speed (rpm) */
  stationair: number;
  max: number;
  cil: number;
  golf: OscillatorType;
  /** brightness (Hz), roughness and weight of the synthesised part */
  filter: number;
  ruw: number;
  sub: number;
  /** number of gears */
  schakel: number;
  /** playback rates of the single recording at idle and at the top */
  r0: number;
  r1: number;
  elektrisch?: true;
}

type Rij = [number, number, number, OscillatorType, number, number, number, number, number, number];

const motor = ([stationair, max, cil, golf, filter, ruw, sub, schakel, r0, r1]: Rij): Karakter => ({
  stationair,
  max,
  cil,
  golf,
  filter,
  ruw,
  sub,
  schakel,
  r0,
  r1,
});

// idle, top, cylinders, wave, brightness, roughness, weight, gears, rates
export const KARAKTER: Record<string, Karakter> = {
  formule: motor([4200, 12500, 6, 'sawtooth', 3200, 2.2, 0.25, 7, 1.45, 3.5]),
  rally: motor([2600, 8200, 4, 'sawtooth', 1800, 4.5, 0.45, 5, 1.0, 2.6]),
  vulcano: motor([2400, 9200, 12, 'sawtooth', 2400, 2.8, 0.5, 7, 1.1, 2.8]),
  furia: motor([2800, 10800, 10, 'sawtooth', 3000, 3.2, 0.35, 7, 1.25, 3.2]),
  retro: motor([1700, 7000, 8, 'square', 1400, 4.2, 0.7, 5, 0.75, 2.0]),
  divez: motor([1300, 5600, 8, 'square', 900, 5.5, 0.95, 4, 0.6, 1.6]),
  elektra: {
    ...motor([6000, 22000, 2, 'sine', 6000, 0.2, 0.15, 1, 1.0, 1.0]),
    elektrisch: true,
  },
  audax: motor([1900, 7800, 8, 'square', 1500, 3.6, 0.65, 8, 0.85, 2.3]),
  bavaro: motor([2000, 7900, 8, 'sawtooth', 1700, 3.2, 0.55, 8, 0.9, 2.4]),
  brute: motor([1200, 5800, 8, 'square', 850, 5.8, 1.0, 5, 0.6, 1.7]),
  trail: motor([1300, 6000, 6, 'square', 950, 5.2, 0.9, 5, 0.65, 1.8]),
  stallion: motor([1500, 7200, 8, 'square', 1100, 4.8, 0.95, 6, 0.7, 2.0]),
  volks: motor([2600, 7600, 4, 'sawtooth', 2000, 3.8, 0.35, 6, 1.0, 2.6]),
  tokai: motor([2400, 8200, 4, 'sawtooth', 2200, 3.2, 0.3, 5, 1.05, 2.7]),
  skyrunner: motor([2300, 8800, 6, 'sawtooth', 2300, 2.8, 0.4, 6, 1.05, 2.8]),
  hyper: motor([2600, 10500, 12, 'sawtooth', 2800, 2.4, 0.4, 7, 1.2, 3.1]),
  gt: motor([1900, 7600, 8, 'square', 1300, 3.2, 0.7, 6, 0.8, 2.15]),
};

/** A type without a row of its own sounds as a formula car with the loops of a V8. */
export const karakter = (type: string): Karakter => eigen(KARAKTER, type) ?? KARAKTER.formule;

/** Engine speeds (rpm) of a family's three loops. assets/engines.mjs makes them. */
export const FAM_RPM = {
  v8: [2200, 4300, 6700],
  zwaar: [1400, 2900, 4900],
  v10: [3000, 6200, 9800],
  v12: [2800, 5600, 8900],
  i4: [2600, 5100, 7700],
  i6: [2500, 5000, 8000],
  f1: [4600, 8200, 12200],
} as const;

export type Familie = keyof typeof FAM_RPM;

export const MOTOR_FAM: Record<string, Familie> = {
  formule: 'f1',
  rally: 'i4',
  vulcano: 'v12',
  furia: 'v10',
  retro: 'v8',
  divez: 'zwaar',
  audax: 'v8',
  bavaro: 'v8',
  brute: 'zwaar',
  trail: 'zwaar',
  stallion: 'v8',
  volks: 'i4',
  tokai: 'i4',
  skyrunner: 'i6',
  hyper: 'v12',
  gt: 'v8',
};

export const familie = (type: string): Familie | null =>
  karakter(type).elektrisch ? null : (eigen(MOTOR_FAM, type) ?? 'v8');

/** A loop holds whole engine cycles (two turns each), about a second of them. */
export function lusDuur(rpm: number): number {
  const cycli = Math.round(rpm / 120);
  return (cycli * 120) / rpm;
}
