/** Translates the page and everything that is shown on it. */
import { reportFault } from '../../core/base/guard';
import { ownValue, store, visitStore } from '../../core/base/storage';
import { type Language, setTranslator } from '../../core/base/text';
import { D } from '../../data/translations';
import { markeer } from './choice';

/** Every language of the game; a language's place minus one is its column in the table. */
export const TALEN: readonly Language[] = ['nl', 'en', 'de', 'es'];
const SWITCHING: Record<Language, string> = {
  nl: 'Taal wisselen...',
  en: 'Changing language...',
  de: 'Sprache wechseln...',
  es: 'Cambiando idioma...',
};
const TAAL = 'gt-taal';
/** The panel to open again after a switch of language. */
const RETURN_KEY = 'gt-taal-terug';
const ATTRIBUTES = ['aria-label', 'placeholder', 'title', 'alt'];

let language: Language = 'nl';

const isLanguage = (v: unknown): v is Language => TALEN.some((t) => t === v);
const SURROUNDING = /^(\s*)([\s\S]*?)(\s*)$/;

/** A text's translation in a language, or undefined; an empty translation counts as found. */
function lookUp(text: string, in_: Language): string | undefined {
  const column = TALEN.indexOf(in_) - 1;
  const whole = ownValue(D, text);
  if (whole) return whole[column];
  const [, front, kern, na] = SURROUNDING.exec(text) ?? [];
  if (!kern || kern === text) return undefined;
  const part = ownValue(D, kern);
  return part && front + part[column] + na;
}

const missed = new Set<string>();

/** Shows a text as it is; while the game is being made, whoever made it hears of it. */
function untranslated(text: string): string {
  if (import.meta.env.DEV && /\p{Ll}{3}/u.test(text) && !missed.has(text)) {
    missed.add(text);
    console.warn('no translation:', text);
  }
  return text;
}

/** A Dutch source text, or markup that holds such texts, in a language. */
export function translateTo(text: string, in_: Language): string {
  if (in_ === 'nl' || typeof text !== 'string' || !text) return text;
  const whole = lookUp(text, in_);
  if (whole !== undefined) return whole;
  if (!/[<>]/.test(text)) return untranslated(text);
  return text
    .replace(/(^|>)([^<>]+)(?=<|$)/g, (everything, front, part) => {
      const t = lookUp(part, in_);
      return t === undefined ? everything : front + t;
    })
    .replace(/\b(aria-label|placeholder|title)="([^"]+)"/g, (everything, name, part) => {
      const t = lookUp(part, in_);
      return t === undefined ? everything : `${name}="${t}"`;
    });
}

const translate = (text: string): string => translateTo(text, language);

let reversed: Map<string, string> | undefined;

/** The Dutch source of a shown text, whatever language it is in. */
function bronVan(text: string): string | undefined {
  if (ownValue(D, text)) return text;
  if (!reversed) {
    reversed = new Map();
    for (const nl in D) for (const t of D[nl]) if (t && !reversed.has(t)) reversed.set(t, nl);
  }
  const whole = reversed.get(text);
  if (whole !== undefined) return whole;
  const [, front, kern, na] = SURROUNDING.exec(text) ?? [];
  if (!kern || kern === text) return undefined;
  if (ownValue(D, kern)) return text;
  const part = reversed.get(kern);
  return part === undefined ? undefined : front + part + na;
}

/** A shown text in the language in force, or undefined when its source isn't known. */
function naarNu(text: string): string | undefined {
  const source = bronVan(text);
  if (source === undefined || language === 'nl') return source;
  return lookUp(source, language) ?? source;
}

/** Rewrites every text and every spoken attribute below an element. */
function walkDom(root: Element, makeNew: (text: string) => string | undefined): void {
  const walk = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walk.nextNode()) texts.push(walk.currentNode as Text);
  for (const t of texts) {
    if (!t.data.trim() || t.parentElement?.closest('script, style')) continue;
    const fresh = makeNew(t.data);
    if (fresh !== undefined && fresh !== t.data) t.data = fresh;
  }
  for (const e of root.querySelectorAll(ATTRIBUTES.map((a) => `[${a}]`).join())) {
    for (const a of ATTRIBUTES) {
      const value = e.getAttribute(a);
      const fresh = value ? makeNew(value) : undefined;
      if (fresh !== undefined && fresh !== value) e.setAttribute(a, fresh);
    }
  }
}

/** Translates the page's fixed texts below an element. */
function vertaalDom(root: Element): void {
  if (language !== 'nl') walkDom(root, (t) => lookUp(t, language));
}

