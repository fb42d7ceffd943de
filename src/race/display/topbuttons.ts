/** The buttons at the top right: pause and camera. */
import { __t, gkT } from '../../core/base/text';
import type { Zone } from '../controls/touchzones';
import { cameraName } from '../view/camera';
import {
  bold,
  COLOUR,
  centredBaseline,
  drawIcon,
  fittingSize,
  panel,
  roundRect,
  write,
} from './look';
import { hintAge } from './pausehint';
import { Stamp } from './stamp';
import { type DisplayFrame, once } from './view';

const lens = once(
  () =>
    new Path2D(
      'M4 8.5h3l1.6-2.6h6.8L17 8.5h3a1 1 0 0 1 1 1V18a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V9.500a1 1 0 0 1 1-1zM12 10.200a3.300 3.300 0 1 0 0 6.600a3.300 3.300 0 1 0 0-6.600',
    ),
);

/** Shown under the camera: the mode on a touch screen, else the key. */
let modeText = '';
let modeName = '';
let textVersion = 0;
let px = 10;

const camButton = new Stamp();

/** Steps to the next camera. */
export const drawCamButton = (b: DisplayFrame, z: Zone): void =>
  camButton.show(b, z, b.race.camMode, drawCamera);

function drawCamera(b: DisplayFrame, z: Zone): void {
  const { ctx, race, touch } = b;
  if (modeText !== race.camMode || textVersion !== b.versie) {
    modeText = race.camMode;
    textVersion = b.versie;
    modeName = touch ? cameraName(race.camMode) : 'C';
    px = fittingSize(ctx, modeName, bold, z.w - 5, 10, 7);
  }
  panel(ctx, z.x, z.y, z.w, z.h);
  drawIcon(ctx, lens(b), z.x + z.w / 2, z.y + 0.39 * z.h, 23, COLOUR.wit);
  write(ctx, modeName, z.x + z.w / 2, z.y + 0.87 * z.h, bold(px), COLOUR.as, 'center');
}

const back = once(() => gkT('terug', 'back', 'zurück', 'volver'));
const backSize = once((b) => fittingSize(b.ctx, back(b), bold, 39, 10, 7));

const backButton = new Stamp();

/** Back to the last checkpoint. */
export const drawBackButton = (b: DisplayFrame, z: Zone): void =>
  backButton.show(b, z, 0, drawBack);

function drawBack(b: DisplayFrame, z: Zone): void {
  const { ctx } = b;
  const x = z.x + z.w / 2;
  panel(ctx, z.x, z.y, z.w, z.h);
  write(ctx, '↺', x, centredBaseline(z.y + 0.36 * z.h, 26), bold(26), COLOUR.wit, 'center');
  write(ctx, back(b), x, z.y + 0.87 * z.h, bold(backSize(b)), COLOUR.as, 'center');
}

const pause = once(({ touch }) => (touch ? __t('pauze').toUpperCase() : 'ESC'));

const pauseButton = new Stamp();

/** The way out of the race; in a player's first races it draws attention to itself. */
export function drawPauzeKnop(b: DisplayFrame, z: Zone): void {
  if (hintAge(b.race) === null) pauseButton.show(b, z, 0, drawPause);
  else drawPause(b, z);
}

function drawPause(b: DisplayFrame, z: Zone): void {
  const { ctx } = b;
  const text = pause(b);
  const r = z.w / 2;
  const x = z.x + r;
  const y = z.y + r;
  const age = hintAge(b.race);
  ctx.save();
  if (age !== null) {
    const f = (1.4 * age) % 1;
    ctx.globalAlpha = 0.8 * (1 - f);
    ctx.beginPath();
    ctx.arc(x, y, r + 4 + 16 * f, 0, 2 * Math.PI);
    ctx.lineWidth = 4;
    ctx.strokeStyle = '#f97316';
    ctx.stroke();
    ctx.globalAlpha = 1;
  }
  ctx.beginPath();
  ctx.arc(x, y, r - 1.5, 0, 2 * Math.PI);
  ctx.fillStyle = 'rgba(24, 10, 8, 0.82)';
  ctx.fill();
  ctx.lineWidth = 2.5;
  ctx.strokeStyle = COLOUR.vuur;
  ctx.stroke();
  const beam = 0.11 * z.w;
  ctx.fillStyle = COLOUR.wit;
  for (const side of [-1.4, 0.4]) {
    roundRect(ctx, x + side * beam, z.y + 0.22 * z.w, beam, 0.32 * z.w, 1.5);
    ctx.fill();
  }
  write(ctx, text, x, z.y + 0.77 * z.w, bold(10), '#fed7aa', 'center');
  ctx.restore();
}
