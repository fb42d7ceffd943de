// Makes the engine loops, the squeal of the tyres and the crash in public/geluid.
//   node assets/engines.mjs
import { runnerImport } from 'vite';
import { biquad, closed, mix, peak, rms, rng, withLeadIn, writeWav } from './sound-tools.mjs';

const { FAM_RPM, loopLength } = (await runnerImport('./src/sound/enginedata.ts')).module;

const RATE = 24000;
const FOLDER = 'public/geluid';
/** How loud an engine's loop is (root mean square): it leaves room for the music. */
const LOUDNESS = 0.19;

/**
 * An engine is its cylinders' pulses, sent through two exhausts. `orde` tells per firing which
 * exhaust it goes to: an uneven row gives a V8 its burble.
 */
const ENGINES = {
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
function pipe(loop, metres, back) {
  const delay = Math.max(2, Math.round(((2 * metres) / 500) * RATE));
  const line = new Float32Array(delay);
  const damp = biquad('low', 4200, 0.6, RATE);
  let p = 0;
  return closed(
    loop,
    (x) => {
      const echo = damp(line[p]);
      const y = x - back * echo;
      line[p] = y;
      p = (p + 1) % delay;
      return y;
    },
    4,
  );
}

function engineLoop(family, rpm, seed) {
  const m = ENGINES[family];
  const cil = m.orde.length;
  const duration = loopLength(rpm);
  const n = Math.round(duration * RATE);
  const cycles = Math.round(rpm / 120);
  const chance = rng(seed);
  const own = Array.from({ length: cil }, () => [
    1 + (chance() - 0.5) * 0.34 * m.grom,
    (chance() - 0.5) * 0.05 * m.grom,
  ]);
  const uitlaat = { L: new Float32Array(n), R: new Float32Array(n) };
  const intake = new Float32Array(n);
  // A pulse lasts a fixed part of a turn, but never less than the gas needs.
  const cycle = n / cycles;
  const width = Math.max(0.00028 * RATE, cycle * 0.022 * (1.25 - 0.35 * m.scherp));
  for (let c = 0; c < cycles; c++)
    for (let j = 0; j < cil; j++) {
      const [force, later] = own[j];
      const t0 = (c + (j + later + (chance() - 0.5) * 0.03 * m.grom) / cil) * cycle;
      const a = force * (1 + (chance() - 0.5) * 0.16);
      const target = uitlaat[m.orde[j]];
      const end = Math.ceil(width * 9);
      for (let i = 0; i < end; i++) {
        const place = Math.floor(t0) + i;
        const x = Math.max(0, place - t0) / width;
        // The valve opens: a steep rise, a slower fall, and a pull behind it.
        const open = Math.min(1, x / 0.45);
        const pressure =
          open * open * Math.exp(0.45 - Math.max(x, 0.45)) - 0.2 * x * Math.exp(-0.5 * x);
        const k = ((place % n) + n) % n;
        target[k] += a * pressure * (1 + (chance() - 0.5) * 0.3);
        intake[k] += a * Math.exp(-x * 0.35) * (chance() - 0.5);
      }
    }
  const L = pipe(uitlaat.L, m.pijp[0], 0.58);
  const R = m.orde.includes('R') ? pipe(uitlaat.R, m.pijp[1], 0.58) : L;
  const [low, middle, height] = m.klank;
  const filters = [
    biquad('high', 38, 0.7, RATE),
    biquad('peak', low, 1.1, RATE, 7),
    biquad('peak', middle, 1.3, RATE, 5),
    biquad('peak', height, 1.2, RATE, 4 + 4 * m.scherp),
    biquad('low', 5200 + 3500 * m.scherp, 0.6, RATE),
  ];
  const air = biquad('band', middle * 2.6, 0.5, RATE);
  let previous = 0;
  // Radiation from the open end: the steeper the wave, the louder.
  let timbre = closed(L, (x, i) => {
    const pressure = x + (R === L ? x : R[i]);
    const steep = pressure - previous;
    previous = pressure;
    const y = pressure * 0.3 + steep * (1.6 + m.scherp) + air(intake[i]) * 0.3;
    return filters.reduce((z, f) => f(z), y);
  });
  // A loaded exhaust isn't polite: it clips softly, and lopsided.
  const strong = (1 + 0.4 * m.scherp) / rms(timbre);
  timbre = timbre.map((x) => Math.tanh(x * strong + 0.25));
  return closed(timbre, biquad('high', 35, 0.7, RATE));
}

/** Brings loops to one loudness, and none above the top. */
function toLoudness(loop, target) {
  const s = Math.min(target / rms(loop), 0.97 / peak(loop));
  return loop.map((x) => x * s);
}

/** Rubber that sticks and slips: a few wavering whistles with their overtones, in a rush of scrubbing. */
function tyres() {
  const n = Math.round(2.4 * RATE);
  const chance = rng(77);
  const out = new Float32Array(n);
  const noise = Float32Array.from({ length: n }, () => chance() * 2 - 1);
  for (const [hz, strength, swing] of [
    [745, 0.8, 26],
    [862, 1, 34],
    [1013, 0.55, 40],
  ]) {
    // Slow wandering that comes back to where it began.
    const golven = [1, 2, 3, 5, 7, 11].map((k) => [
      k,
      chance() * 6.28,
      (chance() + 0.3) / k ** 0.6,
    ]);
    const wander = (i, d) =>
      golven.reduce(
        (s, [k, phase, a]) => s + a * Math.sin((2 * Math.PI * k * i) / n + phase + d),
        0,
      );
    let phase = 0;
    const corners = new Float64Array(n);
    for (let i = 0; i < n; i++) {
      phase += (hz + swing * wander(i, 0)) / RATE;
      corners[i] = phase;
    }
    const rest = Math.round(phase) / phase;
    for (let i = 0; i < n; i++) {
      const h = 2 * Math.PI * corners[i] * rest;
      const hees = 0.75 + 0.25 * wander(i, 2);
      out[i] +=
        strength *
        hees *
        (Math.sin(h) + 0.5 * Math.sin(2 * h) + 0.32 * Math.sin(3 * h) + 0.16 * Math.sin(4 * h)) *
        (0.8 + 0.5 * noise[(i * 3) % n]);
    }
  }
  const scrape = biquad('band', 1500, 0.7, RATE);
  const top = biquad('low', 5200, 0.7, RATE);
  return closed(out, (x, i) => top(x * 0.4 + scrape(noise[i]) * 1.1));
}

/** Sheet metal that folds, glass that falls. */
function hit() {
  const n = Math.round(1.1 * RATE);
  const chance = rng(5);
  const out = new Float32Array(n);
  const view = biquad('band', 1400, 0.5, RATE);
  for (let i = 0; i < n; i++) {
    const t = i / RATE;
    out[i] = view(chance() * 2 - 1) * 2.4 * Math.exp(-t * 17) * Math.min(1, t * 2000);
  }
  // Panels ring at frequencies that have nothing to do with each other.
  for (let k = 0; k < 26; k++) {
    const hz = mix(170, 3600, chance() ** 1.7);
    const t0 = chance() ** 2 * 0.16;
    const a = (0.5 * (0.4 + chance())) / (1 + hz / 900);
    const dieOut = 9 + hz / 130 + chance() * 8;
    for (let i = Math.floor(t0 * RATE); i < n; i++) {
      const t = i / RATE - t0;
      out[i] += a * Math.exp(-t * dieOut) * Math.sin(2 * Math.PI * hz * t * (1 - 0.05 * t));
    }
  }
  // Splinters, ever fewer.
  for (let k = 0; k < 34; k++) {
    const t0 = 0.08 + chance() ** 1.6 * 0.85;
    const hz = 2600 + chance() * 5200;
    const a = 0.2 * (1 - t0) * chance();
    for (let i = 0; i < RATE * 0.05; i++) {
      const place = Math.floor(t0 * RATE) + i;
      if (place < n)
        out[place] += a * Math.exp(-i / (RATE * 0.009)) * Math.sin((2 * Math.PI * hz * i) / RATE);
    }
  }
  return out.map((x, i) => Math.tanh(x * 1.5) * Math.min(1, (n - i) / (0.1 * RATE)));
}

for (const [f, family] of Object.keys(FAM_RPM).entries())
  FAM_RPM[family].forEach((rpm, i) => {
    const loop = toLoudness(engineLoop(family, rpm, 100 * f + i + 1), LOUDNESS);
    writeWav(`${FOLDER}/motor/${family}-${i}.wav`, [withLeadIn(loop, RATE)], RATE);
    console.log(family, rpm, 'rms', rms(loop).toFixed(3), 'peak', peak(loop).toFixed(2));
  });

// One engine for all until a car's own has been loaded: whole cycles in 2.4 s.
const common = engineLoop('v8', 2400, 9);
const threeTimes = Float32Array.from(
  { length: Math.round(2.4 * RATE) },
  (_, i) => common[i % common.length],
);
writeWav(`${FOLDER}/motor.wav`, [withLeadIn(toLoudness(threeTimes, LOUDNESS), RATE)], RATE);
writeWav(`${FOLDER}/banden.wav`, [withLeadIn(toLoudness(tyres(), 0.25), RATE)], RATE);
writeWav(`${FOLDER}/klap.wav`, [toLoudness(hit(), 0.25)], RATE);
