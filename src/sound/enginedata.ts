/** How the engine of each car type sounds. */
import { ownValue } from '../core/base/storage';
import type { EngineFamily, EngineRow } from '../data/cars/car';
import { carTable } from '../data/cars/list';

/** How the engine of a car type sounds. */
export interface EngineCharacter {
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

const motor = ([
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
]: EngineRow): EngineCharacter => ({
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

const KARAKTER: Record<string, EngineCharacter> = carTable(
  ({ engine, electric }) => engine && { ...motor(engine), ...(electric && { elektrisch: true }) },
);

/** A type without a row of its own sounds as a formula car with the loops of a V8. */
export const engineCharacter = (type: string): EngineCharacter =>
  ownValue(KARAKTER, type) ?? KARAKTER.formule;

/** Engine speeds (rpm) of a family's three loops. assets/engines.mjs makes them. */
export const FAM_RPM = {
  v8: [2200, 4300, 6700],
  zwaar: [1400, 2900, 4900],
  v10: [3000, 6200, 9800],
  v12: [2800, 5600, 8900],
  i4: [2600, 5100, 7700],
  i6: [2500, 5000, 8000],
  f1: [4600, 8200, 12200],
} as const satisfies Record<EngineFamily, readonly number[]>;

const MOTOR_FAM: Record<string, EngineFamily> = carTable((car) => car.engineFamily);

export const engineFamily = (type: string): EngineFamily | null =>
  engineCharacter(type).elektrisch ? null : (ownValue(MOTOR_FAM, type) ?? 'v8');

/** A loop holds whole engine cycles (two turns each), about a second of them. */
export function loopLength(rpm: number): number {
  const cycles = Math.round(rpm / 120);
  return (cycles * 120) / rpm;
}
