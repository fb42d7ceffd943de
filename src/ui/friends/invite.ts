/** Invites a friend from the share window: by a mail of the server's, or with a message in WhatsApp. */

import { isTouchDevice } from '../../core/base/device';
import { playPage } from '../../core/base/platform';
import { __t, formatTime, gkT } from '../../core/base/text';
import { gkAppNatief } from '../../online/away';
import { lapToShare, maakVriendCode } from '../../online/friendcode';
import {
  gk161Beloon,
  gk161Mail,
  gk161Soort,
  gk161Tel,
  gk161Verstuur,
  type InviteKind,
} from '../../online/invite';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton } from '../base/dom';
import { challengeText, gk154DeelLink, takeName, wayIn } from './message';
import { gkDeelBeloning } from './rewards';
import { labelled, statusLine, tellStatus } from './window';

/**
 * Shared by the Dutch hint for an unfinished number and the Dutch placeholder, so both show the
 * same number.
 */
const EXAMPLE = { number: '06 98765432', other: '+32 470 12 34 56' };

/**
 * What stands under the field for each kind of input. It is a function so that gkT is asked anew
 * on each call and not once at loading. A key that ends in `?` stands for input that can't be sent
 * yet, and zetKnop relies on that ending to show its text as a fault.
 */
const hints = (): Record<InviteKind, string> => ({
  '': '',
  mail: gkT(
    'We sturen je vriend één mail met de uitdaging en de app. We bewaren het adres niet.',
    'We send your friend one e-mail with the challenge and the app. We don’t store the address.',
    'Wir schicken eine Mail mit der Herausforderung. Die Adresse wird nicht gespeichert.',
    'Enviamos un correo con el reto. No guardamos la dirección.',
  ),
  tel: gkT(
    'WhatsApp opent met dit nummer en een kant-en-klaar bericht. Jij drukt nog op verzenden.',
    'WhatsApp opens with this number and a ready-made message. You just press send.',
    'WhatsApp öffnet sich mit fertiger Nachricht. Du drückst nur noch Senden.',
    'Se abre WhatsApp con el mensaje listo. Solo pulsa enviar.',
  ),
  'mail?': gkT(
    'Dit e-mailadres is nog niet compleet.',
    'This e-mail address is not complete yet.',
    'Die E-Mail-Adresse ist noch unvollständig.',
    'El correo no está completo.',
  ),
  'tel?': gkT(
    `Vul een geldig mobiel nummer in, bijvoorbeeld ${EXAMPLE.number} of ${EXAMPLE.other}.`,
    'Enter a valid mobile number, e.g. +44 7700 900123.',
    'Gib eine gültige Handynummer ein, z.B. +49 151 2345678.',
    'Escribe un móvil válido, p.ej. +34 612 345 678.',
  ),
});

/** Why an invite didn't go out. */
function gk161Reden(reason: string): string {
  // The reasons are the messages of the errors that `send` throws: 'code' is its own, the others
  // are passed on from gk161Verstuur. Whatever has no case here, such as the message of a failed
  // request or an empty string, gets the general text at the end.
  switch (reason) {
    case 'adres':
      return gkT(
        'Dat e-mailadres klopt niet. Kijk even of je het goed hebt getypt.',
        'That e-mail address is not valid. Check the spelling.',
        'Diese E-Mail-Adresse stimmt nicht. Prüf die Schreibweise.',
        'Ese correo no es válido. Revisa cómo lo escribiste.',
      );
    case 'domein':
      return gkT(
        'Dat e-mailadres bestaat niet (het deel na de @ klopt niet).',
        'That e-mail address does not exist (the part after the @ is wrong).',
        'Diese E-Mail-Adresse existiert nicht (der Teil nach dem @ stimmt nicht).',
        'Ese correo no existe (la parte tras la @ no es correcta).',
      );
    case 'al':
      return gkT(
        'Dit adres kreeg de laatste 30 dagen al een uitnodiging.',
        'This address already got an invite in the last 30 days.',
        'Diese Adresse wurde in den letzten 30 Tagen schon eingeladen.',
        'Esta dirección ya recibió una invitación en los últimos 30 días.',
      );
    case 'limiet':
      return gkT(
        'Je hebt vandaag al 5 uitnodigingen gestuurd. Morgen kan het weer.',
        'You already sent 5 invites today. Try again tomorrow.',
        'Du hast heute schon 5 Einladungen geschickt. Morgen geht es wieder.',
        'Ya enviaste 5 invitaciones hoy. Mañana podrás otra vez.',
      );
    case 'druk':
      return gkT(
        'Het is even heel druk. Probeer het later nog eens.',
        'It is very busy right now. Try again later.',
        'Gerade sehr viel los. Versuch es später.',
        'Hay mucho tráfico. Inténtalo más tarde.',
      );
    case 'code':
      return gkT(
        'Rij eerst een volledige ronde op deze baan.',
        'Drive a full lap on this track first.',
        'Fahr zuerst eine ganze Runde auf dieser Strecke.',
        'Primero completa una vuelta en este circuito.',
      );
  }
  return gkT(
    'Versturen lukte niet. Check je internet en probeer het nog eens.',
    'Sending failed. Check your internet and try again.',
    'Senden fehlgeschlagen. Prüfe dein Internet und versuch es noch einmal.',
    'No se pudo enviar. Revisa tu conexión e inténtalo otra vez.',
  );
}

