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
import { biquad, metAanloop, rng, rond, schrijfWav } from './sound-tools.mjs';

const WORTEL = join(import.meta.dirname, '..');
const UIT = join(WORTEL, 'public/geluid/muziek');
const LENGTES = join(WORTEL, 'src/data/musicloops.json');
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

const toonhoogte = (naam) => {
  const kruis = naam[1] === '#' ? 1 : naam[1] === 'b' ? -1 : 0;
  return (TONEN[naam[0]] + kruis + 12) % 12;
};

function akkoord(naam) {
  const [, grond, soort] = /^([A-G][#b]?)(.*)$/.exec(naam);
  if (!AKKOORDEN[soort]) throw new Error(`unknown chord ${naam}`);
  return { grond: toonhoogte(grond), tonen: AKKOORDEN[soort] };
}

/** The nearest note of a pitch at or above another. */
const vanaf = (laag, toon) => laag + ((((toon - laag) % 12) + 12) % 12);

/** One sign as notes (MIDI numbers). */
function tonenVan(teken, klank, ak, stuk) {
  if (klank.wijs) {
    const [, graad, hoog] = /^(\d+)([',]*)$/.exec(teken);
    const ladder = LADDERS[stuk.ladder];
    const g = Number(graad) - 1;
    const octaaf = [...hoog].reduce((s, c) => s + (c === "'" ? 1 : -1), Math.floor(g / 7));
    const grond = vanaf(klank.noot - 4, toonhoogte(stuk.toon));
    return [grond + ladder[g % 7] + 12 * octaaf];
  }
  const grond = vanaf(klank.noot, ak.grond);
  // Every chord stays near the last one: its notes fold into the same octave.
  if (teken === 'x') return ak.tonen.map((t) => vanaf(klank.noot, ak.grond + t));
  const k = Number(teken);
  // 1 3 5 are the chord's first three notes, 6 its root above; 2 and 4 are a fifth and an octave.
  if (k === 2) return [grond + 7];
  if (k === 4) return [grond + 12];
  const nr = { 1: 0, 3: 1, 5: 2, 6: 3, 7: 4, 8: 5 }[k];
  const drie = ak.tonen.length > 2 ? ak.tonen.slice(0, 3) : [...ak.tonen, 12];
  return [grond + drie[nr % 3] + 12 * Math.floor(nr / 3)];
}

const deelVan = (stuk, naam) => {
  const deel = stuk.delen[naam];
  return deel.als ? { ...deelVan(stuk, deel.als), ...deel } : deel;
};

const tekens = (maat) => (maat.includes(' ') ? maat.trim().split(/\s+/) : [...maat]);

/** Reads a piece: per voice its notes, per drum its hits, in seconds. */
function lees(stuk) {
  const tel = 60 / stuk.tempo;
  const noten = {};
  const slagen = {};
  let maat = 0;
  const tijd = (m, plek) => {
    const zestien = plek * 16;
    const schuif = stuk.swing && Math.round(zestien) % 2 ? (stuk.swing * tel) / 4 : 0;
    return (m * 4 + plek * 4) * tel + schuif;
  };
  for (const [naam, maten] of stuk.vorm) {
    const deel = deelVan(stuk, naam);
    const rij = deel.akkoorden.split(' ').map(akkoord);
    for (const [stem, patroon] of Object.entries(deel)) {
      if (stem === 'akkoorden' || stem === 'als') continue;
      const lijst = [patroon].flat();
      const trom = TROM[stem];
      if (!trom && !stuk.stemmen[stem]) throw new Error(`unknown voice ${stem}`);
      let laatste = [];
      for (let m = 0; m < maten; m++) {
        const t = tekens(lijst[m % lijst.length]);
        if (t.length !== 16) throw new Error(`${naam} ${stem} bar ${m}: ${t.length} signs`);
        t.forEach((teken, i) => {
          const begin = tijd(maat + m, i / 16);
          const klem = i % 4 === 0 ? 1 : i % 2 === 0 ? 0.9 : 0.8;
          if (teken === '.') laatste = [];
          else if (teken === '-') for (const n of laatste) n.duur += tel / 4;
          else if (trom) {
            const hard = { x: 1, o: 0.45, r: 0.5 }[teken];
            (slagen[stem] ??= []).push([begin, hard]);
            if (teken === 'r') slagen[stem].push([begin + tel / 8, hard * 0.8]);
          } else {
            const van = laatste[0]?.hz;
            laatste = tonenVan(teken, stuk.stemmen[stem], rij[m % rij.length], stuk).map(
              (noot) => ({
                t: begin,
                hz: 440 * 2 ** ((noot - 69) / 12),
                van,
                duur: (tel / 4) * 0.92,
                kracht: klem,
              }),
            );
            (noten[stem] ??= []).push(...laatste);
          }
        });
      }
    }
    maat += maten;
  }
  return { noten, slagen, duur: maat * 4 * tel, tel };
}

/** Sends a part through an amplifier that can't take it. */
function versterkt([L, R], k) {
  return [L, R].map((v) => {
    const voor = biquad('high', 120, 0.7, RATE);
    const kast = [
      biquad('peak', 900, 0.8, RATE, 3),
      biquad('peak', 2600, 1, RATE, 5),
      biquad('low', 4300, 0.8, RATE),
      biquad('low', 5200, 0.7, RATE),
    ];
    return rond(v, (x) => kast.reduce((y, f) => f(y), Math.tanh(voor(x) * k)), 2);
  });
}

function meng(slot, stuk) {
  const { noten, slagen, duur, tel } = lees(stuk);
  const n = Math.round(duur * RATE);
  const leeg = () => [new Float32Array(n), new Float32Array(n)];
  const [droog, kamer, galmpjes] = [leeg(), leeg(), leeg()];
  const wijk = ruimte(
    (slagen.kick ?? []).map(([t]) => t),
    n,
    Math.min(0.26, tel * 0.6),
  );
  const voeg = ([L, R], db, { pan = 0, duik = 0, galm: g = 0, echo: e = 0 }) => {
    const s = 10 ** ((db - luidheid([L, R])) / 20);
    const l = s * Math.min(1, 1 - pan);
    const r = s * Math.min(1, 1 + pan);
    for (let i = 0; i < n; i++) {
      const ruim = 1 - duik * wijk[i];
      const a = L[i] * l * ruim;
      const b = R[i] * r * ruim;
      droog[0][i] += a;
      droog[1][i] += b;
      kamer[0][i] += a * g;
      kamer[1][i] += b * g;
      galmpjes[0][i] += a * e;
      galmpjes[1][i] += b * e;
    }
  };
  let zaad = 1;
  for (const [stem, lijst] of Object.entries(noten)) {
    const k = stuk.stemmen[stem];
    const klank = { ...k, golf: vormen[k.golf ?? 'zaag'] };
    let geluid = speel(klank, lijst, n, 31 * zaad++);
    if (k.gitaar) geluid = versterkt(geluid, k.gitaar);
    voeg(geluid, k.db, k);
  }
  for (const [trom, lijst] of Object.entries(slagen)) {
    const [db, pan, g] = TROM[trom];
    const toeval = rng(7 * zaad++);
    const v = new Float32Array(n);
    const klanken = [0, 1, 2].map(() => DRUMS[trom](toeval));
    for (const [i, [t, hard]] of lijst.entries()) leg(v, klanken[i % 3], t, hard);
    voeg([v, v], db, { pan, galm: g });
  }
  const [kl, kr] = galm(...kamer);
  const [el, er] = echo(...galmpjes, tel * 0.75);
  const bijna = [0, 1].map((kant) => {
    const hp = biquad('high', 32, 0.7, RATE);
    const lucht = biquad('peak', 9500, 0.7, RATE, 3);
    const nat = [kl, kr][kant];
    const ver = [el, er][kant];
    return rond(droog[kant], (x, i) => lucht(hp(x + nat[i] * 1.3 + ver[i] * 0.8)), 2);
  });
  gelijk(...bijna);
  console.log(slot, `${duur.toFixed(1)} s`);
  return { kanalen: bijna, duur };
}

/** Integrated loudness of a file (LUFS). */
function lufs(pad) {
  const uit = execFileSync('sh', [
    '-c',
    `ffmpeg -hide_banner -nostats -i "${pad}" -af ebur128 -f null - 2>&1`,
  ]).toString();
  return Number(/I:\s+(-?[\d.]+) LUFS\s+Threshold/.exec(uit.slice(uit.lastIndexOf('Summary')))[1]);
}

function pak(slot, { kanalen, duur }) {
  const wav = join(tmpdir(), `${slot}.wav`);
  let sterkte = 0.5;
  let klaar = kanalen;
  // The limiter takes a little away, so the second try comes out right.
  for (let keer = 0; keer < 3; keer++) {
    klaar = kanalen.map((v) => v.map((x) => x * sterkte));
    const hoog = begrens(...klaar, TOP);
    schrijfWav(
      wav,
      klaar.map((v) => metAanloop(v, RATE)),
      RATE,
    );
    const nu = lufs(wav);
    if (keer === 2)
      console.log(`  ${nu} LUFS, limiter at most ${(20 * Math.log10(1 - hoog)).toFixed(1)} dB`);
    else sterkte *= 10 ** ((DOEL - nu) / 20);
  }
  mkdirSync(UIT, { recursive: true });
  const mp3 = join(UIT, `${slot}.mp3`);
  const keuzes = ['-c:a', 'libmp3lame', '-b:a', DICHTHEID, '-abr', '1', '-joint_stereo', '1'];
  execFileSync('ffmpeg', ['-v', 'error', '-y', '-i', wav, ...keuzes, '-map_metadata', '-1', mp3]);
  if (!process.argv.includes('--wav')) rmSync(wav);
  const lengtes = JSON.parse(readFileSync(LENGTES, 'utf8'));
  lengtes[slot] = Math.round(duur * RATE) / RATE;
  const op = Object.fromEntries(
    Object.keys(STUKKEN).flatMap((s) => (lengtes[s] ? [[s, lengtes[s]]] : [])),
  );
  writeFileSync(LENGTES, `${JSON.stringify(op, null, 2)}\n`);
}

const gevraagd = process.argv.slice(2).filter((a) => !a.startsWith('--'));
for (const [slot, stuk] of Object.entries(STUKKEN))
  if (gevraagd.length === 0 || gevraagd.includes(slot)) pak(slot, meng(slot, stuk));
