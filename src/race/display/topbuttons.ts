import { __t } from '../../core/text';
import type { Zone } from '../controls/touchzones';
import { camNaam } from '../view/camera';
import { icoon, KLEUR, panel, passend, roundRect, schrijf, vet } from './look';
import { hintLeeftijd } from './pausehint';
import { type Beeld, eens } from './view';

const lens = eens(
  () =>
    new Path2D(
      'M4 8.5h3l1.6-2.6h6.8L17 8.5h3a1 1 0 0 1 1 1V18a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V9.500a1 1 0 0 1 1-1zM12 10.200a3.300 3.300 0 1 0 0 6.600a3.300 3.300 0 1 0 0-6.600',
    ),
);

/** Shown under the camera: the mode on a touch screen, else the key. */
let stand = '';
let naam = '';
let versie = 0;
let px = 10;

/** Steps to the next camera. */
export function drawCamButton(b: Beeld, z: Zone): void {
  const { ctx, race, touch } = b;
  if (stand !== race.camMode || versie !== b.versie) {
    stand = race.camMode;
    versie = b.versie;
    naam = touch ? camNaam(race.camMode) : 'C';
    px = passend(ctx, naam, vet, z.w - 5, 10, 7);
  }
  panel(ctx, z.x, z.y, z.w, z.h);
  icoon(ctx, lens(b), z.x + z.w / 2, z.y + 0.39 * z.h, 23, KLEUR.wit);
  schrijf(ctx, naam, z.x + z.w / 2, z.y + 0.87 * z.h, vet(px), KLEUR.as, 'center');
}

const pauze = eens(({ touch }) => (touch ? __t('pauze').toUpperCase() : 'ESC'));

/** The way out of the race; in a player's first races it draws attention to itself. */
export function drawPauzeKnop(b: Beeld, z: Zone): void {
  const { ctx } = b;
  const tekst = pauze(b);
  const r = z.w / 2;
  const x = z.x + r;
  const y = z.y + r;
  const leeftijd = hintLeeftijd(b.race);
  ctx.save();
  if (leeftijd !== null) {
    const f = (1.4 * leeftijd) % 1;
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
  ctx.strokeStyle = KLEUR.vuur;
  ctx.stroke();
  const balk = 0.11 * z.w;
  ctx.fillStyle = KLEUR.wit;
  for (const kant of [-1.4, 0.4]) {
    roundRect(ctx, x + kant * balk, z.y + 0.22 * z.w, balk, 0.32 * z.w, 1.5);
    ctx.fill();
  }
  schrijf(ctx, tekst, x, z.y + 0.77 * z.w, vet(10), '#fed7aa', 'center');
  ctx.restore();
}
