/**
 * A drawing surface that draws nothing, for models whose textures don't matter to a test. It keeps
 * the texts that were written on it.
 */
export const geschreven: string[] = [];

const ctx: object = new Proxy(
  {},
  {
    get(_doel, naam) {
      if (naam === 'measureText') return () => ({ width: 100 });
      if (naam === 'getImageData') {
        return (_x: number, _y: number, w: number, h: number) => ({
          data: new Uint8Array(4 * w * h),
        });
      }
      if (naam === 'fillText') return (tekst: string) => geschreven.push(tekst);
      return () => ctx;
    },
    set: () => true,
  },
);

export function leegDoek(): void {
  Object.assign(globalThis, {
    document: { createElement: () => ({ width: 1, height: 1, getContext: () => ctx }) },
    Path2D: new Proxy(class {}, { construct: () => ctx }),
  });
}
