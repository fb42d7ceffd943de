/** The window about the game on a computer: installs it, or tells how. */
import { isTouchDevice } from '../../core/base/device';
import { reportFault } from '../../core/base/guard';
import { gk164IOS, gk164Standalone } from '../../core/base/platform';
import { gkT } from '../../core/base/text';
import { make, makeButton, setText } from '../base/dom';
import { installCard } from './card';
import { gk164IosUitleg } from './iphone';
import { acceptOffer, offer, takeOffer } from './offer';

/** How often, and how many times, it is looked whether the browser still comes with an offer (ms). */
const LOOKS = { every: 500, times: 8 };

/**
 * A bare string stays plain text and a string in an array of one becomes bold, so a sentence can
 * be written as a row of pieces in reading order.
 */
const stressed = (...words: (string | [string])[]): (Node | string)[] =>
  words.map((w) => (typeof w === 'string' ? w : make('b', { tekst: w[0] })));

/** What helps in a browser that makes no offer. */
function advice(): (Node | string)[] {
  // The cases go from narrow to wide and the first that fits wins: browsers named as unable to
  // install, touch devices with an app address from the build, other touch devices, and then
  // computers.
  const agent = navigator.userAgent;
  // Chrome and Edge carry 'Safari/' in their user agent as well, so the word counts as Safari only
  // when their own names are absent.
  const safari = agent.includes('Safari/') && !/Chrome|Chromium|Edg\//.test(agent);
  if (agent.includes('Firefox/') || safari)
    return stressed(
      gkT(
        'Deze browser kan games niet installeren. Open deze pagina in ',
        'This browser can’t install games. Open this page in ',
        'Dieser Browser kann keine Spiele installieren. Öffne diese Seite in ',
        'Este navegador no puede instalar juegos. Abre esta página en ',
      ),
      ['Chrome'],
      gkT(' of ', ' or ', ' oder ', ' o '),
      ['Edge'],
      gkT(
        ' en klik op Download voor pc.',
        ' and click Download for PC.',
        ' und klicke auf Download für PC.',
        ' y haz clic en Descargar para PC.',
      ),
    );
  // When the build gives no usable address, a touch device falls through to the advice about the
  // browser's menu below.
  const address: unknown = import.meta.env.VITE_ANDROID_APP_URL;
  if (isTouchDevice() && typeof address === 'string' && /^https?:/.test(address))
    return [
      ...stressed(
        gkT(
          'Op een Android-telefoon kun je beter de ',
          'On an Android phone you had better download the ',
          'Auf einem Android-Handy lädst du besser die ',
          'En un móvil Android es mejor descargar la ',
        ),
        [gkT('Android-app', 'Android app', 'Android-App', 'app de Android')],
        gkT(' downloaden op ', ' at ', ' herunter: ', ' en '),
      ),
      make('a', {
        tekst: address.replace(/^https?:\/\/|\/$/g, ''),
        attr: { href: address, target: '_blank', rel: 'noopener' },
      }),
    ];
  // The type is spelled out because TypeScript would otherwise infer string[], which stressed()
  // doesn't take.
  const entry: [string] = [
    gkT('App installeren', 'Install app', 'App installieren', 'Instalar app'),
  ];
  if (isTouchDevice())
    return stressed(
      gkT(
        'Staat hij er al op? Dan zie je hem op je beginscherm. Anders: kies in het menu ',
        'Already installed? Then it is on your home screen. If not: in the menu ',
        'Schon installiert? Dann ist es auf deinem Startbildschirm. Sonst: Wähle im Menü ',
        '¿Ya está instalado? Lo verás en tu pantalla de inicio. Si no: en el menú ',
      ),
      ['⋮'],
      gkT(' ', ' choose ', ' ', ' elige '),
      entry,
      '.',
    );
  return stressed(
    gkT(
      'Staat hij er al op? Dan zie je hem op je bureaublad. Anders: klik rechts in de adresbalk op het icoon ',
      'Already installed? Then it is on your desktop. If not: at the right of the address bar, click the icon ',
      'Schon installiert? Dann ist es auf deinem Desktop. Sonst: Klicke rechts in der Adressleiste auf das Symbol ',
      '¿Ya está instalado? Lo verás en tu escritorio. Si no: a la derecha de la barra de direcciones, haz clic en el icono ',
    ),
    [`⊕ ${gkT('Installeren', 'Install', 'Installieren', 'Instalar')}`],
    gkT(', of in het menu ', ', or in the menu ', ', oder im Menü ', ', o en el menú '),
    ['⋮'],
    gkT(' op ', ' on ', ' auf ', ' en '),
    entry,
    '.',
  );
}

