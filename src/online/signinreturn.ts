/** What a sign-in elsewhere, such as the link of a mail, left in the page's address. */

/** By name, as in "access_token" or "error_description"; null for a page that was just opened. */
export let GK_ACC_HASH: Readonly<Record<string, string>> | null = null;

/** The fields of an address's last part: "a=1&b=two+words". */
export const readFields = (text: string): Record<string, string> =>
  Object.fromEntries(new URLSearchParams(text));

/** Takes the return out of the address, so that no copied link and no reload carries a token. */
export function takeReturn(): void {
  if (!/access_token=|error_description=/.test(location.hash)) return;
  GK_ACC_HASH = readFields(location.hash.slice(1));
  try {
    history.replaceState(history.state, '', location.pathname + location.search);
  } catch {
    location.hash = '';
  }
}

/** The return was dealt with, or nobody can. */
export function forgetReturn(): void {
  GK_ACC_HASH = null;
}
