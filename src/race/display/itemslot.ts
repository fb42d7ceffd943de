/** The player's item slot: the wheel while it spins, then what it gave, and what runs now. */
import { chain } from '../../core/base/chain';
import type { SettingChoice } from '../../core/base/settings';
import { storeSetting } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { DEVIL_WHEEL, gkRadPos } from '../../items/devil/chance';
import { ITEM_IDS, ITEMS, itemName } from '../../items/kinds';
import { itemIcon } from '../../items/view/icons';
import { WHEEL } from '../../items/wheel';
import type { Surface } from '../controls/surface';
import type { Zone } from '../controls/touchzones';
import { giveSignal } from '../model/signals';
import type { CarItemState, ItemId } from '../model/types';
import { devilFace } from './devil';
import { keyWidth, toets } from './keycap';
import { bold, COLOUR, centredBaseline, italic, panel, roundRect, textWidth, write } from './look';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import { type DisplayFrame, once } from './view';

type Canvas2D = CanvasRenderingContext2D;

const SIZE = { desktop: 74, touch: 68 };
/** Below the coins at the top left. */
const TOP_LEFT = { x: PLACE_BOX.x, y: PLACE_BOX.y + PLACE_BOX.h + 48 };
const ICON = 56;
const CAP = 20;
/** Seconds that each picture of the spinning wheel shows. */
const TURN = 0.07;
/** The slot jumps when the wheel gives something (s). */
const POP = 0.3;
/** Effects that show the seconds they have left. */
const BADGES = ['duivel', 'ster', 'nitro', 'mega', 'stekels', 'schild'] as const;

const KEY = 'gk-itemplek';
type SlotSide = 'rechts' | 'links';

const gkItemPlek = (): SlotSide => (store.read(KEY) === 'links' ? 'links' : 'rechts');

/** Where the slot lies on a phone. */
export const ITEM_BUTTON: SettingChoice = {
  name: 'itemknop',
  title: () => gkT('Itemknop', 'Item button', 'Item-Knopf', 'Botón de objeto'),
  options: () => [
    {
      value: 'rechts',
      tekst: gkT('Boven de rem', 'Above the brake', 'Über der Bremse', 'Sobre el freno'),
    },
    {
      value: 'links',
      tekst: gkT('Linksboven', 'Top left', 'Oben links', 'Arriba a la izquierda'),
    },
  ],
  value: gkItemPlek,
  choose: (value) => {
    storeSetting(KEY, value === 'links' ? 'links' : 'rechts');
    side = undefined;
  },
  explain: () =>
    gkT(
      'Waar de knop voor je item (box) staat op een telefoon of tablet.',
      'Where the button for your item (box) sits on a phone or tablet.',
      'Wo der Knopf für dein Item (Box) auf Handy oder Tablet sitzt.',
      'Dónde está el botón de tu objeto (caja) en móvil o tableta.',
    ),
};

/** The stored side, read once. */
let side: SlotSide | undefined;

/** The slot's place: at the top left, or with fingers above the brake and what lies over that. */
export function itemSlotPlace({ touch, zones, racing }: Surface): Zone | null {
  if (!racing) return null;
  const s = touch ? SIZE.touch : SIZE.desktop;
  side ??= gkItemPlek();
  if (!touch || side === 'links') return { ...TOP_LEFT, w: s, h: s };
  const { rem, boost, gas, links, rechts } = zones;
  const x = Math.round(rem.x + rem.w / 2 - s / 2);
  let above = rem.y;
  for (const z of [boost, gas, links, rechts])
    if (z && z.x < x + s && z.x + z.w > x) above = Math.min(above, z.y);
  return { x, y: Math.max(60, Math.round(above - s - 10)), w: s, h: s };
}

/** What the wheel showed last, to hear it turn and to see when it gave something. */
const seen = { picture: -1, slot: null as ItemId | null, at: 0 };

/** Pictures that the wheel still has to turn: it slows down toward the one that it gives. */
function wheelPlace({ rad, gekozen }: CarItemState, clock: number): number {
  if (rad > WHEEL.stop || !gekozen) return clock / TURN;
  const last = ITEM_IDS.indexOf(gekozen);
  return last + ITEM_IDS.length - 3 * (rad / WHEEL.stop) ** 2;
}

