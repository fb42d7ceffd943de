// The instruments and the effects of the game's music. Everything works on loops: what rings past
// the end sounds on at the beginning.
import { biquad, meng, piek, rng, rond } from './sound-tools.mjs';

export const RATE = 32000;
const TAU = 2 * Math.PI;

/** A sawtooth without the harmonics that would fold back; fase 0..1, stap is the phase per sample. */
function zaag(fase, stap) {
  let v = 2 * fase - 1;
  if (fase < stap) {
    const t = fase / stap;
    v -= 2 * t - t * t - 1;
  } else if (fase > 1 - stap) {
    const t = (fase - 1) / stap;
    v -= t * t + 2 * t + 1;
  }
  return v;
}

const blok = (fase, stap, puls) => (zaag(fase, stap) - zaag((fase + 1 - puls) % 1, stap)) * 0.8;

/** A resonant low-pass whose frequency may move freely; g = tan(pi f / rate). */
function laagdoor() {
  let a = 0;
  let b = 0;
  return (x, g, k) => {
    const v = (a + g * (x - b)) / (1 + g * (g + k));
    const uit = b + g * v;
    a = 2 * v - a;
    b = 2 * uit - b;
    return uit;
  };
}

/**
 * A note of waves through a filter. Times in s, `open` is the filter's rest (Hz), `slag` how many
 * octaves it opens at the attack, `val` how fast that fades.
 */
function golfNoot(k, { hz, van, duur, kracht }, toeval) {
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
    los = 0.08,
    tril = 0,
    ruw = 0,
    glij = 0,
  } = k;
  const n = Math.ceil((duur + los * 4) * RATE);
  const uit = new Float32Array(n);
  const fasen = Array.from({ length: stemmen }, () => toeval());
  const stem = fasen.map((_, i) =>
    stemmen === 1 ? 1 : 2 ** ((cent * ((2 * i) / (stemmen - 1) - 1) + (toeval() - 0.5) * 3) / 1200),
  );
  const filter = laagdoor();
  // The one in the middle leads: the others make it wide, not vague.
  const midden = stemmen % 2 && stemmen > 1 ? (stemmen - 1) / 2 : -1;
  const sterkte = kracht / Math.sqrt(stemmen + (midden < 0 ? 0 : 3));
  let subFase = 0;
  let g = 0;
  for (let i = 0; i < n; i++) {
    const t = i / RATE;
    let f = hz;
    if (glij && van) f = hz * (van / hz) ** Math.exp(-t / glij);
    if (tril) f *= 1 + tril * Math.min(1, Math.max(0, t - 0.15) * 4) * Math.sin(TAU * 5.4 * t);
    const stap = f / RATE;
    if (i % 16 === 0) {
      const kleur = open * (0.6 + 0.4 * kracht) * 2 ** (slag * Math.exp(-t / val));
      g = Math.tan((Math.PI * Math.min(kleur, RATE * 0.42)) / RATE);
    }
    let x = 0;
    for (let s = 0; s < stemmen; s++) {
      const d = stap * stem[s];
      fasen[s] = (fasen[s] + d) % 1;
      x += golf(fasen[s], d, puls) * (s === midden ? 2 : 1);
    }
    subFase = (subFase + stap / 2) % 1;
    x = filter(x * sterkte + sub * kracht * Math.sin(TAU * subFase), g, 2 - 1.7 * scherp * 0.6);
    if (ruw) x = Math.tanh(x * (1 + ruw));
    const aan = Math.min(1, t / op) * (houd + (1 - houd) * Math.exp(-Math.max(0, t - op) / af));
    uit[i] = x * aan * (t > duur ? Math.exp(-(t - duur) / los) : 1);
  }
  return uit;
}

