// The instruments and the effects of the game's music. Everything works on loops: what rings past
// the end sounds on at the beginning.
import { biquad, closed, mix, peak, rng } from './sound-tools.mjs';

export const RATE = 32000;
const TAU = 2 * Math.PI;

/** A sawtooth without the harmonics that would fold back; fase 0..1, stap is the phase per sample. */
function zaag(phase, step) {
  let v = 2 * phase - 1;
  if (phase < step) {
    const t = phase / step;
    v -= 2 * t - t * t - 1;
  } else if (phase > 1 - step) {
    const t = (phase - 1) / step;
    v -= t * t + 2 * t + 1;
  }
  return v;
}

const blok = (phase, step, pulse) =>
  (zaag(phase, step) - zaag((phase + 1 - pulse) % 1, step)) * 0.8;

/** A resonant low-pass whose frequency may move freely; g = tan(pi f / rate). */
function laagdoor() {
  let a = 0;
  let b = 0;
  return (x, g, k) => {
    const v = (a + g * (x - b)) / (1 + g * (g + k));
    const out = b + g * v;
    a = 2 * v - a;
    b = 2 * out - b;
    return out;
  };
}

/**
 * A note of waves through a filter. Times in s, `open` is the filter's rest (Hz), `slag` how many
 * octaves it opens at the attack, `val` how fast that fades.
 */
function golfNoot(k, { hz, van, duur, kracht }, chance) {
  const {
    stemmen = 1,
    cent = 12,
    golf = zaag,
    puls = 0.5,
    sub = 0,
    open = 2000,
    slag = 0,
    val = 0.2,
    scherp = 0.9,
    op = 0.005,
    af = 0.3,
    houd = 0.7,
    los: loose = 0.08,
    tril: tremble = 0,
    ruw = 0,
    glij = 0,
  } = k;
  const n = Math.ceil((duur + loose * 4) * RATE);
  const out = new Float32Array(n);
  const fasen = Array.from({ length: stemmen }, () => chance());
  const stem = fasen.map((_, i) =>
    stemmen === 1 ? 1 : 2 ** ((cent * ((2 * i) / (stemmen - 1) - 1) + (chance() - 0.5) * 3) / 1200),
  );
  const filter = laagdoor();
  // The one in the middle leads: the others make it wide, not vague.
  const middle = stemmen % 2 && stemmen > 1 ? (stemmen - 1) / 2 : -1;
  const strength = kracht / Math.sqrt(stemmen + (middle < 0 ? 0 : 3));
  let subFase = 0;
  let g = 0;
  for (let i = 0; i < n; i++) {
    const t = i / RATE;
    let f = hz;
    if (glij && van) f = hz * (van / hz) ** Math.exp(-t / glij);
    if (tremble)
      f *= 1 + tremble * Math.min(1, Math.max(0, t - 0.15) * 4) * Math.sin(TAU * 5.4 * t);
    const step = f / RATE;
    if (i % 16 === 0) {
      const colour = open * (0.6 + 0.4 * kracht) * 2 ** (slag * Math.exp(-t / val));
      g = Math.tan((Math.PI * Math.min(colour, RATE * 0.42)) / RATE);
    }
    let x = 0;
    for (let s = 0; s < stemmen; s++) {
      const d = step * stem[s];
      fasen[s] = (fasen[s] + d) % 1;
      x += golf(fasen[s], d, puls) * (s === middle ? 2 : 1);
    }
    subFase = (subFase + step / 2) % 1;
    x = filter(x * strength + sub * kracht * Math.sin(TAU * subFase), g, 2 - 1.7 * scherp * 0.6);
    if (ruw) x = Math.tanh(x * (1 + ruw));
    const on = Math.min(1, t / op) * (houd + (1 - houd) * Math.exp(-Math.max(0, t - op) / af));
    out[i] = x * on * (t > duur ? Math.exp(-(t - duur) / loose) : 1);
  }
  return out;
}

