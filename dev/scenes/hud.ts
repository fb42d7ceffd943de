/*
 * Shows the race display over a painted road, for a race that is put into a chosen moment by hand
 * and not driven there. Fonts, language and layers are set up once; after that `show` can run
 * again and again, each time with settings, a new race, its items and a state from the table, in
 * that order. A frame loop keeps drawing that race until a later call to `show` takes over.
 */
import { takePage } from '../../src/core/base/page';
import { keuze } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { __t } from '../../src/core/base/text';
import { itemStart } from '../../src/items/boxes';
import { ITEM_IDS } from '../../src/items/kinds';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpDisplay } from '../../src/layers/display';
import { setUpRules } from '../../src/layers/step';
import { touch } from '../../src/race/controls/held';
import { drawRaceDisplay } from '../../src/race/display/display';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { loadFonts } from '../../src/ui/base/fonts';
import { startLanguage } from '../../src/ui/base/languages';

/** Places along the lap and speeds of a race that is under way. */
function driving(race: RaceState, time: number, laps: number): void {
  // Offsets are by car number, so this holds for up to six cars. The player, car 0, has offset 0
  // with three cars ahead and two behind, which makes it fourth by distance.
  const { totalLength } = race.path;
  race.introT = 0;
  race.countdown = 0;
  race.raceTime = time;
  race.cars.forEach((car, nr) => {
    car.distance = (laps + 0.4) * totalLength + [0, 60, 190, -40, -260, 420][nr];
    car.speed = 47;
  });
  race.cars[0].lapTimes = [74.32, 71.05].slice(0, laps);
  // The sum of the laps done: after two it is 145.37, so at a race time of 168.2 the current lap
  // stands at 22.83.
  race.cars[0].lapStart = 74.32 + (laps > 1 ? 71.05 : 0);
  race.cars[0].lastLap = 71.05;
}

/**
 * Each entry changes a fresh race in place. Those that call `driving` do so first, because it sets
 * times, distances and speeds that they then partly overwrite.
 */
const RACE_STATES: Record<string, (race: RaceState) => void> = {
  intro: () => {},
  countdown: (race) => {
    race.introT = 0;
    race.countdown = 0.9;
  },
  start: (race) => {
    driving(race, 3, 0);
    race.cars[0].speed = 24;
    race.slip = 0.5;
    race.melding = { tekst: __t('INGEHAALD!'), sub: 'P3', t: 1, _d: 1.4, kleur: '#ff6600' };
  },
  race: (race) => {
    driving(race, 103.4, 1);
    race.boost.over = 1;
    race.boost.laden = 0.6;
    race.slip = 0.6;
    // `muntOp` lies 0.3 before the race time of 103.4, so the display takes the coins as just won.
    Object.assign(race._sp, { munten: 34, muntBij: 8, muntOp: 103.1 });
  },
  boost: (race) => {
    driving(race, 103.4, 1);
    race.cars[0].speed = race.phys.maxSpeed;
    race.boost.over = 1;
    race.boost.actief = 1.7;
    race.drift = 1;
  },
  lastlap: (race) => {
    driving(race, 168.2, 2);
    race.melding = {
      tekst: __t('LAATSTE RONDE!'),
      sub: __t('boost vol'),
      t: 2,
      _d: 2.8,
      kleur: '#ef4444',
    };
  },
  finish: (race) => {
    driving(race, 214, 3);
    const player = race.cars[0];
    player.finished = true;
    player.finishTime = 213.81;
    // These add up to 213.81, the finish time above and the 3:33.81 in the message; change them
    // together.
    player.lapTimes = [74.32, 71.05, 68.44];
    player.lastLap = 68.44;
    race.melding = {
      tekst: 'YOU ARE A WINNER!',
      sub: 'P1 · 3:33.81',
      t: 2,
      _d: 2.6,
      kleur: '#facc15',
    };
  },
};

