/** The label that names a drift, a slide or a slipstream. */
import type { CameraId } from '../../core/base/settings';
import { __t } from '../../core/base/text';
import type { Zone } from '../controls/touchzones';
import type { RaceState } from '../model/types';
import { bold, COLOUR, centredBaseline, panel, textWidth, write } from './look';
import { speedPlace } from './speed';
import { Stamp } from './stamp';
import { type DisplayFrame, once } from './view';

const LARGE = 16;
const SMALL = 13;
const GAP = 6;
/** On the way from the grid everybody drives in a slipstream, and there is enough to read (s). */
const FROM_GRID = 5;
/**
 * How far down the picture it stands: below the car, which stands in the middle; from its seat above the
 * road, clear of the dials.
 */
const DOWN: Record<CameraId, number> = {
  ver: 0.79,
  chase: 0.79,
  hoog: 0.84,
  dicht: 0.85,
  cockpit: 0.3,
};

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

/**
 * Lays it below the car. Fingers have the speed there: it goes between that and the boost button, or else
 * above them.
 */
function findPlace(b: DisplayFrame): void {
  const { w, h, touch, race, zones } = b;
  place.x = (w - place.w) / 2;
  place.y = DOWN[race.camMode] * h;
  if (!touch || race.camMode === 'cockpit') return;
  const speed = speedPlace(b);
  const right = zones.boost.x - GAP - place.w;
  const left = speed.x + speed.w + GAP;
  if (left > right) place.y = Math.min(place.y, speed.y - GAP - place.h);
  else place.x = Math.max(place.x, left);
  place.x = Math.min(place.x, right);
}

/** Tells what the car does right now: it drifts, it slides, or it sits in a slipstream. */
export function drawLabel(b: DisplayFrame): void {
  const { race } = b;
  const label = labelNow(race);
  // Seen from the seat, messages have its place.
  if (!label || (race.camMode === 'cockpit' && race.melding && race.melding.t > 0)) return;
  place.w = layout(b)[label].breed + 28;
  place.h = label === 'drift' ? 30 : 26;
  findPlace(b);
  stamp.show(b, place, label, paintLabel);
}
