import { neemPagina } from '../../src/core/page';
import { keuze } from '../../src/core/settings';
import { winkel } from '../../src/core/storage';
import { __t } from '../../src/core/text';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpDisplay } from '../../src/layers/display';
import { touch } from '../../src/race/controls/held';
import { tekenDisplay } from '../../src/race/display/display';
import type { RaceState } from '../../src/race/model/types';
import { nieuweRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/circuits';
import { laadLetters } from '../../src/ui/fonts';
import { startTaal } from '../../src/ui/languages';

/** Places along the lap and speeds of a race that is under way. */
function onderweg(race: RaceState, tijd: number, rondes: number): void {
  const { totalLength } = race.path;
  race.introT = 0;
  race.countdown = 0;
  race.raceTime = tijd;
  race.cars.forEach((car, nr) => {
    car.distance = (rondes + 0.4) * totalLength + [0, 60, 190, -40, -260, 420][nr];
    car.speed = 47;
  });
  race.cars[0].lapTimes = [74.32, 71.05].slice(0, rondes);
  race.cars[0].lapStart = 74.32 + (rondes > 1 ? 71.05 : 0);
  race.cars[0].lastLap = 71.05;
}

const STANDEN: Record<string, (race: RaceState) => void> = {
  intro: () => {},
  countdown: (race) => {
    race.introT = 0;
    race.countdown = 0.9;
  },
  start: (race) => {
    onderweg(race, 3, 0);
    race.cars[0].speed = 24;
    race.slip = 0.5;
    race.melding = { tekst: __t('INGEHAALD!'), sub: 'P3', t: 1, _d: 1.4, kleur: '#ff6600' };
  },
  race: (race) => {
    onderweg(race, 103.4, 1);
    race.boost.over = 1;
    race.boost.laden = 0.6;
    race.slip = 0.6;
    Object.assign(race._sp, { munten: 34, muntBij: 8, muntOp: 103.1 });
  },
  boost: (race) => {
    onderweg(race, 103.4, 1);
    race.cars[0].speed = race.phys.maxSpeed;
    race.boost.over = 1;
    race.boost.actief = 1.7;
    race.drift = 1;
  },
  lastlap: (race) => {
    onderweg(race, 168.2, 2);
    race.melding = {
      tekst: __t('LAATSTE RONDE!'),
      sub: __t('boost vol'),
      t: 2,
      _d: 2.8,
      kleur: '#ef4444',
    };
  },
  finish: (race) => {
    onderweg(race, 214, 3);
    const ik = race.cars[0];
    ik.finished = true;
    ik.finishTime = 213.81;
    ik.lapTimes = [74.32, 71.05, 68.44];
    ik.lastLap = 68.44;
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
function achtergrond(doek: HTMLCanvasElement, licht: boolean): void {
  const w = (doek.width = doek.clientWidth);
  const h = (doek.height = doek.clientHeight);
  const ctx = doek.getContext('2d');
  if (!ctx) return;
  const lucht = ctx.createLinearGradient(0, 0, 0, 0.5 * h);
  lucht.addColorStop(0, licht ? '#6fa8dc' : '#141b33');
  lucht.addColorStop(1, licht ? '#e3eef5' : '#b0603f');
  ctx.fillStyle = lucht;
  ctx.fillRect(0, 0, w, 0.5 * h);
  ctx.fillStyle = licht ? '#5f8a3c' : '#27331f';
  ctx.fillRect(0, 0.5 * h, w, 0.5 * h);
  ctx.beginPath();
  ctx.moveTo(0.47 * w, 0.5 * h);
  ctx.lineTo(0.53 * w, 0.5 * h);
  ctx.lineTo(w, h);
  ctx.lineTo(0, h);
  ctx.fillStyle = licht ? '#8b8d90' : '#3a3a40';
  ctx.fill();
}

declare global {
  interface Window {
    toon?: (vraag: string) => void;
  }
}

/**
 * The race display at one moment: `state` is a key of STANDEN; `besturing` mobiel or desktop, `stijl`
 * pro, `licht=1` for a bright day, `id` the circuit, `rondes` its laps, `hint=1` as in a first race,
 * `duim=1` with thumbs on the controls. `toon('state=boost')` shows another one in the same page.
 */
export default async function hud(eerste: URLSearchParams): Promise<void> {
  await laadLetters();
  startTaal();
  setUpButtons();
  setUpDisplay();
  const { gl, hud: doek, hctx } = neemPagina();
  let beurt = 0;

  function toon(vraag: URLSearchParams): void {
    keuze.besturing = vraag.get('besturing') === 'mobiel' ? 'mobiel' : 'desktop';
    keuze.stijl = vraag.get('stijl') === 'pro' ? 'pro' : 'makkelijk';
    winkel.schrijf('gk-pauzehint', vraag.has('hint') ? '0' : '3');
    achtergrond(gl, vraag.has('licht'));
    keuze.rondes = Number(vraag.get('rondes') ?? 3);
    const race = nieuweRace(circuitById(vraag.get('id') ?? 'kust'));
    STANDEN[vraag.get('state') ?? 'race'](race);
    const duim = vraag.has('duim');
    const y = doek.clientHeight - 110;
    touch.rem = duim;
    touch.steer = duim ? -1 : 0;
    touch.stick = duim ? { sx: 120, sy: y, x: 80, y, stick: true } : null;

    const schaal = Math.min(2, devicePixelRatio);
    doek.width = doek.clientWidth * schaal;
    doek.height = doek.clientHeight * schaal;
    const deze = ++beurt;
    const teken = (): void => {
      if (deze !== beurt) return;
      hctx.setTransform(schaal, 0, 0, schaal, 0, 0);
      tekenDisplay(race, hctx, doek.clientWidth, doek.clientHeight, 1 / 60);
      requestAnimationFrame(teken);
    };
    const nu = race.raceTime;
    // What began a moment ago is seen beginning.
    race.raceTime = Math.max(0, nu - 1.5);
    teken();
    race.raceTime = nu;
  }
  window.toon = (vraag) => toon(new URLSearchParams(vraag));
  toon(eerste);
}
