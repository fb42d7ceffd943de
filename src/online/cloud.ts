/**
 * The account's progress on every device. Its save and this device are compared whenever the player comes
 * here, and one takes the place of the other; changes are sent by themselves.
 */
import { isRecord, visitStore } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { state } from '../race/model/state';
import { gkApparaat, HttpError } from './backend';
import { leftToPay, MARK, markFor, NOTHING, type Texts, withoutEarned } from './earned';
import {
  type CloudSave,
  gkCloudPak,
  hasAllOf,
  isEmptySave,
  lineAfter,
  type ProgressSummary,
  printsOf,
  readSave,
  valuesOf,
} from './save';
import { ACCOUNT_CHANGED, GK_ACC, gkAccIn, gkAccUid, gkRestAcc, oneAtATime } from './session';
import {
  becomeAccount,
  bringGuestBack,
  type CloudMeta,
  displaced,
  gkCloudMeta,
  gkCloudZetMeta,
  guestNow,
  inUse,
  keysOf,
  META,
  metaIn,
  putInUse,
  saveOf,
  shelved,
  startShelves,
} from './shelf';
import { GK_ACC_HASH } from './signinreturn';

const CAME = 'gk-cloud-geladen';
const GAME = 'grimmox-korvel';
/** Uploads begin so long after the last one, and after the last change (ms). */
const APART = 20_000;
const AFTER_CHANGE = 4000;
/** Requests that outlive the page carry no more (bytes). */
const OUTLIVES = 60_000;
/** Saves without an answer that a device remembers. */
const MOST_SENT = 50;
/** So long one can read that one has signed out (ms). */
const SIGNED_OUT = 1400;

/** What the cloud asks of the screens above it. */
export interface CloudScreens {
  /** whether a question or a reload disturbs nothing now */
  isFree(): boolean;
  /** waits for that */
  free(): Promise<void>;
  choose(account: ProgressSummary, device: ProgressSummary): Promise<'account' | 'device'>;
}

let screens: CloudScreens;

/** Changes in this visit, and how many of them the account has. */
let changes = 0;
let arrived = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
let lastUp = 0;

export const gkCloudDirty = (): boolean => changes > arrived;

/** Whether the progress in use is the signed-in account's, and this window still has it. */
export const isOwn = (): boolean =>
  gkAccIn() && gkCloudMeta().eigenaar === gkAccUid() && !displaced();

/** Whether the page was just loaded with the account's progress; tells it once. */
export function progressCame(): boolean {
  const came = visitStore.read(CAME) !== null;
  visitStore.erase(CAME);
  return came;
}

/** The account's save as this window last read or sent it. */
let there: CloudSave['keys'] | undefined;

/** What has changed since the account's save was read or sent; null for what went. */
function changedIn({ keys }: CloudSave, before: CloudSave['keys']): Record<string, string | null> {
  const names = Object.keys({ ...before, ...keys }).filter((key) => keys[key] !== before[key]);
  return Object.fromEntries(names.map((key) => [key, keys[key] ?? null]));
}

const isShort = (body: string): boolean => new TextEncoder().encode(body).length < OUTLIVES;

const post = (path: string, body: string): Promise<unknown> =>
  gkRestAcc(path, {
    method: 'POST',
    headers: { Prefer: 'resolution=merge-duplicates,return=minimal' },
    body,
    keepalive: document.hidden && isShort(body),
  });

/**
 * Sends a save to the account. A page that is being closed sends little: then only what has changed goes,
 * and the server puts it into the save that it has.
 */
async function deliver(save: CloudSave, user_id: string): Promise<void> {
  const whole = JSON.stringify({ user_id, game: GAME, data: save });
  if (document.hidden && there && !isShort(whole)) {
    const part = JSON.stringify({ p_data: { ...save, keys: changedIn(save, there) } });
    try {
      if (isShort(part)) return void (await post('rpc/gk_bewaar_deel', part));
    } catch (error) {
      // A host who hasn't run the newest files yet takes whole saves alone.
      if (!(error instanceof HttpError) || error.status !== 404) throw error;
    }
  }
  await post('cloud_saves?on_conflict=user_id,game', whole);
}

