/**
 * The craft behind the emblems: enamel in a chrome rim with raised metal figures. Everything is
 * drawn on a square of s by s pixels; measures are fractions of s, y runs down.
 */
import { addRoundRect } from '../../core/shapes/canvas';

export type BadgeCanvas = CanvasRenderingContext2D;
/** A place as a fraction of the square. */
export type SquarePoint = readonly [x: number, y: number];
type Fill = string | CanvasGradient;

const LETTER = '"Plus Jakarta Sans", Arial, sans-serif';

/** Chrome between two points (px): sky, horizon and ground in six steps. */
export function chroomVerloop(
  c: BadgeCanvas,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
): CanvasGradient {
  const g = c.createLinearGradient(x0, y0, x1, y1);
  g.addColorStop(0, '#fbfcfe');
  g.addColorStop(0.28, '#b9bec7');
  g.addColorStop(0.5, '#6d727c');
  g.addColorStop(0.62, '#e9ecf1');
  g.addColorStop(0.85, '#8d929b');
  g.addColorStop(1, '#f4f6f9');
  return g;
}

/** Gold in the manner of the chrome, from a height to a height (fractions). */
export function goldGradient(c: BadgeCanvas, s: number, y0: number, y1: number): CanvasGradient {
  const g = c.createLinearGradient(0, y0 * s, 0.12 * s, y1 * s);
  g.addColorStop(0, '#fff4bd');
  g.addColorStop(0.3, '#e9bb45');
  g.addColorStop(0.52, '#a8700f');
  g.addColorStop(0.64, '#ffe38a');
  g.addColorStop(1, '#8a5a0c');
  return g;
}

/** Enamel: one colour at the top, another at the bottom. */
export function emailVerloop(
  c: BadgeCanvas,
  s: number,
  above: string,
  below: string,
): CanvasGradient {
  const g = c.createLinearGradient(0, 0, 0, s);
  g.addColorStop(0, above);
  g.addColorStop(1, below);
  return g;
}

export function polygon(s: number, points: readonly SquarePoint[]): Path2D {
  const p = new Path2D();
  for (const [x, y] of points) p.lineTo(x * s, y * s);
  p.closePath();
  return p;
}

export function discPath(s: number, r: number, x = 0.5, y = 0.5, ry = r): Path2D {
  const p = new Path2D();
  p.ellipse(x * s, y * s, r * s, ry * s, 0, 0, 2 * Math.PI);
  return p;
}

/** A square with round corners between two margins. */
export function roundedSquare(s: number, edge: number, angle: number): Path2D {
  const p = new Path2D();
  addRoundRect(p, edge * s, edge * s, (1 - 2 * edge) * s, (1 - 2 * edge) * s, angle * s);
  return p;
}

/** A hexagon with a corner at the top; `round` is the share of each side that its corners take. */
export function rondHexPad(s: number, r: number, round: number): Path2D {
  const angle = (i: number): SquarePoint => {
    const a = Math.PI / 6 + (i * Math.PI) / 3;
    return [0.5 + r * Math.cos(a), 0.5 + r * Math.sin(a)];
  };
  const to = (a: SquarePoint, b: SquarePoint): SquarePoint => [
    a[0] + (b[0] - a[0]) * round,
    a[1] + (b[1] - a[1]) * round,
  ];
  const p = new Path2D();
  for (let i = 0; i < 6; i++) {
    const h = angle(i);
    const from = to(h, angle(i - 1));
    const end = to(h, angle(i + 1));
    p.lineTo(from[0] * s, from[1] * s);
    p.quadraticCurveTo(h[0] * s, h[1] * s, end[0] * s, end[1] * s);
  }
  p.closePath();
  return p;
}

/** A shield with a straight top edge and bellied flanks. */
export function schildPad(s: number, narrow: boolean): Path2D {
  const w = (narrow ? 0.62 : 0.74) * s;
  const x = (s - w) / 2;
  const p = new Path2D();
  p.moveTo(x, 0.1 * s);
  p.lineTo(x + w, 0.1 * s);
  p.bezierCurveTo(x + w, 0.55 * s, x + 0.78 * w, 0.78 * s, s / 2, 0.92 * s);
  p.bezierCurveTo(x + 0.22 * w, 0.78 * s, x, 0.55 * s, x, 0.1 * s);
  p.closePath();
  return p;
}

/** Draws something with the surface's settings put back afterwards. */
export function onItsOwn(c: BadgeCanvas, draw: () => void): void {
  c.save();
  draw();
  c.restore();
}

