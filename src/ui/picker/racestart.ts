/** The start button and the cover over the page while a race is built. */
import { reportFault } from '../../core/base/guard';
import { PartList } from '../../core/base/parts';
import { __t, gkT } from '../../core/base/text';
import { skipFilm } from '../../films/flyover';
import { bootRace } from '../../race/boot';
import { circuitById } from '../../track/model/circuits';
import { dialogOpen, el, isTyping, make, mustFind } from '../base/dom';
import { screenVisible } from '../base/screens';
import { drawOutline } from './circuitinfo';
import { attemptsUsedUp, chosenCircuit } from './pickerstate';

/** Longest time that the start button waits for a race (ms). */
const LONGEST_WAIT = 45000;

let lastCircuit: string | undefined;
let starting = 0;

const nextPicture = (): Promise<void> => new Promise((ok) => requestAnimationFrame(() => ok()));

/** Covers the page while a race is built: the circuit's name and its outline. */
function showLoading(id: string): void {
  if (el('gk-race-laden')) return;
  const def = circuitById(id);
  const canvas = make('canvas');
  document.body.append(
    make(
      'div',
      { id: 'gk-race-laden', attr: { role: 'status' } },
      canvas,
      make(
        'p',
        {},
        make('span', { klasse: 'draai' }),
        gkT('Circuit laden…', 'Loading track…', 'Strecke wird geladen…', 'Cargando circuito…'),
      ),
      make('h2', { tekst: __t(def.naam) }),
    ),
  );
  // Before the first picture, and again when the phone is turned meanwhile.
  const watch = new ResizeObserver(() => {
    // It is also told when the cover goes.
    if (!canvas.isConnected) {
      watch.disconnect();
      return;
    }
    const width = Math.min(canvas.clientWidth, canvas.clientHeight) / 110;
    drawOutline(canvas, def, Math.max(2.2, width));
  });
  watch.observe(canvas);
}

/** Lies around the building of a race: covers the page until the race stands or was refused. */
export const withLoadingScreen =
  (inner: (circuit: string) => Promise<void>) =>
  async (circuit: string): Promise<void> => {
    const current = ++starting;
    lastCircuit = circuit;
    showLoading(circuit);
    // The build holds up the page: the cover must be on the screen before it begins.
    await nextPicture();
    await nextPicture();
    await new Promise((ok) => setTimeout(ok));
    try {
      await inner(circuit);
    } catch (error) {
      reportFault('race start', error);
    }
    if (current !== starting) return;
    el('gk-race-laden')?.remove();
    normal();
  };

/** Starts a race on a circuit. Every start of the menus comes through here. */
export async function startFromMenu(circuit: string): Promise<void> {
  if (!attemptsUsedUp()) await bootRace(circuit);
}

/** The same circuit again. */
export const raceAgain = (): void => {
  if (!lastCircuit) return;
  skipFilm();
  void startFromMenu(lastCircuit);
};

let timer: ReturnType<typeof setTimeout> | undefined;

/** The start button waits: it turns, and takes no further press. */
function loading(): void {
  const k = mustFind('c3-start');
  if (k.classList.contains('gk-laden')) return;
  k.classList.add('gk-laden');
  k.prepend(make('span', { klasse: 'draai' }));
  mustFind('c3-start-tekst').textContent = gkT(
    'Circuit laden…',
    'Loading track…',
    'Lädt…',
    'Cargando…',
  );
  timer = setTimeout(normal, LONGEST_WAIT);
}

/** The start button has to show its own text again. */
export const AFTER_START = new PartList<void>();

function normal(): void {
  clearTimeout(timer);
  const k = el('c3-start');
  if (!k?.classList.contains('gk-laden')) return;
  k.classList.remove('gk-laden');
  k.querySelector('.draai')?.remove();
  AFTER_START.run();
}

/**
 * Enter starts the race, unless it means something else: a window lies open, one types, or the focus
 * is on another button.
 */
function startOnEnter(e: KeyboardEvent): void {
  if (e.key !== 'Enter' || e.repeat || e.defaultPrevented) return;
  if (!screenVisible('scr-circuits') || dialogOpen() || isTyping() || el('gk-race-laden')) return;
  const focused = document.activeElement;
  // What is chosen already can't be pressed again.
  const chosen = focused?.matches('[aria-checked="true"], [aria-selected="true"]');
  if (focused?.matches('button, a, summary') && !chosen) return;
  e.preventDefault();
  mustFind('c3-start').click();
}

export function setUpStartButton(): void {
  const k = mustFind('c3-start') as HTMLButtonElement;
  k.addEventListener('click', () => {
    if (k.disabled || k.classList.contains('gk-laden')) return;
    loading();
    void startFromMenu(chosenCircuit());
  });
  document.addEventListener('keydown', startOnEnter);
  mustFind('btn-opnieuw').addEventListener('click', raceAgain);
  layoutRight(k);
}

/** The start button gets a bar of its own below the options, which scroll. */
function layoutRight(start: HTMLElement): void {
  const column = start.parentElement;
  if (!column) return;
  const content = make('div', { klasse: 'gk-c3-inhoud' });
  const foot = make('div', { klasse: 'gk-c3-voet' });
  content.append(...[...column.children].filter((k) => k !== start));
  foot.append(start);
  column.append(content, foot);
}
