import { meldFout } from '../core/guard';
import { __t, gkT } from '../core/text';
import { bootRace } from '../race/boot';
import { circuitById } from '../track/circuits';
import { tekenOmtrek } from './circuitinfo';
import { el, maak, moet, typt, vensterOpen } from './dom';
import { pogingenOp, startCircuit } from './pickerstate';
import { schermZichtbaar } from './screens';

/** Longest time that the start button waits for a race (ms). */
const LANGST = 45000;

let laatste: string | undefined;
let bezig = 0;

const beeld = (): Promise<void> => new Promise((ok) => requestAnimationFrame(() => ok()));

/** Covers the page while a race is built: the circuit's name and its outline. */
function toonLaden(id: string): void {
  if (el('gk-race-laden')) return;
  const def = circuitById(id);
  const doek = maak('canvas');
  document.body.append(
    maak(
      'div',
      { id: 'gk-race-laden', attr: { role: 'status' } },
      doek,
      maak(
        'p',
        {},
        maak('span', { klasse: 'draai' }),
        gkT('Circuit laden…', 'Loading track…', 'Strecke wird geladen…', 'Cargando circuito…'),
      ),
      maak('h2', { tekst: __t(def.naam) }),
    ),
  );
  tekenOmtrek(doek, def, Math.max(2.2, Math.min(doek.clientWidth, doek.clientHeight) / 110));
}

/** Lies around the building of a race: covers the page until the race stands or was refused. */
export const metLaadscherm =
  (binnen: (circuit: string) => Promise<void>) =>
  async (circuit: string): Promise<void> => {
    const dit = ++bezig;
    laatste = circuit;
    toonLaden(circuit);
    // The build holds up the page: the cover must be on the screen before it begins.
    await beeld();
    await beeld();
    await new Promise((ok) => setTimeout(ok));
    try {
      await binnen(circuit);
    } catch (fout) {
      meldFout('race start', fout);
    }
    if (dit !== bezig) return;
    el('gk-race-laden')?.remove();
    normaal();
  };

/** Starts a race on a circuit. Every start of the menus comes through here. */
export async function startRace(circuit: string): Promise<void> {
  if (!pogingenOp()) await bootRace(circuit);
}

/** The same circuit again. */
export const nogEenKeer = (): void => {
  if (laatste) void startRace(laatste);
};

let klok: ReturnType<typeof setTimeout> | undefined;

/** The start button waits: it turns, and takes no further press. */
function laden(): void {
  const k = moet('c3-start');
  if (k.classList.contains('gk-laden')) return;
  k.classList.add('gk-laden');
  k.prepend(maak('span', { klasse: 'draai' }));
  moet('c3-start-tekst').textContent = gkT(
    'Circuit laden…',
    'Loading track…',
    'Lädt…',
    'Cargando…',
  );
  klok = setTimeout(normaal, LANGST);
}

/** Called when the button's own text has to come back. */
export const NA_START: (() => void)[] = [];

function normaal(): void {
  clearTimeout(klok);
  const k = el('c3-start');
  if (!k?.classList.contains('gk-laden')) return;
  k.classList.remove('gk-laden');
  k.querySelector('.draai')?.remove();
  for (const meld of NA_START) meld();
}

/**
 * Enter starts the race, unless it means something else: a window lies open, one types, or the focus
 * is on another button.
 */
function enterStart(e: KeyboardEvent): void {
  if (e.key !== 'Enter' || e.repeat || e.defaultPrevented) return;
  if (!schermZichtbaar('scr-circuits') || vensterOpen() || typt() || el('gk-race-laden')) return;
  const op = document.activeElement;
  if (op?.matches('button, a, summary') && op.getAttribute('aria-checked') !== 'true') return;
  e.preventDefault();
  moet('c3-start').click();
}

export function startRaceStart(): void {
  const k = moet('c3-start') as HTMLButtonElement;
  k.addEventListener('click', () => {
    if (k.disabled || k.classList.contains('gk-laden')) return;
    laden();
    void startRace(startCircuit());
  });
  document.addEventListener('keydown', enterStart);
  moet('btn-opnieuw').addEventListener('click', nogEenKeer);
  layoutRechts(k);
}

/**
 * The start button gets a bar of its own below the options, which scroll. What other features put
 * beside the button moves into the options too.
 */
function layoutRechts(start: HTMLElement): void {
  const kolom = start.parentElement;
  if (!kolom) return;
  const inhoud = maak('div', { klasse: 'gk-c3-inhoud' });
  const voet = maak('div', { klasse: 'gk-c3-voet' });
  inhoud.append(...[...kolom.children].filter((k) => k !== start));
  voet.append(start);
  kolom.append(inhoud, voet);
  new MutationObserver(() => {
    for (const k of [...voet.children]) if (k !== start) inhoud.append(k);
  }).observe(voet, { childList: true });
}
