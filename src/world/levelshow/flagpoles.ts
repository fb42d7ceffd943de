/** Draws the flags of all parts, by turns in two colours of the country. */
import { placeCopies } from '../base/scatter';
import { screenColour } from '../base/shapes';
import type { World } from '../base/types';
import { vlaggenmast } from '../trackside/props';
import { countryOf } from './countries';

/** From afar a black flag looks like a hole. */
const BLACK = '#000000';

export function placeFlags({ engine, groep, common, def }: World): void {
  const colours = [...new Set(countryOf(def.id).colours)].filter((colour) => colour !== BLACK);
  common.flags.forEach((spots, nr) => {
    const colour = screenColour(colours[nr % colours.length]);
    if (spots.length > 0) placeCopies(engine, groep, vlaggenmast(colour), spots);
  });
}
