/** The wheel of chance beside the picture of the game's own film, which comes to rest on the devil. */
import { gkT } from '../../core/base/text';
import { itemIcon } from '../../items/view/icons';
import { devilFace } from '../../race/display/devil';
import type { ItemId } from '../../race/model/types';
import { make } from '../../ui/base/dom';

/** What passes in its window, the devil last, and how long each shows (s). */
const PICTURES: readonly ItemId[] = ['stekels', 'olie', 'schild', 'mega', 'koplopers', 'rook'];
const EACH = 0.11;

export interface FilmWheel {
  place: HTMLElement;
  /** so many seconds after it began to turn; true when the devil has just come up */
  turn: (t: number) => boolean;
  stop: () => void;
}

export function gkFilmRad(): FilmWheel {
  const icons = [...PICTURES.map(itemIcon), devilFace()];
  // Each picture lies ready, so that none has to be made while the film runs.
  const copies = icons.map((icon) => {
    const canvas = make('canvas', { attr: { width: '128', height: '128' } });
    canvas.getContext('2d')?.drawImage(icon, 0, 0, 128, 128);
    return canvas;
  });
  const window = make('div', { klasse: 'zb-rad' }, copies[0]);
  const place = make(
    'div',
    { klasse: 'zb-kans' },
    window,
    make(
      'p',
      {},
      make('b', {
        tekst: gkT('KANS OP 868!', 'CHANCE AT 868!', 'CHANCE AUF 868!', '¡OPORTUNIDAD 868!'),
      }),
      gkT(
        'stop het rad op de duivel',
        'stop the wheel on the grimmox',
        'stoppe das Rad beim Teufel',
        'para la ruleta en el diablo',
      ),
    ),
  );
  let shown = -1;
  const show = (nr: number): void => {
    shown = nr;
    place.classList.add('aan');
    window.replaceChildren(copies[nr]);
    window.classList.toggle('duivel', nr === PICTURES.length);
  };
  return {
    place,
    turn(t) {
      const nr = Math.floor(t / EACH) % copies.length;
      if (nr === shown) return false;
      show(nr);
      return nr === PICTURES.length;
    },
    stop() {
      show(PICTURES.length);
      place.classList.add('raak');
    },
  };
}
