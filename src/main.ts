/**
 * The first program of the page: translates it, loads the renderer, then the game, and tells when
 * that fails.
 */
import { startFailure, watchLoading } from './core/base/failure';
import { __t } from './core/base/text';
import { startClient } from './online/client';
import { startLanguage } from './ui/base/languages';
import { startPage } from './ui/pageboot';

/** The renderer first, so that a broken connection is told as what it is; then the game. */
async function laad(): Promise<void> {
  try {
    await import('three');
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    throw new Error(__t('Kon de 3D-library niet laden (netwerk/CDN-probleem): ') + message);
  }
  const { start } = await import('./start');
  await start();
}

const loadingDone = watchLoading();
startPage();
startLanguage();
startClient();
laad().then(loadingDone, startFailure);
window.__zbKlaar = true;
