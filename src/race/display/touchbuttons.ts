import { clamp } from '../../core/math';
import { __t } from '../../core/text';
import { touch } from '../controls/held';
import type { StickZone, Zone } from '../controls/touchzones';
import { breedte, half, KLEUR, opMidden, panel, passend, roundRect, schrijf, vet } from './look';
import { rijKnop } from './places';
import { PLEK } from './position';
import { type Beeld, eens } from './view';

type Doek = CanvasRenderingContext2D;

/** The hint for new players stays this long (s). */
export const STUURHINT_DUUR = 6;

const opzet = eens(({ ctx, zones }) => {
  const { rem, gas } = zones;
  const pedaal = (tekst: string, z: Zone) =>
    passend(ctx, tekst, vet, 0.76 * z.w, Math.round(Math.min(0.24 * z.w, 22)), 9);
  const remTekst = __t('REM');
  const gasTekst = __t('GAS');
  return {
    rem: remTekst,
    gas: gasTekst,
    remPx: pedaal(remTekst, rem),
    gasPx: pedaal(gasTekst, gas ?? rem),
  };
});

function pedaal(ctx: Doek, z: Zone, in_: boolean, kleur: string, tekst: string, px: number): void {
  if (in_) {
    ctx.save();
    ctx.globalAlpha = 0.78;
    panel(ctx, z.x, z.y, z.w, z.h, kleur, kleur, 14);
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
  ctx.fillStyle = in_ ? KLEUR.wit : kleur;
  ctx.fill();
  schrijf(ctx, tekst, z.x + z.w / 2, opMidden(z.y + 0.77 * z.h, px), vet(px), KLEUR.wit, 'center');
}

/** A chevron that points left (-1) or right (1). */
function pijl(ctx: Doek, x: number, y: number, maat: number, kant: number, dikte: number): void {
  ctx.beginPath();
  ctx.moveTo(x - 0.3 * maat * kant, y - 0.6 * maat);
  ctx.lineTo(x + 0.3 * maat * kant, y);
  ctx.lineTo(x - 0.3 * maat * kant, y + 0.6 * maat);
  ctx.lineWidth = dikte;
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  ctx.stroke();
}

function stuurvlak(ctx: Doek, z: Zone, kant: number): void {
  const in_ = touch.steer * kant > 0;
  panel(
    ctx,
    z.x,
    z.y,
    z.w,
    z.h,
    in_ ? 'rgba(255, 102, 0, 0.62)' : 'rgba(39, 15, 15, 0.48)',
    in_ ? KLEUR.vuur : 'rgba(255, 255, 255, 0.32)',
    14,
  );
  ctx.strokeStyle = '#fff';
  pijl(ctx, z.x + z.w / 2, z.y + z.h / 2, 0.36 * z.h, kant, 5);
}

const knoppen = eens(({ ctx, zones }) => {
  const R = zones.stick?.R ?? 0;
  const maak = (licht: string, donker: string) => {
    const g = ctx.createRadialGradient(-0.12 * R, -0.15 * R, 0, 0, 0, 0.46 * R);
    g.addColorStop(0, licht);
    g.addColorStop(1, donker);
    return g;
  };
  return { vast: maak('#ffb065', '#ff6600'), los: maak('#fff6ec', '#b39e99') };
});

/** The stick stands where the finger came down, and rests at its own place. */
function tekenStick(b: Beeld, z: StickZone): void {
  const { ctx, w, h } = b;
  const { R } = z;
  const vinger = touch.stick;
  const x = vinger ? clamp(vinger.sx, R + 4, Math.max(R + 4, w / 2 - R)) : z.bx;
  const y = vinger ? clamp(vinger.sy, 0.3 * h, h - R - 4) : z.by;
  const dx = vinger ? clamp(vinger.x - vinger.sx, -R, R) : 0;
  const dy = vinger ? clamp(0.35 * (vinger.y - vinger.sy), -0.35 * R, 0.35 * R) : 0;
  ctx.save();
  ctx.globalAlpha = vinger ? 0.95 : 0.75;
  ctx.translate(x, y);
  ctx.beginPath();
  ctx.arc(0, 0, R - 1.5, 0, 2 * Math.PI);
  ctx.fillStyle = 'rgba(22, 8, 9, 0.46)';
  ctx.fill();
  ctx.lineWidth = 3;
  ctx.strokeStyle = vinger ? KLEUR.vuur : 'rgba(255, 255, 255, 0.45)';
  ctx.stroke();
  ctx.strokeStyle = 'rgba(255, 255, 255, 0.6)';
  pijl(ctx, -0.72 * R, 0, 0.2 * R, -1, 3);
  pijl(ctx, 0.72 * R, 0, 0.2 * R, 1, 3);
  ctx.translate(dx, dy);
  ctx.beginPath();
  ctx.arc(0, 0, 0.44 * R, 0, 2 * Math.PI);
  const { vast, los } = knoppen(b);
  ctx.fillStyle = vinger ? vast : los;
  ctx.fill();
  ctx.restore();
}

const hint = eens(({ ctx, w }) => {
  const tekst = __t('Sleep links om te sturen · tik REM in een bocht om te driften');
  // At the top between the panel and the buttons, where no car drives.
  const links = PLEK.x + PLEK.w + 10;
  const ruimte = rijKnop(w, 1).x - 10 - links;
  const px = passend(ctx, tekst, half, ruimte - 24, 13, 9);
  const breed = Math.ceil(breedte(ctx, tekst, half(px))) + 24;
  return { tekst, px, breed, x: clamp((w - breed) / 2, links, links + ruimte - breed) };
});

/** Tells a new player how the easy style steers. */
export function tekenStuurHint(b: Beeld): void {
  const { tekst, px, breed, x } = hint(b);
  panel(b.ctx, x, 12, breed, 27, 'rgba(39, 15, 15, 0.62)', KLEUR.rand, 8);
  schrijf(b.ctx, tekst, x + breed / 2, opMidden(25.5, px), half(px), KLEUR.wit, 'center');
}

/** The controls under the player's thumbs, each in its own place. */
export const drawGasPedal = (b: Beeld, z: Zone): void =>
  pedaal(b.ctx, z, touch.gas, '#22c55e', opzet(b).gas, opzet(b).gasPx);
export const drawBrakePedal = (b: Beeld, z: Zone): void =>
  pedaal(b.ctx, z, touch.rem, '#dc2626', opzet(b).rem, opzet(b).remPx);
export const drawLeftPad = (b: Beeld, z: Zone): void => stuurvlak(b.ctx, z, -1);
export const drawRightPad = (b: Beeld, z: Zone): void => stuurvlak(b.ctx, z, 1);
export const drawStick = (b: Beeld): void => {
  if (b.zones.stick) tekenStick(b, b.zones.stick);
};
