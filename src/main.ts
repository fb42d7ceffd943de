/**
 * The first program of the page: translates it, loads the renderer, then the game, and tells when
 * that fails.
 */
import { startFailure, watchLoading } from './core/base/failure';
import { __t } from './core/base/text';
import { startClient } from './online/client';
import { loadFonts } from './ui/base/fonts';
import { startLanguage } from './ui/base/languages';
import { startPage } from './ui/pageboot';

/** All on its way at once; the renderer first tells a broken connection as what it is. */
async function laad(firstScreen: () => void): Promise<void> {
  void loadFonts();
  const game = import('./start');
  game.catch(() => {});
  try {
    await import('three');
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    throw new Error(__t('Kon de 3D-library niet laden (netwerk/CDN-probleem): ') + message);
  }
  const { start } = await game;
  await start(firstScreen);
}

const loadingDone = watchLoading();
startPage();
startLanguage();
startClient();
laad(loadingDone).catch((error) => {
  loadingDone();
  startFailure(error);
});
window.__zbKlaar = true;
