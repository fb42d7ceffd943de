/**
 * The channels that all screens and billboards show. There are three for the whole visit, however
 * many screens stand in a race, and neighbours show different ones.
 */
import type * as THREE from 'three';
import { boardSize, kwaliteit } from '../../../core/base/quality';
import { __t, currentLanguage, gkT } from '../../../core/base/text';
import { decorAnim } from '../../../core/picture/engine';
import { paintHeadDown } from '../../../core/shapes/canvas';
import { volgorde } from '../../../race/model/order';
import { state } from '../../../race/model/state';
import type { CircuitDef } from '../../../track/model/types';
import { H, type News, W } from './brush';
import { type BoardImage, BoardPicture, releaseImage } from './picture';
import { type Airing, GK217_COUREURS, gk217TvTeken } from './programmes';
import { orderPicture, startPainter, worksBeside } from './studio';

const MOST = 3;
/** Each channel gets a new picture this often (s); they take turns, so no frame paints two. */
const EVERY = { laag: 0.3, middel: 0.11, hoog: 0.11, ultra: 0.11 } as const;

export interface TvChannel {
  /** where the page itself paints it */
  x: CanvasRenderingContext2D;
  t: BoardPicture;
  /** the same picture for kit models, whose pictures begin at the top */
  t2?: BoardPicture;
  /** by how many programmes it runs ahead */
  off: number;
  /** a screen in the picture has shown it since it was last painted */
  seen: boolean;
  /** a picture is on its way */
  busy: boolean;
}

const kanalen: TvChannel[] = [];
let handedOut = 0;
/** Where the screens stand. */
let place: Pick<CircuitDef, 'id' | 'naam'> = { id: '', naam: '' };

/** The first five; none while the start card is shown, or when the next race is what counts. */
function leaders(): News['leaders'] {
  if (!state?.cars.length || state.introT > 0 || state.cars[0].finished) return null;
  return volgorde(state)
    .slice(0, 5)
    .map(({ color, isPlayer, number }) => ({
      colour: color || '#fff',
      name: isPlayer ? gkT('JIJ', 'YOU', 'DU', 'TÚ') : GK217_COUREURS[(3 * number) % 10],
    }));
}

/** What a channel shows at a moment (s). */
const airing = ({ off }: TvChannel, t: number): Airing => ({
  t: t + 0.37 * off,
  off,
  news: { language: currentLanguage(), id: place.id, place: __t(place.naam), leaders: leaders() },
});

function show({ t, t2 }: TvChannel, picture: BoardImage): void {
  t.show(picture);
  if (t2) t2.needsUpdate = true;
}

function paint(channel: TvChannel, t: number): void {
  channel.seen = false;
  gk217TvTeken(channel.x, airing(channel, t));
  show(channel, channel.x.canvas);
}

/** Has a new picture made beside the page, or paints it where that can't be. */
async function renew(channel: TvChannel, t: number): Promise<void> {
  if (!worksBeside()) {
    paint(channel, t);
    return;
  }
  const { canvas } = channel.x;
  channel.seen = false;
  channel.busy = true;
  const picture = await orderPicture({ size: canvas.width / W, airing: airing(channel, t) });
  channel.busy = false;
  // Another race may have begun, on another level.
  if (picture?.width === canvas.width) show(channel, picture);
  else releaseImage(picture);
}

/** The renderer fetches a new picture when it draws something that shows it. */
function noticeWhenSeen(picture: THREE.Texture, channel: TvChannel): void {
  picture.onUpdate = () => {
    channel.seen = true;
  };
}

/** The next channel, by turns. */
export function gk217TvKanaal(): TvChannel {
  if (kanalen.length < MOST) {
    const canvas = document.createElement('canvas');
    const x = canvas.getContext('2d');
    if (x) {
      const t = new BoardPicture(canvas);
      const channel = { x, t, off: 3 * kanalen.length, seen: false, busy: false };
      noticeWhenSeen(t, channel);
      kanalen.push(channel);
      fitLevel(channel);
      paint(channel, performance.now() / 1000);
    }
  }
  return kanalen[handedOut++ % kanalen.length];
}

/** What a billboard or screen shows. */
export const gkKitBanner = (): THREE.Texture => gk217TvKanaal().t;

/** The same for kit models. */
export function gkKitBannerKit(): THREE.Texture {
  const channel = gk217TvKanaal();
  if (!channel.t2) {
    // Turned over by its places, so that the card holds and fetches each picture once.
    channel.t2 = channel.t.clone();
    channel.t2.repeat.y = -1;
    channel.t2.offset.y = 1;
    noticeWhenSeen(channel.t2, channel);
  }
  return channel.t2;
}

/** Gives a channel's pictures the size of the level in force. */
function fitLevel({ x, t, t2 }: TvChannel): void {
  const size = boardSize();
  const { canvas } = x;
  if (canvas.width === size * W) return;
  canvas.width = size * W;
  canvas.height = size * H;
  paintHeadDown(x, t, size);
  // The card keeps room for one size.
  t.dispose();
  t2?.dispose();
}

/** Lets the channels run in a new race, and tells them where it is. */
export function startChannels({ id, naam }: Pick<CircuitDef, 'id' | 'naam'>): void {
  startPainter();
  place = { id, naam };
  const every = EVERY[kwaliteit()];
  for (const channel of kanalen) {
    fitLevel(channel);
    paint(channel, performance.now() / 1000);
  }
  let due = 0;
  let next = 0;
  decorAnim.push(function screens(t) {
    if (kanalen.length === 0 || t < due) return;
    due = Math.max(due + every / kanalen.length, t - every);
    const channel = kanalen[next++ % kanalen.length];
    // Nobody misses a picture that no screen in view would show.
    if (channel.seen && !channel.busy) void renew(channel, t);
  });
}
