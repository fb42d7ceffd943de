/** Signing in away from the game: at Google, or by the link of a mail; and the way back. */
import { isRecord, readJson, store } from '../core/base/storage';
import { readAddress } from './config';
import type { AccountUser } from './session';

const setting = (value: unknown): string => String(value ?? '').replace(/\/$/, '');
/** The maker's websites, and the id of the native app: settings of the build, each may be missing. */
const makerSite = (): string => setting(import.meta.env?.VITE_MAKER_URL);
const reserveSite = (): string => setting(import.meta.env?.VITE_RESERVE_URL);
const appId = (): string => setting(import.meta.env?.VITE_APP_ID);

const hostOf = (address: string): string => readAddress(address)?.hostname ?? '';

/** The native app's own kind of link, which leads back into it. */
export const GK_APP_TERUG = (): string => `${appId()}://auth`;
/** Of the browser that the app opens. */
const BAR_COLOUR = '#12070a';

export function gkAppNatief(): boolean {
  try {
    return window.Capacitor?.isNativePlatform?.() ?? false;
  } catch {
    return false;
  }
}

export const gkAppPlug = <K extends keyof AppPlugins>(name: K): AppPlugins[K] =>
  window.Capacitor?.Plugins?.[name];

const gkAppGoogleKan = (): boolean =>
  gkAppNatief() && !!appId() && !!gkAppPlug('Browser') && !!gkAppPlug('App');

/** Google knows the maker's sites alone; a game that somebody else hosts offers e-mail. */
export function gkAccGoogleKan(): boolean {
  if (gkAppNatief()) return gkAppGoogleKan();
  if (location.protocol !== 'https:') return false;
  const maker = hostOf(makerSite());
  const host = location.hostname;
  return (
    (maker !== '' && (host === maker || host.endsWith(`.${maker}`))) ||
    host === hostOf(reserveSite())
  );
}

/** Where a sign-in leads back to. */
export function gkAccTerugUrl(): string {
  if (gkAppGoogleKan()) return GK_APP_TERUG();
  if (gkAppNatief()) return `${makerSite()}/spelen/grimmox-korvel/`;
  return location.origin + location.pathname;
}

/** Leaves for a sign-in address. */
export async function gkAccGaNaar(url: string): Promise<void> {
  if (gkAppGoogleKan()) {
    try {
      await gkAppPlug('Browser')?.open({
        url,
        presentationStyle: 'popover',
        toolbarColor: BAR_COLOUR,
      });
      return;
    } catch (error) {
      console.warn('sign-in', error);
    }
  }
  location.assign(url);
}

/** What this device has asked for: a return that answers it needs no question. */
const ASKED = 'gk-acc-gevraagd';
/** How long one may be away at Google (ms). */
const AWAY = 600_000;

export const rememberGoogle = (): void =>
  store.write(ASKED, JSON.stringify({ google: Date.now() }));
export const rememberMail = (email: string): void =>
  store.write(ASKED, JSON.stringify({ email: email.toLowerCase() }));

/**
 * Whether a return with this account's tokens was asked for here. Anybody can make a link that signs
 * the player in to an account of theirs, and so gets hold of what is earned from then on.
 */
export function wasAskedFor({ email, provider }: AccountUser): boolean {
  const asked = readJson(ASKED);
  if (!isRecord(asked)) return false;
  store.erase(ASKED);
  if (asked.email === email.toLowerCase()) return true;
  const since = Date.now() - Number(asked.google);
  return provider === 'google' && since >= 0 && since < AWAY;
}