const colours = Array.from({ length: 24 }, (_, k) => `hsl(${15 * k} 95% 56%)`);

/** The pictures run downwards through the slot. */
function drawWheel(ctx: Canvas2D, z: Zone, it: CarItemState, clock: number): void {
  const place = wheelPlace(it, clock);
  const nr = Math.floor(place);
  if (nr !== seen.picture) {
    seen.picture = nr;
    giveSignal('it-tik');
  }
  ctx.save();
  roundRect(ctx, z.x, z.y, z.w, z.h, 17);
  const hue = Math.floor(clock * 30);
  const g = ctx.createLinearGradient(z.x, z.y, z.x + z.w, z.y + z.h);
  g.addColorStop(0, colours[hue % 24]);
  g.addColorStop(1, colours[(hue + 8) % 24]);
  ctx.fillStyle = g;
  ctx.fill();
  ctx.clip();
  const off = (z.w - ICON) / 2;
  for (const k of [0, 1]) {
    const picture = itemIcon(ITEM_IDS[(nr + k) % ITEM_IDS.length]);
    ctx.drawImage(picture, z.x + off, z.y + off + (place - nr - k) * z.h, ICON, ICON);
  }
  // Like a drum: darker where it turns away.
  ctx.fillStyle = 'rgba(20, 4, 24, 0.34)';
  ctx.fillRect(z.x, z.y, z.w, 9);
  ctx.fillRect(z.x, z.y + z.h - 9, z.w, 9);
  ctx.restore();
  roundRect(ctx, z.x + 1.5, z.y + 1.5, z.w - 3, z.h - 3, 16);
  ctx.lineWidth = 3.5;
  ctx.strokeStyle = COLOUR.wit;
  ctx.stroke();
}

/** The devil wheel is so much larger, and shows every third item in between. */
const DEVIL_SIZE = 1.55;
const DEVIL_SKIPS = 3;

/** Grows away from the edge of the display at which the slot lies. */
const grown = (z: Zone, left: boolean): Zone => {
  const s = DEVIL_SIZE * z.w;
  return { x: left ? z.x + z.w - s : z.x, y: left ? z.y + z.h - s : z.y, w: s, h: s };
};

const devilTurns = (it: CarItemState): boolean => !!it.duivelRad && it.rad > WHEEL.stop;

/** The slot as large as it shows now. */
export function slotNow(b: DisplayFrame): Zone | null {
  const place = itemSlotPlace(b);
  const { it } = b.race.cars[0];
  return place && it && devilTurns(it) ? grown(place, b.touch && place.x > b.w / 2) : place;
}

/** Red, and bright at the moment in which the devil shows. */
function drawDevilWheel(ctx: Canvas2D, z: Zone, it: CarItemState): void {
  const place = gkRadPos(it);
  const nr = Math.floor(place);
  const devil = nr === DEVIL_WHEEL.pictures - 1;
  const middle = { x: z.x + z.w / 2, y: z.y + z.h / 2 };
  ctx.save();
  const g = ctx.createRadialGradient(middle.x, middle.y, 4, middle.x, middle.y, 0.72 * z.w);
  g.addColorStop(0, devil ? '#fff0b0' : '#7a1010');
  g.addColorStop(devil ? 0.55 : 1, devil ? '#ff2a10' : '#2a0406');
  if (devil) g.addColorStop(1, '#8a0000');
  roundRect(ctx, z.x, z.y, z.w, z.h, 22);
  ctx.shadowColor = '#ff2010';
  ctx.shadowBlur = devil ? 44 : 16;
  ctx.fillStyle = g;
  ctx.fill();
  ctx.shadowBlur = 0;
  ctx.lineWidth = 5;
  ctx.strokeStyle = devil ? COLOUR.wit : '#ff3a28';
  ctx.stroke();
  const picture = devil ? devilFace() : itemIcon(ITEM_IDS[(DEVIL_SKIPS * nr) % ITEM_IDS.length]);
  const s = z.w * (devil ? 0.9 : 0.62);
  ctx.globalAlpha = devil ? 1 : 0.75;
  ctx.drawImage(picture, middle.x - s / 2, middle.y - s / 2, s, s);
  ctx.restore();
}

