/** The shared look of the race display: colours, letters, panels and figures that stand still. */

type Doek = CanvasRenderingContext2D;

export const KLEUR = {
  vuur: '#ff6600',
  amber: '#ffb347',
  wit: '#ffffff',
  bot: '#f6e7dd',
  as: '#c2aca6',
  groen: '#86efac',
  boost: '#38bdf8',
  nacht: '#18090a',
  plaat: 'rgba(39, 15, 15, 0.8)',
  rand: 'rgba(255, 170, 130, 0.2)',
};

const FAMILIE = '"Plus Jakarta Sans", system-ui, sans-serif';

/** Letters of one cut by size in whole pixels, as the canvas wants them. */
function snede(stijl: string): (px: number) => string {
  const maten: string[] = [];
  return (px) => (maten[px] ??= `${stijl} ${px}px ${FAMILIE}`);
}
export const vet = snede('800');
export const schuin = snede('italic 800');
export const half = snede('600');

export function schrijf(
  ctx: Doek,
  tekst: string,
  x: number,
  y: number,
  letter: string,
  kleur: string | CanvasGradient,
  lijn: CanvasTextAlign = 'left',
): void {
  ctx.font = letter;
  ctx.fillStyle = kleur;
  ctx.textAlign = lijn;
  ctx.fillText(tekst, x, y);
}

/** Baseline that centres capitals of a size on a height. */
export const opMidden = (y: number, px: number): number => y + 0.355 * px;

export function breedte(ctx: Doek, tekst: string, letter: string): number {
  ctx.font = letter;
  return ctx.measureText(tekst).width;
}

/** The largest size of a cut, from `max` down to `min`, at which a text is no wider than `ruimte`. */
export function passend(
  ctx: Doek,
  tekst: string,
  letter: (px: number) => string,
  ruimte: number,
  max: number,
  min = 8,
): number {
  let px = max;
  while (px > min && breedte(ctx, tekst, letter(px)) > ruimte) px--;
  return px;
}

const CIJFERS = ['0', '1', '2', '3', '4', '5', '6', '7', '8', '9'];

/** Room for one figure and for the point, per letter. */
const cellen = new Map<string, { cijfer: number; punt: number }>();

function cel(ctx: Doek, letter: string): { cijfer: number; punt: number } {
  let c = cellen.get(letter);
  if (!c) {
    const breed = CIJFERS.map((t) => breedte(ctx, t, letter));
    cellen.set(letter, (c = { cijfer: Math.max(...breed), punt: breedte(ctx, ':', letter) }));
  }
  return c;
}

/**
 * A time as `formatTime` writes it, ending at `rechts`. Each figure keeps its own place, so that a
 * running clock doesn't tremble.
 */
export function tijd(
  ctx: Doek,
  seconden: number,
  rechts: number,
  y: number,
  letter: string,
  kleur: string,
): void {
  const { cijfer, punt } = cel(ctx, letter);
  ctx.font = letter;
  ctx.fillStyle = kleur;
  ctx.textAlign = 'center';
  let rest = Math.round(Math.max(0, seconden) * 100);
  let x = rechts;
  for (let k = 0; k < 5 || rest > 0; k++) {
    if (k === 2 || k === 4) {
      x -= punt;
      ctx.fillText(k === 2 ? '.' : ':', x + punt / 2, y);
    }
    const stap = k === 3 ? 6 : 10;
    x -= cijfer;
    ctx.fillText(CIJFERS[rest % stap], x + cijfer / 2, y);
    rest = Math.floor(rest / stap);
  }
}

/** A whole number that ends at `rechts`, each figure in its own place. */
export function getal(
  ctx: Doek,
  waarde: number,
  rechts: number,
  y: number,
  letter: string,
  kleur: string,
): void {
  const { cijfer } = cel(ctx, letter);
  ctx.font = letter;
  ctx.fillStyle = kleur;
  ctx.textAlign = 'center';
  let rest = waarde;
  let x = rechts;
  do {
    x -= cijfer;
    ctx.fillText(CIJFERS[rest % 10], x + cijfer / 2, y);
    rest = Math.floor(rest / 10);
  } while (rest > 0);
}

/** Begins a new path with a rounded rectangle. */
export function roundRect(ctx: Doek, x: number, y: number, w: number, h: number, r: number): void {
  ctx.beginPath();
  ctx.moveTo(x + r, y);
  ctx.arcTo(x + w, y, x + w, y + h, r);
  ctx.arcTo(x + w, y + h, x, y + h, r);
  ctx.arcTo(x, y + h, x, y, r);
  ctx.arcTo(x, y, x + w, y, r);
  ctx.closePath();
}

/** What one reads stands on an upright panel. */
export function panel(
  ctx: Doek,
  x: number,
  y: number,
  w: number,
  h: number,
  vulling: string = KLEUR.plaat,
  rand: string = KLEUR.rand,
  r = 12,
): void {
  roundRect(ctx, x, y, w, h, r);
  ctx.fillStyle = vulling;
  ctx.fill();
  // The edge lies inside the panel, on whole pixels.
  roundRect(ctx, x + 0.5, y + 0.5, w - 1, h - 1, r - 0.5);
  ctx.lineWidth = 1;
  ctx.strokeStyle = rand;
  ctx.stroke();
}

/** How far what one presses leans, as in the menus (x per y). */
const HELLING = Math.tan((9 * Math.PI) / 180);

/** Begins a new path with a slab that leans forward. */
export function slab(ctx: Doek, x: number, y: number, w: number, h: number, r = 5): void {
  ctx.save();
  ctx.translate(x + w / 2, y + h / 2);
  ctx.transform(1, 0, -HELLING, 1, 0, 0);
  roundRect(ctx, -w / 2, -h / 2, w, h, r);
  ctx.restore();
}

/** Draws lines of a 24 by 24 icon, `maat` pixels large, around a point. */
export function icoon(
  ctx: Doek,
  pad: Path2D,
  cx: number,
  cy: number,
  maat: number,
  kleur: string,
  dikte = 1.9,
): void {
  const schaal = maat / 24;
  ctx.save();
  ctx.translate(cx - maat / 2, cy - maat / 2);
  ctx.scale(schaal, schaal);
  ctx.lineWidth = dikte;
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  ctx.strokeStyle = kleur;
  ctx.stroke(pad);
  ctx.restore();
}

function breek(
  ctx: Doek,
  woorden: readonly string[],
  letter: string,
  ruimte: number,
  scheiding: string,
): string[] {
  const uit: string[] = [];
  for (const woord of woorden) {
    const samen = uit.length > 0 ? uit[uit.length - 1] + scheiding + woord : woord;
    if (uit.length > 0 && breedte(ctx, samen, letter) <= ruimte) uit[uit.length - 1] = samen;
    else uit.push(woord);
  }
  return uit;
}

/** A text broken into as few lines as fit into `ruimte`, all about equally long. */
export function regels(
  ctx: Doek,
  tekst: string,
  letter: string,
  ruimte: number,
  scheiding = ' ',
): string[] {
  const woorden = tekst.split(scheiding);
  let uit = breek(ctx, woorden, letter, ruimte, scheiding);
  for (let smal = ruimte - 12; smal > 60; smal -= 12) {
    const smaller = breek(ctx, woorden, letter, smal, scheiding);
    if (smaller.length > uit.length) break;
    uit = smaller;
  }
  return uit;
}