/** What a page around the game offers when the game runs from a file on a phone. */
interface ParentPage {
  __zbTaal?: unknown;
  __zbTerug?: unknown;
  __zbHerstart?: unknown;
}

function parentPage(): ParentPage | null {
  try {
    const p = window.parent as Window & ParentPage;
    // Reading a field throws when the page around the game is somebody else's.
    return p !== window && 'document' in p && p.document ? p : null;
  } catch {
    return null;
  }
}

/** The language that an address asks for; the query goes before the fragment. */
export function languageFromAddress(search: string, fragment: string): Language | undefined {
  const query = /[?&]taal=(nl|en|de|es)(?!\w)/.exec(search)?.[1];
  const code = query ?? /[#&]taal=(nl|en|de|es)(?!\w)/.exec(fragment)?.[1];
  return isLanguage(code) ? code : undefined;
}

/** The same address in another language. */
export function languageAddress(address: string, code: Language): string {
  const fence = address.indexOf('#');
  const fragment = fence < 0 ? '' : address.slice(fence);
  const bare = (fence < 0 ? address : address.slice(0, fence))
    .replace(/([?&])taal=(?:nl|en|de|es)(?!\w)(&|$)/, '$1')
    .replace(/[?&]$/, '');
  return `${bare}${bare.includes('?') ? '&' : '?'}taal=${code}${fragment}`;
}

function putLanguage(code: Language): void {
  language = code;
  setTranslator(translate, code);
  document.documentElement.lang = code;
}

/**
 * Chooses the language and translates the page. The first thing that happens, before anything is
 * drawn: a first visit is in English, and the player chooses in the settings.
 */
export function startLanguage(): void {
  const round = parentPage();
  const asked =
    round?.__zbTaal ||
    languageFromAddress(location.search, location.hash) ||
    store.read(TAAL) ||
    visitStore.read(TAAL);
  if (round && typeof round.__zbTerug === 'string' && round.__zbTerug) {
    visitStore.write(RETURN_KEY, round.__zbTerug);
    round.__zbTerug = null;
  }
  putLanguage(isLanguage(asked) ? asked : 'en');
  vertaalDom(document.body);
  knoppen(document.getElementById('op-taal'), false);
  document.documentElement.classList.remove('gk-laadt');
}

/** The panel that was open before a switch of language, once. */
export function returnPanel(): string | null {
  const name = visitStore.read(RETURN_KEY);
  visitStore.erase(RETURN_KEY);
  return name;
}

const showActive = (group: Element): void => markeer(group, (k) => k.dataset.taal === language);

/** Makes the buttons of a group switch the language. */
export function knoppen(group: Element | null, naarInstellingen: boolean): void {
  if (!group) return;
  for (const k of group.querySelectorAll<HTMLElement>('[data-taal]'))
    k.onclick = (e) => {
      e.stopPropagation();
      zetTaal(k.dataset.taal, naarInstellingen);
    };
  showActive(group);
}

/** Switches the language in the way that the page allows: a restart, a new address, or in place. */
function zetTaal(fresh: unknown, naarInstellingen = false): void {
  if (!isLanguage(fresh) || fresh === language) return;
  store.write(TAAL, fresh);
  visitStore.write(TAAL, fresh);
  const screen = document.createElement('div');
  screen.id = 'gk-taal-z';
  screen.setAttribute('role', 'status');
  screen.textContent = SWITCHING[fresh];
  document.body.append(screen);

  const round = parentPage();
  if (round && typeof round.__zbHerstart === 'function') {
    try {
      if (naarInstellingen) round.__zbTerug = 'instellingen';
      round.__zbHerstart(fresh);
      return;
    } catch (error) {
      reportFault('language', error);
    }
  }
  if (/^https?:$/.test(location.protocol)) {
    if (naarInstellingen) visitStore.write(RETURN_KEY, 'instellingen');
    // The language travels in the address, so that it holds where the device stores nothing.
    history.replaceState(history.state, '', languageAddress(location.href, fresh));
    location.reload();
    return;
  }
  // A file that a phone hands out once can't be loaded again.
  wisselHier(fresh);
}

/** Switches the language without loading the page again. */
function wisselHier(fresh: Language): void {
  setTimeout(() => document.getElementById('gk-taal-z')?.remove(), 200);
  putLanguage(fresh);
  walkDom(document.body, naarNu);
  document.title = naarNu(document.title) || document.title;
  for (const group of document.querySelectorAll('[role="radiogroup"]'))
    if (group.querySelector('[data-taal]')) showActive(group);
  // Whoever composed a text of pieces and values draws it again.
  window.dispatchEvent(new CustomEvent('gt-taal', { detail: fresh }));
}
