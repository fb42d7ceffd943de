/**
 * Fetches the game's own files, for everybody. A connection may be slow, silent or cut off, or answer
 * with the login page of a hotel. So nobody waits long; what failed is asked for again by the next
 * who wants it, and what comes late lies ready for them.
 */
import { reportFault } from './guard';

/** The longest wait for files (ms). */
export const LONGEST_WAIT = 10000;
/** Every wait lasts at least this long, so that what is close by still comes (ms). */
const SHORTEST_WAIT = 1200;
/**
 * A download that has brought nothing for so many seconds is dead. They are counted one by one: while
 * the page itself is too busy to read, as when a world is built, none pass.
 */
const SILENCE = 20;

/** What failed last time: the browser may have kept a wrong answer. */
const failed = new Set<string>();

/** Reads a whole answer; `heard` is called with each piece. */
async function readPieces({ body }: Response, heard: () => void): Promise<Blob> {
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  const reader = body?.getReader();
  for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
    heard();
    pieces.push(piece.value);
  }
  return new Blob(pieces);
}

/** Fetches a file and reads it; what can't be read counts as failed too. */
export async function fetchFile<T>(path: string, read: (file: Blob) => Promise<T>): Promise<T> {
  const stop = new AbortController();
  let silent = 0;
  const heard = (): void => {
    silent = 0;
  };
  const clock = setInterval(() => {
    if (++silent >= SILENCE) stop.abort(new Error('no answer'));
  }, 1000);
  try {
    const cache = failed.has(path) ? 'reload' : 'default';
    const answer = await fetch(path, { signal: stop.signal, cache });
    if (!answer.ok) throw new Error(`http ${answer.status}`);
    const value = await read(await readPieces(answer, heard));
    failed.delete(path);
    return value;
  } catch (fault) {
    failed.add(path);
    throw fault;
  } finally {
    clearInterval(clock);
  }
}

export const fetchJson = (path: string): Promise<unknown> =>
  fetchFile(path, async (file) => JSON.parse(await file.text()) as unknown);

export const fetchPicture = (path: string): Promise<HTMLImageElement> =>
  fetchFile(path, async (file) => {
    const picture = new Image();
    const address = URL.createObjectURL(file);
    picture.src = address;
    try {
      await picture.decode();
    } finally {
      URL.revokeObjectURL(address);
    }
    return picture;
  });

/** The one wait that everything shares while a race is made, and what is left of it (ms). */
let shared: { left: number } | null = null;

/** Waits that begin from here on share one, or no longer. */
export function shareWait(on: boolean): void {
  shared = on ? { left: LONGEST_WAIT } : null;
}

/** A wait is counted in such steps (ms), for the same reason. */
const STEP = 200;

/** Waits for work, but not too long; the work itself goes on. `own` is a wait that shares nothing. */
async function inTime(work: Promise<unknown>, own?: number): Promise<void> {
  // What was waited for before the race doesn't shorten the race's wait when it ends.
  const mine = own === undefined ? shared : null;
  const most = Math.max(SHORTEST_WAIT, own ?? mine?.left ?? LONGEST_WAIT);
  let waited = 0;
  let done = false;
  const end = work.then(() => {
    done = true;
  });
  for (; waited < most && !done; waited += STEP)
    await Promise.race([end, new Promise((go) => setTimeout(go, STEP))]);
  // Waits side by side count once.
  if (mine) mine.left = Math.min(mine.left, most - waited);
}

/** Things that are made of files and stay for the visit, by name. */
export class Shelf<T> {
  private readonly here = new Map<string, T>();
  private readonly coming = new Map<string, Promise<void>>();
  private readonly told = new Set<string>();

  constructor(
    /** what stands on it, for the warning about what is missing */
    private readonly what: string,
    private readonly make: (name: string) => Promise<T>,
  ) {}

  private order(name: string): Promise<void> {
    let work = this.coming.get(name);
    if (!work) {
      work = this.make(name)
        .then((thing) => void this.here.set(name, thing))
        .finally(() => this.coming.delete(name));
      this.coming.set(name, work);
    }
    return work;
  }

  /** Whether it is still on its way. */
  awaits(name: string): boolean {
    return this.coming.has(name);
  }

  /** Gives up what nobody will want soon. */
  clear(unless: (name: string) => boolean): void {
    for (const name of this.here.keys()) if (!unless(name)) this.here.delete(name);
  }

  /**
   * Those of these that are here, after a wait for the others, of `wait` ms when told. A warning names
   * what isn't, once.
   */
  async want(names: Iterable<string>, wait?: number): Promise<Map<string, T>> {
    const all = new Set(names);
    let fault: unknown = 'still on its way';
    const missing = [...all].filter((name) => !this.here.has(name));
    const work = missing.map((name) =>
      this.order(name).catch((reason: unknown) => {
        fault = reason;
      }),
    );
    if (work.length > 0) await inTime(Promise.all(work), wait);
    const out = new Map<string, T>();
    const news: string[] = [];
    for (const name of all) {
      const thing = this.here.get(name);
      if (thing !== undefined) out.set(name, thing);
      else if (!this.told.has(name)) news.push(name);
    }
    for (const name of news) this.told.add(name);
    if (news.length > 0) reportFault(`${this.what} ${news.sort().join(', ')}`, fault);
    return out;
  }
}
