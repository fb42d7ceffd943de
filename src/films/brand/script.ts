/**
 * What the game's own film shows: its shots on the bars of its music, each at the place of the coast
 * that suits it best, with its camera, its cars and its title.
 */
import { merkId, merkVol } from '../../core/base/brand';
import { mixc, type Vec3 } from '../../core/base/math';
import { gkT } from '../../core/base/text';
import { DEVIL_EVENTS } from '../../items/devil/events';
import { gkDuivelStart, gkDuivelStop } from '../../items/devil/run';
import { gebruikItem } from '../../items/use';
import { carPoint, itStof } from '../../items/view/effects';
import { shakeCamera } from '../../race/model/feedback';
import { giveSignal } from '../../race/model/signals';
import type { CarState, RaceState } from '../../race/model/types';
import { trackHeading } from '../../track/model/along';
import { gkTelTekst } from '../../ui/base/parts';
import {
  around,
  besideFilmCar,
  isTall,
  type Look,
  roadFrame,
  toTheRight,
  type View,
  zbFrame,
} from './camera';
import type { Title } from './overlay';
import type { Scene } from './scene';
import { type BrandFilm, type ShotName, tellFilm } from './state';

/** Four beats at 140 a minute (s). */
export const BAR_TIME = (4 * 60) / 140;
/** The film is over (bars). */
export const ENDS = 16.6;

export interface FilmShot {
  /** when it begins */
  bar: number;
  name: ShotName;
  tempo: number;
  view: View;
  /** where the player's car begins (m along the lap), and how fast (m/s); absent: where it is */
  at?: number;
  speed?: number;
  /** its place on the road (m to the driver's left) */
  lateral?: number;
  /**
   * The opponents, from the second car on: metres ahead of the player's, metres to the driver's left,
   * and speed as a share of his. Whoever isn't told goes out of the picture; absent: all stay.
   */
  field?: readonly (readonly [ahead: number, lateral: number, pace?: number])[];
  /** absent: the last one stays, null clears it */
  title?: (() => Title) | null;
  flash?: true;
  /** it comes without a blur: too short for one */
  hard?: true;
  shake?: number;
  setUp?: (scene: Scene) => void;
  /** in each of its pictures, so many seconds after it began */
  goesOn?: (scene: Scene, t: number) => void;
}

/** The row of item boxes (m along the lap, and from the middle of the road). */
const BOXES = { d: 306, lat: [-3.4, 0, 3.4] };
/** Out of sight of every camera (m behind). */
const AWAY = 420;

function put({ path }: RaceState, car: CarState, d: number, lateral: number, speed: number): void {
  Object.assign(car, {
    distance: d,
    lateral,
    speed,
    heading: trackHeading(path, d),
    lijn: lateral,
    doelS: lateral,
    hoekS: 0,
    latKick: 0,
    latV: 0,
    latA: 0,
    driftHoek: 0,
    ontwijk: { wie: null, kant: 1, vrij: 9 },
    // Nothing is drawn on the way from its old place.
    _vorig: undefined,
  });
  if (car.it)
    Object.assign(car.it, { slot: null, rad: 0, schild: 0, ster: 0, mega: 0, immuunT: 0, spin: 0 });
}

const RED = '#ef4444';

const side: View = (car, t) => ({
  eye: besideFilmCar(car, 3.4 - 2.6 * t, 6.6, 1.05),
  target: besideFilmCar(car, 1.2 - 1.3 * t, 0, 0.35),
  fov: 46,
});
const front: View = (car, t) => ({
  eye: besideFilmCar(car, 7.8 + 0.9 * t, 1.7, 0.75),
  target: besideFilmCar(car, 0, 0.1, 0.3),
  fov: 40,
});
const behind: View = (car, t) => ({
  eye: besideFilmCar(car, -7.4 - 0.5 * t, 0.5, 2.5),
  target: besideFilmCar(car, 9, 0, 0.4),
  fov: 54,
});
const low: View = (car, t) => ({
  eye: besideFilmCar(car, 5.5 - 7 * t, 2.9, 0.42),
  target: besideFilmCar(car, -0.6 - 1.5 * t, 0, 0.62),
  fov: 58,
});

/** Once something has happened in a shot, it doesn't again. */
const done = new WeakMap<BrandFilm, FilmShot['name']>();

/** Behind the rocket, and where it went off afterwards. */
const last: { eye: Vec3; target: Vec3 } = { eye: [0, 0, 0], target: [0, 0, 0] };
const behindRocket: View = (car, t, scene) => {
  const { race, film } = scene;
  const rocket = race.items?.raketten[0];
  if (rocket) {
    const at = roadFrame(race, rocket.d, rocket.lat, rocket.hoogte);
    // Over the car that fires it.
    const over = 2.2 * Math.max(0, 1 - 2 * t) ** 2;
    last.eye = besideFilmCar(at, -4.6, 1.5, 0.5 + over);
    last.target = besideFilmCar(at, 7, -0.3, -0.9);
  } else if (!film.crashAuto) return behind(car, t, scene);
  return { eye: [...last.eye], target: [...last.target], fov: 54, sharp: last.target };
};

