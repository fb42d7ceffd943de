/** What the page, its host and the game leave for each other on the window. */

/** The browser's offer to install the page. */
interface BeforeInstallPromptEvent extends Event {
  prompt(): Promise<void>;
  readonly userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>;
}

/** What the Android app offers the page in it. */
interface AppPlugin {
  /** ends the app */
  quit(): void;
  /** sends it to the background */
  achtergrond(): void;
}

interface AppPlugins {
  GKApp?: AppPlugin;
  /** a browser within the app */
  Browser?: {
    open(options: { url: string; presentationStyle: string; toolbarColor: string }): Promise<void>;
    close(): Promise<void>;
  };
  /** tells with which links the app was opened */
  App?: {
    addListener(event: 'appUrlOpen', listener: (event: { url: string }) => void): unknown;
    getLaunchUrl?(): Promise<{ url: string } | undefined>;
  };
}

interface Window {
  /** kept for the install button */
  __gkInstallPrompt?: BeforeInstallPromptEvent | null;
  /** the game has been loaded and begins; hosting pages read it */
  __zbKlaar?: boolean;
  /** the builders and tables of the game, for scripts outside it */
  MervaldCircuit3D?: object;
  /** the garage's stickers, and a picture of one in its colours ("" for an unknown one) */
  __stickerIds?: () => string[];
  __stickerUrl?: (id: string, first: string, second?: string) => string;
  /** opens the player's times, on a circuit when one is named */
  gkTijden?: (circuit?: string) => void;
  /** the native app around the page */
  Capacitor?: {
    isNativePlatform?(): boolean;
    getPlatform?(): string;
    Plugins?: AppPlugins;
  };
  /** what a page around the game offers it: a store for shared laps, and its players */
  gameHost?: import('./online/hosted').GameHost;
  /** for the app's back button */
  __gkTerugKnop?: () => void;
  /** the backend service's client library, when the page brings it */
  supabase?: { createClient(url: string, key: string): unknown };
}

interface WindowEventMap {
  beforeinstallprompt: BeforeInstallPromptEvent;
}
