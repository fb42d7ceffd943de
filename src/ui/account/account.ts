/** Signing in and out, from the first call to the greeting, and what the account does by itself. */
import { gkHelemaalOpnieuw } from '../../career/startover';
import { playing } from '../../core/acts';
import { visitStore } from '../../core/base/storage';
import { eraseWhen } from '../../core/base/stored';
import { currentLanguage, gkT } from '../../core/base/text';
import {
  GK_APP_TERUG,
  gkAccTerugUrl,
  gkAppNatief,
  gkAppPlug,
  rememberMail,
  wasAskedFor,
} from '../../online/away';
import {
  type CloudScreens,
  followAccount,
  gkCloudSync,
  progressCame,
  sendLast,
} from '../../online/cloud';
import { type AgeAnswer, completeProfile, forgetAnswer, keepAnswer } from '../../online/profile';
import {
  followStored,
  GK_ACC,
  gkAccBewaar,
  gkAccIn,
  gkAccLaad,
  gkAccUid,
  gkAccZetSessie,
  gkAuth,
  gkRestAcc,
  isRefused,
  putOut,
  readUser,
  SESSION_KEY,
} from '../../online/session';
import { forgetAccount } from '../../online/shelf';
import { forgetReturn, GK_ACC_HASH, readFields } from '../../online/signinreturn';
import { gk173Sync } from '../../online/wallet';
import { dialogOpen, make, makeButton } from '../base/dom';
import { screenVisible } from '../base/screens';
import { greet } from './celebration';
import { gkCloudKies } from './choice';
import { gkAccMeld, TOAST_STAYS } from './toast';
import { failureText, gkAccModal, gkAccSluit, gkAccVenster } from './window';

/** The game's name at the backend, which may serve others too. */
const GK_SPEL = 'grimmox-korvel';
/** A text from the address is anybody's: no more of it is shown (characters). */
const LONGEST_FAULT = 200;
/** How often the start looks whether the menu is there, and how long an app link waits (ms). */
const LOOK = 500;
const COLD_START = 1500;
/** The page has settled by then (ms). */
const AFTER_LOAD = 2500;

/** After a deletion there is time to read that it worked (ms). */
const NEW_START = 1800;

const warn = (text: string): void => gkAccMeld(`⚠️ ${text.slice(0, LONGEST_FAULT)}`);

/** Everything that follows a sign-in; `fresh` when the player did it just now. */
async function gkAccNaInloggen(fresh: boolean): Promise<void> {
  const { user, told } = await readUser();
  const { sessie } = GK_ACC;
  // Meanwhile somebody may have signed out, or in.
  if (!sessie || !user || (sessie.user && sessie.user.id !== user.id)) return;
  gkAccBewaar({ ...sessie, user });
  // The account's mails come in this language.
  const taal = currentLanguage();
  if (told.taal !== taal) {
    gkAuth('user', { method: 'PUT', body: { data: { taal } } }, true).catch((error) =>
      console.warn('account', error),
    );
  }
  if (!(await completeProfile(told))) {
    gkAccVenster('profiel');
    return;
  }
  await gkCloudSync();
  await gk173Sync();
  // Otherwise the page is about to load the account's progress.
  if (fresh && GK_ACC.synced) {
    greet(
      gkT('Ingelogd als ', 'Signed in as ', 'Angemeldet als ', 'Sesión iniciada como '),
      GK_ACC.profiel?.weergavenaam ?? '',
    );
  }
}

/** A sign-in whose account couldn't be reached; the menu tries again. */
let unfinished: { fresh: boolean } | null = null;

export async function followUp(fresh: boolean): Promise<void> {
  const again = unfinished !== null;
  unfinished = null;
  try {
    await gkAccNaInloggen(fresh);
  } catch (error) {
    console.warn('account', error);
    if (isRefused(error) && gkAccIn()) putOut();
    if (!gkAccIn()) return;
    unfinished = { fresh };
    if (!fresh || again) return;
    gkAccMeld(
      gkT(
        'Je bent ingelogd, maar je account is even niet bereikbaar. In het menu proberen we het opnieuw.',
        'You are signed in, but your account can’t be reached right now. The menu tries again.',
        'Du bist angemeldet, aber dein Konto ist gerade nicht erreichbar. Im Menü versuchen wir es noch einmal.',
        'Has iniciado sesión, pero ahora no se puede acceder a tu cuenta. Lo intentaremos de nuevo en el menú.',
      ),
    );
  }
}

