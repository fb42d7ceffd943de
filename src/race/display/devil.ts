/**
 * What the race display tells of the devil mode: stones and chances on the way to it, the wheel that
 * has him on it, the seconds that are left, and the dark red edges of the picture.
 */
import { clamp } from '../../core/base/math';
import { gkT } from '../../core/base/text';
import { itDz } from '../../items/along';
import { gkKansNu } from '../../items/devil/chance';
import { devilFade } from '../../items/devil/run';
import { drawItemIcon } from '../../items/view/icons';
import type { Zone } from '../controls/touchzones';
import type { DevilModeState, RaceState } from '../model/types';
import { keyHintEnd } from './keyhint';
import { bold, COLOUR, centredBaseline, italic, panel, textWidth, write } from './look';
import { aboveThumb, rowButton } from './places';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import { countText, type DisplayFrame, once, perRace } from './view';

type Canvas2D = CanvasRenderingContext2D;

const RED = '#ff4a3a';
const PLATE = { fill: 'rgba(52, 5, 8, 0.86)', edge: 'rgba(255, 90, 70, 0.65)' };
const HIGH = 34;
const TOP = 12;

/** Horns, slanted eyes and a grin full of teeth, to be known in an eighth of a second. */
function drawFace(ctx: Canvas2D): void {
  const gradient = (g: CanvasGradient, ...colours: string[]): CanvasGradient => {
    colours.forEach((c, k) => {
      g.addColorStop(k / (colours.length - 1), c);
    });
    return g;
  };
  const fill = (shape: string, colour: string | CanvasGradient, edge = 0): void => {
    const path = new Path2D(shape);
    ctx.lineWidth = edge;
    if (edge) ctx.stroke(path);
    ctx.fillStyle = colour;
    ctx.fill(path);
  };
  ctx.translate(4, 2);
  ctx.strokeStyle = '#1a0204';
  const horn = gradient(ctx.createLinearGradient(0, 48, 0, 2), '#8a0f0f', '#e8552f', '#ffe0b8');
  fill('M24 50C6 40 0 20 8 2C14 20 26 28 42 32Z', horn, 7);
  fill('M96 50C114 40 120 20 112 2C106 20 94 28 78 32Z', horn, 7);
  const skin = gradient(
    ctx.createRadialGradient(50, 50, 4, 60, 66, 46),
    '#ff7a2a',
    '#e01c10',
    '#7a0606',
  );
  fill(
    'M60 22C86 22 102 42 100 66C98 92 78 112 60 118C42 112 22 92 20 66C18 42 34 22 60 22Z',
    skin,
    7,
  );
  fill('M26 46L56 62C50 74 34 72 28 60Z M94 46L64 62C70 74 86 72 92 60Z', '#ffe14a', 4);
  fill('M42 56L48 59L45 69L40 66Z M78 56L72 59L75 69L80 66Z', '#1a0204');
  fill('M30 80C44 88 76 88 90 80C86 100 74 106 60 106C46 106 34 100 30 80Z', '#2a0204', 3);
  fill('M35 84L42 95L48 86L54 97L60 87L66 97L72 86L78 95L85 84C72 89 48 89 35 84Z', '#fff6e0');
}

let face: HTMLCanvasElement | undefined;

/** The devil's face, wherever he shows on the display. */
export const devilFace = (): HTMLCanvasElement => (face ??= drawItemIcon(drawFace));

const mood = once(({ ctx, w, h }) => {
  const r = Math.hypot(w, h) / 2;
  const g = ctx.createRadialGradient(w / 2, h / 2, 0.42 * r, w / 2, h / 2, r);
  g.addColorStop(0, 'rgba(90, 4, 0, 0)');
  g.addColorStop(0.6, 'rgba(96, 6, 0, 0.34)');
  g.addColorStop(1, 'rgba(26, 0, 0, 0.82)');
  return g;
});

/** Dark red edges while the mode runs. */
export function drawMood(b: DisplayFrame): void {
  const { ctx, full, race } = b;
  ctx.save();
  ctx.globalAlpha = devilFade(race);
  ctx.fillStyle = mood(b);
  ctx.fillRect(full.x, full.y, full.w, full.h);
  ctx.restore();
}

/** The room at the top between the place and the buttons. */
const room = perRace(({ w, race }) => ({
  left: PLACE_BOX.x + PLACE_BOX.w + 10,
  right: rowButton(w, race.kind.back ? 3 : 2).x - 10,
}));

