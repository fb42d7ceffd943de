/** Full screen, by itself and by its button. */
import { playing } from '../../core/acts';
import { isTouchDevice } from '../../core/base/device';
import { keuze } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import { fitCanvases } from '../../core/picture/fit';
import { el, make, makeButton, makeIcon, mustFind } from './dom';
import { screenVisible } from './screens';

/** Older Safari has these under names of its own. */
interface OldFullscreen {
  webkitRequestFullscreen?: () => void;
  webkitExitFullscreen?: () => void;
  webkitFullscreenElement?: Element | null;
  webkitFullscreenEnabled?: boolean;
}
const pageRoot = (): HTMLElement & OldFullscreen => document.documentElement;
const doc = (): Document & OldFullscreen => document;

const isFull = (): boolean => !!(doc().fullscreenElement ?? doc().webkitFullscreenElement);
const canGoFull = (): boolean =>
  !!(pageRoot().requestFullscreen ?? pageRoot().webkitRequestFullscreen) &&
  (doc().fullscreenEnabled ?? doc().webkitFullscreenEnabled) !== false;

/** Full screen, and on a phone on its side; what the browser refuses stays as it was. */
async function goFull(): Promise<boolean> {
  try {
    if (pageRoot().requestFullscreen) await pageRoot().requestFullscreen({ navigationUI: 'hide' });
    else pageRoot().webkitRequestFullscreen?.();
  } catch {
    return false;
  }
  const stand = screen.orientation as ScreenOrientation & { lock?: (s: string) => Promise<void> };
  await stand?.lock?.('landscape').catch(() => {});
  return true;
}

async function leaveFull(): Promise<void> {
  try {
    if (doc().exitFullscreen) await doc().exitFullscreen();
    else doc().webkitExitFullscreen?.();
  } catch {
    // it was over already
  }
}

const wissel = (): void => void (isFull() ? leaveFull() : goFull());

function draw(): void {
  const full = isFull();
  document.documentElement.classList.toggle('vol', full);
  const k = el('btn-volscherm');
  if (k) {
    const tekst = __t(full ? 'Klein scherm' : 'Volledig scherm');
    k.hidden = !canGoFull();
    k.setAttribute('aria-label', tekst);
    k.replaceChildren(makeIcon(full ? 'klein' : 'vol'), make('span', { tekst }));
  }
  zwevend();
  setTimeout(fitCanvases, 60);
}

/** The button for screens too low for the bar; the picker has no room for it. */
function zwevend(): void {
  const k = el('btn-vol-zwevend');
  if (!k) return;
  const beam = el('topbar');
  const withoutBar = !beam || getComputedStyle(beam).display === 'none';
  const menu = screenVisible('scr-start') || screenVisible('scr-pauze');
  k.hidden = !(canGoFull() && !isFull() && withoutBar && menu && !playing());
}

let succeeded = false;

/**
 * On a touch screen the race fills the whole screen: asked at a touch, since browsers allow it at no
 * other time. Once it has worked it isn't asked again, so that leaving it by hand holds.
 */
export function volschermBijRace(): void {
  if (succeeded || isFull() || !canGoFull()) return;
  if (!isTouchDevice() && keuze.besturing !== 'mobiel') return;
  void goFull().then((ok) => {
    succeeded ||= ok;
  });
}

export function startFullscreen(): void {
  mustFind('stage').append(
    makeButton(
      {
        id: 'btn-vol-zwevend',
        klasse: 'bar-knop',
        attr: { 'aria-label': __t('Volledig scherm'), hidden: '' },
        onClick: wissel,
      },
      makeIcon('vol'),
    ),
  );
  el('btn-volscherm')?.addEventListener('click', wissel);
  document.addEventListener('fullscreenchange', draw);
  document.addEventListener('webkitfullscreenchange', draw);
  window.addEventListener('resize', draw);
  window.addEventListener('gt-taal', draw);
  document.addEventListener('touchend', volschermBijRace, { passive: true });
  draw();
}

/** The floating button follows the screens. */
export const updateFullscreenButton = zwevend;
