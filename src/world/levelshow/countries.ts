/** The countries in which the levels lie: the colours of their flags, and who advertises there. */
import { ownValue } from '../../core/base/storage';

export interface Country {
  /** of the pictures of flags */
  flag: string;
  colours: readonly [string, string, string];
  brands: readonly [string, string, string];
}

const GK222_LAND = {
  nl: {
    flag: 'nl',
    colours: ['#ae1c28', '#ffffff', '#21468b'],
    brands: ['ORANJE OLIE', 'POLDER POWER', 'DIJK TYRES'],
  },
  be: {
    flag: 'be',
    colours: ['#000000', '#fdda24', '#ef3340'],
    brands: ['ARDENNEN TURBO', 'WAFEL SPEED', 'EAU ROUGE OIL'],
  },
  it: {
    flag: 'it',
    colours: ['#009246', '#ffffff', '#ce2b37'],
    brands: ['ROSSO GOMME', 'VELOCE OLIO', 'MOTORE 868'],
  },
  uk: {
    flag: 'gb',
    colours: ['#012169', '#ffffff', '#c8102e'],
    brands: ['BRITISH BOLT', 'TEA & TYRES', 'LONDON LUBE'],
  },
  jp: {
    flag: 'jp',
    colours: ['#ffffff', '#bc002d', '#ffffff'],
    brands: ['SAKURA SPEED', 'NEON RAMEN', 'KAZE MOTORS'],
  },
  mc: {
    flag: 'mc',
    colours: ['#ce1126', '#ffffff', '#ce1126'],
    brands: ['RIVIERA LUXE', 'YACHT CLUB 868', 'PORT FUEL'],
  },
  de: {
    flag: 'de',
    colours: ['#000000', '#dd0000', '#ffce00'],
    brands: ['AUTOBAHN OIL', 'SCHNELL GMBH', 'RING TYRES'],
  },
  is: {
    flag: 'is',
    colours: ['#02529c', '#ffffff', '#dc1e35'],
    brands: ['GEYSIR ENERGY', 'VIKING TYRES', 'LAVA FUEL'],
  },
  us: {
    flag: 'us',
    colours: ['#b22234', '#ffffff', '#3c3b6e'],
    brands: ['LIBERTY FUEL', 'BIG APPLE MOTORS', 'HOLLYWOOD HP'],
  },
  ae: {
    flag: 'ae',
    colours: ['#00732f', '#ffffff', '#000000'],
    brands: ['DESERT GOLD', 'FALCON FUEL', 'DUNE RACING'],
  },
  br: {
    flag: 'br',
    colours: ['#009c3b', '#ffdf00', '#002776'],
    brands: ['SAMBA SPEED', 'RIO TURBO', 'PRAIA FUEL'],
  },
} as const satisfies Readonly<Record<string, Country>>;

type CountryId = keyof typeof GK222_LAND;

/** All others lie in the Netherlands. */
const GK222_LEVELLAND: Readonly<Record<string, CountryId>> = {
  berg: 'de',
  nurburgring: 'de',
  'gp-nurburgring': 'de',
  ijsland: 'is',
  'gp-monza': 'it',
  'gp-silverstone': 'uk',
  'gp-spa': 'be',
  'gp-suzuka': 'jp',
  'stad-tokio': 'jp',
  'gp-monaco': 'mc',
  'stad-ny': 'us',
  'stad-la': 'us',
  'stad-dubai': 'ae',
  'stad-rio': 'br',
};

export const countryOf = (level: string): Country =>
  GK222_LAND[ownValue(GK222_LEVELLAND, level) ?? 'nl'];

const WHITE = '#ffffff';
/** Beside the one colour of a flag that has no other but white. */
const DARK = '#3a3f4a';

/** A colour of a country by number; where that is white, another takes its place. */
export const notWhite = ({ colours }: Country, nr: number, other: string): string => {
  const colour = colours[nr % colours.length];
  return colour === WHITE ? other : colour;
};

/** Two colours for a large thing, which in one would look like a crate. */
export function twoColours({ colours }: Country, nr: number): [string, string] {
  const [a, b, c] = colours;
  const first = [...colours, a, b].slice(nr % 3).find((colour) => colour !== WHITE) ?? DARK;
  const second = [c, a].find((colour) => colour !== WHITE && colour !== first) ?? DARK;
  return [first, second];
}
