/**
 * The flight over the circuit before a race: a title in the air, a run over the asphalt to the grid,
 * and a turn around the player's car that ends in the race's own camera. The race goes on drawing
 * itself; only its camera and its display are the film's.
 */
import * as THREE from 'three';
import { stuntRaceName } from '../career/medals';
import { mixc, type Vec3 } from '../core/base/math';
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { type Engine, engine } from '../core/picture/engine';
import { isUpright } from '../core/picture/fit';
import { freeTree } from '../core/shapes/release';
import { NIVEAUS } from '../data/levels';
import { drawDraaiTelefoon } from '../race/display/rotate';
import type { DisplayFrame } from '../race/display/view';
import type { CameraPose, RaceState } from '../race/model/types';
import { type FilmMusic, filmMuziek } from '../sound/filmmusic';
import { sampleAt } from '../track/model/path';
import { _plekOp, _zacht, groundAt, planTitle } from './flightpath';
import { liftFog } from './fog';
import { leaveOut, leaveOutItems, partsOf, stillShadows } from './leaveout';
import { filmTekst3D, type Lettering } from './lettering';

const LENGTH = 8.4;
/** The two cuts, and how long the last shot takes to land (s). */
const CUT = [3.2, 5.6] as const;
const LANDS = 2.6;
/** The low run before the start of a stunt track, where every road is still level (m from its start). */
const STUNT_RUN = [165, 55] as const;
const FONT = '"Plus Jakarta Sans", Arial, sans-serif';
/** Least height over the ground (m). */
const CLEAR = 9;
/** Parts of the world that are a few pixels high from up there. */
const SMALL_PARTS = [
  'guardrail',
  'tyre walls',
  'edge lines',
  'sector gates',
  'start gate',
  'start screens',
  'distance boards',
  'brand boards',
  'crowds',
];

/** Lights without a piece of their own take that of one like it. */
const SOUNDS_LIKE: Readonly<Record<string, string>> = {
  mexico: 'zand',
  woestijn: 'zand',
  stadnacht: 'nacht',
  neon: 'nacht',
  lasunset: 'avond',
  gracht: 'dag',
  tropisch: 'dag',
};

const FILM_INFO: Readonly<Record<string, string>> = {
  'gp-monaco': 'GRAND PRIX · CASINO · HAVEN',
  'gp-nurburgring': 'GRAND PRIX · ARENA · CHICANE',
  'gp-zandvoort': 'GRAND PRIX · TARZAN · DUINEN',
  'gp-spa': 'GRAND PRIX · EAU ROUGE · RAIDILLON',
  'gp-monza': 'GRAND PRIX · TEMPEL VAN SNELHEID',
  'gp-silverstone': 'GRAND PRIX · COPSE · MAGGOTTS',
  'gp-suzuka': 'GRAND PRIX · ACHTVORM · 130R',
  nurburgring: 'EIFEL · GLOOIEND · SNEL',
  kust: 'ZEEWIND · LANGE RECHTE STUKKEN',
  duin: 'HAARSPELD · CHICANE · ZAND',
  berg: 'HOOGTEVERSCHIL · BERGPAS · ADEMBENEMEND',
  nacht: 'TECHNISCH · DONKER · ONVERGEEFLIJK',
  ijsland: 'SNEEUW · LAVA · NOORDERLICHT',
};

interface CircuitFilm {
  race: RaceState;
  t: number;
  groep: THREE.Group;
  titel: Lettering;
  sub: Lettering;
  p0: number;
  startA: Vec3;
  eindA: Vec3;
  lift: number;
  muziek: FilmMusic | null;
  /** brings the race's own picture back, while the camera is high up */
  land: (() => void) | null;
  /** brings back what lies on the road, until the camera has come to the grid */
  items: (() => void) | null;
}

let FILM: CircuitFilm | null = null;
let skipNext = false;

/** The next race starts without the flight. */
export const skipFilm = (): void => {
  skipNext = true;
};

export const filmRuns = (race: RaceState | null): boolean => FILM !== null && FILM.race === race;

/** Builds the titles while the race is made, so that its one shader warm-up reaches them. */
export function buildFilm(race: RaceState, e: Engine): void {
  stopFilm();
  if (skipNext) {
    skipNext = false;
    return;
  }
  const { circuitDef, cars } = race;
  const p0 = cars[0].distance;
  const groep = new THREE.Group();
  e.scene.add(groep);
  const titel = filmTekst3D(
    __t(circuitDef.naam).toUpperCase(),
    `900 130px ${FONT}`,
    46,
    11.5,
    ['#ffffff', '#ffe2c4', '#ff8a2a', '#c84a00'],
    0xff6a10,
    20,
  );
  const sub = filmTekst3D(
    __t(FILM_INFO[circuitDef.id] ?? 'KLAAR VOOR DE START'),
    `800 60px ${FONT}`,
    40,
    10,
    ['#ffffff', '#cbd5e1'],
    0x30405a,
    6,
  );
  const { size, startA, eindA, place, turn } = planTitle(race, p0);
  titel.group.position.set(...place);
  sub.group.position.set(place[0], place[1] - 10.5 * size, place[2]);
  titel.group.scale.setScalar(1.25 * size);
  sub.group.scale.setScalar(0.95 * size);
  for (const { group } of [titel, sub]) {
    group.rotation.y = turn;
    groep.add(group);
  }
  FILM = {
    race,
    t: 0,
    groep,
    titel,
    sub,
    p0,
    startA,
    eindA,
    lift: 0,
    muziek: null,
    land: null,
    items: null,
  };
}