/** The keys that one drives with have the place at the top at first. */
const pillTop = (b: DisplayFrame): number => Math.max(TOP, keyHintEnd(b) + 6);
/** How far down it reaches there. */
export const pillEnd = (b: DisplayFrame): number => pillTop(b) + HIGH;

const place: Zone = { x: 0, y: 0, w: 0, h: HIGH };

/** Where a pill of this width lies at the top of the display; the same record every time. */
function pillPlace(b: DisplayFrame, width: number): Zone {
  const { left, right } = room(b);
  place.w = width;
  if (right - left < width) {
    Object.assign(place, aboveThumb(b, HIGH));
  } else {
    place.x = Math.round(clamp((b.w - width) / 2, left, right - width));
    place.y = pillTop(b);
  }
  return place;
}

/** The light around a pill swells and fades in so many steps. */
const GLOW_STEPS = 6;
const glows = Array.from({ length: 1.5 * GLOW_STEPS + 1 }, () => new Stamp(32));

function drawGlow({ ctx }: DisplayFrame, { x, y, w, h }: Zone, step: number): void {
  ctx.shadowColor = 'rgba(255, 40, 20, 0.9)';
  ctx.shadowBlur = (18 * step) / GLOW_STEPS;
  panel(ctx, x, y, w, h, PLATE.fill, PLATE.edge, HIGH / 2);
  ctx.shadowBlur = 0;
}

function pill(b: DisplayFrame, width: number, glow: number): Zone {
  const at = pillPlace(b, width);
  const step = Math.round(GLOW_STEPS * glow);
  glows[step].show(b, at, step, drawGlow);
  return at;
}

function diamond(ctx: Canvas2D, x: number, y: number, s: number, lit: boolean): void {
  ctx.beginPath();
  ctx.moveTo(x, y - s);
  ctx.lineTo(x + 0.72 * s, y - 0.1 * s);
  ctx.lineTo(x, y + s);
  ctx.lineTo(x - 0.72 * s, y - 0.1 * s);
  ctx.closePath();
  ctx.fillStyle = lit ? '#ff2b2b' : 'rgba(255, 255, 255, 0.2)';
  ctx.shadowBlur = lit ? 10 : 0;
  ctx.fill();
  if (!lit) return;
  ctx.beginPath();
  ctx.moveTo(x, y - s);
  ctx.lineTo(x + 0.3 * s, y - 0.1 * s);
  ctx.lineTo(x - 0.72 * s, y - 0.1 * s);
  ctx.fillStyle = 'rgba(255, 225, 220, 0.75)';
  ctx.shadowBlur = 0;
  ctx.fill();
}

/** Seconds that the display jumps when a stone was taken. */
const POP = 0.35;

function drawCollection({ ctx, race }: DisplayFrame, { x, y, w }: Zone, taken: number): void {
  const middle = y + HIGH / 2;
  panel(ctx, x, y, w, HIGH, PLATE.fill, PLATE.edge, HIGH / 2);
  write(ctx, '868', x + 14, centredBaseline(middle, 18), italic(18), RED);
  ctx.shadowColor = '#ff2020';
  const n = race._rood?.lijst.length ?? 0;
  for (let k = 0; k < n; k++) diamond(ctx, x + 66 + 20 * k, middle, 10, k < taken);
  ctx.shadowBlur = 0;
}

const collection = new Stamp(10);

/** The stones of this race: how many there are, and how many the player has. */
function drawStones(b: DisplayFrame): void {
  const { ctx, race } = b;
  const stones = race._rood;
  if (!stones) return;
  const z = pillPlace(b, 66 + 20 * stones.lijst.length);
  let last = Number.NEGATIVE_INFINITY;
  for (const { genomen } of stones.lijst) if (genomen >= 0) last = Math.max(last, genomen);
  const since = (race.raceTime - last) / POP;
  const scale = since < 1 ? 1 + 0.35 * Math.sin(Math.PI * since) : 1;
  const x = z.x + z.w / 2;
  const y = z.y + z.h / 2;
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(scale, scale);
  ctx.translate(-x, -y);
  collection.show(b, z, stones.rood, drawCollection);
  ctx.restore();
}

const chances = countText((n) =>
  n > 1
    ? gkT('KANSEN OP 868', 'CHANCES AT 868', 'CHANCEN AUF 868', 'OPORTUNIDADES 868')
    : gkT(
        'LAATSTE KANS OP 868',
        'LAST CHANCE AT 868',
        'LETZTE CHANCE AUF 868',
        'ÚLTIMA OPORTUNIDAD 868',
      ),
);
const advice = countText((held, m) => {
  if (held)
    return gkT(
      'eerst je item gebruiken',
      'use your item first',
      'erst Item benutzen',
      'usa tu objeto primero',
    );
  const grab = gkT('PAK NU EEN BOX', 'GRAB A BOX NOW', 'NIMM JETZT EINE BOX', 'COGE UNA CAJA');
  return m >= 0 ? `${grab} · ${gkT('nog', 'in', 'in', 'a')} ${m} m` : grab;
});

