/**
 * The channels that all screens and billboards show. There are three for the whole visit, however
 * many screens stand in a race, and neighbours show different ones.
 */
import type * as THREE from 'three';
import { boardSize, kwaliteit } from '../../../core/base/quality';
import { decorAnim } from '../../../core/picture/engine';
import { canvasTex } from '../../../core/shapes/canvas';
import type { CircuitDef } from '../../../track/model/types';
import { box, type Ctx, H, W } from './brush';
import { PROGRAMMES, place } from './programmes';

const MOST = 3;
/** Each channel gets a new picture this often (s); they take turns, so no frame paints two. */
const EVERY = { laag: 0.3, middel: 0.11, hoog: 0.11, ultra: 0.11 } as const;
/** How long a programme lasts (s). */
const LASTS = 5.5;

export interface TvChannel {
  x: Ctx;
  t: THREE.Texture;
  /** the same picture for kit models, whose pictures begin at the top */
  t2?: THREE.Texture;
  /** by how many programmes it runs ahead */
  off: number;
  /** a screen in the picture has shown it since it was last painted */
  seen: boolean;
}

const kanalen: TvChannel[] = [];
let handedOut = 0;

/** Paints a channel as it is at a moment (s). */
function gk217TvTeken(channel: TvChannel, t: number): void {
  const { x, t: picture, t2, off } = channel;
  channel.seen = false;
  const size = x.canvas.width / W;
  x.setTransform(size, 0, 0, size, 0, 0);
  x.globalAlpha = 1;
  PROGRAMMES[(Math.floor(t / LASTS) + off) % PROGRAMMES.length](x, t);
  const f = (t % LASTS) / LASTS;
  if (f < 0.05) box(x, `rgba(255,255,255,${0.5 * (1 - f / 0.05)})`);
  picture.needsUpdate = true;
  if (t2) t2.needsUpdate = true;
}

const paint = (channel: TvChannel, t: number): void =>
  gk217TvTeken(channel, t + 0.37 * channel.off);

/** The renderer fetches a new picture when it draws something that shows it. */
function noticeWhenSeen(picture: THREE.Texture, channel: TvChannel): void {
  picture.onUpdate = () => {
    channel.seen = true;
  };
}

/** The next channel, by turns. */
export function gk217TvKanaal(): TvChannel {
  if (kanalen.length < MOST) {
    let x: Ctx | undefined;
    const t = canvasTex(W, H, (ctx) => {
      x = ctx;
    });
    if (x) {
      const channel = { x, t, off: 3 * kanalen.length, seen: false };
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
function fitLevel({ x: { canvas }, t, t2 }: TvChannel): void {
  const size = boardSize();
  if (canvas.width === size * W) return;
  canvas.width = size * W;
  canvas.height = size * H;
  // The card keeps room for one size.
  t.dispose();
  t2?.dispose();
}

/** Lets the channels run in a new race, and tells them where it is. */
export function startChannels({ id, naam }: Pick<CircuitDef, 'id' | 'naam'>): void {
  place.thema = id;
  place.naam = naam;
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
    if (channel.seen) paint(channel, t);
  });
}
