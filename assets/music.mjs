// Plays the pieces of music-pieces.mjs into public/geluid/muziek and writes the lengths of the loops
// to src/data/musicloops.json:
//   node assets/music.mjs [slot ...]
// Needs ffmpeg with its MP3 encoder; --wav leaves the unpacked sound in /tmp as well.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { STUKKEN } from './music-pieces.mjs';
import {
  begrens,
  DRUMS,
  echo,
  galm,
  gelijk,
  leg,
  luidheid,
  RATE,
  ruimte,
  speel,
  vormen,
} from './music-synth.mjs';
import { biquad, closed, rng, withLeadIn, writeWav } from './sound-tools.mjs';

const ROOT = join(import.meta.dirname, '..');
const OUT = join(ROOT, 'public/geluid/muziek');
const LENGTES = join(ROOT, 'src/data/musicloops.json');
/** How loud every piece is (LUFS), its highest peak, and bits per second of the file. */
const DOEL = -16;
const TOP = 0.89;
const DICHTHEID = '56k';

const LADDERS = {
  majeur: [0, 2, 4, 5, 7, 9, 11],
  mineur: [0, 2, 3, 5, 7, 8, 10],
  harmonisch: [0, 2, 3, 5, 7, 8, 11],
  dorisch: [0, 2, 3, 5, 7, 9, 10],
  frygisch: [0, 1, 3, 5, 7, 8, 10],
};
const AKKOORDEN = {
  '': [0, 4, 7],
  m: [0, 3, 7],
  5: [0, 7],
  7: [0, 4, 7, 10],
  m7: [0, 3, 7, 10],
  maj7: [0, 4, 7, 11],
  m9: [0, 3, 7, 10, 14],
  add9: [0, 4, 7, 14],
  13: [0, 4, 10, 14, 21],
};
const TONEN = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

/** Drums: loudness (dB), place from left to right, and a little room. */
const TROM = {
  kick: [-13.5, 0, 0],
  dof: [-15, 0, 0.1],
  snare: [-15, 0, 0.22],
  clap: [-18, 0.05, 0.25],
  hat: [-27, 0.25, 0],
  open: [-25, -0.2, 0.05],
  shaker: [-31, -0.35, 0],
  bekken: [-24, 0.15, 0.2],
  tomh: [-17, 0.3, 0.25],
  toml: [-16, -0.25, 0.25],
  hand: [-16, -0.1, 0.15],
  rand: [-21, 0.25, 0.2],
  hout: [-26, 0.4, 0.3],
  opbouw: [-23, 0, 0.3],
};

const toonhoogte = (name) => {
  const kruis = name[1] === '#' ? 1 : name[1] === 'b' ? -1 : 0;
  return (TONEN[name[0]] + kruis + 12) % 12;
};