/** The race stands ready: the film begins. */
export function startCircuitFilm(race: RaceState): void {
  if (!FILM || FILM.race !== race) return;
  if (engine) {
    const back = [liftFog(engine), stillShadows(engine), leaveOut(partsOf(engine, SMALL_PARTS))];
    FILM.land = () => {
      for (const work of back) work();
    };
    FILM.items = leaveOutItems(engine);
  }
  const { naam } = race.theme;
  FILM.muziek = filmMuziek(`film-${ownValue(SOUNDS_LIKE, naam) ?? naam}`);
}

export function stopFilm(): void {
  const film = FILM;
  FILM = null;
  if (!film) return;
  film.muziek?.stop0();
  film.land?.();
  film.items?.();
  film.groep.removeFromParent();
  freeTree(film.groep);
}

const pose: CameraPose = {
  eye: [0, 0, 0],
  target: [0, 0, 0],
  up: [0, 1, 0],
  fov: 60,
  vast: true,
  near: 0.4,
};

/** The title in the air. */
function aerial(film: CircuitFilm): void {
  const { t, titel, sub, startA, eindA } = film;
  const u = t / CUT[0];
  const eye = mixc(startA, eindA, 1 - (1 - u) ** 1.6);
  eye[1] += 4 * Math.sin(Math.PI * u);
  film.lift = Math.max(film.lift, groundAt(eye[0], eye[2]) + CLEAR - eye[1]);
  eye[1] += film.lift;
  const { x, y, z } = titel.group.position;
  pose.eye = eye;
  pose.target = [x, y - 4 - 14 * (1 - u), z];
  pose.fov = 60 - 6 * u;
  const out = 1 - _zacht((t - 2.95) / 0.25);
  titel.setAlpha(_zacht((t - 0.45) / 0.5) * out);
  sub.setAlpha(_zacht((t - 0.9) / 0.5) * out);
  titel.sweep(t - 0.9);
}

function lowRun({ race, t, p0 }: CircuitFilm): void {
  const u = (t - CUT[0]) / (CUT[1] - CUT[0]);
  // Nothing leads to the start of a stunt track: there one comes from ahead.
  const way = race.kind.has.laps ? 1 : -1;
  const d = way > 0 ? p0 - 210 + 180 * u : STUNT_RUN[0] + (STUNT_RUN[1] - STUNT_RUN[0]) * u;
  pose.eye = _plekOp(race, d, -1.4 + 0.8 * Math.sin(3 * u), 1.05 + 0.04 * Math.sin(9 * t));
  pose.target = _plekOp(race, d + 40 * way, 0.5, 0.9);
  pose.fov = 72 - 8 * u;
}

/** Around the player's car, and into the race's own view. */
function crane({ race, t }: CircuitFilm): void {
  const [car] = race.cars;
  const u = Math.min(1, (t - CUT[1]) / LANDS);
  const s = sampleAt(race.path, car.distance);
  const m: Vec3 = [s.x + s.right[0] * car.lateral, s.y, s.z + s.right[2] * car.lateral];
  const f = [Math.cos(s.heading), Math.sin(s.heading)];
  const a = -2.4 + 2.4 * u;
  const r = 14 - 5 * u;
  const eye: Vec3 = [
    m[0] + (-f[0] * Math.cos(a) - s.right[0] * Math.sin(a)) * r,
    m[1] + 1.6 + 4.5 * Math.sin(Math.PI * u),
    m[2] + (-f[1] * Math.cos(a) - s.right[2] * Math.sin(a)) * r,
  ];
  // Asked in every picture, so that it has come to rest when its turn comes.
  const own = race.kind.camera(race, car);
  const b = _zacht((u - 0.55) / 0.45);
  pose.eye = mixc(eye, own.eye, b);
  pose.target = mixc([m[0], m[1] + 0.8, m[2]], own.target, b);
  pose.fov = 50 + (own.fov - 50) * b;
}

