/** A drawing surface without a page, which remembers where everything is that was drawn on it. */

export interface Drawn {
  /** the part of the display that drew it */
  part: string;
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

interface Settings {
  /** scale and offset of both directions */
  sx: number;
  sy: number;
  x: number;
  y: number;
  font: string;
  textAlign: string;
}

/** Letters of the display's own font are about so wide, as a share of their size. */
const letterWidth = (letter: string): number =>
  /[ il.,·:'!¡]/.test(letter) ? 0.28 : /[A-ZÀ-Ü0-9mw]/.test(letter) ? 0.68 : 0.56;

/** `part` tells who draws at that moment. */
export function paper(
  width: number,
  part = (): string => '',
): { ctx: CanvasRenderingContext2D; drawn: Drawn[] } {
  const drawn: Drawn[] = [];
  const saved: Settings[] = [];
  let path: [number, number][] = [];
  const own = {
    canvas: { width },
    ...{ sx: 1, sy: 1, x: 0, y: 0, font: '10px x', textAlign: 'left' },
    save() {
      const { sx, sy, x, y, font, textAlign } = own;
      saved.push({ sx, sy, x, y, font, textAlign });
    },
    restore: () => Object.assign(own, saved.pop()),
    setTransform: (sx: number, _b: number, _c: number, sy: number, x: number, y: number) =>
      Object.assign(own, { sx, sy, x, y }),
    translate(x: number, y: number) {
      own.x += own.sx * x;
      own.y += own.sy * y;
    },
    scale(x: number, y: number) {
      own.sx *= x;
      own.sy *= y;
    },
    beginPath() {
      path = [];
    },
    moveTo: (x: number, y: number) => path.push([own.x + own.sx * x, own.y + own.sy * y]),
    lineTo: (x: number, y: number) => own.moveTo(x, y),
    arcTo: (x: number, y: number) => own.moveTo(x, y),
    arc(x: number, y: number, r: number) {
      own.moveTo(x - r, y - r);
      own.moveTo(x + r, y + r);
    },
    fill() {
      if (path.length === 0) return;
      const [xs, ys] = [path.map(([x]) => x), path.map(([, y]) => y)];
      const corners = { x0: Math.min(...xs), y0: Math.min(...ys) };
      const others = { x1: Math.max(...xs), y1: Math.max(...ys) };
      drawn.push({ part: part(), ...corners, ...others });
    },
    measureText: (text: string) => {
      const size = Number(/(\d+)px/.exec(own.font)?.[1]);
      return { width: size * [...text].reduce((sum, letter) => sum + letterWidth(letter), 0) };
    },
    fillText(text: string, x: number, y: number) {
      const { width: long } = own.measureText(text);
      const left =
        x - long * (own.textAlign === 'center' ? 0.5 : own.textAlign === 'right' ? 1 : 0);
      path = [];
      own.moveTo(left, y - 0.72 * Number(/(\d+)px/.exec(own.font)?.[1]));
      own.moveTo(left + long, y);
      own.fill();
    },
  };
  const ctx = new Proxy(own, {
    get: (_, name) => Reflect.get(own, name) ?? (() => ({ addColorStop: () => {} })),
  });
  return { ctx: ctx as unknown as CanvasRenderingContext2D, drawn };
}