/** Opens a page of somebody else's beside the game, which learns nothing of it. */
function gk161OpenUrl(url: string): void {
  // The native app leaves for the address itself. Elsewhere a link that is never put in the page
  // is clicked, which opens a new tab; `noopener` and `noreferrer` keep that tab from reaching
  // this window or learning its address.
  if (gkAppNatief()) {
    location.assign(url);
    return;
  }
  make('a', { attr: { href: url, target: '_blank', rel: 'noopener noreferrer' } }).click();
}

/**
 * Sends one invite; answers what the player reads, or throws why it failed. With a code that is ready
 * nothing is waited for before WhatsApp opens: some browsers open pages only during the press itself.
 */
async function send(
  circuit: string,
  name: string,
  to: string,
  ready: string | null,
): Promise<string> {
  // The same text is read both as an address and as a number, and an address wins. The caller must
  // see to it that one of the two fits: the button is disabled for any other kind, and nothing
  // here checks it again.
  const mail = gk161Mail(to);
  const number = gk161Tel(to);
  // With a code at hand the `await` is not reached at all, so on the WhatsApp path everything up
  // to gk161OpenUrl runs within the click. Awaiting even a finished promise here would break that.
  const code = ready ?? (await maakVriendCode(circuit, name));
  // No code means no lap to share; gk161Reden turns this message into the advice to drive a full
  // lap first.
  if (!code) throw new Error('code');
  if (mail) {
    const lap = formatTime(lapToShare(circuit)?.lengte ?? 0);
    const track = __t(circuitById(circuit).naam);
    // Null is success here, and any string is a reason for gk161Reden. Throwing it also skips the
    // reward below.
    const reason = await gk161Verstuur(mail, code, name, track, lap);
    if (reason !== null) throw new Error(reason);
  } else {
    // When gk154DeelLink has no address to give, the game's own page serves instead. If that is
    // empty too, an empty link goes to `wayIn`, which then writes the bare code with the advice
    // where to paste it; its default doesn't step in, since that happens for undefined alone.
    const link = gk154DeelLink(code) || (playPage() && `${playPage()}#vriend=${code}`);
    const question = gkT(
      'Ben jij sneller? ',
      'Are you faster? ',
      'Bist du schneller? ',
      '¿Eres más rápido? ',
    );
    const message = challengeText(circuit, name, '🏁 ') + question + wayIn(code, link);
    // The address takes the number in its international form without the plus, so +32470123456
    // becomes 32470123456. The message must be encoded: a bare `#` from the challenge link would
    // end the query and cut the text off there.
    gk161OpenUrl(`https://wa.me/${number?.slice(1)}?text=${encodeURIComponent(message)}`);
  }
  // Reached once the mail was accepted or WhatsApp was opened; whether the player then presses
  // send there isn't known. The prefixes keep addresses and numbers apart in what gk161Beloon is
  // given, and its answer decides whether there is a reward.
  if (gk161Beloon(mail ? `m:${mail}` : `t:${number}`)) gkDeelBeloning();
  return mail
    ? gkT(
        '✓ Uitnodiging verstuurd! Je vriend krijgt zo een mail.',
        '✓ Invite sent! Your friend will get an e-mail shortly.',
        '✓ Einladung gesendet! Dein Freund bekommt gleich eine Mail.',
        '✓ ¡Invitación enviada! Tu amigo recibirá un correo enseguida.',
      )
    : gkT(
        '✓ WhatsApp is geopend. Druk daar op verzenden.',
        '✓ WhatsApp opened. Press send there.',
        '✓ WhatsApp geöffnet. Drück dort auf Senden.',
        '✓ WhatsApp abierto. Pulsa enviar.',
      );
}

