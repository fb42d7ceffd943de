/** Lays the tracks, looks them over, and writes them down. */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Vec3 } from '../../src/core/base/math';
import type { StuntElement } from '../../src/stadium/shapes/elements';
import type { CircuitDef } from '../../src/track/model/types';
import { check } from './check';
import { type Laid, layLine } from './line';
import { picture } from './picture';
import { RECIPES } from './recipes';

const DATA = 'src/data/stadium.json';

/** Steps in whole millimetres from one point to the next. */
function steps(points: readonly Vec3[]): number[] {
  // Starting from zero makes the first step the first point itself, so adding the steps up gives
  // every point back.
  let last = [0, 0, 0];
  return points.flatMap((p) => {
    // Rounding comes before subtracting, so errors can't pile up: 1.2344 and 2.4688 become 1234
    // and 2469, giving steps 1234 and 1235.
    const mm = p.map((v) => Math.round(v * 1000));
    const step = mm.map((v, k) => v - last[k]);
    last = mm;
    return step;
  });
}

/** Entries in lines of at most 100 characters, as the formatter leaves them. */
function rows(entries: readonly string[]): string {
  // Five spaces, since each word brings its own leading space; the entries so stand six deep.
  const out = ['     '];
  entries.forEach((entry, i) => {
    const word = ` ${entry}${i < entries.length - 1 ? ',' : ''}`;
    // The comma is already part of the word, so it counts towards the 100 too.
    if (out[out.length - 1].length + word.length > 100) out.push('     ');
    out[out.length - 1] += word;
  });
  return out.join('\n');
}

const element = (e: StuntElement): string =>
  `      { ${Object.entries(e)
    .map(([k, v]) => `"${k}": ${JSON.stringify(v)}`)
    .join(', ')} }`;

const track = (id: string, { punten, stunt, bochten }: Laid): string =>
  [
    `  "${id}": {`,
    `    "bochten": ${bochten},`,
    `    "punten": [\n${rows(steps(punten).map(String))}\n    ],`,
    `    "stunt": [\n${stunt.map(element).join(',\n')}\n    ]`,
    '  }',
  ].join('\n');

export function main(args: string[]): void {
  const out = args.find((a) => a.startsWith('--pictures='))?.slice(11);
  const tracks: string[] = [];
  // One fault or error in one track turns this false for good, and then no track is written.
  let sound = true;
  for (const { id, line, length, low } of RECIPES) {
    try {
      const laid = layLine(line, length, low);
      // Only the points and stunts come from the laid line; the other values just complete the
      // type for `picture` and `check` and don't reach the data file.
      const def: CircuitDef = {
        id,
        naam: id,
        kort: '',
        laps: 3,
        parSeconds: 60,
        theme: 'dag',
        punten: laid.punten,
        stunt: laid.stunt,
      };
      // Drawn before the check, so a track with faults can still be looked at.
      if (out) writeFileSync(join(out, `${id}.svg`), picture(def));
      const faults = check(def);
      const count = (soort: string): number => laid.stunt.filter((e) => e.soort === soort).length;
      console.log(`${id}: ${length} m, ${laid.bochten} bends, ${count('munt')} coins`);
      for (const fault of faults) console.log(`  - ${fault}`);
      sound &&= faults.length === 0;
      tracks.push(track(id, laid));
    } catch (error) {
      // An error costs only this recipe its turn; the loop goes on, so one run reports on them
      // all.
      sound = false;
      console.log(`${id}: ${error instanceof Error ? error.message : error}`);
    }
  }
  // The file is replaced as a whole or left as it was.
  if (sound) writeFileSync(DATA, `{\n${tracks.join(',\n')}\n}\n`);
}