/** A road under an evening sky, to judge the display against light and dark. */
function background(canvas: HTMLCanvasElement, light: boolean): void {
  const w = (canvas.width = canvas.clientWidth);
  const h = (canvas.height = canvas.clientHeight);
  const ctx = canvas.getContext('2d');
  if (!ctx) return;
  const air = ctx.createLinearGradient(0, 0, 0, 0.5 * h);
  air.addColorStop(0, light ? '#6fa8dc' : '#141b33');
  air.addColorStop(1, light ? '#e3eef5' : '#b0603f');
  ctx.fillStyle = air;
  ctx.fillRect(0, 0, w, 0.5 * h);
  ctx.fillStyle = light ? '#5f8a3c' : '#27331f';
  ctx.fillRect(0, 0.5 * h, w, 0.5 * h);
  // A trapezium, 6% of the width at the horizon and the full width at the bottom. `fill` closes
  // the open side itself.
  ctx.beginPath();
  ctx.moveTo(0.47 * w, 0.5 * h);
  ctx.lineTo(0.53 * w, 0.5 * h);
  ctx.lineTo(w, h);
  ctx.lineTo(0, h);
  ctx.fillStyle = light ? '#8b8d90' : '#3a3a40';
  ctx.fill();
}

declare global {
  interface Window {
    toon?: (query: string) => void;
  }
}

/**
 * The race display at one moment: `state` is a key of STANDEN; `besturing` mobiel or desktop, `stijl`
 * pro, `licht=1` for a bright day, `id` the circuit, `rondes` its laps, `hint=1` as in a first race,
 * `duim=1` with thumbs on the controls, `item=mega`, `wheel` or `all` for the item slot. `toon('state=boost')` shows another one in the same page.
 */
export default async function hud(first: URLSearchParams): Promise<void> {
  await loadFonts();
  startLanguage();
  setUpRules();
  setUpButtons();
  setUpDisplay();
  const { gl, hud: canvas, hctx } = takePage();
  let run = 0;

  // Flags read with `has` count by their presence alone, so `licht=0` also gives a bright day. The
  // settings are written before the race is made, and the state comes last so that it has the
  // final say.
  function show(query: URLSearchParams): void {
    keuze.besturing = query.get('besturing') === 'mobiel' ? 'mobiel' : 'desktop';
    keuze.stijl = query.get('stijl') === 'pro' ? 'pro' : 'makkelijk';
    store.write('gk-pauzehint', query.has('hint') ? '0' : '3');
    background(gl, query.has('licht'));
    keuze.rondes = Number(query.get('rondes') ?? 3);
    const race = newRace(circuitById(query.get('id') ?? 'kust'));
    itemStart(race);
    const it = race.cars[0].it;
    if (it) {
      it.slot = ITEM_IDS.find((id) => id === query.get('item')) ?? null;
      it.rad = query.has('wheel') ? 3 : 0;
      for (const id of ['ster', 'nitro', 'mega', 'stekels', 'schild'] as const)
        it[id] = query.has('all') ? 7 : 0;
    }
    // The name has to be a key of the table; there is no fallback for an unknown one.
    RACE_STATES[query.get('state') ?? 'race'](race);
    const inches = query.has('duim');
    const y = canvas.clientHeight - 110;
    touch.rem = inches;
    touch.steer = inches ? -1 : 0;
    // The thumb sits 40 to the left of where it went down, in keeping with `steer` at -1.
    touch.stick = inches ? { sx: 120, sy: y, x: 80, y, stick: true } : null;

    const scale = Math.min(2, devicePixelRatio);
    canvas.width = canvas.clientWidth * scale;
    canvas.height = canvas.clientHeight * scale;
    // Each call takes a number. When a second call raises `run` to 2, the loop that holds 1 stops
    // at its next frame, so two races never draw over each other.
    const these = ++run;
    const draw = (): void => {
      if (these !== run) return;
      // Set anew each frame, so that drawing is in CSS pixels whatever the scale of the canvas.
      hctx.setTransform(scale, 0, 0, scale, 0, 0);
      drawRaceDisplay(race, hctx, canvas.clientWidth, canvas.clientHeight, 1 / 60);
      requestAnimationFrame(draw);
    };
    const now = race.raceTime;
    // What began a moment ago is seen beginning.
    race.raceTime = Math.max(0, now - 1.5);
    // This first frame is drawn at once with the earlier time, 101.9 for `race`; the frames it
    // asks for come after the time is put back to 103.4.
    draw();
    race.raceTime = now;
  }
  window.toon = (query) => show(new URLSearchParams(query));
  show(first);
}
