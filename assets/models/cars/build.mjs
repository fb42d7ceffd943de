// Makes the car models: node assets/models/cars/build.mjs pocket kiwami   (none named: all)
// Blender shapes each car (<car>.py); this program thins the fine mesh out to its share of triangles,
// packs it and writes public/models/cars/<car>.json and the list of cars, src/data/carmodels.json.
import { execFile } from 'node:child_process';
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompressSync } from 'node:zlib';
import { MeshoptEncoder, MeshoptSimplifier } from 'meshoptimizer';

const HERE = import.meta.dirname;
const OUT = join(HERE, '../../../public/models/cars');
const INDEX = join(HERE, '../../../src/data/carmodels.json');
/** Most triangles of each part; wing and tail pipes come off what the body may have. */
const MOST = {
  vleugel: 2000,
  uitlaat: 1000,
  body: 12000,
  achter: 600,
  voor: 600,
  band: 500,
  velg: 1500,
};
const OF_BODY = ['vleugel', 'uitlaat'];
/** Parts whose colours the game gives. */
const PLAIN = ['achter', 'voor', 'band'];

// Both modules are WebAssembly, and their functions may be called only after `ready`.
await MeshoptSimplifier.ready;
await MeshoptEncoder.ready;

/** Vertices that agree in everything become one. */
function weld({ p, n, c, t, f }) {
  // Vertices are numbered in order of first use, so those that no triangle uses drop out. Colours
  // have to match exactly, which leaves two vertices along a colour edge; normals match to 1/60,
  // and the first vertex of a group supplies the values.
  const seen = new Map();
  const out = { p: [], n: [], c: [], t: t && [], f: [] };
  // Where two surfaces meet their corners have to agree to the last bit.
  p = p.map((v) => Math.round(v * 10000) / 10000);
  for (const i of f) {
    const key = [
      ...p.slice(3 * i, 3 * i + 3),
      ...n.slice(3 * i, 3 * i + 3).map((v) => Math.round(v * 60)),
      ...c.slice(3 * i, 3 * i + 3),
      ...(t ? t.slice(2 * i, 2 * i + 2).map((v) => Math.round(v * 4096)) : []),
    ].join();
    let nr = seen.get(key);
    if (nr === undefined) {
      nr = seen.size;
      seen.set(key, nr);
      out.p.push(...p.slice(3 * i, 3 * i + 3));
      out.n.push(...n.slice(3 * i, 3 * i + 3));
      out.c.push(...c.slice(3 * i, 3 * i + 3));
      if (t) out.t.push(...t.slice(2 * i, 2 * i + 2));
    }
    out.f.push(nr);
  }
  // Welding can pull two corners of a narrow triangle into one. Such a triangle has no area and
  // goes, though its vertices may stay behind unused.
  const f2 = [];
  for (let i = 0; i < out.f.length; i += 3) {
    const [a, b, d] = out.f.slice(i, i + 3);
    if (a !== b && b !== d && a !== d) f2.push(a, b, d);
  }
  out.f = f2;
  return out;
}

/** Fewer triangles, with the shape, the shading and all edges between colours kept. */
function thin(m, triangles) {
  // Only the index list changes; vertices left over vanish at the next weld(). The error limit of
  // 0.05 is absolute, in the model's own units, so the simplifier may stop before it is down to
  // the wanted number.
  const [f, fault] = MeshoptSimplifier.simplifyWithAttributes(
    new Uint32Array(m.f),
    new Float32Array(m.p),
    3,
    new Float32Array(m.n),
    3,
    [0.35, 0.35, 0.35],
    null,
    Math.min(triangles * 3, m.f.length),
    0.05,
    ['ErrorAbsolute'],
  );
  return { ...m, f: Array.from(f), fault };
}

function mirrored(m) {
  const flip = (a) => a.map((v, i) => (i % 3 ? v : -v));
  const f = [];
  // Mirroring in x turns a triangle inside out; swapping two corners restores its facing.
  for (let i = 0; i < m.f.length; i += 3) f.push(m.f[i], m.f[i + 2], m.f[i + 1]);
  return { ...m, p: flip(m.p), n: flip(m.n), f };
}

function joined(list) {
  // The first mesh decides about texture coordinates: if it has them every mesh needs them, if not
  // those of the others are left out.
  const out = { p: [], n: [], c: [], t: list[0]?.t && [], f: [] };
  for (const m of list) {
    const base = out.p.length / 3;
    for (const k of ['p', 'n', 'c', ...(out.t ? ['t'] : [])]) for (const v of m[k]) out[k].push(v);
    for (const i of m.f) out.f.push(base + i);
  }
  return out;
}

