/** The welcome after signing in: sparks over the whole screen, and the player's name. */
import { gkT } from '../../core/base/text';
import { geluid } from '../../sound/sound';
import { make } from '../base/dom';
import { gkAccMeld, showOnTop } from './toast';

const SPARKS = 46;
const COLOURS = ['#f97316', '#fbbf24', '#ef4444', '#fde68a'];
/** How long it stays, and fades (ms). */
const STAYS = 3200;
const FADES = 600;

function spark(_: unknown, i: number): HTMLElement {
  const dot = make('i');
  dot.style.setProperty('left', `${(Math.random() * 100).toFixed(1)}%`);
  dot.style.setProperty('animation-delay', `${(Math.random() * 0.9).toFixed(2)}s`);
  dot.style.setProperty('animation-duration', `${(1.4 + Math.random() * 1.2).toFixed(2)}s`);
  dot.style.setProperty('background', COLOURS[i % COLOURS.length]);
  return dot;
}

/** Welcomes a player by name; while one welcome is on, the next is a line of text. */
export function greet(text: string, name: string): void {
  if (document.getElementById('gk-acc-feest')) {
    gkAccMeld(`👤 ${text}${name}`);
    return;
  }
  const welcome = gkT(
    'Welkom in de crew',
    'Welcome to the crew',
    'Willkommen in der Crew',
    'Bienvenido al equipo',
  );
  const layer = make(
    'div',
    { id: 'gk-acc-feest', attr: { role: 'status' }, onClick: () => layer.remove() },
    ...Array.from({ length: SPARKS }, spark),
    make(
      'div',
      { klasse: 'kaart' },
      make('span', { klasse: 'duivel', tekst: '😈', attr: { 'aria-hidden': 'true' } }),
      make('h2', { tekst: `${welcome}${name && `, ${name}`}!` }),
      make('p', {
        tekst: gkT(
          'Je voortgang wordt nu bewaard ☁️',
          'Your progress is now saved ☁️',
          'Dein Fortschritt wird jetzt gespeichert ☁️',
          'Tu progreso se guarda ☁️',
        ),
      }),
    ),
  );
  showOnTop(layer);
  geluid.ui('koop');
  setTimeout(() => {
    layer.classList.add('weg');
    setTimeout(() => layer.remove(), FADES);
  }, STAYS);
}
