/**
 * A function that later features may extend. Callers hold the chain itself and so always run its
 * outermost form. All `extend` calls stand in src/layers/, innermost first.
 */
export type Chain<F extends (...args: never[]) => unknown> = F & {
  /** Lays a named layer around everything there is so far. */
  extend(naam: string, laag: (binnen: F) => F): void;
  /** The names of the layers, innermost first. */
  layers(): readonly string[];
  /** The function without any layer. */
  readonly base: F;
};

export function chain<F extends (...args: never[]) => unknown>(basis: F): Chain<F> {
  let buiten = basis;
  const namen: string[] = [];
  const roep = ((...args: Parameters<F>) => buiten(...args)) as F;
  return Object.assign(roep, {
    base: basis,
    extend(naam: string, laag: (binnen: F) => F) {
      if (namen.includes(naam)) throw new Error(`layer "${naam}" is already there`);
      namen.push(naam);
      buiten = laag(buiten);
    },
    layers: () => namen,
  });
}
