/*
 * Tests how a typed recipient of an invitation is read as a phone number or mail address, and how
 * rewards are limited to one for each recipient.
 */
import { beforeEach, expect, it } from 'vitest';
import { store } from '../../src/core/base/storage';
import { gk161Beloon, gk161Mail, gk161Soort, gk161Tel } from '../../src/online/invite';

beforeEach(() => {
  // Rewarded recipients are remembered in the store, so one test could otherwise spoil the next.
  for (const key of store.keys()) store.erase(key);
});

it.each([
  ['06 98765432', '+31698765432'],
  ['06-9876-5432', '+31698765432'],
  ['698765432', '+31698765432'],
  ['0032 470 98 76 54', '+32470987654'],
  ['+44 7700 900123', '+447700900123'],
  ['+31 6 9876 543', null],
  ['call me', null],
  ['12 34', null],
])('reads %j as the number %s', (text, number) => {
  // Without a country code +31 is put in front, and a leading 00 counts as a plus. A number one
  // digit short gives null.
  expect(gk161Tel(text)).toBe(number);
});

it.each([
  ['Sam@Example.COM ', 'mail'],
  ['06 98765432', 'tel'],
  ['sam@example', 'mail?'],
  ['12 34', 'tel?'],
  ['12', ''],
  ['Sam', ''],
])('knows while one types %j what it will be', (text, kind) => {
  // A question mark means that the text looks like that kind but isn't complete.
  expect(gk161Soort(text)).toBe(kind);
});

it('rewards each recipient once, and forgets the oldest of two hundred', () => {
  const mail = `m:${gk161Mail(' Sam@example.com')}`;
  expect(gk161Beloon(mail)).toBe(true);
  expect(gk161Beloon('m:sam@example.com')).toBe(false);
  expect(store.read('gk-v161')).not.toContain('sam');
  // Two hundred newer recipients push out the first, which can then be rewarded again.
  for (let i = 0; i < 200; i++) gk161Beloon(`t:+316${i}`);
  expect(gk161Beloon(mail)).toBe(true);
});
