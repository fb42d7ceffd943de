// A clock of one's own for a page that is filmed or looked at moment by moment.

/**
 * Gives the page the clock of the game's own recorder, as `filmClock`. It stands still from here on:
 * `step` moves it by one picture (ms), `pass` by some seconds, and `flow` lets time pass by itself, as
 * loading needs it.
 */
export const ownClock = (page) =>
  page.evaluate(async () => {
    const { PageClock } = await import('/src/films/recorder/clock.ts');
    window.filmClock = new PageClock();
    window.filmClock.takeFilms();
  });
