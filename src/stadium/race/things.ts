/** What stands, lies and hangs on the road of the stadium, and what it does to the player's car. */

import { gkT } from '../../core/base/text';
import { shakeCamera } from '../../race/model/feedback';
import { giveSignal } from '../../race/model/signals';
import type { CarState, RaceState } from '../../race/model/types';
import { geefRaceMunten } from '../../race/rules/coins';
import { wrapDistance } from '../../track/model/along';
import { ROAD_HALF } from '../../track/model/circuits';
import type { PadKind } from '../shapes/elements';
import { STUNT_RAND } from '../shapes/elements';
import { bounce } from './jumps';
import {
  aheadOnLap,
  lapOf,
  praise,
  STADIUM_MOMENTS,
  type StuntObstacle,
  type StuntRunState,
  tellStadium,
} from './model';
import { stuntBeloon } from './rewards';
import { runOf } from './run';

/** How far from its middle a pad works, and up to which height above it (m). */
const PAD = { along: 3.6, height: 0.5 };

interface PadWork {
  /** in the page's language: what it says, and the small line below */
  text: () => readonly [string, string];
  colour: string;
  work: (race: RaceState, car: CarState) => void;
}

/**
 * The longer boost wins: a turbo (1.2) that is hit while actief still stands at 2 leaves it at 2.
 * The speed is added either way.
 */
function speedUp(race: RaceState, car: CarState, by: number, time: number): void {
  car.speed += by;
  race.boost.actief = Math.max(race.boost.actief, time);
  giveSignal('perfect');
}

const PADS: Readonly<Record<PadKind, PadWork>> = {
  turbo: {
    text: () => ['TURBO!', ''],
    colour: '#facc15',
    work: (race, car) => speedUp(race, car, 9, 1.2),
  },
  super: {
    text: () => ['SUPERTURBO!', ''],
    colour: '#ef4444',
    work(race, car) {
      speedUp(race, car, 17, 2.4);
      shakeCamera(race, 0.25);
    },
  },
  slowmo: {
    text: () => [
      gkT('SLOW MOTION', 'SLOW MOTION', 'ZEITLUPE', 'CÁMARA LENTA'),
      gkT('5 seconden', '5 seconds', '5 Sekunden', '5 segundos'),
    ],
    colour: '#a855f7',
    work(race) {
      // This is the race time at which it ends, so two pads don't add up: hit at 20 s and at 22 s,
      // it ends at 27 s.
      runOf(race).eff.slowmo = race.raceTime + 5;
    },
  },
  geenstuur: {
    text: () => [
      gkT('GEEN STUREN!', 'NO STEERING!', 'KEINE LENKUNG!', '¡SIN DIRECCIÓN!'),
      gkT('houd hem recht', 'keep it straight', 'halt ihn gerade', 'mantenlo recto'),
    ],
    colour: '#fb923c',
    work(race) {
      runOf(race).eff.geenstuur = race.raceTime + 2.2;
    },
  },
  motoruit: {
    text: () => [
      gkT('MOTOR UIT!', 'ENGINE OFF!', 'MOTOR AUS!', '¡MOTOR APAGADO!'),
      gkT('rol maar uit', 'just roll on', 'roll einfach aus', 'déjate llevar'),
    ],
    colour: '#9ca3af',
    work(race) {
      runOf(race).eff.motoruit = race.raceTime + 3;
    },
  },
  reset: {
    text: () => [
      'RESET',
      gkT(
        'alles weer normaal',
        'everything back to normal',
        'alles wieder normal',
        'todo vuelve a la normalidad',
      ),
    ],
    colour: '#22c55e',
    work(race) {
      const { eff } = runOf(race);
      eff.slowmo = eff.geenstuur = eff.motoruit = 0;
    },
  },
  springplank: {
    text: () => ['BOING!', ''],
    colour: '#84cc16',
    work(race, car) {
      bounce(race, car, 8);
      shakeCamera(race, 0.2);
    },
  },
};

