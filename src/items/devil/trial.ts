/** A confirmed administrator may have the devil at once, to try him out. */
import { isAdmin } from '../../career/career';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { showMessage } from '../../race/model/feedback';
import type { RaceState } from '../../race/model/types';
import { gkDuivelStart } from './run';
import { CHANCES } from './stones';

export const DEVIL_TRIAL_KEY = 'gk-duivel-test';
/** Race time at which the mode begins by itself (s). */
const AT = 3;

type DevilTrial = '' | 'stenen' | 'direct';

/** What is to be tried; nothing for everybody else, whatever is stored. */
export function gkDuivelTest(): DevilTrial {
  const mode = isAdmin() ? store.read(DEVIL_TRIAL_KEY) : null;
  return mode === 'stenen' || mode === 'direct' ? mode : '';
}

const tried = new WeakSet<RaceState>();

/** Once a race: all stones are there, or the mode begins. */
export function stepTrial(race: RaceState): void {
  const { _rood: stones, cars } = race;
  if (!stones || tried.has(race) || race.raceTime < 0.1) return;
  const mode = gkDuivelTest();
  if (mode === 'direct' && race.raceTime < AT) return;
  tried.add(race);
  if (mode === 'direct') gkDuivelStart(race);
  if (mode !== 'stenen' || !cars[0].it) return;
  for (const stone of stones.lijst) stone.genomen = race.raceTime - 1;
  stones.rood = stones.lijst.length;
  cars[0].it.duivelKans = CHANCES;
  showMessage(race, {
    tekst: gkT(
      'TEST: DUIVELSSTENEN',
      'TEST: GRIMMOX STONES',
      'TEST: TEUFELSSTEINE',
      'PRUEBA: PIEDRAS',
    ),
    sub: gkT(
      'pak een box en stop het rad op de duivel',
      'grab a box and stop the wheel on the grimmox',
      'nimm eine Box und stoppe beim Teufel',
      'coge una caja y para en el diablo',
    ),
    t: 3,
    kleur: '#ff2020',
  });
}
