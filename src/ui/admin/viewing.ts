/** For an administrator: the car drives itself around one circuit after another, to look at them. */
import { isAdmin } from '../../career/career';
import { end, playing } from '../../core/acts';
import { reportFault } from '../../core/base/guard';
import { kwaliteit } from '../../core/base/quality';
import { borrowSettings } from '../../core/base/settings';
import { visitStore } from '../../core/base/storage';
import { engine } from '../../core/picture/engine';
import { skipFilm } from '../../films/flyover';
import { bootRace, skipIntro } from '../../race/boot';
import { state } from '../../race/model/state';
import { endRace } from '../../race/rules/leave';
import { CIRCUITS } from '../../track/model/circuits';
import { el, make } from '../base/dom';

const KEY = 'gk-kijk';
const ENDLESS = 99;

let on = false;

/** Once begun, everything is open for the rest of the visit. */
export const viewingTour = (): boolean => on;

let giveBack: (() => void) | null = null;

/** The circuit was left. */
export function stopViewing(): void {
  el(KEY)?.remove();
  giveBack?.();
  giveBack = null;
}

/** Models that stand along the circuit. */
function standingModels(): number {
  let n = 0;
  engine?.raceGroup.traverse(({ userData }) => {
    n += userData.standing ?? 0;
  });
  return n;
}

async function gkKijkTour(id: string, nr: number, count: number): Promise<void> {
  on = true;
  const act = playing();
  if (act) end(act);
  endRace(state);
  giveBack = borrowSettings({ type: 'devavi', modus: 'oefen', weer: 'droog', camera: 'chase' });
  skipFilm();
  await bootRace(id);
  const race = state;
  if (!race || race.raceDone || race.circuitDef.id !== id) {
    stopViewing();
    return;
  }
  race.selfDriving = true;
  race.path.laps = ENDLESS;
  skipIntro();
  race.countdown = 0;
  el(KEY)?.remove();
  const tekst = `${nr + 1}/${count} ${id} · ${kwaliteit()} · kit ${standingModels()}`;
  document.body.append(make('div', { id: KEY, tekst }));
}

/** Shift+K goes to the next circuit, with Alt to the one before, with Ctrl to the first. */
function onKey(e: KeyboardEvent): void {
  if (!e.shiftKey || e.code !== 'KeyK' || e.repeat || !isAdmin()) return;
  e.preventDefault();
  const n = CIRCUITS.length;
  const last = Number(visitStore.read(KEY)) || 0;
  const step = state ? (e.altKey ? -1 : 1) : 0;
  const nr = e.ctrlKey ? 0 : (((last + step) % n) + n) % n;
  visitStore.write(KEY, String(nr));
  gkKijkTour(CIRCUITS[nr].id, nr, n).catch((fault) => reportFault('viewing tour', fault));
}

export const startViewing = (): void => document.addEventListener('keydown', onKey, true);
