/** Sounds of the menus and of moments in a race. */
import { ownValue } from '../core/base/storage';
import { type NoiseSweep, type ShortTone, toon, veeg } from './effects';
import type { Mixer } from './mixer';

interface UiSound {
  tones?: readonly ShortTone[];
  noise?: NoiseSweep;
}

/** The same tone at several pitches, `step` s apart. */
const toneRow = (
  hz: readonly number[],
  na: number,
  step: number,
  duration: number,
  strength: number,
  wave: OscillatorType = 'triangle',
): ShortTone[] => hz.map((f, i) => [f, f, na + i * step, duration, strength, wave]);

const FANFARE: readonly ShortTone[] = [
  ...[392, 523, 659, 784].flatMap((f, i): ShortTone[] => [
    [f, f * 1.003, i * 0.12, 0.5, 0.06, 'sawtooth'],
    [f * 2, f * 2, i * 0.12, 0.4, 0.025, 'square'],
  ]),
  ...[523, 659, 784, 1047].flatMap((f): ShortTone[] => [
    [f, f * 1.002, 0.5, 1.4, 0.05, 'sawtooth'],
    [f * 1.005, f * 1.005, 0.5, 1.4, 0.04, 'triangle'],
  ]),
  [65, 40, 0.5, 1.2, 0.22],
  ...toneRow([2093, 2637, 3136, 4186], 0.6, 0.07, 0.4, 0.03),
];

/** Every sound of the menus and of moments in a race, by its kind. */
const SOUNDS: Record<string, UiSound> = {
  hover: { tones: [[2400, 2000, 0, 0.035, 0.025]] },
  klik: {
    tones: [
      [1300, 700, 0, 0.06, 0.08, 'triangle'],
      [180, 90, 0, 0.08, 0.08],
    ],
  },
  tab: { tones: [[900, 1400, 0, 0.09, 0.05, 'triangle']] },
  koop: {
    tones: [...toneRow([1568, 2093, 2637, 3136], 0, 0.06, 0.35, 0.07), [220, 110, 0, 0.25, 0.12]],
  },
  nee: {
    tones: [
      [220, 180, 0, 0.12, 0.09, 'square'],
      [165, 140, 0.12, 0.18, 0.09, 'square'],
    ],
  },
  toepassen: {
    noise: { soort: 'bandpass', hz: [5200, 1800, 0.25], sterkte: 0.18, duur: 0.28 },
    tones: [
      [140, 60, 0.02, 0.12, 0.2],
      [2600, 1800, 0.03, 0.05, 0.06, 'square'],
      ...toneRow([1568, 2093, 3136], 0.12, 0.05, 0.3, 0.05),
    ],
  },
  inhalen: {
    noise: {
      soort: 'bandpass',
      hz: [600, 4200, 0.35],
      q: 1.2,
      sterkte: 0.22,
      peak: 0.12,
      duur: 0.45,
    },
    tones: [
      [880, 880, 0.12, 0.18, 0.06, 'triangle'],
      [1320, 1320, 0.2, 0.25, 0.06, 'triangle'],
    ],
  },
  winnaar: { tones: FANFARE },
  perfect: {
    tones: [...toneRow([523, 659, 784, 1047], 0, 0.05, 0.3, 0.07), [110, 55, 0, 0.35, 0.16]],
  },
  laatste: {
    tones: [
      [440, 450, 0, 0.22, 0.09, 'sawtooth'],
      [587, 600, 0.24, 0.22, 0.09, 'sawtooth'],
      [880, 890, 0.48, 0.45, 0.09, 'sawtooth'],
      [55, 40, 0.48, 0.6, 0.18],
    ],
  },
  kies: {
    tones: [
      [660, 660, 0, 0.12, 0.06, 'triangle'],
      [990, 990, 0.07, 0.18, 0.06, 'triangle'],
    ],
  },
  kassa: {
    tones: [
      [2637, 2637, 0, 0.9, 0.08],
      [6328.8, 6328.8, 0, 0.5, 0.03],
      [3951, 3951, 0.08, 0.8, 0.06],
      [160, 90, 0.02, 0.15, 0.14, 'square'],
      [90, 50, 0.05, 0.25, 0.16],
      ...toneRow([3136, 3951, 4699, 5274], 0.25, 0.05, 0.3, 0.025),
    ],
  },
  motorbrul: {
    tones: [
      [70, 210, 0, 0.6, 0.12, 'sawtooth'],
      [140, 380, 0.02, 0.55, 0.06, 'square'],
      [55, 120, 0, 0.7, 0.14],
    ],
  },
  // Stunts: a boost pad, a hard landing, a run that counts.
  boost: {
    noise: {
      soort: 'bandpass',
      hz: [300, 3500, 0.5],
      q: 1.5,
      sterkte: 0.3,
      peak: 0.1,
      duur: 0.7,
    },
    tones: [[110, 330, 0, 0.45, 0.08, 'sawtooth']],
  },
  bots: {
    noise: { soort: 'lowpass', hz: [900, 300, 0.2], sterkte: 0.3, duur: 0.3 },
    tones: [[110, 42, 0, 0.28, 0.35]],
  },
  ok: { tones: toneRow([659, 880, 1319], 0, 0.06, 0.25, 0.06) },
  'it-rad': { tones: [[1200, 900, 0, 0.04, 0.04, 'square']] },
  'it-raket': { noise: { soort: 'bandpass', hz: [900, 3200, 0.5], sterkte: 0.28, duur: 0.55 } },
  'it-drop': { noise: { soort: 'bandpass', hz: [400, 150, 0.5], sterkte: 0.28, duur: 0.55 } },
  'it-boem': {
    noise: { soort: 'lowpass', hz: [1800, 120, 0.7], sterkte: 0.5, duur: 0.8 },
    tones: [[70, 30, 0, 0.6, 0.3]],
  },
  'it-schild': {
    tones: [
      [600, 1800, 0, 0.3, 0.07],
      [1200, 2400, 0.05, 0.3, 0.05, 'triangle'],
    ],
  },
  'it-ster': { tones: toneRow([523, 659, 784, 1047, 1319, 1568], 0, 0.04, 0.22, 0.06, 'square') },
  'it-stekels': {
    tones: [
      [2400, 900, 0, 0.08, 0.06, 'square'],
      [180, 90, 0, 0.12, 0.12, 'sawtooth'],
    ],
  },
  'it-krijg': { tones: toneRow([784, 1047, 1319], 0, 0.05, 0.18, 0.06) },
  'it-krijg-stekels': {
    tones: [
      [2400, 900, 0, 0.08, 0.07, 'square'],
      [2600, 1000, 0.1, 0.08, 0.07, 'square'],
      [2800, 1100, 0.2, 0.12, 0.07, 'square'],
      [160, 80, 0, 0.3, 0.12, 'sawtooth'],
    ],
  },
  'it-krijg-raket': {
    tones: [
      [300, 1800, 0, 0.45, 0.08, 'sawtooth'],
      [1500, 2200, 0.42, 0.2, 0.06, 'triangle'],
    ],
  },
  'it-krijg-koplopers': { tones: toneRow([880, 660, 880, 660], 0, 0.12, 0.11, 0.07, 'square') },
  'it-krijg-olie': {
    tones: [220, 180, 150].map((f, i): ShortTone => [f, f * 0.45, i * 0.09, 0.14, 0.12]),
  },
  'it-krijg-spijker': { tones: toneRow([3200, 2800, 3600, 3000, 3900], 0, 0.035, 0.12, 0.04) },
  'it-krijg-rook': { noise: { soort: 'lowpass', hz: [900, 200, 0.5], sterkte: 0.25, duur: 0.6 } },
  'it-krijg-schild': {
    tones: [
      [500, 1500, 0, 0.35, 0.07],
      [1000, 2600, 0.08, 0.35, 0.05, 'triangle'],
      [2000, 3000, 0.16, 0.3, 0.03],
    ],
  },
  'it-krijg-ster': {
    tones: toneRow([523, 659, 784, 1047, 784, 1047, 1319], 0, 0.07, 0.12, 0.06, 'square'),
  },
  'it-krijg-nitro': {
    tones: [
      [80, 420, 0, 0.6, 0.14, 'sawtooth'],
      [160, 700, 0.05, 0.55, 0.06, 'square'],
    ],
  },
  'it-krijg-mega': {
    tones: [
      [320, 55, 0, 0.5, 0.14],
      [160, 40, 0, 0.5, 0.08, 'square'],
      [90, 45, 0.35, 0.4, 0.16],
    ],
  },
};

