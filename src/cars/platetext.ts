import { chain } from '../core/chain';

/** The plate that came with the first cars. */
export const KENTEKEN_STANDAARD = 'VALD GT';

/** The plate text of the game's own brand; the brands extend it. */
export const merkKenteken = chain((): string => KENTEKEN_STANDAARD);

/** A typed plate text as it may stand on a car: at most 8 capitals, digits, spaces and hyphens. */
export function schoonKenteken(tekst: string): string {
  const schoon = tekst
    .toUpperCase()
    .replace(/[^A-Z0-9 -]/g, '')
    .slice(0, 8);
  return schoon.trim() ? schoon : KENTEKEN_STANDAARD;
}