export function padStap(race: RaceState, car: CarState): void {
  const run = runOf(race);
  const lap = lapOf(race, car);
  // Ice has no end time: it follows from the car's place, so it is cleared and worked out again
  // before the return below, also for a car in the air.
  run.eff.ijs = false;
  for (const { d, len } of run.ijs) {
    const into = car.distance - d;
    const { totalLength } = race.path;
    // The floor keeps this within one lap, so ice may run on over the line. On a lap of 1000 m,
    // ice from 950 m that is 100 m long gives 70 for a car at 1020 m, which is on it, and 990 for
    // one at 940 m, which isn't.
    if (into - Math.floor(into / totalLength) * totalLength <= len) run.eff.ijs = true;
  }
  if ((car.lucht ?? 0) > PAD.height || Math.abs(car.lateral) > ROAD_HALF) return;
  for (const pad of run.vakken) {
    // At 40 m/s and 60 steps a second the car is near a pad for about 11 steps; the lap noted in
    // ronde lets it work in the first of them alone.
    if (pad.ronde === lap || Math.abs(aheadOnLap(race, car, pad.d)) > PAD.along) continue;
    pad.ronde = lap;
    const { text, colour, work } = PADS[pad.soort];
    work(race, car);
    const [tekst, sub] = text();
    tellStadium(race, tekst, sub, colour);
    giveSignal('kies');
  }
}

/** Where everything that moves is at a race time. What is seen and what is hit go by it. */
export function stuntObstTijd({ obst }: StuntRunState, t: number): void {
  // Places follow from the time itself and aren't added up, so a second call with the same time
  // changes nothing. The lat of a schuifmuur also steers the rivals' choice of lane.
  for (const o of obst) {
    if (o.soort === 'hamer') o.hoek = 1.05 * Math.sin(1.6 * t + o.fase);
    else if (o.soort === 'schuifmuur') o.lat = (STUNT_RAND - 2.4) * Math.sin(1.1 * t + o.fase);
    else if (o.soort === 'draaibalk') o.hoek = 1.5 * t + o.fase;
  }
}

/** Length of a hammer's arm, and the height that it hangs from (m). */
export const HAMMER = { arm: 8.4, height: 11 };
/** Half the length of a turning bar, and its height (m). */
export const BAR = { half: 5.5, height: 1.1 };

/** A hit: the push to the driver's left (m/s), and what is left of the speed. */
const hit = { push: 0, keeps: 1 };
/**
 * Gives true so that it can close a chain of tests. It has to stay last there, or hit would be
 * written without a hit.
 */
function hits(push: number, keeps: number): boolean {
  hit.push = push;
  hit.keeps = keeps;
  return true;
}

/** Whether a car touches an obstacle that is `along` ahead of it; `hit` then tells how hard. */
function touches(race: RaceState, car: CarState, o: StuntObstacle, along: number): boolean {
  const h = car.lucht ?? 0;
  const beside = car.lateral - o.lat;
  const away = beside >= 0 ? 1 : -1;
  switch (o.soort) {
    case 'blok':
      return Math.abs(along) < 2.2 && Math.abs(beside) < 2.2 && h < 2.2 && hits(7 * away, 0.4);
    case 'schuifmuur':
      return Math.abs(along) < 1.2 && Math.abs(beside) < 2.8 && h < 2 && hits(6 * away, 0.25);
    case 'hamer': {
      // Hanging straight down this is 11 - 8.4 - 1.3 = 1.3 m, less than the 1.8 m of a car on the
      // road, so it can hit. At its widest, 1.05 rad, it is about 5.5 m and the car passes under
      // it.
      const low = HAMMER.height - HAMMER.arm * Math.cos(o.hoek) - 1.3;
      const at = HAMMER.arm * Math.sin(o.hoek);
      // The cosine has the sign of the swing's speed, so the push goes the way the hammer moves.
      // The 1.6 must stay equal to that in stuntObstTijd.
      const swings = Math.cos(1.6 * race.raceTime + o.fase) >= 0 ? 1 : -1;
      return (
        Math.abs(along) < 1.8 &&
        Math.abs(car.lateral - at) < 1.7 &&
        low < 1.8 + h &&
        hits(16 * swings, 0.55)
      );
    }
    case 'draaibalk': {
      if (Math.abs(along) < 1.1 && Math.abs(beside) < 0.9) return hits(6 * away, 0.3);
      const [sin, cos] = [Math.sin(o.hoek), Math.cos(o.hoek)];
      // Turns the car's place into the bar's own directions, along it and square to it. At angle 0
      // the bar lies across the road: a car 0.5 m before it and 3 m to the left has out 3 and
      // across 0.5, which is a hit below 1.6 m.
      const out = -along * sin + beside * cos;
      const across = Math.abs(-along * cos - beside * sin);
      return Math.abs(out) < BAR.half && across < 0.9 && h < 1.6 && hits(13 * Math.sign(out), 0.6);
    }
    case 'kegel':
      // A cone leaves hit as an earlier obstacle filled it, so obstacleStap has to deal with cones
      // before it reads that record.
      return Math.abs(along) < 1.3 && Math.abs(beside) < 1.3 && h < 1;
  }
}

