/** The account's window: one at a time, over the menu. Its views stand in `views.ts`. */
import './account.css';
import { MERK } from '../../core/base/brand';
import { gkT } from '../../core/base/text';
import { dismiss, isTyping, make, makeButton } from '../base/dom';

export type AccountView =
  'start' | 'nieuw' | 'nieuw-google' | 'vergeten' | 'nieuwww' | 'profiel' | 'account' | 'weg';

/**
 * Stays undefined until setViews has run. The record type demands a function for each AccountView,
 * so a name added to the union has to be given a view as well before the types agree.
 */
let views: Record<AccountView, () => void> | undefined;

/** Hands in what the window can show. */
export function setViews(all: Record<AccountView, () => void>): void {
  views = all;
}

/**
 * Asking for a view before setViews has run does nothing, because of the optional call.
 */
export const gkAccVenster = (view: AccountView): void => views?.[view]();

/**
 * Both the id given to the dialog and the one it is found by. No variable holds the open window;
 * the document itself is asked each time.
 */
const ID = 'gk-acc';

const current = (): HTMLDialogElement | null =>
  document.getElementById(ID) as HTMLDialogElement | null;

/** Takes the window away when there is one. */
export function gkAccSluit(): void {
  // The element is held before it is dismissed, so that "gone" still reaches it afterwards. The
  // event does not bubble and is heard only by listeners on the window itself, such as the one in
  // fitToScreen that lets go of the viewport. With no window open, nothing is sent.
  const window = current();
  dismiss(window);
  window?.dispatchEvent(new Event('gone'));
}

function header(): HTMLElement {
  // The brand is asked for at each opening. Without a number the last part is left out. The line
  // is hidden from screen readers, for whom the window is named by its heading.
  const { a, b, nr } = MERK();
  return make(
    'p',
    { klasse: 'acc-merk', attr: { 'aria-hidden': 'true' } },
    make('b', { tekst: a }),
    ' ',
    make('i', { tekst: b }),
    nr ? make('small', { tekst: nr }) : null,
  );
}

/** Keeps the window in what a phone's keyboard leaves free. */
function fitToScreen(window: HTMLDialogElement): void {
  // Without a visual viewport the two style properties are simply never set on the window.
  const view = globalThis.visualViewport;
  if (!view) return;
  const place = (): void => {
    window.style.setProperty('--boven', `${view.offsetTop}px`);
    window.style.setProperty('--hoog', `${view.height}px`);
    // What is typed in stays in view, above the button.
    if (isTyping()) document.activeElement?.scrollIntoView({ block: 'nearest' });
  };
  // Placed once by hand, since the events below tell only of later changes.
  place();
  view.addEventListener('resize', place);
  view.addEventListener('scroll', place);
  // The viewport outlives each window. Without this, every window ever opened would be kept alive
  // by its listeners and measured again at each resize.
  window.addEventListener('gone', () => {
    view.removeEventListener('resize', place);
    view.removeEventListener('scroll', place);
  });
}

/** Opens a window in place of the last. A required one closes only by its own buttons. */
export function gkAccModal(
  title: string,
  body: (Node | null | false)[],
  required = false,
): HTMLDialogElement {
  // The old window has to go first: both carry the same id, and current() would find only one of
  // them.
  gkAccSluit();
  const window = make(
    'dialog',
    { id: ID, klasse: 'kaart', attr: { 'aria-labelledby': 'gk-acc-kop' } },
    header(),
    make(
      'header',
      {},
      // It has the focus until the player chooses a field: no keyboard opens by itself.
      make(
        'h2',
        { id: 'gk-acc-kop', attr: { tabindex: '-1', autofocus: '' } },
        // A mail address may break behind its "@".
        ...title.split('@').flatMap((part, i) => (i ? ['@', make('wbr'), part] : [part])),
      ),
      !required &&
        makeButton({
          klasse: 'dicht',
          tekst: '✕',
          attr: { 'aria-label': gkT('Sluiten', 'Close', 'Schließen', 'Cerrar') },
          onClick: gkAccSluit,
        }),
    ),
    make('div', { klasse: 'acc-inhoud' }, ...body),
  );
  // A click on the backdrop has the dialog itself as its target, while a click on a field or a
  // text has that element. So only a click beside the contents closes the window.
  window.addEventListener('click', (e) => {
    if (e.target === window && !required) gkAccSluit();
  });
  // What is typed here neither steers nor starts anything.
  for (const kind of ['keydown', 'keyup'] as const) {
    // The keys are stopped on their way up, after the field has had them, so typing still works.
    // For a required window Escape is also refused here, before the browser makes it close the
    // dialog.
    window.addEventListener(kind, (e) => {
      e.stopPropagation();
      if (required && e.key === 'Escape') e.preventDefault();
    });
  }
  // Reached when the browser or a script closes the dialog. If it is no longer in the document
  // there is nothing left to do. A required window is shown again at once; any other goes through
  // gkAccSluit, so that "gone" is sent in this case too.
  window.addEventListener('close', () => {
    if (!window.isConnected) return;
    // A phone's back button closes any window.
    if (required) window.showModal();
    else gkAccSluit();
  });
  // The order counts: showModal throws on a dialog that is not in the document, and the measures
  // are set before it is first shown.
  document.body.append(window);
  fitToScreen(window);
  window.showModal();
  return window;
}

/**
 * A function and not a fixed text, so that gkT is asked at the moment of showing. The entries in
 * FAILURES are functions for the same reason.
 */
const offline = (): string =>
  gkT(
    'Geen verbinding met de server. Check je internet.',
    'No connection to the server. Check your internet.',
    'Keine Verbindung zum Server.',
    'Sin conexión con el servidor.',
  );