/** A note of one sine that bends another: bells and electric pianos. */
function belNoot(k, { hz, duur, kracht }, toeval) {
  const { maal = 3.5, diep = 2, val = 0.3, af = 0.9, los = 0.25, warm = 0 } = k;
  const n = Math.ceil((duur + los * 4) * RATE);
  const begin = toeval();
  const vals = 1 + (toeval() - 0.5) * 0.002;
  return Float32Array.from({ length: n }, (_, i) => {
    const t = i / RATE;
    const buig = diep * kracht * Math.exp(-t / val) * Math.sin(TAU * hz * maal * t);
    const x =
      Math.sin(TAU * (hz * vals * t + begin) + buig) +
      warm * Math.sin(TAU * hz * t + 0.4 * Math.sin(TAU * hz * t));
    const uit =
      Math.min(1, t / 0.002) * Math.exp(-t / af) * (t > duur ? Math.exp(-(t - duur) / los) : 1);
    return x * kracht * uit;
  });
}

/** A plucked string: a burst of noise that runs round and loses its edge. */
function snaarNoot(k, { hz, duur, kracht }, toeval) {
  const { demp = 0.5, los = 0.12 } = k;
  const n = Math.ceil((duur + los * 4) * RATE);
  const zacht = 0.5 * demp + 0.2;
  const lengte = RATE / hz - zacht;
  const heel = Math.max(2, Math.floor(lengte));
  const rest = lengte - heel;
  const lijn = Float32Array.from({ length: heel + 1 }, () => (toeval() * 2 - 1) * kracht);
  let p = 0;
  let vorig = 0;
  return Float32Array.from({ length: n }, (_, i) => {
    const volgende = (p + 1) % lijn.length;
    const y = meng(lijn[volgende], lijn[p], rest);
    const terug = meng(y, vorig, zacht) * 0.9965;
    vorig = y;
    lijn[p] = terug;
    p = volgende;
    const t = i / RATE;
    return y * (t > duur ? Math.exp(-(t - duur) / los) : 1);
  });
}

const SOORTEN = { golf: golfNoot, bel: belNoot, snaar: snaarNoot };

export const vormen = { zaag, blok };

// ---- drums: each is one short sound ----

const slag = (duur, f) =>
  Float32Array.from({ length: Math.round(duur * RATE) }, (_, i) => f(i / RATE));

const ruisDoor =
  (toeval, ...filters) =>
  () =>
    filters.reduce((x, f) => f(x), toeval() * 2 - 1);

const trommel = (van, naar, zak, af, klik = 0) => {
  let fase = 0;
  return slag(af * 5, (t) => {
    fase += (naar + (van - naar) * Math.exp(-t / zak)) / RATE;
    return Math.tanh(1.6 * Math.sin(TAU * fase) * Math.exp(-t / af)) + klik * Math.exp(-t / 0.0015);
  });
};

