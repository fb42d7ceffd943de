import { bewaak } from '../core/guard';
import { PartList } from '../core/parts';
import { __t } from '../core/text';
import { el, icoon, knop, maak, moet, vensterOpen } from './dom';
import { schermZichtbaar } from './screens';

/** The main menu: its tiles and links, and the panels that they open. */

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
export const OP_MENU_WISSEL = new PartList<string, string>();

let nu = 'hoofd';
/** Where the focus returns to. */
let laatste = '';

const opener = (name: string): HTMLElement | null =>
  document.querySelector<HTMLElement>(`.m-hoofd [data-paneel="${name}"]:not([hidden])`);
const body = (name: string): HTMLElement | null =>
  document.querySelector<HTMLElement>(`#mp-${name} .m-inhoud`);

export const menuNu = (): string => nu;

/** Whether there is such a panel: false while the feature behind it isn't there. */
export const paneelOpen = (name: string): boolean => panels.some((p) => p.name === name);

/** Brings the open panel up to date. */
export function redrawPanel(): void {
  const place = body(nu);
  if (place) panels.find((p) => p.name === nu)?.draw?.(place);
}

/** Opens a panel of the main menu, or its main column with "hoofd". */
export function toonMenu(naar: string): void {
  if (naar !== 'hoofd' && !paneelOpen(naar)) return;
  const van = nu;
  OP_MENU_WISSEL.run(naar, van);
  nu = naar;
  bewaak(`menu: ${naar}`, redrawPanel);
  moet('scr-start').dataset.modus = naar;
  for (const { name } of panels) moet(`mp-${name}`).hidden = name !== naar;
  if (!schermZichtbaar('scr-start') || el('opening')) return;
  const doel =
    naar === 'hoofd'
      ? (laatste && opener(laatste)) || el('btn-naar-circuits')
      : el(`mp-${naar}`)?.querySelector<HTMLElement>('.m-terug');
  doel?.focus({ preventScroll: true });
  if (naar !== 'hoofd') laatste = naar;
}

function makeTile({ name, title, tile }: MenuPanel): HTMLElement {
  const attr = { 'data-paneel': name };
  if (!tile) return knop({ attr }, icoon(name), maak('span', { tekst: title() }));
  return knop(
    { klasse: 'm-tegel', attr },
    icoon(name),
    maak(
      'span',
      { klasse: 'p-tekst' },
      maak('b', { tekst: title() }),
      maak('small', { tekst: tile() }),
    ),
    // For a count of what waits there.
    maak('span', { klasse: 'm-bol', attr: { hidden: '' } }),
  );
}

const startRace = (): HTMLElement =>
  knop({ klasse: 'm-race plaat' }, maak('b', { tekst: __t('Start race ›') }));

function makePanel({ name, title, fill, foot }: MenuPanel): HTMLElement {
  const content = maak('div', { klasse: 'm-inhoud' });
  fill?.(content);
  return maak(
    'aside',
    { id: `mp-${name}`, klasse: 'm-paneel', attr: { 'aria-labelledby': `mt-${name}`, hidden: '' } },
    maak(
      'header',
      { klasse: 'm-kop' },
      knop({ klasse: 'm-terug', tekst: __t('‹ Menu') }),
      maak('h2', { id: `mt-${name}`, tekst: title() }),
    ),
    content,
    maak('footer', { klasse: 'm-onder' }, ...(foot?.() ?? [startRace()])),
  );
}

/** Builds the tiles and the panels, and listens to them. */
export function startMenu(): void {
  const menu = moet('scr-start');
  for (const panel of panels) {
    menu.querySelector(panel.tile ? '.m-tegels' : '.m-links')?.append(makeTile(panel));
    menu.append(makePanel(panel));
  }
  window.addEventListener('gt-taal', redrawPanel);
  menu.addEventListener('click', (e) => {
    if (!(e.target instanceof Element)) return;
    const naar = e.target.closest<HTMLElement>('[data-paneel]')?.dataset.paneel;
    if (naar) toonMenu(naar);
    else if (e.target.closest('.m-terug')) toonMenu('hoofd');
    else if (e.target.closest('.m-race')) moet('btn-naar-circuits').click();
  });
  document.addEventListener('keydown', (e) => {
    if (e.key !== 'Escape' || e.defaultPrevented || nu === 'hoofd') return;
    if (!schermZichtbaar('scr-start') || el('opening') || vensterOpen()) return;
    e.preventDefault();
    toonMenu('hoofd');
  });
}
