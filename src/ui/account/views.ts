/** What the account's window shows: signing in, a new account, passwords, the account itself. */
import { keuze } from '../../core/base/settings';
import { currentLanguage, gkT } from '../../core/base/text';
import {
  gkAccGaNaar,
  gkAccGoogleKan,
  gkAccTerugUrl,
  gkAppNatief,
  rememberGoogle,
} from '../../online/away';
import { cleanName } from '../../online/backend';
import { gkCloudDirty, gkCloudUp } from '../../online/cloud';
import { gkOnlineAan } from '../../online/config';
import { type AgeAnswer, gkAccProfielOpslaan, keepAnswer } from '../../online/profile';
import { GK_ACC } from '../../online/session';
import { gkCloudMeta } from '../../online/shelf';
import { make, makeButton } from '../base/dom';
import {
  askNewPassword,
  changePassword,
  deleteAccount,
  followUp,
  gkAccUit,
  signIn,
  signUp,
} from './account';
import { dressPassword, SHORTEST } from './password';
import { gkAccMeld } from './toast';
import {
  type AccountView,
  failureText,
  gkAccModal,
  gkAccSluit,
  gkAccVenster,
  shortPassword,
  workForm,
} from './window';

const text = (tekst: string): HTMLElement => make('p', { tekst });

const link = (tekst: string, onClick: () => void, klasse = ''): HTMLElement =>
  makeButton({ klasse: `acc-link ${klasse}`, tekst, onClick });

const links = (...all: HTMLElement[]): HTMLElement => make('div', { klasse: 'acc-links' }, ...all);

/**
 * The default word is looked up at each call, so it follows the language of that moment.
 */
const back = (to: AccountView, tekst = gkT('Terug', 'Back', 'Zurück', 'Atrás')): HTMLElement =>
  links(link(`‹ ${tekst}`, () => gkAccVenster(to)));

/** A field with its label above it. */
const labelled = (label: string, input: HTMLInputElement, around: HTMLElement = input) =>
  make(
    'div',
    { klasse: 'acc-veld' },
    make('label', { tekst: label, attr: { for: input.id } }),
    around,
  );

/**
 * The id is fixed, and a label finds its field by it, so a view can hold only one of these.
 * Automatic capitals are off because phones would otherwise begin an address with one.
 */
function emailField(value = ''): HTMLInputElement {
  const attr = { type: 'email', name: 'email', autocomplete: 'email', inputmode: 'email', value };
  return make('input', { id: 'gk-acc-mail', attr: { ...attr, autocapitalize: 'off' } });
}

/**
 * `autocomplete` does two jobs: it tells password managers whether to fill in or suggest a
 * password, and it tells dressPassword whether to add the strength meter.
 */
const passwordField = (autocomplete: 'current-password' | 'new-password'): HTMLInputElement =>
  make('input', {
    id: 'gk-acc-ww',
    attr: { type: 'password', name: 'password', autocomplete, minlength: String(SHORTEST) },
  });

/** Where the maker tells what is kept; nowhere without a website. */
function privacy(): HTMLElement | null {
  const maker = import.meta.env.VITE_MAKER_URL;
  // Unset, or not beginning with http: or https:, means no link. The null goes to `make` as a
  // child in the footer, which then has its sentence alone.
  if (typeof maker !== 'string' || !/^https?:/.test(maker)) return null;
  // Drops one slash from the end, so that the path is not joined on with two.
  const href = `${maker.replace(/\/$/, '')}/grimmox-korvel-868/privacy`;
  return make('a', {
    tekst: gkT('Privacy', 'Privacy', 'Datenschutz', 'Privacidad'),
    attr: { href, target: '_blank', rel: 'noopener' },
  });
}

const gkAccVoet = (): HTMLElement =>
  make(
    'small',
    { klasse: 'acc-voet' },
    gkT(
      'We bewaren je e-mailadres, je spelernaam en je voortgang, verder niks. ',
      'We store your e-mail, player name and progress, nothing else. ',
      'Wir speichern E-Mail, Name und Fortschritt. ',
      'Guardamos correo, nombre y progreso. ',
    ),
    privacy(),
  );

/**
 * Only the words, for the button and for the title of the Google view; withGoogleNow is what sets
 * off.
 */
