/** Where calls come from, and how much of the server one place can take from all others. */
import type { IncomingMessage } from 'node:http';
import { isIPv6, SocketAddress } from 'node:net';

/** An address as systems write it, whoever wrote it down: "::FFFF:C000:201" is 192.0.2.1. */
function tidy(address: string): string {
  if (!isIPv6(address)) return address;
  const [plain] = address.split('%');
  return new SocketAddress({ address: plain, family: 'ipv6' }).address.replace(
    /^::ffff:(?=\d+\.)/,
    '',
  );
}

/** A home line with IPv6 has 256 networks or more: the first 56 bits of an address stand for them all. */
function networkOf(address: string): string {
  const from = tidy(address);
  if (!isIPv6(from)) return from;
  const [front, back] = from.split('::').map((half) => half.split(':').filter(Boolean));
  const zeros = back ? Array(8 - front.length - back.length).fill('0') : [];
  const [a, b, c, d] = [...front, ...zeros, ...(back ?? [])].map((part) =>
    Number.parseInt(part, 16),
  );
  return `${[a, b, c, d & 0xff00].map((part) => part.toString(16)).join(':')}::`;
}

/** This machine calls itself by either, as its proxy likes. */
const LOOPBACK = /^(localhost$|127\.|::1$)/;

const isProxy = (address: string, proxy: string): boolean =>
  tidy(address) === tidy(proxy) || (LOOPBACK.test(address) && LOOPBACK.test(proxy));

/** Where a call comes from. Anybody can claim to pass one on: only the owner's proxy is believed. */
export function placeOf(
  { socket, headers }: Pick<IncomingMessage, 'socket' | 'headers'>,
  proxy: string | undefined,
): string {
  const from = tidy(socket.remoteAddress ?? '');
  const forwarded = String(headers['x-forwarded-for'] ?? '').split(',');
  const told = proxy && isProxy(from, proxy) && networkOf(forwarded.at(-1)!.trim());
  return told || networkOf(from);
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
