/*
 * Checks which parts of the game are switched on, and which title is chosen and how it is fitted
 * into its space.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { MERK, merkPaar } from '../../src/core/base/brand';
import { edition, speldeel, zetSpeldeel } from '../../src/core/base/gameparts';
import { store } from '../../src/core/base/storage';

// Storage and the edition outlive a test, so both are cleared here; otherwise a stored part or
// title would reach the next one.
afterEach(() => {
  for (const key of store.keys()) store.erase(key);
  edition.website = false;
});

describe('game parts', () => {
  it('keeps official races to the car website, whatever is stored', () => {
    zetSpeldeel('officieel', true);
    expect(speldeel('officieel')).toBe(false);
    edition.website = true;
    expect(speldeel('officieel')).toBe(true);
  });

  it('takes only true and false from storage', () => {
    store.write('gt-speldelen', '{"regen":false,"stunt":"nee","toString":false}');
    // The text "nee" is no boolean, so 'stunt' falls back to true, just as 'items' does with
    // nothing stored.
    expect([speldeel('regen'), speldeel('stunt'), speldeel('items')]).toEqual([false, true, true]);
  });
});

describe('the title', () => {
  it.each([
    [null, 'devavi'],
    ['zelvobrakk', 'zelvobrakk'],
    ['constructor', 'devavi'],
  ])('stored as %s is %s', (kept, id) => {
    if (kept) store.write('gt-merk', kept);
    expect(MERK().id).toBe(id);
  });

  /** A drawing in which every letter is 10 wide; tells where and how wide the words come. */
  function test(xA: number, xB: number) {
    const seen = { x: 0, schaal: 1, words: [] as [string, number][] };
    // Only the calls needed for drawing the words are given, and they note their arguments instead
    // of drawing.
    const ctx = {
      textAlign: 'center',
      measureText: (t: string) => ({ width: t.length * 10 }),
      translate: (x: number) => (seen.x = x),
      scale: (s: number) => (seen.schaal = s),
      fillText: (t: string, x: number) => seen.words.push([t, x]),
      save() {},
      restore() {},
    };
    merkPaar(ctx as unknown as CanvasRenderingContext2D, xA, xB, 0, '#fff', '#f00');
    return seen;
  }

  // The room runs from 65 to 170, so its middle is 117.5 and the scale 105 / 140 = 0.75. Around
  // that middle the first word starts at -70, and the second at -70 + 70 + 10 = 10.
  it('fits the room of the older words, and never grows', () => {
    // "Mervald" from 65 to 135 and "GT" from 150 to 170 leave 105 for words of 140.
    expect(test(100, 160)).toEqual({
      x: 117.5,
      schaal: 0.75,
      words: [
        ['GRIMMOX', -70],
        ['KORVEL', 10],
      ],
    });
    // Here the room is 845 for the same 140, and the scale stops at 1.
    expect(test(100, 900).schaal).toBe(1);
  });
});