/** One coin that falls: a bright ring with the partials of metal. */
function coinSound(na: number): ShortTone[] {
  const f = 1900 + Math.random() * 1100;
  const v = 0.035 + Math.random() * 0.02;
  return [
    [f, f, na, 0.45 + Math.random() * 0.3, v],
    [2.76 * f, 2.76 * f, na, 0.22, 0.55 * v],
    [5.4 * f, 5.4 * f, na, 0.09, 0.3 * v],
    [1.51 * f, 1.51 * f, na + 0.03, 0.3, 0.5 * v, 'triangle'],
    [5200, 3000, na, 0.012, 0.03, 'square'],
  ];
}

const MOST_COINS = 40;

/** A rain of coins. */
export function coinRain(count: number): ShortTone[] {
  const n = Math.min(MOST_COINS, Math.max(1, Math.round(count) || 1));
  const duration = Math.min(1.1, 0.07 * n);
  return Array.from({ length: n }, (_, i) =>
    coinSound(i === 0 ? 0 : Math.random() * duration),
  ).flat();
}

/** The sound of a kind; an unknown kind has none. */
function soundOf(kind: string, count: number): UiSound | undefined {
  if (kind === 'munten') return { tones: coinRain(count) };
  if (kind === 'it-tik')
    return { tones: [[1600 + Math.random() * 600, 900, 0, 0.04, 0.04, 'square']] };
  return ownValue(SOUNDS, kind) ?? (kind.startsWith('it-krijg-') ? SOUNDS['it-krijg'] : undefined);
}

export function playSound(m: Mixer, kind: string, count: number): void {
  const k = soundOf(kind, count);
  if (k?.noise) veeg(m, k.noise);
  for (const t of k?.tones ?? []) toon(m, t);
}
