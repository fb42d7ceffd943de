import { filter, type Mixer, mixer, versterker } from './mixer';

/** Beats per minute, root (MIDI note) and one chord per bar (semitones above the root). */
interface Stijl {
  tempo: number;
  grond: number;
  akkoorden: readonly (readonly [number, number, number])[];
}

const MUZIEK: Record<string, Stijl> = {
  dag: {
    tempo: 126,
    grond: 57,
    akkoorden: [
      [0, 4, 7],
      [7, 11, 14],
      [9, 12, 16],
      [5, 9, 12],
    ],
  },
  avond: {
    tempo: 112,
    grond: 54,
    akkoorden: [
      [9, 12, 16],
      [5, 9, 12],
      [0, 4, 7],
      [7, 11, 14],
    ],
  },
  zand: {
    tempo: 122,
    grond: 50,
    akkoorden: [
      [0, 3, 7],
      [-2, 2, 5],
      [-4, 0, 3],
      [-5, -1, 2],
    ],
  },
  alpen: {
    tempo: 128,
    grond: 52,
    akkoorden: [
      [0, 3, 7],
      [-4, 0, 3],
      [3, 7, 10],
      [-2, 2, 5],
    ],
  },
  nacht: {
    tempo: 118,
    grond: 57,
    akkoorden: [
      [0, 3, 7],
      [-4, 0, 3],
      [3, 7, 10],
      [-2, 2, 5],
    ],
  },
};

/** Steps are placed this far ahead (s), looked after every so often (ms). */
const VOORUIT = 0.12;
const ELKE = 25;
const ARPEGGIO = [0, 1, 2, 1, 0, 2, 1, 2];

const nootFreq = (n: number): number => 440 * 2 ** ((n - 69) / 12);

/** The music that plays when a race's own track can't be had. */
interface Speelt {
  stijl: Stijl;
  stap: number;
  volgende: number;
  echo: DelayNode;
  klok: ReturnType<typeof setInterval>;
}
let speelt: Speelt | null = null;

function ruisSlag(
  m: Mixer,
  t: number,
  soort: BiquadFilterType,
  hz: number,
  sterkte: number,
  duur: number,
): void {
  const s = m.ctx.createBufferSource();
  const g = versterker(m, sterkte);
  s.buffer = m.ruisBuf;
  g.gain.setValueAtTime(sterkte, t);
  g.gain.exponentialRampToValueAtTime(0.001, t + duur);
  s.connect(filter(m, soort, hz))
    .connect(g)
    .connect(m.muziekBus);
  s.start(t, Math.random() * 1.5);
  s.stop(t + duur + 0.02);
}

interface Noot {
  noot: number;
  golf: OscillatorType;
  duur: number;
  sterkte: number;
  hz: number;
  aanzet?: number;
}

function synth(m: Mixer, t: number, n: Noot, doel: AudioNode): void {
  const aanzet = n.aanzet ?? 0.008;
  const o = m.ctx.createOscillator();
  const g = versterker(m, 0.0001);
  o.type = n.golf;
  o.frequency.value = nootFreq(n.noot);
  g.gain.setValueAtTime(0.0001, t);
  g.gain.linearRampToValueAtTime(n.sterkte, t + aanzet);
  g.gain.setTargetAtTime(0.0001, t + Math.max(aanzet, 0.6 * n.duur), 0.25 * n.duur);
  o.connect(filter(m, 'lowpass', n.hz))
    .connect(g)
    .connect(doel);
  o.start(t);
  o.stop(t + n.duur + 0.3);
}

function trom(m: Mixer, t: number): void {
  const o = m.ctx.createOscillator();
  const g = versterker(m, 0.9);
  o.frequency.setValueAtTime(150, t);
  o.frequency.exponentialRampToValueAtTime(42, t + 0.12);
  g.gain.setValueAtTime(0.9, t);
  g.gain.exponentialRampToValueAtTime(0.001, t + 0.3);
  o.connect(g).connect(m.muziekBus);
  o.start(t);
  o.stop(t + 0.32);
}

/** One sixteenth, d seconds long. */
function stap(m: Mixer, { stijl, stap: n, echo }: Speelt, t: number, d: number): void {
  const maat = Math.floor(n / 16);
  const p = n % 16;
  const akkoord = stijl.akkoorden[maat];
  const r = stijl.grond;
  if (p % 4 === 0) trom(m, t);
  if (p === 4 || p === 12) ruisSlag(m, t, 'bandpass', 1600, 0.35, 0.16);
  if (p % 4 === 2) ruisSlag(m, t, 'highpass', 8000, 0.16, 0.05);
  if (p % 2 === 1) ruisSlag(m, t, 'highpass', 9000, 0.05, 0.03);
  else {
    const noot = r - 24 + akkoord[0] + (p % 4 === 2 ? 12 : 0);
    synth(m, t, { noot, golf: 'sawtooth', duur: 1.8 * d, sterkte: 0.22, hz: 700 }, m.muziekBus);
  }
  if (p === 0)
    for (const a of akkoord) {
      const vlak: Noot = {
        noot: r + a,
        golf: 'sawtooth',
        duur: 15.5 * d,
        sterkte: 0.045,
        hz: 1400,
      };
      synth(m, t, { ...vlak, aanzet: 0.4 }, m.muziekBus);
    }
  const hoog = p >= 8 && maat % 2 === 1 ? 12 : 0;
  const noot = r + 12 + akkoord[ARPEGGIO[p % 8]] + hoog;
  const tik: Noot = { noot, golf: 'square', duur: 0.9 * d, sterkte: 0.03, hz: 2600 };
  synth(m, t, tik, echo);
  synth(m, t, { ...tik, sterkte: 0.035 }, m.muziekBus);
}

/** Plays four bars round and round in the style of a light. */
export function startMuziek(thema: string): void {
  stopMuziek();
  const m = mixer;
  if (!m) return;
  const stijl = MUZIEK[thema] ?? MUZIEK.dag;
  const tel = 60 / stijl.tempo;
  const echo = m.ctx.createDelay(1);
  echo.delayTime.value = 0.75 * tel;
  const terug = versterker(m, 0.3);
  echo.connect(terug).connect(echo);
  echo.connect(versterker(m, 0.35)).connect(m.muziekBus);
  const s: Speelt = {
    stijl,
    stap: 0,
    volgende: m.ctx.currentTime + 0.1,
    echo,
    klok: setInterval(() => {
      // After a long sleep of the page it goes on from now, and doesn't catch up.
      s.volgende = Math.max(s.volgende, m.ctx.currentTime);
      while (s.volgende < m.ctx.currentTime + VOORUIT) {
        stap(m, s, s.volgende, tel / 4);
        s.volgende += tel / 4;
        s.stap = (s.stap + 1) % 64;
      }
    }, ELKE),
  };
  speelt = s;
}

export function stopMuziek(): void {
  if (speelt) clearInterval(speelt.klok);
  speelt = null;
}