/** Fills a shape with enamel: deep at the rim, lit from above. */
export function fillEnamel(
  c: BadgeCanvas,
  s: number,
  shape: Path2D,
  above: string,
  below: string,
): void {
  c.fillStyle = emailVerloop(c, s, above, below);
  c.fill(shape);
  onItsOwn(c, () => {
    c.clip(shape);
    const light = c.createRadialGradient(0.42 * s, 0.26 * s, 0, 0.5 * s, 0.4 * s, 0.55 * s);
    light.addColorStop(0, 'rgba(255,255,255,0.3)');
    light.addColorStop(0.5, 'rgba(255,255,255,0.06)');
    light.addColorStop(1, 'rgba(0,0,0,0.22)');
    c.fillStyle = light;
    c.fillRect(0, 0, s, s);
  });
}

/** The glass over an emblem: a bright bow over its upper part. Drawn last, inside the rim. */
export function drawGloss(c: BadgeCanvas, s: number, shape: Path2D, strength = 0.34): void {
  onItsOwn(c, () => {
    c.clip(shape);
    const g = c.createLinearGradient(0, 0.08 * s, 0, 0.5 * s);
    g.addColorStop(0, `rgba(255,255,255,${strength})`);
    g.addColorStop(1, 'rgba(255,255,255,0.02)');
    c.fillStyle = g;
    c.fill(discPath(s, 0.62, 0.4, 0.06, 0.4));
  });
}

/** Strokes a shape as a pressed-chrome rim that throws a shadow on the enamel. */
export function chroomVorm(c: BadgeCanvas, shape: Path2D, s: number, width: number): void {
  const b = width * s;
  onItsOwn(c, () => {
    c.lineJoin = 'round';
    onItsOwn(c, () => {
      c.shadowColor = 'rgba(0,0,0,0.6)';
      c.shadowBlur = 0.03 * s;
      c.shadowOffsetY = 0.012 * s;
      c.strokeStyle = '#3c4149';
      c.lineWidth = b;
      c.stroke(shape);
    });
    c.strokeStyle = chroomVerloop(c, 0, 0, 0.3 * s, s);
    c.lineWidth = 0.84 * b;
    c.stroke(shape);
    c.strokeStyle = 'rgba(255,255,255,0.7)';
    c.lineWidth = 0.2 * b;
    c.stroke(shape);
  });
}

/**
 * A figure of metal that stands up from the enamel: shadow below, light on its upper left edges.
 * With `thickness` 0 it has no edges of its own.
 */
export function raised(
  c: BadgeCanvas,
  s: number,
  shape: Path2D,
  filling: Fill,
  thickness = 0.011,
): void {
  const d = thickness * s;
  onItsOwn(c, () => {
    c.shadowColor = 'rgba(0,0,0,0.6)';
    c.shadowBlur = 0.025 * s;
    c.shadowOffsetY = 0.012 * s;
    c.fillStyle = filling;
    c.fill(shape);
  });
  if (!d) return;
  onItsOwn(c, () => {
    c.clip(shape);
    c.lineWidth = 2 * d;
    c.lineJoin = 'round';
    c.translate(-0.5 * d, -0.7 * d);
    c.strokeStyle = 'rgba(0,0,0,0.38)';
    c.stroke(shape);
    c.translate(d, 1.4 * d);
    c.strokeStyle = 'rgba(255,255,255,0.75)';
    c.stroke(shape);
  });
}

export interface RaisedLetter {
  /** size, and where the middle is */
  maat: number;
  x?: number;
  y?: number;
  schuin?: boolean;
  font?: string;
  /** colour and thickness of the edge around the letters */
  rand?: string;
  dik?: number;
}

/** Raised letters. */
export function raisedLetters(
  c: BadgeCanvas,
  s: number,
  text: string,
  filling: Fill,
  l: RaisedLetter,
): void {
  onItsOwn(c, () => {
    c.font = `${l.schuin ? 'italic ' : ''}800 ${Math.round(l.maat * s)}px ${l.font ?? LETTER}`;
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    c.lineJoin = 'round';
    const x = (l.x ?? 0.5) * s;
    const y = (l.y ?? 0.5) * s;
    onItsOwn(c, () => {
      c.shadowColor = 'rgba(0,0,0,0.6)';
      c.shadowBlur = 0.02 * s;
      c.shadowOffsetY = 0.012 * s;
      c.strokeStyle = l.rand ?? 'rgba(20,22,26,0.85)';
      c.lineWidth = (l.dik ?? 0.016) * s;
      c.strokeText(text, x, y);
    });
    c.fillStyle = filling;
    c.fillText(text, x, y);
  });
}
