/** What lies over the picture of the game's own film: bars, titles, its card, the end logo and a flash. */
import './brand.css';
import { merkId } from '../../core/base/brand';
import { gkT } from '../../core/base/text';
import { make, makeButton, makeIcon } from '../../ui/base/dom';
import { brandTitle } from '../../ui/base/parts';
import { tellFilm } from './state';
import { gkFilmRad } from './wheel';

export interface Title {
  /** the line above it */
  klein?: string;
  groot: string;
  kleur: string;
}

export interface FilmOverlay {
  layer: HTMLElement;
  /** a title slams in; null clears it */
  title: (title: Title | null) => void;
  flash: () => void;
  /** a cut: the new picture comes out of a blur, or out of fire */
  cut: (strong: boolean) => void;
  /** the card over the whole picture, with how much of the film is ready (0..1); null lifts it */
  loading: (ready: number | null, what?: string) => void;
  /** how many of the three red stones he has; null takes the count away */
  stones: (taken: number | null) => void;
  /** the wheel of chance, so many seconds after it began to turn; true when the devil comes up */
  wheel: (t: number) => boolean;
  /** it comes to rest on the devil */
  stopWheel: () => void;
  logo: () => void;
}

/** Plays an element's animation from its beginning. */
function restart(el: Element, name: string): void {
  el.classList.remove(name);
  el.getBoundingClientRect();
  el.classList.add(name);
}

/** Its two buttons end the film. */
export function makeOverlay(leave: () => void): FilmOverlay {
  const id = merkId();
  const klein = make('p', { klasse: 'zb-klein' });
  const groot = make('b', { klasse: 'zb-groot' });
  const text = make('div', { klasse: 'zb-tekst', attr: { role: 'status' } }, klein, groot);
  const flits = make('div', { klasse: 'zb-flits' });
  const cut = make('div', { klasse: 'zb-whip' });
  const bar = make('i');
  const what = make('p', { klasse: 'zb-laad-tekst' });
  const card = make(
    'div',
    { klasse: 'zb-kaart', attr: { role: 'status' } },
    make('p', { klasse: 'zb-kaart-klein', tekst: presents() }),
    make('div', { klasse: 'zb-laad' }, make('span', { klasse: 'zb-laad-balk' }, bar), what),
  );
  const play = gkT('Speel nu', 'Play now', 'Jetzt spielen', 'Jugar ahora');
  const logo = make(
    'div',
    { klasse: 'zb-logo' },
    make('div', { klasse: `op-merk zb-logo-merk${id === 'devavi' ? ' gk' : ''}` }, ...brandTitle()),
    make('p', { klasse: 'zb-logo-sub', tekst: 'made by P3lmora' }),
    makeButton({ klasse: 'plaat groot zb-speel', onClick: leave }, makeIcon('speel'), play),
  );
  const wheel = gkFilmRad();
  const places = Array.from({ length: 3 }, () => make('i'));
  const stones = make('div', { klasse: 'zb-stenen' }, make('b', { tekst: '868' }), ...places);
  const skip = gkT('Overslaan', 'Skip', 'Überspringen', 'Saltar');
  const layer = make(
    'div',
    { id: 'zb-film', klasse: id === 'devavi' ? 'gk' : '' },
    cut,
    make('div', { klasse: 'zb-balk boven' }),
    make('div', { klasse: 'zb-balk onder' }),
    wheel.place,
    stones,
    text,
    logo,
    flits,
    card,
    makeButton({ klasse: 'zb-sla', tekst: `${skip} ›`, onClick: leave }),
  );
  return {
    layer,
    title(title) {
      text.classList.remove('slam');
      klein.textContent = title?.klein ?? '';
      groot.textContent = title?.groot ?? '';
      if (!title) {
        tellFilm('tekst', ['', '', '']);
        return;
      }
      text.style.setProperty('--rk', title.kleur);
      const longest = Math.max(...title.groot.split(' ').map((word) => word.length));
      text.style.setProperty('--lang', String(longest));
      restart(text, 'slam');
      tellFilm('slam', [title.klein ?? '', title.groot, title.kleur]);
    },
    flash: () => restart(flits, 'aan'),
    cut(strong) {
      cut.classList.toggle('sterk', strong);
      restart(cut, 'aan');
    },
    loading(ready, text) {
      if (ready === null) card.remove();
      else bar.style.width = `${(100 * ready).toFixed(1)}%`;
      if (text) what.textContent = text;
    },
    stones(taken) {
      stones.classList.toggle('aan', taken !== null);
      for (const [nr, place] of places.entries()) place.classList.toggle('vol', nr < (taken ?? 0));
    },
    wheel: wheel.turn,
    stopWheel: wheel.stop,
    logo() {
      logo.classList.add('aan');
      tellFilm('logo', 1);
    },
  };
}

const presents = (): string =>
  gkT('P3lmora presenteert', 'P3lmora presents', 'P3lmora präsentiert', 'P3lmora presenta');
