import { CARR_ORDE, circuitBeschikbaar, circuitSlot, slotenAan } from '../career/unlock';
import { bewaak } from '../core/guard';
import { PartList } from '../core/parts';
import { changeSettings, keuze } from '../core/settings';
import { eigen } from '../core/storage';
import { __t, formatTime } from '../core/text';
import { leesRecords, type RecordBook, recordSleutel } from '../race/rules/records';
import { raceNiveau, raceRondes } from '../race/setup/settings';
import { BIOOM } from '../track/biomes';
import { CIRCUITS, circuitById } from '../track/circuits';
import type { CircuitDef, TrackKind } from '../track/types';
import { markeer } from './choice';
import { circuitInfo, tekenOmtrek } from './circuitinfo';
import { el, icoon, knop, maak, moet, zetTekst } from './dom';
import { inStukjes, type Werk } from './idle';
import { gkCircuitSlotUitleg } from './lock';
import { speldeel } from './parts';
import { circMenu, prijs, prijsModus } from './pickerstate';
import { startRaceOpties, tekenModus, tekenRaceOpties } from './raceoptions';
import { startRace } from './racestart';
import { showScreen } from './screens';
import { circToon } from './tablemodel';

type Tab = 'straat' | 'gp' | 'stunt' | 'wereld';

/** What a circuit without a label of its own says about its place, by light theme. */
const THEMA_LABEL: Readonly<Record<string, string>> = {
  dag: 'Bos · ochtend',
  avond: 'Kust · zonsondergang',
  zand: 'Woestijn · middag',
  alpen: 'Bergen · helder',
  nacht: 'Stad · nacht',
  ijs: 'IJsland · noorderlicht',
};

/** A circuit was chosen in the picker. */
export const KIES_CIRCUIT = new PartList<CircuitDef>();

const tabVan = (soort: TrackKind = 'straat'): Tab => (soort === 'stad' ? 'wereld' : soort);

const beschikbaar = (id: string): boolean =>
  (!prijsModus() || id === prijs.circuit) &&
  bewaak('picker', () => circuitBeschikbaar(id)) === true;

function openTab(): Tab {
  const tab = prijsModus()
    ? tabVan(circuitById(prijs.circuit ?? '').soort)
    : (tabs().find((t) => t === keuze.circTab) ??
      (keuze.circuit ? tabVan(circuitById(keuze.circuit).soort) : 'straat'));
  return tabs().includes(tab) ? tab : 'straat';
}

/** The tabs that there is anything on. */
function tabs(): Tab[] {
  const aan = (t: Tab): boolean =>
    (t !== 'stunt' || speldeel('stunt')) && (t !== 'wereld' || speldeel('werelden'));
  return (['straat', 'gp', 'stunt', 'wereld'] as const).filter(
    (t) => aan(t) && CIRCUITS.some((c) => tabVan(c.soort) === t),
  );
}

/** A tab's circuits: as in the table, and in the career's order while that holds circuits back. */
function circuitsVan(tab: Tab): CircuitDef[] {
  const lijst = CIRCUITS.filter((c) => tabVan(c.soort) === tab);
  return slotenAan()
    ? lijst.sort((a, b) => CARR_ORDE.indexOf(a.id) - CARR_ORDE.indexOf(b.id))
    : lijst;
}

const labelVan = (def: CircuitDef): string => __t(def.label ?? eigen(THEMA_LABEL, def.theme) ?? '');

const klasseVan = (def: CircuitDef): string =>
  `bi-${def.soort === 'stunt' ? 'stunt' : (eigen(BIOOM, def.id) ?? 'bos')}`;

const km = (m: number): string => `${(m / 1000).toFixed(2)} km`;

function kaart(def: CircuitDef, boek: RecordBook): HTMLButtonElement {
  const { id } = def;
  const open = beschikbaar(id);
  const slot = open ? null : bewaak('picker', () => circuitSlot(id));
  const record = eigen(boek.rondes, id);
  const info = maak('small');
  const k = knop(
    {
      klasse: `c3-kaart ${klasseVan(def)}${open ? '' : ' locked'}`,
      attr: { role: 'radio', 'data-c': id },
    },
    maak('canvas', { id: `cmap-${id}` }),
    maak(
      'span',
      {},
      maak('b', { tekst: __t(def.naam) }),
      maak('small', { klasse: 'c3-label', tekst: labelVan(def) }),
      info,
      record &&
        maak('small', { klasse: 'c3-rec', tekst: `${__t('record')} ${formatTime(record.ronde)}` }),
      id === prijs.circuit &&
        maak('small', { klasse: 'c3-prijs', tekst: __t('🏆 Prijs van de maand') }),
      slot && maak('small', { klasse: 'c3-slot' }, icoon('slot'), maak('span', { tekst: slot })),
    ),
  );
  if (open) {
    k.onclick = () => kiesCircuit(id);
    k.ondblclick = () => void startRace(id);
  } else if (slot) {
    // Closed, but it says what opens it.
    k.setAttribute('aria-disabled', 'true');
    k.onclick = () => gkCircuitSlotUitleg(id, naarCircuit);
  } else {
    k.disabled = true;
  }
  return k;
}