/** Sends the progress in use, which goes on from the save that was agreed on. */
async function send(): Promise<void> {
  if (!isOwn()) return;
  const uid = gkAccUid()!;
  clearTimeout(timer);
  lastUp = Date.now();
  const before = changes;
  const meta = gkCloudMeta();
  const packed = gkCloudPak();
  const save: CloudSave = { ...packed, keys: withoutEarned(packed.keys, inUse()) };
  save.vorige = meta.tijd;
  while (save.tijd === meta.tijd || meta.sent?.[save.tijd]) save.tijd++;
  save.line = lineAfter(meta.line, save.apparaat, save.tijd);
  const prints = printsOf(save);
  const sent = Object.entries({ ...meta.sent, [save.tijd]: prints }).slice(-MOST_SENT);
  gkCloudZetMeta({ ...meta, sent: Object.fromEntries(sent) });
  await deliver(save, uid);
  const now = gkCloudMeta();
  // A later one may have been answered before.
  if (!isOwn() || gkAccUid() !== uid || !now.sent?.[save.tijd]) return;
  there = save.keys;
  const { tijd, line } = save;
  const later = sentAfter(now.sent, tijd);
  gkCloudZetMeta({ ...now, ...prints, tijd, line, sent: later, opnieuw: undefined });
  GK_ACC.synced = true;
  arrived = Math.max(arrived, before);
  if (gkCloudDirty()) schedule();
  ACCOUNT_CHANGED.run();
}

/** The account's save; null when there is none that can be used. */
async function gkCloudHaal(): Promise<{ save: CloudSave | null; tijd?: number }> {
  const rows = await gkRestAcc(`cloud_saves?game=eq.${GAME}&select=data,bijgewerkt_op&limit=1`);
  const row: unknown = Array.isArray(rows) ? rows[0] : null;
  if (!isRecord(row) || !isRecord(row.data)) return { save: null };
  // One of a newer game is neither read nor written over.
  if (storedCount(row.data.v) > 1) throw new Error('this save needs a newer version of the game');
  return { save: readSave(row.data), tijd: row.data.tijd as number };
}

/** Without the saves that a device sent before the one that was answered. */
const sentAfter = (sent: CloudMeta['sent'], answer: number): CloudMeta['sent'] =>
  Object.fromEntries(Object.entries(sent ?? {}).filter(([name]) => Number(name) > answer));

/**
 * What device and account agree on. Of the saves whose answers got lost, the last that arrived counts as
 * answered, also when other devices have gone on from it since.
 */
function answered(meta: CloudMeta, { tijd, line }: CloudSave): CloudMeta {
  const last = line?.[gkApparaat()] ?? tijd;
  const prints = meta.sent?.[last];
  const sent = sentAfter(meta.sent, last);
  return prints ? { ...meta, ...prints, tijd: last, sent, opnieuw: undefined } : meta;
}

/**
 * Whether a save goes on from the one that was agreed on. When a server got an older copy of its data back,
 * it doesn't.
 */
function follows({ line = {} }: CloudSave, { tijd = 0, line: agreed = {} }: CloudMeta): boolean {
  const device = Object.keys(agreed).find((id) => agreed[id] === tijd);
  return !device || (line[device] ?? tijd) >= tijd;
}

/** Which of the two goes on without anybody losing something; null: the player has to choose. */
function whoGoesOn(
  cloud: CloudSave,
  here: CloudSave,
  meta: CloudMeta,
): 'account' | 'device' | null {
  // Names, not times: no device's clock decides which copy is the newer one.
  if (cloud.tijd === meta.tijd || meta.opnieuw) return 'device';
  const { alles, gespeeld } = printsOf(here);
  if (alles === printsOf(cloud).alles) return 'device';
  const untouched = gespeeld === meta.gespeeld && follows(cloud, meta);
  if (untouched || hasAllOf(cloud, here)) return 'account';
  return hasAllOf(here, cloud) ? 'device' : null;
}