/** A note of one sine that bends another: bells and electric pianos. */
function belNoot(k, { hz, duur, kracht }, chance) {
  const { maal: times = 3.5, diep = 2, val = 0.3, af = 0.9, los: loose = 0.25, warm = 0 } = k;
  const n = Math.ceil((duur + loose * 4) * RATE);
  const begin = chance();
  const vals = 1 + (chance() - 0.5) * 0.002;
  return Float32Array.from({ length: n }, (_, i) => {
    const t = i / RATE;
    const bend = diep * kracht * Math.exp(-t / val) * Math.sin(TAU * hz * times * t);
    const x =
      Math.sin(TAU * (hz * vals * t + begin) + bend) +
      warm * Math.sin(TAU * hz * t + 0.4 * Math.sin(TAU * hz * t));
    const out =
      Math.min(1, t / 0.002) * Math.exp(-t / af) * (t > duur ? Math.exp(-(t - duur) / loose) : 1);
    return x * kracht * out;
  });
}

/** A plucked string: a burst of noise that runs round and loses its edge. */
function snaarNoot(k, { hz, duur, kracht }, chance) {
  const { demp: damp = 0.5, los: loose = 0.12 } = k;
  const n = Math.ceil((duur + loose * 4) * RATE);
  const soft = 0.5 * damp + 0.2;
  const lengte = RATE / hz - soft;
  const whole = Math.max(2, Math.floor(lengte));
  const rest = lengte - whole;
  const line = Float32Array.from({ length: whole + 1 }, () => (chance() * 2 - 1) * kracht);
  let p = 0;
  let previous = 0;
  return Float32Array.from({ length: n }, (_, i) => {
    const next = (p + 1) % line.length;
    const y = mix(line[next], line[p], rest);
    const back = mix(y, previous, soft) * 0.9965;
    previous = y;
    line[p] = back;
    p = next;
    const t = i / RATE;
    return y * (t > duur ? Math.exp(-(t - duur) / loose) : 1);
  });
}

const SOORTEN = { golf: golfNoot, bel: belNoot, snaar: snaarNoot };

export const vormen = { zaag, blok };

// ---- drums: each is one short sound ----

const slag = (duration, f) =>
  Float32Array.from({ length: Math.round(duration * RATE) }, (_, i) => f(i / RATE));

const ruisDoor =
  (chance, ...filters) =>
  () =>
    filters.reduce((x, f) => f(x), chance() * 2 - 1);

const trommel = (from, to, sag, offset, onClick = 0) => {
  let phase = 0;
  return slag(offset * 5, (t) => {
    phase += (to + (from - to) * Math.exp(-t / sag)) / RATE;
    return (
      Math.tanh(1.6 * Math.sin(TAU * phase) * Math.exp(-t / offset)) +
      onClick * Math.exp(-t / 0.0015)
    );
  });
};

