/** From a theme's name to its colours, also in the rain and in the evening. */
import { chain } from '../../core/base/chain';
import { hex2rgb3, mixc, mulc, V3, type Vec3 } from '../../core/base/math';
import { storeSetting } from '../../core/base/settings';
import { ownValue, store } from '../../core/base/storage';
import { THEMES } from '../../data/themes';
import type { Theme, ThemeDef } from './types';

export { THEMES };

function resolveTheme(naam: string): Theme {
  const t = ownValue(THEMES, naam) ?? THEMES.dag;
  return {
    ...t,
    naam,
    skyTop: hex2rgb3(t.skyTop),
    skyMid: hex2rgb3(t.skyMid),
    skyBot: hex2rgb3(t.skyBot),
    fogCol: hex2rgb3(t.fogCol),
    grass: [hex2rgb3(t.grass[0]), hex2rgb3(t.grass[1])],
    road: hex2rgb3(t.road),
    lane: hex2rgb3(t.lane),
    sunDir: V3.norm(t.sunDir),
    zonI: t.zonI || 2.3,
    luchtI: t.luchtI || 1.6,
  };
}

/** The light of a race by its name; an unknown name gets the daylight under its own name. */
export const themeFor = chain(resolveTheme);

/** Rain clouds, by day and by night. */
const RAIN_GREY: Vec3 = [0.46, 0.5, 0.56];
const RAIN_NIGHT: Vec3 = [0.06, 0.07, 0.1];

/** A rainy copy of a theme. */
export const regenThema = chain((t: Theme): Theme => {
  const grey = t.naam === 'nacht' ? RAIN_NIGHT : RAIN_GREY;
  return {
    ...t,
    skyTop: mixc(t.skyTop, mulc(grey, 0.7), 0.75),
    skyMid: mixc(t.skyMid, grey, 0.75),
    skyBot: mixc(t.skyBot, mulc(grey, 1.15), 0.7),
    fogCol: mixc(t.fogCol, grey, 0.7),
    fogNear: (t.fogNear || 160) * 0.45,
    fogFar: (t.fogFar || 900) * 0.55,
    sunCol: mixc(t.sunCol, [0.75, 0.78, 0.85], 0.6),
    sunGlow: mixc(t.sunGlow, mulc(grey, 1.3), 0.8),
    zonI: (t.zonI || 2.3) * 0.38,
    luchtI: (t.luchtI || 1.6) * 1.12,
    grass: [mulc(t.grass[0], 0.78), mulc(t.grass[1], 0.78)],
    road: mulc(t.road, 0.72),
    wolken: mixc(t.wolken ?? [1, 1, 1], [0.5, 0.53, 0.58], 0.7),
    // `sterren` stays: it also tells that it is dark. The sky leaves the stars out.
    regen: true,
  };
});

/** Where the player's choice of day or evening in the cities is kept. */
const TIME_KEY = 'gk219-tijd';

/** Time of day in the cities. */
export const gk219Tijd = (): 'dag' | 'avond' =>
  store.read(TIME_KEY) === 'avond' ? 'avond' : 'dag';
export const setTime = (time: 'dag' | 'avond'): void => storeSetting(TIME_KEY, time);

/** Evening light of the cities: laid over the city's own theme; `name` is what the game sees. */
type EveningLight = Omit<ThemeDef, 'grass' | 'road' | 'lane'> & { name: string };

/** What each city looks like in the evening. */
const GK219_AVOND: Readonly<Record<string, EveningLight>> = {
  gracht: {
    skyTop: '#1d2152',
    skyMid: '#b8618a',
    skyBot: '#ffae6b',
    sunDir: [0.78, 0.3, 0.36],
    sunCol: [1, 0.66, 0.44],
    sunGlow: [1, 0.6, 0.32],
    ambTop: [0.66, 0.56, 0.6],
    ambBot: [0.38, 0.28, 0.24],
    fogCol: '#b9788a',
    fogNear: 180,
    fogFar: 1050,
    wolken: [1, 0.72, 0.68],
    sterren: 0.35,
    zonI: 2.3,
    luchtI: 1.05,
    name: 'avond',
  },
  woestijn: {
    skyTop: '#232659',
    skyMid: '#d4708a',
    skyBot: '#ffbf72',
    sunDir: [0.8, 0.3, 0.3],
    sunCol: [1, 0.68, 0.42],
    sunGlow: [1, 0.62, 0.3],
    ambTop: [0.68, 0.58, 0.6],
    ambBot: [0.44, 0.32, 0.24],
    fogCol: '#d99a80',
    fogNear: 260,
    fogFar: 1500,
    wolken: [1, 0.78, 0.66],
    sterren: 0.3,
    zonI: 2.4,
    luchtI: 1,
    name: 'avond',
  },
  tropisch: {
    skyTop: '#1c2a64',
    skyMid: '#d8668a',
    skyBot: '#ffb36a',
    sunDir: [0.78, 0.3, 0.34],
    sunCol: [1, 0.66, 0.42],
    sunGlow: [1, 0.62, 0.32],
    ambTop: [0.66, 0.56, 0.6],
    ambBot: [0.4, 0.3, 0.24],
    fogCol: '#c98488',
    fogNear: 220,
    fogFar: 1350,
    wolken: [1, 0.74, 0.7],
    sterren: 0.35,
    zonI: 2.3,
    luchtI: 1.05,
    name: 'avond',
  },
  lasunset: {
    skyTop: '#05060f',
    skyMid: '#171b38',
    skyBot: '#4a2c48',
    sunDir: [0.3, 0.72, 0.5],
    sunCol: [0.58, 0.6, 0.86],
    sunGlow: [0.6, 0.6, 0.85],
    ambTop: [0.32, 0.31, 0.44],
    ambBot: [0.13, 0.1, 0.12],
    fogCol: '#2a2234',
    fogNear: 160,
    fogFar: 1100,
    wolken: [0.32, 0.28, 0.38],
    sterren: 1,
    zonI: 1.1,
    luchtI: 1.3,
    name: 'nacht',
  },
};

/** Layer around themeFor: a city in the evening, when the player chose so. */
export const cityEvening =
  (inner: (name: string) => Theme) =>
  (name: string): Theme => {
    const city = ownValue(THEMES, name);
    const evening = ownValue(GK219_AVOND, name);
    if (!city || !evening || gk219Tijd() !== 'avond') return inner(name);
    const { name: seen, ...light } = evening;
    const key = `gk219_${name}`;
    THEMES[key] ??= { ...city, ...light };
    return { ...inner(key), naam: seen };
  };
