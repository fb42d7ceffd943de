/** Small helpers for building the page. Texts always go in as text, never as markup. */

export interface ElementOptions {
  id?: string;
  klasse?: string;
  tekst?: string;
  attr?: Record<string, string>;
  onClick?: (e: MouseEvent) => void;
}

export function make<K extends keyof HTMLElementTagNameMap>(
  kind: K,
  { id, klasse, tekst, attr, onClick }: ElementOptions = {},
  ...children: (Node | string | null | undefined | false)[]
): HTMLElementTagNameMap[K] {
  const el = document.createElement(kind);
  if (id) el.id = id;
  if (klasse) el.className = klasse;
  if (tekst !== undefined) el.textContent = tekst;
  for (const name in attr) el.setAttribute(name, attr[name]);
  if (onClick) el.addEventListener('click', onClick as EventListener);
  for (const child of children) if (child) el.append(child);
  return el;
}

/** A button that does nothing but its click. */
export const makeButton = (
  options: ElementOptions,
  ...children: (Node | string | null | undefined | false)[]
) => make('button', { ...options, attr: { type: 'button', ...options.attr } }, ...children);

/** One of the page's own line icons. */
export function makeIcon(name: string): SVGSVGElement {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  svg.setAttribute('class', 'icoon');
  svg.setAttribute('aria-hidden', 'true');
  const use = document.createElementNS('http://www.w3.org/2000/svg', 'use');
  use.setAttribute('href', `#i-${name}`);
  svg.append(use);
  return svg;
}

export const el = (id: string): HTMLElement | null => document.getElementById(id);

/** An element of the page that is missing when the page itself is broken. */
export function mustFind(id: string): HTMLElement {
  const found = document.getElementById(id);
  if (!found) throw new Error(`the page has no element "${id}"`);
  return found;
}

/** Whether something has a place on the page and isn't invisible there; one may have to scroll to it. */
export const isDisplayed = (element: Element | null): boolean =>
  !!element?.getClientRects().length && getComputedStyle(element).visibility === 'visible';

/** Writes a text only when it differs, so that a screen reader isn't told the same thing twice. */
export function setText(target: Element | null, text: string): void {
  if (target && target.textContent !== text) target.textContent = text;
}

/**
 * Draws a place anew; the focus stays on the button that has the same `data-k`, or goes to the first
 * one when that is gone.
 */
export function redraw(place: Element, ...children: (Node | null | undefined | false)[]): void {
  const focused = place.contains(document.activeElement) ? document.activeElement : null;
  const key = focused instanceof HTMLElement ? focused.dataset.k : undefined;
  place.replaceChildren(...children.filter((c): c is Node => !!c));
  if (!key) return;
  const all = [...place.querySelectorAll<HTMLElement>('[data-k]:not(:disabled)')];
  const again = all.find((e) => e.dataset.k === key) ?? all[0];
  again?.focus({ preventScroll: true });
}

/** A coin, for amounts of tokens. */
export const coin = (): HTMLElement => make('i', { klasse: 'munt', tekst: '🪙' });

/** Takes a window away. Closing gives the focus back to where it was, which merely going doesn't. */
export function dismiss(window: HTMLDialogElement | null): void {
  window?.close();
  window?.remove();
}

/** So long a press beside a window that has opened by itself was still meant for what it covers (ms). */
const UNSEEN = 600;

/** Lets a press beside a new window's card close it. */
export function closeBeside(window: HTMLDialogElement, close: () => void): void {
  const opened = performance.now();
  window.addEventListener('click', (e) => {
    if (e.target === window && performance.now() - opened > UNSEEN) close();
  });
}

/** Something modal lies over the page: keys belong to it. */
export const dialogOpen = (): boolean =>
  document.querySelector('dialog[open], [role="dialog"]:not([hidden], [hidden] *)') !== null;

/** The focus is in a place where one types. */
export const isTyping = (): boolean =>
  document.activeElement?.matches('input, textarea, select, [contenteditable="true"]') ?? false;