/** Whether a guest's progress is put to the choice when an account comes that has some of its own. */
function isOffered(guest: CloudSave, accounts: (string | undefined)[], saved: CloudSave): boolean {
  const { won, known } = guestNow();
  return (
    !isEmptySave(guest) &&
    won !== printsOf(saved).gespeeld &&
    !accounts.some((uid) => uid && Object.hasOwn(known, uid))
  );
}

/** An account, and the save that it has. */
type Agreed = CloudMeta & { eigenaar: string };

/** Puts the account's save in use; `left` is what the account had on this device. */
function gkCloudToepassen(save: CloudSave, account: Agreed, left: Texts | null): void {
  const values = valuesOf(save);
  const texts = { ...inUse(), ...values };
  const mark = markFor(account.eigenaar, texts, leftToPay(account.eigenaar, left));
  const meta = { ...account, ...printsOf(saveOf(texts) ?? save) };
  if (!putInUse({ ...values, [MARK]: mark }, meta)) throw new Error('storage');
  arrived = changes;
  visitStore.write(CAME, '1');
}

/** Puts back in use what the account left on this device. */
function takeBack(left: Texts, account: Agreed): void {
  const values = valuesOf({ keys: keysOf(left) });
  // To a server that has lost the account all of it is new.
  const lost = metaIn(left).eigenaar !== account.eigenaar;
  const earned = lost ? NOTHING : leftToPay(account.eigenaar, left);
  const mark = (!lost && left[MARK]) || markFor(account.eigenaar, left, earned);
  if (!putInUse({ ...values, [MARK]: mark }, account)) throw new Error('storage');
}

/** Thrown where a comparison needs the player, who can't be disturbed now. */
const LATER = new Error('later');

/** Compares account and device, after which both go on with the same progress. */
async function compare(mayDisturb: () => boolean): Promise<void> {
  const uid = gkAccUid();
  const gone = (): boolean => uid !== gkAccUid() || displaced();
  if (!uid || gone()) return;
  let answers = false;
  const needPlayer = (): void => {
    if (!answers && !mayDisturb()) throw LATER;
  };
  const ask = (account: CloudSave, device: CloudSave): Promise<'account' | 'device'> => {
    needPlayer();
    answers = true;
    return screens.choose(account.samen, device.samen);
  };
  if (gkCloudMeta().eigenaar && !isOwn()) {
    // The last account's progress still lies here: it is nobody else's to keep or to replace.
    needPlayer();
    if (bringGuestBack()) return;
  }
  const { save: cloud, tijd } = await gkCloudHaal();
  if (gone()) return;
  const own = isOwn();
  const email = GK_ACC.sessie?.user?.email;
  const account = { eigenaar: uid, email, tijd, line: cloud?.line };
  const left = own ? inUse() : shelved(uid, email);
  const here = own ? gkCloudPak() : left && saveOf(left);
  const before = metaIn(left ?? {});

  // First between what the account has and what it left on this device.
  let meta = before.eigenaar === uid ? before : {};
  let goesOn = here ?? cloud;
  if (cloud && here) {
    meta = answered(meta, cloud);
    const choice = whoGoesOn(cloud, here, meta) ?? (await ask(cloud, here));
    if (gone()) return;
    if (choice === 'account') goesOn = cloud;
    // From here on the device goes on from the account's save.
    else if (tijd !== meta.tijd) meta = { ...meta, ...printsOf(cloud) };
  }
  // Then a guest's, which may be meant to become the account's.
  if (!own) {
    const guest = gkCloudPak();
    const choice =
      goesOn && isOffered(guest, [uid, before.eigenaar], goesOn)
        ? await ask(goesOn, guest)
        : 'account';
    if (gone()) return;
    if (!goesOn || choice === 'device') {
      becomeAccount(account, leftToPay(uid, left));
      return send();
    }
  }
  if (!own || goesOn === cloud) needPlayer();
  if (cloud && goesOn === cloud) return gkCloudToepassen(cloud, account, left);
  if (!own) return takeBack(left ?? {}, { ...meta, ...account });

  there = cloud?.keys;
  gkCloudZetMeta({ ...gkCloudMeta(), ...meta, ...account });
  const isSent = !!cloud && !meta.opnieuw && printsOf(gkCloudPak()).alles === meta.alles;
  if (isSent) arrived = changes;
  GK_ACC.synced = !!cloud;
  ACCOUNT_CHANGED.run();
  if (!isSent) await send();
}

