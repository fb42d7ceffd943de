/** The race levels. */
import type { LevelId } from '../core/base/settings';

export interface RaceLevel {
  /** shown as it is, in every language */
  naam: string;
  /** added to the skill of every opponent */
  skill: number;
  /** factors on the opponents' grip, braking and top speed */
  grip: number;
  rem: number;
  top: number;
  /** factor on what the car website pays for a race; the game's own tokens: career/reward.ts */
  credits: number;
}

/** The race levels, easiest first; they open in this order. */
export const NIVEAUS: Readonly<Record<LevelId, RaceLevel>> = {
  easy: { naam: 'Easy', skill: -0.08, grip: 0.76, rem: 0.52, top: 0.85, credits: 0.6 },
  medium: { naam: 'Medium', skill: 0, grip: 0.92, rem: 0.8, top: 0.95, credits: 1 },
  hard: { naam: 'Hard', skill: 0.02, grip: 1.0, rem: 0.95, top: 0.99, credits: 1.3 },
  prof: { naam: 'Prof', skill: 0.035, grip: 1.05, rem: 1.06, top: 1.015, credits: 1.6 },
  extreme: { naam: 'Extreme', skill: 0.05, grip: 1.1, rem: 1.18, top: 1.04, credits: 2 },
};
