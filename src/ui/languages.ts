import { meldFout } from '../core/guard';
import { bezoek, eigen, winkel } from '../core/storage';
import { type Taal, zetVertaler } from '../core/text';
import { D } from '../data/translations';
import { markeer } from './choice';

/** Every language of the game; a language's place minus one is its column in the table. */
export const TALEN: readonly Taal[] = ['nl', 'en', 'de', 'es'];
const WISSELT: Record<Taal, string> = {
  nl: 'Taal wisselen...',
  en: 'Changing language...',
  de: 'Sprache wechseln...',
  es: 'Cambiando idioma...',
};
const TAAL = 'gt-taal';
/** The panel to open again after a switch of language. */
const TERUG = 'gt-taal-terug';
const ATTRIBUTEN = ['aria-label', 'placeholder', 'title', 'alt'];

let taal: Taal = 'nl';

const isTaal = (v: unknown): v is Taal => TALEN.some((t) => t === v);
const omsluitend = /^(\s*)([\s\S]*?)(\s*)$/;

/** A text's translation in a language, or undefined; an empty translation counts as found. */
function zoek(tekst: string, in_: Taal): string | undefined {
  const kolom = TALEN.indexOf(in_) - 1;
  const heel = eigen(D, tekst);
  if (heel) return heel[kolom];
  const [, voor, kern, na] = omsluitend.exec(tekst) ?? [];
  if (!kern || kern === tekst) return undefined;
  const deel = eigen(D, kern);
  return deel && voor + deel[kolom] + na;
}

const gemist = new Set<string>();

/** Shows a text as it is; while the game is being made, whoever made it hears of it. */
function onvertaald(tekst: string): string {
  if (import.meta.env.DEV && /\p{Ll}{3}/u.test(tekst) && !gemist.has(tekst)) {
    gemist.add(tekst);
    console.warn('no translation:', tekst);
  }
  return tekst;
}

/** A Dutch source text, or markup that holds such texts, in a language. */
export function vertaalNaar(tekst: string, in_: Taal): string {
  if (in_ === 'nl' || typeof tekst !== 'string' || !tekst) return tekst;
  const heel = zoek(tekst, in_);
  if (heel !== undefined) return heel;
  if (!/[<>]/.test(tekst)) return onvertaald(tekst);
  return tekst
    .replace(/(^|>)([^<>]+)(?=<|$)/g, (alles, voor, deel) => {
      const t = zoek(deel, in_);
      return t === undefined ? alles : voor + t;
    })
    .replace(/\b(aria-label|placeholder|title)="([^"]+)"/g, (alles, naam, deel) => {
      const t = zoek(deel, in_);
      return t === undefined ? alles : `${naam}="${t}"`;
    });
}

const vertaal = (tekst: string): string => vertaalNaar(tekst, taal);

let omgekeerd: Map<string, string> | undefined;

/** The Dutch source of a shown text, whatever language it is in. */
function bronVan(tekst: string): string | undefined {
  if (eigen(D, tekst)) return tekst;
  if (!omgekeerd) {
    omgekeerd = new Map();
    for (const nl in D) for (const t of D[nl]) if (t && !omgekeerd.has(t)) omgekeerd.set(t, nl);
  }
  const heel = omgekeerd.get(tekst);
  if (heel !== undefined) return heel;
  const [, voor, kern, na] = omsluitend.exec(tekst) ?? [];
  if (!kern || kern === tekst) return undefined;
  if (eigen(D, kern)) return tekst;
  const deel = omgekeerd.get(kern);
  return deel === undefined ? undefined : voor + deel + na;
}

/** A shown text in the language in force, or undefined when its source isn't known. */
function naarNu(tekst: string): string | undefined {
  const bron = bronVan(tekst);
  if (bron === undefined || taal === 'nl') return bron;
  return zoek(bron, taal) ?? bron;
}

/** Rewrites every text and every spoken attribute below an element. */
function loopDom(wortel: Element, maakNieuw: (tekst: string) => string | undefined): void {
  const wandel = document.createTreeWalker(wortel, NodeFilter.SHOW_TEXT);
  const teksten: Text[] = [];
  while (wandel.nextNode()) teksten.push(wandel.currentNode as Text);
  for (const t of teksten) {
    if (!t.data.trim() || t.parentElement?.closest('script, style')) continue;
    const nieuw = maakNieuw(t.data);
    if (nieuw !== undefined && nieuw !== t.data) t.data = nieuw;
  }
  for (const e of wortel.querySelectorAll(ATTRIBUTEN.map((a) => `[${a}]`).join())) {
    for (const a of ATTRIBUTEN) {
      const waarde = e.getAttribute(a);
      const nieuw = waarde ? maakNieuw(waarde) : undefined;
      if (nieuw !== undefined && nieuw !== waarde) e.setAttribute(a, nieuw);
    }
  }
}

