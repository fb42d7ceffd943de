/** Makes the game installable, and offers it where the browser does. */
import './install.css';
import { addressValue, dropAddressValue } from '../../core/base/address';
import { isTouchDevice } from '../../core/base/device';
import { reportFault } from '../../core/base/guard';
import { gk164IOS, gk164KanVol, gk164Standalone, gk164Web } from '../../core/base/platform';
import { gkT } from '../../core/base/text';
import { el, makeButton, setText } from '../base/dom';
import { insteadOfFullscreen } from '../base/fullscreen';
import { showNotice } from '../base/notice';
import { gk165Venster } from './download';
import { gk164IosUitleg, tipOnce } from './iphone';
import { acceptOffer, dropOffer, offer, takeOffer } from './offer';

/** The button in the top bar follows the browser's offer. */
function gk164Knop(): void {
  const wanted = offer() !== null && !gk164Standalone();
  const before = el('btn-volscherm');
  let button = el('gk-installeer');
  if (!button && wanted && before) {
    button = makeButton({ id: 'gk-installeer', klasse: 'bar-knop', onClick: install });
    before.before(button);
  }
  if (!button) return;
  button.hidden = !wanted;
  setText(
    button,
    isTouchDevice()
      ? `📲 ${gkT('Installeer', 'Install', 'Installieren', 'Instalar')}`
      : `💻 ${gkT('Installeer op je pc', 'Install on your PC', 'Auf dem PC installieren', 'Instalar en tu PC')}`,
  );
}

async function install(): Promise<void> {
  try {
    await acceptOffer();
  } catch (fault) {
    reportFault('v164 installeer', fault);
  }
  gk164Knop();
}

function listen(): void {
  navigator.serviceWorker
    ?.register('./sw-pwa.js')
    .catch((fault: unknown) => reportFault('v164 sw', fault));
  // The page's first listener has put the offer aside by then.
  const take = (): void => {
    takeOffer();
    gk164Knop();
  };
  window.addEventListener('beforeinstallprompt', take);
  window.addEventListener('gt-taal', gk164Knop);
  window.addEventListener('appinstalled', () => {
    dropOffer();
    gk164Knop();
    showNotice(
      `✓ ${gkT('Grimmox Korvel 868 staat nu op je pc', 'Grimmox Korvel 868 is now installed', 'Grimmox Korvel 868 ist jetzt installiert', 'Grimmox Korvel 868 ya está instalado')}`,
    );
  });
  take();
}

/** The address asks for the window. */
let waits = false;

/** Opens it once the menu is free and a new player has been welcomed; answers whether it did. */
export function installWindowNow(): boolean {
  if (!waits) return false;
  waits = false;
  dropAddressValue('installeer');
  gk165Venster(gk164Knop);
  return true;
}

export function startInstall(): void {
  if (gk164Web()) listen();
  if (gk164IOS() && !gk164KanVol() && !gk164Standalone()) {
    insteadOfFullscreen(gk164IosUitleg);
    tipOnce();
  }
  waits = addressValue('installeer') === '1';
}
