/**
 * A new player who does what the goal card says, and buys what the result offers after a lost race,
 * from the first race until every circuit is open. All of it on one day.
 */
import { parseArgs } from 'node:util';
import { C } from '../src/career/career';
import { gkDirectPrijs } from '../src/career/carprices';
import { gkAutoMag, magType, putTriedOnBack, raceType } from '../src/career/garagecar';
import { GK_EDEL_PRIJS, gkEdel } from '../src/career/gems';
import {
  type BuyOption,
  gkKoopLijst,
  gkPkDoel,
  mostPower,
  nextStep,
  starGoal,
  volgendDoel,
} from '../src/career/guide';
import { claimChest, claimMission, claimReeks, missionList } from '../src/career/missions';
import { gkOpenBonus, rememberOpen } from '../src/career/openbonus';
import { pay } from '../src/career/purchase';
import { carriereNaRace } from '../src/career/reward';
import { gkDirectKopen } from '../src/career/showroom';
import { koopUpgrade } from '../src/career/stages';
import { sterrenTotaal } from '../src/career/stars';
import { claimTrofee, TROFEEEN } from '../src/career/trophies';
import { pk, tnPP } from '../src/career/tuning';
import { CARR_ORDE, circuitSlot, hoogsteOpenNiveau, NIV_ORDE } from '../src/career/unlock';
import { credits } from '../src/career/wallet';
import { clamp } from '../src/core/base/math';
import { keuze, type LevelId } from '../src/core/base/settings';
import { CAR_TYPES } from '../src/data/cartypes';
import { setUpReward } from '../src/layers/reward';
import { volgorde } from '../src/race/model/order';
import { registreerRecord } from '../src/race/rules/records';
import { circuitById } from '../src/track/model/circuits';
import { PLAYERS, player } from './driver';
import { driveRace } from './races';
import { stuntPlayer } from './stuntdriver';

async function buy({ soort, id, prijs }: BuyOption): Promise<boolean> {
  if (soort === 'deel') return koopUpgrade(id ?? '');
  const { pk: steps } = gkEdel();
  const type = raceType();
  const give = (): void => {
    steps[type] = Math.min(GK_EDEL_PRIJS.length, (steps[type] ?? 0) + 1);
  };
  return pay({ sleutel: `edel:${type}`, prijs, currency: 'gems', give });
}

/** Who didn't win buys what the result screen offers. */
async function buyOffers(): Promise<void> {
  for (const option of gkKoopLijst().filter(({ kan }) => kan)) await buy(option);
}

/** The cheapest car that can get to this horsepower, once it can be paid. */
async function otherCar(power: number): Promise<boolean> {
  const cost = (type: string): number => (magType(type) ? 0 : gkDirectPrijs(type));
  const [type] = Object.keys(CAR_TYPES)
    .filter((t) => mostPower(t) >= power)
    .sort((a, b) => cost(a) - cost(b));
  if (!magType(type) && !(await gkDirectKopen(type))) return false;
  keuze.type = type;
  console.log(`      now drives the ${type} (${gkAutoMag(type) ? 'owned' : 'free'})`);
  return true;
}

function collect(): void {
  claimReeks();
  for (const { id } of missionList()) claimMission(id);
  claimChest();
  for (const { id } of TROFEEEN) claimTrofee(id);
}

/** The level that this player dares to race on, as an index: lost races bring it down. */
let dares = 1;

/** Where to race: what the start button names, or for stars where most of them are left. */
function choose(wanted?: LevelId): string {
  const level = wanted ?? NIV_ORDE[clamp(dares, 0, NIV_ORDE.indexOf(hoogsteOpenNiveau()))];
  keuze.niveau = level;
  const goal = volgendDoel();
  if (goal && !goal.niveau && !starGoal()) return goal.circuit;
  const stars = (id: string): number => C().sterren[`${id}|${level}`] ?? 0;
  return CARR_ORDE.filter((id) => !circuitSlot(id)).sort((a, b) => stars(a) - stars(b))[0];
}

/** Races and books the result as the game does; gives the place. */
function race(id: string, hands: ReturnType<typeof player>): number {
  const stunt = circuitById(id).soort === 'stunt';
  let place = 0;
  driveRace(
    id,
    {
      readInput: stunt ? stuntPlayer() : hands,
      scoreRace: (r) => {
        const [me] = r.cars;
        place = volgorde(r).indexOf(me) + 1;
        const record = registreerRecord(r, me.finishTime, Math.min(...me.lapTimes), place);
        carriereNaRace(r, place, record.totaal);
      },
    },
    true,
  );
  gkOpenBonus();
  if (!stunt) dares += place === 1 ? 1 : place > 3 ? -1 : 0;
  dares = clamp(dares, 0, NIV_ORDE.length - 1);
  return place;
}

export async function main(args: string[]): Promise<void> {
  const { values } = parseArgs({
    args,
    options: {
      player: { type: 'string', default: 'good' },
      most: { type: 'string', default: '400' },
    },
  });
  const skill = Object.entries(PLAYERS).find(([name]) => name === values.player)?.[1];
  const hands = player(skill);
  setUpReward();
  putTriedOnBack();
  rememberOpen();
  const open = new Set(CARR_ORDE.filter((id) => !circuitSlot(id)));
  for (let n = 1; n <= Number(values.most) && open.size < CARR_ORDE.length; n++) {
    let wanted: LevelId | undefined;
    for (let step = nextStep(); ; step = nextStep()) {
      if (step.what === 'buy' && (await buy(step.option))) continue;
      if (step.what === 'other car' && (await otherCar(gkPkDoel()?.eis ?? 0))) continue;
      if (step.what === 'earn') wanted = step.level;
      break;
    }
    const id = choose(wanted);
    const place = race(id, hands);
    collect();
    // Who saves for a circuit buys nothing else.
    if (place > 1 && !gkPkDoel()) await buyOffers();
    const fresh = CARR_ORDE.filter((id) => !circuitSlot(id) && !open.has(id));
    for (const id of fresh) open.add(id);
    const type = raceType();
    console.log(
      `${String(n).padStart(4)}  P${place} ${id.padEnd(15)} ${(keuze.niveau ?? '').padEnd(8)}`,
      `${pk(type)} pk ${tnPP(type)} PP ${credits.saldo} tokens ${gkEdel().n} gems ${sterrenTotaal()} stars`,
      fresh.length ? `opened ${fresh.join(', ')}` : '',
    );
  }
  console.log(
    `${open.size} of ${CARR_ORDE.length} circuits open; highest level ${hoogsteOpenNiveau()}, ${C().stat?.races ?? 0} races`,
  );
}