/** The light around a held item swells and fades in so many steps. */
const GLOW_STEPS = 4;

/** The box around a held item, at one step of its light. */
function drawBox({ ctx }: DisplayFrame, z: Zone, id: ItemId, step: number): void {
  const { kleur } = ITEMS[id];
  roundRect(ctx, z.x, z.y, z.w, z.h, 17);
  ctx.shadowColor = kleur;
  ctx.shadowBlur = 12 + (12 * step) / GLOW_STEPS;
  ctx.fillStyle = 'rgba(34, 10, 24, 0.88)';
  ctx.fill();
  ctx.shadowBlur = 0;
  roundRect(ctx, z.x + 2, z.y + 2, z.w - 4, z.h - 4, 15.5);
  ctx.lineWidth = 4;
  ctx.strokeStyle = kleur;
  ctx.stroke();
}

const boxes = Array.from({ length: GLOW_STEPS + 1 }, (_, step) => {
  const stamp = new Stamp(28);
  const paint = (b: DisplayFrame, z: Zone, id: ItemId) => drawBox(b, z, id, step);
  return (b: DisplayFrame, z: Zone, id: ItemId) => stamp.show(b, z, id, paint);
});

/** The item that waits to be used. */
function drawHeld(b: DisplayFrame, z: Zone, id: ItemId): void {
  const { ctx, klok } = b;
  const since = klok - seen.at;
  const pop = since < POP ? 1 + 0.26 * Math.sin((Math.PI * since) / POP) : 1;
  const pulse = 0.5 + 0.5 * Math.sin(klok * 5.7);
  const x = z.x + z.w / 2;
  const y = z.y + z.h / 2;
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(pop, pop);
  ctx.translate(-x, -y);
  boxes[Math.round(GLOW_STEPS * pulse)](b, z, id);
  ctx.translate(x, y);
  const s = ICON * (1 + 0.04 * pulse);
  ctx.drawImage(itemIcon(id), -s / 2, -s / 2, s, s);
  if (since < 2 * POP) {
    const u = since / (2 * POP);
    roundRect(ctx, (-z.w / 2) * (1 + u), (-z.h / 2) * (1 + u), z.w * (1 + u), z.h * (1 + u), 20);
    ctx.globalAlpha = 1 - u;
    ctx.lineWidth = 5 * (1 - u) + 1;
    ctx.strokeStyle = ITEMS[id].kleur;
    ctx.stroke();
  }
  ctx.restore();
}

const empty = new Stamp();

function drawEmpty({ ctx }: DisplayFrame, z: Zone): void {
  panel(ctx, z.x, z.y, z.w, z.h, 'rgba(24, 9, 10, 0.42)', 'rgba(255, 255, 255, 0.24)', 17);
  write(
    ctx,
    '?',
    z.x + z.w / 2,
    centredBaseline(z.y + z.h / 2, 34),
    bold(34),
    'rgba(255, 255, 255, 0.3)',
    'center',
  );
}

const words = once(({ ctx, touch }) => {
  const key = 'E';
  const stop = touch ? gkT('TIK = STOP', 'TAP = STOP', 'TIPP = STOPP', 'TOCA = PARAR') : '= STOP';
  return { key, cap: keyWidth(ctx, key, CAP), stop, stopWidth: textWidth(ctx, stop, bold(13)) };
});

