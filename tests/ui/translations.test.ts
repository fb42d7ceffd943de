import { readdirSync, readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { RANGEN } from '../../src/career/career';
import { eigen } from '../../src/core/storage';
import { CAR_TYPES } from '../../src/data/cartypes';
import { D } from '../../src/data/translations';
import { CIRCUITS } from '../../src/track/circuits';

/** Texts that reach the screen by way of a table: where `__t` is given no literal. */
const TABELLEN: Record<string, () => (string | undefined)[]> = {
  circuits: () => CIRCUITS.flatMap((c) => [c.naam, c.kort, c.label]),
  cars: () => Object.values(CAR_TYPES).map((c) => c.naam),
  ranks: () => RANGEN.map((r) => r.naam),
};
/** Names that are the same in every language. */
const NAMEN = new Set(Object.values(CAR_TYPES).map((c) => c.naam));
NAMEN.delete('Formule');

/** The literals inside every call of `__t` in a source, with the line each stands on. */
function letterlijk(bron: string): [string, number][] {
  const uit: [string, number][] = [];
  for (const { index } of bron.matchAll(/(?<![\w.])__t\(/g)) {
    let diep = 0;
    for (let i = index + 3; i < bron.length; i++) {
      const c = bron[i];
      if (c === '(') diep++;
      else if (c === ')' && --diep === 0) break;
      else if (c === "'" || c === '"' || c === '`') {
        let tekst = '';
        while (bron[++i] !== c) tekst += bron[i] === '\\' ? bron[++i] : bron[i];
        uit.push([tekst, bron.slice(0, i).split('\n').length]);
      }
    }
  }
  return uit;
}

/** The texts that the page itself holds, and the names that a screen reader speaks. */
function vasteTeksten(html: string): string[] {
  const lijf = html
    .slice(html.indexOf('<body'))
    .replace(/<(script|style|svg)\b[\s\S]*?<\/\1>/g, '')
    .replace(/<!--[\s\S]*?-->/g, '');
  const namen = [...lijf.matchAll(/\b(?:aria-label|placeholder|title|alt)="([^"]+)"/g)];
  const teksten = [...lijf.matchAll(/>([^<>]+)</g)];
  return [...namen, ...teksten]
    .map(([, t]) => t.replaceAll('&amp;', '&').trim())
    .filter((t) => /\p{L}{2}/u.test(t));
}

/** Names of languages, keys, the game and places to be filled: never translated. */
const ZO =
  /^(Nederlands|English|Deutsch|Español|Enter|Shift|Esc|Grimmox( Korvel 868)?|Korvel|🌍.*)$/;

describe('translations', () => {
  it('cover every text that the code shows', () => {
    const mist = readdirSync('src', { recursive: true, encoding: 'utf8' })
      .filter((pad) => pad.endsWith('.ts'))
      .map((pad) => `src/${pad}`)
      .flatMap((pad) =>
        letterlijk(readFileSync(pad, 'utf8')).map(([t, regel]) => ({ t, plek: `${pad}:${regel}` })),
      )
      .filter(({ t }) => t && !eigen(D, t) && !eigen(D, t.trim()))
      .map(({ t, plek }) => `${plek} ${t}`);
    expect(mist).toEqual([]);
  });

  it('cover every text of the page', () => {
    const mist = vasteTeksten(readFileSync('index.html', 'utf8')).filter(
      (t) => !eigen(D, t) && !ZO.test(t),
    );
    expect(mist).toEqual([]);
  });

  it.each(Object.entries(TABELLEN))('cover the %s', (_naam, teksten) => {
    const mist = teksten().filter((t) => t && !NAMEN.has(t) && !eigen(D, t));
    expect(mist).toEqual([]);
  });

  it('keep the blanks, the places for a number and the end of each text', () => {
    const vorm = (t: string) => [/^\s/.test(t), /\s$/.test(t), t.includes('{n}'), /[:…›]$/.test(t)];
    const anders = Object.entries(D).flatMap(([nl, talen]) =>
      talen.filter((t) => t && String(vorm(t)) !== String(vorm(nl))).map((t) => `${nl} -> ${t}`),
    );
    expect(anders).toEqual([]);
  });
});
