/** The film between the maker's logo and the menu: a recording with sound that one may leave. */
import './opening.css';
import { type Act, end, play } from '../core/acts';
import { reportFault } from '../core/base/guard';
import { keuze } from '../core/base/settings';
import { gkT } from '../core/base/text';
import { muziekFactor } from '../sound/mixer';
import { make, makeButton, setText } from '../ui/base/dom';
import { videoUrl } from './videos';

/** A film that hasn't begun so long after it was asked for is left (ms). */
const BEGINS = 3500;
/** So is one that never ends (s). */
const LONGEST = 45;
/** And one that has stood still for so long in all, on a slow network (s). */
const HALTS = 3;
/** A picture of the page that came late says nothing of the film (s). */
const LATE = 0.25;
/** At its end it asks to play: a tap in the last seconds does (s). */
const INVITES = 3.5;
const LEVEL = 0.95;
/** Without music in the game it is still heard, softly. */
const SOFTEST = 0.35;
/** A page narrower than this shows the film's small letters too small (px); each stays so long (s). */
const NARROW = 600;
const READS = 3.2;

/** Tells what stands in the film in small letters at any of its seconds, in the player's language. */
async function readSmallLines(): Promise<(seconds: number) => string> {
  const { BAR_TIME, SHOTS } = await import('./brand/script');
  const lines = SHOTS.flatMap(({ bar, title }) => {
    const text = title?.().klein;
    return text ? [{ from: bar * BAR_TIME, text }] : [];
  });
  return (seconds) =>
    lines.findLast(({ from }) => seconds >= from && seconds < from + READS)?.text ?? '';
}

/** Plays a film; without its file nothing shows. */
export async function playIntroFilm(name = 'intro_en'): Promise<void> {
  const src = videoUrl(name);
  if (!src) return;
  const film = make('video', { attr: { src, playsinline: '', preload: 'auto' } });
  film.disablePictureInPicture = true;
  film.volume = keuze.geluid ? Math.min(1, LEVEL * Math.max(SOFTEST, muziekFactor())) : 0;
  film.muted = !keuze.geluid;
  const leave = (): void => end(act);
  const skip = gkT('Overslaan', 'Skip', 'Überspringen', 'Saltar');
  const line = make('p');
  let lineAt = (_: number): string => '';
  if (Math.min(innerWidth, innerHeight) < NARROW)
    readSmallLines().then(
      (read) => {
        lineAt = read;
      },
      (fault) => reportFault('film titles', fault),
    );
  const layer = make(
    'div',
    { klasse: 'gk-intro-film' },
    film,
    line,
    makeButton({ tekst: `${skip} ›`, onClick: leave }),
  );
  layer.addEventListener('click', () => {
    // The browser may have refused the sound until now.
    film.muted = !keuze.geluid;
    if (film.currentTime > film.duration - INVITES) leave();
  });
  let passed = 0;
  let halted = 0;
  const act: Act = {
    name: 'intro film',
    overlay: layer,
    keys: { Escape: leave, Enter: leave, Space: leave },
    borrow: [() => () => film.pause()],
    draw: (dt) => {
      passed += dt;
      if (film.currentTime > 0 && film.readyState < HTMLMediaElement.HAVE_FUTURE_DATA)
        halted += Math.min(dt, LATE);
      setText(line, lineAt(film.currentTime));
      return !(film.ended || film.error || passed > LONGEST || halted > HALTS);
    },
  };
  const over = play(act);
  // No counting of pictures: the first may come late on a busy machine.
  setTimeout(() => film.currentTime > 0.1 || leave(), BEGINS);
  film
    .play()
    .catch(() => {
      film.muted = true;
      return film.play();
    })
    .catch(leave);
  await over;
  setTimeout(() => {
    // It has faded: its decoder is free.
    film.removeAttribute('src');
    film.load();
  }, 500);
}