/** Beside the slot: how the wheel is stopped, or which key uses what. */
function drawHint(b: DisplayFrame, z: Zone, it: CarItemState, left: boolean): void {
  const { ctx, touch, klok } = b;
  const { key, cap, stop, stopWidth } = words(b);
  const spins = it.rad > WHEEL.stop;
  const y = z.y + 8;
  if (touch) {
    if (!spins) return;
    const width = stopWidth + 18;
    const x = left ? z.x - 8 - width : z.x + z.w + 8;
    panel(ctx, x, y, width, 26, Math.sin(12 * klok) > 0 ? '#ffc247' : '#ffffff', '#ffffff', 13);
    write(ctx, stop, x + 9, centredBaseline(y + 13, 13), bold(13), COLOUR.nacht);
    return;
  }
  const x = z.x + z.w + 10;
  if (spins) {
    toets(ctx, x, y, key, cap, CAP);
    const colour = Math.sin(12 * klok) > 0 ? '#ffc247' : '#ffffff';
    write(ctx, stop, x + cap + 6, centredBaseline(y + CAP / 2, 13), bold(13), colour);
  } else if (it.slot) {
    nameZone.x = x;
    nameZone.y = y;
    named.show(b, nameZone, it.slot, drawName);
  }
}

/** Wide enough for every name. */
const nameZone: Zone = { x: 0, y: 0, w: 220, h: 46 };
const named = new Stamp(4);

/** The key that uses an item, and below it the item's name. */
function drawName(b: DisplayFrame, { x, y }: Zone, id: ItemId): void {
  const { ctx } = b;
  const { key, cap } = words(b);
  toets(ctx, x, y, key, cap, CAP);
  ctx.lineJoin = 'round';
  ctx.lineWidth = 4;
  ctx.strokeStyle = 'rgba(20, 6, 6, 0.8)';
  ctx.font = italic(16);
  ctx.textAlign = 'left';
  ctx.strokeText(itemName(id), x, y + 40);
  write(ctx, itemName(id), x, y + 40, italic(16), ITEMS[id].kleur);
}

const seconds = Array.from({ length: 61 }, (_, k) => `${k}s`);

function drawBadge({ ctx }: DisplayFrame, { x, y, w, h }: Zone, id: ItemId, left: number): void {
  panel(ctx, x, y, w, h, 'rgba(24, 9, 10, 0.78)', ITEMS[id].kleur, 13);
  ctx.drawImage(itemIcon(id), x + 5, y + 3, 20, 20);
  const line = centredBaseline(y + h / 2, 13);
  write(ctx, seconds[left], x + w - 8, line, bold(13), COLOUR.wit, 'right');
}

const badges = BADGES.map((id) => {
  const stamp = new Stamp();
  const paint = (b: DisplayFrame, z: Zone, left: number) => drawBadge(b, z, id, left);
  return { id, show: (b: DisplayFrame, z: Zone, left: number) => stamp.show(b, z, left, paint) };
});
const badgeZone: Zone = { x: 0, y: 0, w: 60, h: 26 };

/** What runs on the player's car, with the seconds it has left. */
function drawBadges(b: DisplayFrame, z: Zone, it: CarItemState, left: boolean): void {
  const step = badgeZone.w + 4;
  badgeZone.x = left ? z.x - 4 - step : z.x;
  badgeZone.y = left ? z.y + z.h - 26 : z.y + z.h + 8;
  for (const { id, show } of badges) {
    if (it[id] <= 0 || (it.duivel > 0 && (id === 'ster' || id === 'mega'))) continue;
    show(b, badgeZone, Math.min(60, Math.ceil(it[id])));
    badgeZone.x += left ? -step : step;
  }
}

/** Draws the slot in its place. */
export const itemUI = chain((b: DisplayFrame, place: Zone): void => {
  const { ctx, race, klok } = b;
  const { it, finished } = race.cars[0];
  // The devil needs no items, and past the line none can be used.
  if (!it || !race.items || race.duivel || finished) return;
  if (it.slot !== seen.slot) {
    seen.slot = it.slot;
    seen.at = klok;
  }
  const left = b.touch && place.x > b.w / 2;
  const devil = devilTurns(it);
  const z = devil ? grown(place, left) : place;
  if (devil) drawDevilWheel(ctx, z, it);
  else if (it.rad > 0) drawWheel(ctx, z, it, klok);
  else if (it.slot) drawHeld(b, z, it.slot);
  else empty.show(b, z, 0, drawEmpty);
  drawHint(b, z, it, left);
  drawBadges(b, z, it, left);
});
