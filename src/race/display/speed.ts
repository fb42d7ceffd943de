import { __t } from '../../core/text';
import type { Zone } from '../controls/touchzones';
import { drawBoostKnop } from './boostbutton';
import { getal, KLEUR, panel, schrijf, schuin, slab, vet } from './look';
import { MARGE } from './places';
import { type Beeld, eens } from './view';

/** Shown speed per m/s. */
const KMU = 6.1;
const MAAT = { w: 132, h: 52 };
/** The speed bar is made of leaning pieces. */
const STUKKEN = 12;

const opzet = eens(({ w, h, touch }) => {
  const x = touch ? (w - MAAT.w) / 2 : w - MARGE * w - MAAT.w;
  const y = touch ? h - 66 : 0.76 * h - MAAT.h;
  // Beside the speed, or above it where that would cover the player's car.
  const boost: Zone =
    w < 560
      ? { x: x + MAAT.w - 56, y: y - 84, w: 56, h: 56 }
      : { x: x - 78, y: y - 2, w: 56, h: 56 };
  return { x: Math.round(x), y: Math.round(y), boost, eenheid: __t('km/u') };
});

const kleurVan = (deel: number): string =>
  deel > 0.85 ? '#ff3d2e' : deel > 0.5 ? '#ff6600' : '#ff9a2e';

/** How fast the player drives, in figures and as a share of the top speed. */
export function drawSpeedMini(b: Beeld): void {
  const { ctx, race, tempo } = b;
  const { x, y, eenheid } = opzet(b);
  panel(ctx, x, y, MAAT.w, MAAT.h);
  getal(ctx, Math.round(race.cars[0].speed * KMU), x + 83, y + 33, schuin(29), KLEUR.wit);
  schrijf(ctx, eenheid, x + 89, y + 33, vet(12), KLEUR.as);
  const stap = (MAAT.w - 28) / STUKKEN;
  const vol = tempo * STUKKEN;
  for (let i = 0; i < STUKKEN; i++) {
    slab(ctx, x + 14 + i * stap, y + 40, stap - 2.2, 5, 1);
    ctx.fillStyle = i + 0.5 < vol ? kleurVan((i + 1) / STUKKEN) : 'rgba(255, 255, 255, 0.14)';
    ctx.fill();
  }
}

/** The boost meter beside it, with the key that fires it. */
export function drawBoostDesktop(b: Beeld): void {
  const { boost } = opzet(b);
  drawBoostKnop(b, boost);
  schrijf(b.ctx, 'Z', boost.x + 28, boost.y + 72, vet(12), 'rgba(255, 255, 255, 0.75)', 'center');
}
