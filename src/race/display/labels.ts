/** The label that names a drift, a slide or a slipstream. */
import { __t } from '../../core/base/text';
import type { Zone } from '../controls/touchzones';
import type { RaceState } from '../model/types';
import { bold, COLOUR, centredBaseline, panel, textWidth, write } from './look';
import { Stamp } from './stamp';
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

type LabelName = keyof ReturnType<typeof layout>;

const place: Zone = { x: 0, y: 0, w: 0, h: 0 };
const stamp = new Stamp();

function paintLabel(b: DisplayFrame, { x, y, w, h }: Zone, name: LabelName): void {
  const { tekst, px, kleur } = layout(b)[name];
  panel(b.ctx, x, y, w, h, kleur, 'rgba(255, 255, 255, 0.28)', 7);
  write(b.ctx, tekst, x + w / 2, centredBaseline(y + h / 2, px), bold(px), COLOUR.wit, 'center');
}

function labelNow({ drift, slide, slip, raceTime, boost }: RaceState): LabelName | null {
  if (drift) return 'drift';
  if (slide > 0.2) return 'snel';
  if (slip <= 0.15 || raceTime <= FROM_GRID) return null;
  return boost.over < boost.aantal ? 'laadt' : 'slip';
}

/** Tells what the car does right now: it drifts, it slides, or it sits in a slipstream. */
export function drawLabel(b: DisplayFrame): void {
  const { w, h, race } = b;
  const label = labelNow(race);
  if (!label) return;
  const height = label === 'drift' ? 30 : 26;
  // Below the car, which stands in the middle; from its seat above the road, clear of the dials.
  const below = Math.min(0.79 * h, b.touch ? h - 66 - height - 6 : h);
  place.y = race.camMode === 'cockpit' ? 0.3 * h : below;
  place.w = layout(b)[label].breed + 28;
  place.h = height;
  place.x = (w - place.w) / 2;
  stamp.show(b, place, label, paintLabel);
}