const withGoogle = (): string =>
  gkT('Doorgaan met Google', 'Continue with Google', 'Weiter mit Google', 'Continuar con Google');

/**
 * Only the words on the send button; the account itself is made by signUp in newAccountView.
 */
const createAccount = (): string =>
  gkT('Account maken', 'Create account', 'Konto erstellen', 'Crear cuenta');

/** Name and age, which every new account is asked for. */
function ageBlock(): { parts: HTMLElement[]; read: () => AgeAnswer } {
  // Starts with the name already chosen for playing, cleaned by the same cleanName that `read`
  // uses.
  const name = make('input', {
    id: 'gk-acc-naam',
    attr: {
      maxlength: '16',
      autocomplete: 'nickname',
      value: cleanName(keuze.naam ?? ''),
      placeholder: gkT('bijv. Sanne', 'e.g. Max', 'z.B. Max', 'p.ej. Max'),
    },
  });
  // Kept in a variable because `read` looks at its tick when the form is sent. The tick survives a
  // change of age, but counts only for a player under 16.
  const agrees = make('input', { id: 'gk-acc-ouder', attr: { type: 'checkbox' } });
  const parent = make(
    'label',
    { klasse: 'acc-ouder', attr: { hidden: '' } },
    agrees,
    make('span', {
      tekst: gkT(
        'Mijn ouder of verzorger weet ervan en vindt het goed dat ik een account maak.',
        'My parent or guardian knows and agrees that I create an account.',
        'Meine Eltern sind einverstanden.',
        'Mis padres están de acuerdo.',
      ),
    }),
  );
  // Three states: undefined until the player chooses, true for 16 or older, false for younger.
  // Nothing is chosen beforehand, so the age has to be a real answer.
  let old: boolean | undefined;
  const choices = [
    gkT('Ik ben 16 of ouder', 'I am 16 or older', 'Ich bin 16 oder älter', 'Tengo 16 años o más'),
    gkT('Ik ben jonger dan 16', 'I am under 16', 'Ich bin unter 16', 'Tengo menos de 16'),
  ].map((tekst, i) =>
    makeButton({
      tekst,
      attr: { role: 'radio', 'aria-checked': 'false' },
      onClick: () => {
        old = i === 0;
        // Goes over both buttons, so that one is on and the other off, for the eye and for screen
        // readers alike. `choices` may be used inside its own making because this runs only on a
        // click, when the list exists.
        choices.forEach((choice, j) => {
          choice.classList.toggle('on', i === j);
          choice.setAttribute('aria-checked', String(i === j));
        });
        // The parent's line is there for players under 16 only, and goes away again when the
        // choice changes.
        parent.hidden = old;
      },
    }),
  );
  const nameLabel = gkT(
    'Je spelernaam (zie je op de ranglijst)',
    'Your player name (shown on the leaderboard)',
    'Dein Spielername',
    'Tu nombre de jugador',
  );
  // The view puts `parts` in its form and calls `read` when it is sent; the fields and the chosen
  // age stay private to this block.
  return {
    parts: [
      labelled(nameLabel, name),
      make(
        'div',
        {
          klasse: 'seg',
          attr: { role: 'radiogroup', 'aria-label': gkT('Leeftijd', 'Age', 'Alter', 'Edad') },
        },
        ...choices,
      ),
      parent,
    ],
    // Checks name, then age, then the parent's consent, and throws at the first that fails, with a
    // text in the player's language. It must therefore run before anything is sent. The cleaned
    // name is what counts, so one that looks long enough can still be refused.
    read() {
      const naam = cleanName(name.value);
      if (naam.length < 2) {
        throw new Error(
          gkT(
            'Kies een spelernaam van minstens 2 tekens.',
            'Choose a player name of at least 2 characters.',
            'Name mit mindestens 2 Zeichen.',
            'Nombre de al menos 2 caracteres.',
          ),
        );
      }
      // Compared with undefined and not just tested for falsy, as false is a valid answer here:
      // under 16.
      if (old === undefined) {
        throw new Error(
          gkT(
            'Kies eerst je leeftijd.',
            'Choose your age first.',
            'Wähle zuerst dein Alter.',
            'Elige primero tu edad.',
          ),
        );
      }
      if (!old && !agrees.checked) {
        throw new Error(
          gkT(
            'Vraag eerst even aan je ouder of verzorger of het goed is. Zonder account kun je gewoon verder spelen.',
            'Ask your parent or guardian first. You can keep playing without an account.',
            'Frag zuerst deine Eltern.',
            'Pregunta primero a tus padres.',
          ),
        );
      }
      // `ouder` says that a parent agreed, which is asked only under 16. Such a player gets here
      // only with the tick, giving `oud` false and `ouder` true; one of 16 or older gives true and
      // false.
      return { oud: old, ouder: !old, naam };
    },
  };
}

