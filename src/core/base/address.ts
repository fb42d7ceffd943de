/** The page's address: parameters and the switches that leave a layer out. */

/** A whole parameter of the address, or null. Without a page there are none. */
export function addressValue(name: string): string | null {
  const search = globalThis.location?.search;
  return search ? new URLSearchParams(search).get(name) : null;
}

/** What has done its work. */
const used = new Set<string>();

/** The query of an address without that. */
export function withoutUsed(search: string): string {
  const rest = search.slice(1).split('&');
  const left = rest.filter((part) => !used.has(part.split('=')[0])).join('&');
  return left && `?${left}`;
}

/** Takes a parameter out of the address once it has done its work, so that no later load does it again. */
export function dropAddressValue(name: string): void {
  if (addressValue(name) === null) return;
  used.add(name);
  const { pathname, search, hash } = location;
  try {
    history.replaceState(history.state, '', pathname + withoutUsed(search) + hash);
  } catch {
    // a page whose address can't be changed
  }
}

/** False when the address switches a layer off, as in "?v190=0". */
export const layerOn = (toggle: string): boolean => addressValue(toggle) !== '0';
