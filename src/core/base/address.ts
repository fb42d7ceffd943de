/** The page's address: parameters and the switches that leave a layer out. */

/** A whole parameter of the address, or null. Without a page there are none. */
export function addressValue(name: string): string | null {
  const search = globalThis.location?.search;
  return search ? new URLSearchParams(search).get(name) : null;
}

/** False when the address switches a layer off, as in "?v190=0". */
export const layerOn = (toggle: string): boolean => addressValue(toggle) !== '0';
