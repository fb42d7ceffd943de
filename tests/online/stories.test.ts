/**
 * Random stories of players, their devices and a bad network. Whatever happened: nothing that an account
 * won, bought or earned is missing in the end, no token is there twice, and nobody was asked without need. Who
 * plays on a device races the lap that they drove there.
 * `STORIES=300` plays so many, `FROM=1000` others than the first, `STORY=17` one of them.
 */
import { beforeAll, expect, it } from 'vitest';
import type { RaceState } from '../../src/race/model/types';
import { newPlayer, type Player, sql, withServer } from '../server/host';
import { answer, type Game, load, quiet, trouble, useDevice, withWindows } from './window';

withServer();
withWindows();

const { STORIES = '8', FROM = '1', STORY } = process.env;
const stories = STORY
  ? [Number(STORY)]
  : Array.from({ length: Number(STORIES) }, (_, i) => Number(FROM) + i);

/** What can be bought here, with what it costs (tokens). */
const PRICES = new Map<string, number>();

beforeAll(async () => {
  const { rows } = await sql(
    `select sleutel, prijs from game.prices where munt = 'tokens' and prijs between 1 and 300
      and sleutel like 'finish:%'`,
  );
  for (const { sleutel, prijs } of rows) PRICES.set(sleutel, prijs);
  // No race takes any waiting.
  await sql(`alter table game.races alter started_at set default now() - interval '1 minute'`);
});

/** What was won: each race is one bit, which also is its number of stars. */
type Won = bigint;

interface Account {
  name: string;
  player: Player;
  won: Won;
  earned: number;
  bought: Set<string>;
  /** what the guests had whose progress it may have begun with */
  began: number[];
  /** a server lost it: of its wallet there is what the first device had that came back */
  lost: boolean;
}

const newAccount = (name: string, player: Player): Account => ({
  name,
  player,
  won: 0n,
  earned: 0,
  bought: new Set(),
  began: [],
  lost: false,
});

interface Device {
  name: string;
  game: Game;
  /** how the player left its page, when that stayed open */
  inSight?: boolean;
  /** whose progress is in use, and who else has played here */
  inUse: Account | null;
  players: Set<Account>;
  /** the guest's; `known`: to whom it was offered since they raced */
  guest: { won: Won; worth: number; known: Set<Account> };
  /** the last lap that each drove here; null is the guest */
  laps: Map<Account | null, string | undefined>;
}

/** A story's own random numbers. */
function dice(seed: number) {
  let state = seed * 7919 + 17;
  return (sides: number): number => {
    state = (state * 48271) % 2147483647;
    return Math.floor((state / 2147483647) * sides);
  };
}

const worthOf = (game: Game): number =>
  [...game.cosBezit].reduce((n, look) => n + (PRICES.get(look) ?? 0), game.credits.saldo);

