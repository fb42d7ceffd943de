// How a program takes the game's own film: a page with a recorder goes to any of its pictures.
export { startFilm } from '../../dev/page/racepage.mjs';

export const FPS = 60;
const MS = 1000 / FPS;
/** A bar of its music (s), and where it ends (bars). */
export const BAR = (4 * 60) / 140;
export const ENDS = 16.6;
/** What shows things a picture late has come to the place after so many. */
const WARM = 3;

/** The first picture of a bar. */
export const at = (bar) => Math.floor(bar * BAR * FPS);

/** A piece for each bar. */
export const pieces = [...Array.from({ length: Math.ceil(ENDS) }, (_, bar) => at(bar)), at(ENDS)];

/** Moves the film on by a picture; false after the last. */
export const step = (page) =>
  page.evaluate(async (ms) => {
    const { klaar } = window.__opname.stap(ms);
    await window.__opname.beeld();
    return !klaar;
  }, MS);

/** Goes past so many pictures. */
export async function skip(page, count) {
  const warm = Math.min(WARM, count);
  await page.evaluate(([n, ms]) => window.__opname.spoel(n, ms), [count - warm, MS]);
  for (let k = 0; k < warm; k++) await step(page);
}