const b64 = (a) => Buffer.from(a.buffer, a.byteOffset, a.byteLength).toString('base64');
const round = (v) => Number(v.toPrecision(6));

function pack(name, m) {
  // Welding again joins a skin to its mirrored copy along the middle, wherever position, normal
  // and colour agree.
  const w = weld(m);
  const [remap, count] = MeshoptEncoder.reorderMesh(new Uint32Array(w.f), true, true);
  const f = new Uint32Array(w.f);
  // reorderMesh changed a copy: put the triangles in the order in which vertices are first used.
  for (let i = 0; i < f.length; i++) f[i] = remap[f[i]];
  const order = [...Array(f.length / 3).keys()].sort((a, b) => {
    const low = (k) => Math.min(f[3 * k], f[3 * k + 1], f[3 * k + 2]);
    return low(a) - low(b);
  });
  const g = new Uint32Array(f.length);
  order.forEach((k, i) => {
    // A triangle begins at its lowest vertex.
    const tri = [f[3 * k], f[3 * k + 1], f[3 * k + 2]];
    // Turning the corners round keeps the facing: 7, 3, 5 becomes 3, 5, 7.
    const s = tri.indexOf(Math.min(...tri));
    for (let j = 0; j < 3; j++) g[3 * i + j] = tri[(s + j) % 3];
  });
  const min = [1e9, 1e9, 1e9];
  const max = [-1e9, -1e9, -1e9];
  w.p.forEach((v, i) => {
    min[i % 3] = Math.min(min[i % 3], v);
    max[i % 3] = Math.max(max[i % 3], v);
  });
  // Both are rounded before they are used below, so the vertices are packed with exactly the
  // numbers that the file holds. The lower bound on `half` keeps a flat mesh from dividing by
  // zero.
  const mid = min.map((v, a) => round((v + max[a]) / 2));
  const half = min.map((v, a) => round(Math.max((max[a] - v) / 2 + 1e-6, 1e-4)));
  const p = new Int16Array(count * 3);
  const n = new Int8Array(count * 3);
  const c = new Uint8Array(count * 3);
  const t = new Uint16Array(count * 2);
  const uv = [0, 0, 0, 0];
  if (w.t) {
    for (const a of [0, 1]) {
      const v = w.t.filter((_, i) => i % 2 === a);
      uv[a] = round(Math.min(...v));
      uv[a + 2] = round(Math.max(...v));
    }
  }
  for (let i = 0; i < w.p.length / 3; i++) {
    const j = remap[i];
    // reorderMesh gives this mark to a vertex that no triangle uses, such as one whose triangles
    // weld() dropped; `count` has no place for it.
    if (j === 0xffffffff) continue;
    for (let a = 0; a < 3; a++) {
      // Rounding can leave `half` a hair too small, and Int16Array would wrap a value past 32767
      // to the opposite side, hence the clamp. With mid 0 and half 2, x = 1 becomes 16384.
      const q = ((w.p[3 * i + a] - mid[a]) / half[a]) * 32767;
      p[3 * j + a] = Math.max(-32767, Math.min(32767, Math.round(q)));
      n[3 * j + a] = Math.round(w.n[3 * i + a] * 127);
      c[3 * j + a] = w.c[3 * i + a];
    }
    for (let a = 0; w.t && a < 2; a++) {
      t[2 * j + a] = Math.round(((w.t[2 * i + a] - uv[a]) / (uv[a + 2] - uv[a] || 1)) * 65535);
    }
  }
  const deel = { mid, half, p: b64(p), n: b64(n) };
  if (!PLAIN.includes(name)) deel.c = b64(c);
  if (w.t) Object.assign(deel, { t: b64(t), uv });
  // Sixteen bits reach index 65535, so exactly 65536 vertices still fit.
  deel.i = b64(count > 65536 ? g : new Uint16Array(g));
  if (count > 65536) deel.i32 = 1;
  return { deel, triangles: g.length / 3, count };
}

