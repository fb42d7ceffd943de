/** Lays the stunt tracks, looks them over and writes them down. */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { bouw } from '../../src/stunt/builder';
import { outlineOf } from '../../src/stunt/outline';
import type { StuntBlock, StuntTrackDef } from '../../src/stunt/types';
import { check, coinSpots } from './check';
import { type Layout, layOut } from './layout';
import { boost, coins, recht } from './modules';
import { picture } from './picture';
import { RECIPES, type Recipe } from './recipes';

const DATA = 'src/data/stunttracks.json';
const OUTLINES = 'src/data/stuntmaps.json';
/** Height of the lowest road over the ground (m). */
const LOWEST = 4.97;
const OPENING: StuntBlock[] = [recht(28), boost(), recht(140)];
/** Least distance between two checkpoints (m). */
const APART = 280;

/** Puts checkpoints before the stunts that lie nearest to an even spacing. */
function withCheckpoints({ blocks, stunts }: Layout, count: number, length: number): StuntBlock[] {
  const chosen: Layout['stunts'] = [];
  for (let k = 1; k <= count; k++) {
    const goal = (k * length) / (count + 0.6);
    const free = stunts.filter((m) => m.s - (chosen.at(-1)?.s ?? 0) >= APART);
    free.sort((a, b) => Math.abs(a.s - goal) - Math.abs(b.s - goal));
    if (free.length) chosen.push(free[0]);
  }
  const list = [...blocks];
  for (const { at } of chosen.reverse()) list.splice(at, 0, { t: 'cp' });
  return list;
}

/** A bend as wide as this can be driven without a rail (m); a tighter one would be a trap. */
const WIDE = 90;

/** Takes the rails from some wide bends between two straights, spread over the track. */
export function withOpenBends(blocks: readonly StuntBlock[], count: number): StuntBlock[] {
  let railed = true;
  const bends: number[] = [];
  blocks.forEach((block, i) => {
    if (block.t === 'rand') railed = block.aan !== false;
    const straight = blocks[i - 1]?.t === 'recht' && blocks[i + 1]?.t === 'recht';
    const slippery = blocks[i - 2]?.t === 'effect';
    if (
      railed &&
      straight &&
      !slippery &&
      block.t === 'bocht' &&
      WIDE <= (block.r ?? 0) &&
      (block.r ?? 0) < 200
    )
      bends.push(i);
  });
  const list = [...blocks];
  for (let k = count - 1; k >= 0; k--) {
    const at = bends[Math.floor(((k + 0.5) * bends.length) / count)];
    if (at === undefined || list[at - 1].t === 'rand') continue;
    list.splice(at + 1, 0, { t: 'rand', aan: true });
    list.splice(at, 0, { t: 'rand', aan: false });
  }
  return list;
}

/**
 * Rows of coins: how many in each, by turns, and metres from one to the next. They lie so far beside the
 * middle that one's own truck doesn't hide them. A row is looked for in such steps along a straight, and
 * not so near to start and finish (m).
 */
const ROW = { coins: [8, 6], apart: 6, aside: 1, step: 5, ends: 250 };

/** Lays rows of coins on straights where everybody drives, far from each other and from other rows. */
export function withCoins(def: StuntTrackDef, count: number): StuntBlock[] {
  const { baan = [] } = def;
  const track = bouw(def);
  const sideOf = coinSpots(track);
  const rows = track.extra.munten.map(({ s }) => s);
  // A pad before each straight tells where it begins.
  const marked = baan
    .filter(({ t }) => t !== 'boost')
    .flatMap((block) => (block.t === 'recht' ? [boost(), block] : [block]));
  const begins = bouw({ ...def, baan: marked }).extra.boost.map(({ s }) => s);

  const straights = baan
    .flatMap(({ t, l = 0 }, at) => (t === 'recht' ? [{ at, l }] : []))
    .map((straight, i) => ({ ...straight, begin: begins[i] }));

  const laid = new Map<number, StuntBlock[]>();
  for (let k = 0; k < count; k++) {
    const n = ROW.coins[k % ROW.coins.length];
    const length = n * ROW.apart;
    let most = 0;
    let best = { s: 0, at: 0, row: [] as StuntBlock[] };
    for (const { at, l, begin } of straights) {
      for (let from = 0; from + length <= l; from += ROW.step) {
        const s = begin + from;
        const room = Math.min(...rows.map((other) => Math.abs(other - s)), s);
        if (room <= most || s < ROW.ends || s > track.lengte - ROW.ends) continue;
        const side = sideOf(s, length);
        if (side === 0) continue;
        most = room;
        const row = [coins(n, length, side * ROW.aside), recht(l - from)];
        best = { s, at, row: from ? [recht(from), ...row] : row };
      }
    }
    if (most === 0) break;
    rows.push(best.s);
    laid.set(best.at, best.row);
  }
  return baan.flatMap((block, at) => laid.get(at) ?? [block]);
}