/** Translates the page's fixed texts below an element. */
export function vertaalDom(wortel: Element): void {
  if (taal !== 'nl') loopDom(wortel, (t) => zoek(t, taal));
}

/** What a page around the game offers when the game runs from a file on a phone. */
interface Ouder {
  __zbTaal?: unknown;
  __zbTerug?: unknown;
  __zbHerstart?: unknown;
}

function ouder(): Ouder | null {
  try {
    const p = window.parent as Window & Ouder;
    // Reading a field throws when the page around the game is somebody else's.
    return p !== window && 'document' in p && p.document ? p : null;
  } catch {
    return null;
  }
}

/** The language that an address asks for; the query goes before the fragment. */
export function taalUitAdres(zoekdeel: string, fragment: string): Taal | undefined {
  const vraag = /[?&]taal=(nl|en|de|es)(?!\w)/.exec(zoekdeel)?.[1];
  const code = vraag ?? /[#&]taal=(nl|en|de|es)(?!\w)/.exec(fragment)?.[1];
  return isTaal(code) ? code : undefined;
}

/** The same address in another language. */
export function taalAdres(adres: string, code: Taal): string {
  const hek = adres.indexOf('#');
  const fragment = hek < 0 ? '' : adres.slice(hek);
  const kaal = (hek < 0 ? adres : adres.slice(0, hek))
    .replace(/([?&])taal=(?:nl|en|de|es)(?!\w)(&|$)/, '$1')
    .replace(/[?&]$/, '');
  return `${kaal}${kaal.includes('?') ? '&' : '?'}taal=${code}${fragment}`;
}

function zet(code: Taal): void {
  taal = code;
  zetVertaler(vertaal, code);
  document.documentElement.lang = code;
}

/**
 * Chooses the language and translates the page. The first thing that happens, before anything is
 * drawn: a first visit is in English, and the player chooses in the settings.
 */
export function startTaal(): void {
  const rond = ouder();
  const gevraagd =
    rond?.__zbTaal ||
    taalUitAdres(location.search, location.hash) ||
    winkel.lees(TAAL) ||
    bezoek.lees(TAAL);
  if (rond && typeof rond.__zbTerug === 'string' && rond.__zbTerug) {
    bezoek.schrijf(TERUG, rond.__zbTerug);
    rond.__zbTerug = null;
  }
  zet(isTaal(gevraagd) ? gevraagd : 'en');
  vertaalDom(document.body);
  knoppen(document.getElementById('op-taal'), false);
  document.documentElement.classList.remove('gk-laadt');
}

/** The panel that was open before a switch of language, once. */
export function terugPaneel(): string | null {
  const naam = bezoek.lees(TERUG);
  bezoek.wis(TERUG);
  return naam;
}

const toonActief = (groep: Element): void => markeer(groep, (k) => k.dataset.taal === taal);

/** Makes the buttons of a group switch the language. */
export function knoppen(groep: Element | null, naarInstellingen: boolean): void {
  if (!groep) return;
  for (const k of groep.querySelectorAll<HTMLElement>('[data-taal]'))
    k.onclick = (e) => {
      e.stopPropagation();
      zetTaal(k.dataset.taal, naarInstellingen);
    };
  toonActief(groep);
}

/** Switches the language in the way that the page allows: a restart, a new address, or in place. */
export function zetTaal(nieuw: unknown, naarInstellingen = false): void {
  if (!isTaal(nieuw) || nieuw === taal) return;
  winkel.schrijf(TAAL, nieuw);
  bezoek.schrijf(TAAL, nieuw);
  const scherm = document.createElement('div');
  scherm.id = 'gk-taal-z';
  scherm.setAttribute('role', 'status');
  scherm.textContent = WISSELT[nieuw];
  document.body.append(scherm);

  const rond = ouder();
  if (rond && typeof rond.__zbHerstart === 'function') {
    try {
      if (naarInstellingen) rond.__zbTerug = 'instellingen';
      rond.__zbHerstart(nieuw);
      return;
    } catch (fout) {
      meldFout('language', fout);
    }
  }
  if (/^https?:$/.test(location.protocol)) {
    if (naarInstellingen) bezoek.schrijf(TERUG, 'instellingen');
    // The language travels in the address, so that it holds where the device stores nothing.
    location.replace(taalAdres(location.href, nieuw));
    return;
  }
  // A file that a phone hands out once can't be loaded again.
  wisselHier(nieuw);
}

/** Switches the language without loading the page again. */
export function wisselHier(nieuw: Taal): void {
  setTimeout(() => document.getElementById('gk-taal-z')?.remove(), 200);
  zet(nieuw);
  loopDom(document.body, naarNu);
  document.title = naarNu(document.title) || document.title;
  for (const groep of document.querySelectorAll('[role="radiogroup"]:has([data-taal])'))
    toonActief(groep);
  // Whoever composed a text of pieces and values draws it again.
  window.dispatchEvent(new CustomEvent('gt-taal', { detail: nieuw }));
}