function akkoord(name) {
  const [, ground, kind] = /^([A-G][#b]?)(.*)$/.exec(name);
  if (!AKKOORDEN[kind]) throw new Error(`unknown chord ${name}`);
  return { grond: toonhoogte(ground), tonen: AKKOORDEN[kind] };
}

/** The nearest note of a pitch at or above another. */
const vanaf = (low, show) => low + ((((show - low) % 12) + 12) % 12);

/** One sign as notes (MIDI numbers). */
function tonenVan(draw, timbre, ak, piece) {
  if (timbre.wijs) {
    const [, graad, height] = /^(\d+)([',]*)$/.exec(draw);
    const ladder = LADDERS[piece.ladder];
    const g = Number(graad) - 1;
    const octaaf = [...height].reduce((s, c) => s + (c === "'" ? 1 : -1), Math.floor(g / 7));
    const ground = vanaf(timbre.noot - 4, toonhoogte(piece.toon));
    return [ground + ladder[g % 7] + 12 * octaaf];
  }
  const ground = vanaf(timbre.noot, ak.grond);
  // Every chord stays near the last one: its notes fold into the same octave.
  if (draw === 'x') return ak.tonen.map((t) => vanaf(timbre.noot, ak.grond + t));
  const k = Number(draw);
  // 1 3 5 are the chord's first three notes, 6 its root above; 2 and 4 are a fifth and an octave.
  if (k === 2) return [ground + 7];
  if (k === 4) return [ground + 12];
  const nr = { 1: 0, 3: 1, 5: 2, 6: 3, 7: 4, 8: 5 }[k];
  const three = ak.tonen.length > 2 ? ak.tonen.slice(0, 3) : [...ak.tonen, 12];
  return [ground + three[nr % 3] + 12 * Math.floor(nr / 3)];
}

const deelVan = (piece, name) => {
  const part = piece.delen[name];
  return part.als ? { ...deelVan(piece, part.als), ...part } : part;
};

const tekens = (size) => (size.includes(' ') ? size.trim().split(/\s+/) : [...size]);

/** Reads a piece: per voice its notes, per drum its hits, in seconds. */
function lees(piece) {
  const tel = 60 / piece.tempo;
  const notes = {};
  const slagen = {};
  let size = 0;
  const time = (m, place) => {
    const zestien = place * 16;
    const schuif = piece.swing && Math.round(zestien) % 2 ? (piece.swing * tel) / 4 : 0;
    return (m * 4 + place * 4) * tel + schuif;
  };
  for (const [name, sizes] of piece.vorm) {
    const part = deelVan(piece, name);
    const row = part.akkoorden.split(' ').map(akkoord);
    for (const [stem, patroon] of Object.entries(part)) {
      if (stem === 'akkoorden' || stem === 'als') continue;
      const list = [patroon].flat();
      const trom = TROM[stem];
      if (!trom && !piece.stemmen[stem]) throw new Error(`unknown voice ${stem}`);
      let last = [];
      for (let m = 0; m < sizes; m++) {
        const t = tekens(list[m % list.length]);
        if (t.length !== 16) throw new Error(`${name} ${stem} bar ${m}: ${t.length} signs`);
        t.forEach((draw, i) => {
          const begin = time(size + m, i / 16);
          const klem = i % 4 === 0 ? 1 : i % 2 === 0 ? 0.9 : 0.8;
          if (draw === '.') last = [];
          else if (draw === '-') for (const n of last) n.duur += tel / 4;
          else if (trom) {
            const hard = { x: 1, o: 0.45, r: 0.5 }[draw];
            (slagen[stem] ??= []).push([begin, hard]);
            if (draw === 'r') slagen[stem].push([begin + tel / 8, hard * 0.8]);
          } else {
            const van = last[0]?.hz;
            last = tonenVan(draw, piece.stemmen[stem], row[m % row.length], piece).map((note) => ({
              t: begin,
              hz: 440 * 2 ** ((note - 69) / 12),
              van,
              duur: (tel / 4) * 0.92,
              kracht: klem,
            }));
            (notes[stem] ??= []).push(...last);
          }
        });
      }
    }
    size += sizes;
  }
  return { noten: notes, slagen, duur: size * 4 * tel, tel };
}

/** Sends a part through an amplifier that can't take it. */
function versterkt([L, R], k) {
  return [L, R].map((v) => {
    const front = biquad('high', 120, 0.7, RATE);
    const cabinet = [
      biquad('peak', 900, 0.8, RATE, 3),
      biquad('peak', 2600, 1, RATE, 5),
      biquad('low', 4300, 0.8, RATE),
      biquad('low', 5200, 0.7, RATE),
    ];
    return closed(v, (x) => cabinet.reduce((y, f) => f(y), Math.tanh(front(x) * k)), 2);
  });
}

function mix(slot, piece) {
  const { noten: notes, slagen, duur, tel } = lees(piece);
  const n = Math.round(duur * RATE);
  const empty = () => [new Float32Array(n), new Float32Array(n)];
  const [dry, room, galmpjes] = [empty(), empty(), empty()];
  const wijk = ruimte(
    (slagen.kick ?? []).map(([t]) => t),
    n,
    Math.min(0.26, tel * 0.6),
  );
  const add = ([L, R], db, { pan = 0, duik = 0, galm: g = 0, echo: e = 0 }) => {
    const s = 10 ** ((db - luidheid([L, R])) / 20);
    const l = s * Math.min(1, 1 - pan);
    const r = s * Math.min(1, 1 + pan);
    for (let i = 0; i < n; i++) {
      const ample = 1 - duik * wijk[i];
      const a = L[i] * l * ample;
      const b = R[i] * r * ample;
      dry[0][i] += a;
      dry[1][i] += b;
      room[0][i] += a * g;
      room[1][i] += b * g;
      galmpjes[0][i] += a * e;
      galmpjes[1][i] += b * e;
    }
  };
  let seed = 1;
  for (const [stem, list] of Object.entries(notes)) {
    const k = piece.stemmen[stem];
    const timbre = { ...k, golf: vormen[k.wave ?? 'zaag'] };
    let sound = speel(timbre, list, n, 31 * seed++);
    if (k.gitaar) sound = versterkt(sound, k.gitaar);
    add(sound, k.db, k);
  }
  for (const [trom, list] of Object.entries(slagen)) {
    const [db, pan, g] = TROM[trom];
    const chance = rng(7 * seed++);
    const v = new Float32Array(n);
    const sounds = [0, 1, 2].map(() => DRUMS[trom](chance));
    for (const [i, [t, hard]] of list.entries()) leg(v, sounds[i % 3], t, hard);
    add([v, v], db, { pan, galm: g });
  }
  const [kl, kr] = galm(...room);
  const [el, er] = echo(...galmpjes, tel * 0.75);
  const bijna = [0, 1].map((side) => {
    const hp = biquad('high', 32, 0.7, RATE);
    const air = biquad('peak', 9500, 0.7, RATE, 3);
    const wet = [kl, kr][side];
    const far = [el, er][side];
    return closed(dry[side], (x, i) => air(hp(x + wet[i] * 1.3 + far[i] * 0.8)), 2);
  });
  gelijk(...bijna);
  console.log(slot, `${duur.toFixed(1)} s`);
  return { kanalen: bijna, duur };
}

/** Integrated loudness of a file (LUFS). */
function lufs(pad) {
  const out = execFileSync('sh', [
    '-c',
    `ffmpeg -hide_banner -nostats -i "${pad}" -af ebur128 -f null - 2>&1`,
  ]).toString();
  return Number(/I:\s+(-?[\d.]+) LUFS\s+Threshold/.exec(out.slice(out.lastIndexOf('Summary')))[1]);
}

function pack(slot, { kanalen, duur }) {
  const wav = join(tmpdir(), `${slot}.wav`);
  let strength = 0.5;
  let done = kanalen;
  // The limiter takes a little away, so the second try comes out right.
  for (let keer = 0; keer < 3; keer++) {
    done = kanalen.map((v) => v.map((x) => x * strength));
    const height = begrens(...done, TOP);
    writeWav(
      wav,
      done.map((v) => withLeadIn(v, RATE)),
      RATE,
    );
    const now = lufs(wav);
    if (keer === 2)
      console.log(`  ${now} LUFS, limiter at most ${(20 * Math.log10(1 - height)).toFixed(1)} dB`);
    else strength *= 10 ** ((DOEL - now) / 20);
  }
  mkdirSync(OUT, { recursive: true });
  const mp3 = join(OUT, `${slot}.mp3`);
  const options = ['-c:a', 'libmp3lame', '-b:a', DICHTHEID, '-abr', '1', '-joint_stereo', '1'];
  execFileSync('ffmpeg', ['-v', 'error', '-y', '-i', wav, ...options, '-map_metadata', '-1', mp3]);
  if (!process.argv.includes('--wav')) rmSync(wav);
  const lengtes = JSON.parse(readFileSync(LENGTES, 'utf8'));
  lengtes[slot] = Math.round(duur * RATE) / RATE;
  const pieces = Object.fromEntries(
    Object.keys(STUKKEN).flatMap((s) => (lengtes[s] ? [[s, lengtes[s]]] : [])),
  );
  writeFileSync(LENGTES, `${JSON.stringify(pieces, null, 2)}\n`);
}

const gevraagd = process.argv.slice(2).filter((a) => !a.startsWith('--'));
for (const [slot, stuk] of Object.entries(STUKKEN))
  if (gevraagd.length === 0 || gevraagd.includes(slot)) pack(slot, mix(slot, stuk));
