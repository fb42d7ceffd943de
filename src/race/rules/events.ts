import { __t, formatTime } from '../../core/text';
import { shakeCamera, showMessage } from '../model/feedback';
import { geefSein } from '../model/signals';
import type { RaceState } from '../model/types';
import { isMakkelijk } from '../setup/settings';

/** A perfect start: gas no longer than this before green, or this soon after it (s). */
const START = { voor: 0.3, na: 0.35, boost: 1.3 };
/** Share of a boost charge that an overtake gives; it never completes one by itself. */
const INHAAL_LADING = 0.3;
const MOOIE_DRIFT = 1.2;

/** This file's own memory of a race. */
interface Verloop {
  /** countdown left when the gas went down; null while it is up */
  gasBij: number | null;
  startKlaar: boolean;
  pos: number;
  /** places gained so far */
  ingehaald: number;
  laatste: boolean;
  driftT: number;
  finish: boolean;
}

const verlopen = new WeakMap<RaceState, Verloop>();

function verloop(race: RaceState): Verloop {
  let v = verlopen.get(race);
  if (!v) {
    v = {
      gasBij: null,
      startKlaar: false,
      pos: 0,
      ingehaald: 0,
      laatste: false,
      driftT: 0,
      finish: false,
    };
    verlopen.set(race, v);
  }
  return v;
}

/** The player's place in the race, from 1. Equal cars leave the player ahead. */
export function spelerPositie(race: RaceState): number {
  const ik = race.cars[0];
  let pos = 1;
  for (const o of race.cars) {
    if (o === ik) continue;
    const voor =
      o.finished && ik.finished
        ? o.finishTime < ik.finishTime
        : o.finished || (!ik.finished && o.distance > ik.distance);
    if (voor) pos++;
  }
  return pos;
}

/** During the countdown: remembers when the pedal went down that is still down at green. */
export function spektakelAftellen(race: RaceState): void {
  const v = verloop(race);
  if ((race.input?.gas ?? 0) <= 0) v.gasBij = null;
  else v.gasBij ??= race.countdown;
}

function perfecteStart(race: RaceState, v: Verloop): void {
  const gas = (race.input?.gas ?? 0) > 0;
  const teVroeg = v.gasBij !== null && v.gasBij > START.voor;
  const makkelijk = isMakkelijk();
  if (makkelijk ? (race.input?.rem ?? 0) <= 0 : gas && !teVroeg) {
    v.startKlaar = true;
    race._sp.perfecteStart = true;
    race.boost.actief = Math.max(race.boost.actief, START.boost);
    shakeCamera(race, 0.2);
    showMessage(race, {
      tekst: __t('PERFECTE START!'),
      sub: __t('gratis boost'),
      t: 1.8,
      kleur: '#22c55e',
    });
    geefSein('perfect');
  } else if (race.raceTime > START.na || (gas && teVroeg)) {
    v.startKlaar = true;
    if (teVroeg && !makkelijk)
      showMessage(race, {
        tekst: __t('Tip'),
        sub: __t('geef pas gas op groen = gratis boost'),
        t: 1.5,
      });
  }
}

function inhalen(race: RaceState, v: Verloop): void {
  const pos = spelerPositie(race);
  if (v.pos && pos < v.pos && race.raceTime > 1) {
    v.ingehaald += v.pos - pos;
    const aantal = v.ingehaald > 1 ? ` · ${v.ingehaald} ${__t("auto's ingehaald")}` : '';
    showMessage(race, {
      tekst: pos === 1 ? __t('AAN KOP!') : __t('INGEHAALD!'),
      sub: `P${pos}${aantal}`,
      t: 1.4,
      kleur: pos === 1 ? '#facc15' : '#ff6600',
      kind: 'moment',
    });
    const b = race.boost;
    if (b.over < b.aantal) b.laden = Math.min(0.99, b.laden + INHAAL_LADING);
    geefSein('inhalen');
  }
  v.pos = pos;
}

function laatsteRonde(race: RaceState, v: Verloop): void {
  const { laps, totalLength } = race.path;
  const ronde = Math.floor(Math.max(0, race.cars[0].distance) / totalLength) + 1;
  if (v.laatste || laps < 2 || ronde !== laps) return;
  v.laatste = true;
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
  geefSein('laatste');
}

function drift(race: RaceState, v: Verloop, dt: number): void {
  const was = v.driftT;
  v.driftT = race.drift ? was + dt : 0;
  if (was > MOOIE_DRIFT || v.driftT <= MOOIE_DRIFT) return;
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
  const v = verloop(race);
  const ik = race.cars[0];
  if (ik.finished) {
    if (v.finish) return;
    v.finish = true;
    if (spelerPositie(race) !== 1) return;
    showMessage(race, {
      tekst: 'YOU ARE A WINNER!',
      sub: `P1 · ${formatTime(ik.finishTime)}`,
      t: 2.6,
      kleur: '#facc15',
    });
    shakeCamera(race, 0.3);
    geefSein('winnaar');
    return;
  }
  if (!v.startKlaar) perfecteStart(race, v);
  inhalen(race, v);
  laatsteRonde(race, v);
  drift(race, v, dt);
}
