/** The lowest layer of the languages: Dutch source texts in, shown texts out. */

export type Language = 'nl' | 'en' | 'de' | 'es';
const TALEN: readonly Language[] = ['nl', 'en', 'de', 'es'];

let translator: (text: string) => string = (text) => text;
let language: Language = 'nl';

/** Hands in the translator and the language in force; ui/languages does so at start-up. */
export function setTranslator(fresh: (text: string) => string, code: Language): void {
  translator = fresh;
  language = code;
}

export const currentLanguage = (): Language => language;

/** A Dutch source text in the language of the page. */
export const __t = (text: string): string => translator(text);

/** One of four texts written in the code, by language; an empty one falls back to Dutch. */
export const textIn = (code: Language, nl: string, en: string, de: string, es: string): string =>
  [nl, en, de, es][TALEN.indexOf(code)] || nl;

/** The same in the language in force. */
export const gkT = (nl: string, en: string, de: string, es: string): string =>
  textIn(language, nl, en, de, es);

/** Seconds as "m:ss.hh". Rounded to hundredths first, so "0:60.00" can't appear. */
export function formatTime(t: number): string {
  const hundredths = Math.round(t * 100);
  const minutes = Math.floor(hundredths / 6000);
  const rest = hundredths - minutes * 6000;
  const sec = Math.floor(rest / 100);
  const two = (n: number) => String(n).padStart(2, '0');
  return `${minutes}:${two(sec)}.${two(rest % 100)}`;
}
