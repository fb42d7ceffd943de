/** What browsers know today and the oldest that the game is for don't, as MDN's tables tell it. */
import { createRequire } from 'node:module';
import type {
  CompatData,
  Identifier,
  SimpleSupportStatement,
} from '@mdn/browser-compat-data/types';
import { OLDEST } from '../browsers';

type Browser = keyof typeof OLDEST;

export const TABLES: CompatData = createRequire(import.meta.url)('@mdn/browser-compat-data');

/** Under its own name, for everybody. */
const knows = (s: SimpleSupportStatement, version: number): boolean =>
  !!s.version_added &&
  !(s.flags || s.prefix || s.alternative_name) &&
  Number.parseFloat(s.version_added.replace('≤', '')) <= version &&
  !(s.version_removed && Number.parseFloat(s.version_removed) <= version);

/** Whether one of these browsers lacks something; not told for what the tables don't hold. */
export const isNewer = (
  thing: Identifier | undefined,
  browsers = Object.keys(OLDEST) as Browser[],
): boolean =>
  browsers.some((name) => {
    const support = thing?.__compat?.support[name];
    return support && ![support].flat().some((s) => knows(s, OLDEST[name]));
  });

/** What stands in a table, by name. */
export const entriesOf = (table: Identifier): [name: string, thing: Identifier][] =>
  Object.keys(table)
    .filter((name) => name !== '__compat')
    .map((name) => [name, table[name]]);

/** Everything that scripts can reach: each thing with what it has. */
export const REACHED = [TABLES.api, TABLES.javascript.builtins].flatMap(entriesOf);
