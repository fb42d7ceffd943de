import { merkId } from '../../core/brand';

/** The plate that came with the first cars. */
export const KENTEKEN_STANDAARD = 'VALD GT';

/** The plate text of the name under which the game presents itself. */
export const merkKenteken = (): string => (merkId() === 'devavi' ? 'GRIMMOX' : KENTEKEN_STANDAARD);

/** A typed plate text as it may stand on a car: at most 8 capitals, digits, spaces and hyphens. */
export function schoonKenteken(tekst: string): string {
  const schoon = tekst
    .toUpperCase()
    .replace(/[^A-Z0-9 -]/g, '')
    .slice(0, 8);
  return schoon.trim() ? schoon : KENTEKEN_STANDAARD;
}
