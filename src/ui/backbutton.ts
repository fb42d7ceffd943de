/**
 * The back button of a phone or a browser. While there is something in the game to go back from, the
 * page stands some entries above its own one in the browser's history: a press comes down these first
 * and is answered, and the page goes up again. In the main menu it stands on its own entry, so that
 * one press leaves.
 */
import { playing } from '../core/acts';
import { withoutUsed } from '../core/base/address';
import { guarded } from '../core/base/guard';
import { isRecord } from '../core/base/storage';
import { gkAppNatief } from '../online/away';
import { togglePauze } from '../race/controls/pause';
import { inRace } from '../race/model/phase';
import { state } from '../race/model/state';
import { gkAppPlugin } from './base/app';
import { el } from './base/dom';
import { currentMenu } from './base/menu';
import { screenVisible, wayBack } from './base/screens';
import { START_SCREEN } from './opening';
import { goToMainMenu, hasCrashed } from './pause';

/** One entry more than a press takes: a second press may come before the page is up again. */
const ENTRIES = 2;

/** The window on top, which alone hears keys. */
const topWindow = (): HTMLDialogElement | undefined =>
  [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].at(-1);

/** Past a film, out of a window, out of the race into the pause, or wherever the screen leads back. */
function gkTerugKnop(): void {
  const act = playing();
  const window = topWindow();
  if (act) act.keys?.Escape?.();
  else if (window) {
    // As Escape does; one that has to be answered stays.
    if (window.dispatchEvent(new Event('cancel', { cancelable: true }))) window.close();
  } else if (hasCrashed()) goToMainMenu();
  else if (document.documentElement.classList.contains('race')) {
    if (inRace(state)) togglePauze();
  } else if (!el('gk-race-laden')) {
    const button = wayBack();
    if (button) button.click();
    else if (screenVisible('scr-start')) gkAppPlugin()?.achtergrond();
  }
}

/** Nothing lies over the main menu, or over the start screen. */
function mayLeave(): boolean {
  const act = playing();
  if (act) return act.name === START_SCREEN;
  return (
    screenVisible('scr-start') && currentMenu() === 'hoofd' && !topWindow() && !el('gk-race-laden')
  );
}

/** Where the page stands above its own entry, and how far up the entries go that it made. */
const place = { at: 0, top: 0 };
/** The page is on its way to another entry. */
let moves = false;

/** What the browser keeps with an entry; null where a link to a part of the page made it. */
const entry = (): number | null =>
  isRecord(history.state) && typeof history.state.terug === 'number' ? history.state.terug : null;

/**
 * Goes up when there is something to go back from, and down again in the main menu. Entries are made
 * once: a browser passes over those that a page makes while nobody touches it.
 */
function takePlace(): void {
  const wanted = mayLeave() ? 0 : ENTRIES;
  if (moves || wanted === place.at) return;
  if (wanted <= place.top) {
    moves = true;
    history.go(wanted - place.at);
    return;
  }
  history.replaceState({ terug: place.at }, '');
  while (place.at < wanted) history.pushState({ terug: ++place.at }, '');
  place.top = place.at;
}

/** The page has come to another entry, by itself or by a press. */
function arrive(query: string): void {
  const to = entry();
  const pressed = !moves && to !== null && to < place.at;
  moves = false;
  place.at = to ?? 0;
  if (to === null) place.top = 0;
  // They were made before a switch of language, or before something left the address.
  else if (location.search !== query)
    history.replaceState(history.state, '', location.pathname + query + location.hash);
  if (pressed) guarded('back button', gkTerugKnop);
  takePlace();
}

function followHistory(): void {
  const { search } = location;
  const told = new Set<string>();
  const follow = (): void => guarded('back button', takePlace, told);
  place.at = place.top = entry() ?? 0;
  window.addEventListener('popstate', () =>
    guarded('back button', () => arrive(withoutUsed(search)), told),
  );
  // Another page may have taken the place of the entries above.
  window.addEventListener('pageshow', (e) => {
    if (e.persisted) place.top = place.at;
  });
  const seen = new MutationObserver(follow);
  // Windows come and go in the body; screens, panels and films show in these attributes.
  seen.observe(document.body, { childList: true });
  seen.observe(document.documentElement, {
    subtree: true,
    attributeFilter: ['hidden', 'open', 'inert', 'data-modus'],
  });
  follow();
}

export function startBackButton(): void {
  window.addEventListener('gkterug', gkTerugKnop);
  window.__gkTerugKnop = gkTerugKnop;
  // The app hands over its back button itself.
  if (!gkAppNatief()) followHistory();
}