export const DRUMS = {
  kick: () => trommel(210, 47, 0.022, 0.13, 0.35),
  dof: () => trommel(120, 44, 0.03, 0.16, 0.08),
  tomh: () => trommel(230, 130, 0.05, 0.12),
  toml: () => trommel(150, 82, 0.06, 0.16),
  snare(chance) {
    const noise = ruisDoor(
      chance,
      biquad('high', 900, 0.7, RATE),
      biquad('peak', 3200, 0.8, RATE, 5),
    );
    return slag(
      0.4,
      (t) =>
        0.75 * Math.sin(TAU * (182 * t + 3.2 * (1 - Math.exp(-t / 0.02)))) * Math.exp(-t / 0.06) +
        0.6 * noise() * (Math.exp(-t / 0.075) + 0.25 * Math.exp(-t / 0.2)),
    );
  },
  clap(chance) {
    const noise = ruisDoor(chance, biquad('band', 1500, 0.9, RATE), biquad('high', 600, 0.7, RATE));
    return slag(0.35, (t) => {
      const tik = t < 0.03 ? Math.exp(-(t % 0.01) / 0.004) : Math.exp(-(t - 0.03) / 0.07);
      return 2.4 * noise() * tik;
    });
  },
  hat(chance) {
    const noise = ruisDoor(
      chance,
      biquad('high', 7500, 0.8, RATE),
      biquad('high', 6500, 0.7, RATE),
    );
    return slag(0.12, (t) => noise() * Math.exp(-t / 0.018));
  },
  open(chance) {
    const noise = ruisDoor(
      chance,
      biquad('high', 6800, 0.8, RATE),
      biquad('high', 6000, 0.7, RATE),
    );
    return slag(0.45, (t) => noise() * Math.exp(-t / 0.09));
  },
  bekken(chance) {
    const noise = ruisDoor(
      chance,
      biquad('high', 3800, 0.6, RATE),
      biquad('peak', 6200, 1, RATE, 5),
    );
    return slag(2.4, (t) => noise() * Math.exp(-t / 0.55) * Math.min(1, t * 900));
  },
  shaker(chance) {
    const noise = ruisDoor(chance, biquad('band', 6200, 1.2, RATE));
    return slag(0.12, (t) => 2 * noise() * Math.min(1, t / 0.018) * Math.exp(-t / 0.025));
  },
  /** hand drum: the edge rings, the middle thuds */
  rand: () =>
    slag(
      0.25,
      (t) =>
        Math.sin(TAU * 420 * t) * Math.exp(-t / 0.045) +
        0.4 * Math.sin(TAU * 1130 * t) * Math.exp(-t / 0.015),
    ),
  hand: () => trommel(150, 92, 0.03, 0.1, 0.1),
  hout: () => slag(0.1, (t) => Math.sin(TAU * 1650 * t) * Math.exp(-t / 0.012)),
  /** noise that rises toward the next part */
  opbouw(chance) {
    const f = laagdoor();
    return slag(3.4, (t) => {
      const x = chance() * 2 - 1;
      const low = f(x, Math.tan((Math.PI * (500 + 2600 * t)) / RATE), 0.9);
      return (x * 0.2 + low) * (t / 3.4) ** 2 * Math.min(1, (3.4 - t) * 60);
    });
  },
};

// ---- the mix ----

/** Lays a sound into a loop from a moment on. */
export function leg(loop, timbre, t, strength) {
  const n = loop.length;
  let p = ((Math.round(t * RATE) % n) + n) % n;
  for (let i = 0; i < timbre.length; i++) {
    loop[p] += timbre[i] * strength;
    if (++p === n) p = 0;
  }
}

/** Plays the notes of one part in stereo; `breed` 0..1 lets the sides differ. */
export function speel(timbre, notes, n, seed) {
  const make = SOORTEN[timbre.soort ?? 'golf'];
  const chance = rng(seed);
  const L = new Float32Array(n);
  const R = new Float32Array(n);
  for (const note of notes) {
    const a = make(timbre, note, chance);
    leg(L, a, note.t, 1);
    leg(R, timbre.breed ? make(timbre, note, chance) : a, note.t, 1);
  }
  return [L, R];
}

/** Loudness of a part while it plays, weighed about as an ear does (dB). */
export function luidheid([L, R]) {
  const weeg = (v) => {
    const f = [biquad('high', 60, 0.5, RATE), biquad('peak', 4000, 0.5, RATE, 4)];
    return closed(v, (x) => f[1](f[0](x)), 1);
  };
  const [a, b] = [weeg(L), weeg(R)];
  const block = Math.round(0.4 * RATE);
  const sum = [];
  for (let i = 0; i + block <= a.length; i += block) {
    let s = 0;
    for (let j = i; j < i + block; j++) s += a[j] ** 2 + b[j] ** 2;
    sum.push(s / block / 2);
  }
  // A voice that rests most of the time is as loud as when it plays.
  const hard = sum.filter((x) => x > Math.max(...sum) / 20);
  return 10 * Math.log10(hard.reduce((x, y) => x + y, 1e-12) / Math.max(1, hard.length));
}

