import { eigen } from '../core/storage';
import { __t, gkT, huidigeTaal, type Taal } from '../core/text';
import { CAR_TYPES } from '../data/cartypes';
import { VOERTUIGEN } from '../data/specialcars';
import { TN_KORT, TN_TAAL } from '../data/tuningtexts';

/** A tuning text in the language of the page; other texts go to the general translator. */
export function tnT(tekst: string): string {
  const rij = eigen(TN_TAAL, tekst);
  return rij ? gkT(tekst, ...rij) : __t(tekst);
}

/** The short name of a tuning part, for small buttons. */
export function tnKort(deel: string): string {
  const rij = eigen(TN_KORT, deel);
  return rij ? gkT(...rij) : deel;
}

/** The name of a tuning stage. "Stap 2" is a word and a number. */
export function tnNaam(stap: string): string {
  const nummer = /^Stap (\d)$/.exec(stap);
  return nummer ? `${__t('Stap')} ${nummer[1]}` : tnT(stap);
}

const SCHRIJFWIJZE: Record<Taal, string> = { nl: 'nl-NL', en: 'en-GB', de: 'de-DE', es: 'es-ES' };

/** A number with the thousands marks of the language. */
export const tnGetal = (n: number): string => n.toLocaleString(SCHRIJFWIJZE[huidigeTaal()]);

/** The name under which a car is sold and tuned. */
export const tnAutoNaam = (type: string): string =>
  eigen(VOERTUIGEN, type)?.naam ?? __t(eigen(CAR_TYPES, type)?.naam ?? type);
