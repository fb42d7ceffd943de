/** The lowest layer of the languages: Dutch source texts in, shown texts out. */

export type Taal = 'nl' | 'en' | 'de' | 'es';
const TALEN: readonly Taal[] = ['nl', 'en', 'de', 'es'];

let vertaler: (tekst: string) => string = (tekst) => tekst;
let taal: Taal = 'nl';

/** Hands in the translator and the language in force; ui/languages does so at start-up. */
export function zetVertaler(nieuw: (tekst: string) => string, code: Taal): void {
  vertaler = nieuw;
  taal = code;
}

export const huidigeTaal = (): Taal => taal;

/** A Dutch source text in the language of the page. */
export const __t = (tekst: string): string => vertaler(tekst);

/** One of four texts written in the code, by language; an empty one falls back to Dutch. */
export function gkT(nl: string, en: string, de: string, es: string): string {
  return [nl, en, de, es][TALEN.indexOf(taal)] || nl;
}

/** Seconds as "m:ss.hh". Rounded to hundredths first, so "0:60.00" can't appear. */
export function formatTime(t: number): string {
  const honderdsten = Math.round(t * 100);
  const minuten = Math.floor(honderdsten / 6000);
  const rest = honderdsten - minuten * 6000;
  const sec = Math.floor(rest / 100);
  const twee = (n: number) => String(n).padStart(2, '0');
  return `${minuten}:${twee(sec)}.${twee(rest % 100)}`;
}
