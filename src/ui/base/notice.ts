/** A line that tells the player something over whatever shows. */
import { canDraw3D } from '../../core/base/device';
import { gkT } from '../../core/base/text';
import { dialogOpen, el, make, makeButton } from './dom';
import { menuHasPage } from './screens';

/** How long a line stays (ms). */
const STAYS = 9000;
/** That is counted in such steps: nobody reads it behind a window (ms). */
const STEP = 500;

/** Shows a line until it's read, or for some seconds. */
export function showNotice(text: string, stays = STAYS): void {
  el('gk-bericht')?.remove();
  const board = make(
    'div',
    { id: 'gk-bericht', attr: { role: 'status' } },
    make('p', { tekst: text }),
  );
  board.append(makeButton({ tekst: 'OK', onClick: () => board.remove() }));
  document.body.append(board);
  let left = stays;
  const clock = setInterval(() => {
    if (!dialogOpen()) left -= STEP;
    if (left <= 0) board.remove();
    if (!board.isConnected) clearInterval(clock);
  }, STEP);
}

/** A newcomer's windows follow one another: the menu is free after so many looks in a row. */
const FREE = 4;

/** The same as soon as somebody can read it: in a menu, with no window open. */
export function showNoticeInMenu(text: string): void {
  let free = 0;
  const clock = setInterval(() => {
    free = menuHasPage() && !dialogOpen() ? free + 1 : 0;
    if (free < FREE) return;
    clearInterval(clock);
    showNotice(text);
  }, STEP);
}

/** Without 3D there are menus but no races: says so, and what to do. Answers whether all is well. */
export function check3D(): boolean {
  if (canDraw3D()) return true;
  showNotice(
    gkT(
      'Je browser tekent geen 3D, dus racen kan nog niet. Zet hardwareversnelling (WebGL) aan in de instellingen van je browser en start hem opnieuw.',
      'Your browser draws no 3D, so you can’t race yet. Switch on hardware acceleration (WebGL) in your browser’s settings and restart it.',
      'Dein Browser zeichnet kein 3D, Rennen gehen also noch nicht. Schalte in den Einstellungen des Browsers die Hardwarebeschleunigung (WebGL) ein und starte ihn neu.',
      'Tu navegador no dibuja en 3D, así que aún no puedes correr. Activa la aceleración por hardware (WebGL) en los ajustes del navegador y reinícialo.',
    ),
    Number.POSITIVE_INFINITY,
  );
  return false;
}