export const shortPassword = (): string =>
  gkT(
    'Kies een wachtwoord van minstens 8 tekens.',
    'Choose a password of at least 8 characters.',
    'Mindestens 8 Zeichen.',
    'Al menos 8 caracteres.',
  );

/** What the player reads about a failure; the first rule that fits its code or its text counts. */
const FAILURES: [code: string, text: RegExp, shown: () => string][] = [
  ['', /offline|\buit\b|failed to fetch|load failed|abort|networkerror|^http 5/i, offline],
  [
    'invalid_credentials',
    /invalid login/i,
    () =>
      gkT(
        'E-mail of wachtwoord klopt niet.',
        'Wrong e-mail or password.',
        'E-Mail oder Passwort falsch.',
        'Correo o contraseña incorrectos.',
      ),
  ],
  [
    'email_not_confirmed',
    /not confirmed/i,
    () =>
      gkT(
        'Je e-mailadres is nog niet bevestigd. Klik eerst op de link in de mail.',
        'Your e-mail is not confirmed yet. Click the link in the e-mail first.',
        'E-Mail noch nicht bestätigt.',
        'Correo aún no confirmado.',
      ),
  ],
  [
    'user_already_exists',
    /already registered/i,
    () =>
      gkT(
        'Er bestaat al een account met dit e-mailadres. Log in, of kies "wachtwoord vergeten".',
        'An account with this e-mail already exists. Sign in, or use "forgot password".',
        'Dieses Konto gibt es schon.',
        'Ya existe una cuenta con este correo.',
      ),
  ],
  ['weak_password', /password should/i, shortPassword],
  [
    'over_request_rate_limit',
    /too many wrong passwords/i,
    () =>
      gkT(
        'Te veel pogingen. Probeer het over tien minuten opnieuw.',
        'Too many attempts. Try again in ten minutes.',
        'Zu viele Versuche. Probiere es in zehn Minuten noch einmal.',
        'Demasiados intentos. Inténtalo de nuevo en diez minutos.',
      ),
  ],
  [
    'over_signup_rate_limit',
    /too many accounts/i,
    () =>
      gkT(
        'Hier zijn net te veel accounts gemaakt. Probeer het over een uur opnieuw.',
        'Too many accounts were made here just now. Try again in an hour.',
        'Hier wurden gerade zu viele Konten erstellt. Probiere es in einer Stunde noch einmal.',
        'Se acaban de crear demasiadas cuentas aquí. Inténtalo de nuevo en una hora.',
      ),
  ],
  [
    'over_email_send_rate_limit',
    /rate limit/i,
    () =>
      gkT(
        'Er zijn net te veel mails verstuurd. Probeer het over een paar minuten opnieuw.',
        'Too many e-mails were sent. Try again in a few minutes.',
        'Zu viele E-Mails, bitte später.',
        'Demasiados correos, inténtalo más tarde.',
      ),
  ],
  [
    'email_provider_disabled',
    /sends no mails/i,
    () =>
      gkT(
        'Deze server verstuurt geen mails. Vraag wie hem beheert om een nieuw wachtwoord.',
        'This server sends no e-mails. Ask whoever runs it for a new password.',
        'Dieser Server verschickt keine E-Mails. Frag seinen Betreiber nach einem neuen Passwort.',
        'Este servidor no envía correos. Pide una contraseña nueva a quien lo administra.',
      ),
  ],
];

/**
 * Takes anything that can be thrown; what is not an Error is turned into a string.
 */
export function failureText(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  const code = error instanceof Error && 'code' in error ? error.code : '';
  // The test on c keeps an error without a code from matching the first rule, whose code is empty
  // too. The order matters: code "over_request_rate_limit" with the text "Request rate limit
  // reached" stops at its own rule, before the wider /rate limit/ further down. "HTTP 503" matches
  // the first rule by its text.
  const known = FAILURES.find(([c, text]) => (c && c === code) || text.test(message));
  // A failure that no rule knows is shown in its own words, untranslated.
  return known ? known[2]() : message;
}

/** A form whose button, and Enter, do the work. Until that is done, or has failed, nothing answers. */
export function workForm(
  button: { tekst: string; klasse?: string },
  work: () => Promise<void> | void,
  ...fields: (Node | null | false)[]
): HTMLFormElement {
  const fault = make('p', { klasse: 'acc-fout', attr: { role: 'alert', hidden: '' } });
  // The browser's own checks are off, so work has to check the fields itself and throw what is
  // wrong. The button has no type, which makes it the submit button, and Enter in a field takes
  // the same way.
  const form = make(
    'form',
    { attr: { novalidate: '' } },
    ...fields,
    make(
      'div',
      { klasse: 'acc-doe' },
      fault,
      make('button', { klasse: button.klasse ?? 'btn plaat', tekst: button.tekst }),
    ),
  );
  form.addEventListener('submit', async (e) => {
    e.preventDefault();
    const content = form.parentElement;
    // The inert attribute doubles as the lock: a second submit while the work runs ends here. It
    // is set on the parent, so other things beside the form are blocked too. A form without a
    // parent does nothing.
    if (!content || content.hasAttribute('inert')) return;
    // Remembered before the content turns inert, because that takes the focus away.
    const focused = document.activeElement;
    content.toggleAttribute('inert', true);
    fault.hidden = true;
    try {
      await work();
    } catch (error) {
      // Whatever work throws ends here as a message, so the lines after it run in either case and
      // the content is freed again.
      fault.textContent = `⚠️ ${failureText(error)}`;
      fault.hidden = false;
    }
    content.toggleAttribute('inert', false);
    // The work may have put another window in place of this one. The focus goes back only if the
    // form is still in the document, and without scrolling the page to it.
    if (focused instanceof HTMLElement && form.isConnected) focused.focus({ preventScroll: true });
  });
  return form;
}