const lowest = (def: StuntTrackDef): number =>
  bouw(def).pts.reduce((low, { p, gat }) => (gat ? low : Math.min(low, p[1])), 1e9);

/** Tips the first slope so that the lowest road lies at the right height over a given start. */
function settle(def: StuntTrackDef): void {
  const slope = def.baan?.find(({ t }) => t === 'helling');
  if (!slope?.hoek) return;
  for (let k = 0; k < 12; k++) {
    const miss = lowest(def) - LOWEST;
    if (Math.abs(miss) < 0.005) break;
    slope.hoek -= (miss / (slope.l ?? 60) / 0.66) * (180 / Math.PI);
  }
  slope.hoek = Math.round(slope.hoek * 1000) / 1000;
}

/** One block a line, as the project's formatter leaves it. */
function write(tracks: Record<string, StuntTrackDef>): void {
  const line = (block: StuntBlock): string =>
    `{ ${Object.entries(block)
      .map(([k, v]) => `"${k}": ${JSON.stringify(v)}`)
      .join(', ')} }`;
  const text = Object.entries(tracks).map(([id, { baan = [], ...def }]) => {
    const fields = Object.entries(def).map(([k, v]) => `    "${k}": ${JSON.stringify(v)},`);
    const blocks = baan.map((block) => `      ${line(block)}`).join(',\n');
    return `  "${id}": {\n${fields.join('\n')}\n    "baan": [\n${blocks}\n    ]\n  }`;
  });
  writeFileSync(DATA, `{\n${text.join(',\n')}\n}\n`);
  writeOutlines(tracks);
}

/** What the menus show of all tracks, a track a line. */
function writeOutlines(tracks: Record<string, StuntTrackDef>): void {
  const lines = Object.entries(tracks).map(
    ([id, def]) => `"${id}":${JSON.stringify(outlineOf(bouw(def)))}`,
  );
  writeFileSync(OUTLINES, `{\n${lines.join(',\n')}\n}\n`);
}

export function compose(recipe: Recipe): { def: StuntTrackDef; layout: Layout } | null {
  const layout = layOut({ ...recipe, opening: OPENING });
  if (!layout) return null;
  const whole = withCheckpoints(layout, recipe.checkpoints, recipe.length);
  const baan = withOpenBends(whole, recipe.open ?? 0);
  const { startH, ref, ...look } = recipe.def;
  const def: StuntTrackDef = { ...look, startH: startH ?? 100, breedte: 12, ref, baan };
  if (startH) settle(def);
  else def.startH = Math.round((100 - lowest(def) + 5) * 10) / 10;
  def.baan = withCoins(def, recipe.rows ?? 0);
  return { def, layout };
}

export function main(args: string[]): void {
  if (args.includes('--outlines')) {
    writeOutlines(JSON.parse(readFileSync(DATA, 'utf8')));
    return;
  }
  const only = args.filter((a) => a.startsWith('stunt-'));
  const seeds = Number(args.find((a) => a.startsWith('--seeds='))?.slice(8) ?? 1);
  const out = args.find((a) => a.startsWith('--pictures='))?.slice(11);
  for (const recipe of RECIPES) {
    if (only.length && !only.includes(recipe.id)) continue;
    for (let seed = recipe.seed; seed < recipe.seed + seeds; seed++) {
      console.log(`${recipe.id} ${recipe.def.naam}, seed ${seed}`);
      const made = compose({ ...recipe, seed });
      if (!made) continue;
      const { def, layout } = made;
      const track = bouw(def);
      const nameAt = (s: number): string => {
        const m = layout.stunts.findLast((stunt) => stunt.s <= s + 0.1);
        return m ? `${m.name} + ${Math.round(s - m.s)} m (${Math.round(s)})` : `${Math.round(s)}`;
      };
      const { time, faults } = check(track, nameAt);
      if (out) writeFileSync(join(out, `${recipe.id}.svg`), picture(track));
      for (const fault of faults) console.log(`  - ${fault}`);
      if (faults.length) continue;
      def.ref ??= time ?? undefined;
      const tracks: Record<string, StuntTrackDef> = JSON.parse(readFileSync(DATA, 'utf8'));
      tracks[recipe.id] = def;
      write(tracks);
      console.log(`  written: ${def.baan?.length} blocks`);
      break;
    }
  }
}