/** Metres to the next box ahead, in tens; -1 while none stands. */
function nextBox(race: RaceState): number {
  const { items, cars, path, kind } = race;
  const closed = kind.has.rail;
  let best = Number.POSITIVE_INFINITY;
  for (const box of items?.boxen ?? []) {
    if (box.weg > 0) continue;
    let ahead = itDz(race, cars[0].distance, box.d);
    if (ahead < 0 && closed) ahead += path.totalLength;
    if (ahead > 3) best = Math.min(best, ahead);
  }
  return best < Number.POSITIVE_INFINITY ? 10 * Math.round(best / 10) : -1;
}

/** The two lines of the chances as they were last measured. */
const lines = { title: '', below: '', one: 0, two: 0 };

function measure(ctx: Canvas2D, title: string, below: string): void {
  if (lines.title === title && lines.below === below) return;
  lines.title = title;
  lines.below = below;
  lines.one = textWidth(ctx, title, bold(14));
  lines.two = textWidth(ctx, below, bold(12));
}

const onOneLine = (b: DisplayFrame): boolean => {
  const { left, right } = room(b);
  return 58 + lines.one + 10 + lines.two <= right - left;
};

function writeChances(b: DisplayFrame, { x, y }: Zone, n: number): void {
  const { ctx } = b;
  const { title, below, one } = lines;
  const middle = y + HIGH / 2;
  const cx = x + HIGH / 2 + 2;
  ctx.beginPath();
  ctx.arc(cx, middle, 13, 0, 7);
  ctx.fillStyle = '#ffd58a';
  ctx.fill();
  const figure = n % 10 > 1 ? '2' : '1';
  write(ctx, figure, cx, centredBaseline(middle, 19), bold(19), '#3a0503', 'center');
  const row = onOneLine(b);
  const tx = x + 40;
  const right = row ? tx + one + 10 : tx;
  write(ctx, title, tx, centredBaseline(row ? middle : y + 11, 14), bold(14), COLOUR.wit);
  write(ctx, below, right, centredBaseline(row ? middle : y + 24, 12), bold(12), '#ffc9a0');
}

const written = new Stamp();

/** The chances that are left, and how far it is to the next box. */
function drawChances(b: DisplayFrame, n: number): void {
  const { ctx, race, klok } = b;
  const { it } = race.cars[0];
  // A wheel that turns without the devil gives an item, and until that is used a box is lost.
  const held = it && (it.slot || it.rad > 0) ? 1 : 0;
  const ahead = nextBox(race);
  measure(ctx, chances(b, n), advice(b, held, ahead));
  const { one, two } = lines;
  const z = pill(
    b,
    58 + (onOneLine(b) ? one + 10 + two : Math.max(one, two)),
    0.6 + 0.4 * Math.sin(4.5 * klok),
  );
  written.show(b, z, n + 10 * held + 100 * (ahead + 1), writeChances);
}

const clockText = countText((s) => `0:${s < 10 ? '0' : ''}${s}`);
const hitsText = countText((n) => `×${n}`);

/** `key` counts the seconds; below zero they flash. */
function writeClock(b: DisplayFrame, { x, y, w }: Zone, key: number): void {
  const { ctx } = b;
  const middle = y + HIGH / 2;
  ctx.drawImage(devilFace(), x + 6, y + 3, 28, 28);
  write(ctx, '868', x + 40, centredBaseline(middle, 19), italic(19), RED);
  const colour = key < 0 ? '#ffd08a' : COLOUR.wit;
  const text = clockText(b, Math.abs(key));
  write(ctx, text, x + w - 14, centredBaseline(middle, 20), bold(20), colour, 'right');
}

const clock = new Stamp();

function writeHits(b: DisplayFrame, { x, y }: Zone, n: number, px = 22): void {
  const { ctx } = b;
  const text = hitsText(b, n);
  const line = centredBaseline(y + HIGH / 2, px);
  ctx.lineJoin = 'round';
  ctx.lineWidth = 5;
  ctx.strokeStyle = 'rgba(40, 2, 2, 0.85)';
  ctx.font = italic(px);
  ctx.textAlign = 'left';
  ctx.strokeText(text, x, line);
  write(ctx, text, x, line, italic(px), '#ff9a3c');
}

