/** Races against friends' challenges, reported to the server, and the rewards that wait there. */
import { type FriendReward, gkGeefBeloning } from '../career/friendreward';
import { isRecord, readJson, store } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { GK_EXCL } from '../data/cosmetics';
import { accounts } from './accounts';
import { gkRest, gkSpelerNaam, HttpError } from './backend';

/** A ride that couldn't be reported yet. */
const WAITING = 'gk-vriend-wacht';
/** A reward that was asked for, until its answer is here: what gets lost on the way is asked again. */
const ASKED = 'gk-beloning-gevraagd';

export interface FriendRide {
  /** the challenger's account and name */
  van: string;
  naam: string;
  circuit: string;
}

export interface ServerReward extends FriendReward {
  soort: string;
  /** the friend's name, and how many there are now */
  vriend: string;
  aantal: number;
}

const call = (name: string, args: object = {}): Promise<unknown> =>
  gkRest(`rpc/${name}`, { method: 'POST', body: JSON.stringify(args) });

/** Refused for good: asking again changes nothing. */
const isFinal = (error: unknown): boolean => error instanceof HttpError && error.status === 400;

/** Reports a ride. It waits while nobody is signed in, or the server is away; answers whether it went. */
export async function gkVriendRitMelden(ride: FriendRide): Promise<boolean> {
  store.write(WAITING, JSON.stringify(ride));
  if (!accounts?.signedIn()) return false;
  try {
    await call('gk_vriend_rit', {
      p_uitdager: ride.van,
      p_circuit: ride.circuit,
      p_naam: gkSpelerNaam().slice(0, 18),
    });
  } catch (error) {
    if (!isFinal(error)) return false;
  }
  store.erase(WAITING);
  return true;
}

async function reportWaiting(): Promise<void> {
  const ride = readJson(WAITING);
  if (!isRecord(ride) || typeof ride.van !== 'string' || typeof ride.circuit !== 'string') return;
  await gkVriendRitMelden({ van: ride.van, circuit: ride.circuit, naam: String(ride.naam ?? '') });
}

/** A reward as the server sent it; null for none. */
function rewardOf(reply: unknown): ServerReward | null {
  if (!isRecord(reply)) return null;
  const info = isRecord(reply.info) ? reply.info : {};
  return {
    tokens: Math.floor(storedCount(reply.tokens)),
    gems: Math.floor(storedCount(reply.gems)),
    items: Array.isArray(reply.items)
      ? reply.items.filter((key) => typeof key === 'string' && Object.hasOwn(GK_EXCL, key))
      : [],
    soort: String(reply.soort ?? ''),
    vriend: String(info.vriend ?? ''),
    aantal: Math.max(1, Math.floor(storedCount(info.aantal))),
  };
}

/** Hands one reward over, once for this device. */
async function collect(id: number): Promise<ServerReward | null> {
  const uid = accounts?.id();
  store.write(ASKED, JSON.stringify({ id, uid }));
  const reply = await call('gk_beloning_ophalen', { p_id: id });
  const reward = rewardOf(reply);
  if (accounts?.id() !== uid) return null;
  store.erase(ASKED);
  // Where the server keeps a wallet, the reward is in it already.
  if (isRecord(reply) && reply.pm) accounts?.walletChanged(reply.pm);
  else if (reward) gkGeefBeloning(reward);
  return reward;
}

let busy = false;

/** Fetches what waits for the player, one reward after the other. */
export async function gkBeloningenOphalen(
  celebrate: (reward: ServerReward) => void,
): Promise<void> {
  if (busy || !accounts?.signedIn()) return;
  busy = true;
  try {
    await reportWaiting();
    const asked = readJson(ASKED);
    const path = 'gk_beloningen?opgehaald=eq.false&select=id&order=id.asc&limit=20';
    const list = await gkRest(path);
    const ids = new Set<number>();
    if (isRecord(asked) && asked.uid === accounts?.id()) ids.add(Number(asked.id));
    for (const row of Array.isArray(list) ? list : []) if (isRecord(row)) ids.add(Number(row.id));
    for (const id of ids) {
      const reward = await collect(id);
      if (reward) celebrate(reward);
    }
  } catch (error) {
    // The rest waits for the next time; being offline is nothing to tell.
    if (error instanceof HttpError) console.warn('friends’ rewards', error.message);
  } finally {
    busy = false;
  }
}

/** How many friends raced the player's challenges. */
export const gkVriendenAantal = async (): Promise<number> =>
  Math.floor(storedCount(await call('gk_vrienden_aantal')));