export const SHOTS: readonly FilmShot[] = [
  {
    bar: 0,
    name: 'held',
    tempo: 0.4,
    at: 150,
    speed: 42,
    lateral: 0,
    field: [
      [-15, 3.4],
      [-22, -3.2],
      [-31, 1.6],
      [-41, -3.6],
      [-52, 2.8],
    ],
    flash: true,
    shake: 0.6,
    view: (car, t) => ({
      eye: around(car, 0.62 - 0.3 * t, 7.6 - 0.7 * t, 0.75 + 0.2 * t),
      target: besideFilmCar(car, 0, 0, 0.45),
      fov: 39,
    }),
    title: () => ({
      klein: 'P3lmora',
      groot: merkVol().toUpperCase(),
      kleur: merkId() === 'devavi' ? RED : '#ff7a1a',
    }),
  },
  {
    bar: 1,
    name: 'voor',
    tempo: 0.6,
    view: front,
    title: () => ({
      klein: gkT(
        '1000 pk uit de hel',
        '1000 hp straight from hell',
        '1000 PS aus der Hölle',
        '1000 CV del infierno',
      ),
      groot: 'GRIMMOX 868',
      kleur: RED,
    }),
  },
  {
    bar: 1.5,
    name: 'zij',
    tempo: 1,
    at: 590,
    speed: 62,
    lateral: 0,
    field: [
      [6.5, -3.6, 0.88],
      [-13, -3],
    ],
    view: side,
    title: () => ({
      klein: gkTelTekst(true),
      groot: gkT('VOL GAS', 'FULL THROTTLE', 'VOLLGAS', 'A FONDO'),
      kleur: '#facc15',
    }),
  },
  {
    bar: 2,
    name: 'laag',
    tempo: 1,
    title: null,
    view: low,
    setUp: ({ race }) => {
      race.boost.actief = 3;
    },
  },
  {
    bar: 2.5,
    name: 'achter',
    tempo: 1,
    at: 90,
    speed: 70,
    lateral: 0.5,
    field: [
      [14, -3, 0.8],
      [26, 2.6, 0.8],
      [38, -1.5, 0.82],
    ],
    view: behind,
    flash: true,
  },
  {
    bar: 3,
    name: 'box',
    tempo: 1,
    at: 268,
    speed: 46,
    lateral: 0,
    field: [[-16, 3.2]],
    // The car comes through the row of boxes toward the camera.
    view: (car, _t, { race }) => ({
      eye: besideFilmCar(roadFrame(race, 318), 0, 2.6, 0.7),
      target: mixc(roadFrame(race, 312, 0, 1).p, [car.p[0], car.p[1] + 0.8, car.p[2]], 0.6),
      fov: 44,
    }),
    goesOn({ film }, t) {
      film.tempo = t > 0.62 && t < 1.45 ? 0.3 : 1;
    },
    title: () => ({
      klein: gkT(
        'rij door de box en draai aan het rad',
        'drive through the box and spin the wheel',
        'fahr durch die Box und dreh das Rad',
        'atraviesa la caja y gira la ruleta',
      ),
      groot: gkT('VERRASSINGSBOXEN', 'MYSTERY BOXES', 'ÜBERRASCHUNGSBOXEN', 'CAJAS SORPRESA'),
      kleur: '#ff4fd8',
    }),
  },
  {
    bar: 4,
    name: 'raket',
    tempo: 1,
    at: 560,
    speed: 46,
    lateral: 1,
    field: [
      [27, 0.4, 0.95],
      [66, 2.8, 1],
    ],
    view: behindRocket,
    setUp({ race, player, film }) {
      film.crashAuto = race.cars[1] ?? null;
      if (!player.it) return;
      player.it.slot = 'raket';
      gebruikItem(race, player);
    },
    goesOn({ race, film, overlay }) {
      if (done.get(film) === 'raket' || !film.crashAuto || race.items?.raketten.length) return;
      done.set(film, 'raket');
      film.tempo = 0.3;
      overlay.flash();
      shakeCamera(race, 0.9);
    },
    title: () => ({
      klein: gkT(
        'zoekraketten, olie, spijkers en rook',
        'homing missiles, oil, spikes and smoke',
        'Suchraketen, Öl, Nägel und Rauch',
        'misiles, aceite, clavos y humo',
      ),
      groot: gkT('RAKETTEN!', 'MISSILES!', 'RAKETEN!', '¡MISILES!'),
      kleur: RED,
    }),
  },
  {
    bar: 5,
    name: 'crash',
    tempo: 0.3,
    title: null,
    view(car, t, { race, film }) {
      const hit = film.crashAuto ? zbFrame(race, film.crashAuto) : car;
      const target = besideFilmCar(hit, 0, 0, 1.2);
      return { eye: around(hit, 0.5 + 0.7 * t, 9.5, 1.6), target, fov: 50, sharp: target };
    },
  },
  {
    bar: 6,
    name: 'mega',
    tempo: 0.85,
    at: 2350,
    speed: 40,
    lateral: -1.6,
    // One drives beside it, to see how large it is.
    field: [
      [-1, 3.4, 0.98],
      [15, -1.6, 0.5],
    ],
    shake: 0.7,
    view: (car, t) => ({
      eye: besideFilmCar(car, 13 - 0.8 * t, 4.6, 0.7),
      target: besideFilmCar(car, 1, 1, 1.7),
      fov: 52,
    }),
    setUp({ player }) {
      if (!player.it) return;
      player.it.mega = 9;
      const p = carPoint(player);
      if (p) itStof(p);
      giveSignal('it-krijg-mega');
    },
    title: () => ({
      klein: gkT(
        'rij over ze heen',
        'drive right over them',
        'fahr über sie drüber',
        'pásales por encima',
      ),
      groot: gkT('MEGA-AUTO', 'MEGA CAR', 'MEGA-AUTO', 'MEGACOCHE'),
      kleur: '#a855f7',
    }),
  },
  {
    bar: 7,
    name: 'laag',
    tempo: 0.75,
    at: 110,
    speed: 44,
    lateral: 0,
    field: [],
    // Beside him, so that no stone comes between.
    view: (car, t) => ({
      eye: besideFilmCar(car, -5.6 + 0.4 * t, 4.6, 1.5),
      target: isTall() ? besideFilmCar(car, 3, 0, 0.2) : besideFilmCar(car, 6, -2, 0.2),
      fov: 56,
    }),
    setUp({ race, player }) {
      if (player.it) Object.assign(player.it, { mega: 0, schaal: 1, sv: 0 });
      if (!race._rood) return;
      race._rood.rood = 0;
      race._rood.lijst = [0.6, 1.3, 2].map((after) => ({
        d: player.distance + 0.8 * after * player.speed + 6,
        lat: 0,
        genomen: -1,
      }));
    },
    goesOn({ race, overlay }) {
      const stones = race._rood;
      if (!stones) return;
      overlay.stones(stones.rood);
      // One that has just been taken would burst before the lens.
      for (const stone of stones.lijst) stone.genomen = Math.min(stone.genomen, 0);
    },
    title: () => ({
      klein: gkT(
        'pak alle rode duivelsstenen',
        'grab every red grimmox stone',
        'sammle alle roten Teufelssteine',
        'coge todas las piedras del diablo',
      ),
      groot: '868',
      kleur: '#ff2020',
    }),
  },
  {
    bar: 8.5,
    name: 'achter',
    tempo: 0.6,
    title: null,
    view: behind,
    setUp({ race }) {
      tellFilm('kans', 1);
      DEVIL_EVENTS.run(race, { what: 'wheel' });
    },
    goesOn({ race, overlay }, t) {
      if (overlay.wheel(t)) DEVIL_EVENTS.run(race, { what: 'pass' });
    },
  },
  {
    bar: 9.5,
    name: 'voor',
    tempo: 0.7,
    at: 620,
    speed: 50,
    lateral: 0,
    field: [],
    shake: 1,
    // It comes nearer once the head has gone.
    view: (car, t) => ({
      eye: besideFilmCar(car, 8 - 1.2 * t, 3, 0.7),
      target: besideFilmCar(car, 0, 0.1, 0.5),
      fov: 40,
    }),
    setUp({ race, overlay }) {
      overlay.stopWheel();
      overlay.stones(null);
      tellFilm('kans', 0);
      tellFilm('duivel');
      gkDuivelStart(race);
      if (race.duivel) race.duivel.t = 1;
    },
    title: () => ({
      groot: gkT('DUIVELSMODUS', 'GRIMMOX MODE', 'TEUFELSMODUS', 'MODO DEVAVI'),
      kleur: '#ff2020',
    }),
  },
  {
    bar: 11,
    name: 'zij',
    tempo: 0.8,
    at: 640,
    speed: 52,
    lateral: 0,
    // Whoever he touches in passing flies off.
    field: [
      [11, -2.3, 0.3],
      [26, -2.3, 0.3],
    ],
    shake: 0.8,
    view: side,
    title: () => ({
      klein: gkT(
        '1 minuut de Grimmox 868 · sloop alles',
        '1 minute Grimmox 868 · wreck everything',
        '1 Minute Grimmox 868 · zerstöre alles',
        '1 minuto Grimmox 868 · destrózalo todo',
      ),
      groot: gkT('ONWEER EN VUUR', 'THUNDER AND FIRE', 'DONNER UND FEUER', 'TRUENOS Y FUEGO'),
      kleur: '#ff4a1a',
    }),
  },
  {
    bar: 11.75,
    name: 'achter',
    tempo: 0.85,
    at: 560,
    speed: 52,
    lateral: 0,
    field: [
      [16, 2.3, 0.3],
      [27, -2.3, 0.3],
      [38, 2.3, 0.3],
    ],
    shake: 0.6,
    view: behind,
  },
  {
    bar: 12.5,
    name: 'kust',
    tempo: 1,
    at: 193,
    speed: 40,
    field: [],
    setUp({ race, player, loop }) {
      gkDuivelStop(race);
      loop.show(true);
      loop.enter(player, 12);
    },
    // From the road: up on the one side, then down on the other.
    view(car, t, { loop }) {
      const { x, y, z } = loop.middle;
      const at = { ...car, p: [x, y, z] as Vec3 };
      const look = (eye: Vec3, fov: number, follows: number): Look => ({
        eye,
        target: mixc([x, y - 2, z], car.p, follows),
        fov,
        sharp: [x, y, z],
      });
      return t < 0.95
        ? look(besideFilmCar(at, -17, -11, -7.6), 62, 0.3)
        : look(besideFilmCar(at, 14, 11, -7.2), 54, 0.5);
    },
    title: () => ({
      klein: gkT(
        'loopings, schansen en 10 stuntbanen',
        'loops, jumps and 10 stunt tracks',
        'Loopings, Schanzen und 10 Stuntstrecken',
        'rizos, saltos y 10 pistas de acrobacias',
      ),
      groot: gkT('STUNTS', 'STUNTS', 'STUNTS', 'ACROBACIAS'),
      kleur: '#38bdf8',
    }),
  },
  {
    bar: 13.6,
    name: 'laag',
    tempo: 1,
    at: 600,
    speed: 70,
    lateral: 0,
    field: [[6, -3, 0.9]],
    hard: true,
    title: null,
    view: low,
    setUp({ race, loop }) {
      loop.leave();
      loop.show(false);
      race.boost.actief = 2;
    },
  },
  { bar: 13.8, name: 'zij', tempo: 1, hard: true, view: side },
  {
    bar: 14,
    name: 'slot',
    tempo: 0.35,
    at: 70,
    speed: 40,
    lateral: 0,
    field: [],
    flash: true,
    shake: 1,
    title: null,
    // Into the sunset, beside the title or below it.
    view(car, t) {
      const eye = around(car, 2.5 + 0.08 * t, 9.2, 1);
      const target = isTall() ? besideFilmCar(car, -0.5, 0, 3.3) : toTheRight(eye, car.p, 2.7);
      return { eye, target, fov: 44 };
    },
    setUp({ race, overlay }) {
      race.boost.actief = 0;
      overlay.logo();
    },
  },
];

