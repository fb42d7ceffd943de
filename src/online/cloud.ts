/**
 * The account's progress on every device. After a sign-in the copy of the account and this device
 * are compared, and one takes the place of the other; later changes are sent by themselves.
 */
import { isRecord, readJson, replaceStored, store, visitStore } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { GK_CLOUD_SLEUTELS } from '../core/base/storedkeys';
import { state } from '../race/model/state';
import { gkApparaat, HttpError } from './backend';
import {
  type CloudSave,
  gkCloudPak,
  isEmptySave,
  lineAfter,
  type Prints,
  type ProgressSummary,
  printsOf,
  readSave,
  valuesOf,
} from './save';
import { ACCOUNT_CHANGED, GK_ACC, gkAccIn, gkAccUid, gkRestAcc, oneAtATime } from './session';
import { GK_ACC_HASH } from './signinreturn';

const META = 'gk-cloud';
/** The guest's progress, while an account's lies on the device. */
const GUEST = 'gk-gast-kopie';
/** Progress that an account hasn't got yet, until its next sign-in here. */
const LEFT = 'gk-acc-rest-';
const CAME = 'gk-cloud-geladen';
const GAME = 'grimmox-korvel';
/** Uploads begin so long after the last one, and after the last change (ms). */
const APART = 20_000;
const AFTER_CHANGE = 4000;
/** Requests that outlive the page carry no more (bytes). */
const OUTLIVES = 60_000;
/** Until the page is loaded anew one can read why (ms). */
const RELOADS = 300;
const SIGNED_OUT = 1400;

/** What this device agreed on with an account. */
export interface CloudMeta extends Partial<Prints> {
  /** whose progress lies on this device; none: a guest's */
  eigenaar?: string;
  /** name of the save that both have */
  tijd?: number;
  /** its line */
  line?: CloudSave['line'];
  /** the saves that were sent since and not answered: any of them may have arrived */
  sent?: Record<number, Prints>;
  /** the player started over: what lies here wins */
  opnieuw?: true;
  /** the guest's progress as it was when this account went */
  gast?: { van: string; gespeeld: string };
}

export function gkCloudMeta(): CloudMeta {
  const kept = readJson(META);
  return isRecord(kept) ? (kept as CloudMeta) : {};
}
const gkCloudZetMeta = (meta: CloudMeta): void => store.write(META, JSON.stringify(meta));

/** What the cloud asks of the screens above it. */
export interface CloudScreens {
  /** waits until nothing is disturbed by a question or a reload */
  free(): Promise<void>;
  choose(account: ProgressSummary, device: ProgressSummary): Promise<'account' | 'device'>;
}

/** Changes since the last upload began. */
let changes = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
let lastUp = 0;

export const gkCloudDirty = (): boolean => changes > 0;

/** What else belongs to the progress that goes; the wallet enters its own. */
export const CARRIED_OVER = { values: (): Record<string, string | null> => ({}) };

/** Replaces the progress of this device, and loads the game anew with it. */
function replaceProgress(
  values: Readonly<Record<string, string | null>>,
  meta: CloudMeta,
  after = RELOADS,
): boolean {
  if (!replaceStored({ ...values, ...CARRIED_OVER.values(), [META]: JSON.stringify(meta) }))
    return false;
  clearTimeout(timer);
  visitStore.write('gk-snelmenu', '1');
  setTimeout(() => location.reload(), after);
  return true;
}

/** The guest's progress as it lies here now; kept while an account's takes its place. */
const guestCopy = (): { [GUEST]?: string } =>
  gkCloudMeta().eigenaar
    ? {}
    : {
        [GUEST]: JSON.stringify(
          Object.fromEntries(GK_CLOUD_SLEUTELS.map((key) => [key, store.read(key)])),
        ),
      };

/** Takes the account's save. Without room for it the device goes on as it is. */
function gkCloudToepassen(save: CloudSave, eigenaar: string): void {
  const values = valuesOf(save);
  const keys: Record<string, string> = {};
  for (const key of GK_CLOUD_SLEUTELS) {
    const text = key in values ? values[key] : store.read(key);
    if (text !== null) keys[key] = text;
  }
  const { tijd, line } = save;
  const meta = { eigenaar, tijd, line, ...printsOf({ ...save, keys }) };
  if (!replaceProgress({ ...values, ...guestCopy() }, meta)) throw new Error('storage');
  visitStore.write(CAME, '1');
}