/** The part of the share window that invites somebody; `mails`: the server sends mails. */
export function gk161Bouw(circuit: string, name: HTMLInputElement, mails: boolean): HTMLElement {
  const field = make('input', {
    attr: {
      type: mails ? 'email' : 'tel',
      maxlength: '120',
      autocomplete: 'off',
      autocapitalize: 'off',
      spellcheck: 'false',
      placeholder:
        (mails ? `sam@example.com${gkT(' of ', ' or ', ' oder ', ' o ')}` : '') +
        gkT(EXAMPLE.number, '+44 7700 900123', '+49 151 2345678', '+34 612 345 678'),
    },
  });
  const hint = make('small', { klasse: 'vd-status' });
  const status = statusLine();
  const button = makeButton({ klasse: 'btn plaat' });
  // True from the click until the answer is there. zetKnop reads it, so it has to be set before
  // each call that should show the change.
  let sending = false;
  /** The code under the name that stands in the field now. */
  let ready: string | null = null;
  // Makes the code ahead of the press. The old one is dropped first, so a press in between makes
  // `send` wait for a fresh code instead of using one under the former name. An answer that comes
  // late is ignored: if "Sa" is still being made when the field already says "Sam", the names
  // differ and `ready` is left alone.
  const prepare = async (): Promise<void> => {
    ready = null;
    const typed = name.value;
    const code = await maakVriendCode(circuit, typed);
    if (name.value === typed) ready = code;
  };
  name.addEventListener('input', prepare);
  // The field may hold a name from the start, for which no input event comes.
  void prepare();
  // Derives the button and the hint from the field, the `sending` flag and `mails`; it must run
  // after a change to any of these. With `mails` off, input of the kind 'mail' counts as 'tel?':
  // the button stays disabled, keeps its WhatsApp look, and the hint asks for a number.
  const zetKnop = (): void => {
    const typed = gk161Soort(field.value);
    // Where no mails are sent an address is no way to invite somebody.
    const kind = !mails && typed.startsWith('mail') ? 'tel?' : typed;
    button.disabled = sending || (kind !== 'mail' && kind !== 'tel');
    button.classList.toggle('wa', kind === 'tel' || !mails);
    button.textContent =
      kind === 'tel' || !mails
        ? `💬 ${gkT('Stuur via WhatsApp', 'Send via WhatsApp', 'Per WhatsApp senden', 'Enviar por WhatsApp')}`
        : `📨 ${gkT('Uitnodiging mailen', 'E-mail the invite', 'Einladung mailen', 'Enviar invitación')}`;
    tellStatus(hint, hints()[kind], kind.endsWith('?'));
  };
  // The input is read before anything is awaited, so typing during the sending doesn't change who
  // is invited. The disabled button also stops the Enter key below, which tests for it, so one
  // invite runs at a time.
  button.addEventListener('click', async () => {
    const to = field.value;
    sending = true;
    zetKnop();
    const mail = gk161Mail(to) !== null;
    tellStatus(status, mail ? gkT('Versturen…', 'Sending…', 'Senden…', 'Enviando…') : '');
    try {
      tellStatus(status, await send(circuit, takeName(name.value), to, ready));
      // Emptied after success alone; after a failure the input stays, to be corrected or sent
      // again. Setting the value by script fires no input event, which is why zetKnop is called at
      // the end.
      field.value = '';
    } catch (error) {
      tellStatus(status, gk161Reden(error instanceof Error ? error.message : ''), true);
    }
    sending = false;
    zetKnop();
  });
  field.addEventListener('input', zetKnop);
  field.addEventListener('keydown', (e) => {
    if (e.key === 'Enter' && !button.disabled) button.click();
  });
  // The section isn't in the document until the caller has placed it, and an element outside the
  // document can't take the focus, hence the delay. On touch devices focusing would bring up the
  // on-screen keyboard.
  if (!isTouchDevice()) setTimeout(() => field.focus({ preventScroll: true }), 60);
  zetKnop();
  const label = mails
    ? gkT(
        'E-mail of mobiel nummer van je vriend',
        'Your friend’s e-mail or mobile number',
        'E-Mail oder Handynummer deines Freundes',
        'Correo o móvil de tu amigo',
      )
    : gkT(
        'Mobiel nummer van je vriend',
        'Your friend’s mobile number',
        'Handynummer deines Freundes',
        'Móvil de tu amigo',
      );
  return make('section', { klasse: 'gk-uit' }, labelled(label, field), hint, button, status);
}
