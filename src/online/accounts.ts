import type { RaceState } from '../race/model/types';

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
