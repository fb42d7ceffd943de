/**
 * What the light theme leaves to the ground: greener grass and darker, neutral asphalt, to go with the
 * photographed ground, and the meadows and the air of circuits that have their own.
 */
import { hex2rgb3, type Vec3 } from '../../core/base/math';
import { ownValue } from '../../core/base/storage';
import type { CircuitDef, Theme } from '../model/types';

/** By theme: both colours of the grass, and that of the road. */
const GROUND: Readonly<Record<string, { grass?: [string, string]; road: string }>> = {
  dag: { grass: ['#56902f', '#47802a'], road: '#4f5358' },
  alpen: { grass: ['#508f34', '#40792c'], road: '#4e5257' },
  avond: { grass: ['#5f8f30', '#4d7d2a'], road: '#504e52' },
  mexico: { road: '#5b5853' },
  zand: { road: '#5c5b56' },
};

/** Both colours of the grass, and how far one sees in the haze between the trees (m). */
interface Country {
  grass: readonly [string, string];
  haze?: readonly [near: number, far: number];
}

/** By circuit: a mown park, moss under firs, fresh spring green, straw on the uplands, an airfield. */
const COUNTRIES: Readonly<Record<string, Country>> = {
  'gp-monza': { grass: ['#86b03a', '#729c32'] },
  'gp-spa': { grass: ['#3f7842', '#306538'], haze: [70, 900] },
  'gp-suzuka': { grass: ['#72b84a', '#5da33e'] },
  'gp-nurburgring': { grass: ['#959c48', '#828c40'] },
  'gp-silverstone': { grass: ['#8aa347', '#78963e'] },
};

/** The light of a circuit: that of its theme, over its own country. */
export function countryLight({ id }: Pick<CircuitDef, 'id'>, theme: Theme): Theme {
  const country = ownValue(COUNTRIES, id);
  if (!country) return theme;
  const [light, dark] = country.grass;
  const [fogNear, fogFar] = country.haze ?? [theme.fogNear, theme.fogFar];
  return { ...theme, grass: [hex2rgb3(light), hex2rgb3(dark)], fogNear, fogFar };
}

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