export function finishSignIn(): void {
  if (unfinished) void followUp(unfinished.fresh);
}

async function signedIn(reply: unknown): Promise<boolean> {
  if (!gkAccZetSessie(reply)) return false;
  gkAccSluit();
  await followUp(true);
  return true;
}

export async function signIn(email: string, password: string): Promise<void> {
  // What somebody else answered here is no answer of this account's.
  forgetAnswer();
  await signedIn(await gkAuth('token?grant_type=password', { body: { email, password } }));
}

/** Makes an account; false when a mail has to confirm it first. */
export async function signUp(email: string, password: string, answer: AgeAnswer): Promise<boolean> {
  keepAnswer(answer);
  const data = {
    naam: answer.naam,
    leeftijd_ok: answer.oud,
    ouder_ok: answer.ouder,
    taal: currentLanguage(),
    spel: GK_SPEL,
  };
  const path = `signup?redirect_to=${encodeURIComponent(gkAccTerugUrl())}`;
  const reply = await gkAuth(path, { body: { email, password, data } });
  rememberMail(email);
  return signedIn(reply);
}

export async function askNewPassword(email: string): Promise<void> {
  const path = `recover?redirect_to=${encodeURIComponent(gkAccTerugUrl())}`;
  await gkAuth(path, { body: { email } });
  rememberMail(email);
}

export async function changePassword(password: string): Promise<void> {
  await gkAuth('user', { method: 'PUT', body: { password } }, true);
  gkAccSluit();
  const saved = gkT(
    'Wachtwoord opgeslagen',
    'Password saved',
    'Passwort gespeichert',
    'Contraseña guardada',
  );
  gkAccMeld(`✓ ${saved}`);
  await followUp(true);
}

function leave(): void {
  gkAccBewaar(null);
  forgetAnswer();
  gkAccSluit();
}

/** The words that somebody plays as a guest now are due, or were cut off. */
const BYE = 'gk-acc-uit';

/**
 * Says so where the player sees what has changed. The guest's progress comes with a page loaded anew,
 * which says it again when it was cut off.
 */
export async function sayGuest(): Promise<void> {
  visitStore.write(BYE, '1');
  await untilSeen();
  if (!gkAccIn()) {
    const bye = gkT(
      'Uitgelogd. Je speelt verder als gast.',
      'Signed out. You keep playing as a guest.',
      'Abgemeldet.',
      'Sesión cerrada.',
    );
    gkAccMeld(`👋 ${bye}`);
  }
  setTimeout(() => visitStore.erase(BYE), TOAST_STAYS);
}

/** Signs out: here at once, and at the server as soon as it hears of it. */
export async function gkAccUit(): Promise<void> {
  await sendLast();
  const token = GK_ACC.sessie?.access_token;
  leave();
  void sayGuest();
  const headers = { Authorization: `Bearer ${token}` };
  gkAuth('logout', { method: 'POST', headers }).catch(() => {});
}

export async function deleteAccount(): Promise<void> {
  await gkRestAcc('rpc/qj_verwijder_account', { method: 'POST', body: '{}' });
  const uid = gkAccUid();
  leave();
  const guestIsBack = !!uid && forgetAccount(uid, NEW_START);
  const gone = gkT(
    'Je account is verwijderd',
    'Your account was deleted',
    'Konto gelöscht',
    'Cuenta eliminada',
  );
  gkAccMeld(`✓ ${gone}`);
  if (guestIsBack) return;
  // The progress was the account's: whoever plays here next is a new player.
  setTimeout(() => {
    gkHelemaalOpnieuw();
    eraseWhen('deleted');
    // Who has seen the logo in this visit is in the menu at once.
    visitStore.write('gk-snelmenu', '1');
    location.reload();
  }, NEW_START);
}

/** Asks whether the player means to go on with an account that a link brought. */
function mayContinue(email: string): Promise<boolean> {
  return new Promise((done) => {
    const window = gkAccModal(
      gkT(
        `Verder als ${email}?`,
        `Continue as ${email}?`,
        `Weiter als ${email}?`,
        `¿Continuar como ${email}?`,
      ),
      [
        make('p', {
          tekst: gkT(
            'Je kwam hier met een link die je bij dit account inlogt. Is het niet van jou? Kies dan nee.',
            'You came here by a link that signs you in to this account. It isn’t yours? Then choose no.',
            'Du bist über einen Link gekommen, der dich bei diesem Konto anmeldet. Es ist nicht deins? Dann wähle Nein.',
            'Has llegado con un enlace que inicia sesión en esta cuenta. ¿No es tuya? Entonces elige no.',
          ),
        }),
        make(
          'div',
          { klasse: 'dlg-knoppen' },
          makeButton({
            klasse: 'btn plaat',
            tekst: gkT('Ja, dat ben ik', 'Yes, that’s me', 'Ja, das bin ich', 'Sí, soy yo'),
            onClick: () => {
              done(true);
              gkAccSluit();
            },
          }),
          makeButton({
            klasse: 'btn ghost',
            tekst: gkT('Nee', 'No', 'Nein', 'No'),
            onClick: gkAccSluit,
          }),
        ),
      ],
    );
    window.addEventListener('gone', () => done(false));
  });
}