/**
 * The Google button stands outside a workForm, so a failure has to be caught here. It leads to the
 * view that asks name and age first and then offers the way to Google again.
 */
const withGoogleNow = (): void => {
  leaveForGoogle().catch((error) => {
    console.warn('google', error);
    gkAccVenster('nieuw-google');
  });
};

/**
 * Opened from VIEWS it starts empty; checkMailView passes the address just used, so that only the
 * password is left to type.
 */
function signInView(email = ''): void {
  const mail = emailField(email);
  const password = passwordField('current-password');
  // Asked once, so the button, the line "or with e-mail" and the app's hint agree: the first two
  // come together, and the hint only without them and in the native app.
  const google = gkAccGoogleKan();
  gkAccModal(gkT('Inloggen', 'Sign in', 'Anmelden', 'Iniciar sesión'), [
    text(
      gkT(
        "Met een account raak je je tokens, sterren en auto's nooit kwijt, en speel je verder op elk toestel. Zonder account kun je ook gewoon spelen.",
        'With an account you never lose your tokens, stars and cars, and you can continue on any device. You can also just play without one.',
        'Mit Konto verlierst du nie deinen Fortschritt.',
        'Con una cuenta nunca pierdes tu progreso.',
      ),
    ),
    google &&
      makeButton(
        { klasse: 'acc-google', onClick: withGoogleNow },
        googleMark(),
        make('span', { tekst: withGoogle() }),
      ),
    google &&
      make('p', {
        klasse: 'acc-of',
        tekst: gkT('of met e-mail', 'or with e-mail', 'oder mit E-Mail', 'o con correo'),
      }),
    !google &&
      gkAppNatief() &&
      text(
        gkT(
          'In de app log je in met e-mail. Heb je een Google-account op de website gemaakt? Kies dan op de website een wachtwoord via "wachtwoord vergeten".',
          'In the app you sign in with e-mail.',
          'In der App mit E-Mail anmelden.',
          'En la app, entra con correo.',
        ),
      ),
    workForm(
      { tekst: gkT('Inloggen', 'Sign in', 'Anmelden', 'Entrar') },
      () => {
        // The address loses spaces around it, which phones like to add after a suggestion. The
        // password is sent as typed, since a space can be part of it.
        const email = mail.value.trim();
        // Only asks that both are filled in. Neither the form of the address nor the password's
        // length is checked here; that is done when making an account.
        if (!email || !password.value) {
          throw new Error(
            gkT(
              'Vul je e-mail en wachtwoord in.',
              'Enter your e-mail and password.',
              'E-Mail und Passwort eingeben.',
              'Introduce correo y contraseña.',
            ),
          );
        }
        return signIn(email, password.value);
      },
      labelled('E-mail', mail),
      labelled(
        gkT('Wachtwoord', 'Password', 'Passwort', 'Contraseña'),
        password,
        dressPassword(password),
      ),
    ),
    links(
      link(gkT('Nieuw account maken', 'Create account', 'Konto erstellen', 'Crear cuenta'), () =>
        gkAccVenster('nieuw'),
      ),
      link(
        gkT(
          'Wachtwoord vergeten?',
          'Forgot password?',
          'Passwort vergessen?',
          '¿Olvidaste la contraseña?',
        ),
        () => gkAccVenster('vergeten'),
      ),
    ),
    gkAccVoet(),
  ]);
  // Comes after gkAccModal, since a field can take focus only once it is in the page. With a known
  // address the cursor goes to the password.
  (email ? password : mail).focus({ preventScroll: true });
}

