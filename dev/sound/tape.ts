/** Lets the game's one sound play into a buffer in place of the loudspeakers, picture by picture. */

const RATE = 48000;
const FRAME = 1 / 60;

/** From here on whatever makes a sound makes it for the tape. */
export function openTape(seconds: number): OfflineAudioContext {
  const ctx = new OfflineAudioContext(2, seconds * RATE, RATE);
  // It stands still between two pictures, which nobody hears.
  Object.defineProperty(ctx, 'state', { value: 'running' });
  Object.assign(window, {
    AudioContext: function Band() {
      return ctx;
    },
  });
  return ctx;
}

/** Plays it with `step` 60 times a second; the result is interleaved 16-bit stereo in base64. */
export async function fillTape(
  ctx: OfflineAudioContext,
  step: (frame: number) => void,
): Promise<string> {
  const seconds = ctx.length / RATE;
  let frame = 0;
  const next = (): void => {
    step(frame);
    frame++;
    if (frame * FRAME < seconds - 0.02) void ctx.suspend(frame * FRAME).then(next);
    if (frame > 1) void ctx.resume();
  };
  next();
  const tape = await ctx.startRendering();
  const L = tape.getChannelData(0);
  const R = tape.getChannelData(1);
  const out = new Int16Array(2 * L.length);
  for (let i = 0; i < L.length; i++) {
    out[2 * i] = Math.max(-1, Math.min(1, L[i])) * 32767;
    out[2 * i + 1] = Math.max(-1, Math.min(1, R[i])) * 32767;
  }
  const bytes = new Uint8Array(out.buffer);
  let text = '';
  for (let i = 0; i < bytes.length; i += 8192)
    text += String.fromCharCode(...bytes.subarray(i, i + 8192));
  return btoa(text);
}