let tekenwerk: Werk<void> | undefined;

/** Facts and outlines come card by card: building every lap at once would hold up the screen. */
function* vulKaarten(lijst: readonly CircuitDef[]): Generator<void, void> {
  for (const def of lijst) {
    const doek = el(`cmap-${def.id}`);
    if (!(doek instanceof HTMLCanvasElement)) continue;
    const { lengte, bochten } = circuitInfo(def);
    zetTekst(
      doek.nextElementSibling?.children[2] ?? null,
      `${km(lengte)} · ${bochten} ${__t('bochten')}`,
    );
    yield;
    tekenOmtrek(doek, def);
    yield;
  }
}

/** Draws the whole left column and chooses a circuit. */
export function renderCircuitGrid(): void {
  const grid = el('circ-grid');
  if (!grid) return;
  tekenModus();
  const tab = openTab();
  keuze.circTab = tab;
  const aanwezig = tabs();
  for (const k of document.querySelectorAll<HTMLButtonElement>('#circ-tabs [data-t]')) {
    const dit = k.dataset.t === tab;
    k.hidden = !aanwezig.some((t) => t === k.dataset.t);
    k.classList.toggle('on', dit);
    k.setAttribute('aria-selected', String(dit));
    k.tabIndex = dit ? 0 : -1;
  }
  const lijst = circuitsVan(tab);
  const boek = leesRecords();
  grid.replaceChildren(...lijst.map((def) => kaart(def, boek)));
  tekenwerk?.stop();
  tekenwerk = inStukjes(vulKaarten(lijst));

  const open = lijst.filter((c) => beschikbaar(c.id)).map((c) => c.id);
  const gekozen =
    open.find((id) => id === keuze.circuit) ??
    open[0] ??
    CARR_ORDE.find(beschikbaar) ??
    CIRCUITS[0].id;
  kiesCircuit(gekozen);
  grid.querySelector('.on')?.scrollIntoView({ block: 'nearest', inline: 'center' });
}

/** Chooses a circuit: its facts, its model and what can be raced there. */
export function kiesCircuit(id: string): void {
  const def = circuitById(id);
  circMenu.gekozen = def.id;
  changeSettings({ circuit: def.id });
  const scherm = moet('scr-circuits');
  scherm.className = `${scherm.className.replace(/ ?\bbi-\w+/g, '')} ${klasseVan(def)}`;
  markeer(moet('circ-grid'), (k) => k.dataset.c === def.id);
  zetTekst(el('c3-naam'), __t(def.naam));
  zetTekst(el('c3-thema'), labelVan(def) || def.theme);
  zetTekst(el('c3-kort'), __t(def.kort));
  tekenFeiten(def);
  bewaak('circuit model', () => circToon(def));
  tekenRaceOpties(def);
  KIES_CIRCUIT.run(def);
}

function tekenFeiten(def: CircuitDef): void {
  const info = circuitInfo(def);
  const boek = leesRecords();
  const race = eigen(boek.races, recordSleutel(def.id, raceRondes(), raceNiveau()));
  const ronde = eigen(boek.rondes, def.id);
  const feiten: [string, string, boolean?][] = [
    ['Lengte', km(info.lengte)],
    ['Bochten', String(info.bochten)],
    ['Hoogteverschil', `${Math.round(info.hoogte)} m`],
    ['Richttijd', `${Math.round(def.parSeconds)} s`],
    ['Jouw record', race ? formatTime(race.tijd) : '–', true],
    ['Snelste ronde', ronde ? formatTime(ronde.ronde) : '–', true],
  ];
  el('c3-stats')?.replaceChildren(
    ...feiten.map(([naam, waarde, rec]) =>
      maak(
        'div',
        {},
        maak('dt', { tekst: __t(naam) }),
        maak('dd', { klasse: rec ? 'rec' : '', tekst: waarde }),
      ),
    ),
  );
}

/** Shows a circuit in the picker, on whatever tab it stands. */
export function naarCircuit(id: string): void {
  keuze.circuit = id;
  keuze.circTab = tabVan(circuitById(id).soort);
  renderCircuitGrid();
}

/** Opens the picker. */
export function toonCircuits(): void {
  showScreen('scr-circuits');
  renderCircuitGrid();
  el('circ-grid')?.querySelector<HTMLElement>('.on')?.focus({ preventScroll: true });
}

export function startCircuits(): void {
  startRaceOpties({ circuit: () => kiesCircuit(circMenu.gekozen), alles: renderCircuitGrid });
  moet('circ-tabs').addEventListener('click', (e) => {
    const tab = e.target instanceof Element && e.target.closest<HTMLElement>('[data-t]')?.dataset.t;
    if (!tab || tab === keuze.circTab) return;
    changeSettings({ circTab: tab });
    renderCircuitGrid();
  });
  moet('btn-naar-circuits').addEventListener('click', toonCircuits);
  moet('btn-terug-start').addEventListener('click', () => {
    showScreen('scr-start');
    el('btn-naar-circuits')?.focus({ preventScroll: true });
  });
  window.addEventListener('gt-taal', () => {
    if (!moet('scr-circuits').hidden) renderCircuitGrid();
  });
}