/** Google's sign, as Google asks for on such a button. */
function googleMark(): SVGSVGElement {
  // SVG needs its own namespace: elements from plain createElement would sit in the page but draw
  // nothing.
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  svg.setAttribute('viewBox', '0 0 24 24');
  svg.setAttribute('aria-hidden', 'true');
  // Four strokes on one circle of radius 8.2 around (12, 12): top, left, bottom and right. The
  // last begins with the bar from the middle to (20.2, 12); the space between there and the first
  // one's end at (17.8, 6.2) is the opening of the G.
  const arcs: [string, string][] = [
    ['#ea4335', 'M5 7.8A8.2 8.2 0 0 1 17.8 6.2'],
    ['#fbbc05', 'M5 16.2A8.2 8.2 0 0 1 5 7.8'],
    ['#34a853', 'M17.6 18A8.2 8.2 0 0 1 5 16.2'],
    ['#4285f4', 'M12.2 12h8a8.2 8.2 0 0 1-2.6 6'],
  ];
  for (const [colour, d] of arcs) {
    const arc = document.createElementNS('http://www.w3.org/2000/svg', 'path');
    arc.setAttribute('d', d);
    // Only the stroke's colour is set here. Width and an empty fill have to come from the styling,
    // as SVG fills a path with black by default.
    arc.setAttribute('stroke', colour);
    svg.append(arc);
  }
  return svg;
}

/** One "@", and behind it a dot that neither begins nor ends the rest. */
export const isEmail = (email: string): boolean =>
  /^[^\s@]+@[^\s@.][^\s@]*\.[^\s@]*[^\s@.]$/.test(email);

/**
 * Address and password are made before the form because its handler reads them on sending. The age
 * block's parts come first in the form, and are checked first too.
 */
function newAccountView(): void {
  const age = ageBlock();
  const mail = emailField();
  const password = passwordField('new-password');
  const label = gkT(
    'Wachtwoord (minstens 8 tekens)',
    'Password (at least 8 characters)',
    'Passwort (mind. 8 Zeichen)',
    'Contraseña (mín. 8)',
  );
  gkAccModal(gkT('Nieuw account', 'New account', 'Neues Konto', 'Cuenta nueva'), [
    workForm(
      { tekst: createAccount() },
      async () => {
        // Throws when an answer is lacking, so nothing goes to the server before name, age and
        // consent are in order.
        const answer = age.read();
        const email = mail.value.trim();
        if (!isEmail(email)) {
          throw new Error(
            gkT(
              'Vul een geldig e-mailadres in.',
              'Enter a valid e-mail address.',
              'Gültige E-Mail eingeben.',
              'Correo no válido.',
            ),
          );
        }
        // Checked in code as well, so the player gets the text in the game's language and the rule
        // doesn't hang on the browser's own check of `minlength`.
        if (password.value.length < SHORTEST) throw new Error(shortPassword());
        // When signUp gives something falsy, the address must first be confirmed by mail, and the
        // view that says so takes this one's place. Otherwise this view has nothing left to do.
        if (!(await signUp(email, password.value, answer))) checkMailView(email);
      },
      ...age.parts,
      labelled('E-mail', mail),
      labelled(label, password, dressPassword(password)),
    ),
    back('start'),
    gkAccVoet(),
  ]);
}

/** Google lists the player's accounts, also when one of them was used before. */
async function leaveForGoogle(): Promise<void> {
  const online = await gkOnlineAan();
  // Thrown rather than passed over, so that both callers notice: withGoogleNow turns to the view
  // with questions, and the form there gets the error from its handler.
  if (!online) throw new Error('offline');
  rememberGoogle();
  // The address to return to is a value inside another address. Unencoded, an "&" in it would end
  // the value and start a new parameter; encoded it travels as %26.
  const to = encodeURIComponent(gkAccTerugUrl());
  await gkAccGaNaar(
    `${online.supabaseUrl}/auth/v1/authorize?provider=google&redirect_to=${to}&prompt=select_account`,
  );
}

/** Shown when the direct way failed; otherwise a new account is asked for these after Google. */
function googleView(): void {
  const age = ageBlock();
  gkAccModal(withGoogle(), [
    text(
      gkT(
        'Eerst nog twee vragen, daarna ga je naar Google. Heb je al een account? Dan kun je de vragen gewoon invullen, je voortgang blijft staan.',
        'Two quick questions first, then you go to Google.',
        'Zuerst zwei Fragen, dann geht es zu Google.',
        'Dos preguntas y luego a Google.',
      ),
    ),
    workForm(
      { tekst: gkT('Naar Google', 'Go to Google', 'Zu Google', 'Ir a Google') },
      async () => {
        const answer = age.read();
        await leaveForGoogle();
        keepAnswer(answer);
      },
      ...age.parts,
    ),
    back('start'),
    gkAccVoet(),
  ]);
}