async function play(number: number, steps: string[]): Promise<void> {
  const random = dice(number);
  const one = <T>(list: readonly T[]): T => list[random(list.length)];
  /** Each device is online before the next is used: then nobody has to choose between two races. */
  const byTurns = number % 2 === 0;
  const losesData = number % 10 === 5;
  const accounts: Account[] = [];
  for (const name of ['Ada', 'Bob']) accounts.push(newAccount(name, await newPlayer()));
  const devices: Device[] = [];
  for (const name of ['phone', 'pc']) {
    useDevice(name);
    // Laps of many friends: such a save is too long for a page that is being closed.
    if (number % 4 === 0) localStorage.setItem('gk-vrienden', JSON.stringify(['x'.repeat(70_000)]));
    const game = await load(name);
    const guest = { won: 0n, worth: worthOf(game), known: new Set<Account>() };
    devices.push({ name, game, inUse: null, players: new Set(), guest, laps: new Map() });
  }
  let races = 0;
  let at = devices[0];
  let who: Account | null = null;
  /** The first question that nobody should have been asked. */
  let needless = '';

  answer.next = (account, device) => {
    const [theirs, own] = [BigInt(account), BigInt(device)];
    const choice = one(['account', 'device'] as const);
    steps.push(`  ${who?.name} is asked: account ${theirs} or device ${own}? ${choice}`);
    const lost = choice === 'account' ? own & ~theirs : theirs & ~own;
    if (own === at.guest.won && !at.guest.known.has(who!)) {
      if (choice === 'device') who!.won = (who!.won & ~lost) | own;
    } else {
      if (byTurns || !(theirs & ~own) || !(own & ~theirs)) needless ||= steps.at(-1)!;
      who!.won &= ~lost;
    }
    return choice;
  };

  const open = async (): Promise<void> => {
    at.game = await load(at.name);
    if (at.game.gkAccIn()) await at.game.sync().catch(() => {});
  };
  /** Waits for what the game does by itself, such as loading itself anew. */
  const settle = async (): Promise<void> => {
    while (await at.game.reloads()) await open();
    expect(needless, 'asked without need').toBe('');
    const before = at.inUse;
    at.inUse = owner();
    if (!at.inUse || at.inUse === before) return;
    // Who goes on from the guest's progress has their lap too.
    if (at.game.began()) at.laps.set(at.inUse, at.laps.get(null));
    at.inUse.began.push(at.guest.worth);
    at.guest.known.add(at.inUse);
    at.players.add(at.inUse);
  };
  const racesOwnLap = (): void => {
    // A server that lost the account hasn't told yet.
    if (at.game.isOwn() && !who) return;
    const name = at.inUse?.name ?? 'the guest';
    expect(at.game.ghost() ?? undefined, `the lap of ${name}`).toBe(at.laps.get(at.inUse));
  };
  /** Whose progress is in use; who signed in without reaching their account still plays as a guest. */
  const owner = (): Account | null => (at.game.isOwn() ? who : null);

  const signIn = async (account: Account | null): Promise<void> => {
    if (who === account && at.game.gkAccIn() === !!account) return;
    if (at.game.gkAccIn()) await at.game.signOut();
    who = null;
    await settle();
    who = account;
    if (account) await at.game.signIn(account.player).catch((e) => steps.push(`  ${e}`));
    await settle();
  };
  /** Drives a race; `meanwhile` happens before its finish, and `leaves` doesn't wait for what follows it. */
  const race = async (tokens: number, { wins = true, leaves = false, meanwhile = quiet } = {}) => {
    const { game } = at;
    const state = { circuitDef: { id: 'kust' }, niveau: 'easy' } as RaceState;
    const began = owner();
    game.setBusy(true);
    game.walletRaceBegins(state);
    await quiet();
    await meanwhile();
    // A guest may have got an account since.
    const winner = began ?? owner();
    if (wins) {
      const bit = 1n << BigInt(races);
      game.drive(`${bit}`);
      at.laps.set(winner, `${bit}`);
      game.win(`circuit${races++}`, Number(bit));
      if (winner) winner.won |= bit;
      else at.guest.won |= bit;
      if (!winner) at.guest.known.clear();
      steps.push(`  wins ${bit} and ${tokens} tokens for ${winner?.name ?? 'the guest'}`);
    }
    earn(tokens, winner);
    const paid = game.gk173Verzilver(state, 1).catch(() => {});
    game.setBusy(false);
    if (leaves) return;
    await paid;
    // Back in the menu.
    if (game.gkAccIn() && !game.GK_ACC.synced) await game.sync().catch(() => {});
  };
  const earn = (tokens: number, winner = owner()): void => {
    at.game.earn(tokens);
    if (winner) winner.earned += tokens;
    else at.guest.worth += tokens;
  };

  const CALLS = ['cloud_saves?on', 'cloud_saves?game', 'gk_', 'gk_koop', 'gk_race_klaar', 'rest'];
  const deeds: Record<string, () => unknown> = {
    race: () => race(10 + random(300)),
    'another race': () => race(10 + random(300)),
    'race, and closes the tab at its finish': async () => {
      // The last save may still be on its way.
      if (random(2)) at.game.passTime();
      await race(10 + random(300), { leaves: true });
      if (byTurns) trouble.clear();
      await at.game.close();
      await open();
    },
    'collects a trophy': () => earn(10 + random(50)),
    async buys() {
      const look = one([...PRICES.keys()]);
      if (at.game.cosBezit.has(look)) return;
      const buyer = owner();
      const bought = await at.game.buy(look, PRICES.get(look)!);
      steps.push(`  ${look}: ${bought}`);
      if (bought) buyer?.bought.add(look);
    },
    saves: () => at.game.gkCloudUp().catch(() => {}),
    'lets time pass': () => at.game.passTime(),
    async reloads() {
      await at.game.close();
      await open();
    },
    'bad network'() {
      const [call, kind] = [one(CALLS), one(['fail', 'lose', 'lose one', 500] as const)];
      trouble.clear();
      trouble.set(call, kind);
      steps.push(`  ${call}: ${kind}`);
    },
    'good network': () => trouble.clear(),
    // That race can't be sent before its account is back: no play by turns.
    ...(number % 2 === 1 &&
      !losesData && {
        'race, while another window signs out': () => {
          const { game } = at;
          return race(10 + random(300), {
            async meanwhile() {
              at.game = await load(at.name);
              await signIn(one([null, ...accounts]));
              at.game = game;
            },
          });
        },
      }),
    ...(losesData && {
      async 'is there when the host loses his data'() {
        await sql('delete from auth.users');
        for (const account of accounts) {
          account.player = await newPlayer(account.player.email);
          account.lost = true;
        }
      },
    }),
    ...(number % 7 === 0 && {
      async 'deletes the account'() {
        const account = owner();
        if (!account || trouble.size) return;
        // A server that has lost it can't delete it.
        await at.game.deleteAccount().catch(() => {});
        await settle();
        if (at.game.gkAccIn()) return;
        // An account that began with the guest's progress takes it along.
        const isNew = at.game.stars() === 0 && worthOf(at.game) === 100;
        if (isNew) Object.assign(at.guest, { won: 0n, worth: 100, known: new Set() });
        if (isNew) at.laps.delete(null);
        for (const { players, laps } of devices) {
          players.delete(account);
          laps.delete(account);
        }
        const player = await newPlayer();
        accounts[accounts.indexOf(account)] = newAccount(account.name, player);
      },
    }),
  };

  const arrive = async (device: Device, account: Account | null): Promise<void> => {
    at = device;
    if (byTurns) trouble.clear();
    who = [...accounts].find(({ player }) => player.id === at.game.gkAccUid()) ?? null;
    const stayed = at.game.isOpen();
    steps.push(`${account?.name ?? 'A guest'} at the ${at.name}${stayed ? ', left open' : ''}`);
    if (!stayed) await open();
    else if (at.inSight) at.game.moveMouse();
    else at.game.show(true);
    await settle();
    await signIn(account);
    racesOwnLap();
  };
  const leave = async (): Promise<void> => {
    if (byTurns) trouble.clear();
    const how = one(['closes the tab', 'goes away', 'leaves the page in sight']);
    steps.push(how);
    at.inSight = how === 'leaves the page in sight';
    if (at.inSight) at.game.passTime();
    else if (how === 'goes away') at.game.show(false);
    else await at.game.close();
    await quiet();
  };

  for (let turn = 0; turn < 6; turn++) {
    const device = byTurns ? devices[turn % 2] : one(devices);
    // The phone is Ada's.
    const account =
      device.name === 'phone' ? accounts[0] : one([...accounts, accounts[0], accounts[0], null]);
    await arrive(device, account);
    for (let n = 1 + random(4); n > 0; n--) {
      const deed = one(Object.keys(deeds));
      steps.push(` ${deed}`);
      await deeds[deed]();
      await settle();
      racesOwnLap();
    }
    await leave();
  }

  steps.push('In the end everything arrives');
  trouble.clear();
  for (const device of [...devices, ...devices]) {
    for (const account of [...device.players, null]) {
      await arrive(device, account);
      if (account) await race(0, { wins: false });
      await settle();
    }
    const { won, worth } = device.guest;
    const { game } = device;
    expect([BigInt(game.stars()), worthOf(game)], `the guest at the ${device.name}`).toEqual([
      won,
      worth,
    ]);
    await leave();
  }
  for (const account of accounts.filter((a) => devices.some((d) => d.players.has(a)))) {
    const { name, won, earned, bought, began, lost } = account;
    const guest = { won: 0n, worth: 0, known: new Set<Account>() };
    const laps = new Map();
    at = { name, game: await load(name), inUse: null, players: new Set(), guest, laps };
    who = null;
    await signIn(account);
    const { game } = at;
    expect(won & ~BigInt(game.stars()), `${name} lost races`).toBe(0n);
    if (lost) continue;
    expect(
      [...bought].filter((look) => !game.cosBezit.has(look)),
      `${name} lost looks`,
    ).toEqual([]);
    expect(began, `${name}'s tokens, beside ${earned}`).toContain(worthOf(game) - earned);
  }
}

it.each(stories)('story %i', async (number) => {
  const steps: string[] = [];
  await play(number, steps).catch((fault) => {
    console.log(`Story ${number}\n${steps.join('\n')}`);
    throw fault;
  });
});
