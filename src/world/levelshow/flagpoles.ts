/** Draws the flags of all parts, by turns in two colours of the country, or what flies there instead. */
import { ownValue } from '../../core/base/storage';
import type { MeshData } from '../../core/shapes/mesh';
import { placeCopies } from '../base/scatter';
import { beforeScreen } from '../base/screens';
import { screenColour } from '../base/shapes';
import type { World } from '../base/types';
import { vlaggenmast } from '../trackside/props';
import { carpStreamer, windSock } from '../trackside/streamers';
import { countryOf } from './countries';

/** From afar a black flag looks like a hole. */
const BLACK = '#000000';

/** Both kinds of poles of circuits that have no flags on them. */
const OTHERS: Readonly<Record<string, () => readonly [MeshData, MeshData]>> = {
  'gp-suzuka': () => [
    carpStreamer('#2b3a6b', '#d8322c', '#2f9fd0'),
    carpStreamer('#d8322c', '#2f9fd0', '#4aa83c'),
  ],
  'gp-silverstone': () => [windSock('#ff6a13'), windSock('#d8201c')],
};

export function placeFlags(w: World): void {
  const { engine, groep, common, def } = w;
  const colours = [...new Set(countryOf(def.id).colours)].filter((colour) => colour !== BLACK);
  const others = ownValue(OTHERS, def.id)?.();
  common.flags.forEach((all, nr) => {
    const places = all.filter((spot) => !beforeScreen(w, spot));
    // They are larger than flags, so there are fewer.
    const spots = others ? places.filter((_, k) => k % 3 === nr) : places;
    const colour = screenColour(colours[nr % colours.length]);
    const shape = others?.[nr] ?? vlaggenmast(colour);
    if (spots.length > 0) placeCopies(engine, groep, shape, spots, !others);
  });
}
