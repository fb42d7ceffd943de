/** A minute as the devil car pays tokens: the more opponents flew off, the more. */
import { gkT } from '../core/base/text';
import type { DevilEvent } from '../items/devil/events';
import type { DevilRide, RaceState } from '../race/model/types';
import type { FinishedRace, Reward } from './reward';

const BONUS = { ride: 100, hit: 20, again: 40, most: 333 };

/** Counts what the player does as the devil. */
export function countDevilRide(race: RaceState, { what }: DevilEvent): void {
  if (what === 'start') {
    race._duivelRit ??= { n: 0, raak: 0 };
    race._duivelRit.n++;
  } else if (what === 'wrecked' && race._duivelRit) race._duivelRit.raak++;
}

/** Tokens for a ride, before the admin's factor. */
const gkDuivelBonus = ({ n, raak }: Pick<DevilRide, 'n' | 'raak'>): number =>
  Math.min(BONUS.most, BONUS.ride + BONUS.hit * raak + BONUS.again * Math.max(0, n - 1));

/** Puts the bonus at the top of the reward. Only the device's own wallet pays it. */
export function payDevilRide(reward: Reward, { race, multi }: FinishedRace): void {
  const ride = race._duivelRit;
  if (!ride?.n || !reward.demo || ride.betaald !== undefined) return;
  ride.betaald = Math.round(gkDuivelBonus(ride) * (multi || 1));
  reward.regels.unshift({
    tekst: gkT('Duivelsrit', 'Grimmox ride', 'Teufelsfahrt', 'Viaje diabólico'),
    sub: ride.raak
      ? `${ride.raak}${sentToHell()}`
      : gkT(
          '1 minuut Grimmox 868',
          '1 minute of Grimmox 868',
          '1 Minute Grimmox 868',
          '1 minuto de Grimmox 868',
        ),
    n: ride.betaald,
    duivel: true,
  });
}

export const sentToHell = (): string =>
  gkT(
    " auto's de hel in gestuurd",
    ' cars sent to hell',
    ' Autos in die Hölle geschickt',
    ' coches enviados al infierno',
  );
