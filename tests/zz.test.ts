/*
 * Prints, for a list of tracks, how many of each model were placed beside how many the plan wants.
 * It expects nothing, so it fails only on an error or a timeout. Models and replacements are
 * registered first, then each bouw call fills the models list through a replaced place function,
 * and the counts are made from that list.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { test } from 'vitest';
import { WORLD_PARTS } from '../src/layers/world';
import { BIOOM } from '../src/track/biomes';
import { replaceCopies } from '../src/world/base/scatter';
import { addModels } from '../src/world/models/library';
import * as merged from '../src/world/models/merged';
import { planFor } from '../src/world/models/plan';
import { boulders, trees } from '../src/world/models/swaps';
import { bouw } from './world/fixture';

const F = 'public/models/';
test('counts', () => {
  for (const n of readdirSync(F))
    if (n.endsWith('.json')) addModels(JSON.parse(readFileSync(F + n, 'utf8')));
  replaceCopies.extend('r', boulders);
  replaceCopies.extend('t', trees);
  let models: { key: string }[] = [];
  const part = WORLD_PARTS.find((p) => p.name === 'models')!;
  // Replaced before the first bouw: this part now only hands over its list of models and places
  // none itself.
  (part as any).place = (w: any) => {
    models = w.common.models;
  };
  for (const id of [
    'nurburgring',
    'kust',
    'duin',
    'berg',
    'gp-spa',
    'gp-silverstone',
    'gp-monza',
    'gp-monaco',
    'gp-zandvoort',
    'gp-suzuka',
    'nacht',
  ]) {
    const b = bouw(id, 'middel');
    const c: Record<string, number> = {};
    for (const m of models) c[m.key] = (c[m.key] ?? 0) + 1;
    const near = models
      .filter((m) => /huis|boerd|schuur|kerk|grandS|gebouw/.test(m.key))
      .map((m: any) => {
        const h = b.L.idx(m.x, m.z, 300);
        // Key, index times 4 and rounded distance; the filter below keeps those nearer than 75.
        return [m.key, h.i * 4, Math.round(h.d)] as const;
      })
      .filter((q) => q[2] < 75);
    console.log('@' + id, near.map((q) => q.join(':')).join(' '));
    const plan = planFor(id, BIOOM[id] ?? 'bos');
    // A planned model reads as "key placed/wanted": 3 placed of 5 gives "key 3/5", and one that
    // was never placed shows 0.
    console.log(
      id,
      Math.round(b.path.totalLength),
      plan.map(([k, n]) => `${k} ${c[k] ?? 0}/${n}`).join(', '),
      '|',
      Object.keys(c)
        .filter((k) => /^k_[a-z]+[A-Z]|cact|klif|kustr|^q_/.test(k))
        .map((k) => `${k} ${c[k]}`)
        .join(', '),
    );
  }
}, 200000);
// Counts as a use of the import, which could otherwise be dropped along with the loading of its
// module.
void merged;
