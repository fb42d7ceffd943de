/** A line that tells the player something over whatever shows, and goes by itself. */
import { el, make, makeButton } from './dom';

/** How long a line stays (ms). */
const STAYS = 9000;

export function showNotice(text: string): void {
  el('gk-bericht')?.remove();
  const board = make(
    'div',
    { id: 'gk-bericht', attr: { role: 'status' } },
    make('p', { tekst: text }),
  );
  const remove = (): void => board.remove();
  board.append(makeButton({ tekst: 'OK', onClick: remove }));
  document.body.append(board);
  setTimeout(remove, STAYS);
}
