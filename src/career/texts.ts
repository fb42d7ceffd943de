/** Names and numbers of the workshop in the language of the page. */
import { ownValue } from '../core/base/storage';
import { __t, currentLanguage, gkT, type Language } from '../core/base/text';
import { CAR_TYPES } from '../data/cartypes';
import { VOERTUIGEN } from '../data/specialcars';
import { TN_KORT, TN_TAAL } from '../data/tuningtexts';

/** A tuning text in the language of the page; other texts go to the general translator. */
export function tnT(text: string): string {
  const row = ownValue(TN_TAAL, text);
  return row ? gkT(text, ...row) : __t(text);
}

/** The short name of a tuning part, for small buttons. */
export function tnKort(part: string): string {
  const row = ownValue(TN_KORT, part);
  return row ? gkT(...row) : part;
}

/** The name of a tuning stage. "Stap 2" is a word and a number. */
export function tnNaam(step: string): string {
  const figure = /^Stap (\d)$/.exec(step);
  return figure ? `${__t('Stap')} ${figure[1]}` : tnT(step);
}

const NUMBER_STYLE: Record<Language, string> = {
  nl: 'nl-NL',
  en: 'en-GB',
  de: 'de-DE',
  es: 'es-ES',
};

/** A number as the language writes it; `decimals` are all shown, also when they are zeros. */
export const tnGetal = (n: number, decimals?: number): string =>
  n.toLocaleString(NUMBER_STYLE[currentLanguage()], {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  });

/** The name under which a car is sold and tuned. */
export const tnAutoNaam = (type: string): string =>
  ownValue(VOERTUIGEN, type)?.naam ?? __t(ownValue(CAR_TYPES, type)?.naam ?? type);

/** Said of a circuit or a level. */
export const nowOpen = (name: string): string =>
  gkT(`${name} is open!`, `${name} unlocked!`, `${name} ist offen!`, `¡${name} desbloqueado!`);
