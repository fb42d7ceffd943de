import { afterEach, describe, expect, it } from 'vitest';
import { MERK, merkPaar } from '../../src/core/brand';
import { editie, speldeel, zetSpeldeel } from '../../src/core/gameparts';
import { winkel } from '../../src/core/storage';

afterEach(() => {
  for (const sleutel of winkel.sleutels()) winkel.wis(sleutel);
  editie.website = false;
});

describe('game parts', () => {
  it('keeps official races to the car website, whatever is stored', () => {
    zetSpeldeel('officieel', true);
    expect(speldeel('officieel')).toBe(false);
    editie.website = true;
    expect(speldeel('officieel')).toBe(true);
  });

  it('takes only true and false from storage', () => {
    winkel.schrijf('gt-speldelen', '{"regen":false,"stunt":"nee","toString":false}');
    expect([speldeel('regen'), speldeel('stunt'), speldeel('items')]).toEqual([false, true, true]);
  });
});

describe('the title', () => {
  it.each([
    [null, 'devavi'],
    ['zelvobrakk', 'zelvobrakk'],
    ['constructor', 'devavi'],
  ])('stored as %s is %s', (bewaard, id) => {
    if (bewaard) winkel.schrijf('gt-merk', bewaard);
    expect(MERK().id).toBe(id);
  });

  /** A drawing in which every letter is 10 wide; tells where and how wide the words come. */
  function proef(xA: number, xB: number) {
    const zien = { x: 0, schaal: 1, woorden: [] as [string, number][] };
    const ctx = {
      textAlign: 'center',
      measureText: (t: string) => ({ width: t.length * 10 }),
      translate: (x: number) => (zien.x = x),
      scale: (s: number) => (zien.schaal = s),
      fillText: (t: string, x: number) => zien.woorden.push([t, x]),
      save() {},
      restore() {},
    };
    merkPaar(ctx as unknown as CanvasRenderingContext2D, xA, xB, 0, '#fff', '#f00');
    return zien;
  }

  it('fits the room of the older words, and never grows', () => {
    // "Mervald" from 65 to 135 and "GT" from 150 to 170 leave 105 for words of 140.
    expect(proef(100, 160)).toEqual({
      x: 117.5,
      schaal: 0.75,
      woorden: [
        ['GRIMMOX', -70],
        ['KORVEL', 10],
      ],
    });
    expect(proef(100, 900).schaal).toBe(1);
  });
});