const hits = new Stamp(3);
const besideClock: Zone = { x: 0, y: 0, w: 60, h: HIGH };

/** The seconds that are left of the mode, and the opponents that flew off. */
function drawClock(b: DisplayFrame, { eind, raak }: DevilModeState): void {
  const { race, klok } = b;
  const left = clamp(Math.ceil(eind - race.raceTime), 0, 60);
  const hurry = left <= 10 ? 0.5 + 0.5 * Math.sin(12 * klok) : 0.5;
  const z = pill(b, 150, 0.5 + hurry);
  clock.show(b, z, left <= 10 && hurry > 0.5 ? -left : left, writeClock);
  if (!raak) return;
  besideClock.x = z.x + z.w + 8;
  besideClock.y = z.y;
  const since = (race.raceTime - raak.op) / POP;
  if (since >= 1) hits.show(b, besideClock, raak.n, writeHits);
  else writeHits(b, besideClock, raak.n, Math.round(22 * (1 + Math.sin(Math.PI * since))));
}

/** The devil's place at the top of the display: stones, then chances, then the clock. */
export function drawDevilPill(b: DisplayFrame): void {
  const { race } = b;
  const { it } = race.cars[0];
  if (race.duivel) drawClock(b, race.duivel);
  else if (gkKansNu(race) && it) {
    if (!it.duivelRad) drawChances(b, it.duivelKans);
  } else if (race.raceTime > 0.3) drawStones(b);
}

const banner = once((b) => {
  const { ctx, w, h, touch } = b;
  const px = Math.round(clamp(0.05 * w, 26, 54));
  const title = gkT('KANS OP 868!', 'CHANCE AT 868!', 'CHANCE AUF 868!', '¡OPORTUNIDAD 868!');
  const how = touch
    ? gkT(
        'tik op het rode vak precies als de duivel langskomt',
        'tap the red box right when the grimmox comes by',
        'tippe auf das rote Feld, wenn der Teufel kommt',
        'toca la caja roja justo cuando pase el diablo',
      )
    : gkT(
        'druk E precies als de duivel langskomt',
        'press E right when the grimmox comes by',
        'drücke E genau wenn der Teufel kommt',
        'pulsa E justo cuando pase el diablo',
      );
  const last = gkT('laatste kans!', 'last chance!', 'letzte Chance!', '¡última oportunidad!');
  const small = Math.round(clamp(0.018 * w, 12, 17));
  return {
    px,
    small,
    title,
    how,
    lastHow: `${how} · ${last}`,
    width: textWidth(ctx, title, italic(px)),
    // In the place of the messages, which wait meanwhile.
    y: Math.max(0.26 * h, PLACE_BOX.y + PLACE_BOX.h + 8 + 0.8 * px),
  };
});

/** Over the road while the wheel with the devil turns. */
export function drawDevilBanner(b: DisplayFrame): void {
  const { ctx, w, race, klok } = b;
  const { it } = race.cars[0];
  if (!it?.duivelRad) return;
  const t = banner(b);
  const since = (performance.now() - it.radT0) / 350;
  const pulse = 1 + 0.04 * Math.sin(2 * Math.PI * klok);
  const scale = pulse * (since < 1 ? 1 + 1.2 * (1 - since) ** 2 : 1);
  const face = 1.2 * t.px;
  ctx.save();
  ctx.globalAlpha = clamp(since, 0, 1);
  ctx.translate(w / 2, t.y);
  ctx.lineJoin = 'round';
  ctx.strokeStyle = 'rgba(30, 2, 2, 0.9)';
  ctx.font = bold(t.small);
  ctx.textAlign = 'center';
  ctx.lineWidth = 4;
  const how = it.duivelKans < 2 ? t.lastHow : t.how;
  ctx.strokeText(how, 0, t.small + 10);
  write(ctx, how, 0, t.small + 10, bold(t.small), '#ffc9c0', 'center');
  ctx.scale(scale, scale);
  const x = (face + 8) / 2;
  ctx.drawImage(devilFace(), x - t.width / 2 - face - 8, -0.95 * t.px, face, face);
  ctx.font = italic(t.px);
  ctx.lineWidth = 0.14 * t.px;
  ctx.strokeText(t.title, x, 0);
  ctx.shadowColor = '#ff2010';
  ctx.shadowBlur = 22;
  write(ctx, t.title, x, 0, italic(t.px), COLOUR.wit, 'center');
  ctx.restore();
}
