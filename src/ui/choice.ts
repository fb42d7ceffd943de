import { knop, maak, zetTekst } from './dom';

/** One button of a group in which one is chosen. */
export interface Keus<T extends string | number> {
  waarde: T;
  tekst: string;
  /** small line below it */
  klein?: string;
  /** can't be chosen at all */
  uit?: boolean;
  /** can't be chosen, but says why when it is pressed */
  slot?: () => void;
  /** for the buttons that other features look up */
  data?: Record<string, string>;
}

const knoppen = (groep: Element): HTMLButtonElement[] => [
  ...groep.querySelectorAll<HTMLButtonElement>('[role="radio"]'),
];

/** Marks one button of a group: the mark, what a screen reader says, and where Tab stops. */
export function markeer(groep: Element, gekozen: (k: HTMLButtonElement) => boolean): void {
  const alle = knoppen(groep);
  let stop: HTMLButtonElement | undefined;
  for (const k of alle) {
    const aan = gekozen(k);
    k.classList.toggle('on', aan);
    k.setAttribute('aria-checked', String(aan));
    if (aan) stop = k;
  }
  stop ??= alle.find((k) => !k.disabled && !k.hidden);
  for (const k of alle) k.tabIndex = k === stop ? 0 : -1;
}

/**
 * Draws a group of buttons of which one is chosen. Buttons that are there already stay, so the focus
 * survives a redraw.
 */
export function tekenKeuze<T extends string | number>(
  groep: Element | null,
  lijst: readonly Keus<T>[],
  gekozen: T,
  kies: (waarde: T) => void,
): void {
  if (!groep) return;
  const oud = knoppen(groep);
  const nieuw = lijst.map((keus, nr) => {
    const waarde = String(keus.waarde);
    const k = oud[nr]?.dataset.w === waarde ? oud[nr] : maakKeus(waarde);
    zetTekst(k.querySelector('span'), keus.tekst);
    const klein = k.querySelector('small');
    if (klein) {
      zetTekst(klein, keus.klein ?? '');
      klein.hidden = !keus.klein;
    }
    Object.assign(k.dataset, keus.data);
    k.disabled = keus.uit ?? false;
    k.classList.toggle('locked', keus.slot !== undefined);
    if (keus.slot) k.setAttribute('aria-disabled', 'true');
    else k.removeAttribute('aria-disabled');
    k.onclick = keus.slot ?? (() => kies(keus.waarde));
    return k;
  });
  if (nieuw.length !== oud.length || nieuw.some((k, nr) => k !== oud[nr]))
    groep.replaceChildren(...nieuw);
  markeer(groep, (k) => k.dataset.w === String(gekozen));
}

const maakKeus = (waarde: string): HTMLButtonElement =>
  knop({ attr: { role: 'radio', 'data-w': waarde } }, maak('span'), maak('small'));

const STAP: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** The arrow keys walk through every group of the page; what isn't locked is chosen at once. */
export function startKeuzes(): void {
  document.addEventListener('keydown', (e) => {
    const stap = STAP[e.key];
    const van = e.target;
    if (!stap || !(van instanceof HTMLButtonElement) || e.altKey || e.ctrlKey || e.metaKey) return;
    const rol = van.getAttribute('role');
    const groep =
      rol === 'radio' ? van.closest('[role="radiogroup"]') : van.closest('[role="tablist"]');
    if (!groep || (rol !== 'radio' && rol !== 'tab')) return;
    e.preventDefault();
    const open = [...groep.querySelectorAll<HTMLButtonElement>(`[role="${rol}"]`)].filter(
      (k) => !k.disabled && k.offsetParent !== null,
    );
    const naar = open[(open.indexOf(van) + stap + open.length) % open.length];
    naar?.focus();
    // Another language loads the page again: that waits for Enter.
    if (naar && naar.getAttribute('aria-disabled') !== 'true' && !naar.dataset.taal) naar.click();
  });
}
