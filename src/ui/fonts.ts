/** Every cut of the game's letters that drawings use. */
const LETTERS = [
  "400 20px 'Plus Jakarta Sans'",
  "600 20px 'Plus Jakarta Sans'",
  "800 20px 'Plus Jakarta Sans'",
  "italic 800 20px 'Plus Jakarta Sans'",
];
/** A slow connection gets other letters rather than no game (ms). */
const LANGST = 4000;

/** Loads the letters; textures with text are drawn once, so this comes before the first of them. */
export async function laadLetters(): Promise<void> {
  const alle = Promise.allSettled(LETTERS.map((l) => document.fonts.load(l)));
  await Promise.race([alle, new Promise((ok) => setTimeout(ok, LANGST))]);
}