/**
 * Needs the address, which is why it is called directly and has no place in VIEWS.
 */
function checkMailView(email: string): void {
  const title = gkT('Check je mail', 'Check your e-mail', 'Prüfe deine E-Mail', 'Revisa tu correo');
  gkAccModal(`📧 ${title}`, [
    make(
      'p',
      {},
      gkT(
        'We hebben een mail gestuurd naar ',
        'We sent an e-mail to ',
        'Wir haben eine E-Mail gesendet an ',
        'Hemos enviado un correo a ',
      ),
      make('b', { tekst: email }),
      '. ',
      gkT(
        'Klik op de link in die mail om je account te bevestigen. Daarna log je hier in met je e-mail en wachtwoord. Geen mail gezien? Kijk ook even in je spam.',
        'Click the link in that e-mail to confirm your account. Then sign in here with your e-mail and password. No e-mail? Check your spam folder.',
        'Klicke auf den Link und melde dich dann hier an.',
        'Haz clic en el enlace y luego inicia sesión aquí.',
      ),
    ),
    make(
      'div',
      { klasse: 'acc-doe' },
      makeButton({
        klasse: 'btn plaat',
        tekst: gkT('Naar inloggen', 'Go to sign in', 'Zur Anmeldung', 'Ir a iniciar sesión'),
        // Calls signInView itself instead of going through gkAccVenster, which gets just a view's
        // name and could not bring the address along.
        onClick: () => signInView(email),
      }),
    ),
  ]);
}

function forgottenView(): void {
  const mail = emailField();
  // In a variable, because the handler replaces what surrounds the form, and the view below places
  // it between the explanation and the way back.
  const form = workForm(
    { tekst: gkT('Stuur de link', 'Send the link', 'Link senden', 'Enviar enlace') },
    async () => {
      const email = mail.value.trim();
      // An empty field sends nothing and leaves the form as it was.
      if (!email) return;
      // Awaited, so that the message below appears only when the request went through; a failure
      // leaves the form standing for another try.
      await askNewPassword(email);
      // The same text whether or not the address has an account, so this form doesn't tell who
      // plays here.
      const sent = gkT(
        'Als er een account bij dit adres hoort, staat de mail er nu. Klik op de link en kies een nieuw wachtwoord.',
        'If an account exists for this address, the e-mail is on its way.',
        'Falls ein Konto existiert, ist die E-Mail unterwegs.',
        'Si existe una cuenta, el correo está en camino.',
      );
      // Everything in the element around the form makes way for the message, so the link can't be
      // asked for twice in a row. If the form is no longer in a window, nothing happens.
      form.parentElement?.replaceChildren(text(`📧 ${sent}`));
    },
    labelled('E-mail', mail),
  );
  gkAccModal(
    gkT('Wachtwoord vergeten', 'Forgot password', 'Passwort vergessen', 'Contraseña olvidada'),
    [
      text(
        gkT(
          'Vul je e-mailadres in. Je krijgt een mail met een link om een nieuw wachtwoord te kiezen.',
          'Enter your e-mail. You will get a link to choose a new password.',
          'Du bekommst einen Link per E-Mail.',
          'Recibirás un enlace por correo.',
        ),
      ),
      form,
      back('start'),
    ],
  );
  mail.focus({ preventScroll: true });
}

/**
 * The one form here for choosing a password without giving the old one. It has no way back to
 * another view, unlike the other password form.
 */
