/**
 * Work for the menus that is too long for one frame. It is handed in as a generator, which gives the
 * page back at every `yield`; the page then draws and answers before the work goes on.
 */
const PER_FRAME = 7;

/** The next frame, or a little later where nothing is drawn. */
export const nextFrame = (): Promise<unknown> =>
  new Promise((ok) => {
    requestAnimationFrame(ok);
    setTimeout(ok, 100);
  });

export interface SlicedWork<T> {
  /** the result, or undefined when it was stopped */
  klaar: Promise<T | undefined>;
  stop(): void;
}

export function inPieces<T>(work: Generator<unknown, T>): SlicedWork<T> {
  let stopped = false;
  const klaar = new Promise<T | undefined>((ok, error) => {
    const resume = (): void => {
      if (stopped) {
        ok(undefined);
        return;
      }
      const end = performance.now() + PER_FRAME;
      try {
        do {
          const step = work.next();
          if (step.done) {
            ok(step.value);
            return;
          }
        } while (performance.now() < end);
      } catch (e) {
        error(e);
        return;
      }
      setTimeout(resume);
    };
    resume();
  });
  return {
    klaar,
    stop() {
      stopped = true;
    },
  };
}
