/** What the remote configuration announces: a notice for the menu, and days on which tokens double. */
import { isRecord, store } from '../core/base/storage';
import { currentLanguage } from '../core/base/text';
import { GK_NET } from './config';

const SEEN = 'gk-melding-gezien';

/** The notice in the player's language; empty when there is none, or when it was seen here. */
export function dueNotice(): string {
  const told = GK_NET.cfg?.melding;
  if (!isRecord(told) || told.aan !== true) return '';
  const languages = {
    nl: ['nl'],
    en: ['en', 'nl'],
    de: ['de', 'en', 'nl'],
    es: ['es', 'en', 'nl'],
  };
  const texts = languages[currentLanguage()].map((code) => told[code]);
  const text = texts.find((t): t is string => typeof t === 'string' && t !== '') ?? '';
  return text === store.read(SEEN) ? '' : text;
}

export const noticeSeen = (text: string): void => store.write(SEEN, text);

/** Whether races pay their tokens twice at the moment. */
export function gkActieDubbel(): boolean {
  const event = GK_NET.cfg?.evenement;
  if (!isRecord(event) || event.dubbeleTokens !== true) return false;
  const end = typeof event.tot === 'string' ? Date.parse(event.tot) : Number.NaN;
  return !(Date.now() > end);
}
