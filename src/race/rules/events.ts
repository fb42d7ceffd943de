/** Moments that a race rewards: a perfect start, a place won, a long drift, the last lap. */
import { __t, formatTime } from '../../core/base/text';
import { shakeCamera, showMessage } from '../model/feedback';
import { driven } from '../model/order';
import { giveSignal } from '../model/signals';
import type { RaceState } from '../model/types';
import { isMakkelijk } from '../setup/settings';

/** A perfect start: gas no longer than this before green, or this soon after it (s). */
const START = { front: 0.3, na: 0.35, boost: 1.3 };
/** Share of a boost charge that an overtake gives; it never completes one by itself. */
const OVERTAKE_CHARGE = 0.3;
const FINE_DRIFT = 1.2;

/** This file's own memory of a race. */
interface EventMemory {
  /** countdown left when the gas went down; null while it is up */
  gasBij: number | null;
  startKlaar: boolean;
  pos: number;
  /** places gained so far */
  overtaken: number;
  last: boolean;
  driftT: number;
  finish: boolean;
}

const memories = new WeakMap<RaceState, EventMemory>();

function memoryOf(race: RaceState): EventMemory {
  let v = memories.get(race);
  if (!v) {
    v = {
      gasBij: null,
      startKlaar: false,
      pos: 0,
      overtaken: 0,
      last: false,
      driftT: 0,
      finish: false,
    };
    memories.set(race, v);
  }
  return v;
}

/** The player's place in the race, from 1. Equal cars leave the player ahead. */
export function spelerPositie(race: RaceState): number {
  const player = race.cars[0];
  let pos = 1;
  for (const o of race.cars) {
    if (o === player) continue;
    const front =
      o.finished && player.finished
        ? o.finishTime < player.finishTime
        : o.finished || (!player.finished && driven(o) > driven(player));
    if (front) pos++;
  }
  return pos;
}

/** During the countdown: remembers when the pedal went down that is still down at green. */
export function spektakelAftellen(race: RaceState): void {
  const v = memoryOf(race);
  if ((race.input?.gas ?? 0) <= 0) v.gasBij = null;
  else v.gasBij ??= race.countdown;
}

function perfectStart(race: RaceState, v: EventMemory): void {
  const gas = (race.input?.gas ?? 0) > 0;
  const tooEarly = v.gasBij !== null && v.gasBij > START.front;
  const easy = isMakkelijk();
  if (easy ? (race.input?.rem ?? 0) <= 0 : gas && !tooEarly) {
    v.startKlaar = true;
    race._sp.perfectStart = true;
    race.boost.actief = Math.max(race.boost.actief, START.boost);
    shakeCamera(race, 0.2);
    showMessage(race, {
      tekst: __t('PERFECTE START!'),
      sub: __t('gratis boost'),
      t: 1.8,
      kleur: '#22c55e',
    });
    giveSignal('perfect');
  } else if (race.raceTime > START.na || (gas && tooEarly)) {
    v.startKlaar = true;
    if (tooEarly && !easy)
      showMessage(race, {
        tekst: __t('Tip'),
        sub: __t('geef pas gas op groen = gratis boost'),
        t: 1.5,
      });
  }
}

function rewardOvertake(race: RaceState, v: EventMemory): void {
  const pos = spelerPositie(race);
  if (v.pos && pos < v.pos && race.raceTime > 1) {
    v.overtaken += v.pos - pos;
    const count = v.overtaken > 1 ? ` · ${v.overtaken} ${__t("auto's ingehaald")}` : '';
    showMessage(race, {
      tekst: pos === 1 ? __t('AAN KOP!') : __t('INGEHAALD!'),
      sub: `P${pos}${count}`,
      t: 1.4,
      kleur: pos === 1 ? '#facc15' : '#ff6600',
      kind: 'moment',
    });
    const b = race.boost;
    if (b.over < b.aantal) b.laden = Math.min(0.99, b.laden + OVERTAKE_CHARGE);
    giveSignal('inhalen');
  }
  v.pos = pos;
}

function laatsteRonde(race: RaceState, v: EventMemory): void {
  const { laps, totalLength } = race.path;
  const ronde = Math.floor(Math.max(0, race.cars[0].distance) / totalLength) + 1;
  if (v.last || laps < 2 || ronde !== laps) return;
  v.last = true;
  const b = race.boost;
  b.over = b.aantal;
  b.laden = 0;
  b.klaar = 1;
  showMessage(race, {
    tekst: __t('LAATSTE RONDE!'),
    sub: __t('boost vol'),
    t: 2.8,
    kleur: '#ef4444',
    kind: 'lap',
  });
  giveSignal('laatste');
}

function rewardDrift(race: RaceState, v: EventMemory, dt: number): void {
  const was = v.driftT;
  v.driftT = race.drift ? was + dt : 0;
  if (was > FINE_DRIFT || v.driftT <= FINE_DRIFT) return;
  showMessage(race, {
    tekst: __t('MOOIE DRIFT!'),
    sub: __t('boost laadt op'),
    t: 1.2,
    kleur: '#38bdf8',
    kind: 'moment',
  });
}

/** Turns the player's good moments into a message and a little help; never into trouble. */
export function spektakelStap(race: RaceState, dt: number): void {
  const v = memoryOf(race);
  const player = race.cars[0];
  if (player.finished) {
    if (v.finish) return;
    v.finish = true;
    // Where the time counts, the track's own message tells what it won.
    if (race.kind.has.medals || spelerPositie(race) !== 1) return;
    showMessage(race, {
      tekst: 'YOU ARE A WINNER!',
      sub: `P1 · ${formatTime(player.finishTime)}`,
      t: 2.6,
      kleur: '#facc15',
    });
    shakeCamera(race, 0.3);
    giveSignal('winnaar');
    return;
  }
  if (!v.startKlaar) perfectStart(race, v);
  rewardOvertake(race, v);
  laatsteRonde(race, v);
  rewardDrift(race, v, dt);
}