/** Obstacles farther off than this aren't looked at (m). */
const NEAR = 7;
/** A cone is back on its place after this (s). */
export const CONE_FLIGHT = 2;

export function obstacleStap(race: RaceState, car: CarState): void {
  const run = runOf(race);
  const now = race.raceTime;
  stuntObstTijd(run, now);
  for (const o of run.obst) {
    if (o.weg && now - o.weg.t > CONE_FLIGHT) o.weg = null;
    const along = aheadOnLap(race, car, o.d);
    if (o.weg || o.koel > now || Math.abs(along) > NEAR || !touches(race, car, o, along)) continue;
    if (o.soort === 'kegel') {
      o.weg = { t: now, v: [3 * Math.random(), 7, 6 * Math.random() - 3] };
      car.speed *= 0.92;
      giveSignal('klik');
      continue;
    }
    // Without this pause the same obstacle would hit again in the next step, while the car still
    // touches it.
    o.koel = now + 0.8;
    car.speed *= hit.keeps;
    car.latKick = hit.push;
    shakeCamera(race, 0.45);
    race.botsFlits = 0.18;
    race._sp.botsingen++;
    tellStadium(race, gkT('BOEM!', 'BOOM!', 'BUMM!', '¡PUM!'), '', '#f97316');
    giveSignal('nee');
  }
}

export function pickStap(race: RaceState, car: CarState): void {
  const run = runOf(race);
  const lap = lapOf(race, car);
  const h = car.lucht ?? 0;
  for (const coin of run.munten) {
    if (coin.ronde === lap || Math.abs(aheadOnLap(race, car, coin.d)) >= 2.4) continue;
    // A coin without a height of its own hangs at 1 m and is taken from the road; one at 4 m needs
    // a car more than 0.6 m up.
    if (Math.abs(car.lateral - coin.lat) >= 2 || Math.abs(h + 1 - coin.h) >= 2.4) continue;
    coin.ronde = lap;
    race._sp.mMunt++;
    geefRaceMunten(race, 1, 'munten');
  }
  for (const ring of run.ringen) {
    const reach = 0.95 * ring.r;
    if (ring.ronde === lap || Math.abs(aheadOnLap(race, car, ring.d)) >= 2.5) continue;
    // Rings hang over the middle of the road. A neon one (2.6 m up, reach 3.42 m) is taken from
    // the road; a gold one (6.5 m up, reach 4.37 m) needs a height above 1.33 m.
    if (Math.abs(car.lateral) >= reach || Math.abs(h + 0.8 - ring.h) >= reach) continue;
    ring.ronde = lap;
    if (ring.goud)
      stuntBeloon(
        race,
        5,
        'ring',
        gkT('GOUDEN RING!', 'GOLD RING!', 'GOLDENER RING!', '¡ANILLO DE ORO!'),
        '#facc15',
      );
    else stuntBeloon(race, 2, 'ring', 'RING!', '#38bdf8', { bang: null });
  }
}

/** Checkpoints and laps: both tell where the player is put back. */
export function gateStap(race: RaceState, car: CarState): void {
  const run = runOf(race);
  const { totalLength } = race.path;
  const lap = lapOf(race, car);
  for (let i = 0; i < run.cps.length; i++) {
    // One number for lap and gate: index 3 on lap 2 gives 204. The 1 keeps the first gate of lap 0
    // apart from the 0 that cpLaatst starts with.
    const key = lap * 100 + i + 1;
    if (run.cpLaatst === key) continue;
    if (Math.abs(wrapDistance(car.distance - run.cps[i], totalLength)) >= 4) continue;
    run.cpLaatst = key;
    run.cpD = lap * totalLength + run.cps[i];
    giveSignal('tab');
    STADIUM_MOMENTS.run({ kind: 'checkpoint', nr: i }, race);
  }
  const done = car.lapTimes.length;
  // The laps already dealt with are in rondes, so what follows runs once after a lap time is
  // added.
  if (done === run.rondes) return;
  if (!run.valRonde) {
    geefRaceMunten(race, 20, 'schoon');
    praise(
      race,
      gkT('SCHONE RONDE!', 'CLEAN LAP!', 'SAUBERE RUNDE!', '¡VUELTA LIMPIA!'),
      '+20 🪙',
      '#22c55e',
    );
    STADIUM_MOMENTS.run({ kind: 'bang', colour: '#22c55e' }, race);
  }
  run.valRonde = false;
  run.rondes = done;
  // Comes after the gates, so a finished lap has the last word: the place moves to 1 m past the
  // line.
  run.cpD = lap * totalLength + 1;
}
