/*
 * Asks videoUrl for a film under a pretended screen and browser, and checks which size and form it
 * picks from the files that exist. The globals are replaced in each case and given back after it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { videoUrl } from '../../src/films/videos';

afterEach(() => vi.unstubAllGlobals());

const BOTH = ['film', 'film_720'];

it.each<[string, number, string, string[], string | null]>([
  ['a large screen', 1920, 'mp4 webm', BOTH, 'film.mp4'],
  ['a small one', 1280, 'mp4 webm', BOTH, 'film_720.mp4'],
  ['a large one without the common form', 1920, 'webm', BOTH, 'film.webm'],
  ['a large one without the large file', 1920, 'webm', ['film_720'], 'film_720.webm'],
  ['a browser that plays neither form', 1920, '', BOTH, null],
  ['a film that there is none of', 1920, 'mp4 webm', ['other'], null],
])('chooses the file for %s', (_, width, plays, list, file) => {
  vi.stubGlobal('screen', { width, height: 800 });
  vi.stubGlobal('devicePixelRatio', 1);
  vi.stubGlobal('document', {
    createElement: () => ({
      // Characters 6 to 8 of 'video/mp4' are 'mp4' and those of 'video/webm' are 'web', which
      // 'webm' contains.
      canPlayType: (type: string) => (plays.includes(type.slice(6, 9)) ? 'probably' : ''),
    }),
    documentElement: { classList: { contains: () => false } },
  });
  // Null stays null here; a file name gets its folder in front.
  expect(videoUrl('film', list)).toBe(file && `geluid/video/${file}`);
});
