import { EventEmitter } from 'node:events';
import type { Socket } from 'node:net';
import { expect, it } from 'vitest';
import { placeOf, roomFor } from '../../server/places';

const PROXY = '10.0.0.1';
const place = (remoteAddress: string, forwarded?: string, proxy = PROXY): string =>
  placeOf(
    { socket: { remoteAddress } as Socket, headers: { 'x-forwarded-for': forwarded } },
    proxy,
  );

it.each([
  ['an address', ['192.0.2.1'], '192.0.2.1'],
  ['the same on a socket for both kinds', ['::ffff:192.0.2.1'], '192.0.2.1'],
  ['a line with its 256 networks', ['2001:db8:12:34ff:1:2:3:4'], '2001:db8:12:3400::'],
  ['a short address', ['2001:db8::1'], '2001:db8:0:0::'],
  ['whom the proxy names last', [`::ffff:${PROXY}`, '6.6.6.6, 192.0.2.7'], '192.0.2.7'],
  ['nobody else’s word', ['192.0.2.1', '6.6.6.6'], '192.0.2.1'],
])('takes for one place %s', (_, [from, forwarded], expected) => {
  expect(place(from, forwarded)).toBe(expected);
});

it.each([
  ['::1', '::1'],
  ['::ffff:127.0.0.1', 'localhost'],
  ['::1', '127.0.0.1'],
  ['2001:db8::7', '2001:0DB8:0::7'],
  ['::ffff:10.0.0.1', '::FFFF:a00:1'],
])('believes a proxy that calls from %s and is named %s', (from, proxy) => {
  expect(place(from, '192.0.2.7', proxy)).toBe('192.0.2.7');
  expect(place('2001:db8::8', '192.0.2.7', proxy)).toBe('2001:db8:0:0::');
});

it('takes room from the place that has most of it', () => {
  const enter = roomFor(6);
  const ended: string[] = [];
  const add = (at: string, name: string) => {
    const thing = Object.assign(new EventEmitter(), { destroy: () => ended.push(name) });
    enter(at, thing);
    return thing;
  };
  const first = add('stranger', 'first');
  for (const name of ['a', 'b', 'c']) add('stranger', name);
  const gone = add('school', 'd');
  add('school', 'e');
  enter('stranger', first);
  add('home', 'f');
  expect(ended).toEqual(['a']);
  gone.emit('close');
  add('home', 'g');
  expect(ended).toEqual(['a']);
  add('elsewhere', 'h');
  expect(ended).toEqual(['a', 'b']);
});
