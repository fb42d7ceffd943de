/** What accounts change in the rest of the game. Loaded once the remote configuration allows them. */
import { bewaarCarriere, isAdmin } from '../career/career';
import { gkEdelBewaar } from '../career/gems';
import { pay } from '../career/purchase';
import { gkHelemaalOpnieuw } from '../career/startover';
import { bewaarDemo } from '../career/wallet';
import { storageHelp } from '../core/base/storage';
import { setAccounts } from '../online/accounts';
import { askAdmin, GK172_BEHEER } from '../online/admin';
import { gkRest, gkSpelerNaam } from '../online/backend';
import { followAccount, gkCloudVuil, startCloud, startOverOnline } from '../online/cloud';
import {
  ACCOUNT_CHANGED,
  GK_ACC,
  gkAccIn,
  gkAccUid,
  gkAccVers,
  gkRestAcc,
  PUT_OUT,
} from '../online/session';
import { dropShelf } from '../online/shelf';
import {
  gk173Aan,
  gk173Beheer,
  gk173Verzilver,
  payOnline,
  startWallet,
  walletChanged,
  walletFollows,
  walletRaceBegins,
  walletStartsOver,
} from '../online/wallet';
import { CLOUD_SCREENS, finishSignIn, gkAccStart, sayGuest } from '../ui/account/account';
import { gkAccChip, openAccount } from '../ui/account/chip';
import { gkAccMeld } from '../ui/account/toast';
import { VIEWS } from '../ui/account/views';
import { setViews } from '../ui/account/window';
import { redrawMenu } from '../ui/base/menu';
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

  for (const save of [bewaarDemo, bewaarCarriere, gkEdelBewaar]) {
    save.extend('cloud save', (inner) => () => {
      inner();
      gkCloudVuil();
    });
  }
  gkHelemaalOpnieuw.extend('account', (inner) => () => {
    inner();
    startOverOnline();
    walletStartsOver();
  });

  ACCOUNT_CHANGED.set([
    { name: 'account chip', run: gkAccChip },
    { name: 'whose progress', run: followAccount },
    { name: "friends' rewards", run: fetchForAccount },
  ]);
  PUT_OUT.set([{ name: 'farewell', run: () => void sayGuest() }]);
  setViews(VIEWS);
  setAccounts({
    signedIn: gkAccIn,
    id: gkAccUid,
    token: async () => (await gkAccVers())?.access_token ?? null,
    open: openAccount,
    checkAdmin: askAdmin,
    atMenu: finishSignIn,
    settingChanged: gkCloudVuil,
    raceBegins: walletRaceBegins,
    raceScored: (race, place) =>
      void gk173Verzilver(race, place).catch((error) => console.warn('account wallet', error)),
    walletChanged,
    gift: (tokens, gems) => (gk173Aan() ? gk173Beheer(tokens, gems) : null),
    equipped: walletFollows,
  });
  window.addEventListener('gt-taal', gkAccChip);
  pay.extend('account wallet', (inner) => (purchase) => payOnline(purchase, inner));
  startCloud(CLOUD_SCREENS);
  const { makeRoom } = storageHelp;
  storageHelp.makeRoom = () => dropShelf() || makeRoom();
  startWallet({ tell: gkAccMeld, redraw: redrawMenu });
  void gkAccStart();
}