/** Comes back from Google or from a mail with the tokens of an account; false when it isn't taken. */
async function comeBack(back: Readonly<Record<string, string>>): Promise<boolean> {
  const { user } = await readUser({ Authorization: `Bearer ${back.access_token}` });
  if (!user) return false;
  const expected = wasAskedFor(user) || user.id === gkAccUid();
  if (!expected && !(await mayContinue(user.email))) return false;
  gkAccZetSessie(back, user);
  if (back.type === 'recovery') gkAccVenster('nieuwww');
  else await followUp(true);
  return true;
}

const menuShows = (): boolean => screenVisible('scr-start') && !playing() && !dialogOpen();

const pause = (): Promise<void> => new Promise((done) => setTimeout(done, LOOK));

/** Waits for the menu: no window opens over a film or a race. */
async function untilMenu(): Promise<void> {
  while (!menuShows()) await pause();
}

/** The player has the menu in sight: a question in a hidden window would hold up the others. */
const isFree = (): boolean => !document.hidden && menuShows();

async function untilSeen(): Promise<void> {
  while (!isFree()) await pause();
}

export const CLOUD_SCREENS: CloudScreens = { isFree, free: untilSeen, choose: gkCloudKies };

/** Links with which the native app was opened, each of them once. */
const GK_APP_LINK_GEHAD = new Set<string>();

async function gkAppLink(url: string): Promise<void> {
  if (!url.startsWith(GK_APP_TERUG()) || GK_APP_LINK_GEHAD.has(url)) return;
  GK_APP_LINK_GEHAD.add(url);
  gkAppPlug('Browser')
    ?.close()
    .catch(() => {});
  const back = readFields(/[#?](.*)/.exec(url)?.[1] ?? '');
  const fault = back.error_description || back.error;
  if (fault) warn(fault);
  else if (back.access_token) {
    try {
      gkAccSluit();
      await untilMenu();
      await comeBack(back);
    } catch (error) {
      console.warn('account', error);
      warn(
        gkT(
          'Inloggen met Google lukte niet. Probeer het nog een keer.',
          'Signing in with Google failed. Please try again.',
          'Anmelden mit Google fehlgeschlagen.',
          'No se pudo iniciar sesión con Google.',
        ),
      );
    }
  }
}

function listenToApp(): void {
  const app = gkAppNatief() && gkAppPlug('App');
  if (!app) return;
  app.addListener('appUrlOpen', ({ url }) => void gkAppLink(url));
  app
    .getLaunchUrl?.()
    .then((launch) => launch && setTimeout(() => void gkAppLink(launch.url), COLD_START))
    .catch(() => {});
}

/** Goes on with the session of the last visit, or with the sign-in that the player comes back from. */
export async function gkAccStart(): Promise<void> {
  gkAccBewaar(gkAccLaad());
  window.addEventListener('storage', ({ key }) => {
    if (key === SESSION_KEY) followStored();
  });
  document.addEventListener('visibilitychange', () => {
    if (isFree()) finishSignIn();
  });
  listenToApp();
  if (progressCame()) {
    const loaded = gkT(
      'Je voortgang is geladen van je account',
      'Your progress was loaded from your account',
      'Fortschritt geladen',
      'Progreso cargado',
    );
    setTimeout(() => gkAccMeld(`☁️ ${loaded}`), AFTER_LOAD);
  }
  if (visitStore.read(BYE)) void sayGuest();
  const back = GK_ACC_HASH;
  if (back?.error_description) warn(back.error_description);
  let taken = false;
  try {
    if (back?.access_token) {
      await untilMenu();
      taken = await comeBack(back);
    }
  } catch (error) {
    warn(failureText(error));
  }
  forgetReturn();
  followAccount();
  if (taken || !gkAccIn()) return;
  await untilMenu();
  await followUp(false);
}
