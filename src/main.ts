import { startFout, waakOverLaden } from './core/failure';
import { __t } from './core/text';
import { startClient } from './online/client';
import { startTaal } from './ui/languages';
import { startPagina } from './ui/pageboot';

/** The renderer first, so that a broken connection is told as what it is; then the game. */
async function laad(): Promise<void> {
  try {
    await import('three');
  } catch (fout) {
    const bericht = fout instanceof Error ? fout.message : String(fout);
    throw new Error(__t('Kon de 3D-library niet laden (netwerk/CDN-probleem): ') + bericht);
  }
  const { start } = await import('./start');
  await start();
}

const klaarMetLaden = waakOverLaden();
startPagina();
startTaal();
startClient();
laad().then(klaarMetLaden, startFout);
window.__zbKlaar = true;
