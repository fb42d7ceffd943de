import { clamp } from '../../core/math';
import { __t } from '../../core/text';
import type { CarState } from '../model/types';
import { spelerPositie } from '../rules/events';
import { breedte, KLEUR, panel, passend, schrijf, schuin, tijd, vet } from './look';
import { type Beeld, eens, perRace, telTekst } from './view';

/** Also what other parts of the display keep clear of. */
export const PLEK = { x: 12, y: 12, w: 250, h: 92 };
const KOLOM = 104;
const RECHTS = PLEK.x + PLEK.w - 14;

const opzet = eens(({ ctx }) => {
  const vlam = ctx.createLinearGradient(0, 26, 0, 64);
  vlam.addColorStop(0, '#ffc247');
  vlam.addColorStop(0.5, '#ff7a14');
  vlam.addColorStop(1, '#ff4d1c');
  return { vlam, ronde: __t('ronde'), beste: __t('beste') };
});
const plaats = telTekst((positie) => `P${positie}`);
const aantal = telTekst((autos) => `${__t('van')} ${autos}`);
const rondes = telTekst((ronde, alle) => `${__t('Ronde')} ${ronde}/${alle}`);
const kaleRondes = telTekst((ronde, alle) => `${ronde}/${alle}`);
/** Size of the lap counter; 0 where a long race leaves no room for its word beside the clock. */
const rondeMaat = perRace(({ ctx, race }) => {
  const { laps } = race.path;
  const tekst = `${__t('Ronde')} ${laps}/${laps}`;
  const ruimte = laps > 7 ? 62 : 72;
  const px = passend(ctx, tekst, vet, ruimte, 15, 12);
  return breedte(ctx, tekst, vet(px)) <= ruimte ? px : 0;
});

function snelste(car: CarState): number {
  let beste = Number.POSITIVE_INFINITY;
  for (const t of car.lapTimes) if (t < beste) beste = t;
  return beste;
}

/** Top left: place, lap and times. */
export function tekenPositie(b: Beeld): void {
  const { ctx, race } = b;
  const ik = race.cars[0];
  const { laps, totalLength } = race.path;
  const { vlam, ronde, beste } = opzet(b);
  panel(ctx, PLEK.x, PLEK.y, PLEK.w, PLEK.h);

  schrijf(ctx, plaats(b, spelerPositie(race)), 26, 62, schuin(40), vlam);
  schrijf(ctx, aantal(b, race.cars.length), 28, 84, vet(12), KLEUR.as);

  const nu = clamp(Math.floor(Math.max(0, ik.distance) / totalLength) + 1, 1, laps);
  const px = rondeMaat(b);
  const telling = px > 0 ? rondes : kaleRondes;
  schrijf(ctx, telling(b, nu, laps), KOLOM, 36, vet(px || 15), KLEUR.wit);
  tijd(ctx, ik.finished ? ik.finishTime : race.raceTime, RECHTS, 36, vet(15), KLEUR.amber);
  schrijf(ctx, ronde, KOLOM, 63, vet(12), KLEUR.as);
  tijd(ctx, ik.finished ? ik.lastLap : race.raceTime - ik.lapStart, RECHTS, 63, vet(15), KLEUR.bot);
  schrijf(ctx, beste, KOLOM, 86, vet(12), KLEUR.as);
  const record = snelste(ik);
  if (record < Number.POSITIVE_INFINITY) tijd(ctx, record, RECHTS, 86, vet(15), KLEUR.groen);
  else schrijf(ctx, '--:--.--', RECHTS, 86, vet(15), KLEUR.groen, 'right');
}
