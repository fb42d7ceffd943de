/**
 * Work for the menus that is too long for one frame. It is handed in as a generator, which gives the
 * page back at every `yield`; the page then draws and answers before the work goes on.
 */
const PER_FRAME = 7;

export interface Werk<T> {
  /** the result, or undefined when it was stopped */
  klaar: Promise<T | undefined>;
  stop(): void;
}

export function inStukjes<T>(werk: Generator<unknown, T>): Werk<T> {
  let gestopt = false;
  const klaar = new Promise<T | undefined>((ok, fout) => {
    const verder = (): void => {
      if (gestopt) {
        ok(undefined);
        return;
      }
      const eind = performance.now() + PER_FRAME;
      try {
        do {
          const stap = werk.next();
          if (stap.done) {
            ok(stap.value);
            return;
          }
        } while (performance.now() < eind);
      } catch (e) {
        fout(e);
        return;
      }
      setTimeout(verder);
    };
    verder();
  });
  return {
    klaar,
    stop() {
      gestopt = true;
    },
  };
}
