// Makes the engine loops, the squeal of the tyres and the crash in public/geluid.
//   node assets/engines.mjs
import { runnerImport } from 'vite';
import { biquad, meng, metAanloop, piek, rms, rng, rond, schrijfWav } from './sound-tools.mjs';

const { FAM_RPM, lusDuur } = (await runnerImport('./src/sound/enginedata.ts')).module;

const RATE = 24000;
const MAP = 'public/geluid';
/** How loud an engine's loop is (root mean square): it leaves room for the music. */
const LUID = 0.19;

/**
 * An engine is its cylinders' pulses, sent through two exhausts. `orde` tells per firing which
 * exhaust it goes to: an uneven row gives a V8 its burble.
 */
const MOTOREN = {
  v8: { orde: 'LRRLRLLR', pijp: [1.9, 2.25], klank: [110, 330, 900], grom: 1, scherp: 0.45 },
  zwaar: { orde: 'LRRLRLLR', pijp: [2.6, 3.1], klank: [75, 210, 620], grom: 1.3, scherp: 0.3 },
  v10: { orde: 'LRLRLRLRLR', pijp: [1.0, 1.08], klank: [260, 820, 2300], grom: 0.5, scherp: 0.9 },
  v12: {
    orde: 'LRLRLRLRLRLR',
    pijp: [1.15, 1.2],
    klank: [220, 700, 1900],
    grom: 0.45,
    scherp: 0.7,
  },
  i4: { orde: 'LLLL', pijp: [1.5, 1.5], klank: [160, 480, 1500], grom: 0.8, scherp: 0.7 },
  i6: { orde: 'LLLLLL', pijp: [1.4, 1.4], klank: [180, 560, 1700], grom: 0.6, scherp: 0.6 },
  f1: { orde: 'LRLRLR', pijp: [0.62, 0.66], klank: [420, 1300, 3400], grom: 0.4, scherp: 1.2 },
};

/** One pipe: the pulses run up and down in it and leave a little each time. */
function pijp(lus, meter, terug) {
  const delay = Math.max(2, Math.round(((2 * meter) / 500) * RATE));
  const lijn = new Float32Array(delay);
  const demp = biquad('low', 4200, 0.6, RATE);
  let p = 0;
  return rond(
    lus,
    (x) => {
      const echo = demp(lijn[p]);
      const y = x - terug * echo;
      lijn[p] = y;
      p = (p + 1) % delay;
      return y;
    },
    4,
  );
}

function motorLus(fam, rpm, zaad) {
  const m = MOTOREN[fam];
  const cil = m.orde.length;
  const duur = lusDuur(rpm);
  const n = Math.round(duur * RATE);
  const cycli = Math.round(rpm / 120);
  const toeval = rng(zaad);
  const eigen = Array.from({ length: cil }, () => [
    1 + (toeval() - 0.5) * 0.34 * m.grom,
    (toeval() - 0.5) * 0.05 * m.grom,
  ]);
  const uitlaat = { L: new Float32Array(n), R: new Float32Array(n) };
  const inlaat = new Float32Array(n);
  // A pulse lasts a fixed part of a turn, but never less than the gas needs.
  const cyclus = n / cycli;
  const breed = Math.max(0.00028 * RATE, cyclus * 0.022 * (1.25 - 0.35 * m.scherp));
  for (let c = 0; c < cycli; c++)
    for (let j = 0; j < cil; j++) {
      const [kracht, later] = eigen[j];
      const t0 = (c + (j + later + (toeval() - 0.5) * 0.03 * m.grom) / cil) * cyclus;
      const a = kracht * (1 + (toeval() - 0.5) * 0.16);
      const doel = uitlaat[m.orde[j]];
      const eind = Math.ceil(breed * 9);
      for (let i = 0; i < eind; i++) {
        const plek = Math.floor(t0) + i;
        const x = Math.max(0, plek - t0) / breed;
        // The valve opens: a steep rise, a slower fall, and a pull behind it.
        const open = Math.min(1, x / 0.45);
        const druk =
          open * open * Math.exp(0.45 - Math.max(x, 0.45)) - 0.2 * x * Math.exp(-0.5 * x);
        const k = ((plek % n) + n) % n;
        doel[k] += a * druk * (1 + (toeval() - 0.5) * 0.3);
        inlaat[k] += a * Math.exp(-x * 0.35) * (toeval() - 0.5);
      }
    }
  const L = pijp(uitlaat.L, m.pijp[0], 0.58);
  const R = m.orde.includes('R') ? pijp(uitlaat.R, m.pijp[1], 0.58) : L;
  const [laag, midden, hoog] = m.klank;
  const filters = [
    biquad('high', 38, 0.7, RATE),
    biquad('peak', laag, 1.1, RATE, 7),
    biquad('peak', midden, 1.3, RATE, 5),
    biquad('peak', hoog, 1.2, RATE, 4 + 4 * m.scherp),
    biquad('low', 5200 + 3500 * m.scherp, 0.6, RATE),
  ];
  const lucht = biquad('band', midden * 2.6, 0.5, RATE);
  let vorig = 0;
  // Radiation from the open end: the steeper the wave, the louder.
  let klank = rond(L, (x, i) => {
    const druk = x + (R === L ? x : R[i]);
    const steil = druk - vorig;
    vorig = druk;
    const y = druk * 0.3 + steil * (1.6 + m.scherp) + lucht(inlaat[i]) * 0.3;
    return filters.reduce((z, f) => f(z), y);
  });
  // A loaded exhaust isn't polite: it clips softly, and lopsided.
  const sterk = (1 + 0.4 * m.scherp) / rms(klank);
  klank = klank.map((x) => Math.tanh(x * sterk + 0.25));
  return rond(klank, biquad('high', 35, 0.7, RATE));
}

