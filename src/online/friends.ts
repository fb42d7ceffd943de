/** The laps of friends that the player was sent, by circuit. */
import { isRecord, ownValue, store } from '../core/base/storage';
import { readStored } from '../core/base/stored';
import type { FriendChallenge } from '../race/rules/friend';
import { shortName } from './friendcode';

const KEY = 'gk-vrienden';

export interface FriendLap {
  naam: string;
  /** best known lap (s) */
  ronde: number;
  /** car type of that lap */
  auto: string;
  /** year-month-day */
  datum: string;
}

function lapOf(value: unknown): FriendLap | null {
  if (!isRecord(value)) return null;
  const { naam, ronde, auto, datum } = value;
  if (typeof naam !== 'string' || typeof ronde !== 'number' || !(ronde > 0)) return null;
  return { naam, ronde, auto: String(auto ?? ''), datum: String(datum ?? '') };
}

/** Every friend's lap, in the order in which they were first met. */
export function gkVrienden(): Record<string, FriendLap[]> {
  return Object.fromEntries(
    Object.entries(readStored(KEY) ?? {}).map(([circuit, laps]) => [
      circuit,
      (Array.isArray(laps) ? laps : []).map(lapOf).filter((lap) => lap !== null),
    ]),
  );
}

/** Remembers a friend's lap, unless a faster one of theirs is known. */
export function gkBewaarVriend({ circuit, naam, lengte, type }: FriendChallenge): void {
  const all = gkVrienden();
  const laps = [...(ownValue(all, circuit) ?? [])];
  const name = shortName(naam) || '?';
  const lap = {
    naam: name,
    ronde: lengte,
    auto: type,
    datum: new Date().toISOString().slice(0, 10),
  };
  const at = laps.findIndex((known) => known.naam === name);
  if (at < 0) laps.push(lap);
  else if (lengte < laps[at].ronde) laps[at] = lap;
  else return;
  store.write(KEY, JSON.stringify({ ...all, [circuit]: laps }));
}
