/*
 * Plays the painting thread to the channels and follows it through its life: silent, ready,
 * answering and failed. FakePainter records the orders and the buffers handed over with them, and
 * the test answers in its place while it runs the frames by hand. The globals are replaced before
 * the channels are imported, which is why that import stands inside the test.
 */
import { expect, test, vi } from 'vitest';
import { decorAnim } from '../../src/core/picture/engine';
import type { Order } from '../../src/world/models/tv/painter';
import { bareEngine } from './fixture';

interface Asked {
  nr: number;
  order: Extract<Order, { airing: object }>;
}

/** The thread beside the page, as far as the page knows it. */
class FakePainter extends EventTarget {
  /**
   * The channels make the worker themselves, so this is how the test gets hold of it.
   */
  static last: FakePainter;
  readonly orders: Asked[] = [];
  readonly handed: unknown[] = [];
  constructor() {
    super();
    FakePainter.last = this;
  }
  postMessage(asked: Asked, handed: unknown[]): void {
    this.orders.push(asked);
    this.handed.push(...handed);
  }
  terminate(): void {}
  say = (data: unknown) => this.dispatchEvent(new MessageEvent('message', { data }));
}

test('channels show what is painted beside the page, and the page takes over when that fails', async () => {
  vi.stubGlobal('Worker', FakePainter);
  vi.stubGlobal('OffscreenCanvas', class {});
  const { gkKitBanner, startChannels } = await import('../../src/world/models/tv/channels');
  bareEngine();
  decorAnim.length = 0;
  startChannels({ id: 'kust', naam: 'Kustbaan' });
  const screens = [gkKitBanner(), gkKitBanner(), gkKitBanner()];
  const own = screens[0].image;
  let now = 100;
  const drive = async (seconds: number) => {
    await Promise.resolve();
    // The clock runs on from one call to the next, at 60 frames a second.
    for (const end = now + seconds; now < end; now += 1 / 60) {
      for (const t of screens) t.onUpdate?.(t);
      for (const move of decorAnim) move(now);
    }
  };
  const painter = FakePainter.last;
  await drive(1);
  expect(painter.orders).toEqual([]);

  painter.say('ready');
  await drive(1);
  // One for each, however long it takes.
  expect(painter.orders.map(({ order }) => order.airing.off).sort()).toEqual([0, 3, 6]);
  const answer = async (nr: number) => {
    // Only the measures fit the order; the four bytes merely make the buffer recognisable later.
    const width = 512 * painter.orders[nr].order.size;
    const picture = { data: new Uint8ClampedArray(4), width, height: width / 2 };
    painter.say({ nr, picture });
    await Promise.resolve();
    return picture;
  };
  const first = await answer(0);
  const shown = screens.filter((t) => t.image === first);
  expect(shown).toHaveLength(1);
  await drive(1);
  // Only the channel that got its answer asks again; the other two still wait.
  expect(painter.orders).toHaveLength(4);
  expect(painter.handed).toEqual([]);
  // What showed before goes back with the next order.
  const second = await answer(3);
  expect(shown[0].image).toBe(second);
  await drive(1);
  expect(painter.orders).toHaveLength(5);
  // The fourth order had nothing to return. The fifth carries the buffer of the first picture,
  // which the second has just replaced.
  expect(painter.handed).toEqual([first.data.buffer]);

  painter.dispatchEvent(new Event('error'));
  await drive(1);
  expect(painter.orders).toHaveLength(5);
  const before = screens.map(({ version }) => version);
  await drive(1);
  // A version goes up with each new upload, so all three are being painted again, now on their own
  // canvas.
  for (const [k, t] of screens.entries()) expect(t.version - before[k]).toBeGreaterThan(6);
  expect(screens[0].image).toBe(own);
});
