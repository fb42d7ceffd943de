/** Loads the game's letters before anything is drawn with them. */

/** Every cut of the game's letters that drawings use. */
const FONT_CUTS = [
  "400 20px 'Plus Jakarta Sans'",
  "600 20px 'Plus Jakarta Sans'",
  "800 20px 'Plus Jakarta Sans'",
  "italic 800 20px 'Plus Jakarta Sans'",
  "400 20px 'Archivo Black'",
  "700 20px 'IBM Plex Mono'",
];
/** A slow connection gets other letters rather than no game (ms). */
const LONGEST_WAIT = 4000;

/** Loads the letters; textures with text are drawn once, so this comes before the first of them. */
export async function loadFonts(): Promise<void> {
  const all = Promise.allSettled(FONT_CUTS.map((l) => document.fonts.load(l)));
  await Promise.race([all, new Promise((ok) => setTimeout(ok, LONGEST_WAIT))]);
}
