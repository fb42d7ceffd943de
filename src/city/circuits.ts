/** Makes the cities circuits of the game: their laps, their light and their biome. */
import { CITY_BASE, CITY_THEMES } from '../data/citythemes';
import { THEMES } from '../data/themes';
import { BIOOM } from '../track/model/biomes';
import { CIRCUITS } from '../track/model/circuits';
import type { Theme } from '../track/model/types';
import { STAD2_STEDEN } from './base/cities';
import { stad2Punten } from './base/route';

/** Puts the cities behind every circuit there is. Once a page; later calls change nothing. */
export function stad2Registreer(): void {
  Object.assign(THEMES, CITY_THEMES);
  for (const city of STAD2_STEDEN) {
    const { id, naam, label, kort, laps, parSeconds, theme, kleur, route } = city;
    if (CIRCUITS.some((c) => c.id === id)) continue;
    CIRCUITS.push({
      id,
      naam,
      soort: 'stad',
      label,
      kort,
      bochten: route.length,
      laps,
      parSeconds,
      theme,
      relief: 0,
      kleur,
      punten: stad2Punten(city),
      drizzle: city.drizzle,
    });
    BIOOM[id] = 'stad';
  }
}

/** Layer around themeFor: a city keeps its own colours, and the game takes it for day or night. */
export const cityLight =
  (inner: (name: string) => Theme) =>
  (name: string): Theme =>
    Object.hasOwn(CITY_BASE, name)
      ? { ...inner(name), naam: CITY_BASE[name], stad: name }
      : inner(name);