/** Compares at once where that takes no question and no reload; answers whether it was so. */
export async function compareQuietly(): Promise<boolean> {
  try {
    await oneAtATime(META, () => compare(() => false));
    return true;
  } catch (error) {
    if (error === LATER) return false;
    throw error;
  }
}

async function compareAtMenu(): Promise<void> {
  for (;;) {
    try {
      return await oneAtATime(META, () => compare(screens.isFree));
    } catch (error) {
      if (error !== LATER) throw error;
    }
    // Nobody else waits meanwhile.
    await screens.free();
  }
}

let comparing: Promise<void> | undefined;

/** Compares account and device, as soon as the player can be disturbed if that takes a question or a reload. */
export function gkCloudSync(): Promise<void> {
  comparing ??= compareAtMenu().finally(() => {
    comparing = undefined;
  });
  return comparing;
}

/** Sends what changed; when another device was faster, both are compared again. */
export async function gkCloudUp(): Promise<void> {
  if (!GK_ACC.synced) return gkCloudSync();
  try {
    await oneAtATime(META, send);
  } catch (error) {
    if (!(error instanceof HttpError) || error.status !== 409) throw error;
    await gkCloudSync();
  }
}

/**
 * Sends what changed while nobody can wait for anything: the page is being closed, or the player signs out.
 * What doesn't come through stays on this device until the account is back.
 */
export async function sendLast(): Promise<void> {
  const isNew = (): boolean => printsOf(gkCloudPak()).alles !== gkCloudMeta().alles;
  if (isOwn() && (gkCloudDirty() || (!GK_ACC.synced && isNew()))) await send().catch(() => {});
}

export const racing = (): boolean => state !== null && !state.raceDone;

function schedule(): void {
  clearTimeout(timer);
  timer = setTimeout(
    () => {
      // Packing takes a moment: not while one drives.
      if (racing()) schedule();
      else gkCloudUp().catch((error) => console.warn('cloud save', error));
    },
    Math.max(AFTER_CHANGE, APART - (Date.now() - lastUp)),
  );
}

/** What is saved now comes from the account itself. */
let quiet = false;

/** Does work that changes what is stored, but nothing that the account would have to hear of. */
export function unheard(work: () => void): void {
  quiet = true;
  work();
  quiet = false;
}

/** Progress was saved on this device. */
export function gkCloudVuil(): void {
  if (quiet) return;
  changes++;
  if (!isOwn()) return;
  schedule();
  if (changes === arrived + 1) ACCOUNT_CHANGED.run();
}

/** Starting over reaches the account too, instead of its old progress coming back. */
export function startOverOnline(): void {
  const meta = gkCloudMeta();
  if (meta.eigenaar) gkCloudZetMeta({ ...meta, sent: undefined, opnieuw: true });
}

/** Follows the account: called whenever somebody signed in or out. */
export function followAccount(): void {
  if (gkAccIn() || GK_ACC_HASH || !gkCloudMeta().eigenaar) return;
  void screens.free().then(() => gkAccIn() || displaced() || bringGuestBack(SIGNED_OUT));
}

export function startCloud(above: CloudScreens): void {
  screens = above;
  startShelves();
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) void sendLast();
  });
  window.addEventListener('storage', ({ key }) => {
    if ((key === META || key === null) && displaced())
      void above.free().then(() => location.reload());
  });
}
