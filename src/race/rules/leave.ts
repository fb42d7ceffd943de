import { bewaak } from '../../core/guard';

/**
 * What a running race changed outside itself: sounds, overlays, flags. Each entry puts its own back.
 * All run at every way out: finish, stop, restart, crash, next start.
 */
export const RACE_EINDE: { naam: string; terug: () => void }[] = [];

let bezig = false;

/** From here on there is something to put back. */
export function beginRace(): void {
  bezig = true;
}

export function eindeRace(): void {
  if (!bezig) return;
  bezig = false;
  for (const { naam, terug } of RACE_EINDE) bewaak(`leaving the race: ${naam}`, terug);
}