export const DRUMS = {
  kick: () => trommel(210, 47, 0.022, 0.13, 0.35),
  dof: () => trommel(120, 44, 0.03, 0.16, 0.08),
  tomh: () => trommel(230, 130, 0.05, 0.12),
  toml: () => trommel(150, 82, 0.06, 0.16),
  snare(toeval) {
    const ruis = ruisDoor(
      toeval,
      biquad('high', 900, 0.7, RATE),
      biquad('peak', 3200, 0.8, RATE, 5),
    );
    return slag(
      0.4,
      (t) =>
        0.75 * Math.sin(TAU * (182 * t + 3.2 * (1 - Math.exp(-t / 0.02)))) * Math.exp(-t / 0.06) +
        0.6 * ruis() * (Math.exp(-t / 0.075) + 0.25 * Math.exp(-t / 0.2)),
    );
  },
  clap(toeval) {
    const ruis = ruisDoor(toeval, biquad('band', 1500, 0.9, RATE), biquad('high', 600, 0.7, RATE));
    return slag(0.35, (t) => {
      const tik = t < 0.03 ? Math.exp(-(t % 0.01) / 0.004) : Math.exp(-(t - 0.03) / 0.07);
      return 2.4 * ruis() * tik;
    });
  },
  hat(toeval) {
    const ruis = ruisDoor(toeval, biquad('high', 7500, 0.8, RATE), biquad('high', 6500, 0.7, RATE));
    return slag(0.12, (t) => ruis() * Math.exp(-t / 0.018));
  },
  open(toeval) {
    const ruis = ruisDoor(toeval, biquad('high', 6800, 0.8, RATE), biquad('high', 6000, 0.7, RATE));
    return slag(0.45, (t) => ruis() * Math.exp(-t / 0.09));
  },
  bekken(toeval) {
    const ruis = ruisDoor(
      toeval,
      biquad('high', 3800, 0.6, RATE),
      biquad('peak', 6200, 1, RATE, 5),
    );
    return slag(2.4, (t) => ruis() * Math.exp(-t / 0.55) * Math.min(1, t * 900));
  },
  shaker(toeval) {
    const ruis = ruisDoor(toeval, biquad('band', 6200, 1.2, RATE));
    return slag(0.12, (t) => 2 * ruis() * Math.min(1, t / 0.018) * Math.exp(-t / 0.025));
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
  opbouw(toeval) {
    const f = laagdoor();
    return slag(3.4, (t) => {
      const x = toeval() * 2 - 1;
      const laag = f(x, Math.tan((Math.PI * (500 + 2600 * t)) / RATE), 0.9);
      return (x * 0.2 + laag) * (t / 3.4) ** 2 * Math.min(1, (3.4 - t) * 60);
    });
  },
};

// ---- the mix ----

/** Lays a sound into a loop from a moment on. */
export function leg(lus, klank, t, sterkte) {
  const n = lus.length;
  let p = ((Math.round(t * RATE) % n) + n) % n;
  for (let i = 0; i < klank.length; i++) {
    lus[p] += klank[i] * sterkte;
    if (++p === n) p = 0;
  }
}

/** Plays the notes of one part in stereo; `breed` 0..1 lets the sides differ. */
export function speel(klank, noten, n, zaad) {
  const maak = SOORTEN[klank.soort ?? 'golf'];
  const toeval = rng(zaad);
  const L = new Float32Array(n);
  const R = new Float32Array(n);
  for (const noot of noten) {
    const a = maak(klank, noot, toeval);
    leg(L, a, noot.t, 1);
    leg(R, klank.breed ? maak(klank, noot, toeval) : a, noot.t, 1);
  }
  return [L, R];
}

/** Loudness of a part while it plays, weighed about as an ear does (dB). */
export function luidheid([L, R]) {
  const weeg = (v) => {
    const f = [biquad('high', 60, 0.5, RATE), biquad('peak', 4000, 0.5, RATE, 4)];
    return rond(v, (x) => f[1](f[0](x)), 1);
  };
  const [a, b] = [weeg(L), weeg(R)];
  const blok = Math.round(0.4 * RATE);
  const som = [];
  for (let i = 0; i + blok <= a.length; i += blok) {
    let s = 0;
    for (let j = i; j < i + blok; j++) s += a[j] ** 2 + b[j] ** 2;
    som.push(s / blok / 2);
  }
  // A voice that rests most of the time is as loud as when it plays.
  const hard = som.filter((x) => x > Math.max(...som) / 20);
  return 10 * Math.log10(hard.reduce((x, y) => x + y, 1e-12) / Math.max(1, hard.length));
}

/** A room of combs and all-passes. */
export function galm(inL, inR, tijd = 0.82, demp = 0.35) {
  const kant = (bron, extra) => {
    const schaal = RATE / 44100;
    const kammen = [1116, 1188, 1277, 1356, 1422, 1491].map((d) => ({
      l: new Float32Array(Math.round((d + extra) * schaal)),
      p: 0,
      f: 0,
    }));
    const door = [556, 441, 341].map((d) => ({
      l: new Float32Array(Math.round((d + extra) * schaal)),
      p: 0,
    }));
    const hp = biquad('high', 280, 0.6, RATE);
    return rond(
      bron,
      (x0) => {
        const x = hp(x0);
        let y = 0;
        for (const k of kammen) {
          const uit = k.l[k.p];
          k.f = meng(uit, k.f, demp);
          k.l[k.p] = x + k.f * tijd;
          k.p = (k.p + 1) % k.l.length;
          y += uit;
        }
        y /= 6;
        for (const d of door) {
          const uit = d.l[d.p];
          d.l[d.p] = y + uit * 0.5;
          d.p = (d.p + 1) % d.l.length;
          y = uit - y * 0.5;
        }
        return y;
      },
      2,
    );
  };
  return [kant(inL, 0), kant(inR, 23)];
}

/** Echoes that jump from side to side. */
export function echo(inL, inR, tijd, terug = 0.42) {
  const n = inL.length;
  const d = Math.round(tijd * RATE);
  const L = new Float32Array(n);
  const R = new Float32Array(n);
  const fl = biquad('low', 3200, 0.6, RATE);
  const fr = biquad('low', 3200, 0.6, RATE);
  for (let ronde = 0; ronde < 2; ronde++)
    for (let i = 0; i < n; i++) {
      const j = (i - d + n) % n;
      L[i] = fl(inL[j] + inR[j] * 0.5 + R[j] * terug);
      R[i] = fr(L[j] * terug + inR[j] * 0.3);
    }
  return [L, R];
}

/** How far the rest makes room for the bass drum, 0..1 for each sample. */
export function ruimte(slagen, n, duur) {
  const uit = new Float32Array(n);
  const m = Math.round(duur * RATE);
  for (const t of slagen) {
    const begin = Math.round(t * RATE);
    for (let i = 0; i < m; i++) {
      const x = i / m;
      const k = (begin + i) % n;
      uit[k] = Math.max(uit[k], Math.min(1, i / 60) * (1 - x * x * (3 - 2 * x)));
    }
  }
  return uit;
}

/** Lifts the quiet parts half way, slowly: a break must still be heard over an engine. */
export function gelijk(L, R) {
  const n = L.length;
  let e = 0;
  const traag = 1 - Math.exp(-1 / (1.1 * RATE));
  // Once forward and once back, so that the lift comes neither early nor late.
  const volg = (bron) => rond(bron, (x) => (e += (x - e) * traag), 2);
  const heen = volg(L.map((x, i) => x * x + R[i] * R[i]));
  const kracht = volg(heen.reverse()).reverse();
  const hard = kracht.reduce((m, x) => Math.max(m, x), 0) * 0.7;
  for (let i = 0; i < n; i++) {
    const lift = Math.min(2.6, Math.max(1, (hard / kracht[i]) ** 0.27));
    L[i] *= lift;
    R[i] *= lift;
  }
}

/** Holds the peaks under `top` with a short look ahead, without touching the rest. */
export function begrens(L, R, top) {
  const n = L.length;
  const w = Math.round(0.004 * RATE);
  const nodig = Float32Array.from({ length: n }, (_, i) =>
    Math.min(1, top / Math.max(1e-6, Math.abs(L[i]), Math.abs(R[i]))),
  );
  const minst = Float32Array.from({ length: n }, (_, i) => {
    let m = 1;
    for (let j = 0; j <= w; j++) m = Math.min(m, nodig[(i + j) % n]);
    return m;
  });
  let g = 1;
  const los = 1 - Math.exp(-1 / (0.09 * RATE));
  const vat = 1 - Math.exp(-1 / (0.0009 * RATE));
  const sterkte = rond(
    minst,
    (m) => {
      g += (m - g) * (m < g ? vat : los);
      return g;
    },
    2,
  );
  for (const v of [L, R])
    for (let i = 0; i < n; i++) v[i] = Math.max(-top, Math.min(top, v[i] * sterkte[i]));
  return piek(sterkte.map((s) => 1 - s));
}
