/*
 * Reads the sources as text and holds them to the order of the house: imports go down or stay
 * level, make no circles and enter the quick drawing by one door, and an exported name is declared
 * in one file. The list of imports is made once and shared by the three tests about it, while the
 * names are gathered by a reading of their own. Since it works with patterns and not with a
 * parser, a form of import or export that the patterns don't cover goes unseen.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { describe, expect, it } from 'vitest';

/**
 * The floors of the house from the ground up; those on one line are neighbours. A file belongs to
 * the longest folder that holds it, so files directly in `race/` stand above the race's rooms.
 */
const FLOORS = [
  'core/base data',
  'core/shapes',
  'core/picture',
  'core',
  'track/model',
  'track/land',
  'track/sky',
  'track/road',
  'track',
  'cars/base',
  'cars/body',
  'cars/paint',
  'cars/badges',
  'cars/wheels',
  'cars/lights',
  'cars/outfit',
  'cars/bodies',
  'cars',
  'race/model',
  'world/base items sound career',
  'world/models',
  'world/nature',
  'world/trackside',
  'world/town',
  'world/dressing',
  'world/routes',
  'world',
  'race/setup',
  'race/driving',
  'race/rules',
  'race/view',
  'race/controls',
  'race/display',
  'race',
  'city/base',
  'city/streets',
  'city/water',
  'city/houses',
  'stunt city online stadium/shapes',
  'stunt/world/surfaces city/places',
  'stunt/world/road',
  'stunt/world/land',
  'stunt/world stunt/show stunt/view',
  'stadium/race',
  'stadium/world',
  'stadium/view',
  'stadium',
  'ui/base films',
  'ui/settings ui/devil ui/account',
  'ui/studio',
  'ui/career ui/garage',
  'ui/picker',
  'ui/result',
  'ui/friends',
  'ui/onboarding ui/admin ui/install',
  'ui',
  'layers',
  '.',
];

interface Import {
  from: string;
  line: number;
  to: string;
}

/**
 * Climbs from the file's own folder to its parents until a line names one, which is how the
 * longest folder wins: `core/picture/quick/quick.ts` finds nothing for its own folder and gets the
 * floor of `core/picture`. A folder that is on no line ends at '.', the top floor.
 */
const floorOf = (file: string): number => {
  for (let dir = dirname(file); ; dir = dirname(dir)) {
    const floor = FLOORS.findIndex((names) => names.split(' ').includes(dir));
    if (floor >= 0) return floor;
    if (dir === '.') throw new Error(`${file} has no floor`);
  }
};

/** Every import from one file of `src/` to another, also those of types alone. */
function readImports(root: string): Import[] {
  const files = readdirSync(root, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.d.ts'));
  const known = new Set(files);
  return files.flatMap((from) => {
    const text = readFileSync(join(root, from), 'utf8');
    // Takes static, bare and dynamic imports as well as `export … from`, as long as the path is in
    // single quotes and starts with a dot; packages are left out.
    return [...text.matchAll(/(?:\bfrom\s+|\bimport\s*\(?\s*)'(\.[^']*)'/g)].flatMap((hit) => {
      const path = relative('.', join(dirname(from), hit[1])).replaceAll('\\', '/');
      // From `race/step.ts`, '../core/base/noise' becomes `core/base/noise`, which is tried as it
      // stands, then with `.ts`, then as a folder with an index. What matches no known file is
      // dropped.
      const to = [path, `${path}.ts`, `${path}/index.ts`].find((file) => known.has(file));
      // The line is that of the match, so an import spread over several lines is told by the line
      // of its `from`.
      return to ? [{ from, to, line: text.slice(0, hit.index).split('\n').length }] : [];
    });
  });
}

const told = ({ from, line, to }: Import): string => `src/${from}:${line} imports ${to}`;

/** For every circle of files, the imports that close it. */
function circles(imports: Import[]): string[] {
  const found: string[] = [];
  const done = new Set<string>();
  const way: string[] = [];
  const visit = (file: string) => {
    way.push(file);
    for (const step of imports) {
      if (step.from !== file || done.has(step.to)) continue;
      const start = way.indexOf(step.to);
      if (start < 0) visit(step.to);
      else found.push(`${told(step)}: ${[...way.slice(start), step.to].join(' > ')}`);
    }
    // A file leaves the way only after its last import; marked done any earlier, an import back to
    // it would be skipped and the circle missed.
    done.add(way.pop()!);
  };
  // One start may not reach all files, so each importing file not yet visited gets its turn.
  for (const { from } of imports) if (!done.has(from)) visit(from);
  return found;
}

describe('imports', () => {
  const imports = readImports(join(import.meta.dirname, '../src'));

  it('only reach for their own floor or a lower one', () => {
    // Equal floors pass, so neighbours on one line may import each other; only the test for
    // circles limits them.
    expect(imports.filter(({ from, to }) => floorOf(to) > floorOf(from)).map(told)).toEqual([]);
  });

  it('reach the quick way of drawing through its door only', () => {
    const inside = 'core/picture/quick/';
    const others = imports.filter(
      ({ from, to }) => to.startsWith(inside) && !from.startsWith(inside),
    );
    expect(others.map(({ from, to }) => `${from} > ${to}`)).toEqual([
      `core/picture/engine.ts > ${inside}quick.ts`,
    ]);
  });

  it('make no circles', () => {
    expect(circles(imports)).toEqual([]);
  });
});

/** Every name that files of `src/` export, with the files that declare it. */
function exported(root: string): Map<string, Set<string>> {
  const names = new Map<string, Set<string>>();
  for (const file of readdirSync(root, { recursive: true, encoding: 'utf8' })) {
    if (!file.endsWith('.ts')) continue;
    const text = readFileSync(join(root, file), 'utf8');
    // Only declarations at the start of a line count. A list such as `export { a }` passes a name
    // on without declaring it, so it doesn't give the name a second meaning.
    const kinds = 'const|let|(?:async )?function\\*?|(?:abstract )?class|interface|type|enum';
    // A set of files, so that a type and a constant of one name in the same file, or overloads,
    // count once.
    for (const [, name] of text.matchAll(new RegExp(`^export (?:${kinds}) (\\w+)`, 'gm')))
      names.set(name, (names.get(name) ?? new Set()).add(file));
  }
  return names;
}

it('one exported name means one thing', () => {
  const twice = [...exported(join(import.meta.dirname, '../src'))]
    .filter(([, files]) => files.size > 1)
    .map(([name, files]) => `${name}: ${[...files].join(', ')}`);
  expect(twice).toEqual([]);
});
