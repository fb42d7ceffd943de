/**
 * A new player who presses nothing but what the game offers most largely: on a result the large button,
 * in the menu the start button, in workshop and showroom what buys. All of it on one day. One career is
 * luck: `--careers 6` plays several and gives their averages.
 */
import { parseArgs } from 'node:util';
import { magType, putTriedOnBack, raceType } from '../../src/career/garagecar';
import { GK_EDEL_PRIJS, gkEdel } from '../../src/career/gems';
import { type BuyOption, nextGoal, nextStep } from '../../src/career/guide';
import { acceptLevel } from '../../src/career/level';
import { claimChest, claimMission, claimReeks, missionList } from '../../src/career/missions';
import { type Offer, offerAfter } from '../../src/career/nextrace';
import { rememberOpen } from '../../src/career/openbonus';
import { pay } from '../../src/career/purchase';
import { carriereNaRace } from '../../src/career/reward';
import { gkDirectKopen } from '../../src/career/showroom';
import { koopUpgrade } from '../../src/career/stages';
import { sterrenTotaal } from '../../src/career/stars';
import { gkHelemaalOpnieuw } from '../../src/career/startover';
import { claimTrofee, TROFEEEN } from '../../src/career/trophies';
import { pk, tnPP } from '../../src/career/tuning';
import { CARR_ORDE, circuitSlot, openLijst } from '../../src/career/unlock';
import { credits } from '../../src/career/wallet';
import { rng } from '../../src/core/base/noise';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { setUpReward } from '../../src/layers/reward';
import { volgorde } from '../../src/race/model/order';
import { registreerRecord } from '../../src/race/rules/records';
import { raceNiveau } from '../../src/race/setup/settings';
import { circuitById } from '../../src/track/model/circuits';
import { leaveLentRace, pointAtGoal, setOut } from '../../src/ui/career/goalrace';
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

/** The workshop offers on, part by part, while a circuit waits for horsepower that can be paid. */
async function buyOn(first: BuyOption): Promise<void> {
  let bought = await buy(first);
  while (bought && nextGoal()?.power) {
    const step = nextStep();
    bought = step.what === 'buy' && (await buy(step.option));
  }
}

/** Shown in the showroom, a car is bought where it has to be, and taken. */
async function takeCar(type: string): Promise<void> {
  if (magType(type) || (await gkDirectKopen(type))) keuze.type = type;
}

function collect(): void {
  claimReeks();
  for (const { id } of missionList()) claimMission(id);
  claimChest();
  for (const { id } of TROFEEEN) claimTrofee(id);
}

/** The start button, and that of the picker, which it opens. */
function fromMenu(): string {
  leaveLentRace();
  pointAtGoal(nextGoal());
  return keuze.circuit ?? '';
}

/** Presses the large button of a result, and what comes up after it, until a race begins: where. */
async function goOn(id: string, offer: Offer | null): Promise<string> {
  if (!offer) return id;
  if (offer.what === 'race') {
    if (offer.easier) acceptLevel(offer.level);
    else setOut(offer.circuit, offer.goal);
    return offer.circuit;
  }
  leaveLentRace();
  if (offer.what === 'buy') await buyOn(offer.option);
  else await takeCar(offer.type);
  return fromMenu();
}

interface Outcome {
  id: string;
  /** against others, not against the clock */
  fight: boolean;
  level: LevelId;
  offer: Offer | null;
  place: number;
  /** to the nearest other car, and before the best of them (s) */
  gap: number;
  lead: number;
  seconds: number;
}

