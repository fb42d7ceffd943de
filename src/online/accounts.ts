/** The player’s account, as the rest of the game sees it: loaded later, or never. */
import type { Purchase } from '../career/purchase';
import { isRecord, readJson } from '../core/base/storage';
import { gkT } from '../core/base/text';
import type { RaceState } from '../race/model/types';
import { GK_NET, onlineBlock, type RemoteConfig } from './config';

/** What the rest of the game asks of the player's account. */
export interface Accounts {
  signedIn(): boolean;
  /** the account's id; undefined for a guest */
  id(): string | undefined;
  /** their token while it counts, renewed when it has to be */
  token(): Promise<string | null>;
  /** opens the account window at its first view */
  open(): void;
  /** asks the backend whether this account is an administrator's; `isAdmin` knows it from then on */
  checkAdmin(): Promise<boolean>;
  /** the menu shows again: finishes what couldn't be done before */
  atMenu(): void;
  /** a setting was saved, which travels with the account */
  settingChanged(): void;
  raceBegins(race: RaceState): void;
  /** the race's rewards are booked */
  raceScored(race: RaceState, place: number): void;
  /** the server changed the account's wallet, and says what is in it now */
  walletChanged(wallet: unknown): void;
  /** gives an administrator tokens and gems; null while the device keeps the wallet itself */
  gift(tokens: number, gems: number): Promise<boolean> | null;
  /** an administrator gave himself parts or engines, or took them off */
  equipped(): Promise<void>;
}

/** Null where nobody can sign in, as without a server: then nothing offers it. */
export let accounts: Accounts | null = null;

export function setAccounts(there: Accounts | null): void {
  accounts = there;
}

/** Whether a configuration brings accounts. */
export const allowsAccounts = (config: RemoteConfig): boolean =>
  onlineBlock(config) !== null && config.accounts !== false;

export const onlyOnline = (): string =>
  gkT(
    'Geen verbinding: kopen kan alleen online.',
    'No connection: buying only works online.',
    'Keine Verbindung: Kaufen geht nur online.',
    'Sin conexión: solo se puede comprar en línea.',
  );

/**
 * Buys with the wallet of the device, `inner`. While accounts are still on their way, or couldn't be loaded,
 * that may be an account's, and the server wouldn't know what it sold.
 */
export async function payHere(
  purchase: Purchase,
  inner: (purchase: Purchase) => Promise<boolean>,
  tell: (text: string) => void,
): Promise<boolean> {
  const onTheirWay = !accounts && (!GK_NET.cfg || allowsAccounts(GK_NET.cfg));
  const agreed = readJson('gk-cloud');
  if (!onTheirWay || !isRecord(agreed) || !agreed.eigenaar) return inner(purchase);
  tell(onlyOnline());
  return false;
}
