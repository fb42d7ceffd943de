/**
 * Every key under which the game keeps something in the browser's storage, with what becomes of it. The
 * storage takes no other key, so whoever adds one decides here whether it travels with an account and
 * whether it goes when the player starts over.
 */
interface Keeping {
  /** its value belongs to the account; with 'device' each device goes on with its own */
  travels?: true | 'device';
  /**
   * 'over': when the player starts over; 'deleted': only with the account. What has neither belongs to
   * the device, or its owner sets it back to the beginning (career/startover.ts).
   */
  goes?: 'over' | 'deleted';
}

const STORED = {
  // What the player has won, bought and chosen.
  'tijdrit-demo': { travels: true },
  'gt-carriere': { travels: true },
  'tijdrit-keuze': { travels: true },
  'mervald-gt-records': { travels: true, goes: 'over' },
  'mervald-gt-uitdaging': { travels: true },
  'gk-edel': { travels: true },
  'gk-vrienden': { travels: true, goes: 'over' },
  'gk-online-best': { travels: true, goes: 'over' },
  'gk-online-wacht': { travels: true, goes: 'over' },
  // What the player has read and done.
  'gk-gereden': { travels: true, goes: 'over' },
  'gk-uitleg-geld': { travels: true, goes: 'over' },
  'gk-open-gezien': { travels: true, goes: 'over' },
  'gk-niv-gezien': { travels: true, goes: 'over' },
  'gk-niv-v125': { travels: true, goes: 'over' },
  'gt-merk': { travels: true },
  'gk-sturen': { travels: 'device' },
  'gk-camera-117': { travels: 'device' },
  'gt-taal': { travels: true },
  'gk-pauzehint': { travels: true, goes: 'over' },
  'gk-v154': { travels: true, goes: 'over' },
  'gk-melding-gezien': { goes: 'over' },
  'gk-tip-garage': { goes: 'over' },
  'gk-gx-uitleg': { goes: 'deleted' },
  'gk-hulp-nooit': {},
  // The account on this device; online/ looks after it.
  'qj-sessie': {},
  'gk-cloud': {},
  'gk-gast-kopie': {},
  gk173: { goes: 'deleted' },
  'gk-acc-voor': {},
  'gk-acc-gevraagd': {},
  'gk-vriend-wacht': {},
  'gk-beloning-gevraagd': {},
  'gk-v161': {},
  // The device and its settings.
  'gk-apparaat': {},
  'gk-config': {},
  'gt-beheer': {},
  'gk-duivel-test': {},
  'gt-speldelen': {},
  'gt-autoq': {},
  'gt-autoq-v107': {},
  'mervald-gt-rijmodel': {},
  'gk219-rij': {},
  'gk219-tijd': {},
  'gk-itemplek': {},
  'gt-stuntcam': {},
  'gk203-fps': {},
  'gk-ios-tip': {},
  'zb-gfx2': {},
} as const satisfies Record<string, Keeping>;

/** Keys that begin so, with a track, a panel or an account behind it. */
const STORED_BY = {
  'mervald-gt-geest-': { goes: 'over' },
  'gt-geest-': { goes: 'over' },
  'gk222-split-': { goes: 'over' },
  'gt-flits-': { goes: 'over' },
  'gk-hulp-': {},
  'gk-acc-rest-': {},
  'gk173-race-': {},
  'gk173-rest-': {},
} as const satisfies Record<string, Keeping>;

type Plain = keyof typeof STORED;
/** A key with "-reserve" holds what the game found under it and didn't understand. */
export type StoredKey = Plain | `${keyof typeof STORED_BY}${string}` | `${string}-reserve`;

const PLAIN_KEYS = Object.keys(STORED) as Plain[];
const travels = (key: Plain): Keeping['travels'] => (STORED[key] as Keeping).travels;

/** What travels with an account, and what of it each device keeps for itself. */
export const GK_CLOUD_SLEUTELS: readonly Plain[] = PLAIN_KEYS.filter(travels);
export const GK_TOESTEL_SLEUTELS: readonly Plain[] = PLAIN_KEYS.filter(
  (key) => travels(key) === 'device',
);

/** Behind the key of what somebody drove who isn't here now, before whose it is. */
export const AWAY = '@';

/** When a stored value of the player who is here goes, by its key. */
export function goesWhen(key: string): Keeping['goes'] {
  if (key.includes(AWAY)) return undefined;
  const exact = PLAIN_KEYS.find((own) => own === key);
  if (exact) return (STORED[exact] as Keeping).goes;
  return Object.entries<Keeping>(STORED_BY).find(([start]) => key.startsWith(start))?.[1].goes;
}

/** Whether a key holds what the player who is here drove on a track, such as the ghost of the best lap. */
export const isDriven = (key: string): boolean =>
  goesWhen(key) === 'over' && !PLAIN_KEYS.some((own) => own === key);
