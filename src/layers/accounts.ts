/** What accounts change in the rest of the game. Loaded once the remote configuration allows them. */
import { isAdmin } from '../career/career';
import { setAccounts } from '../online/accounts';
import { askAdmin, GK172_BEHEER } from '../online/admin';
import { gkRest, gkSpelerNaam } from '../online/backend';
import {
  ACCOUNT_CHANGED,
  GK_ACC,
  gkAccIn,
  gkAccUid,
  gkAccVers,
  gkRestAcc,
} from '../online/session';
import { finishSignIn, gkAccStart } from '../ui/account/account';
import { gkAccChip, openAccount } from '../ui/account/chip';
import { VIEWS } from '../ui/account/views';
import { setViews } from '../ui/account/window';
import { fetchForAccount } from '../ui/friends/rewards';

export function startAccounts(): void {
  gkRest.extend(
    'account',
    (inner) => (path, options) => (gkAccIn() ? gkRestAcc(path, options) : inner(path, options)),
  );
  gkSpelerNaam.extend('account', (inner) => () => {
    const name = GK_ACC.profiel?.weergavenaam ?? '';
    return name.length >= 2 ? name : inner();
  });
  isAdmin.extend('account', () => GK172_BEHEER);

  ACCOUNT_CHANGED.set([
    { name: 'account chip', run: gkAccChip },
    { name: "friends' rewards", run: fetchForAccount },
  ]);
  setViews(VIEWS);
  setAccounts({
    signedIn: gkAccIn,
    id: gkAccUid,
    token: async () => (await gkAccVers())?.access_token ?? null,
    open: openAccount,
    checkAdmin: askAdmin,
    atMenu: finishSignIn,
  });
  window.addEventListener('gt-taal', gkAccChip);
  void gkAccStart();
}
