/** The controls that fingers press. */
import { clamp } from '../../core/base/math';
import { __t, gkT } from '../../core/base/text';
import { touch } from '../controls/held';
import type { StickZone, Zone } from '../controls/touchzones';
import {
  bold,
  COLOUR,
  centredBaseline,
  fittingSize,
  panel,
  roundRect,
  semiBold,
  textWidth,
  write,
} from './look';
import { aboveThumb } from './places';
import { Stamp } from './stamp';
import { type DisplayFrame, once, perRace } from './view';

type Canvas2D = CanvasRenderingContext2D;

/** The hint for new players stays this long after the start (s). */
const STEER_HINT_TIME = 6;

export const steerHintShows = ({ easySteering, racing, race }: DisplayFrame): boolean =>
  easySteering &&
  racing &&
  race.countdown <= 0 &&
  !race._proef154 &&
  race.raceTime < STEER_HINT_TIME;

const layout = once(({ ctx, zones }) => {
  const { rem, gas } = zones;
  const pedal = (text: string, z: Zone) =>
    fittingSize(ctx, text, bold, 0.76 * z.w, Math.round(Math.min(0.24 * z.w, 22)), 9);
  const brakeText = __t('REM');
  const gasText = __t('GAS');
  return {
    rem: { text: brakeText, px: pedal(brakeText, rem), colour: '#dc2626' },
    gas: { text: gasText, px: pedal(gasText, gas ?? rem), colour: '#22c55e' },
  };
});

interface PedalLook {
  colour: string;
  text: string;
  px: number;
}

function pedal(ctx: Canvas2D, z: Zone, in_: boolean, { colour, text, px }: PedalLook): void {
  if (in_) {
    ctx.save();
    ctx.globalAlpha = 0.78;
    panel(ctx, z.x, z.y, z.w, z.h, colour, colour, 14);
    ctx.restore();
  } else {
    panel(ctx, z.x, z.y, z.w, z.h, 'rgba(24, 9, 10, 0.5)', 'rgba(255, 255, 255, 0.34)', 14);
  }
  ctx.fillStyle = in_ ? 'rgba(255, 255, 255, 0.5)' : 'rgba(255, 255, 255, 0.16)';
  for (let i = 0; i < 4; i++) {
    roundRect(ctx, z.x + 0.22 * z.w, z.y + (0.24 + 0.11 * i) * z.h, 0.56 * z.w, 3.5, 1.75);
    ctx.fill();
  }
  // A line in the pedal's colour tells gas and brake apart at a glance.
  roundRect(ctx, z.x + 0.22 * z.w, z.y + 0.9 * z.h, 0.56 * z.w, 3.5, 1.75);
  ctx.fillStyle = in_ ? COLOUR.wit : colour;
  ctx.fill();
  write(
    ctx,
    text,
    z.x + z.w / 2,
    centredBaseline(z.y + 0.77 * z.h, px),
    bold(px),
    COLOUR.wit,
    'center',
  );
}

/** A chevron that points left (-1) or right (1). */
function chevron(
  ctx: Canvas2D,
  x: number,
  y: number,
  size: number,
  side: number,
  thickness: number,
): void {
  ctx.beginPath();
  ctx.moveTo(x - 0.3 * size * side, y - 0.6 * size);
  ctx.lineTo(x + 0.3 * size * side, y);
  ctx.lineTo(x - 0.3 * size * side, y + 0.6 * size);
  ctx.lineWidth = thickness;
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  ctx.stroke();
}

function steerPad(ctx: Canvas2D, z: Zone, side: number, in_: boolean): void {
  panel(
    ctx,
    z.x,
    z.y,
    z.w,
    z.h,
    in_ ? 'rgba(255, 102, 0, 0.62)' : 'rgba(39, 15, 15, 0.48)',
    in_ ? COLOUR.vuur : 'rgba(255, 255, 255, 0.32)',
    14,
  );
  ctx.strokeStyle = '#fff';
  chevron(ctx, z.x + z.w / 2, z.y + z.h / 2, 0.36 * z.h, side, 5);
}

const buttons = once(({ ctx, zones }) => {
  const R = zones.stick?.R ?? 0;
  const make = (light: string, dark: string) => {
    const g = ctx.createRadialGradient(-0.12 * R, -0.15 * R, 0, 0, 0, 0.46 * R);
    g.addColorStop(0, light);
    g.addColorStop(1, dark);
    return g;
  };
  return { vast: make('#ffb065', '#ff6600'), released: make('#fff6ec', '#b39e99') };
});

const stickSight = (held: boolean): number => (held ? 0.95 : 0.75);