function newPasswordView(): void {
  const password = passwordField('new-password');
  const label = gkT(
    'Nieuw wachtwoord (minstens 8 tekens)',
    'New password (at least 8 characters)',
    'Neues Passwort',
    'Nueva contraseña',
  );
  gkAccModal(gkT('Nieuw wachtwoord', 'New password', 'Neues Passwort', 'Nueva contraseña'), [
    workForm(
      { tekst: gkT('Opslaan', 'Save', 'Speichern', 'Guardar') },
      async () => {
        // The same bound as for a new account, checked before changePassword is called.
        if (password.value.length < SHORTEST) throw new Error(shortPassword());
        await changePassword(password.value);
      },
      // For password managers, which keep it with the address.
      make('input', {
        attr: {
          type: 'email',
          autocomplete: 'username',
          value: GK_ACC.sessie?.user?.email ?? '',
          hidden: '',
        },
      }),
      labelled(label, password, dressPassword(password)),
    ),
  ]);
  password.focus({ preventScroll: true });
}

/**
 * For an account that still lacks its name and age. It asks through the same block as a new
 * account, so the same rules hold; whoever won't answer can sign out.
 */
function profileView(): void {
  const age = ageBlock();
  gkAccModal(
    gkT('Bijna klaar', 'Almost done', 'Fast fertig', 'Casi listo'),
    [
      text(
        gkT(
          'Nog twee dingen voor je account.',
          'Two more things for your account.',
          'Noch zwei Dinge.',
          'Dos cosas más.',
        ),
      ),
      workForm(
        { tekst: gkT('Klaar', 'Done', 'Fertig', 'Listo') },
        async () => {
          const { naam, oud, ouder } = age.read();
          // Saved before the window closes: if this fails, the error leaves the handler here, and
          // the form with its answers is still there. followUp comes last, when the profile exists
          // and the window is shut.
          await gkAccProfielOpslaan(naam, oud, ouder);
          gkAccSluit();
          await followUp(true);
        },
        ...age.parts,
      ),
      links(
        link(
          gkT(
            'Toch geen account, uitloggen',
            'No account after all, sign out',
            'Doch kein Konto, abmelden',
            'Sin cuenta, cerrar sesión',
          ),
          () => void gkAccUit(),
        ),
      ),
      gkAccVoet(),
    ],
    true,
  );
}

/** When the account last got this device's progress, and whether some of it waits. */
function cloudLine(): HTMLElement {
  // Without a time there has been no save to tell of, and the line shows a dash. With changes
  // waiting it then reads "Last saved to the cloud: - · changes pending".
  const { tijd } = gkCloudMeta();
  const when = tijd
    ? new Date(tijd).toLocaleString(currentLanguage(), {
        day: 'numeric',
        month: 'short',
        hour: '2-digit',
        minute: '2-digit',
      })
    : '-';
  const waits = gkT(
    'wijzigingen wachten',
    'changes pending',
    'Änderungen ausstehend',
    'cambios pendientes',
  );
  const told = gkT(
    'Laatst bewaard in de cloud: ',
    'Last saved to the cloud: ',
    'Zuletzt gespeichert: ',
    'Último guardado: ',
  );
  return make('small', { tekst: `☁️ ${told}${when}${gkCloudDirty() ? ` · ${waits}` : ''}` });
}

/**
 * Copes with a missing profile or session: the title falls back to "Account", and the name and
 * address stay empty. `shown` keeps the name as it was on opening, to compare with on sending.
 */
