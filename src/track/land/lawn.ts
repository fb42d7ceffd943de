/**
 * What the light theme leaves to the ground: greener grass and darker, neutral asphalt, to go with the
 * photographed ground.
 */
import { hex2rgb3, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import type { Theme } from '../model/types';

/** By theme: both colours of the grass, and that of the road. */
const GROUND: Readonly<Record<string, { grass?: [string, string]; road: string }>> = {
  dag: { grass: ['#56902f', '#47802a'], road: '#4f5358' },
  alpen: { grass: ['#508f34', '#40792c'], road: '#4e5257' },
  avond: { grass: ['#5f8f30', '#4d7d2a'], road: '#504e52' },
  mexico: { road: '#5b5853' },
  zand: { road: '#5c5b56' },
};

/** Layer around themeFor. */
export const greenerGround =
  (inner: (name: string) => Theme) =>
  (name: string): Theme => {
    const theme = inner(name);
    const ground = ownValue(GROUND, name);
    if (!ground) return theme;
    const grass = ground.grass?.map(hex2rgb3) as [Vec3, Vec3] | undefined;
    return { ...theme, grass: grass ?? theme.grass, road: hex2rgb3(ground.road) };
  };

/** What noise and pictures leave of the light of a meadow, on the levels that have them. */
const MEADOW: Vec3 = [0.72, 0.67, 0.68];

/** The plain ground of "laag" has grass as deep as that of the other levels. Sand stays as it is. */
export function plainGrass(theme: Theme): Theme {
  if (kwaliteit() !== 'laag') return theme;
  const deep = ([r, g, b]: Vec3): Vec3 =>
    g > r && g > 1.3 * b ? [r * MEADOW[0], g * MEADOW[1], b * MEADOW[2]] : [r, g, b];
  const [first, second] = theme.grass;
  return { ...theme, grass: [deep(first), deep(second)] };
}
