/** The main menu: its tiles and links, and the panels that they open. */
import { playing } from '../../core/acts';
import { guarded } from '../../core/base/guard';
import { PartList } from '../../core/base/parts';
import { __t } from '../../core/base/text';
import { dialogOpen, el, make, makeButton, makeIcon, mustFind } from './dom';
import { fitTopbar, screenVisible, wayBack } from './screens';

/** A panel of the menu with the way that leads to it. */
export interface MenuPanel {
  /** `mp-<name>` is the panel, `i-<name>` its icon */
  name: string;
  title: () => string;
  /** the line on its tile; absent: a small link below the tiles */
  tile?: () => string;
  /** puts its content into the body, once */
  fill?: (body: HTMLElement) => void;
  /** brings the body up to date: when it opens, and after a change of settings or language */
  draw?: (body: HTMLElement) => void;
  /** what stands below it; absent: the button that starts a race */
  foot?: () => HTMLElement[];
}

let panels: readonly MenuPanel[] = [];

/** Hands in every panel there is, in the order of the tiles. A name from outside opens no other. */
export function setPanels(list: readonly MenuPanel[]): void {
  panels = list;
}

/** Another panel opens, in place of the second; "hoofd" is the main column. */
export const ON_MENU_CHANGE = new PartList<string, string>();

/** What of the menu shows settings and progress, whichever panel is open. */
export const MENU_SHOWS = new PartList<void>();

/** Settings or progress have changed: the menu shows them, if it shows at all. */
export function redrawMenu(): void {
  if (screenVisible('scr-start')) MENU_SHOWS.run();
}

let current = 'hoofd';
/** Where the focus returns to. */
let lastTile = '';

/** After a race one goes on to the next, not back to the panel from which one went racing. */
export function forgetTile(): void {
  lastTile = '';
}

const opener = (name: string): HTMLElement | null =>
  document.querySelector<HTMLElement>(`.m-hoofd [data-paneel="${name}"]:not([hidden])`);
const body = (name: string): HTMLElement | null =>
  document.querySelector<HTMLElement>(`#mp-${name} .m-inhoud`);

export const currentMenu = (): string => current;

/** Whether there is such a panel: false while the feature behind it isn't there. */
export const panelOpen = (name: string): boolean => panels.some((p) => p.name === name);

/** Brings the open panel up to date. */
export function redrawPanel(): void {
  const place = body(current);
  if (place) panels.find((p) => p.name === current)?.draw?.(place);
}

/** Opens a panel of the main menu, or its main column with "hoofd". */
export function toonMenu(to: string): void {
  if (to !== 'hoofd' && !panelOpen(to)) return;
  const from = current;
  ON_MENU_CHANGE.run(to, from);
  current = to;
  guarded(`menu: ${to}`, redrawPanel);
  mustFind('scr-start').dataset.modus = to;
  fitTopbar();
  for (const { name } of panels) mustFind(`mp-${name}`).hidden = name !== to;
  // The browser would show it as far down as it was left.
  body(to)?.scrollTo(0, 0);
  if (!screenVisible('scr-start') || playing()) return;
  const target =
    to === 'hoofd'
      ? (lastTile && opener(lastTile)) || el('btn-naar-circuits')
      : el(`mp-${to}`)?.querySelector<HTMLElement>('.m-terug');
  target?.focus({ preventScroll: true });
  if (to !== 'hoofd') lastTile = to;
}

function makeTile({ name, title, tile }: MenuPanel): HTMLElement {
  const attr = { 'data-paneel': name };
  if (!tile) return makeButton({ attr }, makeIcon(name), make('span', { tekst: title() }));
  return makeButton(
    { klasse: 'm-tegel', attr },
    makeIcon(name),
    make(
      'span',
      { klasse: 'p-tekst' },
      make('b', { tekst: title() }),
      make('small', { tekst: tile() }),
    ),
    // For a count of what waits there.
    make('span', { klasse: 'm-bol', attr: { hidden: '' } }),
  );
}

const startRace = (): HTMLElement =>
  makeButton({ klasse: 'm-race plaat' }, make('b', { tekst: __t('Start race ›') }));

function makePanel({ name, title, fill, foot }: MenuPanel): HTMLElement {
  const content = make('div', { klasse: 'm-inhoud' });
  fill?.(content);
  return make(
    'aside',
    { id: `mp-${name}`, klasse: 'm-paneel', attr: { 'aria-labelledby': `mt-${name}`, hidden: '' } },
    make(
      'header',
      { klasse: 'm-kop' },
      makeButton({ klasse: 'm-terug', tekst: __t('‹ Menu') }),
      make('h2', { id: `mt-${name}`, tekst: title() }),
    ),
    content,
    make('footer', { klasse: 'm-onder' }, ...(foot?.() ?? [startRace()])),
  );
}

/** Builds the tiles and the panels, and listens to them. */
export function startMenu(): void {
  const menu = mustFind('scr-start');
  for (const panel of panels) {
    menu.querySelector(panel.tile ? '.m-tegels' : '.m-links')?.append(makeTile(panel));
    menu.append(makePanel(panel));
  }
  window.addEventListener('gt-taal', redrawMenu);
  menu.addEventListener('click', (e) => {
    if (!(e.target instanceof Element)) return;
    const to = e.target.closest<HTMLElement>('[data-paneel]')?.dataset.paneel;
    if (to) toonMenu(to);
    else if (e.target.closest('.m-terug')) toonMenu('hoofd');
    else if (e.target.closest('.m-race')) mustFind('btn-naar-circuits').click();
  });
  document.addEventListener('keydown', (e) => {
    if (e.key !== 'Escape' || e.defaultPrevented || current === 'hoofd') return;
    if (!screenVisible('scr-start') || dialogOpen()) return;
    e.preventDefault();
    wayBack()?.click();
  });
}
