/** Whether the account is an administrator's: the server says so, for this session alone. */
import { GK_ACC, gkRestAcc } from './session';

/** The last answer, and the token that it was given for. */
let known: { token: string; admin: boolean } | null = null;

const answer = (): boolean | null =>
  known && known.token === GK_ACC.sessie?.access_token ? known.admin : null;

/** What the server said; false until it was asked. */
export const GK172_BEHEER = (): boolean => answer() === true;

/** Asks the server, once for each session. A failed call counts as no, and is made again next time. */
export async function askAdmin(): Promise<boolean> {
  if (!GK_ACC.sessie) return false;
  const before = answer();
  if (before !== null) return before;
  try {
    const admin = await gkRestAcc('rpc/gk_is_beheerder', { method: 'POST', body: '{}' });
    const token = GK_ACC.sessie?.access_token;
    if (token) known = { token, admin: admin === true };
    return answer() === true;
  } catch {
    return false;
  }
}
