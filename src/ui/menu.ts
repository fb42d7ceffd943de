import { PartList } from '../core/parts';
import { el, moet, vensterOpen } from './dom';
import { schermZichtbaar } from './screens';

/** Every panel there is. A name from outside opens nothing else. */
export const PANELEN = [
  'missies',
  'werkplaats',
  'showroom',
  'garage',
  'trofeeen',
  'instellingen',
  'info',
  'besturing',
] as const;
export type Paneel = (typeof PANELEN)[number];
/** "hoofd" is the main column, without a panel. */
export type MenuStand = Paneel | 'hoofd';

/** What happens when another panel opens, with the panel that closes. */
export const OP_MENU_WISSEL = new PartList<MenuStand, MenuStand>();

let nu: MenuStand = 'hoofd';
/** Where the focus returns to. */
let laatste: Paneel | undefined;

const opener = (paneel: Paneel): HTMLElement | null =>
  document.querySelector<HTMLElement>(`.m-hoofd [data-paneel="${paneel}"]:not([hidden])`);

export const menuNu = (): MenuStand => nu;

/** A feature that fills a panel calls this; before, the panel's tile doesn't show. */
export function toonTegel(paneel: Paneel): void {
  const tegel = document.querySelector<HTMLElement>(`.m-tegel[data-paneel="${paneel}"]`);
  if (tegel) tegel.hidden = false;
}

/** Whether the menu leads to a panel: false while the feature behind it isn't there. */
export const paneelOpen = (paneel: Paneel): boolean => opener(paneel) !== null;

/** A panel that exists and that the menu leads to, or the main column for "hoofd". */
function kenStand(naam: string): MenuStand | undefined {
  if (naam === 'hoofd') return naam;
  const paneel = PANELEN.find((p) => p === naam);
  return paneel && paneelOpen(paneel) ? paneel : undefined;
}

/** Opens a panel of the main menu, or its main column with "hoofd". */
export function toonMenu(naam: string): void {
  const naar = kenStand(naam);
  if (!naar) return;
  const van = nu;
  OP_MENU_WISSEL.run(naar, van);
  nu = naar;
  moet('scr-start').dataset.modus = naar;
  for (const p of PANELEN) {
    const paneel = el(`mp-${p}`);
    if (paneel) paneel.hidden = p !== naar;
  }
  if (!schermZichtbaar('scr-start') || el('opening')) return;
  const doel =
    naar === 'hoofd'
      ? ((laatste && opener(laatste)) ?? el('btn-naar-circuits'))
      : el(`mp-${naar}`)?.querySelector<HTMLElement>('.m-terug');
  doel?.focus({ preventScroll: true });
  if (naar !== 'hoofd') laatste = naar;
}

export function startMenu(): void {
  const menu = moet('scr-start');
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
