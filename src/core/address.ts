/** The page's address: parameters and the switches that leave a layer out. */

/** A whole parameter of the address, or null. Without a page there are none. */
export function adresWaarde(naam: string): string | null {
  const zoek = globalThis.location?.search;
  return zoek ? new URLSearchParams(zoek).get(naam) : null;
}

/** False when the address switches a layer off, as in "?v190=0". */
export const laagAan = (schakelaar: string): boolean => adresWaarde(schakelaar) !== '0';