/** What lies under the knob. */
function drawStickBase({ ctx }: DisplayFrame, { x, y, w }: Zone, held: number): void {
  const R = w / 2;
  ctx.save();
  ctx.globalAlpha = stickSight(held === 1);
  ctx.translate(x + R, y + R);
  ctx.beginPath();
  ctx.arc(0, 0, R - 1.5, 0, 2 * Math.PI);
  ctx.fillStyle = 'rgba(22, 8, 9, 0.46)';
  ctx.fill();
  ctx.lineWidth = 3;
  ctx.strokeStyle = held ? COLOUR.vuur : 'rgba(255, 255, 255, 0.45)';
  ctx.stroke();
  ctx.strokeStyle = 'rgba(255, 255, 255, 0.6)';
  chevron(ctx, -0.72 * R, 0, 0.2 * R, -1, 3);
  chevron(ctx, 0.72 * R, 0, 0.2 * R, 1, 3);
  ctx.restore();
}

const stickBase = new Stamp();
const around: Zone = { x: 0, y: 0, w: 0, h: 0 };

/** The stick stands where the finger came down, and rests at its own place. */
function drawFloatingStick(b: DisplayFrame, z: StickZone): void {
  const { ctx, w, h } = b;
  const { R } = z;
  const finger = touch.stick;
  const x = finger ? clamp(finger.sx, R + 4, Math.max(R + 4, w / 2 - R)) : z.bx;
  const y = finger ? clamp(finger.sy, 0.3 * h, h - R - 4) : z.by;
  const dx = finger ? clamp(finger.x - finger.sx, -R, R) : 0;
  const dy = finger ? clamp(0.35 * (finger.y - finger.sy), -0.35 * R, 0.35 * R) : 0;
  around.x = x - R;
  around.y = y - R;
  around.w = around.h = 2 * R;
  stickBase.show(b, around, finger ? 1 : 0, drawStickBase);
  ctx.save();
  ctx.globalAlpha = stickSight(finger !== null);
  ctx.translate(x + dx, y + dy);
  ctx.beginPath();
  ctx.arc(0, 0, 0.44 * R, 0, 2 * Math.PI);
  const { vast: held, released: loose } = buttons(b);
  ctx.fillStyle = finger ? held : loose;
  ctx.fill();
  ctx.restore();
}

/** Half of the player's car, which stands in the middle. */
const CAR = 60;

const hint = perRace((b) => {
  const { ctx, w, tilt } = b;
  const text = tilt
    ? gkT(
        'Kantel je telefoon om te sturen · tik REM in een bocht om te driften',
        'Tilt your phone to steer · tap BRAKE in a corner to drift',
        'Neige dein Handy zum Lenken · tippe BREMSE in der Kurve zum Driften',
        'Inclina el móvil para girar · toca FRENO en la curva para derrapar',
      )
    : __t('Sleep links om te sturen · tik REM in een bocht om te driften');
  const lines = text.split(' · ');
  const high = 10 + 17 * lines.length;
  const { x, y } = aboveThumb(b, high);
  const room = w / 2 - CAR - x - 20;
  const px = Math.min(...lines.map((line) => fittingSize(ctx, line, semiBold, room, 13, 10)));
  const width = Math.max(...lines.map((line) => textWidth(ctx, line, semiBold(px)))) + 20;
  return { lines, px, place: { x, y, w: width, h: high } };
});

const hintStamp = new Stamp();

/** Tells a new player how the easy style steers. */
export const drawSteerHint = (b: DisplayFrame): void =>
  hintStamp.show(b, hint(b).place, 0, writeSteerHint);

function writeSteerHint(b: DisplayFrame, { x, y, w: width, h }: Zone): void {
  const { lines, px } = hint(b);
  panel(b.ctx, x, y, width, h, 'rgba(39, 15, 15, 0.62)', COLOUR.rand, 8);
  lines.forEach((line, nr) => {
    const base = centredBaseline(y + 13.5 + 17 * nr, px);
    write(b.ctx, line, x + width / 2, base, semiBold(px), COLOUR.wit, 'center');
  });
}

/** A control that looks another way while it is held. */
function control(
  held: () => boolean,
  paint: (b: DisplayFrame, z: Zone, held: boolean) => void,
): (b: DisplayFrame, z: Zone) => void {
  const stamp = new Stamp();
  const paintKey = (b: DisplayFrame, z: Zone, key: number) => paint(b, z, key === 1);
  return (b, z) => stamp.show(b, z, held() ? 1 : 0, paintKey);
}

/** The controls under the player's thumbs, each in its own place. */
export const drawGasPedal = control(
  () => touch.gas,
  (b, z, held) => pedal(b.ctx, z, held, layout(b).gas),
);
export const drawBrakePedal = control(
  () => touch.rem,
  (b, z, held) => pedal(b.ctx, z, held, layout(b).rem),
);
export const drawLeftPad = control(
  () => touch.steer < 0,
  (b, z, held) => steerPad(b.ctx, z, -1, held),
);
export const drawRightPad = control(
  () => touch.steer > 0,
  (b, z, held) => steerPad(b.ctx, z, 1, held),
);
export const drawStick = (b: DisplayFrame): void => {
  if (b.zones.stick) drawFloatingStick(b, b.zones.stick);
};
