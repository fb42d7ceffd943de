/** What happens to the page before the game is loaded. */
import { visitStore } from '../core/base/storage';
import { GK_ACC_HASH, takeReturn } from '../online/signinreturn';

/** Straight to the menu after the opening, for one visit. */
const QUICK_MENU_KEY = 'gk-snelmenu';

/** Answers once whether this visit was told to go straight to the menu. */
export function takeQuickMenu(): boolean {
  const told = visitStore.read(QUICK_MENU_KEY) !== null;
  visitStore.erase(QUICK_MENU_KEY);
  return told;
}

/** What the page knows about how it was opened. */
export interface Arrival {
  /** runs inside the native app */
  app: boolean;
  /** the address after "?" and after "#" */
  zoek: string;
  hash: string;
  /** address of the page before this one, and of this one */
  referrer: string;
  adres: string;
  /** the visitor has already clicked or typed here */
  touched: boolean;
  snelmenu: boolean;
}

/** Whether the opening may start by itself: the visitor has shown that they want to play. */
export function mayBeginAlone(a: Arrival): boolean {
  if (a.app || a.zoek.includes('intro=tik') || a.zoek.includes('debug')) return false;
  if (a.zoek.includes('autostart=1')) return true;
  if (a.touched || a.snelmenu || /access_token=|error_description=/.test(a.hash)) return true;
  try {
    const from = new URL(a.referrer);
    const to = new URL(a.adres);
    return from.origin === to.origin && from.pathname !== to.pathname;
  } catch {
    // no referrer, or one that can't be read
    return false;
  }
}

/** The first thing that runs: marks on the page that its styles and the opening go by. */
export function startPage(): void {
  const root = document.documentElement.classList;
  window.addEventListener('beforeinstallprompt', (e) => {
    e.preventDefault();
    window.__gkInstallPrompt = e;
  });
  let app = false;
  try {
    app = window.Capacitor?.isNativePlatform?.() ?? false;
  } catch {
    // not in the app
  }
  const { hash } = location;
  takeReturn();
  if (app) root.add('gk-app', 'gk-app-start');
  else if (GK_ACC_HASH || /[?&]installeer=1/.test(location.search))
    visitStore.write(QUICK_MENU_KEY, '1');
  const byItself = mayBeginAlone({
    app,
    zoek: location.search,
    hash,
    referrer: document.referrer,
    adres: location.href,
    touched: navigator.userActivation?.hasBeenActive ?? false,
    snelmenu: visitStore.read(QUICK_MENU_KEY) !== null,
  });
  if (byItself) root.add('gk-auto');
}