/** Brings loops to one loudness, and none above the top. */
function opSterkte(lus, doel) {
  const s = Math.min(doel / rms(lus), 0.97 / piek(lus));
  return lus.map((x) => x * s);
}

/** Rubber that sticks and slips: a few wavering whistles with their overtones, in a rush of scrubbing. */
function banden() {
  const n = Math.round(2.4 * RATE);
  const toeval = rng(77);
  const uit = new Float32Array(n);
  const ruis = Float32Array.from({ length: n }, () => toeval() * 2 - 1);
  for (const [hz, sterkte, zwaai] of [
    [745, 0.8, 26],
    [862, 1, 34],
    [1013, 0.55, 40],
  ]) {
    // Slow wandering that comes back to where it began.
    const golven = [1, 2, 3, 5, 7, 11].map((k) => [
      k,
      toeval() * 6.28,
      (toeval() + 0.3) / k ** 0.6,
    ]);
    const dwaal = (i, d) =>
      golven.reduce((s, [k, fase, a]) => s + a * Math.sin((2 * Math.PI * k * i) / n + fase + d), 0);
    let fase = 0;
    const hoeken = new Float64Array(n);
    for (let i = 0; i < n; i++) {
      fase += (hz + zwaai * dwaal(i, 0)) / RATE;
      hoeken[i] = fase;
    }
    const rest = Math.round(fase) / fase;
    for (let i = 0; i < n; i++) {
      const h = 2 * Math.PI * hoeken[i] * rest;
      const hees = 0.75 + 0.25 * dwaal(i, 2);
      uit[i] +=
        sterkte *
        hees *
        (Math.sin(h) + 0.5 * Math.sin(2 * h) + 0.32 * Math.sin(3 * h) + 0.16 * Math.sin(4 * h)) *
        (0.8 + 0.5 * ruis[(i * 3) % n]);
    }
  }
  const schuur = biquad('band', 1500, 0.7, RATE);
  const top = biquad('low', 5200, 0.7, RATE);
  return rond(uit, (x, i) => top(x * 0.4 + schuur(ruis[i]) * 1.1));
}

/** Sheet metal that folds, glass that falls. */
function klap() {
  const n = Math.round(1.1 * RATE);
  const toeval = rng(5);
  const uit = new Float32Array(n);
  const blik = biquad('band', 1400, 0.5, RATE);
  for (let i = 0; i < n; i++) {
    const t = i / RATE;
    uit[i] = blik(toeval() * 2 - 1) * 2.4 * Math.exp(-t * 17) * Math.min(1, t * 2000);
  }
  // Panels ring at frequencies that have nothing to do with each other.
  for (let k = 0; k < 26; k++) {
    const hz = meng(170, 3600, toeval() ** 1.7);
    const t0 = toeval() ** 2 * 0.16;
    const a = (0.5 * (0.4 + toeval())) / (1 + hz / 900);
    const uitsterf = 9 + hz / 130 + toeval() * 8;
    for (let i = Math.floor(t0 * RATE); i < n; i++) {
      const t = i / RATE - t0;
      uit[i] += a * Math.exp(-t * uitsterf) * Math.sin(2 * Math.PI * hz * t * (1 - 0.05 * t));
    }
  }
  // Splinters, ever fewer.
  for (let k = 0; k < 34; k++) {
    const t0 = 0.08 + toeval() ** 1.6 * 0.85;
    const hz = 2600 + toeval() * 5200;
    const a = 0.2 * (1 - t0) * toeval();
    for (let i = 0; i < RATE * 0.05; i++) {
      const plek = Math.floor(t0 * RATE) + i;
      if (plek < n)
        uit[plek] += a * Math.exp(-i / (RATE * 0.009)) * Math.sin((2 * Math.PI * hz * i) / RATE);
    }
  }
  return uit.map((x, i) => Math.tanh(x * 1.5) * Math.min(1, (n - i) / (0.1 * RATE)));
}

for (const [f, fam] of Object.keys(FAM_RPM).entries())
  FAM_RPM[fam].forEach((rpm, i) => {
    const lus = opSterkte(motorLus(fam, rpm, 100 * f + i + 1), LUID);
    schrijfWav(`${MAP}/motor/${fam}-${i}.wav`, [metAanloop(lus, RATE)], RATE);
    console.log(fam, rpm, 'rms', rms(lus).toFixed(3), 'peak', piek(lus).toFixed(2));
  });

// One engine for all until a car's own has been loaded: whole cycles in 2.4 s.
const algemeen = motorLus('v8', 2400, 9);
const driemaal = Float32Array.from(
  { length: Math.round(2.4 * RATE) },
  (_, i) => algemeen[i % algemeen.length],
);
schrijfWav(`${MAP}/motor.wav`, [metAanloop(opSterkte(driemaal, LUID), RATE)], RATE);
schrijfWav(`${MAP}/banden.wav`, [metAanloop(opSterkte(banden(), 0.25), RATE)], RATE);
schrijfWav(`${MAP}/klap.wav`, [opSterkte(klap(), 0.25)], RATE);
