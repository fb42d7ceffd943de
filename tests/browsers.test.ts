import { readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { createFileSystemLayer } from 'typescript/fs';
import { API } from 'typescript/sync';
import { expect, it } from 'vitest';
import { isNewer, TABLES } from './newer';

const ROOT = join(import.meta.dirname, '..');

/** These begin only where the browser has what they need. */
const ASKED_BEFORE = ['src/films/recorder/encoder.ts', 'src/world/models/tv/painter.ts'];

/** The language's own things, under the name that the tables have for them. */
const builtIn = (name: string): string =>
  name
    .replace(/Constructor$|^Readonly/, '')
    .replace(/^(Big)?(Int|Uint|Float)\d+(Clamped)?Array$/, 'TypedArray');

/**
 * Types of the browser's own things in which whatever is newer may be missing: the type checker then asks
 * for a stand-in, or for a look whether it is there.
 */
function asOldBrowsers(types: string): string {
  const { api } = TABLES;
  const { builtins } = TABLES.javascript;
  let owner = '';
  /** the page of the manual that the next line belongs to */
  let page: string[] = [];
  let missing = '';
  let opened = false;
  return types
    .split('\n')
    .map((line) => {
      const link = /\/docs\/Web\/API\/([\w/]+)\)/.exec(line);
      if (link) page = link[1].split('/');
      if (/^\s*(\/?\*|$)/.test(line)) return line;
      const [where, what] = page;
      page = [];
      // Workers have most of what a page has, and got it later.
      const table = api[where === 'DedicatedWorkerGlobalScope' ? 'Window' : where];
      const told = what ? !isNewer(table) && isNewer(table?.[what]) : isNewer(table);

      const member = /^ {4}(readonly )?(\w+)([(<:].*)$/.exec(line);
      if (member) {
        const [, kind = '', name, rest] = member;
        const full = `${owner}.${name}`;
        if (!told && !isNewer(builtins[builtIn(owner)]?.[name]) && full !== missing) return line;
        missing = full;
        return `    ${kind}${name}?${rest}`;
      }
      const work = /^declare function (\w+)(.*)\): (.*);$/.exec(line);
      if (work && told) return `declare var ${work[1]}: undefined | (${work[2]}) => ${work[3]});`;
      if (opened && /^\};?$/.test(line)) {
        opened = false;
        return '} | undefined;';
      }
      const begin = /^(declare var|interface) (\w+)/.exec(line);
      if (!begin) return line;
      owner = begin[2];
      if (begin[1] === 'interface' || !isNewer(api[owner] ?? builtins[owner])) return line;
      opened = line.endsWith('{');
      return opened ? line : line.replace(/;$/, ' | undefined;');
    })
    .join('\n');
}

it('asks no browser for what it may not have', () => {
  using api = new API({ cwd: ROOT });
  const openFiles = [join(ROOT, 'src/main.ts')];
  const today = api.createSnapshot({ openFiles }).getProjects()[0].program;
  const types = today.getSourceFileNames().filter((file) => /\/lib\.[\w.]+\.d\.ts$/.test(file));
  const fileSystem = createFileSystemLayer(
    types.map((file) => [file, asOldBrowsers(readFileSync(file, 'utf8'))]),
  );
  const { program } = api.createSnapshot({ openFiles, fileSystem }).getProjects()[0];
  const sources = program.getRootFileNames().filter((file) => file.startsWith(join(ROOT, 'src')));
  const found = program.getSemanticDiagnostics(sources).map(({ fileName = '', pos }) => {
    const text = readFileSync(fileName, 'utf8');
    const line = text.slice(0, pos).split('\n').length;
    return { file: relative(ROOT, fileName), line, text: text.split('\n')[line - 1].trim() };
  });
  const asked = new Set(found.map(({ file }) => file).filter((f) => ASKED_BEFORE.includes(f)));
  expect([...asked].sort()).toEqual(ASKED_BEFORE);
  expect(
    found
      .filter(({ file }) => !ASKED_BEFORE.includes(file))
      .map(({ file, line, text }) => `${file}:${line} ${text}`),
  ).toEqual([]);
});
