/** Runs in a page of the browser tests. */
import { brandFilm } from '../../src/films/brand/state';
import { makeFilmVideo } from '../../src/films/brand/video';
import { openFilm } from '../../src/films/recorder/encoder';

/** What a film of two halves from the game's own encoder does on the film's clock. */
export async function playShortPair() {
  const wait = (ms: number) => new Promise<void>((go) => setTimeout(go, ms));
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: 320, height: 180 });
  document.body.append(canvas);
  const half = async (colour: string): Promise<string> => {
    const size = { width: 320, height: 180, framerate: 60 };
    const film = await openFilm(
      { codec: 'avc1.640028', ...size, avc: { format: 'avc' } },
      { wait },
    );
    const ctx = canvas.getContext('2d');
    // 300 frames at 60 a second make each half 5 seconds long, so the first still has pictures at
    // the split of 3 seconds.
    for (let nr = 0; nr < 300; nr++) {
      if (ctx) ctx.fillStyle = colour;
      ctx?.fillRect(0, 0, 320, 180);
      await film.add(canvas, nr);
    }
    return URL.createObjectURL(await film.finish());
  };
  // Both halves are painted on the same canvas, so the second is begun only when the first is
  // finished.
  const urls = [await half('#f00'), await half('#00f')];
  const video = makeFilmVideo(urls, { split: 3, eind: 6 }, canvas);
  const [first, second] = document.querySelectorAll('video');
  video.place();
  // Read at once, because the broken source further down turns this off again.
  const placed = brandFilm.recorded;
  video.follow(0);
  while (first.currentTime < 0.3) await wait(20);
  // The film's clock is so far ahead of the recording.
  const after = (ahead: number, film: HTMLVideoElement, from = 0) => {
    // On top of the distance asked for comes a sixtieth of a second, one frame at the framerate
    // above: 0.3 becomes about 0.317.
    video.follow(from + film.currentTime + ahead + 0.0167);
    return film.playbackRate;
  };
  const behind = after(0.3, first);
  const close = after(0.005, first);
  const before = first.currentTime;
  after(0.6, first);
  const jumped = first.currentTime - before;
  video.follow(3.1);
  // The switch at the split takes time: the second half has to be running and the first paused
  // before their visibility is compared.
  while (second.currentTime < 0.3 || !first.paused) await wait(20);
  const shown = [first, second].map((film) => getComputedStyle(film).visibility);
  // It breaks off.
  second.src = 'data:video/mp4;base64,AAAA';
  while (brandFilm.recorded) await wait(20);
  const left = document.querySelectorAll('video').length;
  return { placed, behind, close, jumped, shown, left };
}