/** Opens the window; `changed` hears when the offer was taken. */
export function gk165Venster(changed: () => void): void {
  // On this branch no card is made and `changed` is never called: the other explanation takes over
  // completely.
  if (gk164IOS()) {
    gk164IosUitleg();
    return;
  }
  takeOffer();
  const actions = make('div', { klasse: 'gk-inst-knoppen' });
  const note = make('p', { klasse: 'gk-inst-noot', attr: { role: 'status' } });
  // `card` is declared further down. That works because it is read only when the button is
  // pressed, and by then the card exists.
  const closes = (tekst: string, main = false): HTMLElement =>
    makeButton({ klasse: main ? 'btn plaat' : 'btn ghost', tekst, onClick: () => card.close() });
  const inBrowser = (): HTMLElement =>
    closes(
      gkT(
        'Nu in de browser spelen',
        'Play in the browser now',
        'Jetzt im Browser spielen',
        'Jugar ahora en el navegador',
      ),
    );

  const install = async (): Promise<void> => {
    try {
      // When the answer is no, the buttons and the note stay as they are and `changed` hears
      // nothing.
      if (!(await acceptOffer())) return;
      actions.replaceChildren(inBrowser());
      setText(
        note,
        gkT(
          '✓ Geïnstalleerd! Je vindt Grimmox Korvel 868 op je bureaublad en in het startmenu.',
          '✓ Installed! You find Grimmox Korvel 868 on your desktop and in the start menu.',
          '✓ Installiert! Du findest Grimmox Korvel 868 auf dem Desktop und im Startmenü.',
          '✓ ¡Instalado! Encontrarás Grimmox Korvel 868 en el escritorio y en el menú de inicio.',
        ),
      );
      // Stands inside the try, so a fault thrown by the caller's function is reported just like
      // one from installing.
      changed();
    } catch (fault) {
      reportFault('v165', fault);
    }
  };

  const card = installCard(
    'gk-pc-inst',
    gkT(
      'Grimmox Korvel 868 op je pc',
      'Grimmox Korvel 868 on your PC',
      'Grimmox Korvel 868 auf deinem PC',
      'Grimmox Korvel 868 en tu PC',
    ),
    make('img', { attr: { src: './icoon-192.png', width: '72', height: '72', alt: '' } }),
    make('p', {
      tekst: gkT(
        'Eigen icoon op je bureaublad, eigen venster, updates gaan vanzelf. Gratis en zonder reclame.',
        'Its own icon on your desktop, its own window, updates by themselves. Free and without ads.',
        'Eigenes Symbol auf dem Desktop, eigenes Fenster, Updates von selbst. Kostenlos und ohne Werbung.',
        'Su propio icono en el escritorio, su propia ventana y se actualiza solo. Gratis y sin anuncios.',
      ),
    }),
    actions,
    note,
  );

  /** True once it is clear what can be done here. */
  const settled = (): boolean => {
    // Comes before the question of an offer: whoever already plays in the installed version gets a
    // button to go on playing, even if an offer should exist.
    if (gk164Standalone()) {
      actions.replaceChildren(closes(`✓ ${gkT('Spelen', 'Play', 'Spielen', 'Jugar')}`, true));
      setText(
        note,
        gkT(
          'Je speelt al in de geïnstalleerde versie.',
          'You are already playing the installed version.',
          'Du spielst schon die installierte Version.',
          'Ya estás jugando a la versión instalada.',
        ),
      );
      return true;
    }
    // Nothing has been touched at this point, so a look that finds no offer leaves the waiting
    // text standing and can be repeated.
    if (!offer()) return false;
    const button = makeButton({
      klasse: 'btn plaat',
      tekst: `💻 ${gkT('Installeren', 'Install', 'Installieren', 'Instalar')}`,
      onClick: () => void install(),
    });
    actions.replaceChildren(button, inBrowser());
    setText(
      note,
      gkT(
        'Je browser vraagt daarna nog één keer of je het zeker weet.',
        'Your browser then asks once more whether you are sure.',
        'Dein Browser fragt danach noch einmal nach.',
        'Tu navegador te lo preguntará una vez más.',
      ),
    );
    // Comes after the button is put in the card, because an element outside the document can't
    // take the focus.
    button.focus();
    return true;
  };
  // The first look happens at once. If it settles things, the waiting text never shows and no
  // timer starts.
  if (settled()) return;
  setText(
    note,
    gkT(
      'Even kijken wat je browser kan…',
      'Checking what your browser can do…',
      'Mal sehen, was dein Browser kann…',
      'Viendo qué puede hacer tu navegador…',
    ),
  );
  // Counts only the looks by the timer. With 8 looks 500 ms apart, the last one comes about 4000
  // ms after opening, and if that fails too the advice appears.
  let left = LOOKS.times;
  const timer = setInterval(() => {
    // Closing the card takes it out of the document, which ends the timer at its next turn. That
    // is checked first, so settled() no longer fills a card that is gone. The count below goes
    // down only after a look without result.
    if (!card.isConnected || settled()) clearInterval(timer);
    else if (--left === 0) {
      clearInterval(timer);
      actions.replaceChildren(inBrowser());
      // Replaces the waiting text with a mix of strings and elements, which is why the children
      // are set here and not just a text.
      note.replaceChildren(...advice());
    }
  }, LOOKS.every);
}
