import { readdirSync, readFileSync } from 'node:fs';
import { afterEach, describe, expect, it } from 'vitest';
import { RANGEN } from '../../src/career/career';
import { ownValue } from '../../src/core/base/storage';
import { setTranslator } from '../../src/core/base/text';
import { CAR_TYPES } from '../../src/data/cartypes';
import { COSMETICA, GK_EXCL } from '../../src/data/cosmetics';
import { GARAGE_GROEPEN, GARAGE_TEGELNAAM } from '../../src/data/garage';
import { VOERTUIGEN } from '../../src/data/specialcars';
import { D } from '../../src/data/translations';
import { ITEMS } from '../../src/items/kinds';
import { stadiumCircuits } from '../../src/stadium/circuits';
import { CIRCUITS } from '../../src/track/model/circuits';

/** Texts that reach the screen by way of a table: where `__t` is given no literal. */
const TABLES: Record<string, () => (string | undefined)[]> = {
  circuits: () => CIRCUITS.flatMap((c) => [c.naam, c.kort, c.label]),
  cars: () => Object.values(CAR_TYPES).map((c) => c.naam),
  ranks: () => RANGEN.map((r) => r.naam),
  looks: () => [
    ...Object.values(COSMETICA).flatMap((c) => [c.naam, ...c.items.map((i) => i.naam)]),
    ...Object.values(GK_EXCL).map((i) => i.naam),
    ...GARAGE_GROEPEN.map((g) => g.naam),
    ...Object.values(GARAGE_TEGELNAAM),
  ],
  showroom: () => Object.values(VOERTUIGEN).map((c) => c.label),
  items: () => Object.values(ITEMS).map((i) => i.naam),
};
/** Names that are the same in every language. */
const NAMES = new Set(Object.values(CAR_TYPES).map((c) => c.naam));
NAMES.delete('Formule');
for (const name of ['GRIMMOX', '868', 'Baja Pueblo', 'XL']) NAMES.add(name);
for (const name of ['TURBO', 'Mervald-logo', 'Sponsor NITRO-X', 'P3lmora']) NAMES.add(name);

/** The literals inside every call of `__t` in a source, with the line each stands on. */
function literalTexts(source: string): [string, number][] {
  const out: [string, number][] = [];
  for (const { index } of source.matchAll(/(?<![\w.])__t\(/g)) {
    let depth = 0;
    for (let i = index + 3; i < source.length; i++) {
      const c = source[i];
      if (c === '(') depth++;
      else if (c === ')' && --depth === 0) break;
      else if (c === "'" || c === '"' || c === '`') {
        let text = '';
        while (source[++i] !== c) text += source[i] === '\\' ? source[++i] : source[i];
        out.push([text, source.slice(0, i).split('\n').length]);
      }
    }
  }
  return out;
}

/** The texts that the page itself holds, and the names that a screen reader speaks. */
function fixedTexts(html: string): string[] {
  const body = html
    .slice(html.indexOf('<body'))
    .replace(/<(script|style|svg)\b[\s\S]*?<\/\1>/g, '')
    .replace(/<!--[\s\S]*?-->/g, '');
  const names = [...body.matchAll(/\b(?:aria-label|placeholder|title|alt)="([^"]+)"/g)];
  const texts = [...body.matchAll(/>([^<>]+)</g)];
  return [...names, ...texts]
    .map(([, t]) => t.replaceAll('&amp;', '&').trim())
    .filter((t) => /\p{L}{2}/u.test(t));
}

/** Names of languages, keys, the game and places to be filled: never translated. */
const SUCH =
  /^(Nederlands|English|Deutsch|Español|Enter|Shift|Esc|Grimmox( Korvel 868)?|Korvel|🌍.*)$/;

describe('translations', () => {
  it('cover every text that the code shows', () => {
    const fog = readdirSync('src', { recursive: true, encoding: 'utf8' })
      .filter((pad) => pad.endsWith('.ts'))
      .map((pad) => `src/${pad}`)
      .flatMap((pad) =>
        literalTexts(readFileSync(pad, 'utf8')).map(([t, line]) => ({ t, plek: `${pad}:${line}` })),
      )
      .filter(({ t }) => t && !ownValue(D, t) && !ownValue(D, t.trim()))
      .map(({ t, plek }) => `${plek} ${t}`);
    expect(fog).toEqual([]);
  });

  it('leave no text empty', () => {
    const empty = Object.entries(D).filter(([, own]) => own.some((t) => !t.trim()));
    // English says only "3 left".
    expect(empty.map(([text]) => text)).toEqual(['Nog ']);
  });

  it('cover every text of the page', () => {
    const fog = fixedTexts(readFileSync('index.html', 'utf8')).filter(
      (t) => !ownValue(D, t) && !SUCH.test(t),
    );
    expect(fog).toEqual([]);
  });

  it.each(Object.entries(TABLES))('cover the %s', (_name, texts) => {
    const fog = texts().filter((t) => t && !NAMES.has(t) && !ownValue(D, t));
    expect(fog).toEqual([]);
  });

  // Their texts come with them, or are the other stunt tracks' own.
  it.each(['en', 'de', 'es'] as const)('cover the stadium in "%s"', (language) => {
    const texts = () => stadiumCircuits().flatMap((c) => [c.naam, c.kort, c.label ?? '']);
    const dutch = texts();
    setTranslator((t) => t, language);
    expect(texts().filter((t, k) => t === dutch[k] && !ownValue(D, t))).toEqual([]);
  });
  afterEach(() => setTranslator((t) => t, 'nl'));

  it('keep the blanks, the places for a number and the end of each text', () => {
    const shape = (t: string) => [
      /^\s/.test(t),
      /\s$/.test(t),
      t.includes('{n}'),
      /[:…›]$/.test(t),
    ];
    const fallback = Object.entries(D).flatMap(([nl, languages]) =>
      languages
        .filter((t) => t && String(shape(t)) !== String(shape(nl)))
        .map((t) => `${nl} -> ${t}`),
    );
    expect(fallback).toEqual([]);
  });
});
