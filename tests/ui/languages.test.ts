/*
 * Checks translation of texts and small pieces of markup, and how the language is read from an
 * address and written into one.
 */
import { describe, expect, it } from 'vitest';
import type { Language } from '../../src/core/base/text';
import { languageAddress, languageFromAddress, translateTo } from '../../src/ui/base/languages';

describe('languages', () => {
  // Spaces around a text are kept, so pieces can be joined: 'Nog ', 3 and ' tokens nodig' become
  // '3 tokens needed'. In markup the words and a title in double quotes are translated; one in
  // single quotes stays.
  it.each<[string, Language, string]>([
    ['Hoofdmenu', 'en', 'Main menu'],
    [' Hoofdmenu\u00a0', 'en', ' Main menu\u00a0'],
    // An empty translation is one: the English sentence begins with the number.
    ['Nog ', 'en', ''],
    [' tokens nodig', 'en', ' tokens needed'],
    ['<b>Hoofdmenu</b>', 'de', '<b>Hauptmenü</b>'],
    ['<i title="Weer">3 <b> Rondes</b></i>', 'es', '<i title="Tiempo">3 <b> Vueltas</b></i>'],
    ["<i title='Weer'>x</i>", 'de', "<i title='Weer'>x</i>"],
    ['Hoofdmenu', 'nl', 'Hoofdmenu'],
    ['constructor', 'en', 'constructor'],
    ['', 'en', ''],
  ])('shows %j in %s as %j', (text, language, out) =>
    expect(translateTo(text, language)).toBe(out),
  );

  // The query goes before the hash, and both the name and the code must match in full: 'den' is
  // not taken for 'de'.
  it.each([
    ['?taal=de', '', 'de'],
    ['?a=1&taal=es', '#taal=de', 'es'],
    ['', '#vriend=x&taal=de', 'de'],
    ['?taal=den', '', undefined],
    ['?metaal=de', '', undefined],
    ['?taal=fr', '', undefined],
  ])('reads the language of %j and %j', (search, hash, language) =>
    expect(languageFromAddress(search, hash)).toBe(language),
  );

  // The old language is removed and the new one put last in the query, ahead of the hash.
  it.each([
    ['http://x/?a=1&taal=en#vriend=y', 'http://x/?a=1&taal=de#vriend=y'],
    ['http://x/?taal=en', 'http://x/?taal=de'],
    ['http://x/?taal=en&a=1', 'http://x/?a=1&taal=de'],
    ['http://x/#top', 'http://x/?taal=de#top'],
  ])('puts German into %s', (from, to) => expect(languageAddress(from, 'de')).toBe(to));
});