function accountView(): void {
  const { profiel, sessie } = GK_ACC;
  const shown = profiel?.weergavenaam ?? '';
  const name = make('input', {
    id: 'gk-acc-naam',
    attr: { maxlength: '16', autocomplete: 'nickname', value: shown },
  });
  const google = sessie?.user?.provider === 'google' ? ' · Google' : '';
  gkAccModal(shown ? `👤 ${shown}` : gkT('Account', 'Account', 'Konto', 'Cuenta'), [
    text((sessie?.user?.email ?? '') + google),
    cloudLine(),
    workForm(
      {
        tekst: gkT(
          'Opslaan en nu bewaren in de cloud',
          'Save and back up now',
          'Speichern und sichern',
          'Guardar y subir',
        ),
      },
      async () => {
        // One button does two things: it saves a changed name and then always sends the progress.
        // With "Max" unchanged, or a name of fewer than 2 characters, the first is skipped and the
        // backup still goes on.
        const fresh = cleanName(name.value);
        if (fresh.length >= 2 && fresh !== shown) {
          // The profile is saved as a whole, so a new name has to carry the earlier answers on age
          // and consent along. A missing answer counts as false, never as a yes.
          const { leeftijd_ok = false, ouder_ok = false } = profiel ?? {};
          // Outside the `try` on purpose of order: this runs while the window is open, so a
          // failure stops here and neither closes it nor starts the backup.
          await gkAccProfielOpslaan(fresh, leeftijd_ok, ouder_ok);
        }
        // Another device may have been ahead: what that asks, or loads, waits for the menu.
        gkAccSluit();
        // From here the window is shut and the form can't show an error any more, so success and
        // failure are both told in a toast.
        try {
          await gkCloudUp();
          // gkCloudUp can end without an error while changes still wait. "Saved" is said only when
          // none are left.
          if (!gkCloudDirty()) gkAccMeld(`☁️ ${gkT('Bewaard', 'Saved', 'Gespeichert', 'Guardado')}`);
        } catch (error) {
          gkAccMeld(`⚠️ ${failureText(error)}`);
        }
      },
      labelled(gkT('Spelernaam', 'Player name', 'Spielername', 'Nombre'), name),
    ),
    links(
      link(gkT('Uitloggen', 'Sign out', 'Abmelden', 'Cerrar sesión'), () => void gkAccUit()),
      link(
        gkT('Account verwijderen', 'Delete account', 'Konto löschen', 'Eliminar cuenta'),
        () => gkAccVenster('weg'),
        'rood',
      ),
    ),
    gkAccVoet(),
  ]);
}

/** Each language's word is good in every language. */
const DELETE_WORDS = ['VERWIJDER', 'DELETE', 'LÖSCHEN', 'LOSCHEN', 'BORRAR'];

/**
 * Two barriers stand before the deletion: this view, reached by a link in the account's view, and
 * a word that has to be typed.
 */
function deleteView(): void {
  const word = make('input', {
    id: 'gk-acc-ok',
    attr: { autocomplete: 'off', autocapitalize: 'characters' },
  });
  gkAccModal(
    gkT('Account verwijderen?', 'Delete account?', 'Konto löschen?', '¿Eliminar cuenta?'),
    [
      text(
        gkT(
          'Je account, je spelernaam en je voortgang worden definitief gewist, ook op dit toestel. Je begint daarna opnieuw als gast.',
          'Your account, player name and progress will be permanently deleted, on this device too. After that you start again as a guest.',
          'Dein Konto, dein Spielername und dein Fortschritt werden endgültig gelöscht, auch auf diesem Gerät. Danach beginnst du neu als Gast.',
          'Tu cuenta, tu nombre y tu progreso se borrarán para siempre, también en este dispositivo. Después empezarás de nuevo como invitado.',
        ),
      ),
      workForm(
        {
          klasse: 'btn plaat rood',
          tekst: gkT(
            'Definitief verwijderen',
            'Delete permanently',
            'Endgültig löschen',
            'Eliminar definitivamente',
          ),
        },
        () => {
          // Spaces around it and small letters are forgiven: " delete " becomes DELETE and passes,
          // "delet" does not. The error is thrown before deleteAccount is reached, so a wrong word
          // erases nothing.
          if (!DELETE_WORDS.includes(word.value.trim().toUpperCase())) {
            throw new Error(
              gkT(
                'Typ het woord precies over.',
                'Type the word exactly.',
                'Wort genau eintippen.',
                'Escribe la palabra exacta.',
              ),
            );
          }
          // Returned instead of just called, so that workForm gets the outcome and not only the
          // fact that it began.
          return deleteAccount();
        },
        labelled(
          gkT(
            'Typ VERWIJDER om te bevestigen',
            'Type DELETE to confirm',
            'Tippe LÖSCHEN',
            'Escribe BORRAR',
          ),
          word,
        ),
      ),
      back('account', gkT('Nee, terug', 'No, back', 'Nein, zurück', 'No, atrás')),
    ],
  );
}

/**
 * The Record type makes the compiler ask for a view under every AccountView name, so a new name
 * can't be left without one. The functions take no arguments here; a view that needs a value, such
 * as checkMailView, is called directly.
 */
export const VIEWS: Record<AccountView, () => void> = {
  start: signInView,
  nieuw: newAccountView,
  'nieuw-google': googleView,
  vergeten: forgottenView,
  nieuwww: newPasswordView,
  profiel: profileView,
  account: accountView,
  weg: deleteView,
};
