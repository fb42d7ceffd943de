/** The label that names a drift, a slide or a slipstream. */
import { __t } from '../../core/base/text';
import { bold, COLOUR, centredBaseline, panel, textWidth, write } from './look';
import { type DisplayFrame, once } from './view';

const LARGE = 16;
const SMALL = 13;
/** On the way from the grid everybody drives in a slipstream, and there is enough to read (s). */
const FROM_GRID = 5;

const layout = once(({ ctx }) => {
  const make = (text: string, px: number, kleur: string) => {
    const t = __t(text);
    return { tekst: t, px, kleur, breed: Math.ceil(textWidth(ctx, t, bold(px))) };
  };
  return {
    drift: make('DRIFT · BOOST LAADT', LARGE, 'rgba(255, 102, 0, 0.88)'),
    snel: make('TE SNEL VOOR DEZE BOCHT', SMALL, 'rgba(185, 28, 28, 0.85)'),
    laadt: make('SLIPSTREAM · BOOST LAADT', SMALL, 'rgba(8, 145, 178, 0.85)'),
    slip: make('SLIPSTREAM', SMALL, 'rgba(8, 145, 178, 0.85)'),
  };
});

/** Tells what the car does right now: it drifts, it slides, or it sits in a slipstream. */
export function drawLabel(b: DisplayFrame): void {
  const { ctx, w, h, race } = b;
  const { boost } = race;
  const t = layout(b);
  let label: typeof t.drift | null = null;
  if (race.drift) label = t.drift;
  else if (race.slide > 0.2) label = t.snel;
  else if (race.slip > 0.15 && race.raceTime > FROM_GRID)
    label = boost.over < boost.aantal ? t.laadt : t.slip;
  if (!label) return;
  const height = label === t.drift ? 30 : 26;
  // Below the car, which stands in the middle; from its seat above the road, clear of the dials.
  const below = Math.min(0.79 * h, b.touch ? h - 66 - height - 6 : h);
  const y = race.camMode === 'cockpit' ? 0.3 * h : below;
  const width = label.breed + 28;
  panel(ctx, (w - width) / 2, y, width, height, label.kleur, 'rgba(255, 255, 255, 0.28)', 7);
  write(
    ctx,
    label.tekst,
    w / 2,
    centredBaseline(y + height / 2, label.px),
    bold(label.px),
    COLOUR.wit,
    'center',
  );
}
