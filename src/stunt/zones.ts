/** What the zones of a stunt track do to a car: timed effects and surfaces. */
import type { RoadSurface } from '../race/model/types';
import type { StuntCarParams, StuntCarState, StuntInput, StuntStepOptions } from './car';
import { AUTO } from './car';
import type { StuntTrack } from './types';

/** How long the timed effects last (s). */
const EFFECT_DUUR: Readonly<Record<string, number>> = {
  motoruit: 6,
  geenstuur: 3.5,
  slowmo: 5,
  reactor: 4,
};
const OTHER_DUUR = 4;

/** What a car has left of its abilities, as factors; `yawResp` is set. */
type Change = Partial<StuntCarParams>;

const SLOWMO: Change = { versnel: 0.6, top: 0.55 };
const ICE: Change = { rem: 0.3, grip: 0.18, bocht: 0.4, yawResp: 0.28 };
/** The first of these that lies under the car counts. */
const SURFACES: Readonly<Partial<Record<RoadSurface, Change>>> = {
  gras: { versnel: 0.8, top: 0.84, rem: 0.6, grip: 0.5, bocht: 0.7, yawResp: 0.75 },
  dirt: { top: 0.9, rem: 0.55, grip: 0.42, bocht: 0.66, yawResp: 0.55 },
  water: { versnel: 0.7, top: 0.78, grip: 0.45, bocht: 0.7, yawResp: 0.6 },
  plastic: { versnel: 1.7, top: 0.92, grip: 0.8, bocht: 0.88, yawResp: 0.85 },
};
const SURFACE_ORDER = Object.keys(SURFACES) as RoadSurface[];

export const active = (car: StuntCarState, kind: string): boolean => car.eff[kind] > 0;

/** Lets the timed effects run on. */
export function countEffects(car: StuntCarState, dt: number): void {
  for (const kind in car.eff) if (car.eff[kind] > 0) car.eff[kind] -= dt;
}

/** Notes what lies under a car on the road. */
export function enterZones({ extra }: StuntTrack, car: StuntCarState): void {
  let surface = SURFACE_ORDER.length;
  car.opIjs = false;
  for (const zone of extra.effecten) {
    if (car.s < zone.s || car.s > zone.s + zone.l) continue;
    const { soort } = zone;
    if (soort === 'ijs') car.opIjs = true;
    else if (soort === 'lanceer') car.lanceer = zone.s;
    else if (soort === 'magneet') car.opMagneet = true;
    else if (soort === 'reset') for (const kind in car.eff) car.eff[kind] = 0;
    else if (Object.hasOwn(SURFACES, soort))
      surface = Math.min(surface, SURFACE_ORDER.indexOf(soort as RoadSurface));
    else {
      if (!active(car, soort)) car.nieuwEffect = soort;
      car.eff[soort] = Object.hasOwn(EFFECT_DUUR, soort) ? EFFECT_DUUR[soort] : OTHER_DUUR;
    }
  }
  car.ondergrond = SURFACE_ORDER[surface] ?? null;
}

/** What the step works with: the car's own abilities and wishes, or what the zones leave of them. */
const params: StuntCarParams = { ...AUTO };
const wishes: Required<StuntInput> = { gas: 0, rem: 0, stuur: 0, drift: false };
export const hands = { auto: params, input: wishes };

function change(by: Change): void {
  params.versnel *= by.versnel ?? 1;
  params.top *= by.top ?? 1;
  params.rem *= by.rem ?? 1;
  params.grip *= by.grip ?? 1;
  params.bocht *= by.bocht ?? 1;
  params.yawResp = by.yawResp ?? params.yawResp;
}

/** Fills `hands` for this step. */
export function takeHands(car: StuntCarState, input: StuntInput, options: StuntStepOptions): void {
  const auto = options.auto ?? AUTO;
  params.versnel = auto.versnel;
  params.top = auto.top;
  params.rem = auto.rem;
  params.stuur = auto.stuur;
  params.grip = auto.grip;
  params.boost = auto.boost;
  params.bocht = auto.bocht;
  params.yawResp = auto.yawResp ?? 1;
  wishes.gas = input.gas;
  wishes.rem = input.rem;
  wishes.stuur = input.stuur;
  wishes.drift = input.drift ?? false;

  const engineOff = active(car, 'motoruit');
  const noSteering = active(car, 'geenstuur');
  const slow = active(car, 'slowmo');
  if (!(engineOff || noSteering || slow || car.opIjs || car.ondergrond)) return;
  wishes.drift = false;
  if (engineOff) wishes.gas = 0;
  if (noSteering) wishes.stuur = 0;
  if (slow) change(SLOWMO);
  if (car.opIjs) change(ICE);
  if (car.ondergrond) change(SURFACES[car.ondergrond] ?? {});
}
