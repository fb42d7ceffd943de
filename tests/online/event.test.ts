/*
 * Tests what a fetched configuration switches on in the game: double tokens and a notice. The
 * tests write GK_NET.cfg directly, and afterEach clears it together with the language and the
 * clock, so none depends on another.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { payTwice } from '../../src/career/afterrace';
import type { Reward } from '../../src/career/reward';
import { setTranslator } from '../../src/core/base/text';
import { GK_NET } from '../../src/online/config';
import { dueNotice, gkActieDubbel, noticeSeen } from '../../src/online/event';

afterEach(() => {
  GK_NET.cfg = null;
  setTranslator((text) => text, 'nl');
  vi.useRealTimers();
});

it.each([
  [undefined, false],
  [{ dubbeleTokens: 'true' }, false],
  [{ dubbeleTokens: true }, true],
  [{ dubbeleTokens: true, tot: 'soon' }, true],
  [{ dubbeleTokens: true, tot: '2026-05-01T12:00:00Z' }, true],
  [{ dubbeleTokens: true, tot: '2026-05-01T11:59:59Z' }, false],
])('doubles tokens with %j: %s', (evenement, on) => {
  // The clock stands at noon exactly. An end at that same second still counts, one a second
  // earlier doesn't, and an unreadable end sets no limit.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-05-01T12:00:00Z') });
  GK_NET.cfg = { evenement };
  expect(gkActieDubbel()).toBe(on);
});

it('pays all lines so far once more', () => {
  const reward = {
    demo: true,
    regels: [
      { tekst: 'a', n: 30 },
      { tekst: 'b', n: 12 },
    ],
  } as Reward;
  payTwice(reward);
  // The extra line is the sum so far, 30 + 12 = 42; the lines before it stay as they were.
  expect(reward.regels.map(({ n }) => n)).toEqual([30, 12, 42]);
});

it('shows a notice once in each language', () => {
  GK_NET.cfg = { melding: { aan: true, nl: 'Hoi', en: 'Hi', de: '', es: 5 } };
  expect(dueNotice()).toBe('Hoi');
  noticeSeen('Hoi');
  expect(dueNotice()).toBe('');
  // The Spanish text is a number, so English stands in. Having seen 'Hoi' doesn't hide 'Hi'.
  setTranslator((text) => text, 'es');
  expect(dueNotice()).toBe('Hi');
});
