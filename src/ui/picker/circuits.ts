/** The circuit picker. */
import { vrijeRit } from '../../career/career';
import { nextGoal } from '../../career/guide';
import { slotenAan } from '../../career/stars';
import { tnGetal } from '../../career/texts';
import { CARR_ORDE, circuitBeschikbaar, circuitSlot } from '../../career/unlock';
import { guarded } from '../../core/base/guard';
import { PartList } from '../../core/base/parts';
import { changeSettings, keuze } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { __t, formatTime } from '../../core/base/text';
import { bookName, leesRecords, type RecordBook, recordSleutel } from '../../race/rules/records';
import { raceTerms } from '../../race/setup/kinds';
import { BIOOM } from '../../track/model/biomes';
import { CIRCUITS, circuitById } from '../../track/model/circuits';
import type { CircuitDef, TrackKind } from '../../track/model/types';
import { markeer } from '../base/choice';
import {
  dialogOpen,
  el,
  isTyping,
  make,
  makeButton,
  makeIcon,
  mustFind,
  setText,
} from '../base/dom';
import { inPieces, type SlicedWork } from '../base/idle';
import { gkCircuitSlotUitleg } from '../base/lock';
import { speldeel } from '../base/parts';
import { screenVisible, showScreen } from '../base/screens';
import { pointAtGoal } from '../career/goalrace';
import { circuitInfo, drawOutline } from './circuitinfo';
import { circMenu, prijs, prijsModus } from './pickerstate';
import { startRaceOptions, tekenModus, tekenRaceOpties } from './raceoptions';
import { startFromMenu } from './racestart';
import { circToon } from './tablemodel';

type Tab = 'straat' | 'gp' | 'stunt' | 'wereld';

/** What a circuit without a label of its own says about its place, by light theme. */
const THEMA_LABEL: Readonly<Record<string, string>> = {
  dag: 'Bos · ochtend',
  avond: 'Kust · zonsondergang',
  zand: 'Duinen · middag',
  alpen: 'Bergen · helder',
  nacht: 'Stad · nacht',
  ijs: 'IJsland · noorderlicht',
};

/** A circuit was chosen in the picker. */
export const ON_CIRCUIT = new PartList<CircuitDef>();

const tabOf = (kind: TrackKind = 'straat'): Tab =>
  kind === 'stad' ? 'wereld' : kind === 'stadion' ? 'stunt' : kind;

const isAvailable = (id: string): boolean =>
  (!prijsModus() || id === prijs.circuit) &&
  guarded('picker', () => circuitBeschikbaar(id)) === true;

function currentTab(): Tab {
  const tab = prijsModus()
    ? tabOf(circuitById(prijs.circuit ?? '').soort)
    : (tabs().find((t) => t === keuze.circTab) ??
      (keuze.circuit ? tabOf(circuitById(keuze.circuit).soort) : 'straat'));
  return tabs().includes(tab) ? tab : 'straat';
}

/** The tabs that there is anything on. */
function tabs(): Tab[] {
  const on = (t: Tab): boolean =>
    (t !== 'stunt' || speldeel('stunt')) && (t !== 'wereld' || speldeel('werelden'));
  return (['straat', 'gp', 'stunt', 'wereld'] as const).filter(
    (t) => on(t) && CIRCUITS.some((c) => tabOf(c.soort) === t),
  );
}

/** A tab's circuits: as in the table, and in the career's order while that holds circuits back. */
function circuitsOf(tab: Tab): CircuitDef[] {
  const list = CIRCUITS.filter((c) => tabOf(c.soort) === tab);
  return slotenAan()
    ? list.sort((a, b) => CARR_ORDE.indexOf(a.id) - CARR_ORDE.indexOf(b.id))
    : list;
}

const labelOf = (def: CircuitDef): string =>
  __t(def.label ?? ownValue(THEMA_LABEL, def.theme) ?? '');

const classOf = (def: CircuitDef): string =>
  `bi-${tabOf(def.soort) === 'stunt' ? 'stunt' : (ownValue(BIOOM, def.id) ?? 'bos')}`;

