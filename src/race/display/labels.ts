import { __t } from '../../core/text';
import { breedte, KLEUR, opMidden, panel, schrijf, vet } from './look';
import { type Beeld, eens } from './view';

const GROOT = 16;
const KLEIN = 13;

const opzet = eens(({ ctx }) => {
  const maak = (tekst: string, px: number, kleur: string) => {
    const t = __t(tekst);
    return { tekst: t, px, kleur, breed: Math.ceil(breedte(ctx, t, vet(px))) };
  };
  return {
    drift: maak('DRIFT · BOOST LAADT', GROOT, 'rgba(255, 102, 0, 0.88)'),
    snel: maak('TE SNEL VOOR DEZE BOCHT', KLEIN, 'rgba(185, 28, 28, 0.85)'),
    laadt: maak('SLIPSTREAM · BOOST LAADT', KLEIN, 'rgba(8, 145, 178, 0.85)'),
    slip: maak('SLIPSTREAM', KLEIN, 'rgba(8, 145, 178, 0.85)'),
  };
});

/** Tells what the car does right now: it drifts, it slides, or it sits in a slipstream. */
export function tekenLabel(b: Beeld): void {
  const { ctx, w, h, race } = b;
  const { boost } = race;
  const t = opzet(b);
  let label: typeof t.drift | null = null;
  if (race.drift) label = t.drift;
  else if (race.slide > 0.2) label = t.snel;
  else if (race.slip > 0.15) label = boost.over < boost.aantal ? t.laadt : t.slip;
  if (!label) return;
  const hoog = label === t.drift ? 30 : 26;
  // Below the car, which stands in the middle.
  const y = 0.79 * h;
  const breed = label.breed + 28;
  panel(ctx, (w - breed) / 2, y, breed, hoog, label.kleur, 'rgba(255, 255, 255, 0.28)', 7);
  schrijf(
    ctx,
    label.tekst,
    w / 2,
    opMidden(y + hoog / 2, label.px),
    vet(label.px),
    KLEUR.wit,
    'center',
  );
}
