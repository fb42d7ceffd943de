/** A notice from the remote configuration, shown once over the main menu. */
import './news.css';
import { playing } from '../../core/acts';
import { gkT } from '../../core/base/text';
import { dueNotice, noticeSeen } from '../../online/event';
import { el, make, makeButton } from './dom';
import { screenVisible } from './screens';

/** How often, and how many times, it looks whether the menu is there (ms). */
const LOOK = 1000;
const LOOKS = 240;
/** How long the notice stays (ms). */
const STAYS = 12_000;

function show(text: string): void {
  if (el('gk-melding')) return;
  const close = (): void => {
    if (!board.isConnected) return;
    board.remove();
    noticeSeen(text);
  };
  const board = make(
    'div',
    { id: 'gk-melding', attr: { role: 'status' } },
    make('p', { tekst: `📣 ${text}` }),
    makeButton({
      tekst: '✕',
      attr: { 'aria-label': gkT('Sluiten', 'Close', 'Schließen', 'Cerrar') },
      onClick: close,
    }),
  );
  document.body.append(board);
  setTimeout(close, STAYS);
}

export function gkMelding(): void {
  const text = dueNotice();
  if (!text) return;
  let looks = 0;
  const timer = setInterval(() => {
    const there = screenVisible('scr-start') && !playing();
    if (there || ++looks >= LOOKS) clearInterval(timer);
    if (there) show(text);
  }, LOOK);
}
