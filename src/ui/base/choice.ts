/** Groups of buttons of which one is chosen. */
import { make, makeButton, setText } from './dom';

/** One button of a group in which one is chosen. */
export interface ChoiceOption<T extends string | number> {
  value: T;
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

const buttons = (group: Element): HTMLButtonElement[] => [
  ...group.querySelectorAll<HTMLButtonElement>('[role="radio"]'),
];

/** Marks one button of a group: the mark, what a screen reader says, and where Tab stops. */
export function markeer(group: Element, chosen: (k: HTMLButtonElement) => boolean): void {
  const all = buttons(group);
  let stop: HTMLButtonElement | undefined;
  for (const k of all) {
    const on = chosen(k);
    k.classList.toggle('on', on);
    k.setAttribute('aria-checked', String(on));
    if (on) stop = k;
  }
  stop ??= all.find((k) => !k.disabled && !k.hidden);
  for (const k of all) k.tabIndex = k === stop ? 0 : -1;
}

/**
 * Draws a group of buttons of which one is chosen. Buttons that are there already stay, so the focus
 * survives a redraw.
 */
export function drawChoice<T extends string | number>(
  group: Element | null,
  list: readonly ChoiceOption<T>[],
  chosen: T,
  choose: (value: T) => void,
): void {
  if (!group) return;
  const old = buttons(group);
  const fresh = list.map((choice, nr) => {
    const value = String(choice.value);
    const k = old[nr]?.dataset.w === value ? old[nr] : makeOption(value);
    setText(k.querySelector('span'), choice.tekst);
    const small = k.querySelector('small');
    if (small) {
      setText(small, choice.klein ?? '');
      small.hidden = !choice.klein;
    }
    Object.assign(k.dataset, choice.data);
    k.disabled = choice.uit ?? false;
    k.classList.toggle('locked', choice.slot !== undefined);
    if (choice.slot) k.setAttribute('aria-disabled', 'true');
    else k.removeAttribute('aria-disabled');
    k.onclick = choice.slot ?? (() => choose(choice.value));
    return k;
  });
  if (fresh.length !== old.length || fresh.some((k, nr) => k !== old[nr]))
    group.replaceChildren(...fresh);
  markeer(group, (k) => k.dataset.w === String(chosen));
}

const makeOption = (value: string): HTMLButtonElement =>
  makeButton({ attr: { role: 'radio', 'data-w': value } }, make('span'), make('small'));

const STAP: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** The arrow keys walk through every group of the page; what isn't locked is chosen at once. */
export function startChoices(): void {
  document.addEventListener('keydown', (e) => {
    const step = STAP[e.key];
    const from = e.target;
    if (!step || !(from instanceof HTMLButtonElement) || e.altKey || e.ctrlKey || e.metaKey) return;
    const rol = from.getAttribute('role');
    const group =
      rol === 'radio' ? from.closest('[role="radiogroup"]') : from.closest('[role="tablist"]');
    if (!group || (rol !== 'radio' && rol !== 'tab')) return;
    e.preventDefault();
    const open = [...group.querySelectorAll<HTMLButtonElement>(`[role="${rol}"]`)].filter(
      (k) => !k.disabled && k.offsetParent !== null,
    );
    const to = open[(open.indexOf(from) + step + open.length) % open.length];
    to?.focus();
    // Another language loads the page again: that waits for Enter.
    if (to && to.getAttribute('aria-disabled') !== 'true' && !to.dataset.taal) to.click();
  });
}