/** What waits for a player on the road stands before a low camera; of all boxes one row stays. */
export function clearFilmRoad(race: RaceState): void {
  const { items, _edel: gems, _rood: stones } = race;
  if (race._items) race._items = [];
  if (gems) gems.lijst = [];
  if (stones) Object.assign(stones, { lijst: [], verteld: true });
  if (!items) return;
  items.duivelBox = null;
  items.boxen = BOXES.lat.map((lat) => ({ d: BOXES.d, lat, weg: 0 }));
  for (const { it } of race.cars) if (it) it.aiBox = false;
}

/** Begins a shot. */
export function beginShot(scene: Scene, shot: FilmShot): void {
  const { film, overlay, race, player } = scene;
  const { name, tempo, at, lateral = 0, speed, field, title, flash, hard, shake, setUp } = shot;
  if (film.shot && !hard) overlay.cut(name === 'slot' || name === 'raket');
  Object.assign(film, { shot: name, t0: performance.now(), tempo });
  if (at !== undefined) put(race, player, at, lateral, speed ?? player.speed);
  if (field)
    race.cars.forEach((car, nr) => {
      const [ahead, left, pace = 1] = field[nr - 1] ?? [-AWAY - 20 * nr, 0];
      if (nr > 0) put(race, car, player.distance + ahead, left, player.speed * pace);
    });
  if (title !== undefined) overlay.title(title?.() ?? null);
  setUp?.(scene);
  if (flash) overlay.flash();
  if (shake) shakeCamera(race, shake);
}