/** What Blender left: a line of JSON that tells the rest, then the numbers. */
function read(file) {
  const all = readFileSync(file);
  const end = all.indexOf(10);
  const head = JSON.parse(all.subarray(0, end).toString());
  let at = end + 1;
  const take = (Type, n) => {
    // The slice gives the numbers a buffer of their own: a Float32Array must start at a multiple
    // of four, and the colours of 5 vertices take 15 bytes.
    const a = new Type(
      all.buffer.slice(all.byteOffset + at, all.byteOffset + at + n * Type.BYTES_PER_ELEMENT),
    );
    at += a.byteLength;
    return Array.from(a);
  };
  for (const m of head.meshes) {
    m.p = take(Float32Array, m.vertices * 3);
    m.n = take(Float32Array, m.vertices * 3);
    m.c = take(Uint8Array, m.vertices * 3);
    if (m.uv) m.t = take(Float32Array, m.vertices * 2);
    m.f = take(Uint32Array, m.faces * 3);
  }
  return head;
}

async function make(car) {
  const raw = join(tmpdir(), `car-${car}-${process.pid}.bin`);
  // With --python-exit-code an error in the Python script makes Blender exit with 1, so the
  // promise rejects and no model is written.
  const { stdout } = await promisify(execFile)(
    'blender',
    [
      '-b',
      '--factory-startup',
      '--python-exit-code',
      '1',
      '--python',
      join(HERE, 'main.py'),
      '--',
      car,
      raw,
    ],
    { maxBuffer: 1e8 },
  ).catch((e) => {
    throw new Error(`${car}\n${e.stdout}\n${e.stderr}`);
  });
  for (const line of stdout.split('\n')) if (line.startsWith('#')) console.log(line);
  const head = read(raw);
  rmSync(raw);
  const record = { bron: 'own work', ...head.record };
  const told = [];
  let spent = 0;
  // The order of MOST matters: wing and tail pipes come before the body, so `spent` is complete
  // when the body's limit is worked out.
  for (const name of Object.keys(MOST)) {
    const own = head.meshes.filter((m) => m.part === name);
    if (!own.length) continue;
    const fixed = own.filter((m) => !m.skin).flatMap((m) => (m.half ? [m, mirrored(m)] : [m]));
    const most = MOST[name] - (name === 'body' ? spent : 0);
    let left = most - fixed.reduce((s, m) => s + m.f.length / 3, 0);
    const list = [...fixed];
    const skins = own.filter((m) => m.skin);
    for (const [i, m] of skins.entries()) {
      // Each skin counts twice because of its mirrored copy, and shares what is left with the
      // skins after it. With 500 left and two skins, the first may have 480 / 2 / 2 = 120; that
      // uses 240, and the second gets (260 - 20) / 2 = 120. What one skin saves goes to the next.
      const s = thin(weld(m), Math.max(10, Math.floor((left - 20) / 2 / (skins.length - i))));
      told.push(
        `skin ${m.part} ${m.faces} -> ${s.f.length / 3}, off by ${(s.fault * 1000).toFixed(1)} mm`,
      );
      left -= (2 * s.f.length) / 3;
      list.push(s, mirrored(s));
    }
    const { deel, triangles, count } = pack(name, joined(list));
    record[name] = deel;
    if (OF_BODY.includes(name)) spent += triangles;
    told.push(`${name} ${triangles}/${count}`);
    // This only reports: fixed meshes are not thinned, so they can pass the limit, and the model
    // is written all the same.
    if (triangles > most)
      console.log(`! ${car}: ${name} has ${triangles} triangles, ${most} at most`);
  }
  const text = JSON.stringify(record);
  mkdirSync(OUT, { recursive: true });
  writeFileSync(join(OUT, `${car}.json`), text);
  const kb = Math.round(brotliCompressSync(text).length / 1000);
  console.log(`${car}: ${told.join(', ')}; ${kb} kB as transferred`);
}

const known = readdirSync(HERE)
  .filter((f) => f.startsWith('car_'))
  .map((f) => f.slice(4, -3));
const wanted = process.argv.slice(2);
for (const car of wanted.length ? wanted : known) await make(car);
/**
 * Read from the folder and not from `wanted`, so cars made in earlier runs stay in the list. It
 * has to come after the last make().
 */
const keys = readdirSync(OUT)
  .filter((f) => f.endsWith('.json'))
  .map((f) => f.slice(0, -5));
// As the formatter would have it.
const line = `[${keys.map((k) => JSON.stringify(k)).join(', ')}]`;
const lines = `[\n${keys.map((k) => `  ${JSON.stringify(k)}`).join(',\n')}\n]`;
writeFileSync(INDEX, `${line.length > 100 ? lines : line}\n`);
