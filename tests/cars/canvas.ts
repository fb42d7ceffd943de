/**
 * A drawing surface that draws nothing, for models whose textures don't matter to a test. It keeps
 * the texts that were written on it.
 */
export const written: string[] = [];

const ctx: object = new Proxy(
  {},
  {
    get(_target, name) {
      if (name === 'measureText') return () => ({ width: 100 });
      if (name === 'getImageData') {
        return (_x: number, _y: number, w: number, h: number) => ({
          data: new Uint8Array(4 * w * h),
        });
      }
      if (name === 'fillText') return (text: string) => written.push(text);
      return () => ctx;
    },
    set: () => true,
  },
);

export function clearCanvas(): void {
  Object.assign(globalThis, {
    document: { createElement: () => ({ width: 1, height: 1, getContext: () => ctx }) },
    Path2D: new Proxy(class {}, { construct: () => ctx }),
  });
}
