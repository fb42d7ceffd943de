/** Stopping the devil wheel: on the devil, or a moment too early or too late. */
import { gkT } from '../../core/base/text';
import { showMessage } from '../../race/model/feedback';
import type { CarState, RaceState } from '../../race/model/types';
import { WHEEL } from '../wheel';
import { DEVIL_WHEEL, gkRadPos } from './chance';
import { DEVIL_EVENTS } from './events';
import { gkDuivelStart } from './run';

/** Share of the next picture in which the devil still counts: 37 ms. */
const LATE = 0.3;
/** Seconds between a miss and the word about it. */
const SIGH = 0.5;

/** A chance is gone; a test drive always has another. */
function gkDuivelMis(race: RaceState, car: CarState): void {
  const { it } = car;
  if (!it) return;
  it.duivelRad = false;
  if (!race._proef154) it.duivelKans = Math.max(0, it.duivelKans - 1);
  if (race._rood) race._rood.misT = SIGH;
  DEVIL_EVENTS.run(race, { what: 'miss' });
}

/** The player stops the wheel; true when the devil showed, and the mode has begun. */
export function stopOnDevil(race: RaceState, car: CarState): boolean {
  const { it } = car;
  if (!car.isPlayer || !it?.duivelRad || it.rad <= WHEEL.stop) return false;
  const place = gkRadPos(it);
  if (place < DEVIL_WHEEL.pictures - 1 && place >= LATE) {
    gkDuivelMis(race, car);
    return false;
  }
  Object.assign(it, { rad: 0, gekozen: null, duivelRad: false, duivelKans: 0 });
  gkDuivelStart(race);
  return true;
}

function tellMiss(race: RaceState, chances: number): void {
  showMessage(
    race,
    chances > 0
      ? {
          tekst: gkT('NET MIS!', 'JUST MISSED!', 'KNAPP DANEBEN!', '¡POR POCO!'),
          sub: gkT(
            'nog één kans bij de volgende box',
            'one more chance at the next box',
            'noch eine Chance bei der nächsten Box',
            'una oportunidad más en la próxima caja',
          ),
          t: 2.2,
          kleur: '#ff3030',
        }
      : {
          tekst: gkT(
            'DE DUIVEL IS WEG',
            'THE GRIMMOX IS GONE',
            'DER TEUFEL IST WEG',
            'EL DEVAVI SE FUE',
          ),
          sub: gkT(
            'volgende race opnieuw proberen',
            'try again next race',
            'nächstes Rennen nochmal',
            'inténtalo en la próxima carrera',
          ),
          t: 2.2,
          kleur: '#9ca3af',
        },
  );
}

let shown = 0;

/** One step of the devil wheel: it runs out by itself, and thumps whenever the devil passes. */
export function stepDevilWheel(race: RaceState, dt: number): void {
  const [player] = race.cars;
  const { _rood: stones } = race;
  const { it } = player;
  if (!it || player.finished) return;
  if (it.duivelRad) {
    const now = Math.floor(gkRadPos(it));
    if (it.rad <= WHEEL.stop) gkDuivelMis(race, player);
    else if (now !== shown && now === DEVIL_WHEEL.pictures - 1)
      DEVIL_EVENTS.run(race, { what: 'pass' });
    shown = now;
  }
  if (!stones || stones.misT <= 0) return;
  stones.misT -= dt;
  if (stones.misT <= 0) tellMiss(race, it.duivelKans);
}