const km = (m: number): string => `${tnGetal(m / 1000, 2)} km`;

function circuitCard(def: CircuitDef, book: RecordBook): HTMLButtonElement {
  const { id } = def;
  const open = isAvailable(id);
  const slot = open ? null : guarded('picker', () => circuitSlot(id));
  const record = ownValue(book.rondes, bookName(def));
  // Its facts come later: the line is there from the start, or the chosen card would slide away.
  const info = make('small', { tekst: '\u00a0' });
  const k = makeButton(
    {
      klasse: `c3-kaart ${classOf(def)}${open ? '' : ' locked'}`,
      attr: { role: 'radio', 'data-c': id },
    },
    make('canvas', { id: `cmap-${id}` }),
    make(
      'span',
      {},
      make('b', { tekst: __t(def.naam) }),
      make('small', { klasse: 'c3-label', tekst: labelOf(def) }),
      info,
      record &&
        make('small', { klasse: 'c3-rec', tekst: `${__t('record')} ${formatTime(record.ronde)}` }),
      id === prijs.circuit &&
        make('small', { klasse: 'c3-prijs', tekst: __t('🏆 Prijs van de maand') }),
      slot && make('small', { klasse: 'c3-slot' }, makeIcon('slot'), make('span', { tekst: slot })),
    ),
  );
  if (open) {
    k.onclick = () => kiesCircuit(id);
    k.ondblclick = () => void startFromMenu(id);
  } else if (slot) {
    // Closed, but it says what opens it.
    k.setAttribute('aria-disabled', 'true');
    k.onclick = () => gkCircuitSlotUitleg(id, goToCircuit);
  } else {
    k.disabled = true;
  }
  return k;
}

let drawingWork: SlicedWork<void> | undefined;

/** Facts and outlines come card by card: building every lap at once would hold up the screen. */
function* fillCards(list: readonly CircuitDef[]): Generator<void, void> {
  for (const def of list) {
    const canvas = el(`cmap-${def.id}`);
    if (!(canvas instanceof HTMLCanvasElement)) continue;
    const { lengte, bochten } = circuitInfo(def);
    setText(
      canvas.nextElementSibling?.children[2] ?? null,
      `${km(lengte)} · ${bochten} ${__t('bochten')}`,
    );
    yield;
    guarded(`map of ${def.id}`, () => drawOutline(canvas, def));
    yield;
  }
}

/** Draws the whole left column and chooses a circuit. */
export function renderCircuitGrid(): void {
  const grid = el('circ-grid');
  if (!grid) return;
  tekenModus();
  const tab = currentTab();
  keuze.circTab = tab;
  // Stunt tracks have no official races.
  mustFind('modus-officieel').hidden = tab === 'stunt';
  if (tab === 'stunt' && !vrijeRit()) {
    keuze.modus = 'oefen';
    tekenModus();
  }
  const present = tabs();
  for (const k of document.querySelectorAll<HTMLButtonElement>('#circ-tabs [data-t]')) {
    const current = k.dataset.t === tab;
    k.hidden = !present.some((t) => t === k.dataset.t);
    k.classList.toggle('on', current);
    k.setAttribute('aria-selected', String(current));
    k.tabIndex = current ? 0 : -1;
  }
  const list = circuitsOf(tab);
  const book = leesRecords();
  grid.replaceChildren(...list.map((def) => circuitCard(def, book)));
  drawingWork?.stop();
  drawingWork = inPieces(fillCards(list));

  const open = list.filter((c) => isAvailable(c.id)).map((c) => c.id);
  const chosen =
    open.find((id) => id === keuze.circuit) ??
    open[0] ??
    CARR_ORDE.find(isAvailable) ??
    CIRCUITS[0].id;
  kiesCircuit(chosen);
  showChosen();
}

/** The cards stand in a column, or in a row where the page is upright: the chosen one is in view. */
const showChosen = (): void =>
  el('circ-grid')?.querySelector('.on')?.scrollIntoView({ block: 'nearest', inline: 'center' });

