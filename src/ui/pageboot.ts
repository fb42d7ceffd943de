import { bezoek } from '../core/storage';

/** Straight to the menu after the opening, for one visit. */
const SNELMENU = 'gk-snelmenu';

/** What the page knows about how it was opened. */
export interface Aankomst {
  /** runs inside the native app */
  app: boolean;
  /** the address after "?" and after "#" */
  zoek: string;
  hash: string;
  /** address of the page before this one, and of this one */
  verwijzer: string;
  adres: string;
  /** the visitor has already clicked or typed here */
  aangeraakt: boolean;
  snelmenu: boolean;
}

/** Whether the opening may start by itself: the visitor has shown that they want to play. */
export function beginVanzelf(a: Aankomst): boolean {
  if (a.app || a.zoek.includes('intro=tik') || a.zoek.includes('debug')) return false;
  if (a.aangeraakt || a.snelmenu || /access_token=|error_description=/.test(a.hash)) return true;
  try {
    const van = new URL(a.verwijzer);
    const naar = new URL(a.adres);
    return van.origin === naar.origin && van.pathname !== naar.pathname;
  } catch {
    // no referrer, or one that can't be read
    return false;
  }
}

/** The first thing that runs: marks on the page that its styles and the opening go by. */
export function startPagina(): void {
  const wortel = document.documentElement.classList;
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
  if (app) wortel.add('gk-app', 'gk-app-start');
  else if (/[?&]installeer=1/.test(location.search)) bezoek.schrijf(SNELMENU, '1');
  const vanzelf = beginVanzelf({
    app,
    zoek: location.search,
    hash: location.hash,
    verwijzer: document.referrer,
    adres: location.href,
    aangeraakt: navigator.userActivation?.hasBeenActive ?? false,
    snelmenu: bezoek.lees(SNELMENU) !== null,
  });
  if (vanzelf) wortel.add('gk-auto');
}
