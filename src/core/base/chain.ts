/**
 * A function that later features may extend. Callers hold the chain itself and so always run its
 * outermost form. All `extend` calls stand in src/layers/, innermost first.
 */
export type Chain<F extends (...args: never[]) => unknown> = F & {
  /** Lays a named layer around everything there is so far. */
  extend(name: string, low: (inner: F) => F): void;
  /** The names of the layers, innermost first. */
  layers(): readonly string[];
  /** The function without any layer. */
  readonly base: F;
};

export function chain<F extends (...args: never[]) => unknown>(basis: F): Chain<F> {
  let outer = basis;
  const names: string[] = [];
  const call = ((...args: Parameters<F>) => outer(...args)) as F;
  return Object.assign(call, {
    base: basis,
    extend(name: string, low: (inner: F) => F) {
      if (names.includes(name)) throw new Error(`layer "${name}" is already there`);
      names.push(name);
      outer = low(outer);
    },
    layers: () => names,
  });
}
