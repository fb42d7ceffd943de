/** Challenges a friend with the player's best lap on a circuit. */
import { keuze } from '../../core/base/settings';
import { __t, formatTime, gkT } from '../../core/base/text';
import { lapToShare } from '../../online/friendcode';
import { mailsInvites } from '../../online/invite';
import { circuitById } from '../../track/model/circuits';
import { make, makeButton } from '../base/dom';
import { gk161Bouw } from './invite';
import { copyChallenge, type SentMessage, shareChallenge, takeName } from './message';
import { gkBelUitlegHtml } from './rewards';
import { labelled, nameField, statusLine, tellStatus, vriendDialoog } from './window';

/** Tells how it went; what the browser couldn't copy stands there, selected. */
function showSent({ tekst, fault, copy }: SentMessage, status: HTMLElement): void {
  tellStatus(status, tekst, fault);
  // A field left by an earlier press goes first, so that old text doesn't stay beside a new
  // message. It's looked for in the parent because it's placed as a sibling of the status line.
  status.parentElement?.querySelector('textarea')?.remove();
  // Only undefined means that there is nothing to copy by hand; an empty string would still get a
  // field.
  if (copy === undefined) return;
  const text = make('textarea', { klasse: 'vd-code', attr: { readonly: '' } });
  text.value = copy;
  status.after(text);
  text.select();
}

/**
 * Takes the place of the answer when sending fails, so showSent gets a message either way. As a
 * function it asks for the text at the moment of failure and not when the module loads.
 */
const failed = (): SentMessage => ({
  tekst: gkT('Er ging iets mis.', 'Something went wrong.', 'Etwas ging schief.', 'Algo salió mal.'),
  fault: true,
});

/** A button that sends the challenge one way or the other. */
export function sendButton(
  klasse: string,
  tekst: string,
  send: typeof shareChallenge,
  from: { circuit: string; name: HTMLInputElement; status: HTMLElement },
): HTMLButtonElement {
  // The name is read from the field at the press, so what was typed after the button was made
  // counts.
  const button = makeButton({
    klasse,
    tekst,
    onClick: async () => {
      // Off while the sending runs, so a second press can't start it twice. A rejected send is
      // turned into a message on the next line, so the button comes back after a failure too.
      button.disabled = true;
      const sent = await send(from.circuit, takeName(from.name.value)).catch(failed);
      button.disabled = false;
      showSent(sent, from.status);
    },
  });
  return button;
}

/** Opens the window for a circuit; without a lap there is nothing to share. */
export function openDeelDialoog(circuit: string): void {
  // The lap serves for this check and for the time in the text. The buttons hand on only the
  // circuit's id and the name.
  const lap = lapToShare(circuit);
  if (!lap) return;
  // One field serves the invite form and both buttons, so a name typed once holds for each way of
  // sending.
  const name = nameField(keuze.naam ?? '');
  const status = statusLine();
  const from = { circuit, name, status };
  // Where the browser has no Web Share API, false stands in the list instead of the share button;
  // copying is offered in either case.
  const shares = 'share' in navigator;
  vriendDialoog(
    gkT(
      'Daag een vriend uit',
      'Challenge a friend',
      'Fordere einen Freund heraus',
      'Reta a un amigo',
    ),
    [
      make(
        'div',
        { klasse: 'vd-kolommen' },
        make(
          'div',
          {},
          make(
            'p',
            {},
            gkT(
              'Je vriend racet op ',
              'Your friend races on ',
              'Dein Freund fährt auf ',
              'Tu amigo corre en ',
            ),
            make('b', { tekst: __t(circuitById(circuit).naam) }),
            gkT(
              ' tegen jouw snelste ronde: ',
              ' against your fastest lap: ',
              ' gegen deine schnellste Runde: ',
              ' contra tu vuelta más rápida: ',
            ),
            make('b', { tekst: formatTime(lap.lengte) }),
            '.',
          ),
          labelled(gkT('Jouw naam', 'Your name', 'Dein Name', 'Tu nombre'), name),
          gkBelUitlegHtml(),
        ),
        make(
          'div',
          {},
          gk161Bouw(circuit, name, mailsInvites()),
          make('small', {
            tekst: gkT(
              'Of deel het zelf (dat levert geen beloning op):',
              'Or share it yourself (no reward for that):',
              'Oder teile selbst (ohne Belohnung):',
              'O compártelo tú (sin recompensa):',
            ),
          }),
          make(
            'div',
            { klasse: 'vd-knoppen' },
            shares &&
              sendButton(
                'btn ghost',
                `📤 ${gkT('Delen', 'Share', 'Teilen', 'Compartir')}`,
                shareChallenge,
                from,
              ),
            sendButton(
              'btn ghost',
              `📋 ${gkT('Kopieer de uitdaging', 'Copy the challenge', 'Herausforderung kopieren', 'Copiar el reto')}`,
              copyChallenge,
              from,
            ),
          ),
          status,
          make(
            'small',
            {},
            gkT(
              'Je vriend opent de link, of plakt het bericht in de game onder ',
              'Your friend opens the link, or pastes the message in the game under ',
              'Dein Freund öffnet den Link oder fügt die Nachricht im Spiel ein, unter ',
              'Tu amigo abre el enlace o pega el mensaje en el juego, en ',
            ),
            make('b', { tekst: __t('Tijden & vrienden') }),
            '.',
          ),
        ),
      ),
    ],
    'vd-delen',
  );
}
