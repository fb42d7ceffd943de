import { EventEmitter } from 'node:events';
import type { ServerResponse } from 'node:http';
import { expect, it } from 'vitest';
import { itsTurn } from '../../server/turns';

it('takes four calls of a place at a time, and the next when one has ended', async () => {
  const begun: string[] = [];
  const ask = (name: string, place = 'here') => {
    const response = Object.assign(new EventEmitter(), { setTimeout: () => {} });
    itsTurn(place, response as unknown as ServerResponse).then(() => begun.push(name));
    return () => response.emit('close');
  };
  const now = async () => {
    await new Promise(setImmediate);
    return begun.splice(0).join('');
  };
  const [a, b, , , e, f] = ['a', 'b', 'c', 'd', 'e', 'f', 'g'].map((name) => ask(name));
  ask('x', 'elsewhere');
  expect(await now()).toBe('abcdx');
  // One that waits leaves without having had its turn.
  e();
  expect(await now()).toBe('');
  a();
  expect(await now()).toBe('f');
  f();
  b();
  expect(await now()).toBe('g');
});
