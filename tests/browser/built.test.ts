/*
 * Reads the scripts and style sheets in dist/assets as plain text, and holds the names they use
 * against tables of browser features, where isNewer judges each entry. Both tests gather names by
 * regular expressions and compare them, sorted, with an exact list, so a name that has gone fails
 * the test just as a new one does. Nothing here makes the build: it must be there first.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Identifier } from '@mdn/browser-compat-data/types';
import { expect, it } from 'vitest';
import { entriesOf, isNewer, REACHED, TABLES } from '../newer';

const ASSETS = join(import.meta.dirname, '../../dist/assets');
const built = (ending: string): string =>
  readdirSync(ASSETS)
    .filter((file) => file.endsWith(ending))
    .map((file) => readFileSync(join(ASSETS, file), 'utf8'))
    .join('\n');

/** The renderer calls these where it has asked under another name. */
const ASKED_BEFORE = ['cancelVideoFrameCallback', 'makeXRCompatible'];

it('calls nothing in its packages either that old browsers lack', () => {
  const scripts = built('.js');
  /** Whether a method is newer wherever there is one. */
  const newer = new Map<string, boolean>();
  for (const [, owner] of REACHED) {
    if (isNewer(owner)) continue;
    for (const [key, thing] of entriesOf(owner)) {
      const name = key.replace('_static', '');
      // The text of a call doesn't tell whose method it is. So a name that several owners share
      // counts as newer only if it is newer for each of them: one old owner makes it false, and
      // false it stays.
      newer.set(name, (newer.get(name) ?? true) && isNewer(thing));
    }
  }
  // What somebody defines or asks for stands somewhere else than in a call.
  const called = new Set([...scripts.matchAll(/\.(\w+)\(/g)].map(([, name]) => name));
  // Takes out names that also stand bare or are read without a call: in "x.foo&&x.foo(1)" the
  // first foo is such a reading, so foo is dropped. The last lookahead also refuses letters, or
  // the shortened "fo" of ".foo(" would match.
  for (const [name] of scripts.matchAll(/(?<![\w$.])[\w$]+|(?<=\.)[\w$]+(?![\w$(])/g))
    called.delete(name);
  expect([...called].filter((name) => newer.get(name)).sort()).toEqual(ASKED_BEFORE);
  // An engine that doesn't know lookbehind rejects the whole script when it parses such a literal,
  // not just the line that uses it.
  expect(scripts).not.toMatch(/\(\?<[=!]/);
});

/** Without these a screen looks a little plainer, or lies a little differently, and that is all. */
const NICETIES = [
  ...['text-wrap', 'hyphens', 'resize', 'font-synthesis-style', 'user-select'],
  ...['scrollbar-width', 'scrollbar-color', 'overscroll-behavior', 'backdrop-filter'],
  '-webkit-tap-highlight-color',
  ...[':has', '::-webkit-progress-bar', '::-webkit-progress-value', '::-moz-progress-bar'],
];

it('draws its screens without what old browsers lack', () => {
  const { properties, selectors, types, 'at-rules': rules } = TABLES.css;
  const functions = new Map<string, Identifier>();
  const collect = (table: Identifier): void => {
    for (const [name, thing] of entriesOf(table)) {
      // A name can occur at several depths of the tables; the first one met is kept.
      if (!functions.has(name)) functions.set(name, thing);
      collect(thing);
    }
  };
  collect(types);
  const found = new Set<string>();
  const look = (shown: string, thing: Identifier | undefined): void => {
    if (isNewer(thing)) found.add(shown);
  };
  // Quoted text and addresses go first, since braces, colons or semicolons in them would break the
  // splitting below.
  const styles = built('.css')
    .replace(/"[^"]*"|url\([^)]*\)/g, '')
    // Whoever asks first has something else for the others.
    .replace(/@supports[^{]*\{([^{}]*\{([^{}]|\{[^{}]*\})*\})*\}/g, '');
  // A piece that ends in an opening brace is a selector or an at-rule; the others are read as
  // declarations.
  for (const [, text, end] of styles.matchAll(/([^{};]+)([{};]|$)/g)) {
    if (end === '{') {
      for (const [shown, name] of text.matchAll(/::?([a-z-]+)/g)) look(shown, selectors[name]);
      for (const [shown, name] of text.matchAll(/@([a-z-]+)/g)) look(shown, rules[name]);
      continue;
    }
    const [, name, value] = /([a-z-]+):(.*)/s.exec(text) ?? ['', '', ''];
    look(name, properties[name]);
    for (const [shown, work] of value.matchAll(/([a-z][\w-]*)\(/g))
      look(shown, functions.get(work));
    // "100dvh" gives dvh. Units that begin with dv, lv or sv share one entry of the tables, the
    // others have their own.
    for (const [, unit] of value.matchAll(/\d([a-z]+)\b/g))
      look(
        unit,
        /^[dls]v/.test(unit) ? types.length.viewport_percentage_units_dynamic : types.length[unit],
      );
  }
  expect([...found].sort()).toEqual([...NICETIES].sort());
});
