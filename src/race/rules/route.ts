/**
 * What a country road rewards: speed past its cameras, and drifting from one gate to the next.
 * Everything counts for the player only.
 */
import { tnGetal } from '../../career/texts';
import { KMU } from '../../career/tuning';
import { speldeel } from '../../core/base/gameparts';
import { store } from '../../core/base/storage';
import type { StoredKey } from '../../core/base/storedkeys';
import { __t } from '../../core/base/text';
import { showMessage } from '../model/feedback';
import { giveSignal } from '../model/signals';
import { countsForPlayer } from '../model/state';
import type { RaceState, WorldRouteEvents } from '../model/types';
import { geefRaceMunten } from './coins';

/** What earns three, two and one star, and the coins for as many. */
const CAMERA = { stars: [285, 250, 200], coins: [0, 4, 8, 15] } as const;
const DRIFT = { stars: [2400, 1200, 400], coins: [0, 5, 10, 20] } as const;
/** A body across the road by more than this drifts, also when the car has caught itself (rad). */
const ACROSS = 0.12;
/** What a drift without an angle counts as (rad), and points per radian and metre. */
const LEAST_ANGLE = 0.15;
const POINTS = 40;
/** So far before a zone the player may still be in the one of the lap before (m). */
const BEFORE = 100;

const starsFor = (v: number, limits: readonly number[]): number =>
  limits.filter((limit) => v >= limit).length;

const cameraKey = (circuit: string, nr: number): StoredKey => `gt-flits-${circuit}-${nr}`;

/** The speed record of a camera (km/h), 0 without a sound one. */
function cameraRecord(circuit: string, nr: number): number {
  const text = store.read(cameraKey(circuit, nr)) ?? '';
  return /^\d{1,4}$/.test(text) ? Number(text) : 0;
}

/** Readies the cameras and drift zones of a new race; other tracks have none. */
export function wereldStart(race: RaceState): void {
  const { id, wereld } = race.circuitDef;
  race.wereld = wereld
    ? {
        flitsers: (speldeel('flitsers') ? (wereld.flitsers ?? []) : []).map((d, i) => ({
          d,
          i,
          rec: cameraRecord(id, i),
          flits: -1,
        })),
        drift: (speldeel('driftzones') ? (wereld.drift ?? []) : []).map(([a, b]) => ({
          a,
          b,
          score: 0,
          bezig: false,
        })),
        vorigeD: race.cars[0].distance,
      }
    : null;
}

type Camera = WorldRouteEvents['flitsers'][number];
type Zone = WorldRouteEvents['drift'][number];

function takePicture(race: RaceState, camera: Camera): void {
  const speed = Math.round(race.cars[0].speed * KMU);
  const stars = starsFor(speed, CAMERA.stars);
  const record = speed > camera.rec;
  camera.flits = race.raceTime;
  const old = camera.rec;
  if (record && countsForPlayer(race)) {
    camera.rec = speed;
    store.write(cameraKey(race.circuitDef.id, camera.i), String(speed));
  }
  showMessage(race, {
    tekst: `📸 ${speed} ${__t('km/u')} ${'★'.repeat(stars)}`.trimEnd(),
    sub: record ? __t('Nieuw flitsrecord!') : `${__t('record')} ${old} ${__t('km/u')}`,
    t: 1.8,
    kleur: stars >= 2 ? '#facc15' : '#38bdf8',
  });
  geefRaceMunten(race, CAMERA.coins[stars], 'flitser');
  giveSignal(stars > 0 ? 'perfect' : 'tab');
}

function leaveZone(race: RaceState, zone: Zone): void {
  const score = Math.round(zone.score);
  const stars = starsFor(score, DRIFT.stars);
  const coins = DRIFT.coins[stars];
  zone.bezig = false;
  zone.score = 0;
  showMessage(race, {
    tekst: `DRIFTZONE ${tnGetal(score)} ${'★'.repeat(stars)}`.trimEnd(),
    sub: stars > 0 ? `+${coins} 🪙` : __t('meer driften!'),
    t: 2,
    kleur: '#ff9a3d',
  });
  geefRaceMunten(race, coins, 'driftzone');
}

/** One physics step of them, until the player has finished. */
export function wereldStap(race: RaceState, dt: number): void {
  const { wereld, path, cars } = race;
  if (!wereld) return;
  const [player] = cars;
  const lap = path.totalLength;
  const { distance } = player;
  // As far as the player has been: rolling back and on again passes nothing twice.
  const last = wereld.vorigeD;
  if (distance > last) wereld.vorigeD = distance;
  if (player.finished) return;
  if (distance > last)
    for (const camera of wereld.flitsers)
      if (Math.floor((distance - camera.d) / lap) > Math.floor((last - camera.d) / lap))
        takePicture(race, camera);

  const along = distance - Math.floor(distance / lap) * lap;
  for (const zone of wereld.drift) {
    // A zone may run on over the start line.
    const at = along < zone.a - BEFORE ? along + lap : along;
    if (at >= zone.a && at <= zone.b) {
      zone.bezig = true;
      if (player.drift || Math.abs(player.driftHoek) > ACROSS)
        zone.score +=
          (Math.abs(player.driftHoek) || LEAST_ANGLE) * Math.max(0, player.speed) * dt * POINTS;
    } else if (zone.bezig) leaveZone(race, zone);
  }
}
