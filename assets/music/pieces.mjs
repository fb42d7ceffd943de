// Every piece of music, in the order in which the game lists them.

import circuits from './circuits.mjs';
import cities from './cities.mjs';
import country from './country.mjs';
import films from './films.mjs';
import grandprix from './grandprix.mjs';
import menu from './menu.mjs';
import stunts from './stunts.mjs';

export const pieces = [
  ...menu,
  ...circuits,
  ...grandprix,
  ...country,
  ...stunts,
  ...cities,
  ...films,
];
