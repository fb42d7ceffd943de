/**
 * A lap as a text: friends pass it on in a link or a message, without a server, and the list of
 * times keeps ghosts in the same form.
 */
import { keuze } from '../core/base/settings';
import { isRecord } from '../core/base/storage';
import { gkT } from '../core/base/text';
import { CAR_TYPES } from '../data/cartypes';
import type { FriendChallenge } from '../race/rules/friend';
import { type GhostLap, laadGeest } from '../race/rules/records';
import { CIRCUITS } from '../track/model/circuits';
import { accounts } from './accounts';

const MARK = 'GT1';
const LONGEST_NAME = 18;
/** Values of a sample: time, distance, lateral and heading, and how fine each is kept. */
const SCALES = [100, 20, 100, 1000];
/** Every third sample goes along: 10 a second. */
const EVERY = 3;
/** Shorter laps can't be raced (samples). */
const FEWEST = 10;
/** Nothing that a lap holds is larger (s, m, rad). */
const LARGEST = 1e6;
/** A short text may unpack to any size (bytes). */
const MOST_BYTES = 2 * 2 ** 20;
/** It is unpacked in pieces of so many bytes. */
const PIECE = 1024;
/** Texts that may be codes are tried one after the other: a name can begin like one. */
const MOST_TRIES = 8;

/** Circuits on which a lap leaves a ghost. */
export const takesChallenges = (id: string): boolean =>
  CIRCUITS.some((c) => c.id === id && c.soort !== 'stunt' && c.soort !== 'stadion');

/** A name as codes take it, without half a sign at its end. */
export const shortName = (name: string): string =>
  name
    .trim()
    .slice(0, LONGEST_NAME)
    .replace(/[\ud800-\udbff]$/, '');

export const someFriend = (): string => gkT('Een vriend', 'A friend', 'Ein Freund', 'Un amigo');

/** Whole numbers of any sign as differences: small ones take one byte. */
function writeNumber(out: number[], d: number): void {
  let n = d >= 0 ? 2 * d : -2 * d - 1;
  for (; n > 127; n = Math.floor(n / 128)) out.push((n % 128) | 128);
  out.push(n);
}

/** The recorded samples of a lap as bytes. */
export function geestNaarBytes(samples: readonly number[]): Uint8Array {
  const out: number[] = [];
  const last = [0, 0, 0, 0];
  let heading = samples[3];
  for (let i = 0; i + 3 < samples.length; i += 4 * EVERY) {
    // It runs on over a full turn.
    const turn = samples[i + 3] - heading;
    heading += turn - 2 * Math.PI * Math.floor((turn + Math.PI) / (2 * Math.PI));
    for (const [k, scale] of SCALES.entries()) {
      const q = Math.round((k === 3 ? heading : samples[i + k]) * scale);
      writeNumber(out, q - last[k]);
      last[k] = q;
    }
  }
  return new Uint8Array(out);
}

/** The samples again, 10 a second; a last one that is cut off stands still. */
export function bytesNaarGeest(bytes: Uint8Array): number[] {
  const out: number[] = [];
  const now = [0, 0, 0, 0];
  let i = 0;
  const readNumber = (): number => {
    let n = 0;
    for (let place = 1; i < bytes.length; place *= 128) {
      const byte = bytes[i++];
      n += (byte & 127) * place;
      if (byte < 128) break;
    }
    return n % 2 ? -(n + 1) / 2 : n / 2;
  };
  while (i < bytes.length) {
    for (const [k, scale] of SCALES.entries()) {
      now[k] += readNumber();
      out.push(now[k] / scale);
    }
  }
  return out;
}

const toText = (bytes: Uint8Array): string =>
  btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');

const fromText = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), (c) => c.charCodeAt(0));

/** What packs and unpacks laps. */
export async function fetchPacker() {
  const { Inflate, deflateSync } = await import('fflate');
  return { Inflate, deflateSync };
}

/** Unpacks bytes; fails when there are too many. */
async function unpack(packed: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const { Inflate } = await fetchPacker();
  const parts: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  const unpacker = new Inflate((part) => {
    size += part.length;
    if (size > MOST_BYTES) throw new Error('ongeldig');
    parts.push(part);
  });
  // A little at a time: each byte may unpack to a thousand.
  for (let at = 0; at < packed.length; at += PIECE)
    unpacker.push(packed.subarray(at, at + PIECE), at + PIECE >= packed.length);
  return new Uint8Array(await new Blob(parts).arrayBuffer());
}

/** The player's best lap on a circuit, when others can race it. */
export function lapToShare(circuit: string): GhostLap | null {
  const ghost = takesChallenges(circuit) ? laadGeest(circuit) : null;
  return ghost && Math.ceil(ghost.data.length / 4 / EVERY) >= FEWEST ? ghost : null;
}

/** That lap as a code; null without one. With the player's account, racing it counts as a friend's ride. */
export async function maakVriendCode(
  circuit: string,
  name: string,
  withAccount = true,
): Promise<string | null> {
  const ghost = lapToShare(circuit);
  if (!ghost) return null;
  const header = new TextEncoder().encode(
    JSON.stringify({
      v: 1,
      c: circuit,
      n: shortName(name) || someFriend(),
      l: Math.round(ghost.lengte * 1000) / 1000,
      t: keuze.type,
      u: withAccount ? accounts?.id() : undefined,
    }),
  );
  const lap = geestNaarBytes(ghost.data);
  const all = new Uint8Array(2 + header.length + lap.length);
  all.set([header.length & 255, header.length >> 8]);
  all.set(header, 2);
  all.set(lap, 2 + header.length);
  const { deflateSync } = await fetchPacker();
  return MARK + toText(deflateSync(all, { level: 9 }));
}

async function decode(code: string): Promise<FriendChallenge> {
  const all = await unpack(fromText(code.slice(MARK.length)));
  const end = 2 + all[0] + 256 * all[1];
  const header: unknown = JSON.parse(
    new TextDecoder('utf-8', { fatal: true }).decode(all.subarray(2, end)),
  );
  const data = bytesNaarGeest(all.subarray(end));
  if (!isRecord(header)) throw new Error('ongeldig');
  const { c, n, l, t, u } = header;
  if (
    typeof c !== 'string' ||
    typeof n !== 'string' ||
    typeof l !== 'number' ||
    !(l > 0 && l < LARGEST) ||
    !takesChallenges(c) ||
    data.length < 4 * FEWEST ||
    !data.every((value) => Math.abs(value) < LARGEST)
  )
    throw new Error('ongeldig');
  return {
    circuit: c,
    naam: shortName(n) || someFriend(),
    lengte: l,
    type: typeof t === 'string' && Object.hasOwn(CAR_TYPES, t) ? t : '',
    data,
    van: typeof u === 'string' && /^[0-9a-f-]{36}$/.test(u) ? u : null,
  };
}

/** The challenge in a text, such as a whole message with words around the code. Fails without one. */
export async function leesVriendCode(text: string): Promise<FriendChallenge> {
  let failure: unknown = new Error(gkT('geen code', 'no code', 'kein Code', 'sin código'));
  // The ones that begin inside another are tried too.
  const found = String(text).matchAll(/GT1(?=([\w-]+))/g);
  for (const [nr, [, rest]] of [...found].entries()) {
    if (nr >= MOST_TRIES) break;
    try {
      return await decode(MARK + rest);
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}
