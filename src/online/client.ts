/**
 * The client of the car website's service; the game's own backend is `backend.ts`. It is the real one
 * where an address and a key are built in and the page brings the client library, else a stand-in to
 * which nobody is signed in and every table is empty.
 */
import { edition } from '../core/base/gameparts';

export interface Answer {
  data: unknown;
  error: unknown;
  count: number;
}

/** A query; awaiting it gives the answer. */
export interface Query extends PromiseLike<Answer> {
  select(...a: unknown[]): Query;
  eq(...a: unknown[]): Query;
  gte(...a: unknown[]): Query;
  like(...a: unknown[]): Query;
  single(...a: unknown[]): Query;
  insert(...a: unknown[]): Query;
  catch(handling: (error: unknown) => unknown): Query;
}

export interface Client {
  auth: {
    getSession(): Promise<{ data: { session: unknown } }>;
    onAuthStateChange(listener: (...a: unknown[]) => void): void;
  };
  from(table: string): Query;
}

export interface Backend {
  url: string;
  anonKey: string;
}

const EMPTY: Answer = { data: null, error: null, count: 0 };

function emptyQuery(): Query {
  const itself = () => query;
  const query: Query = {
    select: itself,
    eq: itself,
    gte: itself,
    like: itself,
    single: itself,
    insert: itself,
    catch: itself,
    // biome-ignore lint/suspicious/noThenProperty: a query is awaited, as the real client's is
    then: (done, mis) => Promise.resolve(EMPTY).then(done, mis),
  };
  return query;
}

const offlineClient = (): Client => ({
  auth: {
    getSession: () => Promise.resolve({ data: { session: null } }),
    onAuthStateChange: () => {},
  },
  from: emptyQuery,
});

/** The client for a backend, and whether it is a real one. */
export function makeClient(
  { url, anonKey }: Backend,
  library: Window['supabase'],
): { client: Client; echt: boolean } {
  const filledIn = url.startsWith('https://') && anonKey !== '' && !anonKey.startsWith('VUL_');
  if (filledIn && library) {
    try {
      return { client: library.createClient(url, anonKey) as Client, echt: true };
    } catch (error) {
      console.warn('backend', error);
    }
  }
  return { client: offlineClient(), echt: false };
}

/** Address and public key of the backend, from the build settings. */
export const backend: Backend = {
  url: import.meta.env?.VITE_BACKEND_URL ?? '',
  anonKey: import.meta.env?.VITE_BACKEND_KEY ?? '',
};

/** Made by `startClient`; until then the stand-in. */
export let client: Client = offlineClient();
/** True only with a real backend. */
export let clientIsReal = false;

export function startClient(): void {
  const made = makeClient(backend, globalThis.window?.supabase);
  client = made.client;
  clientIsReal = made.echt;
  edition.website = clientIsReal;
}
