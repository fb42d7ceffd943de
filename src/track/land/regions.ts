/**
 * The land of each grand prix: one light, one palette and one outline on the horizon, by which one
 * knows the circuit from anywhere on its lap.
 */
import { hex2rgb3, mixc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import type { Region } from '../../core/base/theme';
import { linear } from '../../core/picture/tone';
import { themeFor } from '../model/themes';
import type { CircuitDef, Theme } from '../model/types';

/** A paint as it looks on a screen. */
const c = (hex: string): Vec3 => linear(hex2rgb3(hex));
const RED = c('#b81414');
const WHITE = c('#f4f4f2');

interface Place extends Region {
  /** key of its own light in THEMES, where that isn't the circuit's theme */
  light?: string;
  /** both colours of the grass, and that of the road */
  grass?: readonly [string, string];
  road?: string;
  /** how far one sees in the haze between the trees (m) */
  haze?: readonly [near: number, far: number];
}

const REGIONS: Readonly<Record<string, Place>> = {
  // A royal park in the late sun, with the snow of the Alps behind it.
  'gp-monza': {
    light: 'park',
    grass: ['#86b03a', '#729c32'],
    mown: true,
    kerbs: [RED, WHITE, c('#0c8a43'), WHITE],
    rail: c('#3f6b45'),
    hills: [{ high: 0.3 }, { high: 1.15, alpine: true }],
    woods: [c('#3d5c2c'), c('#7d9146')],
  },
  // Dark firs on steep hills, and mist in every valley.
  'gp-spa': {
    light: 'mist',
    grass: ['#3f7842', '#306538'],
    road: '#44494f',
    haze: [90, 1600],
    kerbs: [RED, c('#f0c21c')],
    rail: c('#8b9298'),
    plants: { gras: [0.7, 0.85, 0.85], gras2: [0.7, 0.85, 0.85], varen: [0.75, 0.9, 0.9] },
    hills: [{ high: 1.5 }, { high: 1.3 }],
    woods: [c('#1a3630'), c('#2c4d3e')],
    mist: 120,
  },
  // Spring: fresh green hills, cherries, and a white mountain far off.
  'gp-suzuka': {
    light: 'spring',
    grass: ['#72b84a', '#5da33e'],
    road: '#575b62',
    kerbs: [c('#d8342a'), WHITE],
    rail: c('#e9e9e6'),
    patches: [{ colour: c('#e9a9c0'), from: 0.66, size: 60 }],
    hills: [{ high: 0.7 }, { high: 0.6 }],
    woods: [c('#3f7a34'), c('#86b852')],
    volcano: { way: 0, high: 1050, foot: 1750 },
  },
  // Bare uplands under driving clouds: straw, heather and gorse.
  'gp-nurburgring': {
    light: 'uplands',
    grass: ['#90a04c', '#7e8e42'],
    road: '#4a4a4e',
    kerbs: [c('#7d4a86'), WHITE],
    rail: c('#7a6a58'),
    patches: [
      { colour: c('#8c5c80'), from: 0.5, size: 85 },
      { colour: c('#d2b02c'), from: 0.64, size: 40 },
    ],
    plants: { gras: [1.5, 1.2, 0.75], gras2: [1.45, 1.15, 0.8], varen: [2, 0.75, 2.1] },
    hills: [{ high: 0.75 }, { high: 0.7 }],
    woods: [c('#6d5468'), c('#9a8f58')],
  },
  // Dunes in the colour of their fans.
  'gp-zandvoort': { kerbs: [c('#f07c1c'), WHITE], rail: c('#ee7a1e') },
  // An airfield in flat country.
  'gp-silverstone': {
    grass: ['#8aa347', '#78963e'],
    kerbs: [c('#1d3c8c'), WHITE],
    rail: c('#b9bdc4'),
    hills: [{ high: 0.22 }, { high: 0.25 }],
    woods: [c('#3d5030'), c('#76803c')],
  },
};

/** The sine of a sun's height up to which it hardly lights a level road. */
const LOW_SUN = 0.2;
/** From this star strength on it is night, which has lamps. */
const NIGHT = 0.8;

export const hasLowSun = ({ sunDir }: Pick<Theme, 'sunDir'>): boolean => sunDir[1] < LOW_SUN;

/**
 * On the levels whose paint and asphalt don't mirror the glow of the evening, the sky gives so much more
 * light then, with a share of the sun's colour.
 */
const GLOW = { strength: 1.9, sun: 0.3 } as const;

function eveningLight(theme: Theme): Theme {
  const plain = ['laag', 'middel'].includes(kwaliteit());
  if (!plain || !hasLowSun(theme) || theme.sterren >= NIGHT) return theme;
  const warm = (light: Vec3): Vec3 => mixc(light, theme.sunCol, GLOW.sun);
  const luchtI = GLOW.strength * (theme.luchtI ?? 1);
  return { ...theme, luchtI, ambTop: warm(theme.ambTop), ambBot: warm(theme.ambBot) };
}

/** The key in THEMES of the light in which a circuit lies. */
export const lightOf = ({ id, theme }: Pick<CircuitDef, 'id' | 'theme'>): string =>
  ownValue(REGIONS, id)?.light ?? theme;

/** The light of a circuit, over its own land. */
export function regionLight(def: Pick<CircuitDef, 'id' | 'theme'>): Theme {
  const theme = eveningLight(themeFor(lightOf(def)));
  const region = ownValue(REGIONS, def.id);
  if (!region) return theme;
  const grass = region.grass?.map(hex2rgb3) as [Vec3, Vec3] | undefined;
  const [fogNear, fogFar] = region.haze ?? [theme.fogNear, theme.fogFar];
  const road = region.road ? hex2rgb3(region.road) : theme.road;
  return { ...theme, grass: grass ?? theme.grass, road, fogNear, fogFar, region };
}
