/** Where calls come from, and how much of the server one place can take from all others. */
import type { IncomingMessage } from 'node:http';
import { isIPv6 } from 'node:net';

/** A home line with IPv6 has 256 networks or more: the first 56 bits of an address stand for them all. */
function networkOf(address: string): string {
  const from = address.replace(/^::ffff:(?=\d+\.)/i, '');
  if (!isIPv6(from)) return from;
  const [front, back] = from.split('::').map((half) => half.split(':').filter(Boolean));
  const zeros = back ? Array(8 - front.length - back.length).fill('0') : [];
  const [a, b, c, d] = [...front, ...zeros, ...(back ?? [])].map((part) =>
    Number.parseInt(part, 16),
  );
  return `${[a, b, c, d & 0xff00].map((part) => part.toString(16)).join(':')}::`;
}

/** Where a call comes from. Anybody can claim to pass one on: only the owner's proxy is believed. */
export function placeOf(
  { socket, headers }: Pick<IncomingMessage, 'socket' | 'headers'>,
  proxy: string | undefined,
): string {
  const from = networkOf(socket.remoteAddress ?? '');
  const forwarded = String(headers['x-forwarded-for'] ?? '').split(',');
  return (from === proxy && networkOf(forwarded.at(-1)?.trim() ?? '')) || from;
}

/** What a place keeps open: a connection, or the answer to a call. */
interface Open {
  once(event: 'close', done: () => void): unknown;
  destroy(): unknown;
}

/**
 * Keeps so many things open and no more: then the place that has most of them loses its oldest. What is
 * entered again counts as new.
 */
export function roomFor(most: number): (place: string, thing: Open) => void {
  const open = new Map<Open, string>();
  return (place, thing) => {
    if (!open.delete(thing)) thing.once('close', () => open.delete(thing));
    open.set(thing, place);
    if (open.size <= most) return;
    const counts = new Map<string, number>();
    for (const at of open.values()) counts.set(at, (counts.get(at) ?? 0) + 1);
    const largest = Math.max(...counts.values());
    const [oldest] = [...open].find(([, at]) => counts.get(at) === largest)!;
    open.delete(oldest);
    oldest.destroy();
  };
}
