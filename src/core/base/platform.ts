/** Where the page runs: as a web page of its own, installed, on an iPhone, or inside something else. */

/** Parts of the names of hosts that carry the game inside a page of theirs; a setting of the build. */
const EMBEDDING_HOSTS = String(import.meta.env?.VITE_EMBEDDING_HOSTS ?? '')
  .split(',')
  .map((part) => part.trim())
  .filter(Boolean);

const inNativeApp = (): boolean => {
  try {
    return window.Capacitor?.isNativePlatform?.() ?? false;
  } catch {
    return false;
  }
};

/** A web page of its own on a public address, which can be installed. */
export const gk164Web = (): boolean =>
  !inNativeApp() &&
  /^https?:$/.test(location.protocol) &&
  ![...EMBEDDING_HOSTS, 'localhost', '127.0.0.1'].some((p) => location.hostname.includes(p)) &&
  window.top === window;

/** The page on the maker's website where everybody can play; empty where none is told. */
export const playPage = (): string => {
  const site = String(import.meta.env?.VITE_MAKER_URL ?? '').replace(/\/$/, '');
  return site && `${site}/spelen/grimmox-korvel/`;
};

/** Where a friend finds the game that runs here; empty where there is no such address. */
export const pageForFriends = (): string => {
  if (inNativeApp()) return playPage();
  return gk164Web() ? location.origin + location.pathname : '';
};

/** Older Safari has these under names of its own. */
interface OldFullscreen {
  webkitRequestFullscreen?: () => void;
  webkitFullscreenEnabled?: boolean;
}

const fullscreenRequest = (): unknown => {
  const root: HTMLElement & OldFullscreen = document.documentElement;
  return root.requestFullscreen ?? root.webkitRequestFullscreen;
};

/** The page may ask for the full screen. */
export const gk164KanVol = (): boolean => {
  const doc: Document & OldFullscreen = document;
  return !!fullscreenRequest() && (doc.fullscreenEnabled ?? doc.webkitFullscreenEnabled) !== false;
};

/** An iPhone or iPad, also one that calls itself a Mac. */
export const gk164IOS = (): boolean =>
  /iPhone|iPod|iPad/.test(navigator.userAgent) ||
  (navigator.userAgent.includes('Macintosh') &&
    navigator.maxTouchPoints > 1 &&
    !fullscreenRequest());

/** Started from the home screen or the desktop, in a window of its own. */
export function gk164Standalone(): boolean {
  try {
    return (
      (navigator as Navigator & { standalone?: boolean }).standalone === true ||
      matchMedia('(display-mode: standalone), (display-mode: fullscreen)').matches
    );
  } catch {
    return false;
  }
}