/** Whether the page was just loaded with the account's progress; tells it once. */
export function progressCame(): boolean {
  const came = visitStore.read(CAME) !== null;
  visitStore.erase(CAME);
  return came;
}

/** Device and account have the same save: from here on the progress is the account's. */
function agree(eigenaar: string, meta: CloudMeta): void {
  const guest = guestCopy();
  if (guest[GUEST]) store.write(GUEST, guest[GUEST]);
  gkCloudZetMeta({ ...meta, eigenaar });
  GK_ACC.synced = true;
}

/** Sends the progress of this device, which goes on from the save that is handed in. */
async function send({ tijd: vorige, line }: Pick<CloudMeta, 'tijd' | 'line'>): Promise<void> {
  const eigenaar = gkAccUid();
  if (!eigenaar) return;
  clearTimeout(timer);
  lastUp = Date.now();
  const before = changes;
  const save: CloudSave = { ...gkCloudPak(), vorige };
  if (save.tijd === vorige) save.tijd++;
  save.line = lineAfter(line, save.apparaat, save.tijd);
  const meta = gkCloudMeta();
  gkCloudZetMeta({ ...meta, sent: { ...meta.sent, [save.tijd]: printsOf(save) } });
  const body = JSON.stringify({ user_id: eigenaar, game: GAME, data: save });
  await gkRestAcc('cloud_saves?on_conflict=user_id,game', {
    method: 'POST',
    headers: { Prefer: 'resolution=merge-duplicates,return=minimal' },
    body,
    keepalive: body.length < OUTLIVES,
  });
  if (gkAccUid() !== eigenaar) return;
  agree(eigenaar, {
    tijd: save.tijd,
    line: save.line,
    ...(gkCloudMeta().sent?.[save.tijd] ?? printsOf(save)),
  });
  changes -= before;
  if (changes > 0) schedule();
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

/** Puts back what an account left here unsent; answers whether it did. */
function takeLeft(uid: string): boolean {
  const left = readJson(`${LEFT}${uid}`);
  if (!isRecord(left) || !isRecord(left.meta)) return false;
  const save = readSave(left.save);
  if (!save) return false;
  return replaceProgress({ ...valuesOf(save), ...guestCopy(), [LEFT + uid]: null }, left.meta);
}

/**
 * What device and account agree on. Of the saves whose answers got lost, the last that arrived counts as
 * answered, also when other devices have gone on from it since.
 */
function answered(meta: CloudMeta, { tijd, line }: CloudSave): CloudMeta {
  const last = line?.[gkApparaat()] ?? tijd;
  const prints = meta.sent?.[last];
  return prints ? { ...meta, ...prints, tijd: last, sent: undefined } : meta;
}

/** Compares device and account after a sign-in. Does nothing twice at a time, nor in two windows. */
export const gkCloudSync = ({ free, choose }: CloudScreens): Promise<void> =>
  oneAtATime(META, async () => {
    const uid = gkAccUid();
    if (!uid) return;
    const kept = gkCloudMeta();
    const own = kept.eigenaar === uid;
    const others = !own && kept.eigenaar !== undefined;
    // The last account's progress still lies here: it is nobody else's to keep or to replace.
    if (others && putAway()) return;
    if (!own && takeLeft(uid)) return;
    const { save: cloud, tijd } = await gkCloudHaal();
    if (!cloud) return send({ tijd });
    const { line } = cloud;
    const meta = others ? {} : answered(kept, cloud);

    // Names, not times: no device's clock decides which copy is the newer one.
    if (cloud.tijd === meta.tijd || meta.opnieuw) {
      agree(uid, { ...meta, tijd, line });
      ACCOUNT_CHANGED.run();
      const clean = printsOf(gkCloudPak()).alles === meta.alles && !meta.opnieuw;
      return clean ? undefined : send({ tijd, line });
    }
    // Until then the player may be in a race.
    await free();
    const device = gkCloudPak();
    const prints = printsOf(device);
    // Asked is only who would lose something.
    const untouched =
      prints.gespeeld === printsOf(cloud).gespeeld ||
      prints.gespeeld === meta.gespeeld ||
      (!own &&
        (isEmptySave(device) ||
          (meta.gast?.van === uid && meta.gast.gespeeld === prints.gespeeld)));
    const choice = untouched ? 'account' : await choose(cloud.samen, device.samen);
    if (gkAccUid() !== uid) return;
    if (choice === 'account') gkCloudToepassen(cloud, uid);
    else await send({ tijd, line });
  });

let screens: CloudScreens | undefined;

/** Sends what changed; when another device was faster, both are compared again. */
export async function gkCloudUp(): Promise<void> {
  if (!GK_ACC.synced) {
    if (screens) await gkCloudSync(screens);
    return;
  }
  try {
    await oneAtATime(META, () => send(gkCloudMeta()));
  } catch (error) {
    if (!(error instanceof HttpError) || error.status !== 409 || !screens) throw error;
    const uid = gkAccUid();
    GK_ACC.synced = false;
    try {
      await gkCloudSync(screens);
    } catch (lost) {
      // The next change compares again.
      GK_ACC.synced = uid !== undefined && uid === gkAccUid();
      throw lost;
    }
  }
}

const racing = (): boolean => state !== null && !state.raceDone;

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

/** Progress was saved on this device. */
export function gkCloudVuil(): void {
  if (quiet) return;
  changes++;
  if (!GK_ACC.synced) return;
  schedule();
  if (changes === 1) ACCOUNT_CHANGED.run();
}

/** Does work that changes what is stored, but nothing that the account would have to hear of. */
export function keepMarks(work: () => void): void {
  const meta = gkCloudMeta();
  const before = printsOf(gkCloudPak());
  quiet = true;
  work();
  quiet = false;
  if (!meta.eigenaar) return;
  const after = printsOf(gkCloudPak());
  const follow = ({ alles, gespeeld }: Partial<Prints>) => ({
    alles: before.alles === alles ? after.alles : alles,
    gespeeld: before.gespeeld === gespeeld ? after.gespeeld : gespeeld,
  });
  const sent = Object.entries(meta.sent ?? {}).map(([name, prints]) => [name, follow(prints)]);
  gkCloudZetMeta({ ...meta, ...follow(meta), sent: Object.fromEntries(sent) });
}

/** Starting over reaches the account too, instead of its old progress coming back. */
export function startOverOnline(): void {
  const meta = gkCloudMeta();
  if (meta.eigenaar) gkCloudZetMeta({ ...meta, opnieuw: true });
}

/**
 * The account's player has gone: the guest's progress comes back, and what the account hasn't got yet
 * waits for it.
 */
function putAway(): boolean {
  const meta = gkCloudMeta();
  const guest = readJson(GUEST);
  if (!meta.eigenaar || !isRecord(guest)) return false;
  const values: Record<string, string | null> = {};
  const keys: Record<string, string> = {};
  for (const key of GK_CLOUD_SLEUTELS) {
    const text = guest[key];
    values[key] = typeof text === 'string' ? text : null;
    if (typeof text === 'string') keys[key] = text;
  }
  const save = gkCloudPak();
  if (printsOf(save).alles !== meta.alles) {
    values[LEFT + meta.eigenaar] = JSON.stringify({ save, meta });
  }
  const { gespeeld } = printsOf({ ...save, keys });
  const gast = { van: meta.eigenaar, gespeeld };
  return replaceProgress({ ...values, [GUEST]: null }, { gast }, SIGNED_OUT);
}
/** Follows the account: called whenever somebody signed in or out. */
export function followAccount(): void {
  if (gkAccIn() || GK_ACC_HASH) return;
  const { eigenaar, sent, gast } = gkCloudMeta();
  if (!eigenaar) {
    // What a guest does from here on is no more of the progress that was sent.
    if (sent) gkCloudZetMeta({ gast });
    return;
  }
  void screens?.free().then(() => gkAccIn() || putAway());
}

/** Nothing of the account stays on the device. */
export function forgetCloud(): void {
  store.erase(META);
  store.erase(GUEST);
  store.erase(`${LEFT}${gkAccUid()}`);
}

export function startCloud(above: CloudScreens): void {
  screens = above;
  document.addEventListener('visibilitychange', () => {
    if (document.hidden && GK_ACC.synced && changes > 0) gkCloudUp().catch(() => {});
  });
  // Another window replaced the progress: this one still holds the old.
  window.addEventListener('storage', ({ key, oldValue, newValue }) => {
    if (key !== META) return;
    const owner = (text: string | null): unknown => JSON.parse(text ?? '{}').eigenaar;
    if (owner(oldValue) !== owner(newValue)) void above.free().then(() => location.reload());
  });
}
