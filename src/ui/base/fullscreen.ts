/** Full screen, by itself and by its button. */
import { playing } from '../../core/acts';
import { isTouchDevice } from '../../core/base/device';
import { gk164KanVol } from '../../core/base/platform';
import { keuze } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import { fitCanvases } from '../../core/picture/fit';
import { pauseRace } from '../../race/controls/pause';
import { el, make, makeButton, makeIcon, mustFind } from './dom';
import { screenVisible } from './screens';

/** Older Safari has these under names of its own. */
interface OldFullscreen {
  webkitRequestFullscreen?: () => void;
  webkitExitFullscreen?: () => void;
  webkitFullscreenElement?: Element | null;
}
const pageRoot = (): HTMLElement & OldFullscreen => document.documentElement;
const doc = (): Document & OldFullscreen => document;

const isFull = (): boolean => !!(doc().fullscreenElement ?? doc().webkitFullscreenElement);

/** What the buttons do where the browser has no full screen; absent: they aren't there. */
let otherwise: (() => void) | null = null;

/** Gives the buttons something else to do. */
export function insteadOfFullscreen(work: () => void): void {
  otherwise = work;
  draw();
}

/** Full screen, and on a phone on its side; what the browser refuses stays as it was. */
async function goFull(): Promise<void> {
  try {
    const root = pageRoot();
    if (root.requestFullscreen) await root.requestFullscreen({ navigationUI: 'hide' });
    else root.webkitRequestFullscreen?.();
  } catch {
    return;
  }
  const stand = screen.orientation as ScreenOrientation & { lock?: (s: string) => Promise<void> };
  await stand?.lock?.('landscape').catch(() => {});
}

async function leaveFull(): Promise<void> {
  try {
    const page = doc();
    if (page.exitFullscreen) await page.exitFullscreen();
    else page.webkitExitFullscreen?.();
  } catch {
    // it was over already
  }
}

function wissel(): void {
  if (otherwise) otherwise();
  else void (isFull() ? leaveFull() : goFull());
}

/**
 * The page has come to lie over what opened while it went full: windows would still take every touch.
 * Only what comes into the document anew comes to lie on top again.
 */
function liftWindows(): void {
  const { activeElement } = document;
  for (const layer of document.querySelectorAll<HTMLElement>('dialog[open], [popover]')) {
    layer.replaceWith(layer);
    if (layer instanceof HTMLDialogElement) {
      layer.removeAttribute('open');
      layer.showModal();
    } else layer.showPopover?.();
  }
  if (activeElement instanceof HTMLElement) activeElement.focus({ preventScroll: true });
}

const hasButton = (): boolean => otherwise !== null || gk164KanVol();

function draw(): void {
  const full = isFull();
  const root = document.documentElement.classList;
  const was = root.contains('vol');
  root.toggle('vol', full);
  // What was touched before that asks for nothing any more.
  if (was !== full) clearTimeout(asks);
  if (was && !full) fullscreenOver();
  if (full && !was) liftWindows();
  const k = el('btn-volscherm');
  if (k) {
    const tekst = __t(full ? 'Klein scherm' : 'Volledig scherm');
    k.hidden = !hasButton();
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
  const withoutBar = !el('btn-volscherm')?.offsetParent;
  const menu = screenVisible('scr-start') || screenVisible('scr-pauze');
  k.hidden = !(hasButton() && !isFull() && withoutBar && menu && !playing());
}

/**
 * A phone leaves full screen by itself when a call, another app or its lock comes in front. The page
 * hears of the two within this time, in any order (ms).
 */
const TOGETHER = 2000;
/** What a touch opens comes with the click that follows it, within this time (ms). */
const OPENS = 100;
let asks: ReturnType<typeof setTimeout> | undefined;
/** When full screen was last left, and when the page last came or went (ms). */
const times = { left: Number.NEGATIVE_INFINITY, turned: Number.NEGATIVE_INFINITY };
/** The player himself left full screen last. */
let byHand = false;

function compareTimes(): void {
  if (Math.abs(times.left - times.turned) < TOGETHER) byHand = false;
}

/** Browsers leave full screen with the key that pauses the race, and keep it for themselves. */
function fullscreenOver(): void {
  times.left = performance.now();
  byHand = !document.hidden;
  compareTimes();
  pauseRace();
}

function pageComesOrGoes(): void {
  times.turned = performance.now();
  compareTimes();
  draw();
}

/**
 * On a touch screen the race fills the whole screen: asked at a touch, since browsers allow it at no
 * other time. Who has left it by hand isn't asked again.
 */
export function volschermBijRace(): void {
  // Who has just left it: the browser tells that a moment later.
  const isLeaving = document.documentElement.classList.contains('vol');
  if (byHand || isFull() || isLeaving || !gk164KanVol()) return;
  if (!isTouchDevice() && keuze.besturing !== 'mobiel') return;
  // Whoever reads or writes in a window goes on with it.
  if (document.querySelector('dialog[open]')) return;
  void goFull();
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
  document.addEventListener('visibilitychange', pageComesOrGoes);
  window.addEventListener('resize', draw);
  window.addEventListener('gt-taal', draw);
  const touched = (): void => {
    clearTimeout(asks);
    asks = setTimeout(volschermBijRace, OPENS);
  };
  document.addEventListener('touchend', touched, { passive: true });
  draw();
}

/** The floating button follows the screens. */
export const updateFullscreenButton = zwevend;
