/** Small helpers for building the page. Texts always go in as text, never as markup. */

export interface Opties {
  id?: string;
  klasse?: string;
  tekst?: string;
  attr?: Record<string, string>;
  klik?: (e: MouseEvent) => void;
}

export function maak<K extends keyof HTMLElementTagNameMap>(
  soort: K,
  { id, klasse, tekst, attr, klik }: Opties = {},
  ...kinderen: (Node | string | null | undefined | false)[]
): HTMLElementTagNameMap[K] {
  const el = document.createElement(soort);
  if (id) el.id = id;
  if (klasse) el.className = klasse;
  if (tekst !== undefined) el.textContent = tekst;
  for (const naam in attr) el.setAttribute(naam, attr[naam]);
  if (klik) el.addEventListener('click', klik as EventListener);
  for (const kind of kinderen) if (kind) el.append(kind);
  return el;
}

/** A button that does nothing but its click. */
export const knop = (opties: Opties, ...kinderen: (Node | string | null | undefined | false)[]) =>
  maak('button', { ...opties, attr: { type: 'button', ...opties.attr } }, ...kinderen);

/** One of the page's own line icons. */
export function icoon(naam: string): SVGSVGElement {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  svg.setAttribute('class', 'icoon');
  svg.setAttribute('aria-hidden', 'true');
  const use = document.createElementNS('http://www.w3.org/2000/svg', 'use');
  use.setAttribute('href', `#i-${naam}`);
  svg.append(use);
  return svg;
}

export const el = (id: string): HTMLElement | null => document.getElementById(id);

/** An element of the page that is missing when the page itself is broken. */
export function moet(id: string): HTMLElement {
  const gevonden = document.getElementById(id);
  if (!gevonden) throw new Error(`the page has no element "${id}"`);
  return gevonden;
}

/** Writes a text only when it differs, so that a screen reader isn't told the same thing twice. */
export function zetTekst(doel: Element | null, tekst: string): void {
  if (doel && doel.textContent !== tekst) doel.textContent = tekst;
}

/** Something modal lies over the page: keys belong to it. */
export const vensterOpen = (): boolean =>
  document.querySelector('dialog[open], [role="dialog"]:not([hidden], [hidden] *)') !== null;

/** The focus is in a place where one types. */
export const typt = (): boolean =>
  document.activeElement?.matches('input, textarea, select, [contenteditable="true"]') ?? false;