/** Chooses a circuit: its facts, its model and what can be raced there. */
function kiesCircuit(id: string): void {
  const def = circuitById(id);
  circMenu.gekozen = def.id;
  changeSettings({ circuit: def.id });
  const screen = mustFind('scr-circuits');
  screen.className = `${screen.className.replace(/ ?\bbi-\w+/g, '')} ${classOf(def)}`;
  markeer(mustFind('circ-grid'), (k) => k.dataset.c === def.id);
  setText(el('c3-naam'), __t(def.naam));
  setText(el('c3-thema'), labelOf(def) || def.theme);
  setText(el('c3-kort'), __t(def.kort));
  drawFacts(def);
  guarded('circuit model', () => circToon(def));
  tekenRaceOpties(def);
  ON_CIRCUIT.run(def);
}

function drawFacts(def: CircuitDef): void {
  const info = circuitInfo(def);
  const book = leesRecords();
  const { laps, niveau } = raceTerms(def);
  const race = ownValue(book.races, recordSleutel(bookName(def), laps, niveau));
  const ronde = ownValue(book.rondes, bookName(def));
  const facts: [string, string, boolean?][] = [
    ['Lengte', km(info.lengte)],
    ['Bochten', String(info.bochten)],
    ['Hoogteverschil', `${Math.round(info.hoogte)} m`],
    ['Richttijd', `${Math.round(def.parSeconds)} s`],
    ['Jouw record', race ? formatTime(race.tijd) : '–', true],
  ];
  // One run is all there is on a stunt track.
  if (def.soort !== 'stunt')
    facts.push(['Snelste ronde', ronde ? formatTime(ronde.ronde) : '–', true]);
  el('c3-stats')?.replaceChildren(
    ...facts.map(([name, value, rec]) =>
      make(
        'div',
        {},
        make('dt', { tekst: __t(name) }),
        make('dd', { klasse: rec ? 'rec' : '', tekst: value }),
      ),
    ),
  );
}

/** The circuit comes first, however far down its options were left; on upright screens all of it scrolls. */
function fromTop(): void {
  for (const part of document.querySelectorAll('.c3, .gk-c3-inhoud')) part.scrollTo(0, 0);
}

/** Shows a circuit in the picker, on whatever tab it stands. */
export function goToCircuit(id: string): void {
  keuze.circuit = id;
  keuze.circTab = tabOf(circuitById(id).soort);
  renderCircuitGrid();
  fromTop();
}

/** Opens the picker: on the career's goal, also where no menu has shown it yet. */
export function showCircuits(): void {
  showScreen('scr-circuits');
  pointAtGoal(nextGoal());
  renderCircuitGrid();
  fromTop();
  el('circ-grid')?.querySelector<HTMLElement>('.on')?.focus({ preventScroll: true });
}

export function startCircuits(): void {
  startRaceOptions({ circuit: () => kiesCircuit(circMenu.gekozen), alles: renderCircuitGrid });
  mustFind('circ-tabs').addEventListener('click', (e) => {
    const tab = e.target instanceof Element && e.target.closest<HTMLElement>('[data-t]')?.dataset.t;
    if (!tab || tab === keuze.circTab) return;
    changeSettings({ circTab: tab });
    renderCircuitGrid();
  });
  mustFind('btn-naar-circuits').addEventListener('click', showCircuits);
  window.matchMedia?.('(orientation: portrait)').addEventListener('change', showChosen);
  document.addEventListener('keydown', (e) => {
    if (e.key !== 'Escape' || e.defaultPrevented || dialogOpen() || isTyping()) return;
    if (!screenVisible('scr-circuits')) return;
    e.preventDefault();
    mustFind('btn-terug-start').click();
  });
  mustFind('btn-terug-start').addEventListener('click', () => {
    showScreen('scr-start');
    el('btn-naar-circuits')?.focus({ preventScroll: true });
  });
  window.addEventListener('gt-taal', () => {
    if (!mustFind('scr-circuits').hidden) renderCircuitGrid();
  });
}