/** Races and books the result as the game does. */
function race(id: string, hands: ReturnType<typeof player>): Outcome {
  const stunt = circuitById(id).soort === 'stunt';
  let place = 0;
  const level = raceNiveau();
  const { race, tijden } = driveRace(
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
  const [mine, ...others] = tijden;
  return {
    id,
    fight: !stunt,
    level,
    offer: offerAfter(race, place > 0, place),
    place,
    gap: Math.min(...others.map((t) => Math.abs(t - mine))),
    lead: Math.min(...others) - mine,
    seconds: mine,
  };
}

/** Between two races: result, menu, workshop (s). */
const MENUS = 45;
/** From this race on a career is past its beginning. */
const SETTLED = 13;

interface Career {
  outcomes: Outcome[];
  /** the race that opened the last circuit, or 0 */
  allOpen: number;
  /** most races in a row until then that opened nothing */
  longest: number;
}

/** So many races of a career from an empty start; `tell` hears of each. */
async function play(
  skill: Parameters<typeof player>[0],
  luck: number,
  most: number,
  tell: (line: string) => void,
): Promise<Career> {
  // A career is the same every time, whatever was played before.
  Math.random = rng(868 + luck);
  gkHelemaalOpnieuw();
  putTriedOnBack();
  rememberOpen();
  const hands = player(skill, 71 + luck);
  const open = new Set(openLijst());
  const outcomes: Outcome[] = [];
  let id = fromMenu();
  let news = 0;
  let longest = 0;
  let allOpen = 0;
  while (outcomes.length < most) {
    const outcome = race(id, hands);
    outcomes.push(outcome);
    collect();
    const fresh = openLijst().filter((key) => !open.has(key));
    for (const key of fresh) open.add(key);
    const n = outcomes.length;
    if (fresh.length > 0) news = n;
    if (!allOpen) {
      longest = Math.max(longest, n - news);
      if (CARR_ORDE.every((id) => circuitSlot(id) === null)) allOpen = n;
    }
    const type = raceType();
    tell(
      `${String(n).padStart(4)}  P${outcome.place} ${outcome.gap.toFixed(1).padStart(5)} ${id.padEnd(15)} ${outcome.level.padEnd(8)} ${pk(type)} pk ${tnPP(type)} PP ${credits.saldo} tokens ${gkEdel().n} gems ${sterrenTotaal()} stars ${fresh.length ? `opened ${fresh.join(', ')}` : ''}`,
    );
    const { offer } = outcome;
    tell(
      `      ${!offer ? 'again' : offer.what === 'buy' ? `buy ${offer.option.naam}` : offer.what}`,
    );
    id = await goOn(id, offer);
  }
  return { outcomes, allOpen, longest };
}

/** Most races in a row, once settled, that ended below the podium. */
function lostInARow(outcomes: readonly Outcome[]): number {
  let now = 0;
  let most = 0;
  for (const { fight, place } of outcomes.slice(SETTLED - 1)) {
    if (!fight) continue;
    now = place > 3 ? now + 1 : 0;
    most = Math.max(most, now);
  }
  return most;
}

/** Most races in a row on the same circuit. */
function sameInARow(outcomes: readonly Outcome[]): number {
  let now = 0;
  let most = 0;
  outcomes.forEach(({ id }, k) => {
    now = outcomes[k - 1]?.id === id ? now + 1 : 1;
    most = Math.max(most, now);
  });
  return most;
}

/** What careers of one kind of player have in common. */
function summary(careers: Career[], most: number): Record<string, string | number> {
  const mean = (list: number[]): number => list.reduce((sum, n) => sum + n, 0) / list.length;
  const share = (list: Outcome[], test: (o: Outcome) => boolean): string =>
    list.length ? `${Math.round(100 * mean(list.map((o) => Number(test(o)))))} %` : '';
  const fights = (from: number, to = most): Outcome[] =>
    careers.flatMap(({ outcomes }) => outcomes.slice(from, to).filter(({ fight }) => fight));
  const won = ({ place }: Outcome): boolean => place === 1;
  const each = careers.map(({ outcomes }) => outcomes.slice(SETTLED - 1).filter((o) => o.fight));
  const shares = each.map((list) => mean(list.map((o) => Number(won(o)))));
  const early = fights(0, SETTLED - 1);
  const hours = careers.map(
    ({ outcomes, allOpen }) =>
      mean(outcomes.slice(0, allOpen || most).map(({ seconds }) => seconds + MENUS)) *
      ((allOpen || most) / 3600),
  );
  const open = mean(careers.map(({ allOpen }) => allOpen || most)).toFixed(0);
  return {
    'races until all is open': careers.every(({ allOpen }) => allOpen) ? open : `over ${open}`,
    hours: mean(hours).toFixed(1),
    'longest without news': Math.max(...careers.map(({ longest }) => longest)),
    'latest first win': Math.max(...careers.map(({ outcomes }) => outcomes.findIndex(won) + 1)),
    [`won before race ${SETTLED}`]: share(early, won),
    'their mean lead (s)': mean(early.map(({ lead }) => lead)).toFixed(1),
    'won from then on': share(fights(SETTLED - 1), won),
    'least and most': [Math.min(...shares), Math.max(...shares)]
      .map((n) => `${Math.round(100 * n)} %`)
      .join(' '),
    'longest below the podium': Math.max(...careers.map(({ outcomes }) => lostInARow(outcomes))),
    'longest on one circuit': Math.max(...careers.map(({ outcomes }) => sameInARow(outcomes))),
    podium: share(fights(0), ({ place }) => place <= 3),
    'within 3 s': share(fights(0), ({ gap }) => gap <= 3),
  };
}

export async function main(args: string[]): Promise<void> {
  const { values } = parseArgs({
    args,
    options: {
      player: { type: 'string' },
      most: { type: 'string', default: '40' },
      careers: { type: 'string', default: '1' },
    },
  });
  setUpReward();
  const most = Number(values.most);
  const table: Record<string, Record<string, string | number>> = {};
  for (const [name, skill] of Object.entries(PLAYERS)) {
    if (values.player ? name !== values.player : name === 'expert') continue;
    const careers: Career[] = [];
    while (careers.length < Number(values.careers))
      careers.push(await play(skill, careers.length, most, values.player ? console.log : () => {}));
    table[name] = summary(careers, most);
  }
  // One column a player: the rows are many.
  const rows = Object.keys(Object.values(table)[0] ?? {});
  console.table(
    Object.fromEntries(
      rows.map((row) => [
        row,
        Object.fromEntries(Object.entries(table).map(([name, column]) => [name, column[row]])),
      ]),
    ),
  );
}
