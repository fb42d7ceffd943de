/** What the game's own film shows: its shots on the bars of its music, with their titles. */
import { merkId, merkVol } from '../../core/base/brand';
import { gkT } from '../../core/base/text';
import { shakeCamera } from '../../race/model/feedback';
import type { CarState, RaceState } from '../../race/model/types';
import { trackHeading } from '../../track/model/along';
import { gkTelTekst } from '../../ui/base/parts';
import type { FilmOverlay, Title } from './overlay';
import type { BrandFilm, ShotName } from './state';

/** Four beats at 140 a minute (s). */
export const BAR = (4 * 60) / 140;
/** The film is over (bars). */
export const ENDS = 16.6;

export interface Scene {
  race: RaceState;
  player: CarState;
  film: BrandFilm;
  overlay: FilmOverlay;
  /** the shot that comes next */
  next: number;
}

export interface FilmShot {
  /** when it begins */
  bar: number;
  name: ShotName;
  tempo: number;
  /** absent: the last one stays */
  title?: () => Title | null;
  flash?: true;
  shake?: number;
  /** brings cars and things to their places */
  setUp?: (scene: Scene) => void;
  /** in each of its pictures, so many seconds after it began */
  goesOn?: (scene: Scene, t: number) => void;
}

/** Puts a car so far ahead of the player's and so far to the driver's left of the road's middle (m). */
function put({ race, player }: Scene, nr: number, ahead: number, lateral: number, pace = 1): void {
  const car = race.cars[nr];
  if (!car) return;
  car.distance = player.distance + ahead;
  Object.assign(car, {
    lateral,
    heading: trackHeading(race.path, car.distance),
    speed: player.speed * pace,
    latKick: 0,
    latV: 0,
    latA: 0,
    driftHoek: 0,
    // Nothing is drawn on the way from its old place.
    _vorig: undefined,
  });
  if (car.it) Object.assign(car.it, { schild: 0, ster: 0, mega: 0, immuunT: 0, spin: 0 });
}

const RED = '#ef4444';

export const SHOTS: readonly FilmShot[] = [
  {
    bar: 0,
    name: 'held',
    tempo: 0.4,
    flash: true,
    shake: 0.6,
    title: () => ({
      klein: 'P3lmora',
      groot: merkVol().toUpperCase(),
      kleur: merkId() === 'devavi' ? RED : '#ff7a1a',
    }),
    setUp(scene) {
      for (let nr = 1; nr < 6; nr++) put(scene, nr, nr % 2 ? 30 + 8 * nr : -30 - 8 * nr, 0);
    },
  },
  {
    bar: 1,
    name: 'voor',
    tempo: 0.6,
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
    title: () => null,
    setUp: ({ race }) => {
      race.boost.actief = 3;
    },
  },
  { bar: 2.5, name: 'achter', tempo: 1, flash: true },
  {
    bar: 3,
    name: 'box',
    tempo: 1,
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
  { bar: 5, name: 'crash', tempo: 0.3, title: () => null },
  {
    bar: 6,
    name: 'mega',
    tempo: 0.85,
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
  { bar: 8.5, name: 'achter', tempo: 0.6, title: () => null },
  {
    bar: 9.5,
    name: 'voor',
    tempo: 0.7,
    title: () => ({
      groot: gkT('DUIVELSMODUS', 'GRIMMOX MODE', 'TEUFELSMODUS', 'MODO DEVAVI'),
      kleur: '#ff2020',
    }),
  },
  {
    bar: 11,
    name: 'zij',
    tempo: 0.8,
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
  { bar: 11.75, name: 'achter', tempo: 0.85, shake: 0.6 },
  {
    bar: 12.5,
    name: 'kust',
    tempo: 1,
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
    setUp: ({ film, player }) => {
      film.kustD = player.distance;
    },
  },
  { bar: 13.6, name: 'laag', tempo: 1, flash: true, title: () => null },
  { bar: 13.8, name: 'zij', tempo: 1, flash: true },
  {
    bar: 14,
    name: 'slot',
    tempo: 0.35,
    flash: true,
    shake: 1,
    title: () => null,
    setUp: ({ overlay }) => overlay.logo(),
  },
];

/** Begins a shot. */
export function beginShot(scene: Scene, shot: FilmShot): void {
  const { film, overlay, race } = scene;
  const { name, tempo, title, flash, shake, setUp } = shot;
  if (film.shot) overlay.cut(name === 'slot' || name === 'raket');
  Object.assign(film, { shot: name, t0: performance.now(), tempo, vast: null });
  if (title) overlay.title(title());
  setUp?.(scene);
  if (flash) overlay.flash();
  if (shake) shakeCamera(race, shake);
}