/** A room of combs and all-passes. */
export function galm(inL, inR, time = 0.82, damp = 0.35) {
  const side = (source, extra) => {
    const scale = RATE / 44100;
    const kammen = [1116, 1188, 1277, 1356, 1422, 1491].map((d) => ({
      l: new Float32Array(Math.round((d + extra) * scale)),
      p: 0,
      f: 0,
    }));
    const door = [556, 441, 341].map((d) => ({
      l: new Float32Array(Math.round((d + extra) * scale)),
      p: 0,
    }));
    const hp = biquad('high', 280, 0.6, RATE);
    return closed(
      source,
      (x0) => {
        const x = hp(x0);
        let y = 0;
        for (const k of kammen) {
          const out = k.l[k.p];
          k.f = mix(out, k.f, damp);
          k.l[k.p] = x + k.f * time;
          k.p = (k.p + 1) % k.l.length;
          y += out;
        }
        y /= 6;
        for (const d of door) {
          const out = d.l[d.p];
          d.l[d.p] = y + out * 0.5;
          d.p = (d.p + 1) % d.l.length;
          y = out - y * 0.5;
        }
        return y;
      },
      2,
    );
  };
  return [side(inL, 0), side(inR, 23)];
}

/** Echoes that jump from side to side. */
export function echo(inL, inR, time, back = 0.42) {
  const n = inL.length;
  const d = Math.round(time * RATE);
  const L = new Float32Array(n);
  const R = new Float32Array(n);
  const fl = biquad('low', 3200, 0.6, RATE);
  const fr = biquad('low', 3200, 0.6, RATE);
  for (let ronde = 0; ronde < 2; ronde++)
    for (let i = 0; i < n; i++) {
      const j = (i - d + n) % n;
      L[i] = fl(inL[j] + inR[j] * 0.5 + R[j] * back);
      R[i] = fr(L[j] * back + inR[j] * 0.3);
    }
  return [L, R];
}

/** How far the rest makes room for the bass drum, 0..1 for each sample. */
export function ruimte(slagen, n, duration) {
  const out = new Float32Array(n);
  const m = Math.round(duration * RATE);
  for (const t of slagen) {
    const begin = Math.round(t * RATE);
    for (let i = 0; i < m; i++) {
      const x = i / m;
      const k = (begin + i) % n;
      out[k] = Math.max(out[k], Math.min(1, i / 60) * (1 - x * x * (3 - 2 * x)));
    }
  }
  return out;
}

/** Lifts the quiet parts half way, slowly: a break must still be heard over an engine. */
export function gelijk(L, R) {
  const n = L.length;
  let e = 0;
  const traag = 1 - Math.exp(-1 / (1.1 * RATE));
  // Once forward and once back, so that the lift comes neither early nor late.
  const follow = (source) => closed(source, (x) => (e += (x - e) * traag), 2);
  const heen = follow(L.map((x, i) => x * x + R[i] * R[i]));
  const force = follow(heen.reverse()).reverse();
  const hard = force.reduce((m, x) => Math.max(m, x), 0) * 0.7;
  for (let i = 0; i < n; i++) {
    const lift = Math.min(2.6, Math.max(1, (hard / force[i]) ** 0.27));
    L[i] *= lift;
    R[i] *= lift;
  }
}

/** Holds the peaks under `top` with a short look ahead, without touching the rest. */
export function begrens(L, R, top) {
  const n = L.length;
  const w = Math.round(0.004 * RATE);
  const needed = Float32Array.from({ length: n }, (_, i) =>
    Math.min(1, top / Math.max(1e-6, Math.abs(L[i]), Math.abs(R[i]))),
  );
  const minst = Float32Array.from({ length: n }, (_, i) => {
    let m = 1;
    for (let j = 0; j <= w; j++) m = Math.min(m, needed[(i + j) % n]);
    return m;
  });
  let g = 1;
  const loose = 1 - Math.exp(-1 / (0.09 * RATE));
  const vat = 1 - Math.exp(-1 / (0.0009 * RATE));
  const strength = closed(
    minst,
    (m) => {
      g += (m - g) * (m < g ? vat : loose);
      return g;
    },
    2,
  );
  for (const v of [L, R])
    for (let i = 0; i < n; i++) v[i] = Math.max(-top, Math.min(top, v[i] * strength[i]));
  return peak(strength.map((s) => 1 - s));
}
