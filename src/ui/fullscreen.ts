import { isAanraak } from '../core/device';
import { fitCanvases } from '../core/fit';
import { keuze } from '../core/settings';
import { __t } from '../core/text';
import { el, icoon, knop, maak, moet } from './dom';
import { schermZichtbaar } from './screens';

/** Older Safari has these under names of its own. */
interface Oud {
  webkitRequestFullscreen?: () => void;
  webkitExitFullscreen?: () => void;
  webkitFullscreenElement?: Element | null;
  webkitFullscreenEnabled?: boolean;
}
const pagina = (): HTMLElement & Oud => document.documentElement;
const doc = (): Document & Oud => document;

const isVol = (): boolean => !!(doc().fullscreenElement ?? doc().webkitFullscreenElement);
const kanVol = (): boolean =>
  !!(pagina().requestFullscreen ?? pagina().webkitRequestFullscreen) &&
  (doc().fullscreenEnabled ?? doc().webkitFullscreenEnabled) !== false;

/** Full screen, and on a phone on its side; what the browser refuses stays as it was. */
async function naarVol(): Promise<boolean> {
  try {
    if (pagina().requestFullscreen) await pagina().requestFullscreen({ navigationUI: 'hide' });
    else pagina().webkitRequestFullscreen?.();
  } catch {
    return false;
  }
  const stand = screen.orientation as ScreenOrientation & { lock?: (s: string) => Promise<void> };
  await stand?.lock?.('landscape').catch(() => {});
  return true;
}

async function uitVol(): Promise<void> {
  try {
    if (doc().exitFullscreen) await doc().exitFullscreen();
    else doc().webkitExitFullscreen?.();
  } catch {
    // it was over already
  }
}

const wissel = (): void => void (isVol() ? uitVol() : naarVol());

function teken(): void {
  const vol = isVol();
  document.documentElement.classList.toggle('vol', vol);
  const k = el('btn-volscherm');
  if (k) {
    const tekst = __t(vol ? 'Klein scherm' : 'Volledig scherm');
    k.hidden = !kanVol();
    k.setAttribute('aria-label', tekst);
    k.replaceChildren(icoon(vol ? 'klein' : 'vol'), maak('span', { tekst }));
  }
  zwevend();
  setTimeout(fitCanvases, 60);
}

/** The button for screens too low for the bar; the picker has no room for it. */
function zwevend(): void {
  const k = el('btn-vol-zwevend');
  if (!k) return;
  const balk = el('topbar');
  const zonderBalk = !balk || getComputedStyle(balk).display === 'none';
  const menu = schermZichtbaar('scr-start') || schermZichtbaar('scr-pauze');
  k.hidden = !(kanVol() && !isVol() && zonderBalk && menu && !el('opening'));
}

let gelukt = false;

/**
 * On a touch screen the race fills the whole screen: asked at a touch, since browsers allow it at no
 * other time. Once it has worked it isn't asked again, so that leaving it by hand holds.
 */
export function volschermBijRace(): void {
  if (gelukt || isVol() || !kanVol()) return;
  if (!isAanraak() && keuze.besturing !== 'mobiel') return;
  void naarVol().then((goed) => {
    gelukt ||= goed;
  });
}

export function startVolscherm(): void {
  moet('stage').append(
    knop(
      {
        id: 'btn-vol-zwevend',
        klasse: 'bar-knop',
        attr: { 'aria-label': __t('Volledig scherm'), hidden: '' },
        klik: wissel,
      },
      icoon('vol'),
    ),
  );
  el('btn-volscherm')?.addEventListener('click', wissel);
  document.addEventListener('fullscreenchange', teken);
  document.addEventListener('webkitfullscreenchange', teken);
  window.addEventListener('resize', teken);
  window.addEventListener('gt-taal', teken);
  document.addEventListener('touchend', volschermBijRace, { passive: true });
  teken();
}

/** The floating button follows the screens. */
export const volschermBij = zwevend;