/** The film's camera, or null when none runs. */
export function filmRig(race: RaceState): CameraPose | null {
  const film = FILM;
  if (!film || film.race !== race || !film.muziek) return null;
  film.t += Math.min(0.05, race._dt ?? 0);
  if (film.t >= LENGTH || race.introT <= 0) {
    endFlight(race);
    return null;
  }
  if (film.t < CUT[0]) aerial(film);
  else {
    film.titel.group.visible = film.sub.group.visible = false;
    // Down on the road it is the race's own picture again.
    film.land?.();
    film.land = null;
    if (film.t < CUT[1]) {
      lowRun(film);
    } else {
      film.items?.();
      film.items = null;
      crane(film);
    }
  }
  return pose;
}

const flash = (t: number, at: number): number => Math.max(0, 1 - Math.abs(t - at) / 0.12);

/** Bars, cuts and words over the film. */
export function tekenFilmOverlay(b: DisplayFrame): void {
  const film = FILM;
  if (!film) return;
  const { ctx, full, race } = b;
  const { t } = film;
  const { x, y, w, h } = full;
  ctx.save();
  ctx.translate(x, y);
  const bar = Math.min(0.11 * h, 90) * (1 - _zacht((t - 7.9) / 0.5));
  ctx.fillStyle = '#000';
  ctx.fillRect(0, 0, w, bar);
  ctx.fillRect(0, h - bar, w, bar);
  const cover = (colour: string, alpha: number): void => {
    if (alpha <= 0) return;
    ctx.globalAlpha = Math.min(1, alpha);
    ctx.fillStyle = colour;
    ctx.fillRect(0, 0, w, h);
    ctx.globalAlpha = 1;
  };
  cover('#000', 1 - _zacht(t / 0.45));
  cover('rgb(255,240,225)', 0.7 * flash(t, CUT[0]) + 0.5 * flash(t, CUT[1]));

  const third = _zacht((t - 3.4) / 0.4) * (1 - _zacht((t - 5.4) / 0.25));
  if (third > 0) {
    const [left, low] = [0.06 * w, h - bar - 0.07 * h];
    ctx.globalAlpha = third;
    ctx.fillStyle = '#ff7a1a';
    ctx.fillRect(left, low - 0.04 * h, 4, 0.08 * h);
    ctx.textAlign = 'left';
    ctx.textBaseline = 'middle';
    ctx.shadowColor = 'rgba(0,0,0,0.8)';
    ctx.shadowBlur = 8;
    ctx.fillStyle = '#fff';
    ctx.font = `800 ${Math.round(Math.max(16, 0.034 * h))}px ${FONT}`;
    ctx.fillText(__t(race.circuitDef.naam).toUpperCase(), left + 14, low - 0.016 * h);
    ctx.font = `600 ${Math.round(Math.max(12, 0.022 * h))}px ${FONT}`;
    ctx.fillStyle = 'rgba(255,255,255,0.85)';
    const { totalLength, laps } = race.path;
    ctx.fillText(
      race.kind.has.laps
        ? `${Math.round(totalLength)}${__t(' m per ronde')}  ·  ${laps}${__t(' rondes')}  ·  ${NIVEAUS[race.niveau].naam}`
        : `${Math.round(totalLength)} m  ·  ${stuntRaceName()}`,
      left + 14,
      low + 0.024 * h,
    );
    ctx.shadowBlur = 0;
  }

  const a = _zacht((t - 6.9) / 0.35) * (1 - _zacht((t - 8.15) / 0.25));
  if (a > 0) {
    const px = Math.round(Math.min(0.06 * w, 0.09 * h));
    ctx.save();
    ctx.globalAlpha = a;
    ctx.translate(w / 2, 0.3 * h);
    ctx.scale(1 + 0.25 * (1 - a), 1 + 0.25 * (1 - a));
    ctx.font = `italic 900 ${px}px ${FONT}`;
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    const g = ctx.createLinearGradient(0, -px / 2, 0, px / 2);
    g.addColorStop(0, '#fff');
    g.addColorStop(0.55, '#ffd2a8');
    g.addColorStop(1, '#ff7a1a');
    ctx.fillStyle = g;
    ctx.shadowColor = 'rgba(255,106,16,0.8)';
    ctx.shadowBlur = 24;
    ctx.fillText(__t('KLAAR VOOR DE START'), 0, 0);
    ctx.restore();
  }
  ctx.globalAlpha = 0.7;
  ctx.fillStyle = '#fff';
  ctx.font = `700 12px ${FONT}`;
  ctx.textAlign = 'right';
  ctx.textBaseline = 'middle';
  const skip = b.touch
    ? gkT('Tik = overslaan', 'Tap = skip', 'Tippen = überspringen', 'Toca = saltar')
    : __t('Enter of tik = overslaan');
  ctx.fillText(skip, w - 18, h - Math.max(bar, 30) / 2);
  ctx.restore();
  if (b.touch && isUpright()) drawDraaiTelefoon(b);
}

/** The player has seen enough: the race waits for its start. */
export function endFlight(race: RaceState): void {
  stopFilm();
  race.camEye = race.camTarget = null;
}
